#pragma once
#include "kite/game/answers.h"
#include "kite/kit/drafts.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/corps/corps_windows.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/module/corps_module/corps_entry.h"
#include "look/emblem.h"
#include "look/widgets/edit_field.h"

// What the windows of a corps have in common.
namespace kite {

struct MemberWindows;
const MemberWindows& corpsMemberWindows();

inline TeamManager& team() { return the<TeamManager>(); }
inline const engine::Owner& corpsPopups() { return team(); }  // they close when the player leaves
const CorpsInfoRsp& corpsRecord();                            // an empty one until it has arrived

look::Emblem emblemOf(std::int32_t iconId, std::int32_t borderId);
engine::NodeRef emblemPicture(std::int32_t iconId, std::int32_t borderId, float height);
std::string postName(std::int32_t post);
PersonInfo personOf(const CorpsMember& member);
PersonInfo personOf(const CorpsApplicant& player);
// Lets the player choose a member of the corps. The list must have been asked for.
void pickMember(const char* buttonKey, std::function<void(const PersonInfo&)> chosen);

// A chief can leave only as the last member. Nothing if the player can leave.
std::string whyNoExit();
// That ends the corps: after a warning, and behind the safe lock.
void askToDisband(std::function<void()> leave);

// What a player has typed, drawn as it stands.
engine::NodeRef typedText(const std::string& text, const char* noneKey = "team_no_notice");
engine::Ref<look::EditField> textField(const char* hintKey, const std::string& value,
                                       std::size_t longest);
std::string cleanText(const look::EditField& field);
// Listens for the answer that closes the window below: answeredBy<Rsp>().
using TextAnswer = std::function<void(const engine::Owner& listener)>;
// A small window that asks for a text. It closes with the answer, so that a refused text can be
// changed.
struct TextQuestion {
  const char *title, *hint, *button;
  std::size_t longest = longestCorpsNotice;
  std::function<void(const std::string&)> send;
  TextAnswer answer = {};  // none: the window closes at once
  std::string value = {};
  ItemCount price = {};  // stands on the button, with what the player has above it
  engine::NodeRef below = {};
  // Tells the player why a text can't be sent; then the window stays.
  std::function<bool(const std::string&)> refuses = {};
  bool mayBeEmpty = false;
  std::string* draft = nullptr;  // takes the place of `value`
};
void askForText(const TextQuestion& question);
void closeText();
// `accepts` is for a message that can also be a refusal, or come from somebody else.
template <class Answer>
TextAnswer answeredBy(std::function<bool(const Answer&)> accepts = {}) {
  return [accepts](const engine::Owner& listener) {
    the<EventManager>().addEventListener<Answer>(listener, ifAskedHere([accepts](auto& answer) {
                                                   if (!accepts || accepts(answer)) closeText();
                                                 }));
  };
}

}  // namespace kite
