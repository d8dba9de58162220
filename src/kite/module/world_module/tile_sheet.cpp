/*
 * Builds the pop-up for a map object and the chat text that refers to a tile. TileSheet::doLoad
 * sets the title, loads the dialog and asks the server, and doRefresh puts together the head, the
 * facts and the buttons that the subclass supplies. WildInfoModule is the sheet that takes its
 * facts from the map kinds and refreshes when map objects or bookmarks change. CorpsMineNameModule
 * is a separate name box for a mine and does not use the sheet.
 */
#include "kite/module/world_module/tile_sheet.h"

#include "engine/sprite.h"
#include "kite/event/chat/share.h"
#include "kite/game/answers.h"
#include "kite/kit/screen/name_box.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/share_chooser.h"
#include "kite/module/world_module/bookmarks.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/chat/markup.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

NodeRef headOf(const MapObject& object) {
  constexpr Size room{200, 130};
  auto words =
      column({.gap = 6, .across = Align::Start},
             {make<Label>(object.name, look::bodyText(24)),
              make<Label>(getLang("common_role_level", object.lv), look::bodyText(19, COLOR_5)),
              make<Label>(whereText(object.pos, object.sceneId), look::quietText())});
  return row({.gap = 16}, {look::inset({.width = room.width + 16, .height = room.height + 12},
                                       {placePicture(object, room)}),
                           grow(words)});
}

class WildInfoModule final : public TileSheet {
  MapObject object() const override {
    const auto& given = loadData<WildInfoMod>().info;
    // The map may know newer data than the sheet was opened with. It counts only while the same id
    // is on the tile; if another object has taken the place, the sheet stays with the one it was
    // given.
    const auto now = the<WorldManager>().view.objectAt(given.pos, given.sceneId);
    return now && now->id == given.id ? *now : given;
  }
  void registerAll() override {
    refreshOn<EventName::MAP_OBJECTS_CHANGE>();
    refreshOnBookmarks(*this);
  }
  void askServer() override {
    // Only the base of a player needs this request; the other kinds ask for nothing.
    if (const auto base = object(); base.type == GameDef::TROOP_PLAYER) {
      the<WorldManager>().view.reqMapPlayerSamePlaceReq(base.pos, base.id,
                                                        toServerSceneId(base.sceneId));
    }
  }
  Nodes facts() override {
    // A kind without a facts function gets a sheet with just its head and buttons.
    const auto& tell = mapKind(object().type).facts;
    return tell ? tell(object()) : Nodes{};
  }
  Nodes buttons() override { return links(); }
};
const ModuleRow<WildInfoModule, WildInfoMod> wildInfo{{.onLayer = ALERT_LAYER}};

class CorpsMineNameModule final : public NameBox {
  void registerAll() override { closeOn<CorpsMineNameRsp>("world_mine_renamed"); }
  NameQuestion question() override {
    const auto pos = loadData<CorpsMineNameMod>().pos;
    return {.title = getLang("world_rename_mine"),
            .prompt = getLang("world_rename_mine_prompt"),
            .name = the<WorldManager>().joint.getTeamMineName("", pos).first,
            .longest = longestMineName,
            .send = [pos](auto& name) { the<WorldManager>().joint.reqRenameCorpsMine(pos, name); }};
  }
};
const ModuleRow<CorpsMineNameModule, CorpsMineNameMod> mineName{{.onLayer = ALERT_LAYER}};

}  // namespace

Nodes TileSheet::links() {
  const auto shown = object();
  const bool isAtHome = shown.sceneId == WORLD_SCENE;
  // Tiles of scenes other than these two can be neither shared nor bookmarked.
  if (!isAtHome && shown.sceneId != KUAF_SCENE) return {};
  const SharedTile tile{shown.pos, shown.name, shown.lv, 0, shown.sceneId};
  const Share share{
      .send =
          [span = tileSpan(tile)](ShareTo channel) {
            return answerTo(EventName::SHARE{.channel = int(channel), .message = span}).sent;
          },
      .isAcrossServers = !isAtHome};
  const auto choose = [this, share] { showShareChooser(*this, share); };
  // A button that does not apply becomes a null entry. The bookmark is for the world map only.
  return {isAtHome ? bookmarkButton(shown) : nullptr,
          canShare(share) ? wideButton("world_share", choose, look::ButtonKind::Blue) : nullptr};
}

std::string TileSheet::title() const { return getLang("world_tile_title"); }

NodeRef TileSheet::head() { return headOf(object()); }

void TileSheet::doLoad() {
  // The title is read once here; a refresh does not renew it.
  setTitle(title());
  DialogModule::doLoad();
  askServer();
  the<Answers>().forgetAskedNow();
}

void TileSheet::doRefresh() {
  // Every refresh makes all nodes anew and only _room stays, so a subclass must not hold on to a
  // node from facts() or buttons().
  auto parts = facts();
  parts.insert(parts.begin(), head());
  parts.push_back(row({.gap = 16}, buttons()));
  _room->removeChildren();
  _room->add(sheet(std::move(parts)));
}

std::string tileSpan(const SharedTile& tile) {
  // A tile on the world map leaves its scene empty; for another map the scene id is written out.
  return markupSpan('t', {tile.pos, tile.name, tile.lv, tile.color,
                          tile.sceneId == WORLD_SCENE ? "" : std::to_string(tile.sceneId)});
}

}  // namespace kite
