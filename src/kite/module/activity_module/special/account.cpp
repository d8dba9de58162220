/*
 * Offers the reward for a verified or bound account and leads the player to the step that is still
 * missing. The page collects facts from the edition, the phone and the server's row, and
 * accountButtons turns them into the step that the main button shows and carries out. In the
 * traditional-Chinese edition a press first asks the phone for the binding, and the step follows
 * when REAL_BIND_STATUS arrives. Two small windows belong to it: a guide in pictures and a short
 * wait while the server checks.
 */
#include "kite/rule/activity/special/account.h"

#include "kite/event/activity/special.h"
#include "kite/event/commander/commander.h"
#include "kite/game/game.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/sdk_account.h"
#include "kite/message/role/role.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/module/dialog_module.h"
#include "kite/module/pager.h"
#include "kite/rule/activity/ids.h"
#include "sdk/sdk_manager.h"

// The reward for a verified or bound account. Verifying happens in the phone's own screens, and
// nothing of it is ever asked, shown or kept here.
namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_REAL_IDCAR;

sdk::SDKManager& phone() { return the<sdk::SDKManager>(); }

class AccountPage final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  void load() override {
    // Forgets a press from an earlier visit, so that the answer to the question below does not
    // carry it out.
    _pressed.reset();
    if (edition() == AccountEdition::Traditional) phone().loadFantiIsBind();
    ActivityPage::load();
  }

 private:
  static AccountEdition edition() {
    return !isAbroad() ? AccountEdition::Domestic
           : isFanti() ? AccountEdition::Traditional
                       : AccountEdition::Publisher;
  }

  void registerAll() override {
    on<EventName::REAL_BIND_STATUS>([this](auto& answer) {
      // An answer for another user counts as not bound.
      _isBound = answer.isBound && answer.userId == phone().getUID();
      // Taking the press out of the member makes it count once. Answers that come without a press,
      // such as the one asked for in load, only redraw the page.
      if (const auto pressed = std::exchange(_pressed, {})) act(*pressed);
      refresh();
    });
    on<EventName::PIMO_ON_BIND>([] { request(RealNameCertifyReq{2}); });
  }

  AccountButtons buttons() const {
    AccountFacts facts{.edition = edition(), .hasVerifyScreen = phone().hasPersonView()};
    // Each edition learns of the account in its own way: from the last REAL_BIND_STATUS, or by
    // asking the phone, where only the answer "1" means yes.
    facts.isKnownThere = facts.edition == AccountEdition::Traditional ? _isBound
                         : facts.edition == AccountEdition::Publisher
                             ? phone().invokeSDK("pimoIsBind") == "1"
                             : phone().invokeSDK("isAgeVerified") == "1";
    // Without a row from the server, the status keeps its default.
    if (const auto* row = state().find(1)) facts.status = row->status;
    return accountButtons(facts);
  }

  NodeRef initUI() override { return grow(make<Scroll>(_room)); }

  void doRefresh() override {
    // The page is emptied and built again, so the buttons follow the present facts. Before the
    // details arrive it stays empty.
    _room->removeChildren();
    if (!state().hasDetail) return;
    const Goal goal = goalWithKey(state(), 1);
    _room->add(below({heroOn("jade", "id-card", {context().width - 28, grownHeight(220)}),
                      framed({look::sectionHead(getLang("activity_1061")),
                              row({itemLine(goal.reward, context().width - 70, 96)}),
                              row({.gap = 16}, buttonsFor(buttons()))}),
                      rulesText(context())}));
  }

  Nodes buttonsFor(const AccountButtons& shown) {
    Nodes all;
    const bool isClaim = shown.step == AccountStep::Claim, isDone = shown.step == AccountStep::Done;
    if (shown.hasCheck) {
      auto check = wideButton("activity_1270", [] { checkNow(); }, look::ButtonKind::Blue, 200);
      // Once the reward can be claimed or has been, there is nothing left to check.
      check->setGray(isClaim || isDone);
      check->setName("checkAccount");
      all.push_back(check);
    }
    const char* label = isDone                             ? "common_10002"
                        : isClaim                          ? "team_getBtn"
                        : shown.step == AccountStep::Guide ? "activity_1240"
                                                           : "codeWord_113";
    // The step is copied into the handler, so a tap carries out what the label promised when the
    // button was drawn.
    auto button = wideButton(
        label, [this, step = shown.step] { press(step); },
        isClaim || isDone ? look::ButtonKind::Yellow : look::ButtonKind::Blue, 200);
    button->setGray(isDone);
    if (isClaim) blockAfterEnd(*button, id());
    button->setName("accountReward");
    all.push_back(button);
    return all;
  }

  static void checkNow() {
    // Sends the check and opens the waiting window at once, without waiting for the answer.
    the<ActivityManager>().reqActLotteryReq(YYHD_REAL_IDCAR);
    open(RealIdWaitCheckMod{YYHD_REAL_IDCAR});
  }

  // The traditional-Chinese edition first asks whether the account is bound by now.
  void press(AccountStep step) {
    // The guide needs no knowledge of the account, and the other editions have no such question,
    // so both go ahead directly.
    if (edition() != AccountEdition::Traditional || step == AccountStep::Guide) return act(step);
    // Stored before the phone is asked, so that the press is in place when the answer comes.
    _pressed = step;
    phone().loadFantiIsBind();
  }

  // Static, since it needs nothing from the page. At most one branch fits a step, and Done fits
  // none, so it does nothing.
  static void act(AccountStep step) {
    if (step == AccountStep::Guide) open(RealIdGraphicMod{});
    if (step == AccountStep::VerifyScreen) phone().showPersonView();
    if (step == AccountStep::Claim) the<ActivityManager>().reqActRewardDrawReq(YYHD_REAL_IDCAR);
    if (step != AccountStep::AccountSettings) return;
    const auto* settings = isFanti() ? "fantiShowSetting" : "pimoAccountSetting";
    // The settings screen depends on the phone's side, so its presence is checked first and the
    // player gets a tip if it is missing.
    if (!phone().isHasApi(settings)) return showTip("common_not_open");
    phone().invokeSDKOnGLThread(settings, sdkAccount());
  }

  bool _isBound = false;
  // Empty when no press is waiting.
  std::optional<AccountStep> _pressed;  // until the phone has answered
  const BoxRef _room =
      column({.padding = {14, 10}, .along = Align::Start, .across = Align::Fill}, {});
};

const ViewRow account(YYHD_REAL_IDCAR, {.pages = {{"activity_tab_goals", pageOf<AccountPage>}}});

// Three pictures with a text each.
class RealIdGraphicModule final : public DialogModule {
  // Must equal the number of heroes and palettes below, which are indexed by page.
  static constexpr int pages = 3;

  NodeRef initUI() override {
    setTitle(getLang("activity_1240"));
    const Size size{560, 420};
    // Pages count from 0 but their texts from 1: page 0 reads "activity_1261" and page 2
    // "activity_1263".
    const auto page = [size](int number) -> NodeRef {
      static constexpr const char* heroes[] = {"smartphone", "id-card", "gift"};
      static constexpr const char* palettes[] = {"ocean", "jade", "gold"};
      TextStyle style = look::bodyText(20);
      style.width = size.width - 120;
      style.align = TextAlign::Centre;
      const auto picture = look::festive::heroPlate({palettes[number], "rays", heroes[number]},
                                                    {size.width - 120, 260});
      return column({.gap = 18},
                    {make<Sprite>(picture),
                     richText(getLang("activity_126" + std::to_string(number + 1)), style)});
    };
    const auto turned = [this](int number) {
      _number->setText(getLang("act12051_page", number + 1, pages));
    };
    auto pager = make<Pager>(size, page, turned);
    pager->show(pages, 0);
    // Fills in the page number for the first page, before the player has turned any.
    turned(0);
    return column({.gap = 10, .padding = 16}, {pager, _number});
  }

  const Ref<Label> _number = make<Label>("", look::quietText(18));
};

const ModuleRow<RealIdGraphicModule, RealIdGraphicMod> guideRow{{.onLayer = ALERT_LAYER}};

// Keeps the player waiting for the server's check, but no longer than a moment.
class RealIdWaitCheckModule final : public DialogModule {
  NodeRef initUI() override {
    constexpr double mostSeconds = 4;
    setTitle(getLang("activity_1270"));
    // Closes the window by time alone: this class listens for no answer, so the result of the
    // check shows on the page behind it.
    addCaller("wait", [this] { close(); }, 1, mostSeconds);
    auto ring = make<Sprite>(look::festive::heroPicture({"ocean", "rays", "hourglass"}, 110));
    // Swells and shrinks the hourglass in a round of 1.2 seconds, as a sign that something is
    // going on.
    ring->run(forever(sequence({scaleTo(0.6, 1.08f), scaleTo(0.6, 1)})));
    // The note belongs to the account check; opened for another activity, the window shows just
    // the hourglass.
    const bool isAccount = loadData<RealIdWaitCheckMod>().id == YYHD_REAL_IDCAR;
    return column({.gap = 14, .padding = 24},
                  {ring, isAccount ? note(getLang("activity_1271")) : nullptr});
  }
};

const ModuleRow<RealIdWaitCheckModule, RealIdWaitCheckMod> waitRow{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite::activity
