/*
 * Turns relative paths into full ones below the resources or the writable folder and reads,
 * writes, lists and removes what lies there. Each method taking a relative path goes through
 * inside, which answers a refused path with an empty string; the calls after it treat that like a
 * missing file, so refusal needs no case of its own.
 */
#include "engine/files.h"

#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace engine {
namespace {

namespace fs = std::filesystem;

// The full path, or nothing when it would lead out of the folder, be it over a link.
std::string inside(const std::string& folder, std::string_view path) {
  if (!staysInside(path)) return {};
  std::string full = folder + "/" + std::string(path);
  std::error_code failure;
  // Links are resolved in the part that exists, so a file still to be written can be checked too.
  fs::path real = fs::weakly_canonical(full, failure);
  if (failure) return {};
  // From /data/w, a link to /etc gives "../../etc", which begins with ".." and is refused.
  fs::path way = real.lexically_relative(fs::weakly_canonical(folder, failure));
  return failure || way.empty() || *way.begin() == ".." ? std::string() : full;
}

}  // namespace

bool staysInside(std::string_view path) {
  // The length 3 is given because the set itself holds a zero character, which would otherwise end
  // it early.
  if (path.starts_with('/') || path.find_first_of(std::string_view(":\\\0", 3)) != path.npos)
    return false;
  fs::path parts(path);
  // Whole parts are compared: "a..b" passes, "a/../b" doesn't, although it would stay inside.
  return std::find(parts.begin(), parts.end(), "..") == parts.end();
}

Files::Files(std::string resources, std::string writable)
    : _resources(std::move(resources)), _writable(std::move(writable)) {}

std::string Files::resource(std::string_view path) const { return inside(_resources, path); }
std::string Files::writable(std::string_view path) const { return inside(_writable, path); }

bool Files::existsWritable(std::string_view path) const {
  std::error_code failure;
  return fs::exists(writable(path), failure);
}

std::optional<std::string> Files::readWritable(std::string_view path) const {
  return readFile(writable(path));
}

bool Files::write(std::string_view path, std::string_view bytes) const {
  std::string full = writable(path);
  std::error_code failure;
  if (!full.empty()) fs::create_directories(fs::path(full).parent_path(), failure);
  return writeFile(full, bytes);
}

bool Files::remove(std::string_view path) const {
  std::string full = writable(path);
  std::error_code failure;
  // An empty path or "." names the writable folder itself, which must not be removed.
  if (full.empty() || fs::equivalent(full, _writable, failure)) return false;
  // On failure remove_all returns the largest number, not 0, so the error has to be asked as well.
  return fs::remove_all(full, failure) > 0 && !failure;
}

std::vector<std::string> Files::list(std::string_view folder) const {
  std::vector<std::string> names;
  std::error_code failure;
  // With an error code, a folder that can't be opened gives the end at once, and so an empty list.
  for (fs::directory_iterator entry(writable(folder), failure), end; entry != end;
       entry.increment(failure))
    names.push_back(entry->path().filename());
  std::sort(names.begin(), names.end());
  return names;
}

std::optional<std::string> readFile(const std::string& fullPath) {
  std::error_code failure;
  if (!fs::is_regular_file(fullPath, failure)) return {};
  std::ifstream file(fullPath, std::ios::binary);
  std::string bytes(fs::file_size(fullPath, failure), '\0');
  if (!file.read(bytes.data(), std::streamsize(bytes.size()))) return {};
  return bytes;
}

bool writeFile(const std::string& fullPath, std::string_view bytes) {
  if (fullPath.empty()) return false;
  const std::string part = fullPath + ".part";
  std::FILE* file = std::fopen(part.c_str(), "wb");
  if (!file) return false;
  // The bytes must lie on the disk before the name does, or a dead battery leaves an empty file.
  bool written = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size() &&
                 std::fflush(file) == 0 && fsync(fileno(file)) == 0;
  // Closing comes first in the condition, so the file is closed even after a failed write.
  written = std::fclose(file) == 0 && written;
  written = written && std::rename(part.c_str(), fullPath.c_str()) == 0;
  if (!written) std::remove(part.c_str());
  return written;
}

// Without a "/" rfind gives npos, and adding 1 wraps to 0: the whole text is the name.
std::string fileName(std::string_view url) { return std::string(url.substr(url.rfind('/') + 1)); }

}  // namespace engine
