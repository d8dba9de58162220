/*
 * Shows one equipment piece in full, in one window class for loose pieces and one for suit pieces,
 * which share a base and differ in their load data and in whose worn set counts. Each refresh
 * looks up the present state of an own piece, or takes a foreign one as it was told, checks it and
 * rebuilds the content. An own piece also gets a share button and actions; an action closes this
 * window before it opens the next one or sends its request.
 */
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/dialog_module.h"
#include "kite/module/equip_module/piece_share.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/equip_module/suit_view.h"
#include "look/widgets/badge.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// One piece in full. Its owner can do everything with it from here; a shared one has no buttons.
class PiecePopup : public DialogModule {
 protected:
  PiecePopup() { setTitle(getLang("equip_piece_title")); }
  virtual const ItemData& told() const = 0;
  virtual Whose whose() const = 0;
  // The set that the suit bonuses are counted from. By default it is what the player wears now;
  // the suit window replaces it for pieces of others.
  virtual Worn worn() const { return the<CommanderEquipManager>().getWorn(); }

 private:
  void registerAll() override { refreshOn<CmderEquipBagNotify, BagChangeNotify>(); }
  void outsideClick() override { close(); }
  NodeRef initUI() override { return _room; }

  void doRefresh() override {
    // Another player may have written every number of a shared piece.
    const auto* source = whose() == Whose::Own ? currentPiece(told()) : &told();
    // The content is drawn from this checked copy, while the buttons work on the source. Without a
    // source, as when the own piece has left its place, or without a valid copy, the window
    // closes.
    const auto piece = source ? checkedPiece(*source) : std::nullopt;
    if (!piece) return close();
    // The dereference counts on checkedPiece to refuse an item id that has no row.
    const auto& cfg = *config<EquipTableCfg>().find(piece->itemId);
    const auto* suit = config<TaozhuangCfg>().find(cfg.tztype);
    const bool isOwn = whose() == Whose::Own;
    Nodes parts{row({.across = Align::Start},
                    {grow(pieceHead(*piece)), isOwn ? shareButton(*source) : nullptr}),
                column({.gap = 4, .across = Align::Fill}, pieceLines(*piece))};
    if (suit)
      parts.push_back(
          suitBlock(*suit, worn(), raisedQuality(*piece) ? SuitValues::Raised : SuitValues::Plain));
    parts.push_back(note(itemThing(cfg.id).text));
    // Stones may have come along into a loose piece, and must be able to leave it again. Its share
    // doesn't name them.
    if (isOwn || suit)
      parts.insert(parts.end(),
                   {look::sectionHead(getLang("commander_10261")), holes(*piece, 64, whose())});
    if (isOwn) parts.push_back(actions(*source, cfg));
    _room->removeChildren();
    _room->add(scrollBeyond(980, sheet(std::move(parts))));
  }

  // Gives null when the share can't be sent, and the head row then has no button. The piece must
  // have a config row, which doRefresh has established.
  NodeRef shareButton(const ItemData& piece) {
    const Share share = pieceShare(piece, worn());
    if (!canShare(share)) return nullptr;
    const bool isOfSuit = config<EquipTableCfg>().find(piece.itemId)->tztype != 0;
    auto button = look::roundButton("share", [=, this] {
      isOfSuit ? showShareChooserIfChatting(*this, share) : showShareChooser(*this, share);
    });
    button->setName("share");
    return button;
  }

  // A button that closes this window and then runs the given step. The gray look doesn't stop the
  // press here: act still runs, so the step itself has to deal with a piece that isn't ready for
  // it.
  Ref<look::Button> action(const char* key, ButtonKind kind, bool isGray,
                           std::function<void()> act) {
    const auto pressed = [this, act = std::move(act)] {
      const auto keep = act;  // closing may free this function
      close();
      keep();
    };
    auto button = look::button(getLang(key), pressed, {.kind = kind, .height = 52});
    button->setGrayLook(isGray);
    return button;
  }

  // Builds two rows: the ways to improve the piece, then taking it apart and wearing it. The steps
  // capture copies of the piece, since they run after this window has closed.
  NodeRef actions(const ItemData& piece, const EquipTableCfg& cfg) {
    constexpr int leastQualityForStars = 3;
    // An equal level is enough: a piece of level 40 is grayed at player level 39 and not at 40.
    const bool isTooHigh = cfg.level > the<RoleManager>().getLevel();
    Nodes steps{
        action("commander_10186", ButtonKind::Blue, isTooHigh || cfg.pinzhi < leastQualityForStars,
               [piece] { open(CommanderEquipStrengthMod{piece}); }),
        action("equip_strength", ButtonKind::Blue, isTooHigh,
               [piece] { open(CommanderEquipUpgradeMod{piece}); })};
    // Raising the quality is offered for suit pieces alone, so the upper row has three buttons for
    // them and two for loose pieces.
    if (cfg.tztype != 0) {
      auto raise = action("commanderList_1054", ButtonKind::Blue, isFantiGloal(),
                          [piece] { open(CommanderEquipUpQualityMod{piece}); });
      raise->badge().setDot(CommanderEquipManager::isCanUpgradeQuality(piece));
      steps.push_back(raise);
    }
    // A raised piece is reset and any other is dismantled. The refund windows make the same split
    // and show nothing for a piece of the wrong kind.
    auto takeApart = action(isRaised(piece) ? "common_10010" : "equip_decompose", ButtonKind::Red,
                            isWorn(piece), [piece] {
                              isRaised(piece) ? open(CommanderEquipResetMod{piece})
                                              : open(CommanderEquipDecomposeMod{piece});
                            });
    // A worn piece can't be taken apart, so the press is set to a tip instead of the closing step.
    if (isWorn(piece)) takeApart->onPress(tip("commander_10171"));
    auto wear = action(isWorn(piece) ? "equip_take_off" : "common_equip",
                       isWorn(piece) ? ButtonKind::Blue : ButtonKind::Yellow, isTooHigh,
                       [piece] { putOnOrOff(piece); });
    // The count is taken first because the vector is moved from in the call below, where its size
    // could already be 0.
    const auto count = steps.size();
    return column({.gap = 8, .across = Align::Fill},
                  {inColumns(std::move(steps), count), inColumns({takeApart, wear}, 2)});
  }

  const BoxRef _room = column({.across = Align::Fill}, {});
};

class CommanderSZEquipShareModule final : public PiecePopup {
  const auto& mod() const { return loadData<CommanderSZEquipShareMod>(); }
  const ItemData& told() const override { return mod().itemData; }
  // Share type 0 marks the player's own piece; any other value gives the view without buttons.
  Whose whose() const override { return mod().shareType == 0 ? Whose::Own : Whose::Foreign; }
};

class CommanderSuitEquipShareModule final : public PiecePopup {
  const auto& mod() const { return loadData<CommanderSuitEquipShareMod>(); }
  const ItemData& told() const override { return mod().itemData; }
  Whose whose() const override { return mod().shareType == 0 ? Whose::Own : Whose::Foreign; }
  // For an own piece the live set is used, so bonuses follow changes of equipment. For a foreign
  // one the set comes from the message and is checked before use.
  Worn worn() const override {
    return whose() == Whose::Own ? PiecePopup::worn() : checkedWorn(mod().bodyEquipList);
  }
};

const ModuleRow<CommanderSZEquipShareModule, CommanderSZEquipShareMod> loosePiece;
const ModuleRow<CommanderSuitEquipShareModule, CommanderSuitEquipShareMod> suitPiece;

}  // namespace
}  // namespace kite
