/*
 * Covers how an officer rises in quality: the tab that shows his next goal, the window for an
 * ordinary promotion, and the breakthrough to the last quality. A breakthrough has two steps sent
 * to the server: starting it costs medals, and finishing it needs enough merit collected. The
 * manager holds one running breakthrough with its officer's id and merit, and the tab, the window
 * and the buttons all read their state from there. What is shown as the result comes from a raised
 * copy of the officer, never from a change to the officer himself.
 */
#include "kite/core/number.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/officer_module/officer_pages.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"
#include "kite/rule/rates.h"
#include "look/widgets/bar.h"

// An officer's quality: its tab, the promotion window, and the breakthrough to the last quality.
namespace kite {

using namespace engine;

namespace {

CommanderListManager& roster() { return the<CommanderListManager>(); }

// Only one officer can collect merit at a time. An id of 0 in that record means nobody does.
bool collectsMerit(const OfficerView& officer) {
  return roster().getTuPoInfo().id == officer.info.id;
}

// Logistics officers bring prosperity, the others troops. The text keys in promisedGift and
// giftLine are chosen by the same test and must stay in step with it.
std::int64_t giftOf(const OfficerView& officer) {
  return officer.isLogistics() ? prosperityOf(officer) : capacityOf(officer);
}

NodeRef textLine(const std::string& text) { return centred(text, look::bodyText(19)); }

NodeRef promisedGift(const OfficerView& next) {
  const auto* key = next.isLogistics() ? "commanderList_1031" : "commanderList_1013";
  return textLine(getLang(key, giftOf(next)));
}

// A target of 0 or less is met, and shows a full bar.
NodeRef progress(NodeRef caption, std::int64_t value, std::int64_t target, std::string text = {}) {
  if (text.empty()) text = formatNumber(double(value)) + " / " + formatNumber(double(target));
  // The bar runs from 0 to 1, so 12 of 30 is passed as 0.4. The whole-number values are made
  // double first, otherwise the division would give 0 until the target is reached.
  auto bar = look::bar({.kind = look::BarKind::Yellow, .height = 28},
                       target > 0 ? double(value) / double(target) : 1, 1, text);
  return row({.gap = 14, .padding = {10, 0}}, {std::move(caption), grow(bar)});
}

NodeRef meritProgress(const OfficerView& officer) {
  return progress(make<Label>(getLang("commander_10018", ""), look::bodyText(19, COLOR_5)),
                  roster().getTuPoInfo().value,
                  CommanderListManager::termsWithEvent(officer).merit);
}

// The tab.

NodeRef tabButton(const OfficerView& officer, bool hasMedals) {
  // The cases below go from the general to the special, and each relies on the ones before it
  // having returned. From the second on, the officer is known to be at GENERAL_MAX_QUALITY.
  const auto id = officer.info.id;
  const bool isTop = officer.info.qual >= GENERAL_MAX_QUALITY;
  const auto button = [](const char* key, bool isGray, std::function<void()> pressed) {
    auto made = wideButton(key, std::move(pressed));
    made->setGrayLook(isGray);
    made->setName("promote");
    return made;
  };
  const auto promote = [id] { open(NewCommanderAdvanceMod{id}); };
  const auto breakThrough = [id] { open(NewCommanderTuPoMod{id}); };
  if (!isTop) return button("equip_advance", false, promote);
  if (!hasFinalPromotion(languageCode())) return button("commanderList_1084", true, promote);
  // Has to stand before the next case, which is also true for an officer with enough merit. Here
  // one tap finishes the breakthrough without opening its window.
  if (collectsMerit(officer) && roster().hasGeneralCanTupo())
    return button("commanderList_1103", false,
                  [id] { roster().reqGeneralTuPo(id, MeritStep::Finish); });
  if (collectsMerit(officer)) return button("commanderList_1163", false, breakThrough);
  if (officer.isLogistics()) return button("commanderList_1125", true, tip("commanderList_1125"));
  // Grey tells that medals are lacking, but the button still opens the window, where the player
  // can read what the breakthrough needs and gives.
  return button("commanderList_1164", !hasMedals, breakThrough);
}

NodeRef heads(const OfficerView& officer, const OfficerView& next) {
  auto both = row({.gap = 24}, {officerHead(officer, 120)});
  // At the top the caller passes the same officer twice, and one head without an arrow is shown.
  if (next.info.qual == officer.info.qual) return both;
  both->add(make<Sprite>(look::picture::chevrons()));
  both->add(officerHead(next, 120));
  return both;
}

NodeRef giftLine(const OfficerView& officer, const OfficerView& next) {
  const auto* key = officer.isLogistics() ? "commanderList_1091" : "commanderList_1083";
  const auto gain = " " + colored("+" + std::to_string(giftOf(next) - giftOf(officer)), COLOR_2);
  return textLine(getLang(key, giftOf(officer)) + (next.info.qual > officer.info.qual ? gain : ""));
}

NodeRef otherGains(const OfficerView& officer, const OfficerView& next) {
  const auto line = [](const char* icon, const char* key, std::int64_t now, std::int64_t then) {
    // An unchanged value is shown once, without an arrow's worth of empty gain such as +0.
    if (then == now) return attributeLine(getLang(key), grouped(now), "", "", icon);
    return attributeLine(getLang(key), grouped(now), grouped(then), "+" + grouped(then - now),
                         icon);
  };
  return column({.gap = 4, .across = Align::Fill},
                {line("open-book", "officer_level_limit", skillLimit(officer.info.qual),
                      skillLimit(next.info.qual)),
                 line("power-lightning", "attr_zhanDouLi", ratingOf(officer), ratingOf(next))});
}

// The promotion window.

std::optional<Step> nextQuality(const NewCommanderAdvanceMod& mod) {
  const auto officer = roster().serving(mod.id);
  if (!officer) return {};
  const auto qual = officer->info.qual;
  // At GENERAL_MAX_QUALITY the raised copy equals the officer, so both cards show the same and the
  // step is blocked further down. The price is limited by his own highest quality instead.
  const auto next = atQuality(*officer, std::min(qual + 1, GENERAL_MAX_QUALITY));
  auto step = officerStep(
      *officer, next, qualityPrice(*officer->cfg, std::min(qual + 1, highestQuality(*officer))));
  step.lines.push_back(promisedGift(next));
  // The price belongs to the step being left, hence the minus 1: a promotion from 2 to 3 asks for
  // step 2.
  step.lines.push_back(textLine(
      getLang("commanderList_1032", stepPrice(officer->cfg->skillLevel, next.info.qual - 1))));
  step.buyAlert = "NewCommanderAdvanceModule:onAdvanceBtnClick";
  step.serverRefuses = true;
  if (qual >= GENERAL_MAX_QUALITY) {
    step.blocked = getLang("commanderList_1084");
  } else {
    // What the mall does not sell is left to the server, which refuses before it buys anything.
    step.whenShort = [id = mod.id] { roster().promote(id); };
  }
  return step;
}

// The breakthrough window.

void askToBegin(std::int32_t id) {
  // Gives the price only while a start is possible: he serves, is below his highest quality, and
  // no breakthrough is running. It is called once before the question and again while the question
  // stands.
  const auto medalsNow = [id]() -> std::optional<std::int64_t> {
    const auto officer = roster().serving(id);
    if (!officer || officer->info.qual >= highestQuality(*officer) ||
        roster().getTuPoInfo().id != 0)
      return {};
    return CommanderListManager::termsWithEvent(*officer).medals;
  };
  // The one refusal that is explained with a tip. The other reasons for having no price end
  // silently on the line after.
  if (roster().getTuPoInfo().id != 0) return showTip("commanderList_1096");
  const auto medals = medalsNow();
  if (!medals) return;
  const auto medalId = CommanderListManager::getJunGuanCfg(id)->shengpin_item;
  const Thing medal = itemThing(medalId);
  // The question holds only while the price is the one it names. If an event ends and 40 medals
  // become 50, or another breakthrough begins, still turns false and the player does not agree to
  // outdated terms.
  ask({.name = "NewCommanderTuPoModule:onAdvanceBtnClick",
       .text = getLang("commanderList_1102", *medals,
                       colored(medal.name, getQualityColor3b(medal.quality)),
                       ownedAmount(NeedKind::Item, medalId)),
       .still = [=] { return medalsNow() == medals; },
       .yes = [id] { roster().reqGeneralTuPo(id, MeritStep::Start); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {medalId, *medals}});
}

// One button for both steps: it asks to begin while he is not collecting merit, and sends the
// finish once he is. At a target of 500, 499 leaves it grey and 500 makes it ready.
NodeRef breakthroughButton(const OfficerView& officer, std::int64_t target) {
  const auto id = officer.info.id;
  if (!collectsMerit(officer)) return wideButton("commanderList_1094", [id] { askToBegin(id); });
  const bool isReady = roster().getTuPoInfo().value >= target;
  auto button = wideButton(isReady ? "commanderList_1103" : "commanderList_1163",
                           [id] { roster().reqGeneralTuPo(id, MeritStep::Finish); });
  button->setGray(!isReady);
  return button;
}

NodeRef breakthroughSheet(const NewCommanderTuPoMod& mod) {
  const auto officer = roster().serving(mod.id);
  if (!officer) return nullptr;
  const auto next = atQuality(*officer, officer->info.qual + 1);
  // No needs are passed, because this window shows the cost elsewhere: the medals in the question
  // before the start, the merit in the task line.
  const auto step = officerStep(*officer, next, {});
  const auto target = CommanderListManager::termsWithEvent(*officer).merit;
  // Before the start the player reads how much merit will be wanted; during it the same place
  // holds the bar with what has been collected.
  auto task = collectsMerit(*officer)
                  ? meritProgress(*officer)
                  : note(getLang("commanderList_1104", getLang(officer->cfg->name),
                                 formatNumber(double(target))));
  auto help = helpButton("NewCommanderTuPoModule:onTipClickHandler", "tupotips");
  // The help button lies in a second layer over the main one, so it sits at the right edge without
  // pushing the main button off centre.
  return sheet({row({.gap = 18}, {step.now, make<Sprite>(look::picture::chevrons()), step.next}),
                column({.gap = 4, .across = Align::Fill}, step.lines), promisedGift(next),
                row({look::honour(getLang("commanderList_1098"))}),
                look::sectionHead(getLang("officer_merit")), task,
                stack({row({breakthroughButton(*officer, target)}),
                       grow(row({.along = Align::End}, {help}))})});
}

// nextQuality works out the whole step from the id, so running it again after one of these
// messages brings cards, price and blocking up to date together.
const auto promotionWindow = stepWindow<NewCommanderAdvanceMod>(
    {.title = "commanderList_1087",
     .button = "equip_advance",
     .step = nextQuality,
     .send = [](auto& mod) { roster().promote(mod.id); },
     .refreshOn = messages<GeneralInfoRsp, GeneralUpQualRsp, BagChangeNotify>()});

const auto breakthroughWindow = sheetWindow<NewCommanderTuPoMod>(
    {.title = "commanderList_1097",
     .content = breakthroughSheet,
     .refreshOn = messages<GeneralInfoRsp, GeneralTuPoInfoNotify>()});

}  // namespace

NodeRef qualityPage(const OfficerView& held) {
  // The page is drawn for a copy limited to GENERAL_MAX_QUALITY, while the button at the end gets
  // the officer as he is.
  const auto officer = atQuality(held, std::min(held.info.qual, GENERAL_MAX_QUALITY));
  const bool isTop = officer.info.qual >= GENERAL_MAX_QUALITY;
  const bool breaksThrough = awaitsBreakthrough(officer);
  const auto next = isTop ? officer : atQuality(officer, officer.info.qual + 1);
  // next is the ordinary promotion and equals the officer at the top, which leaves a single head.
  // goal looks further when a breakthrough awaits him, so the stars and gains show what that would
  // bring.
  const auto goal = breaksThrough ? atQuality(officer, highestQuality(officer)) : next;
  Nodes lines{heads(officer, next), officerStars(goal.info.qual, 36),
              breaksThrough ? nullptr : giftLine(officer, next), otherGains(officer, goal)};

  const auto medal = officer.cfg->shengpin_item;
  const auto owned = ownedAmount(NeedKind::Item, medal);
  const auto needed = CommanderListManager::termsWithEvent(officer).medals;
  // The lower part shows one of four things: merit while he collects it, a full bar when nothing
  // is left to reach, his medals against the number needed, or the plain cost. Merit comes first,
  // since the medals were already asked for at the start.
  if (breaksThrough && collectsMerit(officer)) {
    lines.insert(lines.end(), {look::sectionHead(getLang("officer_merit")), meritProgress(officer),
                               note(getLang("officer_merit_text"))});
  } else if (isTop && !breaksThrough) {
    lines.push_back(progress(itemIcon({medal}), 1, 1, getLang("commanderList_1084")));
  } else if (needed > 0 || isTop) {
    // isTop is true here only for an officer whose breakthrough has not begun. He gets the medal
    // bar even when the terms ask for 0 medals, and it is then full.
    lines.insert(lines.end(), {look::sectionHead(itemThing(medal).name),
                               progress(itemIcon({medal}), owned, needed)});
  } else {
    // The first promotions take none of the officer's own medals.
    lines.insert(lines.end(), {look::sectionHead(getLang("kit_cost")),
                               costStrip(qualityPrice(*officer.cfg, next.info.qual))});
  }
  return showcasePage(std::move(lines), tabButton(held, owned >= needed));
}

}  // namespace kite
