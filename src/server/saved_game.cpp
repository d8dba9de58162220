#include "server/saved_game.h"

#include <algorithm>
#include <cstdio>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/storage.h"
#include "kite/data/layout.h"
#include "kite/data/serialize.h"
#include "server/days.h"
#include "server/lost_game.h"

namespace server {
namespace {

using namespace kite;

constexpr auto timeKey = "now", clockKey = "clock";

// Where the file can't be written, the old game is still in it, and nothing is noted.
void noteLostGame(engine::Storage& storage) {
  constexpr auto key = "shared/LostGame";
  if (!storage.setText(key, storedText(LostGame{true}))) storage.remove(key);
}

struct SavedRole {
  std::int64_t roleId = 0;
  std::vector<NameString> parts;
};
struct SavedWorld {
  std::vector<NameString> shared;
  std::vector<SavedRole> roles;
  std::vector<Deadline> deadlines;
  double now = 0;
};

}  // namespace

double SavedTime::continuedAt(double clockNow) const {
  const double passed = std::clamp(clockNow - clock, 0.0, secondsOfDay);
  return std::max(clockNow, world + passed);
}

SavedGame::SavedGame(const std::string& file) {
  if (file.empty()) return;
  std::string notice;
  _storage = engine::Storage::open(file, notice);
  if (notice.empty()) return;
  engine::logLine("The saved game: " + notice);
  noteLostGame(*_storage);
}

SavedGame::~SavedGame() = default;

void SavedGame::importOldFile(const std::string& path) {
  const auto bytes = engine::readFile(path);
  if (!bytes) return;
  Framer framer;
  framer.feed(*bytes);
  const auto whole = framer.next();
  SavedWorld old;
  if (!whole || whole->opcode != opcodeOf<SavedWorld>() || !decode(whole->fields, old)) {
    engine::logLine("The saved game of an earlier version is damaged; it is left as it is");
    return noteLostGame(*_storage);
  }
  for (const auto& [name, text] : old.shared) _unsaved["shared/" + name] = text;
  for (const auto& [id, parts] : old.roles)
    for (const auto& [name, text] : parts)
      _unsaved["role/" + std::to_string(id) + "/" + name] = text;
  Deadlines deadlines;
  for (const auto& deadline : old.deadlines) deadlines.set(deadline);
  deadlines.keep(&_unsaved);
  if (save({old.now, old.now})) std::rename(path.c_str(), (path + ".imported").c_str());
}

SavedTime SavedGame::load(World& world, const std::string& oldFile) {
  if (!_storage) return {};
  if (!oldFile.empty() && !_storage->has(timeKey)) importOldFile(oldFile);
  for (const auto& key : _storage->keys()) world.restore(key, _storage->text(key));
  const auto read = [this](const char* key) { return std::atof(_storage->text(key).c_str()); };
  return {read(timeKey), read(_storage->has(clockKey) ? clockKey : timeKey)};
}

bool SavedGame::save(SavedTime now) {
  // After a failure the storage remembers values that are not on the disk.
  if (!_failed)
    std::erase_if(_unsaved, [this](const auto& row) {
      return row.second ? _storage->text(row.first) == *row.second : !_storage->has(row.first);
    });
  if (_unsaved.empty()) return true;
  _unsaved[timeKey] = std::to_string(now.world);
  _unsaved[clockKey] = std::to_string(now.clock);
  const bool saved = _storage->setAll(_unsaved);
  if (saved) _unsaved.clear();
  if (!saved && !_failed) engine::logLine("The saved game cannot be written");
  _failed = !saved;
  return saved;
}

}  // namespace server
