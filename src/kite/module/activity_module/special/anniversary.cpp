/*
 * Builds the two tabs of the anniversary and registers them through one static ViewRow. On the
 * record tab, recordPage turns a page number into a Page of texts and a picture, gathered from the
 * role, bag, ship, officer and corps data, and Records lays it out above that page's reward. The
 * page number is also the goal key and the status index, so the order in recordPage has to agree
 * with the activity's rewards and with the badge. The hunt tab offers two targets that share the
 * count in param 2. Records sends its requests in load and registers for the replies in
 * registerAll.
 */
#include "kite/rule/activity/special/anniversary.h"

#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/people.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/city/city_war_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/manager/service/power_up_manager.h"
#include "kite/manager/service/rank_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/ship/yuan_jing_factory_manager.h"
#include "kite/message/city/city_war.h"
#include "kite/message/service/assistant.h"
#include "kite/module/activity_module/choice_page.h"
#include "kite/module/activity_module/game/hunt_target.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/module/commander_module/profile.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/pager.h"
#include "kite/module/rank_board.h"
#include "kite/module/troop_module/line_up.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/armory/weapon_part.h"
#include "look/festive/boxes.h"
#include "look/scenery/officer.h"

// The anniversary: what the player has become, page by page, and a hunt for pirates.
namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_ACT_12150_ID;

// The label is a language key that lineNode translates, while the value is already the finished
// text.
struct Line {
  const char* label;
  std::string value;
};

std::string shortNumber(std::int64_t number) { return formatNumber(double(number)); }
// Records compares each value with this text to drop the line, so a page that wants a missing
// value hidden has to use this function and no wording of its own.
std::string none() { return getLang("teamBattle_1044"); }

// What the player owns.

std::int64_t equipmentScore() {
  // The sets are alternatives and are not added together: slots 1 to 8 of a set are summed, and
  // the best sum wins. Sums of 900, 1200, 0 and 300 give 1200. An empty slot adds nothing, and a
  // player who wears nothing gets 0.
  constexpr std::int32_t sets = 4, countedSlots = 8;
  double best = 0;
  for (std::int32_t set = 1; set <= sets; ++set) {
    double score = 0;
    for (std::int32_t slot = 1; slot <= countedSlots; ++slot)
      if (const auto* part = the<BagManager>().getEquipDataByPos(wornPosition(set, slot)))
        score += partScore(*part);
    best = std::max(best, score);
  }
  // The fraction is cut off only after the sets were compared in full precision, so 1200.9 becomes
  // 1200.
  return std::int64_t(best);
}

std::vector<OfficerView> officers() {
  // The order matters: bestOfficer takes the quality of the first entry as the highest one.
  return the<CommanderListManager>().getRecruited(OfficerKind::All, OfficerOrder::Quality);
}

// The most gifted officer of the highest quality; the first one among equals.
const OfficerView* bestOfficer(const std::vector<OfficerView>& all) {
  // An empty list gives null, because front() is only read inside the loop. The result points into
  // the list that was passed in, so the caller must keep that list alive, as officerPage does with
  // its local. The strict comparison keeps the earlier officer: among aptitudes of 80, 95 and 95
  // the second one wins.
  const OfficerView* best = nullptr;
  for (const auto& officer : all)
    if (officer.info.qual == all.front().info.qual &&
        (!best || aptitudeOf(officer) > aptitudeOf(*best)))
      best = &officer;
  return best;
}

std::string rankName() {
  const auto* rank = RoleManager::getJunXianCfg(role().junXian);
  return getLang(rank ? rank->name : "common_none");
}

std::string offices() {
  // A player without any office in a city is shown with the rank name instead, so the line still
  // says something.
  const auto names = cityWar().offices.namesOf(the<RoleManager>().getRoleId());
  return names.empty() ? rankName() : names;
}

std::optional<Carrier> bestCarrier() {
  // The result is empty when there is no carrier at the index of the strongest ship, so callers
  // have to test it before they read row or data.
  const auto& ships = the<ShipManager>();
  return ships.carrier(ships.getMaxPowerShipIndex());
}

std::int64_t highestCrystal() {
  // Items without a row in the crystal table are skipped, and 0 remains if none has one.
  std::int64_t level = 0;
  for (const auto& crystal : the<BagManager>().getZWBagAllData())
    if (const auto* row = YuanJingFactoryManager::getYuanJingCfgById(crystal.itemId))
      level = std::max<std::int64_t>(level, row->level);
  return level;
}

std::int64_t highestEquipment() {
  const auto& equipment = the<CommanderEquipManager>();
  std::int64_t level = 0;
  for (std::int32_t part = 1; part <= bodyParts; ++part) {
    // This is a copy, so adding the worn piece below leaves the manager's own list as it is.
    auto pieces = equipment.getBagEquipInfo(CommanderEquipManager::Kind::All, part);
    if (const auto* worn = equipment.getBodyEquipInfo(part)) pieces.push_back(*worn);
    for (const auto& piece : pieces) level = std::max<std::int64_t>(level, piece.diy);
  }
  return level;
}

std::string powerRank() {
  // A missing entry and a rank of 0 both count as unranked. The type index 1 has to match the one
  // that Records::load requests, or this would read a board that nobody asked for here.
  const auto* own = the<RankManager>().getSelfRank(RankManager::getTypeByIndex(1));
  return own && own->rank > 0 ? rankText(own->rank) : getLang("activity_unranked");
}

// The pages.

struct Page {
  const char *title, *subtitle;
  // It may be null, as in figuresPage; Records then starts with the lines.
  NodeRef picture;
  std::vector<Line> lines;
};

Page commanderPage(const ActivityState& state) {
  const auto created = double(state.param(1));
  // The last argument is the length of the unit in seconds: 86400 counts days here, while
  // hoursPage passes 3600 to count hours from the same param 1.
  const auto days = begunSince(created, getServerTime(), 86400);
  return {"activity_1700",
          "activity_1701",
          commanderFigure(230),
          {{"activity_1699", timeFormat("%Y-%m-%d", created)},
           {"activity_1707", grouped(days)},
           {"activity_1708", getLang("activity_1702", the<RoleManager>().getLevel())},
           {"activity_1704", rankName()},
           {"activity_1709", getLang("activity_1703", shortNumber(role().junGong))}}};
}

Page fleetPage() {
  Page page{
      "activity_1710",
      "activity_1711",
      baseFigure(std::int32_t(role().fanRongLv), 210),
      {{"commander_10052", grouped(role().fanRong)}, {"activity_1713", grouped(equipmentScore())}}};
  if (const auto ship = bestCarrier()) {
    // The picture of the base moves into a row with the carrier beside it. The old reference is
    // read before the new row replaces it.
    page.picture = row({.gap = 10}, {page.picture, carrierPicture(*ship->row, 260)});
    page.lines.push_back({"activity_1712", ShipManager::getShipName(*ship->row, ship->data.name)});
    page.lines.push_back({"activity_1714", shortNumber(getShipPower2(*ship))});
    if (ship->data.time > 0)
      page.lines.push_back(
          {"ship_20", timeFormat(getLang("activity_1715"), double(ship->data.time))});
  } else {
    // This text has a key of its own instead of none(), as it tells the player about the missing
    // carrier.
    page.lines.push_back({"activity_1712", getLang("activity_1733")});
  }
  return page;
}

Page officerPage() {
  const auto all = officers();
  // An officer counts as assisted when the first adjutant entry is above 0; later entries are not
  // looked at. The test for an empty list must come first, since front() is undefined without it.
  const auto assisted = std::ranges::count_if(all, [](auto& officer) {
    const auto& adjutants = officer.info.adjutantList;
    return !adjutants.empty() && adjutants.front() > 0;
  });
  const auto* best = bestOfficer(all);
  Page page{"activity_1717",
            "activity_1718",
            make<Sprite>(look::officerBust(0, 230)),
            {{"activity_1722", grouped(std::ssize(all))},
             {"activity_1719", best ? getLang(best->cfg->name) : none()},
             {"activity_1720",
              all.empty() ? none() : getLang("activity_1721", assisted, std::ssize(all))},
             {"activity_1729", getLang("activity_1730", offices())}}};
  // The bust set above stays only for a player without officers.
  if (best) page.picture = officerHead(*best, 200);
  return page;
}

Page comradesPage(const ActivityState& state) {
  const auto* corps = team().getMyTeamInfo();
  Page page{"activity_1690",
            "activity_1691",
            nullptr,
            {{"activity_1738", corps ? corps->corpsName : none()},
             {"activity_1740",
              corps ? timeFormat(getLang("activity_1715"), double(state.param(3))) : none()},
             {"activity_1693", getLang("activity_1692", the<FriendsManager>().getFriendsNum())}}};
  // Without a corps the name and the date are none(), so Records drops both lines, and an icon
  // with a hint takes the place of the emblem.
  page.picture =
      corps ? emblemPicture(CorpsEmblems::getLogoIconId(), CorpsEmblems::getLogoBorderId(), 210)
            : column({.gap = 8}, {brassIcon("backup", 200),
                                  make<Label>(getLang("activity_1741"), look::quietText(22))});
  return page;
}

Page figuresPage() {
  constexpr std::int32_t carrierHint = 14;  // of the ways to gain power
  // The entry can be missing, for instance before the power request of Records::load is answered;
  // the last figure then falls back to 0.
  const auto* hint = the<PowerUpManager>().getPowerUpInfo(carrierHint);
  const auto ship = bestCarrier();
  const auto& value = role();
  return {"activity_1694",
          "activity_1695",
          nullptr,
          {{"rank_self_1", shortNumber(value.zhanDouLi)},
           {"activity_1698", powerRank()},
           {"activity_1737", grouped(equipmentScore())},
           {"activity_1722", grouped(std::ssize(officers()))},
           {"activity_1727", grouped(value.daiBing)},
           {"activity_1723", grouped(highestCrystal())},
           {"activity_1739", shortNumber(ship ? getShipPower2(*ship) : 0)},
           {"activity_1725", rankName()},
           {"activity_1724", grouped(value.tongShuai)},
           {"activity_1726", grouped(highestEquipment())},
           {"activity_1736", grouped(value.fanRong)},
           {"activity_1728", grouped(hint ? hint->curValue : 0)}}};
}

Page hoursPage(const ActivityState& state) {
  const auto hours = begunSince(double(state.param(1)), getServerTime(), 3600);
  auto figure =
      column({.gap = 8}, {make<Label>(grouped(hours), look::titleText(84)),
                          make<Label>(getLang("activity_1696", hours), look::bodyText(22))});
  // The list of lines is empty on purpose: the large figure is part of the picture, so Records
  // needs no other case for this page.
  return {"act12150_hours",
          "activity_1697",
          column({.gap = 20}, {heroOn("gold", "hourglass", {560, 260}), figure}),
          {}};
}

Page recordPage(const ActivityState& state, int number) {
  // Pages count from 1, and the last one is reached through the default. A new page needs a case
  // here as well as a higher recordPages, which limits both the arrows and the badge.
  switch (number) {
    case 1:
      return commanderPage(state);
    case 2:
      return fleetPage();
    case 3:
      return officerPage();
    case 4:
      return comradesPage(state);
    case 5:
      return figuresPage();
    default:
      return hoursPage(state);
  }
}

NodeRef lineNode(const Line& line) {
  return look::listRow(
      {grow(make<Label>(getLang(line.label), look::quietText(19))),
       make<Label>(line.value, look::fitted(line.value, look::bodyText(22, COLOR_5), 280))},
      look::picture::RowKind::Normal, 54);
}

void enter(Node& picture) {
  // The start values have to be set before the actions run: the picture grows from 0.6 to full
  // size in 0.4 seconds and is already opaque after 0.3.
  picture.setScale(0.6f)->setOpacity(0);
  picture.run(together({eased(scaleTo(0.4, 1), Ease::Out), fadeIn(0.3)}));
}

NodeRef onRays(const NodeRef& picture) {
  auto rays = make<Sprite>(look::festive::burst(300));
  rays->setOpacity(150)->run(forever(rotateBy(12, 360)));
  // The small fixed size keeps the rays out of the layout, so the picture alone decides the height
  // of the row and the rays reach out behind it.
  auto behind = stack({.width = 10, .height = 10}, {rays});
  return row({.padding = {0, 30, 0, 22}}, {stack({behind, picture})});
}

// Apart from the three boxes, only _page and _entered outlast a refresh; the contents of the boxes
// are thrown away and built again each time.
class Records final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  void load() override {
    // The pages read the managers directly and wait for none of these replies. They show what is
    // there at first, and a reply brings the redraw.
    the<PowerUpManager>().PowerPromoteReqInfoList();
    the<RankManager>().reqRankInfo(RankManager::getTypeByIndex(1), 1);
    the<CityWarManager>().offices.reqCityAllOfficeListReq();
    the<FriendsManager>().reqGetFriendsInfo();
    ActivityPage::load();
  }

 private:
  // There is one reply type for each request in load. A request added there needs its reply here,
  // or its figures would stay old until something else causes a refresh.
  void registerAll() override {
    refreshOn<PowerPromoteRsp, RankInfoRsp, CityAllOfficeListRsp, FriendsInfoRsp>();
  }

  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {_head, grow(make<Scroll>(_room)), _foot}));
  }

  // Lines without content are recognised by their finished text: 0 alone and 0 followed by a space
  // are dropped, while 0.5 and 10 stay. A translation that puts other words before the number
  // would therefore keep its line.
  void doRefresh() override {
    _head->removeChildren();
    _room->removeChildren();
    _foot->removeChildren();
    // The boxes are emptied before this test, so a missing detail leaves a blank page and not the
    // one drawn before.
    if (!state().hasDetail) return;
    const Page page = recordPage(state(), _page);
    _head->add(arrow(-1, "previousPage"));
    auto title = make<Label>(getLang(page.title), look::titleText(28));
    // One round takes 3 seconds: half a second to grow, half a second to shrink and 2 seconds of
    // rest.
    title->run(forever(sequence({scaleTo(0.5, 1.06f), scaleTo(0.5, 1), wait(2)})));
    _head->add(grow(
        column({.gap = 2}, {title, make<Label>(getLang(page.subtitle), look::quietText(18))})));
    _head->add(arrow(1, "nextPage"));
    // The picture only animates when the page has changed since the last drawing. Turning from 1
    // to 2 makes exchange return 1, which differs from 2; a redraw after a reply returns 2 and
    // leaves the picture still. The start value 0 is no page, so the first drawing animates too.
    if (std::exchange(_entered, _page) != _page && page.picture) enter(*page.picture);
    if (page.picture) _room->add(onRays(page.picture));
    // What the player has none of is left out.
    for (const Line& line : page.lines)
      if (line.value != "0" && !line.value.starts_with("0 ") && line.value != none())
        _room->add(lineNode(line));
    showReward(goalWithKey(state(), _page));
  }

  NodeRef arrow(int way, const char* name) {
    // The target is fixed when the arrow is built. A tap stores it and refreshes, which builds
    // both arrows anew for the new page.
    const int next = _page + way;
    // An empty node of the same room stands at either end of the pages, so the title does not
    // shift.
    if (next < 1 || next > recordPages) return make<Node>(Size{64, 64});
    auto node = nudging(turnArrow(way,
                                  [this, next] {
                                    _page = next;
                                    refresh();
                                  }),
                        way);
    node->setName(name);
    return node;
  }

  void showReward(const Goal& goal) {
    _foot->add(look::bottomBar({itemLine(goal.reward, context().width - 240, 72), space(),
                                goalButton(state().id(), goal)}));
  }

  int _page = 1, _entered = 0;
  const BoxRef _head = row({.padding = {14, 8}, .height = 84}, {});
  const BoxRef _room =
      column({.gap = 6, .padding = {14, 4}, .along = Align::Start, .across = Align::Fill}, {});
  const BoxRef _foot = column({.across = Align::Fill}, {});
};

// The hunt: pirates on the map, and one that a flare lures to the player.

std::vector<Choice> targets(const ActivityState&) {
  // The order decides the number that target receives: the map is 1, the flare is 2.
  return {{getLang("act12150_map"), "ocean sea pirate-flag"},
          {getLang("act12150_flare"), "ember sea distress-signal"}};
}

void lightFlare() {
  auto& bag = the<BagManager>();
  // The bag is asked again at this moment, so nothing is requested if the last flare is already
  // gone.
  if (const auto* flare = bag.getItemData(decoyFlare)) bag.reqUsingItems(*flare);
}

NodeRef target(const Context& context, int number) {
  const auto& state = context.state;
  const auto left = state.param(2);
  if (number == 1) {
    return huntTarget(
        context,
        {.palette = "ocean",
         .hero = "pirate-flag",
         .text = getLang("act12150_map_text"),
         .prizes = state.cell("showreward_1").items(),
         .counts = {countText("activity_1385", left), getLang("activity_1734", state.param(4))},
         .button = "world_pirate_kill",
         .buttonName = "toPirates",
         .act = [left] { huntAnyway(left, "Act12150XMLBack.doAttack", toWorldMap); }});
  }
  // The flares in the bag are what this target shows, and without any the button is gray. The
  // shared count is still handed to huntAnyway, as for the map.
  const auto flares = the<BagManager>().getBaseItemAmount(decoyFlare);
  return huntTarget(context,
                    {.palette = "ember",
                     .hero = "distress-signal",
                     .text = getLang("act12150_flare_text"),
                     .prizes = state.cell("showreward_2").items(),
                     .counts = {countText("activity_1386", flares)},
                     .button = "activity_1381",
                     .buttonName = "lightFlare",
                     .act = [left] { huntAnyway(left, "Act12150XMLBack.doAttack", lightFlare); },
                     .isGray = flares == 0});
}

int waitingOn(const ActivityState& state, const std::string& tab) {
  // The tab is tested in the loop condition, so any other tab gives 0. With the detail present,
  // every page that is not claimed counts, whatever else its status is: two claimed pages give
  // recordPages less 2.
  int waiting = 0;
  for (int page = 1; tab == recordTab && page <= recordPages; ++page)
    waiting += state.hasDetail && state.status(page) != ActClaimed;
  return waiting;
}

OwnView anniversaryView() {
  OwnView view{.pages = choicePage({.tab = huntTab, .choices = targets, .content = target}),
               .badge = waitingOn};
  view.pages.emplace(recordTab, pageOf<Records>);
  return view;
}

const ViewRow anniversary(YYHD_ACT_12150_ID, anniversaryView());

}  // namespace
}  // namespace kite::activity
