/*
 * Keeps a player's options, signature and pictures, and decides which pictures may be worn. Every
 * way to put one on goes through wearPicture(), which asks mayWear(). The same test runs again
 * after changes, so that a picture goes when its condition no longer holds. The list of pictures
 * holds only those bought or given; others can be allowed by the player's role, titles or rank.
 */
#include "server/role/settings.h"

#include "kite/message/role/option.h"
#include "kite/message/service/friends.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/pictures.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/commander/honors.h"
#include "server/corps/title.h"
#include "server/rows.h"

namespace server {

struct PlayerSettings {
  // By the option's key. An option that was never set has no entry and isn't sent.
  std::map<std::int32_t, std::int32_t> options;
  std::vector<std::int32_t> pictures;  // bought or given
};

namespace {

constexpr std::uint16_t lastOption = 32;

std::int64_t powerRankOf(Player& p) {
  const auto isAhead = [&](auto& other) {
    return serverOf(other.second) == serverOf(p.state()) &&
           other.second.template get<Role>().zhanDouLi > p.role.zhanDouLi;
  };
  // Only greater power counts as ahead, so equals share a rank: powers of 900, 700 and 700 give
  // ranks 1, 2 and 2.
  return std::ranges::count_if(p.world.roles, isAhead) + 1;
}

bool mayWear(Player& p, std::int32_t id, std::int32_t kind) {
  // Taking something off is always allowed, and the pendant of the corps title needs no row in the
  // table. Everything else must pass all the conditions below; a chenghaoID or ranking of 0 sets
  // none. The rank comes last, as it takes a pass over all roles.
  if (id == 0 || (kind == PendantPicture && id == corpsTitlePendant(p))) return true;
  const auto* row = config<TouXiangCfg>().find(id);
  return row && row->kind == kind &&
         mayWearPicture(*row, p.role, p.read<PlayerSettings>().pictures) &&
         (row->chenghaoID == 0 || ownsTitle(p.state(), row->chenghaoID)) &&
         (row->ranking == 0 || powerRankOf(p) <= row->ranking);
}

// Posts, VIP trials and high ranks end, and with them the pictures that they allow.
void dropLostPictures(Player& p) {
  if (isStandIn(p)) return;
  constexpr std::int64_t plainHead = 1;
  // Counts through the kinds from first to last, so their numbers have to be consecutive and each
  // needs an attribute.
  for (std::int32_t kind = HeadPicture; kind <= FramePicture; ++kind) {
    auto& worn = p.role.*pictureAttribute(kind);
    // A lost head is replaced by the plain one; other kinds are left bare.
    if (!mayWear(p, std::int32_t(worn), kind)) worn = kind == HeadPicture ? plainHead : 0;
  }
}

const Feature settings([] {
  afterChange(dropLostPictures);
  answer<SystemOptionInfoReq>([](Player& p, auto&) {
    SystemOptionInfoRsp all;
    for (const auto& [key, value] : p.read<PlayerSettings>().options)
      all.infoList.push_back({std::uint16_t(key), std::uint16_t(value)});
    return all;
  });
  answer<SystemOptionReq>([](Player& p, auto& m) {
    // Keys run from 1 to 32, which also limits how many entries a player can store.
    if (m.key == 0 || m.key > lastOption) refuse(Code::Impossible);
    p.get<PlayerSettings>().options[m.key] = m.value;
    return SystemOptionRsp{m.key, m.value};
  });
  answer<SystemOptionSignReq>([](Player& p, auto& m) {
    if (!fitsOnLine(m.sign, longestSignature)) refuse(Code::SignatureUnfit);
    p.role.qianMing = m.sign;
    return SystemOptionSignRsp{};
  });
  answer<SystemOptionHeadReq>([](Player& p, auto& m) {
    if (!wearPicture(p, m.headId, m.type)) refuse(Code::PictureNotOwned);
    return SystemOptionHeadRsp{};
  });
  answer<PlayerdressupReq>([](Player& p, auto& m) {
    if (m.dressupList.size() > FramePicture) refuse(Code::Impossible);
    // Puts each piece on and strikes it from the list if that worked, so the answer names the
    // pieces that were not put on.
    std::erase_if(m.dressupList,
                  [&](const KeyInt32& piece) { return wearPicture(p, piece.key, piece.value); });
    return PlayerdressupRsp{m.dressupList};
  });
  answer<SystemBuyHeadInfoReq>(
      [](Player& p, auto&) { return SystemBuyHeadInfoRsp{p.read<PlayerSettings>().pictures}; });
  answer<SystemHeadBuyReq>([](Player& p, auto& m) {
    const auto price = requiredRow<TouXiangCfg>(m.id).cost_jinbi;
    auto& owned = p.get<PlayerSettings>().pictures;
    // Only prices above pictureFromItem can be paid here, and a picture already owned is refused
    // before any gold is taken.
    if (price <= pictureFromItem || std::ranges::count(owned, m.id) > 0) refuse(Code::Impossible);
    take(p, GameDef::ITEM_GOLD, price);
    owned.push_back(m.id);
    return SystemHeadBuyRsp{m.id};
  });
});

}  // namespace

bool wearPicture(Player& p, std::int32_t id, std::int32_t kind) {
  // The kind can come straight from a request; one without an attribute gives null and is turned
  // down.
  const auto attribute = pictureAttribute(kind);
  if (!attribute || !mayWear(p, id, kind)) return false;
  p.role.*attribute = id;
  return true;
}

void grantPicture(Player& p, std::int32_t id) {
  auto& owned = p.get<PlayerSettings>().pictures;
  // A picture given twice is listed once, but the client gets the list either way.
  if (std::ranges::count(owned, id) == 0) owned.push_back(id);
  p.push(SystemBuyHeadInfoRsp{owned});
}

// False for a picture that the player may wear only by role, title or rank, since those are not in
// the list.
bool ownsPicture(const Player& p, std::int32_t id) {
  return std::ranges::count(p.read<PlayerSettings>().pictures, id) > 0;
}

}  // namespace server
