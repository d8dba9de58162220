/*
 * Shows the gift of the present festival and lets the player claim it. Loading asks the server for
 * the festival; its answer, or a refusal, redraws the window from what ActivityServices holds, and
 * the answer to a claim closes it. The window keeps no copy of the festival, so claim and
 * doRefresh both read it from the service.
 */
#include "kite/event/activity/sign_in.h"
#include "kite/event/event_name.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/activity_services.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/module/dialog_module.h"

namespace kite::activity {
namespace {

using namespace engine;

// 20270214 reads "2027-02-14".
std::string dateText(std::int64_t date) {
  // The later dash goes in first, so that it does not shift the place of the earlier one:
  // "202702-14", then "2027-02-14". The number needs at least six digits, or insert throws.
  return std::to_string(date).insert(6, "-").insert(4, "-");
}

// The gift of a festival day. Once it is claimed, the window names the next festival.
class HolidayActivityAlertModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("activity_1351"));
    _button->setName("festivalGift");
    return sheet({heroOn("crimson", "gift", {540, 220}), _room, row({_button})});
  }

  void registerAll() override {
    refreshOn<ActFestivalRsp, EventName::REQUEST_REFUSED>();
    on<ActFestivalGetRsp>(ifAskedHere([this] { close(); }));
  }

  void doLoad() override {
    request(ActFestivalReq{});
    DialogModule::doLoad();
  }

  void doRefresh() override {
    // Until an answer has come, a default one stands in, and an id of 0 is treated as no festival.
    const auto festival = the<ActivityServices>().getFestivalInfo().value_or(ActFestivalRsp());
    const Cell festivals = activityTable("JieRiShijianCfg");
    // Also undoes the grey that claim sets: after a refusal the status is still 0, and the button
    // can be used again.
    _button->setGray(festival.id == 0 || festival.status != 0);
    _button->setText(getLang(festival.status == 1 ? "common_10002" : "common_10001"));
    _room->removeChildren();
    if (festival.id == 0) return _room->add(note(getLang("festival_none")));
    const Cell gift = activityTable("JieRiRewardCfg").step(the<RoleManager>().getLevel());
    _room->add(note(getLang(festivals[festival.id]["jieridesc"].text())));
    _room->add(rewards(gift["reward"].items(), {.side = 96, .gap = 0, .names = true}));
    // The smallest date with eight digits. It keeps a missing or short date of the following
    // festival away from dateText.
    constexpr std::int64_t earliest = 10000101;
    const auto next = festivals[festival.id + 1]["jieritime"].number();
    if (festival.status == 1 && next >= earliest)
      _room->add(note(getLang("activity_1353", dateText(next))));
  }

  void claim() {
    const auto& festival = the<ActivityServices>().getFestivalInfo();
    if (!festival) return;
    // Grey from the tap on, until the next refresh decides anew.
    _button->setGray(true);
    request(ActFestivalGetReq{festival->id});
  }

  // Built together with the window, because doRefresh fills the column and changes the button.
  const BoxRef _room = column({.gap = 14, .across = Align::Fill}, {});
  const Ref<look::Button> _button =
      wideButton("common_10001", [this] { claim(); }, look::ButtonKind::Green);
};

const ModuleRow<HolidayActivityAlertModule, HolidayActivityAlertMod> festivalRow;

}  // namespace
}  // namespace kite::activity
