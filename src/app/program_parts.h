#pragma once
#include <map>
#include <set>

#include "app/device.h"
#include "app/program.h"
#include "server/server.h"

namespace app {

inline constexpr auto firstDevice = "first";

void sleep(double seconds);

// In the order in which they need each other.
struct Program::Parts {
  explicit Parts(const Options& options);

  engine::Settings settings;
  engine::Clock clock;
  std::unique_ptr<engine::Audio> audio;
  std::unique_ptr<server::Server> server;
  std::unique_ptr<engine::Window> window;
  std::map<std::string, std::unique_ptr<Device>> devices;
  Device* shown = nullptr;
  double lastFrame = clock.seconds();
  bool isClosed = false, isInScript = false;
  // The screens that a tour reached, and those that its step "open" opened without a way to them.
  std::set<std::string_view> reached, opened;

  void startServer();
  void show(const std::string& name);  // starts the device of this name, unless it runs already
  void frame(double dt);
  void noteScreens();
};

}  // namespace app
