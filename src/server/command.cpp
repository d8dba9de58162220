/*
 * Keeps a table of handlers by their first word and runs a line by splitting it at whitespace and
 * handing the remaining words to the handler; Words turns them into checked numbers on request.
 */
#include "server/command.h"

#include <charconv>
#include <sstream>

#include "kite/message/service/cheat.h"
#include "server/answer.h"

namespace server {
namespace {

// Built at the first call, so it exists for whichever file registers first.
std::map<std::string, CommandHandler>& commands() {
  static std::map<std::string, CommandHandler> all;
  return all;
}

const Feature cheat([] { answer<CheatReq>([](Player& p, auto& m) { runCommand(p, m.content); }); });

}  // namespace

std::int64_t Words::bigNumber(std::size_t index) const {
  const std::string word = text(index);
  std::int64_t value = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  // The whole word has to be the number: 12x stops early and is refused, as are an empty word and
  // a value beyond 64 bits.
  if (error != std::errc() || end != word.data() + word.size()) refuse(Code::Impossible);
  return value;
}

std::int32_t Words::number(std::size_t index, std::int32_t least) const {
  const auto value = bigNumber(index);
  if (value < least || value > INT32_MAX) refuse(Code::Impossible);
  return std::int32_t(value);
}

std::int32_t Words::numberOr(std::size_t index, std::int32_t otherwise) const {
  // The lowest bound lets negative numbers through, which number alone would refuse by default.
  return index < size() ? number(index, INT32_MIN) : otherwise;
}

void publicCommand(const std::string& word, CommandHandler handler) {
  if (!commands().emplace(word, std::move(handler)).second)
    throw std::logic_error("there are two commands called " + word);
}

void command([[maybe_unused]] const std::string& word, [[maybe_unused]] CommandHandler handler) {
#ifdef KITE_CHECKED
  publicCommand(word, std::move(handler));
#endif
}

void runCommand(Player& p, const std::string& line) {
  std::istringstream in(line);
  std::string first;
  in >> first;
  std::vector<std::string> rest;
  for (std::string word; in >> word;) rest.push_back(word);
  const auto found = commands().find(first);
  if (found == commands().end()) refuse(Code::Impossible);
  found->second(p, Words(std::move(rest)));
}

}  // namespace server
