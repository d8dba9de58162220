#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string_view>

#include "app/program.h"
#include "kite/kit/edition.h"

namespace {

// Where players keep their game: not below the program's own folder.
std::string stateFolder() {
  if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder)
    return std::string(folder) + "/kite";
  const char* home = std::getenv("HOME");
  return std::string(home && *home ? home : ".") + "/.local/share/kite";
}

int refuse(std::string_view argument) {
  std::fprintf(stderr, "%.*s is not understood; ./play --help lists the options\n",
               int(argument.size()), argument.data());
  return 2;
}

}  // namespace

int main(int count, char** arguments) {
  app::Options options;
  options.settings.writable = stateFolder();
  bool fresh = false;
  for (int i = 1; i < count; ++i) {
    std::string_view name = arguments[i];
    const char* value = i + 1 < count ? arguments[i + 1] : nullptr;
    if (name == "--headless")
      options.headless = true;
    else if (name == "--fresh")
      fresh = true;
    else if (!value)
      return refuse(name);
    else if (name == "--tour")
      options.tour = value, options.headless = true, ++i;
    else if (name == "--edition" && kite::findEdition(value))
      options.settings.edition = value, ++i;
    else if (name == "--edition")
      return refuse(value);
    else if (name == "--pictures")
      options.pictures = value, ++i;
    else if (name == "--height" && std::atoi(value) > 0)
      options.height = std::atoi(value), ++i;
    else if (name == "--server")
      options.server = std::atoi(value), ++i;
    else if (name == "--connect") {
      const std::string address = value;
      const auto colon = address.rfind(':');
      if (colon == std::string::npos) return refuse(address);
      options.settings.host = address.substr(0, colon);
      options.settings.port = std::atoi(address.c_str() + colon + 1);
      ++i;
    } else
      return refuse(name);
  }
  std::error_code error;
  // Tours begin as a new player and leave nothing behind.
  if (!options.tour.empty()) {
    options.settings.writable =
        (std::filesystem::temp_directory_path(error) / "kite-tour").string() +
        std::to_string(std::hash<std::string>()(options.tour + options.pictures));
    fresh = true;
  }
  if (fresh) std::filesystem::remove_all(options.settings.writable, error);
  std::filesystem::create_directories(options.settings.writable, error);
  if (error) {
    std::fprintf(stderr, "%s can't be written: %s\n", options.settings.writable.c_str(),
                 error.message().c_str());
    return 1;
  }
  if (options.server) return app::runServer(options.server, options.settings.writable);

  app::Program program(options);
  if (const std::string problem = program.start(); !problem.empty()) {
    std::fprintf(stderr, "%s\n", problem.c_str());
    return 1;
  }
  return options.tour.empty() ? program.play() : program.tour();
}
