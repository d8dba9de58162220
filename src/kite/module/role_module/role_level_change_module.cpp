/*
 * Tells the player of a new level without getting in the way. A watcher hears the level event and,
 * while the world is open, sets up a check that repeats until no fight or breakthrough window
 * stands in front. It then opens a window that puts up a tip and closes itself by a timer. The
 * window reads the level from the role manager when it loads; the event's number decides just
 * whether to start.
 */
#include "engine/sprite.h"
#include "kite/event/main/main.h"
#include "kite/event/role/role.h"
#include "kite/kit/colors.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/manager/role/role_manager.h"

namespace kite {
namespace {

using namespace engine;

NodeRef levelMedal(std::int64_t level) {
  auto shine = make<Sprite>(look::picture::glow());
  shine->setSize({170, 170});
  shine->setTint(look::palette::brass4);
  shine->setBlend(Blend::Additive);
  return stack({.width = 124, .height = 124},
               {shine, make<Sprite>(look::icon("laurels", 124, {look::brassShades, 1.5f, 3})),
                make<Label>(std::to_string(level), look::titleText(34))});
}

// The notice takes no touches and goes by itself: levels come in the middle of other things.
class RoleLevelChangeModule final : public UIModule {
  void doLoad() override {
    const auto level = the<RoleManager>().getLevel();
    the<TipsWordManager>().show(tipName, gainPlate({.title = getLang("role_levelUp"),
                                                    .picture = levelMedal(level),
                                                    .text = getLang("role_levelReached", level)}));
    constexpr double longestWait = 1;  // for its turn among other tips
    // The tip may have to queue, so the window stays for one second more than gainSeconds;
    // unloading then takes the tip away by its name.
    getRoot().run(sequence({wait(longestWait + gainSeconds), call([this] { close(); })}), "shown");
    UIModule::doLoad();
  }
  void doUnLoad(Reopen reopen) override {
    the<TipsWordManager>().remove(tipName);
    UIModule::doUnLoad(reopen);
  }

  static constexpr auto tipName = "level";
};
const ModuleRow<RoleLevelChangeModule, RoleLevelChangeMod> moduleRow{
    {.onLayer = PLOT_LAYER, .exitClose = false}};

// Opens the window at each new level, but not before the fight or the breakthrough that earned it
// has been shown.
class LevelUpWatcher final : public BaseManager {
  void registerAll() override {
    on<EventName::ROLE_LEVEL_CHANGE>([this](auto& change) {
      // The manager must still hold the old level here: with 11 held, an event for 12 starts the
      // check, and one for 11 does not.
      if (change.level > the<RoleManager>().getLevel() && isOpen<World>())
        addCaller("levelUp", [this] { showWhenFree(); }, 0, 0);
    });
  }
  void showWhenFree() {
    // Whoever knows of a coming fight sets isPending during the dispatch, so it can be read
    // directly afterwards.
    EventName::FIGHT_PENDING fight;
    dispatchEvent(fight);
    const auto isShown = [](auto* name) { return the<ModuleManager>().isOpen(name); };
    if (fight.isPending || isShown("FightMod") || isShown("FightResultMod") ||
        isShown("RoleTuPoSuccessMod"))
      return;
    // An early return above leaves the check running; it is removed here so that one level-up
    // opens one window.
    removeCaller("levelUp");
    open(RoleLevelChangeMod{}, Reopen::Yes);
  }
};
const ManagerRow<LevelUpWatcher> levelUpWatcherRow;

}  // namespace
}  // namespace kite
