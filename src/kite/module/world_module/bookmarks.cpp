#include "kite/module/world_module/bookmarks.h"

#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/jump.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"

namespace kite {
namespace {

using namespace engine;

NodeRef bookmarkRow(const PositionBookmark& mark) {
  auto remove = look::roundButton(
      "trash-can", [pos = mark.pos] { the<FriendsManager>().reqFriendsDeleteCollectReq(pos); },
      look::ButtonKind::Red, 44);
  return infoRow(
      {.left = brassIcon(mark.type == GameDef::TROOP_PLAYER ? "capitol" : "position-marker", 56),
       .title = mark.name.empty() ? getLang("world_empty") : subColorStr(mark.name),
       .text = whereText(mark.pos),
       .right = row({.gap = 10}, {remove, goButton(mark.pos)})});
}

void askToRemoveAll() {
  ask({.name = "CollectedModule:removeAll", .text = getLang("world_unmark_all_ask"), .yes = [] {
         the<FriendsManager>().reqFriendsDeleteAllCollect();
       }});
}

NodeRef header() {
  const auto count = the<FriendsManager>().getCollectInfo().size();
  if (count == 0) return nullptr;
  return row({.gap = 12, .padding = {18, 12, 14, 0}, .width = 640},
             {grow(make<Label>(getLang("world_bookmark_count", count), look::quietText(18))),
              wideButton("world_unmark_all", askToRemoveAll, look::ButtonKind::Red, 170)});
}

const auto bookmarks = dataWindow<CollectedMod>(
    {.title = "world_bookmarks",
     .tabs = {{"world_bookmarks",
               listPage([] { return the<FriendsManager>().getCollectInfo(); }, bookmarkRow,
                        "world_no_bookmarks", {.gap = 8, .padding = 14}, header)}},
     .refreshOn = refreshOnBookmarks});

}  // namespace

NodeRef bookmarkButton(const MapObject& object) {
  const auto pos = object.pos, type = object.type;
  if (the<FriendsManager>().getCollectPosInfo(pos)) {
    return wideButton(
        "world_unmark", [pos] { the<FriendsManager>().reqFriendsDeleteCollectReq(pos); },
        look::ButtonKind::Blue);
  }
  return wideButton("world_mark",
                    [=] { the<FriendsManager>().reqFriendsCollectReq(pos, 0, type); });
}

void refreshOnBookmarks(View& view) {
  view.refreshOn<FriendsCollectRsp, FriendsDeleteCollectRsp, FriendsDeleteAllCollectRsp>();
}

}  // namespace kite
