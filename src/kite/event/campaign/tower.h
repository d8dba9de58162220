#pragma once

// For the guides: the tower's tab, or that of the trial field, is chosen.
namespace kite::EventName {

struct CHAPTER_GUIDE_1 {};
struct TEST_FIELD_GUIDE_1 {};

}  // namespace kite::EventName
