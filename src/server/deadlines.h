#pragma once
#include <set>

#include "server/state.h"

namespace server {

struct Deadline {
  double at = 0;
  std::int64_t roleId = 0;  // 0: of the world
  std::string name;
  std::int64_t id = 0;
};

// All that is due at some time, earliest first; of equal times, in the order in which they were
// set.
class Deadlines {
 public:
  void set(const Deadline& deadline);  // in place of the one with the same role, name and id
  void cancel(std::int64_t roleId, const std::string& name, std::int64_t id);
  std::optional<double> when(std::int64_t roleId, const std::string& name, std::int64_t id) const;
  double next() const;  // when the earliest is due; infinite when there is none
  // The same for one role, those of one name aside.
  double nextOf(std::int64_t roleId, std::string_view besides) const;
  std::optional<Deadline> takeDue(double now);
  std::size_t size() const { return _times.size(); }

  void restore(std::string_view key, std::string_view text);  // of a row that keep() wrote
  void keep(Rows* rows);
  void undo();

 private:
  using Key = std::tuple<std::int64_t, std::string, std::int64_t>;
  using Time = std::pair<double, std::int64_t>;  // and its number among all that were set
  void change(const Key& key, std::optional<Time> time);
  std::optional<Time> place(const Key& key, std::optional<Time> time);  // returns the one before

  std::map<Key, Time> _times;
  std::set<std::pair<Time, Key>> _order;
  std::map<Key, std::optional<Time>> _originals;
  std::int64_t _count = 0;
};

}  // namespace server
