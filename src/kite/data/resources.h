#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace kite {

struct TextFile {
  std::string name;  // below the resource folder, for messages
  std::string text;
};

// What is kept as text files, for people to write: <path>.txt and all <path>/*.txt, by name. So
// each feature can have a file of its own.
std::vector<TextFile> textFiles(const std::string& path);

// Where they lie; "res" below the working folder at first. All tables and texts are read anew, and
// pointers to earlier rows become invalid, so only the start of the program and tests call this.
void useResources(std::string folder);
// The unpacked split package. It supplies the files that the resource folder lacks; what has been
// read already stays as it is.
void useSplitResources(std::string folder);
// Where a resource lies, given its name below `folder`, which is the resource folder.
std::string resourcePath(const std::string& folder, const std::string& name);
// Grows with each change of the folder.
std::uint32_t resourcesVersion();

}  // namespace kite
