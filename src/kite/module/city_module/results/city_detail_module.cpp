/*
 * Holds two windows. The first has merit rankings and help texts in nested tabs, where choosing a
 * ranking requests its list and the answer refreshes the page; its button opens the second. That
 * one turns through a table of illustrated pages, keeps the current page number in _page and
 * redraws picture, text, counter and buttons from it.
 */
#include "kite/kit/parts/dialog_parts.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/dialog_module.h"
#include "look/festive/banner.h"
#include "look/widgets/check_box.h"
#include "look/widgets/panel.h"

// The merit ranks and the help of the city war, and its illustrated guide.
namespace kite {
namespace {

using namespace engine;

Tab meritTab(const char* label, std::int32_t type) {
  // Page and request carry the same type, so that what is asked for is what this tab shows.
  return {.label = label, .page = meritPage(WorldMap, type), .chosen = [=] {
            cityWar().results.reqCityMeritListReq(1, type);
          }};
}

class CityDetailModule final : public TabUIModule {
  int firstTab() const override { return loadData<CityDetailMod>().index; }

  std::vector<Tab> getTabs() override {
    setTitle(getLang("cityBattle_1065"));
    return {{"cityBattle_1032",
             subTabs({meritTab("cityBattle_1034", 0), meritTab("cityBattle_1035", 1)})},
            {"cityBattle_1033",
             subTabs({{"warCenter_1002", helpPage(6)}, {"cityBattle_1083", helpPage(9)}})}};
  }

  void registerAll() override { refreshOn<CityMeritListRsp>(); }

  NodeRef initUI() override {
    auto guide =
        wideButton("cityBattle_1081", [] { open(CityWarGraphicMod{}); }, look::ButtonKind::Blue);
    return column({.across = Align::Fill}, {grow(TabUIModule::initUI()), look::bottomBar({guide})});
  }
};
const ModuleRow<CityDetailModule, CityDetailMod> details;

class CityWarGraphicModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("cityBattle_1081"));
    auto silence = look::checkBox(getLang("cityBattle_1082"), CityWarManager::isGuideSilenced(),
                                  [](bool on) { CityWarManager::silenceGuide(on); });
    return sheet({_room, row({.gap = 24}, {_previous, _counter, _next}), row({silence})});
  }

  Ref<look::Button> turner(const char* key, std::int32_t step) {
    return smallButton(key, [=, this] {
      // _page moves only if the table has the target row: from page 1 a step of -1 looks for 0,
      // finds nothing and stays.
      if (config<CityWarTujieCfg>().find(_page + step)) _page += step;
      refresh();
    });
  }

  void doRefresh() override {
    const auto* page = config<CityWarTujieCfg>().find(_page);
    _room->removeChildren();
    // Without a row the room stays empty, and counter and buttons keep what they had.
    if (!page) return;
    _room->add(look::festive::banner(look::festive::recipeOf(page->url, page->id), {560, 240},
                                     {getLang(page->menuUrl)}));
    _room->add(column({.across = Align::Fill, .height = 100}, {note(getLang(page->desc))}));
    _counter->setText("(" + getLang("common_10065", _page, config<CityWarTujieCfg>().size()) + ")");
    _previous->setGray(!config<CityWarTujieCfg>().find(_page - 1));
    _next->setGray(!config<CityWarTujieCfg>().find(_page + 1));
  }

  // Pages are looked up by number from 1 on, and the counter sets that number against the size of
  // the table, so the rows must be numbered without gaps.
  std::int32_t _page = 1;
  const BoxRef _room = column({.gap = 10, .across = Align::Fill}, {});
  const Ref<Label> _counter = make<Label>("", look::bodyText(20));
  const Ref<look::Button> _previous = turner("city_previous", -1), _next = turner("city_next", 1);
};
const ModuleRow<CityWarGraphicModule, CityWarGraphicMod> guide;

}  // namespace
}  // namespace kite
