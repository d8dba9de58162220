#pragma once
#include <memory>
#include <string>

#include "engine/settings.h"
#include "engine/window.h"

namespace app {

class Tour;

// What the command line says.
struct Options {
  engine::Settings settings;
  bool headless = false;
  bool fresh = false;                             // the old game is moved aside
  int height = engine::Window::Options{}.height;  // of the window, in pixels
  std::string tour, pictures = "pictures";
  int server = 0;  // only the game server, on this port
};

// The whole program: the game in its window and, unless it plays elsewhere, the local server.
class Program {
 public:
  explicit Program(Options options);
  ~Program();

  // Empty when everything stands, else a sentence for the player.
  std::string start();
  int play();  // until the window is closed
  // Plays steps of tours; it ends before the program.
  std::unique_ptr<Tour> guide();
  int tour();  // as fast as the machine can
  // One frame of game time, network included.
  void frame(double dt);

 private:
  struct Parts;
  void step();
  std::unique_ptr<Tour> newTour();

  const Options _options;
  std::unique_ptr<Parts> _parts;
};

int runServer(int port, const std::string& folder);

}  // namespace app
