/*
 * Decides whether the editor's troop may attack or sweep a campaign battle, then starts that, or
 * offers to buy what is missing. Both buttons lead to run(), which tests one condition after
 * another and asks lack() what is short. offer() hands a callback to the purchase that notes it in
 * _awaited. The events in registerAll() then either clear that note or let resume() go through
 * run() again, with all its checks but without another offer.
 */
#include "kite/module/troop_module/chapter_attack.h"

#include "kite/event/campaign/fight.h"
#include "kite/event/event_name.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/module/troop_module/army_setting_page.h"

namespace kite {

void ChapterAttack::registerAll() {
  const auto refused = [this] { _awaited.reset(); };
  on<ChapterCountBuyRsp>([this] { resume(Lack::Attempts); });
  on<PlayerBuyEnergyRsp>([=, this](auto& answer) {
    // Answers of another type neither resume nor clear the wait. Of type 0, result 1 counts as
    // bought and any other result ends the wait.
    if (answer.type == 0) answer.result == 1 ? resume(Lack::Energy) : refused();
  });
  on<EventName::REQUEST_REFUSED>(refused);
}

void ChapterAttack::unload() {
  // A purchase still awaited is dropped, so the next load doesn't begin with an old one.
  _awaited.reset();
  Processable::unload();
}

bool ChapterAttack::checkSandangOpen() const {
  const auto& target = _editor.loadData();
  const auto* battle = ChapterManager::getBattleCfg(target.battleId);
  // The stars of a battle with a zyId are looked up under that id, those of others under their own
  // battleId.
  const auto onMap = target.zyId != 0 ? target.zyId : target.battleId;
  return battle && canSweep(*battle, the<ChapterManager>().getBattleStar(target.chapterId, onMap));
}

void ChapterAttack::run(Action action, Offer mayOffer) {
  if (action == Action::Sweep) {
    if (the<RoleManager>().getLevel() < sweepLevel) return showTip("army_49", sweepLevel);
    if (!checkSandangOpen())
      return showTip(_editor.loadData().zyId != 0 ? "army_sweep_stage" : "army_sweep_closed");
  }
  if (!_editor.troop().canAttack()) return showTip("army_50");
  // The fight that is under way may have taken the last energy: that is no reason to buy more.
  if (!the<FightManager>().isCanFight()) return;
  if (const auto missing = lack(); missing != Lack::Nothing) {
    if (mayOffer == Offer::Yes) offer({missing, action});
    return;
  }
  // An earlier offer may still be noted here. Left in place, its late answer would start a second
  // run.
  _awaited.reset();
  if (action == Action::Sweep) return sweep();
  _editor.loadData().newPlayer ? guideFight() : fight();
}

ChapterAttack::Lack ChapterAttack::lack() const {
  const auto battleId = _editor.loadData().battleId;
  if (_editor.loadData().enemyType == CorpsChapter) return Lack::Nothing;  // none are sold
  const auto type = ChapterManager::getChapterTypeByBattleId(battleId);
  // Type 1 is limited by energy, higher types by their remaining attempts.
  if (type == 1 && role().nengLiang <= 0) return Lack::Energy;
  if (type > 1 && the<ChapterManager>().getChapterCountByBattleId(battleId) <= 0)
    return Lack::Attempts;
  return Lack::Nothing;
}

void ChapterAttack::offer(Purchase purchase) {
  const auto sent = guard([=, this] {
    // The callback can come after the editor has been unloaded; then nothing is noted.
    if (isLoaded()) _awaited = purchase;
  });
  if (purchase.of == Lack::Energy)
    return the<CommanderManager>().energy.checkBuyEnergy(CommanderEnergy::Energy::BagFirst, sent,
                                                         "ArmySettingPage:onAttack");
  the<ChapterManager>().checkBuyCount(
      ChapterManager::getChapterTypeByBattleId(_editor.loadData().battleId),
      "ArmySettingPage:onBuyCount", sent);
}

void ChapterAttack::resume(Lack bought) {
  // The note is emptied before run() starts, so one purchase resumes one action. Bought energy
  // does nothing while attempts are awaited.
  if (_awaited && _awaited->of == bought) run(std::exchange(_awaited, {})->resumes, Offer::No);
}

void ChapterAttack::fight() const {
  const auto& target = _editor.loadData();
  // Set before the request goes out, so that a second tap stops at isCanFight() in run().
  the<FightManager>().setIsCanFight(false);
  the<FightManager>().reqFight(
      {target.battleId, target.enemyType == CorpsChapter ? CorpsChapterFight : ChapterFight,
       target.chapterId, target.zyId},
      _editor.getTroopInfo());
}

void ChapterAttack::guideFight() const {
  const auto& target = _editor.loadData();
  // The event reads the editor's target and troop, so it goes out before ArmyMod is closed below.
  dispatchEvent(EventName::GUIDE_FIGHT{target.pos, target.battleId, target.chapterId,
                                       _editor.troop().getTroopInfo().unitList});
  for (const auto* way : {"MailMod", "FightReportMod", "SpyMailMod", "ArmyMod"})
    the<ModuleManager>().close(way);
}

void ChapterAttack::sweep() const {
  const auto& target = _editor.loadData();
  SweepMod run{.zyId = target.zyId,
               .chapterId = target.chapterId,
               .id = target.battleId,
               .isJinbiReapir = _goldRepair == GoldRepair::Yes,
               .troop = _editor.getTroopInfo()};
  open(std::move(run));
}

}  // namespace kite
