/*
 * Records a voice clip from doLoad until the button is released or the time limit is reached, and
 * shows a level meter meanwhile. Both endings go through finish, which tries to send the clip and
 * then closes. Closing stops the recorder, so a close that bypasses finish sends nothing.
 */
#include "kite/event/event_name.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/chat/recorder_manager.h"

namespace kite {
namespace {

using namespace engine;

constexpr int meterBars = 5;
constexpr float cancelDistance = 10;
constexpr auto meterTimer = "record_update_db_schedule", limitTimer = "record_max_record_time";

// Records while the talk button is held. Closing it in any way but a release drops the clip.
class RecordModule final : public UIModule {
  void registerAll() override {
    on<EventName::RECORD_RELEASED>(
        [this](auto& release) { finish(release.pos, getTimerS() - _startTime); });
    on<EventName::APP_ENTER_BACKGROUND_EVENT>([this] { close(); });
  }

  NodeRef initUI() override {
    // The longest bar is added first: bar 5 is 14 + 12 * 5 = 74 wide and bar 1 is 26. updateDB
    // counts down in the same order.
    for (int bar = meterBars; bar > 0; --bar)
      _meter->add(make<Fill>(Size{14 + 12 * float(bar), 12}, look::palette::green));
    return look::panel({.gap = 18, .padding = 28},
                       {row({.gap = 12}, {brassIcon("microphone", 110), _meter}),
                        make<Label>(getLang("codeWord_12"), look::bodyText(20))});
  }

  // Only private and corps chat take clips. A wrong channel or a recorder that will not start
  // closes the module before any timer is set.
  void doLoad() override {
    const auto channel = loadData<RecordMod>().to.channel;
    if (channel != PrivateTab && channel != CorpsTab) return close();
    if (!the<RecorderManager>().startRecorder()) {
      showTip("codeWord_8");
      return close();
    }
    _startTime = getTimerS();
    UIModule::doLoad();
    addCaller(meterTimer, [this] { updateDB(); }, 0, 0.1, 0);
    // At the limit the starting point serves as the release point, so the clip is never taken for
    // a cancelled one.
    addCaller(
        limitTimer, [this] { finish(loadData<RecordMod>().pos, longestClipSeconds); }, 1,
        longestClipSeconds);
  }

  // Runs after a sent clip as well as a dropped one. The timers go first, so none can fire on a
  // closed module.
  void doUnLoad(Reopen reopen) override {
    removeCaller(meterTimer);
    removeCaller(limitTimer);
    the<RecorderManager>().stopRecorder();
    UIModule::doUnLoad(reopen);
  }

  // The level is measured against the loudest so far, which starts at 20 and so is never zero.
  // Level 12 of 20 gives 12 * 5 / 20 = 3, which lights bars 3, 2 and 1 and dims 5 and 4.
  void updateDB() {
    const int level = the<RecorderManager>().getRecordDB();
    _loudest = std::max(_loudest, level);
    int bar = meterBars;
    for (const auto& fill : _meter->children())
      fill->setOpacity(bar-- <= level * meterBars / _loudest ? 255 : 40);
  }

  void finish(Point release, double seconds) {
    if (const auto* outcome = sendClip(release, seconds)) showTip(outcome);
    close();
  }

  // The key of what to tell the player; nothing if the player has been told already.
  const char* sendClip(Point release, double seconds) {
    const auto& asked = loadData<RecordMod>();

    // Pressed at y 100, a release at 111 drops the clip and one at 110 does not. Both early
    // returns leave the recorder running; the close in finish stops it.
    if (release.y > asked.pos.y + cancelDistance) return "codeWord_9";
    if (seconds < 1) return "codeWord_10";
    auto clip = the<RecorderManager>().stopRecorderReturnData(seconds);
    if (!clip) return "codeWord_8";
    return the<RecorderManager>().sendClip(asked.to, std::move(*clip)) ? "codeWord_11" : nullptr;
  }

  const BoxRef _meter = column({.gap = 8, .across = Align::Start}, {});
  double _startTime = 0;
  int _loudest = 20;
};
const ModuleRow<RecordModule, RecordMod> recordRow{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite
