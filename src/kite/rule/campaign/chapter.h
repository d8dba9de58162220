#pragma once
#include <map>
#include <optional>

#include "kite/config/campaign/chapter.h"
#include "kite/message/campaign/chapter.h"
#include "kite/message/troop/formation.h"
#include "kite/rule/chests.h"

// What is open in the campaign and what it gives. It all follows from the tables and from the
// battles that were won; client and server ask the same functions.
namespace kite {

inline constexpr std::int32_t firstChapter = 1, newbieChapter = 1101, mostStars = 3;

enum class ChapterKind : std::uint8_t { Common, Explore, Foggy, Newbie, Corps };
ChapterKind kindOf(std::int32_t chapterId);

// What a battle in such a chapter takes.
enum class BattleCost : std::uint8_t { Nothing, Energy, Attempt, CorpsAttempt };
BattleCost costOf(ChapterKind kind);
// The type whose attempts a chapter spends; a foggy one has those of its parent. 0: no such
// chapter.
std::int32_t counterTypeOf(std::int32_t chapterId);

// How many of the fallen can be repaired, in 1/10000.
std::int32_t repairRateOf(const ZhangJieCfg& chapter);

// From either table of battles.
const ZhanYiCfg* battleCfg(std::int32_t battleId);
bool isBranch(std::int32_t battleId);  // never in the fog
// All six places, also the empty ones; none without such a line-up.
std::vector<WeaponUnit> lineUp(std::int32_t monsterId);
// What a victory may give to a player of that level on that day of the server. A branch, which can
// be won again until it has all stars, gives its gold and chips only the first time.
enum class Win { First, Again };
std::vector<BattleReward> rewardsOf(const ZhanYiCfg& battle, std::int64_t level,
                                    std::int32_t openDays, Win win);
Win nextWin(const ChapterInfo& chapter, std::int32_t battleId);

using Chapters = std::map<std::int32_t, ChapterInfo>;
bool isPassed(const Chapters& chapters, std::int32_t chapterId);

// A battle as the map shows it.
struct BattleEntry {
  BattleInfo battle;
  bool open = false;
  bool focus = false;  // the one to fight next
  MapPoint pos;
};
std::vector<BattleEntry> mainLine(const ChapterInfo& chapter);
// A battle of the main line, or of a branch.
std::optional<BattleEntry> entryOf(const ChapterInfo& chapter, std::int32_t battleId);
// The main line keeps its best stars, branches and foggy battles take the latest. A foggy battle is
// passed with all its stars.
void recordWin(ChapterInfo& chapter, std::int32_t battleId, std::int32_t stars);

std::int32_t starsOf(const ChapterInfo& chapter, std::int32_t battleId);
std::int32_t gainedStars(const ChapterInfo& chapter);
std::int32_t totalStars(std::int32_t chapterId);
// The stars that a normal chapter is laid out for.
constexpr std::int32_t fullStars(std::int32_t chapterId) { return chapterId <= 2 ? 36 : 45; }
// 0 to 3 for a whole chapter, by thirds.
constexpr int chapterStars(std::int32_t gained, std::int32_t total) {
  return total > 0 ? mostStars * gained / total : 0;
}

ChestTrack starBoxes(const ChapterInfo& chapter);
void claimBox(ChapterInfo& chapter, int box);
enum class Edition : bool { Plain, Vorqa };
std::vector<ItemCount> boxRewards(const ZhangJieCfg& chapter, int box,
                                  Edition edition = Edition::Plain);

// The parts of a foggy battle open one after the other. They count from 1.
std::int32_t partNumber(std::int32_t battleId);  // 0: it is no part
enum class FoggyPart : std::uint8_t { Closed, Open, Passed };
FoggyPart foggyPart(const ZhanYiCfg& part, int index, std::int32_t stars);

// From a level on, a battle that holds all its stars can be swept; a branch never. For a part of a
// foggy battle the stars are those of the whole.
inline constexpr std::int64_t sweepLevel = 15;
bool canSweep(const ZhanYiCfg& battle, std::int32_t stars);

// The gold for the next purchase of attempts; none when the day has no more of them.
std::optional<std::int64_t> attemptPrice(const ChapterCountInfo& counter, std::int64_t vip,
                                         std::int32_t discount = 0);

}  // namespace kite
