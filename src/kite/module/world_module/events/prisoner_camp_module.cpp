#include "kite/core/sum.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/prisoner_camp_manager.h"
#include "kite/message/build/build.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/common.h"
#include "kite/rule/world/raid.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

PrisonerCampManager& camp() { return the<PrisonerCampManager>(); }

Ref<look::Button> smallButton(const char* key, std::function<void()> pressed,
                              ButtonKind kind = ButtonKind::Blue) {
  return look::button(getLang(key), std::move(pressed),
                      {.kind = kind, .height = 46, .width = 140, .textSize = 17});
}

void askToWinOver(const engine::Owner& owner, const PrisonerInfo& held) {
  auto terms = row({.gap = 24}, {});
  const auto showTerms = [terms, unit = held.weaponId](int amount) {
    const auto all = capitulationOf(unit, amount);
    terms->removeChildren();
    terms->add(priceTag(all.cost));
    terms->add(make<Label>(formatTime(all.seconds), look::bodyText()));
  };
  const auto most = fitted<int>(double(held.amount));
  auto picker = amountPicker(1, most, most, showTerms);
  showTerms(picker->value());
  choiceSheet(owner, "prison_recruit",
              {infoRow(itemRow({held.weaponId, held.amount})), picker, terms}, "common_sure",
              [picker, id = held.id] { camp().reqPrisionerCapitulateReq(id, picker->value()); });
}

NodeRef capturedRow(const engine::Owner& owner, const PrisonerInfo& held) {
  const auto confirmed = [held](const char* question, const char* rate,
                                void (PrisonerCampManager::*send)(std::int64_t)) {
    return [=] {
      ask({.name = "Prison:dispose",
           .text = getLang(question, held.amount * commonCfg(rate)),
           .yes = [=] { (camp().*send)(held.id); }});
    };
  };
  auto shown = itemRow({held.weaponId, held.amount});
  shown.text = "";
  shown.under = row(
      {.gap = 8, .along = Align::Start},
      {smallButton(
           "prison_recruit", [&owner, held] { askToWinOver(owner, held); }, ButtonKind::Yellow),
       pressUnless([] { return isAtTheTop(role()) ? "error_21701" : ""; },
                   smallButton("prison_release", {}),
                   confirmed("prison_release_ask", "prisonerExperience",
                             &PrisonerCampManager::reqPrisonerReleaseReq)),
       smallButton(
           "prison_scrap",
           confirmed("prison_scrap_ask", "prisonerMerit", &PrisonerCampManager::reqPrisonerKillReq),
           ButtonKind::Red)});
  return infoRow(shown);
}

NodeRef capitulatingRow(const PrisonerInfo& units) {
  auto shown = itemRow({units.weaponId, units.amount});
  shown.text = "";
  shown.under = countdownTo(double(units.endTime));
  shown.right = rowButton(
      "armory_speed_up",
      [units] {
        const auto left = [end = double(units.endTime)] { return end - getServerTime(); };
        ask({.name = "Prison:speed",
             .text = [=] { return getLang("prison_speed_ask", marchSpeedUpPrice(left())); },
             .still = [=] { return left() > 0; },
             .yes = [id = units.id] { camp().reqPrisonerSpeedReq(id); },
             .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
             .price = {GameDef::ITEM_GOLD, marchSpeedUpPrice(left())}});
      },
      ButtonKind::Blue);
  return infoRow(shown);
}

NodeRef loserRow(const LoserInfo& loser) {
  const auto sign = [loser] {
    askForText({"prison_sign", "prison_sign_hint", "common_sure", longestLoserSignature,
                [id = loser.roleId](auto& text) { camp().reqPrisonerEditLoserSigReq(id, text); },
                answeredBy<PrisonerEditLoserSigRsp>(), loser.sigStr});
  };
  const auto nextOrnament = [loser] {
    camp().reqPrisonerSetHeadReq(loser.roleId, config<PrisonerOrnamentCfg>().find(loser.guaJian + 1)
                                                   ? loser.guaJian + 1
                                                   : 1);
  };
  const auto release = [loser] {
    ask({.name = "Prison:releaseLoser",
         .text = getLang("prison_free_ask", subColorStr(loser.name)),
         .yes = [id = loser.roleId] { camp().reqPrisonerLoserReleaseReq(id); }});
  };
  const auto* ornament = config<PrisonerOrnamentCfg>().find(loser.guaJian);
  return infoRow(
      {.left = stack({}, {playerHead({loser.head}, 80, loser.roleId),
                          ornament ? brassIcon(ornament->icon, 52) : nullptr}),
       .title = subColorStr(loser.name) + "  " + getLang("codeWord_132", loser.lv),
       .text = subColorStr(loser.sigStr),
       .under =
           row({.gap = 8, .along = Align::Start},
               {smallButton("prison_sign", sign), smallButton("prison_ornament", nextOrnament)}),
       .right = column({.gap = 6}, {countdownLabel(loser.secsLeft),
                                    smallButton("prison_release", release, ButtonKind::Green)})});
}

class PrisonerCampModule final : public EventWindow {
 public:
  PrisonerCampModule()
      : EventWindow(
            "build_prison",
            {{"prison_captured",
              listPage(
                  &PrisonerCampManager::getPrisonerList,
                  [this](auto& held) { return capturedRow(*this, held); }, "prison_no_units")},
             {"prison_training", listPage(&PrisonerCampManager::getCapitulateList, capitulatingRow,
                                          "prison_no_training")},
             {.label = "prison_conquered",
              .page = listPage(&PrisonerCampManager::getLoserList, loserRow, "prison_no_players"),
              .chosen =
                  [] {
                    camp().clearNewLoserList();
                    camp().isZhengFuBySelf();
                  },
              .badge = [] { return int(camp().hasNewLosers()); },
              .dotOnly = true}}) {}

 private:
  int firstTab() const override { return loadData<PrisonerCampMod>().index; }
  void registerAll() override {
    refreshOn<PrisonerInfoRsp, PrisonerInfoNotify, PrisonerNotify, PrisonerCapitulateRsp,
              PrisonerKillRsp, PrisonerReleaseRsp, PrisonerLoserInfoRsp, PrisonerLoserNotify,
              PrisonerEditLoserSigRsp, PrisonerSetHeadRsp, PrisonerLoserReleaseRsp,
              EventName::CLEAR_NEW_LOSER_LIST, BuildUpgrateNotify>();
  }
  void askServer() override {
    camp().reqPrisonerInfoReq();
    camp().reqPrisonerLoserInfoReq();
  }
  NodeRef header() override {
    const auto room = prisonAt(std::int32_t(CommanderProsperity::getHighestBuilding(prisonType)));
    std::string larger;  // the levels that add room
    for (const auto& row : config<ZFYkaiqiCfg>())
      if (row.id > 1) addToList(larger, std::to_string(row.id));
    std::int64_t units = 0;
    for (const auto& held : camp().getPrisonerList()) addFitted(units, double(held.amount));
    return withFigures(
        featureBanner("frost city imprisoned", "build_prison",
                      room.units > 0 ? "prison_text" : "prison_not_built",
                      getLang("prison_rules", commonCfg("conquestSeconds") / 3600, larger)),
        {{"prison_units_held", outOf(units, room.units)},
         {"prison_players_held", outOf(std::ssize(camp().getLoserList()), room.players)}},
        room.units > 0 ? nullptr : buildButton(prisonType));
  }
};

const ModuleRow<PrisonerCampModule, PrisonerCampMod> table{{.number = 1211}};

}  // namespace
}  // namespace kite
