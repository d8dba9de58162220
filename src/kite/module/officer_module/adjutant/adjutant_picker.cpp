/*
 * Shows a popup in which spare adjutants of one quality are marked, and hands the marked positions
 * on as an event. The marks live in the box until the confirm button copies them out; closing it
 * in another way discards them. Positions are marked, not units, so a stack of four is one mark,
 * and the compose window spreads it over its slots.
 */
#include "kite/module/officer_module/adjutant/adjutant_picker.h"

#include "kite/kit/screen/popup.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/officer_module/adjutant/adjutant_parts.h"

namespace kite {

using namespace engine;

namespace {

constexpr auto pickerName = "AdjutantSelectePanel";

void getMore() {
  // Without the storage window it is enough to close the compose window, whose doUnLoad takes this
  // picker along.
  if (!isOpen<AdjutantStorageMod>()) return closeModule<AdjutantComposeMod>();
  openAdjutantDraw();
  closeAdjutantPicker();
}

class AdjutantPicker final : public Box {
 public:
  AdjutantPicker(std::int32_t quality, std::vector<std::int32_t> marked)
      : Box(Flow::Column, {.gap = 12, .padding = {18, 16, 18, 22}, .across = Align::Fill}, {}),
        _marked(std::move(marked)) {
    const auto spare = the<CommanderListManager>().adjutants.getSpare(quality);
    if (spare.empty()) {
      add(column({.height = 200}, {note(getLang("commanderList_1107"))}));
      add(dialogButton("commanderList_1020", getMore));
      return;
    }
    _list->show(adjutantRows(spare));
    add(look::inset({.padding = 6, .across = Align::Fill, .height = 470}, {grow(_list)}));
    add(_description);
    add(dialogButton("common_sure", [this] {
      // Copied before the picker closes, since that may destroy this box together with its marks.
      EventName::ADJUTANT_SELECTED chosen{_marked};
      closeAdjutantPicker();
      dispatchEvent(chosen);
    }));
  }

 private:
  void toggle(std::int32_t pos) {
    // erase tells how many it removed: 0 means that the position was not marked, so it is added
    // unless the limit is reached.
    if (std::erase(_marked, pos) == 0) {
      if (std::ssize(_marked) >= adjutantsToCompose) return showTip("commanderList_1110");
      _marked.push_back(pos);
    }
    describe(pos);
    // The same records again, so that the rows are built with the new marks.
    _list->show(_list->records());
  }

  void describe(std::int32_t pos) {
    _description->removeChildren();
    const auto* adjutant = the<CommanderListManager>().adjutants.getAdjutantData(pos);
    const auto* kind = adjutant ? config<FuguanCfg>().find(adjutant->itemId) : nullptr;
    if (!kind) return;
    _description->add(centred(adjutantName(kind->id) + getLang("common_10022") + " " +
                                  propertyText(adjutantProperties(*kind, adjutant->level)),
                              look::bodyText(18)));
    // Judged for the first officer the skill is tied to, as there is no wearer to judge it by.
    if (auto skill = adjutantSkillLine(*kind, kind->junguan.empty() ? 0 : kind->junguan.front()))
      _description->add(skill);
  }

  // Declared before the list, whose row builder reads it.
  std::vector<std::int32_t> _marked;
  const BoxRef _description = column({.gap = 4, .height = 76}, {});
  const Ref<List<AdjutantRow>> _list =
      make<List<AdjutantRow>>(ListStyle{}, [this](const AdjutantRow& adjutants) {
        return adjutantRow(
            adjutants, [this](auto pos) { return std::ranges::count(_marked, pos) > 0; },
            [this](auto pos) { toggle(pos); }, 114);
      });
};

}  // namespace

void showAdjutantPicker(const engine::Owner& window, std::int32_t quality,
                        std::vector<std::int32_t> marked) {
  auto dialog = look::dialog({.title = getLang("ship_15"), .closed = closeAdjutantPicker},
                             make<AdjutantPicker>(quality, std::move(marked)));
  the<Popups>().open(window, pickerName, dialog, Close::ByButton, {FRAME_LAYER});
}

void closeAdjutantPicker() { closePopup(pickerName); }

}  // namespace kite
