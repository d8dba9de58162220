/*
 * Remembers which crystal sockets are unlocked and which preset is current, and works out which
 * loose crystals fit where. Message handlers set up in registerAll fill the per-login session. The
 * crystals themselves are read anew from BagManager on each query, so no handler here has to keep
 * a copy in step. Queries join that bag with the config tables and the crystal rules, and the red
 * dots build on one another from socket to position to the whole.
 */
#include "kite/manager/ship/yuan_jing_factory_manager.h"

#include "kite/kit/audio_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/common.h"

namespace kite {
namespace {

constexpr int unlockSound = 3073;

SetCrystals setIn(std::int32_t position) { return the<BagManager>().getZWBagDataByZWPos(position); }

// A crystal has the color of its type, in the frame of its level.
Thing crystalThing(std::int32_t itemId) {
  const auto* crystal = config<YuanjingCfg>().find(itemId);
  const auto* item = BagManager::getItemConfig(itemId);
  // Registered for NeedKind::Item as a whole, so an id that is no crystal, or has no item row,
  // must come out as an empty Thing.
  if (!crystal || !item) return {};
  return {.name = getLang(item->name),
          .text = getLang(item->descStr),
          .icon = item->icon,
          .quality = item->color,
          .color = parseColor3b(crystal->color)};
}

}  // namespace

void YuanJingFactoryManager::registerAll() {
  on<CrystalInfoRsp>([this](auto& info) {
    // Adds to the set and removes nothing; a position that is already in it changes nothing.
    _session->openHoles.insert(info.CrystalHoleList.begin(), info.CrystalHoleList.end());
  });
  on<CrystalOpenHoleRsp>(
      ifOk(&CrystalOpenHoleRsp::result, insert(_session->openHoles, &CrystalOpenHoleRsp::pos),
           tip("yuanJingFactory_38"), [] { the<AudioManager>().playAudio(unlockSound); }));
  // Results other than 0 and 1 show no tip. No session state changes, since set crystals are
  // looked up in the bag.
  on<CrystalWearRsp>([](auto& answer) {
    if (answer.result == 0) showTip("yuanJingFactory_17");
    if (answer.result == 1) showTip("yuanJingFactory_18");
  });
  on<CrystalCompoundRsp>([](auto& answer) {
    // An itemId of 0 means that no crystal came out, so showReceived must not run.
    if (answer.itemId == 0) return showTip("crystal_failed");
    showReceived();
  });
  registerPresets();

  the<Things>().answer(NeedKind::Item, crystalThing);
  // No value says that the item is no crystal; 0 says that it is one and the player has none
  // loose.
  the<Things>().count(NeedKind::Item, [](std::int32_t itemId) -> std::optional<std::int64_t> {
    if (!getYuanJingCfgById(itemId)) return {};
    return getYuanJingItemCount(itemId);
  });
}

void YuanJingFactoryManager::registerPresets() {
  // The new presets come first because the lambda looks the current one up in them.
  on<CrystalListRsp>(replace(_session->presets, &CrystalListRsp::nameList), [this](auto& list) {
    // Only a listed preset gets a substitute name. With id 0, or an id that the list lacks, an
    // empty curName stays empty.
    const bool isUnnamed = list.curName.empty() && list.id != 0 && getOneFananInfo(list.id);
    _session->curId = list.id;
    _session->curName = isUnnamed ? loadoutName(list.id) : list.curName;
  });
  on<CrystalSettingRsp>(tip("common_10062"));
  on<CrystalRenameRsp>([this](auto& named) { _session->presets.merge({{named.id, named.name}}); });
  on<CrystalUseRsp>([this](auto& used) {
    // The preset becomes the current one in both cases; missing crystals only change the tip.
    used.missing > 0 ? showTip("crystal_loadout_lacks", used.missing) : showTip("commander_10166");
    _session->curId = used.id;
    // An id without a preset gets the bare word here, without the number and suffix that
    // loadoutName would add.
    _session->curName =
        getOneFananInfo(used.id) ? loadoutName(used.id) : getLang("commander_10160");
  });
}

// The preset's own name wins. Otherwise the usual word is followed by the id, as in "word 3", and
// an id with no preset also gets the commander_10209 suffix.
std::string YuanJingFactoryManager::loadoutName(std::int32_t id) const {
  const auto* preset = getOneFananInfo(id);
  if (preset && !preset->value.empty()) return preset->value;
  const auto usual = getLang("commander_10160") + " " + std::to_string(id);
  return preset ? usual : usual + " " + getLang("commander_10209");
}

std::string YuanJingFactoryManager::getShuXingName(std::int32_t attrKey) {
  for (const auto& row : config<YuanjingshuxingCfg>())
    if (row.attrKey == attrKey) return getLang(row.shuxing);
  return {};
}

// The activity's dangCi goes into the rate only while ActivityManager has an entry for it;
// otherwise compoundRate gets no value.
std::int64_t YuanJingFactoryManager::getHeChengRateByCount(std::int32_t count) {
  const auto* activity = the<ActivityManager>().getActIconInfo(crystalActivity);
  return compoundRate(count, activity ? std::optional(activity->dangCi) : std::nullopt);
}

// Only double sockets need unlocking; the others count as open without a look at the session.
bool YuanJingFactoryManager::isOpenHole(CrystalSocket socket) const {
  return !socket.isDouble() || _session->openHoles.contains(socket.pos());
}

// openHoles mixes the sockets of all positions, so each entry is turned back into a socket first.
// Entries that match no socket are skipped.
std::int32_t YuanJingFactoryManager::getAfterThreeOpenNum(std::int32_t position) const {
  return std::int32_t(std::ranges::count_if(_session->openHoles, [=](std::int32_t pos) {
    const auto socket = socketAt(pos);
    return socket && socket->position == position && socket->isDouble();
  }));
}

// If the configured base were 3 and two double sockets were unlocked here, level 59 would give 3
// and level 60 would give 5.
std::int32_t YuanJingFactoryManager::getOpenNum(std::int32_t position) const {
  constexpr std::int64_t extraSocketLevel = 60;
  const bool countsExtra = the<RoleManager>().getLevel() >= extraSocketLevel;
  return std::int32_t(commonCfg("yuanjingxiangqian")) +
         (countsExtra ? getAfterThreeOpenNum(position) : 0);
}

std::optional<ItemData> YuanJingFactoryManager::getZWMosaicDataByPos(CrystalSocket socket) {
  for (const auto& crystal : setIn(socket.position))
    if (crystal.pos == socket.pos()) return crystal;
  return {};
}

std::int32_t YuanJingFactoryManager::getMosaicNum() {
  return std::int32_t(the<BagManager>().getZWBagAllData().size());
}

YuanJingFactoryManager::Items YuanJingFactoryManager::getYuanJingBagData() {
  auto loose = the<BagManager>().getYuanJingBagData();
  // Must come before the sort, whose projection dereferences the config row.
  std::erase_if(loose, [](auto& item) { return !getYuanJingCfgById(item.itemId); });
  // Highest paixuid first. The sort is not stable, so crystals with equal paixuid have no fixed
  // order.
  std::ranges::sort(loose, std::greater(),
                    [](auto& item) { return getYuanJingCfgById(item.itemId)->paixuid; });
  return loose;
}

YuanJingFactoryManager::Items YuanJingFactoryManager::getYuanJingMosaicBagData(
    CrystalSocket socket) {
  const auto set = setIn(socket.position);
  Items fitting, conflicting;
  for (const auto& item : getYuanJingBagData()) {
    // The row is there because getYuanJingBagData has dropped items without one.
    const auto& crystal = *getYuanJingCfgById(item.itemId);
    if (!isCrystalForSocket(crystal, socket)) continue;
    (conflictOf(crystal, set) == CrystalConflict::None ? fitting : conflicting).push_back(item);
  }
  // Both parts keep the bag's sorted order, so the best fitting crystal leads and conflicting ones
  // stay visible at the end.
  fitting.insert(fitting.end(), conflicting.begin(), conflicting.end());
  return fitting;
}

std::optional<ItemData> YuanJingFactoryManager::getLooseCrystal(std::int32_t itemId) {
  for (const auto& item : the<BagManager>().getYuanJingBagData())
    if (item.itemId == itemId) return item;
  return {};
}

// Adds up all entries with this id, whereas getLooseCrystal stops at the first.
std::int64_t YuanJingFactoryManager::getYuanJingItemCount(std::int32_t itemId) {
  std::int64_t count = 0;
  for (const auto& item : the<BagManager>().getYuanJingBagData())
    if (item.itemId == itemId) count += item.count;
  return count;
}

bool YuanJingFactoryManager::isYuanJingMosaic(std::int32_t itemId, CrystalSocket socket) {
  const auto* crystal = getYuanJingCfgById(itemId);
  return crystal && isCompatible(*crystal, socket, setIn(socket.position));
}

CrystalProperties YuanJingFactoryManager::getBZPropertyListByZWPos(std::int32_t position) {
  return positionProperties(position, setIn(position));
}

bool YuanJingFactoryManager::isShowZWRedIcon(CrystalSocket socket) const {
  if (!isOpenHole(socket)) return false;
  const auto set = setIn(socket.position);
  const auto held = std::ranges::find(set, socket.pos(), &ItemData::pos);
  // Null for an empty socket, and also for a held item without a crystal row; both are then
  // treated as empty.
  const auto* present = held == set.end() ? nullptr : getYuanJingCfgById(held->itemId);
  return std::ranges::any_of(the<BagManager>().getYuanJingBagData(), [&](const ItemData& item) {
    const auto* crystal = getYuanJingCfgById(item.itemId);
    if (!crystal || !isCrystalForSocket(*crystal, socket)) return false;
    // A filled socket asks for the same type at a higher level. Against type 2 level 3, a type 2
    // level 4 counts, but neither another level 3 nor a type 5 level 9 does.
    const bool isBetter = !present || (crystal->yuanjingtype == present->yuanjingtype &&
                                       crystal->level > present->level);
    return isBetter && isCompatible(*crystal, socket, set);
  });
}

bool YuanJingFactoryManager::isShowPositionRedIcon(std::int32_t position) const {
  // Sockets, like positions below, are numbered from 1, so the upper bound is included.
  for (std::int32_t index = 1; index <= crystalSockets; ++index)
    if (isShowZWRedIcon({position, index})) return true;
  return false;
}

bool YuanJingFactoryManager::isShowRedIcon() const {
  for (std::int32_t position = 1; position <= crystalPositions; ++position)
    if (isShowPositionRedIcon(position)) return true;
  return false;
}

const ManagerRow<YuanJingFactoryManager> yuanJingFactoryManagerRow;

}  // namespace kite
