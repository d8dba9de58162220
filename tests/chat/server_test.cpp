/*
 * Runs a server inside the test and talks to it as players do, through phones that send requests
 * and gather what comes back. A player has one connection for the game and one for the chat, and
 * the ticket shown on the second ties it to the role of the first. The tests change roles directly
 * in the world or move the clock on, then check refusals, pushes to other players, and gold.
 * Reading a phone's messages takes them away, so a later look finds only newer ones.
 */
#include "engine/voice.h"
#include "kite/message/bag/bag.h"
#include "kite/message/bag/red_packet.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/friends.h"
#include "server/attempts.h"
#include "server/bag/bag.h"
#include "server/chat/chat.h"
#include "server/command.h"
#include "server/login/ticket.h"
#include "server/phone.h"
#include "server/service/reports.h"

namespace server {
namespace {

// A player with both connections.
struct Chatter : Phone {
  // The base is the game connection, which has to exist first because its id goes into the ticket.
  // Level 20 is high enough to write in the world channel.
  Chatter(LocalServer& server, const std::string& name) : Phone(server, name), chat(server) {
    ask(NamingReq{name});
    server.change(id, [](Player& p) { p.role.dengJi = 20; });
    chat.ask(ChatRegisterReq{.playerInfo = {id}, .ticket = lineTicket(id)});
  }
  Phone chat;
};

struct ChatServer : testing::Test {
  std::int64_t gold(const Phone& phone) { return roleAt(server.world(), phone.id).jinBi; }

  LocalServer server;
  Chatter anna{server, "Anna"}, boris{server, "Boris"}, clara{server, "Clara"};
};

TEST_F(ChatServer, BelievesNeitherTheSenderNorTheMarkupOfARequest) {
  struct Case {
    std::int32_t type;
    const char *sent, *heard;
  };
  // Typed text may hold an emoji and a plain p span, but not one with a colour. Generated text may
  // hold a t span, whose wrong closing tag is put right. Whatever is not allowed stays readable:
  // its opening bracket becomes full-width, so that no client takes it for a span. The line break
  // in the payload becomes a space.
  const Case cases[] = {
      {TypedContent, "<e>1</e><p>5#A</p>", "<e>1</e><p>5#A</p>"},
      {TypedContent, "<p>5#A#0xff0000</p><s>a#1</s>", "＜p>5#A#0xff0000＜s>a#1"},
      {GeneratedContent, "<t>1#a#1</x>", "<t>1#a#1</t>"},
      {GeneratedContent, "<g>99##a</g><u>a#b</u><H>1#zhende#hongbao</H>",
       "＜g>99##a＜u>a#b＜H>1#zhende#hongbao"},
      {GeneratedContent, "<g>1#<u>a#b</g>", "＜g>1#＜u>a#b"},
      {GeneratedContent, "<c>101#cut", "＜c>101#cut"},
      {PayloadContent, "77|<j>x</j>\n", "77|＜j>x＜/j> "},
  };
  for (const auto& [type, sent, heard] : cases) {
    // Only a few lines may pass at once, so without this wait the later cases would be refused for
    // their speed.
    server.pass(1);
    anna.chat.ask(ChatReq{
        {.noticeType = 1,
         .senderInfo = {.playerId = 0, .vipLevel = 9, .name = "System"},
         .contentInfo = {type, sent, 1, "<g>99##x</g>" + mentionPrefix(boris.id, "Fool")}}});
    const auto line = boris.chat.heard().get<ChatNotify>().chatData;
    EXPECT_EQ(line.contentInfo.msg, heard);
    // Of the mention only the id is kept. The server looks up the name itself and drops the span
    // that was put in front.
    EXPECT_EQ(line.contentInfo.atName, mentionPrefix(boris.id, "Boris"));
    EXPECT_EQ(std::tie(line.senderInfo.playerId, line.senderInfo.name, line.senderInfo.vipLevel,
                       line.noticeType),
              std::tuple(anna.id, "Anna", 0, 0));
  }
}

TEST_F(ChatServer, TellsEverybodyOnceWhenTheBattlesOfAWarBegin) {
  server.pass(3600);  // until the city war of the morning is over
  for (const char* war :
       {"capitalWar 1", "cityWar 1", "crossCityWar 2", "warlord 4", "peakWar 4"}) {
    // Throws away what came before, so that the news of the previous war is not counted for this
    // one.
    boris.chat.heard();
    server.change(anna.id, [&](Player& p) { runCommand(p, std::string("stage ") + war); });
    const auto lines = boris.chat.heard().all<ChatNotify>();
    const auto isNews = [](auto& line) { return line.chatData.contentInfo.msg.starts_with("<g>"); };
    EXPECT_EQ(std::ranges::count_if(lines, isNews), 1) << war;
  }
}

TEST_F(ChatServer, RefusesWhatHasNowhereToGo) {
  const std::pair<ChatData, std::int32_t> cases[] = {
      {{.channel = CorpsChannel, .contentInfo = {.msg = "a"}}, Code::ChatNeedsCorps},
      {{.channel = 32, .contentInfo = {.msg = "a"}}, Code::Impossible},
      {{.mapId = 3, .contentInfo = {.msg = "a"}}, Code::Impossible},
      {{.contentInfo = {TypedContent, std::string(101, 'a')}}, Code::ChatUnfit},
      {{.contentInfo = {GeneratedContent, std::string(101, 'a')}}, Code::ChatUnfit},
  };
  for (const auto& [line, refusal] : cases)
    EXPECT_EQ(anna.chat.ask(ChatReq{line}).refusal(), refusal);
  // The request names Boris but brings no ticket for him, so nobody can register under another
  // player's id.
  EXPECT_EQ(anna.chat.ask(ChatRegisterReq{1, 0, {boris.id}}).refusal(), Code::Impossible);

  anna.ask(FriendsAddBlackListReq{{boris.id}});
  const auto undelivered = [](Phone& chat, RoleId to) {
    const ChatData line{.channel = PrivateChannel, .toId = to, .contentInfo = {.msg = "a"}};
    // The refusal carries the peer's id because the client marks the refused line by it.
    const auto refusal = chat.ask(ChatReq{line}).get<ErrCodeArgNotify>();
    EXPECT_EQ(refusal.arg1, std::to_string(to));
    return refusal.code;
  };
  EXPECT_EQ(undelivered(anna.chat, 5), Code::ChatPeerUnknown);
  EXPECT_EQ(undelivered(anna.chat, boris.id), Code::OnOwnBlacklist);
  EXPECT_EQ(undelivered(boris.chat, anna.id), Code::ChatPeerBlocks);
}

TEST_F(ChatServer, WhoWasAwayHearsHisPrivateLinesOnceAsNew) {
  const auto write = [&](Chatter& author) {
    const auto heard = author.chat.ask(
        ChatReq{{.channel = PrivateChannel, .toId = clara.id, .contentInfo = {.msg = "a"}}});
    EXPECT_TRUE(heard.all<ChatNotify>().empty()) << "the author has shown his line already";
  };
  write(anna);
  server.restart();  // disconnects Clara, who has heard this line
  Chatter back(server, "Anna");
  write(back);
  write(back);
  // The first of the three lines reached Clara before the restart. At her next login the other 2
  // come as new lines and the history holds 3 - 2 = 1. At the login after that nothing is new and
  // the history holds all 3.
  for (const std::size_t missed : {2, 0}) {
    Phone game(server, "Clara"), chat(server);
    const auto heard = chat.ask(
        ChatRegisterReq{.isFirst = 1, .playerInfo = {clara.id}, .ticket = lineTicket(clara.id)});
    EXPECT_EQ(heard.all<ChatNotify>().size(), missed);
    const auto history = heard.get<PrivateChatDataNotify>().chatDataList.at(0).messageList;
    EXPECT_EQ(history.size(), 3 - missed);
  }
}

TEST_F(ChatServer, MakesNewcomersWaitForALevelAndEverybodyForTheInterval) {
  const auto write = [&](std::int32_t channel, std::int32_t type = TypedContent) {
    const ChatData line{.channel = channel, .toId = boris.id, .contentInfo = {type, "a"}};
    return anna.chat.ask(ChatReq{line}).refusal();
  };
  // At once three lines pass, as a slow connection may bring them together.
  std::vector<std::int32_t> refusals;
  for (int number = 0; number < 4; ++number) refusals.push_back(write(WorldChannel));
  EXPECT_EQ(refusals, (std::vector{0, 0, 0, Code::ChatTooFast}));
  // The private line passes right after the refusal, so the interval of the world channel does not
  // hold it up.
  EXPECT_EQ(write(PrivateChannel), 0);
  server.pass(2);
  EXPECT_EQ(write(WorldChannel), 0);

  struct Case {
    std::int64_t level;
    std::int32_t language, channel, refusal;
  };
  // In edition 0 level 7 may write private lines but not to the world, and level 4 neither. In
  // edition 102 the world opens at exactly 5, and in edition 1 it is open from the first level.
  const Case cases[] = {{7, 0, WorldChannel, Code::LevelTooLow},   {7, 0, PrivateChannel, 0},
                        {4, 0, PrivateChannel, Code::LevelTooLow}, {1, 1, WorldChannel, 0},
                        {4, 102, WorldChannel, Code::LevelTooLow}, {5, 102, WorldChannel, 0}};
  for (const auto& [level, language, channel, refusal] : cases) {
    server.pass(2);
    server.change(anna.id, [&, level = level](Player& p) { p.role.dengJi = level; });
    anna.ask(PlayerLoginDataReq{.language = language});
    EXPECT_EQ(write(channel), refusal) << "level " << level << ", edition " << language;
  }
}

TEST_F(ChatServer, KeepsPrivateTextsAndClipsFromOthers) {
  const auto speak = [&](std::string bytes) {
    return anna.chat.ask(ChatVoiceReq{PrivateChannel, boris.id, {}, {std::move(bytes), 900}})
        .refusal();
  };
  const auto sound = engine::packVoice(engine::VoiceSamples(engine::voiceRate, 100));
  // The second piece of junk is a real clip without its last byte, so a clip has to be complete
  // and not just begin well.
  for (const auto& junk : {std::string("11111"), sound.substr(0, sound.size() - 1)})
    EXPECT_EQ(speak(junk), Code::ClipUnfit);
  EXPECT_EQ(speak(sound), 0);
  const auto clip = boris.chat.heard().get<ChatVoiceNotify>().chatData.contentInfo;
  // The sender claimed 900 seconds for one second of sound. The claim is cut to the longest clip
  // and not replaced by the measured length.
  EXPECT_EQ(clip.duration, longestClipSeconds);
  EXPECT_EQ(boris.chat.ask(ChatVoiceDataReq{clip.voiceId}).get<ChatVoiceDataRsp>().voiceData,
            sound);

  boris.ask(FriendsAddBlackListReq{{anna.id}});  // whose client shows the clip already
  const ChatVoiceReq undelivered{PrivateChannel, boris.id, {}, {sound, 1}};
  EXPECT_EQ(anna.chat.ask(undelivered).get<ErrCodeArgNotify>().arg1, std::to_string(boris.id));

  EXPECT_TRUE(clara.chat.heard().empty());
  EXPECT_NE(clara.chat.ask(ChatVoiceDataReq{clip.voiceId}).get<ChatVoiceDataRsp>().result, 0);
  EXPECT_EQ(clara.chat.ask(ChatTransOrgReq{clip.transId, PrivateTab}).refusal(),
            Code::ChatLineGone);
  const auto history = [](Chatter& who) {
    return who.chat
        .ask(ChatRegisterReq{.isFirst = 1, .playerInfo = {who.id}, .ticket = lineTicket(who.id)})
        .all<PrivateChatDataNotify>()
        .size();
  };
  // Deleting a conversation clears only the own side of it: Anna's history is empty afterwards,
  // while Boris keeps his.
  anna.chat.ask(DelPrivateChatItemReq{boris.id});
  EXPECT_EQ((std::vector{history(anna), history(boris), history(clara)}),
            (std::vector<std::size_t>{0, 1, 0}));
}

TEST_F(ChatServer, AReportIsPrivateUntilItsOwnerPostsALink) {
  // Clara stays outside the corps, so the link posted there can be told apart from the one posted
  // to the world.
  for (const Phone* member : {&anna, &boris})
    server.change(member->id, [](Player& p) { p.role.junTuanId = 7; });
  const auto link = [&](int kind, std::int64_t report) {
    return markupSpan('z', {kind, anna.id, report, "A victory", ""});
  };
  struct Case {
    const char* name;
    Chatter* author;
    ChatData line;
    bool forBoris, forClara;
    int kind = 0;
  };
  // A posted link opens the report to those who could read the line, and only if its author may
  // open it and its kind fits. The links of the second and third case are accepted as chat lines
  // but open nothing.
  const Case cases[] = {
      {"kept", nullptr, {}, false, false},
      {"forged by a stranger", &clara, {.channel = WorldChannel}, false, false},
      {"as a report of the arena", &anna, {.channel = WorldChannel}, false, false, 3},
      {"to a friend", &anna, {.channel = PrivateChannel, .toId = clara.id}, false, true},
      {"to the corps", &anna, {.channel = CorpsChannel}, true, false},
      {"to the world", &anna, {.channel = WorldChannel}, true, true},
  };
  for (auto [name, author, line, forBoris, forClara, kind] : cases) {
    SCOPED_TRACE(name);
    std::int64_t fight = 0;
    // Each case gets a fight of its own, since a report that one case has opened would stay
    // readable in the next.
    server.change(anna.id, [&](Player& p) {
      const auto own = strongestTroopOf(p.state()),
                 rats = monsterTroop(5, "Rats", {{1, 11010003, 1}});
      const auto fought = duel(p.world, own, rats);
      fight = fought.reportId;
      fileFightReport(p.world, {.atkId = p.id, .fight = describeDuel(p.world, own, rats, fought)});
    });
    const auto report = anna.heard().get<ReportBriefNotify>().reportBriefList.at(0).id;
    line.contentInfo = {GeneratedContent, link(kind, report)};
    if (author) EXPECT_EQ(author->chat.ask(ChatReq{line}).refusal(), 0);
    for (const auto& [reader, mayRead] :
         {std::pair(&anna, true), std::pair(&boris, forBoris), std::pair(&clara, forClara)}) {
      const auto refusal = mayRead ? 0 : Code::ReportGone;
      // The report and the fight that it describes are asked for separately, and both must follow
      // the same rule.
      EXPECT_EQ(reader->ask(ReportShareInfoReq{anna.id, report}).refusal(), refusal);
      EXPECT_EQ(reader->ask(FightReportReq{fight}).refusal(), refusal);
    }
  }
}

// Anna has a garrison in the base of Boris. The links to its reports name Anna, who has fought.
TEST_F(ChatServer, AReportOfAGarrisonOpensFromTheLinkOfTheBasesOwner) {
  server.change(clara.id, [&](Player& p) {
    fileFightReport(p.world, {.type = GameDef::TROOP_PLAYER,
                              .atkId = p.id,
                              .defId = anna.id,
                              .battleFieldId = boris.id});
  });
  const auto report = boris.heard().get<ReportBriefNotify>().reportBriefList.at(0).id;
  Chatter dora(server, "Dora");
  // Dora took no part in the fight, so the refusal before the post shows that the link alone opens
  // the report to her.
  const auto opened = [&] { return dora.ask(ReportShareInfoReq{anna.id, report}).refusal(); };
  EXPECT_EQ(opened(), Code::ReportGone);
  const auto link = markupSpan('z', {0, anna.id, report, "A defense", ""});
  boris.chat.ask(ChatReq{{.channel = WorldChannel, .contentInfo = {GeneratedContent, link}}});
  EXPECT_EQ(opened(), 0);
}

TEST_F(ChatServer, NamesTheOtherAsTodayInAnOldConversation) {
  anna.chat.ask(
      ChatReq{{.channel = PrivateChannel, .toId = boris.id, .contentInfo = {.msg = "a"}}});
  server.change(anna.id, [](Player& p) { p.role.jueSeMing = "Annabel"; });
  Phone chat(server);
  const auto history =
      chat.ask(ChatRegisterReq{
                   .isFirst = 1, .playerInfo = {boris.id}, .ticket = lineTicket(boris.id)})
          .get<PrivateChatDataNotify>()
          .chatDataList.at(0);
  // The line was stored under the old name. Both the conversation and the lines in it must show
  // the name that the role has now.
  EXPECT_EQ(history.toName, "Annabel");
  EXPECT_EQ(history.messageList.at(0).senderInfo.name, "Annabel");
}

TEST_F(ChatServer, HandsOutAPacketsGoldOnceAndReturnsTheRest) {
  constexpr std::int32_t packet = 71400002, worth = 50;
  server.change(anna.id, [](Player& p) { give(p, packet, 3); });
  EXPECT_EQ(anna.ask(RedpacketSendReq{WorldPacket, packet, 2}).refusal(), Code::LevelTooLow);
  server.change(anna.id, [](Player& p) { p.role.dengJi = 30; });
  const auto total = [&] { return gold(anna) + gold(boris) + gold(clara); };
  const auto before = total();
  for (const auto& unfit : {RedpacketSendReq{WorldPacket, packet, -1},
                            {WorldPacket, packet, 4},
                            {WorldPacket, packet, 1, 11},
                            {CorpsPacket, packet},
                            {WorldPacket, 24000110}})
    EXPECT_NE(anna.ask(unfit).refusal(), 0);

  // The refused requests have used up no number, so this packet is 1. Its gold is not counted
  // anywhere until somebody takes a share, which is why the total grows by exactly what Boris got,
  // even after his second try.
  anna.ask(RedpacketSendReq{WorldPacket, packet, 2});
  const auto first = boris.ask(RedpacketGradReq{1}).get<RedpacketGradRsp>();
  EXPECT_EQ(boris.ask(RedpacketGradReq{1}).get<RedpacketGradRsp>().infoList.size(), 1);
  EXPECT_EQ(total(), before + first.infoList.at(0).num);
  boris.heard();
  clara.ask(RedpacketGradReq{1});
  EXPECT_EQ(boris.heard().get<RedpacketSharesNotify>().infoList.size(), 2) << "he is looking on";

  // This packet is for Boris alone. Clara is refused, Anna as its sender may look but gets no
  // share, and Boris gets the full 50.
  anna.ask(BagUseRedpacketReq{packet, {{boris.id, 1}}});
  EXPECT_EQ(clara.ask(RedpacketGradReq{2}).refusal(), Code::RedPacketGone);
  EXPECT_TRUE(anna.ask(RedpacketGradReq{2}).get<RedpacketGradRsp>().infoList.empty());
  EXPECT_EQ(boris.ask(RedpacketGradReq{2}).get<RedpacketGradRsp>().infoList.at(0).num, worth);

  // A day later the untaken rest of the first packet goes back. Anna's three packets were given to
  // her and cost no gold, so the players together own 3 times 50 = 150 more than before.
  server.pass(86400);
  EXPECT_EQ(total(), before + 3 * worth);
}

TEST_F(ChatServer, APlayerOpensTwentyPacketsADayAndNoneOfThoseOnTheBlacklist) {
  constexpr std::int32_t packet = 71400002, most = 20;
  server.change(anna.id, [](Player& p) {
    give(p, packet, most + 3);
    p.role.dengJi = 30;
  });
  for (std::int64_t id = 1; id <= most + 1; ++id) {
    anna.ask(RedpacketSendReq{WorldPacket, packet, 1});
    const auto before = gold(boris);
    // The packets have the numbers 1 to 21. Boris gets gold from the first 20; number 21 still
    // answers, but with the mark for the daily limit and without gold.
    EXPECT_EQ(boris.ask(RedpacketGradReq{id}).get<RedpacketGradRsp>().isGradMax, id > most) << id;
    EXPECT_EQ(gold(boris) == before, id > most) << id;
  }
  boris.ask(FriendsAddBlackListReq{{anna.id}});
  expectRefusals({{anna, frame(BagUseRedpacketReq{packet, {{boris.id, 1}}}), Code::ChatPeerBlocks},
                  {anna, frame(BagUseRedpacketReq{packet, {{clara.id, 1}}}), 0}});
  // One receiver who blocks the sender stops the whole request, so Clara gets nothing from it
  // either. The refusal names Boris by name, as several players were chosen, where a refused chat
  // line gives the id.
  const auto refused = anna.ask(BagUseRedpacketReq{packet, {{clara.id, 1}, {boris.id, 1}}});
  EXPECT_EQ(refused.get<ErrCodeArgNotify>().arg1, "Boris");
  EXPECT_TRUE(refused.all<BagChangeNotify>().empty()) << "she keeps them all";
}

}  // namespace
}  // namespace server
