#pragma once
#include <cmath>
#include <cstring>

#include "kite/core/fields.h"
#include "kite/core/number.h"
#include "kite/data/heard_later.h"
#include "kite/data/wire.h"

// How the fields of a struct travel; wire.h says which files need this.
namespace kite::detail {

template <class T>
constexpr bool isLocal = false;
template <class T>
constexpr bool isLocal<Local<T>> = true;

// What a number travels as: 8 bits as 16, 64 bits as a double.
template <class T>
using Travels = std::conditional_t<
    sizeof(T) == 8, double,
    std::conditional_t<sizeof(T) != 1, T,
                       std::conditional_t<std::is_signed_v<T>, std::int16_t, std::uint16_t>>>;

// The bytes that a field takes. A list too long for its 16-bit count makes any message too large.
template <class T>
std::size_t width(const T& field) {
  if constexpr (std::is_arithmetic_v<T>) {
    static_assert(!std::is_same_v<T, float>, "the wire has no form for float: use double");
    return sizeof(Travels<T>);
  } else if constexpr (std::is_enum_v<T>) {
    return width(std::underlying_type_t<T>());
  } else if constexpr (std::is_same_v<T, std::string>) {
    return 4 + field.size();
  } else if constexpr (isList<T>) {
    std::size_t sum = field.size() > 65535 ? largestFrame + 1 : 2;
    for (const auto& entry : field) sum += width(entry);
    return sum;
  } else if constexpr (std::is_same_v<T, Countdown>) {
    return 8;
  } else if constexpr (isLocal<T>) {
    return 0;
  } else {
    return withFields(field, [](const auto&... fields) { return (width(fields) + ... + 0); });
  }
}

template <class T>
char* writeNumber(char* at, T value) {
  std::memcpy(at, &value, sizeof value);
  return at + sizeof value;
}

// Writes where there is room for the width, and answers where it ended.
template <class T>
char* writeField(char* at, const T& field) {
  if constexpr (std::is_arithmetic_v<T>) {
    return writeNumber(at, Travels<T>(field));
  } else if constexpr (std::is_enum_v<T>) {
    return writeField(at, std::underlying_type_t<T>(field));
  } else if constexpr (std::is_same_v<T, std::string>) {
    return std::copy(field.begin(), field.end(), writeNumber(at, std::uint32_t(field.size())));
  } else if constexpr (isList<T>) {
    at = writeNumber(at, std::uint16_t(field.size()));
    for (const auto& entry : field) at = writeField(at, entry);
    return at;
  } else if constexpr (std::is_same_v<T, Countdown>) {
    return writeNumber(at, std::ceil(HeardLater::left(field)));
  } else if constexpr (isLocal<T>) {
    return at;
  } else {
    return withFields(field, [at](const auto&... fields) mutable {
      ((at = writeField(at, fields)), ...);
      return at;
    });
  }
}

// The fewest bytes that a value takes, to test a list's announced length.
template <class T>
constexpr std::size_t leastWidth() {
  if constexpr (std::is_arithmetic_v<T>) {
    return sizeof(Travels<T>);
  } else if constexpr (std::is_enum_v<T>) {
    return leastWidth<std::underlying_type_t<T>>();
  } else if constexpr (std::is_same_v<T, std::string>) {
    return 4;
  } else if constexpr (isList<T>) {
    return 2;
  } else if constexpr (std::is_same_v<T, Countdown>) {
    return 8;
  } else if constexpr (isLocal<T>) {
    return 0;
  } else {
    return withFields(room<T>.value, [](auto&... fields) {
      return (leastWidth<std::remove_cvref_t<decltype(fields)>>() + ... + 0);
    });
  }
}

// Large whole numbers travel as doubles, which are exact up to 2^53. Nothing beyond gets in,
// whatever a server sends, so that a sum or a time made of such fields fits its type.
template <class T>
T wholeNumber(double sent) {
  constexpr double most = 9007199254740992;
  return fitted<T>(std::clamp(sent, -most, most));
}

template <class T>
void readField(ByteBuffer& in, T& field) {
  if constexpr (std::is_arithmetic_v<T>) {
    auto value = in.read<Travels<T>>();
    if constexpr (sizeof(T) == 8 && !std::is_same_v<T, double>) {
      field = wholeNumber<T>(value);
    } else {
      field = T(value);
    }
  } else if constexpr (std::is_enum_v<T>) {
    std::underlying_type_t<T> value = 0;
    readField(in, value);
    field = T(value);
  } else if constexpr (std::is_same_v<T, std::string>) {
    in.readString(field);
  } else if constexpr (isList<T>) {
    field.clear();
    field.resize(in.readCount(leastWidth<typename T::value_type>()));
    for (auto& entry : field) readField(in, entry);
  } else if constexpr (std::is_same_v<T, Countdown>) {
    field = {wholeNumber<std::int64_t>(in.readInt64())};
  } else if constexpr (!isLocal<T>) {
    withFields(field, [&](auto&... fields) { (readField(in, fields), ...); });
  }
}

// Fields that are missing at the end keep their values: an older server may send fewer.
template <class T>
void readRest(ByteBuffer& in, T& field) {
  if (in.getAvailable() <= 0) return;
  if constexpr (Record<T> && !std::is_same_v<T, Countdown> && !isLocal<T>) {
    withFields(field, [&](auto&... fields) { (readRest(in, fields), ...); });
  } else {
    readField(in, field);
  }
}

// What a message does with a field of some type. There are many more messages than types of fields,
// so messages get a table each and no code, or they would take minutes to compile.
struct FieldType {
  std::size_t (*width)(const void* field);
  char* (*write)(char* at, const void* field);
  void (*read)(ByteBuffer& in, void* field);
};
template <class T>
constexpr FieldType fieldType = {
    [](const void* field) { return width(*static_cast<const T*>(field)); },
    [](char* at, const void* field) { return writeField(at, *static_cast<const T*>(field)); },
    [](ByteBuffer& in, void* field) { readRest(in, *static_cast<T*>(field)); },
};

template <class T>
constexpr auto members = withFields(room<T>.value, [](auto&... fields) {
  return std::array<Member, sizeof...(fields)>{
      {{&fields, &fieldType<std::remove_cvref_t<decltype(fields)>>}...}};
});
template <class T>
const Layout& LayoutOf<T>::get() {
  static constexpr Layout layout = {typeName<T>(), opcodeOf<T>(), &room<T>.value, members<T>.data(),
                                    members<T>.size()};
  return layout;
}

}  // namespace kite::detail
