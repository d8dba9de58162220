#pragma once
#include <cstdint>

#include "engine/geometry.h"

// The campaign: its lists of chapters, and the map of each.
namespace kite {

struct ChapterMod {
  std::int32_t index = 1;  // tab
};
// The map of a chapter.
struct BattleMod {
  std::int32_t chapterId = 1;
  bool isFromGuild = false;  // the first chapter, whichever is named
  // For help on where to get something: the battle to mark in place of the next one, with the item.
  std::int32_t focusId = 0;
  std::int32_t helpItemId = 0;
  bool isDevice = false;  // only `focusId` marks a battle; without one the map opens at its start
};
struct ChapterPassMod {
  std::int32_t index = 0;  // the chapter
};

namespace EventName {

struct UPDATE_CHAPTER_COUNTER {};
// A battle of a chapter was won; one event for each kind of chapter.
struct CHAPTER_UPDATE_BATTLE {
  std::int32_t chapterId;
};
struct EXPLORE_CHAPTER_UPDATE_BATTLE {
  std::int32_t chapterId;
};
struct JUNTUAN_CHAPTER_UPDATE_BATTLE {
  std::int32_t chapterId;
};
struct UPDATE_BATTLE_PASS {
  std::int32_t zhanyiId;
};
// Which battle comes after the one that was won. The channel is the won one.
struct CHAPTER_UPDATE_NEXT_BATTLE_ID {
  std::int32_t id;
  engine::Point pos;
};

// For the guides.
struct ADD_CURR_CHAPTER_GUIDE {};  // points at the chapter to play
struct GUIDE_CLICK_BATTLE {};
struct FIRST_OPEN_ZHANYI {  // presents the open map from its end to its start
  double seconds = 5;
};
struct FIRST_OPEN_ZHANYI_FINISH {};
struct ZHANYI_MOVE_FINISH {};

}  // namespace EventName
}  // namespace kite
