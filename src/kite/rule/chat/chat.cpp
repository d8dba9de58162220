/*
 * Describes a role as the sender of chat messages, turns that description back into looks, and
 * works out from the tables when the quiz runs and what limits writing. Nothing is kept between
 * calls; the caller supplies the time, the language and the age of the server.
 */
#include "kite/rule/chat/chat.h"

#include "kite/config/chat/chat.h"
#include "kite/rule/common.h"
#include "kite/rule/role/edition.h"
#include "kite/rule/role/looks.h"

namespace kite {

ChatPlayerInfo chatPlayerInfo(std::int64_t roleId, const Role& role) {
  const Looks looks = looksOf(role);
  return {.playerId = roleId,
          .level = std::int32_t(role.dengJi),
          .vipLevel = std::int32_t(role.vip),
          .name = role.jueSeMing,
          .junxian = std::int32_t(role.junXian),
          .groupInfo = {role.junTuanId, role.junTuan, std::int32_t(role.junTuanPos)},
          .headerId = looks.head,
          .guajianId = looks.pendant,
          .maoziId = looks.cap,
          .yanjingId = looks.glasses,
          .biankuangId = looks.frame,
          .titleId = looks.title,
          .nameBoxId = looks.nameFrame,
          .gjName = role.gjName,
          .isTupo = role.SilingDengJi > 0,
          .chatBoxId = looks.bubble};
}

// The values are matched by position, so they must stay in the order of the members of Looks.
Looks looksOf(const ChatPlayerInfo& sender) {
  return {sender.headerId,    sender.guajianId, sender.maoziId,   sender.yanjingId,
          sender.biankuangId, sender.titleId,   sender.nameBoxId, sender.chatBoxId};
}

bool isQuizTime(bool isSunday, double secondOfDay) {
  const auto* hours = config<qiangdaqitaCfg>().find(1);
  if (isSunday || !hours) return false;
  return std::ranges::any_of(hours->time, [&](std::int32_t hhmm) {
    // The table writes times as hour and minute in one number: 1930 gives 19 * 3600 + 30 * 60 =
    // 70200. Both the first and the last second count.
    const double start = hhmm / 100 * 3600.0 + hhmm % 100 * 60;
    return secondOfDay >= start && secondOfDay <= start + hours->chixu;
  });
}

std::int32_t worldChatInterval(bool isQuiz) {
  const auto* hours = isQuiz ? config<qiangdaqitaCfg>().find(1) : nullptr;
  return hours ? hours->fayanjiange : 1;
}

std::int32_t chatLevel(std::int32_t channel, std::int32_t language, std::int32_t openDays) {
  constexpr std::int32_t traditionalLevel = 5;
  if (language != GameDef::DOMESTIC) return language == GameDef::FANTI ? traditionalLevel : 0;
  // Private chat has its own limit; all other channels share that of the world.
  return levelLimit(channel == PrivateChannel ? "siliaolvlmt" : "shijielvlmt", openDays);
}

}  // namespace kite
