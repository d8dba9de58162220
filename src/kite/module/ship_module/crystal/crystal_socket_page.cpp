/*
 * Shows the sockets of a formation's positions and lets the player fill, empty and unlock them.
 * The page draws the position cards, the sockets of the chosen position and the properties they
 * add up to. A tap on a socket opens a popup with either a list of crystals or the terms for
 * unlocking. Its buttons send a request through the crystal manager and close the popup; what is
 * drawn comes from the manager and the bag, not from the request. The chosen position is the
 * page's own state.
 */
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/ship/yuan_jing_factory_manager.h"
#include "kite/module/node_page.h"
#include "kite/module/ship_module/crystal/crystal_pages.h"
#include "kite/module/step_window.h"
#include "look/formation.h"
#include "look/widgets/plate.h"

namespace kite {
namespace {

using namespace engine;
using Crystals = YuanJingFactoryManager;

// The popup is opened under this name, and the sheets' buttons close it by the same name without
// needing a handle to it.
constexpr auto socketPopup = "CrystalSocket";

Crystals& crystals() { return the<Crystals>(); }

// Checks for a crystal first, then for an open socket; what remains is drawn as a faint padlock.
// Used large in the socket cells and small on the position cards.
NodeRef socketIcon(CrystalSocket socket, float side) {
  if (const auto held = Crystals::getZWMosaicDataByPos(socket)) {
    auto icon = itemIcon({held->itemId, 0}, side);
    // An empty handler replaces the icon's own, as the tap belongs to the cell or card around it.
    icon->onIconClickCallBack({});
    return icon;
  }
  if (crystals().isOpenHole(socket)) return look::freePlace(side);
  auto locked = look::item(1, "padlock", {}, side);
  locked->setOpacity(110);
  return locked;
}

InfoRow crystalRow(std::int32_t itemId, std::int64_t count) {
  auto row = itemRow({itemId, count});
  row.text = crystalText(itemId);
  return row;
}

// Makes a row for one crystal from the bag. The list can hold crystals that don't go with what is
// already set, and those get a label in place of the button.
NodeRef candidateRow(const ItemData& item, CrystalSocket socket) {
  auto row = crystalRow(item.itemId, item.count);
  const auto insert = [itemId = item.itemId, socket] {
    // Looked up at the tap, since the crystal may have left the bag after the row was drawn. In
    // that case the player is told that one is missing, and no request is sent.
    const auto loose = Crystals::getLooseCrystal(itemId);
    if (loose)
      crystals().reqCrystalWearReq(loose->pos, socket.pos());
    else
      doNotEnoughItem(ItemCount{itemId, 1});
    closePopup(socketPopup);
  };
  if (Crystals::isYuanJingMosaic(item.itemId, socket))
    row.right = look::button(getLang("crystal_insert"), insert, {.width = 124});
  else
    row.right = make<Label>(getLang("crystal_conflict"), look::bodyText(17, COLOR_6));
  return infoRow(std::move(row));
}

// What is in the socket, and what could go there.
NodeRef pickerSheet(CrystalSocket socket) {
  // The held crystal comes first with a button to remove it, then the candidates. With no
  // candidates, a note and a button to the sources take their place, both chosen by whether the
  // socket is double.
  Nodes parts, rows;
  if (const auto held = Crystals::getZWMosaicDataByPos(socket)) {
    auto row = crystalRow(held->itemId, 0);
    row.isNew = true;
    row.right = look::button(getLang("crystal_remove"),
                             [socket] {
                               // The same request serves both ways: inserting passes the bag
                               // position and then the socket, removing passes the socket and then
                               // 0.
                               crystals().reqCrystalWearReq(socket.pos(), 0);
                               closePopup(socketPopup);
                             },
                             {.kind = look::ButtonKind::Blue, .width = 124});
    parts.push_back(infoRow(std::move(row)));
  }
  for (const auto& item : Crystals::getYuanJingMosaicBagData(socket))
    rows.push_back(candidateRow(item, socket));
  if (rows.empty()) {
    parts.push_back(note(getLang(socket.isDouble() ? "crystal_no_double" : "crystal_no_single")));
    parts.push_back(dialogButton("armsDevice_27", [socket] {
      showCrystalSources(socket.isDouble());
      closePopup(socketPopup);
    }));
  } else {
    parts.push_back(scrollBeyond(640, column({.gap = 8, .across = Align::Fill}, std::move(rows))));
  }
  return sheet(std::move(parts));
}

// Shows cost and conditions of a locked socket. The terms are found by the index alone, so the
// same index costs the same at each position.
NodeRef unlockSheet(CrystalSocket socket) {
  const auto* terms = config<YuanjingkaikongCfg>().find(socket.index);
  if (!terms) return sheet({note(getLang("common_not_open"))});
  const auto needs = needsOf(terms->cost);
  // Holds the first condition that isn't met, and stays empty if the socket can be unlocked. The
  // level is checked before the order of sockets: with both unmet, the player reads about the
  // level.
  std::string blocked;
  if (the<RoleManager>().getLevel() < terms->level)
    blocked = getLang("common_needLevel", terms->level);
  else if (!crystals().isOpenHole({socket.position, socket.index - 1}))
    blocked = getLang("error_21930");
  // The needs are copied into the handler, which outlives this function. payFor() decides whether
  // the request goes out; the popup closes either way.
  auto button = wideButton("crystal_unlock", [socket, needs] {
    payFor(needs, [=] { crystals().reqCrystalOpenHoleReq(socket.pos()); });
    closePopup(socketPopup);
  });
  button->setGray(!blocked.empty());
  return sheet({note(getLang("crystal_unlock_text")), costStrip(needs),
                blocked.empty() ? nullptr : condition(blocked, false), row({button})});
}

// The six positions of a formation, and the sockets of the chosen one.
class CrystalSocketPage final : public ScrollPage {
 public:
  // The page hands over a builder, so a refresh runs content() again and the nodes hold no state
  // worth keeping.
  CrystalSocketPage() : ScrollPage([this] { return content(); }) {}

 private:
  NodeRef content() {
    Nodes positions, sockets;
    // Positions and sockets are both counted from 1, and these numbers go into CrystalSocket as
    // they are.
    for (std::int32_t position = 1; position <= crystalPositions; ++position)
      positions.push_back(positionCard(position));
    for (std::int32_t index = 1; index <= crystalSockets; ++index)
      sockets.push_back(socketCell({_position, index}));
    return section(
        {inColumns(std::move(positions), 3),
         look::panel({.padding = 14, .across = Align::Fill}, {inColumns(std::move(sockets), 3)},
                     look::picture::PanelKind::Brackets),
         look::sectionHead(getLang("crystal_total", _position)), totals(),
         look::sectionHead(getLang("crystal_hidden")), hiddenProperties()},
        10);
  }

  // A card shows the position's sockets in miniature below its name, so the player can compare
  // positions without choosing each.
  NodeRef positionCard(std::int32_t position) {
    constexpr Size size{196, 92};
    constexpr float strip = 40;
    Nodes icons;
    for (std::int32_t index = 1; index <= crystalSockets; ++index)
      icons.push_back(socketIcon({position, index}, 26));
    const bool isChosen = position == _position;
    auto name = make<Label>(getLang("crystal_position", position), look::outlinedText(20));
    auto card = stack({make<look::Plate>(look::formation::unitCard(isChosen ? 5 : 3, size, strip)),
                       grow(column({grow(row({name})),
                                    row({.gap = 3, .height = strip + 4}, std::move(icons))}))});
    onTap(*card, [this, position] {
      // Sockets, totals and hidden properties all read _position, so the refresh has to follow the
      // change.
      _position = position;
      refresh();
    });
    return row({withDot(card, crystals().isShowPositionRedIcon(position))});
  }

  NodeRef socketCell(CrystalSocket socket) {
    const auto held = Crystals::getZWMosaicDataByPos(socket);
    // The empty Thing is a filler for a socket without a crystal; its name and quality aren't read
    // then.
    const Thing crystal = held ? itemThing(held->itemId) : Thing{};
    const auto caption = held ? crystal.name
                         : !crystals().isOpenHole(socket)
                             ? getLang("crystal_locked")
                             : getLang(socket.isDouble() ? "crystal_double" : "crystal_single");
    const auto style =
        held ? look::bodyText(16, getQualityColor3b(crystal.quality)) : look::quietText(16);
    auto cell = column({.gap = 6, .padding = {0, 6}},
                       {withDot(socketIcon(socket, 104), crystals().isShowZWRedIcon(socket)),
                        make<Label>(caption, look::fitted(caption, style, 180))});
    cell->setName("socket" + std::to_string(socket.index));
    onTap(*cell, [this, socket] {
      // Settled once per tap, so title and sheet agree for as long as the popup is open. After an
      // unlock the popup closes, and the next tap finds the new state.
      const bool isOpen = crystals().isOpenHole(socket);
      auto room = column({.across = Align::Fill}, {});
      // A crystal that is still on its way into another socket decides what fits here.
      const auto state = [position = socket.position] {
        // Boils the set crystals down to one number to compare: item 501 at 3 and 502 at 4 give
        // 1503 + 2008 = 3511, and a change of either normally changes the sum. The 64-bit type
        // leaves room for the products.
        std::int64_t sum = 0;
        for (const auto& set : the<BagManager>().getZWBagDataByZWPos(position))
          sum += std::int64_t(set.itemId) * set.pos;
        return sum;
      };
      // The room stays in the dialog while its content is exchanged. The handler takes a plain
      // reference to it, so it doesn't hold an owning handle on the node it fills.
      keepShowing(*room, state, [=, &room = *room] {
        // Without this the new sheet would be added below the old one.
        room.removeChildren();
        room.add(isOpen ? pickerSheet(socket) : unlockSheet(socket));
      });
      popup(*this, socketPopup,
            look::dialog({.title = getLang(isOpen ? "crystal_choose" : "crystal_unlock_title"),
                          .closed = [] { closePopup(socketPopup); }},
                         room));
    });
    return cell;
  }

  NodeRef totals() const {
    Nodes lines;
    for (const auto& [id, value] : Crystals::getBZPropertyListByZWPos(_position))
      lines.push_back(
          attributeLine(Crystals::getShuXingName(id), "+" + propertyText(id, double(value))));
    return lines.empty() ? note(getLang("crystal_none_set")) : inColumns(std::move(lines), 2);
  }

  // Lists the position's hidden properties with their progress, including those not yet active,
  // which get a different color.
  NodeRef hiddenProperties() const {
    const auto set = the<BagManager>().getZWBagDataByZWPos(_position);
    Nodes lines;
    for (const auto* hidden : crystals().getJiHuoShuXingByPos(_position)) {
      const auto [count, level] = hidden->jihuo;
      const bool isActive = isActivated(*hidden, set);
      // The count is capped at the requirement: with 3 crystals needed and 5 that qualify, the
      // line reads as 3 of 3.
      lines.push_back(look::pill(
          {grow(richText(getLang("crystal_hidden_terms", count, level) + " " +
                         progressText(std::min(count, crystalsOfLevel(set, level)), count))),
           make<Label>(propertyText(hidden->yincangshuxing),
                       look::bodyText(17, isActive ? COLOR_2 : COLOR_7))},
          40));
    }
    return column({.gap = 6, .across = Align::Fill}, std::move(lines));
  }

  // Kept in the page and not in the nodes, so the choice survives a refresh.
  std::int32_t _position = 1;
};

}  // namespace

std::unique_ptr<BasePage> crystalSocketPage() { return std::make_unique<CrystalSocketPage>(); }

}  // namespace kite
