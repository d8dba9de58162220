#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/box.h"
#include "kite/message/role/looks.h"

// Other players in lists. Names and texts are drawn as they stand, never as markup.
namespace kite {

// A portrait with all that it wears. With the id of a player, a tap opens the player card.
engine::NodeRef playerHead(const Looks& looks, float side = 80, std::int64_t playerId = 0);

// A pendant by itself: its picture, or the icon of the title that it is. None: there is nothing
// to show.
engine::NodeRef getGuaJianSprite(std::int32_t pendant, float side, std::string corpsTitleName = {});

struct PersonInfo {
  std::int64_t id = 0;
  std::string name = {};
  Looks looks = {};
  std::int32_t level = 0, vip = 0;  // 0: not shown
  std::string text = {};            // the second line
};

// Name, level and VIP level on one line.
engine::NodeRef personName(const PersonInfo& person, float size = 21);
// Head, name, second line, and up to two buttons or anything else at the right end.
engine::NodeRef personRow(const PersonInfo& person, std::vector<engine::NodeRef> right = {});

// A small window for choosing one of several players. It closes before `chosen` is called.
struct PersonPicker {
  std::string title, button;  // texts or their keys
  std::vector<PersonInfo> people;
  std::function<void(const PersonInfo&)> chosen;
  std::string none = "people_none";
};
void personPicker(const engine::Owner& owner, PersonPicker picker);

// The row that asks for another page of a list.
engine::NodeRef moreRow(std::function<void()> tapped, float height,
                        const std::string& key = "rank_more");

}  // namespace kite
