#include "kite/message/role/role.h"
#include "kite/rule/activity/ids.h"
#include "server/activity/run.h"
#include "server/answer.h"

// There is no service for verified or bound accounts here, and a client's own word proves nothing.
// Only the developer's "deed Verified 1" makes an account count as such.
namespace server {
namespace {

bool isVerified(const Player& p) { return counted(p.state(), Deed::Verified) > 0; }

bool check(Run& run, const ActLotteryReq&, ActLotteryRsp& answer) {
  answer.param1 = !isVerified(run.p);
  return true;
}

const RulesRow account(GameDef::YYHD_REAL_IDCAR, {.draw = check});

const Feature certificates([] {
  answer<RealNameCertifyReq>([](Player& p, auto&) { return RealNameCertifyRsp{isVerified(p)}; });
});

}  // namespace
}  // namespace server
