/*
 * Shows the hunts of three activities: a list of monsters with a button to each one still to be
 * beaten, a choice between raiders and the corps boss, and a single view for bandits. The list
 * takes its monsters from ActivityServices and asks the server for them on load, then ends that on
 * unload. The other two fill a HuntTarget and leave the layout to huntTarget, with huntAnyway
 * asking first when no reward is left. The ViewRow constants tie each activity id to its pages or
 * parts.
 */
#include "kite/rule/activity/game/hunts.h"

#include "engine/list.h"
#include "kite/config/world/map.h"
#include "kite/kit/names.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/jump.h"
#include "kite/manager/activity/activity_services.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/activity_module/choice_page.h"
#include "kite/module/activity_module/game/hunt_target.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/game/ids.h"

// The hunts on the world map, and the list of the monsters that are there now.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

// Values of the status of a monster. Anything else is treated as neither beaten nor present: it
// counts as left, and its button just offers to go there.
constexpr std::int32_t beaten = 2, present = 1;

NodeRef preyRow(const ActivityState& state, const ActMonster& prey) {
  const auto* monster = config<HunterCfg>().find(prey.id);
  // A monster that the config does not know gets no row.
  if (!monster) return nullptr;
  const int quality = monster->isHighLevel == 1 ? 5 : 3;
  auto& world = the<WorldManager>();
  NodeRef right;
  if (prey.status == beaten) {
    right = make<Label>(getLang("world_pirate_status_2"), look::bodyText(19, COLOR_7));
  } else {
    // A march counts only while the monster is present. The label is then chosen in this order:
    // not present, already under attack, free to attack.
    const bool isOnTheWay = prey.status == present && world.marches.isAttackingPirate(prey.pos);
    const char* label = prey.status != present ? "bag_btn_goto"
                        : isOnTheWay           ? "protTrade_1032"
                                               : "world_pirate_rare_4";
    const auto [x, y] = WorldUtil::numToTile(prey.pos);
    // The tile is taken by value, so the button leads to where the monster was when the row was
    // made.
    auto button = look::button(
        getLang(label), [x, y] { goToTile(WORLD_SCENE, x, y); },
        {.kind = isOnTheWay ? look::ButtonKind::Blue : look::ButtonKind::Red, .width = 116});
    blockAfterPlay(*button, state.id());
    // The position makes the name differ between monsters on different tiles.
    button->setName("toPrey" + std::to_string(prey.pos));
    right = button;
  }
  auto drops = dropsOf(state, prey.id);
  constexpr std::size_t mostShown = 4;
  // The minimum matters in both directions: 6 drops are cut to 4, while 2 stay 2 and are not
  // padded with empty ones.
  drops.resize(std::min(drops.size(), mostShown));
  return infoRow(
      {.left = look::item(quality, preyIcon(state, prey.id)),
       .title = colored(getLang(monster->name) + " " + getLang("codeWord_132", monster->lvl),
                        getQualityColor3b(quality)),
       .text = getLang("activity_1361", WorldUtil::getTileDistance(world.getSelfPos(), prey.pos)),
       .under = rewards(drops, {.side = 52, .gap = 6}),
       .right = right});
}

// The server tells of the monsters while this page is shown.
class PreyList final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  void load() override {
    request(ActMonsterTimesReq{});
    ActivityPage::load();
  }
  void unload() override {
    // Leaving is told only if the page had been loaded, and before the base class unloads it, so
    // that isLoaded() still speaks of the page as it was.
    if (isLoaded()) request(ActMonsterLeaveListen{});
    ActivityPage::unload();
  }

 private:
  NodeRef initUI() override {
    _list =
        make<List<ActMonster>>(ListStyle{.gap = 8, .padding = 14},
                               [this](const ActMonster& prey) { return preyRow(state(), prey); });
    _list->setName("preyList");
    // The placeholder names the hours of the monsters, so an empty list tells the player when to
    // come back.
    const auto [first, last] = preyHours(state());
    _list->setPlaceholder(frameText(context(), getLang("activity_1362", first, last)));
    return grow(column({.across = Align::Fill}, {_head, grow(_list)}));
  }

  void doRefresh() override {
    // Works on a copy of its own, which may be filtered and later moved into the list without
    // changing what the service holds.
    auto prey = the<ActivityServices>().getMonsterList();
    std::erase_if(prey, [&](auto& each) { return !belongsTo(state(), each.id); });
    // Counted after the filter and before the list is moved away. Beaten monsters keep their row
    // but are not counted: of 5 with 2 beaten, the head says 3.
    const auto left = std::ranges::count_if(prey, [](auto& each) { return each.status != beaten; });
    // The head is built anew at each refresh, or the lines of the last one would pile up.
    _head->removeChildren();
    _head->add(look::pill({richText(countText("activity_1360", left), look::bodyText(18)), space(),
                           richText(rewardsLeft(), look::bodyText(18))},
                          44));
    if (id() == YYHD_QQXH_ACT) _head->add(look::sectionHead(getLang("activity_1857")));
    _list->show(std::move(prey));
  }

  // The count of rewarded victories has two sources: the service for YYHD_QQXH_ACT, and the first
  // parameter of the activity for the others that use this page.
  std::string rewardsLeft() const {
    if (id() != YYHD_QQXH_ACT) return countText("activity_1385", state().param(1));
    const auto left = the<ActivityServices>().getMonsterLeftNum();
    return getLang("world_pirate_tip12") + " " +
           colored(grouped(left), left > 0 ? COLOR_2 : COLOR_6) + " " + getLang("activity_1364");
  }

  const BoxRef _head = column({.gap = 8, .padding = {14, 10, 14, 0}, .across = Align::Fill}, {});
  Ref<List<ActMonster>> _list;
};

const ViewRow monsterHunt(YYHD_QQXH_ACT, {.pages = {{"activity_1856", pageOf<PreyList>}}});

// The corps boss: raiders on the map drop the flares that lure it.

std::vector<Choice> targets(const ActivityState&) {
  // The order matters: bossTarget takes number 1 for the raiders and anything else for the boss.
  return {{getLang("act12090_raiders"), "ocean sea pirate-flag"},
          {getLang("act12090_boss"), "crimson sea pirate-captain"}};
}

NodeRef bossTarget(const Context& context, int number) {
  const auto& state = context.state;
  const bool isOnMap = number == 1;
  const auto left = state.param(1);
  const auto flares = the<BagManager>().getBaseItemAmount(bossFlare);
  // Looks the flare up when the button is pressed and not when the view is built, as the bag may
  // have changed since. Without a flare it does nothing.
  const auto light = [] {
    auto& bag = the<BagManager>();
    if (const auto* flare = bag.getItemData(bossFlare)) bag.reqUsingItems(*flare);
  };
  HuntTarget target{.palette = isOnMap ? "ocean" : "crimson",
                    .hero = isOnMap ? "pirate-flag" : "pirate-captain",
                    .name = nameOf(state.cell(isOnMap ? "moxing_2" : "moxing_1").id()),
                    .text = getLang(isOnMap ? "act12090_raiders_text" : "act12090_boss_text"),
                    .prizes = state.row().at("showreward_", number).items(),
                    .counts = {countText("activity_1385", left)},
                    .button = isOnMap ? "world_pirate_kill" : "activity_1381",
                    .buttonName = isOnMap ? "toRaiders" : "lureBoss",
                    .act =
                        [left, isOnMap, light] {
                          // The wrapping in std::function gives both branches one type, as a plain
                          // function and a lambda have none in common. The boss is lured by using
                          // a flare, the raiders are sought on the map.
                          huntAnyway(left, "Draw12090Panel.doAttack",
                                     isOnMap ? std::function<void()>(toWorldMap) : light);
                        },
                    .isGray = !isOnMap && flares == 0};
  // Flares matter for luring the boss only, so the raiders do not show how many there are.
  if (!isOnMap) target.counts.push_back(countText("activity_1386", flares));
  return huntTarget(context, std::move(target));
}

// choicePage makes the first tab with its two targets; the list of monsters is then added as a
// second one, which the initializer alone could not do.
OwnView bossView() {
  OwnView view{.pages =
                   choicePage({.tab = "activity_1379", .choices = targets, .content = bossTarget})};
  view.pages.emplace("activity_1860", pageOf<PreyList>);
  return view;
}
const ViewRow bossHunt(YYHD_ACT_12090_ID, bossView());

// One target without a choice, so it is a part and not a page of its own. The rewards left are
// captured when the view is built, and the press decides by that number.
NodeRef bandits(const Context& context) {
  const auto& state = context.state;
  const auto left = state.param(1);
  const auto act = [left] { huntAnyway(left, "Draw12093Panel.doAttack", toWorldMap); };
  return huntTarget(context, {.palette = "gold",
                              .hero = "bandit",
                              .height = 330,
                              .text = getLang("act12093_text"),
                              .heading = "activity_1396",
                              .prizes = state.cell("reward").items(),
                              .counts = {countText("activity_1398", state.param(3)),
                                         countText("activity_1385", left)},
                              .button = "activity_1397",
                              .buttonName = "toBandits",
                              .act = act});
}
const ViewRow banditHunt(YYHD_ACT_12093_ID, {.parts = {{"bandits", bandits}}});

}  // namespace
}  // namespace kite::activity
