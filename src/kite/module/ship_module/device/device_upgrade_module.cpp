/*
 * Shows one owned device in a window with three tabs: level and components, stars, and quality.
 * Each tab is a free function that draws its page from the config row and the record, and the
 * window looks both up by id when it refreshes. Levels and components are upgraded in dialogs of
 * their own, while the requests for stars and quality go out from here. Server answers and bag
 * changes redraw the window, and the answer to a level-up also shows a tip or a popup with the
 * gain.
 */
#include "kite/event/main/guide.h"
#include "kite/event/ship/device.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/text/quality_name.h"
#include "kite/message/bag/bag.h"
#include "kite/module/node_page.h"
#include "kite/module/ship_module/device/device_parts.h"
#include "kite/module/showcase.h"
#include "kite/module/tab_ui_module.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;
using namespace EventName;

ArmsDeviceManager& devices() { return the<ArmsDeviceManager>(); }

NodeRef beforeAndAfter(NodeRef now, NodeRef next) {
  // Without a `next`, as at the last star or quality, the chevrons are left out too and the
  // present cell stands alone.
  return row({.gap = 18, .padding = {0, 6}},
             {std::move(now), next ? make<Sprite>(look::picture::chevrons()) : nullptr, next});
}

// A component below `neededQuality` says what it has to reach.
NodeRef componentRow(const DeviceCfg& cfg, const DeviceRecord& device, int neededQuality = 0) {
  Nodes cells;
  for (const auto id : cfg.zujianid) {
    const auto* component = config<DeviceZujianCfg>().find(id);
    if (!component) continue;
    const auto level = componentLevel(device, id);
    const auto quality = componentLook(level).pinzhi;
    // The text is shown only below the needed quality: if 4 is needed, a component at 3 has the
    // line and one at 4 does not. The default of 0 is for pages that demand nothing.
    const auto needed =
        getLang("armsDevice_20",
                colored(qualityName(neededQuality), getQualityColor3b(neededQuality), COLOR_6));
    auto cell = column(
        {.gap = 2},
        {withDot(componentCell(id, level, 110), devices().canAdvanceComponent(id)),
         make<Label>(getLang(component->name), look::bodyText(17, getQualityColor3b(quality))),
         quality < neededQuality ? richText(needed, look::bodyText(16, COLOR_6)) : nullptr});
    // Numbered by the cells made so far and not by the place in zujianid: if the second of three
    // ids has no config row, the names are component1 and component2.
    cell->setName("component" + std::to_string(cells.size() + 1));
    const auto tapped = [id] {
      dispatchEvent(ARMSDEVICE_GUIDE_3{});
      open(ZuJianAdvanceMod{id});
    };
    onTap(*cell, tapped, deviceCellTap);
    cells.push_back(grow(cell));
  }
  return row({.across = Align::Start}, std::move(cells));
}

NodeRef levelPage(const DeviceCfg& cfg, const DeviceRecord& device) {
  // This is the final level and not the cap of the present quality, which is quoted beside the
  // bar. A device that stands at its cap still gets the normal button, and the dialog behind it
  // explains the cap.
  const bool isMax = device.level >= getDeviceMaxLv();
  const auto need = levelExperience(device.level);
  auto upgrade = wideButton(isMax ? "common_10075" : "common_upgrade_text", [id = cfg.id] {
    dispatchEvent(ARMSDEVICE_GUIDE_1{});
    open(DeviceLevelUpMod{id});
  });
  upgrade->setGray(isMax);
  upgrade->badge().setDot(ArmsDeviceManager::checkCanLvUp(device));
  auto progress = row(
      {.gap = 12},
      {make<Label>(getLang("common_role_level", device.level), look::bodyText(20)),
       grow(look::bar({.kind = look::BarKind::Blue}, double(device.exp), double(need),
                      outOf(device.exp, need))),
       make<Label>(getLang("armsDevice_38", getTopLvByQuality(device.jinjie)), look::quietText())});
  return showcasePage({progress, propertyLines(propertiesOf(device)),
                       look::sectionHead(getLang("armsDevice_14")), componentRow(cfg, device)},
                      upgrade);
}

NodeRef starPage(const DeviceCfg&, const DeviceRecord& device) {
  // No next cost means that the stars are full, so the page has a note and no button.
  const auto cost = nextStarCost(device);
  if (!cost)
    return showcasePage({beforeAndAfter(deviceCell(device, 100), nullptr),
                         propertyLines(propertiesOf(device)), note(getLang("device_max_stars"))});
  // A changed copy serves as the preview: a device with 3 stars is drawn with 4 and its properties
  // are worked out for 4. The real record is left alone.
  auto next = device;
  ++next.star;
  // The handler keeps its own copy of the cost, because it runs long after this function's locals
  // are gone.
  auto button = wideButton("commander_10186", [cost = *cost, id = device.podid] {
    if (hasOrGet(cost)) devices().reqPodUpStarReq(id);
  });
  showUpgradeOrGet(*button, "commander_10186", *cost);
  return showcasePage(
      {beforeAndAfter(deviceCell(device, 100), deviceCell(next, 100)),
       propertyLines(propertiesOf(device), propertiesOf(next)), costStrip(needsOf({*cost}))},
      button);
}

// The request goes out whatever the components are; the server's refusal explains it.
NodeRef advancePage(const DeviceCfg& cfg, const DeviceRecord& device) {
  // The config row's pinzhi is the highest quality that this device can reach.
  const bool isMax = device.jinjie >= cfg.pinzhi;
  auto next = device;
  // With jinjie 3 and pinzhi 5 the next is 4. At 5 of 5 it stays 5, so the note then quotes the
  // cap of the present quality, and the components are measured against that quality.
  next.jinjie = std::min(device.jinjie + 1, cfg.pinzhi);
  auto button = wideButton(isMax ? "common_10075" : "equip_advance",
                           [id = cfg.id] { devices().reqPodJJReq(id); });
  button->setGray(isMax);
  button->setName("promote");
  return showcasePage(
      {beforeAndAfter(deviceCell(device, 100), isMax ? nullptr : deviceCell(next, 100)),
       note(getLang(isMax ? "armsDevice_28" : "armsDevice_19", getTopLvByQuality(next.jinjie))),
       look::sectionHead(getLang("armsDevice_26")), componentRow(cfg, device, next.jinjie)},
      button);
}

// One owned device: its level and components, its stars, its quality.
class DeviceUpgradeModule final : public TabUIModule {
  std::int32_t id() const { return loadData<DeviceUpgradeMod>().id; }
  const DeviceCfg* cfg() const { return ArmsDeviceManager::getDeviceCfg(id()); }
  // Null if either the config row or the record is missing, so a check of device() also allows the
  // use of *cfg().
  const DeviceRecord* device() const { return cfg() ? devices().getDeviceInfo(id()) : nullptr; }

  Tab tab(const char* label, NodeRef (*page)(const DeviceCfg&, const DeviceRecord&),
          bool (ArmsDeviceManager::*waits)(std::int32_t) const, std::function<void()> chosen = {}) {
    // The lambdas copy the function pointers but read id() and the record when they are called, so
    // a page drawn later shows current data. The badge is 0 or 1 and appears only as a dot.
    return {.label = label,
            .page = nodePage([=, this] { return device() ? page(*cfg(), *device()) : nullptr; }),
            .chosen = std::move(chosen),
            .badge = [=, this] { return int((devices().*waits)(id())); },
            .dotOnly = true};
  }

  std::vector<Tab> getTabs() override {
    return {tab("armsDevice_13", levelPage, &ArmsDeviceManager::checkDeviceCanUp),
            tab("device_stars", starPage, &ArmsDeviceManager::checkDeviceCanUpStar,
                [] { dispatchEvent(ARMSDEVICE_GUIDE_6{}); }),
            tab("equip_advance", advancePage, &ArmsDeviceManager::checkDeviceCanAdvance,
                [] { dispatchEvent(ARMSDEVICE_GUIDE_5{}); })};
  }

  NodeRef initUI() override {
    setTitle(getLang("device_upgrade_title"));
    // The head lies outside the tabs, so it stays in view when another one is chosen.
    return column({.across = Align::Fill}, {_head, grow(TabUIModule::initUI())});
  }

  void doLoad() override {
    constexpr int upgradeGuide = 59101;
    if (!device()) return close();
    // Has to be known before the first level-up answer. If it were still 0, an answer that brought
    // only experience would be taken for a new level.
    _level = device()->level;
    TabUIModule::doLoad();
    dispatchEvent(ADD_GUIDE{.id = upgradeGuide, .checkComplete = true});
  }

  void registerAll() override {
    refreshOn<PodInfoRsp, PodUpStarRsp, PodJJRsp, PodPartJJRsp, BagChangeNotify>();
    // Kept out of refreshOn because it needs more than a redraw: the handler also reads the
    // answer's level.
    on<PodUpLvRsp>([this] { refresh(); }, &DeviceUpgradeModule::rspPodUpLvRsp);
  }

  void doRefresh() override {
    if (!device()) return close();
    const auto share = deviceShare(id(), ArmsDeviceManager::ShareFrom::Window);
    auto shareButton =
        sideButton("share", "common_10024", [=, this] { showShareChooser(*this, share); });
    shareButton->setVisible(canShare(share));
    _head->removeChildren();
    _head->add(deviceShowcase(
        *device(), heroSize(270),
        {column({.padding = 14, .along = Align::Start, .across = Align::End}, {shareButton})}));
    // Passed as `leaving`, so this window closes once the link to the unit's factory has been
    // followed.
    _head->add(section({deviceUnitRow(*cfg(), [] { closeModule<DeviceUpgradeMod>(); })}));
    TabUIModule::doRefresh();
  }

  void rspPodUpLvRsp(PodUpLvRsp& answer) {
    // Failed answers, and those for other devices, say nothing here.
    if (answer.ret != 0 || answer.podid != id() || !device()) return;
    // Stores the new level and compares it with the old one in one step. From 5 to 5 only
    // experience was gained, which gets a tip; from 5 to 8 goes on to the popup.
    if (std::exchange(_level, answer.lv) == answer.lv) return showTip("device_progress");
    auto before = *device();
    // For a rise from 5 to 8 the popup shows 7 and 8. The new properties come from the manager's
    // record and not from the answer, so the record must already hold the new level.
    before.level = answer.lv - 1;  // it tells of the last step, however many there were
    auto content = sheet({centred(deviceTitle(*device()), look::bodyText(24)),
                          attributeLine(getLang("armsDevice_13"), grouped(before.level),
                                        grouped(answer.lv), "", "upgrade"),
                          propertyLines(propertiesOf(before), propertiesOf(*device()))});
    // Static, so that the closing lambda can use it without a capture.
    static constexpr auto name = "DeviceLvUpSuccessAlert";
    popup(*this, name,
          look::dialog({getLang("device_level_up"), 540, [] { closePopup(name); }}, content));
  }

  // Made once and placed by initUI; doRefresh empties and refills it.
  const BoxRef _head = column({.across = Align::Fill}, {});
  std::int32_t _level = 0;  // before the next level-up answer
};

const ModuleRow<DeviceUpgradeModule, DeviceUpgradeMod> table;

}  // namespace
}  // namespace kite
