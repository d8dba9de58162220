/*
 * Carries out draws: what they cost, which prizes they bring, and who is named as a recent winner.
 * carryOutDraw lets the activity's own rules draw first and otherwise follows its descriptor
 * through drawPrizes, which pays, rolls and awards in that order, so that a refused payment comes
 * before any prize. The answer carries the state between these steps: its num and type must be set
 * before rollPrizes, and awardDraw gives what its itemList holds. The free draws that payForDraw
 * accepts are those that readDraw or keepFreeDraws put into the run's state.
 */
#include "server/activity/draws.h"

#include "kite/core/clashes.h"
#include "kite/core/random.h"
#include "server/answer.h"
#include "server/names.h"
#include "server/officer/officers.h"
#include "server/pay.h"
#include "server/service/unclaimed.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr std::size_t winnersShown = 5, recordsKept = 20;

struct DrawWinners {
  std::int32_t id = 0;
  std::vector<ActWinner> latest;
};

// An item that the table doesn't have is not rare.
bool isRare(std::int32_t itemId) {
  constexpr std::int32_t purple = 4;
  const auto* item = config<DaoJbiaoCfg>().find(itemId);
  return item && item->color >= purple;
}

// The newest entry is at the end. One entry at most is dropped per call, which is enough as long
// as the list changes only through here.
template <class T>
void keepLatest(std::vector<T>& list, T entry, std::size_t most) {
  list.push_back(std::move(entry));
  if (list.size() > most) list.erase(list.begin());
}

// The map is created by the first call, so draws can be registered while statics are still being
// initialised, whatever the order of the files.
auto& otherDraws() {
  static std::map<std::int32_t, std::function<std::vector<Prize>()>> all;
  return all;
}

std::vector<Prize> prizesToWin(const World& world, std::int32_t drawId) {
  // Prizes registered through listsWinners come before those of an activity with the same id. An
  // activity shows its first pool, or pool 0 if it has no pools.
  if (const auto found = otherDraws().find(drawId); found != otherDraws().end())
    return found->second();
  const ActivityState state = stateOf(world, drawId);
  const auto* draw = state.activity().draw();
  return draw ? prizesOf(state, *draw, std::min(draw->pools, 1)) : std::vector<Prize>();
}

// Stand-in players are said to have won the least likely prizes, others at every hour.
std::vector<ActWinner> standInWinners(const World& world, std::int32_t drawId, std::size_t count) {
  const auto others = standIns(world);
  if (others.empty()) return {};
  auto prizes = prizesToWin(world, drawId);
  std::ranges::stable_sort(prizes, {}, &Prize::weight);
  std::vector<ActWinner> winners;
  for (std::size_t i = 0; i < std::min(count, prizes.size()); ++i) {
    const auto who = (std::size_t(world.now / secondsOfHour) + std::size_t(drawId) + i * 17);
    winners.push_back({roleAt(world, others[who % others.size()]).jueSeMing,
                       {{prizes[i].item.id, prizes[i].item.count}}});
  }
  return winners;
}

const Feature draws([] {
  answer<ActRewardPlayerInfoReq>([](Player& p, auto& m) {
    const auto* real = std::as_const(p.world).all<DrawWinners>().find(m.id);
    auto latest = real ? real->latest : std::vector<ActWinner>();
    for (auto& winner : latest) winner.playerName = nameToday(p.world, winner.playerName);
    // The subtraction can't wrap below zero, because noteWin keeps at most winnersShown names.
    auto winners = standInWinners(p.world, m.id, winnersShown - latest.size());
    winners.insert(winners.end(), latest.begin(), latest.end());
    return ActRewardPlayerInfoRsp{winners};
  });
  answer<ActDrawDetailReq>([](Player& p, auto& m) {
    // Stored with the oldest first, sent with the newest first.
    const auto records = Run(p, m.id).progress().draws;
    return ActDrawDetailRsp{m.id, {records.rbegin(), records.rend()}};
  });
});

}  // namespace

void listsWinners(std::int32_t drawId, std::function<std::vector<Prize>()> prizes,
                  std::source_location where) {
  claimName("winners of draw " + std::to_string(drawId), placeText(where));
  // emplace keeps the first registration if an id comes twice.
  otherDraws().emplace(drawId, std::move(prizes));
}

std::size_t pickPrize(const std::vector<Prize>& prizes) {
  std::int64_t all = 0;
  for (const Prize& prize : prizes) all += std::max<std::int64_t>(prize.weight, 0);
  if (all <= 0) refuse(Code::Impossible);
  std::size_t place = 0;
  // Walks through the pool until the drawn number is used up. With weights 10, 0 and 30, a 10 ends
  // at place 0, while a 25 leaves 15, then 15, and ends at place 2. A weight of zero or less can't
  // win, since it leaves the remainder above zero. The total checked above keeps the walk inside
  // the list.
  for (auto left = random(1, all); (left -= std::max<std::int64_t>(prizes[place].weight, 0)) > 0;)
    ++place;
  return place;
}

ItemCount drawItem(const std::vector<Prize>& prizes, ActLotteryRsp& answer) {
  const ItemCount won = prizes[pickPrize(prizes)].item;
  answer.itemList.push_back({won.id, won.count});
  return won;
}

std::int64_t freeDrawsLeft(const Run& run, const Draw& draw) {
  // A draw whose freeIn is 0 has no free draws; otherwise freeIn is the parameter that holds their
  // number.
  if (draw.freeIn == 0 || !run.isPlayed()) return 0;
  return std::max<std::int64_t>(draw.freeEachDay - run.numberToday("freeDraws"), 0);
}

void readDraw(Run& run, const Draw& draw) {
  for (int pool = 1; !draw.vouchers.empty() && pool <= draw.pools; ++pool) {
    const auto voucher = voucherOf(run.state, draw, pool);
    run.state.putRankRow(voucher).value = owned(run.p, NeedKind::Item, voucher);
  }
  if (draw.freeIn == 0) return;
  run.state.detail.param5 = std::int64_t(timeOn(dayOf(run.p.world) + 1));
  run.state.setParam(draw.freeIn, freeDrawsLeft(run, draw));
}

void payForDraw(Run& run, const Draw& draw, const ActLotteryReq& request) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  // A request is for one draw or for exactly draw.many.
  if (request.num != 1 && (draw.many <= 1 || request.num != draw.many)) refuse(Code::Impossible);
  if (draw.pools > 0 && (request.type < 1 || request.type > draw.pools)) refuse(Code::Impossible);
  // A single draw uses a voucher of its pool first, then a free draw, and the currency last.
  if (request.num == 1 && !draw.vouchers.empty() && freeDrawsOf(run.state, draw, request.type) > 0)
    return run.take({{voucherOf(run.state, draw, request.type), 1}});
  const auto price = drawPrice(run.state, draw, request.num, request.type);
  // With 12 free draws, ten at once still cost the price if there is one; without a price they use
  // up ten free draws.
  const auto free = run.state.param(draw.freeIn);
  // A draw without a price is made of free draws alone, also ten at once.
  if (free >= request.num && (request.num == 1 || price <= 0))
    return run.add("freeDraws", request.num);
  if (price <= 0) refuse(Code::ActivityNoDrawsLeft);
  run.take({{draw.currency, price}});
}

void awardDraw(Run& run, const Draw& draw, ActLotteryRsp& answer) {
  // Looks at the items as they were drawn, before the loop replaces them with what the player
  // receives.
  noteWin(run.p, run.id, answer.itemList);
  // The binding refers to the answer's own items, so the client is told what asReceived made of
  // them.
  for (auto& [itemId, count] : answer.itemList) {
    const auto received = asReceived(run.p, {itemId, count});
    run.give({received});
    itemId = received.id;
    count = received.count;
    if (isRare(itemId))
      keepLatest(run.changeProgress().draws, {std::int64_t(run.p.world.now), itemId, count},
                 recordsKept);
  }
  answer.wuZi += draw.pointsEach * answer.num;
  // Counts for the whole activity and again for the pool: a draw from pool 2 adds to "draws" and
  // "draws2", and to "points" and "points2".
  const auto count = [&](const std::string& pool) {
    run.add("draws" + pool, answer.num);
    run.add("points" + pool, answer.wuZi);
  };
  count("");
  if (draw.pools > 0) count(std::to_string(answer.type));
  did(run.p, Deed::Drew, answer.num, run.id);
}

void rollPrizes(const Run& run, const Draw& draw, ActLotteryRsp& answer) {
  const auto prizes = prizesOf(run.state, draw, answer.type);
  const auto cells = run.state.series(draw.cells);
  for (int i = 0; i < answer.num; ++i) {
    const auto place = pickPrize(prizes);
    // A place that has a cell wins one of the cell's prizes, by a second draw if there are
    // several. Other places win the pool's prize itself.
    const auto inCell = place < cells.size() ? cells[place].prizes() : std::vector{prizes[place]};
    const Prize& won = inCell[inCell.size() > 1 ? pickPrize(inCell) : 0];
    answer.index = std::int32_t(place) + 1;
    answer.itemList.push_back({won.item.id, won.item.count});
    if (draw.prizesHavePoints) answer.wuZi += won.extra;
  }
}

void drawPrizes(Run& run, const Draw& draw, const ActLotteryReq& request, ActLotteryRsp& answer) {
  payForDraw(run, draw, request);
  rollPrizes(run, draw, answer);
  awardDraw(run, draw, answer);
}

void carryOutDraw(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  // An own draw that returns false leaves the work to the descriptor. The drawn hook follows in
  // both cases.
  const bool isOwn = run.rules.draw && run.rules.draw(run, request, answer);
  if (!isOwn && !run.activity.draw()) refuse(Code::Impossible);
  if (!isOwn) drawPrizes(run, *run.activity.draw(), request, answer);
  if (run.rules.drawn) run.rules.drawn(run, request, answer);
}

void keepFreeDraws(Run& run, std::int64_t done, const char* share) {
  const auto each = run.state.cell(share).number();
  // On day 3, with 250 done and a share of 100, 3 + 2 = 5 draws are earned; if 4 are used, 1 is
  // left. A share of zero or less brings none. The "freeDraws" counter is the one that payForDraw
  // raises.
  const auto earned = run.day() + (each > 0 ? done / each : 0);
  const auto left = run.isPlayed() ? earned - run.number("freeDraws") : 0;
  run.state.setParam(run.activity.draw()->freeIn, std::max<std::int64_t>(left, 0));
}

void useFreeDraws(Run& run) {
  const Draw& draw = *run.activity.draw();
  const ActLotteryReq request{.id = run.id};
  while (run.state.param(draw.freeIn) > 0) {
    ActLotteryRsp unsent{.id = run.id, .num = request.num};
    // A refused draw ends the loop, which would otherwise repeat it without end.
    if (!wasGranted([&] { carryOutDraw(run, request, unsent); })) return;
    // The state has to be read again, or the loop would go on seeing the old number of free draws.
    run.read();
  }
}

void noteWin(Player& p, std::int32_t drawId, const std::vector<ActItem>& items) {
  // The first rare item stands for the whole win, also if ten draws brought several.
  const auto rare = std::ranges::find_if(items, isRare, &ActItem::itemId);
  if (rare == items.end()) return;
  keepLatest(p.world.all<DrawWinners>().put(drawId).latest, {p.role.jueSeMing, {*rare}},
             winnersShown);
}

}  // namespace server
