#pragma once
#include "engine/box.h"
#include "look/widgets/badge.h"

namespace kite {

// The row of channels at the foot of the chat window.
class ChannelBar final : public engine::Box {
 public:
  struct Channel {
    std::int32_t tabId;
    std::string name, icon;
    bool isChosen;
    int unread;
  };

  explicit ChannelBar(std::function<void(std::int32_t tabId)> tapped);
  // Makes the buttons anew only if more than their counts has changed.
  void show(const std::vector<Channel>& channels);

 private:
  engine::NodeRef buttonOf(const Channel& channel);

  const std::function<void(std::int32_t)> _tapped;
  const engine::BoxRef _buttons;
  std::vector<std::pair<std::int32_t, bool>> _shown;
  std::vector<engine::Ref<look::Badge>> _badges;
};

}  // namespace kite
