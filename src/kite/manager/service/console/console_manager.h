#pragma once
#include <deque>
#include <functional>

#include "kite/game/base_manager.h"

namespace kite {

// What the build tells the developer console. The tokens are placeholders until a publisher gives
// real ones.
struct ConsoleSettings {
  std::string passPhrase = "plumtreeharvest";
  std::array<std::string, 3> attributionTokens = {"token1", "token2", "token3"};
  std::string testLoginUrl = "http://127.0.0.1/login", testShareUrl = "https://example.com/";
  std::string firstScript = "test.tour", secondScript = "test2.tour", messageFile = "message.txt";
};

// What the console asks of the program around the game, which looks at it between two frames.
struct ConsoleHost {
  double framesPerSecond = 30;
  double timeScale = 1;
  std::deque<std::string> scripts;  // in the language of the tours
  std::size_t pictureBytes = 0, pictureCount = 0;
};

// Carries out the lines of the developer console: its own words here, all others on the server.
// Only builds for tests have it, so ask with Game::current().find<ConsoleManager>() elsewhere.
class ConsoleManager final : public BaseManager {
 public:
  // The words of a line; the first is the command.
  struct Line {
    std::vector<std::string> words;

    std::string text(std::size_t index) const { return index < words.size() ? words[index] : ""; }
    std::optional<double> number(std::size_t index) const;
    std::string from(std::size_t index) const;  // the rest of the line, as it was typed
  };
  using Commands = std::map<std::string, std::function<void(const Line&)>, std::less<>>;

  void enter(const std::string& line);
  void process();  // the remembered command, once more
  bool clientProcess(const Line& line);

  ConsoleSettings settings;
  ConsoleHost host;

 private:
  void registerAll() override {}
  void addItem(const Line& line);

  Lasting<std::optional<Line>> _remembered{this};
};

// For the chat: true when the text is the console's pass-phrase, which opens or closes the console
// and the remote log and must not be sent. It is ordinary text unless the game was started with the
// console.
bool takeConsolePassPhrase(std::string_view text);

// The console's own words, by family.
void addGeneralCommands(ConsoleManager::Commands& commands);
void addInspectionCommands(ConsoleManager::Commands& commands);
void addSdkCommands(ConsoleManager::Commands& commands);

}  // namespace kite
