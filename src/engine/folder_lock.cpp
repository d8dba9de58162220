#include "engine/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

namespace engine {

// A file system that knows no locks keeps nobody from playing.
std::unique_ptr<FolderLock> FolderLock::take(const std::string& folder) {
  std::unique_ptr<FolderLock> lock(new FolderLock(open(folder.c_str(), O_RDONLY | O_CLOEXEC)));
  if (flock(lock->_descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return nullptr;
  return lock;
}

FolderLock::~FolderLock() {
  if (_descriptor >= 0) close(_descriptor);
}

}  // namespace engine
