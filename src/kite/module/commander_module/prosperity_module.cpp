#include "engine/sprite.h"
#include "kite/config/build/build.h"
#include "kite/config/commander/city.h"
#include "kite/core/number.h"
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/rule/bag/item.h"
#include "look/scenery/buildings.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

// How well the base stands: its level, what the next one takes and adds, and what decorates it.
namespace kite {
namespace {

using namespace engine;

NodeRef drawn(const std::string& model, float height) {
  auto picture = make<Sprite>(look::building(model).picture);
  const Size size = picture->size();
  const float scale = std::min(1.f, height / size.height);
  picture->setSize({size.width * scale, size.height * scale});
  return column({.along = Lie::End, .height = height}, {picture});
}

NodeRef repairButton(CommanderProsperity::Money money, std::int32_t item, std::int64_t price) {
  auto button = wideButton(
      "prosperity_repair", [money] { the<CommanderManager>().prosperity.recoverProsperity(money); },
      look::ButtonKind::Blue, 150);
  setPrice(*button, {item, price});
  return button;
}

NodeRef repairs() {
  using Money = CommanderProsperity::Money;
  const auto lost = the<CommanderManager>().prosperity.getFanRongDuHuiFuCost();
  if (lost.points == 0) return nullptr;
  return row(
      {.gap = 8},
      {grow(richText(getLang(lost.isRuin ? "commander_10086" : "commander_10087", lost.points),
                     look::quietText(16, COLOR_6))),
       repairButton(Money::Gems, GameDef::ITEM_GEM, lost.gems),
       repairButton(Money::Gold, GameDef::ITEM_GOLD, lost.gold)});
}

// What the activated level gives, beside what the next one would.
NodeRef gains(const FanRongDuLvLCfg& now, const FanRongDuLvLCfg* next) {
  Nodes lines{attributeLine(getLang("talent_8"), grouped(now.daibing),
                            next ? grouped(next->daibing) : "",
                            next ? "+" + grouped(next->daibing - now.daibing) : "", "minions")};
  for (const auto& [property, value] : (next ? *next : now).shuxing) {
    const auto held = std::ranges::find(now.shuxing, property, &ItemCount::id);
    lines.push_back(propertyLine(property, held == now.shuxing.end() ? 0 : double(held->count),
                                 next ? std::optional(double(value)) : std::nullopt));
  }
  return column({.gap = 4, .across = Lie::Fill}, std::move(lines));
}

NodeRef nextLevel(const FanRongDuLvLCfg& next) {
  const auto& manager = the<CommanderManager>();
  Nodes conditions{condition(getLang("prosperity_needsValue", grouped(next.fanrongdu)),
                             role().fanRongMax >= next.fanrongdu)};
  for (const auto& [type, level] : next.jianzhu)
    if (const auto* building = config<JianZhuLeiXingCfg>().find(type))
      conditions.push_back(
          condition(getLang("prosperity_needsBuilding", getLang(building->name), level),
                    manager.prosperity.getHighestBuilding(type) >= level));
  auto activate = wideButton(
      "prosperity_activate",
      [level = next.id] { the<CommanderManager>().prosperity.reqProsperActivateReq(level); },
      look::ButtonKind::Yellow, 200);
  activate->setGray(!manager.prosperity.checkNextCanActivate(next.id));
  return row({.gap = 12},
             {grow(column({.gap = 4, .across = Lie::Fill}, std::move(conditions))), activate});
}

NodeRef decoration(const ZhuangShiCfg& row) {
  const bool isOpen = row.lv <= role().fanRongLv;
  auto picture = drawn(row.model, 104);
  setGray(*picture, !isOpen);
  NodeRef state =
      look::button(getLang("decoration_place"),
                   [id = row.id] { the<CommanderManager>().square.reqPlayerDecorate(id); },
                   {.kind = look::ButtonKind::Blue, .height = 44, .width = 130});
  if (!isOpen) state = richText(getLang("equip_fromLevel", row.lv), look::quietText(16));
  if (the<CommanderManager>().square.getDecoration() == row.id)
    state = richText(getLang("decoration_placed"), look::bodyText(17, COLOR_2));
  return look::inset(
      {.gap = 2, .padding = 6},
      {picture, richText(getLang(row.name), look::bodyText(16)), stack({.height = 46}, {state})});
}

NodeRef prosperity(const ProsperityMod&) {
  const auto& own = role();
  const auto* now = config<FanRongDuLvLCfg>().find(own.fanRongLv);
  const auto* next = config<FanRongDuLvLCfg>().find(own.fanRongLv + 1);
  if (!now) return nullptr;
  Nodes decorations;
  for (const auto& row : config<ZhuangShiCfg>()) decorations.push_back(decoration(row));
  auto bar =
      look::bar({.kind = look::BarKind::Yellow, .height = 26}, double(own.fanRong),
                double(own.fanRongMax), grouped(own.fanRong) + " / " + grouped(own.fanRongMax));
  return sheet(
      {presented(3, drawn(the<CommanderManager>().square.getSquareModel(), 160),
                 getLang("common_role_level", CommanderProsperity::getProsperityLevel())),
       row({.gap = 10}, {grow(bar), helpButton("ProsperityModule:onClickBtnTips", "frd")}),
       repairs(),
       look::sectionHead(next ? getLang("prosperity_next", next->id) : getLang("equip_totals")),
       gains(*now, next), next ? nextLevel(*next) : nullptr,
       look::sectionHead(getLang("commander_10258")), inColumns(std::move(decorations), 3)});
}

const auto window = sheetWindow<ProsperityMod>(
    {.title = "prosperity_title",
     .content = prosperity,
     .refreshOn = messages<PlayerAttrNotify, ProsperRecoverRsp, PlayerDecorateNotify>()});

}  // namespace
}  // namespace kite
