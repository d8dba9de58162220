#include "engine/list.h"
#include "engine/settings.h"
#include "kite/event/campaign/chapter.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/main/guide.h"
#include "kite/event/role/role.h"
#include "kite/event/troop/army.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/campaign_module/chapter_cell.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/common.h"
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
    the<ChapterManager>().createNextChapter();
    BasePage::load();
    addCaller(
        "scroll",
        [this] {
          _list->scrollTo({0, _list->top(std::max(0, currentRow() - 1))});
        },
        1, 0);
  }
  void registerAll() override {
    on<ADD_CURR_CHAPTER_GUIDE>([this] {
      _needGuide = true;
      refresh();
    });
  }
  NodeRef initUI() override { return grow(_list); }
  void doRefresh() override { _list->show(reversed(the<ChapterManager>().getChapterList())); }

  static std::int32_t current() {
    const auto* chapter = the<ChapterManager>().getCurChapterInfo();
    return chapter && chapter->isPass != 1 ? chapter->chapterId : 0;
  }
  int currentRow() const {
    const auto found = std::ranges::find(_list->records(), current());
    return found == _list->records().end() ? 0 : int(found - _list->records().begin());
  }

  bool _needGuide = false;  // the hand is owed to a row that may not be built yet
  const Ref<ChapterList> _list = make<ChapterList>(listStyle, [this](std::int32_t id) {
    const bool isOwed = _needGuide && id == current();
    auto cell = chapterCell(id, Hint(isOwed));
    // A row that is built only to be measured is gone before its first frame.
    if (isOwed) cell->run(call([this] { _needGuide = false; }));
    return cell;
  });
};

// The explore chapters, or the foggy ones.
class ExplorePanel final : public BasePage {
  enum Menu { None, Explore, Foggy };

  void load() override {
    _shown = None;
    BasePage::load();
    choose(Menu(the<ChapterManager>().getFoggyIndex()));
  }
  NodeRef initUI() override {
    auto help = look::helpButton([] {
      the<AlertManager>().showPureTextTipsAlert(
          {"ExplorePanel:onClickTips", getLang("miwuzhanyitips")});
    });
    return grow(column({.across = Lie::Fill}, {row({.gap = 12, .padding = {14, 14, 14, 0}},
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
    if (std::exchange(_shown, menu) == menu) return;
    the<ChapterManager>().reqChapterFoggyStateReq(menu);
    refresh();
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

std::int64_t towerLevel() { return isFantiGloal() ? 15 : 30; }
bool hasTrialField() { return !isFanti() && !isJapan(); }

void startGuides() {
  constexpr int towerGuide = 16901, trialGuide = 34001, trialGuideLevel = 60;
  const auto level = the<RoleManager>().getLevel();
  if (level < towerLevel() || the<sdk::SDKManager>().isIosReviewServer()) return;
  if (level < trialGuideLevel) {
    dispatchEvent(ADD_GUIDE{.id = towerGuide, .checkComplete = true});
  } else if (hasTrialField()) {
    dispatchEvent(ADD_GUIDE{.id = trialGuide, .checkComplete = true});
  }
}

// A tab that has no page yet.
Tab closedTab(const char* label, const char* levelTip, std::int64_t level) {
  return {.label = label, .gate = [=] {
            const bool reached = the<RoleManager>().getLevel() >= level;
            the<TipsWordManager>().showKey(reached ? "chapter_no_open" : levelTip, level);
            return false;
          }};
}

// The campaign window. While it is open, no result of a fight goes unseen.
class ChapterModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("chapter_1055"));
    const auto attempts = [] {
      const auto& chapters = the<ChapterManager>();
      return chapters.isFirstChapterPass() ? chapters.getChapterLeftCount() : 0;
    };
    std::vector<Tab> all{
        {"chapter_1055", [] { return std::make_unique<ChapterPanel>(); }},
        {"chapter_1061", [] { return std::make_unique<ExplorePanel>(); }, {}, {}, attempts},
        closedTab("chapter_1003", "chapter_1018", towerLevel())};
    if (hasTrialField())
      all.push_back(closedTab("chapter_1074", "chapter_1077", commonCfg("SLCopenlv")));
    return all;
  }
  int firstTab() const override { return loadData<ChapterMod>().index; }
  void doLoad() override {
    startGuides();
    TabUIModule::doLoad();
  }

  void registerAll() override {
    refreshOn<ChapterListRsp, ChapterFinishNotify, ChapterStarRewardRsp, ChapterCountRsp,
              ChapterCountNotify, UPDATE_CHAPTER_COUNTER, CHAPTER_UPDATE_BATTLE,
              EXPLORE_CHAPTER_UPDATE_BATTLE, MAIN_ROLELEVEL_CHANGE>();
    // After the map, which knows more about the battles of its own chapter.
    addEvent<FightResV2>(
        [](auto& result) {
          open(FightMod{.data = result});
          closeModule<ArmyMod>();
        },
        {.priority = LOW_LEVEL});
  }
};

const ModuleRow<ChapterModule, ChapterMod> table{{.number = 34}};
const MainEntry<ChapterMod> entry{
    {.name = "chapter_1055", .icon = "bullseye", .order = 0, .badge = [] {
       return the<ChapterManager>().getWaitingBoxes();
     }}};

}  // namespace
}  // namespace kite
