/*
 * Builds the two pages of the weapon collection and the leaves that fall over its banner. The
 * first page lists the stages beside the weapon, reward and progress of the chosen one and has a
 * button to hand in parts; the second marks the regions on a map. Each page keeps one lasting
 * _room node and refills it in doRefresh() from the activity state, where stepOf() tells the
 * present step. Handing in sends a request through ActivityManager, and an ActInfoRsp for the
 * event makes the first page follow the present stage again.
 */
#include "kite/rule/activity/collect/weapons.h"

#include "kite/event/activity/collect.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/unit_figure.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/host.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "look/festive/region_map.h"
#include "look/widgets/bar.h"

// The weapon collection.
namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_ACT_12177_ID;
namespace festive = look::festive;

// Each entry of a column of rewards under its own title.
std::vector<RewardSection> rewardsOf(const ActivityState& state, const char* column,
                                     const std::function<std::string(std::int64_t number)>& title) {
  std::vector<RewardSection> sections;
  // The title is made before the entry is pushed, so size() + 1 numbers the sections from 1.
  // Callers rely on that: the region page uses the number as an index into diquName.
  for (Cell reward : state.cell(column).entries())
    sections.push_back({title(std::int64_t(sections.size()) + 1), reward.items()});
  return sections;
}

// Takes a function instead of a finished list, so the sections are built from the state at the
// moment of the tap.
NodeRef overviewButton(std::function<std::vector<RewardSection>()> sections) {
  const auto show = [sections] { rewardSheet(getLang("activity_1918"), sections()); };
  auto button = look::button(getLang("activity_1918"), show,
                             {.kind = look::ButtonKind::Blue, .height = 44, .width = 140});
  button->setName("allRewards");
  return button;
}

// The stages, one below the other, beside the weapon that the chosen one rebuilds. Each answer
// about the event returns to the present stage.
class FengyCollectionPanel final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

 private:
  NodeRef initUI() override {
    // Made here once and kept, while the contents of _room are rebuilt. show() uses _handIn, so
    // initUI() has to run before the first doRefresh().
    _handIn = wideButton("friend_1047", [this] {
      // The same two conditions make up isOff in show(). Testing them again on a press gives the
      // player the reason as a tip, a closed event before a lack of parts, and sends no request.
      if (const auto why = whyClosed(); !why.empty()) return showTip(why);
      if (state().param(1) <= 0) return showTip("activity_none_found");
      the<ActivityManager>().reqActRewardDrawReq(YYHD_ACT_12177_ID);
    });
    _handIn->setName("handIn");
    return grow(column({.across = Align::Fill}, {grow(_room), look::bottomBar({_handIn})}));
  }

  void load() override {
    // Set before the base class loads, so that a refresh caused by loading already jumps to the
    // present stage.
    _isFollowing = true;
    ActivityPage::load();
  }
  void registerAll() override {
    // The |= keeps a flag that is already set when news of another activity arrives before the
    // next refresh.
    on<ActInfoRsp>([this](auto& told) { _isFollowing |= told.id == id(); });
  }

  void doRefresh() override {
    const auto now = stepOf(state(), StageRow).number;
    const auto count = std::int32_t(state().cell("jieduanCondition").size());
    // While the step is below 1 the exchange is not evaluated, so the flag survives for a later
    // refresh. After the last stage the step exceeds the count: step 6 of 5 stages chooses stage
    // 5. Without the flag, a stage the player picked stays chosen.
    if (now >= 1 && std::exchange(_isFollowing, false)) _chosen = std::min(now, count);
    show();
  }

  void choose(std::int32_t stage) {
    // A tap on the stage already chosen changes nothing. The redraw is handed to _room as an
    // action because show() removes the children of _room, among them the very node whose tap is
    // being handled.
    if (std::exchange(_chosen, stage) != stage) _room->run(call([this] { show(); }));
  }

  void show() {
    const auto now = stepOf(state(), StageRow);
    _room->removeChildren();
    auto stages = column({.gap = 14}, {});
    const auto count = std::int32_t(state().cell("jieduanCondition").size());
    for (std::int32_t stage = 1; stage <= count; ++stage) stages->add(stageNode(stage, now.number));
    _room->add(row({.gap = 12, .padding = 14}, {stages, grow(weapon(now))}));
    _room->add(column({.gap = 10, .padding = {14, 6}, .across = Align::Fill}, {progress(now)}));
    // Parts still count for the regions and the ranking once all stages are complete.
    const bool isPresent = _chosen == std::min(now.number, count);
    const bool isOff = state().param(1) <= 0 || !whyClosed().empty();
    // Another stage than the present one grays the button fully; on the present one it merely
    // looks gray when isOff holds. With all 5 stages complete and step 6, stage 5 counts as
    // present, so parts can still be handed in.
    isPresent ? _handIn->setGrayLook(isOff) : _handIn->setGray(true);
  }

  std::string whyClosed() const { return the<ActivityManager>().whyClosed(id()); }

  NodeRef stageNode(std::int32_t stage, std::int32_t now) {
    const Size size{104, 110};
    // Progress and choice are marked separately. At step 3 with stage 2 chosen, stages 1 and 2
    // carry a tick, 3 is highlighted, later ones are dimmed, and the light lies around 2.
    const bool isPassed = stage < now;
    auto face =
        column({.gap = 2}, {make<Label>(getLang("activity_1921"),
                                        stage == now ? look::brassText(16) : look::bodyText(16)),
                            make<Label>(std::to_string(stage), look::titleText(36))});
    auto node =
        stack({make<Sprite>(festive::boardCell(recipeOf(state()), size, stage == now)), face});
    if (isPassed)
      node->add(grow(
          column({.padding = 6, .along = Align::End, .across = Align::End}, {festive::tick(13)})));
    if (stage > now) node->setFilter({0.6f, 0.6f, 0.66f});
    if (stage == _chosen) node->add(festive::lit(size, 10));
    node->setName("stage" + std::to_string(stage));
    onTap(*node, [this, stage] { choose(stage); });
    return node;
  }

  NodeRef weapon(const CollectionStep& now) const {
    // _chosen counts from 1 and indexes the columns directly, here as in progress().
    const auto id = std::int32_t(state().cell("showWuqi")[_chosen].number());
    const Thing thing = itemThing(id);
    // Leaves room for the paddings of 14 on both sides and for the stages, 104 wide plus the gap
    // of 12. A context width of 628 leaves 484.
    const Size size{context().width - 28 - 116, grownHeight(500)};
    auto figure = thingPicture(thing, 300);
    figure->setName("weapon");
    onTap(*figure, [id] { the<AlertManager>().showThingTipsAlert(NeedKind::Weapon, id); });
    auto reward = row({rewards(state().cell("jieduanReward")[_chosen].items(), {.side = 72})});
    // True once the step has passed the last stage. The closing note then replaces the reward,
    // whichever stage is chosen.
    const bool isOver = now.number > std::int32_t(state().cell("jieduanCondition").size());
    return stack({make<Sprite>(festive::stageGround(recipeOf(state()), size)),
                  column({.gap = 8}, {look::honour(thing.name, thing.quality), figure,
                                      isOver ? note(getLang("act12177_all_done")) : reward})});
  }

  NodeRef progress(const CollectionStep& now) const {
    const auto target = state().cell("jieduanCondition")[_chosen].number();
    const auto collected = collectedFor(now, _chosen, target);
    const auto least = state().cell("choujiangNum")[_chosen].number();
    // The note about earning shows for the present stage and later ones, and not once the event is
    // closed.
    const bool canEarn = _chosen >= now.number && whyClosed().empty();
    const auto line = [](const char* key, std::int64_t value) {
      return richText(getLang(key, colored(amountText(value), COLOR_5)), look::bodyText(19));
    };
    // Starts with one section for all hand-in prizes, then appends a section per stage. The stage
    // sections are temporaries, so they are moved instead of copied.
    const auto overview = [this] {
      std::vector<RewardSection> all{{getLang("activity_1919"), {}}};
      for (const Prize& prize : state().cell("tijiaoReward").prizes())
        all[0].items.push_back(prize.item);
      for (auto& stage : rewardsOf(state(), "jieduanReward",
                                   [](auto number) { return getLang("activity_1920", number); }))
        all.push_back(std::move(stage));
      return all;
    };
    // A null entry stands for a line that is left out. After the last stage the step matches no
    // stage, so the param(2) line is gone for good.
    auto texts = column({.gap = 6, .across = Align::Start},
                        {_chosen == now.number ? line("activity_1915", state().param(2)) : nullptr,
                         line("activity_1916", state().param(1))});
    return column({.gap = 12, .across = Align::Fill},
                  {look::bar({look::BarKind::Yellow, 0, 30}, double(collected), double(target),
                             getLang("act12177_collected", progressText(collected, target))),
                   row({.gap = 10}, {grow(texts), overviewButton(overview)}),
                   canEarn ? note(getLang("activity_1917", least)) : nullptr});
  }

  // Starts at 1, the first valid index, because doRefresh() leaves it alone while the step is
  // below 1.
  std::int32_t _chosen = 1;
  bool _isFollowing = true;
  const BoxRef _room = column({.along = Align::Start, .across = Align::Fill}, {});
  Ref<look::Button> _handIn;
};

// The regions of all servers, on a map.
class KuaFuCollectionPanel final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

 private:
  NodeRef initUI() override { return grow(_room); }

  void doRefresh() override {
    const auto now = stepOf(state(), RegionRow);
    const auto target = state().cell("quyuCondition")[now.number].number();
    const Size size{context().width - 28, grownHeight(680)};
    const bool isDone = now.collected >= target;
    // Past the last region there is no current one; 0 marks none on the map and skips the label.
    const int current = now.number <= festive::mapRegions ? now.number : 0;
    auto map = make<Node>(size);
    map->setName(look::pageFill);
    // The first number counts finished regions. Region 3 in progress gives 2, and 3 once its
    // target is reached. Past the end, step - 1 already covers every region, so isDone must not
    // add another.
    auto ground = make<Sprite>(
        festive::regionMap(size, {now.number - 1 + (isDone && current != 0), current}));
    ground->setPosition(size.width / 2, size.height / 2);
    map->add(ground);
    if (current > 0) map->add(label(size, now, target));
    _room->removeChildren();
    const auto overview = [this] {
      return rewardsOf(state(), "quyuReward", [this](auto number) {
        return getLang("activity_1928", getLang(state().cell("diquName")[number].text()));
      });
    };
    _room->add(map);
    _room->add(
        row({.gap = 12}, {grow(richText(getLang("activity_1923"))), overviewButton(overview)}));
  }

  NodeRef label(Size size, const CollectionStep& now, std::int64_t target) const {
    const auto [collected, needed] = amountTexts(now.collected, target);
    const auto text = getLang("activity_1922", collected, needed);
    auto box = look::panel(
        {.gap = 4, .padding = {14, 10}},
        {make<Label>(getLang(state().cell("diquName")[now.number].text()), look::titleText(20)),
         make<Label>(text, look::bodyText(18))});
    // The size has to be settled before placing, because the limits below need half of it.
    const auto wanted = box->wantedSize(size.width);
    box->giveSize(wanted);
    const auto place = festive::regionLabel(size, now.number);
    // Keeps the whole box inside the map with a margin of 8. On a map 600 wide, a box of 200 stays
    // between 108 and 492, so a wanted x of 40 becomes 108.
    const float x = std::clamp(place.x, wanted.width / 2 + 8, size.width - wanted.width / 2 - 8);
    const float y = std::clamp(place.y, wanted.height / 2 + 8, size.height - wanted.height / 2 - 8);
    // regionLabel() measures y from the top and the node from the bottom, hence the flip: 180 on a
    // map 680 high becomes 500.
    box->setPosition(x, size.height - y);
    box->setName("region");
    return box;
  }

  const BoxRef _room =
      column({.gap = 14, .padding = 14, .along = Align::Start, .across = Align::Fill}, {});
};

NodeRef leaves(const Context& context) {
  const auto leaf = painted("festive/leaf", {22, 14}, [](Canvas& canvas) {
    // Spans 1 to 21 across and 2 to 12 down, so the edge of the 22 by 14 picture does not cut the
    // leaf.
    canvas.ellipse({11, 7}, 10, 5,
                   look::vertical(0, 14, {Color::hex(0xF2B04A), Color::hex(0xB4431C)}));
    canvas.line({{2, 7}, {20, 7}}, {Color::hex(0x7A2A12), 1.2f});
  });
  return falling(context, leaf, 0.6f);
}

// Both pages hang on the same activity id and so read the same state, each through its own
// columns.
const ViewRow weaponCollection(YYHD_ACT_12177_ID,
                               {.pages = {{"activity_1913", pageOf<FengyCollectionPanel>},
                                          {"activity_1914", pageOf<KuaFuCollectionPanel>}},
                                .overBanner = leaves});
const auto weaponWindow = activityWindow<FengyCollectionMod>(
    {.only = YYHD_ACT_12177_ID, .icon = "gear-hammer", .order = 63});

}  // namespace
}  // namespace kite::activity
