#pragma once
#include "kite/module/officer_module/officer_card.h"
#include "look/widgets/tabs.h"

// Officers as the prizes of draws.
namespace kite::activity {

// The officer whom an item recruits, as he is when he comes; none for any other item.
std::optional<OfficerView> officerOn(std::int32_t cardItem);
void lookAt(const OfficerView& officer);  // his details, which offer nothing else
// Each talent that he has, against his strongest.
engine::NodeRef talentBars(const OfficerView& officer, std::size_t columns, std::size_t most = 6);
// The units that he adds to each slot of a formation in the qualities 2 to 6.
engine::NodeRef capacityBadges(const OfficerView& officer, float side);

struct OfferedOfficer {
  std::int32_t card = 0;                           // the item that recruits him
  std::string title = {}, style = {}, story = {};  // texts, which may carry color codes
  engine::NodeRef link = {};                       // below his style
};

// The officer whom a draw is about, with his skills. Tabs below them show his talents, the units
// that he adds and his story. The chosen tab stays when another officer is shown.
class OfficerShow final : public engine::Box {
 public:
  explicit OfficerShow(float width);
  void show(const OfferedOfficer& offered);

 private:
  void showTab();

  const float _width;
  const engine::BoxRef _stage, _room;
  const engine::Ref<look::Tabs> _tabs;
  std::optional<OfficerView> _officer;
  std::string _story;
};

}  // namespace kite::activity
