/*
 * Runs one client: what belongs to the phone (files, storage, network, stage) lives as long as the
 * Device, while the Game and its AppManager are built by start() and torn down by stop(). A
 * restart goes through both and reopens the storage between them. Code that uses the<T>() finds
 * the current game, so makeCurrent() has to come before work on a device when there are several.
 */
#include "app/device.h"

#include <chrono>

#include "app/managers.h"
#include "engine/log.h"
#include "kite/core/file_loader.h"
#include "kite/game/current_game.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/greetings.h"

namespace app {

// The name is made from the clock on first use and then kept in the storage, so it stays the same
// after a restart.
static std::string deviceName(engine::Storage& storage) {
  if (storage.text("deviceId").empty())
    storage.setText("deviceId",
                    std::to_string(std::chrono::system_clock::now().time_since_epoch().count()));
  return storage.text("deviceId");
}

// Members are set up in the order of the class, not of this list: openStorage() needs _settings
// and _notice, and deviceName() needs the open storage.
Device::Device(engine::Settings settings, engine::Clock& clock, engine::Size screen,
               engine::Audio& audio, std::function<std::size_t()> pollServer)
    : _settings(std::move(settings)),
      _files(_settings.resources, _settings.writable),
      _storage(openStorage()),
      _audio(audio),
      _sdk(deviceName(*_storage)),
      _stage(clock, screen) {
  // Phases of a frame that are not the engine's own: Network here, Timers by the game.
  _stage.every(engine::Phase::Network, _owner, [this, pollServer](double) {
    pollServer();
    _network.poll();
  });
  start();
  // The notice was written by openStorage(), but it can only be shown now, as TipsWordManager
  // exists only after start().
  if (_notice.empty()) return;
  engine::logLine(_notice);
  kite::the<kite::TipsWordManager>().showKeyWithTime("login_settingsLost", 5);
}

Device::~Device() { stop(); }

void Device::makeCurrent() { kite::makeCurrent(_game.get()); }

void Device::allowGreetings() {
  _greets = true;
  kite::the<kite::Greetings>().enable();
}

void Device::restart() {
  stop();
  _stage.root().removeChildren();
  // The old storage is closed before the same file is opened again; a plain assignment would open
  // the second while the first still stands.
  _storage = nullptr;
  _storage = openStorage();
  start();
}

std::unique_ptr<engine::Storage> Device::openStorage() {
  const std::string& folder = _settings.writable;
  return engine::Storage::open(folder.empty() ? "" : folder + "/storage.db", _notice);
}

void Device::start() {
  kite::makeCurrent(nullptr);  // this game does not lie within another device's
  _game = std::make_unique<kite::Game>(
      _stage, [this](const std::string& host, int port, engine::Socket::Handlers handlers) {
        return engine::Socket::connect(_network, host, port, std::move(handlers));
      });
  _game->lend(_settings);
  _game->lend(_files);
  _game->lend(*_storage);
  _game->lend(_audio);
  _game->lend<sdk::SDKManager>(_sdk);
  _game->add<kite::LoaderManager>(kite::fileLoaders(_network, _files));
  addManagers(*_game);
  if (_greets) allowGreetings();
  _game->start();
  _application = std::make_unique<AppManager>();
  _application->run();
}

void Device::stop() {
  // What is destroyed below may still call the<T>(), so this game is made current first. The
  // application goes before the game that it uses.
  makeCurrent();
  _application = nullptr;
  _game = nullptr;
}

}  // namespace app
