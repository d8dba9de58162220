/*
 * Lists the adjutants that fit one slot of an officer and lets the player put one on or take it
 * off. doRefresh cuts the choices into lines and slips an empty one in below the selected icon;
 * lineOf turns that empty line into the details, which follow _selected. Taps, upgrades and bag
 * changes go through select, so the list is rebuilt and the details move along.
 */
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/module/officer_module/adjutant/adjutant_parts.h"

namespace kite {
namespace {

using namespace engine;

// Shared by the icon lines and the details, so that the lines of the list are equally high.
constexpr float rowHeight = 124;

// The adjutants that can go into one slot of an officer. The details of the selected one stand in a
// row of their own, right below its icon.
class AdjutantStorageModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("commanderList_1100"));
    _list->setPlaceholder(note(getLang("commanderList_1107")));
    auto buttons =
        row({.gap = 20},
            {wideButton(
                 "commanderList_1109", [] { open(AdjutantComposeMod{}); }, look::ButtonKind::Blue),
             wideButton("commanderList_1123", openAdjutantDraw)});
    return sheet({look::inset({.padding = 6, .across = Align::Fill, .height = 580}, {grow(_list)}),
                  buttons});
  }
  void registerAll() override {
    refreshOn<GeneralInfoRsp, GeneralAdjutantBagRsp, GeneralAdjutantUseRsp>();
    // 0 stands for no selection, and doRefresh then falls back to the first choice.
    on<GeneralAdjutantBagNotify>([this] { select(0); });
    on<GeneralAdjutantUpgradeRsp>([this](auto& answer) { select(answer.pos); });
  }

  void select(std::int32_t pos) {
    _selected = pos;
    refresh();
  }

  void doRefresh() override {
    const auto& [id, slot] = loadData<AdjutantStorageMod>();
    const auto& manager = the<CommanderListManager>();
    const auto* officer = manager.getJunGuanInfo(id);
    if (!officer) return close();
    const auto choices = manager.adjutants.getChoicesForSlot(adjutantIn(*officer, slot));
    auto rows = adjutantRows(choices);
    if (!choices.empty()) {
      auto selected = std::ranges::find(choices, _selected, &ItemData::pos);
      // The selected adjutant may have left the choices, for example after a change of the bag.
      if (selected == choices.end()) selected = choices.begin();
      _selected = selected->pos;
      const auto line = (selected - choices.begin()) / std::ptrdiff_t(adjutantsInRow);
      rows.insert(rows.begin() + line + 1, AdjutantRow());
    }
    _list->show(std::move(rows));
  }

  NodeRef lineOf(const AdjutantRow& adjutants) {
    // adjutantRows makes no empty lines, so this can only be the marker from doRefresh.
    if (adjutants.empty()) return details();
    return adjutantRow(
        adjutants, [this](auto pos) { return pos == _selected; }, [this](auto pos) { select(pos); },
        rowHeight);
  }

  NodeRef details() {
    const auto& adjutants = the<CommanderListManager>().adjutants;
    const auto* adjutant = adjutants.getAdjutantData(_selected);
    const auto* kind = adjutant ? config<FuguanCfg>().find(adjutant->itemId) : nullptr;
    if (!kind) return row({.height = rowHeight}, {});

    const bool isWorn = adjutants.isAdjutantUsed(_selected);
    // Position and window data are copied, so the request concerns what the button showed, even if
    // the selection has moved on. The window closes without waiting for the answer.
    const auto use = [this, isWorn, pos = _selected, mod = loadData<AdjutantStorageMod>()] {
      the<CommanderListManager>().adjutants.reqGeneralAdjutantUse(
          mod.id, isWorn ? AdjutantUse::TakeOff : AdjutantUse::Wear, mod.index, pos);
      close();
    };
    auto button = look::button(
        getLang(isWorn ? "cityBattle_1041" : "commanderList_1042"), use,
        {.kind = isWorn ? look::ButtonKind::Red : look::ButtonKind::Yellow, .width = 124});
    auto style = look::bodyText(16, COLOR_2);
    style.width = 400;
    style.lineGap = 0;
    auto texts =
        column({.gap = 4, .across = Align::Start},
               {row({.gap = 10}, {richText(adjutantName(kind->id), look::bodyText(20)),
                                  make<Label>(getLang(kind->miaoshu), look::quietText(15))}),
                make<Label>(propertyText(adjutantProperties(*kind, adjutant->level)), style),
                adjutantSkillLine(*kind, loadData<AdjutantStorageMod>().id)});
    return look::listRow({grow(texts), button}, look::picture::RowKind::New, rowHeight);
  }

  std::int32_t _selected = 0;
  const Ref<List<AdjutantRow>> _list = make<List<AdjutantRow>>(
      ListStyle{}, [this](const AdjutantRow& adjutants) { return lineOf(adjutants); });
};
const ModuleRow<AdjutantStorageModule, AdjutantStorageMod> storageRow;

}  // namespace
}  // namespace kite
