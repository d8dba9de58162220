/*
 * Offers officers for one place of a troop in a side page and hands the pick to the editor. The
 * deploy button passes the officer and the place on, while a tap on the face opens a window about
 * him. Whether the troop draws on the player's own roster decides which window that is and whether
 * the way to more officers is shown. The reason for an empty list is worked out by a separate
 * function that other code can call too.
 */
#include "kite/event/officer/officer.h"
#include "kite/kit/parts/card_grid.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/side_page.h"

namespace kite {
namespace {

using namespace engine;

// Chooses the officer of one place. A tap on a face opens his window.
class CommanderFightListPanel final : public SidePage {
 public:
  CommanderFightListPanel(ArmySettingPage& editor, int loc)
      : SidePage(editor, "CommanderFightListPanel", getLang("commanderList_1067")), _loc(loc) {}

  void load() override {
    SidePage::load();
    dispatchEvent(EventName::XUANZE_JUNGUAN_OPEN{});
  }
  // The flag is cleared before the windows close, so another unload doesn't close them again. It
  // doesn't record which of the two was opened, so both are closed.
  void unload() override {
    if (std::exchange(_showedOfficer, false)) {
      closeModule<NewCommanderDetailMod>();
      closeModule<NewCommanderRecruitMod>();
    }
    SidePage::unload();
  }

 private:
  // Compares addresses: it asks for the very same roster, not for equal content.
  bool isOwn() const { return &_editor.troop().roster() == &ownRoster(); }

  void registerAll() override {
    on<EventName::JUNGUAN_CLOSE_PAGE>([this] { unload(); });
  }
  NodeRef initUI() override {
    auto recruit = look::button(getLang("army_more_officers"), [] { open(CommanderListMod{}); },
                                {.kind = look::ButtonKind::Blue, .width = 260});
    recruit->setVisible(isOwn());
    return column({.across = Align::Fill}, {_room, row({.padding = {0, 8, 0, 20}}, {recruit})});
  }
  void doRefresh() override {
    auto offered = _editor.troop().getOfferedOfficers();
    // The height follows the number of cards: 90 for the note alone, 300 for one to three, 620
    // from four on. It has to be set before the next line moves the list away.
    _room->setSize({0, offered.empty() ? 90.f : offered.size() <= across ? 300.f : 620.f});
    _cards->showCards({{.none = whyNoOfficers(_editor.troop()), .cards = std::move(offered)}});
  }

  NodeRef card(const OfficerView& officer) {
    const auto id = officer.info.id;
    auto face = officerCard(officer);
    onTap(*face, [this, info = officer.info] { onClickCell(info); });
    const bool isFree = _editor.troop().canPlace(id);
    auto fight = look::button(getLang(isFree ? "ship_fight" : "ship_97"),
                              [this, id] { _editor.onSelectCommandar(id, _loc); },
                              {.height = look::measure::touch, .width = officerCardSize.width});
    fight->setGray(!isFree);
    fight->setName("deploy");
    auto room =
        make<Label>(getLang("army_adds_capacity", capacityOf(officer)), look::quietText(16));
    return column({.gap = 4, .padding = {0, 0, 0, 8}}, {face, room, fight});
  }

  void onClickCell(const GeneralInfo& info) {
    // Set ahead of the branches, so that unload covers either window.
    _showedOfficer = true;
    // An officer who is lent to the player can only be looked at.
    if (!isOwn()) return open(NewCommanderRecruitMod{.isShareType = 1, .shared = info});
    auto& base = the<BuildManager>();
    // The detail window needs the Academy; without it, the tip names the building that is missing.
    if (!base.isBuilt(Academy)) return showTip("common_10070", base.getBuildName(Academy));
    open(NewCommanderDetailMod{.id = info.id, .InData = {_editor.number(), _loc}});
  }

  static constexpr std::size_t across = 3;
  const int _loc;
  bool _showedOfficer = false;
  const Ref<CardGrid<OfficerView>> _cards = make<CardGrid<OfficerView>>(
      across, [this](const OfficerView& officer) { return card(officer); },
      ListStyle::Heights::Equal);
  // Must stay below _cards: members are initialised in the order of their declaration, and this
  // one uses the grid.
  const NodeRef _room = listRoom(_cards, 0);
};

}  // namespace

std::unique_ptr<SidePage> officerPicker(ArmySettingPage& editor, int loc) {
  return std::make_unique<CommanderFightListPanel>(editor, loc);
}

// Returns a text key. The test for an empty roster is needed because all_of is true for an empty
// range: a lent roster without officers would otherwise count as away. With one of two officers
// away, the result is the general "army_no_officers".
const char* whyNoOfficers(const TroopManager& troop) {
  const auto officers = troop.roster().officers();
  if (officers.empty() && &troop.roster() == &ownRoster()) return "army_officers_none";
  const auto isAway = [](auto& officer) { return officer.info.status == OFFICER_AWAY; };
  return !officers.empty() && std::ranges::all_of(officers, isAway) ? "army_officers_away"
                                                                    : "army_no_officers";
}

}  // namespace kite
