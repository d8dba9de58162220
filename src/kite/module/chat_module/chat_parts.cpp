/*
 * Builds the pieces of a chat line: text with links that can be tapped, badges, and the bar of a
 * voice clip. Markup is first parsed into pieces, and a tap on a piece goes to chatInfoLinkto()
 * with the context given at creation.
 */
#include "kite/module/chat_module/chat_parts.h"

#include "kite/kit/edition.h"
#include "kite/manager/chat/recorder_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/chat/chat.h"
#include "look/chat.h"
#include "look/icons.h"

namespace kite {

using namespace engine;

Ref<Label> chatLabel(RichPieces pieces, TextStyle style, LinkContext context) {
  auto label = make<Label>("", std::move(style));
  label->setPieces(std::move(pieces));
  label->onPiece([context](std::string name, Point) { chatInfoLinkto(name, context); });
  return label;
}

Ref<Label> chatLabel(std::string_view markup, TextStyle style, LinkContext context) {
  return chatLabel(generateWordMsgToTable(markup).pieces, std::move(style), std::move(context));
}

NodeRef createVipNode(std::int32_t level) {
  // The Japanese edition has no such badge at any level, so callers must accept null for levels
  // above 0 too.
  if (level <= 0 || isJapan()) return nullptr;
  return look::chat::tag(getLang("chat_vip", level));
}

NodeRef createJunXianNode(std::int32_t junxian) {
  // A rank that the config does not know gets no badge either.
  if (junxian <= 0 || !config<JunXianCfg>().find(junxian)) return nullptr;
  constexpr int ranksToAnIcon = 4;
  // Ranks 1 to 4 share the first icon, 5 to 8 the second, and everything from 9 the third.
  return brassIcon("rank-" + std::to_string(std::min(3, 1 + (junxian - 1) / ranksToAnIcon)), 22);
}

NodeRef createAudioNode(const ChatMessage& message, bool isOwn) {
  const auto voiceId = message.contentInfo.voiceId;
  const auto seconds = std::clamp(message.contentInfo.duration, 0, longestClipSeconds);
  auto speaker = make<Sprite>(look::icon("speaker", 26));
  auto length = make<Label>(std::to_string(seconds) + "\"", look::bodyText(18));
  auto dot = make<look::Plate>(look::picture::dot());
  dot->setVisible(!isOwn && !the<RecorderManager>().isVoiceRead(voiceId));
  if (isOwn) speaker->setScale(-1, 1);
  // The bar grows with the clamped length, so a clip of 5 seconds is 130 wide.
  const BoxStyle style{.gap = 6, .width = 80 + 10 * float(seconds), .height = 30};
  auto bar =
      isOwn ? row(style, {length, space(), speaker}) : row(style, {speaker, space(), length, dot});
  bar->setName("voiceClip");

  onTap(*bar, [voiceId, &speaker = *speaker, &dot = *dot] {
    if (!the<RecorderManager>().playRecord(voiceId)) return;
    dot.setVisible(false);
    // Checked once per pulse of 0.4 seconds, so the blinking may outlast the clip by that much.
    const auto stopWhenOver = [voiceId, &speaker] {
      if (the<RecorderManager>().getPlayingId() != voiceId) speaker.stop("playing");
    };
    speaker.run(forever(sequence({fadeTo(0.2, 90), fadeTo(0.2, 255), call(stopWhenOver)})),
                "playing");
  });
  return bar;
}

}  // namespace kite
