#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// What using an item means where it is more than spending it. All other kinds are plain items.
enum ItemType : std::int32_t {
  ITEM_TYPE_ANYWHERE = 1,  // leads on even without the building that `model` names
  ITEM_TYPE_CHOICE_BOX = 2,
  ITEM_TYPE_RED_PACKET = 3,
  ITEM_TYPE_RED_PACKET_TO_SEND = 8,
  ITEM_TYPE_GLORY_BOX = 14,
  ITEM_TYPE_ITEM_BOX = 15,
  ITEM_TYPE_PORTRAIT = 17,
  ITEM_TYPE_PIRATE = 19,
  ITEM_TYPE_WEEK_CARD = 20,
  ITEM_TYPE_BOOST = 102,  // gives the buff that `specialType` names
};

// Everything that can lie in a bag or be a reward.
struct DaoJbiaoCfg {
  std::int32_t id = 0;
  std::string name, postfix, descStr;  // text keys; the postfix may be empty
  std::string icon;                    // a drawn icon
  std::int32_t color = 1;              // quality
  std::int32_t type = 0;               // tab: 1 resources, 2 boosts, 3 other
                                       // of the equipment bag: 1 parts, 2 chips, 3 materials
  std::int32_t stick = 0, rankID = 0;  // order in the tab, the lowest first
  std::int32_t use = 0;                // 0 not from the bag, 1 is spent, 2 and 3 lead to `model`
  std::int32_t itemType = 0;           // ItemType
  std::int32_t lv = 0;                 // level needed
  std::int32_t lv_2 = 0;               // up to which a new-player card lets the player choose
  std::string confirm;                 // text key of a question before it is spent
  std::int32_t batch_use = 0;          // 1: several at once
  std::string model;                   // "module|tab|building type|sub-index"
  std::int32_t specialType = 0;        // number of a week card
  std::int32_t bag_type = 1;           // 1: the base bag
  std::int32_t effect = 0;             // above 0 the icon glows

  void check(TableCheck& check) const {
    check.that(!name.empty() && !descStr.empty(), "name or description is missing");
    check.that(use < 2 || !model.empty(), "it leads nowhere");
  }
};

// What is inside: of a box, or of a choice in one.
struct DaoJlibaoCfg {
  struct Entry {
    std::int32_t id = 0;
    std::int64_t count = 0;
    std::int32_t vip = 0;  // level needed for this choice
  };
  static constexpr std::int32_t lastPortrait = 10000;  // items for portraits hold one by its id

  std::int32_t id = 0;
  std::vector<Entry> item_list;

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.that(!item_list.empty(), "it is empty");
    for (const auto& entry : item_list) {
      check.exists(entry.id < lastPortrait ? "TouXiangCfg" : "DaoJbiaoCfg", entry.id);
      check.that(entry.count > 0, "it holds nothing of an item");
    }
  }
};

// Items that shorten timers.
struct ShengChanJiaSuCfg {
  std::int32_t id = 0;
  std::int32_t type = 1;   // 1 any timer, 2 production, 3 building, 4 research
  std::int64_t speed = 0;  // seconds

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.that(speed > 0, "it shortens nothing");
  }
};

struct Bounds {
  std::int32_t lower = 0, upper = 0;
};

// Boxes whose choices open one after the other. What is inside each stands in DaoJlibaoCfg.
struct DaoJuTiaoJianCfg {
  std::int32_t id = 0;
  std::vector<std::string> chanchumubiao;  // text keys of the choices
  std::int32_t type = 0;                   // 0 all open, 1 by days of the server, else by level
  std::vector<Bounds> level;

  void check(TableCheck& check) const {
    check.exists("DaoJlibaoCfg", id);
    check.that(type == 0 || level.size() == chanchumubiao.size(), "it has no bounds for a choice");
  }
};

// The choices of every glory box.
struct RongYaobaoxiangCfg {
  std::int32_t id = 0;
  std::string chanchumubiao;
  Bounds level;
};

// The activity of week cards.
struct Act_12101Cfg {
  std::int32_t id = 0;
  std::vector<std::string> zhouka;  // text keys of the cards' names
  std::vector<std::int32_t> day;    // on how many days each brings what its item holds

  void check(TableCheck& check) const {
    check.that(day.size() == zhouka.size(), "a card has no days");
  }
};

}  // namespace kite
