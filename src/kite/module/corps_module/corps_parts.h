#pragma once
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/people.h"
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
inline std::string outOf(std::int64_t value, std::int64_t most) {
  return grouped(value) + " / " + grouped(most);
}
std::string postName(std::int32_t post);
PersonInfo personOf(const CorpsMember& member);
PersonInfo personOf(const CorpsApplicant& player);
// Lets the player choose a member of the corps. The list must have been asked for.
void pickMember(const char* buttonKey, std::function<void(const PersonInfo&)> chosen);

// The button at the right end of a row.
engine::Ref<look::Button> rowButton(const char* textKey, std::function<void()> pressed,
                                    look::ButtonKind kind = look::ButtonKind::Yellow);
// One that shows its price, and leads to where there is more if the player can't pay it.
engine::Ref<look::Button> pricedButton(const char* textKey, ItemCount price,
                                       std::function<void()> pay);
// Asks before gold is spent; what costs nothing is done at once.
void spendGold(const std::string& question, std::int64_t gold, std::function<void()> pay);

// Figures side by side, each below its caption (a text key).
struct CaptionedFigure {
  const char* caption;
  std::string value;
};
engine::NodeRef figureLine(const std::vector<CaptionedFigure>& figures);
// The same on a panel, for the head of a page.
engine::NodeRef figureHeader(const std::vector<CaptionedFigure>& figures,
                             engine::NodeRef right = {});
// What a player has typed, drawn as it stands.
engine::NodeRef typedText(const std::string& text, const char* noneKey = "team_no_notice");
engine::Ref<look::EditField> textField(const char* hintKey, const std::string& value,
                                       std::size_t longest);
std::string cleanText(const look::EditField& field);
// A small window that asks for a text. It closes before `send` is called, never with an empty one.
struct TextQuestion {
  const char *title, *hint, *button;
  std::size_t longest = longestCorpsNotice;
  std::function<void(const std::string&)> send;
  std::string value = {};
  engine::NodeRef below = {};
};
void askForText(TextQuestion question);

}  // namespace kite
