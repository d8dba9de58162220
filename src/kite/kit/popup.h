#pragma once
#include <map>
#include <string>

#include "kite/game/base_manager.h"
#include "kite/kit/layer_manager.h"

namespace kite {

enum class Close : std::uint8_t { OutsideTap, ByButton };

// What opens above all windows and is no module of its own. There is one of a name at a time; a new
// one replaces it. It goes with its owner, with the back key, and at a new login.
class Popups final : public BaseManager {
 public:
  void open(const engine::Owner& owner, std::string name, engine::NodeRef content, Close close,
            LAYER layer = ALERT_LAYER);
  void close(std::string_view name);
  bool isOpen(std::string_view name) const { return _open->contains(name); }

 private:
  struct Popup {
    Popup(std::weak_ptr<char> life, engine::NodeRef ground)
        : owner(std::move(life)), root(std::move(ground)) {}
    ~Popup() { root->remove(); }
    std::weak_ptr<char> owner;
    engine::NodeRef root;
  };
  using ByName = std::map<std::string, std::shared_ptr<Popup>, std::less<>>;

  void registerAll() override;
  PerLogin<ByName> _open{this};
};

inline void popup(const engine::Owner& owner, std::string name, engine::NodeRef content,
                  Close close = Close::OutsideTap) {
  the<Popups>().open(owner, std::move(name), std::move(content), close);
}
inline void closePopup(std::string_view name) { the<Popups>().close(name); }

}  // namespace kite
