/*
 * Adds small views to activities whose effect lies mostly in other features, each tied to its
 * activity by a static ViewRow. They cover a sale card shared by two activities, the items found
 * in the campaign, goals titled with a battle, a sale that opens one kind of timer a day, and the
 * world level with its window. Each section builds its nodes from the Context it is given and
 * works independently of the others.
 */
#include "kite/event/activity/special.h"
#include "kite/event/armory/armory.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/activity_module/host.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/activity/task/ids.h"

// What the activities that change the rules of other features show beyond their notes.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

// One item is sold for less, such as in the safe workshop.
NodeRef partsSale(const Context& context, const Pack& pack) {
  // The card shows one item and one price, so a pack needs at least one entry in both lists;
  // front() is undefined on an empty one.
  const ItemCount goods = pack.goods.front();
  const Thing item = itemThing(goods.id);
  const auto name = colored(item.name, getQualityColor3b(item.quality));
  // A limit of 5 with 3 bought leaves 2, and more bought than the limit leaves 0 instead of a
  // negative number.
  const auto left = std::max<std::int64_t>(pack.limit - pack.bought, 0);
  // The style is taken by value, so setting the width affects this one text only. The 190 leave
  // room for the icon and the gaps beside it.
  const auto text = [&](std::string words, TextStyle style) {
    style.width = context.width - 190;
    return richText(words, style);
  };
  auto texts = column({.gap = 4, .across = Align::Start},
                      {text(getLang("activity_1090", name, left, pack.limit), look::bodyText(19)),
                       text(item.text, look::quietText(16)),
                       text(getLang("activity_1088", pack.limit), look::quietText(16))});
  const auto prices = getLang("activity_1089", grouped(pack.fullPrice),
                              colored(grouped(pack.price.front().count), COLOR_2));
  return framed({row({.gap = 14}, {itemIcon(goods, 92), grow(texts)}),
                 row({.gap = 10}, {grow(richText(prices, look::bodyText(18))),
                                   buyButton(context, offersOf(context.state), pack, 150)})});
}

const ViewRow partsEvolve(YYHD_PARTS_EVOLVE_ID, {.packRow = partsSale});
const ViewRow chipTasks(YYHD_CHIP_TASKS, {.packRow = partsSale});

// The siege action: the items that it hides in the campaign can be used here.

NodeRef findCard(std::int32_t itemId) {
  const Thing item = itemThing(itemId);
  // The bag is searched again at the tap, because the item may have been used up since the card
  // was drawn; then nothing happens.
  const auto open = [itemId] {
    auto& bag = the<BagManager>();
    if (const auto* entry = bag.getItemData(itemId)) bag.toUseItem(*entry);
  };
  auto use = look::button(getLang("bag_btn_useItem"), open, {.height = 48, .width = 124});
  // An item that the player does not own keeps its card, and the blocked button gives the reason.
  if (item.owned == 0) block(*use, getLang("activity_none_found"));
  use->setName("use" + std::to_string(itemId));
  TextStyle name = look::bodyText(17, getQualityColor3b(item.quality));
  name.width = 140;
  auto texts = column({.gap = 6, .across = Align::Start}, {make<Label>(item.name, name), use});
  return look::panel({.padding = 12}, {row({.gap = 12}, {itemIcon({itemId, item.owned}), texts})});
}

NodeRef finds(const Context& context) {
  Nodes cards;
  for (Cell item : context.state.cell("reward").entries()) cards.push_back(findCard(item.id()));
  return below({look::sectionHead(getLang("mail_1007")), inColumns(std::move(cards), 2)});
}

const ViewRow siegeAction(YYHD_SIEGE_ACTION, {.parts = {{"finds", finds}}});

// The march forward names the battle that its first goal asks for.
NodeRef marchGoal(const Context& context, const Goal& goal) {
  // The goal belongs to the caller and is const, so the title is changed in a copy. If no battle
  // has this id, the copy keeps the title it came with.
  Goal named = goal;
  if (const auto* battle = ChapterManager::getBattleCfg(std::int32_t(goal.tagValue)))
    named.title = getLang(goal.title, getLang(battle->name), battle->zhangjie_id);
  // Only the goal with key 1 gets the first heading; all others share the second.
  const char* heading = goal.key == 1 ? "activity_1197" : "activity_1198";
  return column({.gap = 6, .across = Align::Fill},
                {look::sectionHead(getLang(heading)), goalRow(context, named)});
}

const ViewRow marchForward(YYHD_MARCH_FORWARD, {.goalRow = marchGoal});

// The speed-up sale opens for another kind of timer every day.

struct SaleKind {
  const char *name, *icon;
  // An empty way is a valid entry: saleKindRow then calls openFactory, because the factory to open
  // is only known at the time of the tap.
  Way way;
};

void openFactory() {
  // An id of 0 means that there is no factory to go to, so the player gets a tip instead of a
  // window.
  const auto factory = the<BuildManager>().getWorkingArmoryId();
  factory != 0 ? open(ArmoryMod{.id = factory, .tabIndex = 2}) : showTip("common_not_open");
}

// The position carries meaning: the entry with number n takes its discount from the cell saleoff_n
// and opens on day n. Moving an entry or inserting one would shift both for all that follow. The
// list is built once, at the first call.
const std::vector<SaleKind>& saleKinds() {
  static const std::vector<SaleKind> kinds = {
      {"activity_1234", "microscope", {.module = 28}},
      {"worldBoss_1002", "flying-flag", {.module = 24, .values = {{"tabId", 2}}}},
      {"activity_1235", "battle-tank", {}},
      {"activity_1236", "toolbox", {.screen = "RepackMod", .values = {{"id", 104}}}},
      {"activity_1237", "crane", {.module = 30}},
      {"activity_1238", "gears", {.screen = "DiyMod"}}};
  return kinds;
}

NodeRef saleKindRow(const Context& context, int number) {
  // Numbers count from 1, while the list counts from 0.
  const SaleKind& kind = saleKinds()[std::size_t(number) - 1];
  const auto& state = context.state;
  const Cell off = state.row().at("saleoff_", number);
  // Days are counted from midnight of the starting day and not from the hour of the start. Number
  // 3 adds 2 * 86400 = 172800 seconds, so a sale that starts on Monday at 10:00 opens it on
  // Wednesday at 0:00.
  const double opens =
      double(getZeroTime(double(state.icon.time1)) + (number - 1) * std::int64_t(86400));
  const bool isOpen = getServerTime() >= opens;
  // The lower figure is divided by 100 here, so 1000 reads as 10, while the upper one goes through
  // percentText and closes the range.
  const auto range = std::to_string(off[1].number() / 100) + "-" + percentText(off[2].number());
  InfoRow row{.left = look::item(5, kind.icon),
              .title = colored(getLang(kind.name), COLOR_5),
              .text = getLang("activity_1242", range)};
  if (isOpen) {
    // The way is copied into the action, and an empty one counts as false, which leads to the
    // factory.
    auto go = look::button(getLang("bag_btn_goto"),
                           [way = kind.way] { way ? follow(way) : openFactory(); },
                           {.kind = look::ButtonKind::Blue, .width = 116});
    blockAfterPlay(*go, state.id());
    row.right = go;
    row.under = make<Label>(getLang("research_9"), look::bodyText(17, COLOR_2));
  } else {
    // When the countdown ends, the activity is requested again, so that the row can change from
    // the countdown to the button.
    auto left = countdownTo(
        opens, [](double seconds) { return getLang("activity_1239", formatTime(seconds)); },
        [] { the<ActivityManager>().reqActInfoReq(YYHD_YINLI_SHICHANG); });
    left->setStyle(look::quietText(17));
    row.under = left;
  }
  return infoRow(std::move(row));
}

NodeRef saleKindRows(const Context& context) {
  Nodes rows;
  // A kind without its cell is left out, but the others keep their numbers and with them their
  // opening days.
  for (int number = 1; number <= std::ssize(saleKinds()); ++number)
    if (context.state.row().at("saleoff_", number)) rows.push_back(saleKindRow(context, number));
  return below(std::move(rows));
}

const ViewRow speedUpSale(YYHD_YINLI_SHICHANG, {.parts = {{"kinds", saleKindRows}}});

// The world level.

NodeRef levelFigure(const char* caption, const std::string& figure, const std::string& below) {
  // The caption is a language key, but the figure and the line below it are finished texts.
  return grow(column({.gap = 6}, {make<Label>(getLang(caption), look::quietText(19)),
                                  make<Label>(figure, look::titleText(56)),
                                  make<Label>(below, look::bodyText(18, COLOR_5))}));
}

NodeRef worldLevel(const Context& context) {
  const auto& state = context.state;
  // The figures below come from the detail, so there is nothing to show before it has arrived.
  if (!state.hasDetail) return nullptr;
  const auto slogan = [](const char* key) {
    return make<Label>(getLang(key), look::titleText(24));
  };
  auto left = countdownTo(double(state.icon.time3), [](double seconds) {
    return seconds > 0 ? getLang("activity_1833", formatTime(seconds)) : getLang("common_10054");
  });
  left->setStyle(look::bodyText(17));
  // A bonus above 0 is the sign that the player is behind the world level. It picks the slogan,
  // adds the second one and shows the countdown to time3; without a bonus the countdown is not
  // added to the page.
  const bool isBehind = state.param(3) > 0;
  return below({heroOn("ocean", "world", {context.width - 28, grownHeight(230)}),
                column({.gap = 4, .padding = {0, 6}},
                       {slogan(isBehind ? "activity_1836" : "activity_world_ahead"),
                        isBehind ? slogan("activity_1837") : nullptr}),
                framed({row({levelFigure("activity_1832", std::to_string(state.param(2)),
                                         getLang("activity_1834", the<RoleManager>().getLevel())),
                             levelFigure("activity_1835", bonusFigure(state.param(3), 0),
                                         getLang("activity_1838"))}),
                        isBehind ? row({look::festive::timeTag(left)}) : nullptr})});
}

const ViewRow worldLevelView(YYHD_ACT_12165_ID, {.parts = {{"level", worldLevel}}});
const auto worldLevelWindow =
    activityWindow<ActWorldClassMod>({.only = YYHD_ACT_12165_ID, .icon = "world", .order = 73});

}  // namespace
}  // namespace kite::activity
