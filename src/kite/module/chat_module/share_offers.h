#pragma once
#include "engine/node.h"
#include "kite/manager/chat/share_manager.h"

// The player's own things as the share choosers list them.
namespace kite {

struct ShareOffer {
  std::function<engine::NodeRef()> picture;
  std::string name, text;  // with color codes
  std::function<SharePayload()> payload = {};
  std::function<SharePayload()> fullPayload = {};  // shared from its sheet; absent: the same
  std::string markup = {};                         // of things that have no payload
  std::function<void()> details = {};              // absent: the row shows what its link would
};

struct ShareChooser {
  std::int32_t type;  // ChatShareKind
  // Text keys: its name, a short one for narrow buttons, and what to say when there is nothing.
  std::string title, shortTitle, none;
  int cooldownKind;
  // Equipment has a tab for each part of the body; the others ignore the number.
  std::function<std::vector<ShareOffer>(int tab)> offers;
  std::function<bool()> hasAny = {};  // absent: some tab has offers
};
const std::vector<ShareChooser>& shareChoosers();
// Opens the chooser with this load data, or says that there is nothing of its kind to share.
void openChooser(const ShareChooser& chooser, ChatShareMod share);

}  // namespace kite
