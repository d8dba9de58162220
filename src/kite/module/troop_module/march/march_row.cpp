/*
 * Draws one row for a troop on the march and carries out its buttons. A table maps the kind of
 * troop to a look: icon, type of progress, button and recall question, and the other functions ask
 * that table instead of testing kinds themselves. The row keeps a copy of the troop and redraws
 * its bar from it twice a second, while recalls and speed-ups go to the server by troop id. Since
 * a march can change while a question is open, questions check the current state again through the
 * manager.
 */
#include "engine/sprite.h"
#include "kite/event/build/build.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/troop_module/march/army_action_page.h"
#include "kite/module/troop_module/march/march_view.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/module/world_module/tile_sheet.h"
#include "kite/rule/activity/bonuses.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/world/raid.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

// Decides what the bar measures: time left on the way, goods gathered, strength left in a fight,
// or nothing but a state text for a troop that stands.
enum class Progress : std::uint8_t { Time, Amount, Fight, Standing };
// Recall skips its question once nothing is left to do, while RecallAlwaysAsks does not. Refused
// looks like a speed-up but answers a press with a tip.
enum class Button : std::uint8_t { SpeedUp, Refused, Recall, RecallAlwaysAsks };

// What the row of a troop shows and offers.
struct MarchLook {
  std::int32_t kind = 0;
  const char* icon = "crossed-swords";  // none: the resource of its mine
  Progress progress = Progress::Time;
  Button button = Button::SpeedUp;
  const char* question = "world_troop_return_tips";  // before a recall
  const char* state = "";                            // of a troop that stands
  bool isJoint = false;
};

constexpr auto gatherQuestion = "world_troop_gather_return_tips";
constexpr auto pirateQuestion = "world_troop_pirate_return_tips";
// Fields left out keep the defaults of MarchLook, so a row with only a kind and an icon means time
// progress and a speed-up button. A kind should appear once, as the search stops at the first
// match.
constexpr MarchLook looks[] = {
    {TROOP_RES, nullptr},
    {TROOP_MANOR_KUANG, nullptr},
    {TROOP_GATHER, nullptr, Progress::Amount, Button::Recall, gatherQuestion, "", true},
    {TROOP_MANOR_KUANG_GATHER, nullptr, Progress::Amount, Button::Recall, gatherQuestion, "", true},
    {TROOP_PIRATE, "pirate-skull"},
    {TROOP_FIGHT, "pirate-skull", Progress::Fight, Button::Recall, pirateQuestion, "", true},
    {TROOP_ATTACK, "pirate-skull", Progress::Fight, Button::Recall, pirateQuestion, "", true},
    {TROOP_ROBBER, "robber"},
    {TROOP_ROBBER_FIGHT, "robber", Progress::Fight, Button::Recall},
    {TROOP_ROBBER_ATTACK, "robber", Progress::Fight, Button::Recall},
    {TROOP_GUARD, "checked-shield"},
    {TROOP_GUARDING, "checked-shield", Progress::Standing, Button::RecallAlwaysAsks,
     "world_troop_garrison_return_tips", "world_troop13"},
    {TROOP_TRADE, "cargo-ship", Progress::Time, Button::Refused},
    {TROOP_IN_TRADE, "cargo-ship", Progress::Amount, Button::Recall,
     "world_troop_trade_return_tips"},
    {TROOP_TRADE_BACK, "return-arrow", Progress::Time, Button::Refused},
    {.kind = TROOP_TRADE_ATTACK, .button = Button::Refused},
    {TROOP_RETURN, "return-arrow"},
    {TROOP_FIGHT_CITY, "crossed-swords", Progress::Standing, Button::RecallAlwaysAsks,
     "world_troop_city_return_tips", "world_troop14"},
    {TROOP_MANOR_FIGHT, "crossed-swords", Progress::Standing, Button::Recall, "", "world_troop28"},
    {.kind = TROOP_JUDIAN_ATTACK,
     .progress = Progress::Standing,
     .button = Button::RecallAlwaysAsks,
     .state = "world_troop26"}};

MarchLook lookOf(const TaskTroopInfo& troop) {
  // A kind without a row gets the plain default look, with crossed swords, a countdown and a
  // speed-up, so a new kind of troop still shows something usable.
  const auto* found = std::ranges::find(looks, troop.type, &MarchLook::kind);
  return found == std::end(looks) ? MarchLook{} : *found;
}

Marches& marches() { return the<WorldManager>().marches; }

NodeRef iconOf(const TaskTroopInfo& troop) {
  auto frame = look::item(3, lookOf(troop).icon ? lookOf(troop).icon : "mining");
  // The target id is looked up as a mine for every troop, although it may belong to something
  // else. The result counts only for kinds whose look names no icon; if no mine is found, the
  // mining icon stays.
  const auto* mine = config<KuangDianCfg>().find(fitted<std::int32_t>(double(troop.targetId)));
  if (mine && !lookOf(troop).icon) {
    const Thing resource = itemThing(resourceOf(*mine));
    frame->setIcon(resource.icon, resource.color);
  }
  // These two kinds take place in a scene of their own, so the map id of the troop is not used for
  // them.
  const bool isPeakWar = troop.type == TROOP_JUDIAN || troop.type == TROOP_JUDIAN_ATTACK;
  onTap(*frame,
        [pos = troop.targetPos, scene = isPeakWar ? DFDJ_SCENE : toClientSceneId(troop.mapId)] {
          // The map is stopped before the jump, so that a scroll still under way does not compete
          // with it.
          the<SceneManager>().stopScroll();
          visitOwnTile(pos, scene);
        });
  frame->setName("target");
  return frame;
}

NodeRef titleOf(const TaskTroopInfo& troop) {
  auto [name, color] = the<WorldManager>().joint.getTeamMineName(troop.targetName, troop.targetPos);
  // A raid on a convoy shows the plain target name in a fixed colour instead of what the mine
  // lookup returned.
  if (troop.type == TROOP_TRADE_ATTACK) name = troop.targetName, color = COLOR_1;
  const auto [x, y] = WorldUtil::numToTile(troop.targetPos);
  std::string text;
  if (troop.type == TROOP_TRADE) {
    text = getLang("trade_41", name) + " " + getLang("trade_42", x, y);
  } else if (troop.type == TROOP_IN_TRADE || troop.type == TROOP_TRADE_BACK) {
    text = getLang(troop.type == TROOP_IN_TRADE ? "trade_39" : "trade_40") + " " +
           getLang("trade_42", x, y);
  } else if (troop.type == TROOP_RETURN) {
    // A troop returning to the player's own name gets a general text for home in place of that
    // name.
    text = (name == the<RoleManager>().getRoleName() ? getLang("world_troop18") : name) + " " +
           getLang("world_troop8") + " " + tileText(troop.targetPos);
  } else {
    text = name + " " + getLang("codeWord_132", troop.targetLv) + " " + tileText(troop.targetPos);
  }
  return make<Label>(text, look::fitted(text, look::bodyText(20, color), 320));
}

void showProgress(look::Bar& bar, const TaskTroopInfo& troop) {
  const auto look = lookOf(troop);
  const auto [speed, total, unclamped] = getTroopValue(troop);
  // Past its end a march can report less than nothing, which is cut to 0 here.
  const double left = std::max(0.0, unclamped);
  // An exhausted mine stops before the full load, so the amount really gathered is used, capped at
  // the total. Otherwise a total of 100 with 30 left gives 70 done.
  const double done = isExhausted(troop) ? std::min(double(troop.valueCur), total) : total - left;
  // A fight drains the bar and everything else fills it: with 30 of 100 left, a fight shows 30 and
  // a gathering troop 70.
  bar.setProgress(look.progress == Progress::Fight ? left : done, total);
  switch (look.progress) {
    case Progress::Time:
      // Rounded up, so that the last fraction of a second still reads as one second and 0 means
      // arrived.
      return bar.setText(formatTime(std::ceil(left)));
    case Progress::Amount:
      // Rounded down, so that 99.9 of 100 does not look full yet. The lower bound keeps a negative
      // amount off the screen when more is left than the total.
      return bar.setText(formatNumber(std::floor(std::max(0.0, done))) + " / " +
                         formatNumber(total));
    case Progress::Fight:
      // What is left divided by the speed gives the time: 600 left at 20 a second shows 30
      // seconds. Without speed or anything left the text stays as it was, which also avoids
      // dividing by zero.
      if (left > 0 && speed > 0) bar.setText(formatTime(left / speed));
      return;
    case Progress::Standing:
      return bar.setText(getLang(look.state));
  }
}

// A question is about what the troop did when it was asked.
std::function<bool()> stillDoes(const TaskTroopInfo& troop) {
  // Only the id and the kind are kept, and the troop is looked up again on each call. A troop that
  // is gone, or has moved on to another kind, makes the question void.
  return [id = troop.id, kind = troop.type] {
    const auto* now = marches().findTroop(id);
    return now && now->type == kind;
  };
}

void recall(const TaskTroopInfo& troop) {
  const auto look = lookOf(troop);
  const auto send = [id = troop.id] { marches().reqReturnTroop(id); };
  // With an exhausted mine or a finished job nothing is lost by returning, so no question is
  // asked. Kinds that always ask reach this shortcut only through an exhausted mine.
  if (isExhausted(troop) || (look.button == Button::Recall && getTroopValue(troop).left <= 0))
    return send();
  // The question's text is part of the name, so that recalls with different questions do not share
  // one name.
  ask({.name = "ArmyActionCell.onClickButton2" + getLang(look.question),
       .text = getLang(look.question),
       .still = stillDoes(troop),
       .yes = send,
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

void speedUp(const TaskTroopInfo& troop) {
  if (lookOf(troop).button == Button::Refused) return showTip("trade_52");
  // The price depends on the time left, so it is worked out at each call and not once. The capture
  // copies the troop, because these functions outlive the reference passed in.
  const auto saleNow = [=] {
    return answerTo(EventName::SPEED_UP_SALE{
        activity::marchSaleTier, marchSpeedUpPrice(std::max(0.0, getTroopValue(troop).left))});
  };
  const auto question = [=] {
    const auto sale = saleNow();
    return getLang("world_troop_speed_tips", sale.gold) + sale.text;
  };
  ask({.name = "ArmyActionCell.SpeedUpCost",
       .text = question,
       .still = stillDoes(troop),
       .yes = [id = troop.id] { marches().reqSpeedUpTroop(id); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, saleNow().gold}});
}

// The target goes into the corps chat, and the invitation to the server.
void inviteCorps(const TaskTroopInfo& troop) {
  shareTarget(troop.targetPos, troop.targetName, troop.targetLv, troop.targetId);
  the<WorldManager>().joint.reqTeamInvite({}, getInviteType(troop.type), troop.targetPos);
  showTip("world_invite_success");
}

NodeRef inviteSlot(const TaskTroopInfo& troop, std::size_t place) {
  // Places count from 0. Members are shown only while gathering; in a fight, or past the last
  // member, the place offers an invitation.
  if (isGathering(troop) && place < troop.corpsMembers.size()) {
    const auto& member = troop.corpsMembers[place];
    const auto text =
        getLang("world_troop_info", member.name, member.lv, formatNumber(double(member.power)));
    return row({.gap = 6},
               {playerHead({member.head}, 52), make<Label>(text, look::quietText(14, COLOR_1))});
  }
  auto button =
      pressUnless([] { return the<RoleManager>().isInGroup() ? "" : "teamBattle_1085"; },
                  look::button(getLang("world_invite"), {},
                               {.kind = look::ButtonKind::Blue, .height = 44, .width = 130}),
                  [troop] { inviteCorps(troop); });
  button->guard(3);  // each press is a line in the corps chat
  return button;
}

NodeRef jointPanel(const TaskTroopInfo& troop) {
  const bool gathers = isGathering(troop);
  // Nobody can join in a mine that is not shared.
  const auto* mine = config<KuangDianCfg>().find(fitted<std::int32_t>(double(troop.targetId)));
  // The mine matters only to a gathering troop; a joint fight gets its panel whatever the target
  // id finds in the mine table.
  if (!lookOf(troop).isJoint || (gathers && mine && mine->zudui != mine->shared)) return nullptr;
  const auto [speed, total, left] = getTroopValue(troop);
  const auto caption = getLang(gathers ? "world_troop_gather_rate" : "world_troop_pirate_rate",
                               troop.corpsMemberTtl);
  // Gathering shows the bonus for the number of members. A fight shows its whole length and not
  // the time left: a total of 600 at speed 20 gives 30 seconds, and speed 0 gives 0.
  const auto value = gathers ? "+" + std::to_string(gatherBonus(troop.corpsMemberTtl)) + "%"
                             : formatTime(speed > 0 ? total / speed : 0);
  auto rate = column({.across = Align::Start}, {make<Label>(caption, look::quietText(16)),
                                                make<Label>(value, look::bodyText(20, COLOR_2))});
  // The first place appears only once somebody has joined a gathering, so an empty one offers a
  // single invitation, one member stands beside an invitation, and two members fill both places. A
  // fight shows just the second place, as an invitation.
  return row({.gap = 12, .height = 60},
             {grow(rate), gathers && !troop.corpsMembers.empty() ? inviteSlot(troop, 0) : nullptr,
              inviteSlot(troop, 1)});
}

NodeRef cargoButton(const TaskTroopInfo& troop) {
  if (troop.itemInfo.empty()) return nullptr;
  std::vector<ItemCount> items;
  double sum = 0;
  // The badge adds up the counts of all kinds of goods: 200 of one and 50 of another show 250.
  for (const auto& [id, count] : troop.itemInfo) items.push_back({id, count}), sum += double(count);
  auto button = look::roundButton(
      "present", [items] { rewardSheet(getLang("warCenter_1031"), {{"", items}}); },
      look::ButtonKind::Green, 44);
  button->badge().setText(formatNumber(sum));
  button->setName("cargo");
  return row({.padding = {0, 0, 16, 0}}, {button});  // room for the wide badge
}

// Beginners are shown where to tap once the load is full.
void hintAtRecall(Node& button, const TaskTroopInfo& troop) {
  constexpr std::int64_t lastBeginnerLevel = 12;
  const bool isMine = troop.type == TROOP_GATHER || troop.type == TROOP_MANOR_KUANG_GATHER;
  // This is called every half second, so the check for the running action keeps a second pulse
  // from starting on top of the first.
  if (isMine && getTroopValue(troop).left <= 0 && !button.running("dianji") &&
      the<RoleManager>().getLevel() <= lastBeginnerLevel)
    button.run(forever(sequence({scaleTo(0.35, 1.15f), scaleTo(0.35, 1)})), "dianji");
}

}  // namespace

bool isExhausted(const TaskTroopInfo& troop) {
  // The flag is trusted only for troops gathering in a manor mine; for other kinds it is ignored.
  return troop.type == TROOP_MANOR_KUANG_GATHER && troop.isGatherOver == 1;
}

double shareOfWay(const TaskTroopInfo& troop) {
  const auto [speed, total, left] = getTroopValue(troop);
  // Kinds that don't count down a journey are where they belong, so they count as fully arrived.
  // The test of the total also guards the division below.
  if (lookOf(troop).progress != Progress::Time || total <= 0) return 1;
  // With 30 of 120 left the result is 0.75. The clamp keeps it from 0 to 1 when the time left is
  // negative or exceeds the total.
  return 1 - std::clamp(left / total, 0.0, 1.0);
}

NodeRef marchRow(const TaskTroopInfo& troop) {
  const auto kind = lookOf(troop).button;
  // Refused falls on the speed-up side, where speedUp() answers with a tip, so each row has a
  // button.
  const bool recalls = kind == Button::Recall || kind == Button::RecallAlwaysAsks;
  auto action = look::roundButton(
      recalls ? "return-arrow" : "fast-forward-button",
      [=] { recalls ? recall(troop) : speedUp(troop); },
      recalls ? look::ButtonKind::Green : look::ButtonKind::Yellow, 60);
  action->setName(recalls ? "recall" : "speedUp");
  auto details = look::roundButton(
      "info", [id = troop.id] { marches().reqTroopDetail(id); }, look::ButtonKind::Blue, 44);
  details->setName("details");

  auto bar = make<look::Bar>(look::BarStyle{.height = 26});
  // Filled once right away, so the bar is correct before its repeating action first runs.
  showProgress(*bar, troop);
  // The action belongs to the bar, so it holds plain pointers: an owning reference to the bar
  // would make the bar keep itself alive. The button sits in the same row as the bar and must stay
  // there as long as the action runs.
  bar->run(forever(sequence({call([bar = bar.get(), action = action.get(), troop] {
                               showProgress(*bar, troop);
                               hintAtRecall(*action, troop);
                             }),
                             wait(0.5)})));
  auto middle = column({.gap = 8, .across = Align::Fill},
                       {row({.along = Align::Start}, {titleOf(troop)}), bar,
                        isExhausted(troop) ? richText(getLang("world_troop_2")) : nullptr});
  auto whole =
      column({.gap = 4, .padding = {0, 10}, .across = Align::Fill},
             {row({.gap = 10}, {iconOf(troop), grow(middle), cargoButton(troop), details, action}),
              jointPanel(troop)});
  return look::listRow({grow(whole)}, look::picture::RowKind::Normal, 0);
}

}  // namespace kite
