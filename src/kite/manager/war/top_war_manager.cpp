/*
 * Gathers the server's answers about the peak war and leads the player in and out of its battle
 * maps. TopWarRanks keeps the paged rankings; TopWarManager keeps the rest, by battle or round
 * where there are several. The state notice drives follow, which drops an old season's data, notes
 * the player's own battle and sends them back to the world map when they may not stay. Going in
 * takes two steps: visit remembers a tile and asks the server, then enter uses that tile when the
 * answer comes.
 */
#include "kite/manager/war/top_war_manager.h"

#include <algorithm>

#include "kite/core/clock.h"
#include "kite/core/find.h"
#include "kite/event/event_name.h"
#include "kite/event/war/peak_war.h"
#include "kite/game/answers.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/war/event_state.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"

namespace kite {

void TopWarRanks::registerAll() {
  on<PeakWarPreselectRankRsp>([this](auto& answer) {
    _session->qualifiers[answer.rankSort].onPage(answer.page, answer.dataList);
  });
  on<PeakWarFinalsRankInfoRsp>([this](auto& answer) {
    _session->finals[answer.type].onPage(answer.page, answer.dataList);
    _session->own[answer.type] = answer.info;
  });
}

const TopWarRanks::List& TopWarRanks::of(const Lists& lists, std::int32_t key) {
  // The shared empty list outlives the call, so a missing key can be answered by reference, and
  // the request methods can ask it for nextPage like a list that is held.
  static const List none;
  const auto found = lists.find(key);
  return found == lists.end() ? none : found->second;
}

const RankData* TopWarRanks::getMyRankInfo(std::int32_t type) const {
  return findIn(_session->own, type);
}

void TopWarRanks::reqPeakWarPreselectRankReq(std::int32_t sort) {
  request(PeakWarPreselectRankReq{sort, getYuXuanRankList(sort).nextPage()});
}

void TopWarRanks::reqPeakWarFinalsRankInfoReq(std::int32_t type) {
  request(PeakWarFinalsRankInfoReq{getFinalsRankList(type).nextPage(), type});
}

void TopWarRanks::resetYxRankList() {
  _session->qualifiers.clear();
  the<Answers>().forget();
}

void TopWarRanks::resetFinalsRankList() {
  _session->finals.clear();
  _session->own.clear();
  the<Answers>().forget();
}

void TopWarRanks::renew() {
  // Only lists already held are asked for again, from page 1.
  for (const auto& [sort, list] : _session->qualifiers) request(PeakWarPreselectRankReq{sort, 1});
  for (const auto& [type, list] : _session->finals) request(PeakWarFinalsRankInfoReq{1, type});
}

std::int32_t TopWarManager::getState() { return the<EventState>().of(KfzEvent::PeakWar).state; }
bool TopWarManager::isTopWarOpen() {
  return getState() == PeakMuster || getState() == PeakFighting;
}

void TopWarManager::registerAll() {
  // Hears the raw notice, because EVENT_STATE_CHANGED goes out only for a new state or num and
  // would miss a new subState, the player's battle.
  on<KfzStateNotify>(&TopWarManager::follow);
  on<PeakWarSceneEnterRsp>(
      ifStillWanted([] { the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER}); }),
      &TopWarManager::enter);
  on<PeakWarServerTableRsp>(keep(_session->servers));
  on<PeakWarMatchTableRsp>([this](auto& answer) {
    for (const auto& round : answer.matchTable)
      _session->rounds[round.roudId] = round.matchingPairs;
  });
  on<PeakWarShopInfoRsp>(keep(_session->shop));
  on<PeakWarItemExchangeRsp>(
      [this](auto& answer) {
        _session->shop.score = answer.score;
        auto& bought = _session->shop.itemList;
        // The amount replaces the former entry: with item 7 at 2 and an answer of 3, one entry of
        // 3 remains. If the old one stayed, valueOf would find it first and report 2.
        std::erase_if(bought, [&](auto& item) { return item.key == answer.itemId; });
        bought.push_back({answer.itemId, answer.amount});
      },
      received());
  on<PeakWarCampInfoRsp>(keep(_session->camps));
  on<PeakWarBattleFieldInfoRsp>([this](auto& info) { _session->battles[info.btlId] = info; });
  on<PeakWarBattleFieldPosRsp>(
      [](auto& answer) { the<WorldManager>().setTopWarPos(answer.pos, answer.pos); });
  on<PeakWarCityStateInfoRsp>(
      [this](auto& info) { _session->strongholds[info.btlId] = info.list; });
  on<PeakWarScoreNotfiy>([this](auto& score) { _session->scores[score.btlId] = score; });
  on<PeakWarSpecialEnergyRsp>(keep(_session->energy));
  on<PeakWarSpecialEnergyBuyRsp>(tip("store_buy_suc"));
  on<PeakWarRewardsInfoRsp>(set(_session->rewards, &PeakWarRewardsInfoRsp::list));
  on<PeakWarRewardsGetRsp>([this] { reqPeakWarRewardsInfoReq(); }, received());
  on<PeakWarFinalsRewardsInfoRsp>(keep(_session->result));

  on<EventName::PEAK_WAR_FACTS>([this](auto& facts) {
    facts.state = getState();
    facts.battleId = getBattleId();
    facts.ownBattle = getMyBtlId();
    // Without a score for the battle, movesLeft stays as the asker set it.
    if (const auto* score = getCampScoreInfo(getBattleId()))
      facts.movesLeft =
          score->corpsId1 == role().junTuanId ? score->leftMoveNum1 : score->leftMoveNum2;
  });
  on<EventName::REQUEST_REFUSED>([this] { _goTo->reset(); });  // that battle may be over
  on<EventName::SCENE_MOVE_COMPLETE>([] {
    the<SceneManager>().getSceneId() == DFDJ_SCENE ? open(TopWarHudMod{}, Reopen::Yes)
                                                   : closeModule<TopWarHudMod>();
  });
  askAt(When::Entry, PeakWarRewardsInfoReq{});
}

// The notice names the player's own battle. When that is over, or they have left the corps that
// fights in it, they do not stay on its map.
void TopWarManager::follow(KfzStateNotify& notice) {
  if (notice.id != KfzEvent::PeakWar) return;
  const auto battle = std::int32_t(notice.subState);
  // Taken before the reset below, which replaces the whole session and the former battle with it.
  const bool hasChanged = _session->ownBattle != battle;
  // A new number empties the rewards too, which the request further down fetches again.
  if (_session->season != notice.num) *_session = {.season = notice.num};
  _session->ownBattle = battle;
  if (hasChanged) {
    // Set only on a change, so a repeated notice does not replace another battle that the player
    // is watching.
    _session->shownBattle = battle;
    // Marches and reports lead to its map without entering it, so the own base must be known.
    battle != 0 ? reqPeakWarBattleFieldPosReq(battle)
                : the<WorldManager>().setCurWorldId(WORLD_SCENE);
  }
  reqPeakWarRewardsInfoReq();
  // EventState hears the notice first, so isTopWarOpen judges by the new state. While the war is
  // open, a player who had no battle may go on watching; only losing one, say from 12 to 0, sends
  // them out.
  const bool mustLeave = !isTopWarOpen() || (hasChanged && battle == 0);
  if (mustLeave && the<SceneManager>().getSceneId() == DFDJ_SCENE)
    the<WorldManager>().changeScene(WORLD_SCENE);
}

void TopWarManager::enter(PeakWarSceneEnterRsp& entered) {
  // The view position stands in until the request at the end brings the position from the server.
  the<WorldManager>().setTopWarPos(entered.viewPos, entered.viewPos);
  _session->shownBattle = entered.mapId;
  // The exchange empties _goTo, so a later entry without a visit falls back to viewPos and not to
  // an old tile.
  const auto tile =
      std::exchange(*_goTo, std::nullopt).value_or(WorldUtil::numToTile(entered.viewPos));
  // The map on the screen may be that of another battle, so the view does not just move there.
  dispatchEvent(EventName::CHANGE_SCENE{DFDJ_SCENE, engine::Point{float(tile.x), float(tile.y)}});
  // The handler in registerAll opens or closes the panel by the current scene, so this must follow
  // the change of scene.
  dispatchEvent(EventName::SCENE_MOVE_COMPLETE{});
  reqPeakWarBattleFieldPosReq(entered.mapId);  // who only watches has no base there
}

void TopWarManager::visit(std::int32_t battleId, WorldUtil::Tile tile) {
  // An own battle of 0 means none and lets the player through to whichever they choose; one who
  // fights in 12 is turned away from 13.
  if (getMyBtlId() != 0 && getMyBtlId() != battleId) return showTip("topWar_65");
  *_goTo = tile;
  reqPeakWarSceneEnterReq(battleId);
}

std::vector<PeakWarPair> TopWarManager::getMatchListInfo(std::int32_t round) const {
  const auto found = _session->rounds.find(round);
  return found == _session->rounds.end() ? std::vector<PeakWarPair>() : found->second;
}

const PeakWarBattleFieldInfoRsp* TopWarManager::getWarStateInfo(std::int32_t battleId) const {
  return findIn(_session->battles, battleId);
}

const PeakWarCityState* TopWarManager::getCityStateList(std::int32_t battleId,
                                                        std::int32_t cityId) const {
  const auto found = _session->strongholds.find(battleId);
  if (found == _session->strongholds.end()) return nullptr;
  const auto state = std::ranges::find(found->second, cityId, &PeakWarCityState::cityId);
  // Points into the stored list, so it holds only until the next answer for this battle or a new
  // season replaces that list.
  return state == found->second.end() ? nullptr : &*state;
}

const PeakWarScoreNotfiy* TopWarManager::getCampScoreInfo(std::int32_t battleId) const {
  return findIn(_session->scores, battleId);
}

static std::int32_t valueOf(const std::vector<KeyInt32>& list, std::int32_t key) {
  const auto found = std::ranges::find(list, key, &KeyInt32::key);
  // An absent key reads as 0, so an item never bought needs no entry.
  return found == list.end() ? 0 : found->value;
}

std::int32_t TopWarManager::getShopItemBuyTimes(std::int32_t itemId) const {
  return valueOf(_session->shop.itemList, itemId);
}

std::int32_t TopWarManager::getRewardState(std::int32_t reward) const {
  return valueOf(_session->rewards, reward);
}

int TopWarManager::countRewards() const {
  return int(std::ranges::count(_session->rewards, 1, &KeyInt32::value));
}

const ManagerRow<TopWarManager> topWarManagerRow;

// The evening after the last battle belongs to those who want to talk about it.
const KuaFuChatRow chatRow{
    PeakWarMap, [] {
      // The upper hour is left out, so during the pause the channel is open from 18:00 to 20:59.
      constexpr int from = 18, to = 21;
      const auto hour = getHour(getServerTime());
      return TopWarManager::isTopWarOpen() ||
             (TopWarManager::getState() == PeakPause && hour >= from && hour < to);
    }};

}  // namespace kite
