#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Resources come with the program and are only read; everything written goes below the writable
// folder. Relative paths only: one that leaves its folder is refused like a missing file.
class Files {
 public:
  Files(std::string resources, std::string writable);

  // The full path, whether it exists or not; empty when refused.
  std::string resource(std::string_view path) const;
  std::string writable(std::string_view path) const;  // the same below the writable folder

  bool existsWritable(std::string_view path) const;
  std::optional<std::string> readWritable(std::string_view path) const;
  bool write(std::string_view path, std::string_view bytes) const;  // makes its folder as well
  bool remove(std::string_view path) const;  // a file, or a folder with all in it
  std::vector<std::string> list(std::string_view folder) const;

 private:
  std::string _resources, _writable;
};

// Whether a relative path, as written, stays below the folder it is used in on every system.
bool staysInside(std::string_view path);
std::optional<std::string> readFile(const std::string& fullPath);
bool writeFile(const std::string& fullPath, std::string_view bytes);  // whole or not at all
std::string fileName(std::string_view url);                           // what follows the last "/"

}  // namespace engine
