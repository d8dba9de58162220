#include "engine/files.h"
#include "engine/settings.h"
#include "engine/storage.h"
#include "kite/event/event_name.h"
#include "kite/event/login/login.h"
#include "kite/event/main/guide.h"
#include "kite/event/service/console.h"
#include "kite/event/world/scene.h"
#include "kite/kit/audio_manager.h"
#include "kite/manager/service/console/console_manager.h"
#include "kite/manager/service/console/written_message.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/service/cheat.h"

// The console's words that drive the game: scripts, messages, screens, scenes and sounds.
namespace kite {
namespace {

using Line = ConsoleManager::Line;
using Commands = ConsoleManager::Commands;

ConsoleManager& console() { return the<ConsoleManager>(); }
void complain(const std::string& problem) { engine::logLine("Console: " + problem); }

std::optional<std::string> readOrComplain(const std::string& path) {
  auto text = engine::readFile(path);
  if (!text) complain("there is no file " + path);
  return text;
}

void runScriptFile(const std::string& path) {
  if (const auto script = readOrComplain(path)) console().host.scripts.push_back(*script);
}

// What follows the command is the table itself, or the path of a file that holds it.
std::optional<WrittenMessage> messageOf(const Line& line) {
  const std::string rest = line.words.size() > 1 ? line.from(1) : console().settings.messageFile;
  const auto text = rest.starts_with('{') ? rest : readOrComplain(rest);
  auto message = text ? readWrittenMessage(*text) : std::nullopt;
  if (text && !message) complain("that is not a message");
  return message;
}

void receive(const std::optional<WrittenMessage>& message) {
  if (!message) return;
  const auto found = messageTypes().find(opcodeOf(message->name));
  if (found == messageTypes().end()) return complain("nobody listens for " + message->name);
  const MessageType& type = found->second;
  type.arrive(the<EventManager>(), [&](void* made) {
    return detail::decodeFields(message->fields, made, type.layout());
  });
}

template <class T>
bool readData(const std::string& text, T& data) {
  if (text.empty()) return true;
  LiteralReader in(text, LiteralReader::Form::Configuration);
  read(in, data);
  const bool isRead = !in.failed() && in.atEnd() && in.takeComplaint().empty();
  if (!isRead) complain(text + " is not a table that fits");
  return isRead;
}

// Events are types, so the console can name only those that are listed where this is called.
template <class... Events>
void dispatchNamed(const Line& line) {
  const auto dispatchIfNamed = [&]<class Event>(Event event) {
    if (typeName<Event>() != line.text(1)) return false;
    if (readData(line.from(2), event)) dispatchEvent(event);
    return true;
  };
  if (!(dispatchIfNamed(Events{}) || ...)) complain("the event " + line.text(1) + " is not listed");
}

void openScreen(const Line& line) {
  const auto* row = the<ModuleManager>().getModuleCfg(line.text(1));
  std::map<std::string, std::int64_t> values;
  if (!row || !readData(line.text(2), values)) return;
  the<ModuleManager>().open(row->moduleName, row->loadData({values.begin(), values.end()}),
                            Reopen(line.number(3) == 1));
}

void addScripts(Commands& words) {
  words["testf"] = [](const Line& line) {
    runScriptFile(line.words.size() > 1 ? line.text(1) : console().settings.firstScript);
  };
  words["tests"] = [](const Line& line) {
    if (line.words.size() == 1) runScriptFile(console().settings.secondScript);
  };
  words["spt"] = [](const Line& line) { console().host.scripts.push_back(line.from(1)); };
  words["onekey"] = [](const Line&) {
    for (const char* next : {"setGuideInfo -1 0", "tongguan 1212", "setLevel 30", "setBuildLevel",
                             "setBuildLevel", "task2 44000079"})
      console().enter(next);
  };
}

void addMessages(Commands& words) {
  using namespace EventName;
  words["event"] = dispatchNamed<ADD_GUIDE, CLEAR_GUIDE, OPEN_WAITING_LAYER, CLOSE_WAITING_LAYER,
                                 APP_ENTER_BACKGROUND_EVENT, APP_ENTER_FOREGROUND_EVENT,
                                 APP_MEMORY_RECOVERY_EVENT>;
  words["send"] = [](const Line& line) {
    if (const auto message = messageOf(line)) the<Net>().send(*message);
  };
  words["recv"] = [](const Line& line) { receive(messageOf(line)); };
  words["sc"] = [](const Line& line) {
    if (line.number(1))
      receive(readWrittenMessage("{\"RefugeeBornNotify\", {list = {" + line.text(1) + "}}}"));
  };
  words["showGuide"] = [](const Line& line) {
    if (line.number(1) == -1) return dispatchEvent(CLEAR_GUIDE{});
    if (line.number(1) && line.number(2))
      dispatchEvent(ADD_GUIDE{int(*line.number(1)), int(*line.number(2))});
  };
}

void addScreens(Commands& words) {
  words["open"] = openScreen;
  words["close"] = [](const Line& line) { the<ModuleManager>().close(line.text(1)); };
  words["testscene"] = [](const Line&) {
    the<WorldManager>().changeScene(BASE_SCENE, {{1500, 1000}}, WorldManager::Move::Glide, 5);
  };
  words["kfc"] = [](const Line&) { the<WorldManager>().changeScene(DFDJ_SCENE); };
  words["hideall"] = [](const Line&) { the<SceneManager>().removeAllObjs(); };
  words["showui"] = [](const Line& line) {
    if (!line.number(1)) return;
    const bool isShown = line.number(1) != 0;
    for (const char* name : {"MainMod", "MainIconsMod"})
      if (auto* screen = the<ModuleManager>().getModule(name)) screen->setRootVisible(isShown);
    dispatchEvent(EventName::SHOW_FIGHT_UI{isShown});
  };
  words["testgray"] = [](const Line& line) {
    dispatchEvent(EventName::CONSOLE_PREVIEW{line.text(1)});
  };
}

void addTime(Commands& words) {
  words["frame"] = words["fps"] = [](const Line& line) {
    if (line.number(1) > 0) console().host.framesPerSecond = *line.number(1);
  };
  words["timescale"] = [](const Line& line) {
    if (line.number(1) >= 0) console().host.timeScale = *line.number(1);
  };
}

void addSounds(Commands& words) {
  const auto forEachId = [](void (AudioManager::*use)(std::int32_t)) {
    return [use](const Line& line) {
      for (std::size_t i = 1; i < line.words.size(); ++i)
        if (line.number(i)) (the<AudioManager>().*use)(std::int32_t(*line.number(i)));
    };
  };
  words["playaudio"] = forEachId(&AudioManager::playAudio);
  words["stopaudio"] = forEachId(&AudioManager::stopAudio);
  words["testSound"] = [](const Line&) { the<engine::Audio>().playMusic("audio/bgm4.m4a", true); };
}

void addAddresses(Commands& words) {
  words["rlog"] = [](const Line& line) {
    constexpr std::int32_t remoteLog = 1;
    if (line.words.size() != 1 && line.words.size() != 3) return;
    dispatchEvent(CheatNotify{remoteLog, 0});
    if (line.words.size() == 1) return;
    the<engine::Settings>().REMOTE_LOG_ADDR = line.text(1) + ":" + line.text(2);
    dispatchEvent(CheatNotify{remoteLog, 1});
  };
  // The first server of the list has the address with which the program was started.
  words["srv"] = [](const Line& line) {
    if (!(line.number(2) >= 1 && line.number(2) <= 65535)) return;
    the<engine::Settings>().host = line.text(1);
    the<engine::Settings>().port = int(*line.number(2));
  };
}

}  // namespace

void addGeneralCommands(Commands& commands) {
  for (const auto add : {addScripts, addMessages, addScreens, addTime, addSounds, addAddresses})
    add(commands);
}

}  // namespace kite
