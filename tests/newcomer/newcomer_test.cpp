/*
 * Plays the whole program headless as an invented player and checks that the game keeps offering
 * something to do. liveUntil() repeats a day: log in, let lookIn() run the base, fight and follow
 * tasks, check the state, and leave while the clock jumps ahead. Actions go two ways, as scripts
 * that tap what is on the screen and as requests sent directly. Requests are followed by pass(),
 * which runs frames so that answers can arrive before the managers are read again. _troopPower,
 * _claimed and _left carry results over to later steps and visits.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "app/program.h"
#include "app/tour.h"
#include "engine/temporary_folder.h"
#include "given.h"
#include "kite/config/commander/breakthrough.h"
#include "kite/config/main/guide.h"
#include "kite/config/service/shop.h"
#include "kite/config/world/map.h"
#include "kite/core/number.h"
#include "kite/event/campaign/chapter.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/main/guide.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/armory/equip_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/research_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/campaign/tower_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/service/rank_manager.h"
#include "kite/manager/service/task_jump.h"
#include "kite/manager/service/task_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/arena/arena.h"
#include "kite/message/build/build.h"
#include "kite/message/service/assistant.h"
#include "kite/message/service/mall.h"
#include "kite/message/world/map_event.h"
#include "kite/message/world/march.h"
#include "kite/message/world/pirate.h"
#include "kite/message/world/world_boss.h"
#include "kite/module/build_module/build_details.h"
#include "kite/rule/campaign/fight.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/deed.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/world/map_events.h"
#include "kite/rule/world/tile_map.h"
#include "touchable.h"

// A new player's first two weeks, on the whole program and without developer commands, except that
// there are other players. The newcomer logs in twice a day, keeps the base at work, fights while
// the energy lasts, and follows the tasks by their buttons.
//
// PICTURES=folder saves what the newcomer sees at each login, and what becomes of every task. With
// DAYS=40 the test lasts that long and prints a diary: battles won and how clearly, power, defense,
// progress, neighbors in the rankings, next goals, and on some days the ranks in the contests on
// the map. There are a fighting player as well, who spends half of everything on units, and a
// casual one, who logs in once a day and buys nothing.
namespace kite {
namespace {

// What to tap where the button of a task leads, by what the task counts, with its subject if that
// matters. Everything else comes about by building, producing and fighting. "maybe" stands before a
// step for something that is not there every time, and #visited is the tile on the map to which a
// button has led.
const std::map<std::string_view, std::string_view> steps{
    {Deed::MallBought, "tap Buy near Steel Beams\ntap \"Buy\" near Total"},
    {Deed::FriendAdded, "tap \"4\"\nwait Followers\nwait 1\ntap \"Follow\""},
    {Deed::GiftSent, "tap WISH ALL"},
    {Deed::CommandRaised, "tap UPGRADE\ntap UPGRADE near Cost"},
    {Deed::DefenceSet, "tap AUTO-FILL\ntap SET DEFENSE"},
    {Deed::Marched,
     "tap #search\nwait Mine level\ntap Find\nwait Gather\nwait 0.5\ntap Gather\n"
     "tap #autoFill\nwait 0.5\ntap #march"},
    {"Marched 15",
     "tap Convoys\ntap \"Trade\" near Freeport\ntap #goods1\ntap #autoFill\nwait 0.5\n"
     "tap #march\ntap Set sail\nwait 0.5"},
    {Deed::Scouted,
     "tap #search\nwait Mine level\ntap Find\nwait Gather\nwait 0.5\n"
     "tap \"Scout\"\nwait 1\nmaybe tap Confirm"},
    {Deed::BaseBeaten,
     "tap DarioMarsh\nwait 0.5\ntap Attack\ntap #autoFill\nwait 0.5\ntap #march\nwait 0.5\n"
     "maybe tap Go alone"},
    {Deed::GoodsMade, "tap #produce"},
    {Deed::ArmyTechRaised, "tap Light Armor\ntap #skill1\ntap \"Upgrade\" near Test Data"},
    {Deed::AmmoProduced, "maybe tap Activate\nwait 3\ntap #produce"},
    {Deed::OfficerAppointed, "tap \"Lt. Ada Okafor\"\ntap Appoint\ntap Chief of Staff"},
    {Deed::PartStrengthened,
     "tap #slot1\ntap \"Equip\" near Tank Gun\ntap Tank Gun\n"
     "tap \"Strengthen\"\ntap \"Strengthen\" near Gems"},
    {Deed::CardMounted, "tap #card11010001-1\nwait 0.5\ntap \"Equip\""},
    {Deed::UnitsRefitted, "maybe tap Activate\nwait 1.5\nmaybe tap Tap to continue\ntap #produce"},
    {Deed::EquipmentWorn,
     "tap Head\ntap BUY near Marshal's Cap\ntap \"BUY\" near Cost\n"
     "wait Purchase complete\ntap \"Equip\""},
    {Deed::EquipmentStrengthened,
     "tap Head\ntap Manage\ntap Strengthen\nwait 0.5\ntap \"Strengthen\" near Cost"},
    {Deed::InCorps, "tap \"Join\" near Northern Navy\nwait 2"},
    {Deed::ArenaWon,
     "tap \"Formation\"\nwait 1\nmaybe tap SAVE\nwait 2.5\n"
     "tap \"Challenge\" near Formation\nwait 0.5\ntap CHALLENGE near IronFox\n"
     "tap SKIP\ntap Continue"},
    {Deed::WarshipBuilt,
     "maybe tap Docks near Escort\nwait 1\nmaybe tap Claim\nwait 1\nmaybe tap NEW WARSHIP\n"
     "wait 0.5\nmaybe tap BUILD near \"Corvette\""},
    {Deed::TalentRaised, "tap Talents\ntap #talent3\nwait 0.5"},
    {"TalentPoints",
     "tap Talents\nmaybe tap #talents3\nwait 0.5\nmaybe tap #talents3\nwait 0.5\n"
     "maybe tap #talents3\nwait 0.5\nmaybe tap #talents1\nwait 0.5\nmaybe tap #talents1\nwait "
     "0.5\nmaybe tap #talents1\nwait 0.5\nmaybe tap #talents1"},
    {Deed::ProsperityLevel,
     "tap ACTIVATE\nwait 1\nmaybe tap ACTIVATE\nwait 1\nmaybe tap ACTIVATE\nwait 1\n"
     "maybe tap ACTIVATE\nwait 1\nmaybe tap ACTIVATE\nwait 1\nmaybe tap ACTIVATE\nwait 1\n"
     "maybe tap ACTIVATE\nwait 1"},
    {Deed::ShipBought, "tap #more\nwait SHIPYARD\ntap BUY near Northern Light\ngone SHIPYARD"},
    {Deed::MonsterBeaten,
     "tap \"Go\" near Pirate Camp\nwait 1\ntap #visited\nwait 0.5\ntap \"Attack\"\n"
     "wait Your share\ntap #attackPirates\ntap #autoFill\nwait 0.5\ntap #march\nwait 0.5\n"
     "maybe tap Go alone"},
    {"TreasureFound",
     "maybe tap #useMap0\nmaybe tap #useMap1\nwait Treasure located\n"
     "tap \"Go\" near Treasure located\nwait 1\ntap #visited\nwait 0.5\ntap \"Attack\"\n"
     "tap #autoFill\nwait 0.5\ntap #march\nwait 0.5\nmaybe tap Go alone"},
    {Deed::AdjutantDrawn, "tap Free\nwait 2\nmaybe tap #faceDown\nwait 1\ntap Tap anywhere"},
    {"DeviceLevel", "tap #device101\nwait 0.5\ntap \"Upgrade\"\nwait 0.5\ntap #feed"},
    {"CrystalsSet",
     "tap Sockets\ntap #socket1\nwait 0.5\ntap Insert near Lv 1 Ruby\ntap #socket2\nwait 0.5\n"
     "tap Insert near Lv 1 Emerald\ntap #socket3\nwait 0.5\ntap Insert near Lv 1 Sapphire"},
    {"DeviceActivated", "tap #device101\nwait 0.5\ntap \"Activate\""},
    // The newcomer has climbed as far as possible already; the next floor would cost the army.
    {"TowerFloor", "maybe tap SWEEP\nwait 1\ntap Challenge\nwait 0.5\ntap #autoFill\nwait 0.5"},
};

// Keen and Fighting differ only in produce(), in how much may be spent on units. Casual skips the
// morning visit, the shop and the purchases for breakthroughs, and checkTasks() gives it 14 days
// for a task instead of 7.
enum class Habit { Keen, Fighting, Casual };

// Owns the program and what the player remembers between visits. The constructor ends at home in
// the base, and the public methods log in by themselves when needed, so they can be called in any
// order. The followers leave the player logged in, which the next visit accepts.
class Newcomer {
 public:
  // Listens for ADD_GUIDE before the first login is played, so that lessons asked for on the way
  // in are noted too. checkLessons() later compares them with those that were heard.
  explicit Newcomer(Habit habit = Habit::Keen) : _habit(habit) {
    EXPECT_EQ(_program.start(), "");
    the<EventManager>().addEventListener<EventName::ADD_GUIDE>(_listener, [this](auto& guide) {
      if (GuideManager::isLesson(guide.id)) _askedLessons.insert(guide.id);
    });
    _tour = _program.guide();
    EXPECT_TRUE(
        play("greetings\nwait START\ntap Account name\ntype falcon\ntap START\n"
             "tap TAKE COMMAND\nwait Command Center\ncheat populate\nwait 4"));
    goHome();
  }

  // Two visits with twelve rounds of five minutes each make two hours, and with 8 and 14 hours
  // away that comes to about a day. A casual day lacks one visit and is an hour shorter. Hunts and
  // the diary add some more. The checks follow the second visit, before the player leaves. A fatal
  // failure ends the loop, because the later days would only repeat it.
  void liveUntil(int lastDay) {
    while (_day < lastDay && !testing::Test::HasFatalFailure()) {
      ++_day;
      if (_habit != Habit::Casual) lookIn();
      leaveFor(8);
      lookIn();
      checkTasks();
      checkPirates();
      if (given("DAYS", 0) > 0) tellProgress();
      leaveFor(14);
    }
  }
  // Whatever has a red dot on the main screen has something to do behind it.
  void followDots() {
    logIn();
    for (const auto place : {MainPlace::Bar, MainPlace::Side})
      for (const auto& icon : the<MainIconsManager>().getIcons(place)) {
        if (MainIconsManager::badgeOf(icon) == 0) continue;
        goHome();
        the<ModuleManager>().open(icon.moduleName);
        pass(1.5);
        EXPECT_TRUE(offersSomething(the<LayerManager>().getLayer(FRAME_LAYER)))
            << "day " << _day << ": nothing to do in " << icon.moduleName;
      }
    goHome();
  }
  // The button of every task, whatever its kind, leads somewhere.
  void followButtons() {
    logIn();
    auto& tasks = the<TaskManager>();
    // The braces copy the four lists, so the loop isn't disturbed when the frames in pass() bring
    // changes to the tasks.
    for (const auto& list : {tasks.getTaskInfoArr(), tasks.getBranchTaskList(),
                             tasks.active.getActiveTasks(), tasks.military.getArmyTaskList()})
      for (const auto& task : list) {
        goHome();
        gotoHandler(*TaskManager::getTaskCfg(task.id));
        pass(1);
        // A button may open a window or lead to the map. On the map no window need be open, so
        // leaving the base counts as well.
        EXPECT_TRUE(!windows().empty() || the<SceneManager>().getSceneId() != BASE_SCENE)
            << taskText(*TaskManager::getTaskCfg(task.id));
      }
    goHome();
  }
  // None was asked for that never came.
  void checkLessons() const {
    // These three must be heard even if no ADD_GUIDE event named them; the others are those that
    // the listener has noted.
    constexpr std::int32_t tasks = 1090, gathering = 2000, attacking = 2100;
    auto wanted = _askedLessons;
    wanted.insert({tasks, gathering, attacking});
    for (const auto lesson : wanted) EXPECT_TRUE(_heardLessons.contains(lesson)) << lesson;
  }
  int claimed() const { return _claimed; }

 private:
  static engine::Stage& stage() { return the<engine::Stage>(); }
  // Jumps the clock in one step and then runs two frames, in which whatever has fallen due can
  // take effect. Eight hours would otherwise be 144,000 frames. Things that need frames in between
  // must be slept through in small steps, as compete() does.
  void sleep(double hours) {
    stage().clock().advance(hours * 3600);
    pass(0.4);
  }
  void pass(double seconds = 0.2) {
    constexpr double frame = 0.2;
    // Comparing with half a frame keeps rounding errors from adding a frame: 0.4 gives two frames,
    // 1 gives five, and 0 gives none.
    for (; seconds > frame / 2; seconds -= frame) {
      stage().clock().advance(frame);
      stage().frame(frame);
    }
  }
  // Plays a script line by line and stops at the first step that fails, leaving the reason in
  // _problem. An optional step never stops the script, and its error goes to a local string, so
  // that _problem keeps telling of a step that mattered.
  bool play(const std::string_view script) {
    std::istringstream lines{std::string(script)};
    for (std::string line, error; std::getline(lines, line);) {
      const bool isOptional = line.starts_with("maybe ");
      if (isOptional) {
        line.erase(0, 6);
        // Asks first whether the target is there. "maybe tap Confirm" loses its first six
        // characters and is tried as "expect Confirm"; if that fails, the step is passed over
        // without a tap.
        if (!_tour->play("expect" + line.substr(line.find(' ')), error)) continue;
      }
      if (const auto at = line.find("#visited"); at != std::string::npos)
        line.replace(at, 8, "#tile" + std::to_string(the<WorldManager>().getLastPos()));
      // A lesson may have come up since the last step and would lie over the target of this one.
      hearLessons();
      if (!_tour->play(line, isOptional ? error : _problem) && !isOptional) return false;
    }
    return true;
  }
  // What explains itself at the first visit lies over its window, and may have to wait for it.
  void hearLessons() {
    int failed = 0;
    for (std::string error; stage().root().find("guideSpot"); pass(0.4)) {
      // Noted before the tap, since the tap may end this lesson and bring up the next.
      _heardLessons.insert(the<GuideManager>().getCurGuideId());
      // Counts failures in a row only. A spot that can't be tapped yet gets ten tries with 0.4
      // seconds between them, while a chain of lessons may be as long as it likes.
      failed = _tour->play("tap #guideSpot", error) ? 0 : failed + 1;
      ASSERT_LT(failed, 10) << error;
    }
  }
  // Does nothing unless PICTURES is set. The day gets two digits, as in "day03-main", so that the
  // files sort by day up to 99.
  void picture(const std::string& name) {
    if (!given("PICTURES").empty())
      play("picture day" + std::string(_day < 10 ? "0" : "") + std::to_string(_day) + '-' + name);
  }
  // Names the open modules of the frame and alert layers. The main screen isn't among them, or
  // goHome() would never find the list empty.
  static std::vector<std::string_view> windows() {
    std::vector<std::string_view> open;
    for (const auto& [name, row] : moduleTable())
      if ((row.onLayer == FRAME_LAYER || row.onLayer == ALERT_LAYER) &&
          the<ModuleManager>().isOpen(name))
        open.push_back(name);
    return open;
  }
  void goHome() {
    // Closes one window per round with the Back key, after any lesson that covers it. Fifty rounds
    // are taken to mean that a window can't be closed, and the test fails with the names of those
    // still open.
    for (int tries = 0; !windows().empty(); ++tries) {
      ASSERT_LT(tries, 50) << "no way home from" << testing::PrintToString(windows());
      hearLessons();
      stage().key(engine::Key::Back);
      pass(0.4);
      play("maybe tap Tap to continue");
    }
    // The button to the base is tapped last, when no window is left above it.
    if (the<SceneManager>().getSceneId() != BASE_SCENE) play("tap BASE\nwait 1");
  }
  void leaveFor(double hours) {
    // The wish is cleared as it is read, so troops go to the mines once for each time
    // breakThrough() asks. They have to leave before the logout, so that the hours away count for
    // them.
    if (std::exchange(_gathers, false)) gather();
    the<LoginManager>().backToLogin(false);
    pass(1);
    sleep(hours);
  }
  // Windows that open by themselves come one after the other, and soon the base is in view.
  void logIn() {
    // Being logged in already is no error, which lets each public step begin with this call.
    if (isOpen<MainMod>()) return;
    EXPECT_TRUE(play("tap START\nwait Command Center")) << _problem;
    int greetings = 0;
    // Waits three seconds for the next greeting after closing one, and ends when none has come.
    // Two at once fail the test, and so do more than three in a row.
    for (pass(3); !windows().empty(); pass(3)) {
      EXPECT_EQ(windows().size(), 1) << "day " << _day << testing::PrintToString(windows());
      picture("greeting" + std::to_string(++greetings));
      goHome();
    }
    EXPECT_LE(greetings, 3);
    picture("main");
  }
  // Only asks the troops to turn back. Whoever needs them at home has to sleep() until they
  // arrive.
  static void callHome() {
    for (const auto& troop : the<WorldManager>().marches.getTroopsByDeparture())
      request(TaskTroopReturnReq{troop.id});
  }
  // One visit, in an order that matters. Troops are called home and units repaired before anything
  // is spent; building and production come before the fights, which need the new units. claim()
  // runs before followTasks() to make room for new tasks, and again afterwards for those that the
  // taps have completed.
  void lookIn() {
    logIn();
    callHome();
    request(OneKeyAutoDoReq{{2, 3, 4, 5}});  // the assistant claims the daily rewards
    if (_habit != Habit::Casual) shop();
    useItems();
    repair();
    grow();
    breakThrough();
    for (int times = 0; times < 12; ++times) {
      build();
      research();
      // Nothing is produced until a first task has been claimed. If claim() finds none, _claimed
      // stays 0 and the next of the twelve rounds tries again.
      if (_claimed > 0) {
        produce();
      } else {  // the first order is a task, with a lesson
        claim();
        goHome();
        pass(3);
        hearLessons();
      }
      hurry();
      // Five minutes, so the twelve rounds make an hour in which queues run out and are filled
      // again.
      sleep(1.0 / 12);
    }
    fight();
    climb();
    challenge();
    repair();
    claim();
    followTasks();
    claim();
  }

  // Buys resources with the gold that isn't saved.
  void shop() {
    constexpr std::int64_t saved = 5000;
    constexpr std::int32_t crates[] = {24000111, 24000113, 24000115, 24000117};
    // Shares out what exceeds 5,000 equally. With 25,000 gold each of the four crates gets 5,000,
    // and the count is rounded down to whole crates, so the shares are never overspent. With less
    // than 5,000 nothing is bought.
    const auto spare = std::max<std::int64_t>(0, role().jinBi - saved) / std::ssize(crates);
    for (const auto crate : crates) {
      const auto count = std::int32_t(spare / config<ShopCfg>().find(crate)->price);
      if (count > 0) request(MallBuyItemReq{.id = crate, .count = count});
    }
    pass();
  }
  void useItems() {
    constexpr std::int32_t lastSimpleItem = 24000120;  // chests among the others
    for (const auto& entry : the<BagManager>().getBaseBagItemsBySort(BagTab::All)) {
      const auto* item = BagManager::getItemConfig(entry.itemId);
      // Leaves out items without a configuration, those that can't be used and those whose use is
      // 2 or more. Of the rest, the next condition takes the ids up to lastSimpleItem and, beyond
      // them, only items that hold a package.
      if (!item || !BagManager::isUsable(*item) || item->use >= 2) continue;
      if (entry.itemId <= lastSimpleItem || BagManager::getItemPackage(entry.itemId))
        request(BagUseItemReq{1, entry.pos, entry.count, 1});
    }
    pass();
  }
  // Upgrades all that makes the troops stronger and can be paid.
  void grow() {
    auto& officers = the<CommanderListManager>();
    for (const auto& officer : officers.getNotRecruited(OfficerKind::All))
      if (officers.isJGCanRecruit(officer) && officers.isEnoughItem(officer))
        officers.reqRecruit(officer.info.id, RecruitFor::Items);
    // Lets the recruits arrive, so that trainOfficers() can already choose among them.
    pass();
    trainOfficers();
    constexpr std::int32_t firstSkill = 61000001;
    // Skills use the same books as the levels beyond the highest, so they get only what those
    // leave over. When 20 are needed and 30 are owned, missingBooks() is -10 and skills may be
    // raised; when 20 are owned it is 0, and they are not.
    for (std::int32_t i = 0; i < 3 && missingBooks() < 0; ++i)
      request(ChipSkillUpgradeReq{firstSkill + i});
    constexpr std::int32_t commandBook = 24300010;
    // One request for each book in the bag. The number is read once, so the loop doesn't wait for
    // the stock to go down.
    for (auto books = the<BagManager>().getBaseItemAmount(commandBook); books > 0; --books)
      request(CaptainUpgradeReq{});
    for (const auto& ship : the<ShipManager>().getShipDatas()) request(ShipUpgradeReq{ship.index});
    pass();
    equipParts();
  }
  // Trains the first officer, as a task asks, and then the best ones while their levels are cheap.
  void trainOfficers() {
    constexpr std::int32_t cheapLevels = 20;
    auto& officers = the<CommanderListManager>();
    for (const auto id : officers.getCommanderCanFightList(Formation::Attack)) {
      const auto leader = *officers.getCommanderDetailInfo(id);
      // Asks for the next quality only if nothing of its price is missing.
      if (missing(qualityPrice(*leader.cfg, leader.info.qual + 1), ownedAmount).empty())
        request(GeneralUpQualReq{id});
    }
    const auto byLevel = officers.getRecruited(OfficerKind::Combat, OfficerOrder::Level);
    // Until the first officer by level has reached 20, that order is kept and the levels go to
    // this one. After that the order is by quality, and the first officer still below 20 is
    // trained.
    const bool hasVeteran = !byLevel.empty() && byLevel[0].info.lv >= cheapLevels;
    const auto order =
        hasVeteran ? officers.getRecruited(OfficerKind::Combat, OfficerOrder::Quality) : byLevel;
    const auto trained =
        std::ranges::find_if(order, [](auto& officer) { return officer.info.lv < cheapLevels; });
    // At most five levels per visit. When all officers have reached 20, trained is the end of the
    // list and nothing is asked for.
    for (int times = 0; trained != order.end() && times < 5; ++times)
      request(GeneralUpgradeReq{trained->info.id});
    pass();
  }
  // The best weapon parts that the campaign's fragments make, strengthened for idle gems.
  void equipParts() {
    // Grows with the player: at level 10, strengthening stops once no more than 50,000 gems are
    // left.
    const std::int64_t savedGems = role().dengJi * 5000;  // for repairs
    request(EquipComposeReq{.batchList = {1, 2, 3, 4, 5, 6}});
    // The parts just made must be in the bag before the best of each slot is looked up.
    pass();
    for (std::int32_t kind = 1; kind <= 4; ++kind)
      for (std::int32_t slot = 1; slot <= partSlots; ++slot) {
        const auto parts = EquipManager::getEquipsByType(slot, kind);
        if (parts.empty()) continue;
        // The first of the list is taken as the best. It is put on if something else is worn, and
        // then whatever the position holds is strengthened.
        if (!isPartWorn(parts[0])) request(EquipWearReq{parts[0].pos});
        if (role().baoShi > savedGems) request(EquipStrengthReq{wornPosition(kind, slot)});
      }
    pass();
  }
  // The chains of tasks beyond the highest level, and what they lead to.
  void breakThrough() {
    auto& chains = the<CommanderTuPoManager>();
    for (const auto& row : config<TupoOpenCfg>()) {
      const auto chain = Chain(row.id);
      // Passes over chains that aren't open to this player and those that are through already.
      if (!isChainOpen(chain, role()) || chains.getTaskStateByType(chain)) continue;
      if (!chains.getTaskIsActivityByType(chain)) chains.reqCommandTuPoActiveTaskReq(chain);
      chains.reqCommandTuPoTaskReq(chain);
      pass();
      // Each pass() lets the answers in before the chain is read again. After a task has been
      // completed here, getTaskProInfo() may already show the next one, and its goal decides what
      // to do.
      if (chains.isCanFinishByTaskType(chain)) chains.reqCommandTuPoTaskCompletedReq(chain);
      pass();
      const auto* task = chains.getTaskProInfo(chain);
      const auto* goal = task ? deedOf(task->keyId) : nullptr;
      // Only these two goals need a step of their own. Pirates are hunted at once, while gathering
      // takes hours and is left to leaveFor() through the flag.
      if (goal && goal->deed == Deed::MonsterBeaten) hunt();
      if (goal && goal->deed == Deed::Gathered) _gathers = true;
    }
    if (role().SilingDengJi > 0) {
      // Buys exactly the books that the next level still lacks. A casual player waits until they
      // have come together.
      if (const auto count = missingBooks(); count > 0 && _habit != Habit::Casual)
        request(MallBuyItemReq{.id = GameDef::ITEM_SKILL, .count = std::int32_t(count)});
      chains.reqCommandTuPoUpgradeReq();
    }
    pass();
  }
  // For the next level beyond the highest. Below zero: so many are left for skills.
  static std::int64_t missingBooks() {
    // The cost of the next level less the books owned. Beyond the last row there is no cost, and
    // the result is minus all that are owned.
    const auto* next = config<RenwuTupoCfg>().find(std::int32_t(role().SilingDengJi) + 1);
    return (next && !next->cost.empty() ? next->cost.front().count : 0) -
           the<BagManager>().getBaseItemAmount(GameDef::ITEM_SKILL);
  }
  void march(std::int32_t kind, std::int32_t pos) {
    // The troop is put together at the moment of leaving, from whatever units are at home and fit.
    const auto troop = bestTroop();
    request(AddTaskTroopReq{.type = kind,
                            .targetXY = pos,
                            .shipIndex = troop.shipIndex,
                            .fightUnit = troop.unitList,
                            .generalUnitList = troop.generalUnitList});
    pass();
  }
  // Beats some of the nearest pirates that are easy prey.
  void hunt() {
    // Sorted by distance, so the nearest come first. Of two camps at the same distance, the one
    // read last stays.
    std::map<std::int64_t, std::int32_t> camps;  // by distance
    for (const auto& [pos, id] : tileMap().objects())
      if (const auto* row = config<HaiDaoCfg>().find(id);
          row && powerOf(armyOf(placedUnits(row->guards))) * 3 < _troopPower)
        camps[WorldUtil::squaredDistance(std::int32_t(role().zuoBiao), pos)] = pos;
    for (int times = 0; const auto& [distance, pos] : camps) {
      if (++times > 5) break;
      march(GameDef::TROOP_PIRATE, pos);
      // Half an hour for the way there and back, so that the next march can draw on the same
      // units.
      sleep(0.5);
    }
  }
  // The level of the strongest camp that falls to one attack, trying each from the top.
  std::int32_t raidHardestCamp() {
    // Sorted from the highest level down, and within a level by distance, so the first camp that
    // falls gives the answer.
    std::map<std::int32_t, std::map<std::int64_t, std::int32_t>, std::greater<>> camps;
    for (const auto& [pos, id] : tileMap().objects())
      if (const auto* row = config<HaiDaoCfg>().find(id); row && row->hdType == 0)
        camps[row->lvl][WorldUtil::squaredDistance(std::int32_t(role().zuoBiao), pos)] = pos;
    const auto situation = [this](std::int32_t pos) {
      return ask<MapPirateWarSituationRsp>(MapPirateWarSituationReq{pos});
    };
    // Everyone must be home before the attacks begin, because the loop below takes an empty list
    // of marches as the end of an attack.
    callHome();
    sleep(1);
    for (const auto& [level, byDistance] : camps) {
      const auto target = std::ranges::find_if(byDistance, [&](const auto& camp) {
        const auto now = situation(camp.second);
        // Takes only camps that are still whole, or an earlier attack would make this one look
        // stronger.
        return now.hp == now.hpMax;
      });
      if (target == byDistance.end()) continue;
      repair();
      // Camps of more than twice the troop's power are skipped without a fight, which saves the
      // units for a level that is in reach.
      if (situation(target->second).hpMax > 2 * powerOfTroop(bestTroop())) continue;
      march(GameDef::TROOP_PIRATE, target->second);
      // Looks every two minutes until the troop is back. No points left means that this level has
      // fallen. If the marches are over first, the next lower level is tried, and 0 is returned
      // when none falls.
      while (!the<WorldManager>().marches.getTroopsByDeparture().empty()) {
        if (situation(target->second).hp == 0) return level;
        sleep(1.0 / 30);
      }
    }
    return 0;
  }
  // Sends troops to mines, where they stay until the next visit.
  void gather() {
    // One march for each level that has a mine nearby, the richest first, as the best troop goes
    // with the first march.
    for (const std::int32_t level : {8, 7, 6, 5})
      if (const auto mine =
              tileMap().getKuangDianNearBy(std::int32_t(role().zuoBiao), level, level))
        march(GameDef::TROOP_RES, *mine);
  }
  void research() {
    auto& lab = the<ResearchManager>();
    for (const auto& tech : lab.getTechList()) {
      // Looks for the first technology that is ready and not under way, orders it and stops. More
      // orders follow in the later rounds of lookIn().
      if (tech.state != ResearchManager::TechState::Ready ||
          tech.info.status == ResearchListInfo::Researching)
        continue;
      request(ResearchTechReq{tech.info.id});
      break;
    }
    constexpr std::int32_t quickAgent = 1;  // his points are needed for the higher levels
    // An agent who has come back must be dismissed before another can be sent, which is done only
    // while none is out.
    if (lab.hasAgentBack()) lab.reqReceiveAgent(lab.getCurAngentId());
    if (lab.getCurAngentId() == 0 && lab.getAgentRemainNum() > 0) lab.reqAgent(quickAgent);
    pass();
  }

  // First what the tasks ask for, then the command center, then the lowest of what keeps the army
  // growing, and of all others when there is time.
  void build() {
    auto& base = the<BuildManager>();
    for (const auto& building : base.getBuildDatas()) {
      // Upgrades that may be ended for free are ended first, and breakthroughs whose time is up
      // are completed, because both give back room in the queue for the orders below.
      if (base.getBuildState(building) == BuildState::EndsFree) base.reqSpeedUpUpgrade(building.id);
      if (building.isTuPo == Running && building.leftTime.sent == 0)
        request(BuildTupoReq{building.id});
      const auto step = base.getNextStep(building);
      if (step && awaitsBreakThrough(building) && !isBusy(building)) prepare(*step);
    }
    pass();
    constexpr std::int32_t mines[] = {OilWell, CopperMine, SiliconMine, IronMine};
    constexpr std::int32_t aheadOfOthers = 15;
    // Empty lots are wanted from the start, so new mines come before upgrades. The loop adds the
    // types that open tasks ask for; for claimable tasks it only inserts EmptyLot again, which
    // changes nothing.
    std::set<std::int32_t> wanted{EmptyLot};
    for (const auto& task : the<TaskManager>().getTaskInfoArr())
      if (const auto& row = *TaskManager::getTaskCfg(task.id); row.deed == Deed::BuildingLevel)
        wanted.insert(task.state == TaskRecord::open ? row.subject : EmptyLot);
    auto buildings = base.getBuildDatas();
    // Compares tuples in which false comes before true: wanted types, then the command center,
    // then the lowest level. Useful buildings count as 15 levels lower, so a factory of level 20
    // counts as 5 and goes before a warehouse of level 8.
    std::ranges::sort(buildings, {}, [&](auto& building) {
      const bool isUseful = std::ranges::count(factoryIds, building.id) > 0 ||
                            std::ranges::count(mines, building.type) > 0 || building.id == Lab;
      return std::tuple(!wanted.contains(building.type), building.type != ControlCentreType,
                        building.lv - (isUseful ? aheadOfOthers : 0));
    });
    for (const auto& building : buildings) {
      // Asked again for each building, as every order takes up a place in the queue.
      if (base.getFreeListNum() == 0) return;
      const bool isLot = building.type == EmptyLot;
      if (isBusy(building)) continue;
      if (!isLot && !base.checkCanUpgrade(building)) {
        // Ends the whole round and not just this building, so that nothing cheaper uses up what
        // the breakthrough is waiting for.
        if (wanted.contains(building.type) && lacksOnlyResourcesToBreakThrough(building)) return;
        continue;
      }
      // New lots become oil, copper, silicon and iron mines in turn. _lots goes on counting across
      // visits, so the four kinds stay even.
      request(BuildUpgrateReq{building.id, isLot ? mines[_lots++ % 4] : building.type});
      pass();
    }
  }
  // Whoever is that near to a breakthrough saves for it.
  static bool lacksOnlyResourcesToBreakThrough(const BuildingRecord& building) {
    const auto step = the<BuildManager>().getNextStep(building);
    // True also when nothing at all is missing, because all_of() holds for an empty list.
    return step && awaitsBreakThrough(building) &&
           std::ranges::all_of(the<BuildManager>().canBuild(*step),
                               [](auto& need) { return need.kind == NeedKind::Resource; });
  }
  // Orders the units and buys the things that are missing for a breakthrough.
  void prepare(const BuildStep& breakThrough) {
    for (const auto& need : the<BuildManager>().canBuild(breakThrough)) {
      if (need.kind == NeedKind::Item && _habit != Habit::Casual)
        request(MallBuyItemReq{.id = need.id, .count = std::int32_t(need.count)});
      const auto* unit = need.kind == NeedKind::Weapon ? config<WuQiCfg>().find(need.id) : nullptr;
      // The factory follows from the type of the unit, which counts from 1. For needs of other
      // kinds unit is null, and the 0 is not used.
      const auto factory = unit ? factoryIds[unit->leixing - 1] : 0;
      // Orders only into an idle factory, since this is called in each round and would otherwise
      // order the same units again.
      if (unit && the<ArmoryManager>().getProduceUnitsByBuildId(factory).empty())
        request(ProduceReq{factory, {need.id, std::int32_t(need.count)}});
    }
  }
  // All speed-ups shorten the upgrades of the command center.
  void hurry() {
    // From the longest to the shortest, rounded down so that no item is wasted. With 34,200
    // seconds left and enough of each, one item of 28,800 is used, then one of 3,600, and the rest
    // takes five of 300, as a moment has passed by then.
    constexpr std::pair<std::int32_t, std::int64_t> items[] = {
        {24000005, 28800}, {24000004, 3600}, {24000001, 300}};
    const auto& centre = *the<BuildManager>().getBuildDataById(ControlCentre);
    for (const auto& [item, seconds] : items) {
      const auto count = std::min(the<BagManager>().getBaseItemAmount(item),
                                  std::int64_t(centre.leftTime.left()) / seconds);
      if (count > 0)
        request(CommonSpeedUpReq{std::int32_t(TimerKind::Building), ControlCentre, centre.type,
                                 item, count});
      pass();
    }
  }
  // The best units, from what the next level of the command center leaves over, or for half of the
  // resources while that is built. A fighting player spends half of what has come in.
  void produce() {
    auto& armory = the<ArmoryManager>();
    const auto& centre = *the<BuildManager>().getBuildDataById(ControlCentre);
    const auto next = the<BuildManager>().getNextStep(centre).value_or(BuildStep());
    // How much of a resource may go into units, handed to affordable() as a function. With 100,000
    // owned and 70,000 needed for the next level, 90,000 are kept and 10,000 are free, or 50,000
    // while the command center is being upgraded.
    const auto spare = [&](NeedKind kind, std::int32_t id) {
      std::int64_t kept = 20000;
      for (const auto& need : next.needs)
        kept += need.kind == kind && need.id == id ? need.count : 0;
      const auto owned = ownedAmount(kind, id);
      // Half of what has come in since the last order: 40,000 left then and 100,000 now give
      // 30,000. The lookup enters an unknown resource with 0, so the first time half of everything
      // counts, and the loop at the end of produce() finds the entry to update.
      if (_habit == Habit::Fighting)
        return std::max<std::int64_t>(0, owned - _left[{kind, id}]) / 2;
      return std::max(owned - kept, isBusy(centre) ? owned / 2 : 0);
    };
    for (int kind = 1; kind <= 4; ++kind) {
      const auto factory = factoryIds[kind - 1];
      // Keeps at most two orders in a factory, one at work and one waiting.
      if (armory.getProduceUnitsByBuildId(factory).size() > 1) continue;
      const auto units = armory.getWeaponCfgByLeiXingAndSort(kind);
      // The index of the best unit counts from 1, hence the subtraction. An index of 0 would make
      // at() throw.
      const auto& best = *units.at(std::size_t(armory.getMaxWeaponIndex(kind)) - 1);
      if (!armory.getCurSelectWpState(best.id, factory))
        armory.reqProducerActiveReq(factory, best.id);
      if (const auto amount = armory.getOrderTerms(best).affordable(spare); amount > 0)
        request(ProduceReq{factory, {best.id, std::int32_t(amount)}});
    }
    pass();
    // Runs after pass(), so that the orders are already paid. For the other habits _left stays
    // empty.
    for (auto& [thing, amount] : _left) amount = ownedAmount(thing.first, thing.second);
  }

  static std::int64_t enemyPower(std::int32_t battle) {
    return powerOf(armyOf(lineUp(battleCfg(battle)->monster_id)));
  }
  // Turns an answer that arrives as an event into a return value. It listens before it asks and
  // then runs up to 20 frames, four seconds of the game. Without an answer the caller gets an
  // Answer with its default fields, and no error.
  template <class Answer, class Request>
  Answer ask(const Request& question) {
    constexpr int longest = 20;  // frames; a refusal is no answer
    std::optional<Answer> told;
    const engine::Owner listener;
    the<EventManager>().addEventListener<Answer>(listener, [&](auto& answer) { told = answer; });
    request(question);
    for (int frames = 0; !told && frames < longest; ++frames) pass();
    return told.value_or(Answer());
  }
  std::int64_t powerOfTroop(const WeaponFormation& troop) {
    return ask<TroopPowerRsp>(TroopPowerReq{troop.shipIndex, the<RoleManager>().getRoleId(),
                                            troop.unitList, troop.generalUnitList})
        .power;
  }
  // Built from scratch in a manager of its own at every call, so losses, repairs and new units
  // since the last call are taken into account. Callers keep the result if they need the same
  // troop twice.
  static WeaponFormation bestTroop() {
    TroopManager troop;
    troop.initTroop(Formation::Attack);
    troop.maxPower();
    troop.setShipIndex(troop.roster().strongestCarrier(AttackType{}, {}));
    return troop.getTroopInfo();
  }
  void repair() {
    // Waits for the answer and doesn't just send the request, because attack() looks at the
    // injured units right afterwards.
    if (the<ArmoryManager>().hasInjuredWeapon())
      ask<FixInjuredRsp>(FixInjuredReq{0, std::int32_t(ArmoryManager::Money::Gems)});
    pass();
  }
  // False: the enemy looks too strong, or the gems for repairs have run out.
  bool attack(const FightTarget& target, std::int64_t enemy) {
    repair();
    const auto& injured = the<ArmoryManager>().getInjureWeaponData();
    // Units that are still injured after repair() mean that it couldn't be paid for.
    if (std::ranges::any_of(injured, [](auto& units) { return units.second > 0; })) return false;
    const auto own = bestTroop();
    // The screen shows the enemy's power. Most of the troop should survive.
    _troopPower = powerOfTroop(own);
    // Asks for 1.2 times the enemy's power, in whole numbers: an enemy of 100,000 is attacked from
    // 120,000 on. The result says only that a fight took place, not that it was won.
    if (_troopPower * 5 < enemy * 6) return false;
    the<FightManager>().reqFight(target, own);
    pass();
    the<FightManager>().setFighting(false);
    return true;
  }
  // Fights a battle of the campaign and looks after a lesson that may follow its first victory.
  // The result is whether the battle counts as won afterwards. For one that was won earlier it is
  // therefore true whenever a fight took place.
  bool attack(std::int32_t chapter, std::int32_t battle) {
    const auto isWon = [=] { return the<ChapterManager>().isBattlePass(chapter, battle); };
    // A lesson follows on some first victories, for whoever comes back to the map of the chapter.
    const bool isFollowed =
        !isWon() && GuideManager::getYinDaoFuncCfg(YinDaogongnengCfg::BattlePassed, battle);
    // Opens the map of the chapter before the fight, as the lesson appears only to someone who
    // returns to it. The fight's own window is closed below, and goHome() then hears the lesson.
    if (isFollowed) open(BattleMod{chapter}, Reopen::Yes);
    pass(isFollowed ? 1 : 0);
    const bool isFirstWin = !isWon();
    const auto enemy = enemyPower(battle);
    const bool hasFought = attack({.id = battle, .chapterId = chapter}, enemy);
    if (given("DAYS", 0) > 0 && isFirstWin && isWon())
      std::printf("  %s: won with %.1f times its power\n", getLang(battleCfg(battle)->name).c_str(),
                  double(_troopPower) / double(enemy));
    if (isFollowed) {
      closeModule<FightMod>();
      pass(3);
      goHome();
    }
    return hasFought && isWon();
  }
  // The tower and the trial field cost no energy.
  void climb() {
    auto& towers = the<TowerManager>();
    if (role().dengJi < TowerManager::getTowerLevel()) return;
    towers.reqExpeditionInfoReq();
    towers.reqTrialFieldInfoReq();
    pass();
    if (towers.checkTowerSweepTims() > 0) towers.reqExpeditionSweepReq();
    pass();
    // Climbs until a fight no longer changes the current floor. Winning on floor 7 leads to 8, and
    // the loop goes on; losing leaves 7, which equals the floor just tried, and ends it. A refused
    // attack and the floor beyond the last end it too.
    for (auto floor = 0; floor != towers.getTowerInfo()->currIndex;) {
      floor = towers.getTowerInfo()->currIndex;
      if (floor > TowerManager::getTowerMaxPass()) break;
      const auto enemy = powerOf(armyOf(TowerManager::getTowerMonster(floor)));
      if (!attack({.id = floor, .type = TowerFight}, enemy)) break;
    }
    // The fight is part of the condition, so the body is empty. It ends when the tries are used
    // up, when there is no boss, or when attack() refuses.
    while (towers.getTestFielTimesNum() > 0 && towers.getBoss(towers.getCurFightIndex()) &&
           attack({.id = towers.getTestFielCurrIndex(), .type = TrialFight},
                  powerOf(armyOf(towers.getTestFieldUnitList())))) {
    }
  }
  // In the arena, takes the best rank in reach whose owner looks beatable, while challenges are
  // free.
  void challenge() {
    constexpr std::int32_t arenaLevel = 10;
    if (role().dengJi < arenaLevel) return;
    repair();
    const auto troop = bestTroop();
    const auto power = powerOfTroop(troop);
    // The formation has to be stored before the first challenge, as that names only a rank and no
    // troop.
    ask<ArenaFormationSettingRsp>(ArenaFormationSettingReq{troop});
    for (auto info = ask<ArenaInfoRsp>(ArenaInfoReq{}); info.times > 0 && info.cdTime.sent == 0;) {
      const auto own = std::ranges::find(info.arenaRank, the<RoleManager>().getRoleId(),
                                         &ArenaRankEntry::roleId);
      // Searches only the entries before the player's own, from the top, for the first with less
      // power. If the player isn't in the list, own is its end and the whole list is searched.
      const auto next = std::find_if(info.arenaRank.begin(), own,
                                     [&](auto& entry) { return entry.power < power; });
      if (next == own) return;
      // A challenge is answered with the new state of the arena, which the loop then tests for
      // remaining tries and for a waiting time.
      info = ask<ArenaInfoRsp>(ArenaChallengeReq{next->rank});
    }
  }
  // Fights on in every chapter until the enemy is too strong. The rest of the energy goes into the
  // best battle that is won with ease.
  void fight() {
    auto& chapters = the<ChapterManager>();
    auto open = ChapterManager::getExploreList();
    // The chapters of the story come before the explorations, so they have the first claim on the
    // energy.
    open.insert(open.begin(), chapters.getChapterList().begin(), chapters.getChapterList().end());
    for (const auto chapter : open) {
      if (!chapters.isChapterOpen(chapter)) continue;
      for (const auto& entry : chapters.getBattleList(chapter)) {
        const auto battle = entry.battle.battleId;
        if (chapters.isBattlePass(chapter, battle)) continue;
        // Leaves this chapter only, because its later battles wait for this one. Another open
        // chapter may still hold a weaker enemy.
        if (role().nengLiang < 5 || !attack(chapter, battle)) break;
        // Appended in the order of the victories and kept for later visits, so the last entries
        // are the latest battles won.
        if (ChapterManager::isCommonChapter(chapter)) _won.emplace_back(chapter, battle);
      }
    }
    attack(2, 1401);  // it yields fragments of a device
    // Searches from the latest victory backward for an enemy with less than a third of the troop's
    // power. Later battles thus go before earlier ones.
    const auto easy = std::find_if(_won.rbegin(), _won.rend(), [this](const auto& won) {
      return enemyPower(won.second) * 3 < _troopPower;
    });
    if (easy == _won.rend()) return;
    const auto [chapter, battle] = *easy;
    // Stops with less than 20 energy left, so the next visit doesn't start from nothing, and after
    // 15 fights in any case.
    for (int times = 0; times < 15 && role().nengLiang >= 20; ++times) attack(chapter, battle);
  }

  void claim() {
    // Claiming one task may bring up another that is complete already, so the lists are read again
    // until a round finds nothing to claim. The copies keep the loop valid while the manager's
    // lists change.
    for (bool hasMore = true; hasMore;) {
      hasMore = false;
      auto tasks = the<TaskManager>().getTaskInfoArr();
      const auto others = the<TaskManager>().getBranchTaskList();
      tasks.insert(tasks.end(), others.begin(), others.end());
      for (const auto& task : tasks) {
        if (task.state != TaskRecord::claimable) continue;
        hasMore = true;
        ++_claimed;
        the<TaskManager>().reqTaskComplete(task.id);
        note(task, "done");
      }
      pass();
    }
  }
  void followTasks() {
    for (const auto& task : the<TaskManager>().getTaskInfoArr()) {
      const auto& row = *TaskManager::getTaskCfg(task.id);
      if (task.state != TaskRecord::open) continue;
      // At first the next ones may need that building.
      if (row.deed == Deed::BuildingLevel && role().dengJi < TowerManager::getTowerLevel()) return;
      // Looks for steps for this very subject first, such as "Marched 15", and then for the deed
      // alone. Tasks without any steps come about by playing and are passed over.
      auto way = steps.find(row.deed + " " + std::to_string(row.subject));
      if (way == steps.end()) way = steps.find(row.deed);
      if (way == steps.end()) continue;
      goHome();
      gotoHandler(row);
      play("wait 1");
      const bool isDone = play(way->second);
      play("wait 0.5");
      hearLessons();
      // A task whose steps failed doesn't fail the test here. checkTasks() notices when it stays
      // open for too long, and prints the last problem.
      note(task, isDone ? "tried" : _problem);
      picture(row.deed);
    }
    goHome();
  }
  void note(const TaskRecord& task, const std::string& what) {
    if (!given("PICTURES").empty())
      std::printf("Day %d, level %d, center %d: %s: %s\n", _day, int(role().dengJi),
                  the<BuildManager>().getControlCenterLv(),
                  taskText(*TaskManager::getTaskCfg(task.id)).c_str(), what.c_str());
  }
  // There is always a next task, none that can't be done, and no two for the same thing.
  void checkTasks() {
    const int longest = _habit == Habit::Casual ? 14 : 7;
    const auto open = the<TaskManager>().getTaskInfoArr();
    EXPECT_FALSE(open.empty()) << "day " << _day;
    std::set<std::pair<std::string, std::int32_t>> counted;
    for (const auto& task : open) {
      const auto& row = *TaskManager::getTaskCfg(task.id);
      // Two open tasks that count the same deed for the same subject would be one goal shown
      // twice; the second insertion then fails.
      EXPECT_TRUE(counted.emplace(row.deed, row.subject).second) << taskText(row);
      // Keeps the day on which the task was first seen, as emplace() leaves an entry that exists.
      // Seen on day 3 and still open on day 10, it fails for a keen player, since 7 is not below
      // 7.
      const auto since = _since.emplace(task.id, _day).first->second;
      // Tasks for the player's level are exempt, because they may rightly take longer.
      EXPECT_TRUE(row.deed == Deed::Level || _day - since < longest)
          << taskText(row) << ": open since day " << since << ", at " << task.curVal << '\n'
          << _problem;
    }
  }

  // Some pirates are easy prey, some take an effort or two, and some resist. One attack can beat a
  // camp of 1.3 times its strength, but not of 1.5 times.
  void checkPirates() {
    constexpr std::int32_t camp = 0;
    constexpr double weak = 0.3, tooStrong = 1.5;
    const auto own = double(powerOfTroop(bestTroop()));
    // All three kinds must exist on the same day. With a troop of 100,000, a camp of 20,000 is
    // easy, one of 100,000 is hard, and one of 160,000 resists.
    bool isEasy = false, isHard = false, resists = false;
    for (const auto& row : config<HaiDaoCfg>()) {
      if (row.hdType != camp) continue;
      const auto strength = double(powerOf(armyOf(placedUnits(row.guards)))) / own;
      isEasy |= strength < weak;
      isHard |= strength >= weak && strength < tooStrong;
      resists |= strength >= tooStrong;
    }
    EXPECT_TRUE(isEasy && isHard && resists) << "day " << _day << ": pirates for " << own;
  }

  void tellProgress() {
    sleep(1);  // attacks arrive, and whoever gathers is called home
    callHome();
    sleep(1);
    std::string won;
    auto& chapters = the<ChapterManager>();
    for (const auto chapter : chapters.getChapterList())
      won += ' ' +
             std::to_string(std::ranges::count_if(chapters.getBattleList(chapter),
                                                  [](auto& on) { return on.battle.isPass == 1; }));
    request(WeaponDefInfoReq{});
    pass();
    const auto& set = the<ArmoryManager>().getDefenceInfo();
    // Measured anew, because the troops that were away have come home and the value of the last
    // fight may be old. Without a defense set, it stands for the defense as well.
    _troopPower = powerOfTroop(bestTroop());
    const auto defense = set.unitList.empty()
                             ? _troopPower
                             : powerOfTroop({.unitList = set.unitList,
                                             .shipIndex = set.shipIndex,
                                             .generalUnitList = set.generalUnitList});
    const auto& tower = the<TowerManager>().getTowerInfo();
    constexpr std::int32_t mined[] = {20000002, 20000003, 20000004, 20000005, 20000006};
    // The number of tasks covers the time since the last report: exchange() returns the old total
    // and stores the new one, so 40 and then 46 print 6.
    std::printf(
        "Day %d: level %d, center %d, gold %s, power %s, troop %s, defense %s, idle mines %d of 5, "
        "tasks "
        "%d, "
        "tower %d, trial %d, battles won:%s\n",
        _day, int(levelOf(role())), the<BuildManager>().getControlCenterLv(),
        grouped(role().jinBi).c_str(), grouped(the<RoleManager>().getPower()).c_str(),
        grouped(_troopPower).c_str(), grouped(defense).c_str(),
        int(std::ranges::count_if(mined, hasIdleMines)),
        _claimed - std::exchange(_claimedBefore, _claimed), tower ? tower->maxIndex : 0,
        the<TowerManager>().getTestFielCurrIndex(), won.c_str());
    for (const auto& [name, type] : {std::pair{"power", RankType::Power},
                                     {"campaign", RankType::Stars},
                                     {"merit", RankType::Merit},
                                     {"prosperity", RankType::Prosperity},
                                     {"arena", RankType::Arena}})
      std::printf("  %s: %s\n", name, neighborsIn(type).c_str());
    // The contests cost troops and hours, so they are held only on a few days, which lie further
    // and further apart.
    constexpr int contestDays[] = {3, 7, 14, 21, 30, 45, 60, 80, 100};
    if (std::ranges::count(contestDays, _day) > 0) {
      compete();
      std::printf("  hardest pirate camp beaten: level %d\n", raidHardestCamp());
    }
    for (const auto& task : the<TaskManager>().getTaskInfoArr()) {
      const auto& row = *TaskManager::getTaskCfg(task.id);
      std::printf("  next: %s (%s/%s)\n", taskText(row).c_str(), grouped(task.curVal).c_str(),
                  grouped(row.target_value).c_str());
    }
    std::string others;
    for (const auto& task : the<TaskManager>().getBranchTaskList()) {
      const auto& row = *TaskManager::getTaskCfg(task.id);
      others += "; " + taskText(row) + " (" + formatNumber(task.curVal) + ')';
    }
    std::printf("  side tasks%s\n", others.c_str());
    // The prizes of races and events.
    for (const auto& mail : the<MailManager>().getReciveEMailInfo())
      if (mail.contentBrief.find("ank ") != std::string::npos && _prizes.insert(mail.id).second)
        std::printf("  mail: %s: %s\n", mail.title.c_str(), mail.contentBrief.c_str());
    // Writes the day out at once, so that a long run can be followed and an aborted one keeps its
    // diary.
    std::fflush(stdout);
  }
  // Starts the contests of the map one after the other, and takes part in each.
  void compete() {
    constexpr double minute = 1.0 / 60;
    // Lets minutes go by in steps of 30 seconds, as sleep() runs frames only at the end of a jump.
    // 28 minutes are 56 steps, in each of which the contest can move on.
    const auto live = [this](double minutes) {
      for (; minutes > 0; minutes -= 0.5) sleep(minute / 2);
    };
    // Sets the stage to 0 before 1, so that a contest that is still running starts afresh.
    const auto begin = [this](std::int32_t event) {
      const auto stage = "cheat stage " + std::to_string(event);
      EXPECT_TRUE(play(stage + " 0\n" + stage + " 1")) << _problem;
    };
    repair();
    const auto troop = bestTroop();
    // Called for its effect only: it loads the ranking from which the next line reads the player's
    // own place.
    neighborsIn(RankType::Power);
    const auto* byPower = the<RankManager>().getSelfRank(RankType::Power);
    const auto powerRank = byPower ? byPower->rank : 0;

    begin(GameDef::ACTIVITY_WORLDBOSS_ID);
    request(WorldBossFormationSetReq{troop});
    request(WorldBossAutoFightReq{1});
    live(28);
    // The result is asked for before automatic fighting is switched off.
    const auto boss = ask<WorldBossInfoRsp>(WorldBossInfoReq{});
    request(WorldBossAutoFightReq{0});

    begin(GameDef::YYHD_ACT_12147_ID);
    request(PirateSiegeStartReq{});
    live(28);
    const auto siege = ask<PirateSiegeInfoRsp>(PirateSiegeInfoReq{});
    const auto besieged = ask<PirateSiegeRankRsp>(PirateSiegeRankReq{}).selfRank;

    begin(GameDef::ACT_SAFE_MINE_ID);
    for (const auto& [pos, id] : tileMap().objects()) {
      const auto* mine = tileMap().mineAt(pos);
      if (!mine || mine->wzzd != SafeMineZone) continue;
      march(GameDef::TROOP_RES, pos);
      // Goes through the safe mines until a march has really set out; one that was refused leaves
      // the list empty, and the next mine is tried.
      if (!the<WorldManager>().marches.getTroopsByDeparture().empty()) break;
    }
    live(110);
    // Ends the contest before asking for the ranks, so that they are final.
    play("cheat stage " + std::to_string(GameDef::ACT_SAFE_MINE_ID) + " 0");
    const auto mined = ask<MapZoneRankRsp>(SafeMinePlayerRankReq{}).ranking.selfRank;
    std::printf(
        "  contests: by power rank %d, boss rank %d with %s, siege rank %d after %d waves, "
        "safe mine rank %d with %s\n",
        powerRank, boss.myRank, grouped(boss.myHurt).c_str(), besieged.rank, siege.wave, mined.rank,
        grouped(mined.value).c_str());
  }
  // "rank 12, 5,000; first Ada 9,000; ahead Bram 5,100; behind Cleo 4,900"
  std::string neighborsIn(std::int32_t type) {
    auto& ranks = the<RankManager>();
    // Drops what was loaded on earlier days, or the old rows would be taken for the answer.
    ranks.clearAll();
    // Loads the ranking part by part until there is no more. Until the player's own rank is known,
    // it waits up to 20 more frames for it each time.
    do {
      ranks.reqRankInfo(type);
      pass();
      for (int frames = 0; !ranks.getSelfRank(type) && frames < 20; ++frames) pass();
    } while (ranks.hasMore(type));
    const auto* own = ranks.getSelfRank(type);
    if (!own) return "?";
    std::string text = "rank " + std::to_string(own->rank) + ", " + grouped(own->value);
    for (const auto& row : ranks.getRankInfoByType(type)) {
      // Rank 0 means unranked, which has no neighbors. For a player of rank 2 the leader is a
      // neighbor and is printed once, as "ahead" and not as "first".
      const bool isNear = own->rank != 0 && std::abs(row.rank - own->rank) == 1;
      if (isNear || row.rank == 1)
        text += (!isNear                ? "; first "
                 : row.rank < own->rank ? "; ahead "
                                        : "; behind ") +
                row.name + " " + grouped(row.value);
    }
    return text;
  }

  // Declared before the program, so the folder exists when its path is handed over and is removed
  // only after the program has been destroyed.
  TemporaryFolder _folder;
  app::Program _program{{.settings = {.writable = _folder.path},
                         .headless = true,
                         .height = given("HEIGHT", 1136),
                         .tour = "newcomer",
                         .pictures = given("PICTURES")}};
  std::unique_ptr<app::Tour> _tour;
  // The reason of the last step that had to succeed and didn't. Later checks print it, as it often
  // explains them.
  std::string _problem;
  Habit _habit;
  engine::Owner _listener;
  // The power of the troop as last measured by attack() or tellProgress(). hunt() and fight()
  // judge enemies by it without asking again.
  std::int64_t _troopPower = 0;
  std::vector<std::pair<std::int32_t, std::int32_t>> _won;
  std::map<std::int32_t, int> _since;
  std::map<std::pair<NeedKind, std::int32_t>, std::int64_t> _left;  // after the last order of units
  // The mails already printed, so the diary shows each prize on one day only.
  std::set<std::int64_t> _prizes;
  std::set<std::int32_t> _askedLessons, _heardLessons;
  bool _gathers = false;
  int _day = 0, _lots = 0, _claimed = 0, _claimedBefore = 0;
};

// Follows the dots once on the first day, when little is unlocked, and again after two weeks. The
// buttons and lessons come last, as they look back on the whole time.
TEST(Newcomer, AlwaysHasSomethingToDoInTheFirstTwoWeeks) {
  Newcomer player;
  player.liveUntil(1);
  player.followDots();
  player.liveUntil(14);
  player.followDots();
  player.followButtons();
  player.checkLessons();
  EXPECT_GT(player.claimed(), 60);
  EXPECT_GE(role().dengJi, 25);
}

TEST(Newcomer, StaysForAsLongAsIsAsked) {
  // Without DAYS the long runs are skipped, so a normal run of the tests plays only the two weeks
  // above.
  const int days = given("DAYS", 0);
  if (days == 0) GTEST_SKIP();
  Newcomer player;
  player.liveUntil(days);
}

TEST(Newcomer, StaysAsAFightingPlayerToo) {
  const int days = given("DAYS", 0);
  if (days == 0) GTEST_SKIP();
  Newcomer player(Habit::Fighting);
  player.liveUntil(days);
}

TEST(Newcomer, StaysAsACasualPlayerToo) {
  const int days = given("DAYS", 0);
  if (days == 0) GTEST_SKIP();
  Newcomer player(Habit::Casual);
  player.liveUntil(days);
}

}  // namespace
}  // namespace kite
