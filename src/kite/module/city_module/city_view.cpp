/*
 * Answers what the screens ask about one city and builds the parts that show it. CityView stores
 * only references to table rows; the server's records are looked up anew at each call, so its
 * answers can change between two calls. Most questions of ownership start from holder(), and
 * side() then decides the colors, which differ from the holder's for allies in the capital's
 * siege. The free functions below it make the grids, bars and clocks that go around a city.
 */
#include "kite/module/city_module/city_view.h"

#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/manager/city/city_expand_manager.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/war/capital_war.h"
#include "look/festive/banner.h"
#include "look/scenery/world.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"
#include "sdk/sdk_manager.h"

namespace kite {

using namespace engine;

// CityView keeps the returned reference, so an unknown id needs a row that lasts: the static one.
// Both branches of the return are const lvalues of one type, so no temporary copy is made.
static const ChengShiCfg& cityRow(std::int32_t cityId) {
  static const ChengShiCfg nameless;
  const auto* city = config<ChengShiCfg>().find(cityId);
  return city ? *city : nameless;
}

CityView::CityView(std::int32_t cityId) : cfg(cityRow(cityId)), row(getCityShuXingCfg(cityId)) {}

int CityView::sceneId() const { return toClientSceneId(cfg.kuafu); }

std::string CityView::name() const { return exists() ? getLang(cfg.name) : ""; }

std::string CityView::nameAndLevel() const {
  return name() + "  " + getLang("codeWord_132", cfg.lvl);
}

MapObject CityView::object() const {
  return {pos(), sceneId(), GameDef::TROOP_CITY, cfg.id, name(), cfg.lvl};
}

// Null until the server has sent this tile, so test the result before using it.
const MapCityInfo* CityView::tile() const {
  return the<WorldManager>().view.getCityInfoByPos(pos(), sceneId());
}

// A zlCorpsId other than 0 goes before the corps that holds the tile. Unlike holder(), this
// doesn't fall back on other records: without a tile the answer is anybody.
std::int64_t CityView::insideId() const {
  if (!tile()) return anybody;
  return tile()->zlCorpsId != 0 ? tile()->zlCorpsId : tile()->corpsId;
}

// The first record that exists decides, in the order tile, state, war status. A tile with corps 0
// therefore means that nobody holds the city, and the later records are not asked.
CityView::Holder CityView::holder() const {
  if (const auto* known = tile())
    return heldBy(known->corpsId, getCrsName(known->corpsSrvName, known->corpsName));
  if (const auto* known = state())
    return {known->corpsId, getCrsName(known->corpsSrvName, known->corpsName)};
  // With no record at all the holder has id 0, the same as a city that belongs to nobody.
  const auto* known = cityWar().getCityStatusInfoByCityId(cfg.id);
  return known ? heldBy(known->corpsId, known->corpsName) : Holder{};
}

CityView::Holder CityView::heldBy(std::int64_t corpsId, std::string name) const {
  if (corpsId == besiegersId && isBesieged()) name = getLang("city_attackers");
  return {corpsId, std::move(name)};
}

// Corps 0 gets a fixed text here, and heldBy() below returns that text without its caption.
std::string CityView::holderName() const {
  return holder().corpsId != 0 ? holder().name : getLang("cityBattle_1156");
}

std::string CityView::heldBy() const {
  return holder().corpsId != 0 ? getLang("cityWarMap_4", holderName()) : holderName();
}

bool CityView::isOurs() const {
  // The test against 0 comes first because a player without a corps has id 0 too, and would
  // otherwise own each free city.
  return holder().corpsId != 0 && holder().corpsId == role().junTuanId;
}

bool CityView::isIn(const MapCityInfoNotify& push) const {
  // The push carries the map number of the table, so it is compared with cfg.kuafu and not with
  // sceneId(). Positions count only within the same map.
  return push.mapId == cfg.kuafu && std::ranges::count(push.infoList, pos(), &MapCityInfo::pos) > 0;
}

bool CityView::isBesieged() const {
  return cfg.kuafu == 0 && cfg.jibie == capitalGrade &&
         answerTo<EventName::CAPITAL_WAR_FACTS>().isRunning;
}

// Only the besiegers' id is ever exchanged, and only during the siege. If corps 5 defends, a
// player of corps 9 gets 9 for a city held by the besiegers and sees it as his own; a player of
// corps 5, or of none, gets the besiegers' id back.
std::int64_t CityView::sideOf(std::int64_t corpsId) const {
  const auto own = role().junTuanId;
  const bool isAlly = corpsId == besiegersId && isBesieged() && own != 0 &&
                      own != answerTo<EventName::CAPITAL_WAR_FACTS>().defenderId;
  return isAlly ? own : corpsId;
}

bool CityView::isWarOn() const { return cityWar().checkIsInCityWar(cfg.kuafu) || isBesieged(); }

// A factory city is described by its own row, the other cities by their leix or by the bonus of
// the branch.
std::string CityView::benefit() const {
  if (isFactory()) return row ? getLang(row->desc) : "";
  if (cfg.leix == 1) return getLang("cityBattle_1153");
  return getLang("city_branch_bonus", propertyText(branchProperties(cfg)),
                 getLang("team_1344", branchSpeed(cfg)));
}

look::Art CityView::art() const { return cityArt(cfg, side()); }

NodeRef CityView::picture(Size room) const {
  auto sprite = make<Sprite>(art().picture);
  const Size size = sprite->size();
  // The 1 keeps a small picture from being enlarged, and the smaller ratio keeps its proportions.
  // A picture of 200 by 100 in a room of 100 by 100 is scaled by 0.5 to 100 by 50.
  const float scale = std::min({1.0f, room.width / size.width, room.height / size.height});
  sprite->setSize({size.width * scale, size.height * scale});
  return stack({.width = room.width, .height = room.height}, {sprite});
}

NodeRef CityView::view(Size size) const {
  // Nobody's city is tested first, since a player without a corps would match side 0 as his own.
  const char* recipe = side() == 0                  ? "frost peaks"
                       : side() == role().junTuanId ? "ocean peaks"
                                                    : "ember peaks";
  return stack({.width = size.width, .height = size.height},
               {make<Sprite>(look::festive::poster(look::festive::recipeOf(recipe, 2), size)),
                picture({size.width - 16, size.height - 16})});
}

NodeRef CityView::badge() const {
  constexpr float side = 60;
  // A lower grade number gives a higher frame quality: grade 1 becomes 6, and grade 4 becomes 3. A
  // branch city has no row, so it takes jibie and an empty label.
  const int quality = 7 - (row ? row->tubiao : cfg.jibie);
  return stack({.width = side, .height = side},
               {make<look::Plate>(look::picture::itemFrame(quality, side)),
                make<Label>(row ? row->type : "", look::outlinedText(26))});
}

void CityView::goTo() const { visitTile(pos(), sceneId()); }

// output() reads the level of this building, so ask here first if the tax is to be counted.
void CityView::askTaxOffice() const {
  if (hasFacility(cfg, FacilityTax)) cityExpand().reqCityEpBuildInfoReq(cfg.id);
}

std::vector<ItemCount> CityView::output() const {
  // While checkIsInCityWar() holds, the tax office counts as level 0, whatever its real level.
  const bool isTaxed = !cityWar().checkIsInCityWar();
  return cityOutput(cfg, isTaxed ? cityExpand().getEpBuildLevel(cfg.id, FacilityTax) : 0);
}

// The colors of a city that belongs to nobody, to the player's corps, or to another one.
static look::QualityColors colorsOf(std::int64_t corpsId) {
  return look::qualityColors(corpsId == 0 ? 1 : corpsId == role().junTuanId ? 3 : 6);
}

Color holderColor(std::int64_t corpsId) { return colorsOf(corpsId).light; }

look::Art cityArt(const ChengShiCfg& city, std::int64_t corpsId) {
  // Brings showonmap to one of three picture indexes: 1 gives 0 and 3 gives 2, while 0 and 5 are
  // held at 0 and 2.
  return look::worldCity(colorsOf(corpsId).mid, std::clamp(city.showonmap - 1, 0, 2));
}

int waitingTax() { return the<TeamManager>().checkCityWarRed(TeamManager::Quiet::Yes); }

bool isReviewServer() { return the<sdk::SDKManager>().isIosReviewServer(); }

NodeRef amountGrid(const std::vector<ItemCount>& items, AmountStyle style) {
  // The last line is filled up with empty nodes: four items make six cells, so the lone amount
  // keeps the width of a column. No items give null instead of an empty grid.
  constexpr std::size_t columns = 3;
  Nodes cells;
  for (const auto& [id, count] : items) {
    auto amount =
        make<Label>(formatNumber(double(count)) + style.suffix, look::bodyText(17, style.color));
    cells.push_back(
        look::inset({.padding = {6, 3}, .across = Align::Fill},
                    {row({.gap = 6, .along = Align::Start}, {itemIcon({id}, 32), amount})}));
  }
  while (cells.size() % columns != 0) cells.push_back(make<Node>());
  return cells.empty() ? nullptr : inColumns(std::move(cells), columns);
}

NodeRef captionedBar(const char* captionKey, NodeRef bar) {
  return row({.gap = 10}, {make<Label>(getLang(captionKey), look::quietText()), grow(bar)});
}

NodeRef prosperityBar(std::int64_t now, std::int64_t most, look::BarKind kind) {
  return captionedBar("cityBattle_1095", look::bar({.kind = kind}, double(now), double(most),
                                                   grouped(now) + " / " + grouped(most)));
}

NodeRef warClock(std::int32_t mapId) {
  const auto& war = cityWar().getWarState(mapId);
  // The key and the target time must come from the same state: a running war counts down to its
  // end, otherwise the clock runs to the next start. The key is captured by value, as the clock
  // calls the lambda after this function has returned.
  const char* key = war.isRunning ? "city_war_ends" : "city_war_starts";
  auto clock = countdownTo(double(war.isRunning ? war.until : war.from),
                           [key](double left) { return getLang(key, formatTime(left)); });
  clock->setStyle(look::outlinedText(19, war.isRunning ? look::palette::amber : COLOR_1));
  return clock;
}

// Below the bar stands one of three things: the note for the last level, a running countdown, or
// the full time that the next level takes. If the announced time has passed and nobody holds the
// city, time stays null and the bar stands alone.
NodeRef capacityView(const CityView& city, const CityScoutRsp& report) {
  const auto level = report.channengLv, most = city.cfg.maxlevel;
  const auto toNext = [](double left) { return getLang("team_1338", formatTime(left)); };
  const auto* next = config<GcChanNengCfg>().find(level + 1);
  NodeRef time;
  // A missing table row counts as the last level too, which also makes next->upgrade valid further
  // down.
  if (level >= most || !next) {
    time = note(getLang("team_1337"));
  } else if (double(report.nextCNLvTime) > getServerTime()) {
    // The extra second puts the new scouting after the moment of the level-up. The callback keeps
    // only the id and makes a fresh CityView, because the one passed in may be gone by then.
    time = row({countdownTo(double(report.nextCNLvTime) + 1, toNext,
                            [id = city.cfg.id] { cityWar().reqCityScoutReq(CityView(id).cfg); })});
  } else if (city.holder().corpsId != 0) {  // it grows only in the hands of a corps
    time = note(toNext(double(next->upgrade)));
  }
  auto bar = look::bar({.kind = look::BarKind::Yellow}, level, most,
                       getLang("codeWord_132", level) + " / " + std::to_string(most));
  return column({.gap = 6, .across = Align::Fill}, {captionedBar("cityBattle_1094", bar), time});
}

NodeRef plainLabel(const std::string& text, TextStyle style, float width) {
  return make<Label>(text, look::fitted(text, style, width));
}

Ref<look::Button> smallButton(const char* key, std::function<void()> pressed,
                              look::ButtonKind kind) {
  return look::button(getLang(key), std::move(pressed), {.kind = kind, .width = 116});
}

NodeRef cityBar(Nodes buttons) {
  // Callers may pass null for a button that doesn't apply. These go first, so that grow() gets
  // real nodes only and a bar without buttons becomes null.
  std::erase(buttons, nullptr);
  for (auto& button : buttons) grow(button);
  return buttons.empty() ? nullptr : look::bottomBar(std::move(buttons));
}

std::string cityHelp(std::int32_t key) {
  const auto* help = config<BangZhuXinXiCfg>().find(key);
  return help ? help->bangzhu : "";
}

}  // namespace kite
