// The links in chat messages that lead to a corps.
#include "kite/event/corps/corps.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/corps/corps_chapter_manager.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {
namespace {

using Link = const ChatLink&;

// Newcomers have no Corps Hall yet, and they are the ones whom a recruiting corps is looking for.
void showCorps(Link link) { the<TeamManager>().joining.checkOpenTeamMod(link.id(3)); }

void onClickTeamInvite(Link link) {
  const auto teamId = link.id(3), own = the<RoleManager>().getGroupId();
  if (own != 0 && own == teamId) return showTip("team_1229");
  if (own != 0) return open(ExitTeamMod{.teamId = teamId});
  ask({.name = "ChatManager:onClickTeamInvite",
       .text = getLang("team_1224", link.text(6)),
       .yes = [teamId] { the<TeamManager>().joining.reqApplyInviteReq(teamId); }});
}

void openMessageBoard(Link link) {
  const auto target = link.list(2, '|');
  open(MessageBoardMod{target.id(2), target.text(3)}, Reopen::Yes);
}

const ChatLinkRow rows[] = {{'l', 38, showCorps},
                            {'l', 48, showCorps},
                            {'l', 57, [](Link) { the<CorpsChapterManager>().reqCorpCopyList(); }},
                            {'l', 143, openMessageBoard},
                            {'l', 500, onClickTeamInvite}};

}  // namespace
}  // namespace kite
