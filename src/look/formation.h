#pragma once
#include "look/pictures.h"

// The painted parts of a formation and of the enemy above it.
namespace look::formation {

using engine::PictureRef;

// A card in the colors of a quality, with a dark strip so high along its lower edge.
PictureRef unitCard(int quality, Size size, float strip);
PictureRef emptyPlace(Size size);
PictureRef placeTag();  // in the top left corner of a card, under the number of the place
PictureRef addSign(float diameter);
PictureRef carrierStrip(int quality, Size size);

PictureRef enemyCard(Size size);
PictureRef zone(Color light);  // behind the upper part; it stretches
PictureRef powerShare(BarKind kind);
PictureRef powerMark();  // where two of those meet

}  // namespace look::formation
