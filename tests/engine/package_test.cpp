/*
 * Runs a PackageDownloader against a small web server in the same process and records the event
 * codes it reports. The server and the downloader share one network, so waiting for the end of a
 * download also serves it. A test offers an archive, calls update and then looks at the codes and
 * at the folder for the unpacked files.
 */
#include "engine/package.h"

#include "engine/files.h"
#include "engine/loopback.h"
#include "engine/temporary_folder.h"
#include "engine/zip.h"

namespace {

using engine::PackageDownloader;
using engine::PackageEvent;

// A web server that knows one file, and a downloader that asks for it.
struct Service {
  Service() {
    // Keeps a proxy set in the environment from getting between the downloader and the local
    // server.
    setenv("no_proxy", "*", 1);
    web.answer = [this](engine::Socket& socket, const std::string& heard) {
      // The answer runs for every piece that arrives; the blank line marks the end of the
      // request's head.
      if (!heard.ends_with("\r\n\r\n")) return;
      bool known = heard.starts_with("GET /split_pkg/split_202.zip ");
      socket.send(known ? "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(length) +
                              "\r\n\r\n" + package
                        : "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
      socket.close();
    };
  }

  void offer(const std::string& bytes) {
    package = bytes;
    // Kept apart from the package so that a test can announce more bytes than the server sends.
    length = bytes.size();
  }

  // The codes that came, each run of equal ones as one.
  std::vector<int> update(const std::string& name = "split_202.zip") {
    std::vector<int> codes;
    auto address = "http://127.0.0.1:" + std::to_string(web.listener->port()) + "/split_pkg/";
    std::unique_ptr<PackageDownloader> downloader;
    downloader = std::make_unique<PackageDownloader>(
        web.network, address, name, base / "own/new_version_202/split", [&](auto& event) {
          // How many progress events come depends on timing, so a run of equal codes is noted
          // once.
          if (codes.empty() || codes.back() != event.code) codes.push_back(event.code);
          // Any code besides the two for progress is the last one. Resetting destroys the
          // downloader within its own callback, which it has to survive, and ends the wait below.
          if (event.code != PackageEvent::UPDATE_PROGRESSION &&
              event.code != PackageEvent::DECOMPRESS_PROGRESS)
            downloader.reset();
        });
    downloader->update();
    // A second start during the first must not fetch again; the test of the good case counts the
    // connections.
    downloader->update();
    EXPECT_TRUE(codes.empty()) << "an event came within the call";
    EXPECT_TRUE(web.until([&] { return !downloader; }));
    return codes;
  }

  Loopback web;
  TemporaryFolder base;
  engine::Files files{"", base / "own"};
  std::string package;
  std::size_t length = 0;
};

std::string noise(std::size_t size) {
  std::string bytes(size, '\0');
  std::uint32_t state = 1;
  // A generator with a fixed start gives the same bytes on every run, and its top bits look
  // random, so the archive hardly shrinks. The arithmetic wraps at 32 bits, as unsigned numbers
  // may.
  for (char& byte : bytes) byte = char((state = state * 1664525 + 1013904223) >> 24);
  return bytes;
}

TEST(PackageDownloader, FetchesAndUnpacksInTheBackground) {
  Service service;
  service.offer(zipOf({{"res/animation_0.plist", "x"}, {"res/animation_0.png", noise(3'000'000)}}));
  auto codes = service.update();
  EXPECT_EQ(codes,
            (std::vector<int>{PackageEvent::UPDATE_PROGRESSION, PackageEvent::DECOMPRESS_PROGRESS,
                              PackageEvent::UPDATE_FINISHED}));
  EXPECT_EQ(service.files.readWritable("new_version_202/split/res/animation_0.plist"), "x");
  // The archive itself must not stay beside the unpacked folder.
  EXPECT_EQ(service.files.list("new_version_202"), std::vector<std::string>{"split"});
  EXPECT_EQ(service.web.accepted.size(), 1u) << "a second start fetched again";
}

TEST(PackageDownloader, ReportsWhatWentWrongAndLeavesNothingBehind) {
  Service service;
  EXPECT_EQ(service.update("missing.zip"), std::vector<int>{PackageEvent::UPDATE_FAILED});
  service.offer("no archive");
  EXPECT_EQ(service.update().back(), PackageEvent::ERROR_DECOMPRESS);
  // A sound archive whose entry would land outside the target folder counts as a failure to
  // unpack.
  service.offer(zipOf({{"../evil", "x"}}));
  EXPECT_EQ(service.update().back(), PackageEvent::ERROR_DECOMPRESS);
  service.offer(zipOf({{"a", "x"}}));
  // The server closes after the real bytes, 1000 short of the announced length, so the download
  // fails before any unpacking.
  service.length += 1000;  // the connection breaks off
  EXPECT_EQ(service.update().back(), PackageEvent::UPDATE_FAILED);
  EXPECT_EQ(service.files.list("new_version_202"), std::vector<std::string>{"split"});
  // The target folder remains but is empty after all four failures.
  EXPECT_EQ(service.files.list("new_version_202/split"), std::vector<std::string>{});
}

}  // namespace
