/*
 * Plays a recorded fight as a timed animation and then opens the result window. On load a
 * FightScript is made from the record; with beats, each is scheduled on the field as a launch and
 * a later strike that moves the bars and the round, and without beats the result opens at once.
 * The skip button and the end of the timeline both lead to showResult. On unload, a fight that is
 * no report sends out its outcome as events.
 */
#include "kite/config/commander/commander.h"
#include "kite/core/number.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/event_name.h"
#include "kite/event/service/console.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/module/campaign_module/fight_field.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/officer/officer.h"
#include "look/scenery/fight.h"
#include "look/scenery/officer.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Seconds: the armies come in, the beats share their time, the smoke clears.
constexpr double opening = 0.7, allBeats = 7.6, longestBeat = 1.3, ending = 1.2;

// Who fights, how strong they were, and how much of their army stands.
// `face` is that of a side that is no player.
NodeRef banner(const FightSide& side, const Ref<look::Bar>& bar, Align edge, int face) {
  constexpr float faceWidth = 76, width = 176;
  constexpr int hostileQuality = 6, ownQuality = 5;
  // The side at the starting edge gets the cool colours and the left alignment. That is the
  // attacker, even when the player defended.
  const bool own = edge == Align::Start;
  auto style = look::outlinedText(18, own ? look::palette::ice : look::qualityColors(6).light);
  style.lines = 1;
  style.width = width;
  style.align = own ? TextAlign::Left : TextAlign::Right;
  const auto name = getStringByNum(side.name, 40);
  NodeRef texts = column(
      {.gap = 3, .across = edge, .width = width},
      {make<Label>(side.head == 0 ? getLang(name) : name, style), bar,
       make<Label>(grouped(credible(side.power)), look::outlinedText(17, look::palette::brass3))});
  // A head of 0 marks a side that is no player: its name is a key for getLang, and its portrait is
  // `face`.
  NodeRef picture = make<Sprite>(
      look::officerPortrait(side.head == 0 ? face : fitted<std::uint16_t>(double(side.head)),
                            own ? ownQuality : hostileQuality, {faceWidth, faceWidth + 4}));
  return row({.gap = 8}, own ? std::vector{picture, texts} : std::vector{texts, picture});
}

NodeRef officersOf(const FightSide& side) {
  auto faces = row({.gap = 6, .along = Align::Start}, {});
  for (const auto& placed : side.generalUnitList) {
    // Counts the portraits added, not the entries read, so an id that gives no officer doesn't use
    // up a place.
    if (faces->children().size() == troopPlaces) break;
    if (const auto officer = newOfficer(fitted<std::int32_t>(double(placed.id))))
      faces->add(make<Sprite>(
          look::officerPortrait(officer->cfg->touxiang, officer->info.qual, {66, 72})));
  }
  return faces;
}

bool isSkillChip(const ItemCount& item) {
  // An item is a chip if at least one skill lists its id among its costs, whatever the amounts.
  for (const auto& skill : config<XinPianSkillCfg>())
    if (std::ranges::count(skill.newcost, item.id, &ItemCount::id) > 0) return true;
  return false;
}

// The ground of a battle; none where the enemy is a ship. Outside the campaign it is grassland.
std::optional<look::Landscape> landOf(const FightMod& fight) {
  const auto* battle = battleCfg(fight.zhanyiId);
  // An empty result means the sea, and play then sets the field afloat.
  if (battle && look::isAfloat(look::Stronghold(battle->moxing_id))) return {};
  const auto* chapter = config<ZhangJieCfg>().find(fight.chapterId);
  return chapter ? look::Landscape(chapter->tupian) : look::Landscape::Green;
}

// The part of a foggy battle that the last result is about, from 1; 0: it is about none.
std::int32_t answeredPart() {
  const auto& target = the<FightManager>().getAnswered();
  return target && target->zyId != 0 ? partNumber(target->id) : 0;
}

}  // namespace

// Plays the record of a fight, then opens its result. When it closes, in whichever way, it tells
// those who waited for the player to have seen the fight.
class FightModule final : public UIModule {
  const FightMod& fight() const { return loadData<FightMod>(); }
  bool isFoggy() const { return _part > 0 || fight().data.foggyStar > 0; }
  // In the fog they are those of the whole battle.
  std::int32_t stars() const {
    // Both the result window and the events take their stars from here, so a record with a count
    // out of range can't reach them.
    return std::clamp(isFoggy() ? fight().data.foggyStar : fight().data.fightReward.star, 0,
                      mostStars);
  }

  void registerAll() override {
    on<EventName::SHOW_FIGHT_UI>([this](auto& wish) {
      // There are no front lines until play has built them, and none at all for a fight without
      // beats.
      if (_frontLines) _frontLines->setVisible(wish.isShown);
    });
  }

  void onBackKey() override {}  // a battle goes on, and so do the windows below it

  NodeRef initUI() override {
    _room->listen({});
    return grow(_room);
  }

  void doLoad() override {
    UIModule::doLoad();
    _coversScene = the<LayerManager>().hideScene();
    // This has to be set before the result can open, since isFoggy, stars and showResult read it.
    // Reports and fights with another fromType get 0, as the last answer isn't about them.
    _part = fight().isReport || fight().fromType != 0 ? 0 : answeredPart();
    const FightScript script(fight().data.record);
    script.beats.empty() ? showResult() : play(script);
  }

  void play(const FightScript& script) {
    const Size size = the<Stage>().size();
    const auto land = landOf(fight());
    const auto field = make<FightField>(script, size, land ? look::Afloat::No : look::Afloat::Yes,
                                        OwnSide(fight().ownSide));
    _room->add(make<Sprite>(land ? look::fightLand(size, *land) : look::fightSea(size)));
    _room->add(field);
    _room->add(grow(frontLines()));

    // Up to five beats run at the longest step, since 7.6 / 5 = 1.52 is cut to 1.3. Six take about
    // 1.27 s each, and 22 about 0.35 s. There is at least one beat here, so the division holds.
    const double step = std::min(allBeats / double(script.beats.size()), longestBeat);
    const std::array amounts{script.total(FightScript::attacker, &FightScript::Place::amount),
                             script.total(FightScript::defender, &FightScript::Place::amount)};
    // The field is captured by plain reference: these calls end up in sequences run by the field
    // itself, and a counted reference there would make it own itself.
    const auto showStrength = [this, amounts, &field = *field] {
      for (const auto side : {FightScript::attacker, FightScript::defender}) {
        // Neither amount is 0: a script has beats only if a squad with units hit another squad
        // with units on the other side.
        const double part = double(field.unitsLeft(side)) / double(amounts[side]);
        _bars[side]->setProgress(part);
        // Rounding up keeps a side from reading 0% while it has units: 3 left of 1000 are 0.3%,
        // shown as 1%.
        _bars[side]->setText(formatText("%d%%", std::ceil(part * 100)));
      }
    };
    showStrength();
    _round->setText("1");

    double at = opening;
    for (const auto& beat : script.beats) {
      // The beat is copied, as the script is a local of doLoad and is gone when this runs. The
      // strength comes after the strike, so that it counts the new losses.
      const auto strike = [this, beat, showStrength, &field = *field] {
        field.strike(beat);
        _round->setText(std::to_string(beat.round));
        showStrength();
      };
      // Each beat has its own sequence, all started now, so a launch needn't wait for the strike
      // before it when the step is shorter than a flight.
      field->run(sequence({wait(at), call([beat, &field = *field] { field.launch(beat); }),
                           wait(FightField::longestFlight), call(strike)}));
      at += step;
    }
    // After the loop `at` is one step past the last launch. Two beats launch at 0.7 and 2.0 and
    // leave it at 3.3; the result follows 2.0 plus the flight and the ending.
    field->run(sequence(
        {wait(at - step + FightField::longestFlight + ending), call([this] { showResult(); })}));
  }

  // What lies over the field: the two sides and the round above, officers and the way out below.
  NodeRef frontLines() {
    const auto& record = fight().data.record;
    const int face = ChapterManager::enemyFace(fight().chapterId);
    // The bars are indexed by side, attacker first. They and the round must exist before play
    // calls showStrength, so the front lines are built ahead of it.
    _bars = {look::bar({look::BarKind::Green, 176}, 1), look::bar({look::BarKind::Red, 176}, 1)};
    _round = make<Label>("", look::titleText(32));
    auto round = look::panel(
        {.padding = {0, 8}, .width = 84},
        {make<Label>(getLang("fight_round"), look::bodyText(15, look::palette::steel3)), _round});
    auto skip = look::button(getLang("fight_skip"), [this] { showResult(); },
                             {.height = look::measure::largeButton, .width = 150});
    return _frontLines =
               column({.across = Align::Fill},
                      {row({.padding = 8, .along = Align::Fill},
                           {banner(record.attacker, _bars[0], Align::Start, face), round,
                            banner(record.defender, _bars[1], Align::End, face)}),
                       space(), look::bottomBar({grow(officersOf(record.attacker)), skip})});
  }

  void showResult() {
    // The field goes first, along with the timeline that runs on it and would end in this same
    // call.
    _room->removeChildren();
    // The third value says that a won foggy battle fell short of the part fought: one star in part
    // 2 gives 1 < 2. With part 0 it is always false.
    FightResultMod result{fight().data, fight().isReport,
                          fight().data.result == 1 && stars() < _part, fight().isFairPlay,
                          fight().ownSide};
    // The result window reads only this field, so the stars of the fog are written into its copy
    // of the data.
    result.data.fightReward.star = stars();
    open(std::move(result));
  }

  void doUnLoad(Reopen reopen) override {
    _room->removeChildren();
    _coversScene = nullptr;
    UIModule::doUnLoad(reopen);
    // The result window does the same to this one, so closing either takes the other along.
    if (isOpen<FightResultMod>()) closeModule<FightResultMod>();
    if (!fight().isReport) tellSeen();
  }

  void tellSeen() const {
    using namespace EventName;
    const auto& data = fight().data;
    the<FightManager>().setFighting(false);
    if (const auto battle = fight().zhanyiId; battle != 0 && data.result == 1) {
      // A foggy battle is passed only with its last star.
      if (!isFoggy() || stars() == mostStars) {
        dispatchEvent(BATTLE_PASS{stars()}, battle);
      } else if (stars() > 0) {
        // A win with some stars short of the most reports progress; with no star neither event
        // goes out.
        dispatchEvent(UPDATE_BATTLE_FOGGYSTAR{stars()}, battle);
      }
    }
    const auto& items = data.fightReward.itemList;
    // Only the first chip among the rewards is announced.
    if (const auto chip = std::ranges::find_if(items, isSkillChip); chip != items.end())
      dispatchEvent(SKILL_XINPIAN_TIPS{chip->id});
    dispatchEvent(CLOSE_FIGHT_RESULT{data.result});
  }

  const BoxRef _room = stack({});
  std::array<Ref<look::Bar>, 2> _bars;
  NodeRef _frontLines;
  Ref<Label> _round;
  std::shared_ptr<void> _coversScene;
  std::int32_t _part = 0;  // of a foggy battle
};
const ModuleRow<FightModule, FightMod> row;

}  // namespace kite
