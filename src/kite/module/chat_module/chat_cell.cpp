/*
 * Builds the nodes for one chat message, in a full form with head, title line and bubble, and in a
 * short form with a name before the bubble. Both parse the shown text into coloured pieces first,
 * and the full form also looks up the quiz that the text may name. The result is gathered in a
 * small struct which the part builders read, each deciding by sender and kind of message. A
 * builder returns null for a part that isn't wanted. Nothing is kept here afterwards: what must
 * outlive the building is copied into the tap handlers.
 */
#include "kite/module/chat_module/chat_cell.h"

#include "kite/config/chat/chat.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/honors.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/screen/player_card.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/module/chat_module/chat_parts.h"
#include "kite/module/corps_module/corps_parts.h"
#include "look/chat.h"
#include "look/icons.h"

namespace kite {
namespace {

using namespace engine;

constexpr float cellWidth = 640, headSide = 72, widestText = 402, titleWidth = 528, holdSeconds = 2;
constexpr float quickNameWidth = 170;
constexpr int systemQuality = 3, quizQuality = 4;
constexpr std::int32_t firstFramedBubble = 2;

// What the parts of a cell need to know.
struct ChatCellInfo {
  // A reference, so this struct is good just while the cell is being built. Handlers that run
  // later must capture a copy of the ChatRef, not the struct.
  const ChatRef& message;
  bool isOwn;
  ChatText text = {};
  const qiangdaCfg* quiz = nullptr;

  const ChatPlayerInfo& sender() const { return message->senderInfo; }
  // A sender id of 0 isn't enough, the text must also name a known quiz or ask for the NPC's head.
  // The head and the title test this before isFromSystem, so the quiz master's look wins.
  bool isFromQuizMaster() const { return sender().playerId == 0 && (quiz || text.npcHead); }
  bool hasFrame() const { return sender().chatBoxId >= firstFramedBubble; }
};

// The player's own head opens their card at once. For others the message is first handed to
// FriendsManager, then a private chat opens the card, while elsewhere an event asks for the menu
// of actions.
void tapHead(const ChatMessage& message) {
  const auto& sender = message.senderInfo;
  if (sender.playerId == the<RoleManager>().getRoleId()) return lookAtPlayer(sender.playerId);
  the<FriendsManager>().setInformContent({sender.playerId, message.contentInfo.msg});
  if (message.channel == PrivateChannel) return lookAtPlayer(sender.playerId);
  dispatchEvent(EventName::CLICK_SOMEBODY_HEAD{
      sender.playerId, sender.name,
      message.mapId >= 1 ? ChatShowType::CrossServer : ChatShowType::Chat});
}

NodeRef headOf(const ChatCellInfo& cell) {
  if (cell.isFromQuizMaster())
    return make<Sprite>(look::chat::sign("graduate-cap", quizQuality, headSide));
  if (cell.message->isFromSystem())
    return make<Sprite>(look::chat::sign("radio-tower", systemQuality, headSide));
  auto head = playerHead(looksOf(cell.sender()), headSide);
  head->setName("head" + cell.sender().name);
  // Id and name are captured by value since the cell info is gone when the hold ends. Holding
  // one's own head does nothing.
  const auto held = [isOwn = cell.isOwn, id = cell.sender().playerId, name = cell.sender().name] {
    if (!isOwn) dispatchEvent(EventName::Chat_SelectPlayer{id, name});
  };
  onTap(*head, [message = cell.message] { tapHead(*message); },
        {.look = TapStyle::Look::Bright, .holdSeconds = holdSeconds, .held = held});
  return head;
}

NodeRef titleWord(const std::string& text, Color color, float size = 17) {
  return text.empty() ? nullptr : make<Label>(text, look::bodyText(size, color));
}

// In the corps channel everybody is of one corps, so the post stands in its place.
std::string corpsOrPost(const ChatMessage& message) {
  // Without a corps the text is empty. Outside the corps channel it is the corps's name in
  // brackets. Inside it, just the two posts tested below are named, and other members get nothing.
  const auto& [corpsId, corpsName, post] = message.senderInfo.groupInfo;
  if (corpsId == 0) return {};
  if (message.channel != CorpsChannel) return corpsName.empty() ? "" : "[" + corpsName + "]";
  return post == GameDef::CORPS_POS_1 || post == GameDef::CORPS_POS_2 ? "[" + postName(post) + "]"
                                                                      : "";
}

// A sender who wears the corps's title shows it instead of the corps's name, as the line is short.
NodeRef corpsOf(const ChatMessage& message) {
  const auto& sender = message.senderInfo;
  auto title = message.channel == CorpsChannel
                   ? nullptr
                   : corpsTitleIcon(sender.guajianId, sender.gjName, 24);
  return title ? title : titleWord(corpsOrPost(message), look::palette::cyan, 16);
}

Nodes badgesOf(const ChatMessage& message) {
  const auto& sender = message.senderInfo;
  // An instructor's tag replaces all other badges.
  if (sender.isInstructor == 1) return {look::chat::tag(getLang("chat_instructor"))};
  const bool isReturning = sender.isBackPlayer != 0 && message.mapId != 1;
  // The key is made from the id, so city 3 looks for "cityExpand_3". If there is no such text, the
  // badge is left out.
  const auto pub = "cityExpand_" + std::to_string(sender.pubCityId);
  return {createJunXianNode(sender.junxian),
          createVipNode(sender.vipLevel),
          sender.isLeader != 0 ? brassIcon("flying-flag", 20) : nullptr,
          sender.isTupo != 0 ? brassIcon("laurels", 20) : nullptr,
          isReturning ? look::chat::tag(getLang("chat_returning")) : nullptr,
          findLang(pub).empty() ? nullptr
                                : titleWord(getLang("common_10119", getLang(pub)), COLOR_2, 15)};
}

NodeRef titleOf(const ChatCellInfo& cell) {
  constexpr float gap = 7;
  const auto& message = *cell.message;
  Nodes parts, badges;
  if (cell.isFromQuizMaster()) {
    // An untitled quiz shows just the second text, without the first one and the space between
    // them.
    const bool isUntitled = cell.quiz && cell.quiz->leixing == qiangdaCfg::untitled;
    parts = {titleWord((isUntitled ? "" : getLang("chat_0015") + " ") + getLang("chat_0016"),
                       getQualityColor3b(quizQuality))};
  } else if (message.isFromSystem()) {
    parts = {titleWord(getSenderName(message.contentInfo.msg), COLOR_5)};
  } else {
    parts = {corpsOf(message),
             cell.sender().nameBoxId > 1
                 ? framedName(cell.sender().name, cell.sender().nameBoxId, look::bodyText(16))
                 : titleWord(cell.sender().name, cell.isOwn ? COLOR_5 : COLOR_1)};
    badges = badgesOf(message);
  }
  const auto sent = double(message.contentInfo.sendTime);
  const bool isOld = sent < double(getZeroTime(getServerTime()));  // of an earlier day
  // The time is put last here, before any badge is added, so that its width is already taken off
  // the room when the badges are tried.
  parts.push_back(
      make<Label>(sharedTime(isOld ? "%m-%d %H:%M" : "%H:%M", sent), look::quietText(15)));
  // Badges for which the line has no room are left out.
  float room = titleWidth;
  // Each part costs its width plus one gap, and a null part costs nothing. The room is reduced
  // even when a part doesn't fit, so it stays negative and every later badge is refused too. With
  // 50 left, a badge of 60 brings it to 50 - 67 = -17, and a following one of 20 is dropped
  // although it would have fitted.
  const auto fits = [&](const NodeRef& part) {
    if (part) room -= part->wantedSize(Node::unlimited).width + gap;
    return room >= 0;
  };
  // Corps, name and time are counted but never dropped. The algorithm takes a copy of the lambda,
  // which still reduces the same room because it captures by reference.
  std::ranges::for_each(parts, fits);
  // Each accepted badge goes before the last element, which is the time. So the badges keep their
  // own order and the time stays at the end.
  for (auto& badge : badges)
    if (fits(badge)) parts.insert(parts.end() - 1, std::move(badge));
  return row({.gap = gap, .height = 24}, std::move(parts));
}

NodeRef wordsOf(const ChatCellInfo& cell, bool isOnBrass) {
  auto pieces = cell.text.pieces;
  auto style = chatTextStyle();
  // On a brass ground the pieces lose their own colors and take that of the brass style.
  if (isOnBrass) {
    style = look::brassText(chatContentSize);
    for (auto& piece : pieces) piece.color = style.color;
  }
  auto label = chatLabel(std::move(pieces), style, {cell.message});
  // The text is measured without a width first. Only a text wider than 402 gets that width and
  // wraps, so a short one keeps a bubble as narrow as itself.
  if (label->textWidth() > widestText) {
    style.width = widestText;
    label->setStyle(style);
  }
  return label;
}

// Needs cell.quiz to be set. The caller makes sure of that by testing it together with isQuestion.
NodeRef quizOf(const ChatCellInfo& cell) {
  auto question =
      row({.gap = 8, .width = widestText},
          {grow(chatLabel(cell.text.pieces, look::bodyText(chatContentSize), {cell.message})),
           make<Label>("?", look::titleText(32))});
  // A quiz without answers to choose from shows the question alone.
  if (!cell.quiz->hasAnswers()) return question;
  const auto answer = [](const char* letter, const std::string& key) -> NodeRef {
    return row({.gap = 8, .along = Align::Start, .height = 28},
               {titleWord(letter, COLOR_5, 18), make<Label>(getLang(key), chatTextStyle(18))});
  };
  const auto& quiz = *cell.quiz;
  return column({.gap = 6, .across = Align::Fill, .width = widestText},
                {question, inColumns({answer("A:", quiz.answerA), answer("B:", quiz.answerB),
                                      answer("C:", quiz.answerC), answer("D:", quiz.answerD)},
                                     2)});
}

NodeRef bubbleOf(const ChatCellInfo& cell) {
  using namespace look::chat;
  const auto& message = *cell.message;
  // A red packet stands without a bubble, so this comes before any choice of frame or color.
  if (cell.text.isRedPacket()) return wordsOf(cell, false);
  // The sender's own frame beats the horn's look, and a quiz message never gets a frame. A horn
  // from a sender with bubble 2 therefore keeps that frame and the normal text colors, and just
  // the megaphone added below marks it as a horn.
  const bool isFramed = cell.hasFrame() && !cell.quiz, isHorn = message.isHorn() && !isFramed;
  // A voice message shows its audio bar, and beneath it the words once isTran is set.
  const auto clip = [&]() -> NodeRef {
    auto bar = createAudioNode(message, cell.isOwn);
    return message.isTran ? column({.gap = 4}, {bar, wordsOf(cell, false)}) : bar;
  };
  auto content = message.isVoice()                      ? clip()
                 : cell.quiz && cell.quiz->isQuestion() ? quizOf(cell)
                                                        : wordsOf(cell, isHorn);
  if (message.isHorn()) {
    auto horn = look::icon("megaphone", 30, {look::shades(look::palette::red), 1.5f, 1});
    content = row({.gap = 6}, {content, make<Sprite>(horn)});
  }
  if (isFramed) return chatBubble(cell.sender().chatBoxId, content);
  // The first match wins: quiz, horn, system, own, others. A system message sent as a horn is thus
  // drawn in the horn's colors.
  const auto& colors = cell.quiz                ? quizBubble
                       : isHorn                 ? hornBubble
                       : message.isFromSystem() ? systemBubble
                       : cell.isOwn             ? ownBubble
                                                : othersBubble;
  return stack({.padding = {14, 9}},
               {grow(bubble(colors, cell.isOwn ? Pointer::Right : Pointer::Left)), content});
}

NodeRef translateButton(const ChatCellInfo& cell) {
  const auto& message = *cell.message;
  // In the isFanti edition the button also needs isFantiGloal; the Japanese edition and those not
  // abroad never have it.
  const bool editionHasIt = isAbroad() && !isJapan() && (!isFanti() || isFantiGloal());
  if (!editionHasIt || cell.isOwn || message.isFromSystem() || message.isVoice() ||
      message.contentInfo.type != TypedContent)
    return nullptr;
  const auto translate = [message = cell.message] {
    // The first tap finds no translation and just asks the server for one. Once newMsg is filled,
    // a tap flips between the two texts without a request, and the event tells listeners that the
    // shown text has changed.
    if (message->newMsg.empty()) return the<ChatManager>().reqTranslation(*message);
    message->isTran = !message->isTran;
    dispatchEvent(EventName::CHAT_CHANGE_TRANSLATION{message});
  };
  auto button = look::roundButton("earth-asia-oceania", translate);
  button->setName("translate");
  return button;
}

}  // namespace

NodeRef quickChatCell(const ChatRef& message) {
  using namespace look::chat;
  const auto& sender = message->senderInfo;
  const bool isSystem = message->isFromSystem();
  const auto name = (isSystem ? getSenderName(message->contentInfo.msg) : sender.name) + ":";
  auto speaker = make<Label>(
      name, look::fitted(name, look::bodyText(18, isSystem ? COLOR_5 : COLOR_1), quickNameWidth));

  // Passed as not own, so even the player's own lines look like everybody's here. The quiz stays
  // null as well, and a question appears as plain words.
  ChatCellInfo cell{message, false};
  cell.text = generateWordMsgToTable(message->shownText(), {.roleId = sender.playerId});
  auto content =
      message->isVoice() ? createAudioNode(*message, false) : wordsOf(cell, message->isHorn());
  if (message->isHorn())
    content = row({.gap = 6}, {content, make<Sprite>(look::icon("megaphone", 24))});
  if (!cell.text.isRedPacket())
    content = stack({.padding = {12, 6}}, {grow(bubble(message->isHorn() ? hornBubble
                                                       : isSystem        ? systemBubble
                                                                         : othersBubble,
                                                       Pointer::None)),
                                           content});
  // The name's column has a fixed width and the name is pushed to its right end, so the bubbles of
  // all lines start at the same place.
  return row({.gap = 10, .padding = {14, 0}, .along = Align::Start, .width = cellWidth},
             {row({.along = Align::End, .width = quickNameWidth}, {speaker}), content});
}

NodeRef chatCell(const ChatRef& message) {
  const auto& sender = message->senderInfo;
  // A system message never counts as own, whatever sender id it carries.
  ChatCellInfo cell{message,
                    !message->isFromSystem() && sender.playerId == the<RoleManager>().getRoleId()};
  ChatTextStyle style{.roleId = sender.playerId};
  // Must come before the text is parsed, as the pieces are made with this style. A framed bubble
  // brings its own text color.
  if (cell.hasFrame()) style.color = bubbleTextColor(sender.chatBoxId);
  cell.text = generateWordMsgToTable(message->shownText(), style);
  // An unknown question id leaves the quiz null, and the message is then drawn as ordinary words.
  if (cell.text.specialType == ChatText::Special::Quiz)
    cell.quiz = config<qiangdaCfg>().find(cell.text.questionId);

  const Align side = cell.isOwn ? Align::End : Align::Start;
  Nodes parts{headOf(cell),
              column({.gap = 3, .across = side},
                     {titleOf(cell), row({.gap = 8}, {bubbleOf(cell), translateButton(cell)})})};
  // The head comes first for others and last for the player's own message. With the alignment to
  // the end this mirrors the whole cell.
  if (cell.isOwn) std::swap(parts[0], parts[1]);
  return row(
      {.gap = 16, .padding = {14, 0}, .along = side, .across = Align::Start, .width = cellWidth},
      std::move(parts));
}

}  // namespace kite
