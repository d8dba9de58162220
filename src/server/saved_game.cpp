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

constexpr double smallLead = 14 * secondsOfHour;  // two systems can differ by the time zone
constexpr auto timeKey = "now", clockKey = "clock";
// There while a server catches up: the steps that ended the program, and the one that is being
// taken.
constexpr auto stepKey = "step";
// Also those of former versions, since any other key counts as damage.
constexpr std::string_view ownKeys[] = {timeKey, clockKey, stepKey, "stopped"};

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
  // A small lead comes from a clock that was behind and has been put right.
  if (world - clock < smallLead) return std::max(clockNow, world);
  const double passed = std::clamp(clockNow - clock, 0.0, secondsOfDay);
  return std::max(clockNow, world + passed);
}

SavedGame::SavedGame(const std::string& file) {
  if (file.empty()) return;
  std::string notice;
  _storage = engine::Storage::open(file, notice);
  if (notice.empty()) return;
  engine::logLine("The saved game: " + notice);
  if (_storage->keys().empty()) noteLostGame(*_storage);
  if (!_storage->lacksEntries()) return;
  Rows damage;
  detail::keepUnread(damage, "shared/missing", notice);
  _storage->setAll(damage);
}

SavedGame::~SavedGame() { endSteps(); }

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

// Damage can cost a row its key, so that nobody knows any more whose it was.
void SavedGame::keepNameless(World& world, const std::string& text) {
  Rows kept;
  detail::keepUnread(kept, "shared/nameless", text);
  if (_storage->has(kept.begin()->first)) return;  // found at an earlier start
  engine::logLine("A part of the saved game has lost its name; what is left of it is kept");
  world.shared.noteDamage();
  _unsaved.merge(kept);
}

SavedTime SavedGame::load(World& world, const std::string& oldFile) {
  if (!_storage) return {};
  if (!oldFile.empty() && !_storage->has(timeKey)) importOldFile(oldFile);
  for (const auto& key : _storage->keys()) {
    if (std::ranges::count(ownKeys, key) > 0) continue;
    const bool isWhole = !key.empty() && key.find('\0') == key.npos;
    if (!isWhole || !world.restore(key, _storage->text(key)))
      keepNameless(world, _storage->text(key));
  }
  _notesSteps = _storage->has(stepKey);
  _fatalSteps = _storage->text(stepKey);
  if (!_notesSteps) _storage->setText(stepKey, "");
  const auto read = [this](const char* key) { return std::atof(_storage->text(key).c_str()); };
  return {read(timeKey), read(_storage->has(clockKey) ? clockKey : timeKey)};
}

bool SavedGame::save(SavedTime now) {
  std::erase_if(_unsaved, [this](const auto& row) {
    return row.second ? _storage->text(row.first) == *row.second : !_storage->has(row.first);
  });
  if (_unsaved.empty() && !_failed) return true;
  _unsaved[timeKey] = std::to_string(now.world);
  _unsaved[clockKey] = std::to_string(now.clock);
  _failed = !_storage->setAll(std::exchange(_unsaved, {}));
  return !_failed;
}

bool SavedGame::mayBegin(const std::string& step) {
  if (!_notesSteps) return true;
  const std::string line = step + "\n";
  const auto first = _fatalSteps.find(line);
  if (first != _fatalSteps.npos &&
      _fatalSteps.find(line, first + line.size()) != _fatalSteps.npos) {
    engine::logLine("The local server leaves out what has ended it before: " + step);
    return false;
  }
  _storage->setText(stepKey, _fatalSteps + line);
  return true;
}

void SavedGame::endSteps() {
  _notesSteps = false;
  if (_storage && _storage->has(stepKey)) _storage->remove(stepKey);
}

}  // namespace server
