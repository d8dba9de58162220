#pragma once
#include "kite/event/corps/war.h"
#include "kite/module/tab_host.h"

namespace kite {

// Lists of a war under small tabs, above a footer that is made anew at each refresh. When the war
// reaches another stage, the list that is shown is asked for again.
class WarListsPage final : public BasePage {
 public:
  WarListsPage(std::int32_t war, std::vector<Tab> lists, std::function<engine::NodeRef()> footer)
      : _war(war), _footer(std::move(footer)), _lists(std::move(lists), {.height = 44}) {
    _lists.setContainer(_room);
  }

  void load() override {
    BasePage::load();
    _lists.load();
  }
  void unload() override {
    _lists.unload();
    BasePage::unload();
  }

 private:
  void registerAll() override {
    on<EventName::CORPS_WAR_NEWS>([this](auto& news) {
      if (news.war == _war && news.what == EventName::CORPS_WAR_NEWS::Stage) _lists.askAgain();
    });
  }
  engine::NodeRef initUI() override {
    return engine::grow(
        engine::column({.across = engine::Align::Fill}, {engine::grow(_room), _foot}));
  }
  void doRefresh() override {
    _lists.refresh();
    _foot->removeChildren();
    _foot->add(_footer());
  }

  const std::int32_t _war;
  const std::function<engine::NodeRef()> _footer;
  const engine::BoxRef _room = engine::stack({}),
                       _foot = engine::column({.across = engine::Align::Fill}, {});
  TabHost _lists;
};

}  // namespace kite
