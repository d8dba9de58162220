/*
 * Searches the client's sources as plain text for names of requests and expects the server's rules
 * to hold a handler for each one that the kit, manager and module folders use. Names found below
 * the message folder tell real messages from other words that end in Req. The paths are relative,
 * so the test must run in the folder that holds src.
 */
#include <set>

#include "engine/files.h"
#include "server/answer.h"

namespace server {
namespace {

// Every word that ends in "Req" in the code below a folder, with a file in which it stands.
std::map<std::string, std::string> requestsNamedIn(const std::string& folder) {
  const auto isOfWord = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
  std::map<std::string, std::string> found;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file()) continue;
    const std::string code = engine::readFile(entry.path()).value_or("");
    for (auto end = code.find("Req"); end != code.npos; end = code.find("Req", end + 3)) {
      auto begin = end;
      while (begin > 0 && isOfWord(code[begin - 1])) --begin;
      // On the first line of a file rfind gives npos, and npos + 1 wraps to 0, the start of the
      // text.
      const auto line = code.rfind('\n', begin) + 1;
      const bool isComment = code.substr(line, begin - line).find("//") != code.npos;
      if (!isComment && !isOfWord(code[end + 3]))
        found.emplace(code.substr(begin, end + 3 - begin), entry.path());
    }
  }
  return found;
}

TEST(EveryRequest, ThatTheClientCanSendHasAHandler) {
  const auto messages = requestsNamedIn("src/kite/message");
  // Without this a scan that found no messages would let the loop below pass unchecked.
  EXPECT_TRUE(messages.contains("BagInfoReq"));
  for (const char* folder : {"src/kite/kit", "src/kite/manager", "src/kite/module"}) {
    for (const auto& [name, file] : requestsNamedIn(folder)) {
      // The server unpacks merged requests itself.
      if (!messages.contains(name) || name == "MessageMergeReq") continue;
      EXPECT_TRUE(detail::rules().answers.contains(opcodeOf(name)))
          << file << " sends " << name << ", but the server has no answer<" << name << ">";
    }
  }
}

}  // namespace
}  // namespace server
