/*
 * Builds two draw stages that show a single officer pool at a time, and ties them to their
 * activities together with the result highlights and the banner officer. Both stages share a base
 * that keeps the current pool number and fills one officer panel from that pool's row. One
 * subclass moves the number with arrows; the other takes it from the choice stored in
 * ChosenPrizes. A change goes through showPool, which also calls poolChanged if it is set.
 */
#include "kite/rule/activity/draw/officer_pools.h"

#include "kite/event/activity/draw.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/chosen_prizes.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/offered_officer.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/pager.h"

namespace kite::activity {
namespace {

using namespace engine;

// The officer of the pool from which the next draw is made.
class OfficerPoolStage : public DrawStage {
 public:
  // The member initializers have already run when this body does, so showPool can fill _officer
  // here.
  explicit OfficerPoolStage(const Context& context) : DrawStage(context) { showPool(1); }
  int pool() const override { return _pool; }

 protected:
  int count() const { return int(state().cell("junguanliebiao").size()); }

  // _pool is set before poolChanged is called, so a listener that asks pool() gets the new number.
  void showPool(int pool) {
    _pool = pool;
    const Cell row = officerPool(state(), pool);
    const auto text = [&](const char* column) { return getLang(row[column].text()); };
    const std::int32_t card = row["junguan"].id();
    _officer->show({.card = card,
                    .title = text("style_1"),
                    .style = text("style_2"),
                    .story = text("jianjie"),
                    .link = qualitiesOf(card)});
    if (poolChanged) poolChanged();
  }

  const Ref<OfficerShow> _officer = make<OfficerShow>(context().width - 24);

 private:
  // Gives null if officerOn finds nothing for the card, and the panel then gets no link. The tap
  // keeps a copy of the id, so it does not depend on the officer object staying alive.
  static NodeRef qualitiesOf(std::int32_t card) {
    const auto officer = officerOn(card);
    if (!officer) return nullptr;
    auto style = look::outlinedText(16, look::palette::cyan);
    style.underline = true;
    auto link = make<Label>(getLang("activity_2115"), style);
    link->setName("qualities");
    onTap(*link, [id = officer->info.id] { open(OfficerClassAttributeMod{id}); });
    return link;
  }

  int _pool = 1;
};

// Arrows turn from one officer to the next.
class AllOfficers final : public OfficerPoolStage {
 public:
  explicit AllOfficers(const Context& context) : OfficerPoolStage(context) {
    constexpr float skillColumn = 124;
    auto arrows = row({.padding = {4, 170, skillColumn, 0}, .across = Align::Start},
                      {arrow(-1), space(), arrow(1)});
    setContent(stack({_officer, grow(arrows)}));
  }

 private:
  NodeRef arrow(int way) {
    auto arrow = nudging(turnArrow(way, [this, way] { turn(way); }), way);
    arrow->setName(way < 0 ? "previousOfficer" : "nextOfficer");
    return arrow;
  }

  // Pools count from 1, so the number is shifted to 0 for the modulo and back afterwards. Adding
  // count() keeps a step back from going negative: with 5 pools, pool 1 back gives (0 - 1 + 5) % 5
  // + 1 = 5, and pool 5 forward gives 10 % 5 + 1 = 1. For an empty list, max keeps the divisor at
  // 1 and the result stays 1.
  void turn(int way) { showPool((pool() - 1 + way + count()) % std::max(count(), 1) + 1); }
};

// A list offers all officers, and the draws are made for the one that the player has picked.
class ChosenOfficer final : public OfficerPoolStage {
 public:
  explicit ChosenOfficer(const Context& context) : OfficerPoolStage(context) {
    // The base constructor has just shown pool 1, so an earlier pick is dropped to match it.
    the<ChosenPrizes>().forget(YYHD_CHOSEN_OFFICER);
    auto change = look::button(getLang("act12212_change"), [this] { choose(); },
                               {.kind = look::ButtonKind::Blue, .height = 44});
    change->setName("changeOfficer");
    setContent(column({.gap = 8}, {_officer, change}));
  }

  // A choice of 0 leaves the shown pool as it is. Comparing with pool() avoids refilling the panel
  // and calling poolChanged when nothing has changed.
  void refresh() override {
    const int chosen = the<ChosenPrizes>().of(YYHD_CHOSEN_OFFICER, 1);
    if (chosen != 0 && chosen != pool()) showPool(chosen);
  }

 private:
  // The cards are listed in pool order from 1, because refresh takes the stored choice as a pool
  // number.
  void choose() {
    std::vector<ItemCount> cards;
    for (int place = 1; place <= count(); ++place)
      cards.push_back({officerPool(state(), place)["junguan"].id()});
    open(ActSelectRewardMod{cards, YYHD_CHOSEN_OFFICER, 1, "act12212_hint", "act12212_choose"});
  }
};

// The pool is taken from the type in the answer, so the highlights belong to the draw that was
// made even if another pool is on show by now.
void highlightPool(const ActivityState& state, const ActLotteryRsp& answer, DrawResult& result) {
  result.highlights = officerPool(state, answer.type)["speShow"].numbers();
}

// The banner shows the officer with whom the page opens.
std::string firstOfficer(const ActivityState& state) {
  // Pool 1 is also the one that the stage's constructor shows. An officer that cannot be found
  // gives an empty name.
  const auto officer = officerOn(officerPool(state, 1)["junguan"].id());
  return officer ? officer->cfg->name : "";
}

const ViewRow chosenOfficer(YYHD_CHOSEN_OFFICER, {.stage = stageOf<ChosenOfficer>,
                                                  .result = highlightPool,
                                                  .hero = firstOfficer});
const ViewRow allOfficers(YYHD_OFFICER_POOLS, {.stage = stageOf<AllOfficers>,
                                               .result = highlightPool,
                                               .hero = firstOfficer});

}  // namespace
}  // namespace kite::activity
