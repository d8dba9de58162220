#include "server/records.h"

namespace server::detail {

void RecordTable::open(const PartType& type) {
  if (_type == &type) return;
  if (_type) throw std::logic_error("two kinds of records are called " + std::string(type.name));
  _type = &type;
  for (const auto& [id, text] : _stored) _records[id] = type.parsed(text);
  _stored.clear();
}

const void* RecordTable::find(std::int64_t id) const {
  const auto found = _records.find(id);
  return found == _records.end() ? nullptr : found->second.get();
}

void RecordTable::note(std::int64_t id) {
  if (_originals.contains(id)) return;
  const void* record = find(id);
  _originals[id] = record ? _type->copied(record) : nullptr;
}

void* RecordTable::change(std::int64_t id) {
  note(id);
  return _records.at(id).get();
}

void* RecordTable::put(std::int64_t id) {
  note(id);
  auto& record = _records[id];
  if (!record) record = _type->parsed({});
  _lastId = std::max(_lastId, id);
  return record.get();
}

void RecordTable::erase(std::int64_t id) {
  if (!find(id)) return;
  note(id);
  _erased.push_back(_records.extract(id).mapped());
}

void RecordTable::keep(Rows* rows) {
  if (rows && !_originals.empty()) {
    const std::string name(_type->name);
    for (const auto& [id, original] : _originals) {
      const void* record = find(id);
      (*rows)["record/" + name + "/" + std::to_string(id)] =
          record ? std::optional(_type->text(record)) : std::nullopt;
    }
    (*rows)["last/" + name] = std::to_string(_lastId);
  }
  _keptLastId = _lastId;
  _originals.clear();
  _erased.clear();
}

void RecordTable::undo() {
  for (auto& [id, original] : _originals) {
    if (original) {
      _records[id] = std::move(original);
    } else {
      _records.erase(id);
    }
  }
  _lastId = _keptLastId;
  _originals.clear();
  _erased.clear();
}

}  // namespace server::detail
