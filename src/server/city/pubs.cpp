#include <algorithm>

#include "kite/message/city/city_expand.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/role/role.h"
#include "server/bag/bag.h"
#include "server/chat/chat.h"
#include "server/city/cities.h"
#include "server/rows.h"

// The pubs. A guest earns experience each minute, until the hour of the visit is over, the guest
// leaves, or a city war begins.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t visitMinutes = 60;
constexpr std::size_t keptEvents = 20;
constexpr double minute = 60;
enum PubAction : std::int32_t { SitsDown, Leaves };

// A guest has at most one seat, for moveGuest removes the old one before it gives a new one.
// Events run from newest to oldest.
struct CityPub {
  std::int64_t id = 0;
  std::map<std::int32_t, RoleId> seats;
  std::vector<CityPubEvent> events;
};
// A cityId of 0 means the player is in no pub.
struct PubVisit {
  std::int32_t cityId = 0, minutesPaid = 0;
  double since = 0;
};
struct PubDay {
  std::int32_t day = 0, visits = 0;
  std::int64_t experience = 0;
};

Topic pubTopic(std::int64_t cityId) { return {TopicKind::CityPub, cityId}; }

CityPubSeat seatOf(const World& world, std::int32_t number, RoleId id) {
  const auto& role = roleAt(world, id);
  return {number,
          id,
          role.jueSeMing,
          std::int32_t(role.touXiang),
          std::int32_t(role.yanJing),
          std::int32_t(role.maoZi)};
}

std::int64_t speedOf(const Player& p) {
  const auto* city = config<ChengShiCfg>().find(p.read<PubVisit>().cityId);
  return city ? pubExperience(*city, cityRecord(p.world, city->id).level(FacilityPub)) : 0;
}

// Moves a guest to a seat, or with seat 0 out of the pub.
void moveGuest(World& world, std::int32_t cityId, RoleId id, std::int32_t seat) {
  auto& pub = world.all<CityPub>().put(cityId);
  CityEpPubMemberNotify change{cityId};
  for (const auto& [number, guest] : pub.seats)
    if (guest == id) change.list.push_back({number});
  const bool wasThere = std::erase_if(pub.seats, [&](auto& each) { return each.second == id; }) > 0;
  if (seat != 0) change.list.push_back(seatOf(world, seat, pub.seats[seat] = id));
  // A guest who only changes seats was there and still is, so moving from seat 3 to 5 writes no
  // event.
  if (wasThere != (seat != 0)) {
    pub.events.insert(pub.events.begin(), {std::int64_t(world.now), roleAt(world, id).jueSeMing,
                                           wasThere ? Leaves : SitsDown});
    pub.events.resize(std::min(pub.events.size(), keptEvents));
  }
  change.events = pub.events;
  tell(world, pubTopic(cityId), change);
}

void payMinutes(Player& p) {
  auto& visit = p.get<PubVisit>();
  // The small addition keeps rounding from losing a minute when the timer fires a hair under 60
  // seconds. At 185 seconds with 2 minutes paid, 3 have passed and 1 is paid now; a late call
  // catches up in the same way.
  const auto minutes =
      std::int32_t(std::min(double(visitMinutes), (p.world.now - visit.since + 1e-3) / minute));
  const auto earned = speedOf(p) * (minutes - std::exchange(visit.minutesPaid, minutes));
  if (earned <= 0) return;
  give(p, ITEM_EXPERIENCE, earned);
  ofToday<PubDay>(p).experience += earned;
}

void tellVisit(Player& p) {
  const auto& today = ofToday<PubDay>(p);
  p.push(CityEpExpNotify{today.experience, speedOf(p)});
  p.push(CityEpBaseInfoRsp{today.visits, p.read<PubVisit>().cityId});
}

void leavePub(Player& p) {
  const auto cityId = p.read<PubVisit>().cityId;
  if (cityId == 0) return;
  // Has to come before the visit is cleared, for the speed and the minutes already paid are read
  // from it.
  payMinutes(p);
  moveGuest(p.world, cityId, p.id, 0);
  p.get<PubVisit>() = {};
  p.cancel("pubMinute");
}

void sitDown(Player& p, const ChengShiCfg& city, std::int32_t seat) {
  corpsOf(p);
  const auto& record = cityRecord(p.world, city.id);
  if (record.holder == 0 || isCityWar(p.world, WorldMap)) refuse(Code::CityPubClosed);
  if (levelOf(p.role) < cityEpCommon().jiuguanlv) refuse(Code::CityLevelTooLow);
  if (isAtTheTop(p.role)) refuse(Code::ExperienceFull);
  if (seat < 1 || seat > pubSeats(city, record.level(FacilityPub))) refuse(Code::Impossible);
  if (p.world.all<CityPub>().put(city.id).seats.contains(seat)) refuse(Code::CitySeatTaken);
  // Another seat in the same pub continues the visit: neither the clock nor the day's count of
  // visits starts anew.
  if (p.read<PubVisit>().cityId != city.id) {
    if (++ofToday<PubDay>(p).visits > cityEpCommon().jiuguantime) refuse(Code::CityPubVisitsUsed);
    // Ends the visit to the other pub before the new one is written, so its minutes are paid at
    // its own speed. Called after the timer is started, it would cancel the new timer as well.
    leavePub(p);
    p.get<PubVisit>() = {.cityId = city.id, .since = p.world.now};
    p.later(minute, "pubMinute");
  }
  moveGuest(p.world, city.id, p.id, seat);
}

CityEpPubListRsp listPubs(const World& world) {
  CityEpPubListRsp all;
  for (const auto id : pubCityIds) {
    const auto* pub = world.all<CityPub>().find(id);
    const auto& record = cityRecord(world, id);
    all.list.push_back({id, record.level(FacilityPub), pub ? std::int32_t(pub->seats.size()) : 0});
    all.idList.push_back({id, record.holder});
  }
  return all;
}

const Feature pubs([] {
  describesSpeaker([](const World&, const State& role, ChatPlayerInfo& sender) {
    sender.pubCityId = role.get<PubVisit>().cityId;
  });
  answer<CityEpPubListReq>([](Player& p, auto&) { return listPubs(p.world); });
  answer<CityEpPubInfoReq>([](Player& p, auto& m) {
    CityEpPubInfoRsp info{.id = m.id, .exp = ofToday<PubDay>(p).experience, .speed = speedOf(p)};
    if (const auto* pub = p.world.all<CityPub>().find(m.id)) {
      for (const auto& [number, guest] : pub->seats)
        info.list.push_back(seatOf(p.world, number, guest));
      info.events = pub->events;
    }
    return info;
  });
  answer<CityEpJoinPubReq>([](Player& p, auto& m) {
    m.type == SitsDown ? sitDown(p, requiredRow<ChengShiCfg>(m.id), m.index) : leavePub(p);
    tellVisit(p);
    return CityEpJoinPubRsp{p.read<PubDay>().visits, p.read<PubVisit>().cityId, 1, m.type};
  });
  answer<CityEpPubOpenStateReq>([](Player& p, auto& m) {
    m.type == 0 ? watch(p, pubTopic(m.id)) : unwatch(p, TopicKind::CityPub);
  });
  answer<CityEpBaseInfoReq>([](Player& p, auto&) {
    return CityEpBaseInfoRsp{readToday<PubDay>(p).visits, p.read<PubVisit>().cityId};
  });
  due("pubMinute", [](Player& p, auto) {
    payMinutes(p);
    // payMinutes has just brought minutesPaid up to date. At 60, leavePub pays nothing more, as
    // the last minute is already counted.
    p.read<PubVisit>().minutesPaid < visitMinutes ? p.later(minute, "pubMinute") : leavePub(p);
    tellVisit(p);
  });
});

}  // namespace

void closePubs(World& world) {
  std::vector<std::int64_t> ids;
  for (const auto& pub : world.all<CityPub>()) ids.push_back(pub.id);
  for (const auto id : ids) {
    // Walks a copy, because leavePub removes the guest from the very seats being read.
    for (const auto& [number, guestId] : std::map(world.all<CityPub>().at(id).seats)) {
      if (!isHuman(guestId)) continue;
      Player guest(world, guestId);
      leavePub(guest);
      tellVisit(guest);
    }
    world.all<CityPub>().change(id).seats.clear();
    tell(world, pubTopic(id), CityEpPubKickOutNotify{});
  }
}

// The stand-ins who guard a pub city spend the peace in its pub.
void seatRegulars(World& world) {
  if (isCityWar(world, WorldMap)) return;
  for (const auto id : pubCityIds) {
    const auto& record = cityRecord(world, id);
    const auto seats = pubSeats(requiredRow<ChengShiCfg>(id), record.level(FacilityPub));
    // The first guard is meant for seat 2, the next for seat 3, and so on below the highest seat:
    // of 6 seats they can take 2 to 5, while 1 and 6 are left to others.
    std::int32_t seat = 2;
    for (const auto& guard : record.guards) {
      if (seat < seats && !world.all<CityPub>().put(id).seats.contains(seat))
        moveGuest(world, id, guard.roleId, seat);
      // Counts on even if the seat was taken, so a guard's seat depends only on the place in the
      // list. On a later call, a guard who already sits there is passed over.
      ++seat;
    }
  }
}

}  // namespace server
