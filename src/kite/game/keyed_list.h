#pragma once
#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "kite/core/order.h"

namespace kite {

enum class Unknown { Store, Drop };

// A list that the server fills and then changes by pushes, in the order in which rows came. It owns
// its rows; everybody else keeps keys.
template <class Row, class Key = std::int64_t>
class KeyedList {
 public:
  using Rows = std::vector<Row>;
  struct Settings {
    std::function<Key(const Row&)> key;         // or the field: &Row::id
    std::function<bool(const Row&)> gone = {};  // a pushed row that says "remove me"
    Unknown unknown = Unknown::Store;           // what a push does with a new key
  };
  KeyedList(Settings settings) : _settings(std::move(settings)) {}

  void replace(Rows rows) {
    _rows.clear();
    _places.clear();
    merge(std::move(rows));
  }
  // Updates known rows and adds new ones, but removes none.
  void merge(Rows rows) {
    for (Row& row : rows) store(std::move(row), Unknown::Store);
  }
  // Applies a push by storing or removing each row. Returns the rows that were removed.
  Rows apply(Rows rows) {
    Rows went;
    for (Row& row : rows) {
      if (!_settings.gone || !_settings.gone(row)) {
        store(std::move(row), _settings.unknown);
      } else if (const Row* held = find(_settings.key(row))) {
        went.push_back(*held);
        erase(_settings.key(row));
      }
    }
    return went;
  }
  bool erase(const Key& key) {
    const auto found = _places.find(key);
    if (found == _places.end()) return false;
    const std::size_t place = found->second;
    _rows.erase(_rows.begin() + std::ptrdiff_t(place));
    _places.erase(found);
    for (auto& [other, after] : _places) after -= after > place;
    return true;
  }

  // The result stays valid until the next message arrives.
  Row* find(const Key& key) {
    const auto found = _places.find(key);
    return found == _places.end() ? nullptr : &_rows[found->second];
  }
  const Row* find(const Key& key) const { return const_cast<KeyedList*>(this)->find(key); }
  const Rows& rows() const { return _rows; }
  // `change` leaves the keys alone.
  template <class Change>
  void changeAll(Change change) {
    for (Row& row : _rows) change(row);
  }
  std::size_t size() const { return _rows.size(); }

  // Copies of the rows that `where` accepts, by the tuple that `order` makes of a row. Put the id
  // last in it, so that equal rows keep one order.
  template <class Where>
  Rows view(Where where) const {
    Rows chosen;
    std::copy_if(_rows.begin(), _rows.end(), std::back_inserter(chosen),
                 [&](const Row& row) { return std::invoke(where, row); });
    return chosen;
  }
  template <class Where, class Order>
  Rows view(Where where, Order order) const {
    std::vector<std::decay_t<std::invoke_result_t<Order&, const Row&>>> ranks;
    std::vector<const Row*> accepted;
    for (const Row& row : _rows) {
      if (!std::invoke(where, row)) continue;
      ranks.push_back(std::invoke(order, row));
      accepted.push_back(&row);
    }
    const auto before = [&](std::size_t a, std::size_t b) { return ranks[a] < ranks[b]; };
    Rows chosen;
    chosen.reserve(accepted.size());
    for (std::size_t place : stableOrder(ranks.size(), before)) chosen.push_back(*accepted[place]);
    return chosen;
  }

 private:
  void store(Row row, Unknown unknown) {
    const Key key = _settings.key(row);
    if (Row* held = find(key)) {
      *held = std::move(row);
    } else if (unknown == Unknown::Store) {
      _places.emplace(key, _rows.size());
      _rows.push_back(std::move(row));
    }
  }

  Settings _settings;
  Rows _rows;
  std::map<Key, std::size_t> _places;
};

}  // namespace kite
