#include <gtest/gtest.h>

#include <regex>

#include "app/program.h"
#include "app/tour.h"
#include "engine/files.h"
#include "given.h"
#include "in_copy.h"
#include "kite/config/armory/armory.h"
#include "kite/config/calendar.h"
#include "kite/event/activity/activity.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/message/error.h"
#include "kite/module/activity_module/host.h"
#include "kite/module/rank_board.h"
#include "kite/rule/activity/tables.h"
#include "look/widgets/badge.h"
#include "look/widgets/button.h"
#include "look/widgets/tabs.h"
#include "missing_texts.h"
#include "server/deeds.h"

// Plays every activity with the real client and the local server, and saves pictures of it in
// pictures/activities. ACTIVITIES=12005,12120 limits the loop to some, HEIGHT=1400 plays them on
// the tallest phone, and GRADE=2 plays those that have this grade at it. The tables of all grades
// are checked in any case. A second test keeps the page open over midnight, the end of play and the
// end: it must read as if it were opened anew, and what is bright there has to work.
//
// An activity is played by the steps "show" and "play". One that needs more has a tour of its own
// in tests/activity/plays/<id>.tour, which finds the activity running and the player rich, and may
// use these steps beside the usual ones:
//
//   show          opens it from its menu, and saves a picture of each tab
//   play          earns and claims the first goal of each list, buys the first pack of each shop,
//                 draws once and claims the rank reward, as far as the descriptor has those
//   tab KEY       chooses the tab with that text key
//   reach #NAME   scrolls until that node is on the screen
//   pack KEY      taps the first pack of the tab with that text key, whichever the grade offers
//   claimAll      claims every row that the detail calls claimable, without taps
//   note          remembers what the player owns
//   gained        expects that the player has more of something than at the last "note"
namespace kite::activity {
namespace {

using Owned = std::map<std::int32_t, std::int64_t>;

std::vector<std::int32_t> chosenActivities() {
  const auto only = given("ACTIVITIES");
  std::vector<std::int32_t> ids;
  for (const auto& [id, activity] : allActivities()) {
    if (only.empty() ||
        ("," + only + ",").find("," + std::to_string(id) + ",") != std::string::npos)
      ids.push_back(id);
  }
  return ids;
}

std::string chosenGrade(std::int32_t id) {
  const int wanted = given("GRADE", 0);
  const bool hasIt = wanted > 0 && std::ranges::count(gradesOf(*findActivity(id)), wanted) > 0;
  return hasIt ? " 1 grade " + std::to_string(wanted) : "";
}

int heightOfPhone() { return given("HEIGHT", app::Options().height); }

Owned owned() {
  Owned all;
  for (const auto& item : config<DaoJbiaoCfg>()) all[item.id] = itemThing(item.id).owned;
  for (const auto& unit : config<WuQiCfg>()) all[unit.id] = itemThing(unit.id).owned;
  return all;
}

std::string text(std::int64_t number) { return std::to_string(number); }

const engine::Label& labelOf(const look::Button& button) {
  return dynamic_cast<const engine::Label&>(*button.children().front());
}

class EveryActivity : public testing::TestWithParam<std::int32_t> {
 protected:
  EveryActivity() {
    EXPECT_EQ(_program.start(), "");
    _tour = _program.guide();
    const auto step = [this](const char* name, auto steps) {
      _tour->addStep(name,
                     [=](const std::string& argument) { return steps(argument), !HasFailure(); });
    };
    step("show", [this](auto&) { show(); });
    step("play", [this](auto&) { play(); });
    step("tab", [this](auto& key) { chooseTab(key); });
    step("reach", [this](auto& name) { reach(name.substr(1)); });
    step("pack", [this](auto& key) { tapFirstPack(key); });
    step("claimAll", [this](auto&) {
      const auto rows = state().detail.detailList;
      for (const auto& row : rows)
        if (row.status == ActClaimable) the<ActivityManager>().reqActRewardDrawReq(id, row.index);
      run("wait 0.2");
    });
    step("note", [this](auto&) { _noted = owned(); });
    step("gained", [this](auto&) {
      EXPECT_TRUE(std::ranges::any_of(
          owned(), [&](auto& item) { return item.second > _noted[item.first]; }));
    });
  }

  void run(const std::string& script) {
    std::string error, ignored;
    if (HasFailure() || _tour->play(script, error)) return;
    _tour->play("picture " + text(id) + "-failed", ignored);
    ADD_FAILURE() << error;
  }

  ActivityState state() const { return the<ActivityManager>().stateOf(id); }
  static engine::Node* node(const std::string& name) {
    auto* found = the<engine::Stage>().root().find(name);
    return found && found->shown() ? found : nullptr;
  }

  void begin() {
    run("wait START\ntap Account name\ntype falcon\ntap START\nwait New commander\n"
        "tap TAKE COMMAND\nwait Bag\ncheat setLevel 60\ncheat addItem 20000001 1000000\n"
        "cheat stage " +
        text(id) + chosenGrade(id) + "\nwait 0.2");
    clearScreen();
    EXPECT_TRUE(the<ActivityManager>().isRunning(id) || hasOwnTour()) << "it has not begun";
  }

  void expectThatWaysLeadSomewhere() const {
    std::vector<Way> ways;
    for (const Part& part : state().activity().parts) {
      if (part.goals)
        for (const Goal& goal : goalsOf(state(), *part.goals)) ways.push_back(goal.go);
      if (part.notes)
        for (const Note& note : notesOf(state(), *part.notes)) ways.push_back(note.go);
      if (part.ranks) ways.push_back(part.ranks->fullRanking);
      if (part.link) ways.push_back(part.link->way);
    }
    const auto& modules = the<ModuleManager>();
    for (const Way& way : ways) {
      if (!way || way.scene != 0) continue;
      const auto screen = way.screen.empty() ? modules.nameOf(way.module) : way.screen;
      EXPECT_TRUE(modules.getModuleCfg(screen)) << "no screen " << way.screen << way.module;
    }
  }

  bool hasOwnTour() const { return bool(engine::readFile(ownTour())); }
  std::string ownTour() const { return "tests/activity/plays/" + text(id) + ".tour"; }

  // Celebrations of levels and prizes, and the results of draws.
  void clearScreen() {
    the<ModuleManager>().closeAllModuleOnLayers({ALERT_LAYER});
    if (node("closeResult")) run("tap #closeResult");
  }

  void show() {
    const auto window = windowOf(id);
    ASSERT_NE(window, "") << "no window shows it";
    clearScreen();
    run("wait 3");  // tips float away
    const bool isCore = state().common().actType == ActCore;
    const std::string way = isCore ? "ActivityAllMod" : window;
    if (node(way)) {
      run("tap #" + way + "\nwait 0.2");
    } else {
      openActivity(id);  // the main screen has no room for its icon, or another feature leads there
      run("wait 0.2");
    }
    if (node("coreList") || node("activityMenu") || node("activityStrip")) {
      reach("activity" + text(id));
      run("tap #activity" + text(id));
    }
    run("wait 0.4");
    if (!std::exchange(_isPictured, true)) run("picture " + text(id));
    EXPECT_TRUE(the<ModuleManager>().isOpen(window)) << window;
    std::vector<std::string> labels;
    if (auto* tabs = node("activityTabs"))
      for (const auto& tab : tabs->children())
        if (tab->name().starts_with("tab:")) labels.push_back(tab->name().substr(4));
    for (std::size_t i = 1; i < labels.size(); ++i) {
      chooseTab(labels[i]);
      run("picture " + text(id) + "-" + text(std::int64_t(i) + 1));
    }
    if (labels.size() > 1) chooseTab(labels[0]);
  }

  void chooseTab(const std::string& key) {
    if (node("tab:" + key)) run("tap #tab:" + key + "\nwait 0.2");
  }

  // Lists make their rows as they come into view, so the scrolling goes step by step.
  void reach(const std::string& name) {
    const auto middleOf = [](engine::Node& of) {
      return of.toScreen({of.size().width / 2, of.size().height / 2});
    };
    for (int step = 0; step < 100 && !node(name); ++step) {
      for (auto list : {"coreList", "activityMenu"})
        if (auto* scroll = dynamic_cast<engine::Scroll*>(node(list)))
          scroll->scrollTo({0, float(step) * 400});
      run("wait 0.04");
    }
    auto* wanted = node(name);
    ASSERT_TRUE(wanted) << "nothing is called " << name;
    for (auto* above = wanted->parent(); above; above = above->parent()) {
      auto* scroll = dynamic_cast<engine::Scroll*>(above);
      if (!scroll) continue;
      const auto away = middleOf(*wanted) - middleOf(*scroll);
      scroll->scrollTo(scroll->offset() + engine::Point{away.x, -away.y});
      return run("wait 0.04");
    }
  }

  void tapFirstPack(const std::string& tab) {
    chooseTab(tab);
    const auto& parts = state().activity().parts;
    const auto part = std::ranges::find_if(
        parts, [&](auto& each) { return each.offers && each.offers->tab == tab; });
    ASSERT_NE(part, parts.end()) << "no packs on the tab \"" << tab << '"';
    const auto name = "pack" + text(packsOf(state(), *part->offers).at(0).key);
    reach(name);
    run("tap #" + name);
  }

  void play() {
    for (const Part& part : state().activity().parts) {
      if (HasFailure()) return;
      if (part.goals && part.goals->layout != GoalLayout::Hidden) playGoal(*part.goals);
      if (part.offers && part.offers->layout != OfferLayout::Hidden) playOffer(*part.offers);
      if (part.draw) playDraw(*part.draw);
    }
    if (const auto* ranks = state().activity().ranks()) playRace(*ranks);
  }

  void earn(const Count& counts, std::int64_t amount) {
    const auto& [what, subject] = counts.measure;
    if (counts.span == Count::Span::Own) {
      run("cheat activityCount " + text(id) + " " + what + " " + text(amount));
    } else if (what == Deed::Level) {
      run("cheat setLevel " + text(std::max<std::int64_t>(amount, 60)));
    } else if (what == Deed::Power) {
      const auto& unit = *config<WuQiCfg>().begin();
      run("cheat addItem " + text(unit.id) + " " + text(amount / unit.zhanli + 1));
    } else {
      run("cheat deed " + what + " " + text(amount) + " " + text(subject));
    }
    run("wait 0.2");
    clearScreen();
  }

  // Taps, agrees to what is asked, and expects that exactly these items came and went.
  void tapFor(const std::string& name, const std::vector<ItemCount>& gained,
              const std::vector<ItemCount>& paid = {}) {
    Owned expected = owned();
    reach(name);
    run("tap #" + name + "\nwait 0.3");
    agree();
    for (const auto& [item, count] : gained) expected[item] += count;
    for (const auto& [item, count] : paid) expected[item] -= count;
    expectOwned(expected, name);
    clearScreen();
  }

  void agree() {
    const auto shows = [texts = _tour->texts()](const char* key) {
      return std::ranges::count(texts, getLang(key)) > 0;
    };
    if (node("buyBatch")) return run("tap #buyBatch\nwait 0.4");
    if (shows("common_sure")) return run("tap \"" + getLang("common_sure") + "\"\nwait 0.4");
    if (node("claimGift")) run("tap #claimGift\nwait 0.4");
  }

  static void expectOwned(const Owned& expected, const std::string& after) {
    for (const auto& [item, count] : owned()) {
      const bool growsByItself = resourceItem(item) && item != GameDef::ITEM_GOLD;
      if (item == GameDef::ITEM_EXPERIENCE) continue;  // it turns into levels
      EXPECT_TRUE(growsByItself ? count >= expected.at(item) : count == expected.at(item))
          << "after " << after << " the player has " << count << " of " << item << ", not "
          << expected.at(item);
    }
  }

  static void expectPurse() {
    EXPECT_TRUE(node("balance")) << "the window asks for gold and doesn't tell how much there is";
  }

  void playGoal(const Goals& goals) {
    chooseTab(goals.tab);
    const auto all = goalsOf(state(), goals);
    ASSERT_FALSE(all.empty());
    const Goal& goal = all.front();
    if (goal.status != ActClaimable && goal.counts) earn(goal.counts, goal.need);
    ASSERT_EQ(goalsOf(state(), goals).front().status, ActClaimable)
        << "the loop can't earn goal " << goal.key << "; write " << ownTour();
    EXPECT_GT(state().icon.num, 0) << "no red dot tells of the reward";
    tapFor(goals.layout == GoalLayout::Chests ? "chest1" : "goal" + text(goal.key), goal.reward);
    EXPECT_NE(state().status(goal.key), ActClaimable);
  }

  void playOffer(const Offers& offers) {
    chooseTab(offers.tab);
    const auto all = packsOf(state(), offers);
    const auto pack = std::ranges::find_if(
        all, [](auto& each) { return each.locked.empty() && each.vip == 0 && !each.isSoldOut(); });
    ASSERT_NE(pack, all.end()) << "nothing is on sale; write " << ownTour();
    for (const auto& [item, count] : pack->price)
      run("cheat addItem " + text(item) + " " + text(count));
    run("wait 0.1");
    if (pack->price.size() == 1 && pack->price[0].id == GameDef::ITEM_GOLD) expectPurse();
    tapFor("pack" + text(pack->key), pack->goods, pack->price);
  }

  void playDraw(const Draw& draw) {
    chooseTab(draw.tab);
    const int pool = std::min(draw.pools, 1);
    run("cheat addItem " + text(draw.currency) + " 100000\nwait 0.1");
    if (drawPrice(state(), draw, 1, pool) > 0) expectPurse();
    Owned expected = owned();
    const bool isFree = state().param(draw.freeIn) > 0;
    const auto before = state();
    run("tap #draw1\nwait 0.3");
    agree();
    const auto answer = the<ActivityManager>().getLastDraw();
    ASSERT_EQ(answer.id, id) << "no draw was answered";
    ASSERT_FALSE(answer.itemList.empty());
    for (const auto& [item, count] : answer.itemList) expected[item] += count;
    if (!isFree) expected[draw.currency] -= drawPrice(before, draw, 1, pool ? answer.type : 0);
    expectOwned(expected, "a draw");
    for (int tenths = 0; tenths < 150 && the<FightManager>().isFighting(); ++tenths)
      run("wait 0.1");
    EXPECT_FALSE(the<FightManager>().isFighting()) << "the draw never came to its end";
    run("wait 0.7\npicture " + text(id) + "-drawn\nwait 3");
    clearScreen();
  }

  void playRace(const Ranks& ranks) {
    if (ranks.claimKey == 0 || ranks.isOfCorps || !ranks.counts) return;
    if (state().param(ranks.rankIn) == 0)
      earn(ranks.counts, std::max<std::int64_t>(state().common().wuziban, 1));
    run("cheat stage " + text(id) + " 2\nwait 0.2");
    chooseTab(ranks.tab.empty() ? ranks.bandsTab : ranks.tab);
    const auto bands = bandsOf(state(), ranks);
    ASSERT_FALSE(bands.empty());
    tapFor("rankReward", bands.front().reward);
    EXPECT_EQ(rankRewardStatus(state(), ranks), ActClaimed);
  }

  // Everything that the descriptor counts and all that is found meanwhile, and nothing of it
  // claimed or used.
  void earnAll() {
    run("cheat deed BattleWon 300\ncheat deed MonsterBeaten 300\ncheat deed Gathered 9000000\n"
        "cheat deed Recharged 3000\ncheat deed Spent 3000 20000001\nwait 0.2");
    for (const Part& part : state().activity().parts) {
      if (part.goals)
        for (const Goal& goal : goalsOf(state(), *part.goals))
          if (goal.counts) earn(goal.counts, goal.need);
      if (part.ranks && part.ranks->counts)
        earn(part.ranks->counts, std::max<std::int64_t>(state().common().wuziban, 1));
    }
  }

  static engine::Node* topWindow() {
    auto& stage = the<engine::Stage>();
    const auto under = stage.under({stage.size().width / 2, stage.size().height / 2});
    engine::Node* top = under.empty() ? nullptr : under.front().get();
    while (top && top->parent() && top->parent() != &stage.root()) top = top->parent();
    return top;
  }

  // Calls back with each tab chosen, the one that is open first.
  void onEachTab(const std::function<void(const std::string& tab)>& visit) {
    const auto* tabs = dynamic_cast<look::Tabs*>(node("activityTabs"));
    if (!tabs) return visit("");
    const int first = tabs->getSelectedIndex();
    std::vector<std::string> keys;
    for (int i = 1; const auto* tab = tabs->getButtonAtIndex(i); ++i)
      keys.push_back(tab->name().substr(4));
    std::ranges::rotate(keys, keys.begin() + first - 1);
    for (const auto& key : keys) {
      if (key != keys.front()) chooseTab(key);
      visit(key);
    }
    if (keys.size() > 1) chooseTab(keys.front());
  }

  // What stands on the page, without the menu and the prizes that others have won.
  static void walkPage(engine::Node& from, const std::function<void(engine::Node&)>& visit) {
    if (!from.visible() || from.opacity() == 0) return;
    for (auto other : {"activityMenu", "activityStrip", "coreList", "winners"})
      if (from.name() == other) return;
    visit(from);
    for (const auto& child : from.children()) walkPage(*child, visit);
  }

  template <class Kind>
  static bool isIn(const engine::Node& node) {
    for (const auto* above = &node; above; above = above->parent())
      if (dynamic_cast<const Kind*>(above)) return true;
    return false;
  }

  // Texts, heroes and gray buttons. Times that run on and points that others gain are left out.
  std::vector<std::string> reading() {
    static const std::regex growing(R"((\d+d )?\d\d:\d\d(:\d\d)?|[1-9][0-9,]+ points)");
    static const std::regex score("[1-9][0-9,.]*[KMB]?");
    std::vector<std::string> all;
    onEachTab([&](const std::string& tab) {
      const auto add = [&](const std::string& line) { all.push_back(getLang(tab) + ": " + line); };
      const auto* ranks = findActivity(id)->ranks();
      const bool isRanking = ranks && (tab == ranks->tab || tab == ranks->bandsTab);
      auto* window = topWindow();
      if (!window) return;
      if (node("choice1")) run("tap #choice1\nwait 0.2");  // whichever was chosen stays
      walkPage(*window, [&](engine::Node& each) {
        const auto* button = dynamic_cast<look::Button*>(&each);
        if (button && button->isGray()) add("gray " + button->name());
        const bool isScore = isRanking || isIn<RankBoard>(each);
        if (const auto words = each.text(); !words.empty())
          add(std::regex_replace(words, isScore ? score : growing, "..."));
        const auto* sprite = dynamic_cast<engine::Sprite*>(&each);
        const auto picture = sprite && sprite->picture() ? sprite->picture()->name : "";
        for (auto large : {"festive/banner", "festive/plate", "festive/stage"})
          if (picture.starts_with(large)) add(picture);
      });
    });
    return all;
  }

  void expectThatThePageIsUpToDate(const std::string& moment) {
    if (!the<ActivityManager>().isRunning(id)) return;  // some leave nothing to claim
    const auto open = reading();
    dispatchEvent(EventName::ACTIVITY_TABLES_REPLACED{});  // pages are made anew
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    openActivity(id);
    constexpr std::int32_t letter = 12196;  // it has to be read for a while
    run(id == letter ? "wait 12" : "wait 1.5");
    const auto anew = reading();
    for (const auto& line : open)
      if (!std::ranges::count(anew, line))
        _problems += moment + " the open page shows " + line + '\n';
    for (const auto& line : anew)
      if (!std::ranges::count(open, line))
        _problems += moment + " the open page lacks " + line + '\n';
  }

  // What looks alive has to work, and no red dot may call for what is closed.
  // Waits until nothing has been asked for a moment: a copy would take the answer away.
  void awaitSilence() {
    for (bool isSilent = false; !isSilent;) {
      isSilent = true;
      engine::Owner owner;
      the<EventManager>().addEventListener<EventName::NET_SENT>(owner, [&] { isSilent = false; });
      run("wait 0.1");
    }
  }

  void expectThatWhatIsBrightWorks(const std::string& moment) {
    onEachTab([&](const std::string& tab) {
      awaitSilence();
      std::vector<look::Button*> buttons;
      bool hasDot = false;
      const auto look = [&](engine::Node& each) {
        if (auto* button = dynamic_cast<look::Button*>(&each); button && !button->isGray())
          buttons.push_back(button);
        hasDot |= dynamic_cast<look::Badge*>(&each) != nullptr;
      };
      if (auto* window = topWindow()) walkPage(*window, look);
      // The window of a new server's races goes on to the next one.
      const bool isShown = state().common().actType != ActOpenServer;
      const auto where = moment + " on the tab \"" + getLang(tab) + "\" ";
      if (isShown && state().icon.num == 0 && hasDot) _problems += where + "a red dot stays\n";
      for (auto* button : buttons) {
        const auto name = button->name() + " \"" + labelOf(*button).text() + "\" ";
        if (_working.contains(tab + name)) continue;
        const auto wrong = inCopy("the game", [&] { return wrongWith(*button); });
        if (wrong.empty())
          _working.insert(tab + name);
        else
          _problems += where + "the button " + name + wrong + '\n';
      }
    });
  }

  // Empty if the server grants what the button sends.
  std::string wrongWith(look::Button& button) {
    const auto toldClosed = [this] {
      const auto texts = _tour->texts();
      return std::ranges::count(texts, getLang("common_10054")) +
             std::ranges::count(texts, getLang("error_" + text(Code::ActivityPlayOver)));
    };
    std::int32_t refusal = 0;
    engine::Owner owner;
    the<EventManager>().addEventListener<ErrCodeNotify>(
        owner, [&](auto& refused) { refusal = refused.code; });
    const auto before = toldClosed();
    button.press();
    run("wait 0.4");
    if (toldClosed() > before) return "is bright, and tells that it is over";
    agree();
    return refusal == 0 ? "" : "is refused: " + getLang("error_" + text(refusal));
  }

  // The open page hears that it runs again, that everything it could ever offer waits for the
  // player, and that it has ended.
  void endFullPage(ActivityState last) {
    constexpr std::int64_t plenty = 1000;
    auto& detail = last.detail;
    for (auto* param : {&detail.param1, &detail.param2, &detail.param3, &detail.param4})
      *param += plenty;
    for (auto* rows : {&detail.detailList, &detail.rankDetailList})
      for (auto& row : *rows) row.status = ActClaimable, row.value += plenty;
    dispatchEvent(ActStateNotify{last.icon});
    dispatchEvent(detail);
    run("wait 0.1");
    dispatchEvent(ActStateNotify{{.id = id}});
    run("wait 0.1");
  }

  // The page of an activity that ends stays, and the window closes as ever.
  void end() {
    if (HasFailure() || config<CalendarCfg>().find(id)->stages.empty()) return;
    run("cheat stage " + text(id) + " 0\nwait 0.3");
    EXPECT_FALSE(the<ActivityManager>().isRunning(id));
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    run("wait 0.2");
  }

  const std::int32_t id = GetParam();
  std::string _problems;
  std::set<std::string> _working;  // the bright buttons that were tried since the last change

 private:
  // Both tests of an activity note the screens that they reach, each in a file of its own.
  std::string nameOfNote() const {
    const std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
    return text(id) + test.substr(0, test.find('/'));
  }
  app::Program _program{
      {.headless = true, .height = heightOfPhone(), .tour = nameOfNote(), .pictures = PICTURES}};
  std::unique_ptr<app::Tour> _tour;
  Owned _noted;
  bool _isPictured = false;
};

TEST_P(EveryActivity, IsPlayedFromItsStartToItsEnd) {
  const auto missedBefore = std::ssize(missingTexts());
  for (const auto& problem : problemsOf(*findActivity(id))) ADD_FAILURE() << problem;
  if (HasFailure()) return;
  const auto* runs = config<CalendarCfg>().find(id);
  ASSERT_TRUE(runs) << "CalendarCfg has no row for it";
  if (const auto* ranks = findActivity(id)->ranks(); ranks && ranks->claimKey != 0)
    EXPECT_EQ(runs->stages.size(), 2u) << "a ranking needs a second stage for its claims";
  begin();
  for (const auto& key : {state().nameKey(), state().descriptionKey(), state().rulesKey()})
    EXPECT_NE(findLang(key), "") << "There is no text " << key;
  expectThatWaysLeadSomewhere();
  const auto script = engine::readFile(ownTour()).value_or("show\nplay");
  EXPECT_EQ(app::pictureWithoutLook(script), "");
  run(script);
  end();
  reportMissingTexts(missedBefore);
}

TEST_P(EveryActivity, FollowsTheTimeAndOffersOnlyWhatWorks) {
  const auto* runs = config<CalendarCfg>().find(id);
  if (!runs || windowOf(id).empty()) return;
  begin();
  if (findActivity(id)->ranks()) run("cheat populate");
  earnAll();
  clearScreen();
  openActivity(id);
  run("wait 1\nsleep 50400\nwait 1.5");  // it is 10:00
  // What players own is ranked anew when the stand-ins are ready.
  const auto* ranks = findActivity(id)->ranks();
  if (ranks && server::isReadFromState(ranks->counts.measure.what)) run("wait 62");
  expectThatThePageIsUpToDate("after midnight");
  earnAll();
  clearScreen();
  if (runs->stages.size() == 2) {
    run("cheat stage " + text(id) + " 2\nwait 1.5");
    expectThatWhatIsBrightWorks("in the days for claims");
    expectThatThePageIsUpToDate("in the days for claims");
  }
  const ActivityState last = state();
  // The calendar doesn't end those that run on days of each newcomer's own.
  run((runs->stages.empty() ? "sleep 1209600" : "cheat stage " + text(id) + " 0") + "\nwait 1.5");
  if (!the<ActivityManager>().isRunning(id)) {
    _working.clear();
    expectThatWhatIsBrightWorks("after the end");
    endFullPage(last);
    expectThatWhatIsBrightWorks("after the end of a page full of rewards");
  }
  EXPECT_EQ(_problems, "");
}

INSTANTIATE_TEST_SUITE_P(Loop, EveryActivity, testing::ValuesIn(chosenActivities()),
                         [](auto& activity) { return text(activity.param); });
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(EveryActivity);

}  // namespace
}  // namespace kite::activity
