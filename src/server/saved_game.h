#pragma once
#include <memory>

#include "server/world.h"

namespace engine {
class Storage;
}

namespace server {

// The world on disk: one row for each part of a role, each record and each deadline.
class SavedGame {
 public:
  explicit SavedGame(const std::string& file);  // empty: nothing is saved
  ~SavedGame();

  // Returns the time of the last save. An empty game first takes over what `oldFile` holds, in
  // which earlier versions kept the whole world.
  double load(World& world, const std::string& oldFile);
  Rows* unsaved() { return _storage ? &_unsaved : nullptr; }
  // All rows or none. False when they could not be written; the next call tries them again.
  bool save(double now);

 private:
  void importOldFile(const std::string& path);

  std::unique_ptr<engine::Storage> _storage;
  Rows _unsaved;
  bool _failed = false;
};

}  // namespace server
