/*
 * Shows the board-game skins in four tabs by kind, under a picture of the skin worn now and the
 * balance of the items that skins cost. Rows are built from what ChessManager holds: an owned skin
 * gets a box to use it, another a button that leads to acquire(). Taps send requests to the
 * server, and the window redraws from its answers or from changes to the bag and the player,
 * without altering any row by itself.
 */
#include "kite/config/arena/board.h"
#include "kite/event/arena/board.h"
#include "kite/event/service/helper.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/unit_figure.h"
#include "kite/manager/arena/chess_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/role/role.h"
#include "kite/module/data_window.h"
#include "kite/rule/bag/item.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/check_box.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Handles a tap on a skin that is not owned, with hasEnough as it stood when the row was drawn.
// The question names a price in gold for a bought skin, otherwise in the item skin.param.
void acquire(const DaFuWengMoXingCfg& skin, bool hasEnough) {
  const bool isBought = skin.type == SkinIsBought;
  // An exchange the player cannot pay for leads to the helper window, provided the skin names one
  // in assid. With assid 0 the question is asked all the same, and a yes sends
  // AcquireSkinWhenShort.
  if (!isBought && !hasEnough && skin.assid != 0) return open(HelperMod{.funType = skin.assid});
  const auto name = itemThing(skin.id).name;
  ask({.name = "ModelSkinCell:onClickBtn",
       .text = isBought ? getLang("chess_0039", skin.value, name)
                        : getLang("chess_0040", itemThing(skin.param).name, skin.value, name),
       .yes =
           [id = skin.id, operation = hasEnough ? AcquireSkin : AcquireSkinWhenShort] {
             the<ChessManager>().reqCorpsBigRicherSkinOperReq(operation, id);
           },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {isBought ? GameDef::ITEM_GOLD : skin.param, skin.value}});
}

// The box shows what the server has confirmed, so a tap does not turn it over.
NodeRef useBox(const CorpsBigRicherSkinInfo& entry) {
  auto box = look::checkBox(getLang("chess_use_skin"), entry.isUsed == 1);
  // The cover lies over the box and takes the tap in its place. It sends UseSkin whether or not
  // the skin is in use already.
  auto cover = make<Node>();
  cover->setName("use" + std::to_string(entry.id));
  onTap(*cover, [id = entry.id] { the<ChessManager>().reqCorpsBigRicherSkinOperReq(UseSkin, id); });
  return stack({.width = 136, .height = 56}, {box, grow(cover)});
}

NodeRef skinRow(const CorpsBigRicherSkinInfo& entry) {
  const Thing figure = itemThing(entry.id);
  InfoRow line{.left = itemIcon({entry.id}),
               .title = colored(figure.name, getQualityColor3b(figure.quality)),
               .isNew = entry.isUsed == 1};
  const auto* skin = config<DaFuWengMoXingCfg>().find(entry.id);
  // A skin without a config row is shown like an owned one, since there is no price to offer. The
  // check also guarantees that skin is not null from here on.
  if (entry.status == 1 || !skin) {
    line.text = colored(getLang("team_1160"), COLOR_2);
    line.right = useBox(entry);
    return infoRow(std::move(line));
  }
  const auto owned = itemThing(skin->param).owned;
  // Having exactly the price is enough: with a value of 10, owning 10 counts and owning 9 does
  // not.
  const bool isBought = skin->type == SkinIsBought, hasEnough = owned >= skin->value;
  line.text =
      getLang(isBought ? "chess_0044" : "chess_0041", itemThing(skin->param).name, skin->value);
  if (!isBought) line.text += " " + progressText(owned, skin->value);
  // A bought skin keeps the buy label even when the player is short; just the colour turns blue.
  // For an exchange the label changes too, from exchanging to getting, as the tap may then open
  // the helper window.
  const char* label = isBought ? "store_buyBtn" : hasEnough ? "install_exchange" : "common_get";
  // The config row is copied into the callback, so the tap does not depend on the pointer found
  // above.
  line.right = look::button(
      getLang(label), [skin = *skin, hasEnough] { acquire(skin, hasEnough); },
      {.kind = hasEnough ? look::ButtonKind::Yellow : look::ButtonKind::Blue, .width = 136});
  return infoRow(std::move(line));
}

NodeRef wornSkin() {
  constexpr Size size{640, 300};
  const Thing skin = itemThing(the<ChessManager>().getRoleSkin(the<RoleManager>().getRoleId()));
  return stack(
      {make<Sprite>(look::spotlight(skin.quality, size)),
       column({.gap = 4}, {thingPicture(skin, 220), look::honour(skin.name, skin.quality)})});
}

NodeRef header() {
  // Many skins can cost the same item. The set keeps one of each, in order of id, so that no
  // balance is listed twice.
  std::set<std::int32_t> currencies;
  for (const auto& skin : config<DaFuWengMoXingCfg>()) currencies.insert(skin.param);
  return column({.gap = 12}, {wornSkin(), balance({currencies.begin(), currencies.end()})});
}

class ChessSkinModule final : public TabUIModule {
 public:
  ChessSkinModule() { setTitle(getLang("chess_0001")); }

 private:
  std::vector<Tab> getTabs() override {
    const auto tab = [](const char* label, SkinTag tag) {
      // The page gets a function, not a finished list, so a refresh reads the manager's present
      // skins for this tag.
      const auto skins = [tag] { return the<ChessManager>().getMonoPolySkinDate(tag); };
      return Tab{label, listPage(skins, skinRow, "", {.gap = 8, .padding = 14}, header)};
    };
    // The opener picks a tab by its position through tabId: 0 is TankSkin, 1 PlaneSkin, 2
    // SoldierSkin and 3 MissileSkin. Changing this order changes which tab it gets.
    return {tab("chess_0034", TankSkin), tab("chess_0037", PlaneSkin),
            tab("chess_0035", SoldierSkin), tab("chess_0036", MissileSkin)};
  }
  int firstTab() const override { return loadData<ChessSkinMod>().tabId; }
  void doLoad() override {
    TabUIModule::doLoad();
    the<ChessManager>().reqCorpsBigRicherSkinDetailReq();
  }
  void registerAll() override {
    // The bag and player notices matter because rows show how much is owned, and both label and
    // operation follow from it.
    refreshOn<CorpsBigRicherSkinDetailRsp, CorpsBigRicherSkinListRsp, BagChangeNotify,
              PlayerAttrNotify>();
  }
};
const ModuleRow<ChessSkinModule, ChessSkinMod> table;

}  // namespace
}  // namespace kite
