// The troop that defends the player in the arena, and attacks there.
#include "kite/module/arena_module/arena_troop.h"
#include "kite/manager/arena/arena_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/banner_view.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

ArenaManager& arena() { return the<ArenaManager>(); }

class ArenaTroopView final : public BannerView {
 public:
  explicit ArenaTroopView(ArmySettingPage& editor) : BannerView(editor) {}

 private:
  void registerAll() override {
    on<ArenaFormationSettingRsp>([this] { _editor.follow(); });
  }
  NodeRef initTop() override { return banner("crimson rays crossed-swords", "arena_troop_hint"); }
  // An empty text means there is no objection to saving. Once a formation is stored the text stays
  // empty even for a troop that cannot attack, so onSave has to test the troop again.
  std::vector<NodeRef> initButtons() override {
    const auto whyNot = [this] {
      return _editor.troop().canAttack() || arena().hasOwnFormation() ? "" : "army_53";
    };
    return storeButton("troop_1007", "save", [this] { onSave(); }, whyNot);
  }
  // getFormationInfo can hold a formation that the player has not stored. It is not shown as
  // theirs; an empty one takes its place.
  void doRefresh() override {
    show(getLang("army_26"),
         arena().hasOwnFormation() ? arena().getFormationInfo() : WeaponFormation());
  }

  // A troop that cannot attack is not sent to the server; the player gets the tip and the editor
  // reloads.
  void onSave() {
    if (_editor.troop().canAttack())
      return arena().reqArenaFormationSettingReq(_editor.getTroopInfo());
    showTip("army_53");
    _editor.reload();
  }
};

FormationMode arenaTroopMode() {
  return {.enemyType = Arena,
          .page = PageType::Stored,
          .view = makeView<ArenaTroopView>,
          .stored = [](const ArmyMod&) { return arena().getFormationInfo(); },
          .placing = Placing::Whole,
          .hidden = {.officerGuide = true}};
}

}  // namespace

// The editor is not built until isKnown returns true. sharesEditor keeps its default of false, as
// the arena window has just this one troop tab.
std::function<std::unique_ptr<BasePage>()> arenaTroopPage(std::function<bool()> isKnown) {
  return storedTroopPage({arenaTroopMode(), std::move(isKnown)});
}

}  // namespace kite
