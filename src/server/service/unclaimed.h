#pragma once
#include <functional>

#include "server/deeds.h"
#include "server/service/mail.h"

// What a player has earned and not claimed arrives by mail before it would be lost. The feature
// says how to claim it:
//
//   lastsUntil(Lasting::Day, [](Player& p, double) { ... claim(p, task.id) ... });
namespace server {

enum class Lasting : std::uint8_t { Day, Week, Corps };  // the last: the player's membership
// Called after midnight, with the clocks as they were just before it, and with the present time; or
// just before the player leaves the corps. What it gives goes into one mail with everything else;
// whatever costs something is refused. It is called twice, since one reward can earn another.
void lastsUntil(Lasting end, std::function<void(Player& p, double now)> claimAll);
// Claims all that lasts until then, as the player could.
void claimWhatLasts(Player& p, std::initializer_list<Lasting> ends, double now);
// Mails what would be lost with the membership. Call it while the player is still a member.
void mailBeforeLeaving(Player& p);

constexpr std::int32_t formerWarMail = 1304;  // brings the reward of the last war, after the next
constexpr std::int32_t leaversMail = 2103;  // brings rewards of the corps that the player has left
// Claims what waits at any other moment, with a mail of its own.
void mailUnclaimed(Player& p, double moment, SystemMail mail,
                   const std::function<void()>& claimAll);

// Whether the player was there on any of these days. Players who were away have earned nothing,
// whatever a feature would give them.
bool wasThere(const Player& p, Days days);

// False if the claim was refused. It has to check everything before it changes anything.
bool wasGranted(const std::function<void()>& claim);

}  // namespace server
