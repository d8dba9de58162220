/*
 * Hands the members of an aggregate to a callable as separate arguments and returns what that
 * returns. The caller picks `Bind<count>` by the exact number of members. Macros write the forms:
 * singly for 1 to 9, by tens for 10 to 119, and 120 on its own.
 */
#pragma once
#include <cstddef>

// Structured bindings need the exact number of members, so there is one form for each number up to
// 120. The macros end with this file; reflect.h is what everybody includes.
namespace kite::detail {

// Has no body, so naming `call` for a count above 120 doesn't compile.
template <std::size_t count>
struct Bind;  // an aggregate with more members than this file has forms for

// A structured binding can't have an empty list of names, so this form leaves the object alone.
template <>
struct Bind<0> {
  static constexpr decltype(auto) call(auto&, auto&& use) { return use(); }
};

// `auto&` makes the names refer to the object's own members, so `use` gets no copies.
#define BIND(count, ...)                                             \
  template <>                                                        \
  struct Bind<count> {                                               \
    static constexpr decltype(auto) call(auto& object, auto&& use) { \
      auto& [__VA_ARGS__] = object;                                  \
      return use(__VA_ARGS__);                                       \
    }                                                                \
  };
// `BIND_TEN(2, UP_TO_20)` starts from twenty names, a0 to b9; `tens##3` gives 23, and a, b, c are
// added.
#define BIND_TEN(tens, ...)                          \
  BIND(tens##0, __VA_ARGS__)                         \
  BIND(tens##1, __VA_ARGS__, a)                      \
  BIND(tens##2, __VA_ARGS__, a, b)                   \
  BIND(tens##3, __VA_ARGS__, a, b, c)                \
  BIND(tens##4, __VA_ARGS__, a, b, c, d)             \
  BIND(tens##5, __VA_ARGS__, a, b, c, d, e)          \
  BIND(tens##6, __VA_ARGS__, a, b, c, d, e, f)       \
  BIND(tens##7, __VA_ARGS__, a, b, c, d, e, f, g)    \
  BIND(tens##8, __VA_ARGS__, a, b, c, d, e, f, g, h) \
  BIND(tens##9, __VA_ARGS__, a, b, c, d, e, f, g, h, i)
#define TEN(t) t##0, t##1, t##2, t##3, t##4, t##5, t##6, t##7, t##8, t##9
// Each step brings a new letter, as names in one binding must differ; the digits keep them apart
// from the plain a to i.
#define UP_TO_10 TEN(a)
#define UP_TO_20 UP_TO_10, TEN(b)
#define UP_TO_30 UP_TO_20, TEN(c)
#define UP_TO_40 UP_TO_30, TEN(d)
#define UP_TO_50 UP_TO_40, TEN(e)
#define UP_TO_60 UP_TO_50, TEN(f)
#define UP_TO_70 UP_TO_60, TEN(g)
#define UP_TO_80 UP_TO_70, TEN(h)
#define UP_TO_90 UP_TO_80, TEN(i)
#define UP_TO_100 UP_TO_90, TEN(j)
#define UP_TO_110 UP_TO_100, TEN(k)
#define UP_TO_120 UP_TO_110, TEN(l)

// clang-format off
BIND(1, a)
BIND(2, a, b)
BIND(3, a, b, c)
BIND(4, a, b, c, d)
BIND(5, a, b, c, d, e)
BIND(6, a, b, c, d, e, f)
BIND(7, a, b, c, d, e, f, g)
BIND(8, a, b, c, d, e, f, g, h)
BIND(9, a, b, c, d, e, f, g, h, i)
BIND_TEN(1, UP_TO_10)
BIND_TEN(2, UP_TO_20)
BIND_TEN(3, UP_TO_30)
BIND_TEN(4, UP_TO_40)
BIND_TEN(5, UP_TO_50)
BIND_TEN(6, UP_TO_60)
BIND_TEN(7, UP_TO_70)
BIND_TEN(8, UP_TO_80)
BIND_TEN(9, UP_TO_90)
BIND_TEN(10, UP_TO_100)
BIND_TEN(11, UP_TO_110)
BIND(120, UP_TO_120)
// clang-format on

#undef BIND
#undef BIND_TEN
#undef TEN
#undef UP_TO_10
#undef UP_TO_20
#undef UP_TO_30
#undef UP_TO_40
#undef UP_TO_50
#undef UP_TO_60
#undef UP_TO_70
#undef UP_TO_80
#undef UP_TO_90
#undef UP_TO_100
#undef UP_TO_110
#undef UP_TO_120

}  // namespace kite::detail
