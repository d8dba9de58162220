#include "kite/game/first_answers.h"

#include "kite/event/event_name.h"
#include "kite/game/game.h"

namespace kite {

FirstAnswers::FirstAnswers() {
  auto& events = the<EventManager>();
  for (const auto channel : {Net::channel, ChatNet::channel, ChatReportNet::channel}) {
    events.addEventListener<EventName::NET_SENT>(
        *this, [=, this](auto& sent) { asked(sent.message, sent.bytes, channel); }, 1, channel);
    events.addEventListener<EventName::NET_RECEIVED>(
        *this, [=, this](auto& answer) { received(answer.opcode, channel); }, 1, channel);
  }
  events.addEventListener<EventName::REQUEST_REFUSED>(*this, [this] { _questions.clear(); });
}

bool FirstAnswers::areAwaited(double since) const {
  return std::ranges::any_of(_questions, [&](const Question& question) {
    return question.time >= since && getTimerS() < question.time + longestWait;
  });
}

void FirstAnswers::clear() {
  _questions.clear();
  _answered.clear();
}

void FirstAnswers::asked(std::string_view message, std::string_view bytes,
                         EventManager::Channel channel) {
  constexpr std::string_view request = "Req";
  if (!message.ends_with(request)) return;
  message.remove_suffix(request.size());
  const auto answer = opcodeOf(std::string(message) + "Rsp");
  auto content = std::hash<std::string_view>()(bytes);
  // The time is asked for after requests that may have no answer: its own says that they have none.
  // Each question for it counts by itself, since the answer to one says nothing about the next.
  if (message == "FetchServerTime") content += ++_timesAsked;
  if (messageTypes().contains(answer) && !_answered.contains(content))
    _questions.push_back({content, answer, channel, getTimerS()});
}

// Answers come in the order of the requests, so those before it will have none.
void FirstAnswers::received(std::uint32_t opcode, EventManager::Channel channel) {
  const auto isAnswered = [&](const Question& question) {
    return question.answer == opcode && question.channel == channel;
  };
  const auto found = std::ranges::find_if(_questions, isAnswered);
  if (found == _questions.end()) return;
  for (auto each = _questions.begin(); each <= found; ++each)
    if (each->channel == channel) _answered.insert(each->content);
  std::erase_if(_questions,
                [&](const Question& question) { return _answered.contains(question.content); });
}

}  // namespace kite
