#pragma once
#include <set>
#include <string>

#include "engine/node.h"
#include "kite/core/item_count.h"

namespace app {

// Looks at each tap of a tour as its player would. Gold and gems are taken only at a price that
// stood on the button or on the screen, and a bright button isn't refused, unless the tour looks
// for the text of the refusal.
class TapWitness {
 public:
  void taps(engine::Node& node, const std::string& screen);  // a finger is about to
  void reads(const std::string& text);                       // the tour has found this
  void looksAway() { _tappedAt = -1e9; }                     // a command may take money
  // What was wrong since the last call. Asked before the next thing is done.
  std::string problem();

 private:
  struct Sight {
    std::string words;            // of the button
    std::set<std::string> signs;  // the icons of the prices on it
    std::string screen;           // all words around it
  };
  void listen();
  void compareMoney();
  void checkPrice(kite::ItemCount taken);

  engine::Owner _owner;
  Sight _tapped, _before;  // the button, and the one that led to it
  double _tappedAt = 0;
  const void* _game = nullptr;  // whose player taps
  std::int64_t _gold = 0, _gems = 0;
  bool _isBright = false;
  std::string _refusal, _problem;
};

}  // namespace app
