/*
 * Builds the campaign window, with tabs for the story, the explore chapters, the tower and the
 * trial field, and the window's entry on the main screen. Both chapter lists take their ids from
 * ChapterManager, turn them round and make one chapterCell for each id. ChapterModule puts the
 * tabs together, gates the later ones by role level and refreshes on the events named in
 * registerAll(). It also turns each fight result that reaches it into an open fight window. The
 * tower's one-time mark is shared between a number in Storage and a flag in the window.
 */
#include "engine/list.h"
#include "engine/settings.h"
#include "engine/storage.h"
#include "kite/event/campaign/chapter.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/campaign/tower.h"
#include "kite/event/main/guide.h"
#include "kite/event/role/role.h"
#include "kite/event/troop/army.h"
#include "kite/game/role_key.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/campaign/tower_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/campaign_module/chapter_cell.h"
#include "kite/module/campaign_module/tower_pages.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/common.h"
#include "look/widgets/badge.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

using namespace engine;
using namespace EventName;
using ChapterList = List<std::int32_t>;

const ListStyle listStyle{.gap = 12, .padding = 14};

// Lists show their last chapter on top.
ChapterManager::Ids reversed(const ChapterManager::Ids& ids) { return {ids.rbegin(), ids.rend()}; }

// The story. It opens at the chapter that the player is in.
class ChapterPanel final : public BasePage {
  void load() override {
    // The next chapter is created before the base load, so that the list can hold it from the
    // start.
    the<ChapterManager>().createNextChapter();
    BasePage::load();
    // Scrolls to the row above the current chapter, which in the reversed list is the chapter that
    // follows it. Row 3 scrolls to the top of row 2; row 0 stays at 0 through the max.
    addCaller(
        "scroll", [this] { _list->scrollTo({0, _list->top(std::max(0, currentRow() - 1))}); }, 1,
        0);
  }
  void registerAll() override {
    on<ADD_CURR_CHAPTER_GUIDE>([this] {
      _needGuide = true;
      refresh();
    });
  }
  NodeRef initUI() override { return grow(_list); }
  void doRefresh() override { _list->show(reversed(the<ChapterManager>().getChapterList())); }

  // Gives 0 when there is no current chapter or when it is already passed, so no row then gets the
  // hand.
  static std::int32_t current() {
    const auto* chapter = the<ChapterManager>().getCurChapterInfo();
    return chapter && chapter->isPass != 1 ? chapter->chapterId : 0;
  }
  // An id that is not in the list counts as row 0, which leaves the list at its top.
  int currentRow() const {
    const auto found = std::ranges::find(_list->records(), current());
    return found == _list->records().end() ? 0 : int(found - _list->records().begin());
  }

  bool _needGuide = false;  // the hand is owed to a row that may not be built yet
  const Ref<ChapterList> _list = make<ChapterList>(listStyle, [this](std::int32_t id) {
    const bool isOwed = _needGuide && id == current();
    // The cast relies on Hint being an enum over bool: false is None and true is Hand.
    auto cell = chapterCell(id, Hint(isOwed));
    // A row that is built only to be measured is gone before its first frame.
    if (isOwed) cell->run(call([this] { _needGuide = false; }));
    return cell;
  });
};

// The explore chapters, or the foggy ones.
class ExplorePanel final : public BasePage {
  // These values go to ChapterManager as they are and come back from getFoggyIndex(), so their
  // order must not change.
  enum Menu { None, Explore, Foggy };

  void load() override {
    // Without this reset a second load with the same menu would end at the first line of choose(),
    // with nothing requested. While it is None, doRefresh() colours the buttons but leaves the
    // list alone.
    _shown = None;
    BasePage::load();
    choose(Menu(the<ChapterManager>().getFoggyIndex()));
  }
  NodeRef initUI() override {
    auto help = look::helpButton([] {
      the<AlertManager>().showPureTextTipsAlert(
          {"ExplorePanel:onClickTips", getLang("miwuzhanyitips")});
    });
    return grow(column({.across = Align::Fill}, {row({.gap = 12, .padding = {14, 14, 14, 0}},
                                                     {grow(_explore), grow(_foggy), help}),
                                                 grow(_list)}));
  }
  void doRefresh() override {
    using look::ButtonKind;
    _explore->setKind(_shown == Explore ? ButtonKind::Yellow : ButtonKind::Blue);
    _foggy->setKind(_shown == Foggy ? ButtonKind::Yellow : ButtonKind::Blue);
    if (_shown == None) return;
    _list->show(reversed(_shown == Foggy ? ChapterManager::getFoggyList()
                                         : ChapterManager::getExploreList()));
  }
  void choose(Menu menu) {
    // The exchange stores the new menu and compares the old one. A tap on the menu already shown
    // thus sends no request and does not lose the scroll position. The store must come before
    // refresh(), because doRefresh() reads _shown.
    if (std::exchange(_shown, menu) == menu) return;
    the<ChapterManager>().reqChapterFoggyStateReq(menu);
    refresh();
    _list->scrollTo({0, 0});
  }
  Ref<look::Button> menuButton(Menu menu, const char* key, const char* icon) {
    return look::button(getLang(key), [this, menu] { choose(menu); }, {.height = 62, .icon = icon});
  }

  Menu _shown = None;
  const Ref<look::Button> _explore = menuButton(Explore, "treasure_tab1", "compass");
  const Ref<look::Button> _foggy = menuButton(Foggy, "chapter_1082", "fog");
  const Ref<ChapterList> _list =
      make<ChapterList>(listStyle, [](std::int32_t id) { return chapterCell(id); });
};

// Tabs count from 1 here: the tower is the third entry of getTabs() and the trial field the
// fourth. Change these numbers together with that order.
constexpr int towerTab = 3, trialTab = 4;

TowerManager& tower() { return the<TowerManager>(); }

// They lead to a tab, so a player who is there already hears them another time.
void startGuides(int shownTab) {
  constexpr int towerGuide = 16901, trialGuide = 34001, trialGuideLevel = 60;
  // Below the tower's level there is no guide. From there up to level 59 the tower guide is sent,
  // and from 60 on only the trial guide, and only for a language that has the trial field.
  const auto level = the<RoleManager>().getLevel();
  if (level < TowerManager::getTowerLevel() || the<sdk::SDKManager>().isIosReviewServer()) return;
  if (level < trialGuideLevel) {
    if (shownTab != towerTab) dispatchEvent(ADD_GUIDE{.id = towerGuide, .checkComplete = true});
  } else if (hasTrialField(languageCode()) && shownTab != trialTab) {
    dispatchEvent(ADD_GUIDE{.id = trialGuide, .checkComplete = true});
  }
}

// The level is read at each call, so one gained while the window is open counts. A refusal shows
// the tip at once, so don't call the gate merely to look. The key is kept as a pointer and must
// outlive the function; pass a literal.
std::function<bool()> fromLevel(std::int64_t level, const char* levelTip) {
  return [=] {
    const bool reached = the<RoleManager>().getLevel() >= level;
    if (!reached) showTip(levelTip, level);
    return reached;
  };
}

int exploreAttempts() {
  // Attempts count only once the first chapter is passed; until then both badges that use this get
  // 0.
  const auto& chapters = the<ChapterManager>();
  return chapters.isFirstChapterPass() ? chapters.getChapterLeftCount() : 0;
}

// The campaign window. While it is open, no result of a fight goes unseen.
class ChapterModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("chapter_1055"));
    std::vector<Tab> all{
        {.label = "chapter_1055",
         .page = [] { return std::make_unique<ChapterPanel>(); },
         .badge = [] { return the<ChapterManager>().getWaitingBoxes(); }},
        {"chapter_1061", [] { return std::make_unique<ExplorePanel>(); }, {}, {}, exploreAttempts},
        {.label = "chapter_1003",
         .page = missionTowerPanel,
         .gate = fromLevel(TowerManager::getTowerLevel(), "chapter_1018"),
         .chosen = [this] { onTowerChosen(); },
         .badge = [] { return tower().checkTowerSweepTims(); }}};
    // The trial tab goes last, so a language without it does not shift the tower's index.
    if (hasTrialField(languageCode()))
      all.push_back({.label = "chapter_1074",
                     .page = testFieldPanel,
                     .gate = fromLevel(commonCfg("SLCopenlv"), "chapter_1077"),
                     .chosen = [] { dispatchEvent(TEST_FIELD_GUIDE_1{}); },
                     .badge = [] { return tower().getTrialWaiting(); }});
    // Only the story is left here, so the tower tab may be absent; checkNewMark() tests for its
    // button before using it.
    if (the<sdk::SDKManager>().isIosReviewServer()) all.resize(1);
    return all;
  }
  int firstTab() const override { return loadData<ChapterMod>().index; }
  void doLoad() override {
    // The guides come before the base load, so they go by the tab that was asked for in the
    // opening data. The mark comes after it, since it needs loaded tabs.
    startGuides(firstTab());
    TabUIModule::doLoad();
    checkNewMark();
  }

  void doRefresh() override {
    TabUIModule::doRefresh();
    checkNewMark();
  }

  // Each role sees the mark during the one opening in which the tower is first available.
  void checkNewMark() {
    if (!tabs().isLoaded() || !tabs().getButtonAtIndex(towerTab)) return;
    auto& storage = the<Storage>();
    // The stored number is 0 until the role first has the level here, then 1. It is written at
    // once, even if the player is already on the tower tab and gets no mark. After that only
    // _isTowerNew keeps the mark alive, and each refresh sets its text again.
    const auto key = keyOfRole("ChapterModule");
    if (the<RoleManager>().getLevel() >= TowerManager::getTowerLevel() &&
        storage.number(key) == 0) {
      storage.setNumber(key, 1);
      _isTowerNew = tabs().getSelectedIndex() != towerTab;
    }
    if (_isTowerNew) tabs().getButtonAtIndex(towerTab)->badge().setText(getLang("tower_new"));
  }

  void onTowerChosen() {
    // The flag falls first, or the next refresh would write the mark over the sweep count set
    // below.
    _isTowerNew = false;
    tabs().setUnread(towerTab, tower().checkTowerSweepTims());
    dispatchEvent(CHAPTER_GUIDE_1{});
  }

  void registerAll() override {
    refreshOn<ChapterListRsp, ChapterFinishNotify, ChapterStarRewardRsp, ChapterCountRsp,
              ChapterCountNotify, UPDATE_CHAPTER_COUNTER, CHAPTER_UPDATE_BATTLE,
              EXPLORE_CHAPTER_UPDATE_BATTLE, MAIN_ROLELEVEL_CHANGE, ExpeditionInfoRsp,
              ExpeditionSweepRsp, TrialFieldInfoRsp, TriRewardDrawRsp>();
    on<CLOSE_FIGHT_RESULT>([] {
      if (tower().getIsJump()) showTip("chapter_1078");
      // Cleared whether or not it was set, so one jump gives the tip for one closed result only.
      tower().setNotJump();
    });
    // After the map, which knows more about the battles of its own chapter.
    addEvent<FightResV2>(
        [](auto& result) {
          // The result opens before the army window closes, and fighting is allowed again only
          // after both.
          open(FightMod{.data = result});
          closeModule<ArmyMod>();
          the<FightManager>().setIsCanFight(true);
        },
        {.priority = LOW_LEVEL});
  }

  bool _isTowerNew = false;
};

const ModuleRow<ChapterModule, ChapterMod> table{{.number = 34}};
const MainEntry<ChapterMod> entry{
    {.name = "chapter_1055", .icon = "bullseye", .order = 0, .badge = [] {
       // The entry adds up what the tabs count: 2 boxes, 3 explore attempts, 1 sweep and no trial
       // give 6. With the story tab alone, only its boxes count.
       const int boxes = the<ChapterManager>().getWaitingBoxes();
       if (the<sdk::SDKManager>().isIosReviewServer()) return boxes;
       return boxes + exploreAttempts() + tower().checkTowerSweepTims() + tower().getTrialWaiting();
     }}};

}  // namespace
}  // namespace kite
