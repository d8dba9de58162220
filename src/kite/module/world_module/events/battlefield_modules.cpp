/*
 * Runs an event in two windows: one with ranks, score goals, prizes and the action that fits the
 * event's state, the other a range where taps fire at moving targets. A round arrives as
 * MoniZcMonsterNotify, which fills the range and the counters. A tap goes from ShootingRange to
 * fire(), which takes the hit targets off the range and reports their ids, the spot and the time;
 * the score comes back with the answer. Drawing and hit tests both work from the server's clock.
 */
#include "kite/config/armory/armory.h"
#include "kite/kit/unit_figure.h"
#include "kite/manager/world/simulate_battle_field_manager.h"
#include "kite/module/world_module/events/event_window.h"
#include "look/pictures.h"
#include "look/scenery/fight.h"
#include "look/widgets/fitted_picture.h"

// The simulated battlefield: the window of the event, and its shooting range.
namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

SimulateBattleFieldManager& field() { return the<SimulateBattleFieldManager>(); }
// Before the first answer this is a default MoniZcInfoRsp, so callers can read fields without a
// check.
MoniZcInfoRsp fieldInfo() { return field().getMNZCInfo().value_or(MoniZcInfoRsp()); }

void askForAll() {
  field().reqMoniZcInfoReq();
  field().reqMoniZcRankReq();
  field().reqMoniZcScoreInfoReq();
}

NodeRef mainAction() {
  const auto info = fieldInfo();
  const auto settings = settingsOf<MNZCCommonCfg>();
  // In the reward phase the claim is done at rewardState 1, else ready for a player with a rank,
  // and unmet at rank 0. Id 0 asks for the rank reward, whereas scorePage() sends the id of a
  // goal.
  if (info.status == info.RankRewards)
    return claimButton(info.rewardState == 1 ? Claim::Done
                       : info.selfRank != 0  ? Claim::Ready
                                             : Claim::Unmet,
                       [] { field().reqMoniZcGetRewardReq(0); });
  if (info.status != info.Challenges) return nullptr;
  // With freeNum 3, a tzNum of 2 still offers the start; at 3 the button to buy takes its place.
  if (info.tzNum < info.freeNum)
    return rowButton("range_start", [] { field().reqMoniZcChallengeReq(); });
  auto buy =
      pricedButton("map_event_buy", {GameDef::ITEM_GOLD, settings.price}, [gold = settings.price] {
        spendGold("range_buy_ask", gold, [] { field().reqMoniZcBuyTimesReq(); });
      });
  buy->setGray(info.buyNum >= settings.buyLimit);
  return buy;
}

NodeRef scorePage() {
  Nodes rows;
  for (const auto& goal : config<MNZCJiFenRewardCfg>()) {
    // The progress is capped at the goal: a score of 1200 shows as 1000 for a goal of 1000. The
    // state from getScoreRewardInfo() is cast straight to Claim, so its numbers have to match the
    // order of that enum.
    rows.push_back(
        infoRow({.title = getLang("range_goal", goal.score) + " " +
                          progressText(std::min(fieldInfo().score, goal.score), goal.score),
                 .under = smallRewards(goal.reward),
                 .right = claimButton(Claim(field().getScoreRewardInfo(goal.id)),
                                      [id = goal.id] { field().reqMoniZcGetRewardReq(id); })}));
  }
  return pageOfRows(std::move(rows));
}

class SimulateBattleFieldModule final : public EventWindow {
 public:
  SimulateBattleFieldModule()
      : EventWindow("act12166_name", {{.label = "rank_title",
                                       .page = rankPage([] {
                                         return eventRankView(field().getRankInfo(),
                                                              RankedAs::Players, "rank_score");
                                       }),
                                       .badge = [] { return field().getChallengeDot(); }},
                                      {.label = "range_goals",
                                       .page = scrollPage(scorePage),
                                       .badge = [] { return field().getScoreDot(); }},
                                      {"map_event_rewards", scrollPage([] {
                                         return prizeRows({rankPrizes(&MNZCPaiMingRewardCfg::rank)},
                                                          fieldInfo().selfRank);
                                       })}}) {}

 private:
  void registerAll() override {
    // These answers redraw the window, which reads everything afresh from the manager.
    refreshOn<MoniZcInfoRsp, MoniZcRankRsp, MoniZcScoreInfoRsp, MoniZcChallengeRsp,
              MoniZcBuyTimesRsp, MoniZcGetRewardRsp>();
    followActivity(GameDef::YYHD_ACT_12166_ID);
  }
  void askServer() override { askForAll(); }
  NodeRef header() override {
    const auto info = fieldInfo();
    const auto settings = settingsOf<MNZCCommonCfg>();
    // Challenges left are held at zero: with freeNum 3 and tzNum 5 the header shows 0, not -2.
    return withFigures(
        activityHeader(
            GameDef::YYHD_ACT_12166_ID, opensAt(),
            getLang("act12166_rules", settings.shots, settings.seconds, settings.freeNum)),
        {{"range_challenges",
          grouped(std::max<std::int64_t>(0, std::int64_t(info.freeNum) - info.tzNum))},
         {"rank_score", grouped(info.score)}},
        mainAction());
  }
};

const ModuleRow<SimulateBattleFieldModule, SimulateBattleFieldMod> table;

// Targets cross it, and a tap fires at that spot.
class ShootingRange final : public Node {
 public:
  // The node is as large as the field in the field's own units, so a touch in local coordinates
  // can be passed on as a FieldPoint without scaling.
  static constexpr Size extent{float(shootingWidth), float(shootingHeight)};

  explicit ShootingRange(std::function<void(FieldPoint)> fire) : Node(extent) {
    setName("range");
    // Fires when the finger comes down, not when it lifts, as the targets keep moving in between.
    listen({.began = [this, fire](const Touch& touch) {
      const Point at = fromScreen(touch.at);
      fire({at.x, at.y});
      return true;
    }});
  }
  void setTargets(std::vector<MoniZcMonster> targets) { _targets = std::move(targets); }
  // Removes the targets that a shot hits, and answers their ids.
  std::vector<std::int32_t> shoot(FieldPoint shot, double time) {
    std::vector<std::int32_t> hits;
    // The comma expression notes the id and then yields true, so a hit target is removed in the
    // same pass. One shot can hit several targets.
    std::erase_if(_targets, [&](auto& target) {
      return isTargetHit(target, shot, time) && (hits.push_back(target.id), true);
    });
    // Every shot leaves a blast, 60 wide for a miss and 160 for a hit.
    _blasts.push_back({{float(shot.x), float(shot.y)}, time, hits.empty() ? 60.f : 160.f});
    return hits;
  }
  void draw(Pen& pen) const override {
    constexpr float side = 120;
    constexpr double blastFramesASecond = 20;
    const double now = getServerTime();
    for (const auto& target : _targets) {
      const auto* cfg = config<MNZCMonsterCfg>().find(target.cfgId);
      const auto* unit = cfg ? config<WuQiCfg>().find(cfg->unit) : nullptr;
      // The place is worked out from the time on each draw; no position is stored that could drift
      // from the one shoot() tests.
      const auto [x, y] = targetPlace(target, now);
      // The margin of a full picture width lets targets slide in and out at the edges instead of
      // popping up.
      if (unit && x > -side && x < shootingWidth + side)
        pen.picture(
            look::unitFigure(unitModel(unit->leixing, unit->pinzhi), look::Side::Hostile, side),
            {float(x) - side / 2, float(y) - side / 2, side, side});
    }
    // The age of the blast picks the frame: after 0.25 seconds at 20 frames a second it is frame
    // 5. Past the last frame nothing is drawn.
    for (const auto& [at, time, size] : _blasts)
      if (const int frame = int((now - time) * blastFramesASecond);
          frame >= 0 && frame < look::explosionFrames)
        pen.picture(look::explosion(frame), {at.x - size / 2, at.y - size / 2, size, size});
  }

 private:
  struct Blast {
    Point at;
    double time;
    float size;
  };
  std::vector<MoniZcMonster> _targets;
  std::vector<Blast> _blasts;
};

class SBFPlayModule final : public BaseWindow {
  void registerAll() override {
    // The shots already fired are subtracted, so a round taken up again goes on where it stood: of
    // 10 shots with 4 fired, 6 remain.
    on<MoniZcMonsterNotify>([this](auto& round) {
      _range->setTargets(round.monsterList);
      _endTime = round.endTime;
      _shots = settingsOf<MNZCCommonCfg>().shots - round.shotsFired;
      _score = round.score;
      refresh();
    });
    on<MoniZcShootingRsp>(set(_score, &MoniZcShootingRsp::score), [this] { refresh(); });
  }
  NodeRef initUI() override {
    setTitle(getLang("act12166_name"));
    const auto land = [](Size size) { return look::fightLand(size, look::Landscape()); };
    auto foot = stack({.height = 128}, {grow(make<Sprite>(look::picture::band())), grow(_foot)});
    return column(
        {.across = Align::Fill},
        {grow(stack({grow(make<look::FittedPicture>(land)), grow(row({_range})),
                     grow(column({.padding = {0, 12}, .along = Align::Start, .across = Align::Fill},
                                 {_figures}))})),
         foot});
  }
  // A round ends by either limit, the shots or the clock.
  bool isPlaying() const { return _shots > 0 && getServerTime() < _endTime; }
  void doRefresh() override {
    _figures->removeChildren();
    _figures->add(figureHeader(
        {{"range_shots", grouped(_shots)}, {"rank_score", grouped(_score)}},
        isPlaying() ? countdownTo(_endTime, formatTime, [this] { finish(); }) : nullptr));
    _foot->removeChildren();
    // There are three states: no round yet, with _endTime 0, shows the hint; a running round shows
    // the same hint; a finished one shows the score and the button to close.
    _foot->add(
        note(isPlaying() || _endTime == 0 ? getLang("range_hint") : getLang("range_over", _score)));
    if (!isPlaying() && _endTime != 0) _foot->add(dialogButton("range_done", [this] { close(); }));
  }
  void finish() {
    // Clearing the shots makes isPlaying() false at once, even if the clock still reads a moment
    // before _endTime when the countdown ends.
    _shots = 0;
    refresh();
  }
  void fire(FieldPoint shot) {
    if (!isPlaying()) return;
    --_shots;
    // The time is read once, so the hits are tested at the very moment that is reported with them.
    // The shot count on screen follows when the answer triggers a refresh.
    const double now = getServerTime();
    field().reqMoniZcShootingReq(shot, _range->shoot(shot, now), now);
  }
  void doUnLoad(Reopen reopen) override {
    // The round has changed score and challenges, so the data behind the event window is requested
    // again on leaving.
    askForAll();
    BaseWindow::doUnLoad(reopen);
  }

  // The handler captures this while the window is still being built, which works because it first
  // runs on a touch.
  const Ref<ShootingRange> _range = make<ShootingRange>([this](FieldPoint shot) { fire(shot); });
  const BoxRef _figures = column({.across = Align::Fill}, {}),
               _foot = column({.gap = 12, .across = Align::Fill}, {});
  double _endTime = 0;
  std::int32_t _shots = 0;
  std::int64_t _score = 0;
};

const ModuleRow<SBFPlayModule, SBFPlayMod> range;

}  // namespace
}  // namespace kite
