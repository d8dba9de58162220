#include "kite/module/mail_module/report_body.h"

#include "engine/sprite.h"
#include "kite/config/service/mail.h"
#include "kite/event/service/helper.h"
#include "kite/kit/edition.h"
#include "kite/kit/names.h"
#include "kite/kit/parts/honors.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/task_jump.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/troop_module/line_up.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/campaign/fight.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/role/ids.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;
using namespace GameDef;

namespace {

constexpr float columnWidth = 280;

// One side's half of a report.
struct ReportSide {
  std::int64_t id;
  const std::string &name, &corps;
  std::int32_t lv, head;
  const std::vector<WeaponUnit>& units;
  const std::vector<UnitLoss>& losses;
  const std::vector<KeyInt64>& partRatings;
  const std::vector<ReportOfficer>& officers;
  std::int32_t shipId;
  const std::string& shipName;
  std::int32_t shipLv, shipGrade;
  std::int64_t shipPoint;
  KeyInt64 ammo;
  Looks looks;
};

ReportSide attackerOf(const ArenaReportDetail& r) {
  return {.id = r.atkerId,
          .name = r.atkerName,
          .corps = r.atkerJTName,
          .lv = r.atkerLv,
          .head = r.atkerHeadId,
          .units = r.atkList,
          .losses = r.atkerLoseList,
          .partRatings = r.atkPjScore,
          .officers = r.atkGeneral,
          .shipId = r.atkShipId,
          .shipName = r.atkShipName,
          .shipLv = r.atkShipLv,
          .shipGrade = r.atkShipGrade,
          .shipPoint = r.atkShipPoint,
          .ammo = r.atkAmmo,
          .looks = r.atkLooks};
}

ReportSide defenderOf(const ArenaReportDetail& r) {
  return {.id = r.defId,
          .name = r.defName,
          .corps = r.defJTName,
          .lv = r.defLv,
          .head = r.defHeadId,
          .units = r.defList,
          .losses = r.defLoseList,
          .partRatings = r.defPjScore,
          .officers = r.defGeneral,
          .shipId = r.defShipId,
          .shipName = r.defShipName,
          .shipLv = r.defShipLv,
          .shipGrade = r.defShipGrade,
          .shipPoint = r.defShipPoint,
          .ammo = r.defAmmo,
          .looks = r.defLooks};
}

bool isOwnView(std::int32_t openType) {
  return openType == ARENA_REPORT_TYPE_1 || openType == MAIL_REPORT_TYPE_1;
}

NodeRef line(const std::string& text, Color color = COLOR_7, float size = 17) {
  auto style = color == COLOR_7 ? look::quietText(size) : look::bodyText(size, color);
  style.align = TextAlign::Centre;
  style.width = columnWidth - 16;
  return make<Label>(text, style);
}

NodeRef lossesOf(const ReportSide& side, const std::string& remark) {
  const double percent = std::round(lossPercent(side.units, side.losses) * 10) / 10;
  Nodes parts{line(getLang("mail_1062", percent), percent > 0 ? COLOR_6 : COLOR_2, 20),
              remark.empty() ? nullptr : line(getLang(remark))};
  const auto shown = std::min<std::size_t>(side.losses.size(), troopPlaces);
  for (std::size_t first = 0; first < shown; first += 2) {
    auto pair = row({.gap = 10}, {});
    for (std::size_t i = first; i < std::min(first + 2, shown); ++i) {
      const auto& [id, num] = side.losses[i];
      pair->add(row({.gap = 4, .along = Align::Start, .width = 126},
                    {unitTile(id, "", 60),
                     make<Label>("-" + formatNumber(double(num)), look::bodyText(18, COLOR_6))}));
    }
    parts.push_back(pair);
  }
  return column({.gap = 6}, std::move(parts));
}

NodeRef partRatingsOf(const ReportSide& side) {
  constexpr std::int64_t firstKindName = 10066;
  Nodes lines;
  for (const auto& [kind, rating] : side.partRatings) {
    if (kind < TankKind || kind > MissileKind) continue;
    const auto name = getLang("commander_" + std::to_string(firstKindName + kind));
    lines.push_back(line(getLang("mail_1136", name, rating), COLOR_1));
  }
  return lines.empty() ? line(getLang("mail_1137")) : column({.gap = 4}, std::move(lines));
}

NodeRef officersOf(const ReportSide& side) {
  Nodes lines;
  for (const auto& officer : side.officers) {
    const auto* row = config<JunguanCfg>().find(officer.id);
    if (!row) continue;
    const auto star = officer.qual > GENERAL_MAX_QUALITY ? getLang("common_star") : "";
    const auto text = getLang(row->name) + star + " " + getLang("codeWord_132", officer.lv);
    const auto style = look::bodyText(17, getQualityColor3b(officer.qual));
    lines.push_back(make<Label>(text, look::fitted(text, style, columnWidth - 16)));
  }
  return lines.empty() ? line(getLang("mail_1133")) : column({.gap = 4}, std::move(lines));
}

NodeRef carrierOf(const ReportSide& side) {
  const auto* row = ShipManager::getShipCfgById(side.shipId);
  if (!row) return line(getLang("mail_1131"));
  const auto name = subColorStr(ShipManager::getShipName(*row, side.shipName, side.shipGrade));
  return column(
      {.gap = 4},
      {line(name + " " + getLang("codeWord_132", side.shipLv), getQualityColor3b(row->color)),
       side.shipPoint > 0 ? line(getLang("mail_1159", formatNumber(double(side.shipPoint))))
                          : nullptr,
       carrierPicture(*row, 130)});
}

NodeRef ammoOf(const ReportSide& side) {
  if (side.ammo.key <= 0 || side.ammo.value <= 0) return line(getLang("ammunition_17"));
  const Thing ammo = itemThing(fitted<std::int32_t>(double(side.ammo.key)));
  return line(ammo.name + " ×" + grouped(side.ammo.value), getQualityColor3b(ammo.quality));
}

NodeRef sideBySide(NodeRef attacker, NodeRef defender) {
  const auto half = [](NodeRef content) {
    return grow(look::inset({.padding = 8, .along = Align::Start}, {std::move(content)}));
  };
  return row({.gap = 8, .across = Align::Fill},
             {half(std::move(attacker)), half(std::move(defender))});
}

NodeRef analysisOf(const ZhanBaoFenXiCfg& row, std::int32_t mapId) {
  const std::pair<std::string, std::string> links[] = {
      {row.btnNum_1, row.open_1}, {row.btnNum_2, row.open_2}, {row.btnNum_3, row.open_3}};
  Nodes buttons;
  for (int i = 0; i < std::min(row.btnNum, 3); ++i) {
    auto style = look::bodyText(19, look::palette::cyan);
    style.underline = true;
    auto link =
        stack({.height = look::measure::touch}, {make<Label>(getLang(links[i].first), style)});
    onTap(*link, [mapId, target = links[i].second] { followRemedy(target, mapId); });
    buttons.push_back(grow(link));
  }
  return look::inset(
      {.gap = 4, .padding = 10, .across = Align::Fill},
      {centred(getLang(row.desc), look::bodyText(17)), engine::row(std::move(buttons))});
}

NodeRef faceOf(const ReportSide& side, const char* roleKey, std::int32_t vip) {
  constexpr float face = 84, textWidth = 184;
  const auto name = fighterName(side.id, side.name);
  Looks looks = side.looks;
  looks.head = side.head;
  const auto under =
      getLang("codeWord_132", side.lv) + (side.corps.empty() ? "" : "  " + side.corps);
  auto above = row({.gap = 8}, {make<Label>(getLang(roleKey), look::quietText(15))});
  if (vip > 0 && isPlayerId(side.id) && !isJapan())
    above->add(make<Label>(getLang("common_Vip_level", vip), look::bodyText(15, COLOR_5)));
  return column(
      {.gap = 3, .width = 200},
      {above, fighterHead(side.id, looks, face),
       make<Label>(name, look::fitted(name, look::bodyText(20, nameFrameColor(looks.nameFrame)),
                                      textWidth)),
       make<Label>(under, look::fitted(under, look::quietText(16), textWidth))});
}

}  // namespace

double lossPercent(const std::vector<WeaponUnit>& brought, const std::vector<UnitLoss>& lost) {
  double all = 0, fallen = 0;
  for (const auto& unit : brought) all += double(unit.amount);
  for (const auto& unit : lost) fallen += double(unit.num);
  return all > 0 && fallen > 0 ? fallen / all * 100 : 0;
}

std::pair<std::string, std::string> resultRemarks(const ArenaReportDetail& report,
                                                  std::int32_t openType) {
  constexpr auto noTroop = "mail_1041", unopposed = "mail_1042", unharmed = "mail_1044";
  const bool isOwn = isOwnView(openType);
  const bool hasAttacked = report.atkerId == the<RoleManager>().getRoleId();
  if (isOwn ? (hasAttacked ? report.defList : report.atkList).empty() : report.defList.empty()) {
    if (isOwn ? hasAttacked : report.result == 1) return {unopposed, noTroop};
    return {noTroop, unopposed};
  }
  return {report.atkerLoseList.empty() ? unharmed : "", report.defLoseList.empty() ? unharmed : ""};
}

void followRemedy(const std::string& link, std::int32_t mapId) {
  constexpr int helper = 18, carriers = 50, warships = 209, qualityTab = 3;
  const auto fields = jumpNumbers(link, 4);
  const auto module = fields[0], index = fields[1], building = fields[2], subIndex = fields[3];

  const Jump toBuilding{.building = building};
  EventName::JUMP_CHECK check{toBuilding};
  dispatchEvent(check);
  if (check.refused) return;
  const bool isCarrierTab = module == carriers && building != 0;
  if (isCarrierTab && subIndex == qualityTab && the<RoleManager>().getLevel() < SHIP_QUALITY_LIMIT)
    return showTip("common_10071", SHIP_QUALITY_LIMIT, getLang("bag_shipQuality"));
  if (module == helper) return open(HelperMod{.funType = index});
  if (module == warships) {
    if (the<BattleShipManager>().isOpen()) go({.module = warships});
    return;
  }
  go({.module = module,
      .loadData = {
          {"index", index}, {"param1", isCarrierTab ? subIndex : building}, {"mapId", mapId}}});
}

std::string fighterName(std::int64_t id, const std::string& sentName) {
  const auto name = isConfiguredId(id) ? fightNameOf(id) : "";
  return name.empty() ? sentName : name;
}

NodeRef fighterHead(std::int64_t id, const Looks& looks, float size) {
  return isPlayerId(id) ? playerHead(looks, size, id) : portrait(9, 5, size);
}

NodeRef outcomeLabel(bool hasWon) {
  return make<Label>(getLang(hasWon ? "circle_won" : "circle_lost"),
                     look::bodyText(19, hasWon ? COLOR_5 : COLOR_7));
}

NodeRef reportHeader(const ArenaReportDetail& report, std::int32_t openType) {
  const bool attackerWon = report.result == 1, hasWon = attackerWon == (report.reportType == 0);
  auto attacker = faceOf(attackerOf(report), "mail_attacker", report.atkVipLv);
  auto defender = faceOf(defenderOf(report), "mail_defender", report.defVipLv);
  NodeRef middle;
  if (openType == MAIL_REPORT_TYPE_3) {
    attacker = column({.gap = 3}, {attacker, outcomeLabel(attackerWon)});
    defender = column({.gap = 3}, {defender, outcomeLabel(!attackerWon)});
    middle = column({}, {brassIcon("crossed-swords", 72)});
  } else {
    auto verdict = look::headlineText(34);
    if (!hasWon) verdict.shades = look::shades(COLOR_6);
    middle = column({.gap = 6},
                    {brassIcon(hasWon ? "laurels-trophy" : "broken-shield", 72),
                     make<Label>(getLang(hasWon ? "mail_victory" : "mail_defeat"), verdict)});
  }
  return look::panel({.padding = {0, 12}, .across = Align::Fill},
                     {row({attacker, grow(middle), defender})}, look::picture::PanelKind::Brackets);
}

NodeRef reportBody(const ArenaReportDetail& report, std::int32_t openType, std::int32_t mapId) {
  Nodes parts;
  const auto add = [&](const char* titleKey, NodeRef content) {
    parts.insert(parts.end(), {look::sectionHead(getLang(titleKey)), std::move(content)});
  };
  const auto* analysis = config<ZhanBaoFenXiCfg>().find(report.loseReason);
  if (analysis && openType != MAIL_REPORT_TYPE_3) add("mail_1134", analysisOf(*analysis, mapId));
  if (isOwnView(openType) && !report.itemList.empty()) {
    std::vector<ItemCount> items;
    for (const auto& [id, amount] : report.itemList) items.push_back({id, amount});
    add("mail_1007", rewards(items));
  }
  const auto attacker = attackerOf(report), defender = defenderOf(report);
  const auto [attackerRemark, defenderRemark] = resultRemarks(report, openType);
  add("mail_losses",
      sideBySide(lossesOf(attacker, attackerRemark), lossesOf(defender, defenderRemark)));
  const std::pair<const char*, NodeRef (*)(const ReportSide&)> sections[] = {
      {"mail_1135", partRatingsOf},
      {"mail_1017", officersOf},
      {"ship_tab1", carrierOf},
      {"ammunition_10", ammoOf}};
  for (const auto& [titleKey, partOf] : sections)
    add(titleKey, sideBySide(partOf(attacker), partOf(defender)));
  return column({.gap = 8, .across = Align::Fill}, std::move(parts));
}

}  // namespace kite
