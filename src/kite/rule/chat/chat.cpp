#include "kite/rule/chat/chat.h"

#include "kite/config/chat/chat.h"
#include "kite/rule/role/looks.h"

namespace kite {

ChatPlayerInfo chatPlayerInfo(std::int64_t roleId, const Role& role) {
  const Looks looks = looksOf(role);
  return {.playerId = roleId,
          .level = std::int32_t(role.dengJi + role.SilingDengJi),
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

Looks looksOf(const ChatPlayerInfo& sender) {
  return {sender.headerId,    sender.guajianId, sender.maoziId,   sender.yanjingId,
          sender.biankuangId, sender.titleId,   sender.nameBoxId, sender.chatBoxId};
}

bool isQuizTime(bool isSunday, double secondOfDay) {
  const auto* hours = config<qiangdaqitaCfg>().find(1);
  if (isSunday || !hours) return false;
  return std::ranges::any_of(hours->time, [&](std::int32_t hhmm) {
    const double start = hhmm / 100 * 3600.0 + hhmm % 100 * 60;
    return secondOfDay >= start && secondOfDay <= start + hours->chixu;
  });
}

}  // namespace kite
