/*
 * Logs players in while the split package is still to be fetched from a small web server inside
 * the test. That server reads the member package anew for each request, so a test decides what the
 * next download brings by assigning to it. Web server and client must advance together, which
 * runUntil does by running one frame in each turn. The tests then follow the state of the
 * SplitManager and look for the music file that the package carries.
 */
#include <gtest/gtest.h>

#include "engine/loopback.h"
#include "engine/temporary_folder.h"
#include "engine/zip.h"
#include "kite/core/file_loader.h"
#include "kite/data/resources.h"
#include "kite/event/activity/activity.h"
#include "kite/manager/login/split_manager.h"
#include "kite/manager/main/main_manager.h"
#include "road.h"

namespace kite {
namespace {

using State = SplitManager::SplitState;

// A build that lacks its split package, and a web server that has one.
struct SplitTest : testing::Test, Road {
  SplitTest() {
    engine::writeFile(folder / "split.txt", "");
    settings.resources = folder / "";
    settings.writable = folder / "own";
    game.lend(files);
    game.add<LoaderManager>(fileLoaders(web.network, files));
    sdk.answers["getClientUpdateUrl"] = "http://127.0.0.1:" + std::to_string(web.listener->port());
    web.answer = [this](engine::Socket& socket, const std::string& heard) {
      // A request may arrive in pieces; nothing is sent until the blank line that ends its header.
      if (!heard.ends_with("\r\n\r\n")) return;
      socket.send("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(package.size()) +
                  "\r\n\r\n" + package);
    };
  }
  bool runUntil(const std::function<bool()>& condition) {
    return web.until([&] {
      frame();
      return condition();
    });
  }
  bool reaches(State state) {
    return runUntil([=] { return the<SplitManager>().getState() == state; });
  }
  // Empty as long as the file cannot be read, which the tests take as the sign that nothing is
  // installed.
  std::optional<std::string> music() const {
    return engine::readFile(resourcePath(settings.resources, "audio/base.ogg"));
  }
  // The folder set for split resources is not part of this fixture and would outlast the temporary
  // files.
  ~SplitTest() override { useSplitResources(""); }

  TemporaryFolder folder;
  engine::Files files{folder / "", folder / "own"};
  Loopback web;
  // Stands before package, because members are initialized in this order and package copies it.
  const std::string soundPackage = zipOf({{"audio/base.ogg", "music"}});
  std::string package = soundPackage;
};

TEST_F(SplitTest, AKnownPlayerWaitsForItOnTheLoadingScreen) {
  package = "no archive";
  the<LoginManager>().login("anna");
  ASSERT_TRUE(reaches(State::Failed));
  EXPECT_TRUE(web.heard.at(0).starts_with("GET /split_pkg/split_300.zip "));
  dispatchEvent(EventName::ACTIVITY_BEGUN{12005});  // other windows show what that changes
  // Gives the client 90 frames in which it could wrongly enter the game.
  for (int frames = 0; frames < 90; ++frames) frame();
  EXPECT_TRUE(showing(getLang("codeWord_50")));
  EXPECT_FALSE(isOpen<MainMod>());

  package = soundPackage;
  the<SplitManager>().startLoad();
  ASSERT_TRUE(runUntil([] { return isOpen<MainMod>(); }));
  EXPECT_EQ(music(), "music");
  EXPECT_EQ(storage->text("SplitVersion"), "300");
}

TEST_F(SplitTest, AfterFiveFailuresThePlayerEntersAndItGoesOnInTheBackground) {
  package = zipOf({{"audio/base.ogg", "music"}, {"../../escaped", "x"}});
  the<LoginManager>().login("anna");
  // Login makes the first attempt and the loop starts four more. After the fifth failure nothing
  // is started by hand, and the game has to open.
  for (int failures = 1; failures <= 5; ++failures) {
    ASSERT_TRUE(reaches(State::Failed));
    if (failures < 5) the<SplitManager>().startLoad();
  }
  ASSERT_TRUE(runUntil([] { return isOpen<MainMod>(); }));
  EXPECT_FALSE(music());
  EXPECT_FALSE(files.existsWritable("escaped"));
  EXPECT_EQ(storage->text("SplitVersion"), "");

  // From here on nobody calls startLoad: the background attempt fails once more, and a later one
  // finds the good package.
  ASSERT_TRUE(reaches(State::Failed));
  package = soundPackage;
  ASSERT_TRUE(reaches(State::Ready));
  EXPECT_EQ(music(), "music");
}

TEST_F(SplitTest, ANewPlayerDoesNotWait) {
  // Without an answer the download never finishes, so the new player can only get on by not
  // waiting for it.
  web.answer = {};
  the<LoginManager>().login("boris");
  ASSERT_TRUE(runUntil([] { return isOpen<NewPlayerMod>(); }));
  EXPECT_EQ(the<SplitManager>().getState(), State::Downloading);
}

TEST_F(SplitTest, AnInstalledPackageIsNotFetchedAgain) {
  storage->setText("SplitVersion", "300");
  // Even when allowed to start a download by itself, the check must find the stored version
  // sufficient.
  EXPECT_TRUE(the<SplitManager>().isSplitPkgLoaded(SplitManager::AutoStart::Yes));
  EXPECT_FALSE(the<SplitManager>().loadStarted());
}

}  // namespace
}  // namespace kite
