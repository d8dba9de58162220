/*
 * Shows the corps's campaign as a window of tabs: its own page of chapters, and the pages that
 * other features put into jtChapterTabs(). The chapter page reads the chapter manager, requests go
 * out through the same manager, and the answers come back as events that refresh the page. The tab
 * list is built anew on each call, so the window and the count on its entry read the same tabs and
 * badges.
 */
#include "kite/event/campaign/chapter.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/manager/corps/corps_chapter_manager.h"
#include "kite/module/campaign_module/chapter_cell.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/jt_chapter_tabs.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/corps/drill.h"

namespace kite {
namespace {

using namespace engine;

CorpsChapterManager& chapters() { return the<CorpsChapterManager>(); }

// Why a chapter can't be entered; empty if it can.
std::string lockOf(const ZhangJieCfg& chapter) {
  // Only the direct predecessor is checked. A chapter whose qianzhi_id matches no chapter has
  // nothing before it and is open.
  const auto* before = config<ZhangJieCfg>().find(chapter.qianzhi_id);
  if (!before || chapters().isChapterPass(before->id)) return {};
  return getLang("chapter_after", getLang(before->name));
}

// Builds one chapter's cell. A locked chapter returns early with a padlock, so it gets neither the
// counts nor the tap that opens its battles.
NodeRef chapterRow(std::int32_t chapterId) {
  const auto* chapter = config<ZhangJieCfg>().find(chapterId);
  // An unknown id still yields a node, so the list has something to place in that row.
  if (!chapter) return make<Node>();
  const auto lock = lockOf(*chapter);
  // With 12 battles, 5 destroyed and 2 waiting, the two lines below get 7 of 12 and 2 of 12.
  const auto [battles, destroyed, waiting] = chapters().getJunTuanChapterStatisInfo(chapterId);
  auto land = chapterPicture(chapterId, {596, 170});
  auto picture = stack({land});
  auto below = row({.gap = 10, .padding = {12, 0}, .height = 62},
                   {make<Label>(getLang(chapter->name), look::titleText(25)), space()});
  auto cell = look::panel({.padding = {8, 8, 8, 4}, .across = Align::Fill}, {picture, below});
  cell->setName("chapter" + std::to_string(chapterId));
  if (!lock.empty()) {
    // The filter goes on the landscape alone. The padlock and its text are added to the stack
    // above it and keep their full colours.
    land->setFilter({0.5f, 0.53f, 0.6f});
    picture->add(column({.gap = 8}, {brassIcon("padlock", 64),
                                     look::pill({make<Label>(lock, look::bodyText(19))}, 36)}));
    return cell;
  }
  below->add(column({.gap = 2, .across = Align::End},
                    {richText(getLang("chapter_1057", battles - destroyed, battles)),
                     richText(getLang("chapter_1058", waiting, battles))}));
  if (waiting > 0)
    picture->add(grow(column({.padding = 12, .along = Align::End, .across = Align::End},
                             {chestPicture(Chest::Waiting, 64)})));
  onTap(*cell, [chapterId] { open(BattleMod{chapterId}); }, {.look = TapStyle::Look::Bright});
  return cell;
}

// Claims at once if the total cost is zero or less; otherwise the player must agree to the price
// first. The question's text is a function that reads the cost when called, while the price is
// read when the question is made.
void claimAll() {
  if (chapters().getJTTotalXiaohao() <= 0) return chapters().reqCorpsCopyGetAllRewardReq();
  ask({.name = "JTChapterPanel.getJTReward",
       .text = [] { return getLang("chapter_1059", chapters().getJTTotalXiaohao()); },
       .yes = [] { chapters().reqCorpsCopyGetAllRewardReq(); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_JUNTUAN_GONGXIAN, chapters().getJTTotalXiaohao()}});
}

// The corps chapters, above the attempts and the button that claims all rewards.
class JTChapterPanel final : public BasePage {
  void load() override {
    // Cleared before the base class loads, so that the page finds its place anew each time it is
    // loaded.
    _isPlaced = false;
    BasePage::load();
  }

  NodeRef initUI() override {
    auto texts = column({.gap = 3, .across = Align::Start},
                        {_counter, richText(getLang("jtchapter_1002"), look::quietText(15)),
                         richText(getLang("jtchapter_1003"), look::quietText(15))});
    auto bar = stack({.height = 100},
                     {grow(make<Sprite>(look::picture::band())),
                      grow(row({.gap = 10, .padding = {18, 4, 14, 0}}, {grow(texts), _claimAll}))});
    return grow(column({.across = Align::Fill}, {grow(_list), bar}));
  }

  void registerAll() override {
    refreshOn<EventName::JUNTUAN_CHAPTER_UPDATE_BATTLE, CorpsChapterInfoRsp,
              EventName::UPDATE_CORPS_COUNTER, ChapterFinishNotify, ChapterCountNotify,
              CorpsCopyRewardRsp>();
    on<CorpsCopyGetAllRewardRsp>(tip("chapter_1060"));
  }

  void doRefresh() override {
    const auto& [left, all] = chapters().getCorpsCopCounter();
    _counter->setText(getLang("jtchapter_1001", left, all));
    _claimAll->setGrayLook(chapters().getTeamCopyRed() == 0);
    // A copy in which the chapters run from the last to the first, so the search below meets the
    // most advanced open chapter first. With chapters 1 to 5 and 4 and 5 locked, the order is 5,
    // 4, 3, 2, 1 and the row is 2.
    auto ids = CorpsChapterManager::getJTChapterList();
    std::ranges::reverse(ids);
    // The list opens at the chapter that the corps is in. The highest is on top.
    const auto current = std::ranges::find_if(ids, [](auto id) {
      const auto* chapter = config<ZhangJieCfg>().find(id);
      return chapter && lockOf(*chapter).empty();
    });
    // Must be worked out before the list takes over the ids, since the iterator points into them.
    // If no chapter is open, the top row is used.
    const int row = current == ids.end() ? 0 : int(current - ids.begin());
    _list->show(std::move(ids));
    // The order of the two tests matters: the flag is set only once the chapter data is known.
    // Until then the locks can't be relied on, so placing waits; afterwards later refreshes leave
    // the player's scroll position alone.
    if (!chapters().isKnown() || std::exchange(_isPlaced, true)) return;
    // Scrolls to the row above the current chapter, so the next one is visible too: row 2 scrolls
    // to the top of row 1. The maximum keeps row 0 from becoming -1.
    addCaller(
        "scroll", [this, row] { _list->scrollTo({0, _list->top(std::max(0, row - 1))}); }, 1, 0);
  }

  const Ref<List<std::int32_t>> _list =
      make<List<std::int32_t>>(ListStyle{.gap = 12, .padding = 14}, chapterRow);
  bool _isPlaced = false;
  const Ref<Label> _counter = make<Label>("", look::bodyText(21, COLOR_5));
  const Ref<look::Button> _claimAll =
      wideButton("friend_1012", claimAll, look::ButtonKind::Green, 180);
};

// Finishes a tab that another feature supplied. It takes the tab by value, so the shared entry in
// jtChapterTabs() stays as it was filled in.
Tab hosted(const char* label, Tab tab, std::int32_t corpsLevel) {
  tab.label = label;
  // Whether there is a page is noted when the tab is built, but the corps's level is read at each
  // try. A level that is too low is reported first, even if the page is absent too. Without corps
  // info the level doesn't block.
  tab.gate = [corpsLevel, hasPage = bool(tab.page)] {
    const auto* corps = team().getMyTeamInfo();
    const bool isTooLow = corps && corps->corpsLv < corpsLevel;
    if (isTooLow || !hasPage) showTip(isTooLow ? "team_yanxi_47" : "common_not_open", corpsLevel);
    return hasPage && !isTooLow;
  };
  return tab;
}

std::vector<Tab> allTabs() {
  std::vector<Tab> all{{.label = "team_1032",
                        .page = [] { return std::make_unique<JTChapterPanel>(); },
                        .badge = [] { return chapters().getWaiting(); }},
                       hosted("team_1345", jtChapterTabs().drill, drillCorpsLevel)};
  if (isFantiGloal()) all.push_back(hosted("teamBattle_1001", jtChapterTabs().war, 0));
  return all;
}

int countWaiting() {
  int sum = 0;
  // Tabs without a badge function count as zero; calling an empty function would throw.
  for (const auto& tab : allTabs()) sum += tab.badge ? shownCount(tab.badge()) : 0;
  return sum;
}

// The corps's campaign: its chapters, its drill, and in one edition its war.
class JTChapterModule final : public TabUIModule {
 public:
  JTChapterModule() { setTitle(getLang("team_1348")); }

 private:
  std::vector<Tab> getTabs() override { return allTabs(); }

  int firstTab() const override { return loadData<JTChapterMod>().index; }

  void doLoad() override {
    // The tabs are set up first; the answer to the request then reaches the page through the
    // events it refreshes on.
    TabUIModule::doLoad();
    chapters().reqCorpCopyList();
  }

  void registerAll() override {
    refreshOn<EventName::UPDATE_CORPS_COUNTER>();
    // The hosted features supply these functions, so the window can refresh on their messages
    // without knowing them.
    for (const auto& listen : jtChapterTabs().refreshOn) listen(*this);
  }
};

const ModuleRow<JTChapterModule, JTChapterMod> table{{.number = 57}};
const MembersOnly<JTChapterMod> membersOnly;
const CorpsEntry<JTChapterMod> entry{{"chapter_1055", "ember sea ship", 70, countWaiting}};

}  // namespace

JTChapterTabs& jtChapterTabs() {
  // Created at the first call, so features that fill it in during start-up find it ready whatever
  // the order in which the files' globals are constructed.
  static JTChapterTabs tabs;
  return tabs;
}

}  // namespace kite
