/*
 * Shows weapon devices and device fragments as two tabs of one window, each a grid of cards for
 * one unit kind. The shared page base draws the kind buttons and the grid, and asks its two
 * subclasses which ids to list and how to draw each card. A tap on a device card opens the upgrade
 * window; a tap on a fragment card requests the activation or shows the device's info alert. The
 * window owns one start kind that both pages refer to: a bag link or a tab event writes it, and
 * the next page to load takes it and puts it back to 1.
 */
#include "kite/event/main/guide.h"
#include "kite/event/ship/device.h"
#include "kite/kit/parts/card_grid.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/unit_figure.h"
#include "kite/kit/unit_kinds.h"
#include "kite/message/bag/bag.h"
#include "kite/module/ship_module/device/device_parts.h"
#include "kite/module/showcase.h"
#include "kite/module/tab_ui_module.h"
#include "look/formation.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/check_box.h"

namespace kite {
namespace {

using namespace engine;
using Ids = ArmsDeviceManager::Ids;
using Sort = ArmsDeviceManager::Sort;

// Tab numbers count from 1 in the order in which getTabs lists the tabs. firstTab and
// TO_CHANGE_TAB_INDEX pass them on, so the two orders have to stay alike.
enum DeviceTab { DevicesTab = 1, FragmentsTab };

ArmsDeviceManager& devices() { return the<ArmsDeviceManager>(); }

// A device above the unit that it serves.
NodeRef deviceCard(const DeviceCfg& device, int quality, Nodes parts) {
  // Of the height of 396, the lower 92 hold the served unit and the other 304 are left to `parts`.
  // The plate gets the same strip height, so its drawing and the layout change together.
  constexpr Size size{298, 396};
  constexpr float strip = 92;
  const Thing unit = itemThing(device.firstUnit());
  auto served = row({.gap = 8, .height = strip},
                    {thingPicture(unit, 76),
                     make<Label>(unit.name, look::bodyText(18, getQualityColor3b(unit.quality)))});
  auto card = stack({.width = size.width, .height = size.height},
                    {make<look::Plate>(look::formation::unitCard(quality, size, strip)),
                     grow(column({grow(column({.gap = 12}, std::move(parts))), served}))});
  // Named by id and not by place, so device 12 is "device12" wherever the sorting puts it.
  card->setName("device" + std::to_string(device.id));
  return card;
}

// The devices of one unit type, below the buttons that choose the type.
class DeviceGridPage : public BasePage {
 public:
  // `firstKind` is the window's; a link may have set it for the next page that is shown.
  explicit DeviceGridPage(std::int32_t& firstKind) : _firstKind(firstKind) {}

  void load() override {
    // A start kind serves one load only: if a link set 3, this page takes 3 and the next page to
    // load starts at 1. The order is arranged before the base load, so that it is ready for the
    // first refresh.
    _kind = std::exchange(_firstKind, 1);
    arrange();
    BasePage::load();
  }

 protected:
  virtual Ids listed() = 0;
  virtual NodeRef card(const DeviceCfg& device) = 0;
  virtual int waiting(std::int32_t kind) const = 0;
  virtual NodeRef emptyHint() = 0;
  virtual NodeRef footControls() = 0;
  virtual const std::string& helpKey() const = 0;
  // Called on load and on each change of kind. A page that keeps its own order rebuilds it here;
  // one that lists afresh leaves it empty.
  virtual void arrange() {}

  std::int32_t _kind = 1;

  void doRefresh() override {
    _menu->removeChildren();
    // The buttons are built anew because their color, enabled state and dot are set at creation
    // and depend on the chosen kind and the current counts.
    for (std::int32_t kind = 1; kind <= MissileKind; ++kind) _menu->add(grow(kindButton(kind)));
    const auto ids = listed();
    _hint->setVisible(ids.empty());
    _grid->setVisible(!ids.empty());
    _grid->showCards({{.cards = ids}});
  }

 private:
  NodeRef initUI() override {
    _hint = column({.gap = 20},
                   {make<Sprite>(look::icon("gears", 140, {look::shades(look::palette::steel5)})),
                    emptyHint()});
    auto foot = look::bottomBar(
        {grow(footControls()), helpButton("ArmsDeviceModule:onClickTips", helpKey())});
    return grow(column({.across = Align::Fill}, {_menu, grow(_grid), grow(_hint), foot}));
  }

  NodeRef kindButton(std::int32_t kind) {
    // arrange() has to come before the refresh. The device page notices a stale order only by its
    // length, so with 4 devices of each kind it would go on showing the cards of the old one. The
    // refresh is last because it replaces the button that is running this.
    const auto choose = [this, kind] {
      _kind = kind;
      arrange();
      refresh();
    };
    auto button =
        look::button(kindName(kind), choose,
                     {.kind = kind == _kind ? look::ButtonKind::Yellow : look::ButtonKind::Blue,
                      .icon = unitKind(kind).icon,
                      .textSize = 17});
    // The chosen kind's button is disabled, so a tap that arrives here is a real change of kind.
    button->setEnabled(kind != _kind);
    button->badge().setDot(waiting(kind) > 0);
    return button;
  }

  // Refers to the window's _wpIndex, so the window has to outlive its pages.
  std::int32_t& _firstKind;
  NodeRef _hint;
  const BoxRef _menu = row({.gap = 8, .padding = {14, 14, 14, 0}}, {});
  const Ref<CardGrid<std::int32_t>> _grid =
      make<CardGrid<std::int32_t>>(2, [this](std::int32_t id) {
        // An id without a config row still gives a row, with a null child. The same happens when
        // card() itself returns null.
        const auto* device = ArmsDeviceManager::getDeviceCfg(id);
        return row({device ? card(*device) : nullptr});
      });
};

// Upgrades change the cards in place. They are sorted again when the player chooses something.
class ArmsDeviceListPanel final : public DeviceGridPage {
 public:
  using DeviceGridPage::DeviceGridPage;

 private:
  void registerAll() override {
    // This answer sorts again as well as redrawing. Other answers, such as the one to a level-up,
    // only lead to a refresh, which keeps _order while the number of devices is the same.
    on<PodInfoRsp>([this] { arrange(); }, [this] { refresh(); });
  }
  void arrange() override { _order = devices().getSortedDeviceList(_kind); }
  Ids listed() override {
    // Only the lengths are compared. After an activation there may be 5 ids kept and 6 active, so
    // the list is sorted again; an upgrade leaves the number equal and the cards where they are.
    if (_order.size() != devices().getActiveDeviceList(_kind).size()) arrange();
    return _order;
  }
  int waiting(std::int32_t kind) const override { return devices().checkDeviceCanUpAmount(kind); }
  const std::string& helpKey() const override { return deviceCommon().maintips; }

  NodeRef card(const DeviceCfg& row) override {
    const auto* device = devices().getDeviceInfo(row.id);
    if (!device) return nullptr;
    auto shown = deviceCard(
        row, device->jinjie,
        {deviceCell(*device, 150),
         make<Label>(getLang(row.name), look::outlinedText(22, getQualityColor3b(device->jinjie))),
         make<Label>(getLang("common_role_level", device->level), look::outlinedText(18))});
    // The tap holds the id and not the record, which the upgrade window looks up for itself.
    onTap(*shown, [id = row.id] { open(DeviceUpgradeMod{id}); }, deviceCellTap);
    return withDot(shown, devices().checkDeviceCanUpgrade(row.id));
  }

  NodeRef emptyHint() override {
    const auto toFragments = [this] {
      // The kind travels with the tab number, so that the fragment page opens on the unit type
      // that was empty here.
      dispatchEvent(EventName::TO_CHANGE_TAB_INDEX{FragmentsTab, _kind});
    };
    return column({.gap = 20}, {note(getLang("armsDevice_36")),
                                wideButton("armsDevice_8", toFragments, look::ButtonKind::Blue)});
  }

  NodeRef footControls() override {
    auto boxes = row({.gap = 20, .along = Align::Start}, {});
    for (const auto* key : {"armsDevice_4", "armsDevice_5", "armsDevice_6"}) {
      // _sortBoxes grows by one box in each pass, so its size plus one gives the sorts 1, 2 and 3
      // to the three labels in turn. doRefresh numbers the boxes in the same way.
      const auto choose = [this, sort = Sort(_sortBoxes.size() + 1)](bool) {
        // A tap on the sort already in use arranges nothing but still refreshes, which sets the
        // boxes from the stored sort whatever state the tap left them in.
        if (sort != devices().getCurSortIndex()) {
          devices().setCurSortIndex(sort);
          arrange();
        }
        refresh();
      };
      boxes->add(_sortBoxes.emplace_back(look::checkBox(getLang(key), false, choose)));
    }
    return boxes;
  }

  void doRefresh() override {
    DeviceGridPage::doRefresh();
    for (int number = 0; const auto& box : _sortBoxes)
      box->setOn(Sort(++number) == devices().getCurSortIndex());
  }

  Ids _order;
  std::vector<Ref<look::CheckBox>> _sortBoxes;
};

// Keeps no order of its own: each refresh asks the manager for the list. A card has two looks,
// depending on whether enough fragments are owned: colored with a green bar, or gray with a blue
// one.
class ArmsDeviceFragmentPanel final : public DeviceGridPage {
 public:
  using DeviceGridPage::DeviceGridPage;

 private:
  Ids listed() override { return devices().getFragmentList(_kind); }
  int waiting(std::int32_t kind) const override { return devices().checkFragmentEnough(kind); }
  const std::string& helpKey() const override { return deviceCommon().suipiantips; }
  NodeRef emptyHint() override { return note(getLang("armsDevice_37")); }
  NodeRef footControls() override { return richText(getLang("device_fragments_hint")); }

  NodeRef card(const DeviceCfg& row) override {
    const bool isEnough = ArmsDeviceManager::hasFragments(row.id);
    const auto owned = ownedAmount(NeedKind::Item, row.suiPian.id);
    // The quality comes from a record made by newDevice, as this page does not look for an owned
    // one. While fragments are short the card behind drops to quality 1, but the grayed icon keeps
    // this one.
    const int quality = newDevice(row).jinjie;
    auto icon = look::item(quality, row.icon1, {}, 150);
    setGray(*icon, !isEnough);
    auto shown = deviceCard(
        row, isEnough ? quality : 1,
        {icon, make<Label>(getLang(row.name), look::outlinedText(22)),
         look::bar({isEnough ? look::BarKind::Green : look::BarKind::Blue, 220, 26}, double(owned),
                   double(row.suiPian.count), outOf(owned, row.suiPian.count)),
         isEnough ? make<Label>(getLang("armsDevice_9"), look::outlinedText(18, COLOR_2))
                  : nullptr});
    onTap(*shown, [this, id = row.id] { tapped(id); }, deviceCellTap);
    return shown;
  }

  void tapped(std::int32_t id) {
    // Counts the fragments at the moment of the tap, since the bag may have changed after the card
    // was drawn.
    if (ArmsDeviceManager::hasFragments(id)) return devices().reqPodActivityReq(id);
    if (const auto* row = ArmsDeviceManager::getDeviceCfg(id)) showDeviceInfoAlert(*this, *row);
  }
};

class ArmsDeviceModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("armsDevice_1"));
    return {{.label = "armsDevice_2",
             .page = [this] { return std::make_unique<ArmsDeviceListPanel>(_wpIndex); },
             .badge = [] { return devices().checkDeviceCanUpAmount(); }},
            {.label = "armsDevice_3",
             .page = [this] { return std::make_unique<ArmsDeviceFragmentPanel>(_wpIndex); },
             .badge = [] { return devices().checkFragmentEnough(); }}};
  }

  // The device whose fragment the player came from in the bag.
  const DeviceCfg* wanted() const {
    // The first row whose fragment is the item that the window was opened with; null if there is
    // none.
    for (const auto& row : config<DeviceCfg>())
      if (row.suiPian.id == loadData<ArmsDeviceMod>().itemId) return &row;
    return nullptr;
  }

  int firstTab() const override {
    // A player who already has the wanted device lands on the devices tab, even if the link asked
    // for another index.
    const bool isActivated = wanted() && devices().getDeviceInfo(wanted()->id);
    return isActivated ? DevicesTab : loadData<ArmsDeviceMod>().index;
  }

  void doLoad() override {
    constexpr int deviceGuide = 59001;
    // Has to be set before the base load, because a page reads _wpIndex when it loads and would
    // otherwise begin at kind 1.
    if (const auto* device = wanted()) _wpIndex = device->type;
    TabUIModule::doLoad();
    dispatchEvent(EventName::ADD_GUIDE{.id = deviceGuide, .checkComplete = true});
  }

  void registerAll() override {
    refreshOn<PodInfoRsp, PodActivityRsp, PodUpStarRsp, PodPartJJRsp, PodJJRsp, PodUpLvRsp,
              BagChangeNotify>();
    // The kind is written before the tab is selected, since selecting may load the page that takes
    // it.
    on<EventName::TO_CHANGE_TAB_INDEX>([this](auto& wanted) {
      _wpIndex = wanted.wpType;
      tabs().setSelectedIndex(wanted.index);
    });
  }

  // The start kind for the next page to load. Each load puts it back to 1.
  std::int32_t _wpIndex = 1;
};

const ModuleRow<ArmsDeviceModule, ArmsDeviceMod> table{{.number = 905}};
const MainEntry<ArmsDeviceMod> entry{
    {.name = "armsDevice_1", .icon = "gears", .order = 30, .badge = [] {
       return devices().checkDeviceCanUpAmount() + devices().checkFragmentEnough();
     }}};

}  // namespace
}  // namespace kite
