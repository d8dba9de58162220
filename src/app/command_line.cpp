/*
 * Turns the words of the command line into Options and then settles which folder this run may
 * write to. readOptions() goes through the words in order and stops at the first problem, after
 * which the options may be half filled. claimFolder() needs the finished options, because a tour,
 * a connecting game and a fresh start each treat the folder differently. It leaves the caller
 * holding the lock, which has to live as long as the folder is in use.
 */
#include "app/command_line.h"

#include <charconv>
#include <cstdio>
#include <filesystem>

#include "kite/kit/edition.h"

namespace app {
namespace {

namespace fs = std::filesystem;

constexpr int highestPort = 65535, mostConnectingGames = 16;
constexpr int lowestWindow = 568, tallestWindow = 8192;

// 0 unless the whole text is a number from 1 to `highest`.
int numberUpTo(std::string_view text, int highest) {
  int number = 0;
  // from_chars reports an error for empty text and for a number too large for an int. For "80x" it
  // succeeds but stops at the x, so the end is compared too.
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  const bool isNumber = error == std::errc() && end == text.data() + text.size();
  return isNumber && number >= 1 && number <= highest ? number : 0;
}

std::string notUnderstood(const std::string& argument) {
  return argument + " is not understood; ./play --help lists the options.";
}

std::string readOption(const std::string& name, const std::string& value, Options& options) {
  if (name == "--tour") {
    options.tour = value;
    // A tour implies headless, so --headless need not be given with it.
    options.headless = true;
  } else if (name == "--pictures") {
    options.pictures = value;
  } else if (name == "--edition") {
    if (!kite::findEdition(value)) return notUnderstood(value);
    options.settings.edition = value;
  } else if (name == "--height") {
    // Text that is not a number, or is above the limit, comes back as 0. That is below the lowest
    // height, so one comparison catches every bad value.
    if ((options.height = numberUpTo(value, tallestWindow)) < lowestWindow)
      return value + " is not a height. The window can be 568 to 8192 pixels high.";
  } else if (name == "--server") {
    if (!(options.server = numberUpTo(value, highestPort)))
      return value + " is not a port. A port is a number from 1 to 65535.";
  } else if (name == "--connect") {
    // The last colon divides the two, so "::1:8080" gives the host "::1" and port 8080. Without a
    // colon, npos + 1 wraps to 0 and substr stays in range; the check below then rejects the
    // value.
    const auto colon = value.rfind(':');
    options.settings.host = value.substr(0, colon);
    options.settings.port = numberUpTo(value.substr(colon + 1), highestPort);
    if (colon == 0 || colon == value.npos || options.settings.port == 0)
      return value + " is not an address. Write HOST:PORT, with a port from 1 to 65535.";
  } else {
    return notUnderstood(name);
  }
  return {};
}

std::string makeAndLock(const std::string& folder, std::unique_ptr<engine::FolderLock>& lock) {
  std::error_code error;
  fs::create_directories(folder, error);
  if (error) return folder + " can't be written: " + error.message();
  lock = engine::FolderLock::take(folder);
  return lock ? ""
              : "The game is already running. Close it first, or the server that uses " + folder +
                    ".";
}

std::string moveAside(const std::string& folder) {
  std::error_code error;
  if (fs::is_empty(folder, error)) return {};
  std::string aside = folder + ".old";
  // Earlier copies are never overwritten: after kite.old come kite.old2, kite.old3 and so on,
  // until a name is free.
  for (int number = 2; fs::exists(aside, error); ++number)
    aside = folder + ".old" + std::to_string(number);
  fs::rename(folder, aside, error);
  if (error) return "The old game can't be moved to " + aside + ": " + error.message();
  std::printf("The old game is kept in %s\n", aside.c_str());
  return {};
}

}  // namespace

std::string readOptions(std::span<const std::string> arguments, Options& options) {
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    if (name == "--headless") {
      options.headless = true;
    } else if (name == "--console") {
      options.settings.OPEN_CHEAT = true;
    } else if (name == "--fresh") {
      options.fresh = true;
    } else if (++i == arguments.size()) {
      // The last word has no value after it. Trying it with an empty one on throwaway options
      // shows whether the name is known: only an unknown name gives back exactly this sentence.
      Options unused;
      const bool isKnown = readOption(name, {}, unused) != notUnderstood(name);
      return isKnown ? name + " needs a value after it." : notUnderstood(name);
    } else if (auto problem = readOption(name, arguments[i], options); !problem.empty()) {
      return problem;
    }
  }
  if (options.headless && options.tour.empty() && options.server == 0)
    return "--headless needs --tour FILE.";
  // A tour's clock does not wait for a server that runs in real time.
  if (int(!options.tour.empty()) + (options.server != 0) + (options.settings.port != 0) > 1)
    return "Only one of --tour, --server and --connect can be given.";
  return {};
}

std::string claimFolder(Options& options, std::unique_ptr<engine::FolderLock>& lock) {
  std::string& folder = options.settings.writable;
  std::error_code error;
  if (!options.tour.empty()) {  // it begins as a new player
    // The name depends on the tour and its pictures folder, so different tours can run side by
    // side, while the same one started twice meets the lock.
    folder = (fs::temp_directory_path(error) / "kite-tour").string() +
             std::to_string(std::hash<std::string>()(options.tour + options.pictures));
  } else if (options.settings.port != 0) {  // the server that it connects to may hold the usual one
    const std::string usual = folder;
    for (int number = 1; number <= mostConnectingGames; ++number) {
      folder = usual + "-connect" + std::to_string(number);
      // The lock taken here is only a trial and ends with the condition; makeAndLock() takes the
      // real one. If all sixteen folders are in use, the last stays chosen and makeAndLock()
      // reports it.
      if (!fs::exists(folder, error) || engine::FolderLock::take(folder)) break;
    }
  }
  if (auto problem = makeAndLock(folder, lock); !problem.empty()) return problem;
  // The folder is emptied or moved only after it has been locked, so a game that is running there
  // keeps its files.
  if (!options.tour.empty()) {
    fs::remove_all(folder, error);
  } else if (!options.fresh) {
    return {};
  } else if (auto problem = moveAside(folder); !problem.empty()) {
    return problem;
  }
  // The old lock belongs to a folder that has been removed or renamed. It is let go first, and
  // then the new folder is made and locked in its turn.
  lock = nullptr;
  return makeAndLock(folder, lock);
}

}  // namespace app
