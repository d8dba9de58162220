/*
 * Plays a draw on a slot machine of three reels and lists the gifts for combinations of symbols.
 * play() turns the answer's index into a place for each reel, lets them run there, and after a
 * pause finish() hands control back through the stored callback. _places holds where the reels
 * stand or are heading, so a tap can put them there at once.
 */
#include "kite/rule/activity/draw/conscription.h"

#include "kite/kit/parts/item_compoment.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/module/activity_module/reel.h"
#include "kite/rule/activity/draw/reel_run.h"

namespace kite::activity {
namespace {

using namespace engine;

// Three reels with the same symbols, of which the last one is the slowest to stop. A tap on them or
// on a draw button stops them all at once.
class ReelStage final : public DrawStage {
 public:
  explicit ReelStage(const Context& context) : DrawStage(context) {
    std::vector<Nodes> symbols(std::size(fastSteps));
    for (auto& icons : symbols)
      for (const auto item : state().common().lbtubiao) icons.push_back(itemIcon({item}, 104));
    _machine =
        slotMachine(recipeOf(state()), context.width - 40, std::move(symbols), [this] { skip(); });
    std::vector<ItemCount> featured;
    for (const auto item : highlightsOf(state(), drawPart()))
      featured.push_back({std::int32_t(item)});
    setContent(column({.gap = 16}, {itemLine(featured, context.width - 60, 84), _machine.node}));
    rest();
  }

  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    constexpr double pause = 1;
    const int symbols = int(state().common().lbtubiao.size());
    const auto from = std::exchange(_places, placesOn(answer.index));
    // Places count from 1. With one out of range the old places come back, because the next run
    // starts from them, and done is called without any movement.
    if (std::ranges::any_of(_places, [&](int place) { return place < 1 || place > symbols; })) {
      _places = from;
      return done();
    }
    _done = std::move(done);
    _machine.tapZone->setVisible(true);
    for (std::size_t i = 0; i < _places.size(); ++i) {
      // Copies of the plan share one run through the pointer, so a copy goes on where another left
      // off. An empty optional says that the run is over.
      const auto plan = [run = std::make_shared<ReelRun>(symbols, fastSteps[i], from[i],
                                                         _places[i])]() -> std::optional<double> {
        if (run->isOver()) return {};
        run->step();
        return run->position();
      };
      const bool isLast = i + 1 == _places.size();
      // The last reel has the most fast steps, 130 against 50 and 90, so its end stands for that
      // of all three.
      _machine.reels[i]->follow(plan, ReelRun::seconds, [this, isLast] {
        if (isLast) run(sequence({wait(pause), call([this] { finish(); })}), "pause");
      });
    }
  }

  // The callback is dropped before finish(), which then cancels the pause and hides the tap zone
  // without reporting an end.
  void stopPlaying() override {
    _done = nullptr;
    finish();
    rest();
  }

  DrawsMeanwhile drawsMeanwhile() const override { return DrawsMeanwhile::Skip; }
  // The reels reach their places before the callback can start anything new.
  void skip() override {
    rest();
    finish();
  }

 private:
  static constexpr int fastSteps[] = {50, 90, 130};

  void rest() {
    for (std::size_t i = 0; i < _places.size(); ++i) _machine.reels[i]->rest(_places[i]);
  }

  // _done is emptied before the call, so a tap during the pause can't report the end twice, and a
  // callback that starts another draw keeps its own _done.
  void finish() {
    stop("pause");
    _machine.tapZone->setVisible(false);
    if (const auto done = std::exchange(_done, nullptr)) done();
  }

  SlotMachine _machine;
  std::vector<int> _places = {2, 2, 2};
  std::function<void()> _done;
};

NodeRef giftRow(const Context& context, const CombinationGift& gift) {
  constexpr float side = 66;
  auto symbols = row({.gap = 6}, {});
  for (const auto item : gift.symbols) symbols->add(itemIcon({std::int32_t(item)}, side));
  // Three symbols take 3 * (66 + 6) = 216; in a width of 600 the reward gets 600 - 216 - 110 =
  // 274.
  const float room = context.width - 3 * (side + 6) - 110;
  return look::listRow({symbols, make<Label>("=", look::titleText(34)),
                        grow(row({.along = Align::Start}, {itemLine(gift.reward, room, side)}))},
                       look::picture::RowKind::Normal, 94);
}

NodeRef giftList(const Context& context) {
  constexpr const char* titles[] = {"activity_1051", "activity_1052", "activity_1053"};
  Nodes parts;
  // Sections count from 1 and titles from 0. A gift of a section outside 1 to 3 isn't listed.
  for (int section = 1; section <= std::ssize(titles); ++section) {
    parts.push_back(look::sectionHead(getLang(titles[section - 1])));
    for (const auto& gift : combinationGifts(context.state))
      if (gift.section == section) parts.push_back(giftRow(context, gift));
  }
  return below(std::move(parts));
}

const ViewRow view(conscription, {.parts = {{"gifts", giftList}}, .stage = stageOf<ReelStage>});

}  // namespace
}  // namespace kite::activity
