#pragma once
#include <utility>
#include <vector>

#include "kite/game/keyed_list.h"

namespace kite {

// What a manager does with a message, as parts of one line:
// on<BagInfoRsp>(replace(_session->items, &BagInfoRsp::list), tip("bag_full")). Lists and slots
// belong to the manager and live as long as it.
class Steps {
 protected:
  // Stores the whole message.
  template <class Slot>
  static auto keep(Slot& slot) {
    return [&slot](auto& message) { slot = message; };
  }
  // Stores one field of the message.
  template <class Slot, class Message, class Field>
  static auto set(Slot& slot, Field Message::* field) {
    return [&slot, field](Message& message) { slot = message.*field; };
  }

  // Rows of a KeyedList: the field holds a list of them, or a single one.
  template <class Row, class Key, class Message, class Field>
  static auto replace(KeyedList<Row, Key>& list, Field Message::* rows) {
    return [&list, rows](Message& message) { list.replace(listOf<Row>(message.*rows)); };
  }
  template <class Row, class Key, class Message, class Field>
  static auto merge(KeyedList<Row, Key>& list, Field Message::* rows) {
    return [&list, rows](Message& message) { list.merge(listOf<Row>(message.*rows)); };
  }
  template <class Row, class Key, class Message, class Field>
  static auto apply(KeyedList<Row, Key>& list, Field Message::* rows) {
    return [&list, rows](Message& message) { list.apply(listOf<Row>(message.*rows)); };
  }
  // change(row, message), for the row that the message names; an unknown one changes nothing.
  template <class Row, class Key, class Message, class Id, class Change>
  static auto patch(KeyedList<Row, Key>& list, Id Message::* id, Change change) {
    return [&list, id, change](Message& message) {
      if (Row* row = list.find(Key(message.*id))) change(*row, message);
    };
  }

  // Adds an id to a set or removes it. erase() also removes a row from a KeyedList.
  template <class Set, class Message, class Id>
  static auto insert(Set& ids, Id Message::* id) {
    return [&ids, id](Message& message) { ids.insert(message.*id); };
  }
  template <class Set, class Message, class Id>
  static auto erase(Set& ids, Id Message::* id) {
    return [&ids, id](Message& message) { ids.erase(message.*id); };
  }

  // Runs the following steps only if the result field is 1, which means success.
  template <class Message, class Result, class... Then>
  static auto ifOk(Result Message::* result, Then... steps) {
    return [result, ... steps = std::move(steps)](Message& message) mutable {
      if (message.*result == Result(1)) (callWith(steps, message), ...);
    };
  }

 private:
  template <class Row>
  static std::vector<Row> listOf(const std::vector<Row>& rows) {
    return rows;
  }
  template <class Row>
  static std::vector<Row> listOf(const Row& row) {
    return {row};
  }
};

}  // namespace kite
