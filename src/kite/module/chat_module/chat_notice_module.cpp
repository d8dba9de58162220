#include "kite/config/chat/chat.h"
#include "kite/event/build/build.h"
#include "kite/event/event_name.h"
#include "kite/event/world/map.h"
#include "kite/kit/parts/scroll_line.h"
#include "kite/manager/activity/greetings.h"
#include "kite/module/chat_module/chat_parts.h"
#include "look/chat.h"

namespace kite {
namespace {

using namespace engine;

// Between the queues at the left edge and the small map at the right one.
constexpr Rect tickerPlace{140, 222, 334, 36};
constexpr float widestBarrage = 400;
constexpr float barrageFrom = 300;        // above the warnings of attacks, which mustn't be hidden
constexpr std::size_t longestQueue = 10;  // in a flood the oldest lines that wait are dropped
constexpr double longestWait = 30;        // seconds; who wants to know older lines opens the chat

// What passes over the main screen: announcements in the ticker, and chat lines as a barrage.
class ChatNoticeModule final : public UIModule {
  void registerAll() override {
    on<EventName::CHAT_SHOW_NOTICE>(&ChatNoticeModule::addNotice);
    on<EventName::Modulable_Load>([this](auto& opened) {
      const auto isOneOf = [&](auto... names) { return ((opened.moduleName == names) || ...); };
      const bool showsSameLines = isOneOf(typeName<ChatMod>(), typeName<QuickChatMod>());
      // The lines would hide the buttons around a base or a building.
      if (!showsSameLines && !isOneOf(typeName<MapCircleMod>(), typeName<BuildCircleMod>())) return;
      if (showsSameLines) _waiting.clear();
      _barrage->removeChildren();
      tryLater();
    });
    on<EventName::CHAT_SHOW_DANMU>([this](auto& line) {
      if (_waiting.size() >= longestQueue) _waiting.pop_front();
      _waiting.push_back(line.chatData);
      if (!_isRising) showDanMuNotice();
    });
  }

  NodeRef initUI() override {
    getRoot().setOrder(10);  // above the main screen, which may open later
    _ticker->onIdle([this] { _strip->setVisible(false); });
    _strip->setVisible(false);

    return grow(stack({}, {grow(column({.padding = {tickerPlace.x, tickerPlace.y, 0, 0},
                                        .along = Align::Start,
                                        .across = Align::Start},
                                       {_strip})),
                           grow(_barrage)}));
  }

  void addNotice(EventName::CHAT_SHOW_NOTICE& notice) {
    if (_ticker->waiting() >= longestQueue) return;
    _strip->setVisible(true);
    _ticker->push([this, id = notice.id, message = notice.chatData] {
      const auto* row = config<GongGaoCfg>().find(id);
      _ground->setColor(parseColor3b(row ? row->bg : "").value_or(look::palette::abyss).fade(0.8));
      return chatLabel(generateSimpleChatInfo(*message, ChatLinePlace::Ticker), chatTextStyle(),
                       {.chatData = message, .lookReq = true});
    });
  }

  void tryLater() {
    _isRising = true;
    addCaller("wait", [this] { showDanMuNotice(); }, 1, 0.5);
  }

  // Lines of one sender rise in the same column. They wait while a window or a guide is shown.
  void showDanMuNotice() {
    while (!_waiting.empty() &&
           double(_waiting.front()->contentInfo.sendTime) < getServerTime() - longestWait)
      _waiting.pop_front();
    _isRising = !_waiting.empty();
    if (!_isRising) return;
    if (!isMainScreenFree()) return tryLater();
    const ChatRef message = std::move(_waiting.front());
    _waiting.pop_front();
    if (std::exchange(_lastSender, message->senderInfo.playerId) != message->senderInfo.playerId)
      _isRight = !_isRight;

    auto pieces = generateSimpleChatInfo(*message);
    for (auto& piece : pieces) piece.touchable = false;
    auto text = chatLabel(std::move(pieces), chatTextStyle(18));
    auto line = stack(
        {.padding = {14, 7}},
        {grow(look::chat::bubble(look::chat::systemBubble, look::chat::Pointer::None)), text});
    const float x = _isRight ? 210 : 100;
    line->setSize(line->wantedSize(widestBarrage));
    line->setAnchor(0, 0)->setPosition(x, barrageFrom)->setOpacity(128);
    line->run(sequence({together({fadeIn(1), moveTo(1, {x, barrageFrom + 60})}),
                        call([this] { showDanMuNotice(); }), moveTo(2.5, {x, barrageFrom + 270}),
                        removeSelf()}));
    _barrage->add(line);
  }

  const Ref<Fill> _ground = make<Fill>(Size{}, look::palette::abyss);
  const Ref<ScrollLine> _ticker = make<ScrollLine>(Size{276, tickerPlace.height}, 90, 50);
  const BoxRef _strip = stack(
      {.width = tickerPlace.width, .height = tickerPlace.height},
      {grow(_ground), row({.gap = 10, .padding = {10, 0}}, {brassIcon("megaphone", 26), _ticker})});
  const NodeRef _barrage = make<Node>();
  std::deque<ChatRef> _waiting;
  bool _isRising = false, _isRight = false;
  std::int64_t _lastSender = 0;
};
const ModuleRow<ChatNoticeModule, ChatNoticeMod> noticeRow{
    {.onLayer = MAIN_LAYER, .exitClose = false}};

}  // namespace
}  // namespace kite
