/*
 * Sells uniforms for a limited time and grants name frames and chat bubbles for good. A uniform is
 * bought, worn by choice and taken away by a timer; while worn it adds to units and power. Frames
 * and bubbles share one set of templates, which EarnedNameFrames and EarnedChatBubbles fill in:
 * after a change grantBoxes adds those whose condition is met, and they count as unseen until the
 * client affirms them.
 */
#include "kite/message/commander/fashion.h"
#include "kite/rule/commander/commander.h"
#include "server/answer.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/claims.h"
#include "server/commander/honors.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr auto uniformEnds = "uniformEnds";

FashionInfoRsp uniformsOf(const Player& p) {
  const auto& own = p.read<Uniforms>();
  FashionInfoRsp info{.usingId = own.inUse};
  // At least 1 second is shown for an entry whose timer has yet to fire: an end of 1000 read at
  // 1000 gives 1, not 0.
  for (const auto& [id, end] : own.endsAt)
    info.fashionList.push_back({id, std::max<std::int64_t>(1, end - std::int64_t(p.world.now))});
  return info;
}

void answerUniforms() {
  addsToUnits(
      [](const State& role, auto&, auto& sum) { addFashion(sum, role.get<Uniforms>().inUse); });
  addsPower([](const State& role) -> std::int64_t {
    const auto* worn = config<FashionPropCfg>().find(role.get<Uniforms>().inUse);
    return worn ? powerOf(worn->property) : 0;
  });
  answer<FashionInfoReq>([](Player& p, auto&) { return uniformsOf(p); });
  answer<FashionExchangeReq>([](Player& p, auto& m) {
    const auto* row = config<FashionPropCfg>().find(m.id);
    auto& own = p.get<Uniforms>();
    // A second purchase would throw away the days that are left.
    if (!row || own.endsAt.contains(m.id)) refuse(Code::Impossible);
    take(p, row->cost.id, row->cost.count);
    own.endsAt[m.id] = std::int64_t(p.world.now) + row->seconds();
    // Must run as long as endsAt says, as this timer is what removes the uniform; reading the list
    // does not drop entries that are over.
    p.later(double(row->seconds()), uniformEnds, m.id);
    return FashionExchangeRsp{m.id};
  });
  answer<FashionUseReq>([](Player& p, auto& m) {
    auto& own = p.get<Uniforms>();
    // 0 takes the uniform off and needs no ownership.
    if (m.id != 0 && !own.endsAt.contains(m.id)) refuse(Code::FashionNotOwned);
    return FashionUseRsp{own.inUse = m.id};
  });
  due(uniformEnds, [](Player& p, std::int64_t id) {
    auto& own = p.get<Uniforms>();
    own.endsAt.erase(std::int32_t(id));
    // Without this an expired uniform would go on adding its bonuses, which read inUse and not
    // endsAt.
    if (own.inUse == id) own.inUse = 0;
    p.push(uniformsOf(p));
  });
}

// Name frames and chat bubbles work alike; these two say what differs.
struct EarnedNameFrames {
  using Row = MingZiKuangCfg;
  using Info = PlayerNameBoxInfoRsp;
  using Hint = PlayerNameBoxNotify;
  // A pointer to the member of Role, so that one template can read and write either choice.
  static constexpr auto inUse = &Role::mingZiKuang;
  std::vector<std::int32_t> owned = {plainBox}, unseen;
};

struct EarnedChatBubbles {
  using Row = liaotianqipaoCfg;
  using Info = PlayerChatBoxInfoRsp;
  using Hint = PlayerChatBoxRedNotify;
  static constexpr auto inUse = &Role::qiPao;
  std::vector<std::int32_t> owned = {plainBox}, unseen;
};

template <class Boxes>
typename Boxes::Info boxesOf(const Player& p) {
  const auto& own = p.read<Boxes>();
  // A choice below plainBox, such as an unset 0, shows plainBox as in use.
  const auto inUse = std::max<std::int64_t>(plainBox, p.role.*Boxes::inUse);
  typename Boxes::Info info;
  for (const auto id : own.owned)
    info.boxList.push_back({id, id == inUse                ? ChatBox::InUse
                                : contains(own.unseen, id) ? ChatBox::New
                                                           : ChatBox::Owned});
  return info;
}

template <class Boxes>
void tellUnseen(Player& p) {
  p.push(typename Boxes::Hint{std::int32_t(p.read<Boxes>().unseen.size())});
}

template <class Boxes>
void grantBoxes(Player& p) {
  if (isStandIn(p)) return;
  for (const auto& row : config<typename Boxes::Row>()) {
    // A box once owned stays, even if its condition no longer holds.
    if (contains(p.read<Boxes>().owned, row.id) || !hasReached(p.state(), row.condition)) continue;
    p.get<Boxes>().owned.push_back(row.id);
    p.get<Boxes>().unseen.push_back(row.id);
  }
}

template <class Boxes, class InfoReq, class SetReq, class SetRsp, class AffirmReq>
void answerBoxes() {
  afterChange(grantBoxes<Boxes>);
  afterwards<Boxes>([](Player& p, auto&) { tellUnseen<Boxes>(p); });
  atLogin([](Player& p, auto&) {
    if (!p.read<Boxes>().unseen.empty()) tellUnseen<Boxes>(p);
  });
  furnishes([](Player& p, Dice&) {
    // Of the ids that leave 1 when divided by 4, such as 5 and 9, each gets the last row that it
    // has reached, since later rows overwrite earlier ones.
    for (const auto& row : config<typename Boxes::Row>())
      if (p.id % 4 == 1 && hasReached(p.state(), row.condition)) p.role.*Boxes::inUse = row.id;
  });
  answer<InfoReq>([](Player& p, auto&) { return boxesOf<Boxes>(p); });
  answer<SetReq>([](Player& p, auto& m) {
    if (!contains(p.read<Boxes>().owned, m.boxId)) refuse(Code::FashionNotOwned);
    p.role.*Boxes::inUse = m.boxId;
    p.push(boxesOf<Boxes>(p));
    return SetRsp{1};
  });
  // Changes unseen alone and leaves the box owned; the afterwards handler above then sends the new
  // count.
  answer<AffirmReq>([](Player& p, auto& m) { std::erase(p.get<Boxes>().unseen, m.boxId); });
}

const Feature fashion([] {
  answerUniforms();
  answerBoxes<EarnedNameFrames, PlayerNameBoxInfoReq, PlayerNameBoxSetReq, PlayerNameBoxSetRsp,
              PlayerNameBoxAffirmReq>();
  answerBoxes<EarnedChatBubbles, PlayerChatBoxInfoReq, PlayerChatBoxSetReq, PlayerChatBoxSetRsp,
              PlayerChatBoxAffirmReq>();
});

}  // namespace
}  // namespace server
