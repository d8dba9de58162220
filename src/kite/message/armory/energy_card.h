#pragma once
#include <vector>

#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t CardNeedsFostering = 21570;
constexpr std::int32_t CardNeedsLevels = 21571;
}  // namespace Code

struct EneCardInfoReq {};

// A card with a `weaponId` is mounted. An unlocked slot without a card is a card with item 0.
struct EneCardInfoRsp {
  std::vector<ItemData> eneCardList;
  std::vector<ItemData> pieceList;
  std::vector<ItemData> materialList;
};

// Only what changed; a count of 0 removes the entry.
struct EneCardChangeNotify {
  std::vector<ItemData> eneCardList;
  std::vector<ItemData> pieceList;
  std::vector<ItemData> materialList;
};

struct SlotDeblockReq {
  std::int32_t wpId = 0;
  std::int32_t pos = 0;  // slot
};

struct SlotDeblockRsp {
  std::int32_t result = 0;
  std::int32_t wpId = 0;
  std::int32_t pos = 0;
};

enum CardOperation : std::int32_t { MountCard = 1, RemoveCard };

struct EneCardOnOffReq {
  std::int32_t pos = 0;
  std::int32_t opType = MountCard;
  std::int32_t weaponId = 0;
  std::int32_t slot = 0;
};

struct EneCardOnOffRsp {
  std::int32_t opType = 0;
};

enum CardStore : std::int32_t { StoredCards = 1, StoredPieces };

// Takes apart `count` of what lies at `pos`, or everything at the positions of `indexList`. The
// position of a piece is its item id.
struct EneCardDecomposeReq {
  std::int32_t pos = 0;
  std::vector<std::int32_t> batchList;  // the qualities that those positions must have
  std::int32_t eneType = StoredCards;
  std::int32_t count = 0;
  std::vector<std::int32_t> indexList;
};

struct EneCardDecomposeRsp {
  std::int32_t eneType = 0;
  std::vector<KeyInt32> rewardList;
};

// Makes one card from the pieces at `pos`, or all that the pieces of some qualities are enough for.
struct EneComposeReq {
  std::int32_t pos = 0;
  std::vector<std::int32_t> batchList;
  std::int32_t useType = 0;  // 1: universal pieces make up for missing ones
};

struct EneComposeRsp {
  std::vector<KeyInt32> rewardList;
};

struct EneCardLevelReq {
  std::int32_t pos = 0;
};

struct EneCardLevelRsp {
  std::int32_t result = 0;
};

struct EneCardFosterReq {
  std::int32_t pos = 0;
  std::vector<std::int32_t> itemList;  // the position of the matching card that is used up
};

struct EneCardFosterRsp {
  std::int32_t result = 0;
};

}  // namespace kite
