// The corps of the stand-ins, and what stand-ins do in the corps of a human.
#include "kite/config/campaign/chapter.h"
#include "kite/config/chat/chat.h"
#include "kite/core/random.h"
#include "kite/message/build/build.h"
#include "kite/rule/build/build.h"
#include "kite/rule/corps/drill.h"
#include "kite/rule/role/role.h"
#include "server/armory/orders.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/chat/chat.h"
#include "server/corps/joining.h"
#include "server/pay.h"
#include "server/stand_ins.h"

namespace server {
namespace {

using namespace GameDef;

constexpr const char* names[] = {
    "Northern Navy", "Iron Tide",    "Storm Wardens", "Red Horizon",   "Harbor Lights",
    "Sea Wolves",    "Dawn Patrol",  "Steel Herons",  "Night Watch",   "Salt Guard",
    "Coral Company", "Gray Armada",  "Wild Geese",    "Deep Six",      "Trade Winds",
    "Lone Stars",    "Thunder Bay",  "Free Sailors",  "Old Anchors",   "Reef Runners",
    "High Water",    "Ghost Fleet",  "Black Sails",   "Polar Front",   "Crimson Wake",
    "Silver Keel",   "Desert Foxes", "Sky Lancers",   "Granite Coast", "Monsoon",
    "Ember Legion",  "Jade Dragons", "White Squall",  "Last Bastion"};

constexpr const char* notices[] = {
    "Donate every day and help each other out. Combat technology comes first.",
    "Use your campaign attempts before midnight. Everyone gets the rewards!",
    "Ask for help with every upgrade. That's what we're here for."};
constexpr const char* welcomes[] = {"Friendly and active. New commanders welcome!",
                                    "We help fast and donate daily. Come aboard.",
                                    "A quiet crew of builders looking for company.",
                                    "Good company, big plans. Grow with us!",
                                    "We fight for cities every week. Bring your tanks.",
                                    "Night owls wanted. Somebody is always online.",
                                    "No pressure, no drama. Play when you have time.",
                                    "We hunt pirates after work and share the spoils."};

// A corps goes with the level of its chief. A large one holds drills from the start.
void develop(Corps& corps, const Player& chief, Dice& dice, std::int32_t highest = 10) {
  // Chief level 57 gives 5, level 7 gives 0 and is lifted to 1, and level 230 is held at the
  // highest allowed, 10 by default.
  const auto level = std::int32_t(std::clamp<std::int64_t>(levelOf(chief.role) / 10, 1, highest));
  // Only ever raises, so a later run of develop() can't take away what the corps has reached by
  // itself.
  const auto raise = [](std::int32_t& lv, std::int32_t to) { lv = std::max(lv, to); };
  raise(corps.halls[CorpsHall], level);
  if (corps.members.size() >= 10) raise(corps.halls[CorpsHall], std::min(drillCorpsLevel, highest));
  raise(corps.halls[TechHall], level);
  // With level 5 this makes the welfare hall 4 and the super weapon hall 2; with level 1 they get
  // 1 and 0.
  raise(corps.halls[WelfareHall], std::max(level - 1, 1));
  raise(corps.halls[SuperWeaponHall], level / 2);
  // Set anew on each run and not raised. It is at most half the price of the next level, and 0 if
  // there is no next level to pay for.
  corps.construction = dice.between(0, corpsUpgradeCost(CorpsHall, level).value_or(0) / 2);
  for (const auto& row : config<KeJiCfg>()) {
    // The row of level 1 stands for its whole technology, so each is handled once and not once per
    // level.
    if (row.lvl() != 1) continue;
    auto& tech = corps.techs[row.tech()];
    tech.id = row.tech();
    // At level 5 the draw is between 2 and 4, at level 1 it can only be 0. Technology thus starts
    // below the level of the corps.
    raise(tech.lv, std::int32_t(dice.between(level / 2, level - 1)));
  }
  // Each border that fits overwrites the one before, so the last fitting row of the config is the
  // one that stays.
  for (const auto& row : config<TeamLogoCfg>())
    if (row.youxiaoqi == 0 && row.leixing == TeamLogoCfg::Border && row.juntuan <= level)
      corps.border = row.id;
  // Starts from the battles already won, so a repeated run only fills up to a third of the level:
  // at level 7 there are two in all, not two more.
  std::set<std::int32_t> won(corps.battlesWon.begin(), corps.battlesWon.end());
  for (const auto& battle : config<ZhanYiCfg>())
    if (battle.gongxian_xiaohao > 0 && std::ssize(won) < level / 3) won.insert(battle.id);
  corps.battlesWon.assign(won.begin(), won.end());
}

void chooseIcon(Corps& corps) {
  std::vector<std::int32_t> icons;
  for (const auto& row : config<TeamLogoCfg>())
    if (row.youxiaoqi == 0 && row.leixing == TeamLogoCfg::Icon) icons.push_back(row.id);
  // Corps with neighboring ids get different icons until the list is used up. With 12 icons, ids 1
  // and 13 share the first one.
  corps.icon = icons.at(std::size_t(corps.id - 1) % icons.size());
  corps.emblems[corps.icon] = 0;
}

void foundAll(World& world, Dice& dice) {
  std::size_t number = 0;
  for (const auto& group : standInGroups()) {
    // The first member of a group is its chief, so a group must not be empty.
    Player chief(world, group.members.front());
    // The 34 names are used in order, so the corps numbered 34 starts again at the first name and
    // gets " II" if that is still taken.
    std::string name = names[number % std::size(names)];
    const auto isTaken = [&](const Corps& other) { return other.name == name; };
    if (std::ranges::any_of(world.all<Corps>(), isTaken)) name += " II";
    Corps& corps = foundCorps(chief, name);
    chooseIcon(corps);
    // Numbers 1, 4 and 7 ask for approval, and 3, 7 and 11 ask for level 10. "Ghost Fleet" is
    // number 21 and gets neither, which suits a corps meant for a newcomer; reordering the names
    // can change that.
    corps.joinType = number % 3 == 1 ? JoinByApproval : JoinFreely;
    corps.leastLevel = number % 4 == 3 ? 10 : 0;
    corps.innerNotice = notices[number % std::size(notices)];
    corps.outerNotice = dice.pick(welcomes);
    corps.region = std::int32_t(dice.between(1, std::int64_t(config<GuoJiaCfg>().size())));
    // The chief already has a seat from the founding. The next to enter finds one member and
    // becomes CORPS_POS_2, and those after that become CORPS_POS_3.
    for (const auto id : group.members) {
      Player member(world, id);
      if (id != chief.id)
        enterCorps(member, corps.id, corps.members.size() == 1 ? CORPS_POS_2 : CORPS_POS_3);
      corps.seatOf(id).weekly = dice.between(2, 40) * 10;
      corps.seatOf(id).honor = dice.between(0, 12) * 10;
    }
    corps.leader = chief.id;
    // Has to follow the seating, because develop() counts the members to see whether the corps is
    // large.
    develop(corps, chief, dice);
    refreshMembers(world, corps);
    // One chief has gone missing, so that there is a corps for a newcomer to take over.
    if (name == "Ghost Fleet") chief.get<CorpsLife>().seenAt = world.now - 10 * secondsOfDay;
    ++number;
  }
}

// Runs a habit for a random stand-in of the human's corps.
auto forMember(void (*run)(Player& standIn)) {
  return [run](Player& human) {
    // The corps is tested first because someStandIn() looks through the seats of one. In both
    // cases 0 means that there is nobody to act, and the habit does nothing this time.
    const auto id = human.role.junTuanId == 0 ? 0 : someStandIn(human);
    if (id == 0) return;
    Player standIn(human.world, id);
    run(standIn);
  };
}

void askForHelp(Player& standIn) {
  if (!hasFreeBuilder(standIn)) return;
  // Pairs compare by seconds first, and by building id if the seconds are equal.
  std::pair<std::int64_t, std::int32_t> longest;  // seconds, building
  for (const auto& [id, building] : standIn.read<Base>().buildings) {
    const auto step = building.type == EmptyLot || awaitsBreakThrough(building)
                          ? std::nullopt
                          : nextStep(building);
    // Skips a building with no next step or with an order already running.
    if (!step || ordersOf(standIn, TimerKind::Building, id) > 0) continue;
    const auto lacks = missing(step->needs, ownerOf(standIn));
    // Only needs from NeedKind::Item onward can be made up for by give(), so one of an earlier
    // kind rules the building out. This leans on the order of that enum. A building that lacks
    // nothing passes as well.
    if (std::ranges::all_of(lacks, [](auto& need) { return need.kind >= NeedKind::Item; }))
      longest = std::max(longest, {step->time, id});
  }
  if (longest.second == 0) return;
  const auto step = nextStep(standIn.read<Base>().buildings.at(longest.second));
  for (const auto& need : missing(step->needs, ownerOf(standIn)))
    give(standIn, need.id, need.count);
  // The upgrade is ordered first, because the help is then asked for that same building.
  act(standIn, BuildUpgrateReq{.id = longest.second});
  act(standIn, CorpsHelpReq{longest.second, HelpBuilding});
}

// The next donation of a random type, with its price in the stand-in's hands.
const JuanXianCfg* affordDonation(Player& standIn, DonateFor purpose) {
  const auto types = donationTypes(purpose);
  const auto type = types.at(std::size_t(random(0, std::ssize(types) - 1)));
  auto& today = ofToday<CorpsDay>(standIn);
  // How often this type was given today decides the next donation. If there is none, nothing is
  // handed out and the null result tells donate() to skip the request.
  const auto* next = nextDonation(
      purpose, type,
      (purpose == DonateFor::Level ? today.levelDonations : today.techDonations)[type]);
  if (next) give(standIn, next->cost.id, next->cost.count);
  return next;
}

void donate(Player& standIn) {
  if (const auto* next = affordDonation(standIn, DonateFor::Level))
    act(standIn, CorpsLvDonateReq{next->id});
  const Corps& corps = changeCorps(standIn);
  for (const auto& row : config<KeJiCfg>()) {
    // A technology that the corps has never raised counts as level 0, so its row of level 1 is the
    // next.
    const auto level = corps.techs.contains(row.tech()) ? corps.techs.at(row.tech()).lv : 0;
    // Looks for the first technology whose next level the tech hall allows. With the hall at 5,
    // one at level 3 matches its row 4, while one at level 5 is passed over.
    if (row.lvl() != level + 1 || row.lvl() > corps.level(TechHall)) continue;
    if (const auto* next = affordDonation(standIn, DonateFor::Tech))
      act(standIn, CorpsTechDonateReq{row.tech(), next->id});
    break;
  }
  // A stand-in chief spends what there is on the lowest building.
  Player chief(standIn.world, chiefOf(standIn.world, corps));
  // Among equals the first in this list wins: levels 3, 3, 2 and 2 choose the welfare hall.
  const auto lowest = std::min({CorpsHall, TechHall, WelfareHall, SuperWeaponHall},
                               [&](auto a, auto b) { return corps.level(a) < corps.level(b); });
  const auto level = corps.level(lowest);
  const auto cost = corpsUpgradeCost(lowest, level);
  // A human chief decides for themselves. An empty cost means that there is no further level to
  // buy.
  if (isStandIn(chief) && cost && *cost <= corps.construction)
    act(chief, CorpsLvUpReq{lowest, level + 1});
}

// A chief looks for new members in the world chat.
void recruit(World& world) {
  std::vector<const Corps*> open;
  for (const Corps& corps : world.all<Corps>())
    if (corps.server == homeServer && seeksMembers(world, corps)) open.push_back(&corps);
  // This also protects the draw below, which needs at least one corps to choose from.
  if (open.empty()) return;
  const Corps& corps = *open[std::size_t(random(0, std::ssize(open) - 1))];
  Player chief(world, chiefOf(world, corps));
  act(chief, ChatReq{{.channel = WorldChannel,
                      .contentInfo = {
                          GeneratedContent,
                          markupSpan('g', {GongGaoCfg::recruitment, corps.name, corps.outerNotice,
                                           corps.id, chief.role.jueSeMing, chief.role.touXiang,
                                           corps.leastLevel, corps.leastPower})}}});
}

const Feature standInCorps([] {
  populates(foundAll);
  furnishes([](Player& standIn, Dice& dice) {
    if (standIn.role.junTuanId == 0) return;
    const auto& corps = corpsOf(standIn);
    // Nobody's rivals leap ahead overnight.
    if (!hasHumans(corps) && chiefOf(standIn.world, corps) == standIn.id)
      develop(changeCorps(standIn), standIn, dice, std::min(corps.level() + 1, 10));
  });
  habit("corpsApply", 900, attractApplicant);
  habit("corpsInvite", 900, attractInvitation);
  serverHabit("corpsRecruit", 3 * secondsOfHour, recruit);
  habit("corpsAskHelp", 300, forMember(askForHelp));
  habit("corpsDonate", 600, forMember(donate));
});

}  // namespace

RoleId someStandIn(Player& member) {
  std::vector<RoleId> ids;
  for (const auto& seat : corpsOf(member).members)
    if (isStandIn(seat.roleId) && awaySeconds(member.world, seat.roleId) == 0)
      ids.push_back(seat.roleId);
  return ids.empty() ? 0 : ids[std::size_t(random(0, std::ssize(ids) - 1))];
}

}  // namespace server
