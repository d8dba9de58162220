#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "kite/core/bind.h"

// Reads plain structs: how many fields they have, their names, and each field in turn. Nothing is
// declared for it; a struct only has to be an aggregate without base class or arrays, and of at
// most 120 fields.
namespace kite {
namespace detail {

// Stands for a value of any type while fields are counted.
struct Anything {
  template <class T>
  operator T() const noexcept;
};

template <class T, std::size_t... index>
constexpr bool takes(std::index_sequence<index...>) {
  return requires { T{(void(index), Anything{})...}; };
}

// An aggregate takes as many values as it has fields, or fewer. Looks between low, which it takes,
// and high, first widening the range.
template <class T, std::size_t low, std::size_t high, bool widen>
constexpr std::size_t count() {
  constexpr std::size_t middle = widen ? high : (low + high) / 2;
  if constexpr (high > 200 || (!widen && high - low == 1)) {
    return low;
  } else if constexpr (takes<T>(std::make_index_sequence<middle>())) {
    constexpr std::size_t end = widen ? 2 * high : high;
    return count<T, middle, end, widen>();
  } else {
    return count<T, low, middle, false>();
  }
}

template <class T>
constexpr bool isList = false;
template <class T>
constexpr bool isList<std::vector<T>> = true;

// Room for a T that is never made: its fields only lend their addresses, and these their names.
template <class T>
union Room {
  char none = 0;
  T value;
  constexpr Room() {}
  constexpr ~Room() {}
};
#ifdef __clang__  // finds a Room with a std::map not constant enough
template <class T>
[[clang::no_destroy]] inline const Room<T> room;
constexpr std::string_view behindField = "}";  // {&room.value.field}
#else
template <class T>
constexpr Room<T> room;
constexpr std::string_view behindField = "))";  // (& room<Name>.Room<Name>::value.Name::field))
#endif

struct Address {
  const void* of;
};
template <Address... fields>
constexpr auto spelled() {
  return std::string_view(__PRETTY_FUNCTION__);
}
template <class T>
constexpr auto spelled() {
  return std::string_view(__PRETTY_FUNCTION__);
}

}  // namespace detail

template <class T>
constexpr std::size_t fieldCount = detail::count<std::remove_cv_t<T>, 0, 6, true>();

// Calls use(field...) with all fields at once.
template <class T>
constexpr decltype(auto) withFields(T& object, auto&& use) {
  return detail::Bind<fieldCount<std::remove_cv_t<T>>>::call(object, use);
}

// "BagUseItemReq", without its namespace.
template <class T>
constexpr std::string_view typeName() {
  constexpr std::size_t start = detail::spelled<int>().find("T = int") + 4;
  std::string_view name = detail::spelled<std::remove_cv_t<T>>();  // "... T = kite::Name]"
  std::size_t end = start, begin = start;
  for (; name[end] != '<' && name[end] != ']'; ++end)
    if (name[end] == ':') begin = end + 1;
  return name.substr(begin, end - begin);
}

// The code of a message on the wire: 32-bit FNV-1a of its type's name.
constexpr std::uint32_t opcodeOf(std::string_view message) {
  std::uint32_t hash = 2166136261u;
  for (char c : message) hash = (hash ^ std::uint8_t(c)) * 16777619u;
  return hash;
}
template <class T>
constexpr std::uint32_t opcodeOf() {
  return opcodeOf(typeName<T>());
}

namespace detail {
template <class T>
constexpr auto addresses = withFields(room<T>.value, [](auto&... fields) {
  return std::array<Address, sizeof...(fields)>{{{&fields}...}};
});
}  // namespace detail

template <class T>
constexpr auto fieldNames = [] {
  std::array<std::string_view, fieldCount<T>> names;
  if constexpr (fieldCount<T> != 0) {
    auto text = []<std::size_t... index>(std::index_sequence<index...>) {
      return detail::spelled<detail::addresses<T>[index]...>();
    }(std::make_index_sequence<names.size()>());
    // Only two names are searched for, since the others follow at the same distance. Searching the
    // whole text would make compiling slow.
    std::size_t end = 0, distance = 0;
    for (std::size_t i = 0; i < names.size(); ++i) {
      std::size_t start = end + distance;
      if (i < 2) {
        std::size_t next = text.find(detail::behindField, text.find('&', end));
        start = text.find_last_of(":.", next) + 1;
        distance = start - end;
      }
      for (end = start; text[end] != detail::behindField[0];) ++end;
      names[i] = text.substr(start, end - start);
    }
  }
  return names;
}();

// Calls use(name, field) for each field in order.
template <class T>
constexpr void forEachField(T& object, auto&& use) {
  withFields(object, [&](auto&... field) {
    [[maybe_unused]] const std::string_view* name = fieldNames<std::remove_cv_t<T>>.data();
    (use(*name++, field), ...);
  });
}

template <class T>
concept Record = std::is_aggregate_v<T> && std::is_class_v<T>;

// Field by field, for structs that declare no comparison.
template <class T>
bool sameFields(const T& a, const T& b) {
  if constexpr (requires { a.begin(); }) {
    if (a.size() != b.size()) return false;
    for (auto left = a.begin(), right = b.begin(); left != a.end(); ++left, ++right)
      if (!sameFields(*left, *right)) return false;
    return true;
  } else if constexpr (requires { typename T::first_type; }) {  // an entry of a map
    return sameFields(a.first, b.first) && sameFields(a.second, b.second);
  } else if constexpr (requires { a == b; }) {
    return a == b;
  } else {
    return withFields(a, [&](auto&... left) {
      return withFields(b, [&](auto&... right) { return (sameFields(left, right) && ...); });
    });
  }
}

// One line such as `KeyInt32{key=1, value=7}`, for the messages of tests.
template <class T>
std::string describe(const T& value) {
  if constexpr (std::is_same_v<T, bool>) {
    return value ? "true" : "false";
  } else if constexpr (std::is_enum_v<T>) {
    return std::to_string(std::int64_t(value));
  } else if constexpr (std::is_arithmetic_v<T>) {
    return std::to_string(value);
  } else if constexpr (std::is_convertible_v<T, std::string_view>) {
    return '"' + std::string(std::string_view(value)) + '"';
  } else {
    std::string text;
    if constexpr (requires { value.begin(); }) {
      for (const auto& entry : value) text += (text.empty() ? "" : ", ") + describe(entry);
      return '[' + text + ']';
    } else {
      forEachField(value, [&](std::string_view name, const auto& field) {
        text += (text.empty() ? "" : ", ") + std::string(name) + '=' + describe(field);
      });
      return std::string(typeName<T>()) + '{' + text + '}';
    }
  }
}

}  // namespace kite
