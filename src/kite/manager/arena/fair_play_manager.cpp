/*
 * Keeps the player's fair play season in step with the server and answers questions about it.
 * Handlers set up by registerAll do the writing: season messages change _info, while armies,
 * rankings and purchases go into _session, and the getters read from these two. Replies that carry
 * a few fields go through intoInfo, so they change nothing until the full info has arrived. The
 * req methods send requests, and their results show up once a handler has run. A save's choice of
 * tip waits in afterSave until the reply.
 */
#include "kite/manager/arena/fair_play_manager.h"

#include "kite/core/find.h"
#include "kite/event/arena/fair_play.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/troop/roster.h"
#include "kite/manager/war/event_state.h"
#include "kite/rule/arena/fair_play.h"

namespace kite {
namespace {

// Holds just the army type and looks up season and army on each call, so a long-lived instance
// follows a new season or a newly fetched army.
class SeasonRoster final : public Roster {
 public:
  explicit SeasonRoster(std::int32_t armyType) : _armyType(armyType) {}

  std::vector<OfficerView> officers() const override {
    return seasonOfficers(the<FairPlayManager>().getSeason(), army().troop);
  }
  std::vector<Carrier> carriers(AttackType) const override {
    return seasonCarriers(the<FairPlayManager>().getSeason(), army().shipList);
  }

 private:
  FairPlayManager::Army army() const {
    // An army that has not been fetched becomes an empty one, so officers and carriers still get a
    // troop and a ship list to work with.
    const auto* army = the<FairPlayManager>().getFairPlayArmyInfo(_armyType);
    return army ? *army : FairPlayManager::Army();
  }

  const std::int32_t _armyType;
};

}  // namespace

void FairPlayManager::registerAll() {
  registerSeason();
  registerArmies();
  on<FairPlayRankRsp>([this](auto& ranking) {
    // Sorted by ascending rank before it is stored, so readers of getRanking need not sort.
    std::ranges::sort(ranking.rankList, {}, &RankData::rank);
    _session->rankings[ranking.rankType] = ranking;
  });
  on<FairPlayReportRsp>([this](auto& answer) { reports.replace(answer.reportList); });
  on<FairPlayShopInfoRsp>([this](auto& shop) {
    // The answer is the whole list: a key it leaves out must read as 0 again in getShopBuyInfo.
    _session->bought.clear();
    for (const auto& [key, count] : shop.infoList)
      _session->bought[std::int32_t(key)] = std::int32_t(count);
  });
  // buyNum replaces the stored count instead of being added to it. It is stored even while no info
  // is held, unlike itemNum.
  on<FairPlayExchangeRsp>(
      received(), [this](auto& purchase) { _session->bought[purchase.id] = purchase.buyNum; },
      intoInfo([](auto& info, auto& purchase) { info.itemNum = purchase.itemNum; }));
  on<FairPlayRewardInfoRsp>(
      ifStillWanted([](auto& answer) { open(FairPlayRewardMod{answer}, Reopen::Yes); }));
}

void FairPlayManager::registerSeason() {
  on<KfzStateNotify>([this](auto& notice) {
    // The same notice serves other events, whose season numbers must not get into this info.
    if (notice.id != KfzEvent::FairPlay) return;
    if (auto& info = *_info) {
      info->season = notice.num;
      info->startTime = notice.startTime;
      info->endTime = notice.endTime;
    }
    // The notice carries only some fields, so the full info is asked for again; this also fetches
    // it when none is held. A closed season asks for nothing and leaves the held info in place.
    if (notice.state != SeasonClosed) reqFairPlayInfo();
  });
  on<FairPlayInfoRsp>(keep(*_info));
  on<FairPlayMatchRsp>(intoInfo([](auto& info, auto& match) {
    info.headInfo = match.headInfo;
    info.enemyScore = match.enemyScore;
    info.enemyName = match.enemyName;
    info.rematchNum = match.rematchNum;
  }));
  on<FairPlayBuyRsp>(intoInfo([](auto& info, auto& purchase) { info.buyNum = purchase.buyNum; }));
  // An attack may have saved its army with Tip::None. The fight's reply restores the default, and
  // does so even when no info is held.
  on<FairPlayFightRsp>([this] { _session->afterSave = Tip::Shown; },
                       intoInfo([](auto& info, auto& fight) {
                         info.score = fight.score;
                         info.combo = fight.combo;
                         info.cdTime = fight.cdTime;
                         info.itemNum = fight.itemNum;
                         // The count of fights is raised here rather than copied from the reply;
                         // the limit keeps the signed number from overflowing.
                         if (info.fightNum < INT32_MAX) ++info.fightNum;
                         // The fight has used up the match, so the opponent is cleared until the
                         // next FairPlayMatchRsp.
                         info.headInfo = {};
                         info.enemyScore = 0;
                         info.enemyName.clear();
                       }));
}

void FairPlayManager::registerArmies() {
  // The handlers below capture this reference, so the map must stay at its address for as long as
  // they are registered.
  auto& armies = _session->armies;
  on<FairPlayArmyInfoRsp>(
      [&armies](auto& answer) { armies[answer.armyType] = {fairLineUp(answer), answer.shipList}; });
  on<FairPlayArmySetRsp>([this, &armies](auto& saved) {
    // operator[] would create an army without ships for a type not yet fetched, and
    // getFairPlayArmyInfo would then no longer return null for it.
    if (armies.contains(saved.armyType)) armies[saved.armyType].troop = fairLineUp(saved);
    if (_session->afterSave == Tip::Shown) showTip("common_10062");
  });
  on<FairPlayShipEquipRsp>(
      [&armies](auto& piece) {
        if (armies.contains(piece.armyType))
          putInSlot(armies[piece.armyType].shipList, piece.index, piece.equipIndex, piece.id);
      },
      tip("ship_equip_success"));
}

void FairPlayManager::reqFairPlayFight(std::int32_t armyType) {
  // The fight manager starts to wait only if requestOnce reports that the request went out.
  if (requestOnce<FairPlayFightRsp>(FairPlayFightReq{armyType})) the<FightManager>().awaitContest();
}

void FairPlayManager::reqFairPlayArmySet(const WeaponFormation& troop, std::int32_t armyType,
                                         Tip tip) {
  // The handler of FairPlayArmySetRsp reads the choice from here. There is one slot, so a second
  // save before the first reply decides the tip for both.
  _session->afterSave = tip;
  request(FairPlayArmySetReq{troop.unitList, troop.generalUnitList, troop.shipIndex, troop.ammoInfo,
                             armyType});
}

bool FairPlayManager::isOpen(Tip tip) const {
  if (!hasFairPlay(languageCode())) {
    if (tip == Tip::Shown) showTip("common_not_open2");
    return false;
  }
  const auto level = fairPlaySettings().openlv;
  const auto* state = the<EventState>().find(KfzEvent::FairPlay);
  const bool hasLevel = the<RoleManager>().getLevel() >= level;
  // An event state that is not known yet counts as open; only a known SeasonClosed shuts the
  // arena.
  if (hasLevel && (!state || state->state != SeasonClosed)) return true;
  // A level that is too low is named before a closed season: with openlv 30, a player of level 25
  // reads about level 30 in either case.
  if (tip == Tip::Shown)
    the<TipsWordManager>().showWord(hasLevel ? getLang("conquest_20") : getLang("fair_46", level));
  return false;
}

std::int32_t FairPlayManager::getSurplusChallengeNum() const {
  const auto* state = the<EventState>().find(KfzEvent::FairPlay);
  // Stricter than isOpen: an unknown state gives 0 here, and so does SeasonSettled, though isOpen
  // accepts both.
  if (!*_info || !isOpen(Tip::None) || !state || state->state == SeasonSettled) return 0;
  return fairBattlesLeft((*_info)->fightNum, 0);
}

const FairPlayManager::Army* FairPlayManager::getFairPlayArmyInfo(std::int32_t armyType) const {
  return findIn(_session->armies, armyType);
}

const Roster& FairPlayManager::roster(std::int32_t armyType) {
  // Built on the first call and kept until the program ends, so the returned reference stays
  // valid. Any type other than FairAttack gets the defense roster.
  static const SeasonRoster attack(FairAttack), defense(FairDefense);
  return armyType == FairAttack ? attack : defense;
}

const FairPlayRankRsp* FairPlayManager::getRanking(std::int32_t rankType) const {
  return findIn(_session->rankings, rankType);
}

std::int32_t FairPlayManager::getShopBuyInfo(std::int32_t key) const {
  const auto found = _session->bought.find(key);
  return found == _session->bought.end() ? 0 : found->second;
}

const ManagerRow<FairPlayManager> fairPlayManagerRow;

}  // namespace kite
