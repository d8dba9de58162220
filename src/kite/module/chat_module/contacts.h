#pragma once
#include "kite/kit/parts/people.h"

namespace kite {

// The players whom the player can mention or give something to, the strongest first. Ask for the
// corps members with askForContacts(), and refresh on CorpsMemberListRsp.
enum ContactsTab : int { MembersTab = 1, FollowedTab };
std::vector<PersonInfo> contactsOf(int tab);
void askForContacts();

}  // namespace kite
