#include "kite/game/answers.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/world/pirate_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/war_module/war_center.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/rule/common.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

PirateManager& pirates() { return the<PirateManager>(); }
PirateSiegeInfoRsp siege() { return pirates().getSiegeInfo().value_or(PirateSiegeInfoRsp()); }

Tab scoreTab(RankedAs who, std::int32_t type) {
  return rankingTab(
      who, "rank_score", [type] { return pirates().getSiegeRanking(type); },
      [type] { pirates().reqPirateSiegeRank(type); });
}

NodeRef prizesPage() {
  return prizeRows(siegePrizes(), pirates().getSiegeRanking(SiegePlayers).selfRank.rank,
                   pirates().getSiegeRanking(SiegeCorps).selfRank.rank);
}

NodeRef waveRow(const HDWCbossCfg& wave) {
  const auto info = siege();
  InfoRow shown{.left = emblemIcon("pirate-skull"),
                .title = getLang("pirate_wave", wave.id, wave.score),
                .under = rewards(wave.reward, {.side = 60, .gap = 8, .got = wave.id <= info.wave})};
  if (wave.id <= info.wave)
    shown.right = make<Label>(getLang("pirate_repelled"), look::bodyText(20, COLOR_2));
  if (wave.id == info.wave + 1 && (info.state == info.Ready || info.state == info.Fighting))
    shown.right = rowButton(
        "world_scout", [] { pirates().reqPirateSiegeScout(the<WorldManager>().getSelfPos()); },
        ButtonKind::Blue);
  return infoRow(shown);
}

class PirateSiegeModule final : public EventWindow {
 public:
  PirateSiegeModule()
      : EventWindow("act12147_name", {{"pirate_waves", scrollPage(waves, [this] { return bar(); })},
                                      scoreTab(RankedAs::Players, SiegePlayers),
                                      scoreTab(RankedAs::Corps, SiegeCorps),
                                      {"map_event_rewards", scrollPage(prizesPage)}}) {}

 private:
  void registerAll() override {
    refreshOn<PirateSiegeInfoRsp, PirateSiegeRankRsp, PirateSiegeRewardRsp>();
    keepAnswer(_prizes);
    on<PirateSiegeScoutRsp>(ifAskedHere([](auto& report) {
      rewardSheet(
          getLang("pirate_siege_wave"),
          {{getLang("pirate_siege_powers", report.power, report.defensePower), report.units}});
    }));
    followActivity(GameDef::YYHD_ACT_12147_ID);
  }
  void askServer() override {
    pirates().clearRankInfo();
    pirates().reqPirateSiegeInfo();
    pirates().reqPirateSiegeRewardInfo();
  }
  NodeRef header() override {
    const auto replay = [id = siege().btId] { the<MailManager>().reports.reqFightReportReq(id); };
    return withFigures(
        activityHeader(GameDef::YYHD_ACT_12147_ID, opensAt(),
                       getLang("act12147_rules", commonCfg("siegeWaveSeconds"))),
        {{"pirate_repelled", outOf(siege().wave, std::int64_t(config<HDWCbossCfg>().size()))},
         {"rank_score", grouped(siege().score)}},
        siege().btId != 0 ? rowButton("map_event_replay", replay, ButtonKind::Blue) : nullptr);
  }
  static NodeRef waves() {
    Nodes rows;
    for (const auto& wave : config<HDWCbossCfg>()) rows.push_back(waveRow(wave));
    return pageOfRows(std::move(rows));
  }
  NodeRef bar() const {
    const auto info = siege();
    if (info.rewardState != 0)
      return barOfButtons({smallRewards(_prizes.itemList), claimButton(Claim(info.rewardState), [] {
                             pirates().reqPirateSiegeReward();
                           })});
    if (info.state == info.Ready)
      return barOfButtons(
          {wideButton("pirate_siege_start", [] { pirates().reqPirateSiegeStart(); })});
    if (info.state == info.Fighting)
      return barOfButtons({countdownLabel(info.nextWave, [](double left) {
        return getLang("pirate_next_wave", formatTime(left));
      })});
    if (info.state != info.Over) return nullptr;
    const auto* text = info.btId != 0 ? "pirate_siege_over" : "pirate_siege_missed";
    return barOfButtons({make<Label>(getLang(text), look::bodyText())});
  }

  PirateSiegeRewardInfoRsp _prizes;
};

const ModuleRow<PirateSiegeModule, PirateSiegeMod> table;

const WarCenterRow<PirateSiegeMod> centerRow{
    {.name = "siege",
     .title = "act12147_name",
     .text = "act12147_desc",
     .picture = "crimson sea pirate-skull",
     .order = 76,
     .event = GameDef::YYHD_ACT_12147_ID,
     .stageName =
         [](std::int32_t stage) { return stage == 1 ? "warCenter_running" : "activity_1098"; },
     .badge = [] { return int(siege().rewardState == 1); }}};

}  // namespace
}  // namespace kite
