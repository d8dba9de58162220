/*
 * Finds text files below a resource folder, with a second folder to fall back on. Both are state
 * shared by all callers: useResources also clears the second one, so useSplitResources has to come
 * after it.
 */
#include "kite/data/resources.h"

#include <algorithm>
#include <filesystem>

#include "engine/files.h"

namespace kite {
namespace {

std::string resourceFolder = "res";
std::string splitFolder;
std::uint32_t version = 1;

}  // namespace

std::vector<TextFile> textFiles(const std::string& path) {
  std::vector<std::string> names{path + ".txt"};
  // With an error code, a folder that doesn't exist gives no entries instead of an exception.
  std::error_code missing;
  for (const auto& file : std::filesystem::directory_iterator(resourceFolder + '/' + path, missing))
    if (file.path().extension() == ".txt")
      names.push_back(path + '/' + file.path().filename().string());
  // The file named after the path itself stays first; the others are sorted, since a directory
  // lists them in no certain order.
  std::sort(names.begin() + 1, names.end());
  std::vector<TextFile> files;
  for (const std::string& name : names)
    if (auto text = engine::readFile(resourcePath(resourceFolder, name)))
      files.push_back({name, std::move(*text)});
  return files;
}

void useSplitResources(std::string folder) { splitFolder = std::move(folder); }

std::string resourcePath(const std::string& folder, const std::string& name) {
  const auto own = folder + '/' + name;
  std::error_code missing;
  return splitFolder.empty() || std::filesystem::exists(own, missing) ? own
                                                                      : splitFolder + '/' + name;
}

void useResources(std::string folder) {
  splitFolder.clear();
  resourceFolder = std::move(folder);
  ++version;
}

std::uint32_t resourcesVersion() { return version; }

}  // namespace kite
