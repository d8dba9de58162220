/*
 * Types lines into the developer console and checks what leaves for the server and what the client
 * does itself. Lines go through ConsoleManager, which either runs a command of its own or passes
 * the text on as a CheatReq. Other tests cover messages written as tables and the pass phrase that
 * opens the window.
 */
#include "kite/event/service/console.h"
#include "client.h"
#include "engine/files.h"
#include "engine/temporary_folder.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/console/console_manager.h"
#include "kite/manager/service/console/written_message.h"
#include "kite/message/bag/bag.h"
#include "kite/message/service/cheat.h"

namespace kite {
namespace {

using Lines = std::vector<std::string>;

struct Console : testing::Test, Client {
  static void enter(const std::string& line) { the<ConsoleManager>().enter(line); }
  // Yields only what was sent since the last call, so each check stands for the lines entered just
  // before it.
  Lines sentLines() {
    Lines lines;
    for (const auto& cheat : sent<CheatReq>()) lines.push_back(cheat.content);
    return lines;
  }
};

TEST_F(Console, SendsWhatIsNotItsOwn) {
  // A missing count becomes 1, further arguments are dropped, and an item's name may be written
  // with underscores for spaces. An unknown name sends nothing. Words are case-sensitive: "a" is
  // handled here, while "A" goes to the server unchanged.
  const std::pair<std::string, Lines> cases[] = {
      {"addItem 1001 5 9", {"addItem 1001 5"}},
      {"addItem 1001", {"addItem 1001 1"}},
      {"addItem Recruit's_Crate 2", {"addItem 24000130 2"}},
      {"addItem Unobtainium", {}},
      {"addItem", {}},
      {"setLevel  30", {"setLevel  30"}},
      {"", {""}},
      {"a", {}},
      {"A", {"A"}}};
  for (const auto& [line, expected] : cases) {
    enter(line);
    EXPECT_EQ(sentLines(), expected) << line;
  }
}

TEST_F(Console, RepeatsTheLastCommandUntilItIsStopped) {
  enter("repeat 5");
  EXPECT_EQ(sentLines(), Lines{});
  enter("onekey");
  EXPECT_EQ(sentLines().size(), 6);
  game.reinitAll();
  // Half a second beyond two periods of 5, so that exactly two repeats fall due; they continue in
  // spite of reinitAll.
  play(10.5);
  EXPECT_EQ(sentLines(), Lines(2, "task2 44000079"));
  enter("repeat 0");
  play(10);
  EXPECT_EQ(sentLines().size(), 1);
}

TEST_F(Console, SurvivesEveryWordWithAnyArguments) {
  const TemporaryFolder folder;
  engine::Files files("res", folder.path);
  game.lend(files);
  ConsoleManager::Commands all;
  for (const auto add : {addGeneralCommands, addInspectionCommands, addSdkCommands}) add(all);
  // Has to be adjusted whenever a command is added or removed.
  EXPECT_EQ(all.size(), 64);
  open(CheatMod{});
  // The check is that nothing crashes or throws. rlog is left out entirely, and checkcfg runs only
  // without arguments.
  for (const auto& [word, command] : all)
    for (const char* rest : {"", " x", " 1e99 nan", " -1 {", " 1 1", " BagMod {index=\"\"} 1"})
      if (word != "rlog" && (word != "checkcfg" || !*rest)) enter(word + rest);
  play(0.1);

  // Command 3 moves the files of update_temp over those beside it and removes the folder.
  files.write("new_version_300/update_temp/res/a.txt", "new");
  files.write("new_version_300/res/a.txt", "old");
  enter("3");
  EXPECT_EQ(files.readWritable("new_version_300/res/a.txt"), "new");
  EXPECT_FALSE(files.existsWritable("new_version_300/update_temp"));
}

TEST_F(Console, SendsAndReceivesMessagesThatAreWrittenAsTables) {
  enter(R"(send {"BagUseItemReq", 1, 3})");
  EXPECT_EQ(sent<BagUseItemReq>().at(0).pos, 3);
  // The form {long = ...} carries whole numbers beyond 32 bits, such as 5e10; plain numbers stand
  // for themselves.
  const auto written = readWrittenMessage(
      R"({"PlayerAttrNotify", {list = {{long = 7, long = 5e10}}}, {list = {{8, "x"}, {9, ""}}}})");
  EXPECT_EQ(written->fields, encode(PlayerAttrNotify{{{7, 50'000'000'000}}, {{8, "x"}, {9, ""}}}));
  for (const char* broken : {"", "{}", "{5}", R"({"X", {wide = 1}})", R"({"X", 1)", R"({"X"} 1)"})
    EXPECT_FALSE(readWrittenMessage(broken)) << broken;
  enter(R"(recv {"CheatNotify", 2, 1})");
  EXPECT_TRUE(isOpen<CheatMod>());
}

TEST_F(Console, TakesItsPassPhraseOnlyInAGameThatWasStartedWithIt) {
  const std::string phrase = the<ConsoleManager>().settings.passPhrase;
  EXPECT_FALSE(takeConsolePassPhrase(phrase));
  settings.OPEN_CHEAT = true;
  EXPECT_FALSE(takeConsolePassPhrase("hello"));
  // The same phrase opens the window the first time and closes it the second, and is accepted both
  // times.
  for (const bool opens : {true, false}) {
    EXPECT_TRUE(takeConsolePassPhrase(phrase));
    EXPECT_EQ(isOpen<CheatMod>(), opens);
  }
}

}  // namespace
}  // namespace kite
