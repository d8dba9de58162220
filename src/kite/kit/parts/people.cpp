/*
 * Draws players as heads, names and whole list rows, and offers a popup to pick one of them.
 * personRow() joins playerHead() and personName(), and personPicker() fills its list with such
 * rows. Both head and name first draw what the given looks tell. Where these hold no title or no
 * name frame, whenHonored() adds it later to the node that is already on show.
 */
#include "kite/kit/parts/people.h"

#include "kite/kit/parts/honors.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/screen/player_card.h"
#include "kite/kit/screen/popup.h"
#include "kite/rule/role/ids.h"
#include "kite/rule/role/looks.h"
#include "look/scenery/officer.h"

namespace kite {

using namespace engine;

// Null if the id has no worn piece; callers take that as nothing to draw. The tint follows
// picture_id, which is used as the quality here.
static NodeRef piecePicture(std::int32_t id, float side) {
  const auto* piece = wornPiece(id);
  if (!piece) return nullptr;
  const auto shades = look::shades(look::qualityColors(piece->picture_id).mid);
  return make<Sprite>(look::icon(piece->icon, side, {shades, 1, 1}));
}

NodeRef getGuaJianSprite(std::int32_t pendant, float side, std::string corpsTitleName) {
  const auto* row = config<TouXiangCfg>().find(pendant);
  // A pendant without a row of its own is tried as a corps title, the only case that uses the
  // corps name.
  if (!row) return corpsTitleIcon(pendant, corpsTitleName, side);
  if (isChengHaoOfGuaJian(pendant)) return titleIcon(row->chenghaoID, TitleSize::Full, side);
  return piecePicture(pendant, side);
}

NodeRef playerHead(const Looks& looks, float side, std::int64_t playerId) {
  constexpr int plainFrame = 3;
  auto head = make<Sprite>(look::officerPortrait(
      headPicture(looks.head), framePicture(looks.frame).value_or(plainFrame), {side, side}));
  // Size and place are shares of the side, from the bottom left corner.
  const auto wear = [&](std::int32_t id, float size, Point at) {
    // With a side of 80 the cap is 38.4 in size and is placed at (40, 64).
    auto picture = piecePicture(id, side * size);
    if (!picture) return;
    picture->setPosition(at * side);
    head->add(std::move(picture));
  };
  wear(looks.glasses, 0.36f, {0.5f, 0.55f});
  wear(looks.cap, 0.48f, {0.5f, 0.8f});
  wear(looks.pendant, 0.36f, {0.84f, 0.16f});
  // A side of 80 gives 24, while a side of 60 would give 18 and is held at 20.
  const float titleHeight = std::max(20.f, side * 0.3f);
  // Tells whether there was a title to wear, so that the tries below can be chained. It refers to
  // the head without owning it, as the late call is run by the head itself.
  const auto wearTitle = [side, &head = *head](NodeRef title) {
    if (!title) return false;
    title->setSize(title->wantedSize(side));
    title->setPosition(Point{0.16f, 0.16f} * side);
    head.add(std::move(title));
    return true;
  };
  // A title that is worn as a pendant goes before the one on show.
  const auto* pendant = config<TouXiangCfg>().find(looks.pendant);
  const auto titleId = pendant && pendant->chenghaoID > 0 ? pendant->chenghaoID : looks.title;
  // The first icon found wins: a corps title in the pendant's place, then titleId. The server's
  // answer is used only if both give nothing.
  if (!wearTitle(corpsTitleIcon(looks.pendant, "", titleHeight)) &&
      !wearTitle(titleIcon(titleId, TitleSize::Compact, titleHeight))) {
    whenHonored(*head, playerId, [=](const PlayerHonors& honors) {
      wearTitle(titleIcon(honors.title, TitleSize::Compact, titleHeight));
    });
  }
  if (isPlayerId(playerId)) onTap(*head, [playerId] { lookAtPlayer(playerId); });
  head->setName("playerHead");
  return head;
}

NodeRef personName(const PersonInfo& person, float size) {
  NodeRef level, vip;
  if (person.level > 0)
    level = make<Label>(getLang("people_level", person.level), look::bodyText(16, COLOR_7));
  if (person.vip > 0) vip = make<Label>(getLang("people_vip", person.vip), look::titleText(16));
  const TextStyle style = look::fitted(person.name, look::bodyText(size), 220);
  auto name = row({framedName(person.name, person.looks.nameFrame, style)});
  if (person.looks.nameFrame == 0) {
    // The name is copied because `person` may be gone when the answer comes. Only the inner row is
    // refilled, so level and VIP level stay as they are.
    whenHonored(*name, person.id, [=, &place = *name, text = person.name](auto& honors) {
      place.removeChildren();
      place.add(framedName(text, honors.nameFrame, style));
    });
  }
  return row({.gap = 10, .along = Align::Start}, {name, level, vip});
}

NodeRef personRow(const PersonInfo& person, std::vector<NodeRef> right) {
  TextStyle style = look::quietText();
  style.lines = 2;
  NodeRef text;
  if (!person.text.empty()) text = make<Label>(person.text, style);
  return look::listRow(
      {playerHead(person.looks, look::measure::itemInRow, person.id),
       grow(column({.gap = 5, .across = Align::Start}, {personName(person), text})),
       row({.gap = 8}, std::move(right))});
}

void personPicker(const engine::Owner& owner, PersonPicker picker) {
  static const std::string name = "PersonPicker";
  const auto line = [label = getLang(picker.button),
                     chosen = std::move(picker.chosen)](const PersonInfo& person) {
    const auto choose = [chosen, person] {
      closePopup(name);
      chosen(person);
    };
    return personRow(person, {look::button(label, choose, {.width = 130})});
  };
  auto list = make<List<PersonInfo>>(ListStyle{.gap = 8, .padding = 14}, line);
  list->setPlaceholder(make<Label>(getLang(picker.none), look::quietText()));
  // One player still gets the height of 2 rows, and 8 players get 5.5. The count has to be read
  // before the next line moves the players into the list.
  const float rows = std::clamp(float(picker.people.size()), 2.f, 5.5f);
  list->show(std::move(picker.people));
  auto room =
      column({.across = Align::Fill, .height = rows * (look::measure::row + 8) + 20}, {grow(list)});
  popup(owner, name,
        look::dialog({.title = getLang(picker.title), .closed = [] { closePopup(name); }}, room));
}

NodeRef moreRow(std::function<void()> tapped, float height, const std::string& key) {
  auto button =
      look::button(getLang(key), std::move(tapped), {.kind = look::ButtonKind::Blue, .width = 240});
  button->guard(0.5);
  return row({.height = height}, {button});
}

}  // namespace kite
