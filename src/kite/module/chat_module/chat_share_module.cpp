// Sharing the player's own things from the chat: the list of kinds, and the chooser of each.
#include "kite/kit/edition.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/chat_module/chat_entries.h"
#include "kite/module/chat_module/share_offers.h"
#include "kite/module/dialog_module.h"
#include "kite/module/share_chooser.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

using namespace engine;

// Shared by showShareList() and openChooser(), so that either can close the popup by its name.
constexpr auto listName = "ChatShareListPanel";

// What is shared from the sheet that a tap on the offer opens.
ShareOffer inFull(ShareOffer offer) {
  // Only the payload is exchanged. An offer without a fuller one is shared from the sheet just as
  // it is from the row.
  if (offer.fullPayload) offer.payload = offer.fullPayload;
  return offer;
}

// An offer carries either a payload, whose comment is expanded into markup, or markup that is
// ready to use.
std::string spanOf(const ShareOffer& offer) {
  return offer.payload ? expandShareComment(offer.payload().comment()) : offer.markup;
}

class ChatShareModule final : public DialogModule {
  // An unknown type falls back to the first chooser, so the list of choosers must not be empty.
  // The result is a reference into that list.
  const ShareChooser& chooser() const {
    const auto& all = shareChoosers();
    const auto found = std::ranges::find(all, loadData<ChatShareMod>().type, &ShareChooser::type);
    return found == all.end() ? all.front() : *found;
  }

  NodeRef initUI() override {
    setTitle(getLang(chooser().title));
    _list->setPlaceholder(make<Label>(getLang(chooser().none), look::quietText()));
    // Tabs count from 1. A chooser without tabs has its offers under 1.
    const auto show = [this](int tab) { _list->show(chooser().offers(tab), Rows::From::Top); };
    Ref<look::Tabs> parts;
    if (chooser().type == GameDef::CHAT_SHARE_6) {
      std::vector<std::string> names;
      for (int part = 1; part <= bodyParts; ++part)
        names.push_back(the<CommanderEquipManager>().getPartName(part));
      parts = look::tabs(names, show, {.columns = 3});
      // Selecting the first tab runs show(1), which the other branch has to call itself.
      parts->setSelectedIndex(1);
    } else {
      show(1);
    }
    // Without tabs the height follows the number of offers within limits: none still gets 2 rows,
    // which leaves room for the placeholder, 4 get 4, and 10 get 6.5 and scroll.
    const float rows = parts ? 6 : std::clamp(float(_list->count()), 2.f, 6.5f);
    return column({.gap = 10,
                   .padding = 16,
                   .across = Align::Fill,
                   .height = rows * (look::measure::row + 8) + 24},
                  {parts, grow(_list)});
  }

  void showDetails(const ShareOffer& offer) {
    const auto full = inFull(offer);
    // Opens whatever a tap on the same link in a chat would open, with a share action added that
    // sends the full version.
    chatInfoLinkto(spanOf(full), {.share = guard([this, full] { share(full); })});
  }

  NodeRef offerRow(const ShareOffer& offer) {
    return infoRow(
        {.left = offer.picture(),
         .title = offer.name,
         .text = offer.text,
         .right =
             look::button(getLang("common_10024"), [this, offer] { share(offer); }, {.width = 120}),
         .tapped = offer.details ? offer.details : [this, offer] { showDetails(offer); }});
  }

  void share(const ShareOffer& offer) {
    auto& player = the<RoleManager>();
    if (player.getLevel() < shareLevel) return showTip("common_lv_share", shareLevel);
    const auto& asked = loadData<ChatShareMod>();
    // A post takes the text through an event instead of a chat message, so neither the cooldown
    // check nor the saved share time applies to it.
    if (asked.isForPost) {
      dispatchEvent(EventName::REPORT_SEND_MSG{
          spanOf(offer), isAbroad() && offer.payload ? offer.payload().comment() : ""});
      return close();
    }
    const auto channel = ShareTo(asked.data.channel);
    if (!player.canShare(chooser().cooldownKind, channel)) return;
    // Payloads go through the share manager, while bare markup is sent as an ordinary chat
    // message.
    const bool isSent = offer.payload ? ShareManager::send(offer.payload(), asked.data)
                                      : the<ChatManager>().sendWordMsg({asked.data, offer.markup});
    if (!isSent) return;
    // Saved only after a successful send, so a failed one does not start the cooldown, and the
    // chooser stays open for another try.
    player.saveShareTime(chooser().cooldownKind, channel);
    showTip("mail_1060");
    close();
  }

  const Ref<List<ShareOffer>> _list = make<List<ShareOffer>>(
      ListStyle{.gap = 8}, [this](const ShareOffer& offer) { return offerRow(offer); });
};
const ModuleRow<ChatShareModule, ChatShareMod> shareRow;

void onShareClick(const ChatTarget& shown) {
  if (const auto [isAllowed, level] = the<RoleManager>().checkChatOrMail(); !isAllowed)
    return showTip("common_lv_share", std::max<int>(level, shareLevel));
  showShareList(*the<ModuleManager>().getModule("ChatMod"), {.data = shown});
}

const ChatButtonEntry shareButton{
    {.name = "common_10024", .icon = "share", .order = 10, .pressed = onShareClick}};

}  // namespace

static bool hasAny(const ShareChooser& chooser) {
  // Without a test of its own a chooser is judged by the offers of its first tab, which are built
  // just for this.
  return chooser.hasAny ? chooser.hasAny() : !chooser.offers(1).empty();
}

// After a refusal the list stays open.
void openChooser(const ShareChooser& chooser, ChatShareMod share) {
  // Both refusals come before closePopup(), which is what keeps the list open.
  if (!hasAny(chooser)) return showTip(chooser.none);
  if (chooser.type == GameDef::CHAT_SHARE_5 && isKuaFuTab(share.data.channel))
    return showTip("cityBattle_1122");
  share.type = chooser.type;
  closePopup(listName);
  open(std::move(share));
}

void showShareList(const engine::Owner& owner, ChatShareMod share) {
  Nodes buttons;
  for (const auto& chooser : shareChoosers()) {
    auto button = wideButton(
        chooser.title, [&chooser, share] { openChooser(chooser, share); }, look::ButtonKind::Blue,
        250);
    // A gray button can still be pressed, and openChooser() then tells why there is nothing to
    // share.
    button->setGrayLook(!hasAny(chooser));
    buttons.push_back(row({button}));
  }
  popup(owner, listName,
        look::dialog({.title = getLang("mail_title_share"),
                      .width = 580,
                      .closed = [] { closePopup(listName); }},
                     sheet({inColumns(std::move(buttons), 2)})));
}

}  // namespace kite
