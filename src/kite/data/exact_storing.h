#pragma once

namespace kite {

// While one of these lives, storedText and readStored keep every digit of a number and the double
// quotes of a text. Such a text is written with its length in bytes: #5:a "b"
// A record is then read only from fields with names, so that a former list isn't taken for one.
class ExactStoring {
 public:
  ExactStoring() { ++_alive; }
  ~ExactStoring() { --_alive; }
  ExactStoring(const ExactStoring&) = delete;

  static bool isOn() { return _alive > 0; }

 private:
  static inline int _alive = 0;
};

}  // namespace kite
