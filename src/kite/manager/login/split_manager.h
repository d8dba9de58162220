#pragma once
#include "kite/core/loader_manager.h"
#include "kite/game/base_manager.h"

namespace kite {

// Some builds ship without a part of their resources. This fetches and unpacks that part, the split
// package, through LoaderManager. Its state outlives every login.
class SplitManager final : public BaseManager {
 public:
  enum class SplitState : std::int8_t {
    Needed = -1,
    NotSplit,
    Downloading,
    Unpacking,
    Ready,
    Failed,
    Unchecked
  };
  enum class AutoStart : bool { No, Yes };

  // True when the package is ready or not needed.
  bool isSplitPkgLoaded(AutoStart autoStart = AutoStart::No);
  // Only a player who is known not to be new waits for the package on the loading screen.
  void setIsNewPlayer(bool isNew) { _package->isNewPlayer = isNew; }
  void startLoad();
  SplitState getState() const { return _package->state; }
  bool loadStarted() const { return _package->loadStarted; }

 private:
  struct Package {
    SplitState state = SplitState::Unchecked;
    std::optional<bool> isNewPlayer;
    bool loadStarted = false;
    int reloadCount = 0, failedCount = 0;
  };
  void registerAll() override;
  const engine::Owner& timerOwner() const override { return *this; }
  LoaderManager::Callbacks callbacks(std::function<void()> done);
  void onProgress(const LoaderData& data);
  void onFinished();
  void onFailed();

  Lasting<Package> _package{this};
};

}  // namespace kite
