#pragma once
#include <functional>
#include <memory>

#include "app/app_manager.h"
#include "engine/audio.h"
#include "engine/files.h"
#include "engine/settings.h"
#include "engine/storage.h"
#include "kite/game/game.h"
#include "sdk/sdk_stand_in.h"

namespace app {

// One player's phone with the client on it. A tour may play several.
class Device {
 public:
  // `pollServer` lets the local server work, and returns how much it had to do.
  Device(engine::Settings settings, engine::Clock& clock, engine::Size screen, engine::Audio& audio,
         std::function<std::size_t()> pollServer);
  ~Device();

  void makeCurrent();     // for the<T>()
  void restart();         // only what the client has written to the device remains
  void allowGreetings();  // the windows that open by themselves; also after a restart

  engine::Stage& stage() { return _stage; }
  sdk::SDKStandIn& sdk() { return _sdk; }
  AppManager& application() { return *_application; }

 private:
  std::unique_ptr<engine::Storage> openStorage();
  void start();
  void stop();

  // In the order in which they need each other.
  engine::Settings _settings;
  engine::Files _files;
  std::string _notice;
  std::unique_ptr<engine::Storage> _storage;
  engine::Audio& _audio;
  sdk::SDKStandIn _sdk;
  engine::Network _network;
  engine::Stage _stage;
  std::unique_ptr<kite::Game> _game;
  std::unique_ptr<AppManager> _application;
  engine::Owner _owner;
  bool _greets = false;
};

}  // namespace app
