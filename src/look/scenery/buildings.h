#pragma once
#include "look/scenery/iso.h"

// The buildings of a base, by the name of their kind ("tank-factory"). Each stands on its own
// concrete, with the anchor in the middle of it.
namespace look {

enum class Grandeur { Small, Middle, Great };
Grandeur grandeur(int level);

// An unknown kind is an empty plot.
Art building(std::string_view kind, Grandeur size = Grandeur::Small);
// A building for windows, as large as fits into the room.
engine::PictureRef buildingPicture(std::string_view kind, Grandeur size, Size room);
std::vector<std::string_view> buildingKinds();

// Scaffolding and a crane, to lay over a building that is being raised.
Art scaffold(std::string_view kind);

// A kind of building: the drawing of what stands on the concrete, which reaches so far from the
// middle. A new kind is a function and a line in its file's table.
struct BuildingKind {
  std::string_view name;
  void (*draw)(Iso& iso, Grandeur size);
  float reach = 54;
};
std::span<const BuildingKind> townBuildings();
std::span<const BuildingKind> armyBuildings();
std::span<const BuildingKind> industryBuildings();
std::span<const BuildingKind> squares();

}  // namespace look
