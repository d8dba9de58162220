#pragma once
#include "engine/pages.h"
#include "kite/kit/screen/base_page.h"
#include "kite/module/armory_module/order_sheet.h"
#include "kite/module/armory_module/unit_sheet.h"
#include "kite/rule/armory/armory.h"

namespace kite {

// What a factory can make, one thing at a time: a tile for each, the chosen one large between its
// neighbors, what is known of it, and the player's next step toward having more of it.
class ProducePage : public BasePage {
 protected:
  struct Product {
    std::int32_t id = 0;
    Activation state = Activation::Locked;
    std::int32_t hintLevel = 0;  // of the factory, told on its tile
    friend bool operator==(const Product&, const Product&) = default;
  };

  virtual std::vector<Product> products() = 0;
  // They grow only when another product is shown than before.
  virtual engine::NodeRef facts(std::int32_t id, Growth growth) = 0;
  virtual void explain(std::int32_t id) = 0;            // at the button beside the picture
  virtual std::string conditions(std::int32_t id) = 0;  // the unmet ones, a line each
  virtual void activate(std::int32_t id) = 0;
  virtual const char* activateLabel() const { return "commanderList_1039"; }
  virtual OrderSheet order(std::int32_t id) = 0;

  void choose(int place);  // from 0
  // False soon after the last press that counted. Buttons cannot tell: each refresh makes new ones.
  bool pressCounts(double gap);
  engine::NodeRef initUI() override;
  void doRefresh() override;

 private:
  void showTile(int place);
  engine::NodeRef tile(int place);
  engine::NodeRef page(int place) const;
  engine::NodeRef overlay();
  engine::NodeRef step(const Product& product);
  engine::NodeRef orderPart(std::int32_t id);

  std::vector<Product> _products;
  int _chosen = 0;
  std::int32_t _explained = 0;  // whose facts are shown
  int _wanted = 0;              // of it: OrderSheet::wanted
  double _nextPress = 0;
  engine::Ref<engine::Pages> _pages;
  static constexpr float tileSide = 92, tileGap = 18;
  const engine::BoxRef _tiles = engine::row({.gap = tileGap, .padding = {tileGap, 14}}, {});
  const engine::Ref<engine::Scroll> _strip = engine::make<engine::Scroll>(
      _tiles, engine::ScrollStyle{.axes = engine::Axes::Horizontal, .bounce = false});
  const engine::BoxRef _overlay = engine::stack({});
  const engine::BoxRef _details = engine::column({.across = engine::Align::Fill}, {});
};

// At the lower edge of a window: leads from one kind of units to another. Kinds count from 1.
engine::NodeRef kindBar(int current, std::function<void(int kind)> chosen,
                        const std::function<int(int kind)>& badge = {});

}  // namespace kite
