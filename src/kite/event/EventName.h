#pragma once

// Events of the framework itself. Those of a feature stand in its own header in this folder,
// together with the load data of its screens; such a header includes no other feature's.
namespace kite::EventName {

struct LOW_FPS {};  // more than 60 slow frames in a row

}  // namespace kite::EventName
