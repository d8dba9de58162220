/*
 * Unpacks an archive step by step into a ".part" folder beside the target and swaps it in at the
 * end. step() alternates between next(), which reads one header and opens a file for it, and
 * copy(), which fills that file block by block; whether _file is set decides which of them runs.
 * An error goes through fail(), and from then on step() does no more work.
 */
#include "engine/archive.h"

#include <archive.h>
#include <archive_entry.h>

#include <chrono>
#include <cstdio>
#include <filesystem>

#include "engine/files.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
using Moment = std::chrono::steady_clock;

class ZipUnpacker : public Unpacker {
 public:
  ZipUnpacker(const std::string& archive, const std::string& folder, Limits limits)
      : _folder(folder), _limits(limits) {
    std::error_code failure;
    _size = std::int64_t(fs::file_size(archive, failure));
    fs::remove_all(part(), failure);
    fs::create_directories(part(), failure);
    archive_read_support_format_zip_seekable(_archive.get());
    // Each filesystem call above resets `failure`, so this tests the making of the folder alone.
    if (failure)
      fail("the folder cannot be written");
    else if (archive_read_open_filename(_archive.get(), archive.c_str(), 1 << 16) != ARCHIVE_OK)
      fail("the archive is damaged");
  }

  ~ZipUnpacker() override {
    // After a failed or abandoned run this removes what was unpacked so far; after finish() the
    // folder has its final name and there is nothing left to remove.
    std::error_code ignored;
    fs::remove_all(part(), ignored);
  }

  State step() override {
    auto end = Moment::now() + std::chrono::milliseconds(5);
    while (_state == State::Working && Moment::now() < end) _file ? copy() : next();
    return _state;
  }

  const std::string& error() const override { return _error; }
  std::int64_t size() const override { return _size; }
  std::int64_t position() const override {
    return std::min(_size, std::int64_t(archive_filter_bytes(_archive.get(), -1)));
  }

 private:
  std::string part() const { return _folder + ".part"; }

  void fail(const std::string& error) {
    _state = State::Failed;
    _error = error;
  }

  void next() {
    archive_entry* entry = nullptr;
    int result = archive_read_next_header(_archive.get(), &entry);
    if (result == ARCHIVE_EOF && _entries > 0) return finish();  // a damaged one may seem empty
    if (result != ARCHIVE_OK && result != ARCHIVE_WARN) return fail("the archive is damaged");
    if (++_entries > _limits.entries) return fail("the archive has too many entries");

    const char* name = archive_entry_pathname_utf8(entry);
    if (!name) name = archive_entry_pathname(entry);
    auto type = archive_entry_filetype(entry);
    // The name is checked before a path is made from it, so a refused entry creates nothing on
    // disk.
    if (!name || !staysInside(name) || archive_entry_hardlink(entry) ||
        (type != AE_IFREG && type != AE_IFDIR))
      return fail("the archive holds a forbidden entry");

    const fs::path path = fs::path(part()) / name;
    std::error_code failure;
    // A file may come without an entry for its folder, so its parent is made here.
    fs::create_directories(type == AE_IFDIR ? path : path.parent_path(), failure);
    if (type == AE_IFREG) _file.reset(std::fopen(path.c_str(), "wb"));
    if (failure || (type == AE_IFREG && !_file)) fail("a file cannot be written");
  }

  void copy() {
    static char bytes[1 << 16];
    auto size = archive_read_data(_archive.get(), bytes, sizeof(bytes));
    if (size < 0) return fail("the archive is damaged");
    _bytes += size;
    // The sum runs over all entries and is tested before the write, so the block that passes the
    // limit is not written.
    if (_bytes > _limits.bytes) return fail("the archive is too large");
    bool written = std::fwrite(bytes, 1, std::size_t(size), _file.get()) == std::size_t(size);
    // Size 0 ends the entry. release() empties _file, which sends step() back to next(), and
    // closing by hand shows a failure that the deleter would drop.
    if (size == 0) written = std::fclose(_file.release()) == 0;
    if (!written) fail("a file cannot be written");
  }

  void finish() {
    std::error_code failure;
    // rename cannot put a folder over one that holds files, so the old one goes first.
    fs::remove_all(_folder, failure);
    fs::rename(part(), _folder, failure);
    if (failure) return fail("the folder cannot be written");
    _state = State::Done;
  }

  std::string _folder, _error;
  Limits _limits;
  State _state = State::Working;
  std::int64_t _size = 0, _bytes = 0;
  int _entries = 0;
  std::unique_ptr<archive, int (*)(archive*)> _archive{archive_read_new(), &archive_read_free};
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> _file{nullptr, &std::fclose};
};

}  // namespace

std::unique_ptr<Unpacker> Unpacker::open(const std::string& archive, const std::string& folder,
                                         Limits limits) {
  return std::make_unique<ZipUnpacker>(archive, folder, limits);
}

}  // namespace engine
