/*
 * Collects the people for one tab in a map keyed by power, then moves them out in that order. The
 * power is used twice, as the sort key and, formatted, as the text of each person.
 */
#include "kite/module/chat_module/contacts.h"

#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"

namespace kite {

std::vector<PersonInfo> contactsOf(int tab) {
  // A multimap keeps players of equal power, in the order they were added; a plain map would drop
  // all but the first of them.
  std::multimap<std::int64_t, PersonInfo, std::greater<>> byPower;
  const auto add = [&](PersonInfo person, std::int64_t power) {
    person.text = getLang("chat_power", formatNumber(double(power)));
    byPower.emplace(power, std::move(person));
  };
  if (tab == MembersTab) {
    for (const auto& member : the<TeamManager>().members.getMemberListNotMe())
      add({member.roleId, member.name, member.looks, member.lv}, member.power);
  } else {
    // Whatever is not MembersTab shows the friends.
    for (const auto& entry : the<FriendsManager>().getFriendsInfo())
      add({entry.id, entry.name, entry.looks, entry.level}, entry.power);
  }
  std::vector<PersonInfo> people;
  for (auto& [power, person] : byPower) people.push_back(std::move(person));
  return people;
}

void askForContacts() {
  if (the<RoleManager>().isInGroup()) the<TeamManager>().members.reqCorpsMemberListReq();
}

}  // namespace kite
