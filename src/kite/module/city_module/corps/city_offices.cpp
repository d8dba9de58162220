/*
 * Builds the page of city offices, the sheet of a single office and the window in which the chief
 * fills or clears offices. Grid cells and appointment rows both lead to the office sheet by office
 * id. Each view reads holders from the shared office data when it is drawn, so the listed messages
 * are enough to bring it up to date. A change of holder starts in an appointment row, passes
 * through one confirmation and leaves as a request. No view changes the office data itself.
 */
#include "kite/event/bag/red_packet.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/corps/corps_windows.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/node_page.h"
#include "kite/module/sheet_window.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// The offices of the cities: who holds them, what they give, and the chief's appointments.
namespace kite {
namespace {

using namespace engine;

CityOffices& offices() { return cityWar().offices; }

// Gives an empty string for an id without a config row, so callers can put the result into a text
// unchecked.
std::string officeName(std::int32_t officeId) {
  const auto* office = config<ChengShiGuanZhiCfg>().find(officeId);
  return office ? getLang(office->name) : "";
}

// A null holder stands for a vacant office. The throne is drawn at 0.6 of the side within a box of
// the full side, such as 66 in 110, so vacant and held cells line up.
NodeRef holderHead(const CityOfficeRecord* holder, float side) {
  if (holder) return playerHead({holder->head}, side);
  return look::inset({.width = side, .height = side}, {brassIcon("throne-king", side * 0.6f)});
}

NodeRef officeCell(std::int32_t officeId, float side) {
  constexpr float textWidth = 176;
  const auto* holder = offices().getOfficeInfo(officeId);
  // The null test must come first, because a vacant office has no record to read a corps from.
  const bool isOurs = holder && holder->corpsId == role().junTuanId;
  auto cell = look::panel({.gap = 6, .padding = {6, 12}},
                          {holderHead(holder, side),
                           plainLabel(officeName(officeId), look::bodyText(17, COLOR_5), textWidth),
                           plainLabel(holder ? holder->name : getLang("cityBattle_1059"),
                                      look::bodyText(17, isOurs   ? holderColor(holder->corpsId)
                                                         : holder ? COLOR_1
                                                                  : COLOR_7),
                                      textWidth)});
  // The id is captured by value, since the tap comes long after this function has returned.
  onTap(*cell, [=] { open(CityOfficeMod{officeId}); });
  return cell;
}

// The president of the map gets a larger cell of his own above the other offices, which follow in
// three columns in the order of getOfficeList.
NodeRef officeGrid(std::int32_t mapId) {
  Nodes cells;
  for (const auto id : offices().getOfficeList(mapId)) cells.push_back(officeCell(id, 76));
  return pageOf({officeCell(getPresidentId(mapId), 110), inColumns(std::move(cells), 3)});
}

// Sums up the player's own offices. No map is passed to officesOf, so the bar shows the same names
// and the same total under both map tabs.
NodeRef ownOfficeBar() {
  const auto names = offices().namesOf(the<RoleManager>().getRoleId());
  std::int32_t rate = 0;
  // jiacheng is in hundredths of a percent. The sum is taken before the division: 1250 and 250
  // give 1500, shown as 15%, while dividing each one first would lose a percent.
  for (const auto* office : offices().officesOf(the<RoleManager>().getRoleId()))
    rate += office->jiacheng;
  const auto line = [](const char* key, const std::string& value) {
    return richText(getLang(key) + "  " + colored(value, COLOR_5));
  };
  auto words = column({.gap = 2, .across = Align::Fill},
                      {line("cityBattle_1013", names.empty() ? getLang("common_none") : names),
                       line("cityBattle_1014", std::to_string(rate / 100) + "%")});
  auto appoint = look::button(getLang("cityBattle_1012"), [] { open(JobSettingMod{}); });
  // For anyone but the chief the button's place holds a null.
  return look::bottomBar({grow(words), TeamManager::isChief() ? appoint : nullptr});
}

// With no notices left, a tip appears and the office sheet stays open. Otherwise the writing
// window gets the office and the number left, and the sheet behind it closes.
void writeNationMail(std::int32_t officeId) {
  if (offices().getNoticeNum() <= 0) return showTip("cityBattle_1063");
  open(SmallHornMod{0, officeId, offices().getNoticeNum()});
  closeModule<CityOfficeMod>();
}

// Returns an empty list unless the viewer is the president and the office shown has a holder. The
// president is looked up without a map, so the map of the office shown plays no part in the
// choice.
Nodes presidentButtons(std::int32_t officeId) {
  const auto* president = offices().getOfficeInfo(getPresidentId());
  if (!president || president->id != the<RoleManager>().getRoleId() ||
      !offices().getOfficeInfo(officeId))
    return {};
  const auto notOpen = [] { showTip("commanderList_1021"); };
  return {
      wideButton("cityBattle_1015", notOpen, look::ButtonKind::Blue, 170),
      wideButton("cityBattle_1016", notOpen, look::ButtonKind::Blue, 170),
      wideButton(
          "cityBattle_1017", [=] { writeNationMail(officeId); }, look::ButtonKind::Yellow, 190)};
}

// The bonuses in words, for the help of an office that grows with its factory city.
std::string bonusText(const ChengShiGuanZhiCfg& office, std::int32_t capacity) {
  std::string text;
  // Properties come from the office and the capacity of its city. One that has no config row is
  // left out of the text instead of stopping it.
  for (const auto& [id, value] : officeProperties(office, capacity)) {
    const auto* property = config<ShuXingBiaoCfg>().find(id);
    if (!property) continue;
    // Value type 2 marks a rate kept in hundredths of a percent, so 550 is written as 5.5. Values
    // of other types are written as they are.
    const bool isRate = property->valueType == 2;
    text += getLang(isRate ? "cityBattle_1165" : "cityBattle_1164", getLang(property->attrDes),
                    isRate ? double(value) / 100 : double(value)) +
            "\n";
  }
  return text + getLang("cityBattle_1166", office.jiacheng / 100);
}

// Returns null when the id has no config row; everything below relies on that row.
NodeRef officeSheet(const CityOfficeMod& mod) {
  const auto* office = config<ChengShiGuanZhiCfg>().find(mod.ofId);
  if (!office) return nullptr;
  const CityView city(office->belongto);
  const auto* holder = offices().getOfficeInfo(office->id);
  // This one capacity feeds the property lines, the level text and the help, so the three agree
  // within one drawing.
  const auto capacity = cityWar().getFactoryCapLv(office->belongto);
  const auto about = holder ? getLang("cityBattle_1043", holder->name, holder->corpsName,
                                      holder->lv, formatNumber(double(holder->power)))
                            : getLang("cityBattle_1059");
  Nodes parts{
      row({.gap = 18}, {holderHead(holder, 120), grow(make<Label>(about, look::bodyText(20)))}),
      row({look::honour(getLang(office->name))}),
      look::sectionHead(getLang("city_office_of", city.name()))};
  for (const auto& [id, value] : officeProperties(*office, capacity))
    parts.push_back(propertyLine(id, double(value)));
  parts.push_back(attributeLine(getLang("cityBattle_1014"),
                                std::to_string(office->jiacheng / 100) + "%", "", "", "two-coins"));
  // The level and its help are shown just for factory cities. The help repeats the bonuses in
  // words through bonusText.
  if (city.isFactory()) {
    const auto level = getLang("cityBattle_1103", capacity);
    parts.push_back(row(
        {.gap = 10}, {richText(level), helpButton("Act12015Panel:onClickTips",
                                                  getLang("cityBattle_1163", getLang(office->des),
                                                          level, bonusText(*office, capacity)))}));
  }
  // The row is empty for anyone but the president, as presidentButtons then returns nothing.
  parts.push_back(row({.gap = 10}, presidentButtons(office->id)));
  return sheet(std::move(parts));
}
// The number of nation mails is asked for on opening, because writeNationMail tests it before it
// lets the president write.
const auto officeWindow = sheetWindow<CityOfficeMod>(
    {.title = "city_office",
     .content = officeSheet,
     .refreshOn = messages<CityOfficeNotify, CityCnInfoRsp, CityCnInfoNotify>(),
     .opened = [](auto&) { offices().reqCityNationMailNumReq(); }});

// The value goes out as the last argument of the set-office request, Appoint as 0 and Dismiss as
// 1, so the order of the names must stay.
enum Change : std::int32_t { Appoint, Dismiss };

// Both appointing and dismissing end here. The request is sent only from the yes handler, so
// closing the question changes nothing.
void confirmChange(Change change, std::int32_t officeId, std::int64_t roleId,
                   const std::string& name) {
  auto text = getLang(change == Appoint ? "cityBattle_1060" : "cityBattle_1061", subColorStr(name),
                      officeName(officeId));
  bool givesUpOther = false;  // a player holds one office on each map
  const auto* wanted = config<ChengShiGuanZhiCfg>().find(officeId);
  for (const auto* held : offices().officesOf(roleId)) {
    // Only an appointment can cost the player another office, and only one with the same kuafu
    // value as the wanted one. An office on the other map or the wanted office itself is passed
    // over.
    if (change != Appoint || !wanted || held->kuafu != wanted->kuafu || held->id == officeId)
      continue;
    givesUpOther = true;
    text += "\n" + getLang("city_office_given_up", subColorStr(name), getLang(held->name));
  }
  // When an office would be given up, the option to skip the question for today is withheld, so
  // that the loss is not hidden by an earlier choice of that option here.
  ask({.name = "JobListCell:onClickGrant",
       .text = text,
       .yes = [=] { offices().reqCitySetOffcieReq(officeId, roleId, change); },
       .noShowTip = givesUpOther ? AlertNoShowTips::NONE : AlertNoShowTips::NO_TIP_TODAY});
}

// The list holds a record for vacant offices too; an empty name tells them apart. The row then
// passes null to holderHead and offers to pick a member instead of dismissing one.
NodeRef jobRow(const CityOfficeRecord& office) {
  const auto id = office.officeId;
  const bool isHeld = !office.name.empty();
  // Picking a member does not appoint yet: the choice goes on to confirmChange with this row's
  // office.
  const auto pick = [=] {
    pickMember("cityBattle_1040",
               [=](auto& member) { confirmChange(Appoint, id, member.id, member.name); });
  };
  // Capturing the reference by value copies the whole record, so the dismissal names the holder
  // the row showed even if the list has been replaced since.
  const auto dismiss = [=] { confirmChange(Dismiss, id, office.id, office.name); };
  return infoRow({.left = holderHead(isHeld ? &office : nullptr, 72),
                  .title = officeName(id),
                  .text = isHeld ? subColorStr(office.name) : getLang("cityBattle_1059"),
                  .right = row({.gap = 10}, {look::helpButton([=] { open(CityOfficeMod{id}); }),
                                             isHeld ? smallButton("cityBattle_1041", dismiss,
                                                                  look::ButtonKind::Red)
                                                    : smallButton("commanderList_1042", pick)})});
}

NodeRef jobSheet(const JobSettingMod&) {
  Nodes rows;
  for (const auto& office : offices().getTeamOfficeInfoList()) rows.push_back(jobRow(office));
  // This note also stands in while the office list has not arrived yet.
  if (rows.empty()) rows.push_back(note(getLang("cityBattle_1174")));
  return sheet({row({.gap = 8}, {grow(richText(getLang("cityBattle_1042"))),
                                 helpButton("JobSettingModule:onClickTipsBtn", cityHelp(7))}),
                scrollBeyond(620, column({.gap = 8, .across = Align::Fill}, rows))});
}

const auto appointments = sheetWindow<JobSettingMod>(
    {.title = "cityBattle_1012",
     .content = jobSheet,
     .refreshOn = messages<CityTeamOfficeListRsp, CitySetOffcieRsp, CityOfficeNotify>(),
     .opened = [](auto&) {
       // The first request fills the rows, the second the members that can be picked for a vacant
       // office.
       offices().reqCityTeamOfficeListReq();
       team().members.reqCorpsMemberListReq();
     }});
// The rally window ControlChoiceCityMod is built in team_city_module.cpp but listed here beside
// the appointments.
const MembersOnly<JobSettingMod, ControlChoiceCityMod> membersOnly;

}  // namespace

// Both maps share one grid and one bar; just the map id differs. The grid is built inside the
// lambda, so it reads the holders when the page is drawn.
PageMaker officePage() {
  return subTabs(
      {{"cityBattle_1109", scrollPage([] { return officeGrid(WorldMap); }, ownOfficeBar)},
       {"warCenter_1049", scrollPage([] { return officeGrid(CrossServerMap); }, ownOfficeBar)}});
}

}  // namespace kite
