/*
 * Shows the congress window: a header with the ruling corps and the election countdown, above tabs
 * for the election, the offices, the rights and the treasury. What is drawn is read from the
 * congress manager each time a page is built. Choosing a tab sends the requests for its data, and
 * the answers refresh the window. Buttons send requests too and change no figures themselves, so a
 * new state shows only after an answer. The module at the end ties this together and watches the
 * election time to notice when an election has passed.
 */
#include "kite/event/role/role.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/corps/congress_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/page_banner.h"
#include "kite/module/rank_board.h"
#include "kite/rule/bag/item.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

constexpr std::int32_t ballot = GameDef::ITEM_ID_27000419;

CongressManager& congress() { return the<CongressManager>(); }

// Gives a copy, or a default answer while none has arrived, so callers can read fields without a
// null check. They must take default values, such as an election time of 0, as not known yet.
CongressInfoRsp info() {
  return congress().getCongressInfo() ? *congress().getCongressInfo() : CongressInfoRsp();
}

// The member pointer picks which text of configuration row 1 to show, so one function serves all
// four tabs. Without that row the note is empty.
NodeRef rules(std::string GuohuiCommonTipsCfg::* page) {
  const auto* texts = config<GuohuiCommonTipsCfg>().find(1);
  return note(texts ? getLang(texts->*page) : "");
}

NodeRef government() {
  const auto now = info();
  const auto text = now.corpsName.empty()
                        ? getLang("congress_vacant")
                        : getLang("congress_governs", now.corpsName, now.presidentName);
  // The result may be late, and is then asked for once a second.
  const double counted = std::max(double(now.electionTime), getServerTime()) + 1;
  // With an election time of 1000 and a server time of 990 the countdown ends at 1001. At server
  // time 1005 it ends at 1006, so each rebuild during the delay starts another wait of one second.
  // While the election time is still 0 the countdown ends without a request.
  const auto askForResult = [isKnown = now.electionTime != 0] {
    if (isKnown) congress().reqCongressInfoReq();
  };
  const auto election = countdownTo(
      counted, [](double left) { return getLang("congress_election_in", formatTime(left)); },
      askForResult);
  return pageBanner("gold comb greek-temple",
                    {getLang("congress_banner"), text, {look::festive::timeTag(election)}});
}

// Takes the finished parts and appends the events in the order given. The heading is added only
// when there is something to list.
Nodes withLog(Nodes parts, const std::vector<CongressEvent>& events) {
  if (!events.empty()) parts.push_back(look::sectionHead(getLang("congress_log")));
  for (const auto& event : events)
    parts.push_back(row(
        {.gap = 12, .across = Align::Start},
        {make<Label>(formatTimeToStr(double(event.time)), look::quietText(16)),
         grow(make<Label>(CongressManager::getEventText(event), look::quietText(17, COLOR_1)))}));
  return parts;
}

// Both the vote and the guard dialog use the name "Congress", so closing by that name fits either
// of them.
void showDialog(const std::string& title, NodeRef content) {
  popup(
      corpsPopups(), "Congress",
      look::dialog({.title = title, .closed = [] { closePopup("Congress"); }}, std::move(content)));
}

// The amount is cut to 9999 while still 64 bits wide and only then narrowed to int: 12000 ballots
// give 9999. With none owned a tip appears instead of the dialog.
void vote(const CongressCorps& corps) {
  const int owned = int(std::min<std::int64_t>(CongressManager::getMyShuiPiaoAcount(), 9999));
  if (owned <= 0) return showTip("error_22439");
  const auto votes = amountPicker(1, owned, owned, [](int) {});
  // The callback does nothing because the amount is read from the picker when the sure button is
  // pressed.
  showDialog(getLang("congress_vote"), sheet({note(getLang("congress_vote_for", corps.name)), votes,
                                              dialogButton("common_sure", [votes, id = corps.id] {
                                                congress().reqCongressCorpsPollReq(id,
                                                                                   votes->value());
                                                closePopup("Congress");
                                              })}));
}

// The button keeps its own copy of the corps, since the team list can be replaced while the button
// is on screen. It is greyed in look when no ballots are owned, and vote() answers a press in that
// case with a tip.
NodeRef voteButton(const CongressCorps& corps) {
  auto button = look::button(
      getLang("congress_vote"), [corps] { vote(corps); },
      {.kind = corps.isAdd ? ButtonKind::Green : ButtonKind::Blue, .height = 42, .width = 104});
  button->setGrayLook(CongressManager::getMyShuiPiaoAcount() <= 0);
  return button;
}

// Ranks come from the order of the manager's list, as nothing is sorted here: with two lines
// already stored the next team gets rank 3.
RankView election() {
  RankView view{.nameTitle = "team_title",
                .columns = {{"congress_votes", 110}, {"", 124}},
                .ownRank = "rank_my_team"};
  std::vector<RankLine> lines;
  for (const auto& corps : congress().getTeamList()) {
    lines.push_back({.rank = std::int32_t(lines.size()) + 1,
                     .name = corps.name,
                     .cells = {grouped(corps.value1)},
                     .isOwn = TeamManager::checkIsSameTeam(corps.id),
                     .tapped = [id = corps.id] { team().joining.reqCorpsDetailReq(id); },
                     .last = [corps] { return voteButton(corps); }});
    // The player's own corps stays in the list and is also copied to the separate own line, with a
    // vote button of its own. If it is not in the list, neither own nor action is set.
    if (!lines.back().isOwn) continue;
    view.own = lines.back();
    view.action = voteButton(corps);
  }
  // The lines already have their final form, so the projection passes them through unchanged.
  view.lines = rankLines(lines, std::identity());
  return view;
}

// The position is read when the button is pressed, not when it is built. The scout answer then
// comes back through registerAll and opens showGuard.
NodeRef electionHeader() {
  auto guard = rowButton(
      "congress_guard", [] { congress().reqCongressCityScoutReq(info().pos); }, ButtonKind::Red);
  return section({rules(&GuohuiCommonTipsCfg::election),
                  row({.padding = {8, 0}}, {balance({ballot}), space(), guard})},
                 4);
}

// Units with an amount of 0 or less are left out. Whether the attack button is greyed is decided
// once, from the congress info held when the dialog opens.
void showGuard(CongressCityScoutRsp& guard) {
  std::vector<ItemCount> units;
  for (const auto& unit : guard.unitList)
    if (unit.amount > 0) units.push_back({unit.id, unit.amount});
  auto attack = wideButton(
      "congress_challenge",
      [] {
        congress().reqCongressCityAttackReq();
        closePopup("Congress");
      },
      ButtonKind::Red);
  attack->setGray(info().attacked);
  Nodes icons;
  for (const auto& unit : units) icons.push_back(itemIcon(unit));
  showDialog(
      getLang("congress_guard"),
      sheet({row({.gap = 10}, icons),
             note(getLang("team_power_line", formatNumber(double(guard.power)))),
             note(getLang("congress_guard_text", CongressManager::getCommonCfg().guardBallots)),
             row({attack})}));
}

// These values go into the officer request as they are, Appoint as 0 and Dismiss as 1, so changing
// their order changes what is sent.
enum OfficeChange : std::int32_t { Appoint, Dismiss };

// An unknown office ends this silently before anything is asked. The text key doubles as the
// question's name, which gives appointing and dismissing separate names.
void askToChange(OfficeChange change, std::int32_t officeId, std::int64_t roleId,
                 const std::string& name) {
  const auto* office = config<GuohuiGuanzhiCfg>().find(officeId);
  if (!office) return;
  const auto* question = change == Appoint ? "cityBattle_1060" : "cityBattle_1061";
  ask({.name = question,
       .text = getLang(question, subColorStr(name), getLang(office->name)),
       .yes = [=] { congress().reqCongressSetOfficerReq(change, roleId, officeId); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

NodeRef officeRow(const GuohuiGuanzhiCfg& office) {
  const auto* holder = congress().getOfficeInfo(office.id);
  InfoRow line{.left = holder ? playerHead(holder->looks, 80, holder->roleId)
                              : NodeRef(look::item(1, office.icon)),
               .title = colored(getLang(office.name), COLOR_5) + "  " +
                        (holder ? holder->name : getLang("congress_free_office")),
               .text = getLang("congress_office_tax", office.tax)};
  // Only the president gets buttons, and the row of the president's own office has none.
  if (!congress().isPresident() || office.id == presidentOffice) return infoRow(std::move(line));
  // The button callbacks copy the ids and the name, because the holder's data belongs to the
  // manager and may be replaced before a press.
  const auto id = office.id;
  if (holder) {
    line.right = rowButton(
        "congress_dismiss",
        [id, who = holder->roleId, name = holder->name] { askToChange(Dismiss, id, who, name); },
        ButtonKind::Red);
  } else {
    line.right = rowButton("congress_appoint", [id] {
      // A member who already holds an office is turned away with a tip before the question, so
      // appointing here does not give one person two offices.
      pickMember("congress_appoint", [id](auto& member) {
        if (congress().holdsOffice(member.id)) return showTip("error_22447");
        askToChange(Appoint, id, member.id, member.name);
      });
    });
  }
  return infoRow(std::move(line));
}

// The log comes with the general congress info, while the rows take their holders from the officer
// data.
NodeRef offices() {
  Nodes parts{rules(&GuohuiCommonTipsCfg::offices)};
  for (const auto& office : config<GuohuiGuanzhiCfg>()) parts.push_back(officeRow(office));
  return section(withLog(std::move(parts), info().eventLit));
}

NodeRef rightRow(const GuohuiRightCfg& right) {
  InfoRow line{.left = look::item(5, right.icon),
               .title = getLang(right.name),
               .text = getLang(right.rightdesc)};
  const auto* used = congress().getRightInfo(right.id);
  // Some rights are aimed at a named person. For these the request is sent from the text dialog,
  // with the name; the others are sent straight away.
  const auto use = [id = right.id, needsName = right.needsName()] {
    if (!needsName) return congress().reqCongressUseRightReq(id);
    askForText({"congress_on_whom", "member_name_hint", "common_sure", 12,
                [id](auto& name) { congress().reqCongressUseRightReq(id, name); },
                answeredBy<CongressUseRightRsp>()});
  };
  // A right that was used shows the time left instead of a button, and to everyone, not just the
  // president. With cdTime 5000 and a server time of 4970, 30 seconds remain. When they are over
  // the rights are asked for again, and the answer brings the button back.
  if (used && double(used->cdTime) > getServerTime()) {
    line.right = stack({.width = 132}, {countdownTo(double(used->cdTime), formatTime,
                                                    [] { congress().reqCongressRightInfoReq(); })});
  } else {
    auto button = pricedButton("team_use", {ballot, right.ballots}, use);
    button->setGray(!congress().isPresident());
    line.right = button;
  }
  return infoRow(std::move(line));
}

// The loop steps through the types by number, so ForCorps to ForServer must stay consecutive.
// Rights appear grouped by type in that order.
NodeRef rights() {
  Nodes parts{rules(&GuohuiCommonTipsCfg::rights)};
  for (std::int32_t type = GuohuiRightCfg::ForCorps; type <= GuohuiRightCfg::ForServer; ++type)
    for (const auto id : CongressManager::getPolicyList(type))
      parts.push_back(rightRow(*CongressManager::getPolicyCfg(id)));
  return section(std::move(parts));
}

// The gold sum is 0 unless the price is in gold: a price of 50 gold passes 50 to spendGold, a
// price in another item passes 0. The button is greyed once the donations made reach the limit, as
// at 3/3.
NodeRef donationRow(const GuohuiDonateCfg& kind) {
  const auto done = congress().getDonateInfo(kind.id);
  const auto gold = kind.cost.id == GameDef::ITEM_GOLD ? kind.cost.count : 0;
  auto button = pricedButton("team_donate", kind.cost, [gold, key = kind.id] {
    spendGold("team_donate_ask", gold, [key] { congress().reqCongressDonateReq(key); });
  });
  button->setGray(done >= kind.limit);
  return infoRow({.left = itemIcon({kind.cost.id}),
                  .title = itemThing(kind.cost.id).name + "  " +
                           colored(formatText("%d/%d", done, kind.limit), COLOR_7),
                  .text = getLang("congress_donation_gain", kind.ballots, kind.gems),
                  .right = button});
}

// The log here is the treasury's own and comes with its funds, not with the congress info.
NodeRef treasury() {
  const auto& funds = congress().getGuoKuInfo();
  auto collect =
      rowButton("congress_collect", [] { congress().reqCongressGetTaxReq(); }, ButtonKind::Green);
  collect->setGray(!congress().isTaxWaiting());
  Nodes parts{rules(&GuohuiCommonTipsCfg::treasury),
              infoRow({.left = itemIcon({GameDef::ITEM_GEM}),
                       .title = getLang("congress_funds", funds.gems),
                       .text = getLang("congress_funds_text"),
                       .right = collect})};
  for (const auto& kind : config<GuohuiDonateCfg>()) parts.push_back(donationRow(kind));
  return section(withLog(std::move(parts), funds.eventList));
}

// Turns the yes or no into a badge count of 1 or 0. It serves both the treasury tab and the
// congress entry in the corps window.
int taxWaiting() { return congress().isTaxWaiting(); }

// A player without a corps has no member list to ask for. Members are needed when the president
// picks someone to appoint.
void askOffices() {
  if (the<RoleManager>().isInGroup()) team().members.reqCorpsMemberListReq();
  congress().reqCongressOfficerInfoReq();  // the last question says which window is looked at
}

// Holds functions rather than finished nodes, so header and pages are built from the data of the
// moment. The order of the tabs matters, because the event that opens the window picks one by
// index.
const DataWindow window{
    .title = "congress_title",
    .header = government,
    .tabs = {{.label = "congress_election",
              .page = rankPage(election, electionHeader),
              .chosen = [] { congress().reqCongressCorpsListReq(); }},
             {.label = "congress_offices", .page = scrollPage(offices), .chosen = askOffices},
             {.label = "congress_rights",
              .page = scrollPage(rights),
              .chosen =
                  [] {
                    congress().reqCongressOfficerInfoReq();
                    // Stays after the officer request, by the rule in askOffices that the last
                    // question tells which window is looked at.
                    congress().reqCongressRightInfoReq();
                  }},
             {.label = "congress_treasury",
              .page = scrollPage(treasury),
              .chosen =
                  [] {
                    congress().reqCongressGuoKuInfoReq();
                    congress().reqCongressDonateInfoReq();
                  },
              .badge = taxWaiting}}};

class CongressModule final : public DataModule {
 public:
  CongressModule() : DataModule(window) {}

 private:
  int firstTab() const override { return loadData<CongressMod>().index; }

  void doLoad() override {
    // Before the congress opens, a tip gives the days left and the window closes. Neither the info
    // request nor the base class's loading takes place then.
    if (const auto days = CongressManager::getCongressOpenDay(); days > 0) {
      showTip("congress_opens_in", days);
      return close();
    }
    congress().reqCongressInfoReq();
    DataModule::doLoad();
  }

  void doUnLoad(Reopen reopen) override {
    // The exchange clears the flag, so several donations in one visit lead to a single
    // announcement request when the window unloads.
    if (std::exchange(_hasDonated, false)) congress().reqCongressDonateAnnReq();
    DataModule::doUnLoad(reopen);
  }

  void registerAll() override {
    // These answers need only a redraw, since the pages read their data from the managers and the
    // module stores none of it.
    refreshOn<CongressOfficerInfoRsp, CongressSetOfficerRsp, CongressGuoKuInfoRsp,
              CongressGetTaxNotify, CongressDonateInfoRsp, CongressRightInfoRsp,
              CongressUseRightRsp, CongressCorpsListRsp, CongressCorpsPollRsp,
              EventName::TEAM_CHANGE>();
    // The first answer finds 0 and only stores the time. If 1000 is followed by 1000 the window is
    // just redrawn; if it is followed by 2000 that election has passed, and the requests are sent
    // again as well.
    on<CongressInfoRsp>([this](auto& now) {
      const auto before = std::exchange(_electionTime, now.electionTime);
      if (before != 0 && before != now.electionTime) tabs().askAgain();  // the votes are counted
      refresh();
    });
    on<CongressDonateRsp>([this] { _hasDonated = true; }, &View::refresh);
    on<CongressCityScoutRsp>(ifAskedHere(showGuard));
  }

  // Set by the answer to a donation, not by the press, so a donation that got no answer does not
  // count.
  bool _hasDonated = false;
  // The time in the last congress info this window received; 0 until the first one.
  std::int64_t _electionTime = 0;
};

const ModuleRow<CongressModule, CongressMod> table{{.number = 74}};
const CorpsEntry<CongressMod> entry{{"congress_title", "gold comb greek-temple", 100, taxWaiting}};

}  // namespace
}  // namespace kite
