#pragma once
#include "kite/event/world/map.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/manager/city/city_war_manager.h"
#include "look/scenery/iso.h"
#include "look/widgets/button.h"

namespace kite {

// One city as the screens show it, from its table rows and the records that the server has sent.
// Make it when it is needed: it refers to rows of the tables. An unknown id is a nameless city.
class CityView {
 public:
  explicit CityView(std::int32_t cityId);

  const ChengShiCfg& cfg;
  const ZhuChengShuXingCfg* const row;  // none: a branch city

  bool exists() const { return cfg.id != 0; }
  bool isFactory() const { return cfg.zhongli == 1; }
  std::int32_t pos() const { return tileOf(cfg); }
  int sceneId() const;
  std::string name() const;
  std::string nameAndLevel() const;
  MapObject object() const;

  // Each is absent until the server has sent it.
  const MapCityInfo* tile() const;
  const CityStateRecord* state() const { return cityWar().getWarCityInfo(cfg.id); }

  // From whichever record there is.
  struct Holder {
    std::int64_t corpsId = 0;
    std::string name = {};  // with its server
  };
  Holder holder() const;
  Holder heldBy(std::int64_t corpsId, std::string name) const;  // the besiegers have no corps name
  std::int64_t insideId() const;  // the corps that an attack meets, if the server has sent it
  std::string holderName() const;
  std::string heldBy() const;  // the name with its caption
  bool isOurs() const;
  bool isIn(const MapCityInfoNotify& push) const;
  bool isBesieged() const;  // it is the capital, and its siege is on
  // The corps whose colors a holder wears: for allies in the siege the player's own.
  std::int64_t sideOf(std::int64_t corpsId) const;
  std::int64_t side() const { return sideOf(holder().corpsId); }
  bool isHeldByAllies() const { return side() != holder().corpsId; }
  bool isWarOn() const;         // a war hides its prosperity
  std::string benefit() const;  // what holding it is worth, in words

  look::Art art() const;
  engine::NodeRef picture(engine::Size room) const;
  engine::NodeRef view(engine::Size size) const;  // framed, before mountains
  engine::NodeRef badge() const;                  // its grade
  void goTo() const;
  void askTaxOffice() const;
  std::vector<ItemCount> output() const;  // an hour, at full prosperity
};

engine::Color holderColor(std::int64_t corpsId);  // ours, another's, or nobody's
look::Art cityArt(const ChengShiCfg& city, std::int64_t corpsId);
int waitingTax();  // how many cities have some
bool isReviewServer();

// An icon with an amount each, three to a line.
struct AmountStyle {
  const char* suffix = "";
  engine::Color color = look::palette::ice;
};
engine::NodeRef amountGrid(const std::vector<ItemCount>& items, AmountStyle style = {});
engine::NodeRef prosperityBar(std::int64_t now, std::int64_t most,
                              look::BarKind kind = look::BarKind::Green);
engine::NodeRef captionedBar(const char* captionKey, engine::NodeRef bar);
engine::NodeRef warClock(std::int32_t mapId);  // until the war ends, or the next one begins
// The level of a factory city and the time to the next one, at which it is scouted again.
engine::NodeRef capacityView(const CityView& city, const CityScoutRsp& report);
engine::NodeRef plainLabel(const std::string& text, engine::TextStyle style, float width);
engine::Ref<look::Button> smallButton(const char* key, std::function<void()> pressed,
                                      look::ButtonKind kind = look::ButtonKind::Blue);
// The buttons along the lower edge of a window, equally wide.
engine::NodeRef cityBar(Nodes buttons);
std::string cityHelp(std::int32_t key);  // a row of BangZhuXinXiCfg, as the key of its text

}  // namespace kite
