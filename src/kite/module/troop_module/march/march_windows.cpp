/*
 * Shows a marching troop, sends a march with or without an invitation, and reports finished
 * gathering. The invitation window asks for corps members as it loads, and the answer fills its
 * list. When the player goes, the chosen members are left with a manager first, and then the march
 * is sent. That manager waits for a troop push that matches the march and only then shares the
 * target and sends the invitations. The detail window combines its loaded troop data with the
 * matching entry in the world's list of marches, which may be absent.
 */
#include "engine/scroll.h"
#include "kite/event/event_name.h"
#include "kite/event/officer/officer.h"
#include "kite/event/troop/army.h"
#include "kite/game/answers.h"
#include "kite/kit/names.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/base_window.h"
#include "kite/module/phone_height.h"
#include "kite/module/sheet_window.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/troop_module/line_up.h"
#include "kite/module/troop_module/march/army_action_page.h"
#include "kite/module/troop_module/march/march_view.h"
#include "kite/module/world_module/land_view.h"
#include "kite/rule/armory/stock.h"
#include "kite/rule/world/raid.h"
#include "look/widgets/check_box.h"
#include "look/widgets/panel.h"

// The details of a marching troop, the invitation before a march, and the hint after gathering.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

// Decides which way the line in wayOf runs, and whether the detail window names the target or
// shows a fixed text in its place.
bool isHomeward(std::int32_t kind) { return kind == TROOP_RETURN || kind == TROOP_TRADE_BACK; }

// A null march means that the world's list doesn't hold the troop. Gathering with no time left
// then reads as loaded, because only the march can tell that the place is exhausted. The three
// fighting states and TROOP_GUARDING leave the time out; kinds without a case of their own fall to
// the default and show it.
std::string stateText(const TaskTroopDetail& troop, const TaskTroopInfo* march) {
  const auto time = formatTime(double(troop.leftTime));
  switch (troop.type) {
    case TROOP_GATHER:
    case TROOP_MANOR_KUANG_GATHER:
      if (troop.leftTime > 0) return getLang("army_5") + " " + time;
      return getLang(march && isExhausted(*march) ? "world_troop_2" : "world_queue_loaded");
    case TROOP_GUARD:
      return getLang("army_6") + " " + time;
    case TROOP_RETURN:
    case TROOP_TRADE_BACK:
      return getLang("army_7") + " " + time;
    case TROOP_GUARDING:
      return getLang("army_8") + " " + getLang("army_11");
    case TROOP_FIGHT_CITY:
      return getLang("world_troop14");
    case TROOP_MANOR_FIGHT:
      return getLang("world_troop28");
    case TROOP_JUDIAN_ATTACK:
      return getLang("world_troop26");
    default:
      return getLang(troop.type == TROOP_IN_TRADE ? "army_9" : "army_10") + " " + time;
  }
}

void lookAtOfficer(std::int32_t id) { open(NewCommanderRecruitMod{.id = id, .isShareType = 1}); }

// A troop without a known carrier gets a note here instead of the picture and the equipment.
NodeRef carrierSection(std::int32_t index) {
  const auto carrier = the<ShipManager>().carrier(index);
  if (!carrier) return note(getLang("army_14"));
  const auto& data = carrier->data;
  const auto name =
      colored(subColorStr(shipName(*carrier)) + " " + getLang("codeWord_132", data.level),
              getQualityColor3b(carrier->row->color));
  const auto rating = getLang("ship_power2", formatNumber(double(getShipPower2(*carrier))));
  auto picture = carrierPicture(*carrier->row, 220);
  // The text is put together now and kept by the handler, so a tap shows the values of the last
  // refresh and doesn't need the carrier again.
  onTap(*picture, [text = name + "\n" + rating + "\n" + propertyText(equipmentBonuses(*carrier))] {
    the<AlertManager>().showPureTextTipsAlert({"ShareShipTips", text});
  });
  auto words = column({.gap = 8, .across = Align::Start},
                      {richText(name, look::bodyText(22)), richText(rating, look::bodyText())});
  return column({.gap = 10, .across = Align::Fill},
                {row({.gap = 20}, {picture, grow(words)}), equipmentSlots(*carrier)});
}

// The way of the troop, with the player's base at one end.
NodeRef wayOf(const TaskTroopInfo& troop) {
  // targetPos is the far end in both directions, so only the ends of the line change places: from
  // home to targetPos on the way out, from targetPos to home on the way back. The marker stays at
  // targetPos either way.
  const int sceneId = toClientSceneId(troop.mapId);
  const auto home = the<WorldManager>().getHomePos(sceneId);
  const bool returns = isHomeward(troop.type);
  return landView(sceneId, {{troop.targetPos, "position-marker", look::palette::cyan}},
                  {{returns ? troop.targetPos : home, returns ? home : troop.targetPos,
                    look::palette::green, shareOfWay(troop)}});
}

class TroopDetailModule final : public BaseWindow {
 public:
  TroopDetailModule() { setTitle(getLang("troop_1003")); }

 private:
  NodeRef initUI() override { return grow(make<Scroll>(_room)); }
  void doRefresh() override {
    const auto& troop = loadData<ArmyActionInfoView>().detailInfo;
    double units = 0;
    for (const auto& unit : troop.unitList) units += double(unit.amount);
    std::vector<ReportOfficer> officers;
    // Ids that the list manager doesn't know are skipped, so fewer heads than commanderList has
    // entries can appear.
    for (const auto id : troop.commanderList)
      if (const auto* info = the<CommanderListManager>().getJunGuanInfo(id))
        officers.push_back({id, info->qual, info->lv});
    const auto target = isHomeward(troop.type) ? getLang("world_troop19")
                                               : nameOf(troop.targetId, troop.name) + " " +
                                                     getLang("codeWord_132", troop.level);
    const auto fact = [](const char* icon, const std::string& text, float width) {
      return grow(look::pill({brassIcon(icon, 24),
                              grow(make<Label>(text, look::fitted(text, look::bodyText(), width)))},
                             38));
    };
    // Each refresh builds the content anew. Without emptying the box first, the sections would
    // pile up below the old ones.
    _room->removeChildren();
    const auto& marches = the<WorldManager>().marches;
    // The loaded details lack the way, so the march is looked up separately. If it isn't found,
    // the map is left out and the rest still appears.
    const auto* march = marches.findTroop(marches.troopInDetail());
    if (march) _room->add(wayOf(*march));
    // Widths of the texts, not of the pills. If a pill spends 48 on its icon and margins, both
    // rows are equally wide: 3 × (144 + 48) + 2 × 8 = 592 and 2 × (244 + 48) + 8 = 592.
    constexpr float third = 144, half = 244;
    _room->add(section(
        {row({.gap = 8},
             {fact("power-lightning", getLang("army_1", formatNumber(double(troop.power))), third),
              fact("minions", getLang("army_2", formatNumber(units)), third),
              fact("cargo-crate", getLang("army_3", formatNumber(double(troop.zaizhong))), third)}),
         row({.gap = 8}, {fact("position-marker", getLang("army_4", target), half),
                          fact("stopwatch", stateText(troop, march), half)}),
         look::sectionHead(getLang("army_12")), unitTiles(troop.unitList),
         look::sectionHead(getLang("mail_1017")), officerHeads(officers, "army_13", lookAtOfficer),
         look::sectionHead(getLang("ship_tab1")), carrierSection(troop.shipIndex)}));
  }

  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<TroopDetailModule, ArmyActionInfoView> troopDetail;

// Invites members of the corps once the troop is on its way, since the march may be refused.
class DepartureInvite final : public BaseManager {
 public:
  // Must run before the march is sent, so that the push finds the invitation waiting. There is one
  // place for it: a second call replaces what the first one left.
  void prepare(const AddTaskTroopReq& march, std::vector<std::int64_t> members) {
    *_next = Invited{march.type, march.targetXY, std::move(members)};
  }

 private:
  // Kind and pos together recognise the troop in the push; both are copied from the request.
  struct Invited {
    std::int32_t kind, pos;
    std::vector<std::int64_t> members;
  };
  void registerAll() override {
    on<TaskTroopNotify>([this](auto& push) {
      // send empties _next, so it is tested again for each troop. The first match uses the
      // invitation up, and the troops after it fail at that test before kind is read.
      for (const TaskTroopInfo& troop : push.troopList)
        if (*_next && troop.type == (*_next)->kind && troop.targetPos == (*_next)->pos) send(troop);
    });
    // Without this, the invitation of a refused march would keep waiting, and a later march of the
    // same kind to the same place would send it.
    on<EventName::REQUEST_REFUSED>([this] { _next->reset(); });
  }
  void send(const TaskTroopInfo& troop) {
    // Needs a waiting invitation, which the caller has checked. It is taken out before anything is
    // sent, so it can't go out twice.
    const auto invited = *std::exchange(*_next, std::nullopt);
    shareTarget(troop.targetPos, nameOf(troop.targetId, troop.targetName), troop.targetLv,
                troop.targetId);
    the<WorldManager>().joint.reqTeamInvite(invited.members, getInviteType(troop.type),
                                            troop.targetPos);
  }

  PerLogin<std::optional<Invited>> _next{this};
};
const ManagerRow<DepartureInvite> departureInviteRow;

// Sends the march alone, or invites the chosen members of the corps to its target.
class InviteModule final : public DialogModule {
 public:
  InviteModule() { setTitle(getLang("world_invite_title")); }

 private:
  const AddTaskTroopReq& march() const { return loadData<InviteMod>().request; }

  void registerAll() override {
    on<TeamInviteMemRsp>(ifAskedHere([this](auto& answer) { showMembers(answer); }));
    // Raiders may have been faster. The editor below shows what is left of the troop.
    on<WeaponInfoNotify>([this] {
      // Closes at the first unit whose stock is below the amount listed for the march. With 50
      // listed, a stock of 50 keeps the window open and 49 closes it.
      for (const auto& [id, amount] : covering({}, march().fightUnit))
        if (the<ArmoryManager>().getWeaponAmount(id) < amount) return close();
    });
  }
  void doLoad() override {
    DialogModule::doLoad();
    the<WorldManager>().joint.reqTeamInviteMember(getInviteType(march().type), march().targetXY);
  }
  NodeRef initUI() override {
    // Reads _chosen at the moment of the tap, and go receives a copy of it.
    _invite = wideButton("world_invite_and_go", [this] { go(_chosen); });
    // Nobody is chosen until the answer arrives; showMembers then sets the colour again.
    _invite->setGray(true);
    // With many members, the buttons stand below the banners that tell what others do.
    return sheet(
        {scrollBeyond(roomy(620, 880), _members),
         row({.gap = 16},
             {wideButton("world_go_alone", [this] { go({}); }, look::ButtonKind::Blue), _invite})});
  }
  // With nobody to invite, the march leaves at once, without a further tap. Otherwise everybody
  // starts out chosen, and the list is cleared first so that a repeated answer doesn't enter an id
  // twice.
  void showMembers(const TeamInviteMemRsp& answer) {
    if (answer.memberList.empty()) return go({});
    _members->removeChildren();
    _members->add(note(getLang("world_invite_hint")));
    _chosen.clear();
    for (const auto& member : answer.memberList) {
      _chosen.push_back(member.id);
      // The box starts ticked because the id was just added; the two must agree. Unticking 8 in 7,
      // 8, 9 leaves 7, 9, and ticking it again gives 7, 9, 8, so the order can differ from that on
      // the screen. The cast to void gives both branches the same type, since std::erase returns a
      // count.
      auto box = look::checkBox("", true, [this, id = member.id](bool on) {
        on ? _chosen.push_back(id) : void(std::erase(_chosen, id));
        _invite->setGray(_chosen.empty());
      });
      const auto text = getLang("world_member_distance", formatNumber(double(member.power)),
                                WorldUtil::getTileDistance(member.pos, march().targetXY));
      _members->add(personRow({0, member.name, {member.head}, member.lv, 0, text}, {box}));
    }
    _invite->setGray(_chosen.empty());
  }
  // The request is copied because sendMarch closes screens, while march() only refers to this
  // window's data. The invitation is prepared before sending; an empty list, as from the button
  // for going alone, leaves the manager untouched.
  void go(std::vector<std::int64_t> invited) {
    const auto sent = march();
    if (!invited.empty()) the<DepartureInvite>().prepare(sent, std::move(invited));
    sendMarch(sent);
  }

  const BoxRef _members = column({.gap = 6, .across = Align::Fill}, {});
  Ref<look::Button> _invite;
  // Holds the ids whose boxes are ticked; the invite button is grey while it is empty.
  std::vector<std::int64_t> _chosen;
};
const ModuleRow<InviteModule, InviteMod> invite;

const auto assistant = sheetWindow<AssistantInfoMod>(
    {.title = "world_gather_done", .content = [](auto&) {
       return sheet({row({brassIcon("mining", 96)}), note(getLang("world_gather_done_hint")),
                     dialogButton("kit_go", [] {
                       closeModule<AssistantInfoMod>();
                       open(ArmyMod{.tabId = marchesTab}, Reopen::Yes);
                     })});
     }});

}  // namespace
}  // namespace kite
