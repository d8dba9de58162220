/*
 * Runs the window of one chapter, from choosing a battle to opening the fight. doLoad() fills the
 * room either with the map or, for a corps chapter, with a page of its own, and other methods tell
 * the two kinds apart by whether _map or _corpsPage is set. A tap goes through clickBattle() to
 * fightBattle(), or in a foggy chapter through showParts() to fightPart(), and ends at the troops
 * screen. The answer to the fight comes back through rspFight(). doRefresh() rebuilds the bar and
 * the repair note.
 */
#include "kite/module/campaign_module/battle_module.h"

#include "kite/event/campaign/chapter.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/commander/commander.h"
#include "kite/event/troop/army.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/full_mask_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/corps/corps_chapter_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/module/campaign_module/corps_battle_page.h"
#include "kite/module/troop_module/loss_text.h"

namespace kite {

using namespace engine;
using namespace EventName;

namespace {

constexpr int campaignMusic = 1008, baseMusic = 1007;

// Opened from any scene but the base, the window leaves the music as it is.
void playInBase(int music) {
  if (the<SceneManager>().getSceneId() == BASE_SCENE) the<AudioManager>().playAudio(music);
}

// Written on the map itself, since a plate would look like a button.
NodeRef repairNote(const ZhangJieCfg& chapter) {
  // Losses of morale lower the rate, but not below 0. The text gets a hundredth of it: a rate of
  // 3000 with losses of 500 is written as 25.
  const auto rate = std::max(0, chapter.repairrate - lossesOfMorale());
  auto line = row({.gap = 6}, {brassIcon("auto-repair", 22),
                               make<Label>(getLang("chapter_repair", rate / 100.0),
                                           look::outlinedText(17, look::palette::ice))});
  line->setVisible(chapter.leixing == 1 && !isFantiGloal());
  return grow(column({.padding = 12, .along = Align::Start, .across = Align::Start}, {line}));
}

// The text is fitted to 148, just inside the 150 that _cost has, and its color tells whether
// anything is left to spend.
NodeRef supply(const std::string& text, bool enough, const char* icon, std::function<void()> buy) {
  auto button =
      look::button(getLang("chapter_more"), std::move(buy),
                   {.kind = look::ButtonKind::Blue, .height = 44, .width = 132, .icon = icon});
  const auto style = look::bodyText(18, enough ? COLOR_1 : COLOR_6);
  return column({.gap = 8}, {button, make<Label>(text, look::fitted(text, style, 148))});
}

const ModuleRow<BattleModule, BattleMod> table{{.number = 36}};

}  // namespace

// The containers are placed once and stay; loading and refreshing change what is in them. The bar
// keeps its height of 112 and the room takes the rest.
NodeRef BattleModule::initUI() {
  _bar = stack({.height = 112},
               {grow(make<Sprite>(look::picture::band())),
                grow(row({.gap = 10, .padding = {10, 6, 6, 0}}, {_stars, grow(_boxRoom), _cost}))});
  return column({.across = Align::Fill}, {grow(_room), _bar});
}

void BattleModule::registerAll() {
  refreshOn<PlayerAttrNotify, ChapterCountNotify, ChapterCountRsp, CHAPTER_UPDATE_BATTLE>();
  // Showing the same battle again hides its parts and builds them anew, so they get the new number
  // of stars. When _partsOf is 0, no parts were open and none appear.
  on<EXPLORE_CHAPTER_UPDATE_BATTLE>([this] {
    refresh();
    if (_map) showParts(_partsOf);  // a late result may find the map of a corps chapter here
  });
  on<ChapterCountBuyRsp>(tip("chapter_buy_count_success"));
  on<FightResV2>(&BattleModule::rspFight);
  on<SKILL_XINPIAN_TIPS>([](auto& chip) { open(GetSkillChipMod{chip.index}); });
  on<FIRST_OPEN_ZHANYI>([this](auto& pan) { moveGuide(pan.seconds); });
}

void BattleModule::doLoad() {
  const auto& wanted = loadData<BattleMod>();
  // From the guild the window opens on the first chapter, whatever chapter was asked for.
  _chapterId = wanted.isFromGuild ? firstChapter : wanted.chapterId;
  const auto* chapter = the<ChapterManager>().getChapterInfo(_chapterId);
  const auto* row = ChapterManager::getZhangJieCfg(_chapterId);
  const bool isCorps = ChapterManager::isJunTuanChapter(_chapterId);
  // A corps chapter needs its shared data to be known, any other its own info. This is checked
  // before anything is built, so doUnLoad() must also cope with having neither a map nor a page.
  if (!row || (isCorps ? !the<CorpsChapterManager>().isKnown() : !chapter)) {
    showTip("chapter_no_open");
    return close();
  }
  setTitle(getLang(row->name));
  if (isCorps) return showCorpsChapter();
  showMap(*chapter);
  // Added after the map, so that the note lies on top of it.
  _room->add(grow(_repair));
  BaseWindow::doLoad();
  _boxes.show(_chapterId);
  // Listens for the battles that have cells, so the map must exist by now.
  hearVictories();
  playInBase(campaignMusic);
}

// The page takes the place of the map, and its taps end in the same clickBattle(). The star boxes,
// the repair note and the listeners for victories are left out here.
void BattleModule::showCorpsChapter() {
  _corpsPage = corpsBattlePage(_chapterId, [this](std::int32_t id) { clickBattle(id); });
  _corpsPage->setContainer(_room);
  BaseWindow::doLoad();
  _corpsPage->load();
  playInBase(campaignMusic);
}

void BattleModule::loadedEvent() {
  BaseWindow::loadedEvent();
  // The map already stands at its place, so whoever waits for the end of a move is told now. The
  // pan of presentOnce() sends the event again when it ends.
  dispatchEvent(ZHANYI_MOVE_FINISH{});
  presentOnce();
}

void BattleModule::doUnLoad(Reopen reopen) {
  // Must come before the two are cleared: they show that loading got through and changed the
  // music. A chapter that was refused leaves it alone.
  if (_map || _corpsPage) playInBase(baseMusic);
  retire(std::move(_corpsPage));
  _boxes.unload();
  the<FullMaskManager>().hideMask("the campaign map is left");
  _room->removeChildren();
  _map = nullptr;
  // Battles of this chapter must not carry over to the next one, since the window can load
  // another.
  _partsOf = 0;
  _nextOf.clear();
  BaseWindow::doUnLoad(reopen);
}

void BattleModule::showMap(const ChapterInfo& chapter) {
  _map = make<BattleMap>(chapter, BattleMap::Taps{[this](std::int32_t id) { clickBattle(id); },
                                                  [this] { showParts(0); }});
  _room->add(grow(_map));
  const auto& wanted = loadData<BattleMod>();
  // A chosen battle takes the focus from the one that had it. For a device the focus goes even if
  // the battle is not on the map, and the view then starts at mapStart. The entry is a copy, so
  // this changes only what the cells show.
  if (wanted.isDevice || _map->cell(wanted.focusId)) {
    for (auto* cell : _map->cells()) {
      auto entry = cell->getBattleInfo();
      entry.focus = cell->id() == wanted.focusId;
      cell->show(entry);
    }
  }
  auto* focus = focusCell();
  if (focus && wanted.helpItemId > 0) focus->showHelpItem(wanted.helpItemId);
  // If the map has no scale yet, this only stores the place, and the first layout scrolls there.
  _map->lookAt(focus ? focus->getBattleInfo().pos : wanted.isDevice ? mapStart : mapEnd);
}

void BattleModule::doRefresh() {
  _bar->setVisible(!_corpsPage);
  const auto gained = the<ChapterManager>().getGainTotalStar(_chapterId);
  // Emptied before it is filled, as a refresh may come many times while the window is open. The
  // same holds for the note and the cost below.
  _stars->removeChildren();
  _stars->add(column({.gap = 6}, {make<Sprite>(look::picture::star(52, true)),
                                  make<Label>(formatText("%d/%d", gained, totalStars(_chapterId)),
                                              look::bodyText(21, COLOR_5))}));
  _repair->removeChildren();
  if (const auto* chapter = ChapterManager::getZhangJieCfg(_chapterId))
    _repair->add(repairNote(*chapter));
  _cost->removeChildren();
  if (auto panel = costPanel()) _cost->add(panel);
}

NodeRef BattleModule::costPanel() const {
  const auto cost = costOf(kindOf(_chapterId));
  if (cost == BattleCost::Energy) {
    return supply(getLang("chapter_energy", role().nengLiang, role().nengLiangMax),
                  role().nengLiang > 0, "battery-75",
                  [] { the<CommanderManager>().energy.checkBuyEnergy(); });
  }
  const auto* counter = the<ChapterManager>().getChapterCountInfo(counterTypeOf(_chapterId));
  // Battles that cost neither energy nor an attempt get no panel, nor do those whose counter is
  // not there; _cost then stays empty.
  if (cost != BattleCost::Attempt || !counter) return nullptr;
  // The button keeps the type of the counter and not the pointer, so it doesn't depend on the
  // counter still being there when it is tapped.
  return supply(getLang("chapter_1053", counter->curCount, counter->totalCount),
                counter->curCount > 0, "crossed-swords", [type = counter->typeId] {
                  the<ChapterManager>().checkBuyCount(type, "BattleModule:onBuyCount");
                });
}

// Asks before a battle that is too strong. With a zhanli of 1000, a power of 999 brings the
// question and 1000 goes straight to the fight. A battle without a row is not asked about.
void BattleModule::clickBattle(std::int32_t battleId) {
  if (ChapterManager::isFoggyChapter(_chapterId)) return showParts(battleId);
  const auto* battle = battleCfg(battleId);
  const auto power = the<RoleManager>().getPower();
  if (!battle || power >= battle->zhanli) return fightBattle(battleId);
  ask({.name = "BattleModule:clickBattle",
       .text = getLang("common_10046", formatNumber(double(battle->zhanli)),
                       formatNumber(double(power))),
       .yes =
           [] {
             closeModule<ChapterMod>();
             closeModule<BattleMod>();
           },
       .no = guard([this, battleId] { fightBattle(battleId); }),
       .yesLabel = getLang("common_10048"),
       .noLabel = getLang("common_10047")});
}

void BattleModule::fightBattle(std::int32_t battleId) {
  // A shared battle brings its own units along. On the corps page a battle without shared info
  // falls through to the next check, which stops it because there is no map.
  if (const auto shared = the<CorpsChapterManager>().getJtBattleInfo(battleId);
      shared && _corpsPage) {
    const ArmyMod target{.enemyType = CorpsChapter,
                         .battleId = battleId,
                         .chapterId = _chapterId,
                         .unitList = shared->unitList};
    return open(target, Reopen::Yes);
  }
  if (!_map) return;
  // A branch that already has the most stars can't be fought again. Battles of the main line can.
  if (isBranch(battleId) && the<ChapterManager>().getBattleStar(_chapterId, battleId) == mostStars)
    return showTip("chapter_1086");
  open(troopFor({.id = battleId, .chapterId = _chapterId}), Reopen::Yes);
  dispatchEvent(GUIDE_CLICK_BATTLE{});
}

ArmyMod BattleModule::troopFor(const FightTarget& target) {
  ArmyMod screen{.enemyType = ChapterBattle,
                 .battleId = target.id,
                 .chapterId = target.chapterId,
                 .zyId = target.zyId};
  // The rate is handed on for chapters with a leixing of 1, the kind for which repairNote() can
  // show it.
  if (const auto* row = ChapterManager::getZhangJieCfg(target.chapterId); row && row->leixing == 1)
    screen.rp = row->repairrate;
  return screen;
}

// Needs the map. The parts of the battle before are hidden first, so one battle at most shows its
// parts; 0 just closes them, which is what a tap on the ground does.
void BattleModule::showParts(std::int32_t battleId) {
  if (auto* former = _map->cell(std::exchange(_partsOf, battleId))) former->hideFoggyIcon();
  if (auto* cell = _map->cell(battleId))
    cell->showFoggyIcon(the<ChapterManager>().getBattleStar(_chapterId, battleId),
                        [this, battleId](std::int32_t partId) { fightPart(battleId, partId); });
}

void BattleModule::fightPart(std::int32_t battleId, std::int32_t partId) {
  const auto* part = battleCfg(partId);
  // An openday below 0 means that the part is closed, whatever the day.
  if (!part || part->openday < 0) return showTip("chapter_no_open");
  // With an openday of 5 the part is refused while getOpenDays() gives 4, and can be fought once
  // it gives 5.
  if (part->openday > the<VipManager>().getOpenDays())
    return showTip("chapter_1085", part->openday);
  _map->cell(battleId)->selectFoggyIcon(partId);
  // The target is the part, and zyId carries the battle on the map that it belongs to.
  open(troopFor({.id = partId, .chapterId = _chapterId, .zyId = battleId}), Reopen::Yes);
}

void BattleModule::rspFight(FightResV2& result) {
  const auto target = the<FightManager>().getAnswered();
  const auto type = _corpsPage ? CorpsChapterFight : ChapterFight;
  // Answers to other kinds of fight and to other chapters arrive here too and must not open a
  // fight over this map.
  if (!target || target->type != type || target->chapterId != _chapterId) return;
  open(FightMod{_chapterId, target->mapBattle(), result});
  // The troops screen goes a moment after the fight is opened, and then the next fight is allowed.
  // The call uses nothing of this window, so it doesn't matter if the window has changed by then.
  addCaller(
      "BattleModule:FightCloseArmy",
      [] {
        closeModule<ArmyMod>();
        the<FightManager>().setIsCanFight(true);
      },
      1, 0.2);
}

}  // namespace kite
