#include "engine/scroll.h"
#include "kite/event/chat/share.h"
#include "kite/event/service/mail.h"
#include "kite/kit/names.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/war/top_war_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/base_window.h"
#include "kite/module/circle_module/post_pages.h"
#include "kite/module/mail_module/report_body.h"
#include "kite/module/mail_module/report_spans.h"
#include "kite/module/share_chooser.h"
#include "kite/module/troop_module/line_up.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/ids.h"
#include "look/widgets/panel.h"

// The windows of a fight report and of a scout report.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

Reports& reports() { return the<MailManager>().reports; }

template <class Report>
std::vector<ItemCount> resourcesOf(const Report& report) {
  std::vector<ItemCount> items{{ITEM_GEM, report.baoshi},
                               {ITEM_IRON, report.tie},
                               {ITEM_PETROLEUM, report.you},
                               {ITEM_COPPER, report.tong},
                               {ITEM_SILICON, report.gui}};
  std::erase_if(items, [](auto& item) { return item.count <= 0; });
  return items;
}

// Where and when, with the way there.
NodeRef placeLine(const std::string& name, std::int32_t pos, std::int32_t mapId,
                  std::int64_t time) {
  auto place = make<Label>(name + " " + tileText(pos), look::bodyText(18, look::palette::cyan));
  auto line = look::pill({brassIcon("position-marker", 24), grow(place),
                          make<Label>(formatTimeToStr(double(time)), look::quietText())},
                         look::measure::touch);
  if (tileMap(mapId).contains(pos))
    onTap(*line, [=] {
      mapOf(mapId) == PeakWarMap ? topWar().visit(mapId, WorldUtil::numToTile(pos))
                                 : visitTile(pos, toClientSceneId(mapId));
    });
  return line;
}

// A report that scrolls above its buttons. Its owner can also keep, share and delete it.
template <class Mod>
class ReportWindow : public BaseWindow {
 protected:
  virtual Nodes content() = 0;
  virtual NodeRef mainButton() = 0;
  const Mod& mod() const { return loadData<Mod>(); }

 private:
  void registerAll() override {
    refreshOn<ReportCollectRsp>();
    on<ReportDeleteRsp>([this](auto& answer) {
      if (std::ranges::count(answer.idDelList, mod().info.id) > 0) close();
    });
  }
  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {grow(make<Scroll>(_room)), _foot}));
  }
  void doRefresh() override {
    const bool isOwn = mod().openType == MAIL_REPORT_TYPE_1;
    auto parts = content();
    if (!isOwn)
      parts.insert(parts.begin(), note(getLang("mail_shared_by", subColorStr(mod().roleName))));
    _room->removeChildren();
    _room->add(section(std::move(parts)));
    auto buttons = isOwn ? ownersButtons() : Nodes{};
    buttons.push_back(mainButton());
    _foot->removeChildren();
    _foot->add(look::bottomBar(std::move(buttons)));
  }

  Nodes ownersButtons() {
    const auto id = mod().info.id;
    if (!reports().getReportBriefListById(id)) return {};
    const bool isKept = reports().isCollected(id);
    const auto small = [](const char* key, std::function<void()> pressed, look::ButtonKind kind) {
      return wideButton(key, std::move(pressed), kind, 126);
    };
    Share share{.send = [span = reportSpan(mod().info)](ShareTo channel) {
      return answerTo(EventName::SHARE{.channel = int(channel), .message = span}).sent;
    }};
    if constexpr (std::is_same_v<Mod, FightReportMod>)
      share.post = [info = mod().info] { writePost({.info = info}); };
    using enum look::ButtonKind;
    const auto remove = [=] {
      const auto send = [id] { reports().reqDeleteReport(id); };
      if (!isKept) return send();
      ask({.name = "ReportWindow:delete",
           .text = getLang("mail_remove_Onemail_tips"),
           .yes = send});
    };
    return {small("mail_delete", remove, Red),
            small(
                isKept ? "mail_unsave" : "mail_save",
                [=] { reports().reqCollectReport(id, !isKept); }, Blue),
            canShare(share)
                ? small(
                      "world_share", [this, share] { showShareChooser(*this, share); }, Blue)
                : nullptr};
  }

  const BoxRef _room = column({.across = Align::Fill}, {}),
               _foot = column({.across = Align::Fill}, {});
};

class FightReportModule final : public ReportWindow<FightReportMod> {
 public:
  FightReportModule() { setTitle(getLang("mail_fight_report")); }

 private:
  Nodes content() override {
    const auto& report = mod().info;
    Nodes parts{reportHeader(report.fight, mod().openType),
                placeLine(nameOf(report.battleFieldId, report.battleFieldName), report.pos,
                          report.mapId, report.fight.challengeTime)};
    const auto figure = [&](const char* key, std::int64_t value, const char* sign,
                            const char* icon) {
      if (value > 0)
        parts.push_back(attributeLine(getLang(key), sign + grouped(value), "", "", icon));
    };
    figure("mail_power_lost", report.zhansun, "-", "power-lightning");
    figure("mail_merit", report.exploit, "+", "medal");
    figure("mail_prosperity", report.fanRong, "-", "capitol");
    // The attacker finds what the troop has carried home among the spoils.
    const bool listsSpoils = report.fight.reportType == 0 && mod().openType == MAIL_REPORT_TYPE_1 &&
                             !report.fight.itemList.empty();
    if (const auto loot = resourcesOf(report); !loot.empty() && !listsSpoils)
      parts.insert(parts.end(), {look::sectionHead(getLang("mail_plundered")), rewards(loot)});
    parts.push_back(reportBody(report.fight, mod().openType, report.mapId));
    return parts;
  }
  NodeRef mainButton() override {
    const auto battleId = mod().info.fight.battleId;
    auto replay = wideButton(
        "mail_replay", [=] { reports().reqFightReportReq(battleId); }, look::ButtonKind::Yellow,
        170);
    replay->setGray(battleId == 0);
    return replay;
  }
};
const ModuleRow<FightReportModule, FightReportMod> fightReport;

class SpyMailModule final : public ReportWindow<SpyMailMod> {
 public:
  SpyMailModule() { setTitle(getLang("mail_scout_report")); }

 private:
  Nodes content() override {
    const auto& report = mod().info;
    const auto name = nameOf(report.targetId, report.name);
    const bool isConvoy = report.type == TROOP_IN_TRADE || report.type == TROOP_TRADE_BACK;
    auto head = isPlayerId(report.targetId) ? playerHead({report.head}, 96, report.targetId)
                                            : brassIcon("binoculars", 96);
    auto words =
        column({.gap = 6, .across = Align::Start},
               {row({.gap = 10},
                    {honoredName(report.targetId, name, look::bodyText(24)),
                     make<Label>(getLang("codeWord_132", report.lv), look::bodyText(20, COLOR_7))}),
                row({.gap = 6}, {brassIcon("power-lightning", 26),
                                 make<Label>(grouped(report.targetPower), look::titleText(26))})});
    Nodes parts{
        look::panel({.padding = 16, .across = Align::Fill}, {row({.gap = 18}, {head, grow(words)})},
                    look::picture::PanelKind::Brackets),
        placeLine(isConvoy ? report.tradeName : name, report.pos, report.mapId, report.sendTime)};
    if (const auto loot = resourcesOf(report); !loot.empty() && !isConvoy)
      parts.insert(parts.end(), {look::sectionHead(getLang("mail_exposed")), rewards(loot)});
    parts.insert(
        parts.end(),
        {look::sectionHead(getLang("mail_defenders")), unitTiles(report.unitList),
         report.garrisons > 0 ? note(getLang("mail_more_troops", report.garrisons)) : nullptr,
         look::sectionHead(getLang("mail_1017")), officerHeads(report.generalList, "mail_1133")});
    return parts;
  }
  NodeRef mainButton() override {
    const auto& report = mod().info;
    auto button = wideButton(
        "property_gongji", [report] { attackScouted(report); }, look::ButtonKind::Red, 170);
    button->setGray(!tileMap(report.mapId).contains(report.pos));
    return button;
  }
};
const ModuleRow<SpyMailModule, SpyMailMod> scoutReport;

}  // namespace
}  // namespace kite
