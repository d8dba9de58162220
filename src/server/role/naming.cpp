/*
 * Gives a player a name, at first for nothing and later for a card, and suggests free names to
 * newcomers. The first naming and a later renaming both go through rename(), which checks the
 * name, notes the former one and then sets the new one. The suggestions use the same test for
 * taken names. The first naming also sets the gender and puts on the chosen pictures, and the
 * request for renaming serves as well to trade in the newcomer's card.
 */
#include <algorithm>

#include "kite/message/role/naming.h"
#include "kite/message/role/option.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/pictures.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/names.h"
#include "server/pay.h"
#include "server/role/settings.h"

namespace server {
namespace {

// The game itself writes under these names.
constexpr std::string_view officialNames[] = {"Headquarters", "System", "Announcement"};

// Names that differ only in upper and lower case would be taken for each other.
bool isTaken(const World& world, const std::string& name, RoleId byOtherThan) {
  // An owner of 0 means that nobody has the name. Players may keep their own name or change its
  // case, so they pass their own id; with 0 for `byOtherThan`, every owner counts.
  const RoleId owner = roleNamed(world, name);
  return (owner != 0 && owner != byOtherThan) ||
         std::ranges::any_of(officialNames,
                             [&](std::string_view official) { return sameWord(official, name); });
}

// Both checks come before anything is written. The former name has to be kept before the last
// line, since `former` is a reference to the field that is overwritten there.
void rename(Player& p, const std::string& name) {
  if (!fitsAsName(name)) refuse(Code::NameUnfit);
  if (isTaken(p.world, name, p.id)) refuse(Code::NameTaken);
  if (const auto& former = p.role.jueSeMing; !former.empty() && former != name)
    keepFormerName(p.world, &FormerNames::ofPlayers, former, p.id);
  p.role.jueSeMing = name;
}

// Trades in the newcomer's card of a player who has outgrown it.
void tradeIn(Player& p) {
  const auto* card = config<DaoJbiaoCfg>().find(GameDef::ITEM_NEWPLAYER);
  // The level has to be above lv_2; a player exactly at it is still refused.
  if (!card || levelOf(p.role) <= card->lv_2) refuse(Code::LevelTooLow);
  take(p, card->id, 1);
  giveContents(p, card->id);
  p.push(BagUseItemRsp{card->id, 1});
}

// Held in the world's shared data, so that the count goes on across requests and players.
struct NameCount {
  std::int32_t offered = 0;
};

std::string randomName(World& world) {
  constexpr std::string_view first[] = {"Iron",  "Storm", "North", "Silent", "Red",   "Steel",
                                        "Night", "Sea",   "Wild",  "Gray",   "Swift", "Bold"};
  constexpr std::string_view second[] = {"Fox",  "Wolf",  "Hawk", "Bear", "Shark", "Raven", "Tiger",
                                         "Lynx", "Otter", "Owl",  "Crow", "Viper", "Eagle"};
  for (;;) {
    // Both lists have no common divisor, so that every pair comes before one comes again.
    const int n = world.shared.get<NameCount>().offered++;
    // There are 12 * 13 = 156 pairs. Number 0 gives IronFox and 13 gives StormFox; 156 starts
    // round 1 and gives IronFox1, so that the names never run out.
    const int round = n / int(std::size(first) * std::size(second));
    std::string name(first[std::size_t(n) % std::size(first)]);
    name += second[std::size_t(n) % std::size(second)];
    if (round > 0) name += std::to_string(round);
    if (!isTaken(world, name, 0)) return name;
  }
}

}  // namespace

const Feature naming([] {
  answer<RandomNameReq>([](Player& p, auto&) { return RandomNameRsp{randomName(p.world)}; });
  answer<NamingReq>([](Player& p, auto& m) {
    // Once; later names cost a card.
    if (!p.role.jueSeMing.empty() && p.role.jueSeMing != m.name) refuse(Code::Impossible);
    rename(p, m.name);
    p.role.xingBie = m.gender;
    // An id of 0 leaves that place bare, which wearPicture() allows for each of these kinds.
    const std::pair<PictureKind, std::int32_t> looks[] = {{HeadPicture, m.head},
                                                          {PendantPicture, m.guajian},
                                                          {CapPicture, m.cap},
                                                          {GlassesPicture, m.glass}};
    for (const auto& [kind, id] : looks)
      if (!wearPicture(p, id, kind)) refuse(Code::PictureNotOwned);
    return NamingRsp{m.name};
  });
  answer<RenameReq>([](Player& p, auto& m) {
    // For card type 1 the new name is ignored.
    if (m.cardType == 1) return tradeIn(p);
    // rename() would accept the player's own name, and a card would be spent for no change.
    if (m.newName == p.role.jueSeMing) refuse(Code::NameTaken);
    rename(p, m.newName);
    const auto owns = [&](std::int32_t id) { return owned(p, NeedKind::Item, id) > 0; };
    take(p, nameCard(levelOf(p.role), owns), 1);
    p.push(NamingRsp{m.newName});
  });
});

}  // namespace server
