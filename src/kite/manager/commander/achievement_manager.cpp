/*
 * Mirrors the achievements that the server reports and combines them with the config tables into
 * lists, percentages and stages. onInfo rebuilds the families and a flat index of their tiers, and
 * onClaimed later updates single tiers and reports them to the phone's store. Progress decides
 * first whether a listed tier is finished, while the red mark of a tab looks at the server's
 * status alone.
 */
#include "kite/manager/commander/achievement_manager.h"

#include <set>
#include "kite/kit/edition.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

constexpr auto storeAchievements = "fantiGoogleAchievement";

void tellStore(const sdk::Table& arguments) {
  the<sdk::SDKManager>().invokeSDKOnGLThread(storeAchievements, arguments);
}

}  // namespace

void AchievementManager::registerAll() {
  on<AchieveInfoRsp>(&AchievementManager::onInfo);
  on<AchieveDrawRsp>(&AchievementManager::onClaimed, received(), tip("common_10009"));
  on<AchievePointInfoRsp>(set(_session->claimedStages, &AchievePointInfoRsp::idList));
  on<AchievePointDrawRsp>([this](auto& claimed) { _session->claimedStages.push_back(claimed.id); },
                          received(), tip("common_10009"));
  on<AchieveHintNotify>([this](auto& hint) { _session->hint = hint; });
}

void AchievementManager::onInfo(AchieveInfoRsp& info) {
  // Both maps are rebuilt from scratch, so nothing of an earlier answer lingers. Tiers are also
  // indexed by their own id, and that copy is the one onClaimed keeps current and
  // getAchieveDangciInfo reads.
  _session->families.clear();
  _session->tiers.clear();
  for (const auto& family : info.infoList) {
    _session->families[family.id] = family;
    for (const auto& tier : family.infoList) _session->tiers[tier.id] = tier;
  }
  _session->points = info.point;
}

void AchievementManager::onClaimed(AchieveDrawRsp& claimed) {
  const auto known = _session->tiers.find(claimed.dcId);
  if (known != _session->tiers.end()) known->second.status = Done;

  const auto* family = config<AchieveTypeCfg>().find(claimed.id);
  const auto* tier = config<AchieveShowCfg>().find(claimed.dcId);
  if (!isFantiGloal() || !family || !tier || tier->sdkziduan.empty()) return;
  const auto& tiers = family->relateid;
  // The step is the tier's place in its family, counted from 1. In a family of 101, 102 and 103,
  // tier 102 gives 2 and sends only type 2, while 103 gives 3 and sends type 1 as well. A tier
  // that is not in the family gives 4, one past the size, so both tests fail and nothing is sent.
  const auto step = std::ranges::find(tiers, tier->id) - tiers.begin() + 1;
  if (step == std::ssize(tiers)) tellStore({{"type", "1"}, {"achievement", tier->sdkziduan}});
  if (step <= std::ssize(tiers) && known != _session->tiers.end())
    tellStore({{"type", "2"}, {"achievement", tier->sdkziduan}, {"step", std::to_string(step)}});
}

void AchievementManager::showStoreAchievements() {
  if (!the<sdk::SDKManager>().isHasApi(storeAchievements)) return showTip("common_not_open");
  tellStore({{"type", "3"}});
}

std::string AchievementManager::getTierName(std::int32_t dangCiId) {
  static constexpr std::array numerals{"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X"};
  const auto* tier = config<AchieveShowCfg>().find(dangCiId);
  if (!tier) return {};
  // The last three digits give the place: 5002 yields 1 and so "II". An id ending in 000 wraps
  // around to the largest size_t, fails the range test and gets no numeral, just like an eleventh
  // tier.
  const auto place = std::size_t(dangCiId % 1000) - 1;
  return getLang(tier->name, place < numerals.size() ? numerals[place] : "");
}

AchieveFamilyInfo AchievementManager::getFamilyInfo(std::int32_t id) const {
  const auto found = _session->families.find(id);
  return found == _session->families.end() ? AchieveFamilyInfo{id} : found->second;
}

AchieveTierInfo AchievementManager::getAchieveDangciInfo(std::int32_t dangCiId) const {
  const auto found = _session->tiers.find(dangCiId);
  return found == _session->tiers.end() ? AchieveTierInfo{dangCiId} : found->second;
}

double AchievementManager::getOneJinduValue(std::int32_t dangCiId) const {
  const auto* tier = config<AchieveShowCfg>().find(dangCiId);
  // An unknown tier or a goal of 0 counts as no progress, which avoids a division by zero and
  // keeps such a tier from ever being finished.
  if (!tier || tier->jindu <= 0) return 0;
  return std::min(100.0,
                  100.0 * double(getAchieveDangciInfo(dangCiId).progress) / double(tier->jindu));
}

bool AchievementManager::isAchieveFinishByDangCiId(std::int32_t dangCiId) const {
  return getOneJinduValue(dangCiId) >= 100;
}

bool AchievementManager::isShowRedByType(std::int32_t type) {
  for (const auto* family : _families[type])
    for (const auto tier : family->relateid)
      if (getAchieveDangciInfo(tier).status == Claimable) return true;
  return false;
}

std::vector<AchievementManager::Entry> AchievementManager::getSortAchieveList(std::int32_t type,
                                                                              Tiers tiers) {
  std::vector<Entry> entries;
  for (const auto* family : _families[type]) {
    for (const auto tier : family->relateid) {
      // Below 100 percent the tier is Unmet whatever the server's status says. At 100 percent it
      // is Claimable only if the server says so, and Done otherwise.
      const Status status = !isAchieveFinishByDangCiId(tier)                 ? Unmet
                            : getAchieveDangciInfo(tier).status == Claimable ? Claimable
                                                                             : Done;
      if ((status == Done) == (tiers == Tiers::Finished))
        entries.push_back({family->id, family->paixu, tier, status});
    }
  }
  // The minus puts higher statuses first, so a claimable tier 1003 precedes an unmet 1001 of the
  // same family. Between equal statuses the lower tier id leads.
  std::ranges::sort(entries, {}, [](const Entry& entry) {
    return std::tuple(entry.paixu, -entry.status, entry.dangCiId);
  });
  if (tiers == Tiers::Finished) return entries;
  std::set<std::int32_t> listed;
  // Keeps the first entry of each family, since insert fails for an id already seen. It depends on
  // the sort above, which has put the claimable tier, or else the lowest unmet one, in front.
  std::erase_if(entries, [&](const Entry& entry) { return !listed.insert(entry.id).second; });
  // Being stable, this keeps the order by paixu among families with equal percentages.
  std::ranges::stable_sort(entries, std::greater(),
                           [this](const Entry& entry) { return getOneJinduValue(entry.dangCiId); });
  return entries;
}

std::int32_t AchievementManager::getAchieveJdId() const {
  std::int32_t current = 1;
  for (const auto& stage : config<AchieveStageCfg>()) {
    // Set before the test, so the stage that stops the loop is the result, and the last stage
    // remains when all are passed. With sums of 10, 30 and 60, 35 points give the third stage. The
    // table must be in rising order of scoresum.
    current = stage.id;
    if (stage.scoresum > getAchievePoint()) break;
  }
  return current;
}

std::int32_t AchievementManager::getAchieveJdIconId() const {
  std::int32_t reached = 1;
  // Here a sum equal to the points counts as reached: with sums of 10, 30 and 60, 30 points give
  // the second stage, while getAchieveJdId already gives the third.
  for (const auto& stage : config<AchieveStageCfg>())
    if (stage.scoresum <= getAchievePoint()) reached = stage.id;
  return reached;
}

const ManagerRow<AchievementManager> achievementManagerRow;

}  // namespace kite
