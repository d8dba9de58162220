#include <malloc.h>

#include <filesystem>
#include <sstream>

#include "engine/files.h"
#include "engine/settings.h"
#include "engine/storage.h"
#include "kite/data/resources.h"
#include "kite/event/service/console.h"
#include "kite/manager/service/console/console_manager.h"

// The console's words that look into the client: memory, tables, nodes and the update folder.
namespace kite {
namespace {

namespace fs = std::filesystem;
using Line = ConsoleManager::Line;

void say(const std::string& text) { the<TipsWordManager>().showWord(text); }

// Tables name their texts by keys such as "unit_ranger".
bool looksLikeTextKey(std::string_view word) {
  const auto isOfKey = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
  return word.find('_') != word.npos && std::islower(std::uint8_t(word[0])) &&
         std::ranges::all_of(word, isOfKey);
}

// False when there are too many.
bool logMissingTexts(const std::string& table) {
  constexpr int mostMisses = 100;
  int misses = 0;
  for (const auto& [name, text] : textFiles("config/" + table)) {
    std::istringstream quoted(text);
    for (std::string between, word;
         std::getline(quoted, between, '"') && std::getline(quoted, word, '"');) {
      const bool isRowId = between.ends_with('\n');
      if (isRowId || !looksLikeTextKey(word) || !findLang(word).empty()) continue;
      engine::logLine("no key---> " + name + " " + word);
      if (++misses == mostMisses) return false;
    }
  }
  return true;
}

void checkTables(const Line&) {
  std::set<std::string> tables;
  std::error_code ignored;
  for (const auto& entry :
       fs::directory_iterator(the<engine::Settings>().resources + "/config", ignored))
    tables.insert(entry.path().stem().string());
  int walked = 0;
  for (const auto& table : tables) {
    ++walked;
    if (logMissingTexts(table)) continue;
    engine::logLine("Too many misses; fix these first");
    break;
  }
  engine::logLine("Tables checked: " + std::to_string(walked));
}

void listNodes(const engine::Node& node, std::string path,
               const std::set<const engine::Node*>& skip, std::string& list) {
  if (skip.contains(&node)) return;
  if (!node.name().empty()) list += (path += "/" + node.name()) + "\n\n";
  for (const auto& child : node.children()) listNodes(*child, path, skip, list);
}

// Named nodes by their paths, without the screens that are always there.
void dumpNodes(const Line&) {
  std::set<const engine::Node*> lasting;
  for (const char* name : {"MainMod", "MainIconsMod", "World", "ChatMod", "NetErrorMod", "WaitMod"})
    if (const auto* screen = the<ModuleManager>().getModule(name))
      lasting.insert(&screen->getRoot());
  std::string list;
  listNodes(the<engine::Stage>().root(), "", lasting, list);
  the<engine::Storage>().setText("ObjList", list);
  showTip("console_objectsWritten");
}

std::string versionFolder() { return "new_version_" + the<engine::Settings>().INSTALL_VERSION; }

void tellIfExists(const std::string& what, const std::string& path) {
  const bool exists = the<engine::Files>().existsWritable(versionFolder() + path);
  say(what + (exists ? " is exist" : " is not exist"));
}

void moveUpdateUp(const Line&) {
  const std::string to = the<engine::Files>().writable(versionFolder());
  const std::string from = to + "/update_temp";
  auto error = std::make_error_code(std::errc::no_such_file_or_directory);
  if (!to.empty())
    fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::overwrite_existing, error);
  if (!error) fs::remove_all(from, error);
  say("ret = " + std::to_string(error.value()) + " move update_temp into " + versionFolder());
}

auto storeVersion(const char* key, const char* refusal) {
  return [=](const Line& line) {
    if (!(line.number(1) > 0)) return say(refusal);
    the<engine::Storage>().setText(key, line.text(1));
  };
}

}  // namespace

void addInspectionCommands(ConsoleManager::Commands& words) {
  words["checkcfg"] = checkTables;
  words["dumpObjs"] = dumpNodes;
  words["luamem"] = [](const Line&) {
    constexpr double megabyte = 1 << 20;
    const auto& host = the<ConsoleManager>().host;
    say(formatText("%.2f, %d, %.2f", double(host.pictureBytes) / megabyte, host.pictureCount,
                   double(mallinfo2().uordblks) / megabyte));
  };
  words["showfps"] = [](const Line& line) {
    dispatchEvent(EventName::CONSOLE_STATISTICS{line.number(1) == 1});
  };
  words["1"] = [](const Line&) { tellIfExists("update_temp dir", "/update_temp"); };
  words["2"] = [](const Line&) { tellIfExists("SkillCfg", "/update_temp/res/config/SkillCfg"); };
  words["3"] = moveUpdateUp;
  words["5"] = storeVersion("version", "version = nil");
  words["6"] = storeVersion("installVersion", "install version = nil");
}

}  // namespace kite
