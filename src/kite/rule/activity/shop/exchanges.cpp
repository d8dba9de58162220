/*
 * Builds packs that are paid for with tokens or gold, and a goal beside them. tokenExchange()
 * names the columns to read and finishes each pack in its `adjust`, while festivalFoods() puts its
 * packs together itself. Both end in readHeldTokens(), which needs the price to be complete, for
 * it looks up the holdings by the price's items.
 */
#include "kite/rule/activity/shop/exchanges.h"

namespace kite::activity {

void readHeldTokens(const ActivityState& state, Pack& pack) {
  // Appends in the order of the price, so held[i] belongs to price[i]. A second call on the same
  // pack would append the holdings again.
  for (const auto& token : pack.price) pack.held.push_back(state.value(token.id));
}

Offers tokenExchange(std::string tab, OfferLayout layout) {
  return {.tab = std::move(tab),
          .goods = "daoju_",
          .price = "cailiao_",
          .limit = "num_",
          .buying = Buying::AtOnce,
          .layout = layout,
          .adjust = [](const ActivityState& state, Pack& pack) {
            readHeldTokens(state, pack);
            pack.isDaily = state.row().at("reset_", pack.number).number() == 1;
            if (!pack.isDaily) pack.note = "activity_1277";
          }};
}

namespace {

const ActivityRow worldDrops({
    .id = salvageTrade,
    .parts = {Notes{.tab = "activity_1403", .items = "show_"},
              Link{"activity_1403", {.scene = WORLD_SCENE, .label = "activity_1400"}},
              tokenExchange("activity_1411", OfferLayout::Rows)},
    .leftovers = {"leftover_salvage"},
});

std::vector<Goal> grandPrize(const ActivityState& state) {
  // The first field of `xueren` is the item, of which the player gets one, and the second is the
  // number of duels to win for it.
  const Cell prize = state.cell("xueren");
  return {{.key = 100,
           .need = prize[2].number(),
           .reward = {{prize[1].id(), 1}},
           .title = "activity_1151",
           .go = {.scene = WORLD_SCENE}}};
}

const ActivityRow holidayTokens({
    .id = 12115,
    .parts = {Goals{.tab = "activity_1152",
                    .counts = during(Deed::DuelWon),
                    .counterIn = 1,
                    .read = grandPrize},
              TextLine{"activity_1152", "activity_tokens_held", 2},
              tokenExchange("activity_1152", OfferLayout::Cards)},
    .leftovers = {"leftover_stockings"},
});

// Each entry is {item, limit, gold}.
std::vector<Pack> festivalPacks(const ActivityState& state) {
  std::vector<Pack> packs;
  for (Cell entry : state.series("xglibao")) {
    const auto key = std::int32_t(entry.key());
    Pack& pack = packs.emplace_back(Pack{.key = key,
                                         .goods = {{entry[1].id(), 1}},
                                         .limit = entry[2].number(),
                                         .bought = state.value(key),
                                         .left = "activity_1223"});
    // An entry without gold keeps an empty price.
    if (entry[3].number() > 0) pack.price = {{GameDef::ITEM_GOLD, entry[3].number()}};
  }
  return packs;
}

std::vector<Pack> festivalFoods(const ActivityState& state) {
  std::vector<Pack> packs;
  for (Cell food : state.series("zongzi_")) {
    // Taken before the pack is added: the first food is number 1, with key 11 and the materials of
    // zzcailiao_1. The offset keeps its key clear of the festival packs as long as their entry
    // keys stay at 10 or below.
    const auto number = std::int32_t(packs.size()) + 1;
    Pack& pack = packs.emplace_back(Pack{.key = 10 + number, .goods = {{food.id(), 1}}});
    for (Cell material : state.row().at("zzcailiao_", number).entries())
      pack.price.push_back({material.id(), 1});
    readHeldTokens(state, pack);
  }
  return packs;
}

const ActivityRow festivalFood({
    .id = 12049,
    .periodTexts = {"activity_1225"},
    .parts = {Offers{
                  .question = "activity_1176", .layout = OfferLayout::Cards, .read = festivalPacks},
              Offers{.buying = Buying::AtOnce, .read = festivalFoods}},
    .leftovers = {"leftover_ingredients"},
});

}  // namespace
}  // namespace kite::activity
