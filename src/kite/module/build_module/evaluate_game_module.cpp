/*
 * Two dialogs share one layout, a picture over a text and one button, and one way out, which
 * reports a state and closes. The prompt opens the store and reports 1; the thanks show a gift of
 * gold and report 2.
 */
#include "kite/event/build/build.h"
#include "kite/game/open_requests.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/text/lang.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/role/role.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"
#include "sdk/sdk_manager.h"

// The request for a rating in the store, and the thanks for it.
namespace kite {
namespace {

using namespace engine;

class EvaluateDialog : public DialogModule {
 protected:
  float width() const override { return 540; }
  NodeRef sheet(NodeRef picture, const char* text, const char* button,
                std::function<void()> press) {
    setTitle(getLang("evaluate_title"));
    auto style = look::bodyText();
    style.align = TextAlign::Centre;
    return column({.gap = 20, .padding = 28},
                  {std::move(picture), make<Label>(getLang(text), style),
                   look::button(getLang(button), std::move(press),
                                {.height = look::measure::largeButton, .width = 236})});
  }
  // The dialog closes at once and doesn't wait for the answer.
  void reach(std::int32_t state) {
    requestOnce<EvaluateGameStateRsp>(EvaluateGameStateReq{state}, state);
    close();
  }
};

class EvaluateGameModule final : public EvaluateDialog {
  NodeRef initUI() override {
    return sheet(look::stars(5, 5, 56), "evaluate_text", "evaluate_rate", [this] {
      // State 1 is reported right after the store is asked for, whether or not the player then
      // leaves a rating.
      the<sdk::SDKManager>().invokeSDK("openStoreRating");
      reach(1);
    });
  }
};
const ModuleRow<EvaluateGameModule, EvaluateGameMod> prompt;

class EvaluateGameRewardModule final : public EvaluateDialog {
  NodeRef initUI() override {
    // The amount is read from the config for display; the dialog adds no gold itself and just
    // reports state 2.
    const std::vector<ItemCount> gift{{GameDef::ITEM_GOLD, commonCfg("evaluate_gold")}};
    return sheet(rewards(gift), "evaluate_thanks", "common_10001", [this] { reach(2); });
  }
};
const ModuleRow<EvaluateGameRewardModule, EvaluateGameRewardMod> thanks;

}  // namespace
}  // namespace kite
