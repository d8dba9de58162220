/*
 * Builds the page that lists achievements by tab, with a filter for finished ones and a bar with
 * the point total and the way to the stages. load() picks the tab and asks the server for fresh
 * data; the messages named in registerAll() then lead to doRefresh(). The list is filled in
 * showList() from _shownTab and the filter box, whichever of the two has changed.
 */
#include "engine/list.h"
#include "kite/event/commander/honors.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/commander_module/honors/achievement_row.h"
#include "kite/module/commander_module/honors/pages.h"
#include "kite/module/tab_host.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/check_box.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

using namespace engine;
using Entry = AchievementManager::Entry;

// The achievements of one tab at a time, with the player's points below them.
class AchievementPanel final : public BasePage {
 public:
  explicit AchievementPanel(int firstTab) : _firstTab(firstTab) {}

  void load() override {
    BasePage::load();
    _finishedOnly->setOn(false);
    // Tabs count from 1, so 0 matches none of them and the selection below registers as a change
    // in choose(), even for the tab that was open last time.
    _shownTab = 0;
    // The requested tab is used up by the first load; later loads start at tab 1. A number without
    // a button also falls back to 1.
    const int first = std::exchange(_firstTab, 1);
    _tabs->setSelectedIndex(_tabs->getButtonAtIndex(first) ? first : 1);
    the<AchievementManager>().reqAchieveInfoReq();
  }

 private:
  static std::vector<std::string> tabLabels() {
    std::vector<std::string> labels;
    // Asks for type 1, 2, 3 and so on until one has no families, so the types must be numbered
    // without gaps. If 1 and 2 are filled and 3 is empty, there are two tabs, and a filled type 4
    // would not be reached.
    for (auto& manager = the<AchievementManager>();;) {
      const auto& families = manager.getAchieveCfgByType(std::int32_t(labels.size()) + 1);
      if (families.empty()) return labels;
      labels.push_back(getLang(families.front()->tabName));
    }
  }

  void registerAll() override { refreshOn<AchieveInfoRsp, AchieveDrawRsp, AchieveHintNotify>(); }

  NodeRef initUI() override {
    _list->setPlaceholder(richText(getLang("achievement_none")));
    NodeRef store;
    if (isFantiGloal())
      store = row({.height = 60},
                  {look::button(getLang("install_1037"), AchievementManager::showStoreAchievements,
                                {.kind = look::ButtonKind::Blue, .icon = "console-controller"})});
    return grow(column({.across = Align::Fill},
                       {tabBar(_tabs), grow(_list), store,
                        look::bottomBar({richText(getLang("achievement_9")), _points, space(),
                                         _finishedOnly, _stages})}));
  }

  void doRefresh() override {
    auto& manager = the<AchievementManager>();
    // Fresh data keeps the reader's place in the list, while a new tab or filter starts from the
    // top.
    showList(Rows::From::Here);
    _points->removeChildren();
    _points->add(achievementPoints(manager.getAchievePoint(), 24));
    _stages->badge().setDot(manager.getAchievePointRedNum() > 0);
    for (int type = 1; auto* tab = _tabs->getButtonAtIndex(type); ++type)
      tab->badge().setDot(manager.isShowRedByType(type));
  }

  void showList(Rows::From from) {
    // The box's state is cast straight to Tiers, so the enum value 0 must mean unticked and 1
    // ticked.
    _list->show(the<AchievementManager>().getSortAchieveList(
                    _shownTab, AchievementManager::Tiers(_finishedOnly->on())),
                from);
  }

  void choose(int tab) {
    // Choosing the tab that is already shown leaves the list and its position alone.
    if (std::exchange(_shownTab, tab) != tab) showList(Rows::From::Top);
  }

  int _firstTab, _shownTab = 0;
  const Ref<look::Tabs> _tabs =
      look::tabs(tabLabels(), [this](int tab) { choose(tab); }, {.height = 46, .columns = 4});
  const Ref<List<Entry>> _list =
      make<List<Entry>>(ListStyle{.gap = 8, .padding = 14},
                        [this](const Entry& entry) { return achievementRow(*this, entry); });
  const BoxRef _points = stack({});
  const Ref<look::CheckBox> _finishedOnly =
      look::checkBox(getLang("common_10095"), false, [this](bool) { showList(Rows::From::Top); });
  const Ref<look::Button> _stages = wideButton(
      "achievement_1", [] { open(AchievementPandectMod{}); }, look::ButtonKind::Yellow, 200);
};

}  // namespace

std::unique_ptr<BasePage> achievementPage(int firstTab) {
  return std::make_unique<AchievementPanel>(firstTab);
}

}  // namespace kite
