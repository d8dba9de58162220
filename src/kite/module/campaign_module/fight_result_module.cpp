/*
 * Builds the window that follows a fight: the emblem with its stars, a panel of rewards or advice
 * with the losses, and the buttons. initUI settles the verdict, measures the panel and buttons
 * first, and gives the emblem the height that remains. report reads the record through a
 * FightScript again, because the losses and the advice need its totals. The buttons of the advice
 * leave through leaveFor, which closes this window before it opens another screen, and unloading
 * closes the fight window as well.
 */
#include "engine/scroll.h"
#include "engine/sprite.h"
#include "kite/core/number.h"
#include "kite/event/arena/arena.h"
#include "kite/event/armory/armory.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/officer/officer.h"
#include "kite/event/troop/army.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/unit_kinds.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/campaign_module/battle_module.h"
#include "kite/module/campaign_module/fight_script.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/role/role.h"
#include "look/scenery/verdict.h"
#include "look/widgets/bar.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using look::Verdict;
using Place = FightScript::Place;

// DefeatSound is the number after VictorySound, 3105, so an entry put between them would change
// it.
enum Sound { VictorySound = 3104, DefeatSound };

// The advice and the button beside the continue button both go through here and so open the same
// tab.
ArmyMod repairs() { return {.tabId = 3, .fromType = 1}; }

// The node vanishes at once, grows past its size after the delay and settles at scale 1. A node
// that needs a scale of its own must therefore be wrapped, as `emblem` does by scaling the column
// and not the picture.
void popUp(Node& node, double delay) {
  node.setScale(0);
  node.run(sequence({wait(delay), scaleTo(0.14, 1.15f), scaleTo(0.08, 1)}));
}

NodeRef star(float size, bool lit, double delay) {
  auto place = stack({make<Sprite>(look::picture::star(size, false))});
  // The dark star stays beneath in both cases, so the row keeps its shape while the lit ones are
  // still waiting to appear.
  if (!lit) return place;
  auto glow = make<Sprite>(look::picture::glow());
  glow->setTint(look::palette::amber.fade(0.6));
  glow->setBlend(Blend::Additive);
  // The glow grows with the star: 80 gives a scale of 1.33, 102 gives 1.7.
  glow->setScale(size / 60);
  auto shining = stack({grow(glow), make<Sprite>(look::picture::star(size, true))});
  popUp(*shining, delay);
  place->add(shining);
  return place;
}

// The emblem is smaller on a low screen.
NodeRef emblem(Verdict verdict, std::int32_t stars, float height) {
  const bool won = verdict == Verdict::Victory;
  auto style = look::titleText(64);
  style.edgeWidth = 4;
  if (!won) style.shades = {look::palette::white, look::palette::steel3};
  auto picture = make<Sprite>(look::verdictEmblem(verdict));
  auto word = make<Label>(getLang(won ? "fight_victory" : "fight_defeat"), style);
  word->setPosition(picture->size().width / 2, look::verdictRibbon);
  // As a child of the picture the word pops up together with it.
  picture->add(word);
  popUp(*picture, 0);
  auto all = column({.gap = -16}, {picture});
  if (won && stars > 0)
    all->add(
        row({.gap = 26, .across = Align::End},
            {star(80, stars >= 1, 0.3), star(102, stars >= 2, 0.55), star(80, stars >= 3, 0.8)}));
  // The column is laid out at its full size and then scaled as a whole, which keeps the ribbon,
  // the word and the stars in proportion. If it wants 400 and may have 300, the room is 300 high
  // and the scale 0.75; where there is height to spare the scale stays 1.
  const Size wanted = all->wantedSize(Node::unlimited);
  auto room = make<Node>(Size{wanted.width, std::min(height, wanted.height)});
  all->setSize(wanted)->setScale(room->size().height / wanted.height);
  all->setPosition(wanted.width / 2, room->size().height / 2);
  room->add(all);
  return room;
}

NodeRef rewardStrip(const std::vector<ItemCount>& items) {
  constexpr std::size_t most = 30;
  constexpr float side = look::measure::itemAsReward;
  auto line = row({.gap = 11, .padding = {3, 6}, .along = Align::Start}, {});
  for (const auto& [id, count] : items) {
    // Items past the thirtieth are left out, which also bounds the number of animations.
    if (line->children().size() == most) break;
    auto icon = itemIcon({id, credible(count)}, side);
    // The delay is taken from the icons already in the line, so they appear in turn: 0.40 s for
    // the first, 0.47 s for the second, 2.43 s for the thirtieth.
    popUp(*icon, 0.4 + 0.07 * double(line->children().size()));
    line->add(icon);
  }
  auto strip = make<Scroll>(line, ScrollStyle{.axes = Axes::Horizontal, .bounce = false});
  // No width is asked for here; the strip gets it from the panel, which fills across.
  strip->setSize({0, side + 12});
  return strip;
}

// The player's record holds the gain already.
NodeRef experience(std::int64_t gained) {
  // The old value is reckoned back from the new one: with 300 now and 120 gained, the bar starts
  // at 180, marks 300 as ahead and moves there after a second.
  const auto now = double(role().jingYan), all = double(role().jingYanMax);
  auto bar = look::bar({.kind = look::BarKind::Blue}, now - double(gained), all,
                       outOf(role().jingYan, role().jingYanMax));
  bar->setAhead(now, all);
  bar->run(sequence({wait(1), call([&bar = *bar, now, all] { bar.setProgress(now, all); })}));
  auto level =
      row({.gap = 14, .along = Align::Start},
          {make<Label>(getLang("codeWord_132", levelOf(role())), look::bodyText(19)),
           make<Label>(getLang("fight_gainedExp", grouped(gained)), look::bodyText(19, COLOR_2))});
  return row({.gap = 12}, {portrait(std::int32_t(role().touXiang), 4, 62),
                           grow(column({.gap = 6, .across = Align::Fill}, {level, bar}))});
}

// The list is taken by value because the experience is removed from it: that is shown as a bar,
// not as an icon. Either section, heading included, is left out when it would be empty.
void addRewards(std::vector<NodeRef>& parts, std::vector<ItemCount> items) {
  // Each entry is limited before it is added and the sum again afterwards, so a negative count
  // takes nothing away and large ones can't overflow.
  std::int64_t gained = 0;
  for (const auto& [id, count] : items)
    if (id == GameDef::ITEM_EXPERIENCE) gained = credible(gained + credible(count));
  std::erase_if(items, [](auto& item) { return item.id == GameDef::ITEM_EXPERIENCE; });
  if (!items.empty())
    parts.insert(parts.end(), {look::sectionHead(getLang("fight_rewards")), rewardStrip(items)});
  if (gained > 0 && !isAtTheTop(role()))  // a full bar at the highest level gains nothing
    parts.insert(parts.end(), {look::sectionHead(getLang("fight_experience")), experience(gained)});
}

struct Cell {
  std::string text;
  Color color = COLOR_1;
};
NodeRef tableLine(const std::vector<Cell>& cells, float textSize, Color ground) {
  auto line = row({.padding = {16, textSize * 0.35f}}, {});
  for (const auto& [text, color] : cells) {
    auto style = look::fitted(text, look::bodyText(textSize, color), 130);
    // The line is still empty only for the first cell, which holds the row's name; the others are
    // centred as columns.
    style.align = line->children().empty() ? TextAlign::Left : TextAlign::Centre;
    line->add(grow(make<Label>(text, style)));
  }
  return stack({.across = Align::Fill}, {grow(make<Fill>(Size{}, ground)), line});
}

// A side with head 0 is no player, and its name is a key to look up.
std::string nameOf(const FightSide& side) {
  return side.head == 0 ? getLang(side.name) : side.name;
}

NodeRef losses(const FightResultMod& fight, const FightScript& script) {
  using namespace look::palette;
  const auto left = [&](std::int32_t side) { return script.total(side, &Place::left); };
  const auto fallen = [&](std::int32_t side) {
    // These figures come from the script, where a squad can't lose more than it had, so the
    // difference is never negative.
    return script.total(side, &Place::amount) - left(side);
  };
  const auto& list = fight.data.lossList;
  const bool isFree = list.empty() && fallen(FightScript::attacker) > 0;  // they fell, and live on
  // The loss list decides where there is one; otherwise the fallen of the script stand in. With
  // 500 attackers, 380 left and no list, 120 are shown as fallen, and the injured and their column
  // read as unknown.
  std::int64_t lost = list.empty() ? fallen(FightScript::attacker) : 0, injured = 0;
  for (const auto& loss : list) {
    lost = credible(lost + credible(loss.lost));
    injured = credible(injured + credible(loss.injured));
  }
  // The colour is kept for numbers above 0, so that a row without losses stays plain.
  const auto count = [](std::int64_t number, Color color) {
    return Cell{grouped(number), number > 0 ? color : COLOR_1};
  };
  // Without beats nothing was subtracted in the script, and its totals would claim that nobody
  // fell. The remaining units are then shown as unknown and the enemy's row is dropped.
  const bool known = !script.beats.empty();
  const Cell unknown{"-", COLOR_7};
  const auto& [attacker, defender, salvos] = fight.data.record;
  // A report names both sides. Elsewhere the attacker's row is labelled as the player's.
  const auto rowName = [&](const FightSide& side, const char* usual) {
    return fight.isReport ? nameOf(side) : getLang(usual);
  };
  return column(
      {.gap = 5, .across = Align::Fill},
      {tableLine({{},
                  {getLang(isFree ? "fight_fallen" : "fight_lost"), COLOR_7},
                  {getLang("fight_injured"), COLOR_7},
                  {getLang("fight_remaining"), COLOR_7}},
                 16, navy9.fade(0)),
       tableLine({{rowName(attacker, "fight_you")},
                  count(lost, isFree ? ice : red),
                  isFree ? unknown : count(injured, amber),
                  known ? count(left(FightScript::attacker), green) : unknown},
                 20, steel4.fade(0.2)),
       known ? tableLine({{rowName(defender, "fight_enemy"), look::qualityColors(6).light},
                          count(fallen(FightScript::defender), ice),
                          unknown,
                          count(left(FightScript::defender), ice)},
                         20, red.fade(0.14))
             : nullptr});
}

// What counters the kind of units that the enemy has most of; 0: there is no such kind.
std::int32_t counterTo(const FightSide& enemy) {
  const auto main = mainKindOf(armyOf(enemy.unitList));
  const auto counter =
      std::ranges::find_if(restraintCycle, [=](auto kind) { return restrains(kind, main); });
  return counter == std::end(restraintCycle) ? 0 : *counter;
}

std::int64_t injuredUnits() {
  std::int64_t all = 0;
  for (const auto& [id, amount] : the<ArmoryManager>().getInjureWeaponData())
    all = credible(all + credible(amount));
  return all;
}

// How many of the player's units took no part in the fight that has just ended.
double unitsLeftAtHome(std::int64_t fought, const FightResV2& data) {
  // The list is read after the fight, so the lost and injured are added back before those who
  // fought are taken off. With 270 in the list, 10 lost, 20 injured and 100 in the fight, 270 + 30
  // - 100 = 200 stayed at home.
  double idle = -double(fought);
  for (const auto& kind : the<ArmoryManager>().getWeaponList()) idle += double(kind.amount);
  for (const auto& loss : data.lossList) idle += double(loss.lost) + double(loss.injured);
  return idle;
}

}  // namespace

// What came of a fight: stars and rewards, or what helps after a defeat; and the losses.
class FightResultModule final : public UIModule {
  const FightResultMod& fight() const { return loadData<FightResultMod>(); }

  void onBackKey() override { onLeaveFight(); }
  void onLeaveFight() { close(); }
  // The fight window lies below and has nothing more to play, so it goes too; its own unload sends
  // the closing events.
  void doUnLoad(Reopen reopen) override {
    UIModule::doUnLoad(reopen);
    if (isOpen<FightMod>()) closeModule<FightMod>();
  }
  template <class Mod>
  std::function<void()> leaveFor(Mod screen) {
    // The target screen is copied into the callback, which runs long after the builder has
    // returned.
    return [this, screen] {
      onLeaveFight();
      open(screen);
    };
  }

  NodeRef initUI() override {
    const auto& data = fight().data;
    // A result of 1 means that the attacker won. A defender therefore wins with any other result:
    // false == false. Someone who took no side gets the victory look, and report names the winner
    // in a note.
    const bool isWon =
        fight().ownSide == NoSide || (data.result == 1) == (fight().ownSide == AttackingSide);
    const auto verdict = isWon ? Verdict::Victory : Verdict::Defeat;
    the<AudioManager>().playAudio(verdict == Verdict::Victory ? VictorySound : DefeatSound);

    const Size screen = the<Stage>().size();
    auto below = column({.gap = 20, .padding = {16, 10, 16, 30}, .across = Align::Fill},
                        {report(verdict), buttons()});
    // Only after the lower part has been measured at the screen's width is it known how much
    // height the emblem may take.
    const float room = screen.height - below->wantedSize(screen.width).height;
    auto all = stack(
        {grow(make<Sprite>(look::verdictSky(verdict, screen, screen.height / 5))),
         grow(column({.across = Align::Fill},
                     {grow(stack({emblem(
                          verdict, fight().ownSide == AttackingSide ? data.fightReward.star : 0,
                          room - 16)})),
                      below}))});
    all->listen({});
    return grow(all);
  }

  NodeRef report(Verdict verdict) {
    const auto& data = fight().data;
    const FightScript script(data.record);
    std::vector<NodeRef> parts;
    const auto note = [&](const std::string& text) {
      parts.push_back(stack({make<Label>(text, look::bodyText(20, look::palette::amber))}));
    };
    // The missing record takes precedence over the winner's name; a report shows at most one of
    // these two notes.
    if (fight().isReport && script.beats.empty())
      note(getLang("fight_noRecord"));
    else if (fight().ownSide == NoSide)
      note(getLang("fight_winner",
                   nameOf(data.result == 1 ? data.record.attacker : data.record.defender)));
    if (fight().missedTerms) note(getLang("fight_missedTerms"));
    // A defeat brings advice in place of rewards, and a fair-play defeat brings neither. Reports
    // list their rewards whatever the verdict.
    if (verdict == Verdict::Defeat && !fight().isReport) {
      if (!fight().isFairPlay)
        addAdvice(parts, script.total(FightScript::attacker, &Place::amount));
    } else {
      addRewards(parts, data.fightReward.itemList);
    }
    parts.insert(parts.end(),
                 {look::sectionHead(getLang("fight_losses")), losses(fight(), script)});
    return look::panel({.gap = 8, .padding = {20, 16, 20, 20}, .across = Align::Fill}, parts,
                       look::picture::PanelKind::Brackets);
  }

  // Gives one hint about the troop, one about officers, and perhaps one about ammunition. Repairs
  // come first or last, depending on how many are injured, but never twice.
  void addAdvice(std::vector<NodeRef>& parts, std::int64_t fought) {
    // The key names the title, and with "_text" added the explanation, so each new piece of advice
    // needs both entries.
    const auto advise = [&](const std::string& key, const char* icon, std::function<void()> go) {
      auto button = look::button(getLang("kit_go"), std::move(go),
                                 {.kind = look::ButtonKind::Blue, .width = 96});
      parts.push_back(infoRow({.left = look::item(3, icon, "", 68),
                               .title = getLang(key),
                               .text = getLang(key + "_text", restraintBonus / 100),
                               .right = button}));
    };
    const auto adviseRepair = [&] { advise("fight_toRepair", "auto-repair", leaveFor(repairs())); };
    parts.push_back(look::sectionHead(getLang("fight_advice")));
    const auto& [attacker, defender, salvos] = fight().data.record;
    const auto& battle = the<FightManager>().getAnswered();
    const bool hadRoom = std::ssize(attacker.unitList) < troopPlaces;
    // An empty place matters only if there was something to put in it: the idle units must exceed
    // a quarter of those that fought, so for 1000 fighters 250 are too few and 251 enough.
    const bool leftMany = hadRoom && 4 * unitsLeftAtHome(fought, fight().data) > double(fought);
    // A contest has no target. Units that are on the map or injured fight there as well.
    const auto injured = battle ? injuredUnits() : 0;
    const bool repairsFirst = !leftMany && injured > fought;  // more of them than have fought
    if (repairsFirst) adviseRepair();
    // A chapter fight can open the formation for its own target directly.
    if (leftMany && battle && battle->type == ChapterFight) {
      advise("fight_toFormation", "minions", leaveFor(BattleModule::troopFor(*battle)));
    } else if (leftMany) {  // the page below leads to the troop, and the arena has a tab for it
      // A contest is told apart by its lack of a target, and only then is the arena asked to
      // change its tab, after this window has been left.
      advise("fight_toFormation", "minions", [this, isContest = !battle] {
        onLeaveFight();
        if (isContest) dispatchEvent(EventName::AREAN_CHANGESELECTED_TAB{});
      });
    } else if (hadRoom && battle && the<WorldManager>().marches.getTaskTroopSize() > 0) {
      // Places were empty with few units at home, yet some troops are out on the map, so the
      // advice points to those.
      advise("fight_toMarches", "return-arrow", leaveFor(ArmyMod{.tabId = 2}));
    } else if (const auto kind = counterTo(defender); kind != 0) {
      // With the troop full, or nothing to fill it with, the kind that counters the enemy's main
      // one is advised. Tanks are the fallback when there is none.
      advise("fight_toCounter" + std::to_string(kind), unitKind(kind).icon,
             leaveFor(ArmoryMod{.index = kind}));
    } else {
      advise("fight_toFactory", "factory", leaveFor(ArmoryMod{.index = TankKind}));
    }
    // With all places taken by officers, only better ones can help; otherwise more of them.
    const bool isFull = std::ssize(attacker.generalUnitList) >= troopPlaces;
    advise(isFull ? "fight_toBetterOfficers" : "fight_toOfficers", "police-officer-head",
           leaveFor(CommanderListMod{}));
    if (hasAmmunition(languageCode()) && !attacker.generalUnitList.empty())
      advise("fight_toAmmo", "artillery-shell", leaveFor(AmmunitionMod{}));
    if (injured > 0 && !repairsFirst) adviseRepair();
  }

  NodeRef buttons() {
    constexpr float height = 72, width = 220;
    auto next = look::button(getLang("fight_continue"), [this] { onLeaveFight(); },
                             {.height = height, .width = width});
    next->setName("continue");
    // Repairs get a button only after a win that is no report and only if someone is injured;
    // after a defeat the advice offers them.
    if (fight().data.result != 1 || fight().isReport || injuredUnits() == 0) return row({next});
    auto repair = look::button(getLang("activity_1291"), leaveFor(repairs()),
                               {.kind = look::ButtonKind::Blue, .height = height, .width = width});
    return row({.gap = 20}, {repair, next});
  }
};
const ModuleRow<FightResultModule, FightResultMod> row;

}  // namespace kite
