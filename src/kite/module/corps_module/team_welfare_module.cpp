/*
 * Builds the corps welfare window: daily welfare and activity wages, an honor ranking, and two
 * lists of items that the chief can hand out. The pages read the welfare model when they are made,
 * and a press sends a request through it. The answers named in registerAll then refresh the
 * window, so that buttons and lists follow the model. The badge of the corps entry is summed from
 * the same helpers as the pages.
 */
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/page_banner.h"
#include "kite/module/rank_board.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;

// While the model holds no record, a default one with status 1 takes its place, so callers need no
// null check. The result is a copy.
CorpsWelfareInfoRsp record() {
  const auto* held = team().welfare.getWelfareData();
  return held ? *held : CorpsWelfareInfoRsp{.dWelfareStatus = 1};
}

NodeRef claim(Claim status, CorpsWelfareType type, ClaimLabels labels = {}) {
  return claimButton(
      status, [type] { team().welfare.reqCorpsWelfareReceiveReq(type); }, std::move(labels));
}

bool wageWaits() { return wageDue(record().liveness, record().wageLevel) > 0; }

// A false getHasFuli gives Done before the contribution is looked at, so a low contribution cannot
// turn it into Unmet. A contribution equal to the price is enough.
Claim dailyWelfare() {
  if (!team().welfare.getHasFuli()) return Claim::Done;
  return the<RoleManager>().getPersonalContribute() < dailyWelfarePrice ? Claim::Unmet
                                                                        : Claim::Ready;
}

int waitingToday() { return (dailyWelfare() == Claim::Ready) + wageWaits(); }

NodeRef dailyPage() {
  const auto welfare = record();
  const auto* level = CorpsGrowth::getTeamCfg(welfare.level);
  const auto reached = team().welfare.getHuoyueDuLv();
  Nodes parts{
      infoRow(
          {.title = getLang("team_daily_welfare", welfare.level),
           .text = getLang("team_daily_welfare_text", dailyWelfarePrice),
           .under = rewards(level ? level->fuli : std::vector<ItemCount>(), {.side = 68}),
           .right = claim(dailyWelfare(), DailyWelfare, {.go = [] { open(TeamDonateMod{}); }})}),
      look::sectionHead(getLang("team_activity", welfare.liveness)),
      note(getLang("team_activity_text"))};
  for (const auto& step : config<HuoYueDuCfg>()) {
    // With wageLevel 2 and reached 4, steps 1 and 2 are done, 3 and 4 ready, 5 unmet. The claimed
    // level is tested first, so a claimed step stays done whatever level is reached.
    const auto status = step.id <= welfare.wageLevel ? Claim::Done
                        : step.id <= reached         ? Claim::Ready
                                                     : Claim::Unmet;
    // The picture's first argument stops at 6: step 1 gives 2, step 5 and later ones give 6. The
    // claim carries no step number, so each ready row sends the same request.
    parts.push_back(infoRow(
        {.left = look::item(std::min(step.id + 1, 6), "banknote", std::to_string(step.wage)),
         .title = getLang("team_wage_step", step.wage),
         .under =
             look::bar({look::BarKind::Green, 330}, double(welfare.liveness), double(step.huoyuedu),
                       outOf(std::min(welfare.liveness, step.huoyuedu), step.huoyuedu)),
         .right = claim(status, ActivityWage)}));
  }
  return column({.across = Align::Fill},
                {pageBanner("blossom fireworks gift",
                            {getLang("team_welfare_banner"), getLang("team_welfare_text")}),
                 section(std::move(parts))});
}

void showHonorRewards() {
  std::vector<RewardSection> sections;
  std::int32_t first = 1;
  // A row holds just the last rank of its band; the first follows from the row before. Last ranks
  // 3 and 10 give 1 to 3 and 4 to 10, so the rows must come in rising order.
  for (const auto& band : config<TeamHonorJiangliCfg>())
    sections.push_back(
        {bandText({std::exchange(first, band.lastRank + 1), band.lastRank}), band.reward});
  rewardSheet(getLang("team_honor_rewards"), std::move(sections));
}

NodeRef honorHeader() {
  return figureHeader(
      {{"team_corps_honor", grouped(team().welfare.getHonorInfo().total)}},
      row({.gap = 10}, {rowButton("team_rewards", showHonorRewards, look::ButtonKind::Blue),
                        helpButton("TeamWelfareModule:honor", "team_honor_help")}));
}

RankView honorRanking() {
  const auto& honor = team().welfare.getHonorInfo();
  std::vector<RankLine> lines;
  for (const auto& member : team().welfare.getHonorRankList()) {
    // The place in the list is the rank, so the list must arrive in ranking order. Without
    // contribution the rank is 0: 50, 20 and 0 give ranks 1, 2 and 0.
    const auto rank = member.gongXian > 0 ? std::int32_t(lines.size()) + 1 : 0;
    lines.push_back({rank, member.name, member.roleId, {grouped(member.gongXian)}});
  }
  const auto status = honor.claimed                     ? Claim::Done
                      : team().welfare.hasHonorReward() ? Claim::Ready
                                                        : Claim::Unmet;
  return {.columns = {{"team_honor"}},
          .lines = rankLines(lines, std::identity()),
          .own = RankLine{.rank = honor.rank, .cells = {grouped(honor.own)}},
          .action = claim(status, HonorReward)};
}

// Asks how many of a spoil a member gets.
void chooseAmount(CorpsRewardAssignReq share, const PersonInfo& member) {
  static const std::string name = "CorpsShare";
  share.roleId = member.id;
  const auto amount = amountPicker(1, fitted<int>(double(share.amount)), 1, [](int) {});
  // Changes its own copy of the order at the press, hence mutable: the picked amount replaces the
  // full one.
  const auto give = [share, amount]() mutable {
    share.amount = amount->value();
    team().welfare.reqCorpsRewardAssignReq(share);
    closePopup(name);
  };
  popup(corpsPopups(), name,
        look::dialog({.title = getLang("team_hand_out"), .closed = [] { closePopup(name); }},
                     sheet({personRow(member), infoRow(itemRow({share.itemId, share.amount})),
                            amount, dialogButton("common_sure", give)})));
}

NodeRef spoilRow(const CorpsRewardAssignReq& all) {
  auto line = itemRow({all.itemId, all.amount});
  // The order is copied into both lambdas, because the choice of a member and an amount comes
  // after this function's reference has ended.
  if (TeamManager::isChief())
    line.right = rowButton("team_hand_out", [all] {
      pickMember("team_choose", [all](auto& member) { chooseAmount(all, member); });
    });
  return infoRow(std::move(line));
}

std::vector<CorpsRewardAssignReq> spoils() {
  std::vector<CorpsRewardAssignReq> list;
  for (const auto& [itemId, count] : team().welfare.getWelfareRewardInfo())
    list.push_back({.itemId = std::int32_t(itemId), .amount = count});
  return list;
}

// Makes the same kind of order as spoils(), so that spoilRow and chooseAmount serve both lists.
// spoils() leaves `type` and `pos` at their defaults.
std::vector<CorpsRewardAssignReq> warGifts() {
  std::vector<CorpsRewardAssignReq> list;
  for (const auto& gift : team().welfare.getKuaFuWarGiftList())
    list.push_back({.itemId = gift.itemId, .amount = gift.count, .type = 1, .pos = gift.pos});
  return list;
}

const DataWindow window{
    .title = "team_welfare",
    .tabs = {{.label = "team_daily", .page = scrollPage(dailyPage), .badge = waitingToday},
             {.label = "team_honor",
              .page = rankPage(honorRanking, honorHeader),
              .chosen =
                  [] {
                    team().welfare.reqCorpsHonorInfoReq();
                    team().welfare.reqCorpsMemberHonorRankReq();
                  },
              .badge = [] { return int(team().welfare.hasHonorReward()); }},
             {"team_spoils", listPage(spoils, spoilRow, "team_no_spoils")},
             {"team_war_gifts", listPage(warGifts, spoilRow, "team_no_war_gifts")}}};

class TeamWelfareModule final : public DataModule {
 public:
  TeamWelfareModule() : DataModule(window) {}

 private:
  int firstTab() const override { return loadData<TeamWelfareMod>().index; }
  void doLoad() override {
    team().welfare.reqCorpselfareInfoReq();
    team().members.reqCorpsMemberListReq();
    DataModule::doLoad();
  }
  void registerAll() override {
    refreshOn<CorpsWelfareInfoRsp, CorpsHonorInfoRsp, CorpsMemberHonorRankRsp, DonateChangeNotify,
              CorpsWelfareReceiveRsp>();
    on<CorpsRewardAssignRsp>(&View::refresh, tip("corps_reward_assigned"));
  }
};

const ModuleRow<TeamWelfareModule, TeamWelfareMod> table{{.number = 71}};
const MembersOnly<TeamWelfareMod> membersOnly;
// Truth values count as 1: a chief with both daily claims, an honor reward and war gifts waiting
// gets 2 + 1 + 1 = 4. The items of spoils() add nothing.
const CorpsEntry<TeamWelfareMod> entry{{"team_welfare", "blossom fireworks gift", 50, [] {
                                          return waitingToday() + team().welfare.hasHonorReward() +
                                                 (TeamManager::isChief() && !warGifts().empty());
                                        }}};

}  // namespace
}  // namespace kite
