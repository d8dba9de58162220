#pragma once

namespace kite {

struct GuideMod {};
struct NewBuildingMod {
  int index = 0;  // the type of the building that has become available
};

namespace EventName {

struct ADD_GUIDE {
  int id;
  int index = 1;               // the step
  bool checkComplete = false;  // nothing happens when the guide is done
};
struct CLEAR_GUIDE {};
struct CLICKED {};  // something has been tapped, and acts now

}  // namespace EventName
}  // namespace kite
