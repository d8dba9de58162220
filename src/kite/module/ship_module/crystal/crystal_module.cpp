/*
 * Builds the crystal window with its tabs for compounding, sockets and presets, and registers its
 * entry on the main screen. The pages read their data from the crystal manager and send the
 * player's actions back to it as requests. They don't change crystals themselves: the window lists
 * the messages on which it refreshes, and the pages are then drawn from the manager's new state.
 * The compound page keeps one piece of state, the chosen item, which its bag grid, recipe and
 * buttons share.
 */
#include "kite/event/ship/device.h"
#include "kite/event/troop/army.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/card_grid.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/manager/ship/yuan_jing_factory_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/ship_module/crystal/crystal_pages.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"

namespace kite {
namespace {

using namespace engine;
using Crystals = YuanJingFactoryManager;

Crystals& crystals() { return the<Crystals>(); }

// Turns crystals of one kind into one of the next level. More of them have a better chance.
class CrystalCompoundPage final : public BasePage {
  NodeRef initUI() override { return grow(column({.across = Align::Fill}, {_top, grow(_grid)})); }

  // Empties and refills _top but keeps the box itself, because initUI() places it in the page
  // once. The choice has to be settled first, since the recipe, the buttons and the selected bag
  // cell all read it.
  void doRefresh() override {
    const auto loose = Crystals::getYuanJingBagData();
    // When none of the chosen kind is left, for example after a compound has used them up, the
    // choice moves to the first crystal in the bag. With an empty bag it becomes 0, for which
    // recipe() and controls() have their own branch.
    if (Crystals::getYuanJingItemCount(_chosen) == 0) _chosen = loose.empty() ? 0 : loose[0].itemId;
    _top->removeChildren();
    // The quality has a floor of 3 here: a crystal of quality 1 is presented as 3, one of 5 stays
    // 5.
    _top->add(row(
        {showcase(std::max(itemThing(_chosen).quality, 3), heroSize(270), stack({}), {recipe()})}));
    _top->add(section({controls()}));
    // The hint for an empty bag depends on whether this language's edition has the trial field.
    const bool isTried = hasTrialField(languageCode());
    _grid->showCards({{"crystal_bag", isTried ? "crystal_bag_empty" : "crystal_bag_tower", loose}});
  }

  static NodeRef namedCrystal(std::int32_t itemId) {
    const Thing crystal = itemThing(itemId);
    return column(
        {.gap = 6, .width = 250},
        {itemIcon({itemId, 0}, 128),
         make<Label>(crystal.name, look::outlinedText(19, getQualityColor3b(crystal.quality))),
         make<Label>(crystalText(itemId), look::outlinedText(16))});
  }

  // Has three outcomes: a plain picture when no crystal is chosen, the crystal alone when it has
  // no next level, and otherwise the crystal, an arrow and its result.
  NodeRef recipe() const {
    const auto* crystal = Crystals::getYuanJingCfgById(_chosen);
    if (!crystal) return column({brassIcon("crystal-growth", 160)});
    if (crystal->next == 0) return row({namedCrystal(_chosen)});
    return row({.gap = 8}, {namedCrystal(_chosen), make<Sprite>(look::picture::chevrons()),
                            namedCrystal(crystal->next)});
  }

  // Offers one button for each row of the compound table, where the row's id is the number of
  // crystals spent. Without a chosen crystal it leads to the sources instead, and at the highest
  // level there is just a note.
  NodeRef controls() const {
    const auto* crystal = Crystals::getYuanJingCfgById(_chosen);
    if (!crystal) return dialogButton("armsDevice_27", [] { showCrystalSources(false); });
    if (crystal->next == 0) return note(getLang("device_max_level"));
    Nodes buttons;
    for (const auto& row : config<YuanjinghechengCfg>()) {
      // Rates are in hundredths of a percent, so 7550 is shown as 75.5 and 10000 is certain. The
      // cap keeps a rate such as 12000 from showing as 120, and makes the comparisons with 10000
      // below work.
      const auto rate = std::min<std::int64_t>(Crystals::getHeChengRateByCount(row.id), 10000);
      auto button =
          look::button(getLang("crystal_use_count", row.id),
                       [itemId = _chosen, count = row.id] { compound(itemId, count); },
                       {.kind = rate == 10000 ? look::ButtonKind::Yellow : look::ButtonKind::Blue,
                        .height = look::measure::hugeButton,
                        .textSize = 24});
      button->setDetail(getLang("crystal_chance", double(rate) / 100));
      // A tap with too few crystals still has a path: compound() skips the question about the risk
      // and goes on to payFor().
      button->setGrayLook(Crystals::getYuanJingItemCount(_chosen) < row.id);
      buttons.push_back(grow(button));
      // Rows are taken in table order, so the first certain one hides those after it. This relies
      // on the table listing smaller counts first.
      if (rate == 10000) break;  // more would be spent in vain
    }
    return column({.gap = 8, .across = Align::Fill},
                  {note(getLang("crystal_compound_hint")), row({.gap = 10}, std::move(buttons))});
  }

  // Static, with the item and count passed by value, so a question left open keeps the values of
  // the tap even if another crystal is chosen meanwhile.
  static void compound(std::int32_t itemId, std::int32_t count) {
    const auto send = [=] {
      payFor(needsOf({{itemId, count}}), [=] {
        // The request names a bag position, not an item. It is looked up at the moment of sending,
        // because the bag may have changed while the question was open.
        crystals().reqCrystalCompoundReq(Crystals::getLooseCrystal(itemId)->pos, count);
      });
    };
    const auto rate = Crystals::getHeChengRateByCount(count);
    // There is nothing to ask when success is certain, and no point in warning of a risk the
    // player can't yet take for lack of crystals.
    if (rate >= 10000 || Crystals::getYuanJingItemCount(itemId) < count) return send();
    // The name holds both item and count, so the question for 3 crystals of a kind is distinct
    // from the one for 4 of the same kind.
    ask({.name = "YuanJingFactoryModule:onCompound/" + std::to_string(itemId) + "/" +
                 std::to_string(count),
         .text = getLang("crystal_risk", double(rate) / 100),
         .yes = send,
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  }

  NodeRef bagCell(const ItemData& item) {
    auto icon = itemIcon({item.itemId, item.count}, 104);
    icon->setLevel(getLang("codeWord_132", Crystals::getYuanJingCfgById(item.itemId)->level));
    icon->setSelected(item.itemId == _chosen);
    icon->setName("crystal" + std::to_string(item.itemId));
    // The id is copied into the handler because the item is just a reference to an entry of the
    // list being drawn. The refresh then redraws recipe, buttons and selection together.
    icon->onIconClickCallBack([this, itemId = item.itemId] {
      _chosen = itemId;
      refresh();
    });
    return row({icon});
  }

  std::int32_t _chosen = 0;  // item
  const BoxRef _top = column({.across = Align::Fill}, {});
  const Ref<CardGrid<ItemData>> _grid =
      make<CardGrid<ItemData>>(5, [this](const ItemData& item) { return bagCell(item); });
};

// A null preset means that nothing has been saved under this number. Saving is still possible
// then, while renaming and using are grayed out.
NodeRef presetRow(std::int32_t id) {
  const auto* preset = crystals().getOneFananInfo(id);
  const auto save = [id] {
    const auto send = [id] { crystals().reqCrystalSettingReq(id); };
    // Looks the preset up again at the tap instead of using the pointer from when the row was
    // drawn. An unused number is saved at once; a used one needs consent, as its content is
    // replaced.
    if (!crystals().getOneFananInfo(id)) return send();
    ask({.name = "YuanJingFactoryModule:onSave/" + std::to_string(id),
         .text = getLang("crystal_overwrite", crystals().loadoutName(id)),
         .yes = send,
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  };
  auto rename = look::roundButton("quill-ink", [id, name = preset ? preset->value : ""] {
    open(ArmyFangAnChangeMod{id, name, ArmyFangAnChangeMod::CrystalPreset});
  });
  rename->setName("rename" + std::to_string(id));
  rename->setGray(!preset);
  auto use =
      look::button(getLang("troop_1008"), [id] { crystals().reqCrystalUseReq(id); }, {.width = 96});
  use->setGray(!preset);
  const bool isInUse = crystals().getCurFananId() == id;
  auto name =
      make<Label>(crystals().loadoutName(id), look::bodyText(20, isInUse ? COLOR_2 : COLOR_1));
  return look::listRow(
      {brassIcon("crystal-cluster", 56), grow(name), rename,
       look::button(getLang("troop_1007"), save, {.kind = look::ButtonKind::Blue, .width = 96}),
       use},
      isInUse ? look::picture::RowKind::New : look::picture::RowKind::Normal);
}

NodeRef presetPage() {
  Nodes parts{presented(4, brassIcon("crystal-cluster", 130),
                        getLang("crystal_set_count", Crystals::getMosaicNum())),
              note(getLang("crystal_presets_hint"))};
  // Preset numbers start at 1 and are the ids sent in the save, use and rename steps.
  for (std::int32_t id = 1; id <= crystalPresets; ++id) parts.push_back(presetRow(id));
  return grow(section(std::move(parts), 12));
}

// Feeds both the badge of the sockets tab and the one of the main icon, so the two agree.
int socketsWaiting() { return crystals().isShowRedIcon(); }

// The preset list is requested when its tab is chosen, and CrystalListRsp then refreshes the page.
// A new action on these pages needs its answer among the refresh messages, or its result may stay
// unseen.
const auto window = dataWindow<YuanJingFactoryMod>(
    {.title = "crystal_title",
     .tabs = {{"crystal_compound", crystalCompoundPage},
              {.label = "crystal_sockets",
               .page = crystalSocketPage,
               .badge = socketsWaiting,
               .dotOnly = true},
              {.label = "crystal_presets",
               .page = nodePage(presetPage),
               .chosen = [] { crystals().reqCrystalListReq(); }}},
     .refreshOn = messages<BagChangeNotify, CrystalInfoRsp, CrystalOpenHoleRsp, CrystalListRsp,
                           CrystalRenameRsp, CrystalUseRsp>()},
    {.number = 146});
const MainEntry<YuanJingFactoryMod> entry{
    {.name = "crystal_title", .icon = "crystal-cluster", .order = 31, .badge = socketsWaiting}};

}  // namespace

std::unique_ptr<BasePage> crystalCompoundPage() { return std::make_unique<CrystalCompoundPage>(); }

std::string crystalText(std::int32_t itemId) {
  const auto* crystal = Crystals::getYuanJingCfgById(itemId);
  return crystal ? propertyText(crystal->shuxing) : "";
}

// Table order decides which crystal counts as the first. A value of 1 in shuangshuxing marks the
// double kind; if no row matches, nothing opens.
void showCrystalSources(bool isDouble) {
  for (const auto& crystal : config<YuanjingCfg>())
    if ((crystal.shuangshuxing == 1) == isDouble) return open(DeviceHelperMod{crystal.id});
}

}  // namespace kite
