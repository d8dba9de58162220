#include "engine/storage.h"

#include <sqlite3.h>

#include <charconv>
#include <cstdio>
#include <filesystem>

#include "engine/files.h"

namespace engine {
namespace {

struct CloseDatabase {
  void operator()(sqlite3* database) const { sqlite3_close_v2(database); }
  void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Database = std::unique_ptr<sqlite3, CloseDatabase>;
using Statement = std::unique_ptr<sqlite3_stmt, CloseDatabase>;

Statement prepare(sqlite3* database, const char* sql) {
  sqlite3_stmt* statement = nullptr;
  sqlite3_prepare_v3(database, sql, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr);
  return Statement(statement);
}

std::string column(sqlite3_stmt* row, int index) {
  auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, index));
  return text ? std::string(text, std::size_t(sqlite3_column_bytes(row, index))) : std::string();
}

// Nothing that was set aside before is replaced.
std::string freeName(const std::string& path) {
  std::error_code failure;
  std::string name = path;
  for (int number = 2; std::filesystem::exists(name, failure); ++number)
    name = path + std::to_string(number);
  return name;
}

// All values are held in memory as well: reading costs nothing, and a value that could not be
// written still counts until the program ends.
class Store : public Storage {
 public:
  Store(const std::string& path, std::string& notice) {
    if (path.empty()) return;
    int result = load(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    if (result == SQLITE_NOTADB || result == SQLITE_CORRUPT) {
      _database.reset();
      const std::string aside = freeName(path + ".damaged");
      for (std::string part : {"", "-wal", "-shm"})
        std::rename((path + part).c_str(), (aside + part).c_str());
      notice = fileName(path) + " was damaged, so a new one begins. The old one is kept as " +
               fileName(aside) + ".";
      result = load(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    }
    if (result != SQLITE_DONE) {
      notice = fileName(path) + " can't be written: " + sqlite3_errstr(result) + ".";
      load(readOnly(path), SQLITE_OPEN_READONLY | SQLITE_OPEN_URI);
    }
    _set = prepare(_database.get(), "INSERT OR REPLACE INTO stored VALUES (?, ?)");
    _remove = prepare(_database.get(), "DELETE FROM stored WHERE key = ?");
    _begin = prepare(_database.get(), "BEGIN");
    _commit = prepare(_database.get(), "COMMIT");
    _rollBack = prepare(_database.get(), "ROLLBACK");
  }

  std::string text(std::string_view key, std::string_view otherwise) const override {
    auto found = _values.find(key);
    return std::string(found == _values.end() ? otherwise : found->second);
  }
  bool has(std::string_view key) const override { return _values.contains(key); }
  bool setText(std::string_view key, std::string_view value) override {
    _values.insert_or_assign(std::string(key), std::string(value));
    return write(_set.get(), {key, value});
  }
  void remove(std::string_view key) override {
    if (auto found = _values.find(key); found != _values.end()) _values.erase(found);
    write(_remove.get(), {key});
  }
  bool setAll(const std::map<std::string, std::optional<std::string>>& values) override {
    bool written = write(_begin.get(), {});
    for (const auto& [key, value] : values) {
      if (value) {
        _values.insert_or_assign(key, *value);
        written = written && write(_set.get(), {key, *value});
      } else {
        _values.erase(key);
        written = written && write(_remove.get(), {key});
      }
    }
    written = written && write(_commit.get(), {});
    if (!written) write(_rollBack.get(), {});
    return written;
  }
  std::vector<std::string> keys() const override {
    std::vector<std::string> keys;
    for (const auto& [key, value] : _values) keys.push_back(key);
    return keys;
  }

 private:
  // A write reaches the system before it returns, which a killed process cannot undo; only now
  // and then does it wait for the disk, so that a dead battery costs the last writes at most.
  static constexpr const char* setUp =
      "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
      "CREATE TABLE IF NOT EXISTS stored (key TEXT PRIMARY KEY, text TEXT) WITHOUT ROWID;";

  // SQLITE_DONE when everything was read.
  int load(const std::string& path, int flags) {
    _values.clear();
    sqlite3* database = nullptr;
    int result = sqlite3_open_v2(path.c_str(), &database, flags, nullptr);
    _database.reset(database);
    if (result != SQLITE_OK) return result;
    sqlite3_busy_timeout(database, 100);
    if (flags & SQLITE_OPEN_CREATE)
      result = sqlite3_exec(database, setUp, nullptr, nullptr, nullptr);
    if (result != SQLITE_OK) return result;
    auto rows = prepare(database, "SELECT key, text FROM stored");
    if (!rows) return sqlite3_errcode(database);
    while ((result = sqlite3_step(rows.get())) == SQLITE_ROW)
      _values.insert_or_assign(column(rows.get(), 0), column(rows.get(), 1));
    return result;
  }

  // An address that lets the file be read where nothing may be written beside it.
  static std::string readOnly(const std::string& path) {
    std::string address = "file:";
    for (char letter : path) {
      char code[4];
      std::snprintf(code, sizeof(code), "%%%02X", static_cast<unsigned char>(letter));
      address += letter == '?' || letter == '#' || letter == '%' ? code : std::string(1, letter);
    }
    return address + "?immutable=1";
  }

  bool write(sqlite3_stmt* statement, std::initializer_list<std::string_view> values) {
    if (!statement) return !_database;
    int index = 0;
    for (auto value : values)
      sqlite3_bind_text64(statement, ++index, value.data() ? value.data() : "", value.size(),
                          SQLITE_STATIC, SQLITE_UTF8);
    bool written = sqlite3_step(statement) == SQLITE_DONE;
    sqlite3_reset(statement);
    return written;
  }

  std::map<std::string, std::string, std::less<>> _values;
  Database _database;
  Statement _set, _remove, _begin, _commit, _rollBack;
};

}  // namespace

std::unique_ptr<Storage> Storage::open(const std::string& path, std::string& notice) {
  return std::make_unique<Store>(path, notice);
}

std::int64_t Storage::number(std::string_view key, std::int64_t otherwise) const {
  std::string value = text(key);
  if (value == "true") return 1;
  if (value == "false") return 0;
  std::from_chars(value.data(), value.data() + value.size(), otherwise);
  return otherwise;
}

bool Storage::flag(std::string_view key, bool otherwise) const {
  return number(key, otherwise) != 0;
}
bool Storage::setNumber(std::string_view key, std::int64_t value) {
  return setText(key, std::to_string(value));
}
bool Storage::setFlag(std::string_view key, bool value) {
  return setText(key, value ? "true" : "false");
}

}  // namespace engine
