/*
 * Builds the rows of the circle: a card for a post, a card for a comment and the line that leads
 * to another page. The builders keep no state, so a page shows a changed post by building its row
 * again. Buttons and heads carry copies of the values they need; a press sends a request or calls
 * back into the page, and the answer reaches the page through its own listeners. PostCellStyle
 * decides whether a post gets buttons or only its numbers.
 */
#include "kite/module/circle_module/post_cell.h"

#include "kite/event/circle/circle.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/player_card.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/chat_module/chat_parts.h"

namespace kite {
namespace {

using namespace engine;

constexpr float headSide = 76, buttonHeight = 42;

// What posts and comments have in common about their writer. Id 0 stands for a writer who is not a
// player, and a tap on such a head does nothing.
struct Author {
  std::int64_t id;
  std::string name, corps;
  Looks looks;
};

bool isSelf(std::int64_t id) { return id == the<RoleManager>().getRoleId(); }

// Another player's head opens the chat's menu about that player, where there is a chat window.
NodeRef headOf(const Author& author) {
  auto head = playerHead(author.looks, headSide);
  // The tap comes after the author passed in here is gone, so the id and the name are copied.
  onTap(*head, [id = author.id, name = author.name] {
    if (id == 0) return;
    // The event for the chat's menu is sent only for another player, with the chat window open and
    // QuickReportMod closed. In the other cases the tap goes straight to lookAtPlayer.
    if (isSelf(id) || !isOpen<ChatMod>() || isOpen<QuickReportMod>()) return lookAtPlayer(id);
    dispatchEvent(EventName::CLICK_SOMEBODY_HEAD{id, name, ChatShowType::Circle});
  });
  return head;
}

NodeRef nameLine(const Author& author, const std::string& time) {
  auto name = look::bodyText(20);
  auto corps = look::quietText(17);
  name.lines = corps.lines = 1;
  return row({.gap = 8},
             {honoredName(author.id, author.name, name), grow(make<Label>(author.corps, corps)),
              make<Label>(time, look::quietText(16))});
}

// Returns null for empty markup. postCell relies on this to leave out the frame around a missing
// attachment.
NodeRef markupLine(const std::string& markup, float size) {
  return markup.empty()
             ? nullptr
             : chatLabel(markup, chatTextStyle(size), {.headType = ChatShowType::Circle});
}

NodeRef card(NodeRef left, Nodes lines) {
  return look::panel(
      {.padding = 12, .across = Align::Fill},
      {row({.gap = 12, .across = Align::Start},
           {std::move(left), grow(column({.gap = 6, .along = Align::Start, .across = Align::Fill},
                                         std::move(lines)))})});
}

NodeRef countButton(const std::string& name, const char* icon, std::int32_t count,
                    look::ButtonKind kind, std::function<void()> pressed) {
  auto button = look::button(formatNumber(count), std::move(pressed),
                             {.kind = kind, .height = buttonHeight, .width = 108, .icon = icon});
  button->setName(name);
  return button;
}

// A press only sends the request, with the opposite of the present state. Colour and number change
// when the page hears the answer and builds the row again, passing +1 or -1 as change for the
// floating number.
NodeRef likeButton(const CircleReportData& post, int change) {
  const bool isLiked = post.isLike == 1;
  auto button = countButton(
      "like", "thumb-up", post.likeCount,
      isLiked ? look::ButtonKind::Yellow : look::ButtonKind::Blue,
      [like = CircleLikeReq{post.id, isLiked ? UnlikePost : LikePost}] { request(like); });
  if (change == 0) return button;
  auto number =
      make<Label>(change > 0 ? "+1" : "-1", look::outlinedText(24, change > 0 ? COLOR_2 : COLOR_6));
  // The empty node gives the number a place of its own over the button. The number starts at
  // height 30, rises by 50 to 80 within 0.7 seconds and then removes itself.
  auto place = make<Node>();
  place->add(number);
  number->setPosition(0, 30)->run(sequence({moveBy(0.7, {0, 50}), removeSelf()}));
  return stack({}, {button, place});
}

NodeRef deleteButton(std::int64_t id) {
  // Only the id is kept, so the request does not depend on the row still being there when the
  // player confirms.
  const auto askFirst = [id] {
    ask({.name = "ChatReportCell:onClickBtnClick",
         .text = getLang("chat_report_1041"),
         .yes = [id] { ChatReportManager::sendOrTell(CircleReportDeleteReq{id}); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  };
  return look::roundButton("trash-can", askFirst, look::ButtonKind::Red, buttonHeight)
      ->setName("deletePost");
}

NodeRef foot(const CircleReportData& post, const PostCellStyle& style) {
  // Without a comment action the row is for reading only: both counts are plain labels and there
  // is no like or delete button either.
  if (!style.comment)
    return row({.gap = 18, .along = Align::Start},
               {make<Label>(getLang("codeWord_2", post.likeCount), look::quietText(16)),
                make<Label>(getLang("codeWord_3", post.commCount), look::quietText(16))});
  // A post with role id 0 still shows its comment button and count, but pressing the button does
  // nothing.
  const auto comment = [act = style.comment, hasAuthor = post.roleId != 0] {
    if (hasAuthor) act();
  };
  // Deleting needs both the page's permission and the player as the author; canDelete alone is not
  // enough.
  return row({.gap = 10}, {style.canDelete && isSelf(post.roleId) ? deleteButton(post.id) : nullptr,
                           space(), likeButton(post, style.likeChange),
                           countButton("comments", "chat-bubble", post.commCount,
                                       look::ButtonKind::Blue, comment)});
}

}  // namespace

// A post that is not by a player gets a fixed name, id 0 and a megaphone instead of a head,
// whatever its other author fields hold. For a player the corps name is used only if there is a
// corps id.
NodeRef postCell(const CircleReportData& post, const PostCellStyle& style) {
  const bool isByPlayer = post.postType == post.byPlayer;
  const auto author = isByPlayer ? Author{post.roleId, post.name,
                                          post.corpsId != 0 ? post.corpsName : "", post.headerId}
                                 : Author{0, getLang("codeWord_14"), "", {}};
  const auto time = style.hasFullDate ? formatDateTime(double(post.postTime))
                                      : formatTimeToStr(double(post.postTime));
  const auto attachment = markupLine(post.comment, 18);
  return card(column({.gap = 6},
                     {isByPlayer ? headOf(author) : brassIcon("megaphone", headSide),
                      style.isHot ? make<Label>(getLang("circle_hot"), look::bodyText(16, COLOR_5))
                                  : nullptr}),
              {nameLine(author, time), markupLine(post.title, 20),
               attachment ? look::inset({.padding = {10, 8}, .across = Align::Fill}, {attachment})
                          : nullptr,
               foot(post, style)});
}

NodeRef commentCell(const BoardMessage& comment) {
  const Author author{comment.publisherId, comment.publisherName, comment.corpsName,
                      comment.publisherHead};
  // The text is split into pieces first so that touching can be switched off for each of them.
  // Post titles and attachments go through markupLine, which makes no such change.
  auto pieces = generateWordMsgToTable(comment.content).pieces;
  for (auto& piece : pieces) piece.touchable = false;
  return card(headOf(author), {nameLine(author, formatTimeToStr(double(comment.timestamp))),
                               chatLabel(std::move(pieces), chatTextStyle(19))});
}

// Any marker other than NextPageMarker leads back. The callback gets a step and not a page number,
// so the caller has to add it to the page the row was built for.
NodeRef pageMarkerCell(std::int32_t marker, std::function<void(int step)> turn) {
  const bool isNext = marker == NextPageMarker;
  return moreRow([=] { turn(isNext ? 1 : -1); }, 60, isNext ? "common_10023" : "common_10084");
}

}  // namespace kite
