#pragma once
#include <cstdlib>
#include <string>

// What the shell sets for another play of a test than the usual one, such as DAYS=40 or a folder
// for PICTURES.
inline std::string given(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}
inline int given(const char* name, int otherwise) {
  const auto value = given(name);
  return value.empty() ? otherwise : std::atoi(value.c_str());
}
