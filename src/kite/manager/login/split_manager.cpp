/*
 * Fetches the part of the resources that a split installation comes without: it finds out whether
 * the package is needed, downloads the archive, unpacks it and puts the folder to use. The state
 * in _package governs this, and startLoad() begins only from Unchecked, Needed or Failed, so it
 * may be called repeatedly. Download and unpacking report through the same kind of callbacks. How
 * success and failure are told depends on whether the loading screen is open.
 */
#include "kite/manager/login/split_manager.h"

#include "engine/files.h"
#include "engine/storage.h"
#include "kite/data/resources.h"
#include "kite/event/login/login.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/rule/rates.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

using namespace EventName;

constexpr auto versionKey = "SplitVersion";
constexpr int lastWholeVersion = 201, alertedFailures = 4, queuePlace = 90;
constexpr double retrySeconds = 3;

const engine::Settings& settings() { return the<engine::Settings>(); }
int installVersion() { return std::atoi(settings().INSTALL_VERSION.c_str()); }

// Below the writable folder. The archive is unpacked into the folder of the same name.
std::string folder() { return "new_version_" + std::to_string(installVersion()) + "/split"; }
std::string archive() { return folder() + ".zip"; }

// Test servers have addresses of their own. Empty if there is none.
std::string updateAddress() {
  const auto own = the<sdk::SDKManager>().getClientUpdateUrl();
  const auto type = the<LoginManager>().getCurServer().ps_type;
  if (type == 1) {
    const auto* path = !isAbroad()            ? "/package/tarn"
                       : isPublisherEdition() ? "/package/pimo"
                                              : "/package/fanti";
    return settings().testUpdateAddress + path;
  }
  if (type != 2) return own;
  // Only the part up to ".com" is replaced: a path such as "/package/a" behind it is appended to
  // the preview address. The 4 is the length of ".com".
  const auto host = own.find(".com");
  return host == std::string::npos ? "" : settings().previewUpdateAddress + own.substr(host + 4);
}

}  // namespace

void SplitManager::registerAll() {
  on<LOGIN_IS_LOADING>([this](auto& loading) {
    // Adds to the answer, so that a yes from another listener stays.
    loading.yes |= getState() == SplitState::Downloading || getState() == SplitState::Unpacking;
  });
}

bool SplitManager::isSplitPkgLoaded(AutoStart autoStart) {
  auto& state = _package->state;
  // The files are looked at only while the state is unknown; later calls answer from the state.
  if (state == SplitState::Unchecked) {
    const auto installed = std::atoi(the<engine::Storage>().text(versionKey).c_str());
    if (!engine::readFile(settings().resources + "/split.txt")) {
      state = SplitState::NotSplit;
    } else if (installVersion() <= lastWholeVersion || installed == installVersion()) {
      state = SplitState::Ready;
      useSplitResources(settings().writable + "/" + folder());
    } else {
      state = SplitState::Needed;
    }
  }
  if (autoStart == AutoStart::Yes) startLoad();
  return state == SplitState::NotSplit || state == SplitState::Ready;
}

void SplitManager::startLoad() {
  auto& state = _package->state;
  if (state != SplitState::Unchecked && state != SplitState::Needed && state != SplitState::Failed)
    return;
  _package->loadStarted = true;
  // Set before anything can fail, so that onFailed() has the last word on the state.
  state = SplitState::Downloading;
  const auto address = updateAddress();
  if (address.empty()) return onFailed();
  // Runs when the download is complete. Only the second step leads to onFinished().
  const auto unpack = [this] {
    _package->state = SplitState::Unpacking;
    the<LoaderManager>().decompress(archive(), callbacks([this] { onFinished(); }));
  };
  the<LoaderManager>().load(address + "/split_pkg/split_" + settings().INSTALL_VERSION + ".zip",
                            archive(), LoaderManager::Mode::Async, callbacks(unpack));
}

LoaderManager::Callbacks SplitManager::callbacks(std::function<void()> done) {
  return {.progressFunc = [this](auto, const LoaderData& data) { onProgress(data); },
          .completeFunc = [done](auto, auto&) { done(); },
          .errorFunc = [this](auto, auto&) { onFailed(); }};
}

// Each of the two steps counts from 0 to 100, rounded down: 50 of 60 bytes give 83.
void SplitManager::onProgress(const LoaderData& data) {
  const auto percent = int(
      std::clamp<std::int64_t>(divided(data.doneSize * 100, data.totalSize, Round::Down), 0, 100));
  const auto* text = getState() == SplitState::Downloading ? "codeWord_48" : "codeWord_49";
  // A new player does not wait for the package, so the loading screen's percent is left alone.
  if (_package->isNewPlayer == false)
    dispatchEvent(LOGIN_UPDATE_PERCENT{getLang(text), double(percent)});
  dispatchEvent(SPLI_PKG_PROGRESS{int(getState()), percent, _package->reloadCount});
  the<MainManager>().showQueues(
      queuePlace,
      {{.icon = "cloud-download", .totalTime = 1, .ready = getLang("split_progress", percent)}});
}

void SplitManager::onFinished() {
  _package->state = SplitState::Ready;
  // Stored only after the unpacking, so a download or unpacking that was cut short is found as
  // needed at the next start.
  the<engine::Storage>().setText(versionKey, settings().INSTALL_VERSION);
  the<engine::Files>().remove(archive());
  useSplitResources(settings().writable + "/" + folder());
  the<MainManager>().showQueues(queuePlace, {});
  // Ends the wait of LoginManager, which matters only while the loading screen is open.
  if (_package->isNewPlayer == false && isOpen<LoginLoadingMod>())
    dispatchEvent(SPLI_LOAD_COMPLETE{});
  dispatchEvent(SPLI_PKG_PROGRESS{int(getState())});
}

void SplitManager::onFailed() {
  // Failed is one of the states from which startLoad() may begin again, so it must be set before a
  // new try.
  _package->state = SplitState::Failed;
  dispatchEvent(SPLI_PKG_PROGRESS{int(getState())});
  // Behind the loading screen's back the download is tried again after 3 seconds, as often as it
  // fails.
  if (!isOpen<LoginLoadingMod>()) {
    ++_package->reloadCount;
    removeCaller("startLoadXX");
    // The timer of an earlier failure is removed first, so that one retry is pending at a time.
    addCaller("startLoadXX", [this] { startLoad(); }, 1, retrySeconds);
  } else if (++_package->failedCount > alertedFailures) {
    dispatchEvent(GO_ON_UPDATE{});
  } else {
    the<AlertManager>().showReloginAlert(
        "SplitManager:startLoad", getLang("codeWord_50"), [this] { startLoad(); },
        [] { the<sdk::SDKManager>().exitGame(); });
  }
}

const ManagerRow<SplitManager> splitManagerRow;

}  // namespace kite
