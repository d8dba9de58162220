#pragma once
#include "kite/game/base_manager.h"

namespace kite {

// Copies the log to the build's REMOTE_LOG_ADDR while the server has switched that on. Builds for
// players name no address, and send nothing.
class RemoteLog final : public BaseManager {
 public:
  ~RemoteLog() override { setOn(false); }
  void setOn(bool on);

 private:
  void registerAll() override;

  Lasting<std::unique_ptr<engine::Socket>> _logNet{this};
};

}  // namespace kite
