#include "server/bag/red_packets.h"

#include "kite/core/random.h"
#include "kite/message/bag/bag.h"
#include "kite/message/bag/red_packet.h"
#include "kite/message/service/mail.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/looks.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/role.h"
#include "server/bag/bag.h"
#include "server/chat/chat.h"
#include "server/service/friends.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"
#include "server/topics.h"

namespace server {

struct RedPacket {
  std::int64_t id = 0;
  RoleId sender = 0;  // 0: the quiz master
  std::int32_t kind = WorldPacket;
  std::int64_t audience = 0;  // by its kind a corps, a server or a role
  std::int32_t content = GoldPacket;
  std::int64_t left = 0;  // of its gold or gems
  std::int32_t shares = 0;
  std::int64_t sentAt = 0;
  std::vector<RedPacketGrab> grabs;

  std::int32_t sharesLeft() const { return shares - std::int32_t(grabs.size()); }
  bool hasShareOf(RoleId role) const {
    return std::ranges::count(grabs, role, &RedPacketGrab::roleId) > 0;
  }
  // Until the last share was taken.
  std::int64_t seconds() const { return grabs.empty() ? 0 : grabs.back().time - sentAt; }
};

struct PacketsOpened {
  std::int32_t day = 0, count = 0;
};

namespace {

constexpr std::int32_t mostOpenedInADay = 20, packetNotice = 2, fromQuiz = 2, leftoverMail = 6;
constexpr std::size_t mostListed = 30, mostReceivers = 100;
constexpr Topic packets{TopicKind::RedPackets};
constexpr double standInSeconds = 40;  // between their grabs, which leaves the players time

// The audience number means nothing without the kind. The corps is read from the role as it is
// now, so a player who changes corps joins the audience of the new one's packets, older ones
// included.
bool isFor(const RedPacket& packet, const State& role) {
  return packet.audience == (packet.kind == CorpsPacket   ? role.get<Role>().junTuanId
                             : packet.kind == WorldPacket ? serverOf(role)
                                                          : role.roleId);
}

// A sender may look at a personal packet without being able to open it, since waitsFor asks isFor
// instead.
bool isShownTo(const RedPacket& packet, const State& role) {
  return packet.sender == role.roleId || isFor(packet, role);
}

// The test that grab and standInGrabs make before takeShare, which relies on it: it rules out a
// second share for a role and a division by zero shares.
bool waitsFor(const RedPacket& packet, const State& role) {
  return isFor(packet, role) && packet.sharesLeft() > 0 && !packet.hasShareOf(role.roleId);
}

const RedPacket& visiblePacket(const Player& p, std::int64_t id) {
  const auto* packet = p.world.all<RedPacket>().find(id);
  if (!packet || !isShownTo(*packet, p.state())) refuse(Code::RedPacketGone);
  return *packet;
}

// The quiz master has no role, so an empty one supplies the name and looks. The last field depends
// on the viewer, so an entry can't be reused for another.
RedPacketEntry entryOf(const World& world, RoleId viewer, const RedPacket& packet) {
  const Role sender = packet.sender == 0 ? Role{} : roleAt(world, packet.sender);
  const Looks looks = looksOf(sender);
  return {packet.id, packet.sender, sender.jueSeMing,    looks.head,
          looks.cap, looks.glasses, packet.sharesLeft(), packet.hasShareOf(viewer)};
}

bool hasPacketWaiting(const World& world, RoleId id) {
  return std::ranges::any_of(world.all<RedPacket>(), [&](const RedPacket& packet) {
    return waitsFor(packet, look(world, id));
  });
}

// Packets that are still to be had come first.
RedpacketListRsp listFor(const World& world, RoleId viewer, std::int32_t type) {
  RedpacketListRsp list{type};
  for (const RedPacket& packet : world.all<RedPacket>())
    if (isFor(packet, look(world, viewer))) list.infoList.push_back(entryOf(world, viewer, packet));
  std::ranges::reverse(list.infoList);
  std::ranges::stable_partition(
      list.infoList, [](auto& entry) { return entry.status == 0 && entry.remainNum > 0; });
  // Cut only after the sorting: of 25 waiting and 40 finished packets, all 25 and 5 others remain.
  if (list.infoList.size() > mostListed) list.infoList.resize(mostListed);
  return list;
}

// Call it once the table holds the new state, for flags and lists are worked out from there. The
// packet is passed along because expire has already erased it. Its online audience gets the flag;
// those who watch the topic, the sender included, get list and shares.
void tellOfChange(World& world, const RedPacket& changed) {
  for (const auto& [id, presence] : world.online)
    if (isFor(changed, look(world, id)))
      tell(world, id, RedpacketNotify{hasPacketWaiting(world, id)});
  for (const auto id : watching(world, packets)) {
    if (!isShownTo(changed, look(world, id))) continue;
    tell(world, id, listFor(world, id, RedpacketListReq::onlyRefresh));
    tell(world, id, RedpacketSharesNotify{changed.id, changed.grabs, changed.seconds()});
  }
}

// Stores the packet, and gives the span that shows it in the chat.
std::string offer(World& world, RedPacket packet) {
  auto& stored = world.all<RedPacket>().add();
  // The row's id must be copied first, since the whole row is overwritten below.
  packet.id = stored.id;
  packet.sentAt = std::int64_t(world.now);
  stored = packet;
  world.later(secondsOfDay, "redPacketExpires", packet.id);
  world.later(replyDelay(), "standInGrabs", packet.id);
  tellOfChange(world, packet);
  return markupSpan('H', {packet.id, "zhende", "hongbao", packet.sender == 0 ? fromQuiz : 0});
}

// Takes the items out of the bag, and gives their worth in gold.
std::int64_t takePackets(Player& p, std::int32_t itemId, std::int32_t count, std::int32_t kind) {
  const auto* item = config<DaoJbiaoCfg>().find(itemId);
  // goldInPacket is 0 for an unknown id, so item is read only when it exists. One item type fits
  // every kind of packet, the other only a corps packet.
  const bool fits =
      goldInPacket(itemId) > 0 && (item->itemType == ITEM_TYPE_RED_PACKET || kind == CorpsPacket);
  if (!fits || count < 1) refuse(Code::Impossible);
  if (isHuman(p.id) && levelOf(p.role) < item->lv) refuse(Code::LevelTooLow);
  take(p, itemId, count);
  return goldInPacket(itemId) * count;
}

RedpacketSendRsp send(Player& p, const RedpacketSendReq& m) {
  const bool isForCorps = m.type == CorpsPacket;
  if ((!isForCorps && m.type != WorldPacket) || m.giveNum < fewestPacketShares ||
      m.giveNum > mostPacketShares)
    refuse(Code::Impossible);
  // takePackets runs while the argument is built, before offer does, so a refusal there stores no
  // packet.
  const auto span = offer(p.world, {.sender = p.id,
                                    .kind = m.type,
                                    .audience = isForCorps ? p.role.junTuanId : serverOf(p.state()),
                                    .left = takePackets(p, m.id, m.setNum, m.type),
                                    .shares = m.giveNum});
  say(p, {.channel = isForCorps ? CorpsChannel : WorldChannel, .contentInfo = {.msg = span}});
  // World packets worth this much are announced on top of the chat line; 4 items of 50 just reach
  // it.
  constexpr std::int64_t goldForNotice = 200;
  const auto& packet = p.world.all<RedPacket>().at(SpanFields::ofSpan(span).id(1));
  if (!isForCorps && packet.left >= goldForNotice)
    announce(p.world, {TopicKind::Server, packet.audience}, packetNotice,
             {p.id, p.role.jueSeMing, packet.id});
  return {1};
}

// One of several receivers whom a private line can't reach.
const State* outOfReach(const Player& p, const std::vector<Key64Int32>& receivers) {
  for (const auto& [id, count] : receivers) {
    const State* other = receivers.size() > 1 ? findRole(p.world, id) : nullptr;
    if (other && (blocks(p.state(), id) || blocks(*other, p.id))) return other;
  }
  return nullptr;
}

// A share is random, up to twice the average, and leaves at least one for each of the others.
void takeShare(Player& p, RedPacket& packet) {
  // With 100 left in 5 shares, most is min(96, 40), so the share is 1 to 40; the last share takes
  // whatever is left. With 3 left in 5 shares, most is below 1 twice, so the first two get 0 and
  // the other three get 1 each.
  const auto others = packet.sharesLeft() - 1;
  const auto most = std::min(packet.left - others, 2 * packet.left / packet.sharesLeft());
  const auto amount = others == 0 ? packet.left : most < 1 ? 0 : random(1, most);
  const Looks looks = looksOf(p.role);
  packet.left -= amount;
  packet.grabs.push_back({p.id, p.role.jueSeMing, looks.head, looks.cap, looks.glasses, amount,
                          std::int64_t(p.world.now)});
  // An empty share was recorded above all the same and uses up the role's turn; there is just
  // nothing to give.
  if (amount > 0)
    give(p, packet.content == GemPacket ? GameDef::ITEM_GEM : GameDef::ITEM_GOLD, amount);
  tellOfChange(p.world, packet);
}

RedpacketGradRsp grab(Player& p, const RedpacketGradReq& m) {
  watch(p, packets);
  bool isOverLimit = false;
  if (const auto& seen = visiblePacket(p, m.redId); waitsFor(seen, p.state())) {
    const bool counts = seen.kind != PersonalPacket;
    // The 20th packet of the day is still opened, at a count of 19; at 20 the reply shows the
    // packet with the flag set.
    isOverLimit = counts && ofToday<PacketsOpened>(p).count >= mostOpenedInADay;
    if (!isOverLimit) takeShare(p, p.world.all<RedPacket>().change(m.redId));
    if (counts && !isOverLimit) ++ofToday<PacketsOpened>(p).count;
  }
  const auto& packet = visiblePacket(p, m.redId);
  return {entryOf(p.world, p.id, packet),
          packet.content,
          packet.shares,
          packet.grabs,
          packet.seconds(),
          isOverLimit};
}

void standInGrabs(World& world, std::int64_t id) {
  const auto* packet = world.all<RedPacket>().find(id);
  if (!packet) return;
  auto takers = standIns(world, 0);
  std::erase_if(takers, [&](RoleId taker) { return !waitsFor(*packet, look(world, taker)); });
  if (takers.empty()) return;
  Player taker(world, takers[std::size_t(random(0, std::ssize(takers) - 1))]);
  takeShare(taker, world.all<RedPacket>().change(id));
  world.later(standInSeconds, "standInGrabs", id);
}

// What nobody has taken goes back to the sender.
void expire(World& world, std::int64_t id) {
  // A copy, since the row is erased before the others are told and the rest is paid back.
  const RedPacket packet = world.all<RedPacket>().at(id);
  world.all<RedPacket>().erase(id);
  tellOfChange(world, packet);
  if (packet.left == 0 || !isHuman(packet.sender)) return;
  Player sender(world, packet.sender);
  give(sender, GameDef::ITEM_GOLD, packet.left);
  sendMail(sender, {leftoverMail, {packet.left}});
}

const Feature redPackets([] {
  answer<RedpacketSendReq>(send);
  answer<RedpacketGradReq>(grab);
  answer<RedpacketInfoReq>([](Player& p, auto& m) {
    const auto& packet = visiblePacket(p, m.redId);
    return RedpacketInfoRsp{entryOf(p.world, p.id, packet), packet.content};
  });
  answer<RedpacketListReq>([](Player& p, auto& m) {
    watch(p, packets);
    p.push(RedpacketNotify{hasPacketWaiting(p.world, p.id)});
    return listFor(p.world, p.id, m.type);
  });
  answer<BagUseRedpacketReq>([](Player& p, auto& m) {
    if (m.idList.empty() || m.idList.size() > mostReceivers) refuse(Code::Impossible);
    if (const State* other = outOfReach(p, m.idList))  // then nobody gets any
      return p.push(ErrCodeArgNotify{Code::OneReceiverBlocked, other->get<Role>().jueSeMing});
    // Each receiver gets a packet of a single share, so one grab takes all of it. The count is in
    // items: 2 worth 50 make a packet of 100.
    for (const auto& [receiver, count] : m.idList) {
      const auto span = offer(p.world, {.sender = p.id,
                                        .kind = PersonalPacket,
                                        .audience = receiver,
                                        .left = takePackets(p, m.itemId, count, PersonalPacket),
                                        .shares = 1});
      say(p, {.channel = PrivateChannel, .toId = receiver, .contentInfo = {.msg = span}});
    }
    p.push(BagUseRedpacketRsp{1});
  });
  // Another corps means other corps packets, so the flag may have changed without any packet
  // changing.
  changed<Role>([](Player& p, const Role& was) {
    if (was.junTuanId != p.role.junTuanId) p.push(RedpacketNotify{hasPacketWaiting(p.world, p.id)});
  });
  // These names must match those given to later in offer and standInGrabs.
  due("standInGrabs", [](World& world, std::int64_t id) { standInGrabs(world, id); });
  due("redPacketExpires", [](World& world, std::int64_t id) { expire(world, id); });

  answer<BagUseSmallHornReq>([](Player& p, auto& m) {
    if (m.id != GameDef::ITEM_HORN) refuse(Code::Impossible);
    if (levelOf(p.role) < hornLevel) refuse(Code::LevelTooLow);
    if (m.content.empty() || !fitsAsText(m.content, longestHornText)) refuse(Code::ChatUnfit);
    take(p, m.id, 1);
    std::ranges::replace(m.content, '\n', ' ');
    say(p, {.noticeType = 1,
            .isNormalChat = 1,
            .contentInfo = {.type = TypedContent, .msg = withoutMarkup(m.content)}});
    return BagUseSmallHornRsp{};
  });
});

}  // namespace

std::int64_t goldInPacket(std::int32_t itemId) {
  const auto* item = config<DaoJbiaoCfg>().find(itemId);
  // Both packet types keep their gold in specialType; for other items the number isn't read and
  // the answer is 0.
  const bool isPacket = item && (item->itemType == ITEM_TYPE_RED_PACKET ||
                                 item->itemType == ITEM_TYPE_RED_PACKET_TO_SEND);
  return isPacket ? item->specialType : 0;
}

void sendSystemPacket(World& world, std::int32_t server, std::int64_t gems, std::int32_t shares) {
  sayAsSystem(
      world, {TopicKind::Server, server},
      offer(world, {.audience = server, .content = GemPacket, .left = gems, .shares = shares}));
}

}  // namespace server
