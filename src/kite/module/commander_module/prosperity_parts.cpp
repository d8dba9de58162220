/*
 * Builds the rows that list a level's decorations, and the popup that sells lost prosperity back
 * for gold or gems. The popup opens with an empty column, and a repeating action on that column
 * asks the caller's `lost` ten times a second and refills it when the answer has changed. The
 * buttons therefore carry the prices of the latest reading, while the request they send names just
 * the currency and the map.
 */
#include "kite/module/commander_module/prosperity_parts.h"

#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/bag/item.h"
#include "look/scenery/buildings.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

namespace kite {

using namespace engine;

namespace {

NodeRef decoration(const ZhuangShiCfg& row) {
  const bool isOpen = row.lv <= role().fanRongLv;
  auto picture = make<Sprite>(look::buildingPicture(row.model, look::Grandeur::Small, {110, 76}));
  setGray(*picture, !isOpen);
  NodeRef state =
      look::button(getLang("decoration_place"),
                   [id = row.id] { the<CommanderManager>().square.reqPlayerDecorate(id); },
                   {.kind = look::ButtonKind::Blue, .width = 130});
  if (!isOpen) state = richText(getLang("fashion_locked"));
  // Tested last, so the mark of the placed decoration replaces the button or the locked text
  // chosen above.
  if (the<CommanderManager>().square.getDecoration() == row.id)
    state = richText(getLang("decoration_placed"), look::bodyText(18, COLOR_2));
  return look::listRow({picture, grow(richText(getLang(row.name), look::bodyText(19))), state},
                       look::picture::RowKind::Normal, 84);
}

constexpr auto recoveryPopup = "HuiFuProsperityAlert";

NodeRef recoveryOffers(const Recovery& lost, std::int32_t mapId,
                       const std::function<std::string()>& whyNot) {
  using Money = CommanderProsperity::Money;
  const auto offer = [&](const char* key, Money money, ItemCount price, look::ButtonKind kind) {
    // Copies what it needs, because the tap comes after this function has returned and the
    // references held by `offer` have ended.
    const auto repair = [=] {
      the<CommanderManager>().prosperity.reqProsperRecover(money, mapId);
      closePopup(recoveryPopup);
    };
    auto button = wideButton(key, {}, kind);
    setPrice(*button, price);
    // With no points lost, the button turns gray and keeps the empty action it was made with.
    if (lost.points > 0) return pressUnless(whyNot, button, repair);
    button->setGray(true);
    return button;
  };
  return sheet(
      {note(getLang(lost.isRuin ? "commander_10086" : "commander_10087", lost.points)),
       row({balance({GameDef::ITEM_GEM, GameDef::ITEM_GOLD})}),
       row({.gap = 12}, {offer("commander_10085", Money::Gold, {GameDef::ITEM_GOLD, lost.gold},
                               look::ButtonKind::Blue),
                         offer("commander_10084", Money::Gems, {GameDef::ITEM_GEM, lost.gems},
                               look::ButtonKind::Yellow)})});
}

}  // namespace

Nodes decorationsOf(std::int32_t level) {
  Nodes cells;
  // The level must match exactly: asking for 3 leaves out the rows of levels 1 and 2.
  for (const auto& row : config<ZhuangShiCfg>())
    if (row.lv == level) cells.push_back(decoration(row));
  // A level without decorations yields one line of text, so the caller never gets an empty list.
  if (cells.empty()) cells.push_back(richText(getLang("mail_1014")));
  return cells;
}

void showProsperityRecovery(const engine::Owner& owner, std::function<Recovery()> lost,
                            std::int32_t mapId, std::function<std::string()> whyNot) {
  auto room = column({.across = Align::Fill}, {});
  // The action runs on the room it refills. It holds a plain reference, since an owning one would
  // let the room keep itself alive.
  const auto follow = [&room = *room, lost = std::move(lost), mapId, whyNot = std::move(whyNot),
                       shown = std::optional<Recovery>()]() mutable {
    const Recovery now = lost();
    // `shown` is empty on the first pass, so the offers are built at least once. Afterwards equal
    // figures leave the buttons alone instead of replacing them ten times a second under the
    // player's finger.
    if (shown && sameFields(*shown, now)) return;
    shown = now;
    room.removeChildren();
    room.add(recoveryOffers(now, mapId, whyNot));
  };
  // The call stands before the wait, so the first filling does not lag by 0.1 s.
  room->run(forever(sequence({call(follow), wait(0.1)})));
  popup(owner, recoveryPopup,
        look::dialog(
            {.title = getLang("commander_10083"), .closed = [] { closePopup(recoveryPopup); }},
            room));
}

}  // namespace kite
