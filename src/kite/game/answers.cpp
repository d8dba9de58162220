/*
 * Matches incoming messages to the requests that caused them, using one list of sent requests in
 * the order of sending. A sent message adds an entry; an answer removes its entry and the earlier
 * ones of the same channel, since order holds only within a channel. A refusal names no request,
 * so it puts all the open ones of its channel in doubt. Windows then ask what is still awaited, or
 * when the message now being heard was requested.
 */
#include "kite/game/answers.h"

#include <algorithm>
#include <ranges>

#include "kite/event/event_name.h"

namespace kite {

Answers::Answers() {
  auto& events = the<EventManager>();
  for (const auto channel : {Net::channel, ChatNet::channel, ChatReportNet::channel}) {
    events.addEventListener<EventName::NET_SENT>(
        *this, [=, this](auto& sent) { asked(sent.message, sent.bytes, channel); }, 1, channel);
    events.addEventListener<EventName::NET_RECEIVED>(
        *this, [=, this](auto& answer) { received(answer.opcode, channel); }, 1, channel);
    events.addEventListener<EventName::NET_HEARD>(
        *this, [this](auto&) { _isHearing = false; }, 1, channel);
  }
}

bool Answers::areAwaited(double since) const {
  return std::ranges::any_of(_questions, [&](const Question& question) {
    return question.time >= since && getTimerS() < question.time + longestWait &&
           !question.isNotice && !question.mayBeRefused && !_answered.contains(question.content);
  });
}

// For a push this is infinity, which is later than any opening of a window, so the steps of
// ifAskedHere() run for it too.
double Answers::askedAt(std::uint32_t message) const {
  return message == _lastMessage ? _lastAskedAt : never;
}

// A refusal also leaves _lastAskedAt infinite, so it has to be excluded by its opcode.
bool Answers::isHearingPush() const {
  return _isHearing && _lastAskedAt == never && !isRefusal(_lastMessage);
}

// Only the newest request can be followed, within 0.1 s: one sent at 12.00 accepts a follower at
// 12.05 but not at 12.20.
bool Answers::follow(std::function<void(bool)> told) {
  if (_questions.empty() || _questions.back().time < getTimerS() - moment) return false;
  _questions.back().followers.push_back(std::move(told));
  return true;
}

void Answers::forgetAskedNow() {
  for (const Question& question : _questions)
    if (question.time >= getTimerS() - moment) _answered.erase(question.content);
}

void Answers::clear() {
  // Followers hear false before their questions vanish, unless a refusal has told them already.
  std::ranges::for_each(_questions, doubt);
  _questions.clear();
  _expected.clear();
  _answered.clear();
}

void Answers::asked(std::string_view message, std::string_view bytes,
                    EventManager::Channel channel) {
  constexpr std::string_view request = "Req";
  auto answers = std::exchange(_expected, {});
  const bool isNamedLikeIt = answers.empty();
  if (isNamedLikeIt && message.ends_with(request)) {
    message.remove_suffix(request.size());
    answers = {opcodeOf(std::string(message) + "Rsp")};
  }
  std::erase_if(answers, [](std::uint32_t answer) { return !messageTypes().contains(answer); });
  // A request without a known answer type still gets an entry on the game channel, closed by the
  // next time answer. Areas that wait for answers skip it.
  const bool isNotice = isNamedLikeIt && answers.empty() && channel == Net::channel;
  if (isNotice) answers = {opcodeOf("FetchServerTimeRsp")};
  if (answers.empty()) return;
  _questions.push_back(
      {std::hash<std::string_view>()(bytes), std::move(answers), channel, getTimerS(), isNotice});
}

void Answers::received(std::uint32_t message, EventManager::Channel channel) {
  _isHearing = true;
  _lastMessage = message;
  _lastAskedAt = never;
  const auto isHere = [=](const Question& question) { return question.channel == channel; };
  if (isRefusal(message)) {
    std::ranges::for_each(_questions | std::views::filter(isHere), doubt);
    return;
  }
  // The first request waiting for it. One that may have been refused counts only if no later one
  // waits.
  auto end = _questions.begin();
  // With A, B and C waiting for the same message, it goes to A if none is in doubt, to B if only A
  // is, and to C if all are.
  for (auto each = _questions.begin(); each != _questions.end(); ++each) {
    if (!isHere(*each) || std::ranges::count(each->answers, message) == 0) continue;
    end = std::next(each);
    if (!each->mayBeRefused) break;
  }
  if (end == _questions.begin()) return;
  _lastAskedAt = std::prev(end)->time;
  const auto followers = std::move(std::prev(end)->followers);
  // Those before it will have no answer.
  const auto left = std::stable_partition(_questions.begin(), end, std::not_fn(isHere));
  // Doubted requests are not marked as answered, so sending the same content again makes windows
  // wait for it.
  for (auto each = left; each != end; ++each)
    if (!each->mayBeRefused) _answered.insert(each->content);
  _questions.erase(left, end);
  // The followers were moved out and the entries erased first, because a follower may send a
  // request, which changes _questions.
  for (const auto& told : followers) told(true);
}

void Answers::doubt(Question& question) {
  // The flag stays set, so a second refusal does not tell the followers again.
  if (std::exchange(question.mayBeRefused, true)) return;
  for (const auto& told : question.followers) told(false);
}

bool isRefusal(std::uint32_t message) {
  return message == opcodeOf("ErrCodeNotify") || message == opcodeOf("ErrCodeArgNotify") ||
         message == opcodeOf("ErrTextNotify");
}

}  // namespace kite
