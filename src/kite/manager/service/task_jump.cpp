/*
 * Turns a link from a config table, a kind and a text of numbers, into a jump. The text is parsed
 * into at least four numbers, so the branches can read their fixed places unchecked, and the kind
 * then picks a module, a building, a tile or a guide. Afterwards the chapter task window closes
 * and the hint is shown, except where a closed chapter ends the jump early.
 */
#include "kite/manager/service/task_jump.h"

#include <charconv>

#include "kite/event/main/main.h"
#include "kite/event/service/task.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/armory/armory.h"

namespace kite {
namespace {

using Numbers = std::vector<std::int32_t>;
// The values are those of go_type in the tables, so the order here must not change.
enum GoType { ToModule = 1, ToScene, ToBuilding, ToSceneSkippingOne, ToGuide, ToGuideByLevel };
constexpr std::int32_t factoryModule = 6;
constexpr std::int32_t chapterModule = 36;

// The one that a link names, or another one where its queue is full and theirs isn't.
std::int32_t factoryWithPlace(std::int32_t named) {
  const auto& armory = the<ArmoryManager>();
  const auto hasPlace = [&](std::int32_t id) {
    return std::int64_t(armory.getProduceUnitsByBuildId(id).size()) < armory.getListMax();
  };
  // The named factory wins while it has room. Otherwise the first built one with room is taken,
  // and if all are full it is the named one again.
  if (hasPlace(named)) return named;
  for (const auto& other : the<BuildManager>().getNewArmoryList())
    if (other.lv > 0 && hasPlace(other.id)) return other.id;
  return named;
}

// For the factory module the index is a place in factoryIds counted from 1, so 2 means
// factoryIds[1]. An index outside that list is passed on as a plain one, and 0 passes nothing.
void openModule(std::int32_t module, std::int32_t index) {
  Jump jump{.module = module};
  if (module == factoryModule && index >= 1 && index <= std::ssize(factoryIds))
    jump.loadData = {{"id", factoryWithPlace(factoryIds[index - 1])}};
  else if (index != 0)
    jump.loadData = {{module == chapterModule ? "chapterId" : "index", index}};
  go(jump);
}

// If no such building stands, the player is told about the place where it would be, or gets a
// general tip when the type has no place either.
void openForBuilding(const Numbers& model) {
  auto& base = the<BuildManager>();
  if (const auto built = base.getTaskBuildObjByType(model[2])) {
    go({.module = model[0], .loadData = {{"id", built}, {"index", model[1]}, {"page", model[3]}}});
  } else if (const auto place = BuildManager::getBuildIdByType(model[2])) {
    base.showNotOpenTip(place);
  } else {
    showTip("task_1036");
  }
}

// Pairs have to run from the highest level down, as the first match wins: with 30|5|10|3 a player
// of level 12 gets guide 3, one of level 30 guide 5. A last number without a partner is ignored.
std::int32_t guideForLevel(const Numbers& pairs) {
  for (std::size_t at = 0; at + 1 < pairs.size(); at += 2)
    if (pairs[at] <= the<RoleManager>().getLevel()) return pairs[at + 1];
  return 0;
}

}  // namespace

std::vector<std::int32_t> jumpNumbers(const std::string& model, std::size_t count) {
  Numbers numbers;
  for (const auto& piece : getStringSplit(model, "|")) {
    std::int32_t number = 0;
    // A piece that isn't a number leaves the 0 in place, so "5|-|12|7" gives 5, 0, 12, 7.
    std::from_chars(piece.data(), piece.data() + piece.size(), number);
    numbers.push_back(number);
  }
  // Only ever lengthens the list, because the pairs of level and guide may need more than `count`.
  numbers.resize(std::max(numbers.size(), count));
  return numbers;
}

void gotoHandler(std::int32_t goType, const std::string& model, const std::string& note) {
  const Numbers m = jumpNumbers(model, 4);
  const std::string hint = getLang(note);
  switch (goType) {
    case ToModule:
      if (m[0] == chapterModule && !the<ChapterManager>().isChapterOpen(m[1]))
        return showTip("chapter_not_open");
      openModule(m[0], m[1]);
      break;
    case ToBuilding:
      openForBuilding(m);
      break;
    case ToScene:
    case ToSceneSkippingOne: {
      // The place starts at the second number, or at the third for the kind that skips one. Both
      // being 0 means that no tile is given.
      const std::size_t x = goType == ToScene ? 1 : 2;
      if (m[x] == 0 && m[x + 1] == 0)
        go({.scene = m[0]});
      else
        goToTile(m[0], m[x], m[x + 1]);
      break;
    }
    case ToGuide:
    case ToGuideByLevel:
      // Without a guide nothing starts, but the task window closes all the same.
      if (const auto guide = goType == ToGuide ? m[0] : guideForLevel(m)) go({.guide = guide});
      closeModule<TaskMod>();
      break;
    default:
      break;
  }
  closeModule<ChapterTaskMod>();
  if (!hint.empty()) dispatchEvent(EventName::SHOW_TASK_TIP_ALERT{hint});
}

}  // namespace kite
