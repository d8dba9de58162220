#pragma once
#include <map>
#include <string_view>

#include "kite/game/answers.h"
#include "kite/game/base_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"

namespace kite {

// Knows since when each window is open, and when the player last turned to something else.
class Visits final : public BaseManager {
 public:
  // Runs `open` if the player has turned to nothing else since this moment.
  template <class Open>
  void lookAt(double wantedAt, Open open) {
    const double turnedAt = *_turnedAt;
    if (wantedAt < turnedAt) return;
    open();
    *_turnedAt = turnedAt;  // the player may have asked for more
  }
  // The player has turned to something else within a window, such as the next order.
  void turn() { *_turnedAt = getTimerS(); }
  // Closes the window if it was open at this moment, not one that was opened later.
  void close(std::string_view moduleName, double openAt) const;

 private:
  void registerAll() override;
  Lasting<std::map<std::string_view, double>> _openSince{this};
  Lasting<double> _turnedAt{this};
};

// Steps for managers whose answer opens what the player wanted to look at, or ends a window:
//   on<FightReportRsp>(ifStillWanted([](auto& replay) { open(FightMod{replay.data}); }));
//   on<PlayerReportRsp>(tip("friend_1054"), closes<InformMod>());
// The first goes on only if the player has neither opened nor closed a window since asking, nor
// turned to something else within one.
// Results, such as a new officer, need no such step. The second spares a window that was opened
// after the request; closesPopup(name) does the same for pop-ups.
template <class... Then>
auto ifStillWanted(Then... steps) {
  return [... steps = std::move(steps)](auto& answer) mutable {
    the<Visits>().lookAt(the<Answers>().askedAt(answer), [&] { (callWith(steps, answer), ...); });
  };
}
template <class... Mods>
auto closes() {
  return [](auto& answer) {
    (the<Visits>().close(typeName<Mods>(), the<Answers>().askedAt(answer)), ...);
  };
}

inline auto closesPopup(std::string name) {
  return [name = std::move(name)](auto& answer) {
    the<Popups>().close(name, the<Answers>().askedAt(answer));
  };
}

// A step for results that a window shows in its own way, such as drawn cards. It goes on only if
// that window is closed, so that the player is told all the same:
//   on<GeneralDrawRsp>(unlessOpen<CommanderListMod>(received()));
template <class Mod, class... Then>
auto unlessOpen(Then... steps) {
  return [... steps = std::move(steps)](auto& answer) mutable {
    if (!isOpen<Mod>()) (callWith(steps, answer), ...);
  };
}

}  // namespace kite
