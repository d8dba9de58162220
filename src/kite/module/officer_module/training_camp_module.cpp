/*
 * The training camp window, with a target to fight above and two tabs below where experience buys
 * skills and talents. Every part reads the shared TrainingCamp while it is being built, and taps
 * send requests through it or the bag. The answers and the fight event cause a refresh, which
 * replaces the whole upper part. So the nodes learn only at their creation whether a fight is on,
 * and its animations start and end with them.
 */
#include <numbers>

#include "engine/sprite.h"
#include "kite/core/clock.h"
#include "kite/core/number.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/node_page.h"
#include "kite/module/showcase.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/common.h"
#include "kite/rule/officer/camp.h"
#include "look/festive/banner.h"
#include "look/scenery/fight.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;

TrainingCamp& camp() { return the<CommanderListManager>().camp; }

// The target's hit points, which run down during a fight.
NodeRef healthBar(std::int64_t hp) {
  auto bar = look::bar({.kind = look::BarKind::Red, .width = 420, .height = 26}, 1);
  // The bar is held by plain reference because this closure ends up in an action of the bar
  // itself. A NodeRef in it would make the bar keep itself alive.
  const auto show = [&bar = *bar, hp] {
    const auto& fight = camp().getFight();
    // A fight without a start time has dealt nothing yet, and the bar stays full.
    const double seconds = fight && fight->startedAt ? getTimerS() - *fight->startedAt : 0;
    // Only whole seconds count, so the bar falls in steps. With 1000 points and 150 damage a
    // second, 2.7 seconds deal 300 and leave 700.
    const auto dealt = fight ? std::int64_t(seconds) * fight->damagePerSecond : 0;
    // The clock can run past the moment when the target is beaten, before the fight is cleared.
    const auto left = std::max<std::int64_t>(0, hp - dealt);
    bar.setProgress(double(left), double(hp));
    bar.setText(outOf(left, hp));
  };
  show();
  // Checking ten times a second shows each step soon after its second is full. Without a fight the
  // value can't change, and the one call above is enough.
  if (camp().getFight()) bar->run(forever(sequence({wait(0.1), call(show)})));
  return bar;
}

// What is shot at. During a fight tracers come from below, and the target shakes when it is hit.
class PracticeTarget final : public Node {
  static constexpr float side = 160;

 public:
  PracticeTarget(const std::string& icon, bool isFighting) : Node({side, side}) {
    auto figure = make<Sprite>(look::festive::heroPicture({"gold", "rays", icon}, side));
    add(figure->setPosition(_middle));
    if (!isFighting) return;
    // Both loops must last equally long or they drift apart. This one takes 0.8 + 0.05 + 0.15 = 1
    // second; the next waits 0.55, fires, and waits 0.45. The tracers fly for 0.25 seconds and so
    // arrive at 0.8, just when the figure starts to shake.
    figure->run(forever(sequence({wait(0.8), rotateTo(0.05, 8), rotateTo(0.15, 0)})));
    run(forever(sequence({wait(0.8 - flight), call([this] { fire(); }), wait(0.2 + flight)})));
  }

 private:
  static constexpr double flight = 0.25;

  void fire() {
    for (const float aside : {-170.f, 170.f}) {
      // Putting x before y in atan2 measures the angle from straight up. The left tracer starts at
      // (-90, -170) and has (170, 250) to go, which turns it by about 34 degrees; the right one
      // gets the same with a minus.
      const Point from{_middle.x + aside, -170}, way = _middle - from;
      auto tracer = make<Sprite>(look::tracer(look::Side::Own));
      tracer->setPosition(from)->setRotation(std::atan2(way.x, way.y) * 180 /
                                             std::numbers::pi_v<float>);
      // Each tracer removes itself on arrival, or two more would pile up every second.
      tracer->run(sequence({moveTo(flight, _middle), removeSelf()}));
      add(tracer, 1);
    }
    // The sprite has no picture until the tracers arrive. It is gone 0.25 + 0.45 = 0.7 seconds
    // after the shot, before the next one is fired.
    auto blast = make<Sprite>();
    blast->setPosition(_middle);
    const auto show = [&blast = *blast](double frame) {
      blast.setPicture(look::explosion(int(frame)));
    };
    blast->run(
        sequence({wait(flight), change(0.45, 0, look::explosionFrames - 1, show), removeSelf()}));
    add(blast, 2);
  }

  const Point _middle{side / 2, side / 2};
};

NodeRef field() {
  const auto& info = camp().getSmallGameInfo();
  const auto* target = getMonsterInfo(info.few, info.wave);
  // Nothing is shown while no target is found for this stage and wave, for which the caller has to
  // allow.
  if (!target) return nullptr;
  const bool isFighting = camp().getFight().has_value();
  auto attack = wideButton("camp_fight", [] { camp().startFight(); }, look::ButtonKind::Red, 220);
  attack->setGray(isFighting);
  // The way on opens when `lv` exceeds `few`: with `few` at 3, `lv` must be at least 4.
  const bool isCleared = info.lv > info.few;
  const auto moveOn = [isCleared] {
    isCleared ? camp().reqChallenge() : showTip("camp_stage_locked");
  };
  auto next = wideButton("camp_next_stage", moveOn, look::ButtonKind::Blue, 220);
  // During a fight the button is off. Otherwise a locked stage only makes it look gray, so that a
  // tap still reaches moveOn and brings the tip.
  isFighting ? next->setGray(true) : next->setGrayLook(!isCleared);
  // A next stage without monsters doesn't exist, so the button hides at the last one.
  next->setVisible(getMonsterCount(info.few + 1) > 0);

  auto content = column(
      {.gap = 8},
      {make<Label>(getLang("camp_stage", info.few, info.wave, getMonsterCount(info.few)),
                   look::titleText(24)),
       make<Label>(getLang("camp_stage_hp", grouped(getMaxHp(info.few))), look::outlinedText(15)),
       make<PracticeTarget>(target->icon, isFighting),
       make<Label>(getLang(target->name), look::outlinedText(20)), healthBar(target->hp),
       row({.gap = 20, .padding = {0, 6}}, {attack, next})});
  const Size size = heroSize(400);
  return stack({.width = size.width, .height = size.height},
               {grow(make<Sprite>(look::fightLand(size, look::Landscape::Green))), grow(content)});
}

NodeRef figures() {
  const auto& info = camp().getSmallGameInfo();
  const auto attack = getDps1AndDps2(info);
  const auto line = [](const char* key, std::int64_t value) {
    return look::pill({make<Label>(getLang(key), look::bodyText(17, COLOR_7)), space(),
                       make<Label>(grouped(value), look::bodyText(18))});
  };
  // Collecting goes through the bag, not the camp. HunterPanelRsp is among the answers that
  // refresh this window, which brings the count up to date.
  auto collect =
      look::button(getLang("camp_collect"), [] { the<BagManager>().reqHunterPanelReq(); },
                   {.kind = look::ButtonKind::Green, .height = 44, .width = 140});
  collect->setGray(camp().getItemCount() <= 0);
  auto loot = make<Label>(getLang("camp_loot", camp().getItemCount(), commonCfg("campDailyItems")),
                          look::bodyText());
  return section({inColumns({line("camp_level", info.lv), line("camp_exp", info.exp),
                             line("camp_own_attack", attack.player),
                             line("camp_assistant_attack", attack.assistant)},
                            2),
                  row({.gap = 10}, {brassIcon("scroll-unfurled"), loot, space(), collect})});
}

// Without a price there is nothing left to buy, and the button reads `done`.
NodeRef buyButton(const char* key, const char* done, std::optional<std::int64_t> price,
                  std::function<void()> buy) {
  auto button = look::button(getLang(price ? key : done), std::move(buy),
                             {.height = look::measure::largeButton, .width = 140});
  if (price) button->setDetail(getLang("camp_price", grouped(*price)));
  // Too little experience only makes the button look gray: at a price of 500 that happens with 499
  // or less. Without a price it is turned off.
  price ? button->setGrayLook(camp().getSmallGameInfo().exp < *price) : button->setGray(true);
  return button;
}

std::string gainText(bool forAssistant, std::int64_t gain) {
  return getLang("camp_adds", getLang(forAssistant ? "camp_assistant_attack" : "camp_own_attack"),
                 gain);
}

NodeRef skillRows() {
  Nodes rows;
  for (const auto& skill : config<XunLianYing_JiNengCfg>()) {
    const auto id = skill.id, level = campSkillLevel(camp().getSmallGameInfo(), id);
    // One table of prices by level serves all skills, so a skill at level 4 costs what row 5 says.
    // At the top level there is no such row, and both the arrow in the text and the price fall
    // away.
    const auto* next = config<XunLianYing_JiNengShengJiCfg>().find(level + 1);
    auto text = gainText(id == campAssistantSkill, campSkillAttack(id, level));
    if (next) text += colored(" → +" + std::to_string(campSkillAttack(id, level + 1)), COLOR_2);
    rows.push_back(infoRow({.left = look::item(3, skill.icon),
                            .title = getLang(skill.name) + " " + getLang("codeWord_132", level),
                            .text = text,
                            .right = buyButton("common_upgrade_text", "common_10075",
                                               next ? std::optional(next->exp) : std::nullopt,
                                               [id] { camp().reqSkillUp(id); })}));
  }
  return section(std::move(rows));
}

NodeRef talentRows() {
  Nodes rows;
  for (const auto& talent : config<TianFuCfg>()) {
    const auto id = talent.id;
    // Ids up to campAssistantTalents belong to the assistant and the rest to the player, whose
    // titles count from 1 again. If the limit were 5, id 7 would be the player's talent 2.
    const bool forAssistant = id <= campAssistantTalents;
    const bool isActive = hasCampTalent(camp().getSmallGameInfo(), id);
    rows.push_back(
        infoRow({.left = look::item(isActive ? 4 : 1, forAssistant ? "whistle" : "brain"),
                 .title = forAssistant ? getLang("camp_talent_assistant", id)
                                       : getLang("camp_talent_own", id - campAssistantTalents),
                 .text = gainText(forAssistant, talent.gongji),
                 .right = buyButton("camp_activate", "camp_active",
                                    isActive ? std::nullopt : std::optional(talent.exp),
                                    [id] { camp().reqTalentAct(id); })}));
  }
  return section(std::move(rows));
}

// The present target above, and below it what camp experience buys.
class TrainingCampModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    // The tabs get the functions themselves, not finished rows, so the rows can be built from the
    // present state.
    return {{"camp_skills", scrollPage(skillRows)}, {"camp_talents", scrollPage(talentRows)}};
  }
  NodeRef initUI() override {
    setTitle(getLang("camp_title"));
    return column({.across = Align::Fill}, {_head, grow(TabUIModule::initUI())});
  }
  void registerAll() override {
    refreshOn<HunterInfoRsp, HunterChallengeRsp, HunterSkillUpRsp, HunterTalentActRsp,
              HunterItemRsp, HunterPanelRsp, EventName::CAMP_FIGHT_CHANGE>();
  }
  void doLoad() override {
    // The window opens with what the camp already knows; HunterInfoRsp then refreshes it.
    camp().reqInfo();
    TabUIModule::doLoad();
  }
  void doRefresh() override {
    // A rebuild in the middle of a fight doesn't fill the bar again, because healthBar reckons
    // from the fight's start time.
    _head->removeChildren();
    _head->add(column({.across = Align::Fill}, {field(), figures()}));
    TabUIModule::doRefresh();
  }

  const BoxRef _head = column({.across = Align::Fill}, {});
};
const ModuleRow<TrainingCampModule, TrainingCampMod> campRow;

}  // namespace
}  // namespace kite
