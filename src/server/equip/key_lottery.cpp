#include "kite/config/equip/key_lottery.h"
#include "kite/message/equip/key_lottery.h"
#include "kite/rule/bag/item.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/days.h"
#include "server/rows.h"
#include "server/weighted.h"

namespace server {
namespace {

struct LotteryBoard {
  std::int32_t day = 0;  // on which it was dealt
  std::int32_t state = LotteryOnShow;
  std::vector<LotteryPrize> prizes;  // by place
};

void deal(LotteryBoard& board) {
  std::map<std::int32_t, std::vector<KeyLotteryPrizeCfg>> groups;
  for (const auto& row : config<KeyLotteryPrizeCfg>()) groups[row.group].push_back(row);
  board.state = LotteryOnShow;
  board.prizes.clear();
  for (const auto& [group, rows] : groups) {
    const auto [id, count] = pickByWeight(rows, &KeyLotteryPrizeCfg::weight).item;
    board.prizes.push_back({std::int32_t(board.prizes.size()) + 1, 0, id, count});
  }
}

std::int32_t prizeDrawnAs(const LotteryBoard& board, std::int32_t order) {
  const auto found = std::ranges::find(board.prizes, order, &LotteryPrize::drawIdx);
  return order > 0 && found != board.prizes.end() ? found->itemId : 0;
}

// The first visit of a day brings a new board and a free key. Multipliers that still wait for the
// next prize are open on the new board, too.
LotteryBoard& todaysBoard(Player& p) {
  auto& board = p.get<LotteryBoard>();
  if (const auto today = dayOf(p.world); std::exchange(board.day, today) != today) {
    const LotteryBoard before = board;
    deal(board);
    auto last = std::int32_t(std::ranges::count_if(before.prizes, &LotteryPrize::drawIdx));
    for (int order = 1; prizeMultiplier(prizeDrawnAs(before, last), 0) > 1; --last)
      for (auto& prize : board.prizes)
        if (prize.itemId == prizeDrawnAs(before, last)) prize.drawIdx = order++;
    give(p, GameDef::ITEM_LOTTERY_KEY, 1);
  }
  return board;
}

CmderEquipLotteryInfoRsp infoOf(const Player& p, const LotteryBoard& board) {
  return {board.state, std::int64_t(timeOn(board.day + 1) - p.world.now) + 1, board.prizes};
}

// What a chest holds is decided when it is opened, so no message can give it away before.
CmderEquipLotteryDrawRsp openChest(Player& p, const CmderEquipLotteryDrawReq& m) {
  auto& board = todaysBoard(p);
  auto& chest = required(board.prizes, std::size_t(m.drawIdx) - 1);
  const auto isClosed = [](const LotteryPrize& prize) { return int(prize.drawIdx == 0); };
  const auto opened = std::int32_t(std::ranges::count_if(board.prizes, std::not_fn(isClosed)));
  const auto* price = chestPrice(opened + 1);
  if (board.state != LotteryShuffled || !isClosed(chest) || !price) refuse(Code::Impossible);
  if (m.costType == PayKeys)
    take(p, GameDef::ITEM_LOTTERY_KEY, price->keys);
  else
    take(p, GameDef::ITEM_GOLD, price->gold);

  const auto isOrdinary = [](auto& prize) { return prizeMultiplier(prize.itemId, 0) == 1; };
  const auto ordinary = std::ranges::count_if(
      board.prizes, [&](auto& prize) { return isClosed(prize) && isOrdinary(prize); });
  // The last ordinary prize waits for the multipliers, or nothing would be left to multiply.
  const bool areMultipliersDue = ordinary == 1 && opened + 1 < std::ssize(board.prizes);
  const auto mayCome = [&](const LotteryPrize& prize) {
    return int(isClosed(prize) && !(areMultipliersDue && isOrdinary(prize)));
  };
  auto& won = board.prizes.at(std::size_t(pickByWeight(board.prizes, mayCome).sortType) - 1);
  std::swap(chest.itemId, won.itemId);
  std::swap(chest.count, won.count);
  chest.drawIdx = opened + 1;
  if (isOrdinary(chest)) {
    chest.count *= prizeMultiplier(prizeDrawnAs(board, opened), prizeDrawnAs(board, opened - 1));
    give(p, chest.itemId, chest.count);
  }
  return {chest};
}

const Feature keyLottery([] {
  answer<CmderEquipLotteryInfoReq>([](Player& p, auto&) { return infoOf(p, todaysBoard(p)); });
  answer<CmderEquipLotteryResetReq>([](Player& p, auto&) {
    auto& board = todaysBoard(p);
    // New prizes come only once all chests are open, or everybody would open only the cheap first
    // one.
    if (std::ranges::count(board.prizes, 0, &LotteryPrize::drawIdx) > 0) refuse(Code::Impossible);
    deal(board);
    p.push(infoOf(p, board));
    return CmderEquipLotteryResetRsp{};
  });
  answer<CmderEquipLotteryRelocateReq>([](Player& p, auto&) {
    todaysBoard(p).state = LotteryShuffled;
    return CmderEquipLotteryRelocateRsp{};
  });
  answer<CmderEquipLotteryDrawReq>(openChest);
  answer<CmderEquipLotteryBuyKeyReq>([](Player& p, auto& m) {
    const auto& offer = requiredRow<KeyPurchaseCfg>(m.id);
    take(p, GameDef::ITEM_GOLD, offer.gold);
    give(p, GameDef::ITEM_LOTTERY_KEY, offer.keys);
    return CmderEquipLotteryBuyKeyRsp{};
  });
});

}  // namespace
}  // namespace server
