#include "kite/module/troop_module/formation_mode.h"

#include "kite/module/troop_module/chapter_view.h"
#include "kite/module/troop_module/stored_troops.h"

namespace kite {
namespace {

constexpr auto march = AttackType::March;

constexpr FormationMode modes[] = {
    {.enemyType = SavedPlans, .page = PageType::Stored, .view = plansView, .stored = firstPlan},
    {.enemyType = HomeDefence,
     .page = PageType::Defence,
     .officers = Formation::HomeDefence,
     .view = defenceView,
     .stored = defenceOfMap},
    {.enemyType = ChapterBattle, .view = chapterView},
    {.enemyType = MapTarget, .carrier = march},
    {.enemyType = Pirate, .carrier = march},
    {.enemyType = Arena, .page = PageType::Stored},
    {.enemyType = Garrison, .carrier = march},
    {.enemyType = CorpsChapter},
    {.enemyType = CorpsWar, .page = PageType::Defence},
    {.enemyType = City, .carrier = march},
    {.enemyType = WorldBoss, .page = PageType::Stored},
    {.enemyType = Trade, .carrier = march},
    {.enemyType = Tower},
    {.enemyType = Rescue, .carrier = march},
    {.enemyType = Conquest, .page = PageType::Defence},
    {.enemyType = Trial},
    {.enemyType = FairPlay, .page = PageType::Stored},
    {.enemyType = CorpsContest, .page = PageType::Stored},
};

}  // namespace

const FormationMode* formationMode(std::int32_t enemyType) {
  const auto* mode = std::ranges::find(modes, enemyType, &FormationMode::enemyType);
  return mode != std::end(modes) && mode->view ? mode : nullptr;
}

}  // namespace kite
