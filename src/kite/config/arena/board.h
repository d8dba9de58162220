#pragma once
#include "kite/config/rank_band.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The tables of the board game. A grade selects the rewards that suit the server's age.
namespace kite {

struct BoardPoint {
  float x = 0, y = 0;
};

// The grids of the road, from 0 (the start) to the finish.
struct DaFuWengCfg {
  std::int32_t id = 0;
  BoardPoint zuobiao;        // from the bottom left corner of the board
  std::int32_t daojuid = 0;  // the item that is fixed on it

  void check(TableCheck& check) const { check.exists("DaFuWengItemCfg", daojuid); }
};

enum BoardItemType : std::int32_t {
  AdvanceItem = 1,
  SetbackItem,
  AirliftItem,
  PowerGainItem,
  PowerLossItem,
  RewardItem,
};

// What happens to a piece that stops on a grid.
struct DaFuWengItemCfg {
  struct Effect {
    std::string sheet, name;
  };
  struct Prize {
    std::int32_t id = 0;
    std::int64_t count = 0;
    std::int32_t weight = 0;
  };
  std::int32_t id = 0;
  std::int32_t type = 0;   // BoardItemType
  std::int32_t value = 0;  // grids, or action power
  std::int32_t traps = 0;  // how many of it are laid out as traps
  std::string path;        // its icon on the board
  std::vector<Effect> effect_path;
  std::vector<BoardPoint> effect_position;
  std::string EventImagePath, EventTitle, EventDesc;  // an icon and two text keys
  std::string liushui;                                // text key of its line in the records
  std::vector<Prize> prizes;

  void check(TableCheck& check) const {
    check.that(effect_path.size() == effect_position.size(), "an effect has no position");
    check.that((type == RewardItem) != prizes.empty(), "prizes and type do not match");
    for (const auto& prize : prizes) check.exists("DaoJbiaoCfg", prize.id);
  }
};

// The reward for reaching the finish at these ranks, by grade.
struct DaFuWengRewardCfg {
  std::int32_t id = 0;
  RankBand mingci;
  std::vector<std::vector<ItemCount>> jiangli;

  void check(TableCheck& check) const {
    for (const auto& items : jiangli)
      for (const auto& item : items) check.exists("DaoJbiaoCfg", item.id);
  }
};

// The daily targets of a grade.
struct DaFuWengMuBiaoCfg {
  std::int32_t id = 0;
  std::vector<std::string> word, deed;
  std::vector<std::int64_t> condition;
  std::vector<std::vector<ItemCount>> reward;

  void check(TableCheck& check) const {
    const auto count = condition.size();
    check.that(word.size() == count && deed.size() == count && reward.size() == count,
               "a target lacks a column");
    for (const auto& items : reward)
      for (const auto& item : items) check.exists("DaoJbiaoCfg", item.id);
  }
};

enum SkinTag : std::int32_t { TankSkin = 1, PlaneSkin, SoldierSkin, MissileSkin };
enum SkinSource : std::int32_t { SkinIsBought = 2, SkinIsExchanged };

// The skins of the pieces. The first one belongs to everybody.
struct DaFuWengMoXingCfg {
  std::int32_t id = 0;  // a unit
  std::int32_t tag = TankSkin;
  std::int32_t type = SkinIsBought;
  std::int32_t param = 0;  // the item that pays for it
  std::int64_t value = 0;  // and how many
  std::int32_t assid = 0;  // the assistant's topic on that item

  void check(TableCheck& check) const {
    check.exists("WuQiCfg", id);
    check.exists("DaoJbiaoCfg", param);
    check.that(type != SkinIsExchanged || assid != 0, "nothing tells where to get its item");
  }
};

// The game's settings, in row 1.
struct DaFuWengCommonCfg {
  std::int32_t id = 0;
  std::int32_t xingdongli = 0;           // the most action power that recovers by itself
  std::int32_t recovery = 1;             // seconds for one point
  std::vector<std::int64_t> tiligoumai;  // the gold for each purchase of a day
  std::int32_t powerBought = 0;          // by one purchase
  std::int32_t pushBack = 0;             // grids that a beaten defender loses
  std::vector<RankBand> dangci;          // the server's weeks, by grade

  void check(TableCheck& check) const {
    check.that(recovery > 0, "recovery is not above 0");
    check.exists("DaFuWengMuBiaoCfg", std::ssize(dangci));
  }
};

}  // namespace kite
