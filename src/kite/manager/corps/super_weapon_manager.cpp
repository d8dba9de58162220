/*
 * Keeps the player's weapon bag, production queue, relocation invitations and incoming missiles in
 * step with the server for one login, and answers questions about them. registerAll ties each
 * message to a change of the session. The request methods only send, so the session changes when
 * the answer or a notice arrives. The family lists walk the config table in its own order, leave
 * out what isMade refuses, and match bag entries to families through superWeaponFamily.
 */
#include "kite/manager/corps/super_weapon_manager.h"

#include "kite/event/world/map.h"
#include "kite/event/world/scene.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/bulletin.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/world/world_util.h"

namespace kite {
namespace {

WorldUtil::Tile showTile(std::int32_t pos) {
  const auto tile = WorldUtil::numToTile(pos);
  goToTile(WORLD_SCENE, tile.x, tile.y);
  return tile;
}

// The index is a static local, so it is built on the first call and then shared by both list
// methods.
const std::vector<const SuperWeaponListCfg*>& familiesInOrder() {
  static TableIndex<SuperWeaponListCfg> families{{.order = &SuperWeaponListCfg::order}};
  return families[0];
}

}  // namespace

void SuperWeaponManager::registerAll() {
  on<SuperWeaponProduceQueueRsp>(set(_session->queue, &SuperWeaponProduceQueueRsp::produceQueue));
  on<SuperWeaponBagRsp>([this](auto& bag) {
    // The answer is the whole bag, so clearing first drops weapons that are no longer listed.
    _session->bag.clear();
    // Entries without a positive count are left out. getQuanTuanQianChengId and getMaxLvWeaponById
    // look only at whether a weapon is in the bag, so a zero entry would pass for an owned one.
    for (const auto& [weaponId, count] : bag.itemList)
      if (count > 0) _session->bag[weaponId] = count;
  });
  on<DeproduceTechRsp>([this](auto& ended) {
    std::erase_if(_session->queue, [&](auto& order) { return order.techId == ended.techId; });
    if (!ended.timeOut) showTip("super_0010");
  });
  on<UseSuperWeaponRsp>(
      closes<SuperUseItemMod, SuperUsePosMod, SuperSearchNameMod, SuperQuickUseMod>(),
      &SuperWeaponManager::rspUse);

  // The received list replaces the held one, so it has to be put in deadline order again.
  on<SuperWeaponMigrateInfoRsp>(set(_session->invites, &SuperWeaponMigrateInfoRsp::inviteInfoList),
                                &SuperWeaponManager::sortInvites);
  on<SuperWeaponMigrateNotify>([this](auto& change) {
    // The held copy goes first whatever opType says, so a repeated notice replaces an invitation
    // instead of doubling it. Only opType 0 then adds it; any other value is just a removal.
    removeInvite(change.inviteInfo.inviterId, change.inviteInfo.deadline);
    if (change.opType != 0) return;
    showBulletin(getLang("super_invite_heard", subColorStr(change.inviteInfo.inviterName)),
                 Bulletin::News, typeName<SuperWeaponMod>());
    _session->invites.push_back(change.inviteInfo);
    sortInvites();
  });
  on<SupuerWeaponMigrateRsp>([this](auto& answer) {
    // Accepted or declined, the invitation is used up. Only an accepted one goes on to show the
    // new place.
    removeInvite(answer.inviterId, answer.deadline);
    if (Answer(answer.opType) != Answer::Accept) return;
    const auto [x, y] = showTile(answer.pos);
    showTip("super_0023", x, y);
  });
  on<EventName::CORPS_LEFT>([this] { _session->invites.clear(); });

  // The handler writes its answer into the event itself; the id is 0 when no relocation weapon is
  // owned.
  on<EventName::CORPS_MOVE_WEAPON>([this](auto& weapon) { weapon.id = getQuanTuanQianChengId(); });
  askAt(When::Entry, SuperWeaponBagReq{});

  // The alarm compares the push with the missiles already held, so it must come before the step
  // that replaces them; afterwards each id would be found and no bulletin would appear. With
  // missile 7 held, a push of 7 and 8, both aimed at the player, raises one bulletin, for 8.
  on<MissileTargetNotify>(
      [this](auto& push) {
        for (const auto& missile : push.infoList)
          if (missile.defId == Game::current().roleId() &&
              std::ranges::count(_session->missiles, missile.id, &MissileInfo::id) == 0)
            showBulletin(getLang("super_alarm_bar", colored(subColorStr(missile.atkName), COLOR_6)),
                         Bulletin::Danger);
      },
      set(_session->missiles, &MissileTargetNotify::infoList));
  on<MissileHitNotify>([] { the<TipsWordManager>().showKeyWithBg("super_0037"); });
  on<MissileLocationRsp>(ifStillWanted([](auto& answer) { showTile(answer.pos); }));
  on<MissileTargetInfoRsp>(
      ifStillWanted([](auto& answer) { open(MissileAlarmMod{answer.info}, Reopen::Yes); }));
}

// Takes the used weapon from the bag, then reports the outcome by the way the weapon is used. The
// bag comes first, so an answer with useResult 0 takes one off as well.
void SuperWeaponManager::rspUse(UseSuperWeaponRsp& answer) {
  auto& bag = _session->bag;
  // The count falls only if the weapon is held: 3 becomes 2 and stays, 1 becomes 0 and the entry
  // is erased, which keeps zero counts out of the bag.
  if (const auto held = bag.find(answer.weaponId); held != bag.end() && --held->second <= 0)
    bag.erase(held);
  const auto* weapon = getSuperWeaponCfgById(answer.weaponId);
  const auto name = weapon ? getLang(weapon->name) : "";
  if (answer.useResult == 0) return showTip("super_0017", name);
  switch (answer.useType) {
    case UsedAtOnce:
      return showTip("super_0021", name);
    case UsedOnTile:
      return showTip("super_0022");
    case UsedOnName:
      // Without a position there is no tile to show, and front() on an empty list would be
      // undefined.
      if (answer.args1.empty()) return showTip("super_0015");
      showTip(superWeaponFamily(answer.weaponId) == trackerFamily ? "super_0019" : "super_0020");
      showTile(answer.args1.front());
      return;
    case UsedAsMissile:
      if (!answer.args1.empty()) dispatchEvent(EventName::LAUNCH_MISSILE{answer.args1.front()});
      return;
  }
}

// Puts the earliest deadline first; invitations with equal deadlines keep their order.
void SuperWeaponManager::sortInvites() {
  std::ranges::stable_sort(_session->invites, {}, &RelocationInvite::deadline);
}

// Both values must match, so another invitation from the same inviter with a different deadline
// stays.
void SuperWeaponManager::removeInvite(std::int64_t inviterId, std::int64_t deadline) {
  std::erase_if(_session->invites, [=](auto& held) {
    return held.inviterId == inviterId && held.deadline == deadline;
  });
}

const SuperWeaponCfg* SuperWeaponManager::getSuperWeaponCfgById(std::int32_t weaponId) {
  return config<SuperWeaponCfg>().find(weaponId);
}

std::vector<SuperWeaponManager::Family> SuperWeaponManager::getSuperWeaponList() {
  std::vector<Family> list;
  for (const auto* row : familiesInOrder())
    if (isMade(row->id)) list.push_back({row->id, !isAllowed(*row)});
  // False sorts before true, and the stable sort keeps the table's order within each half: 1
  // locked, 2 open, 3 open becomes 2, 3, 1.
  std::ranges::stable_sort(list, {}, &Family::isLock);
  return list;
}

// Worked out anew on each call. Without a corps record the building level counts as 0.
bool SuperWeaponManager::isAllowed(const SuperWeaponListCfg& family) {
  return isFamilyOpen(family, the<TeamManager>().getSuperWeaponBuildLv(), role().junTuanPos,
                      the<RoleManager>().getLeader());
}

// Only the missile family depends on the edition; the others are always made.
bool SuperWeaponManager::isMade(std::int32_t family) {
  return family != missileFamily || !isFantiGloal();
}

// Groups the bag by family, leaving out families of which nothing is owned. Two weapons of one
// family with counts 2 and 3 give one entry with totalNum 5.
std::vector<SuperWeaponManager::BagFamily> SuperWeaponManager::getSuperWeaponBgList() const {
  std::vector<BagFamily> list;
  for (const auto* row : familiesInOrder()) {
    if (!isMade(row->id)) continue;
    BagFamily family{row->id};
    for (const auto& [weaponId, count] : _session->bag) {
      if (superWeaponFamily(weaponId) != row->id) continue;
      family.totalNum += count;
      family.list.push_back({weaponId, count});
    }
    if (!family.list.empty()) list.push_back(std::move(family));
  }
  return list;
}

std::int32_t SuperWeaponManager::getQuanTuanQianChengId() const {
  // The map is walked by rising id, so the first match is the lowest.
  for (const auto& [weaponId, count] : _session->bag)
    if (superWeaponFamily(weaponId) == relocationFamily) return weaponId;
  return 0;
}

std::int32_t SuperWeaponManager::getMaxLvWeaponById(std::int32_t family) const {
  std::int32_t highest = 0;
  // There is no early return: each later match has a higher id and overwrites the last, and 0
  // remains when nothing matches.
  for (const auto& [weaponId, count] : _session->bag)
    if (superWeaponFamily(weaponId) == family) highest = weaponId;
  return highest;
}

void SuperWeaponManager::toUseSuperWeapon(std::int32_t weaponId) {
  const auto* weapon = getSuperWeaponCfgById(weaponId);
  // A weapon without a config row is handled as type 0.
  switch (weapon ? weapon->usetype : 0) {
    case UsedAtOnce:
      return open(SuperUseItemMod{weaponId});
    case UsedOnTile:
      return open(SuperUsePosMod{weaponId});
    case UsedOnName:
      return open(SuperSearchNameMod{weaponId});
    case UsedAsMissile:
      go({.scene = WORLD_SCENE});
      return showTip("super_0047");
  }
}

void SuperWeaponManager::reqProduce(std::int32_t weaponId, std::int32_t techId) {
  requestOnce<SuperWeaponProduceRsp>(SuperWeaponProduceReq{weaponId, techId}, techId);
}

void SuperWeaponManager::cancelOrder(const SuperWeaponOrder& order) {
  requestOnce<DeproduceTechRsp>(DeproduceTechReq{order.techId, order.doneSecs, order.amount},
                                order.techId);
}

// The answer travels as its number, 1 to accept and 2 to decline, and the response handler in
// registerAll turns opType back into an Answer.
void SuperWeaponManager::reqMigrate(const RelocationInvite& invite, Answer answer) {
  requestOnce<SupuerWeaponMigrateRsp>(
      SupuerWeaponMigrateReq{invite.inviterId, invite.pos, invite.deadline, std::int32_t(answer)});
}

void SuperWeaponManager::reqMissileLocation(std::int64_t id, std::int64_t defId) {
  request(MissileLocationReq{id, defId});
}

const ManagerRow<SuperWeaponManager> superWeaponManagerRow;

}  // namespace kite
