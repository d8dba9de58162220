/*
 * Keeps the options and bought pictures that the server reports, and sorts the picture table into
 * groups for display. Options arrive as a full list or as a single change; both pass through
 * store, but only the single change is announced by events. isOn reads the stored values and
 * supplies defaults for missing ones. The picture groups are filters over getCfgByIdx, so they
 * share its order.
 */
#include "kite/manager/role/install_manager.h"

#include "engine/storage.h"
#include "kite/event/role/settings.h"
#include "kite/kit/edition.h"
#include "kite/manager/commander/title_manager.h"
#include "kite/rule/build/build.h"

namespace kite {
namespace {

template <class Wanted>
InstallManager::Pictures picturesWhere(std::int32_t kind, Wanted wanted) {
  // This is a copy of the indexed group, so erasing rows here leaves the index intact for later
  // calls.
  auto pictures = InstallManager::getCfgByIdx(kind);
  std::erase_if(pictures, [&](const TouXiangCfg* row) { return !wanted(*row); });
  return pictures;
}

bool isGranted(const TouXiangCfg& row) {
  return row.jt_position > 0 || row.ranking > 0 || row.chenghaoID > 0;
}

}  // namespace

void InstallManager::registerAll() {
  on<SystemOptionInfoRsp>([this](auto& all) {
    // The list replaces the old one, so an option it leaves out falls back to its default in isOn.
    _session->options.clear();
    for (const auto& option : all.infoList) store(option);
  });
  on<SystemOptionRsp>(&InstallManager::onOption);
  on<SystemBuyHeadInfoRsp>(set(_session->bought, &SystemBuyHeadInfoRsp::idList));
  on<SystemHeadBuyRsp>([this](auto& bought) { _session->bought.push_back(bought.id); });
  on<PlayerdressupRsp>([](auto& answer) {
    // An empty list means success. Otherwise it holds what could not be set, and the tip names the
    // first entry.
    if (answer.dressupList.empty()) return showTip("install_person_setSuc");
    showTip("install_can_not_set",
            getLang("install_Photo_tab" + std::to_string(answer.dressupList.front().value)));
  });
}

void InstallManager::store(KeyUInt16 option) {
  _session->options[PlayerOption(option.key)] = option.value;
  if (PlayerOption(option.key) == PlayerOption::ActivityNotices)
    the<engine::Storage>().setNumber("ActivityNotify", option.value);
}

void InstallManager::onOption(SystemOptionRsp& changed) {
  // Stored before the events, so that a listener calling isOn gets the new value.
  store({changed.key, changed.value});
  const auto option = PlayerOption(changed.key);
  if (option == PlayerOption::BuildingNames)
    dispatchEvent(EventName::BUILDING_NAME_VISIBLE_CHANGE{});
  if (option == PlayerOption::QuickTask) dispatchEvent(EventName::SHOW_QUICK_TASK{});
  if (option == PlayerOption::GarrisonTroops) dispatchEvent(EventName::SHOW_GARRISON_TROOP{});
}

bool InstallManager::isOn(PlayerOption option) const {
  const auto found = _session->options.find(option);
  // An option without a stored value counts as on, except Translation, and except Barrage where
  // isFantiGloal holds.
  if (found == _session->options.end())
    return option == PlayerOption::Barrage ? !isFantiGloal() : option != PlayerOption::Translation;
  switch (option) {
    case PlayerOption::Barrage:
      return found->second != 0;
    case PlayerOption::QuickTask:
    case PlayerOption::OldOfficerNames:
      // These two need the exact value, so a larger one counts as off, while in the default case
      // it counts as on.
      return found->second == playerOptionOn;
    default:
      return found->second >= playerOptionOn;
  }
}

bool InstallManager::getCanByInfoById(std::int32_t id) const {
  const auto* row = config<TouXiangCfg>().find(id);
  return row && row->cost_jinbi > 0 && !isIdOwn(id);
}

InstallManager::Pictures InstallManager::getCfgByIdx(std::int32_t kind, std::int32_t set) {
  static TableIndex<TouXiangCfg> pictures{
      {.group = [](auto& row) { return Keys(row.kind, row.zhengfu); },
       .order = &TouXiangCfg::picture_id}};
  return pictures[{kind, set}];
}

InstallManager::Pictures InstallManager::getComCfgByIdx(std::int32_t kind) {
  return picturesWhere(
      kind, [](auto& row) { return row.lv_vip < 5 && !isGranted(row) && row.cost_jinbi == 0; });
}

InstallManager::Pictures InstallManager::getInstrCfgByIdx(std::int32_t kind) {
  return picturesWhere(kind, [](auto& row) {
    // A picture tied to a title shows only if TitleManager lists that title. One granted by post
    // or rank alone shows without a further check.
    return isGranted(row) &&
           (row.chenghaoID == 0 || the<TitleManager>().isGetIdList(row.chenghaoID));
  });
}

InstallManager::Pictures InstallManager::getVip5CfgByIdx(std::int32_t kind) {
  return picturesWhere(
      kind, [](auto& row) { return row.lv_vip == 5 || (row.lv_vip == 6 && isFantiGloal()); });
}

InstallManager::Pictures InstallManager::getVip8CfgByIdx(std::int32_t kind) {
  return picturesWhere(
      kind, [](auto& row) { return row.lv_vip == 8 || (row.lv_vip == 12 && isFantiGloal()); });
}

InstallManager::Pictures InstallManager::getItemCfgByIdx(std::int32_t kind) {
  // The price column doubles as a marker: pictureFromItem itself selects this group, and anything
  // above it belongs to soldPictures, so the two never overlap.
  return picturesWhere(kind, [](auto& row) { return row.cost_jinbi == pictureFromItem; });
}

InstallManager::Pictures InstallManager::soldPictures(std::int32_t kind) {
  return picturesWhere(kind, [](auto& row) { return row.cost_jinbi > pictureFromItem; });
}

InstallManager::Pictures InstallManager::pendantPictures(PendantGroup group) {
  static TableIndex<GuaJianCfg> pendants{
      {.group = &GuaJianCfg::type, .order = &GuaJianCfg::guajian_id}};
  Pictures pictures;
  for (const auto* pendant : pendants[int(group)])
    if (const auto* row = config<TouXiangCfg>().find(pendant->id)) pictures.push_back(row);
  return pictures;
}

std::vector<const bz_liebiaoCfg*> InstallManager::getHelpCfgByIndex(std::int32_t type,
                                                                    std::int32_t isTuPo) {
  static TableIndex<bz_liebiaoCfg> help{
      {.group = &bz_liebiaoCfg::jianzhu, .order = &bz_liebiaoCfg::hangshu}};
  auto rows = help[type];
  // Rows above MaxLv stay only when isTuPo equals Done.
  std::erase_if(rows, [=](auto* row) { return row->hangshu > MaxLv && isTuPo != Done; });
  return rows;
}

const ManagerRow<InstallManager> installManagerRow{Hears::Early};

}  // namespace kite
