#pragma once
#include "kite/event/corps/super_weapon.h"
#include "kite/game/base_manager.h"
#include "kite/game/open_requests.h"
#include "kite/rule/corps/super_weapon.h"

namespace kite {

// The player's super weapons and those being made, invitations to relocate, and missiles in flight.
class SuperWeaponManager final : public BaseManager {
 public:
  struct Family {
    std::int32_t id = 0;
    bool isLock = false;
  };
  struct BagFamily {
    std::int32_t id = 0;
    std::int64_t totalNum = 0;
    std::vector<KeyInt32> list;  // weapon and count, the lowest level first
  };

  static const SuperWeaponCfg* getSuperWeaponCfgById(std::int32_t weaponId);
  static std::vector<Family> getSuperWeaponList();          // the open ones first
  static bool isAllowed(const SuperWeaponListCfg& family);  // by the player's corps and post
  static bool isMade(std::int32_t family);                  // in this edition
  std::vector<BagFamily> getSuperWeaponBgList() const;
  std::int32_t getQuanTuanQianChengId() const;  // the lowest relocation weapon owned; 0: none
  std::int32_t getMaxLvWeaponById(std::int32_t family) const;
  const std::vector<SuperWeaponOrder>& getSuperWeaponProducingList() const {
    return _session->queue;
  }
  const std::vector<RelocationInvite>& getJuntuanqianxiList() const { return _session->invites; }
  const std::vector<MissileInfo>& getMissileTargetList() const { return _session->missiles; }
  void setLastName(std::string name) { _session->lastName = std::move(name); }
  const std::string& getLastName() const { return _session->lastName; }

  // Leads to where the weapon is used.
  static void toUseSuperWeapon(std::int32_t weaponId);

  void reqProduce(std::int32_t weaponId, std::int32_t techId);
  void reqProduceQueue() { request(SuperWeaponProduceQueueReq{}); }
  void reqBag() { request(SuperWeaponBagReq{}); }
  void cancelOrder(const SuperWeaponOrder& order);
  void reqUse(const UseSuperWeaponReq& use) { requestOnce<UseSuperWeaponRsp>(use); }
  void reqMigrateInfo() { request(SuperWeaponMigrateInfoReq{}); }
  enum class Answer : std::int32_t { Accept = 1, Decline };
  void reqMigrate(const RelocationInvite& invite, Answer answer);
  void reqMissileTargetInfo(std::int64_t id = 0) { request(MissileTargetInfoReq{id}); }
  void reqMissileLocation(std::int64_t id, std::int64_t defId);

 private:
  struct Session {
    std::map<std::int32_t, std::int32_t> bag;
    std::vector<SuperWeaponOrder> queue;
    std::vector<RelocationInvite> invites;
    std::vector<MissileInfo> missiles;
    std::string lastName;
  };
  void registerAll() override;
  void rspUse(UseSuperWeaponRsp& answer);
  void sortInvites();
  void removeInvite(std::int64_t inviterId, std::int64_t deadline);

  PerLogin<Session> _session{this};
};

}  // namespace kite
