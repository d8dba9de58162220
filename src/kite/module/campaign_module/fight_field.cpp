/*
 * Plays a scripted fight on a field of two formations. The constructor copies the script's places
 * and deploys the units; after that the caller passes each beat first to launch() and then, once
 * longestFlight is over, to strike(). launch() only shows shots on their way, while strike()
 * changes the counts and bars and leaves wrecks. Both work on _positions, indexed by side and
 * place, where 1 - side is the other side. Passing effects remove themselves when their actions
 * end.
 */
#include "kite/module/campaign_module/fight_field.h"

#include <numbers>

#include "kite/core/number.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_figure.h"
#include "look/scenery/fight.h"
#include "look/scenery/motion.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// The ids count up from the first: 3101, 3102 and 3103.
enum Sound { ShotSound = 3101, LaunchSound, BlastSound };
enum Order { Tiles, Figures, Plates, Effects, Numbers };

constexpr Point aboveGround{0, 26};  // where guns stand, and shots strike

look::Side sideOf(std::int32_t side) {
  return side == FightScript::attacker ? look::Side::Own : look::Side::Hostile;
}

// The rows keep clear of the horizon and of the buttons, however high the screen is.
Point pointOf(std::int32_t side, std::int32_t place, Size field) {
  // For a height of 960, top is 724, bottom 226.8 and rowStep 124.3. The attacker's front row then
  // stands at 351.1 and the rear one at 226.8, the defender's at 599.7 and 724. Half of the span
  // always stays free between the front rows.
  const float top = field.height * 5 / 6 - 76, bottom = 150 + field.height * 0.08f;
  const float behind = place < rowPlaces ? 0 : 1, rowStep = (top - bottom) * 0.25f;
  // Columns 0, 1 and 2 stand at -208, 0 and 208 from the middle.
  return {field.width / 2 + float(place % rowPlaces - 1) * 208,
          side == FightScript::attacker ? bottom + (1 - behind) * rowStep
                                        : top - (1 - behind) * rowStep};
}

Action swaying(double seconds, float height) {
  // Each move goes out and back, so one round of height 5 runs 0, 5, 0, -5, 0. As the steps add up
  // to zero, a figure does not drift however long it sways.
  const auto move = [&](float by) {
    return sequence({eased(moveBy(seconds / 4, {0, by}), Ease::Out),
                     eased(moveBy(seconds / 4, {0, -by}), Ease::In)});
  };
  return forever(sequence({move(height), move(-height)}));
}

// The caller must add the puff to the field; it removes itself once `then` has ended.
Ref<Sprite> puff(Point at, Color tint, float scale, Action then) {
  auto smoke = make<Sprite>(look::smokePuff());
  smoke->setTint(tint);
  smoke->setPosition(at)->setScale(scale);
  smoke->run(sequence({std::move(then), removeSelf()}));
  return smoke;
}

}  // namespace

FightField::FightField(const FightScript& script, Size size, look::Afloat afloat, OwnSide ownSide)
    : Node(size), _afloat(afloat), _ownSide(ownSide) {
  for (const auto side : {FightScript::defender, FightScript::attacker}) {
    for (std::int32_t place = 0; place < troopPlaces; ++place) {
      auto& position = _positions[side][place];
      position.units = script.places[side][place];
      // The fight starts with full ranks, whatever `left` the script holds. This and the point
      // must be set before deploy(), which reads the position.
      position.units.left = position.units.amount;
      position.at = pointOf(side, place, size);
      deploy(side, place);
    }
  }
  _messages->setPosition(0, pointOf(FightScript::attacker, 0, size).y + 84);  // above the damage
  add(_messages, Numbers);
}

void FightField::deploy(std::int32_t side, std::int32_t place) {
  auto& [units, at, figure, plate, count, bar] = _positions[side][place];
  auto tile = look::standing(look::fightTile(sideOf(side)));
  tile->setPosition(at)->setOpacity(units.amount > 0 ? 255 : 70);
  add(tile, Tiles);
  // An empty place keeps its faint tile but has no figure, plate, count or bar. fire() and
  // strike() use those untested, so shots may name filled places only.
  if (units.amount == 0) return;

  // Units come in from their own edge of the field.
  const Point away{0, side == FightScript::attacker ? -70.f : 40.f};
  const Thing unit = itemThing(units.id);
  figure =
      look::standing(look::fightUnit(unitModel(units.kind, unit.quality), sideOf(side), _afloat));
  const float sway = units.kind == AircraftKind ? 5 : _afloat == look::Afloat::Yes ? 1.5f : 0;
  figure->setPosition(at + away)->setOpacity(0);
  // The attacker's first column is mirrored and its others are not; for the defender it is the
  // other way round.
  figure->setScale((place % rowPlaces == 0) == (side == FightScript::attacker) ? -1 : 1, 1);
  // Place 3 starts after 0.15 seconds and then sways in rounds of 2.51, so neighbours neither
  // arrive nor swing in step.
  figure->run(
      sequence({wait(0.05 * place), together({eased(moveTo(0.5, at), Ease::Out), fadeIn(0.3)}),
                swaying(2 + 0.17 * place, sway)}));
  add(figure, Figures);

  count = make<Label>(formatNumber(double(units.amount)), look::bodyText(16));
  bar = look::bar(
      {side == FightScript::attacker ? look::BarKind::Green : look::BarKind::Red, 128, 10}, 1);
  auto name = make<Label>(
      unit.name, look::fitted(unit.name, look::bodyText(15, getQualityColor3b(unit.quality)), 96));
  plate = look::inset({.gap = 1, .padding = {8, 3, 8, 5}}, {row({.gap = 8}, {name, count}), bar});
  plate->setSize(plate->wantedSize(unlimited))->setPosition(at + Point{0, -54});
  add(plate, Plates);
}

std::int64_t FightField::unitsLeft(std::int32_t side) const {
  std::int64_t sum = 0;
  // Sums what is shown now, so the result falls with strike() and not with launch().
  for (const auto& position : _positions[side]) sum += position.units.left;
  return sum;
}

void FightField::launch(const FightScript::Beat& beat) {
  for (const auto& shot : beat.shots) {
    const bool missile = _positions[shot.side][shot.from].units.kind == MissileKind;
    // Missiles need the whole longestFlight and leave at once, while bullets wait so as to land
    // with them. If bulletFlight were 0.2, the wait would be 0.7 - 0.2 - 0.08 = 0.42 seconds. The
    // shot is copied, since the beat may be gone by then.
    run(sequence({wait(missile ? 0 : longestFlight - bulletFlight - 0.08),
                  call([this, shot] { fire(shot); })}));
  }
}

void FightField::fire(const FightScript::Shot& shot) {
  const auto& shooter = _positions[shot.side][shot.from];
  const Point from = shooter.at + aboveGround;
  const Point to = _positions[1 - shot.side][shot.to].at + aboveGround;
  const bool missile = shooter.units.kind == MissileKind;
  the<AudioManager>().playAudio2(missile ? LaunchSound : ShotSound);  // a volley is louder

  // Brought to length one, so that the factors below are plain distances: the flash sits 34 ahead
  // of the gun.
  const Point way = (to - from) * (1 / std::hypot(to.x - from.x, to.y - from.y));
  auto flash = make<Sprite>(look::muzzleFlash());
  flash->setPosition(from + way * 34)->setRotation(headingOf(way));
  flash->run(sequence({scaleTo(0.08, 1.25f), fadeOut(0.18), removeSelf()}));
  add(flash, Effects);
  // The name keeps a second shot from stacking another recoil on a running one. The two moves
  // cancel out, so the figure ends where it stood.
  if (!shooter.figure->running("recoil"))
    shooter.figure->run(sequence({moveBy(0.05, way * -6), moveBy(0.2, way * 6)}), "recoil");

  if (missile) return fireMissile(from, to);
  for (const float i : {0.f, 1.f, 2.f}) {
    // The three tracers fan out: they start -5.6, 0 and 5.6 beside the line of fire and end -14, 0
    // and 14 beside the target, each 0.05 seconds after the one before.
    const Point beside{(i - 1) * 14, 0};
    add(bullet(look::tracer(sideOf(shot.side)), from + way * 60 + beside * 0.4f, to + beside,
               i * 0.05),
        Effects);
  }
}

// The missile rises steeply, turns toward its target and leaves a trail.
void FightField::fireMissile(Point from, Point to) {
  auto missile = make<Sprite>(look::missile());
  missile->setPosition(from)->setScale(0.75f);
  // The control point of a quadratic curve. From (0, 0) to (200, 400) it is (290, 140), and
  // halfway the missile is at (195, 170).
  const Point bend{from.x + (to.x - from.x) * 1.2f + 50, from.y + (to.y - from.y) * 0.35f};
  const auto pointAt = [=](float t) {
    return from * ((1 - t) * (1 - t)) + bend * (2 * t * (1 - t)) + to * (t * t);
  };
  const auto fly = [this, pointAt, &missile = *missile, trail = 0.f](double part) mutable {
    const auto t = float(part);
    // The heading comes from a point slightly further on, which the formula also gives past the
    // end of the path.
    missile.setPosition(pointAt(t))->setRotation(headingOf(pointAt(t + 0.01f) - pointAt(t)));
    // Puffs stay 0.06 of the path behind the missile and 0.025 apart. The loop catches up after a
    // long frame: a first step to 0.12 leaves three, at 0, 0.025 and 0.05.
    for (; trail < t - 0.06f; trail += 0.025f)
      add(puff(pointAt(trail), look::palette::ice.fade(0.45), 0.5f,
               together({scaleTo(0.5, 0.9f), fadeOut(0.5)})),
          Plates);
  };
  missile->run(sequence({eased(change(longestFlight, 0, 1, fly), Ease::In), removeSelf()}));
  add(missile, Effects);
}

void FightField::strike(const FightScript::Beat& beat) {
  the<AudioManager>().playAudio(BlastSound);
  for (const auto& shot : beat.shots) {
    auto& target = _positions[1 - shot.side][shot.to];
    auto& units = target.units;
    explode(target.at + aboveGround, shot.critical ? 1.35f : 0.9f, 0);
    tellDamage(shot, target.at + aboveGround);
    // The old count must reach the bar before `left` is overwritten. When 500 units fall to 300,
    // the bar shows 300 with 500 ahead of it, and the latter goes after 0.6 seconds.
    target.bar->setAhead(double(units.left), double(units.amount));
    units.left = shot.left;
    target.bar->setProgress(double(units.left), double(units.amount));
    target.bar->run(sequence({wait(0.6), call([&bar = *target.bar] { bar.setAhead(0); })}),
                    "fresh");
    target.count->setText(formatNumber(double(units.left)));
    if (units.left == 0) {
      sink(target);
      tellLoss(1 - shot.side, units.id);
    }
    // One shake at a time, however many critical hits a beat has. The three moves add up to zero,
    // so the field returns to its place.
    if (shot.critical && !running("shake"))
      run(repeat(2,
                 sequence({moveBy(0.03, {6, -3}), moveBy(0.06, {-12, 6}), moveBy(0.03, {6, -3})})),
          "shake");
  }
}

void FightField::explode(Point at, float scale, double delay) {
  auto blast = look::blast(scale, delay);
  blast->setPosition(at);
  add(std::move(blast), Effects);
}

void FightField::tellDamage(const FightScript::Shot& shot, Point at) {
  using namespace look::palette;
  auto style = look::outlinedText(shot.critical ? 42 : 30);
  style.edgeWidth = 3;
  // Hits by the defender are light red even when critical; only the attacker's change colour, from
  // brass to amber.
  style.shades = {white, shot.side == FightScript::defender ? look::lighter(red, 0.3)
                         : shot.critical                    ? amber
                                                            : brass3};
  const auto text = "-" + grouped(shot.damage);
  auto number = make<Label>(text, look::fitted(text, style, 200));
  if (shot.critical) {
    auto word = make<Label>(getLang("fight_critical"), look::outlinedText(18, amber));
    word->setPosition(number->size().width / 2, number->size().height + 4);
    // As a child of the number, the word grows and rises with it.
    number->add(word);
  }
  number->setPosition(at)->setScale(0.6f);
  // The fade starts at 0.5 and ends at 0.8 seconds, together with the rise.
  number->run(sequence({together({scaleTo(0.1, 1), eased(moveBy(0.8, {0, 50}), Ease::Out),
                                  sequence({wait(0.5), fadeOut(0.3)})}),
                        removeSelf()}));
  add(number, Numbers);
}

void FightField::tellLoss(std::int32_t side, std::int32_t unitId) {
  // For a viewer with NoSide both flags are false, so any loss gets the "own" text, in a colour of
  // its own.
  const bool isOwn = _ownSide == (side == FightScript::attacker ? AttackingSide : DefendingSide);
  const bool isEnemy = _ownSide != NoSide && !isOwn;
  const auto text =
      getLang(isEnemy ? "fight_enemy_down" : "fight_own_down", itemThing(unitId).name);
  const auto color = isEnemy ? COLOR_2 : isOwn ? COLOR_6 : COLOR_1;
  auto line = look::pill({make<Label>(text, look::bodyText(16, color))});
  line->setSize(line->wantedSize(unlimited));
  line->run(sequence({wait(1.8), fadeOut(0.4), removeSelf()}));
  _messages->push(line);
}

void FightField::sink(Position& position) {
  const Point at = position.at;
  explode(at + Point{-34, 14}, 0.7f, 0.12);
  explode(at + Point{30, 34}, 0.8f, 0.22);
  // The figure is hidden but stays in the position, as does the plate, whose place the word below
  // takes over.
  position.figure->run(sequence({fadeOut(0.25), hide()}));
  position.plate->setVisible(false);

  // Infantry leaves no vehicle behind.
  const bool isSquad = position.units.kind == InfantryKind && _afloat == look::Afloat::No;
  // A squad gets an empty node instead of a wreck, because the smoke still needs something to run
  // on.
  NodeRef wreck = isSquad ? make<Node>() : look::standing(look::wreck(_afloat));
  wreck->setPosition(at)->setOpacity(0);
  wreck->run(fadeIn(0.3));
  auto embers = make<Sprite>(look::picture::glow());
  embers->setTint(Color::hex(0xFF7A2E));
  embers->setPosition(at + aboveGround)->setScale(0.8f);
  embers->run(forever(sequence({fadeTo(0.3, 110), fadeTo(0.4, 220)})));
  const auto smoke = [this, at] {
    add(puff(at + aboveGround, Color::hex(0x1C1A20), 0.7f,
             together({moveBy(1.4, {12, 64}), scaleTo(1.4, 1.8f), fadeOut(1.4)})),
        Figures);
  };
  // A puff starts every 0.25 seconds and lasts 1.4, so five or six are in the air at once. This
  // goes on for as long as the wreck is there, and nothing here removes it.
  wreck->run(forever(sequence({call(smoke), wait(0.25)})));
  auto word = make<Label>(getLang("fight_destroyed"),
                          look::outlinedText(18, look::lighter(look::palette::red, 0.3)));
  word->setPosition(position.plate->position());
  add(wreck, Figures);
  add(embers, Figures);
  add(word, Plates);
}

}  // namespace kite
