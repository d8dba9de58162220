/*
 * Draws one button per channel and reports taps by tab id. The buttons are kept between calls, so
 * the frequent case, a changed unread count, touches just the badge texts. Badges are matched to
 * channels by position, so both lists must keep the same order and length.
 */
#include "kite/module/chat_module/channel_bar.h"

#include "look/chat.h"
#include "look/icons.h"

namespace kite {

using namespace engine;

ChannelBar::ChannelBar(std::function<void(std::int32_t)> tapped)
    : Box(Flow::Stack, {.height = 94}, {}),
      _tapped(std::move(tapped)),
      _buttons(row({.gap = 4, .padding = {4, 0, 4, 6}, .across = Align::Fill}, {})) {
  add(grow(make<Fill>(Size{}, look::palette::ink)));
  add(grow(_buttons));
}

void ChannelBar::show(const std::vector<Channel>& channels) {
  constexpr int mostCounted = 99;
  decltype(_shown) wanted;
  for (const auto& channel : channels) wanted.emplace_back(channel.tabId, channel.isChosen);
  // The old value is compared with the new one, so a change of tab, order or choice rebuilds the
  // row, and clearing the badges keeps their positions equal to those of the channels.
  if (std::exchange(_shown, wanted) != wanted) {
    _buttons->removeChildren();
    _badges.clear();
    for (const auto& channel : channels) _buttons->add(grow(buttonOf(channel)));
  }
  for (std::size_t at = 0; at < channels.size(); ++at) {
    const int count = channels[at].unread;
    // 120 unread gives "99+", 7 gives "7", and 0 gives an empty text.
    _badges[at]->setText(count > mostCounted ? "99+" : count > 0 ? grouped(count) : "");
  }
}

NodeRef ChannelBar::buttonOf(const Channel& channel) {
  const look::IconStyle lit{{look::palette::onBrass}, 0, 0}, plain{look::brassShades, 1.4f, 2};
  auto icon = make<Sprite>(look::icon(channel.icon, 44, channel.isChosen ? lit : plain));
  auto badge = _badges.emplace_back(make<look::Badge>());
  badge->setName("unread" + std::to_string(channel.tabId))->setPosition(54, 38);
  icon->add(badge);
  auto name = make<Label>(channel.name,
                          channel.isChosen ? look::brassText(18) : look::bodyText(18, COLOR_7));
  auto button =
      stack({}, {channel.isChosen ? grow(make<look::Plate>(look::chat::chosenChannel())) : nullptr,
                 column({.gap = 2}, {icon, name})});
  onTap(*button, [this, tabId = channel.tabId] { _tapped(tabId); });
  return button;
}

}  // namespace kite
