#pragma once
#include <functional>

#include "server/player.h"

namespace server {

// What follows the first word of a command, counted from 0.
class Words {
 public:
  explicit Words(std::vector<std::string> words) : _words(std::move(words)) {}

  std::size_t size() const { return _words.size(); }
  std::string text(std::size_t index) const { return index < size() ? _words[index] : ""; }
  // Refuses a word that is missing, no number, or less than `least`.
  std::int32_t number(std::size_t index, std::int32_t least = 0) const;
  std::int32_t numberOr(std::size_t index, std::int32_t otherwise) const;  // when it is missing
  std::int64_t bigNumber(std::size_t index) const;                         // such as a role's id

 private:
  std::vector<std::string> _words;
};

// A command of the developer console and of tours ("cheat addItem 20000001 50"), written in the
// file of its feature. Only builds for tests answer it.
//
//   command("addItem", [](Player& p, const Words& words) { give(p, words.number(0), ...); });
using CommandHandler = std::function<void(Player& p, const Words& words)>;
void command(const std::string& word, CommandHandler handler);
// A command that every build answers, not only those for tests.
void publicCommand(const std::string& word, CommandHandler handler);
// Carries out a whole line; refuses a word that is no command.
void runCommand(Player& p, const std::string& line);

}  // namespace server
