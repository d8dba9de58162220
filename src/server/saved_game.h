#pragma once
#include <memory>

#include "server/world.h"

namespace engine {
class Storage;
}

namespace server {

// When the world was saved: by its own time, and by the clock of the device.
struct SavedTime {
  double world = 0, clock = 0;

  // The world's time when the device's clock shows this. The world never goes back. If somebody has
  // set the clock ahead and back again, the world keeps its lead and still goes on by what has
  // passed, up to a day; a longer absence uses up the lead.
  double continuedAt(double clockNow) const;
};

// The world on disk: one row for each part of a role, each record and each deadline.
class SavedGame {
 public:
  explicit SavedGame(const std::string& file);  // empty: nothing is saved
  ~SavedGame();

  // Returns when it was last saved. An empty game first takes over what `oldFile` holds, in
  // which earlier versions kept the whole world.
  SavedTime load(World& world, const std::string& oldFile);
  Rows* unsaved() { return _storage ? &_unsaved : nullptr; }
  // All rows or none. False when they could not be written; the next call tries them again.
  bool save(SavedTime now);

  // The server asks this before each step that it takes by itself. A step that has ended the whole
  // program twice would do so at every start, so it is left out: false. Once may have been a kill
  // from outside. To know it, steps are noted on the disk, but only after a run that ended before
  // all that was due was done, and until it is.
  bool mayBegin(const std::string& step);
  bool notesSteps() const { return _notesSteps; }
  void endSteps();

 private:
  void importOldFile(const std::string& path);
  void keepNameless(World& world, const std::string& text);

  std::unique_ptr<engine::Storage> _storage;
  Rows _unsaved;
  bool _failed = false;
  bool _notesSteps = false;
  std::string _fatalSteps;  // a line for each time
};

}  // namespace server
