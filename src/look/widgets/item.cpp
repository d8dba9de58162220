/*
 * Shows an icon or picture in a frame colored by quality, with optional count, level, ribbon and
 * selection. The setters mostly store what they get and ask for a layout, and layout alone picks
 * pictures, sizes and places from the frame's side. Labels, ribbon and selection are made on first
 * use, so layout checks their pointers before it touches them.
 */
#include "look/widgets/item.h"

#include "look/formation.h"

namespace look {

using namespace engine;

ItemFrame::ItemFrame(float side) : Node({side, side}) {
  auto ground = make<Plate>(nullptr, Size{side, side});
  auto icon = make<Sprite>();
  add(_ground = ground.get());
  add(_icon = icon.get());
}

void ItemFrame::setQuality(int quality) {
  _quality = quality;
  askLayout();
}

void ItemFrame::setIcon(std::string name, std::optional<Color> color) {
  _iconColor = color;
  _iconName = std::move(name);
  // Layout prefers a picture to a name, so the old one has to go before the named icon can show.
  // In turn, setPicture leaves the name in place, since the picture wins anyway.
  _picture = nullptr;
  askLayout();
}

void ItemFrame::setPicture(PictureRef picture) {
  _picture = std::move(picture);
  askLayout();
}

void ItemFrame::write(Label*& label, std::string text) {
  // The reference is to the member of the caller, so the label made here is found there the next
  // time.
  if (!label) {
    auto made = make<Label>("");
    add(label = made.get(), 1);
  }
  label->setText(std::move(text));
  askLayout();
}

void ItemFrame::setCount(std::string text) { write(_count, std::move(text)); }
void ItemFrame::setLevel(std::string text) { write(_level, std::move(text)); }

void ItemFrame::setRibbon(std::string text) {
  if (!_ribbon) add(_ribbon = make<Plate>(picture::ribbon()).get(), 1);
  _ribbon->setVisible(!text.empty());
  write(_ribbonText, std::move(text));
}

void ItemFrame::setSelected(bool selected) {
  if (!_selection) add(_selection = make<Plate>().get());
  _selection->setVisible(selected);
  askLayout();
}

void ItemFrame::layout() {
  float side = size().width, middle = side / 2, rim = std::max(3.f, side * 0.045f);
  Point centre{middle, middle};
  _ground->wear(picture::itemFrame(_quality, side));
  _ground->setSize(size());
  _ground->setPosition(centre);

  QualityColors colors = qualityColors(_quality);
  bool counted = _count && !_count->text().empty();
  // An icon in a color of its own gets more of the frame: at a side of 100 it is 76 wide, and 66
  // in the colors of the quality.
  float iconSide = std::round(side * (_iconColor ? 0.76f : 0.66f));
  if (_picture)
    _icon->setPictureKeepSize(_picture);
  else if (_iconColor)
    _icon->setPictureKeepSize(look::icon(_iconName, iconSide, {shades(*_iconColor), 1.3f, 2}));
  else if (!_iconName.empty())
    _icon->setPictureKeepSize(
        look::icon(_iconName, iconSide,
                   {{lighter(colors.light, 0.5), colors.light, mix(colors.light, colors.mid, 0.45)},
                    0,
                    std::max(1.5f, side * 0.03f)}));
  // A picture that was painted for this frame keeps its size.
  if (_picture && _picture->size.width <= side && _picture->size.width == _picture->size.height)
    iconSide = std::max(iconSide, _picture->size.width);
  _icon->setSize({iconSide, iconSide});
  _icon->setPosition(middle, counted ? side * 0.54f : middle);

  if (_count) {
    constexpr std::string_view times = "×";
    // The upper bound grows with large frames. At a side of 200, 30 percent would be 60, which is
    // held to 40 or to type::body if that is more.
    const float size = std::clamp(side * 0.3f, type::smallest, std::max(type::body, side * 0.2f));
    // At a side of 100 the rim is 4.5, which leaves 87 for the count.
    const float room = side - 2 * rim - 4;
    // Where room is short, the sign goes before the letters shrink.
    if (const auto text = _count->text();
        text.starts_with(times) && engine::textWidth(text, size) > room)
      _count->setText(text.substr(times.size()));
    _count->setStyle(fitted(_count->text(), outlinedText(size), room));
    _count->setAnchor(1, 0.5f)->setPosition(side - rim - 4, rim + size * 0.52f);
  }
  if (_level) {
    float size = std::max(type::smallest, side * 0.17f);
    _level->setStyle(outlinedText(size, palette::brass3));
    _level->setAnchor(0, 0.5f)->setPosition(rim + 4, side - rim - size * 0.62f);
  }
  // setRibbon makes the plate and its text in one call, so the text exists whenever the plate
  // does.
  if (_ribbon) {
    _ribbonText->setStyle(bodyText(type::smallest, palette::white));
    _ribbonText->setAnchor(0, 0.5f)->setPosition(1, side - 6);
    // The plate starts at -4 and its text at 1, so the 14 added here are 5 before the letters and
    // 9 after them.
    _ribbon->setSize({_ribbonText->textWidth() + 14, 20});
    _ribbon->setAnchor(0, 0.5f)->setPosition(-4, side - 6);
  }
  if (_selection) {
    _selection->wear(picture::itemSelection(side));
    _selection->setSize(size());
    _selection->setPosition(centre);
  }
}

Ref<ItemFrame> item(int quality, std::string icon, std::string count, float side) {
  auto made = make<ItemFrame>(side);
  made->setQuality(quality);
  made->setIcon(std::move(icon));
  made->setCount(std::move(count));
  return made;
}

Ref<ItemFrame> freePlace(float side) {
  auto made = make<ItemFrame>(side);
  made->setPicture(formation::addSign(std::round(side * 0.66f)));
  return made;
}

NodeRef stars(int lit, int all, float size) {
  auto line = make<Node>(Size{size * float(all), size});
  for (int i = 0; i < all; ++i) {
    auto star = make<Sprite>(picture::star(size, i < lit));
    // Each star stands in the middle of its own square: at size 36 the third one is centred at 90.
    star->setPosition(size * (float(i) + 0.5f), size / 2);
    line->add(star);
  }
  return line;
}

}  // namespace look
