/*
 * Tells goals how to read a number from the state of a role, such as a level, a count of mines or
 * a sum of stars. Each measure gets the role's state and a subject that narrows the question, for
 * example to one type of building. The values are computed from the present records whenever they
 * are asked for, so nothing is stored here and a value can fall as well as rise.
 */
#include "kite/rule/build/build.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/build/base.h"
#include "server/campaign/chapter.h"
#include "server/commander/commander.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/ship/ship.h"

// What goals can ask of the state of a role.
namespace server {
namespace {

// A subject of 0 stands for any.
bool fits(std::int32_t subject, std::int32_t id) { return subject == 0 || subject == id; }

void measureRole() {
  // These deeds are plain fields of Role, so a pointer to the member is enough to read them. A
  // measure that needs a computation has its own line below the loop.
  constexpr std::pair<DeedName, std::int64_t Role::*> attributes[] = {
      {Deed::Power, &Role::zhanDouLi},           {Deed::VipLevel, &Role::vip},
      {Deed::MilitaryRank, &Role::junXian},      {Deed::PrestigeLevel, &Role::shengWangLv},
      {Deed::Prosperity, &Role::fanRong},        {Deed::CommandLevel, &Role::tongShuai},
      {Deed::ProsperityLevel, &Role::fanRongLv},
  };
  // The pointer is captured by value, since the table is gone when the measure is called.
  for (const auto& [name, field] : attributes)
    measures(name, [field](const State& role, auto) { return role.get<Role>().*field; });
  measures(Deed::Level, [](const State& role, auto) { return levelOf(role.get<Role>()); });
  measures(Deed::InCorps, [](const State& role, auto) { return role.get<Role>().junTuanId != 0; });
}

void measureBase() {
  measures(Deed::MinesOwned, [](const State& role, auto) {
    return std::ranges::count_if(role.get<Base>().buildings, [](const auto& place) {
      // A place at level 0 has no finished building yet and doesn't count as owned.
      return isMine(place.second.type) && place.second.lv > 0;
    });
  });
  measures(Deed::BuildingLevel, [](const State& role, auto type) {
    // Stays 0 when the role has no building of that type, so a goal for level 1 isn't met by an
    // empty base.
    std::int32_t highest = 0;
    for (const auto& [id, building] : role.get<Base>().buildings)
      if (fits(type, building.type)) highest = std::max(highest, building.lv);
    return highest;
  });
  measures(Deed::BuildingsOwned, [](const State& role, auto type) {
    return std::ranges::count_if(role.get<Base>().buildings, [type](const auto& place) {
      return fits(type, place.second.type) && place.second.lv > 0;
    });
  });
}

void measureForces() {
  measures(Deed::UnitsOwned, [](const State& role, auto unit) {
    std::int64_t sum = 0;
    const auto& armory = role.get<Armory>();
    // Troops that are away count as well, so sending them out doesn't lower the number: 300 in
    // stock and 200 away are 500.
    for (const auto* units : {&armory.stock, &armory.away})
      for (const auto& [id, amount] : *units) sum += fits(unit, id) ? amount : 0;
    return sum;
  });
  measures(Deed::OfficersOwned, [](const State& role, auto quality) {
    // The subject is a lower bound here and not an id: asking for quality 3 counts officers of
    // quality 3, 4 and above.
    return std::ranges::count_if(role.get<Officers>().serving,
                                 [quality](const auto& one) { return one.second.qual >= quality; });
  });
  measures(Deed::OfficerLevel, [](const State& role, auto officer) {
    // The best single officer counts, not the sum. With a subject, only the officer with that id
    // is looked at.
    std::int64_t highest = 0;
    for (const auto& [id, info] : role.get<Officers>().serving)
      if (fits(officer, id)) highest = std::max<std::int64_t>(highest, info.lv);
    return highest;
  });
  measures(Deed::SkillLevel, [](const State& role, auto wanted) {
    // Skill levels are added up, unlike those of officers and ships. Skills at levels 3 and 4 make
    // 7 when the subject is 0.
    std::int64_t sum = 0;
    for (const auto& [id, skill] : role.get<Commander>().skills)
      sum += fits(wanted, id) ? levelOf(skill) : 0;
    return sum;
  });
  measures(Deed::ShipLevel, [](const State& role, auto) {
    std::int64_t highest = 0;
    for (const auto& [index, ship] : role.get<Fleet>().ships)
      highest = std::max<std::int64_t>(highest, ship.level);
    return highest;
  });
}

void measureCampaign() {
  measures(Deed::Stars, [](const State& role, auto wanted) {
    // Without a subject this is the total of the campaign, and with one the stars of a single
    // chapter.
    std::int64_t sum = 0;
    for (const auto& [id, chapter] : role.get<Campaign>().chapters)
      sum += fits(wanted, id) ? gainedStars(chapter) : 0;
    return sum;
  });
  measures(Deed::ChaptersPassed, [](const State& role, auto wanted) {
    return std::ranges::count_if(role.get<Campaign>().chapters, [wanted](const auto& chapter) {
      return fits(wanted, chapter.first) && chapter.second.isPass;
    });
  });
}

const Feature stateMeasures([] {
  measureRole();
  measureBase();
  measureForces();
  measureCampaign();
});

}  // namespace
}  // namespace server
