/*
 * Drives the chat managers and the chat window the way the game does: messages come in, time is
 * played, and the tests then look at the lists, the texts on the screen or the requests that went
 * out. The fixture is itself a logged-in client, so a test starts connected. Pushed lines wait in
 * a queue, which is why time has to pass before a list is checked. The helper that returns sent
 * requests gives each one out once, so index 0 is the oldest since the last look.
 */
#include "chat/chat_client.h"
#include "engine/scroll.h"
#include "engine/voice.h"
#include "kite/event/event_name.h"
#include "kite/event/role/role.h"
#include "kite/kit/edition.h"
#include "kite/manager/chat/chat_store.h"
#include "kite/manager/chat/recorder_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/message/service/friends.h"
#include "kite/rule/chat/markup.h"
#include "server/phone.h"

namespace kite {
namespace {

bool isMap1Open = false, isMap2Open = false;
// The rows stand for mapId 1 and 2. They read the flags at each call, so a test can end a war
// halfway.
const KuaFuChatRow map1{1, [] { return isMap1Open; }}, map2{2, [] { return isMap2Open; }};

struct Chat : testing::Test, ChatClient {
  // The flags outlive the fixture, so a war left open would still be open in the next test.
  ~Chat() override { isMap1Open = isMap2Open = false; }

  template <class Event>
  int& counter() {
    // A std::map does not move its elements when others are added, so the listener and the test
    // can both keep this reference while more events get counters.
    int& count = counts[typeName<Event>()];
    the<EventManager>().addEventListener<Event>(owner, [&count] { ++count; });
    return count;
  }

  void write(std::string_view text) {
    auto* box = stage.root().find("composeBox");
    stage.layout();
    tap(box->toScreen({20, 20}));
    stage.key(engine::Key::SelectAll);
    stage.type(text);
    stage.key(engine::Key::Enter);
    pass();
  }

  engine::Owner owner;
  std::map<std::string_view, int> counts;
};

TEST_F(Chat, KeepsTheNewestMessagesAndCountsThoseNobodyReads) {
  // All 31 pushes arrive at once but enter one by one. After 0.25 seconds there are 2, after 4.25
  // seconds all have entered, and as the list keeps 30, the first is gone and 2 stands in front.
  for (int number = 1; number <= 31; ++number) receive(ChatNotify{line(std::to_string(number))});
  play(0.25);
  EXPECT_EQ(chat().lists.getChatList(WorldList).size(), 2) << "one enters every tenth of a second";
  play(4);
  EXPECT_EQ(chat().lists.getChatList(WorldList).front()->contentInfo.msg, "2");

  chat().lists.stopUnRead(CorpsList);
  hear(line("read", CorpsChannel));
  hear(line("far", WorldChannel, 1));
  hear(line("farther", WorldChannel, 2));
  hear(line("psst", PrivateChannel));
  chat().sendWordMsg({{PrivateTab, boris, "Boris"}, "own"});
  receive(FriendsInfoRsp{.blackList = {{boris}}});
  hear(line("blocked"));
  std::vector<int> unread;
  for (int list = PrivateList; list <= KuaFu2List; ++list)
    unread.push_back(chat().lists.getUnRead(list));
  // World counts 31 although its list keeps 30 lines, so dropping a line does not lower the count.
  // The player's own line and the one from Boris after he is blocked add nothing.
  EXPECT_EQ(unread, (std::vector{1, 31, 0, 1, 1}));
  // With the first war open the sum is 1 + 31 + 0 + 1 = 33, without it 32. The line of the second
  // war is left out both times, as that war stays closed here.
  for (const int unread : {33, 32}) {  // nobody can read the chat of a war that is over
    isMap1Open = unread == 33;
    play(1.1);
    EXPECT_EQ(the<MainManager>().getChatUnread(), unread);
  }
  EXPECT_EQ(chat().lists.getSiLiao(boris).size(), 2);
}

TEST_F(Chat, KeepsWhatWasBegunForItsReader) {
  const auto shown = [this] {
    for (const auto* text : {"Meet me at dawn", "Orders"})
      if (showing(text)) return std::string(text);
    return std::string();
  };
  const auto type = [this](std::string_view text) {
    stage.layout();
    tap(stage.root().find("composeBox")->toScreen({20, 20}));
    stage.type(text);
  };
  open(ChatMod{PrivateTab, boris, "Boris"});
  type("Meet me at dawn");
  tap("World");
  EXPECT_EQ(shown(), "");
  type("Orders");
  EXPECT_EQ(shown(), "Orders");
  closeModule<ChatMod>();
  open(ChatMod{});
  play(0.1);
  EXPECT_EQ(shown(), "Orders");
  // A private draft belongs to the peer and not to the tab: Clara's box is empty, and the text for
  // Boris returns with him.
  ChatManager::PrivateChat(boris + 1, "Clara");
  play(0.1);
  EXPECT_EQ(shown(), "");
  ChatManager::PrivateChat(boris, "Boris");
  play(0.1);
  EXPECT_EQ(shown(), "Meet me at dawn");
  closeModule<ChatMod>();
  // A draft belongs to one corps, so each change must empty the box. The window is closed only
  // after corps 5, so 6 meets a newly opened window and 7 one that stayed open through the change.
  for (const int corps : {5, 6, 7}) {
    receive(PlayerLoginRes{.playerData = {{{"dengJi", 30}, {"junTuanId", corps}}, {}}});
    dispatchEvent(EventName::TEAM_CHANGE{});
    if (!isOpen<ChatMod>()) open(ChatMod{CorpsTab});
    play(0.1);
    EXPECT_EQ(shown(), "") << corps;
    type("Orders");
    EXPECT_EQ(shown(), "Orders");
    if (corps == 5) closeModule<ChatMod>();
  }
}

TEST_F(Chat, RefusesCharactersThatNobodyCouldRead) {
  open(ChatMod{WorldTab});
  // The narrow no-break space becomes a plain one. The emoji is dropped with the space before it,
  // and the rest is sent despite the warning.
  write("Bravo\u202F! \U0001F44D");
  EXPECT_TRUE(showing("Some of these characters can't be shown."));
  EXPECT_EQ(sent<ChatReq>().at(0).chatData.contentInfo.msg, "Bravo !");
}

TEST_F(Chat, ForgetsWhatABlockedPlayerHasSaid) {
  auto fromClara = line("Hello");
  fromClara.senderInfo.playerId = boris + 1;
  hear(fromClara);
  hear(line("Cheap gold"));
  open(ChatMod{WorldTab});
  play(0.1);
  EXPECT_TRUE(showing("Cheap gold"));
  receive(FriendsAddBlackListRsp{{{boris}}});
  play(0.1);
  EXPECT_FALSE(showing("Cheap gold"));
  EXPECT_TRUE(showing("Hello"));
  EXPECT_FALSE(chat().lists.getLoginLastChat());
}

TEST_F(Chat, MarksTheTextThatWasRefused) {
  constexpr std::int64_t clara = boris + 1;
  // The refusal names the peer but not the line. The newest line to that peer that has no mark yet
  // gets it, so two refusals mark second and then first, and Clara's line stays unmarked.
  for (const auto& [peer, text] : {std::pair(boris, "first"), {boris, "second"}, {clara, "third"}})
    chat().sendWordMsg({{PrivateTab, peer, "Peer"}, text});
  const auto marked = [](std::int64_t peer) {
    std::string texts;
    for (const auto& line : chat().lists.getSiLiao(peer))
      if (line->isTran) texts += line->contentInfo.msg + " ";
    return texts;
  };
  receive(ErrCodeArgNotify{Code::ChatPeerBlocks, std::to_string(boris)});
  play(1);
  EXPECT_EQ(marked(boris), "second ");
  receive(ErrCodeArgNotify{Code::ChatPeerBlocks, std::to_string(boris)});
  EXPECT_EQ(marked(boris), "first second ");
  EXPECT_EQ(marked(clara), "");
}

TEST_F(Chat, SendsNothingWhileItReconnects) {
  EXPECT_EQ(sent<ChatRegisterReq>().at(0).isFirst, 1);
  server.drop("cut");
  // A line that can't be sent must not enter the conversation either, or the player would take it
  // for delivered.
  EXPECT_FALSE(chat().sendWordMsg({{PrivateTab, boris, "Boris"}, "lost"}));
  play(3.2);
  EXPECT_TRUE(chat().lists.getSiLiao(boris).empty());
  EXPECT_EQ(sent<ChatServerInfoReq>().size(), 1);
  dispatchEvent(ChatServerInfoRsp{7});
  server.accept();
  // The request of the first connection was taken out above, so this one belongs to the new
  // connection, which must not register as a first one.
  EXPECT_EQ(sent<ChatRegisterReq>().at(0).isFirst, 0);
}

TEST_F(Chat, TakesOnlyWhatItMissedFromTheHistoryOfAReconnection) {
  const auto lineOf = [](std::int64_t sender, std::int64_t number) {
    return ChatData{.channel = PrivateChannel,
                    .senderInfo = {.playerId = sender},
                    .contentInfo = {.msg = std::to_string(number), .transId = number}};
  };
  dispatchEvent(ChatNotify{lineOf(boris, 4)});
  // Sending puts the line into the conversation at once. The copy in the history has number 5 and
  // must be matched to it, or the line would show twice.
  ASSERT_TRUE(chat().sendWordMsg({{PrivateTab, boris, "Boris"}, "5"}));
  server.drop("cut");
  play(3.2);
  dispatchEvent(ChatServerInfoRsp{7});
  server.accept();
  const auto own = the<RoleManager>().getRoleId();
  dispatchEvent(PrivateChatDataNotify{
      {{boris, "Boris", {}, {lineOf(boris, 4), lineOf(own, 5), lineOf(boris, 6)}}}});
  play(1);
  std::string shown;
  for (const auto& line : chat().lists.getSiLiao(boris)) shown += line->contentInfo.msg;
  EXPECT_EQ(shown, "456");
  EXPECT_EQ(chat().lists.getUnRead(boris), 2);
}

TEST_F(Chat, ShowsALineOfANewCorpsOnceAndNoneOfTheFormerOne) {
  hear(line("old", CorpsChannel));
  dispatchEvent(EventName::TEAM_CHANGE{});
  EXPECT_EQ(chat().lists.getLoginLastChat(), nullptr);
  hear(line("joined", CorpsChannel));
  // Nothing is played after this, so the line still waits in the queue when the history comes. The
  // history has to be compared with the queue as well as with the list.
  receive(ChatNotify{line("welcome", CorpsChannel)});
  receive(ChatOfflineNotify{.channel = CorpsChannel,
                            .messageList = {line("earlier"), line("joined"), line("welcome")}});
  play(1);
  std::string shown;
  for (const auto& each : chat().lists.getChatList(CorpsList)) shown += each->contentInfo.msg + " ";
  EXPECT_EQ(shown, "earlier joined welcome ");
}

TEST_F(Chat, ShowsTheHistoryAlsoOnAPageThatWasOpenBefore) {
  constexpr std::int64_t clara = boris + 1;
  receive(FriendsInfoRsp{.blackList = {{clara}}});
  auto blocked = line("blocked");
  blocked.senderInfo.playerId = clara;
  auto notice = line("notice");
  notice.noticeType = 1;
  open(ChatMod{WorldTab});
  for (const auto* shown : {"All", "Players"}) {
    chat().lists.setChatList(WorldList, {});
    tap(shown);
    receive(ChatOfflineNotify{.messageList = {line("earlier"), line("later"), notice, blocked}});
    play(0.1);
    EXPECT_TRUE(showing("earlier") && showing("later") && !showing("blocked")) << shown;
  }
  ChatManager::PrivateChat(boris, "Boris");
  receive(PrivateChatDataNotify{{{boris, "Boris", {}, {line("psst", PrivateChannel)}}}});
  play(0.1);
  EXPECT_TRUE(showing("psst"));
}

TEST_F(Chat, RaisesMentionsAndNoticesOnlyWhenTheyAreMeant) {
  int &mentions = counter<EventName::SOMEBODY_AT_ME>(),
      &notices = counter<EventName::CHAT_SHOW_NOTICE>();
  const auto mention = [&](const char* name, std::int32_t mapId) {
    auto data = line("hi", WorldChannel, mapId);
    data.contentInfo.atName = mentionPrefix(anna, name);
    hear(data);
    return std::exchange(mentions, 0);
  };
  EXPECT_EQ(mention("Anna", 0), 1);
  // The prefix holds Anna's id here too, so the id alone is not enough and the name has to match
  // as well.
  EXPECT_EQ(mention("Annabel", 0), 0);
  EXPECT_EQ(mention("S1 Anna", 1), 1);
  chat().setCurChannel(WorldTab);
  EXPECT_EQ(mention("Anna", 0), 0);

  auto typed = line("<g>99##forged</g>");
  typed.isNormalChat = 1;
  for (const auto& data : {typed, line("<s>a</s><g>99##late</g>"), line("<g>1#quiet</g>")})
    hear(data);
  EXPECT_EQ(notices, 0);
  hear(line("<g>99##hello</g>"));
  EXPECT_EQ(notices, 1);
}

TEST_F(Chat, ShowsNoRoleTheConversationsOfAnother) {
  hear(line("secret", PrivateChannel));
  saveChatList();
  dumpSiliao(*chat().lists.getSiLiao(boris).at(0));
  dumpSiliaoOld();
  // The other role comes first, so its login must not only show nothing but also leave Anna's
  // saved lines intact for her turn. The comparison yields 1 for Anna and 0 for the other.
  for (const auto roleId : {anna + 5, anna}) {
    for (const auto load : {loadSiliao, loadSiliaoOld}) {
      game.reinitAll();
      logIn(roleId);
      getLocalChatList();
      load();
      EXPECT_EQ(chat().lists.getSiLiao(boris).size(), roleId == anna);
      EXPECT_EQ(chat().lists.getChatList(PrivateList).size(), roleId == anna);
    }
  }
}

TEST_F(Chat, AConversationThatNobodyHasReadIsStillUnreadAfterALogin) {
  hear(line("psst", PrivateChannel));
  // The client remembers over a login that the line was not read, since the same history gives 1
  // and then 0. What makes the difference is the reading at the end of the first round.
  for (const int unread : {1, 0}) {
    game.reinitAll();
    logIn(anna);
    dispatchEvent(PrivateChatDataNotify{{{boris, "Boris", {}, {line("psst", PrivateChannel)}}}});
    EXPECT_EQ(chat().lists.getUnRead(PrivateList), unread);
    chat().lists.stopUnRead(boris);
  }
}

TEST_F(Chat, ALineThatWasLostWithTheConnectionIsUnreadAfterTheNextLogin) {
  auto heard = line("heard", PrivateChannel), lost = line("lost", PrivateChannel);
  heard.contentInfo.transId = 4;
  lost.contentInfo.transId = 6;
  hear(heard);
  // Only number 4 was heard before the login; 6 first appears in the history. Both count as unread
  // until Boris's conversation is read.
  for (const int unread : {2, 0}) {
    game.reinitAll();
    logIn(anna);
    dispatchEvent(PrivateChatDataNotify{{{boris, "Boris", {}, {heard, lost}}}});
    play(0.2);
    EXPECT_EQ(chat().lists.getSiLiao(boris).size(), 2);
    EXPECT_EQ(chat().lists.getUnRead(boris), unread);
    chat().lists.stopUnRead(boris);
    chat().lists.stopUnRead(0);
  }
}

TEST_F(Chat, HasOneIntervalForAllPublicListsAndLeavesAClosedOne) {
  isMap2Open = true;
  open(ChatMod{WorldTab});
  write("one");
  tap("Servers");
  write("two");
  play(1.1);
  write("one");
  write("two");
  // Four texts make two requests. The second text follows the first at once and has to wait
  // although it is meant for another list. The last one goes to the open war, mapId 2.
  const auto requests = sent<ChatReq>();
  ASSERT_EQ(requests.size(), 2);
  EXPECT_EQ(requests[1].chatData.contentInfo.msg, "two");
  EXPECT_EQ(requests[1].chatData.mapId, 2);

  isMap2Open = false;
  play(1.1);
  EXPECT_EQ(chat().getCurChannel(), WorldTab);
}

TEST_F(Chat, FollowsNewMessagesUnlessThePlayerHasScrolledBack) {
  for (int number = 1; number <= 30; ++number) hear(line("old" + std::to_string(number)));
  open(ChatMod{WorldTab});
  dispatchEvent(EventName::NET_RECEIVED{});  // or the silent game server would count as lost
  for (int number = 1; number <= 5; ++number) hear(line("new" + std::to_string(number)));
  play(4);
  const auto heightOf = [&](const char* text) { return showing(text)->toScreen({}).y; };
  ASSERT_TRUE(showing("old1"));
  const float newest = heightOf("new5");
  EXPECT_GT(newest, 150);

  stage.wheel({320, 600}, {0, 300});
  play(3);
  const float before = heightOf("new5");
  ASSERT_LT(before, newest);
  for (int number = 1; number <= 20; ++number) hear(line("later" + std::to_string(number)));
  // With 55 lines heard, the oldest drop out at one end while new ones come in at the other. The
  // line that the player is looking at must stay in place all the same.
  EXPECT_NEAR(heightOf("new5"), before, 1);
  EXPECT_FALSE(showing("old4")) << "the list has a limit";
  tap("20 new");
  EXPECT_NEAR(heightOf("later20"), newest, 1);
}

TEST_F(Chat, ShowsThePlayerTheirOwnWordsWhateverIsFilteredOut) {
  open(ChatMod{WorldTab});
  tap("System");
  hear(line("Somebody else's"));
  EXPECT_FALSE(showing("Somebody else's"));
  auto own = line("My own");
  own.senderInfo.playerId = the<RoleManager>().getRoleId();
  hear(own);
  EXPECT_TRUE(showing("My own"));
}

TEST_F(Chat, SaysThatThereIsNoTranslator) {
  useEdition("english");
  auto data = line("hola");
  data.contentInfo.type = TypedContent;
  data.contentInfo.transId = 4;
  hear(data);
  open(ChatMod{WorldTab});
  const auto translate = [&] {
    pass();
    tap(stage.root().find("translate")->toScreen({20, 20}));
  };
  translate();
  receive(ChatTransOrgRsp{sent<ChatTransOrgReq>().at(0).transId, "hola",
                          ChatTransOrgRsp::noTranslator});
  EXPECT_TRUE(showing("hola\n(No translator here)"));
  translate();
  EXPECT_TRUE(showing("hola"));
  EXPECT_TRUE(sent<ChatTransOrgReq>().empty());
}

TEST_F(Chat, SendsAClipOnlyAfterARealRecording) {
  const TemporaryFolder folder;
  // Letting go at height 10 still sends the clip, at 11 it discards the recording.
  const auto release = [](float y) {
    return [y] { dispatchEvent(EventName::RECORD_RELEASED{{0, y}}); };
  };
  const auto record = [&](double seconds, const std::function<void()>& end) {
    open(RecordMod{{CorpsTab}});
    play(seconds);
    end();
    // This is longer than the limit of 15 seconds, so a recording that its end did not stop would
    // run out here and be noticed, and so would a second clip from the same recording.
    play(16);
    const auto clips = sent<ChatVoiceReq>();
    EXPECT_LE(clips.size(), 1);
    return clips.empty() ? ChatVoiceContentInfo{} : clips[0].contentInfo;
  };
  engine::useTestMicrophone("");
  EXPECT_EQ(record(2, release(0)).duration, 0);

  engine::useTestMicrophone(folder / "tone");
  EXPECT_EQ(record(0.9, release(0)).duration, 0);
  EXPECT_EQ(record(2, release(11)).duration, 0);
  EXPECT_EQ(record(2, [] { dispatchEvent(EventName::APP_ENTER_BACKGROUND_EVENT{}); }).duration, 0);
  EXPECT_EQ(record(16, release(0)).duration, 15);
  const auto clip = record(1.5, [&] {
    EXPECT_NEAR(the<RecorderManager>().getRecordDB(), 69, 2) << "the tone lies 15 dB below full";
    release(10)();
  });
  const auto sound = engine::unpackVoice(clip.voiceData, longestClipSeconds);
  ASSERT_TRUE(sound);
  EXPECT_NEAR(double(sound->size()) / engine::voiceRate, 1.5, 0.05);
  // A sine with a peak of 8000 has an effective value of 5657, about 15 dB below 32768. Only the
  // last 1000 samples are searched, so the tone must last to the end.
  EXPECT_NEAR(std::ranges::max(std::span(*sound).last(1000)), 8000, 2000);
}

}  // namespace
}  // namespace kite
