#pragma once
#include "engine/sprite.h"
#include "look/texts.h"
#include "look/widgets/plate.h"

namespace look {

// A thing the player owns or may win: its icon in a frame of its quality, with its count.
class ItemFrame : public engine::Node {
 public:
  explicit ItemFrame(float side = measure::itemInRow);

  void setQuality(int quality);
  // A drawn icon, in a color of its own or in those of the quality.
  void setIcon(std::string name, std::optional<Color> color = {});
  void setPicture(engine::PictureRef picture);  // any other picture
  void setCount(std::string text);              // bottom right
  void setLevel(std::string text);              // top left
  void setRibbon(std::string text);             // above the top left corner: "NEW"
  void setSelected(bool selected);
  // Apart, because either may be faded or gray by itself.
  engine::Node& ground() { return *_ground; }
  engine::Node& icon() { return *_icon; }

  void layout() override;

 private:
  void write(Label*& label, std::string text);

  int _quality = 1;
  std::string _iconName;
  std::optional<Color> _iconColor;
  engine::PictureRef _picture;
  Plate *_ground, *_ribbon = nullptr, *_selection = nullptr;
  engine::Sprite* _icon;
  Label *_count = nullptr, *_level = nullptr, *_ribbonText = nullptr;
};

engine::Ref<ItemFrame> item(int quality, std::string icon, std::string count = {},
                            float side = measure::itemInRow);

// A place that can be filled.
engine::Ref<ItemFrame> freePlace(float side = measure::itemInRow);

// Lit stars followed by dark ones.
engine::NodeRef stars(int lit, int all, float size = 36);

}  // namespace look
