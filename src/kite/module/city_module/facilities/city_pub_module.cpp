/*
 * Lets the player choose a pub, sit down in it or leave, and see what sitting earns. The chat
 * button opens the chooser, which leads to the pub's window; that window requests its data on
 * loading and redraws when answers or notifications arrive. A tap on a free seat selects it and
 * puts a button below it, and the button sends the request. The response clears the selection. The
 * functions that name an obstacle return an empty string when there is none, and the buttons are
 * built around them.
 */
#include "engine/sprite.h"
#include "kite/event/chat/chat.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/player_card.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/city/city_expand_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/base_window.h"
#include "kite/module/chat_module/chat_entries.h"
#include "kite/module/city_module/city_view.h"
#include "kite/module/data_window.h"
#include "kite/module/dialog_module.h"
#include "kite/module/sheet_window.h"
#include "kite/module/world_module/map_checks.h"
#include "kite/rule/commander/breakthrough.h"
#include "look/festive/banner.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// The pubs: choosing one, taking a seat, and what a seat brings.
namespace kite {
namespace {

using namespace engine;

enum SeatAction : std::int32_t { Sit, Leave };

// The bar that the guests of one row sit at; their names stand on its front.
PictureRef counter() {
  constexpr Size size{612, 50};
  return painted("pub/counter", size, [](Canvas& canvas) {
    const auto wood = [](std::uint32_t code) { return Color::hex(code); };
    // The parts are painted from back to front. The front starts at height 8, the top board covers
    // 2 to 10 and so hides the front's upper edge, and the brass line goes on last.
    canvas.rect({0, 8, size.width, size.height - 8},
                look::vertical(8, size.height, {wood(0x5A3418), wood(0x2E1A0C)}));
    // The seams fall at 51, 153, 255, 357, 459 and 561, which is half a board in from either end:
    // 612 is six times 102.
    for (float seam = 51; seam < size.width; seam += 102)
      canvas.rect({seam, 12, 2, size.height - 12}, look::palette::abyss.fade(0.45));
    canvas.rect({0, 2, size.width, 8}, look::vertical(2, 10, {wood(0xC98F52), wood(0x8A5728)}));
    canvas.rect({0, 0, size.width, 2}, look::palette::brass3);
  });
}

// City 1234 would look for "cityExpand_1234". Without a text under that key the general name of a
// pub is used, so a new city needs no entry of its own.
std::string pubName(std::int32_t cityId) {
  const auto key = "cityExpand_" + std::to_string(cityId);
  return getLang(findLang(key).empty() ? "cityExpand_12" : key);
}

// Why nobody can visit the pub now; nothing if it is open.
std::string whyClosed(std::int32_t cityId) {
  if (cityWar().checkIsInCityWar()) return "cityExpand_25";
  const auto* pub = cityExpand().getThreePubInfo(cityId);
  if (!pub || pub->lv <= 0) return "cityExpand_23";
  // A team id of 0 counts as closed even if the pub has been built.
  return cityExpand().getPubTeamId(cityId) == 0 ? "cityExpand_32" : "";
}

NodeRef pubChoices(const CityPubSelectMod&) {
  Nodes rows;
  for (const auto id : pubCityIds) {
    const auto* pub = cityExpand().getThreePubInfo(id);
    // The reason is passed as a function and not as a finished text, because a war can begin or a
    // level can change while the chooser is open.
    auto enter = pressUnless([id] { return whyClosed(id); },
                             smallButton("city_pub_enter", {}, look::ButtonKind::Yellow),
                             [id] {
                               open(CityPubMod{id});
                               closeModule<CityPubSelectMod>();
                             });
    rows.push_back(infoRow(
        {.left = look::item(pub ? pub->lv + 1 : 1, "beer-stein"),
         .title = pubName(id) + (pub ? "  " + getLang("codeWord_132", pub->lv) : ""),
         .text = CityView(id).name() + (pub ? "   " + getLang("city_pub_guests", pub->curVal) : ""),
         .right = enter}));
  }
  return sheet(std::move(rows));
}
// The list is requested on opening, and its response is one of the two messages that fill the rows
// again.
const auto chooser =
    sheetWindow<CityPubSelectMod>({.title = "cityExpand_20",
                                   .content = pubChoices,
                                   .refreshOn = messages<CityEpPubListRsp, CityWarStateNotify>(),
                                   .opened = [](auto&) { cityExpand().reqCityEpPubListReq(); }});

void openChooser(const ChatTarget&) {
  if (cityWar().checkIsInCityWar()) return showTip("cityExpand_25");
  // A positive result is the number of days left to wait, and it goes into the tip.
  if (const auto days = CityExpandManager::checkPubOpenDay(); days > 0)
    return showTip("city_pub_opens", days);
  open(CityPubSelectMod{});
}
const ChatButtonEntry chatButton{
    {.name = "cityExpand_12", .icon = "beer-stein", .pressed = openChooser}};

// Why the player can't sit down in the pub; nothing if they can.
std::string whyNoSeat(std::int32_t cityId) {
  const auto& rules = cityEpCommon();
  if (cityWar().checkIsInCityWar()) return "cityExpand_25";
  if (!the<RoleManager>().isInGroup()) return "cityExpand_26";
  if (the<RoleManager>().getLevel() < rules.jiuguanlv)
    return getLang("cityExpand_27", rules.jiuguanlv);
  if (isAtTheTop(role())) return "error_21701";
  // The limit doesn't hold for a player who already sits in this pub, so they can change seats.
  // With a limit of 3 and 3 visits used, a guest of this pub may move, but one who sits elsewhere
  // or stands is refused.
  if (cityExpand().getSitPubCityId() != cityId && cityExpand().getPubTimes() >= rules.jiuguantime)
    return "cityExpand_11";
  return "";
}

Ref<look::Button> seatButton(const char* key, look::ButtonKind kind, std::function<void()> act) {
  return look::button(getLang(key), std::move(act), {.kind = kind, .height = 38, .width = 108});
}

class CityPubModule final : public BaseWindow {
  std::int32_t cityId() const { return loadData<CityPubMod>().cityId; }

  void registerAll() override {
    refreshOn<CityEpPubInfoRsp, CityEpPubMemberNotify, CityEpExpNotify, CityEpBaseInfoRsp,
              CityEpBuildInfoRsp, CityWarStateNotify>();
    // Sitting and leaving go out as the same request, so this response ends both and takes the
    // button away.
    on<CityEpJoinPubRsp>([this] { select(0); });
    on<CityEpPubKickOutNotify>([this] { close(); });
  }

  void doLoad() override {
    if (cityWar().checkIsInCityWar()) {
      showTip("cityExpand_25");
      // Leaves before the requests and the base class's loading, so a pub in wartime gets no
      // contents.
      return close();
    }
    setTitle(getLang("cityExpand_12"));
    cityExpand().reqCityEpBuildInfoReq(cityId());
    cityExpand().reqCityEpBaseInfoReq();
    cityExpand().reqCityEpPubInfoReq(cityId());
    // The last argument is 0 on loading and 1 on unloading. The two calls belong together: a new
    // way out of the window has to pass through doUnLoad.
    cityExpand().reqCityEpPubOpenStateReq(cityId(), 0);
    BaseWindow::doLoad();
  }

  void doUnLoad(Reopen reopen) override {
    cityExpand().reqCityEpPubOpenStateReq(cityId(), 1);
    BaseWindow::doUnLoad(reopen);
  }

  NodeRef initUI() override {
    const auto button = [](const char* key, std::function<void()> pressed) {
      return look::button(getLang(key), std::move(pressed), {.kind = look::ButtonKind::Blue});
    };
    // The upper part keeps its height and the list of events takes the rest and scrolls, which is
    // why they are two separate boxes.
    return grow(
        column({.across = Align::Fill},
               {_room, grow(make<Scroll>(_events)),
                cityBar({button("cityExpand_33", [this] { open(CityPubMenuMod{cityId()}); }),
                         button("cityExpand_35", [] { open(ChatMod{}); })})}));
  }

  void doRefresh() override {
    // Seats are drawn up to the number of the highest level, not the current one, so that players
    // see what upgrades add. Without a row there is no highest level, and the loop must not read
    // its id.
    const auto* highest = config<CityEpPubCfg>().last();
    Nodes seats, bars;
    int guests = 0;
    for (std::int32_t seat = 1; highest && seat <= pubSeats(CityView(cityId()).cfg, highest->id);
         ++seat) {
      seats.push_back(seatCell(seat));
      guests += cityExpand().getPubRoleInfo(cityId(), seat) != nullptr;
    }
    // Ten seats make three bars, with 4, 4 and 2 guests' places. The smaller of the two ends is
    // taken so that the last bar doesn't read past the list.
    constexpr std::size_t atOneBar = 4;
    for (std::size_t first = 0; first < seats.size(); first += atOneBar) {
      const Nodes some(seats.begin() + std::ptrdiff_t(first),
                       seats.begin() + std::ptrdiff_t(std::min(first + atOneBar, seats.size())));
      bars.push_back(stack({grow(column({.along = Align::End}, {make<Sprite>(counter())})),
                            inColumns(some, atOneBar)}));
    }
    // City id 0 means that the player sits in no pub: then the visits used and their limit are
    // shown, otherwise the rate of earning.
    const auto& earned = cityExpand().getRoleExpInfo();
    const auto state =
        cityExpand().getSitPubCityId() == 0
            ? getLang("city_pub_standing", cityExpand().getPubTimes(), cityEpCommon().jiuguantime)
            : getLang("city_pub_sitting", earned.speed);
    _room->removeChildren();
    _room->add(look::festive::banner(look::festive::recipeOf("ember rays beer-stein", cityId()),
                                     {640, 190}, {pubName(cityId()), getLang("cityExpand_18")}));
    _room->add(section(
        {row({.gap = 8}, {grow(richText(state + "\n" + getLang("city_pub_earned", earned.exp) +
                                        "   " + getLang("city_pub_guests", guests))),
                          helpButton("CityPubModule:onClickTips",
                                     getLang(cityEpCommon().pubtips, cityEpCommon().jiuguantime))}),
         column({.gap = 8, .across = Align::Fill}, std::move(bars)),
         look::sectionHead(getLang("cityExpand_36"))}));
    _events->removeChildren();
    for (const auto& event : cityExpand().getPubEvents()) {
      // The events use the numbers of SeatAction, so a change to that enum would also change how
      // they read.
      const auto text = getLang(event.id == Sit ? "city_pub_came" : "city_pub_left", event.content);
      _events->add(
          make<Label>(formatTimeToStr(double(event.time)) + "   " + text, look::quietText()));
    }
  }

  NodeRef seatCell(std::int32_t seat) {
    constexpr float side = 84;
    const auto id = cityId();
    const auto* guest = cityExpand().getPubRoleInfo(id, seat);
    const bool isOwn = guest && guest->roleId == the<RoleManager>().getRoleId();
    // A seat counts as locked when it is empty and lies beyond the current level's number. With 8
    // seats open, an empty seat 9 gets a padlock, but a guest found there is still drawn as a
    // guest.
    const bool isLocked =
        !guest && seat > pubSeats(CityView(id).cfg, cityExpand().getEpBuildLevel(id, FacilityPub));
    auto head =
        guest ? playerHead({.head = guest->head, .cap = guest->maoZi, .glasses = guest->yanJing},
                           side)
              : look::inset({.width = side, .height = side},
                            {brassIcon(isLocked ? "padlock" : "beer-stein", 46)});
    head->setName("seat" + std::to_string(seat));
    // Whom a tap is about is settled while drawing: another guest's id, or 0 for the player's own
    // seat and for one without a guest. That keeps the callback from holding the guest pointer,
    // whose record may be gone by then.
    onTap(*head, [=, this, other = guest && !isOwn ? guest->roleId : 0] {
      if (other != 0) return lookAtPlayer(other);
      // A second tap on the same seat clears the selection.
      isLocked ? showTip("cityExpand_24") : select(_selected == seat ? 0 : seat);
    });
    NodeRef below =
        plainLabel(guest ? guest->name : getLang(isLocked ? "cityExpand_28" : "cityExpand_15"),
                   look::bodyText(16, isOwn      ? COLOR_5
                                      : guest    ? COLOR_1
                                      : isLocked ? COLOR_6
                                                 : COLOR_2),
                   112);
    // The button replaces the name under the selected seat. If another guest has taken that seat
    // since it was selected, neither condition holds and the name stays.
    if (seat == _selected && isOwn)
      below = seatButton("cityExpand_17", look::ButtonKind::Red,
                         [=] { cityExpand().reqCityEpJoinPubReq(id, Leave, seat); });
    if (seat == _selected && !guest)
      below = pressUnless([id] { return whyNoSeat(id); },
                          seatButton("cityExpand_16", look::ButtonKind::Yellow, {}),
                          [=] { cityExpand().reqCityEpJoinPubReq(id, Sit, seat); });
    return column({.gap = 14, .along = Align::Start, .height = 136}, {head, below});
  }

  void select(std::int32_t seat) {
    _selected = seat;
    refresh();
  }

  // Seats are numbered from 1, so 0 is free to mean that none is selected.
  std::int32_t _selected = 0;
  const BoxRef _room = column({.across = Align::Fill}, {});
  const BoxRef _events = column({.gap = 6, .padding = {22, 0}, .across = Align::Fill}, {});
};
const ModuleRow<CityPubModule, CityPubMod> pub;

// Lists the experience rate of each level in the table, worked out for this city, so that the
// player can compare the current level with later ones.
NodeRef menuOf(const CityPubMenuMod& mod) {
  Nodes lines;
  for (const auto& level : config<CityEpPubCfg>()) {
    lines.push_back(
        attributeLine(getLang("common_role_level", level.id),
                      getLang("city_pub_rate", pubExperience(CityView(mod.cityId).cfg, level.id)),
                      "", "", "beer-stein"));
  }
  return sheet(std::move(lines));
}
const auto menu = sheetWindow<CityPubMenuMod>({.title = "cityExpand_33", .content = menuOf});

}  // namespace
}  // namespace kite
