/*
 * Turns still drawings into nodes that move. standing() makes a sprite from an Art and adds a
 * child for each of its marks: a waving flag, a pulsing lamp, rising smoke or a swinging hook,
 * each with an action that repeats forever. The pictures for these come from the functions in the
 * middle, which can also be used alone. blast() differs in that it plays once and then removes its
 * own node.
 */
#include "look/scenery/motion.h"

#include <cmath>

#include "look/pictures.h"
#include "look/scenery/fight.h"

namespace look {

namespace {

using engine::forever;
using engine::sequence;
using engine::Sprite;
using engine::together;

constexpr float turn = 6.2831853f;

engine::Ref<Sprite> sprite(const Art& art) {
  // The anchor comes from the drawing, so setting the node's position places the drawing's own
  // reference point and not a corner of the picture.
  auto node = engine::make<Sprite>(art.picture);
  node->setAnchor(art.anchor.x, art.anchor.y);
  return node;
}

void addFlag(Sprite& parent, const Mark& mark) {
  auto cloth = sprite(flag(mark.color, 0));
  cloth->setPosition(mark.at);
  std::vector<engine::PictureRef> frames;
  for (int i = 0; i < flagFrames; ++i) frames.push_back(flag(mark.color, i).picture);
  // The action belongs to the cloth, so it holds a plain pointer. A Ref in it would make the cloth
  // keep itself alive.
  Sprite* shown = cloth.get();
  cloth->run(forever(engine::change(0.9, 0, flagFrames, [shown, frames](double frame) {
    // The value runs from 0 up to 6, and the remainder turns a final 6 back into frame 0 instead
    // of reading past the list. Each frame is shown for 0.9 / 6 = 0.15 seconds.
    shown->setPictureKeepSize(frames[int(frame) % flagFrames]);
  })));
  parent.add(cloth);
}

void addLamp(Sprite& parent, const Mark& mark) {
  auto light = engine::make<Sprite>(picture::glow());
  light->setTint(mark.color);
  light->setBlend(engine::Blend::Additive);
  // The opacity starts at 40, the value on which each round ends, so the light does not jump when
  // the loop begins again.
  light->setPosition(mark.at)->setScale(0.26f)->setOpacity(40);
  light->run(forever(sequence({engine::fadeTo(1, 230), engine::fadeTo(1, 40)})));
  parent.add(light);
}

void addSmoke(Sprite& parent, const Mark& mark) {
  constexpr int puffs = 4;
  constexpr double life = 3.2;
  for (int i = 0; i < puffs; ++i) {
    auto puff = engine::make<Sprite>(smokePuff());
    puff->setTint(mark.color);
    // Invisible at first, so that the puffs still waiting for their turn do not show.
    puff->setPosition(mark.at)->setOpacity(0);
    // The wait stands outside the loop and runs once: the puffs start at 0, 0.8, 1.6 and 2.4
    // seconds and keep that spacing. Each round first resets place, size and opacity in no time.
    // Without the reset of the place, moveBy would carry the puff further away with every round.
    puff->run(
        sequence({engine::wait(life * i / puffs),
                  forever(sequence(
                      {engine::place(mark.at), engine::scaleTo(0, 0.35f), engine::fadeTo(0, 130),
                       together({engine::moveBy(life, {16, 52}), engine::scaleTo(life, 1.15f),
                                 engine::fadeTo(life, 0)})}))}));
    parent.add(puff);
  }
}

void addHook(Sprite& parent, const Mark& mark) {
  auto hook = sprite(craneHook());
  hook->setPosition(mark.at)->setRotation(-4);
  hook->run(forever(sequence({engine::rotateTo(1.6, 4), engine::rotateTo(1.6, -4)})));
  parent.add(hook);
}

}  // namespace

Art flag(Color cloth, int frame) {
  std::string name = "flag/" + std::to_string(cloth.r * 65536 + cloth.g * 256 + cloth.b) + "/" +
                     std::to_string(frame);
  return art(name, [cloth, frame](Iso& iso) {
    constexpr int strips = 8;
    constexpr float width = 22, height = 13;
    // How far the cloth hangs down at a part of its width, 0 at the pole and 1 at the free end.
    // Both terms are 0 at the pole, so the cloth stays fixed there and swings more toward the end.
    // The frame shifts the wave by a sixth of a turn, so the frame after the last equals frame 0
    // and the loop has no seam.
    auto fall = [&](float part) {
      return part * 1.5f + std::sin(part * 5 - frame * turn / flagFrames) * 2.2f * part;
    };
    for (int i = 0; i < strips; ++i) {
      float from = float(i) / strips, to = float(i + 1) / strips;
      // The slope of the strip decides its shade: one that falls away from the pole gets darker,
      // one that rises gets lighter, by 0.4 at most. In frame 0 the first strip falls by about
      // 0.35, which gives 0.35 * 8 * 0.055, or about 0.15 darker.
      double light = (fall(to) - fall(from)) * strips * 0.055;
      Color tone =
          light > 0 ? darker(cloth, std::min(light, 0.4)) : lighter(cloth, std::min(-light, 0.4));
      // Each strip but the last reaches 0.4 under the next one, to hide the seams between them;
      // the last ends exactly at the width.
      float x0 = from * width, x1 = to * width + (i + 1 < strips ? 0.4f : 0);
      iso.polygon(
          {{x0, fall(from)}, {x1, fall(to)}, {x1, fall(to) + height}, {x0, fall(from) + height}},
          tone);
    }
  });
}

Art craneHook() {
  return art("crane-hook", [](Iso& iso) {
    iso.line({{0, 0}, {0, 24}}, {rgb(0xE6EDF2), 1.4f});
    iso.polygon({{-6, 22}, {6, 22}, {5, 31}, {-5, 31}},
                vertical(22, 31, {rgb(0xF0726A), rgb(0xB62F2E)}));
    iso.line({{0, 31}, {0, 35}, {3, 37}, {3, 40}, {0, 42}, {-3, 40}}, {rgb(0x3A4C5E), 1.8f, true});
  });
}

engine::PictureRef smokePuff() {
  return engine::painted("smoke-puff", {48, 48}, [](Canvas& canvas) {
    Dice dice(4);
    for (int i = 0; i < 14; ++i) {
      // A circle lies at most 10 from the middle and has a radius of at most 14. Together that is
      // 24, half the picture, so no puff is cut off at the edge.
      float angle = dice(0, turn), away = dice(0, 10), radius = dice(10, 14);
      Point centre{24 + std::cos(angle) * away, 24 + std::sin(angle) * away};
      canvas.circle(
          centre, radius,
          radial(centre, radius,
                 {{0, rgb(0xFFFFFF, 0.3)}, {0.6, rgb(0xFFFFFF, 0.2)}, {1, rgb(0xFFFFFF, 0)}}));
    }
  });
}

Art wake(float length) {
  return art("wake/" + std::to_string(int(length)), [length](Iso& iso) {
    Point bow = Iso::at(0, 0), end = Iso::at(-length, 0);
    auto foam = [&](double strength) {
      return linear(bow, end, {{0, rgb(0xDDFBFF, strength)}, {1, rgb(0xDDFBFF, 0)}});
    };
    // Four triangles fan out from the bow: a faint one over the whole width, a bright one along
    // each side and one down the middle. The first two numbers are shares of the length, so a wake
    // of 100 spreads from -36 to 36 at its far end.
    for (auto [from, to, strength] : {std::tuple{-0.36f, 0.36f, 0.14},
                                      {-0.36f, -0.26f, 0.5},
                                      {0.26f, 0.36f, 0.5},
                                      {-0.07f, 0.07f, 0.4}})
      iso.polygon({bow, Iso::at(-length, length * from), Iso::at(-length, length * to)},
                  foam(strength));
  });
}

engine::Ref<Sprite> standing(const Art& art) {
  auto node = sprite(art);
  // The effects become children of the drawing's node, so they move and disappear with it.
  for (const Mark& mark : art.marks) switch (mark.kind) {
      case Mark::Kind::Flag:
        addFlag(*node, mark);
        break;
      case Mark::Kind::Lamp:
        addLamp(*node, mark);
        break;
      case Mark::Kind::Smoke:
        addSmoke(*node, mark);
        break;
      case Mark::Kind::Hook:
        addHook(*node, mark);
        break;
    }
  return node;
}

engine::NodeRef blast(float scale, double delay) {
  using namespace engine;
  constexpr double seconds = 0.45;
  auto blast = make<Sprite>(explosion(0));
  blast->setScale(scale)->setVisible(false);
  const auto frame = [&sprite = *blast](double number) {
    // The value ends on explosionFrames, one past the last picture, so it is held at the last one.
    // A flag wraps around instead, because it repeats.
    sprite.setPicture(explosion(std::min(int(number), explosionFrames - 1)));
  };
  blast->run(
      sequence({wait(delay), show(), change(seconds, 0, explosionFrames, frame), removeSelf()}));
  return blast;
}

}  // namespace look
