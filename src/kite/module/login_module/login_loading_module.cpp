/*
 * Shows how far loading has come, as a bar and a line of text over the fleet. Three events each
 * store their own number, and showProgress alone decides which of them the bar shows.
 */
#include "kite/event/login/login.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "kite/module/login_module/backdrop.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;

// How far the way to the main screen is.
class LoginLoadingModule final : public UIModule {
  void registerAll() override {
    addEvent<EventName::LOGIN_UPDATE_PERCENT>([this](EventName::LOGIN_UPDATE_PERCENT& now) {
      _text->setText(now.tips);
      _told = now.percent;
      showProgress();
    });
    on<EventName::LOGIN_PRELOAD_PERCENT>([this](auto& now) {
      _preloaded = now.percent;
      showProgress();
    });
    on<EventName::SPLI_PKG_PROGRESS>([this](auto& now) {
      constexpr int downloading = 1, unpacking = 2;
      // Any other state clears the value, and the bar goes back to the general progress.
      _package = now.state == downloading || now.state == unpacking ? std::optional(now.percent)
                                                                    : std::nullopt;
      showProgress();
    });
  }
  // The server's answers come while pictures are still painted; they add the last percent.
  void showProgress() {
    // Below 99 the larger of the two numbers counts: 50 told and 30 preloaded show 50. From 99 on,
    // the pictures lead and only what was told beyond 99 is added: 99 and 60 show 60, 100 and 99
    // show 100.
    constexpr double picturesShare = 99;
    if (_package) return _bar->setProgress(*_package, 100);
    _bar->setProgress(
        _told >= picturesShare ? _preloaded + _told - picturesShare : std::max(_told, _preloaded),
        100);
  }

  NodeRef initUI() override {
    return stack(
        {fleetAtEvening(),
         grow(column({.gap = 12, .padding = {60, 90}, .along = Align::End, .across = Align::Fill},
                     {_text, _bar}))});
  }

  void doLoad() override {
    _text->setText(getLang("login_loading"));
    // The numbers of an earlier login must not remain, or the next event would bring them back to
    // the bar.
    _told = _preloaded = 0;
    _package.reset();
    _bar->setProgress(0, 100, look::Bar::Motion::Jump);
    UIModule::doLoad();
  }

  double _told = 0, _preloaded = 0;
  std::optional<int> _package;  // while the split package loads, the bar shows that
  // Text and bar are made with the module rather than in initUI, so the event handlers and doLoad
  // can use them at any time.
  const Ref<Label> _text = make<Label>("", look::outlinedText(20, look::palette::ice));
  const Ref<look::Bar> _bar = make<look::Bar>(look::BarStyle{.kind = look::BarKind::Yellow});
};

const ModuleRow<LoginLoadingModule, LoginLoadingMod> row{{.exitClose = false}};

}  // namespace
}  // namespace kite
