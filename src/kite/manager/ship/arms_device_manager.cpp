/*
 * Keeps the player's weapon devices in step with the server and works out what can be raised,
 * activated or shared right now. Answers change the records in the session, and the checks read
 * those records afresh together with the tables and the amounts owned, so no result is stored that
 * could grow stale. The broad checks are built from the narrow ones: the count for a kind asks
 * about each owned device, which asks about its level, components, stars and quality. Requests
 * alter nothing here; the records change when the answer arrives.
 */
#include "kite/manager/ship/arms_device_manager.h"

#include "kite/event/bag/item.h"
#include "kite/event/ship/device.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/task_jump.h"

namespace kite {
namespace {

std::int64_t owned(std::int32_t itemId) { return ownedAmount(NeedKind::Item, itemId); }

// An absent cost counts as not payable, not as free, so callers can pass on what a rule returns
// without a check.
bool canPay(const std::optional<ItemCount>& cost) { return cost && owned(cost->id) >= cost->count; }

}  // namespace

void ArmsDeviceManager::registerAll() {
  askAt(When::Entry, PodInfoReq{});
  // Even an empty list marks the devices as known, since it is then certain that the player owns
  // none.
  on<PodInfoRsp>(replace(_session->devices, &PodInfoRsp::lst),
                 [this] { _session->isKnown = true; });
  on<PodActivityRsp>(merge(_session->devices, &PodActivityRsp::info),
                     [](auto& answer) { open(NewDeviceEffectMod{answer.info.podid}); });
  // changedBy gives null when ret is not 0 or the device is not in the list, so such an answer
  // changes no record and opens no window.
  on<PodUpLvRsp>([this](auto& answer) {
    if (auto* device = changedBy(answer)) device->level = answer.lv, device->exp = answer.exp;
  });
  on<PodUpStarRsp>([this](auto& answer) {
    auto* device = changedBy(answer);
    if (!device) return;
    // The record is changed before the window opens, so that the window can already read the new
    // star.
    device->star = answer.starlv;
    open(StarUpEffectMod{answer.podid});
  });
  on<PodJJRsp>([this](auto& answer) {
    auto* device = changedBy(answer);
    if (!device) return;
    device->jinjie = answer.quality;
    open(QualityUpEffectMod{answer.podid});
  });
  on<PodPartJJRsp>(&ArmsDeviceManager::rspPodPartJJRsp);

  // After the window that lists every way to get an item; this one knows only some of them.
  const auto offerMore = [](EventName::ITEM_SHORT& missing) {
    // Another listener may have dealt with the shortage already, and items without a row in this
    // table have no sources to show here.
    if (missing.handled || !config<DeviceZhushouCfg>().find(missing.itemId)) return;
    // The window gets the shortfall, not the need: with 50 needed and 20 owned it is told 30.
    onClickGet(missing.itemId, missing.needed - owned(missing.itemId));
    missing.handled = true;
  };
  addEvent<EventName::ITEM_SHORT>(offerMore, {.priority = NORMAL_LEVEL});
  // The callback reads the session each time it runs, so new devices and levels count without
  // being registered again.
  the<UnitProperties>().add([this](PropertySum& sum) {
    for (const auto& device : _session->devices.rows()) addDevice(sum, device);
  });
}

// An entry names only a component; its table row leads to the device. Entries with an unknown
// component or a device that is not owned are skipped, and if none is left the player is told
// nothing. A list of one opens the effect window, while a longer one gets a single tip, so that
// windows do not pile up.
void ArmsDeviceManager::rspPodPartJJRsp(PodPartJJRsp& answer) {
  int applied = 0;
  for (const auto& entry : answer.list) {
    const auto* component = config<DeviceZujianCfg>().find(entry.partid);
    auto* device = component ? _session->devices.find(component->zhuangzhid) : nullptr;
    if (!device) continue;
    setComponentLevel(*device, entry);
    ++applied;
  }
  if (applied == 0) return;
  if (answer.list.size() == 1) return open(ZuJianUpEffectMod{answer.list.front()});
  showTip("equip_advance_success");
}

// Level 1 stands for an unknown component and for one whose device is not owned.
std::int32_t ArmsDeviceManager::getZuJianLv(std::int32_t componentId) const {
  const auto* component = config<DeviceZujianCfg>().find(componentId);
  const auto* device = component ? getDeviceInfo(component->zhuangzhid) : nullptr;
  return device ? componentLevel(*device, componentId) : 1;
}

// Splits the device table by ownership, so a device is either in the owned list or in the other
// one. Kind 0 takes all types.
ArmsDeviceManager::Ids ArmsDeviceManager::listOf(std::int32_t kind, bool isOwned) const {
  Ids ids;
  for (const auto& row : config<DeviceCfg>())
    if ((kind == 0 || row.type == kind) && (getDeviceInfo(row.id) != nullptr) == isOwned)
      ids.push_back(row.id);
  // The id settles equal paixu values, which keeps the order the same from call to call. The
  // lookup cannot fail, as the ids come from the same table.
  std::ranges::sort(ids, {}, [](auto id) { return std::pair(getDeviceCfg(id)->paixu, id); });
  return ids;
}

ArmsDeviceManager::Ids ArmsDeviceManager::getFragmentList(std::int32_t kind) const {
  return listOf(kind, false);
}

ArmsDeviceManager::Ids ArmsDeviceManager::getActiveDeviceList(std::int32_t kind) const {
  return listOf(kind, true);
}

ArmsDeviceManager::Ids ArmsDeviceManager::getSortedDeviceList(std::int32_t kind) const {
  auto ids = getActiveDeviceList(kind);
  // The highest key comes first, and a field that the chosen sort ignores is set to 0. ByLevel
  // compares level, then stars, then unit; ByStars leaves out the level; ByUnit leaves only the
  // unit. The unit is negated so that the lower one leads: at level 10, three stars come before
  // two, and with equal stars unit 1 comes before unit 4.
  std::ranges::sort(ids, std::greater(), [this, sort = getCurSortIndex()](std::int32_t id) {
    const auto& device = *getDeviceInfo(id);
    return Keys(sort == Sort::ByLevel ? device.level : 0, sort == Sort::ByUnit ? 0 : device.star,
                -getDeviceCfg(id)->firstUnit());
  });
  return ids;
}

// Kinds of items are not combined, because a request spends only one.
bool ArmsDeviceManager::checkCanLvUp(const DeviceRecord& device) {
  // The quality caps the level, so a device at its cap shows nothing however many items are owned.
  if (device.level >= getTopLvByQuality(device.jinjie)) return false;
  return std::ranges::any_of(deviceCommon().daojExp, [&](const ItemCount& item) {
    // The count of such an item is the experience that one of them gives. With 50 experience and
    // three items of 100 each, the question is whether 350 is enough for a higher level.
    return owned(item.id) > 0 &&
           getCanUpLevel(device.level, device.exp + owned(item.id) * item.count) > device.level;
  });
}

bool ArmsDeviceManager::canAdvanceComponent(std::int32_t componentId) const {
  return canPay(nextComponentCost(componentId, getZuJianLv(componentId)));
}

bool ArmsDeviceManager::checkDeviceCanUp(std::int32_t id) const {
  const auto* device = getDeviceInfo(id);
  const auto* row = getDeviceCfg(id);
  // Ownership is checked first, because a component reads as level 1 even without its device.
  if (!device || !row) return false;
  return checkCanLvUp(*device) || std::ranges::any_of(row->zujianid, [this](auto part) {
           return canAdvanceComponent(part);
         });
}

bool ArmsDeviceManager::checkDeviceCanUpStar(std::int32_t id) const {
  const auto* device = getDeviceInfo(id);
  return device && canPay(nextStarCost(*device));
}

bool ArmsDeviceManager::checkDeviceCanAdvance(std::int32_t id) const {
  const auto* device = getDeviceInfo(id);
  return device && canPromoteDevice(*device);
}

bool ArmsDeviceManager::checkDeviceCanUpgrade(std::int32_t id) const {
  return checkDeviceCanUp(id) || checkDeviceCanUpStar(id) || checkDeviceCanAdvance(id);
}

bool ArmsDeviceManager::hasFragments(std::int32_t id) {
  const auto* row = getDeviceCfg(id);
  return row && canPay(row->suiPian);
}

// Counts devices, not upgrades: one that can gain both a level and a star counts once.
int ArmsDeviceManager::checkDeviceCanUpAmount(std::int32_t kind) const {
  return int(std::ranges::count_if(getActiveDeviceList(kind),
                                   [this](auto id) { return checkDeviceCanUpgrade(id); }));
}

// Until the list has come, every device would look as if it could be activated.
int ArmsDeviceManager::checkFragmentEnough(std::int32_t kind) const {
  return _session->isKnown ? int(std::ranges::count_if(getFragmentList(kind), hasFragments)) : 0;
}

void ArmsDeviceManager::onClickGet(std::int32_t itemId, std::int64_t missing) {
  // The shortfall can be zero or negative when enough is owned, so the window is told at least 1.
  open(DeviceHelperMod{itemId, std::max<std::int64_t>(missing, 1)}, Reopen::Yes);
}

void ArmsDeviceManager::onClickProduce(const DeviceCfg& device) {
  const auto factory = device.type == 1   ? 102
                       : device.type == 2 ? 103
                       : device.type == 3 ? 117
                                          : 118;
  // Without the factory the player gets its tip, and the link is not followed.
  if (!the<BuildManager>().isBuilt(factory)) return the<BuildManager>().showNotOpenTip(factory);
  // The three numbers are the module to open, the index and the page in it; the factory goes along
  // as the id.
  const auto link = jumpNumbers(device.model, 3);
  the<ModuleManager>().open(link[0], {{"id", factory}, {"index", link[1]}, {"page", link[2]}});
}

bool ArmsDeviceManager::toShareDevice(int channel, std::int32_t id, ShareFrom from) const {
  const auto* device = getDeviceInfo(id);
  const auto* row = getDeviceCfg(id);
  if (!device || !row) return false;
  const SharePayload payload{GameDef::SHARE_TYPE_26,
                             {role().jueSeMing, id, getLang(row->name), device->level, device->star,
                              device->jinjie, int(from)}};
  auto share = shareEvent(payload, channel);
  // The listeners fill in the result while the event is dispatched, so it can be read only
  // afterwards.
  dispatchEvent(share);
  return share.sent;
}

const ManagerRow<ArmsDeviceManager> armsDeviceManagerRow;

}  // namespace kite
