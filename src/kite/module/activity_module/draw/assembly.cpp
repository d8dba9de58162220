/*
 * Provides the stages of two draws whose prizes are parts to be assembled. refresh() lays out the
 * parts, the thing they make and the assemble button, and remembers the node of each part. play()
 * then sends the drawn parts flying to those nodes and calls done after the flight, so a refresh()
 * must come first; both constructors see to that. The ViewRow entries tie each stage to its
 * activity.
 */
#include "kite/rule/activity/draw/assembly.h"
#include "kite/kit/parts/window_parts.h"

#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/unit_figure.h"
#include "kite/module/activity_module/draw/flight.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "look/widgets/bar.h"

// The draws whose prizes are put together: two weapons of many equal parts, and a missile of four
// different materials.
namespace kite::activity {
namespace {

using namespace engine;

// What was drawn of each kind of part.
std::vector<ItemCount> drawnParts(const std::vector<ActItem>& items,
                                  const std::vector<ItemCount>& parts) {
  // Adds up repeated items and gives one entry per kind, in the order of parts. With parts A and
  // B, a draw of A×2, C×1 and A×3 yields just A×5: C is no part and B was not drawn.
  std::vector<ItemCount> drawn;
  for (const auto& part : parts) {
    std::int64_t count = 0;
    for (const auto& item : items) count += item.itemId == part.id ? item.count : 0;
    if (count > 0) drawn.push_back({part.id, count});
  }
  return drawn;
}

bool isPart(const std::vector<ItemCount>& parts, const ItemCount& item) {
  return std::ranges::count(parts, item.id, &ItemCount::id) > 0;
}

std::vector<ItemCount> lionParts(const ActivityState& state) {
  std::vector<ItemCount> parts;
  // The order matters to play(): index 0 is the part of weapon 1 and index 1 that of weapon 2, as
  // in _parts.
  for (std::int32_t key : {1, 2}) parts.push_back(assemblyOf(state, key).price.at(0));
  return parts;
}

// A column for each weapon: its part with how many there are, the weapon itself, and the button.
class LionStage final : public DrawStage {
 public:
  explicit LionStage(const Context& context) : DrawStage(context) { refresh(); }

  void refresh() override {
    auto text = look::outlinedText(18);
    text.width = context().width - 60;
    text.align = TextAlign::Centre;
    // The text quotes the need of the first weapon for both, which holds as long as their prices
    // are equal.
    const auto needed = lionParts(state()).at(0).count;
    setContent(column({.gap = 12}, {row({.gap = 12}, {weapon(1), weapon(2)}),
                                    richText(getLang("activity_1135", needed), text)}));
  }

  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    const auto parts = lionParts(state());
    const auto drawn = drawnParts(answer.itemList, parts);
    for (int order = 0; const auto& part : drawn) {
      // The comparison becomes the index: 1 for the second weapon's part, otherwise 0. No third
      // case arises, since drawnParts() returns nothing but these two kinds.
      const auto place = std::size_t(part.id == parts[1].id);
      _flight.send(part, ++order, {size().width / 2, size().height * 0.4f}, *_parts[place]);
    }
    auto others = itemsOf(answer.itemList);
    std::erase_if(others, [&](auto& item) { return isPart(parts, item); });
    // Runs after the flight and keeps its own copies of the lists, because answer is a mere
    // reference. Parts go to the item strip, the rest to the gain window if there is any, and
    // done() comes last.
    _flight.then([this, drawn, others, done = std::move(done)] {
      showItemStrip(context().owner, drawn);  // of the parts alone
      if (!others.empty()) showGain(others);
      done();
    });
  }

  void stopPlaying() override { _flight.stop(); }
  DrawsMeanwhile drawsMeanwhile() const override { return DrawsMeanwhile::Yes; }

 private:
  NodeRef weapon(std::int32_t key) {
    constexpr float width = 292;
    const auto pack = assemblyOf(state(), key);
    const auto [partId, needed] = pack.price.at(0);
    // The number held is a param of the activity, not an item count: param 2 for weapon 1 and
    // param 3 for weapon 2.
    const auto held = state().param(key + 1);
    const Thing part = itemThing(partId);
    auto icon = itemIcon({partId}, 72);
    // Replaced on every refresh, so that a flight heads for the icon now on the stage.
    _parts[std::size_t(key) - 1] = icon;
    auto name = look::bodyText(17, getQualityColor3b(part.quality));
    auto parts = column({.gap = 6, .across = Align::Fill},
                        {make<Label>(part.name, look::fitted(part.name, name, width - 110)),
                         look::bar({.kind = look::BarKind::Yellow}, double(held), double(needed),
                                   outOf(held, needed))});
    auto all = look::panel(
        {.gap = 18, .padding = 14, .across = Align::Fill},
        {row({.gap = 10}, {icon, grow(parts)}), itemOnStage(pack.goods.at(0).id, {width - 24, 256}),
         row({assembleButton(context(), key, "activity_1136", held >= needed)})},
        look::picture::PanelKind::Brackets);
    return row({.width = width}, {grow(all)});
  }

  NodeRef _parts[2];
  Flight _flight{*this};
};

const ViewRow lions(warLions, {.stage = stageOf<LionStage>});

PictureRef ringPicture(float radius) {
  // Leaves 20 free around the circle on each side; a radius of 205 gives a picture of 450 by 450.
  const float side = 2 * radius + 40;
  return painted("assembly/ring", {side, side}, [=](Canvas& canvas) {
    const Point centre{side / 2, side / 2};
    canvas.circle(centre, radius, look::palette::abyss.fade(0.35), {look::palette::brass4, 4});
    canvas.circle(centre, radius - 12, {}, {look::palette::brass3.fade(0.4), 1.5f});
    look::festive::rays(canvas, centre, radius - 14, 16, look::palette::brass1, 0.25);
    // Draws 48 marks, 7.5 degrees apart and pointing inwards. Every fourth is 16 long instead of
    // 8, which makes 12 long ones.
    for (int i = 0; i < 48; ++i) {
      const float angle = float(i) * look::festive::fullTurn / 48, long_ = i % 4 == 0 ? 16.f : 8.f;
      canvas.line({look::festive::polar(centre, radius - 4, angle),
                   look::festive::polar(centre, radius - 4 - long_, angle)},
                  {look::palette::brass3.fade(0.6), 2});
    }
  });
}

// The materials stand in a ring around the missile that they make.
class MissileStage final : public DrawStage {
 public:
  explicit MissileStage(const Context& context) : DrawStage(context) { refresh(); }

  void refresh() override {
    // The icons are centred on the circle and reach half a side beyond it, above and below: 410 +
    // 104, plus 8 to spare, makes 522.
    constexpr float radius = 205, side = 104, height = 2 * radius + side + 8;
    const Size size{context().width - 40, height};
    const Point middle{size.width / 2, size.height / 2};
    const auto pack = assemblyOf(state());
    const auto missile = pack.goods.at(0);
    auto ring = make<Node>(size);
    ring->add(make<Sprite>(ringPicture(radius))->setPosition(middle));
    auto figure = thingPicture(itemThing(missile.id), 270);
    figure->setName("missile");
    onTap(*figure, [id = missile.id] { the<AlertManager>().showItemTipsAlert(id); }, {.limit = 20});
    ring->add(figure->setPosition(middle + Point{0, 32}));
    // From the lowest one clockwise.
    constexpr Point ways[] = {{0, -1}, {-1, 0}, {0, 1}, {1, 0}};
    // Starts at the largest value so that the first material replaces it, and ends as the smallest
    // number held. Holding 5, 2, 7 and 3 makes 2 sets.
    std::int64_t sets = std::numeric_limits<std::int64_t>::max();
    // Emptied because refresh() runs again and again; the slots must match the price list index
    // for index, as play() looks them up that way.
    _slots.clear();
    for (std::size_t i = 0; i < pack.price.size(); ++i) {
      const auto id = pack.price[i].id;
      const auto held = state().value(id);
      sets = std::min(sets, held);
      auto slot = itemIcon({id}, side);
      slot->setCount(grouped(held));
      if (held == 0) slot->setFilter({0.6f, 0.6f, 0.65f, true});
      // Four materials fill the four directions; the remainder keeps the index within the array.
      ring->add(slot->setPosition(middle + ways[i % std::size(ways)] * radius), 2);
      _slots.push_back(slot);
    }
    auto button = assembleButton(context(), 1, "activity_1187", sets > 0);
    // The ring is a plain Node and not a row or column, so the button gets its size by hand before
    // it is placed.
    button->giveSize(button->wantedSize(size.width));
    ring->add(button->setPosition(middle - Point{0, 104}), 1);
    const Thing thing = itemThing(missile.id);
    const auto makes = getLang("activity_1247", grouped(sets * missile.count),
                               colored(thing.name, getQualityColor3b(thing.quality)));
    setContent(column({.gap = 8}, {richText(makes, look::outlinedText(20)), ring}));
  }

  // The pictures start above the button that was pressed.
  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    const auto materials = assemblyOf(state()).price;
    // On a stage 600 wide, a single draw starts at x 195 and any other number at 405.
    const Point from{size().width / 2 + (answer.num == 1 ? -105.f : 105.f), 0};
    int order = 0;
    for (const auto& drawn : drawnParts(answer.itemList, materials)) {
      // The search cannot miss, since drawnParts() returns only ids taken from materials.
      const auto place = std::ranges::find(materials, drawn.id, &ItemCount::id) - materials.begin();
      _flight.send(drawn, ++order, from, *_slots[std::size_t(place)]);
    }
    _flight.then(std::move(done));
  }

  void stopPlaying() override { _flight.stop(); }
  DrawsMeanwhile drawsMeanwhile() const override { return DrawsMeanwhile::Yes; }

 private:
  std::vector<NodeRef> _slots;
  Flight _flight{*this};
};

const ViewRow missile(missileProgram, {.stage = stageOf<MissileStage>});

}  // namespace
}  // namespace kite::activity
