#pragma once
#include <map>
#include <string>

#include "kite/core/clock.h"
#include "kite/game/base_manager.h"
#include "kite/kit/screen/layer_manager.h"

namespace kite {

// What closes a pop-up besides its own buttons. The back key closes all but those that wait for an
// answer; these also stay when the player comes to another login.
enum class Close : std::uint8_t { OutsideTap, ByButton, ByAnswer };

struct PopupPlace {
  LAYER layer = ALERT_LAYER;
  int order = 0;
};

// Pop-ups open above all windows and are not modules. A new one replaces the one of the same name.
// Each closes when its owner is gone, and at a new login.
class Popups final : public BaseManager {
 public:
  void open(const engine::Owner& owner, std::string name, engine::NodeRef content, Close close,
            PopupPlace place = {});
  void close(std::string_view name);
  // Closes it if it was open at this moment, not one that was opened later.
  void close(std::string_view name, double openAt);
  void closeAll(const engine::Owner& owner);
  bool isOpen(std::string_view name) const { return _open->contains(name); }
  bool isAnyOpen() const { return !_open->empty(); }
  const engine::Node* find(std::string_view node) const;  // in any of them

 private:
  struct Popup {
    Popup(std::weak_ptr<char> ownerLife, std::weak_ptr<char> loginLife, engine::NodeRef ground)
        : owner(std::move(ownerLife)), login(std::move(loginLife)), root(std::move(ground)) {}
    ~Popup() { root->remove(); }
    std::weak_ptr<char> owner, login;
    engine::NodeRef root;
    double openSince = getTimerS();
  };
  using ByName = std::map<std::string, std::shared_ptr<Popup>, std::less<>>;

  void registerAll() override;
  Lasting<ByName> _open{this};
};

inline void popup(const engine::Owner& owner, std::string name, engine::NodeRef content,
                  Close close = Close::OutsideTap) {
  the<Popups>().open(owner, std::move(name), std::move(content), close);
}
inline void closePopup(std::string_view name) { the<Popups>().close(name); }

}  // namespace kite
