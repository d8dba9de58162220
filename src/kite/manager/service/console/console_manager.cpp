/*
 * Runs the lines typed into the console. enter() splits and remembers a line, and process() runs
 * the remembered one: as a command of the client if there is one by that name, as addItem, or else
 * by sending the whole line to the server. A repeat timer calls the same process(), so it runs
 * whatever line was entered last.
 */
#include "kite/manager/service/console/console_manager.h"

#include <charconv>

#include "engine/settings.h"
#include "kite/config/bag/item.h"
#include "kite/event/service/console.h"
#include "kite/message/service/cheat.h"

namespace kite {
namespace {

constexpr auto repeatTimer = "CheatModule.onTimeing";

// At every single space, so that the line can be put together again as it was typed.
ConsoleManager::Line split(std::string_view text) {
  // Begins with one empty word, so that back() is valid from the first character on. Two spaces in
  // a row leave an empty word between them.
  ConsoleManager::Line line{{""}};
  for (const char c : text) {
    if (c == ' ') {
      line.words.emplace_back();
    } else {
      line.words.back() += c;
    }
  }
  return line;
}

const ConsoleManager::Commands& commands() {
  // Built at the first call and kept, so the commands are registered once.
  static const auto all = [] {
    ConsoleManager::Commands made;
    addGeneralCommands(made);
    addInspectionCommands(made);
    addSdkCommands(made);
    return made;
  }();
  return all;
}

#ifdef KITE_CHECKED
// Without KITE_CHECKED there is no such row, and takeConsolePassPhrase() allows for a console that
// isn't found.
const ManagerRow<ConsoleManager> consoleManagerRow;
#endif

}  // namespace

// Bounded, so that every command can turn it into a whole number.
std::optional<double> ConsoleManager::Line::number(std::size_t index) const {
  const std::string word = text(index);
  double value = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  // The whole word must be a number: "12x" gives none. The negated comparison also turns away NaN,
  // for which `<=` is false.
  if (error != std::errc() || end != word.data() + word.size() || !(std::abs(value) <= INT32_MAX))
    return {};
  return value;
}

// Undoes split(): from(0) is the line as it was typed, empty words included.
std::string ConsoleManager::Line::from(std::size_t index) const {
  std::string rest = text(index);
  while (++index < words.size()) rest += ' ' + words[index];
  return rest;
}

void ConsoleManager::enter(const std::string& text) {
  engine::logLine("Console: " + text);
  Line line = split(text);
  if (line.text(0) == "repeat") {
    // The timer belongs to the program: it outlasts the console's window and the login.
    auto& timers = the<SchedulerCaller>();
    // Removed in any case, so a new interval replaces the old one, and "repeat", "repeat 0" or a
    // word that isn't a number stops it. "repeat" itself is not remembered: after "addItem 5",
    // "repeat 10" runs addItem at once and then on the timer.
    timers.removeCaller(repeatTimer);
    if (const double seconds = line.number(1).value_or(0); seconds != 0)
      timers.addCaller(
          repeatTimer, [] { the<ConsoleManager>().process(); }, 0, std::max(seconds, 0.0));
  } else {
    *_remembered = std::move(line);
  }
  process();
}

void ConsoleManager::process() {
  if (!*_remembered) return engine::logLine("Console: there is no command to repeat");
  const Line line = **_remembered;  // a command may enter others
  if (clientProcess(line)) return;
  if (line.text(0) == "addItem") return addItem(line);
  request(CheatReq{line.from(0)});
}

bool ConsoleManager::clientProcess(const Line& line) {
  const auto found = commands().find(line.text(0));
  if (found != commands().end()) found->second(line);
  return found != commands().end();
}

// Most names have several words, so an underscore may stand for a space.
void ConsoleManager::addItem(const Line& line) {
  if (line.words.size() < 2) return;
  const auto send = [&](const std::string& item) {
    request(CheatReq{"addItem " + item + " " + (line.words.size() > 2 ? line.text(2) : "1")});
  };
  // A number is taken as the item's id and sent without a look at the table.
  if (line.number(1)) return send(line.text(1));
  std::string name = line.text(1);
  std::ranges::replace(name, '_', ' ');
  bool isKnown = false;
  for (const auto& item : config<DaoJbiaoCfg>()) {
    // Matches the table's own name as typed, or the displayed name with spaces for underscores.
    // The loop goes on after a hit, so each item of that name is sent.
    if (item.name != line.text(1) && getLang(item.name) != name) continue;
    send(std::to_string(item.id));
    isKnown = true;
  }
  if (!isKnown) showTip("console_noItem", line.text(1));
}

bool takeConsolePassPhrase(std::string_view text) {
  const auto* console = Game::current().find<ConsoleManager>();
  if (!console || !the<engine::Settings>().OPEN_CHEAT || text != console->settings.passPhrase)
    return false;
  constexpr std::int32_t remoteLog = 1, window = 2;
  // Asked once, before the events, as they may open or close the window and so change the answer
  // halfway.
  const bool opens = !isOpen<CheatMod>();
  for (const auto type : {remoteLog, window}) dispatchEvent(CheatNotify{type, opens});
  showTip(opens ? "chat_0026" : "chat_0027");
  return true;
}

}  // namespace kite
