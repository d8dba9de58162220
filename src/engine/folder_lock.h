#pragma once
#include <memory>
#include <string>

namespace engine {

// Keeps other programs out of a folder for as long as it lives. The system lets go when the process
// ends, however it ends.
class FolderLock {
 public:
  // Null when another program holds it. The folder has to exist.
  static std::unique_ptr<FolderLock> take(const std::string& folder);
  ~FolderLock();

 private:
  explicit FolderLock(int descriptor) : _descriptor(descriptor) {}

  const int _descriptor;
};

}  // namespace engine
