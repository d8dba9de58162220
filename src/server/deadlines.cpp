/*
 * Keeps named deadlines of roles in two indexes that must agree: _times finds one by its key,
 * _order gives the earliest. Setting, cancelling and taking go through change, which notes what a
 * key held before, while restore and undo use place, which notes nothing. Then keep writes the
 * changed rows or undo puts the old values back, and both clear the notes.
 */
#include "server/deadlines.h"

#include <charconv>
#include <limits>

#include "kite/core/number.h"

namespace server {
namespace {

// Reads a number and the sign that ends it.
template <class Number>
Number takeNumber(std::string_view& text) {
  Number number{};
  const char* end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
  // Skips the sign too, unless the text ends with the number: "7/3/name" leaves "3/name".
  text.remove_prefix(std::min(text.size(), std::size_t(end - text.data()) + 1));
  return number;
}

}  // namespace

std::optional<Deadlines::Time> Deadlines::place(const Key& key, std::optional<Time> time) {
  std::optional<Time> before;
  if (auto old = _times.extract(key)) {
    before = old.mapped();
    _order.erase({*before, key});
  }
  if (time) {
    _times[key] = *time;
    _order.insert({*time, key});
  }
  return before;
}

void Deadlines::change(const Key& key, std::optional<Time> time) {
  const auto before = place(key, time);
  // Only the first change of a key is noted, so undo returns to the state before all of them. An
  // empty note means that there was no deadline.
  if (before || time) _originals.try_emplace(key, before);
}

void Deadlines::set(const Deadline& deadline) {
  if (!std::isfinite(deadline.at)) throw std::domain_error("a deadline without a time");
  // The growing count puts deadlines of the same time in the order in which they were set.
  change({deadline.roleId, deadline.name, deadline.id}, Time{deadline.at, ++_count});
}

void Deadlines::cancel(std::int64_t roleId, const std::string& name, std::int64_t id) {
  change({roleId, name, id}, std::nullopt);
}

std::optional<double> Deadlines::when(std::int64_t roleId, const std::string& name,
                                      std::int64_t id) const {
  const auto found = _times.find({roleId, name, id});
  return found == _times.end() ? std::nullopt : std::optional(found->second.first);
}

double Deadlines::next() const {
  return _order.empty() ? std::numeric_limits<double>::infinity() : _order.begin()->first.first;
}

double Deadlines::nextOf(std::int64_t roleId, std::string_view besides) const {
  double next = std::numeric_limits<double>::infinity();
  // Keys sort by role first, so the scan can stop at the next role.
  for (auto due = _times.lower_bound({roleId, "", 0}); due != _times.end(); ++due) {
    const auto& [owner, name, id] = due->first;
    if (owner != roleId) break;
    if (name != besides) next = std::min(next, due->second.first);
  }
  return next;
}

std::optional<Deadline> Deadlines::takeDue(double now) {
  if (_order.empty() || _order.begin()->first.first > now) return {};
  // Copied, because change erases the entry.
  const auto [time, key] = *_order.begin();
  change(key, std::nullopt);
  const auto& [roleId, name, id] = key;
  return Deadline{time.first, roleId, name, id};
}

void Deadlines::restore(std::string_view key, std::string_view text) {
  // The key comes without the "due/" that keep writes. The name is last, so it may contain
  // slashes.
  const auto roleId = takeNumber<std::int64_t>(key), id = takeNumber<std::int64_t>(key);
  const auto at = takeNumber<double>(text);
  const auto number = takeNumber<std::int64_t>(text);
  if (std::isfinite(at)) place({roleId, std::string(key), id}, Time{at, number});
  // New deadlines must sort after restored ones of the same time.
  _count = std::max(_count, number);
}

void Deadlines::keep(Rows* rows) {
  constexpr int exactDigits = 17;  // handlers compare a time with what they have noted
  for (const auto& [key, original] : _originals) {
    // Without rows the changes stand but are not written.
    if (!rows) break;
    const auto& [roleId, name, id] = key;
    auto& row = (*rows)["due/" + std::to_string(roleId) + "/" + std::to_string(id) + "/" + name];
    // Stays empty if the deadline is gone.
    row.reset();
    if (const auto found = _times.find(key); found != _times.end())
      row = kite::numberText(found->second.first, exactDigits) + " " +
            std::to_string(found->second.second);
  }
  _originals.clear();
}

void Deadlines::undo() {
  for (const auto& [key, original] : _originals) place(key, original);
  _originals.clear();
}

}  // namespace server
