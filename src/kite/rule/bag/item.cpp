/*
 * Lists what a box offers and marks which choices are open, by player level, by open days or
 * without condition.
 */
#include "kite/rule/bag/item.h"

namespace kite {

BoxChoices boxChoices(const DaoJbiaoCfg& box, std::int64_t level, std::int32_t openDays) {
  BoxChoices all;
  if (box.itemType == ITEM_TYPE_GLORY_BOX) {
    all.by = BoxChoices::By::Level;
    for (const auto& row : config<RongYaobaoxiangCfg>())
      all.choices.push_back({row.chanchumubiao, row.level});
  } else if (const auto* row = config<DaoJuTiaoJianCfg>().find(box.id)) {
    all.by = row->type == 0   ? BoxChoices::By::Nothing
             : row->type == 1 ? BoxChoices::By::Days
                              : BoxChoices::By::Level;
    for (std::size_t i = 0; i < row->chanchumubiao.size(); ++i)
      all.choices.push_back({row->chanchumubiao[i], row->type == 0 ? Bounds{} : row->level.at(i)});
  }
  // What was open once stays open.
  const auto reached = all.by == BoxChoices::By::Days ? openDays : level;
  // Only the lower bound is tested.
  for (auto& choice : all.choices) choice.open = reached >= choice.bounds.lower;
  return all;
}

}  // namespace kite
