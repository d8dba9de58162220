/*
 * Shows the home window of the player's corps and counts what waits in it for the main screen's
 * icon. The window has two parts with different lives: the head of emblem, figures and notice is
 * emptied and refilled on each refresh, while the grid of tiles is built once with the page. Badge
 * numbers on the tiles are renewed by a caller of their own, without a refresh. Tiles come from
 * corpsTiles, to which other windows' entries belong.
 */
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/screen/cover.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/activity/activity.h"
#include "kite/module/base_window.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/phone_height.h"
#include "kite/rule/activity/ids.h"
#include "look/festive/banner.h"
#include "look/widgets/badge.h"

namespace kite {
namespace {

using namespace engine;

// Works on a copy of the tiles. One without a shown function is kept, and the name settles the
// order between tiles with equal order values.
std::vector<CorpsTile> shownTiles() {
  auto tiles = corpsTiles();
  std::erase_if(tiles, [](auto& tile) { return tile.shown && !tile.shown(); });
  std::ranges::sort(tiles, {}, [](auto& tile) { return std::tie(tile.order, tile.name); });
  return tiles;
}

// A tile's own badge function wins over the Badges count kept under its module name, even when it
// returns 0.
int waitingIn(const CorpsTile& tile) {
  return tile.badge ? shownCount(tile.badge()) : the<Badges>().waitingIn(tile.moduleName);
}

int waitingInAll() {
  // The main icon asks for this count outside a corps too, where the tiles' functions would have
  // no corps data to count from.
  if (!the<RoleManager>().isInGroup()) return 0;
  int sum = 0;
  for (const auto& tile : shownTiles()) sum += waitingIn(tile);
  return sum;
}

NodeRef hall() {
  constexpr Size size{640, 344};
  const auto& corps = corpsRecord();
  const auto emblem = emblemOf(CorpsEmblems::getLogoIconId(), CorpsEmblems::getLogoBorderId());
  auto scene = make<Sprite>(look::emblemScene(emblem, size));
  auto name = make<Label>(corps.corpsName, look::fitted(corps.corpsName, look::titleText(29), 270));
  // Positions are measured from the bottom of the scene, so a distance from the top has to be
  // taken off its height.
  name->setPosition(size.width / 2, size.height - look::sashFromTop);
  scene->add(name);
  const auto figures =
      figureLine({{"team_level", std::to_string(team().getTeamLevel())},
                  {"team_members", outOf(corps.curMemberNum, memberLimit(team().getTeamLevel()))},
                  {"team_chief", corps.chiefName},
                  {"team_construction", grouped(corps.conTtl)}});
  return stack({scene, grow(column({.padding = {0, 8}, .along = Align::End, .across = Align::Fill},
                                   {figures}))});
}

NodeRef notice() {
  // The edit button stays null for members who aren't officials, as does the title below when the
  // store has none.
  NodeRef edit;
  if (TeamManager::isTeamOfficial()) {
    edit = look::roundButton("quill-ink", [] { open(TeamNoticeMod{}); });
    edit->setName("editNotice");
  }
  NodeRef title;
  if (const auto& store = team().store; !store.getCorpsTitle().empty()) {
    // The border id is also an item id, and that item's quality decides the colour of the title.
    const auto color = getQualityColor3b(itemThing(store.getTitleBorderID()).quality);
    title = look::pill({make<Label>(store.getCorpsTitle(), look::bodyText(17, color))});
  }
  const auto& contact = corpsRecord().weChat;
  return look::panel(
      {.gap = 4, .padding = {16, 10, 14, 14}, .across = Align::Fill},
      {row({.gap = 12, .height = 42},
           {grow(look::sectionHead(getLang("team_notice"))), title, edit}),
       typedText(corpsRecord().announceInner),
       contact.empty() ? nullptr
                       : make<Label>(getLang("team_contact_line", contact), look::quietText(16))},
      look::picture::PanelKind::Brackets);
}

// The question is tied to the corps it was asked about: the id is captured now and compared while
// it is open. A chief goes through askToDisband instead, with the same quitting request as the
// final step.
void askToLeave() {
  const auto leave = [] { team().reqCorpsQuitReq(role().junTuanId); };
  if (TeamManager::isChief()) return askToDisband(leave);
  ask({.name = "TeamModule:leave",
       .text = getLang("team_leave_ask"),
       .still = [id = role().junTuanId] { return TeamManager::checkIsSameTeam(id); },
       .yes = leave});
}

// The home of the player's corps: its emblem, its figures, its notice, and a tile for each window.
class TeamModule final : public BaseWindow {
  NodeRef initUI() override {
    setTitle(getLang("team_title"));
    const auto button = [](const char* key, const char* icon, look::ButtonKind kind,
                           std::function<void()> pressed) {
      return look::button(getLang(key), std::move(pressed),
                          {.kind = kind, .height = 52, .width = 196, .icon = icon, .textSize = 20});
    };
    using enum look::ButtonKind;
    // The head is still empty here, and doRefresh fills it later through the same box.
    auto page = column({.along = Align::Start, .across = Align::Fill}, {_head, tileGrid()});
    return column(
        {.across = Align::Fill},
        {grow(make<Scroll>(page)),
         look::bottomBar(
             {button("team_settings", "cog", Blue, [] { open(TeamSettingMod{}); }),
              button("team_emblem", "shield", Blue, [] { open(TeamEmblemMod{}); }),
              pressUnless(whyNoExit, button("team_leave", "exit-door", Red, {}), askToLeave)})});
  }

  NodeRef tileGrid() {
    constexpr float rows = 4, onUsualPhone = 112, highest = 164;
    // Four rows share the height that grownHeight gives for 4 * 112 = 448, up to 164 each. If it
    // gave 600, a tile would be 150 high; 700 would give 175, which is cut to 164.
    const float height = std::min(grownHeight(rows * onUsualPhone) / rows, highest);
    Nodes tiles;
    for (const auto& tile : shownTiles()) {
      auto badge = make<look::Badge>();
      // The badge is kept beside its tile so that showBadges can renew the number in place. Each
      // run of tileGrid adds to this list, so it must run once per window.
      _badges.emplace_back(tile, badge);
      auto picture = look::festive::wayEntry(look::festive::recipeOf(tile.picture, tile.order),
                                             {147, height}, getLang(tile.name));
      auto entry =
          stack({picture, grow(column({.along = Align::Start, .across = Align::End}, {badge}))});
      onTap(*entry, [name = tile.moduleName, tab = tile.tab] {
        // A tile that names no tab has 0 or less here and opens at index 1, while the news tile
        // with tab 3 opens at 3.
        openByName(name, {{"index", std::max(tab, 1)}});
      });
      tiles.push_back(entry);
    }
    return section({inColumns(std::move(tiles), 4)});
  }

  void doLoad() override {
    team().reqCorpsInfoReq();
    BaseWindow::doLoad();
    // This covers a gift that is already known when the window opens; the ActStateNotify handler
    // covers one announced later.
    addCaller("gift", [this] { offerGift(); }, 1, 0.5);
    addCaller("badges", [this] { showBadges(); }, 0, 0.25, 0);
  }

  void registerAll() override {
    refreshOn<CorpsInfoRsp, CorpsLvNotify, CorpsLvUpRsp, CorpsLvDonateRsp, CorpsSettingRsp,
              CorpsChangeNameRsp, CorpsSetWeChatRsp, CorpsActiveEmblemRsp, CorpsDemiseChiefRsp,
              PlayerAttrNotify>();
    // A new member's gift is announced a moment after this window has opened.
    on<ActStateNotify>([this](auto& push) {
      if (push.info.id == GameDef::ACTIVITY_JOINTEAM_ID) offerGift();
    });
  }

  void offerGift() {
    // Nothing is offered while another window lies on top, and this method doesn't remember the
    // skipped offer.
    if (!isCovered(getRoot())) team().joining.checkJoinTeamGift();
  }

  void doRefresh() override {
    // Without this, every refresh would add another hall and notice below the old ones. The box
    // itself stays, so the scroll and the tiles aren't rebuilt.
    _head->removeChildren();
    _head->add(hall());
    _head->add(column({.padding = {14, 4, 14, 0}, .across = Align::Fill}, {notice()}));
  }

  void showBadges() {
    for (const auto& [tile, badge] : _badges) badge->setNumber(waitingIn(tile));
  }

  const BoxRef _head = column({.across = Align::Fill}, {});
  std::vector<std::pair<CorpsTile, Ref<look::Badge>>> _badges;
};

const ModuleRow<TeamModule, TeamMod> table{{.number = 38}};
const MembersOnly<TeamMod> membersOnly;
const MainEntry<TeamMod> entry{
    {.name = "team_title", .icon = "allied-star", .order = 5, .badge = waitingInAll}};

}  // namespace
}  // namespace kite
