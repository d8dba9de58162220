#pragma once
#include <map>

#include "kite/event/jump.h"
#include "kite/game/base_manager.h"
#include "kite/message/login/login.h"
#include "kite/message/role/role.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/role/gates.h"
#include "kite/rule/role/role.h"

namespace kite {

enum class LevelLimit : std::uint8_t {
  PrivateChat,
  WorldChat,
  MessageBoard,
  PersonalMail,
  CorpsMail
};
enum class ShareTo : std::uint8_t {
  PrivateChat = 1,
  WorldChat,
  CorpsChat,
  Text = 31,
  Picture,
  WebPage
};
enum class Queue : std::uint8_t { JianZaoDL, ZhiZaoDL, KeJiDL, ShengChanDL };
enum class Notice : std::uint8_t { KONA_RUIN_PAY_BACK, KONA_REPAIR, KONA_CHANGE_MEMBER };

// The player's attributes, such as role().jinBi. Before the login they have their defaults.
const Role& role();

// The player's own record: the attributes that every feature reads, and what else the server says
// about the player. It tells of changes by the events in kite/event/role/role.h.
class RoleManager final : public BaseManager {
 public:
  // A login has begun: changes of attributes are ignored until the record has come.
  void awaitRecord() { _session->awaitsRecord = true; }
  // From the role list, before the record itself has come.
  void setRoleId(std::int64_t roleId);
  void setRoleName(std::string name) { _kept->roleName = std::move(name); }
  void setIsNewPlayer(bool isNew) { _session->isNewPlayer = isNew; }
  std::int64_t getRoleId() const { return _session->roleId; }  // 0: none yet
  bool isNewPlayer() const { return _session->isNewPlayer; }

  const Role& getRoleData() const { return _session->role; }
  // For prices and bonuses that name an attribute; 0 when there is none.
  std::int64_t getProperty(std::string_view attrName) const;
  std::int64_t getProperty(std::int32_t id) const;
  // Changes an attribute without an event. All other changes come by messages.
  void updateProperty(std::int32_t id, std::int64_t value);
  void updateProperty(std::int32_t id, std::string text);

  enum class Breakthroughs : bool { Without, With };
  std::int64_t getLevel(Breakthroughs counted = Breakthroughs::With) const;
  std::int64_t getTuPoLevel() const { return role().SilingDengJi; }
  std::int64_t getVipLevel() const { return role().vip; }
  std::int64_t getVipExp() const { return role().vipExp; }
  std::int64_t getCurExp() const { return role().jingYan; }
  std::int64_t getCurMaxExp() const { return role().jingYanMax; }
  std::int64_t getJinBi() const { return role().jinBi; }
  std::int64_t getRoleBaoShi() const { return role().baoShi; }
  std::int64_t getPower() const { return role().zhanDouLi; }
  const std::string& getRoleName() const;
  const std::string& getSignature() const { return role().qianMing; }
  std::string getGenderName() const;
  bool isInGroup() const { return role().junTuanId != 0; }
  std::int64_t getGroupId() const { return role().junTuanId; }
  const std::string& getGroupName() const { return role().junTuan; }

  // What else the server says about the player.
  std::int64_t getDailyCharge() const { return _session->dailyCharge; }  // in cents
  bool getInstr() const { return _session->isInstr; }                    // an instructor
  // Whether the others of the corps rally around the player; its chief is TeamManager::isChief().
  bool getLeader() const { return _session->isLeader; }
  std::int32_t getRealNameFlag() const { return _session->realNameFlag; }
  bool isBackPlayer() const { return _session->isBackPlayer; }
  std::int64_t getCommonParm(std::int32_t key) const;
  const TopPlayer* getRankFirstInfo(std::int32_t rankType) const;
  int getGamePlatFromId() const;  // 1: the values for iOS in CommonCfg count
  std::int64_t getPersonalContribute() const { return _kept->personalContribute; }  // to the corps
  std::int32_t getEvaluateState() const { return _kept->evaluateState; }
  const std::vector<std::int64_t>& getPowerRank3Arr() const { return _kept->powerTopIds; }
  std::int32_t getPlayerChatBoxBG() const { return _kept->chatBoxId; }
  const std::vector<KeyInt64>& getOfflinePayback() const { return _kept->offlinePayback; }

  // Who holds the player prisoner, and until when in server time.
  void setConqueror(std::string name, std::int64_t until);
  const std::string& getConquerorName() const { return _session->conquerorName; }
  std::int64_t getConquerorSecs() const { return _session->conquerorSecs; }
  // The reward of the command center that waits; 0: none.
  void setCmdCenterRewardId(std::int32_t id) { _session->cmdCenterRewardId = id; }
  std::int32_t getCmdCenterRewardId() const { return _session->cmdCenterRewardId; }

  // Offers that wait for the player. Each change raises UPDATE_KONA_ICON.
  void storeKonaInfo(Notice id, std::vector<KeyInt64> value);
  void removeKonaInfo(Notice id);
  void reqReceiveOfflinePayback();
  const std::map<Notice, std::vector<KeyInt64>>& getKonaInfo() const { return _kept->notices; }

  // The player's rows in the tables.
  static const ShuXingBiaoCfg* getPropertyCfgById(std::int32_t id);
  static const JunXianCfg* getJunXianCfg(std::int64_t level);
  static std::int32_t getMaxGradeLv();
  const ShengJiCfg& getRoleUpLevelCfg() const;
  RankBonus getJunxianAtt() const { return rankBonus(_session->role); }

  // Whether the player can use something yet. `days` counts until the server is old enough for it.
  struct Gate {
    bool open = true;
    std::int32_t days = 0;
  };
  Gate checkLevelXianzhi(LevelGate style, std::int32_t id) const;
  struct Limit {
    bool allowed = true;
    std::int32_t level = 0;  // the level needed
  };
  Limit checkChatOrMail(LevelLimit what = LevelLimit::WorldChat) const;
  // Whether enough time has passed since the last share of this kind. If not, a tip tells how long
  // to wait.
  bool canShare(int shareType, ShareTo channel, double seconds = 30) const;
  void saveShareTime(int shareType, ShareTo channel);
  static std::int32_t getQueueLimitNum(Queue queue);  // that any player can have
  // The storage cap of a resource, by the name of its attribute: "tie".
  std::int64_t getMaxSoureValue(std::string_view typeName) const;
  bool isSoureMax(std::string_view typeName) const {
    return getMaxSoureValue(typeName) <= getProperty(typeName);
  }

 private:
  struct Session {
    std::int64_t roleId = 0;
    bool isNewPlayer = false, awaitsRecord = false;
    std::optional<std::int64_t> powerBeforeFight;  // its change is shown after the result
    Role role;
    std::int32_t prosperityLv = 0;
    std::int64_t dailyCharge = 0;
    bool isInstr = false, isLeader = false, isBackPlayer = false;
    std::int32_t realNameFlag = 0, cmdCenterRewardId = 0, platformId = 0;
    std::string conquerorName;
    std::int64_t conquerorSecs = 0;
    std::map<std::int32_t, std::int64_t> commonParm;
    std::map<std::int32_t, TopPlayer> rankFirst;
  };
  // Stays when the same role logs in again.
  struct Kept {
    std::string roleName;  // as the role list had it
    std::int64_t personalContribute = 0;
    std::int32_t evaluateState = 0, chatBoxId = 0;
    std::vector<std::int64_t> powerTopIds;
    std::vector<KeyInt64> offlinePayback;
    std::map<Notice, std::vector<KeyInt64>> notices;
    std::map<std::pair<int, ShareTo>, double> shareTimes;
  };
  void registerAll() override;
  void setRoleData(PlayerLoginRes& record);
  void notifyPropertyChange(PlayerAttrNotify& change);
  void change(std::int64_t& attribute, std::int64_t value);
  void showPowerChange(std::int64_t now);
  void onTimeTriggerNotify(TimeTriggerNotify& trigger);
  void checkJump(EventName::JUMP_CHECK& check);
  void onCheatNotify(CheatNotify& cheat);

  PerLogin<Session> _session{this};
  PerRole<Kept> _kept{this};
};

}  // namespace kite
