/*
 * Writes values through one Storage and reads them back, often through a second one opened on the
 * same path, which shows what really reached the file. Between the two the tests kill the process,
 * damage or replace the file, fill the disk or take away permissions. A notice from opening tells
 * of trouble, and the result of a write tells whether it was saved. Tests that need another user
 * or a sudden end do their work in a forked child and judge it by its exit status or by the file.
 */
#include "engine/storage.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "engine/full_disk.h"
#include "engine/temporary_folder.h"

namespace {

using engine::Storage;

// For openings that must go smoothly: any notice fails the test.
std::unique_ptr<Storage> open(const std::string& path) {
  std::string notice;
  auto storage = Storage::open(path, notice);
  EXPECT_EQ(notice, "");
  return storage;
}

TEST(Storage, ReadsEveryValueAsAnyTypeAlsoInTheNextRun) {
  TemporaryFolder folder;
  for (auto& path : {std::string(), folder / "storage.db"}) {
    auto storage = open(path);
    storage->setText("version", "100");
    storage->setNumber("level", -12345678901);
    storage->setFlag("on", true);
    storage->setFlag("off", false);
    storage->setText("quoted", "it's \"so\"; DROP TABLE stored");
    // The length is given because a plain literal would end at the zero byte.
    storage->setText("bytes", std::string_view("a\0b", 3));
    storage->setText("gone", "x");
    storage->remove("gone");
    // Where there is a file, the expectations below read what the next run would find.
    if (!path.empty()) storage = open(path);
    EXPECT_EQ(storage->number("version"), 100);
    EXPECT_EQ(storage->text("level"), "-12345678901");
    EXPECT_EQ(storage->number("on"), 1);
    // The text "100" counts as true, and a stored false wins over the default of true.
    EXPECT_TRUE(storage->flag("version") && storage->flag("on") && !storage->flag("off", true));
    EXPECT_EQ(storage->text("quoted"), "it's \"so\"; DROP TABLE stored");
    EXPECT_EQ(storage->text("bytes").size(), 3u);
    EXPECT_FALSE(storage->has("gone"));
    EXPECT_EQ(storage->number("gone", 7), 7);
    // A text that is no number gives the default, just like a missing key.
    EXPECT_EQ(storage->number("quoted", 7), 7);
  }
}

// A child writes rounds of a hundred keys and reports each finished round through a pipe until it
// is killed. With 5 reported and the kill after 40 writes of round 6, key0 to key39 hold 6 and the
// others 5, so each key may be one round ahead but never behind.
TEST(Storage, KeepsEveryFinishedWriteWhenTheProcessIsKilled) {
  TemporaryFolder folder;
  const std::string path = folder / "storage.db";
  std::int64_t finished = 0;  // the round whose hundred writes are surely done
  for (int run = 0; run < 12; ++run) {
    int reports[2];
    ASSERT_EQ(pipe(reports), 0);
    pid_t child = fork();
    if (child == 0) {
      auto storage = open(path);
      for (std::int64_t round = finished + 1;; ++round) {
        for (int i = 0; i < 100; ++i) storage->setNumber("key" + std::to_string(i), round);
        if (write(reports[1], &round, sizeof(round)) < 0) _exit(1);
      }
    }
    // Without this the parent would hold the writing end open itself, and the draining loop below
    // would never see the end of the pipe.
    close(reports[1]);
    // Run 0 waits for one report and run 11 for twelve. At least one whole round is thus written
    // in each run, which evens out what the last kill left uneven.
    for (int i = 0; i <= run; ++i) ASSERT_EQ(read(reports[0], &finished, sizeof(finished)), 8);
    usleep(useconds_t(run) * 300);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    while (read(reports[0], &finished, sizeof(finished)) > 0) continue;
    close(reports[0]);

    auto storage = open(path);
    for (int i = 0; i < 100; ++i) {
      auto value = storage->number("key" + std::to_string(i));
      EXPECT_TRUE(value == finished || value == finished + 1) << value << " after " << finished;
    }
    // key0 is written first in a round, so it holds the highest number in the file; the next child
    // continues after it.
    finished = storage->number("key0");
  }
}

TEST(Storage, MovesADamagedFileAsideAndBeginsAnew) {
  TemporaryFolder folder;
  const std::string path = folder / "storage.db";
  auto damage = [&](int how) {
    {
      // The inner block closes the storage before the file is altered.
      auto storage = open(path);
      for (int i = 0; i < 2000; ++i)
        storage->setText("key" + std::to_string(i), std::string(50, 'x'));
    }
    if (how == 0) std::ofstream(path) << std::string(5000, '?');
    if (how == 3) std::filesystem::resize_file(path, 0);
    if (how == 1) std::filesystem::resize_file(path, std::filesystem::file_size(path) / 2);
    if (how == 2) {
      std::fstream file(path, std::ios::in | std::ios::out);
      // The beginning stays intact, so the damage shows only further in. The values alone take
      // 100,000 characters, so the bytes up to 38,192 lie within the file.
      file.seekp(8192) << std::string(30000, '?');
    }
  };
  for (int how = 0; how < 4; ++how) {
    damage(how);
    std::string notice;
    auto storage = Storage::open(path, notice);
    EXPECT_NE(notice, "") << how;
    EXPECT_FALSE(storage->has("key1"));
    EXPECT_TRUE(std::filesystem::exists(path + ".damaged"));
    EXPECT_TRUE(storage->setText("key1", "new"));
    EXPECT_EQ(open(path)->text("key1"), "new");
  }
}

TEST(Storage, UsesButDoesNotKeepWhatAFullDiskRefuses) {
  TemporaryFolder folder;
  const std::string path = folder / "storage.db";
  auto storage = open(path);
  storage->setText("key", "old");
  {
    FullDisk full;
    EXPECT_FALSE(storage->setText("key", "new"));
  }
  EXPECT_EQ(storage->text("key"), "new");
  // The second storage reads the file, while the first still answers with the value it could not
  // save.
  EXPECT_EQ(open(path)->text("key"), "old");
  EXPECT_TRUE(storage->setText("key", "newest"));
  EXPECT_EQ(open(path)->text("key"), "newest");
}

// Root could write everywhere.
bool passesAsOrdinaryUser(const TemporaryFolder& folder, const std::function<void()>& test) {
  // The change of user cannot be undone, so it happens in a child.
  const pid_t child = fork();
  if (child == 0) {
    constexpr uid_t nobody = 65534;
    // The folder is handed over first, as the right to do so is gone after setuid.
    if (getuid() == 0 && (chown(folder.path.c_str(), nobody, nobody) != 0 || setuid(nobody) != 0))
      _exit(2);
    test();
    // Failures in the child do not reach the parent's results, so the exit status carries them.
    // Leaving here also keeps the child from going on with the parent's test.
    _exit(testing::Test::HasFailure() ? 1 : 0);
  }
  int status = 1;
  waitpid(child, &status, 0);
  return status == 0;
}

// Whatever is in the way when the program starts, or comes while it runs, may end at any time.
TEST(Storage, SavesTheWholeRunAsSoonAsItCanWrite) {
  using std::filesystem::perms;
  enum Trouble { Full, Locked, ReadOnly, Deleted, Replaced };
  const auto check = [](const std::string& folder, Trouble trouble, bool isNew) {
    const std::string path = folder + "/storage.db";
    std::filesystem::create_directory(folder);
    if (!isNew) open(path)->setText("old", "0");
    std::string notice;
    std::unique_ptr<Storage> storage;
    {
      // Optional, so that the full disk exists only for this trouble and ends with the block,
      // before the writes below.
      std::optional<FullDisk> full;
      if (trouble == Full) full.emplace();
      if (trouble == Locked) std::filesystem::permissions(folder, perms(0555));
      if (trouble == ReadOnly) std::filesystem::permissions(path, perms(0444));
      storage = Storage::open(path, notice);
      EXPECT_EQ(notice != "", trouble == Full || trouble == Locked || trouble == ReadOnly);
      // A read-only file in a writable folder does not prevent saving.
      EXPECT_EQ(storage->setText("first", "1"), trouble != Full && trouble != Locked);
      if (trouble == Deleted || trouble == Replaced) std::filesystem::remove_all(folder);
      if (trouble == Replaced) {
        std::filesystem::create_directory(folder);
        open(path)->setText("theirs", "3");
      }
    }
    if (trouble == Locked) std::filesystem::permissions(folder, perms(0755));
    // There is nothing new to store, so success here means that what was refused earlier is now in
    // the file.
    EXPECT_TRUE(storage->setAll({}));
    EXPECT_TRUE(storage->setText("second", "2"));
    storage = open(path);
    EXPECT_EQ(storage->has("old"), !isNew);
    EXPECT_EQ(storage->text("first") + storage->text("second"), "12");
    EXPECT_FALSE(storage->has("theirs"));
    // The file that took the place is kept under another name, not merged or lost.
    if (trouble == Replaced) EXPECT_EQ(open(path + ".other")->text("theirs"), "3");
  };
  const TemporaryFolder home;
  for (const auto trouble : {Full, Locked, ReadOnly, Deleted, Replaced})
    for (const bool isNew : {true, false}) {
      // Only a file that exists can be made read-only.
      if (trouble == ReadOnly && isNew) continue;
      const auto folder = home / std::to_string(trouble) + (isNew ? "new" : "old");
      EXPECT_TRUE(passesAsOrdinaryUser(home, [&] { check(folder, trouble, isNew); })) << folder;
    }
}

TEST(Storage, ReadsFromAFolderWhereNothingCanBeWritten) {
  TemporaryFolder folder;
  const std::string path = folder / "a#b%c.db";
  open(path)->setText("key", "old");
  // Done after the first write. It also lets other users enter, which the 0700 of mkdtemp does
  // not.
  std::filesystem::permissions(folder.path, std::filesystem::perms(0555));
  pid_t child = fork();
  if (child == 0) {
    if (getuid() == 0 && setuid(65534) != 0) _exit(2);  // root could write everywhere
    std::string notice;
    auto storage = Storage::open(path, notice);
    bool right = notice != "" && storage->text("key") == "old" && !storage->setText("key", "new") &&
                 storage->text("key") == "new";
    _exit(right ? 0 : 1);
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(open(path)->text("key"), "old");
}

}  // namespace
