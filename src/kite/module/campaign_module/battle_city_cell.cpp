/*
 * Draws one battle of the campaign map and keeps it in step with its BattleEntry. Its picture is
 * split among holders: _look is emptied and refilled by show, _ring carries the pulsing focus
 * ring, and _parts the numbered buttons of a foggy battle. That split lets a press dim the picture
 * alone and lets the ring be zoomed without touching the rest. Heights are counted from a ground
 * point inside the cell, which is also its anchor.
 */
#include "kite/module/campaign_module/battle_city_cell.h"

#include "kite/kit/audio_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "look/scenery/motion.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;
namespace palette = look::palette;

namespace {

constexpr Size area{168, 226};  // where taps count, down to the badge of the reward
constexpr float groundY = 130, starSide = 26;
constexpr int starSound = 2013;
constexpr std::int32_t battleWithoutRing = 9309;

NodeRef icon(std::string_view name, float size, Color color) {
  return make<Sprite>(look::icon(name, size, {look::shades(color), 1.6f}));
}

// `index` counts from 1 to 3 and serves as numeral, name and array position plus one. A closed
// part answers a tap with a tip and drops `chosen`.
NodeRef foggyIcon(int index, FoggyPart state, std::function<void()> chosen) {
  constexpr const char* numerals[] = {"I", "II", "III"};
  using look::ButtonKind;
  const auto kind = state == FoggyPart::Passed ? ButtonKind::Green
                    : state == FoggyPart::Open ? ButtonKind::Red
                                               : ButtonKind::Gray;
  auto button = stack({make<look::Plate>(look::picture::roundButton(kind, 62)),
                       make<Label>(numerals[index - 1], look::outlinedText(26))});
  button->setName("part" + std::to_string(index));
  onTap(*button, state == FoggyPart::Closed ? tip("chapter_1084") : std::move(chosen),
        {.limit = 20});
  return button;
}

}  // namespace

BattleCityCell::BattleCityCell(const BattleEntry& entry, std::function<void()> tapped)
    : Node(area), _entry(entry) {
  // The anchor is 130 / 226, about 0.58 of the height, so the position given to the cell is where
  // the building stands and not the middle of the tap area.
  setName("battle" + std::to_string(id()))->setAnchor(0.5f, groundY / area.height);
  // The holders must exist before show runs at the end, since it fills them. Order 1 sets the part
  // buttons apart from the other two.
  _ring = put(make<Node>(), 0);
  _look = put(make<Node>(), 0);
  _parts = put(make<Node>(), 0, 1);
  // Reads _entry at the time of the press, so a battle opened by a later show dims as it should.
  // Closed ones keep full light.
  const auto press = [this](bool down) {
    const float light = down && _entry.open ? 0.6f : 1;
    _look->setFilter({light, light, light});
  };
  onTap(*this,
        [this, tapped = std::move(tapped)] {
          // A closed battle ignores the tap without a sound. That is why the style below has
          // noSound and the click is played by hand.
          if (!_entry.open) return;
          playClick(clickSound);
          tapped();
        },
        {.look = TapStyle::Look::None, .sound = noSound, .pressed = press});
  show(entry);
}

// A battle without a config row counts as kind 0.
look::Stronghold BattleCityCell::kind() const {
  const auto* row = battleCfg(id());
  return look::Stronghold(row ? row->moxing_id : 0);
}

// Puts a node in the middle at a height above the ground: y 118 becomes (84, 248). The cell owns
// the node from then on, and the returned pointer is good only while it stays attached.
Node* BattleCityCell::put(NodeRef node, float y, int order) {
  add(node, order);
  return node->setPosition(area.width / 2, groundY + y);
}

void BattleCityCell::show(const BattleEntry& entry) {
  _entry = entry;
  const auto* row = battleCfg(id());
  const bool passed = entry.battle.isPass == 1;
  // A closed branch is hidden altogether, while a closed battle of the main line stays visible in
  // duller colours.
  setVisible(entry.open || !isBranch(id()));
  _look->removeChildren();

  // Passed outranks focus in the ring and name plate. The owner's colour below ignores focus: it
  // turns on passed alone.
  const Color mark = passed ? palette::green : entry.focus ? palette::red : look::heldColor;
  auto circle = make<Sprite>(look::siteRing());
  circle->setTint(mark);
  circle->setVisible(entry.open);
  _look->add(circle);
  const Color owner = passed ? look::heldColor : palette::red;
  addBuilding(owner);
  drawBuDui(owner);

  auto name = make<Label>(row ? getLang(row->name) : "",
                          look::bodyText(18, entry.open ? palette::white : palette::steel3));
  const auto plate = look::sitePlate(entry.open ? mark : palette::steel5);
  auto marker =
      stack({.padding = {14, 0}, .height = 28}, {grow(make<look::Plate>(plate, Size{})), name});
  marker->setPosition(0, -56);
  _look->add(marker);
  auto stars = look::stars(entry.battle.battleStar, mostStars, starSide);
  // The former stars went away with the children of _look, so this pointer has to be renewed at
  // each show; playPassAnm and showShared work through it.
  _stars = stars->setPosition(0, -85)->setVisible(entry.open);
  _look->add(stars);

  addRewardBadge();
  showIndication(entry.focus);
}

void BattleCityCell::addBuilding(Color owner) {
  constexpr float widest = 176, widestOfAll = 230;
  auto building = look::standing(look::stronghold(kind(), owner));
  const bool great = kind() == look::Stronghold::Citadel || look::isAfloat(kind());
  // Wide pictures shrink to fit and narrow ones grow by 1.15 at most. A width of 220 gives 176 /
  // 220 = 0.8, or about 1.05 for a citadel or something afloat; a width of 100 would give 1.76 and
  // is held at 1.15.
  building->setScale(std::min(1.15f, (great ? widestOfAll : widest) / building->size().width));
  if (!_entry.open) building->setFilter({0.9f, 0.9f, 0.95f, true});
  if (look::isAfloat(kind()))
    building->run(forever(sequence({moveBy(1.5, {0, 5}), moveBy(1.5, {0, -5})})));
  _look->add(building);
}

void BattleCityCell::drawBuDui(Color owner) {
  const auto* row = battleCfg(id());
  // Fewer than two positions count as none.
  if (!row || row->buduiPos.size() < 2) return;
  for (const auto& [x, y] : row->buduiPos) {
    auto marker = icon("battle-tank", 38, owner);
    // Tanks left of the middle are mirrored, so the two sides face opposite ways.
    marker->setPosition(x, y)->setScale(x < 0 ? -1 : 1, 1);
    _look->add(marker);
  }
}

void BattleCityCell::addRewardBadge() {
  const auto* row = battleCfg(id());
  if (!row || (isBranch(row->id) && _entry.battle.isPass == 1)) return;  // it pays this only once
  // The second reward needs both limits to be set and reached. With kaifu_day 7 and level_limit
  // 20, level 19 still gets icon_id on day 7, and level 20 gets icon_id1.
  const bool later = row->icon_id1 != 0 && row->kaifu_day > 0 && row->level_limit > 0 &&
                     row->kaifu_day <= the<VipManager>().getOpenDays() &&
                     row->level_limit <= the<RoleManager>().getLevel();
  const auto itemId = later ? row->icon_id1 : row->icon_id;
  if (itemId <= 0) return;
  const Thing item = itemThing(itemId);
  auto badge = look::pill(
      {icon(item.icon, 24, item.color.value_or(getQualityColor3b(item.quality))),
       make<Label>(getLang(later ? row->icon_desc1 : row->icon_desc), look::bodyText(15))},
      28);
  // The stars of a closed battle are hidden, so its badge moves up into their place.
  badge->setPosition(0, _entry.open ? -116 : -88);
  _look->add(badge);
}

// Clears before it adds, so repeated calls don't pile up arrows. The arrow hangs on the cell and
// not on _ring, hence its removal by name.
void BattleCityCell::showIndication(bool shown) {
  _ring->removeChildren();
  if (auto* pointer = child("pointer")) pointer->remove();
  if (shown && id() != battleWithoutRing) addIndication();
}

void BattleCityCell::addIndication() {
  auto wave = make<Sprite>(look::siteRing());
  wave->setTint(palette::brass3);
  // The first two steps take no time and reset size and opacity; each round then grows to 1.4
  // while fading out over 1.1 seconds.
  wave->setName("ring")->run(
      forever(sequence({scaleTo(0, 1), fadeIn(0), together({scaleTo(1.1, 1.4f), fadeOut(1.1)})})));
  _ring->add(wave);
  auto pointer = put(icon("plain-arrow", 54, palette::amber), 118)->setName("pointer");
  pointer->run(forever(sequence(
      {eased(moveBy(0.45, {0, 16}), Ease::Out), eased(moveBy(0.45, {0, -16}), Ease::In)})));
  // A guide has an arrow of its own.
  const auto isGuided = [] { return the<GuideManager>().getCurGuideId() != GuideManager::none; };
  keepShowing(*pointer, isGuided, [=] { pointer->setVisible(!isGuided()); });
}

// Scales the holder and not the ring inside, whose own loop keeps changing its scale. `then` is
// called after 0.3 seconds, even for the battle that gets no ring.
void BattleCityCell::zoomIndication(std::function<void()> then) {
  showIndication(true);
  _ring->setScale(7)->run(sequence({eased(scaleTo(0.3, 1), Ease::In, 3), call(std::move(then))}));
}

// First turns every star dark, then lights the earned ones 0.3 seconds apart: for 2 stars, at 0
// and 0.3. The children of _stars must be sprites, as the cast is unchecked.
void BattleCityCell::playPassAnm(std::int32_t stars) {
  int at = 0;
  for (const auto& child : _stars->children()) {
    auto* star = static_cast<Sprite*>(child.get());
    star->setPicture(look::picture::star(starSide, false));
    if (at >= stars) continue;
    const auto light = [star] {
      star->setPicture(look::picture::star(starSide, true));
      the<AudioManager>().playAudio(starSound);
    };
    star->run(sequence({wait(0.3 * at++), call(light), scaleTo(0, 2.6f), scaleTo(0.2, 1)}), "lit");
  }
}

// Health takes the height of the stars, so they are hidden first. Either node may be null and is
// then left out.
void BattleCityCell::showShared(NodeRef chest, NodeRef health) {
  _stars->setVisible(false);
  if (chest) put(std::move(chest), 36, 2);
  if (health) put(std::move(health), -85, 2);
}

void BattleCityCell::showHelpItem(std::int32_t itemId) { put(itemIcon({itemId}, 60), 89, 2); }

void BattleCityCell::showFoggyIcon(std::int32_t stars,
                                   std::function<void(std::int32_t partId)> chosen) {
  constexpr Point places[mostStars] = {{-74, 104}, {0, 128}, {74, 104}};
  hideFoggyIcon();
  const auto* row = battleCfg(id());
  for (int i = 0; row && i < std::min(mostStars, int(row->ziguanqia_id.size())); ++i) {
    const auto* part = battleCfg(row->ziguanqia_id[std::size_t(i)]);
    // A part without a config row leaves its place empty; the following ones keep their own number
    // and position.
    if (!part) continue;
    auto button =
        foggyIcon(i + 1, foggyPart(*part, i + 1, stars), [chosen, id = part->id] { chosen(id); });
    button->setPosition(places[i]);
    _parts->add(button);
  }
  // The buttons are new, so the halo has to be placed again for the remembered part.
  selectFoggyIcon(_selectedPart);
}

// The id is remembered even if it has no button yet, and showFoggyIcon hands it back here after
// building them. Order -1 puts the halo behind the buttons.
void BattleCityCell::selectFoggyIcon(std::int32_t partId) {
  _selectedPart = partId;
  if (auto* former = _parts->child("selected")) former->remove();
  const auto* button = _parts->child("part" + std::to_string(partNumber(partId)));
  if (!button) return;
  auto halo = make<Sprite>(look::picture::roundButton(look::ButtonKind::Yellow, 78));
  halo->setName("selected")->setPosition(button->position());
  _parts->add(halo, -1);
}

}  // namespace kite
