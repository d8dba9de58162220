/*
 * Shows the gift records of one activity in a dialog on the alert layer. The window takes the
 * activity id from its loaded data, gets the records from that activity's state and adds one inset
 * row for each. The sentence in a row comes from recordText(), which picks a localized template by
 * activity first and by record status second.
 */
#include "kite/event/activity/collect.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/chat_module/chat_parts.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/activity/collect/gifts.h"

// Who has sent what to whom.
namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_ACT_12192_ID;

// A message of exactly one space counts as none and gets the default text activity_2026. Anonymous
// records return before value1 is split at '#', so no sender is shown for them.
std::string craneText(const ActDetailRow& record) {
  const auto message = record.value2 == " " ? getLang("activity_2026") : spanField(record.value2);
  if (record.value == AnonymousCrane) return getLang("activity_2024", message);
  const SpanFields sender(record.value1, '#');
  return getLang("activity_2023", sender.text(1), sender.text(2), message);
}

// Names and messages were typed by others, so they pass spanField().
std::string recordText(std::int32_t actId, const ActDetailRow& record) {
  if (actId == YYHD_ACT_12192_ID) return craneText(record);
  const auto name = spanField(record.value1);
  if (record.status == SentGift) return getLang("activity_1966", record.value, name);
  if (record.status == AnsweredGift) return getLang("gift_received", record.value, name);
  // Every other status ends here; this template takes the value and the name twice.
  return getLang("activity_1965", record.value, name, record.value, name);
}

class ActSendRecordModule final : public DialogModule {
  NodeRef initUI() override {
    const auto actId = loadData<ActSendRecordMod>().actId;
    setTitle(getLang("activity_1964"));
    auto rows = column({.gap = 8, .padding = 16, .across = Align::Fill}, {});
    TextStyle style = chatTextStyle(19);
    style.width = 520;
    for (const auto& record : giftRecords(the<ActivityManager>().stateOf(actId))) {
      rows->add(look::inset({.padding = 12, .across = Align::Fill},
                            {chatLabel(recordText(actId, record), style, {.lookReq = true})}));
    }
    return scrollBeyond(600, rows);
  }
};

const ModuleRow<ActSendRecordModule, ActSendRecordMod> window{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite::activity
