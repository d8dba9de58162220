#include "kite/event/service/helper.h"
#include "kite/event/war/event_state.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/module/commander_module/prosperity_parts.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/war_module/warlord/warlord_parts.h"
#include "kite/module/world_module/map_checks.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/rates.h"
#include "kite/rule/world/raid.h"
#include "look/widgets/panel.h"

// The small windows of a base in the warlord war: skills, recovery and protection.
namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// Whether the war still goes on for this base.
bool isFighting(const WarlordSelfInfoNotify& own) {
  return KfWarlordManager::isWarlordOpen() && own.outState != 1;
}

std::string usesLeft(const char* key, const std::vector<std::int64_t>& prices, std::int64_t used) {
  const auto left = std::max<std::int64_t>(0, std::ssize(prices) - used);
  return getLang(
      key, colored(" (" + outOf(left, std::ssize(prices)) + ")", left > 0 ? COLOR_2 : COLOR_6));
}

void useProtection() {
  const auto& own = warlord().getSelfInfo();
  if (!own) return closeModule<KfWarlordSkillMod>();
  if (!checkWarlordOperate({})) return;
  const auto price = skillPrice(settingsOf<JunFaFenZhengCfg>().mianzhan, own->skill1);
  if (!price) return showTip("kf_warlord_67");
  ask({.name = "KfWarlordSkillPanel.onClick",
       .text = getLang("kf_warlord_65", *price == 0 ? "" : getLang("kf_warlord_64", *price)),
       .still =
           [used = own->skill1] {
             return warlord().getSelfInfo() && warlord().getSelfInfo()->skill1 == used;
           },
       .yes =
           [] {
             warlord().reqWarlordSkilUse(WarlordProtection);
             closeModule<KfWarlordSkillMod>();
           },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, *price}});
}

NodeRef skillSheet(const KfWarlordSkillMod&) {
  const auto own = warlord().getSelfInfo().value_or(WarlordSelfInfoNotify{});
  const auto settings = settingsOf<JunFaFenZhengCfg>();
  auto use = look::button(getLang("bag_btn_useItem"), useProtection, {.height = 54, .width = 120});
  use->setName("useProtection");
  use->setGrayLook(!isFighting(own) || own.skill1 >= std::ssize(settings.mianzhan));
  NodeRef time;
  if (own.buffTime.left() > 0) {
    auto left = countdownLabel(own.buffTime, [](double seconds) {
      return seconds > 0 ? getLang("kf_warlord_28", formatTime(seconds)) : std::string();
    });
    left->setStyle(look::bodyText(18, COLOR_2));
    time = left;
  }
  return sheet({infoRow({.left = itemIcon({GameDef::ITEM_WARLORD_PROTECT, 0}),
                         .title = usesLeft("kf_warlord_62", settings.mianzhan, own.skill1),
                         .text = time ? "" : getLang("warlord_protection", settings.baohu / 60),
                         .under = time,
                         .right = use}),
                infoRow({.left = itemIcon({GameDef::ITEM_MIGRATE_CRS, 0}),
                         .title = usesLeft("kf_warlord_63", settings.qiancheng, own.skill2),
                         .text = getLang("warlord_relocation")})});
}
const auto skills = sheetWindow<KfWarlordSkillMod>(
    {.title = "common_10078",
     .content = skillSheet,
     .refreshOn = messages<WarlordSelfInfoNotify, EventName::EVENT_STATE_CHANGED>()});

WarlordSelfInfoNotify ownBase() {
  return warlord().getSelfInfo().value_or(WarlordSelfInfoNotify{});
}

// Whether something can be done for the prosperity; if not, it tells why.
bool checkRecovery(const WarlordSelfInfoNotify& own) {
  if (own.fanRong < own.fanRongMax) return checkWarlordOperate({});
  showTip("commander_fanRongDuFull_tips");
  return false;
}

std::int32_t rescuesLeft() {
  return std::max(0, settingsOf<JunFaFenZhengCfg>().other_recovery - ownBase().rescues);
}

void callForRescue() {
  if (!checkRecovery(ownBase())) return;
  if (rescuesLeft() == 0) return showTip("kf_warlord_46");
  if (!the<RoleManager>().isInGroup()) return showTip("team_1148");
  const auto pos = the<WorldManager>().getSelfPos(KUAF_SCENE);
  if (ShareManager::send({GameDef::SHARE_TYPE_10,
                          {pos, the<RoleManager>().getRoleName(), the<RoleManager>().getLevel()}},
                         {.channel = CorpsChannel}))
    showTip("kf_warlord_73");
}

class KfWarlordRecoverModule final : public DialogModule {
  void registerAll() override {
    refreshOn<WarlordSelfInfoNotify, ProsperRecoverRsp, EventName::EVENT_STATE_CHANGED>();
  }
  void outsideClick() override { close(); }
  NodeRef initUI() override {
    setTitle(getLang("kf_warlord_10"));
    return _room;
  }

  void recover() {
    const auto lost = [] {
      const auto own = ownBase();
      return warlordRecovery(own.fanRong, own.fanRongMax);
    };
    const auto whyNot = [] {
      const bool isUsedUp = ownBase().cureNum >= settingsOf<JunFaFenZhengCfg>().self_recovery;
      return isUsedUp ? "error_22716" : "";
    };
    if (checkRecovery(ownBase())) showProsperityRecovery(*this, lost, CrossServerMap, whyNot);
  }

  void doRefresh() override {
    const auto own = ownBase();
    const auto settings = settingsOf<JunFaFenZhengCfg>();
    const auto mood = moodOf(own);
    // Here a countdown counts for more than a knockout, because something can be done about it.
    const bool isRuin = own.outTime.left() > 0, isOut = own.outState == 1;
    auto repair = wideButton("commander_10053", [this] { recover(); });
    repair->setName("recover");
    repair->setDetail(getLang("warlord_left", std::max(0, settings.self_recovery - own.cureNum)));
    repair->setGrayLook(!isFighting(own) || settings.self_recovery <= own.cureNum);
    auto call = wideButton("kf_warlord_44", callForRescue, ButtonKind::Blue);
    call->setName("callForRescue");
    call->setDetail(getLang("warlord_rescues_left", rescuesLeft()));
    call->setGrayLook(!isFighting(own) || rescuesLeft() == 0);
    _room->removeChildren();
    _room->add(
        sheet({row({.gap = 12},
                   {make<Label>(getLang(isRuin  ? "kf_warlord_21"
                                        : isOut ? "kf_warlord_24"
                                                : "kf_warlord_20"),
                                look::bodyText(22, isRuin || isOut ? COLOR_6 : COLOR_2)),
                    grow(look::bar({.kind = mood.bar, .height = 28}, double(own.fanRong),
                                   double(own.fanRongMax), outOf(own.fanRong, own.fanRongMax)))}),
               row({.height = 34}, {hint(own)}), row({.gap = 12}, {repair, call}),
               look::sectionHead(getLang("kf_warlord_18")),
               note(getLang(settings.des_1, settings.sunhuai / 100, settings.self_recovery,
                            settings.other_recovery)),
               look::sectionHead(getLang("kf_warlord_19")),
               note(getLang(settings.des_2, settings.huimie / 60))}));
  }

  static NodeRef hint(const WarlordSelfInfoNotify& own) {
    if (own.outTime.left() > 0) {
      auto time = countdownLabel(
          own.outTime, [](double left) { return getLang("kf_warlord_23", formatTime(left)); });
      time->setStyle(look::bodyText(19, COLOR_6));
      return time;
    }
    if (own.outState == 1) return make<Label>("");
    return make<Label>(getLang("kf_warlord_22"), look::bodyText(19, COLOR_5));
  }

  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<KfWarlordRecoverModule, KfWarlordRecoverMod> recovery;

void useProtectionItem() {
  const auto& own = warlord().getSelfInfo();
  if (!own) return;
  if (!checkWarlordOperate({})) return;
  constexpr std::int32_t whereToGet = 2059;
  const auto* item = the<BagManager>().getItemData(GameDef::ITEM_WARLORD_PROTECT);
  if (!item) return open(HelperMod{.funType = whereToGet});
  the<BagManager>().reqUsingItems(*item, 1);
  closeModule<KfWarlordProtectMod>();
}

NodeRef protectionSheet(const KfWarlordProtectMod&) {
  const auto own = warlord().getSelfInfo().value_or(WarlordSelfInfoNotify{});
  Nodes resources;
  for (const auto id : warlordResources) {
    const auto held = std::ranges::find(own.resList, id, &KeyInt64::key);
    const auto amount = held == own.resList.end() ? 0 : held->value;
    resources.push_back(
        attributeLine(itemThing(id).name, grouped(amount), "", "", itemThing(id).icon));
  }
  auto time = countdownLabel(own.buffTime, [](double left) {
    return left > 0 ? getLang("kf_warlord_28", formatTime(left)) : getLang("kf_warlord_47");
  });
  time->setStyle(look::bodyText(20, own.buffTime.left() > 0 ? COLOR_2 : COLOR_6));
  auto protect = wideButton("kf_warlord_29", useProtectionItem);
  protect->setGrayLook(!isFighting(own));
  return sheet({inColumns(std::move(resources), 2), note(getLang("kf_warlord_27")), row({time}),
                row({protect})});
}
const auto protection = sheetWindow<KfWarlordProtectMod>(
    {.title = "kf_warlord_26",
     .content = protectionSheet,
     .refreshOn = messages<WarlordSelfInfoNotify, EventName::EVENT_STATE_CHANGED>()});

}  // namespace

ProsperityMood moodOf(const WarlordSelfInfoNotify& own) {
  constexpr std::pair<look::BarKind, engine::Color> moods[] = {{look::BarKind::Red, COLOR_6},
                                                               {look::BarKind::Yellow, COLOR_5},
                                                               {look::BarKind::Green, COLOR_2}};
  const auto share = divided(own.fanRong * 10000, own.fanRongMax, Round::Down);
  const auto steps = settingsOf<JunFaFenZhengCfg>().color;
  for (auto i = std::min(steps.size(), std::size(moods)); i-- > 0;)
    if (steps[i] <= share) return {moods[i].first, moods[i].second};
  return {moods[0].first, moods[0].second};
}

}  // namespace kite
