/*
 * Sets up three windows on ready-made frames, each with a function that builds its content from
 * the data the window was opened with. The upgrade sets an adjutant beside a copy one level
 * higher, the handbook lists the kinds by group, and a tap on one of them opens its details. The
 * display functions work on records made up on the spot, so showing another level or an unowned
 * kind changes nothing in the manager.
 */
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/officer_module/adjutant/adjutant_parts.h"
#include "kite/module/sheet_window.h"
#include "kite/module/step_window.h"

// The small windows about adjutants: the upgrade, the handbook, and the details of one kind.
namespace kite {
namespace {

using namespace engine;

// The officer whom the adjutant serves. A skill tied to an officer works only beside him.
std::int32_t officerOf(const ItemData& adjutant) {
  for (const auto& officer : the<CommanderListManager>().getLoginListInfo())
    if (wearsAdjutant(officer, adjutant.pos)) return officer.id;
  return 0;
}

std::optional<Step> nextLevel(const AdjutantUpgradeMod& mod) {
  const auto* adjutant = the<CommanderListManager>().adjutants.getAdjutantData(mod.pos);
  const auto price = adjutant ? adjutantUpgradePrice(*adjutant) : std::nullopt;
  // There is no step if the adjutant is gone or has no price for a further level.
  if (!price) return {};
  // Raises a copy, not the manager's record. At level 2 the cells show levels 2 and 3, and the
  // price is the one for leaving level 2.
  auto raised = *adjutant;
  ++raised.level;
  const auto officer = officerOf(*adjutant);
  return Step{.now = adjutantCell(*adjutant, officer),
              .next = adjutantCell(raised, officer),
              .needs = *price};
}

std::string groupTitle(std::int32_t group) {
  if (group == FuguanCfg::personalGroup) return getLang("commanderList_1146");
  if (group < bestAdjutantQuality) return adjutantQualityName(group);
  // The best quality and the groups above it get the same name from adjutantQualityName, so a
  // suffix tells them apart.
  return adjutantQualityName(group) + " " +
         getLang(group == bestAdjutantQuality ? "codeWord_58" : "codeWord_59");
}

NodeRef handbookEntry(const FuguanCfg& kind) {
  auto icon = adjutantIcon({.itemId = kind.id}, 86);
  icon->setName("kind" + std::to_string(kind.id));
  onTap(*icon, [id = kind.id] { open(AdjutantTipsMod{id}); }, adjutantTap);
  return icon;
}

NodeRef handbook(const AdjutantHandBookMod&) {
  constexpr std::size_t columns = 6;
  // Static, so the grouping is set up once, at the first opening.
  static TableIndex<FuguanCfg> groups{
      {.group = &FuguanCfg::type_tujian, .order = &FuguanCfg::paixu}};
  Nodes lines;
  for (auto group = FuguanCfg::personalGroup; group >= 1; --group) {
    const auto& kinds = groups[group];
    if (kinds.empty()) continue;
    const auto color = getQualityColor3b(std::min(group, bestAdjutantQuality));
    lines.push_back(look::pill({grow(make<Label>(groupTitle(group), look::bodyText(19, color)))}));
    for (std::size_t at = 0; at < kinds.size(); ++at) {
      // A new row at each sixth entry, including the first, so that back() is a row and not the
      // title: 8 kinds give rows of 6 and 2.
      if (at % columns == 0) lines.push_back(row({.gap = 10, .along = Align::Start}, {}));
      lines.back()->add(handbookEntry(*kinds[at]));
    }
  }
  return scrollBeyond(900, sheet(std::move(lines)));
}

NodeRef details(const AdjutantTipsMod& mod) {
  const auto* kind = config<FuguanCfg>().find(mod.itemId);
  if (!kind) return nullptr;
  // A kind has no wearer, so a tied skill is judged for the first of its officers.
  const auto anyOfficer = kind->junguan.empty() ? 0 : kind->junguan.front();
  return sheet({row({adjutantCell({.itemId = kind->id, .level = mod.lv}, anyOfficer)}),
                note(getLang(kind->miaoshu))});
}

const auto upgradeWindow = stepWindow<AdjutantUpgradeMod>(
    {.title = "commanderList_1108",
     .button = "common_upgrade_text",
     .step = nextLevel,
     .send =
         [](auto& mod) {
           the<CommanderListManager>().adjutants.reqGeneralAdjutantUpgrade(mod.pos);
         },
     .refreshOn =
         messages<GeneralAdjutantUpgradeRsp, GeneralAdjutantBagNotify, BagChangeNotify>()});

const auto handbookWindow =
    sheetWindow<AdjutantHandBookMod>({.title = "commanderList_1147", .content = handbook});

const auto tipsWindow = sheetWindow<AdjutantTipsMod>(
    {.title = "adjutant_title", .content = details}, {.onLayer = ALERT_LAYER});

}  // namespace
}  // namespace kite
