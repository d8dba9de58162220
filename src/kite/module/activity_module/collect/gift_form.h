#pragma once
#include "kite/event/activity/collect.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/text/typed_text.h"
#include "kite/message/service/friends.h"

namespace kite::activity {

struct GiftFormStyle {
  bool findsByName = true;   // beside the lists of friends and corps members
  std::size_t longest = 30;  // characters of the message
  std::string hint = "feiR_1020";
  float textHeight = 88;
};

// Who gets a gift, and a few words for it. The window around it passes on what it hears:
//
//   on<FriendsSearchRsp>(ifAskedHere([this](auto& answer) { _form->found(answer.info); }));
//   on<EventName::REPLY_TO_ACT_CARDS>([this](auto& choice) { _form->choose(choice); });
class GiftForm final : public engine::Box {
 public:
  using Receiver = EventName::REPLY_TO_ACT_CARDS;
  explicit GiftForm(GiftFormStyle style = {});

  void choose(const Receiver& receiver);
  void found(const PlayerProfile& profile);  // the answer to a search by name
  void write(std::string message);
  void clear();

  // Nobody while a typed name has not been found yet.
  const Receiver& receiver() const { return _receiver; }
  // Tells the player if nobody is chosen.
  bool checkReceiver() const;
  std::string message() const { return std::string(trimmed(_message)); }

 private:
  engine::NodeRef nameLine();
  void take(const Receiver& receiver);
  void search();
  void show();

  const GiftFormStyle _style;
  Receiver _receiver{};
  std::string _name, _message;
  const engine::BoxRef _head = engine::stack({});
  engine::Ref<look::EditField> _nameField, _textField;
  engine::Ref<engine::Label> _chosen;
};

}  // namespace kite::activity
