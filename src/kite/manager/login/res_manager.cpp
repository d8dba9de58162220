/*
 * Gets pictures and sounds ready by using each of them once, one for each run of a timer. Pictures
 * are drawn in a node on HELL_LAYER and then held in _held; sounds are started and stopped at
 * once. During the login the runs also move the loading bar and finally report to LoginManager;
 * after the entry the remaining pictures follow at a slower pace. The type of a ResPreLoadCfg row
 * decides which of the two phases its pictures belong to.
 */
#include "kite/manager/login/res_manager.h"

#include "engine/audio.h"
#include "engine/log.h"
#include "engine/settings.h"
#include "engine/sprite.h"
#include "kite/config/audio.h"
#include "kite/config/login/preload.h"
#include "kite/data/resources.h"
#include "kite/event/event_name.h"
#include "kite/kit/platform.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/manager/login/login_manager.h"
#include "look/hud.h"
#include "look/scenery/base.h"

namespace kite {
namespace {

using Pictures = std::vector<engine::PictureRef>;

constexpr double slowly = 0.2;  // seconds between files while the player is playing

// The paths name groups of pictures, not files. A new path in the table needs a branch here;
// without one it yields no pictures and a line in the log.
Pictures picturesAt(const std::string& path) {
  Pictures pictures;
  if (path == "base/ground") {
    for (const auto& tile : look::baseGround()) pictures.push_back(tile.picture);
  } else if (path == "base/ships") {
    for (const auto& ship : look::mooredShips()) pictures.push_back(ship.art.picture);
  } else if (path == "base/clouds") {
    pictures = {look::cloudShadow()};
  } else if (path == "main/bars") {
    pictures = {look::hud::topBar(), look::hud::bottomBar(), look::hud::chatLine()};
  } else {
    engine::logLine("There are no pictures to preload at " + path);
  }
  return pictures;
}

}  // namespace

void ResManager::registerAll() {
  on<EventName::APP_MEMORY_RECOVERY_EVENT>([this] { clearData(); });
}

void ResManager::beginLoadRes() {
  stop();
  Pictures files;
  std::size_t awaited = 0;  // up to the last sheet
  for (const auto& row : config<ResPreLoadCfg>()) {
    const bool isImage = row.type == ResPreLoadCfg::Image;
    if (row.type == ResPreLoadCfg::ImageAfterScene || (isImage && isIos())) continue;
    const auto pictures = picturesAt(row.path);
    files.insert(files.end(), pictures.begin(), pictures.end());
    // Images that stand before the last sheet are awaited with it, those after it are not: 2 sheet
    // pictures, 1 image, 1 sheet picture and 3 images give 4 awaited of 7.
    if (!isImage && !pictures.empty()) awaited = files.size();
  }
  // Each run finds the picture of the run before it painted.
  const auto next = [this, files, awaited](double, int run) {
    // Runs count from 1, so the first one has nothing done yet.
    const auto done = std::size_t(run - 1);
    paint(done < files.size() ? files[done] : nullptr);
    if (done > awaited) return;
    // With 4 awaited, run 1 reports 0, run 3 reports 49.5 and run 5 reports 99. The separate case
    // for the end also covers 0 awaited, where the division would have no meaning: the first run
    // then reports 99.
    dispatchEvent(EventName::LOGIN_PRELOAD_PERCENT{
        done == awaited ? 99 : 99 * double(done) / double(awaited)});
    if (done == awaited) the<LoginManager>().setLoadResourceCompelte();
  };
  // One run more than there are files: it finds the last picture painted and clears the node.
  addCaller("ResLoadImage", next, int(files.size()) + 1, 0);
}

void ResManager::beginLoadAfterEnterScene() {
  Pictures files;
  for (const auto& row : config<ResPreLoadCfg>()) {
    if (row.type != ResPreLoadCfg::ImageAfterScene) continue;
    for (auto& picture : picturesAt(row.path)) files.push_back(std::move(picture));
  }
  // The empty entry clears the node after the last picture.
  files.push_back(nullptr);
  const auto next = [this, files](double, int run) { paint(files[std::size_t(run - 1)]); };
  addCaller("afterEnterScene", next, int(files.size()), slowly);
}

// A picture gets its pixels when it is first drawn, and keeps them while something holds it.
void ResManager::paint(const engine::PictureRef& picture) {
  // The node shows one picture at a time; _held keeps the earlier ones. Without a picture the node
  // leaves its layer, and the next picture puts it back.
  _ground->removeChildren();
  if (!picture) return _ground->remove();
  if (!_ground->parent()) the<LayerManager>().getLayer(HELL_LAYER)->add(_ground);
  _ground->add(engine::make<engine::Sprite>(picture));
  _held->push_back(picture);
}

void ResManager::beginLoadAudio() { preloadSounds(1, "loginSounds", 0); }

void ResManager::beginLoadNewbeeAudio() {
  if (!isIos()) preloadSounds(2, "newcomerSounds", slowly);
}

void ResManager::preloadSounds(std::int32_t preloadType, std::string_view timer, double pause) {
  std::vector<std::string> files;
  for (const auto& row : config<gameAudioCfg>()) {
    if (row.preloadType != preloadType || row.fileName.empty()) continue;
    // On iOS only files with "bgm" in their name are loaded ahead.
    if (!isIos() || row.fileName[0].find("bgm") != std::string::npos)
      files.push_back(resourcePath(the<engine::Settings>().resources, "audio/" + row.fileName[0]));
  }
  // Each run takes a file by its number, so an empty list must not start the timer.
  if (files.empty()) return;
  // The mixer keeps a file once it has started it.
  const auto next = [files](double, int run) {
    auto& audio = the<engine::Audio>();
    audio.stopEffect(audio.playEffect(files[std::size_t(run - 1)], false));
  };
  addCaller(timer, next, int(files.size()), pause);
}

void ResManager::stop() {
  reinit(Lifetime::Login);
  // The node is not bound to the login, so reinit() leaves it alone and it would go on holding its
  // last picture.
  paint(nullptr);
}

const ManagerRow<ResManager> resManagerRow;

}  // namespace kite
