#pragma once
#include "engine/sprite.h"
#include "look/scenery/iso.h"

// What moves in the scenes, as pictures of its own.
namespace look {

inline constexpr int flagFrames = 6;
Art flag(Color cloth, int frame);  // hangs from its pole, to the right
Art craneHook();                   // hangs from its rope
engine::PictureRef smokePuff();    // white: tint it
Art wake(float length);            // behind a ship whose bow points down right; stands on the bow

// A drawing as a node, with its flags, lamps, smoke and hooks in motion.
engine::Ref<engine::Sprite> standing(const Art& art);

// An explosion that removes itself. It is invisible until its delay is over.
engine::NodeRef blast(float scale, double delay = 0);

}  // namespace look
