/*
 * Holds all records of one kind in memory and lets a round of changes be kept or undone. Stored
 * text waits until open() supplies the type that can parse it. Before a record is changed, put or
 * erased, note() saves its original; keep() then writes out the noted ids, and undo() restores
 * them.
 */
#include "server/records.h"

#include "engine/log.h"
#include "kite/message/error.h"
#include "server/world.h"

namespace server::detail {

void RecordTable::open(const PartType& type) {
  // Opening again with the same type is harmless; a second type of the same name is an error.
  if (_type == &type) return;
  if (_type) throw std::logic_error("two kinds of records are called " + std::string(type.name));
  _type = &type;
  for (auto& [id, text] : _stored) {
    auto& record = _records[id];
    const auto parsed = type.parsed(text);
    record = parsed.part;
    if (parsed.isWhole) continue;
    // Others refer to it by its id, which the damage may have cost.
    const std::string number = std::to_string(id);
    kite::LiteralReader in(number, kite::LiteralReader::Form::Stored);
    if (const auto* field = type.fields->find("id"))
      field->read(in, type.fields->of(record.get(), *field));
    engine::logLine("The saved " + std::string(type.name) + " " + number +
                    " is damaged; what was saved is kept beside it");
    _unread[id] = std::move(text);
    noteDamage();
  }
  _stored.clear();
}

const void* RecordTable::find(std::int64_t id) const {
  const auto found = _records.find(id);
  return found == _records.end() ? nullptr : found->second.get();
}

const void* RecordTable::at(std::int64_t id) const {
  const void* record = find(id);
  if (!record) refuse(kite::Code::Impossible);
  return record;
}

void RecordTable::note(std::int64_t id) {
  // Only the first note counts, since a later copy would already contain changes. A null original
  // means that the record did not exist.
  if (_originals.contains(id)) return;
  const void* record = find(id);
  _originals[id] = record ? _type->copied(record) : nullptr;
}

void* RecordTable::change(std::int64_t id) {
  at(id);
  note(id);
  return _records[id].get();
}

void* RecordTable::put(std::int64_t id) {
  note(id);
  auto& record = _records[id];
  if (!record) record = _type->parsed({}).part;
  _lastId = std::max(_lastId, id);
  return record.get();
}

void RecordTable::erase(std::int64_t id) {
  if (!find(id)) return;
  note(id);
  // The record is moved aside rather than destroyed, so pointers to it stay valid until keep() or
  // undo().
  _erased.push_back(_records.extract(id).mapped());
}

void RecordTable::keep(Rows* rows) {
  if (rows && !_originals.empty()) {
    const std::string name(_type->name);
    for (const auto& [id, original] : _originals) {
      // A record that is gone by now is written as an empty value under its key.
      const void* record = find(id);
      const std::string key = "record/" + name + "/" + std::to_string(id);
      (*rows)[key] = record ? std::optional(_type->text(record)) : std::nullopt;
      if (auto unread = _unread.extract(id)) keepUnread(*rows, key, std::move(unread.mapped()));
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
      // It was created in this round, so undoing removes it.
      _records.erase(id);
    }
  }
  // Ids given out in this round become free again.
  _lastId = _keptLastId;
  _originals.clear();
  _erased.clear();
}

}  // namespace server::detail
