// Who joins a squad: applications, limits, recruitment and invitations.
#include "kite/game/answers.h"
#include "kite/kit/text/lexicon.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/module/army_war_module/army_war_parts.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/chat/chat.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// Applications and who may join.

NodeRef applicationsSheet() {
  // The player can leave the squad while the sheet is open. The sheet is rebuilt on squad news,
  // and without a squad there is no content.
  if (!armyWar().isInSquad()) return nullptr;
  // Stays null for members who don't lead. The column then has no bottom padding, against 20 with
  // the button.
  NodeRef limits;
  if (armyWar().isLeader())
    limits = dialogButton("armyWar_77", [] { open(ArmyWarApplySettingMod{}); });
  return column({.padding = {0, 0, 0, limits ? 20.f : 0.f}, .across = Align::Fill},
                {squadMemberWindows().applicationsSheet(), limits});
}

// Asks for the list at each opening, since applications come in while the sheet is closed, and
// rebuilds after each answer to an applicant.
const auto applications = sheetWindow<ArmyWarApplyMod>(
    {.title = "team_1255",
     .content = [](auto&) { return applicationsSheet(); },
     .refreshOn = messages<ArmyWarApplyListRsp, ArmyWarProcessApplyRsp, ArmyWarZuDuiInfoRsp>(),
     .opened = [](auto&) { armyWar().reqArmyWarApplyListReq(); }});

// The leader's form for who may join. It stays empty until the current limits arrive, so that the
// form starts from the server's values and not from those of an earlier opening. It closes once
// its own change is confirmed, or when the player stops leading the squad.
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
    on<ArmyWarApplyLimitRsp>(ifAskedHere([this] {
      _room->removeChildren();
      _room->add(squadMemberWindows().limitsSheet());
    }));
    on<ArmyWarSettingLimitRsp>(ifAskedHere([this] { close(); }));
    on<ArmyWarZuDuiInfoRsp>([this] {
      if (!armyWar().isLeader()) close();
    });
  }
  NodeRef initUI() override { return _room; }

  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<ArmyWarApplySettingModule, ArmyWarApplySettingMod> settings;

// Inviting.

void recruit() {
  // Without a squad there is nothing to recruit for, so the text box doesn't even open.
  if (!armyWar().isInSquad()) return;
  const auto usual = getLang(armyWarSettings().worldZhaomuWord);
  // Refuses a text that contains an asterisk anywhere and tells the player why; "join us" passes,
  // "join **" doesn't.
  const auto isMasked = [](const std::string& text) {
    if (text.find('*') != text.npos) showTip("bag_1001");
    return text.find('*') != text.npos;
  };
  const auto post = [usual](const std::string& text) {
    // While the waiting time runs, the post stops with a tip that shows the time left.
    if (armyWar().getCdTime() > 0) return showTip("team_1126", formatTime(armyWar().getCdTime()));
    // Checked a second time because the player may have lost the squad while typing.
    if (!armyWar().isInSquad()) return;
    // An unchanged text is sent as an empty field, and the recruitment row below puts the usual
    // words back, so each reader gets them in their own language. The order of name, text and id
    // must match the fields 1, 2 and 3 read there.
    const SharePayload payload{GameDef::SHARE_TYPE_29,
                               {squad().teamName, text == usual ? "" : text, squad().id}};
    // If sending fails, neither the waiting time nor the success tip follows.
    if (!ShareManager::send(payload, {WorldTab})) return;
    armyWar().checkCdTime();
    showTip("mail_1038");
  };
  askForText({.title = "team_1035",
              .hint = "team_1206",
              .button = "cityBattle_1031",
              .longest = 50,
              .send = post,
              .value = usual,
              .below = note(getLang("team_1208")),
              .refuses = isMasked,
              .mayBeEmpty = true});
}

const ShareTypeRow recruitment{
    GameDef::SHARE_TYPE_29, [](const SpanFields& fields) {
      // Fields count from 1. An empty second field stands for the usual words, as recruit sends
      // it.
      const auto text =
          fields.text(2).empty() ? getLang(armyWarSettings().worldZhaomuWord) : fields.text(2);
      // The activity's id goes along as the last value; the link handler below compares its fourth
      // field with the same constant to tell a recruitment from a battle.
      return getLang("armyWar_98", spanField(fields.text(1)), spanField(text),
                     std::to_string(fields.id(3)), std::to_string(GameDef::ACT_ARMYWAR_ID));
    }};

// A link to the squads' window with a squad's id applies to that squad.
const ChatLinkRow squadLink{
    'l', 229, [](const ChatLink& link) {
      // Links of this kind serve two purposes. Any other fourth field opens a battle view from
      // fields 3, 4 and 5.
      if (link.id(4) != GameDef::ACT_ARMYWAR_ID)
        return open(ArmyWarBattleViewMod{link.id(3), link.value(4), link.value(5)});
      // Applies at once, without a question to the player. An id of 0 or less does nothing.
      if (link.id(3) > 0) armyWar().reqArmyWarJoinReq(link.id(3));
    }};

// The id of a member's row is compared with a role id, so callers must pass role ids. An empty
// member list gives false.
bool isMember(std::int64_t roleId) {
  return std::ranges::count(squad().memberList, roleId, &ArmyWarRankRow::id) > 0;
}

NodeRef candidateRow(const PersonInfo& person) {
  // The button keeps a copy of the id, because the person belongs to a list that is gone after the
  // rows are built.
  return personRow(
      person,
      {rowButton("member_invite", [id = person.id] { squadMemberWindows().inviteOne(id, ""); })});
}

std::vector<PersonInfo> friendsToInvite() {
  std::vector<PersonInfo> people;
  for (const auto& each : the<FriendsManager>().getFriendsInfo()) {
    // Friends already in the squad are left out. As the window refreshes on squad news, one who
    // joins disappears from the list.
    if (isMember(each.id)) continue;
    people.push_back({.id = each.id,
                      .name = each.name,
                      .looks = each.looks,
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

// Offers friends and corps members for invitation, with a public recruitment post as the other
// way. The base class works through squadMemberWindows(), and both lists come from their managers,
// so the tabs ask for fresh data when chosen. The window closes when squads can no longer be
// formed.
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
               // A player without a corps has no members to ask for; the page then shows what the
               // list holds, or its "no comrades" text.
               if (role().junTuanId != 0) team().members.reqCorpsMemberListReq();
             }}};
  }
  NodeRef otherWay() override {
    auto button = wideButton("armyWar_43", recruit, ButtonKind::Blue, 290);
    button->setName("recruit");
    return button;
  }
  void registerAll() override {
    // The base class registers its own handlers here; without this call they would be missing.
    InviteModule::registerAll();
    refreshOn<FriendsInfoRsp, CorpsMemberListRsp, ArmyWarZuDuiInfoRsp>();
    on<KfzStateNotify>([this] {
      if (!areSquadsForming()) close();
    });
  }
};
const ModuleRow<ArmyWarInviteModule, ArmyWarInviteMod> invitations;

}  // namespace

// Supplies the shared member windows with the army war's requests and data. The table is built at
// the first call and kept, so references to it stay valid. Its functions hold no data but ask the
// manager at each call, so they follow changes of squad.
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
            // Acceptance is tested first, so the id 0 has its special meaning just for a refusal:
            // 0 with false refuses all applicants, 7 with false refuses applicant 7, and 7 with
            // true accepts that one.
            armyWar().reqArmyWarProcessApplyReq(roleId, accepted      ? AcceptSquadApplicant
                                                        : roleId == 0 ? RefuseAllOfSquad
                                                                      : RefuseSquadApplicant);
          },
      .whyFull = [] { return std::ssize(squad().memberList) < squadSize ? "" : "error_22803"; },
      .limits =
          [] {
            const auto& limits = armyWar().getSettingInfo();
            // A joinType of 0 means that the leader must approve. Before the limits arrive,
            // default ones are given.
            return limits ? EntryLimits{limits->joinType == 0, limits->lvLimit, limits->powerLimit}
                          : EntryLimits{};
          },
      .setLimits =
          [](auto& limits) {
            // Turns the approval flag back into a join type, the reverse of the reading above, so
            // the two must be changed together.
            armyWar().reqArmyWarSettingLimitReq(
                {squad().id, limits.needsApproval ? SquadByApproval : SquadByLimits, limits.level,
                 limits.power});
          },
      .invite = [](auto id, auto& comment) { armyWar().reqArmyWarInviteTeamReq(id, comment); },
      .mayRemove =
          [](auto id) {
            // Members can be removed just while squads are forming, by the leader, and never the
            // player's own role, so a leader can't remove themselves.
            return areSquadsForming() && armyWar().isLeader() && isMember(id) &&
                   id != the<RoleManager>().getRoleId();
          },
      .remove = [](auto id) { armyWar().reqArmyWarKickOutReq(id); },
      .removeQuestion = "armyWar_40"};
  return windows;
}

}  // namespace kite
