/*
 * Shows what a device is and where to get items for it. One sheet layout serves both a device
 * linked in chat and the best form of a device from the table. The other sheet lists an item's
 * sources, each a text with an optional jump. A jump is parsed from its table entry into a Source,
 * which tells whether the place is open yet and takes the player there.
 */
#include "kite/event/campaign/chapter.h"
#include "kite/event/ship/device.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/campaign/tower_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/task_jump.h"
#include "kite/message/world/scene.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/ship_module/device/device_parts.h"

// What a device is, and where the items for it come from.
namespace kite {
namespace {

using namespace engine;

// Draws from a record that needn't be the player's own, so callers can make one up. The foot may
// be null, as it is for a shared device.
NodeRef deviceSheet(const DeviceCfg& row, const DeviceRecord& shown, NodeRef belowName,
                    NodeRef foot = nullptr) {
  return sheet({deviceShowcase(shown, {576, 260}), std::move(belowName),
                look::sectionHead(getLang("armsDevice_24")), richText(getLang(row.desc)),
                look::sectionHead(getLang("common_10049")), propertyLines(propertiesOf(shown)),
                std::move(foot)});
}

NodeRef sharedDeviceSheet(const DeviceInfoShareMod& link) {
  const auto* row = ArmsDeviceManager::getDeviceCfg(link.deviceId);
  // A device that isn't in the table has no sheet.
  if (!row) return nullptr;
  const auto within = [](std::int32_t value, std::int32_t low, std::int32_t high) {
    return std::max(low, std::min(value, high));
  };
  // The numbers come from a chat message, so they are brought into the ranges of the tables before
  // properties are worked out: level 0 becomes 1, and 9 stars on a device with at most 5 become 5.
  const DeviceRecord shown{.podid = row->id,
                           .level = within(link.deviceLv, 1, getDeviceMaxLv()),
                           .star = within(link.deviceStar, 0, mostDeviceStars(row->id)),
                           .jinjie = within(link.deviceColor, 1, row->pinzhi)};
  const auto owner = getLang("armsDevice_30", getStringByNum(link.roleName, 24));
  return deviceSheet(*row, shown, engine::row({make<Label>(owner, look::bodyText())}));
}

const auto sharedDevice =
    sheetWindow<DeviceInfoShareMod>({.title = "armsDevice_10", .content = sharedDeviceSheet});

// Fields: kind, owner, device, its name, level, stars, quality.
const ChatLinkRow deviceLink{'E', 130, [](const ChatLink& link) {
                               // Fields count from 1. The name in field 4 is left out, since the
                               // sheet takes it from the device table.
                               open(DeviceInfoShareMod{link.text(2), link.value(3), link.value(5),
                                                       link.value(6), link.value(7)},
                                    Reopen::Yes);
                             }};

// An entry of DeviceZhushouCfg::turn.
struct Source {
  enum Kind { OneBattle = 1, WholeChapter };
  // Targets from FirstScene up are scenes or the guide, while smaller ones are windows. follow()
  // depends on this split, so a new window number must stay below FirstScene.
  enum Target { ChapterMap = 34, BoardGame = 221, FirstScene = 10000, Base, Guide = 999999 };

  explicit Source(const std::string& entry) {
    const auto fields = jumpNumbers(entry, 5);
    kind = fields[0], target = fields[1], index = fields[2];
    // The battle is kept for a single battle alone. Elsewhere it is 0, which follow() reads as
    // having no battle to help with.
    chapter = fields[3], battle = kind == OneBattle ? fields[4] : 0;
  }

  // The guide and the tower shop share the level of the tower. A chapter must be open, and for a
  // single battle that battle too; other targets count as open.
  bool isOpen() const {
    constexpr int exchange = 821, towerShop = 3;
    if (target == Guide || (target == exchange && index == towerShop))
      return the<RoleManager>().getLevel() >= TowerManager::getTowerLevel();
    if (target != ChapterMap) return true;
    const auto& chapters = the<ChapterManager>();
    if (!chapters.isChapterOpen(chapter)) return false;
    const auto entry = chapters.getOneChapterInfo(chapter, battle);
    return kind != OneBattle || (entry && entry->open);
  }

  void follow(std::int32_t itemId) const {
    constexpr int guideId = 1020;
    auto& modules = the<ModuleManager>();
    // The order of the branches matters: BoardGame would otherwise fall to the last one, and the
    // scenes have to be caught before their number is used as a window's.
    if (target == ChapterMap) {
      open(BattleMod{.chapterId = chapter,
                     .focusId = battle,
                     .helpItemId = battle != 0 ? itemId : 0,
                     .isDevice = kind == WholeChapter});
    } else if (target == BoardGame) {
      // If the game is already open, closing the skin window above it is enough.
      modules.isOpen("ChessMod") ? modules.close("ChessSkinMod") : modules.open("ChessMod");
    } else if (target >= FirstScene) {
      if (target == Guide) go({.guide = guideId});
      if (target == Base) go({.scene = BASE_SCENE});
      // FirstScene itself has no jump of its own; closing the windows of this layer is all that
      // happens for it.
      modules.closeAllModuleOnLayers({FRAME_LAYER});
    } else {
      // An index of 0 means that none was given, so the window opens without values.
      modules.open(target, index == 0 ? LoadValues{} : LoadValues{{"index", index}}, Reopen::Yes);
    }
    // The list of sources closes last, whichever branch was taken.
    closeModule<DeviceHelperMod>();
  }

  std::int32_t kind = 0, target = 0, index = 0, chapter = 0, battle = 0;
};

// Gives one of three rows: text alone without a jump, a label instead of the button while the
// place is closed, or a button that goes there.
NodeRef sourceRow(std::int32_t itemId, const std::string& textKey, std::optional<Source> source) {
  const bool isClosed = source && !source->isOpen();
  NodeRef right;
  if (isClosed) {
    right = make<Label>(getLang("army_tech_6"), look::quietText());
  } else if (source) {
    // Works on a copy, because follow() closes the window that holds this button and its handler.
    right = look::button(getLang("bag_btn_goto"), [=] { Source(*source).follow(itemId); },
                         {.kind = look::ButtonKind::Blue, .width = 120});
  }
  auto text = make<Label>(getLang(textKey), look::bodyText(19, isClosed ? COLOR_7 : COLOR_1));
  return look::listRow({grow(row({.padding = {8, 0}, .along = Align::Start}, {text})), right},
                       look::picture::RowKind::Normal, 76);
}

NodeRef sourceSheet(const DeviceHelperMod& wanted) {
  const auto owned = ownedAmount(NeedKind::Item, wanted.id);
  Nodes rows;
  // An item without a row still gets its sheet, with an empty list.
  if (const auto* sources = config<DeviceZhushouCfg>().find(wanted.id)) {
    // Texts and jumps belong together by index. Skipping a text with continue keeps the index in
    // step for the rest.
    for (std::size_t at = 0; at < sources->desc.size(); ++at) {
      if (sources->desc[at] == "device_source_trial" && !hasTrialField(languageCode())) continue;
      // The list of jumps may be shorter than that of texts or have empty entries; such a source
      // is shown as text.
      const bool hasJump = at < sources->turn.size() && !sources->turn[at].empty();
      rows.push_back(sourceRow(wanted.id, sources->desc[at],
                               hasJump ? std::optional(Source(sources->turn[at])) : std::nullopt));
    }
  }
  // The event carries the amount still missing, while shortage() takes the total: with 3 owned and
  // 2 missing it is given 5.
  return sheet({shortage({wanted.id, owned + wanted.num}), note(itemThing(wanted.id).text),
                look::sectionHead(getLang("device_sources")),
                scrollBeyond(480, column({.gap = 8, .across = Align::Fill}, std::move(rows)))});
}

const auto sources = sheetWindow<DeviceHelperMod>(
    {.title = "armsDevice_27", .content = sourceSheet, .opened = [](auto&) {
       the<ChapterManager>().createNextChapter();  // the campaign window may not have been open yet
     }});

}  // namespace

void showDeviceInfoAlert(const engine::Owner& owner, const DeviceCfg& row) {
  static constexpr auto name = "DeviceInfoAlert";
  const auto close = [] { closePopup(name); };
  // Shows the device at its best, with the most stars and the top level of its own quality,
  // whatever the player owns.
  const DeviceRecord best{.podid = row.id,
                          .level = getTopLvByQuality(row.pinzhi),
                          .star = mostDeviceStars(row.id),
                          .jinjie = row.pinzhi};
  // The fragments are copied into the handler, since the row is just a reference. The same close
  // handler also goes to the unit row, so leaving through either one removes the popup.
  auto get = dialogButton("device_get_fragments", [close, fragments = row.suiPian] {
    hasOrGet(fragments);
    close();
  });
  popup(owner, name,
        look::dialog({.title = getLang("armsDevice_10"), .closed = close},
                     deviceSheet(row, best, deviceUnitRow(row, close), get)),
        Close::ByButton);
}

}  // namespace kite
