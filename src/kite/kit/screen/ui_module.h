#pragma once
#include <any>

#include "kite/kit/screen/module_cfg.h"
#include "kite/kit/screen/view.h"

namespace kite {

// A screen that the module manager opens, closes and frees. Its load data is the struct that it is
// opened with: open(BagMod{.index = 2}).
class Modulable : public View {
 public:
  void load(std::any loadData);
  void unload() override { unload(Reopen::No); }
  // Reopen::Yes: the screen opens again at once, mostly as a new object.
  void unload(Reopen reopen);

  void setModuleCfg(const ModuleCfg* row) { _moduleCfg = row; }
  const ModuleCfg& getModuleCfg() const { return *_moduleCfg; }
  std::string_view getModuleName() const { return _moduleCfg->moduleName; }

  void close();
  // What the back key does to an open module whose row allows it.
  virtual void onBackKey() { close(); }

 protected:
  virtual void doLoad() {}
  virtual void doUnLoad(Reopen) {}
  // Tells that the screen is open. One that opens over several frames tells it later.
  virtual void loadedEvent();

  // The load data; that of a screen opened by name or number is a fresh one.
  template <class Mod>
  const Mod& loadData() const {
    static const Mod fresh{};
    const Mod* given = std::any_cast<Mod>(&_loadData);
    return given ? *given : fresh;
  }
  bool hasStartPos() const { return _moduleCfg->hasStartPos && _moduleCfg->hasStartPos(_loadData); }

 private:
  const ModuleCfg* _moduleCfg = nullptr;
  std::any _loadData;
};

// A module with a place on one of the layers.
class UIModule : public Modulable {
 protected:
  // Shows the screen: builds it the first time, and refreshes it.
  void doLoad() override;
  // Takes it off its layer. Content, actions and listeners of its nodes wait for the next opening.
  void doUnLoad(Reopen reopen) override;
  virtual void toAdd();
};

}  // namespace kite
