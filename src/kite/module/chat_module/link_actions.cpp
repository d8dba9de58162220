// Taps on spans that lead somewhere: players, windows, places, reports and web addresses.
#include "engine/browser.h"
#include "kite/event/chat/chat.h"
#include "kite/event/corps/war.h"
#include "kite/event/world/scene.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/player_card.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/recorder_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/war/top_war_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/circle/posts.h"
#include "kite/message/corps/war.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/chat/report_link.h"
#include "kite/rule/corps/war.h"
#include "kite/rule/role/ids.h"
#include "kite/rule/world/tile_map.h"

namespace kite {
namespace {

using Link = const ChatLink&;

// Does nothing for an id that is not a player's. The player's own name, a context with lookReq, or
// a closed chat window leads straight to the player's card; otherwise an event asks for the menu.
void tapPlayer(Link link) {
  const auto id = link.id(1);
  if (!isPlayerId(id)) return;
  const auto& context = link.context;
  // Only the chat window has the menu about a player.
  if (id == the<RoleManager>().getRoleId() || context.lookReq || !isOpen<ChatMod>())
    return lookAtPlayer(id);
  // Used only if the context names no head type itself: a map id of 1 or more marks a message from
  // another server.
  const bool isAcrossServers = context.chatData && context.chatData->mapId >= 1;
  dispatchEvent(EventName::CLICK_SOMEBODY_HEAD{
      id, link.text(2),
      context.headType.value_or(isAcrossServers ? ChatShowType::CrossServer : ChatShowType::Chat)});
}

// Field 2 is itself a list whose first value is the module and whose third is the sub-index. With
// index 3, "12|0|7" opens module 12 at index 3 and sub-index 7. Module 0 opens nothing.
void openModule(Link link, std::int32_t index) {
  const auto target = link.list(2, '|');
  if (target.value(1) == 0) return;
  go({.module = target.value(1), .loadData = {{"index", index}, {"subIndex", target.id(3)}}});
}

void openCorpsWar(Link link, std::int32_t war) {
  if (!the<RoleManager>().isInGroup()) return showTip("teamBattle_1085");
  open(TeamBattleMod{war, linkIndex(link)}, Reopen::Yes);
}

// An index of 0 is ignored, while an activity that the manager does not know gets a tip instead of
// an empty window.
void openActivityLink(Link link) {
  const auto id = linkIndex(link, 0);
  if (id == 0) return;
  if (!the<ActivityManager>().getActIconInfo(id)) return showTip("common_10054");
  openModule(link, id);
}

// The number of fields tells the layout. With 3 or 4 the tile is field 3 and the scene field 4;
// with 5 or 6 they are fields 1 and 5; with 7 they are the tile in field 1 and the battle in field
// 7. So a link of four fields with 1200 third and nothing fourth leads to tile 1200 of
// WORLD_SCENE.
void tapPosition(Link link) {
  if (link.size() < 3 || link.size() > 7) return;
  if (link.size() == 7) {  // on the map of a battle
    const auto pos = link.value(1), battle = link.value(7);
    if (mapOf(battle) == PeakWarMap && tileMap(battle).contains(pos))
      the<TopWarManager>().visit(battle, WorldUtil::numToTile(pos));
    return;
  }
  const bool isShort = link.size() <= 4;
  const auto pos = link.value(isShort ? 3 : 1);
  const auto scene = link.text(isShort ? 4 : 5).empty() ? WORLD_SCENE : link.value(isShort ? 4 : 5);
  // The scene's range is tested before its map is looked up. Unknown scenes and tiles off the map
  // are ignored without a tip.
  if (scene >= WORLD_SCENE && scene <= DFDJ_SCENE && tileMap(toServerSceneId(scene)).contains(pos))
    visitTile(pos, scene);
}

void tapReport(char tag, Link link) {
  const auto report = reportLinkOf(tag, link);
  if (!report) return;
  // This sharer id stands for no player's mailbox, so the report is requested by a message without
  // ids.
  if (report->sharer == GameDef::DFDJ_ROLE_ID) {
    request(CircleReportTopBtlReportReq{});
  } else {
    the<MailManager>().reports.reqReportShareInfoReq(report->sharer, report->report);
  }
}

// In cross-server wars two other numbers may stand before that of the fight: "war_battle_fight".
void tapReplay(Link link) {
  // The fight is the last number, however many precede it: "7_3_1500" and "1500" both ask for
  // 1500. If the last part is not a number, nothing is requested.
  const auto numbers = link.list(1, '_');
  if (link.size() == 2 && numbers.number(numbers.size()))
    the<MailManager>().reports.reqFightReportReq(numbers.id(numbers.size()));
}

// Tag 'l' has one general row and further rows for single indexes that need other handling. That
// for 89 takes its index from field 3, or 1 if field 3 is no number.
const ChatLinkRow rows[] = {
    {'p', tapPlayer},
    {'l', [](Link link) { openModule(link, linkIndex(link)); }},
    {'l', 89, [](Link link) { openModule(link, link.number(3) ? link.value(3) : 1); }},
    {'l', 111, [](Link link) { openCorpsWar(link, LocalWar); }},
    {'l', 112, [](Link link) { openCorpsWar(link, CrossServerWar); }},
    {'l', 149, openActivityLink},
    {'l', WORLD_SCENE, [](Link) { go({.scene = WORLD_SCENE}); }},
    {'t', tapPosition},
    {'z', [](Link link) { tapReport('z', link); }},
    {'f', tapReplay},
    {'x', [](Link link) { tapReport('x', link); }},
    {'u', [](Link link) { engine::openUrl(link.text(2)); }},
    {'v', [](Link link) { the<RecorderManager>().playRecord(link.id(1)); }},
};

}  // namespace
}  // namespace kite
