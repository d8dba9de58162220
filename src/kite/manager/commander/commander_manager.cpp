/*
 * Handles what belongs to the commander as a whole: the message on a promotion, the answer to a
 * command upgrade and the help on experience. The separate areas are members of this manager and
 * reach one another through it, as chips and auras do.
 */
#include "kite/manager/commander/commander_manager.h"

#include "kite/event/commander/commander.h"
#include "kite/event/role/role.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {

void CommanderManager::registerAll() {
  on<EventName::JUNXIAN_LEVEL_CHANGE>([](auto& change) {
    const auto [level] = change;
    // The comparison works only while the role still holds its former rank. A demotion or a level
    // without a row shows nothing.
    if (const auto* rank = RoleManager::getJunXianCfg(level); rank && level > role().junXian)
      the<TipsWordManager>().showKeyWithBg("grade_promoted", getLang(rank->name));
  });
  on<CaptainUpgradeRsp>([](auto& tried) {
    // With the commander's screen closed the answer passes silently. On it, result 2 gives a tip
    // and 1 a sound.
    if (!isOpen<CommanderMod>()) return;
    if (tried.result == 2) showTip("commander_10046");
    if (tried.result != 1) return;
    the<AudioManager>().playAudio(3073);
  });
}

// The level is the key, so that the next one can follow at once.
void CommanderManager::reqCaptainUpgradeReq(Pay pay) {
  requestOnce<CaptainUpgradeRsp>(CaptainUpgradeReq{std::int32_t(pay)}, role().tongShuai);
}

void CommanderManager::showRoleExpTips() {
  the<AlertManager>().showPureTextTipsAlert(
      {"CommanderManager:showRoleExpTips", getLang("commander_10064")});
}

const ManagerRow<CommanderManager> commanderManagerRow;

}  // namespace kite
