// Stand-ins in the corps answer a player who asks for a gift in the chat, and ask for one
// themselves now and then.
#include "kite/core/random.h"
#include "kite/rule/activity/collect/cards.h"
#include "kite/rule/chat/markup.h"
#include "kite/rule/role/looks.h"
#include "server/activity/collect/gifts.h"
#include "server/activity/tokens.h"
#include "server/answer.h"
#include "server/chat/chat.h"
#include "server/corps/corps.h"
#include "server/stand_ins.h"

namespace server {
namespace {

struct Ask {
  std::int32_t actId = 0, card = 0;
};

// What a line of the corps chat asks for, as a link or as a share.
std::optional<Ask> askIn(const ChatData& line) {
  if (line.channel != CorpsChannel) return {};
  if (line.contentInfo.type == PayloadContent) {
    // The two forms count their fields from 1 but place them differently. A share holds the link
    // in field 1 and the card in field 8, while a span holds the kind in field 1 and the card in
    // field 9.
    const SpanFields share(line.contentInfo.msg, '|');
    for (const auto& link : giftLinks)
      if (share.value(1) == link.share) return Ask{link.actId, share.value(8)};
    return {};
  }
  for (const auto& piece : splitMarkup(line.contentInfo.msg)) {
    if (piece.tag != 'E') continue;
    const auto span = SpanFields::ofSpan(piece.text);
    for (const auto& link : giftLinks)
      if (span.value(1) == link.kind) return Ask{link.actId, span.value(9)};
  }
  return {};
}

void answerAsk(Player& p, const ChatData& line) {
  const auto ask = askIn(line);
  if (!ask || isStandIn(p) || !runsFor(p, ask->actId)) return;
  const RoleId comrade = someStandIn(p);
  if (comrade == 0) return;
  // Kept on the asker's run because the gift is chosen when the deadline fires; missingCard then
  // tries this card first. A later request overwrites it.
  Run(p, ask->actId).set("askedFor", ask->card);
  Player(p.world, comrade).later(replyDelay(), giftThanks(ask->actId), p.id);
}

// A card that the comrade lacks and the player could spare, if there is one.
std::pair<std::int32_t, int> wantedCard(const Run& comrade, const Run& player) {
  const auto cards = cardsOf(player.state);
  for (int place = 1; place <= std::ssize(cards); ++place)
    if (const auto card = cards[std::size_t(place) - 1];
        canGiveCard(player.state, place) && tokensHeld(comrade, card) == 0)
      return {card, place};
  // With no suitable card, a random one is returned, which the comrade may hold already. The
  // caller therefore has to check the result again.
  const auto place = int(random(1, std::ssize(cards)));
  return {cards[std::size_t(place) - 1], place};
}

void askPlayer(Player& human) {
  std::vector<GiftLink> running;
  for (const auto& link : giftLinks)
    if (runsFor(human, link.actId)) running.push_back(link);
  const RoleId comrade = human.role.junTuanId != 0 ? someStandIn(human) : 0;
  if (running.empty() || comrade == 0) return;
  const auto& link = running[std::size_t(random(0, std::ssize(running) - 1))];
  Player standIn(human.world, comrade);
  const Run player(human, link.actId);
  // The list read here is filled by onceADay, so this holds a request back just where the delivery
  // calls that.
  if (hasGiftOfToday(player, comrade)) return;
  const auto looks = looksOf(standIn.role);
  // The order is fixed by the readers of the span: eight fields here, then the card as the ninth,
  // which is where askIn looks for it, and its place as the tenth.
  std::vector<SpanValue> fields{link.kind,  "Send a gift", comrade,   standIn.role.jueSeMing,
                                looks.head, looks.frame,   looks.cap, looks.glasses};
  std::string text = "Gifts are welcome! ";
  if (isCardActivity(link.actId)) {
    const Run comrades(standIn, link.actId);
    const auto [card, place] = wantedCard(comrades, player);
    if (tokensHeld(comrades, card) > 0) return;
    fields.insert(fields.end(), {card, place});
    text = "I still need " + markupSpan('i', {card, 0}) + ". Who can help? ";
  }
  act(standIn, ChatReq{{.channel = CorpsChannel,
                        .contentInfo = {GeneratedContent, text + markupSpan('E', fields)}}});
}

const Feature asks([] {
  onChat(answerAsk);
  habit("askForGift", 7200, askPlayer);
});

}  // namespace
}  // namespace server
