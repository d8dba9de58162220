/*
 * Builds the bar once in the constructor and afterwards only changes its contents. addResources
 * and addPlayer create the nodes and keep plain pointers to those that change, while the parents
 * own them. show() then writes a Role into them, and has to be called before the bar says
 * anything, since labels start empty and the portrait has no picture. Taps are tied to windows
 * during building, through wayInto, so show() doesn't touch them.
 */
#include "kite/module/main_module/player_bar.h"

#include "kite/core/number.h"
#include "kite/kit/parts/honors.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/module/main_module/way_in.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/looks.h"
#include "look/hud.h"
#include "look/scenery/officer.h"

namespace kite {

using namespace engine;

namespace {

constexpr Size whole{640, 116};

// Puts the middle of a node's left edge on a point that counts from the upper left corner.
template <class T>
T* lay(Node& parent, Ref<T> node, Point at) {
  // The layout is written with y growing downwards, while nodes count from below, so y is turned
  // round here: a point at 53 from the top lands at 116 - 53 = 63. The pointer returned stays good
  // as long as the parent keeps the node.
  node->setAnchor(0, 0.5f)->setPosition(at.x, whole.height - at.y);
  parent.add(node);
  return node.get();
}

}  // namespace

PlayerBar::PlayerBar() : Node(whole) {
  auto ground = make<Sprite>(look::hud::topBar());
  ground->setAnchor(0, 1)->setPosition(0, whole.height);
  ground->listen({});
  add(ground);
  addResources();
  addPlayer();
}

void PlayerBar::addResources() {
  struct Row {
    std::int32_t itemId;
    const char* source;  // the window where more of it can be had
  };
  using namespace GameDef;
  constexpr Row rows[] = {{ITEM_GOLD, "RechargeMod"}, {ITEM_GEM, "BagMod"},
                          {ITEM_IRON, "BagMod"},      {ITEM_PETROLEUM, "BagMod"},
                          {ITEM_COPPER, "BagMod"},    {ITEM_SILICON, "BagMod"}};
  // Six columns of 88.5 after a start at 104 end at 635, just inside the width of 640. A further
  // resource needs a smaller step.
  constexpr float left = 104, step = 88.5f, middle = 22, iconSize = 26;
  constexpr Size whereTapsCount{step, 48};  // from the edge of the screen
  float x = left;
  for (const Row& row : rows) {
    auto area = make<Node>(whereTapsCount);
    // Inside the area y counts from its lower edge: 48 - 22 = 26 puts icon and number at the same
    // height as the dividing line, 22 below the top of the bar.
    const float inArea = whereTapsCount.height - middle;
    if (x > left) {
      auto line = make<Fill>(Size{1, 26}, look::palette::steel4.fade(0.45));
      lay(*this, line, {x - 1, middle});
    }
    const Thing thing = itemThing(row.itemId);
    auto icon = make<Sprite>(look::icon(
        thing.icon, iconSize, {look::shades(thing.color.value_or(look::palette::ice)), 1.4f, 2}));
    icon->setAnchor(0, 0.5f)->setPosition(1, inArea);
    area->add(icon);
    auto counter = make<look::Counter>(look::bodyText(17), formatNumber, step - iconSize - 8);
    counter->setAnchor(0, 0.5f)->setPosition(iconSize + 3, inArea);
    area->add(counter);
    lay(*this, area, {x, whereTapsCount.height / 2});
    wayInto(*area, row.source);
    // Keeps which field of Role belongs to which counter, so that show() can fill them in one
    // loop. The result of resourceItem is used unchecked: an id added to the rows must be one it
    // knows.
    _resources.push_back({resourceItem(row.itemId)->attribute, counter.get()});
    x += step;
  }
}

void PlayerBar::addPlayer() {
  constexpr float upper = 66, lower = 85, middle = 75;
  auto ground = lay(*this, make<look::Plate>(look::hud::nameGround({262, 44})), {92, middle});
  ground->setName("totalPower");
  wayInto(*ground, "PowerUpMod");
  _name = lay(*this, make<Label>("", look::bodyText(17)), {112, upper});
  lay(*this, make<Sprite>(look::icon("power-lightning", 20, {look::brassShades, 0, 2})),
      {110, lower});
  auto powerStyle = look::titleText(19);
  powerStyle.edge = TextStyle::Edge::Shadow;
  powerStyle.edgeColor = look::palette::shadow.fade(0.7);
  // The number may be 118 wide: from 131 it ends at 249, just before the VIP tag, which starts at
  // 244 + 8 = 252.
  _power = lay(*this, make<look::Counter>(powerStyle, grouped, 118), {131, lower});

  auto vip = make<look::Plate>(look::hud::vipTag());
  auto vipText = make<Label>("", look::brassText(20));
  vipText->setPosition(vip->size().width / 2, vip->size().height / 2);
  vip->add(vipText);
  _vip = vipText.get();
  // The whole end of the name's ground belongs to it.
  auto aroundVip = lay(*this, make<Node>(Size{112, 54}), {244, middle});
  vip->setAnchor(0, 0.5f)->setPosition(8, aroundVip->size().height / 2);
  aroundVip->add(vip);
  wayInto(*aroundVip, "VipMod");
  auto packages = dotOf("VipMod");
  packages->setPosition(vip->size().width - 4, vip->size().height - 2);
  vip->add(packages);

  // Starts without a picture; show() supplies it along with the first head.
  auto portrait = make<Sprite>(nullptr);
  portrait->setName("portrait");
  _portrait = lay(*this, portrait, {6, 53});
  auto tag = make<look::Plate>(look::hud::levelTag());
  auto level = make<Label>("", look::bodyText(15, look::palette::brass1));
  level->setPosition(tag->size().width / 2, tag->size().height / 2);
  tag->add(level);
  _level = level.get();
  lay(*this, tag, {20, 102});
  wayInto(*portrait, "CommanderMod");
  lay(*this, dotOf("CommanderMod"), {84, 13});
}

void PlayerBar::show(const Role& role, std::int64_t level) {
  for (const auto& [amount, counter] : _resources) counter->setValue(role.*amount);
  // The style is fitted to the new name before the text is set, so a long name shrinks to 134 and
  // ends at 112 + 134 = 246, short of the VIP tag.
  _name->setStyle(
      look::fitted(role.jueSeMing, look::bodyText(17, nameFrameColor(int(role.mingZiKuang))), 134));
  _name->setText(role.jueSeMing);
  _power->setValue(role.zhanDouLi);
  _level->setText(getLang("main_level", level));
  _vip->setText(getLang("main_vip", role.vip));
  // The portrait is made anew only when the head has changed. _head starts at -1, so the first
  // call with an ordinary head number sets the picture.
  if (std::exchange(_head, role.touXiang) != role.touXiang) {
    _portrait->setPicture(look::officerPortrait(headPicture(int(role.touXiang)), 5, {92, 96}));
  }
  // Leaves early if the title is the same, so anything that must be updated on each call belongs
  // above this line. After the exchange _title already holds the new value. Going from one title
  // to another removes the old mark first; if titleIcon gives none, _titleMark stays empty and the
  // next change has nothing to remove.
  if (std::exchange(_title, role.chengHao) == role.chengHao) return;
  if (_titleMark) _titleMark->remove();
  _titleMark = titleIcon(int(_title), TitleSize::Compact, 26);
  if (!_titleMark) return;
  _titleMark->setSize(_titleMark->wantedSize(26));
  _titleMark->setPosition(14, 82);
  _portrait->add(_titleMark);
}

}  // namespace kite
