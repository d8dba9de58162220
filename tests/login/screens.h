#pragma once
#include "kite/event/login/login.h"
#include "kite/event/main/main.h"
#include "stand_in.h"

namespace kite {

// The screens of the road that do not exist yet show their names.
inline void standInForScreens() {
  const auto standIn = [](auto... mods) {
    const auto one = [](auto mod) {
      using Mod = decltype(mod);
      if (!moduleTable().contains(typeName<Mod>())) ModuleRow<StandIn<Mod>, Mod>();
    };
    (one(mods), ...);
  };
  standIn(LoginMod{}, LoginLoadingMod{}, NetErrorMod{}, NewPlayerMod{}, MainMod{}, World{});
}

}  // namespace kite
