#include "engine/storage.h"

#include <sqlite3.h>

#include <charconv>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <set>

#include "engine/files.h"
#include "engine/log.h"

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

bool isEmpty(const std::string& path) {
  std::error_code failure;
  return std::filesystem::file_size(path, failure) == 0 && !failure;
}

// Renames a file that can't be used, and returns its new name; empty if that isn't possible.
// Nothing that was set aside before is replaced.
std::string setAside(const std::string& path, const char* ending) {
  std::error_code failure;
  std::string aside = path + ending;
  for (int number = 2; std::filesystem::exists(aside, failure); ++number)
    aside = path + ending + std::to_string(number);
  if (std::rename(path.c_str(), aside.c_str()) != 0) return {};
  for (const std::string part : {"-wal", "-shm"})
    std::rename((path + part).c_str(), (aside + part).c_str());
  return fileName(aside);
}

bool isDamage(int result) { return result == SQLITE_NOTADB || result == SQLITE_CORRUPT; }

// All values are held in memory as well: reading costs nothing, and whatever could not be written
// is written with the next change, even into a new file.
class Store : public Storage {
 public:
  Store(std::string path, std::string& notice) : _path(std::move(path)) {
    if (_path.empty()) return;
    // A file that was just made is never empty, so this one has lost what it held.
    int result = isEmpty(_path) ? SQLITE_NOTADB : load(_path, forWriting);
    Values rest;
    if (isDamage(result)) {
      rest = readable();
      disconnect();
      notice = _path + " was damaged, so a new one begins" +
               (rest.empty() ? "" : " with all that can still be read") +
               ". The old one is kept as " + setAside(_path, ".damaged") + ".";
      result = load(_path, forWriting);
    }
    _isWritable = _isRead = result == SQLITE_OK;
    _lacksEntries = _isWritable && !rest.empty();
    if (_lacksEntries) setAll(rest);
    if (_isWritable) return;
    notice = _path + " can't be written: " + reason(result) + ".";
    dropEmptyFile();
    _hasFailed = true;
    // The last way always works, but does not see what an earlier run has left beside the file.
    _isRead = load(_path, SQLITE_OPEN_READWRITE) == SQLITE_OK ||
              load(_path, SQLITE_OPEN_READONLY) == SQLITE_OK ||
              load(readOnly(_path), SQLITE_OPEN_READONLY | SQLITE_OPEN_URI) == SQLITE_OK;
    _changedAt = changeTime();
  }

  std::string text(std::string_view key, std::string_view otherwise) const override {
    auto found = _values.find(key);
    return std::string(found == _values.end() ? otherwise : found->second);
  }
  bool has(std::string_view key) const override { return _values.contains(key); }
  bool setText(std::string_view key, std::string_view value) override {
    return setAll({{std::string(key), std::string(value)}});
  }
  void remove(std::string_view key) override { setAll({{std::string(key), std::nullopt}}); }
  bool setAll(const std::map<std::string, std::optional<std::string>>& values) override {
    for (const auto& [key, value] : values) {
      if (value) {
        _values.insert_or_assign(key, *value);
      } else {
        _values.erase(key);
      }
      if (!_path.empty()) _unwritten.insert(key);
    }
    return _path.empty() || write();
  }
  std::vector<std::string> keys() const override {
    std::vector<std::string> keys;
    for (const auto& [key, value] : _values) keys.push_back(key);
    return keys;
  }
  bool lacksEntries() const override { return _lacksEntries; }

 private:
  using Values = std::map<std::string, std::optional<std::string>>;

  static constexpr int forWriting = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
  // A write reaches the system before it returns, which a killed process cannot undo; only now
  // and then does it wait for the disk, so that a dead battery costs the last writes at most.
  static constexpr const char* setUp =
      "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
      "CREATE TABLE IF NOT EXISTS stored (key TEXT PRIMARY KEY, text TEXT) WITHOUT ROWID;";

  int connect(const std::string& path, int flags) {
    disconnect();
    sqlite3* database = nullptr;
    int result = sqlite3_open_v2(path.c_str(), &database, flags, nullptr);
    _database.reset(database);
    if (result != SQLITE_OK) return result;
    sqlite3_busy_timeout(database, 100);
    // Nobody else may read meanwhile; in return this takes no room on a full disk.
    if (flags == SQLITE_OPEN_READWRITE)
      return sqlite3_exec(database, "PRAGMA locking_mode = EXCLUSIVE", nullptr, nullptr, nullptr);
    if (!(flags & SQLITE_OPEN_CREATE)) return result;
    // Somebody else's file is opened all the same, but only to read.
    if (sqlite3_db_readonly(database, "main") == 1) return SQLITE_READONLY;
    result = sqlite3_exec(database, setUp, nullptr, nullptr, nullptr);
    if (result != SQLITE_OK) return result;
    _set = prepare(database, "INSERT OR REPLACE INTO stored VALUES (?, ?)");
    _remove = prepare(database, "DELETE FROM stored WHERE key = ?");
    return _set && _remove ? SQLITE_OK : sqlite3_errcode(database);
  }
  void disconnect() {
    _set.reset();
    _remove.reset();
    _database.reset();
  }
  int load(const std::string& path, int flags) {
    _values.clear();
    int result = connect(path, flags);
    if (result != SQLITE_OK) return result;
    auto rows = prepare(_database.get(), "SELECT key, text FROM stored");
    if (!rows) return sqlite3_errcode(_database.get());
    while ((result = sqlite3_step(rows.get())) == SQLITE_ROW)
      _values.insert_or_assign(column(rows.get(), 0), column(rows.get(), 1));
    return result == SQLITE_DONE ? SQLITE_OK : result;
  }

  // What lies before and behind the damaged pages.
  Values readable() const {
    Values all(_values.begin(), _values.end());
    const auto rows =
        _database ? prepare(_database.get(), "SELECT key, text FROM stored ORDER BY key DESC")
                  : nullptr;
    while (rows && sqlite3_step(rows.get()) == SQLITE_ROW)
      all.emplace(column(rows.get(), 0), column(rows.get(), 1));
    return all;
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

  std::filesystem::file_time_type changeTime() const {
    std::error_code failure;
    return std::filesystem::last_write_time(_path, failure);
  }
  // Somebody deleted, moved or replaced the file since it was opened.
  bool hasMoved() const {
    if (!_isWritable) return changeTime() != _changedAt;
    int moved = 0;
    sqlite3_file_control(_database.get(), "main", SQLITE_FCNTL_HAS_MOVED, &moved);
    return moved != 0;
  }
  // What stands in the way of writing, in the system's words if it has any.
  std::string reason(int result) const {
    const int number = _database ? sqlite3_system_errno(_database.get()) : 0;
    return number ? std::strerror(number) : sqlite3_errstr(result);
  }
  void dropEmptyFile() {
    disconnect();
    if (isEmpty(_path)) std::remove(_path.c_str());
  }

  // Opens the file again, or a new one, which then gets all values.
  int reopen() {
    _isRead = _isRead && !hasMoved();
    _isWritable = false;
    disconnect();
    if (!_isRead) {
      std::error_code failure;
      std::filesystem::create_directories(std::filesystem::path(_path).parent_path(), failure);
      if (std::filesystem::exists(_path, failure) && !isEmpty(_path)) {
        const auto aside = setAside(_path, ".other");
        if (aside.empty()) return SQLITE_CANTOPEN;  // whatever it holds is not overwritten
        logLine(_path + " is another file than before; that one is kept as " + aside);
      }
    }
    int result = connect(_path, forWriting);
    if (result == SQLITE_READONLY && _isRead) {
      disconnect();
      // After a start as root, say, the file belongs to root, but its folder to the player.
      if (const auto aside = setAside(_path, ".other"); !aside.empty()) {
        logLine(_path + " can only be read, so a copy takes its place. It is kept as " + aside);
        result = connect(_path, forWriting);
      }
    }
    _isWritable = result == SQLITE_OK;
    _writesAll = _writesAll || _isWritable;
    return result;
  }

  // Writes all that the file lacks, or nothing.
  int tryToWrite() {
    const int result = _isWritable && !hasMoved() ? SQLITE_OK : reopen();
    return result == SQLITE_OK ? writeChanges() : result;
  }
  bool write() {
    int result = tryToWrite();
    if (isDamage(result)) {
      disconnect();
      logLine(_path + " is damaged, so a new file takes its place. It is kept as " +
              setAside(_path, ".damaged"));
      _isWritable = _isRead = false;
      result = tryToWrite();
    }
    const bool isWritten = result == SQLITE_OK;
    if (isWritten) {
      _unwritten.clear();
      _isRead = true;
      _writesAll = false;
    }
    if (_hasFailed == isWritten)
      logLine(_path + (isWritten ? " can be written again, and nothing is missing in it"
                                 : " can't be written: " + reason(result)));
    _hasFailed = !isWritten;
    if (!_isWritable) {
      dropEmptyFile();
      _changedAt = changeTime();
    }
    return isWritten;
  }
  int writeChanges() {
    const auto run = [this](const char* sql) {
      return sqlite3_exec(_database.get(), sql, nullptr, nullptr, nullptr);
    };
    if (_unwritten.empty() && !_writesAll) return SQLITE_OK;
    if (_unwritten.size() == 1 && !_writesAll) return writeValue(*_unwritten.begin());
    int result = run("BEGIN");
    if (_writesAll) {
      if (result == SQLITE_OK) result = run("DELETE FROM stored");
      for (const auto& [key, value] : _values)
        if (result == SQLITE_OK) result = writeValue(key);
    } else {
      for (const auto& key : _unwritten)
        if (result == SQLITE_OK) result = writeValue(key);
    }
    if (result == SQLITE_OK) result = run("COMMIT");
    if (result != SQLITE_OK) run("ROLLBACK");
    return result;
  }
  int writeValue(const std::string& key) {
    const auto found = _values.find(key);
    sqlite3_stmt* statement = found == _values.end() ? _remove.get() : _set.get();
    const auto bind = [statement](int place, const std::string& text) {
      sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
    };
    bind(1, key);
    if (found != _values.end()) bind(2, found->second);
    const int result = sqlite3_step(statement);
    sqlite3_reset(statement);
    return result == SQLITE_DONE ? SQLITE_OK : result;
  }

  const std::string _path;
  std::map<std::string, std::string, std::less<>> _values;
  std::set<std::string> _unwritten;  // keys whose values the file lacks, or still has
  Database _database;
  Statement _set, _remove;
  bool _isRead = false;  // all that the file held is among the values
  bool _isWritable = false;
  std::filesystem::file_time_type _changedAt;  // of a file that can only be read
  bool _writesAll = false;                     // the file may hold anything until the first write
  bool _hasFailed = false;
  bool _lacksEntries = false;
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
