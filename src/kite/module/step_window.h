#pragma once
#include "kite/kit/screen/base_page.h"
#include "kite/kit/text/lang.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/need.h"
#include "look/widgets/button.h"

// Upgrade windows: the present state, the state after the next step, the price and one button.
//
//   const auto upgrade = stepWindow<NewCommanderUpgradeMod>({
//       .title = "commanderList_1009",
//       .button = "commanderList_1009",
//       .step = [](auto& mod) { return stepOf(mod.id); },
//       .send = [](auto& mod) { the<CommanderListManager>().reqUpgrade(mod.id); },
//       .refreshOn = messages<GeneralUpgradeRsp, BagChangeNotify>()});
namespace kite {

// The next step as it is at this moment; asked for at each refresh and again at the tap.
struct Step {
  engine::NodeRef now = {}, next = {};      // the thing before and after it
  std::vector<engine::NodeRef> lines = {};  // what changes: propertyLine, attributeLine
  Needs needs = {};
  std::string blocked = {};    // why it cannot be done whatever is paid; absent: it can
  bool serverRefuses = false;  // while it is blocked, the button only looks gray
  // Name of the question that offers to buy what is short in the mall; absent: there is no offer.
  std::string buyAlert = {};
  // In place of leading to the missing item, when no purchase is offered.
  std::function<void()> whenShort = {};
  std::string button = {};  // text key, in place of the window's own
  bool hasButton = true;
  bool isLast = false;     // there is no further step: the window stays, and its button is dead
  bool looksGray = false;  // the button still takes presses
  std::string buyQuestion =
      {};  // text key with a place for the gold, in place of the usual question
};

// Sends the request if the player can pay; otherwise shows where to get what is missing.
void payFor(const Needs& needs, const std::function<void()>& send);
// A step as a part of a page: its lines, its price, the button.
engine::NodeRef stepPart(const Step& step, const std::string& button, std::function<void()> send);

// A tab for a step that is taken many times. Its button stays while the rest is made anew, so that
// a finger can hold it down.
class StepPage final : public BasePage {
 public:
  using Next = std::function<std::optional<Step>()>;
  StepPage(Next next, const std::string& button, std::function<void()> send);

 private:
  engine::NodeRef initUI() override;
  void doRefresh() override;

  const Next _next;
  const engine::BoxRef _body;
  const engine::Ref<look::Button> _button;
  const engine::NodeRef _foot;
};

template <class Mod>
struct StepWindow {
  std::string title, button;                            // text keys
  std::function<std::optional<Step>(const Mod&)> step;  // none after the last one: it closes
  std::function<void(const Mod&)> send;                 // everything is there
  std::function<void(View&)> refreshOn;
  // In place of `send` once the player has agreed to pay gold for what is short. Absent: it is the
  // same request, at which the server buys by itself.
  std::function<void(const Mod&)> buy = {};
  std::function<void()> tapped = {};  // first of all at each tap, for guides
  bool isOneOfMany = false;           // while the button is held down, further steps follow
  std::function<void(const engine::Owner&, const Mod&)> listen =
      {};  // for answers that do more than refresh it
};

class StepModule : public DialogModule {
 protected:
  StepModule(const std::string& title, const std::string& button);
  virtual std::optional<Step> step() const = 0;
  virtual void send(Pay pay) = 0;
  virtual void tapped() {}
  void goOnWhileHeld();

 private:
  engine::NodeRef initUI() override;
  void doRefresh() override;
  void press();
  void offerToBuy(const Step& step, std::int64_t price);

  const engine::BoxRef _body;
  const engine::Ref<look::Button> _button;
  const engine::NodeRef _holdHint;
  const std::string _buttonKey;
  bool _isOneOfMany = false;
};

// Puts the window into the module table.
template <class Mod>
auto stepWindow(StepWindow<Mod> window, ModuleCfg row = {},
                std::source_location where = std::source_location::current()) {
  struct Module final : StepModule {
    explicit Module(const StepWindow<Mod>& made)
        : StepModule(made.title, made.button), window(made) {
      if (window.isOneOfMany) goOnWhileHeld();
    }
    std::optional<Step> step() const override { return window.step(loadData<Mod>()); }
    void send(Pay pay) override {
      (pay == Pay::GoldForMissing && window.buy ? window.buy : window.send)(loadData<Mod>());
    }
    void tapped() override {
      if (window.tapped) window.tapped();
    }
    void registerAll() override {
      window.refreshOn(*this);
      if (window.listen) window.listen(listener, loadData<Mod>());
    }
    const StepWindow<Mod>& window;
    const engine::Owner listener;  // the window itself may hear the same message already
  };
  row.create = [window = std::make_shared<StepWindow<Mod>>(std::move(window))] {
    return std::make_unique<Module>(*window);
  };
  return ModuleRow<StepModule, Mod>(std::move(row), where);
}

}  // namespace kite
