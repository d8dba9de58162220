// The red packets on offer, one of them before it is opened, and who got what.
#include "kite/event/bag/red_packet.h"
#include "kite/kit/parts/people.h"
#include "kite/manager/bag/red_packet_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/bag_module/red_packet/envelope_module.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "look/chat.h"

namespace kite {
namespace {

using namespace engine;

RedPacketManager& packets() { return the<RedPacketManager>(); }

// Serves both RedPacketEntry and RedPacketGrab, which share the fields read here. A roleId of 0
// stands for no player, so a sign takes the place of the head, just as senderLine puts a fixed
// text in place of the name.
template <class Person>
NodeRef headOf(const Person& person, float side) {
  if (person.roleId == 0) return make<Sprite>(look::chat::sign("graduate-cap", 4, side));
  return playerHead({.head = person.head, .cap = person.maoZi, .glasses = person.yanJing}, side);
}

// The list calls this without a content and so gets the wording for gold; the flap of an envelope
// passes the real type.
std::string senderLine(const RedPacketEntry& packet, std::int32_t content = GoldPacket) {
  return getLang(content == GemPacket ? "bag_1045" : "bag_1018",
                 packet.roleId == 0 ? getLang("chat_0016") : packet.name);
}

Nodes senderOnFlap(const RedPacketEntry& packet, std::int32_t content) {
  return {headOf(packet, 88), make<Label>(senderLine(packet, content), look::titleText(24))};
}

NodeRef waitingRow(const RedPacketEntry& packet) {
  // Only a packet with status 0 and shares left is marked as new. The mark changes the label and
  // colour alone: either button sends the same request for the packet's details.
  const bool isNew = packet.status == 0 && packet.remainNum > 0;
  auto button = look::button(
      getLang(isNew ? "bag_1009" : "common_10003"),
      [id = packet.redId] { packets().reqRedpacketInfoReq(id); },
      {.kind = isNew ? look::ButtonKind::Yellow : look::ButtonKind::Blue, .width = 130});
  return infoRow({.left = headOf(packet, look::measure::itemInRow),
                  .title = senderLine(packet),
                  .text = getLang("team_1207", packet.remainNum),
                  .right = button});
}

NodeRef listSheet(const RedPacketListMod&) {
  Nodes rows;
  // The rows come from the manager at each call and no copy is kept, so a refresh after either
  // message named in listWindow is enough to bring the window up to date.
  for (const auto& packet : packets().getRedPacketList()) rows.push_back(waitingRow(packet));
  if (rows.empty()) rows = {row({make<Sprite>(look::chat::seal(96))}), note(getLang("bag_1027"))};
  return scrollBeyond(720, sheet(std::move(rows)));
}

const auto listWindow =
    sheetWindow<RedPacketListMod>({.title = "bag_packets_title",
                                   .content = listSheet,
                                   .refreshOn = messages<RedpacketListRsp, RedpacketGradRsp>()});

// The envelope before it is opened. Sender, type and id come with the data of the window, and
// nothing is asked of the server until the button sends the grab.
class GrabRedPacketModule final : public EnvelopeModule {
  const RedpacketInfoRsp& packet() const { return loadData<GrabRedPacketMod>().packet; }
  float height() const override { return 480; }
  Nodes onFlap() override { return senderOnFlap(packet().info, packet().type); }

  Nodes below() override {
    constexpr int openingSound = 3076;
    auto grab =
        look::button(getLang(packet().type == GemPacket ? "bag_1046" : "bag_1009"),
                     [id = packet().info.redId] { packets().reqRedpacketGradReq(id); },
                     {.height = look::measure::hugeButton, .width = 280, .sound = openingSound});
    return {space(), centred(getLang("mail_1147"), look::bodyText(22, look::palette::brass1)),
            space(), row({grab})};
  }
};
const ModuleRow<GrabRedPacketModule, GrabRedPacketMod> grabRow;

// Who has taken which share. It follows the others while they take theirs.
class GrabResultModule final : public EnvelopeModule {
  void doLoad() override {
    // A copy, since later notices replace parts of it. It is made before the base class loads
    // because height(), onFlap() and below() all read _result.
    _result = loadData<GrabResultMod>().result;
    EnvelopeModule::doLoad();
  }
  void registerAll() override {
    on<RedpacketSharesNotify>([this](auto& taken) {
      // A notice about another packet is passed over. For this one the whole list is replaced, and
      // the refresh works out the height, the outcome and the best share again.
      if (taken.redId != _result.sender.redId) return;
      _result.infoList = taken.infoList;
      _result.time = taken.time;
      refresh();
    });
  }
  const RedpacketGradRsp& result() const { return _result; }
  // True once as many shares are taken as the packet had. Before that the best share is not
  // marked, since a later one may be larger, and the total time is not shown.
  bool isFinished() const { return std::ssize(result().infoList) == result().ttlNum; }
  float height() const override {
    // Each share adds 62, counted from one to six: no share gives 522, three give 646, and six or
    // more give 832. Further shares are reached by scrolling.
    return 460 + 62 * std::clamp(float(result().infoList.size()), 1.f, 6.f);
  }
  Nodes onFlap() override { return senderOnFlap(result().sender, result().type); }

  std::string amountText(std::int64_t amount) const {
    return grouped(amount) + " " + getLang(result().type == GemPacket ? "chat_0019" : "chat_0020");
  }

  NodeRef outcome() const {
    const auto& shares = result().infoList;
    const auto me = the<RoleManager>().getRoleId();
    // The player's own share comes before everything else, so the reasons below are reached only
    // by someone who has none in the list.
    if (const auto own = std::ranges::find(shares, me, &RedPacketGrab::roleId); own != shares.end())
      return centred(amountText(own->num), look::titleText(44));
    const bool isSender = result().sender.roleId == me;
    // The first case that fits wins, so isGradMax hides the texts for the sender. A sender is told
    // apart by whether nobody or exactly one player has taken a share; with two or more he reads
    // the same text as the others.
    const auto* key = result().isGradMax != 0          ? "bag_1043"
                      : isSender && shares.empty()     ? "bag_1031"
                      : isSender && shares.size() == 1 ? "bag_1032"
                                                       : "bag_1014";
    return centred(getLang(key), look::bodyText(22, look::palette::brass1));
  }

  NodeRef shareRow(const RedPacketGrab& share, bool isBest) const {
    return look::inset(
        {.padding = {10, 5}, .across = Align::Fill},
        {row({.gap = 10}, {headOf(share, 46),
                           grow(column({.across = Align::Start},
                                       {make<Label>(share.name, look::bodyText(19)),
                                        make<Label>(timeFormat("%H:%M:%S", double(share.time)),
                                                    look::quietText(14))})),
                           isBest ? look::chat::tag(getLang("bag_1017")) : nullptr,
                           make<Label>(amountText(share.num), look::bodyText(19, COLOR_5))})});
  }

  Nodes below() override {
    const auto& shares = result().infoList;
    // For an empty list this is the end, which must not be read; it is read only inside the loop,
    // which then does not run. Among equal shares the first is the best: of 5, 9 and 9 the second
    // row gets the tag.
    const auto best = std::ranges::max_element(shares, {}, &RedPacketGrab::num);
    auto rows = column({.gap = 6, .across = Align::Fill}, {});
    for (const auto& share : shares)
      rows->add(shareRow(share, isFinished() && &share == &*best && share.num > 0));
    auto progress = getLang("bag_1015", shares.size(), result().ttlNum);
    if (isFinished()) progress += "  " + getLang("bag_1016", formatTime(double(result().time)));
    return {outcome(), centred(progress, look::quietText(18, look::palette::brass1)),
            grow(make<Scroll>(rows))};
  }

  RedpacketGradRsp _result;
};
const ModuleRow<GrabResultModule, GrabResultMod> resultRow;

void tapPacket(const ChatLink& link) {
  // Links of this letter count only with both words in place; others do nothing. The packet's id
  // stands at position 1.
  if (link.text(2) == "zhende" && link.text(3) == "hongbao")
    packets().reqRedpacketInfoReq(link.id(1));
}

void tapPacketLink(const ChatLink& link) {
  // Here the id stands at position 4, so a link with any other number of parts is ignored.
  if (link.size() == 4) packets().reqRedpacketInfoReq(link.id(4));
}

// Both kinds of link end in the same request as the buttons of the list, so a packet tapped in the
// chat goes the same way as one picked there.
const ChatLinkRow links[] = {{'H', tapPacket}, {'l', 999, tapPacketLink}};

}  // namespace
}  // namespace kite
