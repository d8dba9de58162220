#pragma once
#include <memory>

#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/view.h"

namespace kite {

class ArmySettingPage;
class TroopManager;

// A picker or panel of the formation editor, in a window over it. It works on its own editor, is
// refreshed with it and leaves with it. The back key closes it and undoes nothing.
class SidePage : public View {
 public:
  void load() override;
  void unload() override;
  bool isOpen() const;  // the back key closes it without a word

 protected:
  SidePage(ArmySettingPage& editor, std::string name, std::string title,
           Close close = Close::ByButton)
      : _editor(editor), _name(std::move(name)), _title(std::move(title)), _close(close) {}
  virtual void closeClick() { unload(); }

  // Room of this height for a list.
  static engine::NodeRef listRoom(engine::NodeRef list, float height);

  ArmySettingPage& _editor;

 private:
  engine::NodeRef frame(engine::NodeRef content) override;

  const std::string _name, _title;
  const Close _close;
};

std::unique_ptr<SidePage> unitPicker(ArmySettingPage& editor, int loc);
std::unique_ptr<SidePage> officerPicker(ArmySettingPage& editor, int loc);
const char* whyNoOfficers(const TroopManager& troop);  // text key, for when none can be chosen
std::unique_ptr<SidePage> ammoPicker(ArmySettingPage& editor);
std::unique_ptr<SidePage> planPanel(ArmySettingPage& editor);
std::unique_ptr<SidePage> gatherPanel(ArmySettingPage& editor);
std::unique_ptr<SidePage> restraintAlert(ArmySettingPage& editor);

}  // namespace kite
