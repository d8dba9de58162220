/*
 * Runs the research of technologies and the missions of an agent, both kept in the player's
 * Research state. A technology is paid for and becomes an order, and its end raises the level by
 * one and adjusts the role's attribute. An agent uses no order but a timer of its own: sent out,
 * back when the timer is due, then gone once the player has collected the finds. Activities can
 * lower price and time through sales that are asked for at each start.
 */
#include "server/build/research.h"

#include "kite/config/commander/breakthrough.h"
#include "kite/core/random.h"
#include "kite/message/build/build.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/armory/orders.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/command.h"
#include "server/commander/breakthroughs.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/rows.h"

namespace server {
namespace {

constexpr auto agentReturns = "agentReturns";

// The list is made at the first call, so `researchSale` can be used however early a feature
// registers.
std::vector<std::function<ResearchSale(Player&)>>& sales() {
  static std::vector<std::function<ResearchSale(Player&)>> all;
  return all;
}

// Rates of several sales add up: discounts of 1000 and 500 make 1500, which is 15%.
ResearchSale saleFor(Player& p) {
  ResearchSale sum;
  for (const auto& sale : sales()) {
    const auto [discount, speed] = sale(p);
    sum = {sum.discount + discount, sum.speed + speed};
  }
  return sum;
}

// Each technology is a place of its own among the orders, so that several run side by side.
ResearchListInfo recordOf(Player& p, std::int32_t tech) {
  ResearchListInfo record{ResearchListInfo::Technology, tech, techLevel(p.state(), tech)};
  if (ordersOf(p, TimerKind::Research, tech) == 0) return record;
  const Order& order = orderAt(p, TimerKind::Research, tech);
  record.status = ResearchListInfo::Researching;
  record.totalTime = order.total;
  record.isHelped = order.helped;
  // The start is worked back from the end. With 300 seconds left as sent at 1000 and a total of
  // 500, it is 800, so that start and total meet at 1300 again. When an order was shortened, this
  // start is earlier than the real one.
  record.beginTime = std::llround(order.left.at) + order.left.sent - order.total;
  return record;
}

void setLevel(Player& p, std::int32_t tech, std::int32_t level) {
  auto& held = p.get<Research>().levels[tech];
  const auto* row = config<YJSjinengCfg>().find(tech);
  // Only the difference goes to the attribute, since the effect of the held level is already in
  // it: from an effect of 200 to one of 300, it grows by 100. A lower level takes away in the same
  // manner. Technologies without a row or a matching attribute only change their level.
  if (auto* attribute = row ? numberOf(p.role, row->attribute) : nullptr)
    *attribute += techEffect(tech, level).count - techEffect(tech, held).count;
  // This must come last, as the difference above needs the old level.
  held = level;
}

void research(Player& p, std::int32_t tech) {
  const auto level = techLevel(p.state(), tech) + 1;
  if (!isTechnology(tech)) refuse(Code::Impossible);
  // A level without a cost doesn't exist, so this also makes sure of the `techCost` that is read
  // for the time below.
  if (!techCost(tech, level)) refuse(Code::AtHighestLevel);
  if (config<FutureTecShowCfg>().find(tech) && !p.read<Breakthroughs>().isComplete(Chain::Research))
    refuse(Code::NotAllowed);
  if (ordersOf(p, TimerKind::Research, tech) > 0) refuse(Code::ResearchRuns);
  // Places are shared by all technologies, though each has its own place among the orders.
  if (std::ssize(unitsOf(p, TimerKind::Research)) >= researchPlaces(p.role)) refuse(Code::NoQueue);
  const auto sale = saleFor(p);
  const ResearchSpeed speed{buildingLevel(p, Lab), p.read<Research>().scientist, sale.speed};
  // The sale's discount touches only the needs, while its speed goes into the time together with
  // lab and scientist.
  begin(p, {.kind = std::int32_t(TimerKind::Research),
            .place = tech,
            .product = tech,
            .total = researchTime(techCost(tech, level)->time, level, p.role, speed),
            .paid = pay(p, techNeeds(tech, level, sale.discount))});
}

void gainTechPoints(Role& role, std::int64_t points) {
  role.shengWang += points;
  // With thresholds of 0, 100 and 300 for levels 1 to 3, going from 80 to 130 points gives level
  // 2. Taking the greater value keeps a level that was already higher.
  for (const auto& row : config<SYSshengjiCfg>())
    if (row.kejidian <= role.shengWang)
      role.shengWangLv = std::max<std::int64_t>(role.shengWangLv, row.id);
}

const Feature technologies([] {
  // The new level is counted from the one held at the end of the order, which doesn't carry a
  // level itself.
  orderKind(TimerKind::Research, {[](Player& p, const Order& order) {
                                    setLevel(p, order.product,
                                             techLevel(p.state(), order.product) + 1);
                                    did(p, Deed::Researched, 1, order.product);
                                  },
                                  [](Player& p, const Order& order, Change) {
                                    p.push(ResearchListNotify{{recordOf(p, order.product)}});
                                  }});
  addsToUnits([](const State& role, auto&, auto& sum) {
    const auto& levels = role.get<Research>().levels;
    if (levels.empty()) return;
    addResearch(sum,
                [&](std::int32_t tech) { return levels.contains(tech) ? levels.at(tech) : 0; });
  });
  answer<ResearchListReq>([](Player& p, auto&) {
    const Research own = p.read<Research>();
    ResearchListRsp list{own.missionsLeft};
    for (const auto& [tech, level] : own.levels) list.researchList.push_back(recordOf(p, tech));
    // A technology under research for the first time has no level yet and would be missing from
    // the loop above. The others are skipped here, so that none is listed twice.
    for (const auto& order : unitsOf(p, TimerKind::Research))
      if (!own.levels.contains(order.weaponId))
        list.researchList.push_back(recordOf(p, order.weaponId));
    if (own.agent.id != 0) list.researchList.push_back(own.agent);
    for (const auto& row : config<KeXueJiaCfg>())
      if (row.id <= own.scientist) list.scientistList.push_back(row.id);
    return list;
  });
  answer<ResearchTechReq>([](Player& p, auto& m) { research(p, m.skillId); });
  answer<ResearchTechSpeedReq>(
      [](Player& p, auto& m) { finishNow(p, orderAt(p, TimerKind::Research, m.id)); });
  answer<ResearchTechCancelReq>(
      [](Player& p, auto& m) { cancel(p, orderAt(p, TimerKind::Research, m.id)); });
  answer<ActiveScientistReq>([](Player& p, auto& m) {
    const auto& row = requiredRow<KeXueJiaCfg>(m.id);
    auto& own = p.get<Research>();
    // Counts the technologies that have reached the level this scientist asks for.
    const auto reached =
        std::ranges::count_if(own.levels, [&](auto& tech) { return tech.second >= row.needLv; });
    // Scientists come strictly in turn: after number 2 only number 3 can follow, which is why one
    // number is enough to know the active ones.
    if (m.id != own.scientist + 1 || reached < row.num) refuse(Code::NotAllowed);
    pay(p, needsOf(row.cost), Pay(m.useType == 1));
    return ActiveScientistRsp{own.scientist = m.id};
  });
  command("setTechLevel", [](Player& p, const Words& words) {
    // A level that has no cost doesn't exist and is refused.
    if (!techCost(words.number(0), words.number(1))) refuse(Code::Impossible);
    setLevel(p, words.number(0), words.number(1));
    p.push(ResearchListNotify{{recordOf(p, words.number(0))}});
  });
});

const Feature agents([] {
  answer<ResearchAgentReq>([](Player& p, auto& m) {
    const auto& row = requiredRow<TeGongCfg>(m.id);
    auto& own = p.get<Research>();
    // An agent who is back but not yet collected still holds this place, so no new mission can
    // begin.
    if (own.agent.id != 0) refuse(Code::AgentIsOut);
    if (own.missionsLeft <= 0) refuse(Code::NoMissionsLeft);
    if (buildingLevel(p, Lab) < row.lv_yjs) refuse(Code::NotAllowed);
    pay(p, needsOf(row.cost));
    own.agent = {.type = ResearchListInfo::Agent,
                 .id = m.id,
                 .status = ResearchListInfo::OnMission,
                 .beginTime = std::int64_t(p.world.now),
                 .totalTime = row.time};
    // The timer lasts as long as the `totalTime` that the client counts down from.
    p.later(double(row.time), agentReturns);
    p.push(ResearchListNotify{{own.agent}});
    return ResearchAgentRsp{--own.missionsLeft};
  });
  due(agentReturns, [](Player& p, auto) {
    auto& agent = p.get<Research>().agent;
    agent.status = ResearchListInfo::Back;
    p.push(ResearchListNotify{{agent}});
  });
  answer<ResearchReceiveReq>([](Player& p, auto& m) {
    auto& agent = p.get<Research>().agent;
    // The id must fit as well, so that the rewards come from the mission the agent was really on.
    if (agent.id != m.id || agent.status != ResearchListInfo::Back) refuse(Code::Impossible);
    const auto& row = requiredRow<TeGongCfg>(m.id);
    const auto& finds = requiredRow<TeShuJiangLiCfg>(row.finds);
    // A copy, since the random find is added to it and the table's row must stay as it is.
    auto items = row.reward;
    addItems(items,
             {{finds.items.at(std::size_t(random(0, std::ssize(finds.items) - 1))), finds.count}});
    // Frees the place for the next mission. The notice below then carries only type and id, with
    // no times or status.
    agent = {};
    giveAll(p, items);
    gainTechPoints(p.role, row.kejidian);
    p.push(ResearchListNotify{{{.type = ResearchListInfo::Agent, .id = m.id}}});
    return ResearchReceiveRsp{asRewardList(items)};
  });
  answer<ResearchRewardReq>([](Player& p, auto& m) {
    const auto& row = requiredRow<TeShuJiangLiCfg>(m.id);
    // The player picks one item of the row, and anything that isn't among them is refused before
    // the price is taken.
    if (std::ranges::count(row.items, m.rewardId) == 0) refuse(Code::Impossible);
    take(p, row.cost.id, row.cost.count);
    give(p, m.rewardId, row.count);
    return ResearchRewardRsp{{m.rewardId, row.count}};
  });
  due("day", [](Player& p, auto) {
    // Asks for the writable state only if the number has to change.
    if (p.read<Research>().missionsLeft != missionsPerDay)
      p.get<Research>().missionsLeft = missionsPerDay;
  });
});

}  // namespace

std::int32_t techLevel(const State& role, std::int32_t tech) {
  const auto& levels = role.get<Research>().levels;
  return levels.contains(tech) ? levels.at(tech) : 0;
}

std::int64_t experienceBonus(const State& role) {
  return techEffect(experienceTech, techLevel(role, experienceTech)).count;
}

// Sales are kept as functions and not as numbers, so a rate can differ by player and moment.
void researchSale(std::function<ResearchSale(Player&)> sale) { sales().push_back(std::move(sale)); }

}  // namespace server
