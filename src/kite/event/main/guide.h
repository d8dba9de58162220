#pragma once

namespace kite {

struct GuideMod {};

namespace EventName {

struct ADD_GUIDE {
  int id;
  int index = 1;               // the step
  bool checkComplete = false;  // nothing happens when the guide is done
};
struct CLEAR_GUIDE {};

}  // namespace EventName
}  // namespace kite
