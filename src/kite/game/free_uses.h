#pragma once

namespace kite {

// Counts what is left of free draws and the like: the server's counter, less those that were sent
// since it came. The answer to a draw often brings no new counter.
class FreeUses {
 public:
  void counted(int left) { *this = {left, 0}; }
  // The server refused a request, so whatever was sent is not used up.
  void refused() { _sent = 0; }
  int left() const { return _left - _sent; }
  bool isPending() const { return _sent > 0; }
  // Whether the next one is free; it then counts as sent.
  bool take() { return left() > 0 && ++_sent; }

  FreeUses() = default;

 private:
  FreeUses(int left, int sent) : _left(left), _sent(sent) {}
  int _left = 0, _sent = 0;
};

}  // namespace kite
