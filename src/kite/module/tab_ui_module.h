#pragma once
#include "kite/module/base_window.h"
#include "kite/module/tab_host.h"

namespace kite {

// A full-screen window with tabs. Most write setTitle() and getTabs(), and firstTab() where the
// load data chooses one.
class TabUIModule : public BaseWindow {
 protected:
  virtual std::vector<Tab> getTabs() = 0;
  virtual int firstTab() const { return 1; }
  virtual look::TabsStyle tabsStyle() const { return {}; }
  TabHost& tabs() { return *_tabs; }

  engine::NodeRef initUI() override;
  void doLoad() override;
  void doUnLoad(Reopen reopen) override;
  void doRefresh() override;

 private:
  std::unique_ptr<TabHost> _tabs;
};

}  // namespace kite
