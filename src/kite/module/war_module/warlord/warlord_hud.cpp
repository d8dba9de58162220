#include "engine/sprite.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/event/troop/army.h"
#include "kite/event/war/event_state.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/main_module/fade.h"
#include "kite/module/showcase.h"
#include "kite/module/war_module/war_parts.h"
#include "kite/module/war_module/warlord/warlord_parts.h"
#include "look/widgets/counter.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// A red frame around the screen.
class AlarmBorder final : public Node {
  void draw(Pen& pen) const override {
    constexpr int strips = 8;
    constexpr float step = 4;
    for (int i = 0; i < strips; ++i) {
      const auto color = look::palette::red.fade(0.5f * float(strips - i) / strips);
      const float at = float(i) * step, across = size().width - 2 * at,
                  down = size().height - 2 * at;
      pen.fill({at, at, across, step}, color);
      pen.fill({at, size().height - at - step, across, step}, color);
      pen.fill({at, at + step, step, down - 2 * step}, color);
      pen.fill({size().width - at - step, at + step, step, down - 2 * step}, color);
    }
  }
};

// The player's base in the warlord war, over the cross-server map.
class KfWarlordInfoModule final : public UIModule {
  void registerAll() override {
    refreshOn<WarlordSelfInfoNotify, WarlordPunishNotify, WarlordDrawNumNotify, SetDefWeaponRsp,
              DefWeaponNotify, CrsCityPosNotity, EventName::EVENT_STATE_CHANGED>();
    on<EventName::SHOW_WARLORD_RECOVER_PANEL>(openRecovery);
    on<EventName::MAIN_SHOW_OR_HIDE_ALL>([this](auto& all) { fade(getRoot(), all.isShow); });
  }

  void doUnLoad(Reopen reopen) override {
    closeModule<KfWarlordSkillMod>();
    closeModule<KfWarlordRecoverMod>();
    closeModule<KfWarlordProtectMod>();
    UIModule::doUnLoad(reopen);
  }

  static void openRecovery() {
    if (warlord().hasJoinWarlord() && !isOpen<KfWarlordRecoverMod>()) open(KfWarlordRecoverMod{});
  }

  static Ref<look::Button> tool(const char* icon, const char* name, std::function<void()> pressed) {
    auto button = look::roundButton(icon, std::move(pressed), ButtonKind::Blue, 52);
    button->setName(name);
    return button;
  }

  NodeRef initUI() override {
    _ranks = tool("trophy", "warlordRanks", [] { open(KfWarlordMod{2}); });
    _recover = tool("auto-repair", "warlordRecover", openRecovery);
    auto skills = tool("lightning-arc", "warlordSkills", [] { open(KfWarlordSkillMod{}); });
    auto head = row({.gap = 8}, {make<Label>(getLang("kf_warlord_10"), look::bodyText(17, COLOR_7)),
                                 space(), _state});
    auto resources =
        row({.gap = 8}, {_resources, _change, space(), brassIcon("checked-shield", 20)});
    onTap(*resources, [] { open(KfWarlordProtectMod{}); });
    resources->setName("warlordResources");
    _base = column({.gap = 3, .across = Align::Fill}, {head, _bar, resources, _raids});
    auto panel =
        look::panel({.padding = {12, 8}, .across = Align::Fill, .width = 330}, {_base, _none});
    auto tools = row({.gap = 4}, {buttonOverMap(_ranks, "warlord_ranks"),
                                  buttonOverMap(_recover, "kf_warlord_16"),
                                  buttonOverMap(skills, "common_10078")});
    auto link = make<Label>(getLang("kf_warlord_82"), look::outlinedText(17, COLOR_5));
    onTap(*link, [] { open(ArmyMod{.mapId = toServerSceneId(the<SceneManager>().getSceneId())}); });
    _warning = look::panel({.gap = 4, .padding = {14, 8}},
                           {make<Label>(getLang("kf_warlord_81"), look::bodyText(16)), link});
    _warning->setName("warlordDefense");
    return grow(stack({.along = Align::Fill, .across = Align::Fill},
                      {grow(_border), overWarMap(panel, {tools, _ruin, _warning})}));
  }

  void doRefresh() override {
    const auto& own = warlord().getSelfInfo();
    const bool hasBase = own && own->fanRongMax > 0;
    _base->setVisible(hasBase);
    _none->setVisible(!hasBase);
    _join->setVisible(KfWarlordManager::canJoin());
    _ranks->setBadge(warlord().getTargetRewardNum());
    light(*_ranks, warlord().isInPunishment());
    if (hasBase) showBase(*own);
    showRuin(hasBase && own->outState == 0 && own->outTime.sent != 0 ? &*own : nullptr);
    _warning->setVisible(lacksDefense());
  }

  void showBase(const WarlordSelfInfoNotify& own) {
    std::int64_t held = 0;
    for (const auto& resource : own.resList) held += resource.value;
    _resources->setValue(held);
    const auto former = std::exchange(_held, held);
    if (former && *former != held) showChange(held - *former);
    _raids->setText(getLang("kf_warlord_57", formatNumber(double(own.robRc))) + "   " +
                    getLang("kf_warlord_12", formatNumber(double(own.lostRc))));
    const auto mood = moodOf(own);
    _bar->setKind(mood.bar);
    _bar->setProgress(double(own.fanRong), double(own.fanRongMax));
    _state->setText(getLang(own.outState != 0       ? "kf_warlord_24"
                            : own.outTime.sent != 0 ? "kf_warlord_21"
                                                    : "kf_warlord_20"));
    _state->setColor(mood.color);
  }

  // Floats up beside the resources, or down when some are lost.
  void showChange(std::int64_t change) {
    const float way = change > 0 ? 10 : -10;
    auto number = make<Label>((change > 0 ? "+" : "-") + formatNumber(double(std::abs(change))),
                              look::outlinedText(18, change > 0 ? COLOR_2 : COLOR_6));
    number->setOpacity(0);
    number->run(sequence({together({fadeIn(0.2), moveBy(0.2, {0, way})}), wait(1),
                          together({fadeOut(0.2), moveBy(0.2, {0, way})}), removeSelf()}));
    _change->removeChildren();
    _change->add(number);
  }

  void showRuin(const WarlordSelfInfoNotify* ruined) {
    _ruin->removeChildren();
    light(*_recover, ruined != nullptr);
    if (std::exchange(_isAlarmed, ruined != nullptr) != _isAlarmed) {
      _border->setVisible(_isAlarmed);
      _border->setOpacity(0);
      _isAlarmed ? _border->run(forever(sequence({fadeIn(0.5), fadeOut(0.5)})), "alarm")
                 : _border->stop("alarm");
    }
    if (!ruined) return;
    auto time = countdownLabel(
        ruined->outTime, [](double left) { return getLang("kf_warlord_71", formatTime(left)); });
    time->setStyle(look::bodyText(20, COLOR_6));
    _ruin->add(look::panel({.gap = 2, .padding = {14, 8}},
                           {time, make<Label>(getLang("kf_warlord_72"), look::bodyText(15))}));
  }

  // A slow glow over a button.
  static void light(look::Button& button, bool isLit) {
    isLit ? button.run(forever(sequence({scaleTo(0.4, 1.12f), scaleTo(0.4, 1)})), "lit")
          : button.run(scaleTo(0.1, 1), "lit");
  }

  static bool lacksDefense() {
    const auto& own = warlord().getSelfInfo();
    return KfWarlordManager::isWarlordOpen() && own && own->outState == 0 &&
           the<ArmoryManager>().getKfDefenceInfo().unitList.empty() &&
           the<WorldManager>().hasBaseOn(KUAF_SCENE);
  }

  Ref<look::Button> _ranks, _recover;
  const Ref<look::Bar> _bar = make<look::Bar>(look::BarStyle{.height = 18});
  const Ref<Label> _state = make<Label>("", look::bodyText(17));
  const Ref<look::Counter> _resources = make<look::Counter>(
      look::bodyText(18),
      [](std::int64_t value) { return getLang("kf_warlord_11", formatNumber(double(value))); }, 0,
      look::CounterFlash{.ofLoss = look::palette::red, .stays = 2});
  const BoxRef _change = stack({});
  std::optional<std::int64_t> _held;  // as drawn last
  const Ref<Label> _raids = make<Label>("", look::bodyText(16, COLOR_7));
  const Ref<look::Button> _join =
      look::button(getLang("warlord_join"), [] { warlord().hasJoinWarlord(); },
                   {.height = 42, .width = 132, .textSize = 16});
  const BoxRef _none =
      row({.gap = 8}, {grow(make<Label>(getLang("kf_warlord_83"), look::bodyText(16))), _join});
  BoxRef _base, _warning;
  const BoxRef _ruin = column({.across = Align::Start}, {});
  const NodeRef _border = make<AlarmBorder>();
  bool _isAlarmed = true;  // the first refresh hides it
};
const ModuleRow<KfWarlordInfoModule, KfWarlordInfoMod> table{
    {.onLayer = MAIN_LAYER, .exitClose = false}};

}  // namespace
}  // namespace kite
