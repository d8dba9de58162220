/*
 * Keeps a player's mails in the Mailbox of their state and answers the client's requests to list,
 * read, delete, send and collect them. A template mail or a letter between players is first built
 * as a MailRecord and then passes through deliver, which stores it and pushes its list entry to
 * the client. Ids and times are given by store alone, which also makes room beforehand. List
 * entries go out without their content; the full text follows when one mail is read. References
 * into the mailbox last only until mails are added or removed, so they are used up at once.
 */
#include "server/service/mail.h"

#include <algorithm>
#include <set>

#include "engine/utf8.h"
#include "kite/core/find.h"
#include "kite/message/bag/bag.h"
#include "kite/message/service/friends.h"
#include "kite/message/service/mail.h"
#include "kite/rule/common.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/raid.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/command.h"
#include "server/full_list.h"
#include "server/names.h"
#include "server/officer/officers.h"
#include "server/open_days.h"
#include "server/service/friends.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr std::size_t mostMails = 100;  // sent, and received
constexpr std::size_t mostReceivers = 10, mostContacts = 6;
constexpr std::size_t previewLength = 60;  // characters
constexpr std::int32_t welcomeMail = 1, giftMail = 2;
constexpr auto standInReplies = "mailReply";

// Ids count up from lastId and aren't reused after a deletion. As new mails are appended, the
// order by age is also the order by id.
struct Mailbox {
  std::vector<MailRecord> mails;  // the oldest first
  std::int64_t lastId = 0;
  bool wasWelcomed = false;
};

// Moves the end forward by whole characters, so that the cut doesn't fall inside one that takes
// several bytes.
std::string previewOf(const std::string& text) {
  std::size_t end = 0;
  for (std::size_t i = 0; i < previewLength; ++i) end = engine::characterAfter(text, end);
  return text.substr(0, end);
}

// The arguments 5 and nameOf(7) become "5#b#7". The "#" after the last one is dropped.
std::string joined(const std::vector<MailArgument>& arguments) {
  std::string all;
  for (const auto& argument : arguments) all += argument.encoded + '#';
  if (!all.empty()) all.pop_back();
  return all;
}

// Works on its own copy, so clearing the content leaves the stored mail intact. The content of a
// template mail is its arguments, not readable text; they go into the preview uncut, since
// shortening them could lose one.
MailRecord listEntry(const World& world, MailRecord mail) {
  mail.oppsiteName = nameToday(world, mail.oppsiteId, mail.oppsiteName);
  mail.contentBrief = mail.cfgId != 0 ? mail.content : previewOf(mail.content);
  mail.content.clear();
  return mail;
}

bool isLetter(const MailRecord& mail) { return mail.oppsiteId != 0; }  // from or to a player

// There is room for so many sent and so many received mails. Where the game itself has written the
// most, its mails go, and of each writer those that were read go first. One with something to
// collect takes no room and never goes.
void makeRoom(Player& p, MailType type) {
  std::vector<const MailRecord*> spare;
  for (const auto& mail : p.read<Mailbox>().mails)
    if (mail.type == type && !mail.hasReward()) spare.push_back(&mail);
  if (spare.size() < mostMails) return;
  // Read mails come to the front. The partition is stable, so both halves stay ordered from oldest
  // to newest.
  std::ranges::stable_partition(spare, [](auto* mail) { return mail->state == 1; });
  MailDelNotify gone;
  // Stops at one below the limit, because the caller is about to add a mail: 100 kept ones shrink
  // to 99.
  while (spare.size() >= mostMails) {
    // Sent mails share one key, the player's own id, and so count as coming from a single writer.
    // Received ones are grouped by the other side, where 0 stands for the game itself.
    const auto next =
        toGiveWay(spare, [&](auto* mail) { return type == MailSent ? p.id : mail->oppsiteId; });
    gone.IdList.push_back((*next)->id);
    spare.erase(next);
  }
  // The entries of spare point into this very list, so the ids are gathered first and the mails
  // erased in one go afterwards. From here on spare must not be used.
  std::erase_if(p.get<Mailbox>().mails, [&](auto& mail) { return contains(gone.IdList, mail.id); });
  p.push(gone);
}

// Room is made before appending, so the new mail can't be chosen to go. The reference returned is
// valid until the mailbox changes again.
const MailRecord& store(Player& p, MailRecord mail) {
  if (!mail.hasReward()) makeRoom(p, MailType(mail.type));
  auto& box = p.get<Mailbox>();
  mail.id = ++box.lastId;
  mail.sendTime = std::int64_t(p.world.now);
  return box.mails.emplace_back(std::move(mail));
}

void deliver(Player& p, MailRecord mail) {
  if (!isStandIn(p)) p.push(MailInfoNotify{{listEntry(p.world, store(p, std::move(mail)))}});
}

// The content holds the joined arguments; the text itself comes from the template that cfgId
// names.
MailRecord recordOf(const SystemMail& mail) {
  return {.type = MailReceived,
          .cfgId = mail.cfgId,
          .sort = 2,
          .content = joined(mail.args),
          .itemList = mail.items};
}

// The other player is the receiver in a sent copy and the writer in a received letter. A sent copy
// starts out as read, since the comparison yields 1 for it. The name is the one of this moment;
// listEntry brings it up to date later.
MailRecord letter(MailType type, const Player& other, std::string title, std::string text) {
  return {.type = type,
          .state = type == MailSent,
          .title = std::move(title),
          .content = std::move(text),
          .oppsiteName = other.role.jueSeMing,
          .oppsiteId = other.id,
          .oppsiteHead = std::int32_t(other.role.touXiang)};
}

// An unknown id is refused, so callers can use the result without a check.
MailRecord& mailOf(Player& p, std::int64_t id) {
  auto& mails = p.get<Mailbox>().mails;
  const auto found = std::ranges::find(mails, id, &MailRecord::id);
  if (found == mails.end()) refuse(Code::MailGone);
  return *found;
}

// Doesn't check whether the reward was already taken. Callers must ask hasReward first, or it
// would be given twice.
void collect(Player& p, MailRecord& mail) {
  for (const auto& [id, count] : mail.itemList) give(p, id, count);
  mail.rewardState = 1;
}

// Checks the whole list of receivers before delivering anything, so one bad name means that nobody
// gets the letter. It pushes its answer itself, because a bad name among several is answered with
// a notice instead of SendMailRsp.
void send(Player& p, const SendMailReq& m) {
  if (levelOf(p.role) < levelLimit("permaillvlmt", openDays(p.world))) refuse(Code::LevelTooLow);
  if (m.receiver.empty() || m.receiver.size() > mostReceivers || m.content.empty() ||
      !fitsAsText(m.title, longestMailTitle) || !fitsAsText(m.content, longestMailText))
    refuse(Code::Impossible);
  const bool isToSeveral = m.receiver.size() > 1;  // whoever can't be reached is named then
  // A set, so that somebody named twice gets one letter. The limit above still counts the names as
  // typed.
  std::set<RoleId> receivers;
  for (const auto& name : m.receiver) {
    const RoleId id = roleNamed(p.world, name);
    const bool isUnknown = id == 0 || id == p.id;
    if (isUnknown && isToSeveral) return p.push(ErrCodeArgNotify{Code::OneReceiverUnknown, name});
    if (isUnknown) refuse(Code::NoSuchReceiver);
    const State& receiver = look(p.world, id);
    if (isToSeveral && (blocks(p.state(), id) || blocks(receiver, p.id)))
      return p.push(ErrCodeArgNotify{Code::OneReceiverBlocked, name});
    checkBlocks(p.state(), receiver);
    receivers.insert(id);
  }
  for (const RoleId id : receivers) {
    Player receiver(p.world, id);
    // The writer keeps a separate sent copy for each receiver: a letter to three players adds
    // three.
    deliver(p, letter(MailSent, receiver, m.title, m.content));
    sendLetter(p, id, m.title, m.content);
    if (isStandIn(id)) receiver.later(replyDelay(), standInReplies, p.id);
  }
  p.push(SendMailRsp{});
}

// Marking everything as read covers sent and received mails alike and returns no texts. For one
// mail the answer holds a full copy, and today's name is put into that copy alone.
ReadMailRsp read(Player& p, const ReadMailReq& m) {
  if (m.type == AllMail) {
    for (auto& mail : p.get<Mailbox>().mails) mail.state = 1;
    return {AllMail};
  }
  auto& mail = mailOf(p, m.mailId);
  mail.state = 1;
  ReadMailRsp answer{OneMail, {mail}};
  answer.mailList[0].sender = nameToday(p.world, mail.oppsiteId, mail.oppsiteName);
  return answer;
}

DelMailRsp remove(Player& p, const DelMailReq& m) {
  const bool isOne = m.type == OneMail;
  // An unknown id is already refused by mailOf, so the erasing below finds its mail.
  if (isOne && mailOf(p, m.mailId).hasReward()) refuse(Code::MailHasAttachment);
  DelMailRsp answer{m.type, isOne ? m.mailId : 0};
  const auto cleared = m.type == AllSentMail ? MailSent : MailReceived;
  // The predicate also notes the ids for the answer. When clearing a whole list, unread mails and
  // those with something to collect stay.
  std::erase_if(p.get<Mailbox>().mails, [&](auto& mail) {
    const bool goes =
        isOne ? mail.id == m.mailId : mail.type == cleared && mail.state == 1 && !mail.hasReward();
    if (goes) answer.delIdList.push_back(mail.id);
    return goes;
  });
  return answer;
}

// Adds up the attachments by item: 100 and 50 of the same one are answered as a single entry of
// 150.
GetAllAttachmentRsp collectAll(Player& p) {
  std::map<std::int32_t, std::int64_t> sums;
  for (auto& mail : p.get<Mailbox>().mails) {
    if (!isLetter(mail)) mail.state = 1;  // letters are still to be read
    if (!mail.hasReward()) continue;
    for (const auto& attached : mail.itemList) {
      // Asked before collect gives the items, while the player's belongings are still as they
      // were.
      const auto received = asReceived(p, attached);
      sums[received.id] += received.count;
    }
    collect(p, mail);
  }
  if (sums.empty()) refuse(Code::NothingAttached);
  GetAllAttachmentRsp answer;
  for (const auto& [id, count] : sums) answer.itemList.push_back({id, count});
  return answer;
}

// Goes from the newest mail to the oldest, sent and received alike, and takes a player the first
// time they turn up. The result is thus ordered by latest contact. Mails whose other side has no
// role are passed over.
MailRecentContactsRsp contactsOf(const Player& p) {
  MailRecentContactsRsp answer;
  const auto& mails = p.read<Mailbox>().mails;
  for (auto mail = mails.rbegin(); mail != mails.rend(); ++mail) {
    const auto* other = findRole(p.world, mail->oppsiteId);
    if (other && answer.infoList.size() < mostContacts &&
        std::ranges::count(answer.infoList, mail->oppsiteId, &MailContact::id) == 0)
      answer.infoList.push_back({mail->oppsiteId, other->get<Role>().jueSeMing});
  }
  return answer;
}

const Feature mailService([] {
  answer<MailInfoReq>([](Player& p, auto&) {
    if (!p.read<Mailbox>().wasWelcomed) {
      p.get<Mailbox>().wasWelcomed = true;
      // Stored without a push, because the list being answered contains it anyway.
      store(p, recordOf({.cfgId = welcomeMail, .items = {{GameDef::ITEM_MIGRATE, 1}}}));
    }
    MailInfoRsp answer;
    for (const auto& mail : p.read<Mailbox>().mails)
      answer.mailList.push_back(listEntry(p.world, mail));
    return answer;
  });
  answer<SendMailReq>(send);
  answer<ReadMailReq>([](Player& p, auto& m) { return read(p, m); });
  answer<DelMailReq>([](Player& p, auto& m) { return remove(p, m); });
  answer<GetMailRewardReq>([](Player& p, auto& m) {
    auto& mail = mailOf(p, m.mailId);
    if (!mail.hasReward()) refuse(Code::NothingAttached);
    collect(p, mail);
    return GetMailRewardRsp{m.mailId};
  });
  answer<GetAllAttachmentReq>([](Player& p, auto&) { return collectAll(p); });
  answer<MailRecentContactsReq>([](Player& p, auto&) { return contactsOf(p); });
  due(standInReplies, [](Player& standIn, std::int64_t writer) {
    sendLetter(standIn, writer, "Thanks for writing",
               "I'm a stand-in player run by the local server, so I can't really read your mail. "
               "Good luck out there, Commander!");
  });
  command("mail", [](Player& p, const Words& words) {
    sendMail(p, {.cfgId = giftMail, .items = {{words.number(0, 1), words.number(1, 1)}}});
  });
});

}  // namespace

// A "#" would begin another argument, and a lone b, i or B would be read as a marker.
MailArgument::MailArgument(std::string text) {
  // Full-width look-alikes take the place of what would be misread: "a#b" becomes "a＃b". A marker
  // letter is replaced only when it is the whole text, so "bob" stays as it is.
  for (const char c : text) encoded += c == '#' ? std::string("＃") : std::string(1, c);
  if (text == "b") encoded = "ｂ";
  if (text == "i") encoded = "ｉ";
  if (text == "B") encoded = "Ｂ";
}

// The id goes through the constructor for numbers and the marker is put in front afterwards, so
// its "#" isn't replaced: 7 gives "b#7".
MailArgument MailArgument::nameOf(std::int64_t id) {
  MailArgument argument(id);
  argument.encoded.insert(0, "b#");
  return argument;
}

MailArgument MailArgument::text(std::int32_t id) {
  MailArgument argument(id);
  argument.encoded.insert(0, "B#");
  return argument;
}

// Each item adds a space, its id, a space and its count; then the marker replaces the first space.
// Ten of item 5 and one of item 6 give "i#5 10 6 1".
MailArgument MailArgument::items(const std::vector<ItemCount>& items) {
  MailArgument argument("");
  for (const auto& [id, count] : items)
    argument.encoded += ' ' + std::to_string(id) + ' ' + std::to_string(count);
  argument.encoded.replace(0, 1, "i#");
  return argument;
}

void sendMail(Player& p, const SystemMail& mail) { deliver(p, recordOf(mail)); }

void sendMail(World& world, RoleId id, const SystemMail& mail) {
  if (!isHuman(id)) return;
  Player receiver(world, id);
  sendMail(receiver, mail);
}

// Asks the receiver's blacklist but not the writer's, and drops a blocked letter without telling
// the writer. No sent copy is made here; send and keepCopy see to that.
void sendLetter(Player& from, RoleId to, const std::string& title, const std::string& text) {
  Player receiver(from.world, to);
  if (blocks(receiver.state(), from.id)) return;
  deliver(receiver, letter(MailReceived, from, title, text));
}

// No oppsiteId is set, since no single player is on the other side; the common name stands in its
// place.
void keepCopy(Player& writer, const std::string& receivers, const std::string& title,
              const std::string& text) {
  deliver(
      writer,
      {.type = MailSent, .state = 1, .title = title, .content = text, .oppsiteName = receivers});
}

}  // namespace server
