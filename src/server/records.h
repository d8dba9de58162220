#pragma once
#include "server/state.h"

namespace server {
namespace detail {

// The records of one type, without knowing the type.
class RecordTable {
 public:
  using Map = std::map<std::int64_t, std::shared_ptr<void>>;

  void open(const PartType& type);  // reads what was restored
  void restore(std::int64_t id, std::string text) { _stored[id] = std::move(text); }
  void restoreLastId(std::int64_t id) { _lastId = _keptLastId = id; }

  const Map& records() const { return _records; }
  const void* find(std::int64_t id) const;
  const void* at(std::int64_t id) const;
  void* change(std::int64_t id);
  void* put(std::int64_t id);
  void erase(std::int64_t id);
  std::int64_t lastId() const { return _lastId; }
  int damages() const { return _damages; }  // how many records were ever found damaged
  void noteDamage() { ++_damages; }

  void keep(Rows* rows);
  void undo();

 private:
  void note(std::int64_t id);

  const PartType* _type = nullptr;
  std::map<std::int64_t, std::string> _stored;
  std::map<std::int64_t, std::string> _unread;  // texts that keep() must save
  int _damages = 0;
  Map _records;
  Map _originals;                              // before this request; null: it was not there
  std::vector<std::shared_ptr<void>> _erased;  // references stay good until the request ends
  std::int64_t _lastId = 0, _keptLastId = 0;
};

}  // namespace detail

// Things of which there are many, and which belong to no single role: corps, marches, reports. Each
// is undone and saved by itself. T is a struct like a part, with a whole number called `id`.
//
//   auto& march = world.all<March>().add();     // with the next id
//   world.all<March>().change(id).tile = tile;
//   for (const March& march : world.all<March>()) ...   // by rising id
template <class T>
class Records {
 public:
  explicit Records(detail::RecordTable& table) : _table(table) {}

  const T* find(std::int64_t id) const { return static_cast<const T*>(_table.find(id)); }
  // These two refuse the request when there is no such record.
  const T& at(std::int64_t id) const { return *static_cast<const T*>(_table.at(id)); }
  T& change(std::int64_t id) { return *static_cast<T*>(_table.change(id)); }
  T& add() { return put(_table.lastId() + 1); }  // ids begin at 1 and never come again
  // For ids that mean something, such as a tile: the record to change, made when there is none.
  T& put(std::int64_t id) {
    T& record = *static_cast<T*>(_table.put(id));
    record.id = decltype(record.id)(id);
    return record;
  }
  void erase(std::int64_t id) { _table.erase(id); }  // not within a loop over the records

  struct Iterator {
    using value_type = T;
    using difference_type = std::ptrdiff_t;
    detail::RecordTable::Map::const_iterator at;

    const T& operator*() const { return *static_cast<const T*>(at->second.get()); }
    const T* operator->() const { return &**this; }
    Iterator& operator++() { return ++at, *this; }
    Iterator operator++(int) { return {at++}; }
    bool operator==(const Iterator&) const = default;
  };
  Iterator begin() const { return {all().begin()}; }
  Iterator end() const { return {all().end()}; }
  Iterator from(std::int64_t id) const { return {all().lower_bound(id)}; }
  std::size_t size() const { return all().size(); }
  bool empty() const { return all().empty(); }

 private:
  const detail::RecordTable::Map& all() const { return _table.records(); }

  detail::RecordTable& _table;
};

}  // namespace server
