#pragma once
#include <algorithm>
#include <cstddef>
#include <iterator>
#include <optional>
#include <vector>

namespace kite {

// A list that the server sends page by page. Pages count from 1; page 0 or 1 starts the list anew,
// and any other page is taken only if it is the next one, so a double tap never doubles rows.
template <class Row>
class PagedList {
 public:
  using Rows = std::vector<Row>;
  struct Settings {
    std::size_t pageSize = 20;
    std::size_t limit = 0;         // no further page once so many rows are held; 0: no limit
    std::optional<Row> more = {};  // ends rows() while there may be another page
    // With this marker the list holds one page at a time, and any page is taken. It begins rows()
    // on every page but the first.
    std::optional<Row> previous = {};
  };
  PagedList(Settings settings = {}) : _settings(std::move(settings)) {}

  // False: the page was dropped.
  bool onPage(int page, Rows rows) {
    page = std::max(page, 1);
    if (page == 1 || _settings.previous)
      _rows.clear();
    else if (page != nextPage() || !hasMore())
      return false;
    _page = page;
    _wasFull = rows.size() >= _settings.pageSize;
    std::move(rows.begin(), rows.end(), std::back_inserter(_rows));
    return true;
  }
  // A row that was pushed; beyond the limit the oldest ones go.
  void pushFront(Row row, std::size_t limit = 0) {
    _rows.insert(_rows.begin(), std::move(row));
    if (limit > 0 && _rows.size() > limit)
      _rows.erase(_rows.begin() + std::ptrdiff_t(limit), _rows.end());
  }
  void clear() { *this = PagedList(_settings); }

  int page() const { return _page; }  // the last one taken; 0: none yet
  int nextPage() const { return _page + 1; }
  bool hasMore() const {
    return _wasFull && (_settings.limit == 0 || _rows.size() < _settings.limit);
  }
  // The rows without the markers for other pages.
  Rows& held() { return _rows; }
  const Rows& held() const { return _rows; }
  // The rows including those markers.
  Rows rows() const {
    Rows shown = _rows;
    if (_settings.previous && _page > 1) shown.insert(shown.begin(), *_settings.previous);
    if (_settings.more && hasMore()) shown.push_back(*_settings.more);
    return shown;
  }

 private:
  Settings _settings;
  Rows _rows;
  int _page = 0;
  bool _wasFull = false;
};

}  // namespace kite
