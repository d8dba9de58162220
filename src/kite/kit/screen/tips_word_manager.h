#pragma once
#include <deque>
#include <string>

#include "engine/node.h"
#include "kite/game/game.h"
#include "kite/kit/text/lang.h"

namespace kite {

// Floats short tips over everything else, always at the same height: just below the tabs of a page,
// far from the main buttons of pages and dialogs alike. Tips stay a moment and go by themselves;
// they take color codes and no touches. Each moves those before it down, and the oldest gives way
// to a fourth. They end with the login.
class TipsWordManager {
 public:
  TipsWordManager();
  ~TipsWordManager();

  // The text of a key, or the text itself if it is none.
  template <class... Args>
  void showKey(std::string_view keyOrText, const Args&... args) {
    showWord(getLang(keyOrText, args...));
  }
  template <class... Args>
  void showKeyWithTime(std::string_view keyOrText, double seconds, const Args&... args) {
    showWord(getLang(keyOrText, args...), seconds);
  }
  void showWord(const std::string& text, double seconds = 1.6);
  // A tip in large brass letters, for celebrations.
  template <class... Args>
  void showKeyWithBg(std::string_view keyOrText, const Args&... args) {
    showGreat(getLang(keyOrText, args...));
  }
  // Counts up to the new power, in the place of the last gain. A loss shows nothing.
  void showPowerUp(std::int64_t before, std::int64_t now);
  // Any plate that removes itself, in the place of a former one of its name.
  void show(const std::string& name, engine::NodeRef tip);
  void remove(std::string_view name);  // before its time
  void clear();

 private:
  void showGreat(const std::string& text);
  void next();

  engine::Owner _owner;
  const engine::NodeRef _place;
  std::deque<engine::NodeRef> _waiting;
  std::int64_t _powerBefore = 0;  // where the last gain began
};

// The text of a key, or the text itself if it is none: showTip("common_needLevel", 20).
template <class... Args>
void showTip(std::string_view keyOrText, const Args&... args) {
  the<TipsWordManager>().showKey(keyOrText, args...);
}

// A step of a message's line (Steps): on<BuildSpeedUpRsp>(tip("build_speed")).
inline auto tip(std::string key) {
  return [key = std::move(key)] { showTip(key); };
}

}  // namespace kite
