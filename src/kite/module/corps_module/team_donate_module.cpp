// Donations to the corps's buildings and to its technologies.
#include "kite/config/corps/super_weapon.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/corps/super_weapon_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/page_banner.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/bar.h"

namespace kite {

// Opened from a technology's row, or by TechModule when its caller names a technology.
struct TechDonateMod {
  std::int32_t techId = 0;
};

namespace {

using namespace engine;

const ListStyle listStyle{.gap = 8, .padding = 14};

NodeRef underBanner(const char* picture, const char* title, const char* text, NodeRef figures) {
  return column({.across = Align::Fill},
                {pageBanner(picture, {getLang(title), getLang(text)}), std::move(figures)});
}

// Shared by the corps and technology donations. The donations of a type form a sequence, and done,
// the number already made, picks the next one.
NodeRef donationRow(DonateFor purpose, std::int32_t type, std::int32_t done,
                    const std::function<void(std::int32_t key)>& send) {
  const auto* next = nextDonation(purpose, type, done);
  // With today's donations used up, the first of the sequence still supplies the icon and name. If
  // even that is missing, the type has no donations and the row is an empty node.
  const auto* shown = next ? next : nextDonation(purpose, type, 0);
  if (!shown) return make<Node>();
  // Counts the sequence by asking until null comes back. With three donations, steps 0, 1 and 2
  // exist and 3 does not, so after one donation the title shows 1/3. The numbering must therefore
  // have no gaps.
  std::int32_t most = 0;
  while (nextDonation(purpose, type, most)) ++most;
  InfoRow line{.left = itemIcon({shown->cost.id}),
               .title = itemThing(shown->cost.id).name + "  " +
                        colored(formatText("%d/%d", done, most), COLOR_7),
               .text = getLang("team_donated_today")};
  // Only a donation that is still open replaces the text about today and gets a button.
  if (next) {
    line.text = getLang(purpose == DonateFor::Level ? "team_donation_gain" : "team_tech_gain",
                        next->gongxian, next->points);
    // Stays 0 for a cost in any other item, so spendGold is told of gold only when gold is really
    // spent.
    const auto gold = next->cost.id == GameDef::ITEM_GOLD ? next->cost.count : 0;
    // send is a reference to the caller's function, which can be gone by the time of the press.
    // The capture copies it, along with the gold and the donation's id.
    line.right = pricedButton("team_donate", next->cost, [=, key = next->id] {
      spendGold("team_donate_ask", gold, [=] { send(key); });
    });
  }
  return infoRow(std::move(line));
}

NodeRef levelDonationRow(std::int32_t type) {
  return donationRow(DonateFor::Level, type, team().growth.getLevelDonateInfo(type),
                     [](auto key) { team().growth.reqCorpsLvDonateReq(key); });
}

std::vector<CaptionedFigure> funds() {
  return {{"team_construction", grouped(corpsRecord().conTtl)},
          {"team_my_contribution", grouped(the<RoleManager>().getPersonalContribute())}};
}

// What "Donate all" gives away: everything of today but the gold, as far as the player can pay.
std::string allDonations() {
  std::string list;
  // Each type is reckoned by itself, and stopping at one does not keep the later ones off the
  // list.
  for (const auto type : donationTypes(DonateFor::Level)) {
    // A local copy that the loop moves forward to look ahead; nothing is sent or recorded here.
    auto done = team().growth.getLevelDonateInfo(type);
    ItemCount given;
    while (const auto* next = nextDonation(DonateFor::Level, type, done++)) {
      const auto& [id, count] = next->cost;
      // Gold, or the first step the player cannot pay, ends the type. With 250 owned and steps of
      // 100 each, the totals 100 and 200 pass, 300 does not, and 200 is listed.
      if (id == GameDef::ITEM_GOLD || itemThing(id).owned < given.count + count) break;
      // The sum keeps the id of the latest step, so it holds only while the steps of one type cost
      // the same item.
      given = {id, given.count + count};
    }
    if (given.count > 0) addToList(list, grouped(given.count) + " " + nameInText(given.id));
  }
  return list;
}

NodeRef donationHeader() {
  const auto donateAll = [] {
    const auto all = allDonations();
    if (all.empty()) return team().growth.reqCorpsDonateReq(0);  // the refusal says why
    ask({.name = "TeamDonateModule:all",
         .text = getLang("team_donate_all_ask", all),
         .still = [all] { return allDonations() == all; },
         .yes = [] { team().growth.reqCorpsDonateReq(0); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  };
  auto all = rowButton("team_donate_all", donateAll);
  // Gray when there is nothing to give, yet donateAll still handles a press in that state to bring
  // up the refusal.
  all->setGrayLook(allDonations().empty());
  return figureHeader(funds(), all);
}

// One row of the buildings page. The name and text are language keys, and the pointers refer to
// string literals, so nothing here needs freeing.
struct Hall {
  CorpsBuilding type;
  const char *name, *text, *icon;
  std::int32_t level;
};

std::vector<Hall> halls() {
  // Null as long as no welfare data is there; the hall is then listed at level 0.
  const auto* welfare = team().welfare.getWelfareData();
  return {{CorpsHall, "team_hall", "team_hall_text", "capitol", team().getTeamLevel()},
          {TechHall, "team_tech_hall", "team_tech_hall_text", "erlenmeyer",
           team().growth.getKeJiLevel()},
          {WelfareHall, "team_welfare_hall", "team_welfare_hall_text", "present",
           welfare ? welfare->level : 0},
          {SuperWeaponHall, "team_weapon_hall", "team_weapon_hall_text", "missile-pod",
           team().getSuperWeaponBuildLv()}};
}

// Takes technologies of exactly this level, not those below it, and only from families that are
// made. The result is empty for a level that brings no new weapon, for which gainOf has its own
// text.
std::string weaponsOfLevel(std::int32_t level) {
  std::string names;
  for (const auto& tech : config<SuperWeaponTecCfg>()) {
    const auto* weapon = config<SuperWeaponCfg>().find(tech.weaponId);
    if (weapon && tech.level == level && SuperWeaponManager::isMade(superWeaponFamily(weapon->id)))
      addToList(names, getLang(weapon->name));
  }
  return names;
}

// What a hall brings when it reaches a level.
NodeRef gainOf(CorpsBuilding hall, std::int32_t level) {
  // Matters only to the welfare hall, so a missing row is checked after the other halls have
  // returned.
  const auto* welfare = config<JianzhuShengjiCfg>().find(level);
  const auto line = [](const std::string& gain) {
    const auto text = gain.empty() ? getLang("team_weapon_hall_none") : colored(gain, COLOR_2);
    return richText(getLang("talent_next", text), look::quietText(17));
  };
  if (hall == CorpsHall) return line(getLang("team_hall_gain", memberLimit(level)));
  if (hall == TechHall) return line(getLang("team_tech_hall_gain", level));
  if (hall == SuperWeaponHall) return line(weaponsOfLevel(level));
  if (!welfare) return nullptr;
  return row({.gap = 8}, {make<Label>(getLang("build_next"), look::quietText(17)),
                          rewards(welfare->fuli, {.side = 44, .gap = 6})});
}

NodeRef hallRow(const Hall& hall) {
  const auto funds = corpsRecord().conTtl;
  // An empty cost stands for the highest level and decides the rest of the row: no gain, no
  // upgrade button, a bar measured against the funds themselves and the text for the top level.
  // From level 1000 on, no cost is looked up.
  const auto cost = hall.level < 1000 ? corpsUpgradeCost(hall.type, hall.level) : std::nullopt;
  InfoRow line{
      .left = look::item(4, hall.icon),
      .title = getLang("team_with_level", getLang(hall.name), hall.level),
      .text = getLang(hall.text),
      .under = column(
          {.gap = 6, .across = Align::Start},
          {cost ? gainOf(hall.type, hall.level + 1) : nullptr,
           look::bar({look::BarKind::Yellow, 330}, double(funds), double(cost.value_or(funds)),
                     cost ? outOf(funds, *cost) : getLang("team_max_level"))})};
  if (cost && TeamManager::isTeamOfficial()) {
    // The request names the level to reach, fixed when the row is built, rather than just asking
    // for one more.
    auto button = rowButton("common_upgrade_text", [type = hall.type, next = hall.level + 1] {
      team().growth.reqCorpsLvUpReq(type, next);
    });
    // Besides the funds, the corps level limits every hall but the corps hall itself. In a corps
    // of level 5 a technology hall at 4 can rise, while one at 5 waits for the corps hall.
    button->setGrayLook(funds < *cost ||
                        (hall.type != CorpsHall && hall.level >= team().getTeamLevel()));
    line.right = button;
  }
  return infoRow(std::move(line));
}

// PlayerAttrNotify is among the messages because the figures and the "Donate all" list depend on
// what the player owns, not just on the corps. Building rows take their own heights, since the
// gain under a hall can be a line of text, a row of rewards or nothing.
const DataWindow donations{
    .title = "team_donate",
    .header = resourceStrip,
    .tabs = {{.label = "team_donations",
              .page = listPage([] { return donationTypes(DonateFor::Level); }, levelDonationRow, "",
                               listStyle, donationHeader),
              .chosen = [] { team().growth.reqCorpsLvDonateInfoReq(); }},
             {.label = "team_buildings",
              .page = listPage(halls, hallRow, "",
                               {.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14},
                               [] {
                                 return underBanner("ocean city capitol", "team_halls_banner",
                                                    "team_halls_text", figureHeader(funds()));
                               }),
              .chosen =
                  [] {
                    // Two requests, because halls reads the technology hall's level from growth
                    // and the welfare hall's from welfare.
                    team().growth.reqCorpsTechInfoReq();
                    team().welfare.reqCorpselfareInfoReq();
                  }}},
    .refreshOn = messages<CorpsLvDonateInfoRsp, CorpsLvDonateRsp, CorpsDonateRsp, CorpsLvUpRsp,
                          CorpsInfoRsp, CorpsTechInfoRsp, CorpsWelfareInfoRsp, PlayerAttrNotify>()};

// When it closes, the corps's news tell what the player has earned in it.
class TeamDonateModule final : public DataModule {
 public:
  TeamDonateModule() : DataModule(donations) {}

 private:
  int firstTab() const override { return loadData<TeamDonateMod>().index; }
  void doUnLoad(Reopen reopen) override {
    auto& growth = team().growth;
    // The player can have left the corps while the window was open, and without one there is
    // nowhere to announce to. A visit that earned nothing is not announced either.
    if (growth.getLvDonateGX() > 0 && the<RoleManager>().isInGroup())
      growth.reqCorpsDonateAnnReq(growth.getLvDonateGX());
    // Comes after the announcement, which still needs the sum, and outside the condition, so that
    // a sum that was not announced does not carry over to the next visit.
    growth.resetLvDonateGX();
    DataModule::doUnLoad(reopen);
  }
};

// A technology stays at or below the technology hall's level, and its table must have a next row.
// With the hall at 5, one at level 4 can rise to 5, but one at 5 cannot. Both the row's button and
// the sheet rely on this.
bool canRise(const IdLvValue& tech) {
  return tech.lv < team().growth.getKeJiLevel() && techLevelCfg(tech.id, tech.lv + 1);
}

InfoRow techLine(std::int32_t techId) {
  const auto tech = team().growth.getTechInfo(techId);
  // Name, icon and description come from the row of level 1, because a technology not yet raised
  // may have no row of its own; now is then null and the bonus is shown as 0.
  const auto *first = techLevelCfg(techId, 1), *now = techLevelCfg(techId, tech.lv);
  if (!first) return {};
  // Null at the highest level, and the bar is then drawn full as 1 of 1.
  const auto* next = tech.lv < 999 ? techLevelCfg(techId, tech.lv + 1) : nullptr;
  // The table holds hundredths of a percent, so 250 is shown as 2.5.
  auto bonus = getLang(first->desc, now ? double(now->shuzhi) / 100 : 0);
  if (next)
    bonus += getLang("team_tech_next",
                     colored(formatText("+%s%%", double(next->shuzhi) / 100), COLOR_2));
  // The colour rises every three levels: 0 to 2 give 2, 3 to 5 give 3, 6 to 8 give 4, and from 9
  // on it stays at 5.
  auto icon = look::item(std::clamp(2 + tech.lv / 3, 2, 5), first->icon);
  if (team().growth.isShowRecommend(techId)) icon->setRibbon(getLang("team_tech_pick"));
  return {.left = icon,
          .title = getLang("team_with_level", getLang(first->name), tech.lv),
          .text = bonus,
          .under = look::bar({look::BarKind::Blue, 330}, next ? double(tech.curVal) : 1,
                             next ? double(next->points) : 1,
                             next ? outOf(tech.curVal, next->points) : getLang("team_max_level"))};
}

NodeRef techRow(std::int32_t techId) {
  auto line = techLine(techId);
  const bool rises = canRise(team().growth.getTechInfo(techId));
  auto button = rowButton("team_donate", [=] {
    if (rises) return open(TechDonateMod{techId});
    // Tells the two refusals apart: either the table has no further level, or the technology hall
    // is too low for it. The level is read again at the press.
    const bool isAtMost = !techLevelCfg(techId, team().growth.getTechInfo(techId).lv + 1);
    showTip(isAtMost ? "error_22423" : "error_22424");
  });
  button->setGrayLook(!rises);
  line.right = button;
  return infoRow(std::move(line));
}

NodeRef techSheet(const TechDonateMod& mod) {
  const auto techId = mod.techId;
  // A donation can lift the technology to its limit while the sheet is open; the refresh on the
  // reply then finds nothing left to give to.
  if (!canRise(team().growth.getTechInfo(techId))) return nullptr;
  Nodes parts{infoRow(techLine(techId))};
  // Today's count is kept by donation type and not by technology, so a donation to one technology
  // also uses up a step for the others. Only the request names the technology.
  for (const auto type : donationTypes(DonateFor::Tech))
    parts.push_back(
        donationRow(DonateFor::Tech, type, team().growth.getTechDonateInfo(type),
                    [techId](auto key) { team().growth.reqCorpsTechDonateReq(techId, key); }));
  return section(std::move(parts));
}

Tab techTab(const char* label, std::int32_t tab) {
  const auto techs = [tab] {
    const auto ids = CorpsGrowth::getFightKeJiCfg(tab);
    // Must run before the ids go out, since techRow calls getTechInfo for each of them.
    team().growth.onParseKeJiInfo(ids);
    return ids;
  };
  const auto header = [] {
    return underBanner(
        "jade comb erlenmeyer", "team_tech_banner", "team_tech_banner_text",
        figureHeader(
            {{"team_tech_hall", getLang("common_role_level", team().growth.getKeJiLevel())},
             {"team_donations_today", std::to_string(team().growth.getTodayDonateNum())}}));
  };
  return {label, listPage(techs, techRow, "", listStyle, header)};
}

const DataWindow technologies{
    .title = "team_technology",
    .header = resourceStrip,
    .tabs = {techTab("team_tech_combat", 1), techTab("team_tech_growth", 2)},
    .refreshOn = messages<CorpsTechInfoRsp, CorpsTechDonateRsp, PlayerAttrNotify>()};

class TechModule final : public DataModule {
 public:
  TechModule() : DataModule(technologies) {}

 private:
  // A technology named by the caller outranks the tab: the tab whose list contains it is opened.
  // The index counts only when neither list has it. The numbers 1 and 2 must match those given to
  // techTab.
  int firstTab() const override {
    const auto& [index, techId] = loadData<TechMod>();
    for (const int tab : {1, 2})
      if (std::ranges::count(CorpsGrowth::getFightKeJiCfg(tab), techId) > 0) return tab;
    return index;
  }
  // The levels are requested first, and the sheet is opened only after the base class has loaded
  // the window it belongs to. A param of 0 names no technology and opens no sheet.
  void doLoad() override {
    team().growth.reqCorpsTechInfoReq();
    DataModule::doLoad();
    if (const auto techId = loadData<TechMod>().param) open(TechDonateMod{techId});
  }
};

const ModuleRow<TeamDonateModule, TeamDonateMod> donateRow{{.number = 49}};
const ModuleRow<TechModule, TechMod> techModuleRow{{.number = 69}};
const auto techDonation =
    sheetWindow<TechDonateMod>({.title = "team_donate",
                                .content = techSheet,
                                .refreshOn = messages<CorpsTechInfoRsp, CorpsTechDonateRsp>()});

const MembersOnly<TeamDonateMod, TechMod, TechDonateMod> membersOnly;
const CorpsEntry<TeamDonateMod> donateEntry{{"team_donate", "gold rays gold", 20}};
const CorpsEntry<TechMod> techEntry{{"team_technology", "jade comb erlenmeyer", 30}};

}  // namespace
}  // namespace kite
