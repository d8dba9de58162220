/*
 * Builds the standard screen of an activity from its list of parts: a banner with a purse, and
 * tabs with their pages and badges. tabsOf says where a part stands, and the labels, contents,
 * badges and the search for due rewards all rely on it. StandardPanel makes a tab for each label,
 * whose page comes from pageFor: an own page, a draw page, a ranking page or else PartsPage, which
 * shows contentOf. Boxes are kept between refreshes and only refilled. The tab host is made in
 * initUI, so that must run before code that uses the tabs.
 */
#include "engine/stage.h"
#include "kite/kit/parts/costs.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/message/activity/services.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/tab_host.h"

namespace kite::activity {
namespace {

using namespace engine;

// tab() cuts this off by its length and the event for choosing a tab compares with it, so button
// names must be built with it.
constexpr auto tabName = "tab:";  // begins the names of the buttons
constexpr auto rulesTab = "activity_1144";

// The tabs on which a part stands. A link without a tab stands on those of the others.
std::vector<std::string> tabsOf(const Part& part) {
  // The first kind that is set decides, so the order matters. Hidden goals or offers are passed
  // over: a part with hidden goals and a line stands on the tab of the line.
  if (part.goals && part.goals->layout != GoalLayout::Hidden) return {part.goals->tab};
  if (part.offers && part.offers->layout != OfferLayout::Hidden) return {part.offers->tab};
  if (part.draw) return {part.draw->tab};
  if (part.ranks) return {part.ranks->tab, part.ranks->bandsTab};
  if (part.notes) return {part.notes->tab};
  if (part.line) return {part.line->tab};
  if (part.showing) return {part.showing->tab};
  if (part.own) return {part.own->tab};
  // A part that holds only a link makes no tab of its own; showLinks places it.
  return {};
}

bool standsOn(const Part& part, const std::string& tab) {
  return std::ranges::count(tabsOf(part), tab) > 0;
}

// A rank reward can be claimed on two tabs, of which only the first calls for it.
bool isSecondTab(const Part& part, const std::string& tab) {
  // With ranks on A and bands on B, B is the second tab. If the ranks have no tab, B is the only
  // one and keeps its badge.
  return part.ranks && !part.ranks->tab.empty() && tab != part.ranks->tab;
}

NodeRef textLine(const Context& context, const TextLine& line) {
  TextStyle style = look::quietText(18, COLOR_1);
  style.width = context.width - 60;
  style.align = TextAlign::Centre;
  const auto value = colored(amountText(context.state.param(line.valueIn)), COLOR_5);
  return row({.padding = {0, 4}}, {richText(getLang(line.text, value), style)});
}

NodeRef showing(const Context& context, const Showing& part) {
  const auto items = context.state.cell(part.items).items();
  return look::panel(
      {.gap = 8, .padding = 12, .across = Align::Fill},
      {look::sectionHead(getLang(part.title)), row({itemLine(items, context.width - 56, 88)})},
      look::picture::PanelKind::Brackets);
}

NodeRef poster(const Context& context, float height) {
  auto recipe = recipeOf(context.state);
  // A filled "poster" cell takes precedence over the hero that recipeOf picked.
  if (const Cell hero = context.state.cell("poster")) recipe.hero = hero.text();
  return row({make<Sprite>(look::festive::heroPlate(recipe, {context.width - 28, height}))});
}

NodeRef ownNode(const Context& context, const std::string& name) {
  const auto& makers = viewOf(context.state.id()).parts;
  // Makers registered for the activity come first, so they can replace the built-in "poster" and
  // "rules". An unknown name ends in null, which contentOf leaves out.
  if (const auto maker = makers.find(name); maker != makers.end()) return maker->second(context);
  if (name == "poster") {
    constexpr float height = 250;  // a taller phone gives half of its room to the picture
    // If grownHeight gives 310 for 250, the poster is (250 + 310) / 2 = 280 high.
    return poster(context, (height + grownHeight(height)) / 2);
  }
  return name == "rules" ? rulesText(context) : nullptr;
}

NodeRef nodeOf(const Context& context, const Part& part) {
  // A draw has no branch here: pageFor gives its tab a drawPage, which receives contentOf for the
  // other parts.
  if (part.goals) return goalsNode(context, *part.goals);
  if (part.offers) return offersNode(context, *part.offers);
  if (part.ranks) return bandsNode(context, *part.ranks);
  if (part.notes) return notesNode(context, *part.notes);
  if (part.line) return textLine(context, *part.line);
  if (part.showing) return showing(context, *part.showing);
  return part.own ? ownNode(context, part.own->name) : nullptr;
}

NodeRef contentOf(const Context& context, const std::string& tab) {
  Nodes nodes;
  // The rules stand above any parts that name the same tab.
  if (tab == rulesTab) nodes.push_back(rulesText(context));
  for (const Part& part : context.state.activity().parts) {
    if (!standsOn(part, tab)) continue;
    if (part.goals && !part.goals->heading.empty()) {
      const auto counter = amountText(context.state.param(part.goals->counterIn));
      nodes.push_back(look::sectionHead(getLang(part.goals->heading, counter)));
    }
    if (part.goals && !part.goals->total.empty())
      nodes.push_back(textLine(context, {tab, part.goals->total, part.goals->counterIn}));
    if (auto node = nodeOf(context, part)) nodes.push_back(node);
  }
  if (nodes.empty()) return nullptr;
  return column({.gap = 10, .padding = {14, 10}, .across = Align::Fill}, std::move(nodes));
}

// The parts of one tab below each other.
class PartsPage final : public ActivityPage {
 public:
  PartsPage(const Context& context, std::string tab)
      : ActivityPage(context), _tab(std::move(tab)) {}

  void load() override {
    // Set at each load, so that a page opened again looks for a due reward again.
    _isOpening = true;
    ActivityPage::load();
  }

 private:
  NodeRef initUI() override {
    _scroll = make<Scroll>(_room);
    return grow(
        column({.across = Align::Fill}, {grow(pageBody(context(), _room, _scroll)), _foot}));
  }

  void doRefresh() override {
    _room->removeChildren();
    if (auto content = contentOf(context(), _tab)) _room->add(std::move(content));
    showLinks(*_foot, context(), _tab);
    // Without the detail the flag is left untouched, so the scroll waits for the refresh that has
    // it. That refresh clears the flag, and later ones leave the player's position alone.
    if (state().hasDetail && std::exchange(_isOpening, false))
      addCaller("scroll", [this] { showDue(); }, 1, 0);
  }

  // A long list opens at the first reward that can be claimed.
  void showDue() {
    the<Stage>().root().layoutNow();  // a page that has just been opened has no size yet
    for (const Part& part : state().activity().parts) {
      if (!part.goals || !standsOn(part, _tab)) continue;
      const auto goals = goalsOf(state(), *part.goals);
      const auto due = std::ranges::find(goals, ActClaimable, &Goal::status);
      const Node* button = due == goals.end() ? nullptr : _room->find(goalName(*due));
      // A due goal may have no button on this page; the search then goes on with the next part.
      if (!button) continue;
      const float height = _scroll->size().height;
      // Screen positions grow upwards here, so the depth is counted down from the top edge. With a
      // height of 600 and a button at -150 the depth is 750; scrolling on by 750 - 200 = 550
      // leaves it 200 below the top, a third of the view. A button within the view causes no
      // scroll.
      const float depth = height - _scroll->fromScreen(button->toScreen({})).y;
      if (depth > height) _scroll->scrollTo({0, _scroll->offset().y + depth - height / 3});
      return;
    }
  }

  const std::string _tab;
  const BoxRef _room = column({.along = Align::Start, .across = Align::Fill}, {}),
               _foot = column({.across = Align::Fill}, {});
  Ref<Scroll> _scroll;
  bool _isOpening = true;
};

std::unique_ptr<ActivityPage> pageFor(const Context& context, const std::string& tab) {
  const auto& ownPages = viewOf(context.state.id()).pages;
  // An own page wins over the kinds below, and among the parts the first match in their order
  // decides.
  if (const auto own = ownPages.find(tab); own != ownPages.end()) return own->second(context);
  for (const Part& part : context.state.activity().parts) {
    if (part.draw && part.draw->tab == tab)
      return drawPage(context, [tab](const Context& now) { return contentOf(now, tab); });
    // Only the ranks' own tab gets the ranking page; the tab of the bands falls through to
    // PartsPage, where nodeOf builds them.
    if (part.ranks && part.ranks->tab == tab) return rankingPage(context, *part.ranks);
  }
  return std::make_unique<PartsPage>(context, tab);
}

// Calls only for what can be done now: in the days for claims nothing is bought or drawn.
int badgeOf(const ActivityState& state, const std::string& tab) {
  const auto& activities = the<ActivityManager>();
  if (!activities.isRunning(state.id())) return 0;
  const bool isPlayed = activities.whyClosed(state.id()).empty();
  const auto& own = viewOf(state.id()).badge;
  int waiting = own ? own(state, tab) : 0;
  // The parts add to the activity's own badge. With 2 goals and 1 offer waiting the sum is 3
  // during play, but 2 once whyClosed gives a reason.
  for (const Part& part : state.activity().parts)
    if (standsOn(part, tab) && !isSecondTab(part, tab) && (isPlayed || part.goals || part.ranks))
      waiting += waitingIn(state, part);
  return waiting;
}

// Keeps the order of first appearance, which becomes the order of the tabs: parts on A, B and A
// give A, B. Empty labels are dropped.
std::vector<std::string> labelsOf(const Activity& activity) {
  std::vector<std::string> labels;
  for (const Part& part : activity.parts) {
    for (auto& label : tabsOf(part))
      if (!label.empty() && std::ranges::count(labels, label) == 0) labels.push_back(label);
  }
  return labels;
}

class StandardPanel final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  bool onDraw(const ActLotteryRsp& answer) override {
    // Only pages already made are listed, and the answer goes to the first that is loaded. False
    // means that no page took it.
    for (auto* page : _pages)
      if (page->isLoaded()) return page->onDraw(answer);
    return false;
  }

  std::string tab() const override {
    // There are no tabs before initUI has run, and the result is then empty.
    const auto* button = _tabs ? _tabs->getButtonAtIndex(_tabs->getSelectedIndex()) : nullptr;
    return button ? button->name().substr(std::string_view(tabName).size()) : "";
  }

  void load() override {
    ActivityPage::load();
    // The tabs must exist by now; only unload allows for their absence.
    _tabs->load();
  }

  void unload() override {
    if (_tabs) {
      // The choice is read before the tabs are unloaded. The maximum turns an index of 0 into the
      // first tab, as the tabs count from one.
      _tabs->setFirst(state().activity().keepsTab ? std::max(1, _tabs->getSelectedIndex())
                                                  : _opening);
      _tabs->unload();
    }
    ActivityPage::unload();
  }

 private:
  NodeRef initUI() override {
    auto labels = labelsOf(state().activity());
    // Beside a menu there is room for three tabs.
    const std::size_t most = context().width < 640 ? 3 : 4;
    // At a width of 720, three labels gain the rules as a fourth tab, while four leave no room. A
    // single label gets no rules tab either, but an activity without labels does, so there is
    // always a tab.
    const bool hasRulesTab = labels.size() != 1 && labels.size() < most;
    if (hasRulesTab && std::ranges::count(labels, rulesTab) == 0) labels.push_back(rulesTab);
    std::vector<Tab> tabs;
    for (const auto& label : labels) tabs.push_back(tabOf(label));
    _tabs = std::make_unique<TabHost>(std::move(tabs), look::TabsStyle{.height = 48});
    for (int index = 0; const auto& label : labels)
      _tabs->getButtonAtIndex(++index)->setName(tabName + label)->parent()->setName("activityTabs");
    const auto opening = std::ranges::find(labels, state().activity().opensOn);
    // An unknown opensOn leaves the first tab as the opening one; the second label gives 2.
    if (opening != labels.end()) _opening = int(opening - labels.begin()) + 1;
    _tabs->setFirst(_opening);
    auto room = stack({});
    _tabs->setContainer(room);
    // Help on the banner stands in for a missing rules tab. This must be set before the first
    // showBanner, which rebuilds the banner only for another hero.
    _help = hasRulesTab ? Help::No : Help::Yes;
    auto banner =
        stack({_banner,
               grow(column({.padding = {0, 0, 10, 10}, .along = Align::End, .across = Align::End},
                           {_purse}))});
    return grow(
        column({.across = Align::Fill}, {banner, leftoversReminder(context()), grow(room)}));
  }

  Tab tabOf(const std::string& label) {
    const auto* ranks = state().activity().ranks();
    Tab tab{.label = label, .badge = [this, label] { return badgeOf(state(), label); }};
    // Called by the tab host when it wants the page, so the label is captured by value.
    tab.page = [this, label]() -> std::unique_ptr<BasePage> {
      auto page = pageFor(context(), label);
      // The plain pointer is noted before ownership passes to the caller; onDraw needs it to find
      // the loaded page.
      _pages.push_back(page.get());
      return page;
    };
    if (ranks && (label == ranks->tab || label == ranks->bandsTab)) {
      tab.chosen = [this] {
        if (the<ActivityManager>().isRunning(id())) the<ActivityManager>().reqActTopRankReq(id());
      };
      tab.again = Again::Run;
    }
    // On a tab that has both ranks and an exchange, this replaces the request set above.
    if (isExchange(label)) {
      tab.chosen = [this] {
        if (the<ActivityManager>().isRunning(id())) request(ActTimeShipShopInfoReq{id()});
      };
    }
    return tab;
  }

  void registerAll() override {
    on<EventName::ACTIVITY_CHOOSE_TAB>([this](auto& asked) {
      // The loop ends at the first index without a button, so an unknown tab leaves the selection
      // as it is.
      for (int index = 1; const auto* button = _tabs->getButtonAtIndex(index); ++index)
        if (button->name() == tabName + asked.tab) return _tabs->setSelectedIndex(index);
    });
  }

  bool isExchange(const std::string& label) const {
    return std::ranges::any_of(state().activity().parts, [&](const Part& part) {
      return part.offers && part.offers->isExchange && part.offers->tab == label;
    });
  }

  // Its hero may change from day to day.
  void showBanner() {
    const auto hero = recipeOf(state()).hero;
    // The test for children makes sure that the banner is built the first time, when there is no
    // earlier hero to compare with.
    if (!_banner->children().empty() && _hero == hero) return;
    _hero = hero;
    _banner->removeChildren();
    _banner->add(activityBanner(context(), _help));
  }

  void doRefresh() override {
    showBanner();
    _purse->removeChildren();
    if (const auto ids = currenciesOf(state()); !ids.empty()) _purse->add(purse(ids));
    _tabs->refresh();
  }

  const BoxRef _banner = column({.across = Align::Fill}, {}), _purse = row({});
  std::string _hero;  // on the banner
  Help _help = Help::Yes;
  int _opening = 1;
  std::unique_ptr<TabHost> _tabs;
  std::vector<ActivityPage*> _pages;  // they belong to the tabs
};

}  // namespace

// The foot is emptied first, so repeated refreshes do not pile up buttons. With no fitting link it
// stays empty, without a bar.
void showLinks(Box& foot, const Context& context, const std::string& tab) {
  foot.removeChildren();
  Nodes buttons;
  for (const Part& part : context.state.activity().parts) {
    if (!part.link || (!part.link->tab.empty() && part.link->tab != tab)) continue;
    const Way& way = part.link->way;
    auto button = wideButton(way.label, [way] { follow(way); }, look::ButtonKind::Yellow, 220);
    blockAfterPlay(*button, context.state.id());
    buttons.push_back(button);
  }
  if (!buttons.empty()) foot.add(look::bottomBar(std::move(buttons)));
}

std::unique_ptr<ActivityPage> standardPanel(const Context& context) {
  return std::make_unique<StandardPanel>(context);
}

}  // namespace kite::activity
