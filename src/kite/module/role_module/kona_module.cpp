/*
 * Shows the compensations that wait for the player, each with its rewards and a button to claim
 * them. A fixed table ties a notice to its texts and its claim, while the amounts come from the
 * RoleManager's map. A claim changes nothing on the screen itself: UPDATE_KONA_ICON makes
 * doRefresh build the list again from that map.
 */
#include "kite/event/role/kona.h"
#include "kite/event/role/role.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/ui_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

std::vector<ItemCount> itemsOf(const std::vector<KeyInt64>& amounts) {
  std::vector<ItemCount> items;
  for (const auto& [id, amount] : amounts) items.push_back({std::int32_t(id), amount});
  return items;
}

struct KonaOffer {
  Notice notice;
  const char *title, *text, *button;
  // A plain function pointer, so a claim can capture nothing and fetches its manager when it is
  // pressed.
  void (*take)();
};
// The order here is the order on the screen.
constexpr KonaOffer offers[] = {
    {Notice::KONA_REPAIR, "kona_repair", "kona_repair_text", "kona_repair_button",
     [] { the<ArmoryManager>().reqGetInjuredPayback(); }},
    {Notice::KONA_RUIN_PAY_BACK, "kona_absence", "kona_absence_text", "kona_absence_button",
     [] {
       auto& player = the<RoleManager>();
       // The rewards are copied before the claim, so they can still be shown whatever the claim
       // does to the manager's list.
       const auto items = itemsOf(player.getOfflinePayback());
       player.reqReceiveOfflinePayback();
       // The offer stays if the claim could not be sent.
       if (!player.getKonaInfo().contains(Notice::KONA_RUIN_PAY_BACK)) showGain(items);
     }},
};

// Lists the offers that wait, and closes when the last one has been taken.
class KonaModule final : public DialogModule {
  void registerAll() override { refreshOn<EventName::UPDATE_KONA_ICON>(); }
  void outsideClick() override { close(); }
  NodeRef initUI() override {
    setTitle(getLang("kona_title"));
    return _offers;
  }
  void doLoad() override {
    DialogModule::doLoad();
    showObjListAction(_offers->children(), {.vdirection = Entrance::Up, .moveValue = 20});
  }
  // Goes through the table and not the map, so a waiting notice without an entry in `offers` is
  // not shown. If nothing else waits, the dialog closes, also when it has just been opened.
  void doRefresh() override {
    _offers->removeChildren();
    const auto& waiting = the<RoleManager>().getKonaInfo();
    for (const auto& offer : offers) {
      if (const auto found = waiting.find(offer.notice); found != waiting.end())
        _offers->add(offerPart(offer, found->second));
    }
    if (_offers->children().empty()) close();
  }

  static NodeRef offerPart(const KonaOffer& offer, const std::vector<KeyInt64>& amounts) {
    return section({look::sectionHead(getLang(offer.title)), note(getLang(offer.text)),
                    scrollBeyond(230, row({rewards(itemsOf(amounts), {.columns = 5})})),
                    row({wideButton(offer.button, offer.take, look::ButtonKind::Green)})},
                   14);
  }

  // Lives as long as the module: initUI hands it out once, and a refresh exchanges its children.
  const BoxRef _offers = column({.gap = 24, .padding = 20, .across = Align::Fill}, {});
};
const ModuleRow<KonaModule, KonaMod> table;

}  // namespace
}  // namespace kite
