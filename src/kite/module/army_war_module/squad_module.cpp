// Forming a squad: finding one, running one's own, and inviting others.
#include "kite/core/clock.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/name_box.h"
#include "kite/kit/screen/player_card.h"
#include "kite/kit/text/lexicon.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/module/army_war_module/army_war_parts.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/chat/chat.h"

namespace kite {

struct ArmyWarNameMod {};

namespace {

using namespace engine;
using look::ButtonKind;

const ArmyWarZuDuiInfoRsp& squad() {
  static const ArmyWarZuDuiInfoRsp none;
  return armyWar().getBaseInfo() ? *armyWar().getBaseInfo() : none;
}

bool isForming() { return armyWar().getActInfo().stage == ArmyWarForming; }

// The squads of the server.

NodeRef squadRow(const ArmyWarRankRow& row) {
  const bool isFull = row.value >= squadSize;
  const auto members = std::to_string(row.value) + "/" + std::to_string(squadSize);
  auto text = getLang("armyWar_36", row.value2);
  if (armyWar().isOwnSquad(row.id)) text = getLang("armyWar_30") + "  " + text;
  return squadMemberWindows().groupRow(
      {.id = row.id,
       .name = row.name,
       .text = text,
       .picture = look::item(armyWar().isOwnSquad(row.id) ? 5
                             : isFull                     ? 1
                                                          : 3,
                             "allied-star", members),
       .applied = row.value1 != 0,
       .joinsAtOnce = row.value3 != 0,
       .canApply = isForming() && !armyWar().isInSquad() && !isFull});
}

NodeRef squadList() {
  Nodes rows{row({.padding = {4, 4}, .along = Lie::Start},
                 {make<Label>(getLang("armyWar_31", squad().list.size()), look::bodyText())})};
  for (const auto& each : squad().list) rows.push_back(squadRow(each));
  if (squad().list.empty()) rows.push_back(note(getLang("armyWar_no_squads")));
  if (!armyWar().isInSquad() && squad().leader != 1) rows.push_back(note(getLang("error_22807")));
  return section(std::move(rows));
}

NodeRef listBar() {
  if (!isForming() || armyWar().isInSquad()) return nullptr;
  NodeRef lead;
  if (squad().leader == 1)
    lead = wideButton("armyWar_33", [] { armyWar().reqArmyWarBackTeamReq(); });
  NodeRef all;
  if (!squad().list.empty())
    all = wideButton(
        "armyWar_80", [] { armyWar().reqArmyWarJoinReq(0); }, ButtonKind::Blue);
  return look::bottomBar({lead ? lead : wayTo("ArenaMod", 1, "armyWar_to_arena"), all});
}

// The player's own squad.

PersonInfo memberOf(const ArmyWarRankRow& row) {
  Looks looks;
  looks.head = row.rank;
  looks.glasses = std::int32_t(row.value3);
  std::string troops;
  for (std::int32_t number = 1; const auto power : {row.level, row.value, row.value1}) {
    if (power > 0)
      troops +=
          (troops.empty() ? "" : "   ") + troopName(number) + ": " + formatNumber(double(power));
    ++number;
  }
  return {.id = row.id,
          .name = row.name,
          .looks = looks,
          .text = troops.empty() ? getLang("armyWar_19") : troops};
}

void askToLeave() {
  ask({.name = "ArmyWarTeamControlPanel:onClickButton",
       .text = getLang(armyWar().isLeader() ? "armyWar_leave_leader" : "armyWar_71"),
       .still = [] { return armyWar().isInSquad(); },
       .yes = [] { armyWar().reqArmyWarExitReq(); }});
}

NodeRef freeSeat() {
  NodeRef button;
  if (isForming() && armyWar().isLeader())
    button = rowButton("armyWar_78", [] { open(ArmyWarInviteMod{}); });
  return infoRow({.left = look::item(1, "character", ""),
                  .title = getLang("armyWar_free_seat"),
                  .text = getLang("armyWar_seats_free"),
                  .right = button});
}

NodeRef ownSquad() {
  if (!armyWar().isInSquad()) return nullptr;
  auto rename = look::roundButton("quill", [] { open(ArmyWarNameMod{}); });
  rename->setVisible(armyWar().isLeader());
  rename->setName("renameSquad");
  Nodes rows{look::panel(
      {.gap = 8, .padding = 14, .across = Lie::Fill},
      {row({.gap = 10}, {make<Label>(squad().teamName, look::titleText(28)), rename}),
       figureLine(
           {{"armyWar_14", squad().leaderName},
            {"topWar_16", formatNumber(double(squad().power))},
            {"rank_role_num", outOf(std::int64_t(squad().memberList.size()), squadSize)}})})};
  for (const auto& each : squad().memberList) {
    const auto member = memberOf(each);
    NodeRef remove;
    if (squadMemberWindows().mayRemove(each.id))
      remove = rowButton(
          "armyWar_39", [member] { squadMemberWindows().askToRemove(member); }, ButtonKind::Red);
    rows.push_back(personRow(member, {remove}));
  }
  for (auto seat = std::ssize(squad().memberList); seat < squadSize; ++seat)
    rows.push_back(freeSeat());
  return section(std::move(rows));
}

NodeRef ownBar() {
  if (!isForming() || !armyWar().isInSquad()) return nullptr;
  constexpr float width = 190;
  auto leave = wideButton("armyWar_38", askToLeave, ButtonKind::Red, width);
  if (!armyWar().isLeader()) return look::bottomBar({leave});
  auto applications = wideButton(
      "team_1255", [] { open(ArmyWarApplyMod{}); }, ButtonKind::Blue, width);
  applications->setBadge(int(armyWar().getApplyList().size()));
  return look::bottomBar(
      {leave, applications,
       wideButton(
           "armyWar_78", [] { open(ArmyWarInviteMod{}); }, ButtonKind::Yellow, width)});
}

class ArmyWarFreeTeamModule final : public TabUIModule {
 public:
  ArmyWarFreeTeamModule() { setTitle(getLang("armyWar_22")); }

 private:
  enum Page { ListPage = 1, OwnPage };

  std::vector<Tab> getTabs() override {
    const auto hasSquad = [] {
      const bool isOut = armyWar().getBaseInfo() && !armyWar().isInSquad();
      if (isOut) the<TipsWordManager>().showKey("armyWar_41");
      return !isOut;
    };
    return {{.label = "armyWar_29",
             .page = scrollPage(squadList, listBar),
             .chosen = [] { armyWar().reqArmyWarZuDuiInfoReq(); }},
            {.label = "armyWar_30",
             .page = scrollPage(ownSquad, ownBar),
             .gate = hasSquad,
             .chosen = [] { armyWar().reqArmyWarApplyListReq(); },
             .badge = [] { return int(armyWar().getApplyList().size()); }}};
  }
  int firstTab() const override { return loadData<ArmyWarFreeTeamMod>().index; }

  void registerAll() override {
    refreshOn<ArmyWarKickOutRsp, ArmyWarTeamRenameRsp, ArmyWarApplyListRsp,
              ArmyWarProcessApplyRsp>();
    // Some squads have requirements that the player doesn't meet, and got no application.
    on<ArmyWarJoinRsp>([this](auto& answer) {
      if (answer.id == 0) armyWar().reqArmyWarZuDuiInfoReq();
      refresh();
    });
    // Whoever has lost the squad is back at the list; its new leader sees the squad.
    on<ArmyWarZuDuiInfoRsp>([this] {
      if (!armyWar().isInSquad() && tabs().getSelectedIndex() == OwnPage)
        tabs().setSelectedIndex(ListPage);
      refresh();
    });
    on<ArmyWarBackTeamRsp>([this] { tabs().setSelectedIndex(OwnPage); });
    on<ArmyWarExitRsp>([this] { tabs().setSelectedIndex(ListPage); });
    on<KfzStateNotify>([](auto& notice) {
      if (notice.id == KfzEvent::ArmyWar) armyWar().reqArmyWarZuDuiInfoReq();
    });
  }
};
const ModuleRow<ArmyWarFreeTeamModule, ArmyWarFreeTeamMod> teams;

class ArmyWarNameModule final : public NameBox {
  void registerAll() override { closeOn<ArmyWarTeamRenameRsp>("install_1005"); }
  NameQuestion question() override {
    return {.title = getLang("armyWar_rename"),
            .prompt = getLang("armyWar_rename_prompt"),
            .name = squad().teamName,
            .longest = 16,
            .words = true,
            .send = [](auto& name) { armyWar().reqArmyWarTeamRenameReq(squad().id, name); }};
  }
};
const ModuleRow<ArmyWarNameModule, ArmyWarNameMod> naming;

// Applications and who may join.

NodeRef applicationsSheet() {
  if (!armyWar().isInSquad()) return nullptr;
  NodeRef limits;
  if (armyWar().isLeader())
    limits = dialogButton("armyWar_77", [] { open(ArmyWarApplySettingMod{}); });
  return column({.padding = {0, 0, 0, limits ? 20.f : 0.f}, .across = Lie::Fill},
                {squadMemberWindows().applicationsSheet(), limits});
}

const auto applications = sheetWindow<ArmyWarApplyMod>(
    {.title = "team_1255",
     .content = [](auto&) { return applicationsSheet(); },
     .refreshOn = messages<ArmyWarApplyListRsp, ArmyWarProcessApplyRsp, ArmyWarZuDuiInfoRsp>(),
     .opened = [](auto&) { armyWar().reqArmyWarApplyListReq(); }});

class ArmyWarApplySettingModule final : public DialogModule {
 public:
  ArmyWarApplySettingModule() { setTitle(getLang("armyWar_77")); }

 private:
  void doLoad() override {
    _room->removeChildren();
    armyWar().reqArmyWarApplyLimitReq();
    DialogModule::doLoad();
  }
  void registerAll() override {
    on<ArmyWarApplyLimitRsp>([this] {
      _room->removeChildren();
      _room->add(squadMemberWindows().limitsSheet());
    });
    on<ArmyWarSettingLimitRsp>([this] { close(); });
    on<ArmyWarZuDuiInfoRsp>([this] {
      if (!armyWar().isLeader()) close();
    });
  }
  NodeRef initUI() override { return _room; }

  const BoxRef _room = column({.across = Lie::Fill}, {});
};
const ModuleRow<ArmyWarApplySettingModule, ArmyWarApplySettingMod> settings;

// Inviting.

void recruit() {
  if (!armyWar().isInSquad()) return;
  const auto usual = getLang(armyWarSettings().worldZhaomuWord);
  const auto post = [usual](const std::string& typed) {
    const auto text = checkSensitiveWord(typed);
    if (text.find('*') != text.npos) return the<TipsWordManager>().showKey("bag_1001");
    if (armyWar().getCdTime() > 0)
      return the<TipsWordManager>().showKey("team_1126", formatTime(armyWar().getCdTime()));
    if (!armyWar().isInSquad()) return;
    const SharePayload payload{GameDef::SHARE_TYPE_29,
                               {squad().teamName, text == usual ? "" : text, squad().id}};
    if (!ShareManager::send(payload, {WorldTab})) return;
    armyWar().checkCdTime();
    the<TipsWordManager>().showKey("mail_1038");
  };
  askForText({.title = "team_1035",
              .hint = "team_1206",
              .button = "cityBattle_1031",
              .longest = 50,
              .send = post,
              .value = usual,
              .below = note(getLang("team_1208"))});
}

const ShareTypeRow recruitment{
    GameDef::SHARE_TYPE_29, [](const SpanFields& fields) {
      const auto text =
          fields.text(2).empty() ? getLang(armyWarSettings().worldZhaomuWord) : fields.text(2);
      return getLang("armyWar_98", spanField(fields.text(1)), spanField(text),
                     std::to_string(fields.id(3)), std::to_string(GameDef::ACT_ARMYWAR_ID));
    }};

// A link to the squads' window with a squad's id applies to that squad.
const ChatLinkRow squadLink{
    'l', 229, [](const ChatLink& link) {
      if (link.id(4) != GameDef::ACT_ARMYWAR_ID)
        return open(ArmyWarBattleViewMod{link.id(3), link.value(4), link.value(5)});
      if (link.id(3) > 0) armyWar().reqArmyWarJoinReq(link.id(3));
    }};

bool isMember(std::int64_t roleId) {
  return std::ranges::count(squad().memberList, roleId, &ArmyWarRankRow::id) > 0;
}

NodeRef candidateRow(const PersonInfo& person) {
  return personRow(
      person,
      {rowButton("member_invite", [id = person.id] { squadMemberWindows().inviteOne(id, ""); })});
}

std::vector<PersonInfo> friendsToInvite() {
  std::vector<PersonInfo> people;
  for (const auto& each : the<FriendsManager>().getFriendsInfo()) {
    if (isMember(each.id)) continue;
    Looks looks;
    looks.head = each.head;
    people.push_back({.id = each.id,
                      .name = each.name,
                      .looks = looks,
                      .level = each.level,
                      .text = getLang("armyWar_37", formatNumber(double(each.power)))});
  }
  return people;
}

std::vector<PersonInfo> corpsToInvite() {
  std::vector<PersonInfo> people;
  for (const auto& each : team().members.getMemberListNotMe())
    if (!isMember(each.roleId)) people.push_back(personOf(each));
  return people;
}

const ListStyle listStyle{.gap = 8, .padding = 14};

class ArmyWarInviteModule final : public InviteModule {
 public:
  ArmyWarInviteModule() : InviteModule(squadMemberWindows()) { setTitle(getLang("armyWar_78")); }

 private:
  std::vector<Tab> getTabs() override {
    return {{.label = "friend_1002",
             .page = listPage(friendsToInvite, candidateRow, "armyWar_no_friends", listStyle),
             .chosen = [] { the<FriendsManager>().reqGetFriendsInfo(); }},
            {.label = "armyWar_corps",
             .page = listPage(corpsToInvite, candidateRow, "armyWar_no_comrades", listStyle),
             .chosen = [] {
               if (role().junTuanId != 0) team().members.reqCorpsMemberListReq();
             }}};
  }
  NodeRef otherWay() override {
    auto button = wideButton("armyWar_43", recruit, ButtonKind::Blue, 290);
    button->setName("recruit");
    return button;
  }
  void registerAll() override {
    InviteModule::registerAll();
    refreshOn<FriendsInfoRsp, CorpsMemberListRsp, ArmyWarZuDuiInfoRsp>();
  }
};
const ModuleRow<ArmyWarInviteModule, ArmyWarInviteMod> invitations;

// The card of any squad.

NodeRef squadCard(const ArmyWarTeamInfoMod& mod) {
  const auto& info = mod.info;
  Nodes lines{row({}, {make<Label>(info.name, look::titleText(28))}),
              figureLine({{"armyWar_14", info.leaderName},
                          {"topWar_16", formatNumber(double(info.power))}})};
  for (const auto& [name, id] : info.list) {
    auto line = look::listRow(
        {honoredName(id, name, look::bodyText(21)), space(), brassIcon("magnifying-glass")},
        look::picture::RowKind::Normal, 58);
    onTap(*line, [id = id] { lookAtPlayer(id); });
    lines.push_back(line);
  }
  return sheet(std::move(lines));
}
const auto card = sheetWindow<ArmyWarTeamInfoMod>({.title = "armyWar_34", .content = squadCard});

}  // namespace

const MemberWindows& squadMemberWindows() {
  static const MemberWindows windows{
      .apply = [](auto id) { armyWar().reqArmyWarJoinReq(id); },
      .look = [](auto id) { armyWar().reqArmyWarTeamInfoReq(id); },
      .applicants =
          [] {
            std::vector<PersonInfo> people;
            for (const auto& [id, name, level, power, looks] : armyWar().getApplyList())
              people.push_back({.id = id,
                                .name = name,
                                .looks = looks,
                                .level = level,
                                .text = getLang("armyWar_37", formatNumber(double(power)))});
            return people;
          },
      .answer =
          [](auto roleId, bool accepted) {
            armyWar().reqArmyWarProcessApplyReq(roleId, accepted      ? AcceptSquadApplicant
                                                        : roleId == 0 ? RefuseAllOfSquad
                                                                      : RefuseSquadApplicant);
          },
      .limits =
          [] {
            const auto& limits = armyWar().getSettingInfo();
            return limits ? EntryLimits{limits->joinType == 0, limits->lvLimit, limits->powerLimit}
                          : EntryLimits{};
          },
      .setLimits =
          [](auto& limits) {
            armyWar().reqArmyWarSettingLimitReq(
                {squad().id, limits.needsApproval ? SquadByApproval : SquadByLimits, limits.level,
                 limits.power});
          },
      .invite = [](auto id, auto& comment) { armyWar().reqArmyWarInviteTeamReq(id, comment); },
      .mayRemove =
          [](auto id) {
            return isForming() && armyWar().isLeader() && isMember(id) &&
                   id != the<RoleManager>().getRoleId();
          },
      .remove = [](auto id) { armyWar().reqArmyWarKickOutReq(id); },
      .removeQuestion = "armyWar_40"};
  return windows;
}

}  // namespace kite
