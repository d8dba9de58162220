/*
 * Builds the views of three activities: a treasure map combined from pieces and then opened with a
 * developer, a camp fire where dishes cook for a set time, and two cards that lead to the world
 * map. A ViewRow binds each activity id to the function that builds its nodes from the Context.
 * Buttons either send claim() with a claimIndex that names the action or take the player to the
 * map. Counts are read from the activity state while a view is built, and no press changes them
 * here.
 */
#include "kite/rule/activity/collect/treasures.h"

#include "kite/core/random.h"
#include "kite/event/activity/collect.h"
#include "kite/event/chat/chat.h"
#include "kite/event/world/scene.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/activity_module/host.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/world/tile_map.h"

// What troops bring home from the world map.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;
namespace festive = look::festive;

Ref<look::Button> actionButton(const char* label, std::string name, std::function<void()> pressed,
                               look::ButtonKind kind = look::ButtonKind::Yellow) {
  auto button = look::button(getLang(label), std::move(pressed), {.kind = kind, .width = 124});
  button->setName(std::move(name));
  return button;
}

// The sunken treasure.

void goGathering() {
  follow({.scene = WORLD_SCENE});
  showTip("activity_1295");
}

// The map shows the quarters that were found; the others are dark.
NodeRef mapPieces(const Context& context, const std::vector<ItemCount>& pieces) {
  const auto& state = context.state;
  // The map is 28 narrower than the context and a quarter is half of it both ways: a context width
  // of 628 gives a map of 600 by 300 and quarters of 300 by 150.
  const Size whole{context.width - 28, 300}, quarter{whole.width / 2, whole.height / 2};
  auto map = make<Sprite>(festive::heroPlate({"gold", "peaks", "treasure-map"}, whole));
  auto covers = column({}, {});
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    // An even index starts a new row, so pieces 0 and 1 share the first row and 2 and 3 the
    // second. Index 0 is even, so a row exists before children().back() is used below.
    if (i % 2 == 0) covers->add(row({}, {}));
    // A piece that is held still gets a cover, with zero alpha and an empty label, so its quarter
    // keeps its place in the row.
    const auto held = state.value(pieces[i].id);
    auto cover =
        stack({make<Fill>(quarter, held > 0 ? Color::hex(0, 0) : Color::hex(0x040911, 0.86)),
               make<Label>(held > 0 ? "" : "?", look::titleText(56))});
    if (held > 0)
      cover->add(grow(
          column({.padding = 12, .along = Align::End, .across = i % 2 ? Align::End : Align::Start},
                 {look::pill({make<Label>("×" + amountText(held), look::bodyText(17))}, 30)})));
    cover->setName("piece" + std::to_string(i + 1));
    covers->children().back()->add(cover);
  }
  return stack({map, covers});
}

NodeRef findRow(std::int32_t item, std::int64_t held, NodeRef button) {
  InfoRow row = itemRow({item});
  row.under =
      richText(getLang("armory_newOwn", held), look::bodyText(17, held > 0 ? COLOR_2 : COLOR_7));
  row.right = std::move(button);
  return infoRow(std::move(row));
}

// Looks up the developer when pressed, in the state the manager holds at that moment, not in the
// one the view was built from. With none held, a tip names the item and no claim goes out. The map
// itself is not checked here, because treasure() blocks the button when there is none.
void openMap(std::int32_t developer) {
  if (the<ActivityManager>().stateOf(YYHD_DEEP_SEA_GIFT).value(developer) > 0)
    return claim(YYHD_DEEP_SEA_GIFT, {.claimIndex = AppraiseMap});
  showTip("common_10083", itemThing(developer).name);
}

NodeRef treasure(const Context& context) {
  const auto& state = context.state;
  const auto pieces = state.cell("cailiao").items();
  const auto map = state.cell("lanbaotu").id(), developer = state.cell("yaoshui").id();
  // One of each kind is enough; holding 3, 1, 1 and 0 gives false, however many spare pieces there
  // are.
  const bool hasAll =
      std::ranges::all_of(pieces, [&](auto& piece) { return state.value(piece.id) > 0; });
  // One button has two roles: it combines the pieces when all are held and otherwise sends the
  // player gathering. The lambda copies hasAll, so the action agrees with the label chosen at the
  // same time.
  auto combine = wideButton(hasAll ? "equip_compose" : "common_get", [hasAll] {
    if (!hasAll) return goGathering();
    claim(YYHD_DEEP_SEA_GIFT, {.claimIndex = CombineMap});
  });
  // The limit follows the role. Buttons that claim go through blockAfterEnd(), those that send the
  // player out to gather through blockAfterPlay(); the decipher and seek buttons below follow the
  // same rule.
  if (hasAll)
    blockAfterEnd(*combine, state.id());
  else
    blockAfterPlay(*combine, state.id());
  combine->setName("combineMap");
  auto decipher = actionButton("act12065_open", "openMap", [developer] { openMap(developer); });
  if (state.value(map) <= 0) block(*decipher, getLang("common_10083", itemThing(map).name));
  blockAfterEnd(*decipher, state.id());
  auto seek = actionButton("common_get", "findDeveloper", goGathering, look::ButtonKind::Blue);
  blockAfterPlay(*seek, state.id());
  return column(
      {.gap = 10, .across = Align::Fill},
      {mapPieces(context, pieces), row({.padding = {0, 4}}, {combine}),
       findRow(map, state.value(map), decipher), findRow(developer, state.value(developer), seek)});
}

const ViewRow deepSea(YYHD_DEEP_SEA_GIFT, {.parts = {{"treasure", treasure}}});

// The camp fire.

NodeRef fireplace(const Context& context, std::int32_t place, Size size) {
  // A null result means that nothing cooks at this place, and the pot with its hint stays.
  // Otherwise value is the time the countdown runs to and value1 holds the item id of the dish as
  // text.
  const auto* cooking = context.state.find(place);
  auto ground = make<Sprite>(festive::boardCell(recipeOf(context.state), size, false));
  NodeRef content =
      column({.gap = 10}, {brassIcon("camp-cooking-pot", 62),
                           make<Label>(getLang("activity_1292"), look::quietText(17))});
  if (cooking) {
    // Taking a dish off claims with the bare place number, while dishRow() starts one with
    // cookingClaim + number. Both share claimIndex, so those sums must stay clear of 1 to
    // cookingPlaces.
    const auto takeOff = [place] { claim(YYHD_CAMP_FOOD, {.claimIndex = place}); };
    auto button =
        look::button(getLang("activity_1294"), takeOff,
                     {.kind = look::ButtonKind::Green, .height = 42, .width = size.width - 24});
    button->setName("dish" + std::to_string(place));
    // Grayed before the countdown is made, so this call cannot undo what the ready callback does.
    button->setGray(true);
    // The callback holds a plain reference and does not own the button; button and countdown are
    // put into the same column below. blockAfterEnd() comes last, so that ungraying cannot cancel
    // its effect.
    const auto ready = [&button = *button] {
      button.setText(getLang("common_10014"));
      button.setGray(false);
      blockAfterEnd(button, YYHD_CAMP_FOOD);
    };
    const auto left = [](double seconds) {
      return seconds > 0 ? formatTime(seconds) : getLang("act12067_ready");
    };
    auto time = countdownTo(double(cooking->value), left, ready);
    time->setStyle(look::bodyText(18, COLOR_5));
    content =
        column({.gap = 8}, {itemIcon({std::atoi(cooking->value1.c_str())}, 76), time, button});
  }
  return stack({ground, content});
}

NodeRef dishRow(const ActivityState& state, const CampFood& food, std::int32_t number,
                bool isFull) {
  Nodes line;
  for (const auto& material : food.materials) {
    // A plus sign goes before each material but the first, so three materials give five nodes.
    if (!line.empty()) line.push_back(make<Label>("+", look::titleText(22)));
    line.push_back(column({.gap = 2}, {itemIcon({material.id}, 58),
                                       richText(costText(state.value(material.id), material.count),
                                                look::bodyText(15))}));
  }
  const Thing dish = itemThing(food.item);
  // Finds the first material that falls short, and the block reason names that one alone. With 2
  // and 3 needed and 2 and 1 held, it is the second.
  const auto missing = std::ranges::find_if(food.materials, [&](const ItemCount& material) {
    return state.value(material.id) < material.count;
  });
  auto cook = actionButton("activity_1289", "cook" + std::to_string(number), [number] {
    claim(YYHD_CAMP_FOOD, {.claimIndex = cookingClaim + number});
  });
  if (missing != food.materials.end())
    block(*cook, getLang("common_10083", itemThing(missing->id).name));
  // A lack of material and a full fire can both apply; block() is then called for each, the
  // material first.
  if (isFull) block(*cook, getLang("error_24710"));
  blockAfterEnd(*cook, state.id());
  auto text = column({.gap = 2, .across = Align::Start},
                     {make<Label>(dish.name, look::bodyText(20, getQualityColor3b(dish.quality))),
                      make<Label>(getLang("activity_1293", formatTime(double(food.seconds))),
                                  look::quietText(16))});
  return look::panel({.gap = 8, .padding = 12, .across = Align::Fill},
                     {row({.gap = 10}, {itemIcon({food.item}, 64), grow(text), cook}),
                      row({.gap = 8, .along = Align::Start}, std::move(line))});
}

NodeRef camp(const Context& context) {
  const auto& state = context.state;
  // Takes off the 28 of the margins and 16 for two gaps of 8, as they lie between three places.
  // With three places and a context width of 628 each is floor(584 / 3) = 194 wide. The 16 depends
  // on the number of places.
  const float width = std::floor((context.width - 28 - 16) / cookingPlaces);
  auto places = row({.gap = 8}, {});
  bool isFull = true;
  for (std::int32_t place = 1; place <= cookingPlaces; ++place) {
    places->add(fireplace(context, place, {width, 176}));
    // Stays true while every place so far has a row in the state. A finished dish that is still
    // listed there therefore keeps its place taken.
    isFull = isFull && state.find(place);
  }
  Nodes rows{places, look::sectionHead(getLang("activity_1290"))};
  // Numbers start at 1 and follow the order of campFoods(). They end up in the claim index, so
  // sorting or filtering the dishes here would make a button ask for another dish.
  for (std::int32_t number = 0; const auto& food : campFoods(state))
    rows.push_back(dishRow(state, food, ++number, isFull));
  return column({.gap = 10, .across = Align::Fill}, std::move(rows));
}

const ViewRow campFire(YYHD_CAMP_FOOD, {.parts = {{"camp", camp}}});

// The collection on the world map.

void closeForMap() {
  closeModule<ChatMod>();
  closeModule<Act12184Mod>();
}

// Mines lie around the main cities.
void visitSomeCity() {
  const auto cities = getZhuCityCfg();
  if (!cities.empty()) {
    // The last index is size - 1, so five cities give 0 to 4. The check for an empty list has to
    // come first, as the upper bound would otherwise be -1.
    const auto& tile = cities[std::size_t(random(0, std::ssize(cities) - 1))]->zuobiao;
    goToTile(WORLD_SCENE, tile[0], tile[1]);
  }
  // Runs even if no city is configured; the windows then close without a move on the map.
  closeForMap();
}

void visitOwnBase() {
  the<WorldManager>().gotoSelfPos();
  closeForMap();
}

// Two cards share the width with a gap of 10 between them: a context width of 628 gives floor(590
// / 2) = 295 each. The text sits in a column of fixed height 76, so the buttons of both cards stay
// level when their texts differ in length.
NodeRef wayCard(const Context& context, festive::Recipe recipe, const char* title,
                const std::string& text, const char* button, std::function<void()> go) {
  const float width = std::floor((context.width - 28 - 10) / 2);
  TextStyle style = look::quietText(18);
  style.width = width - 36;
  style.align = TextAlign::Centre;
  // The text key doubles as the node name, so changing the key also renames the button.
  auto way = actionButton(button, button, std::move(go));
  blockAfterPlay(*way, context.state.id());
  return look::panel(
      {.gap = 14, .padding = 12, .width = width},
      {make<Sprite>(festive::heroPlate(recipe, {width - 24, grownHeight(380)})),
       make<Label>(getLang(title), look::titleText(24)),
       column({.along = Align::Start, .height = 76}, {make<Label>(text, style)}), way},
      look::picture::PanelKind::Brackets);
}

NodeRef ways(const Context& context) {
  const auto& state = context.state;
  const auto limit = [&](const char* column) { return state.cell(column).number(); };
  auto cards =
      row({.gap = 10},
          {wayCard(context, {"jade", "peaks", "mine-truck"}, "activity_1986",
                   getLang("activity_1987", limit("dadituLimit")), "activity_1988", visitSomeCity),
           wayCard(context, {"crimson", "sea", "pirate-flag"}, "activity_1989",
                   getLang("activity_1990", limit("haidaoLimit")), "activity_1400", visitOwnBase)});
  // Puts the coloured amount into the sentence as an argument, which leaves its position to each
  // translation.
  const auto count = [&](const char* key, int param) {
    return richText(getLang(key, colored(amountText(state.param(param)), COLOR_5)),
                    look::bodyText(20));
  };
  return column({.gap = 14, .across = Align::Fill},
                {cards, look::panel({.gap = 8, .padding = 16},
                                    {count("activity_1982", 1), count("activity_1983", 2)})});
}

const ViewRow worldCollection(YYHD_ACT_12184_ID, {.parts = {{"ways", ways}}});
// Gives this activity a window of its own, opened as Act12184Mod, the type that closeForMap()
// closes.
const auto worldWindow =
    activityWindow<Act12184Mod>({.only = YYHD_ACT_12184_ID, .icon = "papers", .order = 62});

}  // namespace
}  // namespace kite::activity
