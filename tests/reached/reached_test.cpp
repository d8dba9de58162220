#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "kite/kit/screen/module_cfg.h"

// Every tour, and the loop over all activities, notes the screens that it reached as a player
// would. This test runs after them and names the screens that none of them reached.
namespace kite {
namespace {

const std::map<std::string_view, const char*> unreachable{
    {"ArmoryProducingMod", "the factory window shows these orders on a tab of its own"},
    {"CheatMod", "the developer console"},
    {"CoreActivityMod", "ActivityAllMod shows this list on a tab of its own"},
    {"CreatePlayerMod", "another name of NewPlayerMod"},
    {"EvaluateGameMod", "asked only in editions abroad"},
    {"EvaluateGameRewardMod", "asked only in editions abroad"},
    {"NewPlayerAbroadMod", "another name of NewPlayerMod"},
    {"NewPlayerMod1", "another name of NewPlayerMod"},
    {"RealIdWaitCheckMod", "closes as soon as the phone's services answer, which is at once here"},
    {"RechargeLimitMod", "only in the Japanese edition"},
    {"SkillJiHuoMod", "every officer's skills are active from the start"},
    {"TeamArmLookMod", "the corps war's window has it as a tab"},
    {"TeamBattleRankMod", "the corps war's window has it as a tab"},
    {"TeamCombateMod", "the corps war's window has its battles on a tab"},
    {"TeamWarTcgMod", "the corps war's window has it as a tab"},
};

TEST(EveryScreen, IsReachedInSomeTour) {
  std::set<std::string> reached;
  std::set<std::filesystem::path> tours;  // the folders of their pictures
  for (const auto& entry : std::filesystem::recursive_directory_iterator(PICTURES)) {
    if (entry.path().extension() != ".screens") continue;
    tours.insert(entry.path().parent_path());
    std::ifstream file(entry.path());
    for (std::string name; std::getline(file, name);) reached.insert(name);
  }
  if (tours.size() < TOURS)
    GTEST_SKIP() << "Only " << tours.size() << " of " << TOURS << " tours were played.";
  for (const auto& [name, row] : moduleTable())
    EXPECT_NE(reached.contains(std::string(name)), unreachable.contains(name))
        << name << (unreachable.contains(name) ? " can be reached after all" : " is never reached");
}

}  // namespace
}  // namespace kite
