#pragma once
#include "kite/game/base_manager.h"
#include "kite/game/free_uses.h"
#include "kite/message/officer/draw.h"

namespace kite {

// The prize board and the counters of the officer draw.
class OfficerDraws final : public BaseManager {
 public:
  // Empty until the server has sent them.
  const std::optional<GeneralDrawPrizesRsp>& getJunguanDrawInfo() const { return _session->info; }
  FreeUses& freeDraws() { return _session->free; }
  int getJunguanDrawHasFree() const;
  void tellBadge() const;

  void reqPrizes() { request(GeneralDrawPrizesReq{}); }
  void reqDraw(StaffDraw type) { request(GeneralDrawReq{int(type)}); }
  void reqReset() { requestOnce<GeneralDrawResetRsp>(GeneralDrawResetReq{}); }

 private:
  struct Session {
    std::optional<GeneralDrawPrizesRsp> info;
    FreeUses free;
  };
  void registerAll() override;
  GeneralDrawPrizesRsp& info();
  void countFreeDraws();

  PerLogin<Session> _session{this};
};

}  // namespace kite
