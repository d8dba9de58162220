/*
 * Plays what moves on the map after a victory and when a chapter is first entered. Cells keep
 * their old entry until update() is called, and that is how the code tells a first victory from a
 * repeated one, so whatever asks about the old state must run before it. A victory stores the next
 * battle in _nextOf, then playPass() lights the stars and handOver() leads on. Separately,
 * presentOnce() starts the pan that moveGuide() carries out.
 */
#include "engine/storage.h"
#include "kite/config/main/guide.h"
#include "kite/event/campaign/chapter.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/main/guide.h"
#include "kite/event/troop/army.h"
#include "kite/game/role_key.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/campaign/sweep_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/module/campaign_module/battle_module.h"
#include "sdk/sdk_manager.h"

// What moves on the map: a victory, the way on to the next battle, the first look at a chapter.
namespace kite {

using namespace engine;
using namespace EventName;

namespace {

constexpr double starsAfter = 0.5, onwardAfter = 0.8, glideSeconds = 0.5, waySeconds = 0.6;

void tellMoved() { dispatchEvent(ZHANYI_MOVE_FINISH{}); }

// The guide that follows the first victory in a battle of the main line. If the player closed the
// game before it began, it follows the next one in that chapter.
std::optional<std::int32_t> guideAfter(const BattleInfo& shown) {
  // The entry is the one from before the victory, so an isPass of 1 means that the battle had been
  // won earlier.
  if (shown.isPass == 1 || isBranch(shown.battleId) || the<SweepManager>().isSweeping() ||
      the<sdk::SDKManager>().isIosReviewServer())
    return {};
  // Goes back from the battle to those before it and takes the nearest guide that was never begun.
  // If battle 3 has none and the guide of battle 2 is at 0, that one is returned.
  for (const auto* row = battleCfg(shown.battleId); row; row = battleCfg(row->qianzhi_id)) {
    const auto guide = GuideManager::getYinDaoFuncCfg(YinDaogongnengCfg::BattlePassed, row->id);
    if (guide && the<GuideManager>().getGuideCompleteIndex(*guide) == 0) return guide;
  }
  return {};
}

}  // namespace

void BattleModule::hearVictories() {
  for (const auto* cell : _map->cells()) {
    const auto id = cell->id();
    // The channel is the id of the battle, so a listener hears of its own battle and not of the
    // others.
    const Hearing own{.channel = id};
    addEvent<CHAPTER_UPDATE_NEXT_BATTLE_ID>([this, id](auto& next) { _nextOf[id] = next.id; }, own);
    addEvent<BATTLE_PASS>([this, id](auto& pass) { playPass(id, pass.starNum); }, own);
    addEvent<UPDATE_BATTLE_FOGGYSTAR>(
        [this, id](auto& gained) {
          // The parts are won without a way to open, so the cell catches up at once, before its
          // stars light up.
          update(id);
          _map->cell(id)->playPassAnm(gained.starNum);
        },
        own);
  }
}

// The cell catches up with what the player has won.
void BattleModule::update(std::int32_t battleId) {
  const auto entry = the<ChapterManager>().getOneChapterInfo(_chapterId, battleId);
  // Does nothing if the battle has no cell or no info.
  if (auto* cell = _map->cell(battleId); cell && entry) cell->show(*entry);
}

void BattleModule::playPass(std::int32_t battleId, std::int32_t stars) {
  auto* cell = _map->cell(battleId);
  const auto showStars = [=, this] {
    const auto best = the<ChapterManager>().getBattleStar(_chapterId, battleId);
    cell->showIndication(false);
    // The best result counts, so a weaker repeat doesn't show fewer stars. The stars of this fight
    // serve when none are stored.
    cell->playPassAnm(best > 0 ? best : stars);
    if (const auto* row = battleCfg(battleId); row && isBranch(row->zhixian_id))
      _map->openWay(row->zhixian_id, waySeconds, [this, id = row->zhixian_id] { update(id); });
  };
  // Asked now, because handOver() updates the cell and the battle would then count as won before.
  const auto guide = guideAfter(cell->getBattleInfo().battle);
  if (guide) {
    // Touches are held back for 1.3 seconds: 0.5 until the stars and 0.8 more until goOn, where
    // the guide takes over.
    addMaskTouch(starsAfter + onwardAfter);
    the<GuideManager>().saveCurGuideId(*guide);
  }
  const auto goOn = [=, this] {
    // Read before handOver(), which sets it back to 0.
    const bool leadsOn = _nextOf[battleId] != 0;
    handOver(battleId);
    if (!guide) return;
    // With no next battle and the troops screen open, the guide is saved with the manager instead
    // of being started here.
    if (!leadsOn && isOpen<ArmyMod>()) return the<GuideManager>().saveBattleGuideId(guide);
    dispatchEvent(ADD_GUIDE{*guide});
  };
  cell->run(sequence({wait(starsAfter), call(showStars), wait(onwardAfter), call(goOn)}), "pass");
}

void BattleModule::handOver(std::int32_t battleId) {
  // Must be read before update() replaces the entry.
  const bool wasPassed = _map->cell(battleId)->getBattleInfo().battle.isPass == 1;
  // Taken out as it is read, so that the same step onward isn't shown twice. Without a next battle
  // the id is 0 and finds no cell.
  auto* next = _map->cell(std::exchange(_nextOf[battleId], 0));
  update(battleId);
  if (wasPassed || isBranch(battleId)) return;
  if (next) {
    _map->lookAt(next->getBattleInfo().pos, glideSeconds, tellMoved);
    // The next battle keeps its old look until the way to it is lit, 0.6 seconds later.
    _map->openWay(next->id(), waySeconds, [this, id = next->id()] { update(id); });
  } else if (ChapterManager::isCommonChapter(_chapterId) &&
             the<ChapterManager>().isChapterPass(_chapterId)) {
    open(ChapterPassMod{_chapterId});
  }
}

// If several cells have the focus, the last in the order of the map wins.
BattleCityCell* BattleModule::focusCell() const {
  BattleCityCell* last = nullptr;
  for (auto* cell : _map->cells())
    if (cell->getBattleInfo().focus) last = cell;
  return last;
}

Point BattleModule::getScreenFocusPos(std::int32_t battleId) {
  // Positions are right only after a layout, and a guide may ask before the first one.
  getRoot().layoutNow();
  const auto* cell = !_map ? nullptr : battleId == 0 ? focusCell() : _map->cell(battleId);
  if (!cell) return {the<Stage>().size().width / 2, the<Stage>().size().height / 2};
  // Without a duration the map jumps at once, so the point below is already that of the moved map.
  if (battleId != 0) _map->lookAt(cell->getBattleInfo().pos, 0, tellMoved);
  return cell->parent()->toScreen(cell->position());
}

// Each chapter of the story is shown from its end to its start when the player first enters it. In
// the first one, the beginner's guide leads them.
void BattleModule::presentOnce() {
  constexpr double panSeconds = 3;
  if (!_map || loadData<BattleMod>().isDevice || !ChapterManager::isCommonChapter(_chapterId))
    return;
  const auto key = keyOfRole("BattleModule");
  auto& storage = the<Storage>();
  // The highest chapter entered so far is stored. With 5 stored and firstChapter below it, chapter
  // 5 ends here, while 6 goes on and is stored in turn.
  if (_chapterId <= std::max<std::int64_t>(storage.number(key), firstChapter)) return;
  // Stored before the stars are checked, so a chapter that already has some is marked as seen
  // without a pan.
  storage.setNumber(key, _chapterId);
  if (the<ChapterManager>().getGainTotalStar(_chapterId) > 0) return;
  // A map glides only once it has been laid out.
  _map->lookAt(mapEnd);
  addCaller(
      "BattleModule:presentOnce", [] { dispatchEvent(FIRST_OPEN_ZHANYI{panSeconds}); }, 1, 0.1);
}

void BattleModule::moveGuide(double seconds) {
  if (auto* focus = focusCell()) focus->showIndication(false);
  // Without a scale lookAt() would not scroll, and the pan would stand still.
  getRoot().layoutNow();
  _map->lookAt(mapEnd);
  _map->lookAt(mapStart, seconds, [this] {
    if (auto* focus = focusCell())
      focus->zoomIndication([] { dispatchEvent(FIRST_OPEN_ZHANYI_FINISH{}); });
    tellMoved();
  });

  addMaskTouch(seconds);
  const auto* row = ChapterManager::getZhangJieCfg(_chapterId);
  auto banner = look::honour(row ? getLang(row->name) : "");
  // For a pan of 3 seconds the banner waits 2.5 and fades for 0.8, so it is gone just after the
  // map arrives. The 0 guards against a pan shorter than half a second.
  banner->run(sequence({wait(std::max(0.0, seconds - 0.5)), fadeOut(0.8), removeSelf()}));
  _room->add(banner);
}

}  // namespace kite
