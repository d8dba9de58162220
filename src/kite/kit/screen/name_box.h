#pragma once
#include "kite/game/answers.h"
#include "kite/kit/screen/ui_module.h"

namespace kite {

struct NameQuestion {
  std::string title, prompt;
  std::string name = {};     // the present one, with which the field begins
  std::size_t longest = 15;  // characters
  bool words = false;        // may consist of several words
  // Gets only a name that may be sent: not empty, readable, without forbidden words.
  std::function<void(const std::string& name)> send = {};
  engine::NodeRef price = {};  // what it costs, below the field
};

// The key of what is wrong with a name; none of a good one.
const char* faultOfName(std::string_view name);

// The window that asks for a name: of the player, a carrier, a plan. It stays open until the answer
// comes, so that a refused name can be changed.
//   class PlanNameModule final : public NameBox {
//     void registerAll() override { closeOn<FormationRenameRsp>("ship_25"); }
//     NameQuestion question() override { return {.title = ..., .prompt = ..., .send = ...}; }
//   };
class NameBox : public UIModule {
 protected:
  virtual NameQuestion question() = 0;  // at every opening
  template <class... Answers>
  void closeOn(const std::string& tipKey = {}) {
    (on<Answers>(ifAskedHere([this, tipKey] { answered(tipKey); })), ...);
  }

 private:
  void doLoad() override;
  void answered(const std::string& tipKey);

  std::string _name;
};

}  // namespace kite
