/*
 * Keeps each player's crystals: setting them in sockets, compounding them, unlocking double
 * sockets and storing layouts as presets. Loose and set crystals share one map, Bag::part, and
 * only socketAt tells them apart by position, so code that walks the map has to ask it. The
 * requests are registered in the Feature at the end and move crystals through takeAt, addLoose and
 * emptySocket, which keep one stack for each loose item. Crystals holds only the unlocked sockets
 * and the presets. Power and unit bonuses are worked out from the bag whenever they are asked for.
 */
#include "server/ship/crystal.h"

#include "kite/core/random.h"
#include "kite/message/bag/bag.h"
#include "kite/message/ship/crystal.h"
#include "kite/rule/role/role.h"
#include "kite/rule/ship/crystal.h"
#include "server/activity/bonuses.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/deeds.h"
#include "server/rows.h"
#include "server/troop/formations.h"

namespace server {

// A preset notes item ids only, not the crystals themselves, so using one may find that some are
// gone.
struct CrystalPreset {
  std::string name;
  bool isSaved = false;                         // it may have been named before that
  std::map<std::int32_t, std::int32_t> layout;  // item by socket
};

// The crystals themselves lie in Bag::part.
struct Crystals {
  // Positions as CrystalSocket::pos gives them; sockets that are not double are open without an
  // entry.
  std::vector<std::int32_t> unlocked;
  std::map<std::int32_t, CrystalPreset> presets;
  // The preset last saved or used. At 0 there is none, since ids begin at 1.
  std::int32_t curPreset = 0;
};

namespace {

const YuanjingCfg& crystalRow(std::int32_t itemId) { return requiredRow<YuanjingCfg>(itemId); }

SetCrystals setIn(const Bag::Places& bag, std::int32_t position) {
  SetCrystals set;
  for (const auto& [pos, item] : bag)
    if (const auto socket = socketAt(pos); socket && socket->position == position)
      set.push_back(item);
  return set;
}

// Loose crystals lie in one stack for each item, from position 1 on and so far below the sockets.
std::int32_t stackOf(const Bag::Places& bag, std::int32_t itemId) {
  // Crystals in sockets are passed over, so giving or using an item never draws on a set one.
  // Since positions begin at 1, 0 can mean that no loose stack exists.
  for (const auto& [pos, item] : bag)
    if (item.itemId == itemId && !socketAt(pos)) return pos;
  return 0;
}

void addLoose(Bag::Places& bag, std::int32_t itemId, std::int64_t count) {
  if (const auto pos = stackOf(bag, itemId)) {
    bag.at(pos).count += count;
  } else {
    // A second stack would break the rule of one stack for each item, so a new position is taken
    // only when stackOf finds none.
    const auto free = freePosition(bag);
    bag[free] = {.pos = free, .itemId = itemId, .count = count};
  }
}

// Returns the item that lay there.
std::int32_t takeAt(Bag::Places& bag, std::int32_t pos, std::int64_t count) {
  auto& stack = required(bag, pos);
  const auto itemId = stack.itemId;
  if (stack.count < count) refuse(Code::TooFew);
  // A stack that reaches zero is erased, so an entry at a socket always means that a crystal is
  // set there.
  if ((stack.count -= count) == 0) bag.erase(pos);
  return itemId;
}

// Does nothing for an empty socket, so callers need not check first. The crystal leaves its socket
// before it joins the loose stack.
void emptySocket(Bag::Places& bag, std::int32_t pos) {
  if (bag.contains(pos)) addLoose(bag, takeAt(bag, pos, 1), 1);
}

bool isUnlocked(const Player& p, CrystalSocket socket) {
  return !socket.isDouble() || std::ranges::count(p.read<Crystals>().unlocked, socket.pos()) > 0;
}

// The crystal that was in the socket goes back into the bag.
void insert(Player& p, std::int32_t from, CrystalSocket socket) {
  if (!isUnlocked(p, socket)) refuse(Code::SocketLocked);
  // The crystal is taken out before the check. If it comes from another socket of the same
  // position, setIn no longer counts it there, and a move within the position is not compared with
  // itself.
  auto& bag = p.get<Bag>().part;
  const auto& crystal = crystalRow(takeAt(bag, from, 1));
  if (!isCrystalForSocket(crystal, socket) ||
      !isCompatible(crystal, socket, setIn(bag, socket.position)))
    refuse(Code::CrystalDoesNotFit);
  // The socket is emptied only after the checks, so the set that isCompatible sees still holds the
  // crystal about to be replaced.
  emptySocket(bag, socket.pos());
  bag[socket.pos()] = {.pos = socket.pos(), .itemId = crystal.id, .count = 1};
}

// One request serves both ways: a socket as the target sets a crystal and answers 0, and any other
// target takes out the one at request.pos and answers 1.
CrystalWearRsp wear(Player& p, const CrystalWearReq& request) {
  if (const auto socket = socketAt(request.targetPos)) {
    insert(p, request.pos, *socket);
    return {0};
  }
  auto& bag = p.get<Bag>().part;
  if (!socketAt(request.pos) || !bag.contains(request.pos)) refuse(Code::Impossible);
  emptySocket(bag, request.pos);
  return {1};
}

CrystalCompoundRsp compound(Player& p, const CrystalCompoundReq& request) {
  const auto activity = activitiesIn(p.world)(crystalActivity);
  const auto rate =
      compoundRate(request.count, activity ? std::optional(activity->dangCi) : std::nullopt);
  if (rate == 0 || socketAt(request.pos)) refuse(Code::Impossible);
  // The crystals are used up before the draw, so a failed attempt costs them too and answers with
  // an empty response.
  const auto next = crystalRow(takeAt(p.get<Bag>().part, request.pos, request.count)).next;
  if (next == 0) refuse(Code::CrystalAtMax);
  // The rate is in ten-thousandths: at 2500, draws from 1 to 2500 succeed, which is one attempt in
  // four.
  if (random(1, 10000) > rate) return {};
  give(p, next, 1);
  return {next};
}

CrystalOpenHoleRsp unlock(Player& p, const CrystalOpenHoleReq& request) {
  const auto socket = socketAt(request.pos);
  // The terms go by the index within a position, so the same index costs the same at every
  // position.
  const auto* terms = socket ? config<YuanjingkaikongCfg>().find(socket->index) : nullptr;
  if (!terms || isUnlocked(p, *socket)) refuse(Code::Impossible);
  // Sockets of a position open in order of their index. A socket before it that is not double
  // counts as open, so the first double one needs no other.
  if (!isUnlocked(p, {socket->position, socket->index - 1})) refuse(Code::SocketLocked);
  if (levelOf(p.role) < terms->level) refuse(Code::LevelTooLow);
  for (const auto& [id, count] : terms->cost) take(p, id, count);
  p.get<Crystals>().unlocked.push_back(request.pos);
  return {1, request.pos};
}

CrystalPreset& presetOf(Player& p, std::int32_t id) {
  // The check comes before the lookup, because operator[] adds a preset for an id that has none
  // yet. Such an entry has isSaved false until the layout is stored.
  if (id < 1 || id > crystalPresets) refuse(Code::Impossible);
  return p.get<Crystals>().presets[id];
}

CrystalListRsp presetList(const Player& p) {
  const auto& own = p.read<Crystals>();
  CrystalListRsp list{.id = own.curPreset};
  // curName stays empty while no preset is current.
  for (const auto& [id, preset] : own.presets) {
    list.nameList.push_back({id, preset.name});
    if (id == own.curPreset) list.curName = preset.name;
  }
  return list;
}

// A socket whose crystal has since been compounded stays empty.
CrystalUseRsp usePreset(Player& p, const CrystalUseReq& request) {
  const auto& preset = presetOf(p, request.id);
  if (!preset.isSaved) refuse(Code::NoCrystalPreset);
  // All sockets are emptied before any is filled, so a crystal that only changes its socket is
  // found as loose. The loop goes over listOf(bag) instead of the map, since emptySocket adds and
  // erases entries.
  auto& bag = p.get<Bag>().part;
  for (const auto& item : listOf(bag))
    if (socketAt(item.pos)) emptySocket(bag, item.pos);
  CrystalUseRsp used{p.get<Crystals>().curPreset = request.id};
  for (const auto& [pos, itemId] : preset.layout) {
    // The stack is looked up anew for each socket, as the one before may have used up the last
    // crystal. A layout with an item in three sockets and only two loose ones fills two and adds 1
    // to missing.
    const auto from = stackOf(bag, itemId);
    if (from != 0)
      bag[pos] = {.pos = pos, .itemId = takeAt(bag, from, 1), .count = 1};
    else
      ++used.missing;
  }
  return used;
}

void answerPresets() {
  answer<CrystalListReq>([](Player& p, auto&) { return presetList(p); });
  answer<CrystalSettingReq>([](Player& p, auto& m) {
    auto& preset = presetOf(p, m.id);
    preset.isSaved = true;
    // Without this, sockets that are empty now would keep the crystal of an earlier save. The name
    // stays as it is.
    preset.layout.clear();
    for (const auto& [pos, item] : p.read<Bag>().part)
      if (socketAt(pos)) preset.layout[pos] = item.itemId;
    p.get<Crystals>().curPreset = m.id;
    p.push(presetList(p));
    return CrystalSettingRsp{};
  });
  // Naming does not set isSaved, so a preset that has only a name still cannot be used.
  answer<CrystalRenameReq>([](Player& p, auto& m) {
    checkPlanName(m.name);
    return CrystalRenameRsp{m.id, presetOf(p, m.id).name = m.name};
  });
  answer<CrystalUseReq>(usePreset);
}

const Feature crystals([] {
  // No price is paid in crystals, so `stacks` need not keep the set ones apart.
  itemStore(
      crystalBagType,
      {.give = [](Player& p, const DaoJbiaoCfg& item,
                  std::int64_t count) { addLoose(p.get<Bag>().part, item.id, count); },
       .stacks = [](Player& p, const DaoJbiaoCfg&) -> Bag::Places& { return p.get<Bag>().part; }});
  answer<CrystalInfoReq>(
      [](Player& p, auto&) { return CrystalInfoRsp{p.read<Crystals>().unlocked}; });
  answer<CrystalWearReq>(wear);
  answer<CrystalCompoundReq>(compound);
  answer<CrystalOpenHoleReq>(unlock);
  answerPresets();

  measures(Deed::CrystalsSet, [](const State& role, auto) {
    return std::ranges::count_if(role.get<Bag>().part,
                                 [](auto& place) { return socketAt(place.first).has_value(); });
  });
  // Only crystals in sockets add power; loose ones in the same map are left out.
  addsPower([](const State& role) {
    std::int64_t power = 0;
    for (const auto& [pos, item] : role.get<Bag>().part) {
      const auto* row = config<YuanjingCfg>().find(item.itemId);
      if (row && socketAt(pos)) power += row->zhanli;
    }
    return power;
  });
});

}  // namespace

void addCrystals(PropertySum& sum, const State& role, std::int32_t position) {
  // The crystals of the position are handed over together, as one set, and not one by one.
  const auto set = setIn(role.get<Bag>().part, position);
  for (const auto& [id, value] : positionProperties(position, set)) sum.add(id, value);
}

}  // namespace server
