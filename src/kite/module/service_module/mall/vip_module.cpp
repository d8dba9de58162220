#include "kite/event/bag/recharge.h"
#include "kite/event/role/role.h"
#include "kite/event/service/mall.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/badges.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/base_window.h"
#include "kite/module/data_window.h"
#include "kite/module/service_module/mall/purchase.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/service/vip.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

VipManager& vip() { return the<VipManager>(); }

enum class Unit : std::uint8_t { Count, Extra, Rate, Seconds };
struct Privilege {
  int function;
  Unit unit;
  const char* icon;
};
constexpr Privilege privileges[] = {
    {17, Unit::Seconds, "stopwatch"}, {3, Unit::Count, "hammer-drop"},
    {1, Unit::Extra, "factory"},      {9, Unit::Extra, "battle-tank"},
    {10, Unit::Rate, "compass"},      {15, Unit::Rate, "erlenmeyer"},
    {2, Unit::Count, "battery-75"},   {5, Unit::Count, "crossed-swords"},
    {22, Unit::Count, "pirate-skull"}};

std::string amountText(std::int32_t amount, Unit unit) {
  if (unit == Unit::Seconds) return "+" + formatTime(amount);
  if (unit == Unit::Rate) return "+" + propertyValueText(2, amount);
  return (unit == Unit::Extra ? "+" : "") + std::to_string(amount);
}

// What grows at this level is green.
NodeRef privilegeLine(const char* icon, const std::string& key, const std::string& amount,
                      bool grows) {
  return look::pill({brassIcon(icon), grow(make<Label>(getLang(key), look::bodyText(18, COLOR_7))),
                     make<Label>(amount, look::bodyText(19, grows ? COLOR_2 : COLOR_1))},
                    40);
}

NodeRef privilegesOf(const vipDengjiCfg& level) {
  Nodes lines;
  for (const auto& [function, unit, icon] : privileges) {
    const auto amount = vipGives(level.id, function);
    if (amount > 0) {
      lines.push_back(privilegeLine(icon, "vip_function" + std::to_string(function),
                                    amountText(amount, unit),
                                    amount > vipGives(level.id - 1, function)));
    }
  }
  const auto* before = VipManager::getVipCfg(level.id - 1);
  lines.push_back(privilegeLine("carrier", "vip_carriers", std::to_string(level.hangmujiesuo),
                                before && level.hangmujiesuo > before->hangmujiesuo));
  return column({.gap = 6, .across = Align::Fill}, std::move(lines));
}

// Packages are for levels that were earned, not for those that a trial lends.
Claim claimOf(std::int32_t level, VipPackage package) {
  const auto state = vip().checkVipRewardsState(level, package);
  if (state == VipPackageState::Locked || level > earnedVipLevel(role().vipExp))
    return Claim::Unmet;
  return state == VipPackageState::Claimable ? Claim::Ready : Claim::Done;
}

NodeRef levelPackageRow(const vipDengjiCfg& level) {
  const auto title = getLang("vip_package", level.id);
  NodeRef button;
  if (vip().checkVipRewardsState(level.id, VipPackage::OfLevel) == VipPackageState::Claimed) {
    const ItemCount price{GameDef::ITEM_GOLD, level.price};
    button = buyButton(price, [=, id = level.id] {
      askToBuy("VipRewardModule:buy", title, price, [id] { vip().vipPackageBuyReq(id); });
    });
  } else {
    button = claimButton(claimOf(level.id, VipPackage::OfLevel),
                         [id = level.id] { vip().vipPackageDrawReq(id); },
                         {.done = getLang("vip_bought")});
  }
  return infoRow({.title = colored(title, COLOR_5),
                  .under = rewards(level.Gongneng_20, {.side = 68, .gap = 8}),
                  .right = button});
}

NodeRef rewardSheetOf(const VipRewardMod& mod) {
  if (VipPackage(mod.index) == VipPackage::Daily) {
    const auto* level = VipManager::getVipCfg(earnedVipLevel(role().vipExp));
    if (!level) return nullptr;
    const auto draw = [id = level->id] { vip().vipPackageDrawReq(dailyVipPackage + id); };
    return sheet({note(getLang("vip_dailyHelp", level->id)),
                  rewards(level->Gongneng_26, {.side = 88, .names = true}),
                  row({claimButton(claimOf(level->id, VipPackage::Daily), draw)})});
  }
  Nodes rows;
  for (const auto& level : config<vipDengjiCfg>())
    if (level.id > 0 && level.id <= role().vip + 1) rows.push_back(levelPackageRow(level));
  std::ranges::reverse(rows);
  return sheet({note(getLang("vip_packageHelp")),
                scrollBeyond(640, column({.gap = 8, .across = Align::Fill}, std::move(rows)))});
}

const auto rewardWindow = sheetWindow<VipRewardMod>(
    {.title = "vip_rewards",
     .content = rewardSheetOf,
     .refreshOn = messages<VipPackageInfoRsp, VipPackageDrawRsp, VipPackageBuyRsp,
                           EventName::VIP_LEVEL_CHANGE>(),
     .opened =
         [](auto& mod) {
           vip().setRewardModIndex(VipPackage(mod.index));
           vip().vipPackageInfoReq();
         }},
    {.number = 707});

NodeRef limitSheet(const RechargeLimitMod&) {
  Nodes parts{note(getLang("vip_limitHelp"))};
  for (const auto& limit : VipManager::getRechargeLimitCfg()) {
    const bool isChosen = limit.id == vip().getRechargeLimitType();
    parts.push_back(infoRow(
        {.title = getLang(limit.name),
         .text = limit.limit > 0 ? getLang("vip_limit", limit.limit) : getLang("vip_noLimit"),
         .right = claimButton(isChosen ? Claim::Done : Claim::Ready,
                              [id = limit.id] { vip().vipRechargeLimitReq(id); },
                              {getLang("vip_choose"), getLang("vip_chosen")})}));
  }
  return sheet(std::move(parts));
}

const auto limitWindow =
    sheetWindow<RechargeLimitMod>({.title = "vip_limitTitle",
                                   .content = limitSheet,
                                   .refreshOn = messages<PlayerRechargeLimitRsp>(),
                                   .opened = [](auto&) { vip().vipRechargeLimitReq(0); }});

NodeRef banner() {
  const auto* next = VipManager::getVipGoal();
  const auto experience = double(role().vipExp), goal = next ? double(next->vipExp) : experience;
  return stack({make<Sprite>(look::spotlight(5, {640, 280})),
                column({.gap = 6},
                       {brassIcon("crown", 116),
                        make<Label>(getLang("common_Vip_level", role().vip), look::titleText(40)),
                        look::bar({look::BarKind::Yellow, 440}, experience, goal,
                                  formatNumber(experience) + " / " + formatNumber(goal)),
                        richText(VipManager::vipGoalText(), look::outlinedText(18))})});
}

NodeRef actions() {
  const auto own = std::int32_t(earnedVipLevel(role().vipExp));
  const auto* level = VipManager::getVipCfg(own);
  const bool hasDaily = isAbroad() && !isFanti() && level && !level->Gongneng_26.empty();
  const bool dailyWaits = hasDaily && claimOf(own, VipPackage::Daily) == Claim::Ready;
  const auto button = [](const char* key, std::function<void()> pressed,
                         ButtonKind kind = ButtonKind::Blue) {
    return look::button(getLang(key), std::move(pressed),
                        {.kind = kind, .height = look::measure::largeButton});
  };
  auto packages = button("vip_rewards", [] { open(VipRewardMod{}); });
  packages->setBadge(std::max(vip().getVipRewardsNum() - dailyWaits, 0));
  Nodes buttons{grow(packages)};
  if (hasDaily) {
    auto daily = button("vip_daily", [] { open(VipRewardMod{std::int32_t(VipPackage::Daily)}); });
    daily->setBadge(dailyWaits);
    daily->setGray(!dailyWaits);
    buttons.push_back(grow(daily));
  }
  if (isJapan())
    buttons.push_back(grow(button("vip_limitButton", [] { open(RechargeLimitMod{}); })));
  buttons.push_back(
      grow(button("vip_getGold", [] { open(RechargeMod{.index = 2}); }, ButtonKind::Yellow)));
  return look::bottomBar(std::move(buttons));
}

// The player's VIP level, and what each level gives.
class VipModule final : public BaseWindow {
  NodeRef initUI() override {
    setTitle(getLang("vip_title"));
    _shown = std::max(std::int32_t(role().vip), 1);
    return column({.across = Align::Fill}, {_banner, grow(_scroll), _actions});
  }
  void registerAll() override {
    refreshOn<PlayerAttrNotify, VipPackageInfoRsp, VipPackageDrawRsp>();
  }
  void doRefresh() override {
    for (const auto& part : {_banner, _page, _actions}) part->removeChildren();
    _banner->add(banner());
    _page->add(levelPage());
    _actions->add(actions());
  }
  NodeRef turn(const char* icon, std::int32_t to) {
    auto button = look::roundButton(icon, [this, to] {
      _shown = to;
      _scroll->scrollTo({0, 0});
      refresh();
    });
    button->setGray(to < 1 || to > VipManager::getMaxLv());
    button->setName(to < _shown ? "lowerLevel" : "higherLevel");
    return button;
  }
  NodeRef levelPage() {
    _shown = std::min(_shown, VipManager::getMaxLv());
    const auto* level = VipManager::getVipCfg(_shown);
    if (!level) return section({});
    return section({row({.padding = {60, 0}, .along = Align::Fill},
                        {turn("previous-button", _shown - 1),
                         make<Label>(getLang("vip_privileges", _shown), look::titleText(26)),
                         turn("next-button", _shown + 1)}),
                    privilegesOf(*level), look::sectionHead(getLang("vip_package", _shown)),
                    rewards(level->Gongneng_20, {.side = 88, .gap = 20, .names = true})},
                   12);
  }

  std::int32_t _shown = 1;
  const BoxRef _banner = column({.across = Align::Fill}, {}),
               _page = column({.across = Align::Fill}, {}),
               _actions = column({.across = Align::Fill}, {});
  const Ref<Scroll> _scroll = make<Scroll>(_page);
};
const ModuleRow<VipModule, VipMod> table{{.number = 45}};
const Waits<VipMod> waits{[] { return vip().getVipRewardsNum(); }};

}  // namespace
}  // namespace kite
