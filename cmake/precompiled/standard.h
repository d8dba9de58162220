// Precompiled for every source file: cheap or ubiquitous standard headers only.
#pragma once
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <variant>
#include <vector>

// Never called. What these functions use is compiled once, with this header, and not in each file.
namespace precompiled {

// Generates nothing until standard or kit names it with a type. That type needs a default value
// and has to be copyable.
template <class T>
void list(std::vector<T> a = {}, std::vector<T> b = {}, T one = {}) {
  a = b;
  a = std::vector<T>(b);
  a = std::vector<T>{one};
  // Parentheses matter: this is the constructor that takes a size, while braces would make a list
  // of one number where T is a number.
  a = std::vector<T>(2);
  a = {one};
  a.push_back(one);
  // Later lines use one after it was moved from. Only the types count here, since nothing of this
  // runs.
  a.push_back(std::move(one));
  a.emplace_back();
  a.insert(a.end(), b.begin(), b.end());
  a.resize(1);
  a.reserve(1);
  a.clear();
  if (!a.empty() && a.size() > 1) b = {a[0], a.front(), a.back(), a.at(0)};
  for (auto& entry : a) one = entry;
  // The loop over a constant vector uses other iterators than the one above.
  for (auto& entry : std::as_const(a)) one = entry;
}

template <class Key, class T>
void map(std::map<Key, T> a = {}, std::map<Key, T> b = {}, Key key = {}) {
  a = b;
  a = std::map<Key, T>(b);
  // Uses both forms of the operator, for a named key and for a temporary one.
  a[key] = a[Key()];
  a.erase(key);
  a.clear();
  if (a.contains(key) && a.find(key) != a.end()) a.at(key);
  for (auto& entry : a) key = entry.first;
  for (auto& entry : std::as_const(a)) key = entry.first;
}

// No template, so its body is compiled along with the header, and the calls at its end decide for
// which types list and map are generated. A type that many files keep in a vector or map can be
// added there.
inline void standard(std::string a, std::string_view view, std::function<void()> call,
                     std::set<int> set) {
  // Each + picks another overload: strings, literals and single characters, named or temporary, on
  // either side.
  a = a + "x" + a + 'c' + std::string(view) + ("x" + a) + ("x" + std::string(a));
  a = a + (a + a);
  a = view;
  a = "x";
  a += a;
  a += "x";
  a += view;
  if (a == "x" || a == view || a == a.substr(1) || a < a.substr(1) || view == "x") call();
  call = std::function<void()>(call);
  set.insert(1);
  set.erase(1);
  if (set.contains(1)) set = {};
  list<int>();
  list<std::int64_t>();
  list<double>();
  list<std::string>();
  list<std::vector<int>>();
  map<int, int>();
  map<int, std::int64_t>();
  map<int, double>();
  map<std::int64_t, std::size_t>();
}

}  // namespace precompiled
