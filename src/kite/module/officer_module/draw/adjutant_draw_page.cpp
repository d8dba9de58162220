/*
 * Builds the page with the two adjutant pools and the pop-up that reveals the drawn cards. The
 * page gives its draw bars functions that make offers from the manager's counters; an offer
 * carries a price, a check that this price still holds, and the request to send. The answer to a
 * draw goes to the pop-up, where rare cards start face down. One shared Deal connects its cards,
 * hint and closing tap: the pop-up can be closed only once the stage has finished and no card is
 * left face down.
 */
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/draw_bar.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/officer_module/adjutant/adjutant_parts.h"
#include "kite/module/officer_module/draw/staff_draw.h"
#include "kite/module/showcase.h"
#include "kite/rule/officer/draw.h"
#include "look/pictures.h"
#include "look/scenery/officer.h"

namespace kite {

using namespace engine;

namespace {

constexpr auto resultName = "AdjutantDrawAwardAlert";
constexpr float cardSide = 120;

OfficerAdjutants& adjutants() { return the<CommanderListManager>().adjutants; }

// Default counters stand in while the manager has none. offerOf returns before that matters, but
// its `still` check calls this again later, when the optional must not simply be dereferenced.
ItemCount priceOf(StaffDraw type) {
  const auto counters = adjutants().getAdjutantDrawInfo().value_or(OfficerAdjutants::Counters());
  return adjutantDrawPrice(type, counters.baoshiDrawCount, counters.jinbiDrawCount);
}

DrawOffer offerOf(StaffDraw type) {
  const auto* label = type == StaffDraw::Gems   ? "activity_1285"
                      : type == StaffDraw::Gold ? "commanderList_1056"
                                                : "commanderList_1057";
  // Without the counters nobody knows whether the draw is free, so a tap only asks for them.
  if (!adjutants().getAdjutantDrawInfo())
    return {.label = label, .send = [] { adjutants().reqGeneralAdjutantBag(); }};
  // The price is captured by value as the one the player saw. `still` works it out anew and
  // compares the counts, so an offer made at 100 lapses once the counters have moved the price to
  // 200. It also lapses while the result pop-up is open.
  const auto price = priceOf(type);
  // Only the single gold draw can be free, so only that offer points to the free draws. The
  // pointer leads into the manager's own object and isn't a copy.
  return {
      .label = label,
      .price = price.count,
      .currency = price.id,
      .alert = type == StaffDraw::Gems ? "" : "AdjutantDrawPanel.onOneClick",
      .question = "commanderList_1063",
      .free = type == StaffDraw::Gold ? &adjutants().freeDraws() : nullptr,
      .still =
          [=] { return priceOf(type).count == price.count && !the<Popups>().isOpen(resultName); },
      .send = [=] { adjutants().reqGeneralAdjutantDraw(type); },
      .answer = opcodeOf<GeneralAdjutantDrawRsp>()};
}

// One pool, presented by the best adjutant that it holds, above the buttons that draw from it.
NodeRef poolBox(const char* title, const char* text, std::int32_t FuguanCJCfg::* weight,
                Nodes draws) {
  // `weight` selects the pool: a row counts only if its weight there is above zero and its item is
  // a known adjutant. Because of `>=` the later row wins a tie, so qualities 3, 5, 5 give the
  // third.
  const FuguanCfg* best = nullptr;
  for (const auto& result : config<FuguanCJCfg>()) {
    const auto* row = config<FuguanCfg>().find(result.item_id);
    if (row && result.*weight > 0 && (!best || row->quality >= best->quality)) best = row;
  }
  const Size size{284, heroSize(500).height};
  // A pool without any known adjutant has no bust, and the showcase below then falls back to
  // quality 1.
  auto bust = best ? NodeRef(make<Sprite>(look::officerBust(best->touxiang, size.height * 0.57f)))
                   : nullptr;
  auto name = column({.padding = {0, 14}, .along = Align::End},
                     {make<Label>(getLang(title), look::titleText(26))});
  auto style = look::quietText(18);
  style.width = 264;
  style.align = isAbroad() ? TextAlign::Left : TextAlign::Centre;
  return look::panel(
      {.gap = 10, .padding = 8, .along = Align::Start},
      {showcase(best ? best->quality : 1, size,
                column({.padding = {0, 0, 0, 60}, .along = Align::End}, {bust}), {name}),
       grow(column({richText(getLang(text), style)})), column({.gap = 8}, std::move(draws))});
}

// What the pop-up and its cards share.
struct Deal {
  // Rare cards not turned yet. card() raises it while building, and each flip lowers it by one.
  int faceDown = 0;
  // Set by the callback of prizeStage, when its opening animation has ended.
  bool isOver = false;
  // Not owned. The label lives in the pop-up's tree, and it must be set before the first
  // showHint().
  Label* hint = nullptr;

  // With three cards face down, the first text stays through two flips and changes at the third,
  // when the count reaches 0.
  void showHint() const {
    hint->setText(getLang(faceDown > 0 ? "commanderList_1167" : "commanderList_1126"));
  }
};

// An endless pulse: 0.6 seconds down to opacity 120 and 0.6 seconds back to 255.
NodeRef glow() {
  auto light = make<Sprite>(look::picture::glow());
  light->setBlend(Blend::Additive);
  light->setTint(look::palette::brass4);
  light->setScale(3.4f)->run(forever(sequence({fadeTo(0.6, 120), fadeTo(0.6, 255)})));
  return light;
}

NodeRef card(std::int32_t resultId, const std::shared_ptr<Deal>& deal) {
  // An id without a row is taken as an item id with a count of one, so the card still shows
  // something. Such a card is dealt face up.
  const auto* result = config<FuguanCJCfg>().find(resultId);
  const ItemData adjutant{.itemId = result ? result->item_id : resultId,
                          .count = result ? result->num : 1};
  auto icon = adjutantIcon(adjutant, cardSide);
  onTap(*icon, [id = adjutant.itemId] { open(AdjutantTipsMod{id}); });
  auto name = richText(adjutantName(adjutant.itemId), look::outlinedText(16));
  auto face = stack({.width = cardSide, .height = cardSide}, {icon});
  auto whole = column({.gap = 6, .along = Align::Start, .width = 180, .height = cardSide + 30},
                      {face, name});
  if (!result || result->xiyou != 1) return whole;

  // Counted while the card is built, so the hint must not be written before all cards exist.
  ++deal->faceDown;
  auto back = look::item(5, "uncertainty", {}, cardSide);
  back->setName("faceDown");
  icon->setVisible(false);
  name->setOpacity(0);
  // The glow goes beneath the icon and the back above it. The icon stays hidden until the flip.
  face->add(glow(), -1);
  face->add(back);
  // `back` is captured by reference because this handler is stored on that very node; a NodeRef to
  // it would make the node keep itself alive. The other captures are shared, so they last as long
  // as the handler.
  const auto flip = [&back = *back, icon, name, deal] {
    // Touches go off first. A second tap during the animation would otherwise lower the count
    // twice and let the pop-up close with a card unturned.
    back.ignoreTouches();
    --deal->faceDown;
    deal->showHint();
    // The back narrows to nothing in 0.3 seconds. The icon waits just that long and then widens
    // for 0.2, so the two halves look like one turn of 0.5 seconds.
    back.setName({})->run(sequence({scaleTo(0.3, 0, 1), hide()}));
    icon->setScale(0, 1)->run(sequence({wait(0.3), show(), scaleTo(0.2, 1)}));
    name->run(sequence({wait(0.3), fadeIn(0.2)}));
  };
  onTap(*back, flip, {.limit = 20, .look = TapStyle::Look::None});
  return whole;
}

}  // namespace

NodeRef adjutantDrawPage() {
  const auto link = [](const char* key, const char* icon, std::function<void()> pressed) {
    return look::button(getLang(key), std::move(pressed),
                        {.kind = look::ButtonKind::Blue, .width = 220, .icon = icon});
  };
  auto links = row({.gap = 20, .padding = {0, 6}},
                   {link("equip_compose", "join", [] { open(AdjutantComposeMod{}); }),
                    link("ship_88", "spell-book", [] { open(AdjutantHandBookMod{}); })});
  // The bars get functions and not finished lists, so that offers can be made anew when the
  // counters change.
  auto forGems = make<DrawBar>([] { return DrawOffers{offerOf(StaffDraw::Gems)}; }, 200);
  auto forGold = make<DrawBar>(
      [] { return DrawOffers{offerOf(StaffDraw::Gold), offerOf(StaffDraw::FiveGold)}; }, 128);
  auto pools =
      row({.gap = 12, .across = Align::Fill},
          {grow(poolBox("commanderList_1115", "commanderList_1118", &FuguanCJCfg::baoshi_weight,
                        {balance({offerOf(StaffDraw::Gems).currency}), forGems})),
           grow(poolBox("commanderList_1116", "commanderList_1117", &FuguanCJCfg::jinbi_weight,
                        {note(getLang("commanderList_1128")),
                         balance({offerOf(StaffDraw::Gold).currency}), forGold}))});
  return grow(section({links, note(getLang("officer_draw_rising")), grow(pools)}, 12));
}

void showAdjutantCards(const engine::Owner& window, const GeneralAdjutantDrawRsp& answer) {
  // Shared by all the cards, the stage's callback and the closing tap, which outlive this
  // function.
  const auto deal = std::make_shared<Deal>();
  auto hint = make<Label>("", look::quietText(20));
  deal->hint = hint.get();
  Nodes cards;
  for (const auto id : answer.itemList) cards.push_back(card(id, deal));
  // Only now is the number of face-down cards final, so the first hint is right.
  deal->showHint();

  // With a fade of 0.3 seconds the stage reports its end after 0.8 seconds. Until then a tap
  // doesn't close the pop-up, even if no card is rare.
  auto screen = stack({prizeStage(std::move(cards), hint, 0.3, [deal] { deal->isOver = true; })});
  const auto close = [deal] {
    if (deal->isOver && deal->faceDown <= 0) closePopup(resultName);
  };
  onTap(*screen, close, {.look = TapStyle::Look::None});
  the<Popups>().open(window, resultName, grow(screen), Close::ByAnswer, {FRAME_LAYER});
}

}  // namespace kite
