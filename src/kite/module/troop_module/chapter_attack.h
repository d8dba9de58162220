#pragma once
#include "kite/game/processable.h"
#include "kite/manager/campaign/fight_manager.h"

namespace kite {

class ArmySettingPage;

// Sends the editor's troop into a battle of the campaign, or to sweep it. Where energy or attempts
// are missing it offers them, and goes on by itself once that very purchase is answered.
class ChapterAttack final : public Processable {
 public:
  explicit ChapterAttack(ArmySettingPage& editor) : _editor(editor) {}
  void unload() override;

  void onAttack() { run(Action::Attack, Offer::Yes); }
  void onSaoDangButton() { run(Action::Sweep, Offer::Yes); }
  bool checkSandangOpen() const;
  void setGoldRepair(GoldRepair repair) { _goldRepair = repair; }

 private:
  enum class Action : std::uint8_t { Attack, Sweep };
  enum class Offer : bool { No, Yes };
  enum class Lack : std::uint8_t { Nothing, Energy, Attempts };
  struct Purchase {
    Lack of;
    Action resumes;
  };

  void registerAll() override;
  void run(Action action, Offer offer);
  Lack lack() const;
  void offer(Purchase purchase);
  void resume(Lack bought);
  void fight() const;
  void guideFight() const;
  void sweep() const;

  ArmySettingPage& _editor;
  std::optional<Purchase> _awaited;
  GoldRepair _goldRepair = GoldRepair::No;
};

}  // namespace kite
