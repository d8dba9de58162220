/*
 * Builds the bookmark window, a map of all marks above a list of them, and the button with which
 * other views mark or unmark a place. The marks are read from FriendsManager whenever something is
 * drawn, and none are kept here. Buttons merely send requests; the picture changes when one of the
 * three answers named in refreshOnBookmarks() arrives.
 */
#include "kite/module/world_module/bookmarks.h"

#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/jump.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/world_module/land_view.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"

namespace kite {
namespace {

using namespace engine;

// What stands there now, if it is in view or always there; else as it was when it was marked.
MapObject placeOf(const PositionBookmark& mark) {
  // Type and id must both match, since something else may stand on that tile by now. Otherwise the
  // object is put together from the bookmark, which brings no level.
  const auto now = the<WorldManager>().view.objectAt(mark.pos, WORLD_SCENE);
  return now && now->type == mark.type && now->id == mark.id
             ? *now
             : MapObject{mark.pos, WORLD_SCENE, mark.type, mark.id, mark.name};
}

NodeRef bookmarkRow(const PositionBookmark& mark) {
  // Takes the position by value, because the row outlives the mark it was made from.
  auto remove = look::roundButton(
      "trash-can", [pos = mark.pos] { the<FriendsManager>().reqFriendsDeleteCollectReq(pos); },
      look::ButtonKind::Red, 44);
  const auto place = placeOf(mark);
  auto title = mark.name.empty() ? getLang("world_empty") : subColorStr(mark.name);
  if (place.lv > 0) title += " " + getLang("codeWord_132", place.lv);
  return infoRow({.left = stack({.width = 100}, {placePicture(place, {100, 78})}),
                  .title = std::move(title),
                  .text = whereText(mark.pos),
                  .right = row({.gap = 10}, {remove, goButton(mark.pos)})});
}

void askToRemoveAll() {
  ask({.name = "CollectedModule:removeAll", .text = getLang("world_unmark_all_ask"), .yes = [] {
         the<FriendsManager>().reqFriendsDeleteAllCollect();
       }});
}

NodeRef header() {
  const auto all = the<FriendsManager>().getCollectInfo();
  std::vector<LandMark> marks;
  for (const auto& mark : all) marks.push_back({mark.pos, "position-marker", look::palette::cyan});
  auto map = landView(WORLD_SCENE, std::move(marks));
  // Without marks the map stands alone, with no count and no button to remove them.
  if (all.empty()) return map;
  auto hint = look::quietText(16);
  hint.width = 420;
  return column(
      {.across = Align::Fill},
      {map,
       row({.gap = 12, .padding = {18, 12, 14, 0}, .width = 640},
           {grow(column({.gap = 2, .across = Align::Start},
                        {make<Label>(getLang("world_bookmark_count", all.size()), look::bodyText()),
                         make<Label>(getLang("world_bookmark_hint"), hint)})),
            wideButton("world_unmark_all", askToRemoveAll, look::ButtonKind::Red, 170)})});
}

// The list is passed as a function, so a refresh reads the current marks instead of those from the
// time the window was defined.
const auto bookmarks = dataWindow<CollectedMod>(
    {.title = "world_bookmarks",
     .tabs = {{"world_bookmarks",
               listPage([] { return the<FriendsManager>().getCollectInfo(); }, bookmarkRow,
                        "world_no_bookmarks", {.gap = 8, .padding = 14}, header)}},
     .refreshOn = refreshOnBookmarks});

}  // namespace

NodeRef bookmarkButton(const MapObject& object) {
  const auto pos = object.pos, type = object.type;
  // Whether the place is marked is decided when the button is made, so the button has to be made
  // anew after an answer.
  if (the<FriendsManager>().getCollectPosInfo(pos)) {
    return wideButton(
        "world_unmark", [pos] { the<FriendsManager>().reqFriendsDeleteCollectReq(pos); },
        look::ButtonKind::Blue);
  }
  return wideButton("world_mark",
                    [=] { the<FriendsManager>().reqFriendsCollectReq(pos, 0, type); });
}

// A view that shows bookmarkButton() needs this call, or the button keeps its old meaning after a
// tap.
void refreshOnBookmarks(View& view) {
  view.refreshOn<FriendsCollectRsp, FriendsDeleteCollectRsp, FriendsDeleteAllCollectRsp>();
}

}  // namespace kite
