/*
 * Draws two kinds of page where one player's recharge brings something to others: shared gift
 * boxes and red envelopes. The box page leads to a dialog that asks the server for the gifts
 * waiting, keeps the answer as its own list, and sends their indexes back to claim them together.
 * The envelope page keeps nothing: it works out from the activity state whether the latest
 * envelope is still closed, and builds a goal for its button from that.
 */
#include "kite/event/activity/recharge.h"
#include "kite/game/answers.h"
#include "kite/game/open_requests.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/message/activity/services.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/module/dialog_module.h"

// The pages of recharges from which other players get something too.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

// Shared fortune.

NodeRef fortuneBox(Cell tier) {
  // The first item of the tier is the box shown. A tier without items gives no node, and
  // fortuneBoxes leaves it out of the columns.
  const auto items = tier["propreward"].items();
  if (items.empty()) return nullptr;
  const Thing box = itemThing(items[0].id);
  return look::panel(
      {.gap = 8, .padding = {4, roomy(22, 40)}},
      {itemIcon(items[0], roomy(104, 124)),
       make<Label>(box.name,
                   look::fitted(box.name, look::bodyText(18, getQualityColor3b(box.quality)), 140)),
       make<Label>(getLang("common_10063", tier["pronum"].number()), look::quietText())});
}

NodeRef fortuneBoxes(const Context& context) {
  Nodes boxes;
  for (Cell tier : context.state.rows())
    if (auto box = fortuneBox(tier)) boxes.push_back(std::move(box));
  auto shared =
      wideButton("activity_1039", [] { open(ShareCollectedMod{}); }, look::ButtonKind::Blue);
  // The same number goes out with the list request when the dialog loads.
  shared->setBadge(context.state.icon.num);
  shared->setName("sharedGifts");
  return below({inColumns(std::move(boxes), 3),
                framed({frameText(context, getLang("act12010_shared"), 18), row({shared})})});
}

const ViewRow fortune(YYHD_SHARE_GIFT_ID, {.parts = {{"boxes", fortuneBoxes}}});

// The gift, who gave it, and how long it can be claimed.
Nodes inGiftColumns(NodeRef gift, NodeRef giver, NodeRef time) {
  // Titles and rows both pass through here, so their columns line up: the last two have fixed
  // widths of 170 and 110, and the gift takes the rest.
  return {grow(std::move(gift)), row({.width = 170}, {std::move(giver)}),
          row({.width = 110}, {std::move(time)})};
}

NodeRef blessingTitles() {
  const auto title = [](const char* key) { return make<Label>(getLang(key), look::quietText()); };
  return row({.padding = {14, 2}},
             inGiftColumns(row({.along = Align::Start}, {title("activity_1580")}),
                           title("activity_1581"), title("activity_1582")));
}

NodeRef blessingRow(const ActBlessReward& blessing) {
  const auto items = itemsOf(blessing.items);
  // An entry without items still gets a row, built from a default ItemCount, because reading
  // items[0] of an empty list would be undefined.
  const ItemCount gift = items.empty() ? ItemCount() : items[0];
  const Thing thing = itemThing(gift.id);
  auto left = countdownTo(double(blessing.time), [](double seconds) {
    // The last fraction of a second and anything after it show dashes instead of a time.
    return seconds >= 1 ? formatTime(seconds) : "--:--";
  });
  const auto name = colored(thing.name, getQualityColor3b(thing.quality));
  return look::listRow(inGiftColumns(
      row({.gap = 12, .along = Align::Start}, {itemIcon(gift, 64), grow(richText(name))}),
      make<Label>(blessing.name, look::fitted(blessing.name, look::bodyText(18), 166)), left));
}

// Lists the gifts that corps members have shared, and claims them all at once.
class ShareCollectedModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("activity_1039"));
    _list->setPlaceholder(make<Label>(getLang("act12010_none"), look::quietText()));
    // The button is made here and not with the fields, so doRefresh depends on initUI having run.
    _claim = wideButton("common_10039", [this] { claimAll(); }, look::ButtonKind::Green);
    return sheet({blessingTitles(), stack({.height = 520}, {grow(_list)}), row({_claim})});
  }

  void registerAll() override {
    // The answer replaces the whole list, and the refresh then sets both the rows and the state of
    // the claim button.
    on<ActBlessRewardInfoRsp>(ifAskedHere([this](auto& list) {
      _blessings = list.rewardList;
      refresh();
    }));
    // A successful claim takes everything listed, so the dialog closes instead of asking for the
    // list again.
    on<ActBlessRewardDrawRsp>(ifAskedHere([this] { close(); }));
  }

  void doLoad() override {
    // Emptied before the base class loads, so gifts from an earlier opening do not show while the
    // new request is under way.
    _blessings.clear();
    DialogModule::doLoad();
    request(ActBlessRewardInfoReq{the<ActivityManager>().stateOf(YYHD_SHARE_GIFT_ID).icon.num});
  }

  void doRefresh() override {
    _list->show(_blessings);
    // With nothing listed there is no index to send, so the button is gray.
    _claim->setGray(_blessings.empty());
  }

  void claimAll() {
    ActBlessRewardDrawReq all;
    // Sends the index each entry came with, not its place in the list.
    for (const auto& blessing : _blessings) all.indexList.push_back(blessing.index);
    requestOnce<ActBlessRewardDrawRsp>(all);
  }

  std::vector<ActBlessReward> _blessings;
  const Ref<List<ActBlessReward>> _list =
      make<List<ActBlessReward>>(ListStyle{.gap = 8}, blessingRow);
  Ref<look::Button> _claim;
};

const ModuleRow<ShareCollectedModule, ShareCollectedMod> sharedRow{{.onLayer = ALERT_LAYER}};

// Red envelopes.

NodeRef rechargedTotal(const Context& context) {
  const auto& state = context.state;
  InfoRow row = itemRow({state.cell("hongbao").id()});
  row.title = getLang("activity_1605");
  row.text = getLang("activity_1613", colored(amountText(state.param(1)), COLOR_5));
  return infoRow(std::move(row));
}

NodeRef latestEnvelope(const Context& context) {
  const auto& state = context.state;
  // Null if the state holds no entry under this key. An entry whose value is 0 counts as no
  // envelope as well, and both end in the text of the else branch.
  const auto* latest = state.find(envelopeKey);
  Nodes parts{look::sectionHead(getLang("activity_1608"))};
  if (latest && latest->value > 0) {
    // value1 holds the giver's name; without one, a text that names nobody is used.
    const auto giver = latest->value1.empty()
                           ? getLang("activity_1610")
                           : getLang("activity_1609", colored(latest->value1, COLOR_5));
    // The server's clock may be ahead.
    const double opening = envelopeOpens(state, double(latest->value), getZeroTime),
                 now = getServerTime();
    // Both tests are needed: an envelope that is unmet though its opening time has passed is not
    // waiting, and gets the limit text on its button instead of the early one.
    const bool waits = latest->status == ActUnmet && opening > now;
    // Two times fall on the same day if they have the same midnight. An opening at 10:00 tomorrow
    // has another midnight than now, so the text for a later day is taken.
    const bool opensToday = getZeroTime(opening) == getZeroTime(now);
    // This goal is made up for the button alone. Its claimIndex is what the claim refers to, so it
    // has to be the envelope's key.
    const Goal envelope{.key = envelopeKey,
                        .locked = waits ? "recharge_envelope_early" : "recharge_envelope_limit",
                        .claimIndex = envelopeKey,
                        .status = latest->status};
    parts.push_back(frameText(context, giver, 24));
    // While waiting, the note gives the hour of opening; otherwise it gives the full date and time
    // held in value.
    parts.push_back(
        note(waits ? getLang(opensToday ? "activity_1611" : "activity_1612", getHour(opening))
                   : timeFormat("%Y-%m-%d %H:%M:%S", double(latest->value))));
    parts.push_back(row({goalButton(state.id(), envelope)}));
  } else {
    parts.push_back(frameText(context, getLang("activity_1614"), 22));
  }
  parts.push_back(note(getLang("recharge_envelope_hint", state.cell("perchong").number())));
  return framed(std::move(parts));
}

OwnView envelopeView() {
  // Gives 1 for the envelope tab when the envelope can be claimed, and 0 for every other tab.
  const auto badge = [](const ActivityState& state, const std::string& tab) {
    return int(tab == "activity_1602" && state.status(envelopeKey) == ActClaimable);
  };
  return {.parts = {{"total", rechargedTotal}, {"envelope", latestEnvelope}}, .badge = badge};
}
// Two activities share one design, and each row gets a view of its own from the same function.
const ViewRow envelopes(envelopeActivities[0], envelopeView());
const ViewRow moreEnvelopes(envelopeActivities[1], envelopeView());

}  // namespace
}  // namespace kite::activity
