#pragma once
#include <set>
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/commander/commander.h"

namespace kite {

// The timed buffs of the player, who has at most one of each coverage type.
class CommanderBuffs final : public BaseManager {
 public:
  static constexpr std::int32_t baseShield = 204;  // the coverage type of the shield over the base
  const PlayerBuff* getBuffInfoByType(std::int32_t type) const { return _buffs->held.find(type); }
  // What covers the type of that buff now, which may be another one.
  const PlayerBuff* getSkillBuffInfo(std::int32_t buffId) const;
  static double buffLeft(const PlayerBuff& buff);  // seconds; a paused buff keeps its own
  std::int64_t withStorageBuff(std::int64_t capacity) const;  // of a store, for a resource
  enum class Weapons : std::uint8_t { Normal, Super };
  std::vector<std::int32_t> getBuffTypeList(Weapons weapons = Weapons::Normal);
  // The types that matter before a battle.
  std::vector<std::int32_t> getBuffIconIdList(Weapons weapons = Weapons::Normal);
  static const ZengYixianshiCfg* getBuffTypeCfg(std::int32_t type) {
    return config<ZengYixianshiCfg>().find(type);
  }

 private:
  void registerAll() override;
  void addBuff(const PlayerBuff& buff);
  void removeBuff(PlayerBuffRemoveNotify& ended);

  struct Buffs {
    KeyedList<PlayerBuff> held{{.key = [](auto& buff) { return coverageOf(buff.id); }}};
    std::set<std::pair<Weapons, std::int64_t>> listed;  // types, beside those that always are
  };
  PerLogin<Buffs> _buffs{this};
  TableIndex<ZengYixianshiCfg> _coverages{{.order = &ZengYixianshiCfg::buffSort}};
};

}  // namespace kite
