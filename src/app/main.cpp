#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "app/command_line.h"

namespace {

// Where players keep their game: not below the program's own folder.
std::string stateFolder() {
  if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder)
    return std::string(folder) + "/kite";
  const char* home = std::getenv("HOME");
  return std::string(home && *home ? home : ".") + "/.local/share/kite";
}

// Tables, texts and pictures are read from the project's folder. The program stands in build/<kind>
// below it, and a double click may start it from anywhere.
bool enterProject(const std::string& resources, const char* program) {
  std::error_code error;
  if (std::filesystem::is_directory(resources, error)) return true;
  const auto place = std::filesystem::weakly_canonical(program, error).parent_path();
  std::filesystem::current_path(place.parent_path().parent_path(), error);
  return !error && std::filesystem::is_directory(resources, error);
}

void print(const std::string& problem) { std::fprintf(stderr, "%s\n", problem.c_str()); }

// After a double click nobody reads what is printed.
int fail(const std::string& problem, const app::Options& options) {
  print(problem);
  if (!options.headless && !options.server) engine::Window::showNotice("Kite", problem);
  return 1;
}

int run(const app::Options& options) {
  app::Program program(options);
  if (const auto problem = program.start(); !problem.empty()) return fail(problem, options);
  return options.tour.empty() ? program.play() : program.tour();
}

}  // namespace

int main(int count, char** arguments) {
  app::Options options;
  options.settings.writable = stateFolder();
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (const auto problem = app::readOptions(words, options); !problem.empty()) {
    print(problem);
    return 2;
  }
  if (!enterProject(options.settings.resources, arguments[0]))
    return fail("The game's tables and texts can't be found. Start it with ./play.", options);
  std::unique_ptr<engine::FolderLock> lock;
  if (const auto problem = app::claimFolder(options, lock); !problem.empty())
    return fail(problem, options);
  if (options.server) return app::runServer(options.server, options.settings.writable);

  const int result = run(options);
  std::error_code error;
  if (!options.tour.empty()) std::filesystem::remove_all(options.settings.writable, error);
  return result;
}
