#pragma once
#include "look/scenery/iso.h"

// Fighting units. In a battle the player's are seen from behind and hostile ones from ahead, and
// land units fight at sea on barges. On cards and in lists a unit stands alone.
namespace look {

enum class UnitKind { Tank, Infantry, Rockets, Helicopter, Warship, Carrier };
enum class Side { Own, Hostile };

enum class Afloat { No, Yes };

// Each kind of land and air unit has a model for each grade, from the plainest to the best.
constexpr int bestGrade = 6;
struct UnitModel {
  UnitModel(UnitKind ofKind, int ofGrade = 1) : kind(ofKind), grade(ofGrade) {}
  UnitKind kind;
  int grade;
};

Art fightUnit(UnitModel model, Side side, Afloat afloat = Afloat::Yes);
Art wreck(Afloat afloat = Afloat::Yes);  // what is left of any unit

// In the middle of a square, as large as fits.
engine::PictureRef unitFigure(UnitModel model, Side side, float square);
engine::PictureRef unitPicture(UnitKind kind, Side side, float width);
// Ships that the player collects: their hulls have the color of the quality.
engine::PictureRef shipPicture(UnitKind kind, int quality, float width);

}  // namespace look
