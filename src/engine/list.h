#pragma once
#include <utility>
#include <vector>

#include "engine/box.h"
#include "engine/scroll.h"

namespace engine {

struct ListStyle {
  // Equal: all rows are as high as the first, and are made when they come into view. Own: each row
  // has its own height, so all are made at once.
  enum class Heights { Equal, Own } heights = Heights::Equal;
  float gap = 0;
  Padding padding = {};
  int columns = 1;
};

// What a list does whatever its records are.
class Rows : public Scroll {
 public:
  enum class From { Here, Top };

  int count() const { return int(_rows.size()); }
  Node* row(int at) const;  // nothing while it is out of view
  float top(int row);       // the offset at which it is at the top
  void setPlaceholder(NodeRef shownWhenEmpty);

 protected:
  using Make = std::function<NodeRef(int row)>;
  Rows(ListStyle style, Make make);
  void reset(int count, From from);
  void insertRow(int at);
  void eraseRow(int at);
  void renewRow(int at);

  Size contentSize(float widest) override;
  void scrolled() override;
  void cleaned() override;

 private:
  Node& build(int row);
  void free(int row);

  ListStyle _style;
  Make _make;
  NodeRef _placeholder;
  std::vector<NodeRef> _rows;
  std::vector<float> _tops;  // of the lines, and the end of the last one
  float _columnWidth = 0;
};

// Scrolls rows. A row is a function from a record to a node; it is made anew whenever its record is
// shown again, so it never carries anything over.
//
//   auto list = make<List<Item>>(ListStyle{.gap = 8},
//                                [this](const Item& item) { return bagRow(item); });
//   list->show(items);
template <class Record>
class List : public Rows {
 public:
  // The function may also take the row's number, from 0.
  template <class Row>
  List(ListStyle style, Row row)
      : Rows(style, [this, row = std::move(row)](int at) -> NodeRef {
          if constexpr (std::is_invocable_v<const Row&, const Record&, int>)
            return row(_records[std::size_t(at)], at);
          else
            return row(_records[std::size_t(at)]);
        }) {}

  // Keeps the scroll position, as far as the new records reach, unless told otherwise.
  void show(std::vector<Record> records, From from = From::Here) {
    _records = std::move(records);
    reset(int(_records.size()), from);
  }
  const std::vector<Record>& records() const { return _records; }
  void insert(int at, Record record) {
    _records.insert(_records.begin() + at, std::move(record));
    insertRow(at);
  }
  void erase(int at) {
    _records.erase(_records.begin() + at);
    eraseRow(at);
  }
  void replace(int at, Record record) {
    _records[std::size_t(at)] = std::move(record);
    renewRow(at);
  }

 private:
  std::vector<Record> _records;
};

}  // namespace engine
