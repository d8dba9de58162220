#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Small values that outlive the program, kept as texts under a key; a value written as one type
// may be read as another. What was written before the process dies is there afterwards.
class Storage {
 public:
  // A damaged file is moved aside, and a fresh one begins with what can still be read; `notice`
  // then says so, or why nothing can be written for now. Without a folder (empty path) values live
  // in memory only.
  static std::unique_ptr<Storage> open(const std::string& path, std::string& notice);
  virtual ~Storage() = default;

  virtual std::string text(std::string_view key, std::string_view otherwise = {}) const = 0;
  virtual bool has(std::string_view key) const = 0;
  // False when nothing could be written (full disk, read-only folder, no folder). The new value is
  // used all the same, and the next call that can write saves it too.
  virtual bool setText(std::string_view key, std::string_view value) = 0;
  virtual void remove(std::string_view key) = 0;
  // Sets these values and removes the keys without one, in one transaction: all are written or
  // none. Without any it only saves what could not be written before.
  virtual bool setAll(const std::map<std::string, std::optional<std::string>>& values) = 0;
  virtual std::vector<std::string> keys() const = 0;  // sorted
  // Whether the file was damaged when it was opened, and only some entries could still be read.
  virtual bool lacksEntries() const = 0;

  std::int64_t number(std::string_view key, std::int64_t otherwise = 0) const;
  bool flag(std::string_view key, bool otherwise = false) const;
  bool setNumber(std::string_view key, std::int64_t value);
  bool setFlag(std::string_view key, bool value);
};

}  // namespace engine
