#pragma once
#include <algorithm>
#include <cstdint>
#include <map>
#include <vector>

namespace kite {

// A list of reports, the newest first, with their read marks and the details that were fetched. A
// brief has an `id`, a time and a read mark; a detail has the `id` of its brief.
template <class Brief, class Detail, auto timeField = &Brief::sendTime,
          auto readField = &Brief::read>
class ReportBox {
 public:
  const std::vector<Brief>& briefs() const { return _briefs; }
  template <class Where>
  std::vector<Brief> briefs(Where where) const {
    std::vector<Brief> chosen;
    std::ranges::copy_if(_briefs, std::back_inserter(chosen), where);
    return chosen;
  }
  Brief* find(std::int64_t id) {
    const auto found = std::ranges::find(_briefs, id, &Brief::id);
    return found == _briefs.end() ? nullptr : &*found;
  }
  const Brief* find(std::int64_t id) const { return const_cast<ReportBox*>(this)->find(id); }
  int unread() const { return int(std::ranges::count(_briefs, 0, readField)); }

  // Details that were fetched are kept.
  void replace(const std::vector<Brief>& briefs) {
    _briefs.clear();
    add(briefs);
  }
  void add(const std::vector<Brief>& briefs) {
    for (const auto& brief : briefs)
      (find(brief.id) ? *find(brief.id) : _briefs.emplace_back()) = brief;
    std::ranges::sort(_briefs, std::greater(),
                      [](auto& brief) { return std::pair(brief.*timeField, brief.id); });
  }
  // Holds until the next add() or replace(): a report keeps its place when it is read.
  void putUnreadFirst() {
    std::ranges::stable_partition(_briefs, [](auto& brief) { return brief.*readField == 0; });
  }
  void erase(const std::vector<std::int64_t>& ids) {
    std::erase_if(_briefs, [&](auto& brief) { return std::ranges::count(ids, brief.id) > 0; });
  }
  void markRead(std::int64_t id) {
    if (Brief* brief = find(id)) brief->*readField = 1;
  }
  template <class Where>
  void markAllRead(Where where) {
    for (auto& brief : _briefs)
      if (where(brief)) brief.*readField = 1;
  }

  // Also marks its brief as read.
  void keepDetail(const Detail& detail) {
    _details[detail.id] = detail;
    markRead(detail.id);
  }
  const Detail* detail(std::int64_t id) const {
    const auto found = _details.find(id);
    return found == _details.end() ? nullptr : &found->second;
  }

 private:
  std::vector<Brief> _briefs;
  std::map<std::int64_t, Detail> _details;
};

}  // namespace kite
