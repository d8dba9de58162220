/*
 * Keeps the talent levels and the unspent points as the server reports them, and works out how
 * many points each talent can still take. Messages that carry points overwrite all three counters,
 * so nothing is added up here. The hint that points can be spent rests on mostPoints, which joins
 * the rules, the points and the levels.
 */
#include "kite/manager/commander/commander_talents.h"

#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/armory/unit_bonus.h"

namespace kite {

void CommanderTalents::registerAll() {
  on<TalentInfoRsp>([this](auto& all) {
    // Cleared first, so that a talent absent from the new list falls back to level 0.
    _talents->levels.clear();
    for (const auto& [talent, level] : all.list) _talents->levels[talent] = level;
    _talents->resetCosts = all.state != 0;
    countPoints(all);
  });
  on<TalentAddPointRsp>([this](auto& raised) {
    // The value is the level reached, not the number of points added.
    _talents->levels[raised.id] = raised.value;
    countPoints(raised);
  });
  on<TalentResetRsp>(&CommanderTalents::onTalentReset);
  on<TalentStatusNotify>([this](auto& status) { countPoints(status); });
  the<UnitProperties>().add([this](PropertySum& sum) { addTalents(sum, _talents->levels); });
  askAt(When::Entry, TalentInfoReq{});
}

void CommanderTalents::onTalentReset(TalentResetRsp& reset) {
  // Result 0 is a refusal: levels and points stay as they were.
  if (reset.result == 0) return showTip("talent_7");
  showTip("talent_6");
  countPoints(reset);
  const auto tree = TalentTree(reset.resetType != 0);
  if (tree == TalentTree::Units) _talents->resetCosts = true;
  resetTalents(_talents->levels, tree);
}

std::int32_t CommanderTalents::getTalentInfo(std::int32_t talent) const {
  const auto found = _talents->levels.find(talent);
  return found == _talents->levels.end() ? 0 : found->second;
}

std::int32_t CommanderTalents::getTalentPoint(Points points) const {
  // The stored points survive while the tree is closed. They are just reported as 0, which also
  // makes mostPoints 0 for talents that draw on them.
  const bool isClosed =
      points == TreePoints && !the<CommanderTuPoManager>().getTaskStateByType(Chain::Talents);
  return isClosed ? 0 : _talents->points[points];
}

bool CommanderTalents::hasTalentPoints() const {
  // Talents lie in two tables; the first one that can be raised ends the search.
  for (const auto& talent : config<RoleTianfuCfg>())
    if (canRaise(talent.id)) return true;
  for (const auto& talent : config<SilingTianfuCfg>())
    if (canRaise(talent.id)) return true;
  return false;
}

std::int32_t CommanderTalents::mostPoints(std::int32_t talent) const {
  if (!canRaiseTalent(talent, _talents->levels, role())) return 0;
  // The scarcer of points and room decides: at level 8 of 10 with 5 points the answer is 2, with 1
  // point it is 1.
  return std::min(getTalentPoint(pointsFor(talent)),
                  highestTalentLevel(talent) - getTalentInfo(talent));
}

}  // namespace kite
