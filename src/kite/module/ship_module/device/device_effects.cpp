/*
 * Turns the successful steps of a device into celebration screens: activation, a new star, a
 * higher quality and an upgraded component. Each constant below registers a builder for one event
 * type. The three device steps share a builder that reads the device from the manager and then
 * lets a small function add what is special to the step. Components have a builder of their own,
 * as their id and level come with the event. A builder that returns nothing has no celebration to
 * show.
 */
#include "kite/event/ship/device.h"
#include "kite/kit/audio_manager.h"
#include "kite/module/celebration.h"
#include "kite/module/ship_module/device/device_parts.h"

// What the player sees when a step of a device has succeeded.
namespace kite {
namespace {

using ShareFrom = ArmsDeviceManager::ShareFrom;

constexpr int unveilSound = 3017, starSound = 2013;
constexpr double untilStar = 0.5;
constexpr double unveilSeconds = 1.3, stampSeconds = 1.9;  // until a tap closes the screen

// Keeps the stars clear of the name below.
engine::NodeRef raised(engine::NodeRef cell) {
  return engine::column({.padding = {0, 0, 0, 44}}, {std::move(cell)});
}

// The newest star lights up a moment after the others.
engine::NodeRef withNewStar(const DeviceRecord& device) {
  using namespace engine;
  auto cell = deviceCell(device, 240);
  // Relies on deviceCell() putting the row of stars last among its children; a change of that
  // layout has to be followed here.
  const auto& stars = cell->children().back()->children();
  // Stars count from 1 and children from 0, so star 3 is child 2. Star 0 is treated as 1, which
  // keeps the subtraction from wrapping around.
  const auto newest = std::size_t(std::max(device.star, 1)) - 1;
  if (newest >= stars.size()) return raised(cell);
  stars[newest]->setScale(0.6f);
  // The sound plays together with the start of the growth. The whole run takes 0.5 + 0.15 + 0.2 =
  // 0.85 seconds, well within stampSeconds.
  stars[newest]->run(
      sequence({wait(untilStar), call([] { the<AudioManager>().playAudio(starSound); }),
                scaleTo(0.15, 1.8f), scaleTo(0.2, 1)}));
  return raised(cell);
}

// `finish` adds what belongs to this step.
template <class Mod>
auto deviceEffect(const char* titleKey, ShareFrom from,
                  void (*finish)(Celebration&, const DeviceRecord&),
                  std::source_location where = std::source_location::current()) {
  // Captures by value, because the builder runs long after deviceEffect() has returned.
  const auto make = [=](const Mod& mod) -> std::optional<Celebration> {
    const auto* device = the<ArmsDeviceManager>().getDeviceInfo(mod.id);
    const auto* row = ArmsDeviceManager::getDeviceCfg(mod.id);
    if (!device || !row) return {};
    Celebration shown{
        .quality = device->jinjie,
        .picture = raised(deviceCell(*device, 240)),
        .title = getLang(titleKey),
        .name = getLang("common_role_level", device->level) + " " + getLang(row->name),
        .seconds = stampSeconds,
        .share = deviceShare(mod.id, from)};
    // Runs last, so a step can replace the defaults above, as activation does with the seconds and
    // the new star with the picture.
    finish(shown, *device);
    return shown;
  };
  // Passes on the caller's location; otherwise the three registrations would all carry this same
  // line.
  return celebration<Mod>(make, {}, where);
}

const auto activated = deviceEffect<NewDeviceEffectMod>(
    "device_activated", ShareFrom::Activation, [](Celebration& shown, const DeviceRecord& device) {
      shown.details = propertyLines(propertiesOf(device));
      shown.sounds = {unveilSound};
      shown.seconds = unveilSeconds;
    });

const auto starGained = deviceEffect<StarUpEffectMod>(
    "device_star_gained", ShareFrom::Star, [](Celebration& shown, const DeviceRecord& device) {
      // The record already has the new star, so the old values are worked out for one star less at
      // the same level: a device now at star 3 is compared with star 2.
      shown.details =
          propertyLines(getDeviceTotalProperity(device.podid, device.level, device.star - 1),
                        propertiesOf(device));
      shown.picture = withNewStar(device);
    });

const auto promoted = deviceEffect<QualityUpEffectMod>(
    "device_promoted", ShareFrom::Quality, [](Celebration& shown, const DeviceRecord& device) {
      // A higher quality is explained by the level it allows, not by a comparison of properties.
      shown.text = getLang("armsDevice_28", getTopLvByQuality(device.jinjie));
    });

const auto componentUpgraded =
    celebration<ZuJianUpEffectMod>([](auto& mod) -> std::optional<Celebration> {
      const auto [id, level] = mod.info;
      const auto* row = config<DeviceZujianCfg>().find(id);
      // The level is the one reached. Below 1 there is no earlier level to compare with; level 1
      // is compared with 0.
      if (!row || level < 1) return {};
      return Celebration{.quality = componentLook(level).pinzhi,
                         .picture = raised(componentCell(id, level, 220)),
                         .title = getLang("device_component_upgraded"),
                         .name = getLang(row->name),
                         .sounds = {unveilSound},
                         .details = propertyLines(componentProperties(id, level - 1),
                                                  componentProperties(id, level)),
                         .seconds = unveilSeconds};
    });

}  // namespace
}  // namespace kite
