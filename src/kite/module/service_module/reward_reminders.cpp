#include "kite/event/service/task.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/service/task.h"

namespace kite {
namespace {

using namespace engine;

// The daily pay of the player's military rank.
class GradeRewardModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("commander_10042"));
    const auto* rank = RoleManager::getJunXianCfg(role().junXian);
    auto pay = rank ? rank->jiangli : std::vector<ItemCount>();
    std::erase_if(pay, [](const ItemCount& item) { return item.count == 0; });
    const auto name = getLang(rank ? rank->name : "common_none");
    return sheet({row({brassIcon("rank-3", 96)}),
                  centred(getLang("commander_10017", name), look::bodyText(21)),
                  rewards(pay, {.side = 96, .gap = 0, .names = true}),
                  dialogButton("common_10001", [] {
                    the<MainManager>().reqRewardReminderDrawReq(GameDef::MOD_REWARDS_GRADE_ID);
                  })});
  }
  void registerAll() override {
    on<RewardReminderDrawRsp>([this] { close(); });
  }
};
const ModuleRow<GradeRewardModule, GradeRewardMod> gradeRow;

}  // namespace
}  // namespace kite
