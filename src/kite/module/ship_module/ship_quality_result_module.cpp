/*
 * Shows one carrier in a dialog with what a reroll offers it, lets the player drop or take that
 * offer, and asks for the change to the next generation. Each refresh builds the sheet anew from
 * the ShipManager's record; the buttons only send requests or ask first, and messages and events
 * then refresh, close or animate the window. While the generation effect plays, _ended holds the
 * callback that is due after it and also holds back refreshes, until endEffect() clears it.
 */
#include "engine/sprite.h"
#include "kite/event/ship/ship.h"
#include "kite/game/answers.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/ship_module/ship_pages.h"
#include "kite/module/showcase.h"
#include "look/scenery/units.h"

namespace kite {

using namespace engine;

// What a reroll offers, to take or to drop, and the change to the next generation that rerolls lead
// to.
class ShipQualityResultModule final : public DialogModule {
 public:
  ShipQualityResultModule() { setTitle(getLang("ship_result_title")); }

 private:
  std::int32_t index() const { return loadData<ShipQualityResultMod>().index; }

  NodeRef initUI() override { return _room; }
  void registerAll() override {
    refreshOn<ShipInfoRsp, ShipDataNotify, ShipQualityChangeRsp, ShipDismantleRsp>();
    on<ShipQualityRecoverRsp>(ifAskedHere([this] { close(); }));
    on<EventName::SHIP_HUANDAI_EFFECT>(&ShipQualityResultModule::playHuanDaiEffect);
  }

  void doRefresh() override {
    if (_ended) return;  // the record would give the outcome away
    const auto ship = the<ShipManager>().carrier(index());
    // After a dismantling there may be no record left to show, and the refresh ends the window.
    if (!ship) return close();
    const int quality = ship->row->color;
    // Kept in a member because playHuanDaiEffect() animates the picture that the latest refresh
    // made.
    _picture = make<Sprite>(look::shipPicture(look::UnitKind::Carrier, quality, 240));
    Nodes parts{presented(quality, _picture, shipName(*ship)), aptitudeLines(*ship),
                nextMarkRow(*ship, [this] { advance(); })};
    if (the<ShipManager>().getRemainQualityList(index())) {
      parts.push_back(note(getLang("ship_offer_text")));
      parts.push_back(
          row({.gap = 16},
              {answer("ship_keep", ShipManager::Recover::Drop, look::ButtonKind::Blue),
               answer("ship_take", ShipManager::Recover::Take, look::ButtonKind::Yellow)}));
    }
    _room->removeChildren();
    _room->add(sheet(std::move(parts)));
  }

  void advance() {
    // The carrier is read again at the tap. From a chance of 10000 on, the request goes out at
    // once; below that a question names the chance first, so 2500 reaches the text as 25.
    const auto ship = the<ShipManager>().carrier(index());
    if (_ended || !ship) return;
    const auto send = [id = index()] { the<ShipManager>().reqShipChangeGenerationReq(id); };
    const auto chance = nextMarkChance(*ship);
    if (chance >= 10000) return send();
    ask({.name = "ShipQualityResultModule:advance",
         .text = getLang("ship_mark_risk", double(chance) / 100),
         .still =
             [=, id = index()] {
               // The question holds only as long as the chance it names is the current one and the
               // carrier exists.
               const auto now = the<ShipManager>().carrier(id);
               return now && nextMarkChance(*now) == chance;
             },
         .yes = send});
  }

  NodeRef answer(const char* key, ShipManager::Recover what, look::ButtonKind kind) {
    return wideButton(
        key, [=, this] { the<ShipManager>().reqShipQualityRecover(index(), what); }, kind);
  }

  void playHuanDaiEffect(EventName::SHIP_HUANDAI_EFFECT& effect) {
    constexpr int beats = 3;
    constexpr double beatSeconds = 0.3;
    if (effect.index != index() || !_picture) return;
    _ended = effect.ended;
    _picture->run(
        repeat(beats, sequence({scaleTo(beatSeconds / 2, 1.12f), scaleTo(beatSeconds / 2, 1)})));
    // Runs once after 3 * 0.3 = 0.9 seconds, which is when the last beat ends.
    addCaller("huanDai", [this] { endEffect(); }, 1, beats * beatSeconds);
  }

  // Tells the outcome, also if the window closes meanwhile.
  void endEffect() {
    // Emptied before refresh(), which would otherwise return at once. A second call finds nothing
    // left to tell.
    const auto ended = std::exchange(_ended, nullptr);
    refresh();
    if (ended) ended();
  }
  void doUnLoad(Reopen reopen) override {
    // endEffect() is called directly below, so the timed call must not follow it.
    removeCaller("huanDai");
    DialogModule::doUnLoad(reopen);
    endEffect();
  }

  const BoxRef _room = column({.across = Align::Fill}, {});
  NodeRef _picture;
  std::function<void()> _ended;  // while the effect plays
};
const ModuleRow<ShipQualityResultModule, ShipQualityResultMod> qualityResult;

}  // namespace kite
