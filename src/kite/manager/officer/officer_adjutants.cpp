/*
 * Keeps the bag of adjutants and the draw counters, and works out what adjutants add to their
 * officers. Who wears whom is not stored in the bag but in the adjutantList of each officer's
 * record, as bag positions with 0 for an empty slot. The roster belongs to the owner that passed
 * it in and is changed here in place, so bag and roster have to be kept in agreement. Each new set
 * of counters passes through setCounters, which also brings the free draws and the tab's badge up
 * to date.
 */
#include "kite/manager/officer/officer_adjutants.h"

#include "kite/config/bag/item.h"
#include "kite/event/event_name.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/unit_properties.h"
#include "kite/message/role/role.h"
#include "kite/rule/officer/adjutant.h"
#include "kite/rule/officer/officer.h"
#include "look/scenery/officer.h"

namespace kite {
namespace {

// An adjutant without a config row counts as quality 0 and so falls behind those of a higher
// quality.
std::int32_t qualityOf(const ItemData& adjutant) {
  const auto* row = config<FuguanCfg>().find(adjutant.itemId);
  return row ? row->quality : 0;
}

// Without an item row the result is an empty Thing. The portrait is copied into the drawing
// function, which therefore does not need the row later.
Thing medalThing(const JunguanCfg& officer) {
  const auto* item = config<DaoJbiaoCfg>().find(officer.shengpin_item);
  if (!item) return {};
  return {
      .name = getLang(item->name),
      .text = getLang(item->descStr),
      .icon = item->icon,
      .quality = item->color,
      .figure = [face = officer.touxiang](float side) { return look::officerMedal(face, side); }};
}

// Adjutants, officers' cards and their medals show their faces wherever they are prizes. A tap on
// the first two presents them.
Thing staffThing(std::int32_t itemId) {
  for (const auto& officer : config<JunguanCfg>())
    if (officer.shengpin_item == itemId) return medalThing(officer);
  // The item row is looked up only for an adjutant or an officer's card, so other items end in the
  // empty Thing below.
  const auto* adjutant = config<FuguanCfg>().find(itemId);
  const auto* officer = officerOfCard(itemId);
  const auto* item = adjutant || officer ? config<DaoJbiaoCfg>().find(itemId) : nullptr;
  if (!item) return {};
  // The ids are captured by value because the tap comes long after this call. An officerId of 0
  // means that the item is an adjutant.
  const auto present = [itemId, officerId = officer ? officer->id : 0](std::int64_t) {
    officerId != 0 ? open(NewCommanderRecruitMod{officerId, 1}) : open(AdjutantTipsMod{itemId});
  };
  // An item was found only if at least one of the two rows exists, so where officer is null,
  // adjutant is not.
  return {.name = getLang(item->name),
          .text = getLang(item->descStr),
          .icon = item->icon,
          .quality = item->color,
          .showDetails = present,
          .figure = [face = officer ? officer->touxiang : adjutant->touxiang](float side) {
            return look::officerBust(face, side);
          }};
}

}  // namespace

void OfficerAdjutants::registerAll() {
  const auto takeCounters = [this](auto& answer) {
    setCounters({answer.freeDrawCount, answer.baoshiDrawCount, answer.jinbiDrawCount});
  };
  on<GeneralAdjutantBagRsp>(merge(_session->bag, &GeneralAdjutantBagRsp::bagList), takeCounters);
  on<GeneralAdjutantDrawRsp>(takeCounters, unlessOpen<CommanderListMod>(received()));
  on<GeneralAdjutantComposeRsp>(unlessOpen<AdjutantComposeMod>(received()));
  // At hour 0 the counters return to zero here, without asking the server; setCounters then counts
  // one free draw again.
  on<TimeTriggerNotify>([this](auto& trigger) {
    if (trigger.hours == 0) setCounters({});
  });
  on<EventName::REQUEST_REFUSED>([this] { _session->free.refused(); });
  on<GeneralAdjutantBagNotify>(gaining([this](auto& push) { onBagNotify(push); }, _session->bag));
  on<GeneralAdjutantUseRsp>(
      patch(_roster, &GeneralAdjutantUseRsp::id, [](auto& officer, auto& answer) {
        // Taking an adjutant off is the same step as putting one on, with 0 as the position.
        const bool wears = answer.type == int(AdjutantUse::Wear);
        putAdjutant(officer, answer.targetPos, wears ? answer.pos : 0);
      }));
  on<GeneralAdjutantUpgradeRsp>(
      patch(_session->bag, &GeneralAdjutantUpgradeRsp::pos,
            [](auto& adjutant, auto& answer) { adjutant.level = answer.lv; }),
      tip("commanderList_1106"));
  askAt(When::Entry, GeneralAdjutantBagReq{});

  the<Things>().answer(NeedKind::Item, staffThing);
  the<UnitProperties>().add([this](PropertySum& sum) {
    for (const auto& info : _roster.rows()) {
      // The view is built only for officers with a list of adjutants. Of those, only logistics
      // officers add their bonuses to this sum.
      const auto officer = info.adjutantList.empty() ? std::nullopt : officerView(info);
      if (officer && officer->isLogistics()) sum.add(getBonuses(info));
    }
  });
}

// A slot must not keep an emptied position, or the next adjutant there would look worn.
void OfficerAdjutants::onBagNotify(GeneralAdjutantBagNotify& push) {
  for (const auto& gone : _session->bag.apply(push.itemList)) {
    // The rows are read-only, so each record is found again by id to be changed. If position 14 is
    // emptied, a list of 14, 9 becomes 0, 9.
    for (const auto& officer : _roster.rows())
      std::ranges::replace(_roster.find(officer.id)->adjutantList, gone.pos, 0);
  }
}

// freeDrawCount counts draws already used: 0 leaves one free draw, a higher number none. The
// counters must be stored before tellBadge, which reads them.
void OfficerAdjutants::setCounters(Counters counters) {
  _session->counters = counters;
  _session->free.counted(counters.freeDrawCount == 0 ? 1 : 0);
  tellBadge();
}

bool OfficerAdjutants::isAdjutantUsed(std::int32_t pos) const {
  return std::ranges::any_of(_roster.rows(),
                             [=](auto& officer) { return wearsAdjutant(officer, pos); });
}

// wornPos is the position in the slot being filled. Its adjutant stays a choice although it is
// worn, while those in other slots are left out.
std::vector<ItemData> OfficerAdjutants::getChoicesForSlot(std::int32_t wornPos) const {
  return _session->bag.view(
      [&](auto& each) { return each.pos == wornPos || !isAdjutantUsed(each.pos); },
      [&](auto& each) {
        // False sorts before true, so the present adjutant leads even if its quality is 2 and
        // another's is 5. The rest go down by quality, level, item id and position. The numbers
        // are widened before the minus sign, so that negating cannot overflow.
        return std::array<std::int64_t, 5>{each.pos != wornPos, -std::int64_t(qualityOf(each)),
                                           -std::int64_t(each.level), -std::int64_t(each.itemId),
                                           -std::int64_t(each.pos)};
      });
}

std::vector<ItemData> OfficerAdjutants::getSpare(std::int32_t quality) const {
  return _session->bag.view(
      [&](auto& each) { return qualityOf(each) == quality && !isAdjutantUsed(each.pos); },
      [](auto& each) {
        const auto* item = config<DaoJbiaoCfg>().find(each.itemId);
        // Higher colours come first, but within one item the lower levels do: level 1 stands
        // before level 5.
        return Keys(item ? -item->color : 0, each.itemId, each.level, each.pos);
      });
}

// Adds up equal properties: 100 and 50 of property 7 become one entry of 150. The entries stand in
// the order in which each property was first met.
std::vector<ItemCount> OfficerAdjutants::getBonuses(const GeneralInfo& officer) const {
  std::vector<ItemCount> sums;
  for (const auto pos : officer.adjutantList) {
    const auto* adjutant = getAdjutantData(pos);
    // An empty slot, or a position that the bag no longer holds, adds nothing.
    if (!adjutant) continue;
    for (const auto& bonus : adjutantBonuses(*adjutant, officer.id)) {
      const auto same = std::ranges::find(sums, bonus.id, &ItemCount::id);
      // Both branches must have the same type; push_back returns void, so the sum is cast to void
      // as well.
      same == sums.end() ? sums.push_back(bonus) : void(same->count += bonus.count);
    }
  }
  return sums;
}

// One officer whose quality reaches that of slot 1 is enough, whether or not he wears an adjutant.
bool OfficerAdjutants::isDrawOpen() const {
  return std::ranges::any_of(_roster.rows(),
                             [](auto& officer) { return officer.qual >= adjutantSlotQuality(1); });
}

// Gives 0 or 1. Before the counters have arrived they are taken as zero used, so that isDrawOpen
// alone decides.
int OfficerAdjutants::getAdjutantFreeCount() const {
  return _session->counters.value_or(Counters()).freeDrawCount == 0 && isDrawOpen();
}

void OfficerAdjutants::tellBadge() const {
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{
      typeName<CommanderListMod>(), CommanderListMod::adjutantDrawTab, getAdjutantFreeCount()});
}

}  // namespace kite
