#pragma once
#include "kite/message/corps/corps.h"
#include "kite/message/troop/formation.h"

// The congress of a server. The corps with the most votes at midnight governs for the next day, and
// its chief presides.
namespace kite {

namespace Code {
constexpr std::int32_t NotPresident = 22434;
constexpr std::int32_t NoCongressOffice = 22435;
constexpr std::int32_t CongressClosed = 22436;
constexpr std::int32_t NoSuchCitizen = 22437;
constexpr std::int32_t TreasuryEmpty = 22438;
constexpr std::int32_t NoBallots = 22439;
constexpr std::int32_t HoldsAnOffice = 22447;
constexpr std::int32_t NoUnits = 22451;
constexpr std::int32_t CitizenAway = 22452;
}  // namespace Code

namespace GameDef {
constexpr std::int32_t ITEM_ID_27000419 = 27000419;  // a ballot
}  // namespace GameDef
constexpr std::int32_t presidentOffice = 1;

struct CongressEvent {
  std::int32_t id = 0;  // in GuohuiShijiCfg
  std::string content;  // what fills its text, separated by "#"
  std::int64_t time = 0;
};

struct CongressInfoReq {};
struct CongressInfoRsp {
  std::string corpsName, presidentName;  // empty: nobody governs
  std::int64_t count = 0;                // the player's ballots
  std::int64_t electionTime = 0;
  std::int32_t pos = 0;   // of the congress city
  bool attacked = false;  // the player has challenged its guard today
  std::vector<CongressEvent> eventLit;
};

struct CongressOffice {
  std::int32_t num = 0;
  std::int64_t roleId = 0;
  std::string name;
  Looks looks;
};

struct CongressOfficerInfoReq {};
struct CongressOfficerInfoRsp {
  std::vector<CongressOffice> list;
};

struct CongressSetOfficerReq {
  std::int32_t type = 0;  // 0 appoints, anything else dismisses
  std::int64_t roleId = 0;
  std::int32_t officeId = 0;
};
struct CongressSetOfficerRsp {
  std::int32_t type = 0;
  CongressOffice info;
};

struct CongressGuoKuInfoReq {};
struct CongressGuoKuInfoRsp {
  std::int64_t gems = 0;  // in the treasury
  std::vector<CongressEvent> eventList;
};

struct CongressGetTaxReq {};
struct CongressGetTaxRsp {};
struct CongressGetTaxNotify {
  enum Status : std::int32_t { NoOffice, Waiting, Collected };
  std::int32_t status = NoOffice;
};

struct CongressDonateInfoReq {};
struct CongressDonateInfoRsp {
  std::vector<KeyInt32> list;
};
struct CongressDonateReq {
  std::int32_t key = 0;
};
struct CongressDonateRsp {
  std::int32_t key = 0;
  std::int32_t times = 0;
};
// Puts the player's latest donations into the treasury's log.
struct CongressDonateAnnReq {};

struct CongressRight {
  std::int32_t id = 0;
  std::int64_t cdTime = 0;  // the server time from which it can be used again
};

struct CongressRightInfoReq {};
struct CongressRightInfoRsp {
  std::vector<CongressRight> list;
};
struct CongressUseRightReq {
  std::int32_t key = 0;
  std::string roleName;
};
struct CongressUseRightRsp {
  CongressRight info;
  std::int64_t count = 0;
  std::int32_t result = 0;
  std::int64_t num = 0;  // the gems that an audit has found
};
// A right is in force for the player until `cdTime`.
struct CongressRightStateNotify {
  std::int32_t key = 0;
  std::int64_t cdTime = 0;
};

struct CongressCorps {
  std::int64_t id = 0;
  std::string name;
  std::int64_t value1 = 0;  // votes
  std::int64_t value = 0;   // power
  Local<bool> isAdd;        // the player's last votes went here
};

struct CongressCorpsListReq {};
struct CongressCorpsListRsp {
  std::vector<CongressCorps> list;
};
struct CongressCorpsPollReq {
  std::int64_t corpsId = 0;
  std::int64_t num = 0;
};
struct CongressCorpsPollRsp {
  std::int64_t corpsId = 0;
  std::int64_t num = 0;  // all its votes
  std::int64_t count = 0;
};

struct CongressCityScoutReq {
  std::int32_t pos = 0;
};
struct CongressCityScoutRsp {
  std::vector<WeaponUnit> unitList;
  std::int64_t power = 0;
};
// The player's strongest troop challenges the guard of the congress, without losses, for ballots.
struct CongressCityAttackReq {};
struct CongressCityAttackRsp {
  std::int64_t ballots = 0;  // 0: lost
};

}  // namespace kite
