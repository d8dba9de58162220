#include "kite/message/role/role.h"
#include "server/answer.h"
#include "server/chat/chat.h"
#include "server/command.h"
#include "server/stand_ins.h"

// Instructors are veterans whom the operators appoint to help newcomers in the chat, where they
// wear a badge. Some stand-ins are.
namespace server {
namespace {

struct Instructing {
  bool appointed = false;
};

const Feature instructors([] {
  atLogin([](Player& p, PlayerLoginRes& record) { record.isInstr = isInstructor(p.state()); });
  describesSpeaker([](const World&, const State& role, ChatPlayerInfo& speaker) {
    speaker.isInstructor = isInstructor(role);
  });
  // instructor 1 appoints the player, and 0 ends it.
  command("instructor", [](Player& p, const Words& words) {
    p.get<Instructing>().appointed = words.number(0) != 0;
    p.push(PlayerInstrNotify{isInstructor(p.state())});
  });
});

}  // namespace

bool isInstructor(const State& role) {
  constexpr RoleId each = 40;
  return isStandIn(role.roleId) ? role.roleId % each == 0 : role.get<Instructing>().appointed;
}

}  // namespace server
