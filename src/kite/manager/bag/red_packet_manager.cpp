/*
 * Follows the server's answers about red packets, opens the windows that show them and remembers
 * which ones the player has opened or found expired. Requests go out from the header, and their
 * answers come back to the handlers here. An answer that opens the list or a single packet does so
 * only while it is still wanted.
 */
#include "kite/manager/bag/red_packet_manager.h"

#include "kite/event/bag/red_packet.h"
#include "kite/event/corps/corps.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/message/error.h"

namespace kite {

void RedPacketManager::registerAll() {
  // The list is stored in any case; the window opens only for openList, so a refresh leaves the
  // screen as it is.
  on<RedpacketListRsp>(set(*_list, &RedpacketListRsp::infoList), ifStillWanted([](auto& answer) {
                         if (answer.type == RedpacketListReq::openList) open(RedPacketListMod{});
                       }));
  on<RedpacketInfoRsp>(ifStillWanted([](auto& answer) { open(GrabRedPacketMod{answer}); }));
  on<RedpacketGradRsp>(closes<GrabRedPacketMod>(), &RedPacketManager::rspRedpacketGradRsp);
  const auto tell = [](auto& answer) { showTip(answer.result != 0 ? "bag_1026" : "bag_1025"); };
  on<RedpacketSendRsp>(tell);
  on<BagUseRedpacketRsp>(unlessOpen<GiveRedPacketsMod>(tell));
  on<ErrCodeNotify>([this](auto& refusal) {
    if (refusal.code != Code::RedPacketGone) return;
    // The refusal is laid to the packet in _asked, which reqRedpacketInfoReq sets before it sends.
    _expired->insert(*_asked);
    closeModule<GrabRedPacketMod>();
  });
  on<EventName::CORPS_LEFT>([this] {  // with its packets
    if (isOpen<RedPacketListMod>()) reqRedpacketListReq(RedpacketListReq::onlyRefresh);
    if (isOpen<GrabRedPacketMod>()) reqRedpacketInfoReq(*_asked);
  });
  on<RedpacketNotify>(set(*_iconState, &RedpacketNotify::status));
}

void RedPacketManager::rspRedpacketGradRsp(RedpacketGradRsp& answer) {
  open(GrabResultMod{answer}, Reopen::Yes);
  // Kept apart from the list, so that a packet counts as opened even if the list lacks it.
  _opened->insert(answer.sender.redId);
  const auto entry = std::ranges::find(*_list, answer.sender.redId, &RedPacketEntry::redId);
  // With ttlNum 10 and four takers, 6 are left; an entry that still says 7 is set to 6 and marked
  // as opened.
  const auto left = std::max<std::int64_t>(0, answer.ttlNum - std::ssize(answer.infoList));
  if (entry == _list->end() || entry->remainNum == left) return;
  entry->remainNum = std::int32_t(left);
  entry->status = 1;
}

bool RedPacketManager::isOpened(std::int64_t id) const {
  return _opened->contains(id) || std::ranges::any_of(*_list, [id](auto& packet) {
           return packet.redId == id && packet.status == 1;
         });
}

std::vector<ItemData> RedPacketManager::getOwnedPackets() {
  // This is a copy, so erasing from it leaves the bag alone. Items without a row are dropped as
  // well.
  auto items = the<BagManager>().getBaseBagItemsBySort(BagTab::All);
  std::erase_if(items, [](const ItemData& item) {
    const auto* row = BagManager::getItemConfig(item.itemId);
    return !row ||
           (row->itemType != ITEM_TYPE_RED_PACKET && row->itemType != ITEM_TYPE_RED_PACKET_TO_SEND);
  });
  return items;
}

const ManagerRow<RedPacketManager> redPacketManagerRow;

}  // namespace kite
