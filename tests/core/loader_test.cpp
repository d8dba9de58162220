/*
 * Tests how LoaderManager shares, keeps and ends its loaders, first with fakes and then with real
 * files and a web server on this machine. A fake does no work: it records what the manager asks
 * and hands its handler to the test, which plays the loader's part by calling that handler with
 * events. The number of handlers tells how many loaders were made, and destroyed how many have
 * ended. The last test uses fileLoaders instead and waits for real outcomes.
 */
#include <gtest/gtest.h>

#include "engine/loopback.h"
#include "engine/temporary_folder.h"
#include "engine/zip.h"
#include "kite/core/file_loader.h"
#include "kite/core/loader_manager.h"

namespace kite {
namespace {

using Texts = std::vector<std::string>;

struct LoaderTest : testing::Test {
  // Notes what it is given; the test reports the events.
  struct FakeLoader : Loader {
    // The handler's place in reports is the order in which loaders were made. It stays there after
    // the loader is gone, so a test can also send a late event.
    FakeLoader(LoaderTest& test, Handler handler) : test(test) { test.reports.push_back(handler); }
    ~FakeLoader() override { ++test.destroyed; }
    void note(const char* what, const LoaderData& data, bool isLast) {
      // A comma means that more of the batch follows, a full stop that this was the last: "load
      // 1.zip," then "load 2.zip.".
      test.given.push_back(what + data.loaderId + (isLast ? "." : ","));
      test.last = data;
    }
    void load(const LoaderData& data, bool isLast) override { note("load ", data, isLast); }
    void decompress(const LoaderData& data, bool isLast) override { note("unpack ", data, isLast); }
    LoaderTest& test;
  };

  LoaderManager::Callbacks callbacks(const std::string& name) {
    // One function serves all three events, so called shows their order. It copies name, since the
    // manager keeps it longer than this call lasts.
    auto call = [this, name](std::string_view event, auto&) {
      called.push_back(name + " " + std::string(event));
    };
    return {call, call, call};
  }

  Texts given, called;
  LoaderData last;
  std::vector<Loader::Handler> reports;
  int destroyed = 0;
  // Has to stay the last member. It is destroyed first, and the fakes it owns still count
  // themselves in destroyed on their way out.
  LoaderManager loaders{[this](Loader::Handler handler) {
    return std::make_unique<FakeLoader>(*this, std::move(handler));
  }};
};

TEST_F(LoaderTest, OneLoaderServesAUrlUntilItsWorkHasEnded) {
  loaders.request("http://a/b?user=1", LoaderManager::Mode::Async, {});
  EXPECT_EQ(last.totalSize, 10240);
  EXPECT_EQ(last.loaderType, LoaderType::WEB_ASYNC);

  loaders.load("http://a/x.zip", "own/x.zip", LoaderManager::Mode::Async, callbacks("first"));
  // The same URL is still at work, so no loader is made, and the second callbacks are never
  // called.
  loaders.load("http://a/x.zip", "own/x.zip", LoaderManager::Mode::Async, callbacks("second"));
  EXPECT_EQ(reports.size(), 2u);
  auto data = last;
  reports[1](LoaderManager::LOADER_PROGRESS, data);
  reports[1](LoaderManager::LOADER_SUCCESS, data);
  EXPECT_EQ(destroyed, 1);
  // The loader is already gone, and a report that comes this late reaches nobody.
  reports[1](LoaderManager::LOADER_SUCCESS, data);
  EXPECT_EQ(called, (Texts{"first Loader_Progress", "first Loader_Success"}));
  // The first request never got an answer; clearing ends its loader too.
  loaders.clear();
  EXPECT_EQ(destroyed, 2);
}

TEST_F(LoaderTest, ABatchLivesOnUntilItIsUnpackedOrFails) {
  std::vector<LoaderData> batch = {{"http://a/1.zip", "1"}, {"http://a/2.zip", "2"}};
  for (auto end : {LoaderManager::DECOMPRESS_SUCCESS, LoaderManager::DECOMPRESS_ERROR,
                   LoaderManager::LOADER_ERROR}) {
    // The rounds share one fixture, so the notes of the round before have to go.
    given.clear(), called.clear(), destroyed = 0;
    loaders.loadBatch(batch, LoaderManager::Mode::Sync, callbacks("batch"));
    LoaderData first{.loaderUrl = "http://a/1.zip", .loaderType = last.loaderType};
    reports.back()(LoaderManager::LOADER_SUCCESS, first);
    reports.back()(LoaderManager::LOADER_SUCCESS,
                   last);  // another URL than the batch is filed under
    // Both files have arrived, but the loader is still needed for unpacking.
    EXPECT_EQ(destroyed, 0);
    // Passes no callbacks: those given to loadBatch stay in force and hear how the unpacking ends.
    // The two reports of success above led to only one call.
    loaders.decompressBatch(batch, {});
    reports.back()(end, first);
    EXPECT_EQ(destroyed, 1) << end;
    EXPECT_EQ(given, (Texts{"load 1.zip,", "load 2.zip.", "unpack 1.zip,", "unpack 2.zip."}));
    EXPECT_EQ(called, (Texts{"batch Loader_Success", "batch " + std::string(end)}));
  }
}

TEST_F(LoaderTest, ARetryFromWithinAFailureHasItsOwnLoaderAndCallbacks) {
  // Asks for the same path while its failure is still being reported. The failed loader must be
  // off the books by then, or the retry would be taken for a repeated request and dropped.
  auto retry = [this](auto, auto&) { loaders.decompress("own/x.zip", callbacks("retry")); };
  loaders.decompress("own/x.zip", {.errorFunc = retry});
  reports[0](LoaderManager::DECOMPRESS_ERROR, last);
  ASSERT_EQ(reports.size(), 2u);
  EXPECT_EQ(destroyed, 1);
  reports[1](LoaderManager::DECOMPRESS_SUCCESS, last);
  EXPECT_EQ(called, Texts{"retry Decompress_Success"});
  EXPECT_EQ(destroyed, 2);
}

TEST(FileLoader, FetchesAndUnpacksOnlyBelowTheWritableFolder) {
  // Keeps a proxy set in the environment from taking the requests to this machine.
  setenv("no_proxy", "*", 1);
  Loopback web;
  web.answer = [](engine::Socket& socket, const std::string& heard) {
    // A request may arrive in pieces; the empty line marks the end of its head.
    if (!heard.ends_with("\r\n\r\n")) return;
    const auto body = heard.starts_with("GET /news ") ? "hello" : zipOf({{"a.txt", "unpacked"}});
    socket.send("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
                body);
    socket.close();
  };
  TemporaryFolder folder;
  const engine::Files files{"", folder / "own"};
  LoaderManager loaders{fileLoaders(web.network, files)};
  const auto url = "http://127.0.0.1:" + std::to_string(web.listener->port()) + "/";
  std::string told;
  const auto tell = [&](std::string_view event, auto& data) {
    told = std::string(event) + data.content;
  };
  // Progress has no callback, so only an end sets told and finishes the wait in outcome.
  const LoaderManager::Callbacks ends{{}, tell, tell};
  const auto outcome = [&] {
    web.until([&] { return !told.empty(); });
    // Empties told, or the next wait would be over before it began.
    return std::exchange(told, "");
  };
  constexpr auto async = LoaderManager::Mode::Async;

  loaders.request(url + "news", async, ends);
  EXPECT_EQ(outcome(), "Loader_Successhello");
  // This path leads out of the folder own, so the load has to fail although the server would
  // answer.
  loaders.load(url + "1.zip", "../1.zip", async, ends);
  EXPECT_EQ(outcome(), "Loader_Error");

  const std::vector<LoaderData> batch{{url + "1.zip", "packs/1.zip"},
                                      {url + "2.zip", "packs/2.zip"}};
  loaders.loadBatch(batch, async, ends);
  EXPECT_EQ(outcome(), "Loader_Success");
  loaders.decompressBatch(batch, ends);
  EXPECT_EQ(outcome(), "Decompress_Success");
  // An archive is unpacked into a folder of its own name without the ending: packs/2.zip into
  // packs/2.
  EXPECT_EQ(files.readWritable("packs/2/a.txt"), "unpacked");
  // This archive was never loaded.
  loaders.decompress("packs/3.zip", ends);
  EXPECT_EQ(outcome(), "Decompress_Error");
}

}  // namespace
}  // namespace kite
