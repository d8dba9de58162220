/*
 * Shows a corps chapter as a map on which each battle carries a health bar, a chest or neither.
 * Each refresh reads the battles from CorpsChapterManager and builds a new BattleMap, so the page
 * keeps no battle state of its own. A tap on a battle either claims its reward, shows a tip or
 * passes the id to the caller's attack function. When the player leaves the corps, the army and
 * battle windows close.
 */
#include "kite/module/campaign_module/corps_battle_page.h"

#include "kite/event/campaign/chapter.h"
#include "kite/event/troop/army.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/corps/corps_chapter_manager.h"
#include "kite/module/campaign_module/battle_map.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;

CorpsChapterManager& chapters() { return the<CorpsChapterManager>(); }

void claim(std::int32_t battleId) {
  const auto* row = battleCfg(battleId);
  const auto send = [battleId] { chapters().reqCorpsCopyRewardReq(battleId); };
  // A battle without a config row or with a price of 0 or less is claimed without a question.
  // Otherwise the request waits for a yes, which is why `send` holds the id by value.
  if (!row || row->gongxian_xiaohao <= 0) return send();
  ask({.name = "BattleCityCell.getJTReward",
       .text = getLang("chapter_1045", row->gongxian_xiaohao),
       .yes = send,
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_JUNTUAN_GONGXIAN, row->gongxian_xiaohao}});
}

NodeRef chestOf(const CorpsBattle& battle) {
  auto chest =
      chestPicture(battle.state == CorpsCopy::Claimed ? Chest::Claimed : Chest::Waiting, 96);
  chest->setName("chest" + std::to_string(battle.id));
  // The tap keeps copies, because `battle` belongs to a list that ends with doRefresh().
  onTap(*chest, [id = battle.id, isClaimed = battle.state == CorpsCopy::Claimed] {
    isClaimed ? chapters().reqCorpsCopyRewardReq(id) : claim(id);
  });
  return chest;
}

NodeRef healthOf(const CorpsBattle& battle) {
  return look::bar({look::BarKind::Red, 150, 20}, double(battle.curHp), double(battle.maxHp),
                   formatNumber(double(battle.curHp)) + " / " + formatNumber(double(battle.maxHp)));
}

class CorpsBattlePage final : public BasePage {
 public:
  CorpsBattlePage(std::int32_t chapterId, std::function<void(std::int32_t)> attack)
      : _chapterId(chapterId), _attack(std::move(attack)) {}

 private:
  NodeRef initUI() override {
    auto bar = stack({.height = 64}, {grow(make<Sprite>(look::picture::band())), _attempts});
    return grow(column({.across = Align::Fill}, {grow(_room), bar}));
  }

  void registerAll() override {
    refreshOn<EventName::JUNTUAN_CHAPTER_UPDATE_BATTLE, CorpsChapterInfoRsp>();
    // A change of the counter rewrites the attempts line only and leaves the map standing.
    on<EventName::UPDATE_CORPS_COUNTER>([this] { showAttempts("chapter_1054"); });
    on<EventName::CORPS_LEFT>([] {
      closeModule<ArmyMod>();
      closeModule<BattleMod>();
    });
  }

  void doRefresh() override {
    showAttempts("chapter_1052");
    const auto battles = chapters().getBattles(_chapterId);
    ChapterInfo won{_chapterId};
    // The map is built from hisState, while the loop below overwrites isPass in each cell with the
    // present state.
    for (const auto& battle : battles)
      if (battle.hisState == 1) won.battleList.push_back({battle.id});
    auto map =
        make<BattleMap>(won, BattleMap::Taps{[this](std::int32_t id) { tapBattle(id); }, [] {}});
    map->fitToScreen();
    bool isFirstAlive = true;
    for (const auto& battle : battles) {
      auto* cell = map->cell(battle.id);
      if (!cell) continue;
      // Depends on Alive coming before RewardWaits and Claimed in CorpsCopy.
      const bool isDestroyed = battle.state > CorpsCopy::Alive;
      auto entry = cell->getBattleInfo();
      entry.battle.isPass = isDestroyed;
      entry.open = battle.open;
      // The exchange runs only for an open battle that still stands, so the first such one in list
      // order takes the focus. If battle 1 is destroyed and 2 and 3 are open, 2 gets it and 3 does
      // not.
      entry.focus = battle.open && !isDestroyed && std::exchange(isFirstAlive, false);
      cell->show(entry);
      // A destroyed battle shows its chest and an open one its health; one that is neither gets
      // two nulls.
      cell->showShared(isDestroyed ? chestOf(battle) : nullptr,
                       battle.open && !isDestroyed ? healthOf(battle) : nullptr);
    }
    _room->removeChildren();
    _room->add(grow(map));
  }

  void showAttempts(const char* textKey) {
    const auto& [left, all] = chapters().getCorpsCopCounter();
    _attempts->setText(getLang(textKey, left, all));
  }

  void tapBattle(std::int32_t battleId) {
    // Looked up again at the tap, since the state may have changed after the map was drawn. A
    // waiting reward is handled before the attempts are counted, so a player with none left can
    // still claim it.
    const auto battle = chapters().getJtBattleInfo(battleId);
    if (!battle || battle->state == CorpsCopy::Claimed) return;
    if (battle->state == CorpsCopy::RewardWaits) return claim(battleId);
    if (chapters().getCorpsCopyLeftCount() <= 0) return showTip("chapter_1046");
    _attack(battleId);
  }

  const std::int32_t _chapterId;
  const std::function<void(std::int32_t)> _attack;
  const BoxRef _room = stack({});
  const Ref<Label> _attempts = make<Label>("", look::bodyText(21, COLOR_5));
};

}  // namespace

std::unique_ptr<BasePage> corpsBattlePage(std::int32_t chapterId,
                                          std::function<void(std::int32_t battleId)> attack) {
  return std::make_unique<CorpsBattlePage>(chapterId, std::move(attack));
}

}  // namespace kite
