/*
 * Builds the pages of activities that sell gift packs, from single packs under a picture to packs
 * sorted by level, officer or type of unit. The packs come from the activity's state through
 * packsOnOffer, are framed by packPanel or set in rows, and end in a button to buy them. Pages
 * with choices use two functions that belong together: one lists the labels, the other draws the
 * content for a number counted from 1. Both must read the same list in the same order, or a label
 * would open the wrong pack. Each ViewRow joins these functions to an activity id.
 */
#include "kite/event/bag/money_buy.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/bag/payment.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/activity_module/choice_page.h"
#include "kite/module/activity_module/recharge/parts.h"

// The pages of activities that sell gift packs.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

// Reads the state anew at each call, so purchase counts and sold-out marks follow the state that
// is passed in.
std::vector<Pack> packsOnOffer(const ActivityState& state) {
  return packsOf(state, offersOf(state));
}

// The boxes of a row of choices grow more precious from left to right.
std::string boxPicture(std::size_t index) {
  constexpr const char* recipes[] = {"ocean rays gift", "royal rays gift", "crimson rays chest",
                                     "gold rays chest"};
  // The index wraps round after four pictures, so the fifth box looks like the first and no index
  // can run past the table.
  return recipes[index % std::size(recipes)];
}

std::vector<Choice> packChoices(const ActivityState& state) {
  std::vector<Choice> choices;
  // The size of the list before a pack is added is that pack's index from 0, which picks its
  // picture. The two flags say that nothing waits to be claimed and whether the pack is sold out.
  for (const Pack& pack : packsOnOffer(state))
    choices.push_back({getLang(pack.title), boxPicture(choices.size()), false, pack.isSoldOut()});
  return choices;
}

// A pack on a frame of its own; `lines` stand between its contents and its button.
NodeRef packPanel(const Context& context, const Pack& pack, const std::vector<ItemCount>& contents,
                  Nodes lines = {}, NodeRef caption = {}) {
  // The heading, the caption and the contents go in front of the caller's lines, and the limit and
  // the button follow them. `contents` is separate from the pack, as a chest may show a preview
  // instead of its goods.
  lines.insert(lines.begin(), {look::sectionHead(getLang(pack.title)), std::move(caption),
                               row({itemLine(contents, context.width - 70, 92)})});
  lines.push_back(row({limitLine(pack)}));
  lines.push_back(row({buyButton(context, offersOf(context.state), pack, 220)}));
  return framed(std::move(lines));
}

NodeRef packAlone(const Context& context, const Pack& pack) {
  return packPanel(context, pack, pack.goods);
}

NodeRef packBelowGift(const Context& context, const Pack& pack) {
  return below(
      {heroOn(recipeOf(context.state).palette, "gift", {context.width - 28, heroHeight(260)}),
       packAlone(context, pack)});
}

// Packs for returning players.

NodeRef returnPack(const Context& context, const Pack& pack) {
  auto button = buyButton(context, offersOf(context.state), pack, 196);
  // The activity may close while the page is open, so this is asked again at the press; a reason
  // is shown as a tip and the purchase window stays shut. The id and the pack are copied, as the
  // local pack is gone by then.
  button->onPress([id = context.state.id(), pack] {
    if (const auto why = the<ActivityManager>().whyClosed(id); !why.empty()) return showTip(why);
    open(MoneyBuyMod{getLang("activity_1390", priceText(pack.money)), getLang("activity_1510"),
                     pack.goods, pack.money, int(PackKind::Activity), id, pack.key});
  });
  // The first pack takes the picture at index 0 and the others the one at index 2, while the
  // pack's own number also goes into the recipe.
  const auto recipe = look::festive::recipeOf(boxPicture(pack.number == 1 ? 0 : 2), pack.number);
  return framed({look::sectionHead(getLang(pack.title)),
                 heroOn(recipe.palette, recipe.hero, {context.width - 60, heroHeight(200)}),
                 row({itemLine(pack.goods, context.width - 270, 78), space(), button})});
}

const ViewRow returnPacks(YYHD_RETURN_PACKS, {.packRow = returnPack});

// The coupon pack.

NodeRef couponUnit(const Context& context) {
  // The item on the stage is the same cell from which the row below takes its `hero` sign, so
  // picture and sign change together.
  return below({itemOnStage(context.state.cell("costreward")[1][1].id(), {context.width - 28, 380}),
                note(getLang(context.state.cell("mingyan").text()))});
}

// Spells out the price as a sum: a full price of 1000 with a deduction of 200 shows 1000, 200 and
// 800. The note below gets the value stored under key 1.
NodeRef couponPack(const Context& context, const Pack& pack) {
  const auto deduction = couponDeduction(context.state);
  const auto sum =
      getLang("activity_1041", amountText(pack.fullPrice), colored(amountText(deduction), COLOR_2),
              colored(amountText(pack.fullPrice - deduction), COLOR_5));
  return packPanel(
      context, pack, pack.goods,
      {frameText(context, sum), note(getLang("act12011_coupons", context.state.value(1)))});
}

const ViewRow coupons(YYHD_COUPON_PACK_ID,
                      {.parts = {{"unit", couponUnit}},
                       .packRow = couponPack,
                       .hero = [](const ActivityState& state) {
                         return signOfKind(state.cell("costreward")[1][1].id());
                       }});

// VIP chests.

NodeRef vipChest(const Context& context, int chosen) {
  // The choice counts from 1 and the list from 0. `at` throws for a choice beyond the list, so the
  // labels and this list must have the same length.
  const Pack chest = packsOnOffer(context.state).at(std::size_t(chosen) - 1);
  // The preview has a column for each chest, named by the choice, and holds only item ids. The
  // counts are therefore set to 0 and are not amounts the player gets.
  std::vector<ItemCount> preview;
  for (auto itemId : context.state.row().at("baiyin_", chosen).numbers())
    preview.push_back({std::int32_t(itemId), 0});
  const auto recipe = look::festive::recipeOf(boxPicture(std::size_t(chosen) - 1), chosen);
  return below({heroOn(recipe.palette, recipe.hero, {context.width - 28, roomy(220, 410)}),
                packPanel(context, chest, preview,
                          {note(getLang(chest.limit > 0 ? "activity_1066" : "act12015_needs_vip",
                                        context.state.param(1)))},
                          note(getLang("activity_1067")))});
}

// Choices count from 1, so the page starts on the third chest.
const ViewRow vipChests(YYHD_VIP_CHEST_ID,
                        {.pages = choicePage({.tab = shopTab,
                                              .choices = packChoices,
                                              .content = vipChest,
                                              .first = [](auto&) { return 3; }})});

// Packs that come with two bonuses.

struct Bonus {
  std::string icon, figure;
  std::int64_t value;  // for its text
};

// The rate is stored in hundredths of a percent: 1500 gives 15 for the text. The division is of
// whole numbers, so 1550 gives 15 as well. percentText gets the stored rate, not the divided one.
Bonus rateBonus(const ActivityState& state, const char* icon, const char* sign,
                const char* column) {
  const auto rate = state.cell(column).number();
  return {icon, sign + percentText(rate), rate / 100};
}

NodeRef bonusList(const ActivityState& state, const char* heading, const std::vector<Bonus>& all) {
  Nodes rows{look::sectionHead(getLang(heading))};
  for (const Bonus& bonus : all) {
    // The number of rows so far picks the description. The heading is already in the list, so the
    // first bonus reads number 1 and the second number 2; one more row ahead of the loop would
    // shift all the texts.
    const auto& text = state.row().at("desc", std::ssize(rows)).text();
    rows.push_back(bonusRow(bonus.icon, bonus.figure, getLang(text, bonus.value)));
  }
  rows.push_back(note(getLang("activity_bonuses_free")));
  return below(std::move(rows));
}

NodeRef crystalBonuses(const Context& context) {
  const auto& state = context.state;
  return bonusList(state, "activity_1854",
                   {rateBonus(state, "rupee", "+", "OneYuanJingGaiLv"),
                    rateBonus(state, "gems", "+", "TwoYuanJingGaiLv")});
}

NodeRef promotionBonuses(const Context& context) {
  // Where the language has no final promotion the whole part is null, though the pack itself is
  // still drawn by `packRow`.
  if (!hasFinalPromotion(languageCode())) return nullptr;
  const auto& state = context.state;
  const auto medals = state.cell("JianShaoXunZhangCount").number();
  // The count of medals is used twice: with a minus sign as the figure, and as a plain number for
  // the description.
  return bonusList(state, "activity_1854",
                   {{"ribbon-medal", "-" + amountText(medals), medals},
                    rateBonus(state, "medallist", "-", "JianShaoJunGongRate")});
}

// The officer whose medals the pack holds.
std::string officerOfMedals(const ActivityState& state) {
  const auto medal = state.cell("JunGuanReward")[1][1].id();
  // Searches the officers for the one whose `shengpin_item` is the item in the pack. The first
  // match wins, and its name is returned as stored, without getLang. No match gives an empty name.
  for (const auto& officer : config<JunguanCfg>())
    if (officer.shengpin_item == medal) return officer.name;
  return {};
}

// Draws the chosen pack between a picture and its two bonuses. The bonuses come from the activity,
// not from the pack, so they are the same for each choice.
NodeRef researchPack(const Context& context, int chosen) {
  const auto& state = context.state;
  return below({heroOn("jade", "microscope", {context.width - 28, roomy(130, 270)}),
                packAlone(context, packsOnOffer(state).at(std::size_t(chosen) - 1)),
                bonusList(state, "activity_1931",
                          {rateBonus(state, state.cell("pic_1").text().c_str(), "-", "costdown"),
                           rateBonus(state, state.cell("pic_2").text().c_str(), "+", "speedup")})});
}

const ViewRow crystals(YYHD_ACT_12167_ID,
                       {.parts = {{"bonuses", crystalBonuses}}, .packRow = packBelowGift});
const ViewRow promotion(YYHD_ACT_12168_ID, {.parts = {{"bonuses", promotionBonuses}},
                                            .packRow = packBelowGift,
                                            .hero = officerOfMedals});
// packChoices and researchPack both go through packsOnOffer, which keeps the labels and the packs
// in step.
const ViewRow research(
    YYHD_ACT_12178_ID,
    {.pages = choicePage({.tab = shopTab, .choices = packChoices, .content = researchPack})});

// Packs that are bought level by level.

NodeRef levelRow(const Context& context, const Pack& pack, const std::string& name) {
  return packRow(context, offersOf(context.state), pack,
                 colored(getLang("activity_2108", name, pack.number), COLOR_5));
}

std::vector<Choice> seriesChoices(const ActivityState& state) {
  std::vector<Choice> choices;
  for (Cell name : state.series("gift_")) {
    // Series count from 1, and the number picks both the parameter with the level reached and the
    // column of rewards. A series is done once the parameter equals the number of its rewards:
    // with 5 rewards, 4 leaves it open and 5 closes it.
    const int series = int(choices.size()) + 1;
    choices.push_back({getLang(name.text()), boxPicture(choices.size()), false,
                       state.param(series) >= state.row().at("reward_", series).size()});
  }
  return choices;
}

// A pack belongs to the series that its key gives when divided by keysOfSeries, with the remainder
// dropped. Series 2 thus owns the keys from twice that constant up to just below three times it.
// The packs keep the order in which they are offered.
NodeRef seriesLevels(const Context& context, int series) {
  const auto name = getLang(context.state.row().at("gift_", series).text());
  Nodes rows{note(getLang("activity_1991"))};
  for (const Pack& pack : packsOnOffer(context.state))
    if (pack.key / keysOfSeries == series) rows.push_back(levelRow(context, pack, name));
  return below(std::move(rows));
}

const ViewRow levelPacks(
    YYHD_LEVEL_PACKS,
    {.pages = choicePage({.tab = shopTab, .choices = seriesChoices, .content = seriesLevels})});

// The first parameter is the place of today's officer, the second that of the next.
const JunguanCfg* officerIn(const ActivityState& state, int param) {
  // Takes two steps: the parameter is an index into the list of officers, and the entry there
  // holds the id for the lookup. The result may be null, and the callers check for it.
  return CommanderListManager::getJunGuanCfg(state.cell("junguanlibiao")[state.param(param)].id());
}

// Without an officer for today there is no panel. Without a next one, only the line that announces
// him is left out.
NodeRef officerPanel(const Context& context) {
  const auto *officer = officerIn(context.state, 1), *next = officerIn(context.state, 2);
  if (!officer) return nullptr;
  auto medal = itemIcon({officer->shengpin_item}, 96);
  medal->setName("officerPreview");
  // The icon is that of the medal, but the tap opens the window of the officer, by an id copied
  // from his entry.
  medal->onIconClickCallBack(
      [id = officer->id] { open(NewCommanderRecruitMod{.id = id, .isShareType = 1}); });
  auto texts =
      column({.gap = 4, .across = Align::Start},
             {make<Label>(itemThing(officer->shengpin_item).name, look::titleText(24)),
              richText(getLang("activity_2109")),
              next ? richText(getLang("activity_2110", itemThing(next->shengpin_item).name),
                              look::bodyText(17))
                   : nullptr});
  return framed({row({.gap = 14}, {medal, grow(texts)})});
}

NodeRef officerLevel(const Context& context, const Pack& pack) {
  const auto* officer = officerIn(context.state, 1);
  // A missing officer leaves the name empty, but the pack can still be bought.
  return levelRow(context, pack, officer ? getLang(officer->name) : "");
}

const ViewRow officerPacks(YYHD_OFFICER_PACKS, {.parts = {{"officer", officerPanel}},
                                                .packRow = officerLevel,
                                                .hero = [](const ActivityState& state) {
                                                  // Gives the stored name without getLang, as
                                                  // officerOfMedals does for its own page.
                                                  const auto* officer = officerIn(state, 1);
                                                  return officer ? officer->name : "";
                                                }});

// Packs for each type of unit.

std::vector<Choice> typeChoices(const ActivityState& state) {
  std::vector<Choice> choices;
  // The order of the types is the order of the choices, and typePacks uses the number of the
  // choice to find its type again.
  for (Cell type : conversionTypes(state)) choices.push_back({getLang(type["name"].text())});
  return choices;
}

NodeRef typePacks(const Context& context, int chosen) {
  // Each type lists the keys of its packs under "reward". The loop below goes over the packs on
  // offer, so a listed key that isn't offered makes no row, and the order is that of the offers.
  const auto ids = conversionTypes(context.state).at(std::size_t(chosen) - 1)["reward"].numbers();
  Nodes rows;
  for (const Pack& pack : packsOnOffer(context.state)) {
    if (std::ranges::count(ids, pack.key) == 0) continue;
    // The quality that colours the title isn't part of the pack; it is read from a table of this
    // activity by the pack's key.
    const auto quality = activityTable("Act_12211_libaoCfg")[pack.key]["pinzhi"].id();
    rows.push_back(packRow(context, offersOf(context.state), pack,
                           colored(getLang(pack.title), getQualityColor3b(quality))));
  }
  return below(std::move(rows));
}

const ViewRow conversion(
    YYHD_CONVERSION_PACKS,
    {.pages = choicePage({.tab = shopTab, .choices = typeChoices, .content = typePacks})});

}  // namespace
}  // namespace kite::activity
