/*
 * Finds the text of a table, parses it into rows sorted by id, and reads it anew when the text
 * changes. TableRows::refresh() compares the count of replacements and the version of the
 * resources with what it last saw. On a difference that concerns its table, load() has a RowLoader
 * read the table's own files, then those of joined tables, which write into the rows already
 * there. The text comes from resource files, or from a replacement held here. Replacing a text
 * changes only that store and `changes`; the rows follow at the next refresh().
 */
#include "kite/config/table.h"

#include <map>

#include "engine/log.h"
#include "kite/config/joined_tables.h"
#include "kite/config/named_table.h"
#include "kite/data/resources.h"

namespace kite {
namespace {

using Kind = LiteralReader::Kind;
using detail::RowId;
using Row = detail::TableRows::Row;
constexpr auto configuration = LiteralReader::Form::Configuration;

struct Replacement {
  std::string text;
  // The value of `changes` at the time, 1 or more, so changeOf() can use 0 for a table without a
  // replacement.
  std::uint32_t change;
  std::uint32_t resources;  // it ends with these
};
std::map<std::string, Replacement, std::less<>> replacements;
std::uint32_t changes = 0;

// The tables that have been read, by name.
std::multimap<std::string_view, detail::TableRows*>& readTables() {
  static auto& tables = *new std::multimap<std::string_view, detail::TableRows*>;
  return tables;
}

const Replacement* replacementOf(std::string_view name) {
  auto found = replacements.find(name);
  // A replacement made under other resources stays in the map but counts as none, so the table
  // comes from its files again.
  if (found == replacements.end() || found->second.resources != resourcesVersion()) return nullptr;
  return &found->second;
}

std::uint32_t changeOf(std::string_view name) {
  const Replacement* replacement = replacementOf(name);
  return replacement ? replacement->change : 0;
}

std::vector<TextFile> filesOf(std::string_view name) {
  const std::string path = "config/" + std::string(name);
  if (const Replacement* replacement = replacementOf(name)) return {{path, replacement->text}};
  auto files = textFiles(path);
  if (files.empty()) engine::logLine("There is no table " + path);
  return files;
}

// Rows may be written as "return {...}" or "local Name = {...} return Name".
void takeOpening(LiteralReader& in) {
  // Each of these words may be missing, so a bare {...} passes too.
  if (in.take("local")) {
    in.name();
    in.take("=");
  }
  in.take("return");
}
bool takeEnding(LiteralReader& in) {
  if (in.take("return")) in.name();
  return in.atEnd() && !in.failed();
}

// Reads one file. It holds either a table of rows, or a line of column names that begins with "id"
// and then a line for each row, with "-" where it has no value.
class RowLoader {
 public:
  RowLoader(const detail::RowType& type, std::vector<std::string>& problems)
      : _type(type), _id(*type.record.find("id")), _problems(problems) {}

  void load(const TextFile& file) {
    _file = file.name;
    _firstRows.emplace_back(_rows.size(), file.name);
    _columns.clear();
    LiteralReader in(file.text, configuration);
    if (in.take("id")) {
      readLines(file.text);
    } else {
      readTable(in);
    }
  }
  // Writes the file's columns into the rows that have the same ids. Its other rows are left out.
  void join(const TextFile& file, const std::vector<Row>& rows) {
    // Each line or entry still makes a new row, as a place to read its id into. Then _row moves on
    // to the row of that id in `rows`, which must be sorted for the search, and the new ones are
    // ended below.
    _joined = &rows;
    _rows.clear();
    load(file);
    for (void* row : _rows) _type.end(row);
  }
  // In the order of their ids. The last of equal ones counts, the others join the former rows.
  std::vector<Row> rows(std::vector<Row>& former) {
    std::vector<Row> rows;
    for (void* row : _rows) rows.push_back({idOf(row), row});
    auto before = [](const Row& a, const Row& b) { return a.id < b.id; };
    if (!std::is_sorted(rows.begin(), rows.end(), before))
      std::stable_sort(rows.begin(), rows.end(), before);
    // Equal ids stand in reading order, as the sort is stable. With ids 5, 5, 7 nothing happens at
    // i = 2, and i = 1 removes the first 5. Going backwards, the last of three equal ones survives
    // as well.
    for (std::size_t i = rows.size(); i-- > 1;) {
      if (rows[i - 1].id != rows[i].id) continue;
      const auto first = fileOf(rows[i - 1].row);
      _file = fileOf(rows[i].row);
      problem("row " + rows[i].id.shown() + " stands " +
              (first == _file ? "there twice" : "in " + first + " as well"));
      // The row isn't ended here; refresh() ends it with the former rows when the resources
      // change.
      former.push_back(rows[i - 1]);
      rows.erase(rows.begin() + std::ptrdiff_t(i) - 1);
    }
    return rows;
  }
  void problem(std::string_view what) {
    _problems.push_back(_file + ": " + std::string(what));
    engine::logLine(_problems.back());
  }

 private:
  struct Column {
    std::string_view name;
    const detail::LiteralField* field;  // none: nobody reads it
    std::size_t number;                 // condition_2 is the second element of `condition`
  };
  struct Waiting {
    Column column;
    LiteralReader value;
  };

  // _firstRows has the number of rows read before each file. With 0, 3 and 3, row 2 is from the
  // first file and row 3 from the third, as the second has no rows.
  std::string fileOf(const void* row) const {
    const auto at = std::size_t(std::ranges::find(_rows, row) - _rows.begin());
    const auto next =
        std::ranges::upper_bound(_firstRows, at, {}, [](auto& file) { return file.first; });
    return std::prev(next)->second;
  }
  void* idPlace(void* row) const { return _type.record.of(row, _id); }
  RowId idOf(void* row) const { return _type.id.get(idPlace(row)); }
  void addRow() { _rows.push_back(_row = _type.make()); }
  // Called once the row's id is known.
  void switchToJoinedRow() {
    if (!_joined) return;
    const auto found = std::ranges::lower_bound(*_joined, idOf(_row), {}, &Row::id);
    if (found != _joined->end() && found->id == idOf(_row)) _row = found->row;
  }

  void readTable(LiteralReader in) {
    takeOpening(in);
    LiteralReader::Entry key, entry;
    for (in.enter(); in.next(key);) {
      addRow();
      // A complaint doesn't remove the row: its columns are still read, and where the value is no
      // table the row keeps its defaults.
      if (!_type.id.set(idPlace(_row), key)) complain("its key", "a number that fits");
      switchToJoinedRow();
      if (in.kind() != Kind::Table) {
        in.refuse("a table");
        complain("it", in.takeComplaint());
        continue;
      }
      entry = {};
      for (in.enter(); in.next(entry);) {
        if (entry.named) {
          readValue(in, columnOf(entry.name));
        } else {
          in.skip();
        }
      }
      readWaiting();
    }
    if (!takeEnding(in)) problem("not well formed in or before line " + std::to_string(in.line()));
  }

  void readLines(std::string_view rest) {
    while (!rest.empty()) {
      std::size_t end = std::min(rest.find('\n'), rest.size());
      // Each line has its own reader, so an error ends just that row, and a {table} can't run over
      // several lines.
      LiteralReader in(rest.substr(0, end), configuration);
      rest.remove_prefix(std::min(end + 1, rest.size()));
      if (in.atEnd()) continue;
      if (_columns.empty()) {
        for (std::string_view name; !(name = in.name()).empty();) _columns.push_back(column(name));
        if (!in.atEnd()) problem("the first line holds more than names");
      } else {
        readLine(in);
      }
    }
  }
  void readLine(LiteralReader& in) {
    addRow();
    for (const Column& column : _columns) {
      if (in.atEnd()) return complain("it", "a value for every column");
      // The kind is asked first, so that the minus of a negative number isn't taken for a missing
      // value.
      if (in.kind() != Kind::None || !in.take("-")) readValue(in, column);
      if (in.failed()) return complain(column.name, "a number, a \"text\" or a {table}");
      if (&column == &_columns.front()) switchToJoinedRow();
    }
    if (!in.atEnd()) complain("it", "one value for every column");
    readWaiting();
  }

  Column column(std::string_view name) const {
    // The full name goes first: in vipDengjiCfg, Gongneng_20 is a field of its own, while
    // Gongneng_1 becomes number 1 of the map Gongneng.
    if (const auto* field = _type.record.find(name)) return {name, field, 0};
    // For condition_2 this is 10, just behind the '_', so the nine characters before that name the
    // field. A name of digits alone gives 0, as npos + 1 wraps around.
    std::size_t digits = name.find_last_not_of("0123456789") + 1;
    if (digits < 2 || digits == name.size() || name[digits - 1] != '_') return {name, nullptr, 0};
    const auto* list = _type.record.find(name.substr(0, digits - 1));
    if (!list || !list->readElement) return {name, nullptr, 0};
    return {name, list, std::size_t(std::atoi(name.data() + digits))};
  }
  // Rows mostly name their columns in the same order.
  const Column& columnOf(std::string_view name) {
    for (std::size_t i = 0; i < _columns.size(); ++i) {
      // The search starts behind the column found last, so a row in the usual order needs one
      // comparison for each value. _next may be left over from a longer file; going back to 0
      // covers that.
      _next = _next + 1 < _columns.size() ? _next + 1 : 0;
      if (_columns[_next].name == name) return _columns[_next];
    }
    _next = _columns.size();
    return _columns.emplace_back(column(name));
  }

  void readValue(LiteralReader& in, const Column& column) {
    if (!column.field) return in.skip();
    void* place = _type.record.of(_row, *column.field);
    if (column.number == 0) {
      column.field->read(in, place);
    } else if (!column.field->readElement(in, place, column.number)) {
      // The copy of the reader still stands at the value. If number 3 comes before 1 and 2, it
      // waits here while they go in, and readWaiting() adds it at the end of the row.
      _waiting.push_back({column, in});
      in.skip();
    }
    if (auto wanted = in.takeComplaint(); !wanted.empty()) complain(column.name, wanted);
  }
  // Elements that came before their predecessors. What follows a missing one is left out.
  void readWaiting() {
    if (_waiting.empty()) return;
    std::stable_sort(_waiting.begin(), _waiting.end(), [](const Waiting& a, const Waiting& b) {
      return a.column.number < b.column.number;
    });
    for (auto& [column, value] : _waiting)
      column.field->readElement(value, _type.record.of(_row, *column.field), column.number);
    _waiting.clear();
  }

  void complain(std::string_view column, std::string_view wanted) {
    problem("row " + idOf(_row).shown() + ": " + std::string(column) + " wants " +
            std::string(wanted));
  }

  const detail::RowType& _type;
  const detail::LiteralField& _id;
  std::vector<void*> _rows;
  void* _row = nullptr;
  const std::vector<Row>* _joined = nullptr;
  std::string _file;
  std::vector<std::pair<std::size_t, std::string>> _firstRows;  // with the file that they begin
  std::vector<Column> _columns;
  std::size_t _next = 0;
  std::vector<Waiting> _waiting;
  std::vector<std::string>& _problems;
};

}  // namespace

namespace detail {

void TableRows::refresh() {
  // The sum covers all tables, so a difference need not concern this one; the lines below find
  // out.
  std::uint32_t now = changes + resourcesVersion();
  if (std::exchange(_seen, now) == now) return;
  std::uint32_t source = changeOf(_type.name);
  // Joined tables write into this one's rows, so replacing one of them means reading this table
  // again too.
  for (const auto& [name, into] : joinedTables)
    if (into == _type.name) source = std::max(source, changeOf(name));
  bool moved = resourcesVersion() != _resources;
  // Different, not higher: after a refusal the former text returns with its old, lower number, and
  // its rows must be read again.
  if (source == _source && !moved) return;
  _source = source;
  _resources = resourcesVersion();
  _former.push_back(std::move(_rows));
  if (moved) {
    // Pointers from find() outlive a replacement, but not a change of the resources. One empty
    // list remains, because load() needs _former.back() for duplicates.
    for (const auto& rows : std::exchange(_former, {{}}))
      for (const Row& row : rows) _type.end(row.row);
  }
  load();
}

void TableRows::load() {
  if (++_version == 1) readTables().emplace(_type.name, this);
  _problems.clear();
  RowLoader loader(_type, _problems);
  for (const TextFile& file : filesOf(_type.name)) loader.load(file);
  // Must come before the joins, which search these rows and write into them.
  _rows = loader.rows(_former.back());
  for (const auto& [name, into] : joinedTables) {
    if (into != _type.name) continue;
    for (const TextFile& file : filesOf(name)) loader.join(file, _rows);
  }
}

const void* TableRows::find(const RowId& id) const {
  auto found =
      std::lower_bound(_rows.begin(), _rows.end(), id,
                       [](const Row& row, const RowId& wanted) { return row.id < wanted; });
  return found != _rows.end() && found->id == id ? found->row : nullptr;
}

}  // namespace detail

std::uint32_t replacedVersion(std::string_view name) { return changeOf(name); }

std::optional<std::vector<std::string>> replacedKeys(std::string_view name) {
  const Replacement* replacement = replacementOf(name);
  if (!replacement) return {};
  LiteralReader in(replacement->text, configuration);
  takeOpening(in);
  std::vector<std::string> keys;
  LiteralReader::Entry key;
  // Passing over each value keeps to the keys of the outer table. Keys that are numbers are left
  // out.
  for (in.enter(); in.next(key); in.skip())
    if (key.named) keys.emplace_back(key.name);
  return keys;
}

bool replaceConfig(const std::string& name, std::string text) {
  LiteralReader in(text, configuration);
  takeOpening(in);
  // Only the form is tested, not the columns. Lines under column names, which files may use, are
  // refused here.
  bool good = in.kind() == Kind::Table;
  if (good) in.skip();
  if (!good || !takeEnding(in)) {
    engine::logLine("The new table " + name + " is not well formed; the old one stays");
    return false;
  }
  replacements[name] = {std::move(text), ++changes, resourcesVersion()};
  return true;
}

ReplacedText replacedText(std::string_view name) {
  const Replacement* replacement = replacementOf(name);
  return replacement ? ReplacedText{replacement->text, replacement->change} : ReplacedText();
}

bool replaceCheckedConfig(const std::string& name, std::string text,
                          const std::function<std::vector<std::string>()>& problems) {
  const Replacement* held = replacementOf(name);
  if (held && held->text == text) return true;
  // A copy, as replaceConfig() writes over the entry that `held` points to.
  const auto former = held ? std::optional(*held) : std::nullopt;
  if (!replaceConfig(name, std::move(text))) return false;
  // The new text is already in force, so config<...>() inside problems() gives the new rows.
  std::vector<std::string> found = problems();
  for (auto [table, end] = readTables().equal_range(name); table != end; ++table) {
    table->second->refresh();
    found.insert(found.end(), table->second->problems().begin(), table->second->problems().end());
  }
  if (found.empty()) return true;
  for (const auto& problem : found)
    engine::logLine("The new table " + name + " is refused and the old one stays: " + problem);
  // Without this, refresh() would see the same sum as with the refused text and keep its rows. If
  // the former text had change 3 and the new one 4, `changes` is now 5, the source falls from 4 to
  // 3, and the table is read again.
  ++changes;
  replacements.erase(name);
  if (former) replacements[name] = *former;
  return false;
}

}  // namespace kite
