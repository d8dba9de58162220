/*
 * Turns the load data of seven reward windows into one common layout. For each window a function
 * fills a RewardBox, and rewardWindow wraps that function in a dialog module and registers it. The
 * module calls the function once in initUI and keeps only the claim and the closing rule, which
 * doRefresh and outsideClick need later. Claims go to the ActivityManager, while a choice among
 * rewards goes out as an event.
 */
#include "kite/event/activity/activity.h"
#include "kite/event/activity/sign_in.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/activity/ids.h"

// The small windows in which activities show a list of rewards.
namespace kite {
namespace {

using namespace engine;

// Without a button the other fields have no effect, which is how windows that only show rewards
// leave the claim out.
struct ClaimBelow {
  Ref<look::Button> button;
  std::int32_t status = 0, actId = 0;
  std::string unmet = "kit_claim_unmet";  // text key
};

struct RewardBox {
  std::string title;
  Nodes above = {};
  NodeRef list;
  ClaimBelow claim = {};
  bool closesOutside = false;
};

NodeRef grid(const std::vector<ItemCount>& items) {
  return rewards(items, {.side = 100, .gap = 30, .columns = 4, .names = true});
}

// The source location is a default argument, so it is taken where rewardWindow is called and
// differs for each window. The parameter is a plain function pointer: a lambda passed here must
// capture nothing, and Mod has to be named because it cannot be deduced from a lambda.
template <class Mod>
auto rewardWindow(RewardBox (*make)(const Mod&),
                  std::source_location where = std::source_location::current()) {
  struct Module final : DialogModule {
    explicit Module(RewardBox (*of)(const Mod&)) : make(of) {}
    // The end of an activity refreshes the window, so an open claim button is judged again by
    // doRefresh.
    void registerAll() override { refreshOn<EventName::ACTIVITY_ENDED>(); }
    NodeRef initUI() override {
      RewardBox box = make(loadData<Mod>());
      setTitle(box.title);
      closesOutside = box.closesOutside;
      // The list joins the nodes of the box after the notes, and the button follows it, so this
      // order is the order on the sheet. The button stays outside the scrolled part.
      box.above.push_back(scrollBeyond(640, column({.padding = {0, 6}}, {box.list})));
      // The copy keeps the button reachable for doRefresh after the local box is gone.
      claim = box.claim;
      if (claim.button) box.above.push_back(row({claim.button}));
      return sheet(std::move(box.above));
    }
    void doRefresh() override {
      // The status is the one found when the window was built. A refresh does not read it again.
      if (claim.button)
        activity::blockUnlessReady(*claim.button, claim.status, claim.actId, claim.unmet);
    }
    void outsideClick() override {
      if (closesOutside) close();
    }
    RewardBox (*const make)(const Mod&);
    ClaimBelow claim;
    bool closesOutside = false;
  };
  const auto create = [make] { return std::make_unique<Module>(make); };
  return ModuleRow<DialogModule, Mod>({.onLayer = ALERT_LAYER, .create = create}, where);
}

RewardBox claimBox(const ActGetRewardMod& mod) {
  // A non-zero tab marks a reward on a track, whose status comes with the load data. Otherwise the
  // status is looked up in the activity's current state.
  const bool isOnTrack = mod.tab != 0;
  const auto status =
      isOnTrack ? mod.status : the<ActivityManager>().stateOf(mod.actId).status(mod.index);
  auto button = wideButton(
      status == ActClaimed ? "common_10002" : "common_10014",
      [mod, isOnTrack] {
        // The place of the index shifts: tab 2 with index 5 asks for 2 and 5, while tab 0 with
        // index 5 asks for 5 and 0.
        the<ActivityManager>().reqActRewardDrawReq(mod.actId, isOnTrack ? mod.tab : mod.index,
                                                   isOnTrack ? mod.index : 0);
        closeModule<ActGetRewardMod>();
      },
      look::ButtonKind::Green);
  return {.title = mod.titleName, .list = grid(mod.itemList), .claim = {button, status, mod.actId}};
}

// The window trusts the status in its load data.
RewardBox giftBox(const SignInGiftShowMod& mod) {
  // Any status other than unmet and claimable counts as taken, including values not named here.
  const bool isTaken = mod.status != ActUnmet && mod.status != ActClaimable;
  auto button = wideButton(
      isTaken ? "common_10002" : "common_10014",
      [mod] {
        the<ActivityManager>().reqActRewardDrawReq(mod.id, mod.index);
        closeModule<SignInGiftShowMod>();
      },
      look::ButtonKind::Green);
  button->setName("claimGift");
  return {.title = getLang(mod.title),
          .above = {mod.text.empty() ? nullptr : note(mod.text)},
          .list = grid(mod.itemList),
          .claim = {button, mod.status, mod.id, mod.unmet},
          .closesOutside = true};
}

RewardBox choiceBox(const ActSelectRewardMod& mod) {
  // Up to six items stand in three columns of 176, more in four columns of 132. Both fill the same
  // 528.
  const std::size_t columns = mod.cfg.size() > 6 ? 4 : 3;
  const float width = 528 / float(columns);
  Nodes choices;
  for (const ItemCount& item : mod.cfg) {
    // The size before the push gives the place of this item, counted from 1.
    const EventName::ACT_SELECT_REWARDS choice{int(choices.size()) + 1, mod.index, mod.actId};
    // The window only announces the choice and closes. Acting on it is left to whoever listens for
    // the event.
    const auto choose = [choice] {
      dispatchEvent(EventName::ACT_SELECT_REWARDS(choice));
      closeModule<ActSelectRewardMod>();
    };
    auto button = look::button(getLang("ship_15"), choose, {.height = 44, .width = 120});
    button->setName("choice" + std::to_string(choice.selsectIndex));
    // Names of one and of two lines leave the buttons at one height.
    auto named = column({.along = Align::Start, .height = 148},
                        {rewards({item}, {.side = 100, .names = true})});
    choices.push_back(column({.gap = 6, .padding = {0, 6}, .width = width}, {named, button}));
  }
  return {.title = getLang(mod.title),
          .above = {note(getLang(mod.hint))},
          .list = inColumns(std::move(choices), columns)};
}

const auto getReward = rewardWindow<ActGetRewardMod>(claimBox);
const auto giftShow = rewardWindow<SignInGiftShowMod>(giftBox);
const auto selectReward = rewardWindow<ActSelectRewardMod>(choiceBox);

const auto giftReward = rewardWindow<ActGiftRewardMod>([](const ActGiftRewardMod& mod) {
  RewardBox box{.title = mod.titleName, .list = grid(mod.itemList)};
  // The two notes appear only when isBool is false.
  if (!mod.isBool) box.above = {note(getLang("activity_1960")), note(getLang("activity_1961"))};
  return box;
});

const auto rewardList = rewardWindow<ActRewardListMod>([](const ActRewardListMod& mod) {
  return RewardBox{.title = mod.titleName, .list = grid(mod.itemList)};
});

const auto giftPreview = rewardWindow<GiftPreviewMod>([](const GiftPreviewMod& mod) {
  return RewardBox{
      .title = getLang("activity_1061"), .list = grid(mod.itemList), .closesOutside = true};
});

const auto specialReward = rewardWindow<SpecialRewardMod>([](const SpecialRewardMod& mod) {
  return RewardBox{.title = mod.name, .above = {note(getLang("build_4"))}, .list = grid(mod.item)};
});

}  // namespace
}  // namespace kite
