/*
 * Provides the boards on which a light runs to the prize won, and the extra parts around them,
 * such as points, rankings, a draw paid with points and milestone rewards. The boards derive from
 * LightBoard: a draw's answer goes to play, which moves the light and calls the given callback
 * when it is done. A subclass changes the middle of the board, the text of a cell or the way the
 * light travels. The other functions build page parts or adjust draw offers from the activity
 * state.
 */
#include "kite/rule/activity/draw/prize_boards.h"

#include "kite/config/armory/armory.h"
#include "kite/event/activity/rank.h"
#include "kite/event/armory/add_ons.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/unit_figure.h"
#include "kite/kit/unit_kinds.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/light_board.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/campaign/fight.h"
#include "look/widgets/tabs.h"

// What stands on the boards with a running light, and around them.
namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

TextStyle boardText(float size, float width, Color color = COLOR_1) {
  TextStyle style = look::outlinedText(size, color);
  style.width = width;
  style.align = TextAlign::Centre;
  return style;
}

// The points that the draws have earned stand above the picture in the middle of the board.
class PointsBoard : public LightBoard {
 public:
  // Unbuilt() leaves the building to the final classes. Virtual calls made while a base class is
  // being constructed do not reach the overrides of a derived class, so middle and foot would be
  // the wrong ones here. A new subclass must call build() in its own constructor. The text pointer
  // is kept without a copy and has to outlive the board; the subclasses pass literals.
  PointsBoard(const Context& context, const char* pointsText)
      : LightBoard(context, Unbuilt()), _pointsText(pointsText) {}

  void refresh() override { _points->setRich(getLang(_pointsText, amountText(state().param(1)))); }
  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    refresh();  // the points come with the answer
    LightBoard::play(answer, std::move(done));
  }

 protected:
  // The base picture lies at the bottom of the stack, with the points and the foot in a column
  // above it. Both are narrower than the board: a width of 200 leaves 184 for the points and 176
  // for the foot.
  NodeRef middle(Size size) override {
    _points->setStyle(boardText(20, size.width - 16, COLOR_5));
    return stack({.width = size.width, .height = size.height},
                 {LightBoard::middle(size), grow(column({.padding = 12, .along = Align::Fill},
                                                        {_points, foot(size.width - 24)}))});
  }
  virtual NodeRef foot(float) { return nullptr; }

 private:
  const char* const _pointsText;
  const Ref<Label> _points = make<Label>("", look::outlinedText(20));
};

class RuinsBoard final : public PointsBoard {
 public:
  explicit RuinsBoard(const Context& context) : PointsBoard(context, "act12066_points") { build(); }
};

NodeRef ruinsWays(const Context& context) {
  // The two buttons share what is left after 48 for gap and margins, so a page width of 648 gives
  // 300 for each.
  const float width = std::floor((context.width - 48) / 2);
  auto ranking = wideButton(
      "rank_title", [id = context.state.id()] { open(DailyDrawRankMod{id}); },
      look::ButtonKind::Blue, width);
  ranking->setName("ranking");
  blockAfterEnd(*ranking, context.state.id());
  // The badge needs both a positive count on the activity's icon and a claimable status in row 1.
  ranking->setBadge(context.state.icon.num > 0 && context.state.status(1) == ActClaimable);
  return row({.gap = 14},
             {wideButton(
                  "activity_1287", [] { open(EquipMod{}); }, look::ButtonKind::Blue, width),
              ranking});
}

const ViewRow ruins(12066, {.parts = {{"ways", ruinsWays}}, .stage = stageOf<RuinsBoard>});

// The pool of a cell tells the research points that come with each prize.
class ResearchBoard final : public PointsBoard {
 public:
  explicit ResearchBoard(const Context& context) : PointsBoard(context, "activity_1323") {
    build();
  }

 private:
  std::string lineInPool(const Prize& prize) const override {
    return getLang("activity_1331", prize.extra);
  }

  NodeRef foot(float width) override {
    const auto text = getLang(state().cell("hmdesc").text(), state().cell("jifen").number());
    return make<Label>(text, boardText(16, width));
  }
};

const ViewRow ships(shipResearch, {.stage = stageOf<ResearchBoard>});
const ViewRow targets(researchTargets, {.stage = stageOf<ResearchBoard>});

// The unit that this wheel is about stands in the middle. A single draw may win several prizes; the
// light then fetches one after the other.
class TankWheel final : public LightBoard {
 public:
  explicit TankWheel(const Context& context) : LightBoard(context, Unbuilt()) { build(); }

  // Marks of an earlier draw are removed first. Several prizes go through fetch one by one; a
  // single prize uses the ordinary run of the light. An answer without items runs the light to
  // stop 0. The callback is stored because a skip or the end of a fetch must be able to finish the
  // draw as well.
  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    clearMarks();
    _stops.clear();
    for (const auto& item : answer.itemList) _stops.push_back(cellOf(item));
    _done = std::move(done);
    takeSkips(true);
    if (_stops.size() > 1) return fetch(0, 0);
    const int stop = _stops.empty() ? 0 : _stops.front();
    light().start(Light(), cellCount(), stop, [this] { finish(_done); });
  }

  // The pending step is stopped before the base class stops the light, so that it cannot start the
  // next run afterwards.
  void stopPlaying() override {
    stop("fetch");
    clearMarks();
    LightBoard::stopPlaying();
  }

 private:
  // Several cells may show the same prize; the last of them counts.
  int cellOf(const ActItem& item) const {
    const auto prizes = prizesOf(state(), drawPart());
    for (int cell = int(prizes.size()); cell > 0; --cell) {
      const ItemCount& prize = prizes[std::size_t(cell) - 1].item;
      if (prize.id == item.itemId && prize.count == item.count) return cell;
    }
    return 0;
  }

  // The light rests on each prize for a moment, and leaves its cell lit.
  void fetch(std::size_t number, int from) {
    constexpr Light quick{.tick = 0.08, .slowFromLap = 2, .testAfter = 3, .slowBy = 0};
    const int cell = _stops[number];
    const auto arrived = [=, this] {
      // Stop 0 stands for an item without a cell, so there is nothing to keep lit.
      if (cell != 0) _marked.push_back(cell);
      const bool isLast = number + 1 == _stops.size();
      const auto next = [=, this] { isLast ? end() : fetch(number + 1, cell); };
      run(sequence({wait(isLast ? 1 : 0.48), call(next)}), "fetch");
    };
    light().start(quick, cellCount(), cell, arrived, from);
  }

  // When the running light leaves a cell that has already been won, the request to switch it off
  // is overruled and the cell stays lit.
  void lightUp(int cell, bool isOn) override {
    LightBoard::lightUp(cell, isOn || std::ranges::count(_marked, cell) > 0);
  }

  // With several prizes a skip passes over the remaining stops and finishes the whole draw at
  // once, not just the current run.
  void skipLight() override { _stops.size() > 1 ? end() : LightBoard::skipLight(); }

  // The pending rest and the light are stopped before finish, so neither can go on to another
  // prize after the draw is over.
  void end() {
    stop("fetch");
    light().cancel();
    clearMarks();
    finish(_done);
  }

  void clearMarks() {
    // _marked is emptied before the loop begins. Otherwise lightUp would still find the cells in
    // it and keep them lit.
    for (int cell : std::exchange(_marked, {})) lightUp(cell, false);
  }

  // If the configuration has no unit for the id, the ordinary picture of the base class is used.
  NodeRef middle(Size size) override {
    const auto unitId = state().cell("wuqiID").id();
    const auto* unit = config<WuQiCfg>().find(unitId);
    if (!unit) return LightBoard::middle(size);
    const auto figure = [](const char* icon, std::int64_t value) {
      return row({.gap = 6},
                 {brassIcon(icon, 24), make<Label>(grouped(value), look::titleText(20))});
    };
    const Thing thing = itemThing(unitId);
    auto facts = column({.gap = 5, .across = Align::Start},
                        {make<Label>(thing.name, look::fitted(thing.name, look::bodyText(18), 104)),
                         figure("sword-wound", unit->gongji), figure("health-normal", unit->hp)});
    auto all = stack({.width = size.width, .height = size.height},
                     {make<Sprite>(festive::stageGround({"gold", "rays", ""}, size)),
                      row({.gap = 4}, {thingPicture(thing, size.height - 20), facts})});
    all->setName("featuredUnit");
    onTap(*all, [unitId] { the<AlertManager>().showItemTipsAlert(unitId); });
    return all;
  }

  std::vector<int> _stops, _marked;
  std::function<void()> _done;
};

NodeRef tankPoints(const Context& context) {
  const auto& state = context.state;
  const auto* unit = config<WuQiCfg>().find(state.cell("wuqiID").id());
  std::string weaker;
  // The loop does not stop at a match, so the last kind in the cycle that the unit restrains is
  // the one named. Without a unit the text stays empty and the line is left out below.
  for (auto kind : restraintCycle)
    if (unit && restrains(unit->leixing, kind)) weaker = kindName(kind);
  const auto points = colored(amountText(state.param(tankPointsIn)), COLOR_5);
  return column(
      {.gap = 2},
      {unit ? richText(getLang("act12083_counter", restraintBonus / 100, weaker),
                       look::quietText(17, COLOR_1))
            : nullptr,
       row({.gap = 8}, {itemIcon({state.cell("jifenID").id()}, 40),
                        richText(getLang("activity_1344", points), look::bodyText(19))})});
}

// Appends a further offer, paid with points. It takes over the obstacle of the first offer, so the
// list must not be empty here. A lack of points is named only if nothing else is in the way: with
// a price of 100 and 80 points the offer gets "activity_points_short" and no send. The request is
// set only when the details are loaded and nothing is missing.
void offerPointsDraw(const ActivityState& state, int, DrawOffers& offers) {
  const auto price = state.cell("qmjifen").number();
  DrawOffer offer{.label = "activity_1343",
                  .price = price,
                  .currency = state.cell("jifenID").id(),
                  .alert = "Draw12083Panel:onClickScore",
                  .question = "activity_1345",
                  .answer = opcodeOf<ActLotteryRsp>(),
                  .missing = offers.front().missing,
                  .beats = true};
  if (offer.missing.empty() && state.param(tankPointsIn) < price)
    offer.missing = "activity_points_short";
  if (state.hasDetail && offer.missing.empty())
    offer.send = [] { the<ActivityManager>().reqActLotteryReq(tankWheel, pointsDraw); };
  offers.push_back(std::move(offer));
}

const ViewRow tanks(tankWheel, {.parts = {{"points", tankPoints}},
                                .stage = stageOf<TankWheel>,
                                .drawOffers = offerPointsDraw});

class SpinGrid final : public LightBoard {
 public:
  explicit SpinGrid(const Context& context) : LightBoard(context, Unbuilt()) { build(4); }
};

const ViewRow spins(12133, {.stage = stageOf<SpinGrid>});

// A tab for each number of draws, above the reward that it earns.
class Milestones final : public Box {
 public:
  // The chosen number is shared with the page, so a newly made box opens on the same tab. The
  // context is held by reference and must outlive this box.
  Milestones(const Context& context, std::shared_ptr<int> chosen)
      : Box(Flow::Column, {.gap = 4, .across = Align::Fill}, {}),
        _context(context),
        _chosen(std::move(chosen)) {
    show();
  }

 private:
  void show() {
    const auto& state = _context.state;
    // The goals come from the activity's last part, which therefore has to exist and to have
    // goals.
    const auto goals = goalsOf(state, *state.activity().parts.back().goals);
    const auto shown = state.cell("show").items();
    add(row({.gap = 10}, {make<Label>(getLang("activity_1437"), look::outlinedText(17, COLOR_5)),
                          shown.empty() ? nullptr : itemIcon(shown.front(), 44)}));
    auto tabs = row({.gap = 4, .padding = {10, 0}}, {});
    for (const Goal& goal : goals) {
      auto tab = make<look::Tab>(getLang("activity_1436", amountText(goal.need)),
                                 [this, number = goal.number] { choose(number); });
      tab->setSelected(goal.number == *_chosen);
      tab->setName("milestone" + std::to_string(goal.number));
      tabs->add(grow(withDot(stack({.height = 44}, {grow(tab)}), goal.status == ActClaimable)));
    }
    add(tabs);
    // The number serves as an index into the list as well, so goals must be numbered from 1 in
    // list order. An empty list ends here, since 1 > 0, with no reward panel.
    if (*_chosen > std::ssize(goals)) return;
    const Goal& goal = goals[std::size_t(*_chosen) - 1];
    add(look::panel({.padding = {14, 8}},
                    {row({.gap = 10}, {itemLine(goal.reward, 320, 70), space(), goalProgress(goal),
                                       goalButton(state.id(), goal)})}));
  }

  void choose(int number) {
    *_chosen = number;
    // The rebuild is run as an action and not directly in the tap, because removeChildren takes
    // away the very tab whose handler is being called.
    run(call([this] {
      removeChildren();
      show();
    }));
  }

  const Context& _context;
  const std::shared_ptr<int> _chosen;
};

std::unique_ptr<ActivityPage> elevenPrizesPage(const Context& context) {
  // Made once per page and captured by the builder, so the selection survives when the builder
  // runs again.
  const auto chosen = std::make_shared<int>(1);
  return drawPage(
      context, [chosen](const Context& now) -> NodeRef { return make<Milestones>(now, chosen); });
}

// The former price is put on the second offer; with a single offer there is nothing to tag.
void tellOldPrice(const ActivityState& state, int, DrawOffers& offers) {
  if (offers.size() > 1)
    offers[1].tag = getLang("limitTimeGift_6", amountText(state.cell("yuanjia").number()));
}

const ViewRow eleven(12100, {.pages = {{"activity_tab_draw", elevenPrizesPage}},
                             .drawOffers = tellOldPrice});

}  // namespace
}  // namespace kite::activity
