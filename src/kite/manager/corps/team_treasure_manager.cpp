/*
 * Keeps the treasure counters and the three chest lists of one login, and works out from them the
 * order of chests, the daily limits and the bubble numbers. Answers fill the session in
 * registerArea, and the getters read it through info() and held(), which also work before the
 * first answer. Apart from that state, chatDataDealWith turns a tagged chat line into readable
 * text with the help of the small parsers below.
 */
#include "kite/manager/corps/team_treasure_manager.h"

#include <charconv>

#include "kite/kit/screen/gain.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_texts.h"
#include "kite/manager/service/vip_manager.h"

namespace kite {
namespace {

// Where a tag such as "<T>" or "</T>" ends, if one begins here.
std::size_t tagEnd(std::string_view text, std::size_t at, std::string_view opening) {
  // Callers keep the position inside the text, since substr throws beyond its end. 0 can mean "no
  // tag" because a real tag ends at 3 or later.
  if (!text.substr(at).starts_with(opening)) return 0;
  // isalpha is undefined for negative values, so bytes above 127 are passed as unsigned char.
  std::size_t end = at + opening.size();
  while (end < text.size() && std::isalpha(static_cast<unsigned char>(text[end]))) ++end;
  // At least one letter and then ">" are required: "<T>" gives 3, while "<>" and "<T1>" give 0.
  return end > at + opening.size() && end < text.size() && text[end] == '>' ? end + 1 : 0;
}

// With both of its tags; empty when the text has none.
std::string_view firstSpan(std::string_view text) {
  for (std::size_t begin = 0; begin < text.size(); ++begin) {
    const auto inner = tagEnd(text, begin, "<");
    if (inner == 0) continue;
    // The first closing tag ends the span whatever its name: "x<T>5#ab</T>y" gives "<T>5#ab</T>".
    for (auto at = inner; at < text.size(); ++at)
      if (const auto end = tagEnd(text, at, "</")) return text.substr(begin, end - begin);
    // If no closing tag follows the first opening one, none follows a later one either, so the
    // search can stop.
    break;
  }
  return {};
}

// The whole text must be a number: "12" gives 12, "12a" gives 0. Empty text and a number too large
// for the type give 0 too, because from_chars then leaves the value as it was.
std::int32_t wholeNumber(const std::string& text) {
  std::int32_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return end == text.data() + text.size() ? number : 0;
}

}  // namespace

void TeamTreasureManager::registerArea() {
  on<CorpsTreasureInfoRsp>(keep(_session->info));
  on<CorpsTreasureListRsp>([this](auto& list) {
    // The type less 1 is the index into the three lists, so a value out of range must not get
    // through.
    if (list.type < CorpsChests || list.type > HelpChests) return;
    // The colour is filled in from the config on arrival, because getLilst sorts by it. A chest of
    // unknown kind keeps the colour it came with.
    for (auto& chest : list.treasureList)
      if (const auto* kind = getByIdBoxCfg(chest.treasureId)) chest.color = kind->color;
    _session->lists[std::size_t(list.type) - 1] = list.treasureList;
  });
  on<CorpsTreasureOperaRsp>([](auto& done) {
    if (done.type == ClaimChest) showReceived();
  });
  askAsMember(CorpsTreasureInfoReq{}, CorpsTreasureListReq{CorpsChests},
              CorpsTreasureListReq{MyChests}, CorpsTreasureListReq{HelpChests});
}

// Before the first answer the full number of searches counts as left, as the rules give it.
CorpsTreasureInfoRsp TeamTreasureManager::info() const {
  return _session->info.value_or(
      CorpsTreasureInfoRsp{.exploreNum = treasureRules().discover_number});
}

TeamTreasureManager::Chests TeamTreasureManager::getLilst(TreasureList list) const {
  // A copy is sorted, so the held list keeps the order it came in.
  auto chests = held(list);
  std::ranges::stable_sort(chests, std::greater(), [](const TreasureChest& chest) {
    const auto& timer = chest.status == TreasureChest::Waiting ? chest.vanishRemainingTime
                                                               : chest.finishRemainingTime;
    // The sort is descending, so the time is negated to put the smaller one first: with equal
    // status and colour, 60 and 300 become -60 and -300, and 60 leads. Other chests ignore colour
    // and show the latest start first; their 0 keeps both tuples the same type, as the lambda
    // needs.
    if (chest.status == TreasureChest::Waiting || chest.status == TreasureChest::Opening)
      return std::tuple(chest.status, chest.color.value, -double(timer.sent));
    return std::tuple(chest.status, 0, double(chest.startTime));
  });
  return chests;
}

const JTBZbaoxiangCfg* TeamTreasureManager::getByIdBoxCfg(std::int32_t kind) {
  return config<JTBZbaoxiangCfg>().find(kind);
}

std::string TeamTreasureManager::getByIdBoxName(std::int32_t kind) {
  const auto* row = getByIdBoxCfg(kind);
  return row ? getLang(row->name) : "";
}

std::int32_t TeamTreasureManager::getTreasureDangCi() {
  return treasureTier(the<VipManager>().getOpenDays());
}

// The table has one price for each go, so its length is the limit: with three prices it is reached
// at a count of 3.
bool TeamTreasureManager::isSeekingLimit() const {
  return _session->info && getExploringCount() >= std::ssize(treasureRules().discover_cost);
}

bool TeamTreasureManager::isFlushLimit() const {
  return _session->info && getFlushCount() >= std::ssize(treasureRules().refresh_cost);
}

bool TeamTreasureManager::isHelpingLimit() const {
  return _session->info && getHelpingCount() >= std::ssize(treasureRules().help_cost);
}

std::int64_t TeamTreasureManager::getFlushCost(std::int32_t count) {
  return stepPrice(treasureRules().refresh_cost, count);
}

std::int64_t TeamTreasureManager::getHelpCost(std::int32_t count) {
  return stepPrice(treasureRules().help_cost, count);
}

std::int64_t TeamTreasureManager::getSeekCost(std::int32_t count) {
  return stepPrice(treasureRules().discover_cost, count);
}

int TeamTreasureManager::readyIn(TreasureList list) const {
  return int(std::ranges::count(held(list), TreasureChest::Ready, &TreasureChest::status));
}

// My own chests give a real count, while the other two lists give only 0 or 1. Three ready chests
// of mine and a bubble on both others make 5 in the total.
int TeamTreasureManager::getBubbleNum(TreasureList list) const {
  if (!the<RoleManager>().isInGroup()) return 0;
  if (list == MyChests) return getCanGetNum();
  if (held(list).empty()) return 0;
  if (list == CorpsChests)
    return _session->info && getExploringCount() == 0 && getSurplusSeekCount() > 0;
  return getHelpListCanGetNum() > 0 || (getSurplusHelpCount() > 0 && getHelpingCount() == 0);
}

int TeamTreasureManager::getBubbleNum() const {
  return getBubbleNum(CorpsChests) + getBubbleNum(MyChests) + getBubbleNum(HelpChests);
}

void TeamTreasureManager::reqCorpsTreasureOperaReq(TreasureAction action,
                                                   const TreasureChest& chest) {
  requestOnce<CorpsTreasureOperaRsp>(
      CorpsTreasureOperaReq{action, chest.uid, chest.treasureId, chest.ownerId}, action);
}

void TeamTreasureManager::chatDataDealWith(std::string& line, const Announcements& announcements) {
  const auto span = firstSpan(line);
  if (!span.starts_with("<T>")) return;
  // 3 is the length of "<T>" and 7 that of both tags, so "<T>5#ab</T>", 11 long, leaves the 4
  // characters "5#ab".
  auto fields = getStringSplit(span.substr(3, span.size() - 7), "#");
  // Two fields are then certain to exist: a missing one is empty, and extra ones are dropped.
  fields.resize(2);
  const auto id = wholeNumber(fields[0]);
  const auto format = id > 0 ? announcements(id) : "";
  // The whole line is replaced, not just the span; without a format it stays as it was.
  if (!format.empty()) line = formatText(format, getLang("team_1401"), getPZdesName(fields[1]));
}

const ManagerRow<TeamTreasureManager> teamTreasureManagerRow;

}  // namespace kite
