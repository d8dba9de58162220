/*
 * Unpacks each input as if it were a package over a folder that holds one old file, then looks at
 * what is on the disk. Nothing may appear beside that folder, and unless the unpacking was
 * completed the old file must still be its only content. The mutator at the end supplies a working
 * archive to start from.
 */
#include "engine/archive.h"

#include <cstdlib>
#include <filesystem>

#include "engine/files.h"
#include "engine/temporary_folder.h"
#include "engine/zip.h"

// Update packages. Whatever they hold, they may only replace their own folder, and only whole.

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t most);

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  // Shared by all runs, so each run writes its files anew and removes own at its end.
  static const TemporaryFolder base;
  const engine::Files files("", base.path);
  files.write("own/old", "old");
  files.write("package.zip", {reinterpret_cast<const char*>(data), size});
  auto unpacker =
      engine::Unpacker::open(base / "package.zip", base / "own", {.entries = 20, .bytes = 100'000});
  while (unpacker->step() == engine::Unpacker::State::Working) continue;
  // The loop doesn't keep the state that ended it, so the finished unpacker is asked once more.
  const bool done = unpacker->step() == engine::Unpacker::State::Done;
  // Comes before the lists are taken, so whatever still lies beside own then was left behind for
  // good.
  unpacker.reset();
  if (files.list("") != std::vector<std::string>{"own", "package.zip"}) std::abort();
  if (!done && files.list("own") != std::vector<std::string>{"old"}) std::abort();
  files.remove("own");
  return 0;
}

// Begins with a real archive: nobody would find one by chance.
extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size,
                                               std::size_t most, unsigned) {
  static const std::string real = zipOf(
      {{"folder/", "", ZipEntry::Folder}, {"folder/a", "text"}, {"b", std::string(200, 'x')}});
  // Input under 22 bytes is replaced by the real archive if that fits; longer input, such as that
  // archive in a later round, is mutated as usual.
  if (size >= 22 || real.size() > most) return LLVMFuzzerMutate(data, size, most);
  std::copy(real.begin(), real.end(), data);
  return real.size();
}
