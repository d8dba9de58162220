#include <gtest/gtest.h>

#include <numeric>

#include "kite/config/corps/treasure.h"
#include "kite/message/build/build.h"
#include "kite/message/campaign/chapter.h"
#include "kite/message/campaign/fight.h"
#include "kite/message/corps/chapters.h"
#include "kite/message/corps/congress.h"
#include "kite/message/corps/super_weapon.h"
#include "kite/message/corps/treasure.h"
#include "kite/message/main/guide.h"
#include "kite/message/role/naming.h"
#include "kite/message/role/option.h"
#include "kite/message/service/friends.h"
#include "kite/message/service/mail.h"
#include "kite/message/service/mall.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/corps/treasure.h"
#include "kite/rule/role/pictures.h"
#include "server/armory/orders.h"
#include "server/armory/unit_bonus.h"
#include "server/attempts.h"
#include "server/bag/bag.h"
#include "server/command.h"
#include "server/corps/benefits.h"
#include "server/deeds.h"
#include "server/stand_in/belongings.h"
#include "server/stand_ins.h"
#include "server/world/map.h"

namespace server {
namespace {

using namespace GameDef;

// A corps with a chief, a deputy and a member, and an applicant; all of them rich.
struct Crew : testing::Test {
  // The order of the steps matters: players need their goods before the chief can found with gold,
  // applications must be there before the chief accepts them, and only a member can be appointed.
  // The outsider's application is left open on purpose, as several tests accept or refuse it.
  Crew() {
    for (Phone* phone : {&chief, &deputy, &member, &outsider})
      server.change(phone->id, [](Player& p) {
        // Name and position both come from the last digit of the id, so the four differ as long as
        // their ids do in that digit. An id ending in 3 gives P3 at 50063.
        p.role.jueSeMing = "P" + std::to_string(p.id % 10);
        p.role.dengJi = 20;
        p.role.zuoBiao = 50060 + p.id % 10;
        for (int id = ITEM_GOLD; id <= ITEM_SILICON; ++id) give(p, id, 1'000'000);
      });
    // The first corps of a fresh server gets the id 1, which the requests below and in the tests
    // name directly.
    chief.ask(CorpsCreateReq{JoinByApproval, FoundWithGold, "Iron Crew"}).get<CorpsCreateRsp>();
    for (Phone* phone : {&deputy, &member, &outsider}) phone->ask(CorpsApplyJoinReq{1});
    for (Phone* phone : {&deputy, &member})
      chief.ask(CorpsProcessApplyReq{phone->id, AcceptApplicant});
    chief.ask(CorpsAppointReq{deputy.id, CORPS_POS_2});
    // Takes away the pushes caused by the setup, so that a test which counts what these three hear
    // counts only its own.
    for (Phone* phone : {&deputy, &member, &outsider}) phone->heard();
  }
  // Runs a console command in the name of the phone's player and throws away whatever it pushed to
  // him, so later checks of heard don't see it.
  void cheat(Phone& phone, const std::string& line) {
    server.change(phone.id, [&](Player& p) { runCommand(p, line); });
    phone.heard();
  }
  // Reaches the corps by way of the chief, so it works only while he belongs to the one that is
  // meant. The call inside needs its namespace, because this method hides the free function of the
  // same name.
  void changeCorps(const std::function<void(Corps&)>& change) {
    server.change(chief.id, [&](Player& p) { change(server::changeCorps(p)); });
  }
  // Replaces the chief with a player that no phone controls, for the tests of what happens at
  // midnight under such a chief. He has to enter the corps before he can be made its chief.
  void takeStandInAsChief() {
    server->change([](World& world) {
      populateBy(world, 1);
      Player standIn(world, firstStandInId);
      enterCorps(standIn, 1);
      makeChief(world, world.all<Corps>().change(1), standIn.id);
    });
  }
  // Goes to one hour after the coming midnight, not just to midnight itself. At 22:00 this passes
  // three hours: two to the end of the day and 3600 seconds more.
  void passMidnight() {
    server.pass(timeOn(dayOf(server.world().now) + 1) + 3600 - server.world().now);
  }
  // Refers to the role in the world, not to a snapshot. A test that compares before and after has
  // to copy the field first.
  const Role& roleOf(const Phone& phone) { return roleAt(server.world(), phone.id); }

  // Has to stand before the phones: members are constructed in the order of their declaration, and
  // each phone connects to this server in its initializer. They are also destroyed in reverse, so
  // the phones go first.
  LocalServer server;
  Phone chief{server, "chief"}, deputy{server, "deputy"}, member{server, "member"},
      outsider{server, "outsider"};
};

// Posts count downwards, with 1 for the chief, so a command is open to those whose post is not
// greater than the one in its row. Only those below it try the command. Since each attempt has to
// be refused, no row changes the corps for the next one.
TEST_F(Crew, RefusesEveryCommandToThoseBelowItsPost) {
  const std::pair<std::string, std::int32_t> commands[] = {
      {frame(CorpsAppointReq{member.id, CORPS_POS_2}), CORPS_POS_1},
      {frame(CorpsLeaderSettingReq{member.id, 1}), CORPS_POS_1},
      {frame(CorpsDemiseChiefReq{member.id}), CORPS_POS_1},
      {frame(CorpsChangeNameReq{"Other"}), CORPS_POS_1},
      {frame(CorpsSetTitleReq{"Best"}), CORPS_POS_1},
      {frame(CorpsRewardAssignReq{member.id, ITEM_GOLD, 1}), CORPS_POS_1},
      {frame(CorpsKickoutReq{chief.id}), CORPS_POS_1},
      {frame(CorpsProcessApplyReq{outsider.id, AcceptApplicant}), CORPS_POS_2},
      {frame(CorpsSettingReq{JoinFreely}), CORPS_POS_2},
      {frame(CorpsSetWeChatReq{"x"}), CORPS_POS_2},
      {frame(CorpsLvUpReq{CorpsHall, 2}), CORPS_POS_2},
      {frame(CorpsBuyEmblemReq{2}), CORPS_POS_2},
      {frame(CorpsActiveEmblemReq{1, 1}), CORPS_POS_2},
      {frame(InviteMemberReq{outsider.id}), CORPS_POS_2},
      {frame(CorpsSendEMailReq{"x"}), CORPS_POS_2},
      {frame(CityWarArmyAssemblyReq{1}), CORPS_POS_2},
      {frame(CorpsBuyReq{1}), CORPS_POS_3},
      {frame(CorpsLvDonateReq{101}), CORPS_POS_3}};
  // The comma makes sure that the bytes are sent before the answer is read.
  const auto refusal = [](Phone& phone, const std::string& bytes) {
    return phone.send(bytes), phone.heard().refusal();
  };
  for (const auto& command : commands) {
    const auto& [bytes, lowestPost] = command;
    // Names the row in a failure message by its index. The subtraction is valid only because
    // command is a reference into the array; a copy would have an unrelated address.
    SCOPED_TRACE(&command - commands);
    EXPECT_EQ(refusal(outsider, bytes), Code::NotInCorps);
    // A row with post 2, such as CorpsSettingReq, is tried by the outsider and the member. A row
    // with post 1 is tried by the deputy as well, and one with post 3 by the outsider alone.
    if (lowestPost < CORPS_POS_3) EXPECT_EQ(refusal(member, bytes), Code::NoCorpsRight);
    if (lowestPost < CORPS_POS_2) EXPECT_EQ(refusal(deputy, bytes), Code::NoCorpsRight);
  }
}

// Goes through the ways into a corps, by application and by invitation, first while there is room
// and then when it is full. Both tables are played from top to bottom, and the second one relies
// on the invitation that the last row of the first one gave to the stranger.
TEST_F(Crew, TakesInOnlyWhomBothSidesWant) {
  Phone stranger(server, "stranger"), foreigner(server, "foreigner");
  // Players of another server neither find corps 1 nor can be found by its deputy, which is why
  // the codes speak of no such corps and no such player.
  server.change(foreigner.id, [](Player& p) { p.get<Residence>().server = 2; });
  const auto accept = [](const Phone& phone) {
    return frame(CorpsProcessApplyReq{phone.id, AcceptApplicant});
  };
  // The last three rows belong together: the deputy sets a limit of 50, the stranger falls below
  // it when he applies, and yet he can be invited.
  expectRefusals({{deputy, accept(stranger), Code::ApplicantGone},
                  {deputy, accept(member), Code::ApplicantGone},
                  {stranger, frame(ApplyInviteReq{1}), Code::NotInvited},
                  {outsider, frame(ApplyInviteReq{1}), Code::NotInvited},
                  {foreigner, frame(CorpsApplyJoinReq{1}), Code::NoSuchCorps},
                  {deputy, frame(InviteMemberReq{foreigner.id}), Code::NoSuchPlayer},
                  {deputy, frame(InviteMemberReq{member.id}), Code::PlayerHasCorps},
                  {member, frame(CorpsExitAndApplyReq{1}), Code::AlreadyInCorps},
                  {member, frame(CorpsExitAndApplyReq{2}), Code::NoSuchCorps},
                  {chief, frame(CorpsExitAndApplyReq{2}), Code::ChiefCannotLeave},
                  {member, frame(CorpsApplyJoinReq{1}), Code::AlreadyInCorps},
                  {chief, frame(CorpsAppointReq{outsider.id, CORPS_POS_2}), Code::NoSuchMember},
                  {chief, frame(CorpsAppointReq{chief.id, CORPS_POS_3}), Code::NoSuchMember},
                  {chief, frame(CorpsLeaderSettingReq{outsider.id, 1}), Code::NoSuchMember},
                  {deputy, frame(CorpsSettingReq{JoinFreely, 50}), 0},
                  {stranger, frame(CorpsApplyJoinReq{1}), Code::BelowCorpsLimits},
                  {deputy, frame(InviteMemberReq{stranger.id}), 0}});
  // A blocked inviter is refused even though the outsider himself has applied to this corps.
  outsider.ask(FriendsAddBlackListReq{{deputy.id}});
  expectRefusals({{deputy, frame(InviteMemberReq{outsider.id}), Code::BlockedByPlayer}});
  EXPECT_EQ(roleOf(member).junTuanId, 1) << "whom no other corps takes stays";

  server->change([](World& world) {
    populateBy(world, 60);
    for (auto id = firstStandInId; !isFull(corpsWithId(world, 1)); ++id) {
      Player p(world, id);
      enterCorps(p, 1);
    }
  });
  // When the corps is full, acceptance, invitation and application all fail, but the invitation
  // isn't used up. The member's leaving frees one place. The outsider founds his own corps, which
  // ends his application, so the stranger can take the place. Having been used once, his
  // invitation is gone when he tries again.
  expectRefusals({{deputy, accept(outsider), Code::CorpsFull},
                  {stranger, frame(ApplyInviteReq{1}), Code::CorpsFull},
                  {stranger, frame(CorpsApplyJoinReq{1}), Code::CorpsFull},
                  {member, frame(CorpsQuitReq{1}), 0},
                  {outsider, frame(CorpsCreateReq{.name = "Second"}), 0},
                  {deputy, accept(outsider), Code::ApplicantGone},
                  {stranger, frame(ApplyInviteReq{1}), 0},
                  {stranger, frame(CorpsQuitReq{1}), 0},
                  {stranger, frame(ApplyInviteReq{1}), Code::NotInvited}});
}

// A request names the level it wants to reach, and that has to be the next one. With the hall at
// 2, a request for 2 comes too late and one for 4 too early; only 3 gets past this check.
// Otherwise two officers who pressed the button together would pay for two levels.
TEST_F(Crew, UpgradesAHallOnlyAtThePriceThatWasRead) {
  // No construction is left in stock, so the last row can pass all the other checks and still
  // change nothing. The tech hall at 2 can't go to 3 while the corps hall is at 2.
  changeCorps([](Corps& corps) {
    corps.halls = {{CorpsHall, 2}, {TechHall, 2}};
    corps.construction = 0;
  });
  expectRefusals({{chief, frame(CorpsLvUpReq{CorpsHall, 2}), Code::SomebodyWasFaster},
                  {chief, frame(CorpsLvUpReq{CorpsHall, 4}), Code::SomebodyWasFaster},
                  {chief, frame(CorpsLvUpReq{TechHall, 3}), Code::CorpsLevelTooLow},
                  {chief, frame(CorpsLvUpReq{CorpsHall, 3}), Code::NoConstruction}});
  // Takes the number of rows in the table as the highest level. Construction is still 0 here, so
  // the answer also shows that the top level is checked before the price.
  const auto top = std::int32_t(config<JianzhuShengjiCfg>().size());
  changeCorps([top](Corps& corps) { corps.halls[CorpsHall] = top; });
  expectRefusals({{chief, frame(CorpsLvUpReq{CorpsHall, top + 1}), Code::CorpsTopLevel}});
}

// A title bought by one member belongs to the whole corps, so the deputy's purchase fails only
// because the member's came before it. The level is checked for the title and for the emblem
// alike.
TEST_F(Crew, SellsWhatAllShareOnceAndNothingAboveItsLevel) {
  constexpr std::int32_t azureTitle = 35, royalTitle = 36, wolfEmblem = 4;
  for (Phone* phone : {&deputy, &member}) cheat(*phone, "wage");
  expectRefusals({{member, frame(CorpsWageShopBuyReq{royalTitle}), Code::CorpsLevelTooLow},
                  {member, frame(CorpsWageShopBuyReq{azureTitle}), 0},
                  {deputy, frame(CorpsWageShopBuyReq{azureTitle}), Code::CorpsOwnsIt},
                  {chief, frame(CorpsBuyEmblemReq{wolfEmblem}), Code::CorpsLevelTooLow}});
}

// The fixture's deputy holds one of the two places and the member takes the other. The outsider
// has to wait until the member is put back to post 3, which shows that the places are counted anew
// and not used up.
TEST_F(Crew, HasTwoDeputiesAtMost) {
  expectRefusals({{chief, frame(CorpsProcessApplyReq{outsider.id, AcceptApplicant}), 0},
                  {chief, frame(CorpsAppointReq{member.id, CORPS_POS_2}), 0},
                  {chief, frame(CorpsAppointReq{outsider.id, CORPS_POS_2}), Code::TooManyDeputies},
                  {chief, frame(CorpsAppointReq{member.id, CORPS_POS_3}), 0},
                  {chief, frame(CorpsAppointReq{outsider.id, CORPS_POS_2}), 0}});
}

// Each row has one player act and expects the member, who does nothing himself, to hear the
// matching message exactly once: none would leave his window stale, two would mean that it was
// sent twice.
TEST_F(Crew, ShowsEachMemberWhatTheOthersChange) {
  constexpr std::int32_t giftGoods = 21;
  changeCorps([&](Corps& corps) { corps.giftStock[giftGoods] = 3; });
  cheat(deputy, "addItem " + std::to_string(ITEM_JUNTUAN_GONGXIAN) + " 1000");
  // The rows run in this order on one corps. The deputy needs his post for the emblem before the
  // chief takes it from him, and the handing over of the corps comes last because the chief loses
  // his rights by it.
  const std::tuple<Phone&, std::string, std::uint32_t> changes[] = {
      {deputy, frame(CorpsLvDonateReq{101}), opcodeOf<CorpsInfoRsp>()},
      {deputy, frame(CorpsTechDonateReq{TechHit, 101}), opcodeOf<CorpsTechInfoRsp>()},
      {deputy, frame(CorpsBuyReq{giftGoods}), opcodeOf<CorpsStoreInfoRsp>()},
      {deputy, frame(CorpsBuyEmblemReq{2}), opcodeOf<CorpsInfoRsp>()},
      {chief, frame(CorpsLeaderSettingReq{deputy.id, 1}), opcodeOf<CorpsMemberListRsp>()},
      {chief, frame(CorpsAppointReq{deputy.id, CORPS_POS_3}), opcodeOf<CorpsMemberListRsp>()},
      {chief, frame(CorpsDemiseChiefReq{deputy.id}), opcodeOf<CorpsWelfareInfoRsp>()}};
  member.ask(CorpsMemberListReq{});  // the list goes to those who look at it
  for (const auto& change : changes) {
    const auto& [phone, bytes, news] = change;
    SCOPED_TRACE(&change - changes);
    phone.send(bytes);
    EXPECT_EQ(phone.heard().refusal(), 0);
    // Compares the opcodes of the frames, so the count works for replies of different types.
    // Taking the frames here also leaves the member's phone empty for the next row.
    EXPECT_EQ(std::ranges::count(member.heard(), news, &Framer::Frame::opcode), 1);
  }
  // Changes the role without any corps command: the member list has to be sent out again for this
  // as well.
  server.change(deputy.id, [](Player& p) { ++p.role.SilingDengJi; });
  member.heard().get<CorpsMemberListRsp>();

  // New stock may be bought up to the limit again.
  deputy.ask(CorpsBuyReq{giftGoods}).get<CorpsBuyRsp>();
  // The deputy bought one in the table above and one just now. A third is refused although three
  // were put in stock, so it is his own limit that stops him. After stockGifts his count starts
  // again, as the 1 below shows.
  EXPECT_EQ(deputy.ask(CorpsBuyReq{giftGoods}).refusal(), Code::CorpsSoldOut);
  server.change(chief.id, [](Player& p) { stockGifts(p.world, server::changeCorps(p)); });
  EXPECT_EQ(deputy.ask(CorpsBuyReq{giftGoods}).get<CorpsBuyRsp>().times, 1);
}

// Follows one corps from its first appointments to its end and looks after each step for the mail
// that tells the person concerned.
TEST_F(Crew, WritesToThoseWhomAnotherOnesDecisionConcerns) {
  changeCorps([](Corps& corps) { corps.spoils[ITEM_GOLD] = 5; });
  // A row holds who acts, the command, who is written to and the template of the mail. Each row
  // needs those before it: the deputy can remove the chief only after he has been given the corps,
  // and he can quit as its chief only when he is the last one in it.
  const std::tuple<Phone&, std::string, Phone&, std::int32_t> cases[] = {
      {chief, frame(CorpsLeaderSettingReq{member.id, 1}), member, 1410},
      {chief, frame(CorpsAppointReq{member.id, CORPS_POS_2}), member, 1402},
      {chief, frame(CorpsAppointReq{member.id, CORPS_POS_3}), member, 1403},
      {chief, frame(CorpsRewardAssignReq{member.id, ITEM_GOLD, 5}), member, 1406},
      {chief, frame(CorpsProcessApplyReq{outsider.id, RefuseApplicant}), outsider, 1411},
      {outsider, frame(CorpsApplyJoinReq{1}), outsider, 1411},
      {chief, frame(CorpsProcessApplyReq{outsider.id, AcceptApplicant}), outsider, 1407},
      {chief, frame(CorpsDemiseChiefReq{deputy.id}), deputy, 1404},
      {deputy, frame(CorpsKickoutReq{chief.id}), chief, 1401},
      {deputy, frame(CorpsKickoutReq{member.id}), member, 1401},
      {deputy, frame(CorpsKickoutReq{outsider.id}), outsider, 1401},
      {chief, frame(CorpsApplyJoinReq{1}), chief, 1401},
      {deputy, frame(CorpsQuitReq{1}), chief, 1411}};  // the corps has ended
  for (const auto& [phone, bytes, receiver, mail] : cases) {
    phone.send(bytes);
    EXPECT_EQ(phone.heard().refusal(), 0);
    const auto mails = receiver.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
    // Exactly one mail of the template is expected. The outsider's second application, for
    // example, must leave him with the single 1411 from his refusal. At the end the old chief gets
    // a 1411 too, because his open application dies with the corps.
    EXPECT_EQ(std::ranges::count(mails, mail, &MailRecord::cfgId), 1) << mail;
  }
}

// Rights follow the present post, not the founder. Once the member is chief, the old chief can't
// remove the deputy, but the deputy can remove him. The sum below is 0 only if both the corps and
// the post have been cleared.
TEST_F(Crew, GoesByThePostThatIsHeldNow) {
  EXPECT_EQ(chief.ask(CorpsQuitReq{1}).refusal(), Code::ChiefCannotLeave);
  chief.ask(CorpsDemiseChiefReq{member.id}).get<CorpsDemiseChiefRsp>();
  EXPECT_EQ(chief.ask(CorpsKickoutReq{deputy.id}).refusal(), Code::NoCorpsRight);
  deputy.ask(CorpsKickoutReq{chief.id}).get<CorpsKickoutRsp>();
  chief.heard().get<CorpsKickoutNotify>();
  EXPECT_EQ(roleOf(chief).junTuanId + roleOf(chief).junTuanPos, 0);
  // The chief is the member by now, and he has just been here, so he can't be impeached.
  EXPECT_EQ(deputy.ask(CorpsImpeachChiefReq{}).refusal(), Code::ChiefIsActive);
}

// The corps is open to all, so the answer to an application depends only on how the member left.
// After a removal the same request is kept as an application, which the chief can accept.
TEST_F(Crew, TakesBackWhomItRemovedOnlyWithApproval) {
  chief.ask(CorpsSettingReq{JoinFreely}).get<CorpsSettingRsp>();
  const auto rejoin = [this] {
    return member.ask(CorpsApplyJoinReq{1}).get<CorpsApplyJoinRsp>().result;
  };
  member.ask(CorpsQuitReq{1});
  EXPECT_EQ(rejoin(), CorpsApplyJoinRsp::Joined) << "who left by himself comes back at once";
  chief.ask(CorpsKickoutReq{member.id}).get<CorpsKickoutRsp>();
  EXPECT_NE(rejoin(), CorpsApplyJoinRsp::Joined);
  chief.ask(CorpsProcessApplyReq{member.id, AcceptApplicant}).get<CorpsProcessApplyRsp>();
  EXPECT_EQ(roleOf(member).junTuanId, 1);
}

// Names are compared without regard to case, so iron crew collides with the fixture's Iron Crew.
// The length ends at 16: Seventeen letters has 9 + 1 + 7 = 17 characters and is refused, Sixteen
// letters1 has 7 + 1 + 8 = 16 and is taken. The good name has to be last, because with it the
// outsider belongs to a corps.
TEST_F(Crew, TakesOnlyNamesThatCannotPassForMarkup) {
  const std::pair<std::string, std::int32_t> cases[] = {{"iron crew", Code::CorpsNameTaken},
                                                        {"A", Code::CorpsNameUnfit},
                                                        {"#ff0000Red", Code::CorpsNameUnfit},
                                                        {"<p>x</p>", Code::CorpsNameUnfit},
                                                        {" Edge", Code::CorpsNameUnfit},
                                                        {"Two  Gaps", Code::CorpsNameUnfit},
                                                        {"Seventeen letters", Code::CorpsNameUnfit},
                                                        {"Sixteen letters1", 0}};
  for (const auto& [name, refusal] : cases)
    EXPECT_EQ(outsider.ask(CorpsCreateReq{.name = name}).refusal(), refusal) << name;
  // Founding his own corps has also withdrawn the outsider's application to the chief's.
  EXPECT_TRUE(chief.ask(CorpsApplyListReq{}).last<CorpsApplyListRsp>().applyList.empty());
}

// Donations and welfare are counted for the player, not within the corps; otherwise leaving and
// founding a new one would give him a second share on the same day.
TEST_F(Crew, KeepsTheDaysLimitsWhenAMemberLeavesAndComesBack) {
  EXPECT_EQ(member.ask(CorpsLvDonateReq{102}).refusal(), Code::CorpsLimitToday);
  member.ask(CorpsLvDonateReq{101}).get<CorpsLvDonateRsp>();
  member.ask(CorpsWelfareReceiveReq{}).get<CorpsWelfareReceiveRsp>();
  member.ask(CorpsQuitReq{1});
  member.ask(CorpsCreateReq{.name = "Second"}).get<CorpsCreateRsp>();
  EXPECT_EQ(member.ask(CorpsLvDonateReq{101}).refusal(), Code::CorpsLimitToday);
  EXPECT_EQ(member.ask(CorpsWelfareReceiveReq{}).refusal(), Code::CorpsClaimed);
  // The restart also moves the clock by a day, so the limits must be lifted after the state was
  // loaded again. The player comes back on a new phone with the same account name.
  server.restart(86400);
  Phone again(server, "member");
  EXPECT_EQ(again.ask(CorpsLvDonateReq{101}).get<CorpsLvDonateRsp>().total, 30);
  EXPECT_EQ(again.record.donate, 5);
  const auto everything = frame(CorpsDonateReq{});
  // The first request uses up what there is to give, so the same bytes find nothing the second
  // time.
  expectRefusals({{again, everything, 0}, {again, everything, Code::NothingToDonate}});
}

// Measures the hit bonus of one weapon as a fight would see it for this player. The deputy's
// donation brings the technology to level 1, which adds 50 for the member too, and the bonus is
// gone as soon as he has left.
TEST_F(Crew, GivesItsTechnologyToMembersOnly) {
  const auto hit = [&](const Phone& phone) {
    return bonusesFor(*config<WuQiCfg>().find(11010001), look(server.world(), phone.id))
        .of("mingzhong");
  };
  const auto before = hit(member);
  deputy.ask(CorpsTechDonateReq{TechHit, 401}).get<CorpsTechDonateRsp>();
  EXPECT_EQ(member.heard().get<CorpsTechInfoRsp>().techInfoList.at(0).lv, 1);
  EXPECT_EQ(hit(member), before + 50);
  EXPECT_EQ(deputy.ask(CorpsTechDonateReq{TechHit, 101}).refusal(), Code::TechHallTooLow);
  member.ask(CorpsQuitReq{1});
  EXPECT_EQ(hit(member), before);
}

// Four helpers press the button, but only two count: the chief's second try and the member's help
// for himself do nothing. Each help takes 60 seconds off, so 120 in all.
TEST_F(Crew, ShortensAnUpgradeOnceForEachHelper) {
  cheat(member, "setBuildLevel 101 15");
  cheat(member, "setBuildLevel 102 12");
  member.ask(BuildUpgrateReq{.id = 102}).get<BuildUpgrateRes>();
  // Reads the order from the world each time. No time is passed between the two readings, so their
  // difference comes from the helpers alone.
  const auto left = [&] {
    return look(server.world(), member.id).get<Orders>().all.at(0).left.sent;
  };
  const auto whole = left();
  member.ask(CorpsHelpReq{102, HelpBuilding}).get<CorpsHelpRsp>();
  EXPECT_EQ(member.ask(CorpsHelpReq{102, HelpBuilding}).refusal(), Code::AlreadyAskedForHelp);
  for (Phone* helper : {&chief, &chief, &member, &deputy})
    helper->ask(CorpsHelpOtherReq{.isOneKey = 1});
  EXPECT_EQ(left(), whole - 120);
  // The chief no longer sees a request that he has helped with, while its owner still sees it with
  // the number of helpers.
  EXPECT_TRUE(chief.heard().last<CorpsHelpInfoRsp>().helpList.empty());
  EXPECT_EQ(member.heard().last<CorpsHelpInfoRsp>().helpList.at(0).count, 2);
  // The whole original time is more than enough after the two helps. The request has to vanish
  // together with the finished order.
  server.pass(double(whole));
  EXPECT_TRUE(member.heard().last<CorpsHelpInfoRsp>().helpList.empty());
}

// Covers both kinds of help, with a building and with a chest. When the member leaves, his
// requests have to disappear from the windows of those who stay.
TEST_F(Crew, HelpsNobodyWhoHasLeft) {
  cheat(member, "setBuildLevel 101 15");
  cheat(member, "setBuildLevel 102 12");
  member.ask(BuildUpgrateReq{.id = 102}).get<BuildUpgrateRes>();
  member.ask(CorpsHelpReq{102, HelpBuilding}).get<CorpsHelpRsp>();
  const auto uid = member.ask(CorpsTreasureListReq{CorpsChests})
                       .get<CorpsTreasureListRsp>()
                       .treasureList.at(0)
                       .uid;
  for (const auto step : {ExploreChest, AskHelpWithChest})
    member.ask(CorpsTreasureOperaReq{step, uid}).get<CorpsTreasureOperaRsp>();
  // Empties the chief's phone, so the two lists read below can only come from the member's
  // leaving.
  chief.heard();
  member.ask(CorpsQuitReq{1}).get<CorpsQuitRsp>();
  const auto news = chief.heard();
  EXPECT_TRUE(news.get<CorpsHelpInfoRsp>().helpList.empty());
  EXPECT_TRUE(news.get<CorpsTreasureListRsp>().treasureList.empty());
  // The building is still being upgraded and has been asked for once, so the request has to come
  // back with its owner, as he would be refused a second one.
  server.change(member.id, [](Player& p) { enterCorps(p, 1); });
  EXPECT_EQ(chief.heard().last<CorpsHelpInfoRsp>().helpList.size(), 1) << "he can't ask again";
}

// The memory of who helped belongs to the order and not to the corps. If it were lost with the
// corps, two friends could shorten one order again and again by founding new ones.
TEST_F(Crew, HelpsOnceWithAnOrderAlsoInTheNextCorps) {
  Phone &asker = outsider, &helper = member;
  cheat(asker, "setBuildLevel 101 15");
  cheat(asker, "setBuildLevel 102 12");
  asker.ask(BuildUpgrateReq{.id = 102}).get<BuildUpgrateRes>();
  // The asker founds an open corps, which the helper can enter at once. The first time the helper
  // leaves corps 1 for it; the second time he has no corps any more, and so the answer to his
  // quitting isn't looked at.
  const auto meetIn = [&](const std::string& corps) {
    asker.ask(CorpsCreateReq{JoinFreely, FoundWithGold, corps}).get<CorpsCreateRsp>();
    helper.ask(CorpsQuitReq{roleOf(helper).junTuanId});
    helper.ask(CorpsApplyJoinReq{roleOf(asker).junTuanId}).get<CorpsApplyJoinRsp>();
  };
  meetIn("Second");
  asker.ask(CorpsHelpReq{102, HelpBuilding}).get<CorpsHelpRsp>();
  helper.ask(CorpsHelpOtherReq{.isOneKey = 1});
  // The helper has to go first, as a chief can't leave while others are in the corps.
  for (Phone* phone : {&helper, &asker})  // the corps ends with its founder
    phone->ask(CorpsQuitReq{roleOf(*phone).junTuanId}).get<CorpsQuitRsp>();
  const auto left = [&] {
    return look(server.world(), asker.id).get<Orders>().all.at(0).left.sent;
  };
  const auto before = left();
  meetIn("Third");
  EXPECT_TRUE(helper.ask(CorpsHelpInfoReq{}).last<CorpsHelpInfoRsp>().helpList.empty());
  // The request isn't even listed for the helper, but he presses the button all the same, to show
  // that the server itself refuses to count him.
  helper.ask(CorpsHelpOtherReq{.isOneKey = 1});
  EXPECT_EQ(left(), before);
}

// All members fight the same enemy. A battle is won once for the corps, those who took part may
// claim the reward once, and the next day the chapter starts again.
TEST_F(Crew, SharesTheEnemiesOfItsChaptersUntilMidnight) {
  // Sends 60 units, ten on each of six places, out of the 100 that are given for every attack, so
  // a phone can attack several times without running short.
  const auto attack = [&](Phone& phone, std::int32_t battle) {
    cheat(phone, "addItem 11010004 100");
    FightReq request{.type = CorpsChapterFight, .id = battle};
    for (int place = 1; place <= 6; ++place) request.fightUnit.push_back({place, 11010004, 10});
    return phone.ask(request);
  };
  // Battle 5002 stays closed until 5001 has been won, so this has to be tried before the victory.
  EXPECT_EQ(attack(chief, 5002).refusal(), Code::BattleClosed);
  const auto victory = attack(chief, 5001);
  EXPECT_EQ(victory.get<FightResV2>().result, 1);
  EXPECT_GT(victory.last<CorpsHonorInfoRsp>().own, 0);
  EXPECT_EQ(member.heard().get<CorpsCopyNotify>().corpscopy.state, CorpsCopy::RewardWaits);
  // The victory closes the battle for the deputy, but it doesn't entitle the member to the reward:
  // he hasn't fought.
  EXPECT_EQ(attack(deputy, 5001).refusal(), Code::EnemyDestroyed);
  EXPECT_EQ(member.ask(CorpsCopyRewardReq{5001}).refusal(), Code::NoContribution);
  const auto gained = [&] { return counted(look(server.world(), chief.id), Deed::Gained); };
  const auto before = gained();
  chief.ask(CorpsCopyRewardReq{5001}).get<CorpsCopyRewardRsp>();
  EXPECT_GT(gained(), before);
  EXPECT_EQ(chief.ask(CorpsCopyRewardReq{5001}).refusal(), Code::CorpsClaimed);
  EXPECT_EQ(chief.ask(CorpsCopyGetAllRewardReq{}).refusal(), Code::NothingEarned);

  // Opens battle 5005 by marking the four before it as won. The corps isn't expected to destroy it
  // in one attack, so there are survivors to compare.
  changeCorps([](Corps& corps) { corps.battlesWon = {5001, 5002, 5003, 5004}; });
  // Adds up the amounts of all units in a list, so that armies can be compared as one number; an
  // empty list gives 0.
  const auto units = [](const std::vector<WeaponUnit>& list) {
    return std::transform_reduce(list.begin(), list.end(), 0L, std::plus(),
                                 std::mem_fn(&WeaponUnit::amount));
  };
  const auto first = attack(member, 5005);
  // The notice tells what remains after the fight, the fight's record what the defender began
  // with. The deputy's record must therefore begin with exactly the number the member left
  // standing.
  const auto left = units(first.get<CorpsCopyNotify>().corpscopy.unitList);
  EXPECT_LT(left, units(first.get<FightResV2>().record.defender.unitList));
  EXPECT_EQ(units(attack(deputy, 5005).get<FightResV2>().record.defender.unitList), left);
  server.pass(86400);
  EXPECT_EQ(attack(chief, 5001).get<FightResV2>().result, 1);
}

// The limit is read from the configuration, so the test follows it when it changes. One unit is
// sent each time: all allowed attacks have to meet an enemy that still stands, or another refusal
// would come before the one for attempts.
TEST_F(Crew, AttacksWithEachMemberOnlyAsOftenAsADayAllows) {
  cheat(member, "addItem 11010004 100");
  const auto attack =
      frame(FightReq{.type = CorpsChapterFight, .id = 5001, .fightUnit = {{1, 11010004, 1}}});
  for (auto left = commonCfg("corpsAttempts"); left > 0; --left)
    expectRefusals({{member, attack, 0}});
  expectRefusals({{member, attack, Code::NoAttempts}});
}

// Players from outside may write on the board and get answers, as the outsider does. The 0 starts
// a new thread; an id there answers that message. Colour codes, which corps names may not contain,
// are accepted in the text.
TEST_F(Crew, LetsOnlyAuthorsAndOfficialsDeleteFromItsBoard) {
  const auto id =
      outsider.ask(CorpsMessagePublishReq{1, 0, "#ff0000Hello"}).get<CorpsMessagePublishRsp>().id;
  member.ask(CorpsMessagePublishReq{1, id, "Welcome"});
  EXPECT_EQ(outsider.ask(CorpsPlayerReplyReq{}).get<CorpsPlayerReplyRsp>().messageList.size(), 2);
  // With 121 characters the text is just one of those that are too long.
  EXPECT_EQ(member.ask(CorpsMessagePublishReq{1, 0, std::string(121, 'x')}).refusal(),
            Code::CorpsTextUnfit);
  EXPECT_EQ(member.ask(CorpsMessageDeleteReq{id}).refusal(), Code::NoCorpsRight);
  deputy.ask(CorpsMessageDeleteReq{id}).get<CorpsMessageDeleteRsp>();
  // The member's answer has to go together with the message it belongs to, else the board wouldn't
  // be empty.
  EXPECT_TRUE(member.ask(CorpsMessageBoardReq{1}).get<CorpsMessageBoardRsp>().messageList.empty());
}

// Blocking works backwards as well as forwards: what the outsider wrote before is hidden from the
// member, and what he writes later isn't announced to him.
TEST_F(Crew, HidesThoseWhomAReaderBlocksFromItsBoard) {
  const auto write = [](Phone& writer, std::int64_t to, const char* words) {
    return writer.ask(CorpsMessagePublishReq{1, to, words});
  };
  const auto thread = write(member, 0, "Hello").get<CorpsMessagePublishRsp>().id;
  // The outsider's thread is written first, since the chief's answer needs its id. For the member
  // the whole thread has to vanish, the chief's answer included.
  write(chief, write(outsider, 0, "Hi").get<CorpsMessagePublishRsp>().id, "Welcome");
  write(outsider, thread, "Me too");
  member.ask(FriendsAddBlackListReq{{outsider.id}});
  member.heard();
  // Answering the member directly is refused, whereas a thread of the outsider's own is still
  // accepted and merely not shown to the member.
  EXPECT_EQ(write(outsider, thread, "Me too").refusal(), Code::BlockedByPlayer);
  write(outsider, 0, "Anybody?");
  EXPECT_TRUE(member.heard().all<CorpsNewMessageNotify>().empty());
  const auto read = member.ask(CorpsMessageBoardReq{1}).get<CorpsMessageBoardRsp>().messageList;
  ASSERT_EQ(read.size(), 1);
  EXPECT_EQ(read[0].id, thread);
  EXPECT_TRUE(member.ask(CorpsPlayerReplyReq{}).get<CorpsPlayerReplyRsp>().messageList.empty());
}

// The two threads and 198 more make 200, which fills the board. An answer to the oldest one needs
// room, and what is dropped for it must not be the thread being answered. The next oldest goes
// instead, as the second check shows.
TEST_F(Crew, KeepsTheOldestMessageOfAFullBoardWhileItIsAnswered) {
  const auto write = [&](std::int64_t parent) {
    return member.ask(CorpsMessagePublishReq{1, parent, "Hello"}).get<CorpsMessagePublishRsp>().id;
  };
  const auto oldest = write(0), next = write(0);
  for (int more = 0; more < 198; ++more) write(0);
  const auto answered = [&](std::int64_t id) {
    return member.ask(CorpsMessagePublishReq{1, id, "Welcome"}).refusal();
  };
  EXPECT_EQ(answered(oldest), 0);
  EXPECT_EQ(answered(next), Code::BoardMessageGone);
}

// The chief writes one new message and one answer while the member is away, so he has to be told
// of 2 at his next login. After reading both lists he is told of none.
TEST_F(Crew, TellsOfWhatWasWrittenWhileThePlayerWasAway) {
  const auto id =
      member.ask(CorpsMessagePublishReq{1, 0, "Hello"}).get<CorpsMessagePublishRsp>().id;
  server.restart();
  Phone writer(server, "chief");
  writer.ask(CorpsMessagePublishReq{1, 0, "News"});
  writer.ask(CorpsMessagePublishReq{1, id, "Hi"});
  for (const std::size_t expected : {2, 0}) {
    // This phone is made without an account name, so that the test itself sends the login and can
    // see what arrives with its answer. It is gone at the end of each round, which makes the
    // second round a new login.
    Phone reader(server);
    reader.ask(FetchRoleListReq{"member"});
    // News may come with the login or a moment after it, so both are counted together.
    auto told = reader.ask(PlayerLoginReq{member.id}).all<CorpsNewMessageNotify>().size();
    server.pass(1);
    told += reader.heard().all<CorpsNewMessageNotify>().size();
    EXPECT_EQ(told, expected) << "until they are read";
    reader.ask(CorpsMessageBoardReq{1});
    reader.ask(CorpsPlayerReplyReq{});
  }
}

// From 10 pieces, -5 and 11 are refused, the first 6 leaves 4, the second 6 is too many, 4 empties
// the store, and 1 finds nothing. Only the 6 and the 4 arrive, which makes 10. A negative amount
// must not take money from the member.
TEST_F(Crew, HandsOutNoMoreThanItHas) {
  changeCorps([](Corps& corps) { corps.spoils[ITEM_GOLD] = 10; });
  const auto before = roleOf(member).jinBi;
  for (const std::int64_t amount : {-5, 11, 6, 6, 4, 1})
    chief.ask(CorpsRewardAssignReq{member.id, ITEM_GOLD, amount});
  EXPECT_EQ(roleOf(member).jinBi, before + 10);
}

// Takes one chest from its discovery to its claim and tries at each stage what isn't allowed yet
// or no longer. Only one helper finds a place: the deputy comes too late.
TEST_F(Crew, OpensAChestSoonerWithAHelperWhoIsPaidToo) {
  const auto chest =
      member.ask(CorpsTreasureListReq{CorpsChests}).get<CorpsTreasureListRsp>().treasureList.at(0);
  // The member's id is sent as the owner's by everybody, also by the member himself.
  const auto operate = [&](Phone& phone, TreasureAction action) {
    return phone.ask(CorpsTreasureOperaReq{action, chest.uid, chest.treasureId, member.id})
        .refusal();
  };
  EXPECT_EQ(operate(member, ExploreChest), 0);
  EXPECT_EQ(operate(chief, HelpWithChest), Code::TreasureGone);
  EXPECT_EQ(operate(member, AskHelpWithChest), 0);
  EXPECT_EQ(operate(member, AskHelpWithChest), Code::AlreadyAskedForHelp);
  EXPECT_EQ(operate(member, HelpWithChest), Code::TreasureGone) << "it is the member's own";
  member.heard();
  EXPECT_EQ(operate(chief, HelpWithChest), 0);
  // More than one list may have been pushed, so it is enough if one of them shows the chief's name
  // at this chest.
  bool isTold = false;
  for (const auto& list : member.heard().all<CorpsTreasureListRsp>())
    for (const auto& own : list.treasureList)
      isTold |= own.uid == chest.uid && own.helperName == roleOf(chief).jueSeMing;
  EXPECT_TRUE(isTold) << "the owner's window shows who helps";
  EXPECT_EQ(operate(deputy, HelpWithChest), Code::TreasureGone);
  EXPECT_EQ(operate(member, ClaimChest), Code::NothingEarned);
  // With a helper, 71 percent of the chest's time is already enough. For a chest of 1000 seconds
  // that would be 710. Adding the two codes gives 0 only if owner and helper both get their share.
  server.pass(0.71 * double(config<JTBZbaoxiangCfg>().find(chest.treasureId)->time_open));
  EXPECT_EQ(operate(member, ClaimChest) + operate(chief, ClaimChest), 0);
  EXPECT_EQ(operate(member, ClaimChest), Code::TreasureGone);

  // Stops one second after midnight, when the number of chests that may be explored has to be back
  // at its full value without the member asking for it.
  server.pass(secondsOfDay - timeOfDay(server.world().now) + 1);
  const auto told = member.heard().all<CorpsTreasureInfoRsp>();
  ASSERT_FALSE(told.empty());
  EXPECT_EQ(told.back().exploreNum, treasureRules().discover_number);
}

// When the owner hurries the chest, it must open for the helper too, who couldn't claim anything a
// moment before.
TEST_F(Crew, OpensAChestForItsHelperAsSoonAsForItsOwner) {
  const auto uid =
      member.ask(CorpsTreasureListReq{CorpsChests}).get<CorpsTreasureListRsp>().treasureList[0].uid;
  const auto operate = [&](Phone& phone, TreasureAction action) {
    return phone.ask(CorpsTreasureOperaReq{action, uid, 0, member.id}).refusal();
  };
  for (const auto step : {ExploreChest, AskHelpWithChest}) operate(member, step);
  operate(chief, HelpWithChest);
  EXPECT_EQ(operate(chief, ClaimChest), Code::NothingEarned);
  EXPECT_EQ(operate(member, HurryChest), 0);
  for (Phone* phone : {&member, &chief}) EXPECT_EQ(operate(*phone, ClaimChest), 0);
}

// Two limits are told apart here. Three chests may be explored at once, so the fourth has to wait
// until the first is hurried. Hurrying the second leaves only 3 and 4 running, so there is room
// when chest 5 is refused: four explorations are all that a day allows.
TEST_F(Crew, ExploresFewChestsAtOnceAndADay) {
  const auto step = [](TreasureAction action, std::int64_t uid = 0) {
    return frame(CorpsTreasureOperaReq{action, uid});
  };
  member.ask(CorpsTreasureListReq{CorpsChests});  // 1 to 4, and after a refresh 5 to 8
  expectRefusals({{member, step(ExploreChest, 1), 0},
                  {member, step(ExploreChest, 2), 0},
                  {member, step(ExploreChest, 3), 0},
                  {member, step(ExploreChest, 4), Code::TooManyTreasures},
                  {member, step(HurryChest, 1), 0},
                  {member, step(ExploreChest, 4), 0},
                  {member, step(HurryChest, 2), 0},
                  {member, step(RefreshChests), 0},
                  {member, step(ExploreChest, 5), Code::CorpsLimitToday}});
}

// A request for help lasts no longer than the chest's own time. Reading the last list each time
// also shows that the chief is sent a new one when the chest opens.
TEST_F(Crew, IsAskedForHelpWithAChestUntilItIsOpen) {
  const auto chest =
      member.ask(CorpsTreasureListReq{CorpsChests}).get<CorpsTreasureListRsp>().treasureList.at(0);
  for (const auto step : {ExploreChest, AskHelpWithChest})
    member.ask(CorpsTreasureOperaReq{step, chest.uid});
  const auto asked = [&] { return chief.heard().last<CorpsTreasureListRsp>().treasureList.size(); };
  EXPECT_EQ(asked(), 1);
  server.pass(double(config<JTBZbaoxiangCfg>().find(chest.treasureId)->time_open));
  EXPECT_EQ(asked(), 0);
}

// The pause is 300 seconds. After 100 of them the refusal names the moment when the alarm may
// sound again, now + 200, and after those 200 it does.
TEST_F(Crew, SoundsTheAlarmAgainOnlyAfterAPause) {
  chief.ask(CorpsAlarmReq{}).get<CorpsCallNotify>();
  server.pass(100);
  // The argument arrives as text and is turned into a number, so that it can be compared with the
  // server's clock.
  const auto refusal = chief.ask(CorpsAlarmReq{}).get<ErrCodeArgNotify>();
  EXPECT_EQ(std::pair(refusal.code, std::atof(refusal.arg1.c_str())),
            std::pair(Code::Wait, server.world().now + 200));
  server.pass(200);
  chief.ask(CorpsAlarmReq{}).get<CorpsCallNotify>();
}

TEST_F(Crew, IsToldAtMidnightWhomItsChiefHasPutIntoOffice) {
  takeStandInAsChief();
  // Returns the mails of one night by template, with the count of the first item in each, or 0 for
  // a mail without items. Midnight is worked out before the clock moves; afterwards the same
  // expression would give the following one.
  const auto mailsOfNextDay = [&] {
    member.heard();
    const auto midnight = timeOn(dayOf(server.world().now) + 1);
    passMidnight();
    std::map<std::int32_t, std::int64_t> gems;  // by template
    for (const auto& push : member.heard().all<MailInfoNotify>())
      for (const auto& mail : push.mailList)
        gems[mail.cfgId] = mail.itemList.empty() ? 0 : mail.itemList.at(0).count;
    EXPECT_EQ(member.ask(CongressInfoReq{}).get<CongressInfoRsp>().eventLit.at(0).time, midnight);
    return gems;
  };
  constexpr std::int32_t elected = 1415, unclaimed = 2101;
  EXPECT_EQ(member.ask(CongressInfoReq{}).get<CongressInfoRsp>().presidentName, "");
  EXPECT_TRUE(mailsOfNextDay().contains(elected));
  // On the second night nobody is newly elected, so that mail stays away. The salary that the
  // member didn't claim during the day is sent to him instead, with something in it.
  const auto mails = mailsOfNextDay();
  EXPECT_FALSE(mails.contains(elected)) << "the office is the same";
  EXPECT_GT(mails.contains(unclaimed) ? mails.at(unclaimed) : 0, 0) << "the salary";
}

TEST_F(Crew, SharesItsSpoilsEachNightUnderAStandIn) {
  constexpr std::int32_t order = 24000006, speedUp = 24000005;
  takeStandInAsChief();
  const auto received = [&](std::int32_t item) {
    std::vector<std::int64_t> counts;
    for (const Phone* phone : {&chief, &deputy, &member})
      counts.push_back(counted(look(server.world(), phone->id), measure(Deed::Gained, item)));
    return counts;
  };
  for (const std::int64_t days : {1, 2, 3}) {
    changeCorps([=](Corps& corps) {
      corps.spoils[order] = 30;
      corps.warGifts = {{1, speedUp, 1}};
    });
    passMidnight();
    EXPECT_EQ(received(order), std::vector(3, 8 * days)) << "a quarter each";
  }
  EXPECT_EQ(received(speedUp), std::vector<std::int64_t>(3, 1)) << "one after the other";

  // From here on changeCorps can't be used, because its chief has left. The lambda below reaches
  // corps 1 through the world instead.
  for (Phone* phone : {&chief, &deputy}) server.change(phone->id, leaveCorps);
  // Fills the spoils while no player is in the corps, then lets one enter and passes a night. The
  // result is only what that night brought, as earlier gains are subtracted.
  const auto gainedBy = [&](const Phone& newcomer) {
    server.change(member.id, leaveCorps);
    server->change([=](World& world) { world.all<Corps>().change(1).spoils[order] = 30; });
    server.change(newcomer.id, [](Player& p) { enterCorps(p, 1); });
    const auto before = counted(look(server.world(), newcomer.id), measure(Deed::Gained, order));
    passMidnight();
    return counted(look(server.world(), newcomer.id), measure(Deed::Gained, order)) - before;
  };
  EXPECT_EQ(gainedBy(member), 15) << "away for a moment";
  EXPECT_EQ(gainedBy(outsider), 0) << "won before there was anybody to share it with";
}

// The call reaches the deputy but not the member, who has blocked the chief who sends it.
TEST_F(Crew, CallsOnlyThoseWhoWantToHearOfIt) {
  member.ask(FriendsAddBlackListReq{{chief.id}});
  chief.ask(CorpsBuyCallupReq{"To arms"});
  EXPECT_EQ(deputy.heard().all<CorpsCallNotify>().size(), 1);
  EXPECT_TRUE(member.heard().all<CorpsCallNotify>().empty());
}

// The donation provides the ballots, and the votes cast today make the chief president tomorrow,
// not at once. A negative number of votes has to be refused, or it could add ballots instead of
// spending them.
TEST_F(Crew, GovernsTheDayAfterItWinsTheVote) {
  member.ask(CongressDonateReq{3});
  EXPECT_EQ(member.ask(CongressCorpsPollReq{1, -1}).refusal(), Code::NoBallots);
  EXPECT_EQ(member.ask(CongressCorpsPollReq{1, 3}).get<CongressCorpsPollRsp>().num, 3);
  EXPECT_EQ(chief.ask(CongressSetOfficerReq{0, member.id, 2}).refusal(), Code::NotPresident);
  server.pass(86400);
  chief.ask(CongressSetOfficerReq{0, member.id, 2}).get<CongressSetOfficerRsp>();
  // One person holds one office at a time, so he has to be dismissed, with the 1 below, before the
  // office can go to somebody else.
  EXPECT_EQ(chief.ask(CongressSetOfficerReq{0, member.id, 3}).refusal(), Code::HoldsAnOffice);
  member.ask(CongressGetTaxReq{}).get<CongressGetTaxRsp>();
  EXPECT_EQ(member.ask(CongressGetTaxReq{}).refusal(), Code::CorpsClaimed);
  chief.ask(CongressSetOfficerReq{1, member.id, 2}).get<CongressSetOfficerRsp>();
  chief.ask(CongressSetOfficerReq{0, deputy.id, 2}).get<CongressSetOfficerRsp>();
  // The member has already drawn the salary of this office today, so changing its holder doesn't
  // pay it twice.
  EXPECT_EQ(deputy.ask(CongressGetTaxReq{}).refusal(), Code::CorpsClaimed);
  cheat(chief, "addItem 27000419 9");
  EXPECT_EQ(
      chief.ask(CongressUseRightReq{2, roleOf(outsider).jueSeMing}).get<CongressUseRightRsp>().num,
      20000);
  EXPECT_EQ(chief.ask(CongressUseRightReq{2, roleOf(outsider).jueSeMing}).refusal(),
            Code::CorpsTooSoon);
  chief.ask(CongressCorpsPollReq{1, 1});
  server.pass(86400);
  // A day later the salary is due again, and the deputy draws it without having been appointed
  // anew.
  EXPECT_EQ(deputy.ask(CongressGetTaxReq{}).refusal(), 0) << "still in office after the election";
}

// The salary belongs to the first holder of the day even if he hasn't claimed it. When the deputy
// takes his place, the member gets it with the letter of dismissal, and the deputy can't claim it
// again.
TEST_F(Crew, PaysTheSalaryOfADayToWhoeverHeldTheOfficeFirst) {
  constexpr std::int32_t appoint = 0, dismiss = 1, dismissedMail = 1409;
  member.ask(CongressDonateReq{3});
  member.ask(CongressCorpsPollReq{1, 3});
  server.pass(86400);
  chief.ask(CongressSetOfficerReq{appoint, member.id, 2});
  chief.ask(CongressSetOfficerReq{appoint, deputy.id, 2});
  const auto mails = member.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
  const auto letter = std::ranges::find(mails, dismissedMail, &MailRecord::cfgId);
  // Stops here if the letter is missing, as the iterator is used on the next line.
  ASSERT_NE(letter, mails.end());
  EXPECT_TRUE(letter->hasReward()) << "it was not claimed yet";
  EXPECT_EQ(deputy.ask(CongressGetTaxReq{}).refusal(), Code::CorpsClaimed);
  chief.ask(CongressSetOfficerReq{dismiss, deputy.id, 2});
  chief.ask(CongressSetOfficerReq{appoint, member.id, 3});
  // The member has had today's salary with the letter, so a different office on the same day
  // brings him no second one.
  EXPECT_EQ(member.ask(CongressGetTaxReq{}).refusal(), Code::CorpsClaimed);
}

// The president's powers end at his own server and partly at the door: a foreigner isn't found at
// all, and one of the rights needs a citizen who is online.
TEST_F(Crew, GovernsOnlyItsOwnServer) {
  Phone foreigner(server, "foreigner");
  server.change(foreigner.id, [](Player& p) {
    p.role.jueSeMing = "Foreigner";
    p.get<Residence>().server = 2;
  });
  member.ask(CongressDonateReq{3});
  member.ask(CongressCorpsPollReq{1, 3}).get<CongressCorpsPollRsp>();
  server.pass(86400);
  cheat(chief, "addItem 27000419 9");
  // The phone lives only until the end of this line, so its player exists but is offline. The
  // second that passes further down lets the server notice that the connection is gone.
  const auto absent = Phone(server, "absent").id;
  server.change(absent, [](Player& p) { p.role.jueSeMing = "Absent"; });
  server.pass(1);
  constexpr std::int32_t audit = 2, commendation = 10, office = 2, appoint = 0, dismiss = 1;
  const auto set = [](std::int32_t type, const Phone& phone) {
    return frame(CongressSetOfficerReq{type, phone.id, office});
  };
  // The member's appointment comes before the last rows, which show that an office gives him its
  // salary but not the rights of the president.
  expectRefusals(
      {{chief, set(appoint, foreigner), Code::NoSuchCitizen},
       {chief, frame(CongressUseRightReq{audit, "Foreigner"}), Code::NoSuchCitizen},
       {chief, frame(CongressUseRightReq{commendation, "Absent"}), Code::CitizenAway},
       {chief, frame(CongressUseRightReq{commendation, roleOf(outsider).jueSeMing}), 0},
       {chief, set(appoint, member), 0},
       {chief, set(dismiss, deputy), Code::NoCongressOffice},
       {deputy, frame(CongressGetTaxReq{}), Code::NoCongressOffice},
       {member, frame(CongressUseRightReq{audit, roleOf(outsider).jueSeMing}), Code::NotPresident},
       {member, frame(CongressGetTaxReq{}), 0}});
}

// Even with its hall at 4 the corps can't build the heavy missile. The member is given one
// tracker: the search for a foreigner fails without using it up, the first success spends it, and
// the next try finds none.
TEST_F(Crew, BuildsAndUsesSuperWeaponsOnlyAsItsHallAllows) {
  constexpr std::int32_t tracker = 25110101, heavyMissile = 25110402, heavyMissilePlan = 3;
  Phone foreigner(server, "foreigner");
  server.change(foreigner.id, [](Player& p) {
    p.role.jueSeMing = "Foreigner";
    p.get<Residence>().server = 2;
  });
  changeCorps([](Corps& corps) { corps.halls[SuperWeaponHall] = 4; });
  cheat(member, "superWeapon " + std::to_string(tracker));
  const auto locate = [&](const std::string& name) {
    return frame(UseSuperWeaponReq{.weaponId = tracker, .args2 = {name}});
  };
  expectRefusals({{member, frame(SuperWeaponProduceReq{heavyMissile, heavyMissilePlan}),
                   Code::SuperWeaponLocked},
                  {member, locate("Foreigner"), Code::NoSuchPlayer},
                  {member, locate(roleOf(outsider).jueSeMing), 0},
                  {member, locate(roleOf(outsider).jueSeMing), Code::TooFew}});
}

// Follows a missile from its production to its impact, then a second one that meets a shield.
// Without the hall nothing can be built; level 1 is enough for this missile.
TEST_F(Crew, BuildsAMissileThatWarnsItsTargetAndThenHits) {
  constexpr std::int32_t missile = 25110401;
  const auto fireAt = [&](const Phone& target) {
    return member.ask(UseSuperWeaponReq{missile, {std::int32_t(roleOf(target).zuoBiao)}}).refusal();
  };
  EXPECT_EQ(member.ask(SuperWeaponProduceReq{missile, 2}).refusal(), Code::SuperWeaponLocked);
  changeCorps([](Corps& corps) { corps.halls[SuperWeaponHall] = 1; });
  cheat(member, "addItem " + std::to_string(ITEM_JUNTUAN_GONGXIAN) + " 40");
  member.ask(SuperWeaponProduceReq{missile, 2}).get<SuperWeaponProduceRsp>();
  // It takes 1800 seconds to build, so right after the order there is none to fire yet.
  EXPECT_EQ(fireAt(outsider), Code::TooFew);
  server.pass(1800);
  // The chief is in the same corps and therefore no target.
  EXPECT_EQ(fireAt(chief), Code::NoMissileTarget);
  const auto prosperity = roleOf(outsider).fanRong;
  EXPECT_EQ(fireAt(outsider), 0);
  // The warning tells the target how long the flight takes, and the test waits just that long. The
  // prosperity was copied before the shot, so the loss can be seen afterwards.
  server.pass(double(outsider.heard().get<MissileTargetNotify>().infoList.at(0).totalTime));
  outsider.heard().get<MissileHitNotify>();
  EXPECT_LT(roleOf(outsider).fanRong, prosperity);

  cheat(member, "superWeapon " + std::to_string(missile));
  EXPECT_EQ(fireAt(outsider), 0);
  // This purchase is refused while the member's own missile is flying. The target's shield is
  // therefore not bought but set by a command, before the impact.
  EXPECT_EQ(member.ask(MallBuyItemReq{71200003, 1, 1}).refusal(), Code::AttackOnItsWay);
  cheat(outsider, "shield");
  outsider.heard();
  server.pass(3600);
  // Attacker and target each get one mail about the missile that did no harm.
  for (Phone* phone : {&member, &outsider})
    EXPECT_EQ(phone->heard().all<MailInfoNotify>().size(), 1) << "it has missed";
}

// With the hall at 3 the chief may use the beacon and the member may not, although both have one.
// Nobody is moved by it: each member decides for himself whether to accept.
TEST_F(Crew, GathersAtABeaconAsFarAsItsMembersAgree) {
  constexpr std::int32_t beacon = 25110601;
  changeCorps([](Corps& corps) { corps.halls[SuperWeaponHall] = 3; });
  for (Phone* phone : {&chief, &member}) cheat(*phone, "superWeapon " + std::to_string(beacon));
  const auto tile = freeTileNear(server.world(), WorldMap, 20020);
  EXPECT_EQ(member.ask(UseSuperWeaponReq{beacon, {tile}}).refusal(), Code::SuperWeaponLocked);
  chief.ask(UseSuperWeaponReq{beacon, {tile}}).get<UseSuperWeaponRsp>();
  const auto invite = member.heard().get<SuperWeaponMigrateNotify>().inviteInfo;
  // The invitation is sent back with its own inviter and deadline. The deputy uses the same
  // request later and is refused, since the deadline has passed by then.
  const SupuerWeaponMigrateReq accept{invite.inviterId, 99099, invite.deadline, 1};
  const auto moved = member.ask(accept).get<SupuerWeaponMigrateRsp>().pos;
  // The member doesn't land on the beacon's tile but on one at most 5 tiles away from it.
  EXPECT_LE(WorldUtil::getTileDistance(WorldUtil::numToTile(moved), WorldUtil::numToTile(tile)), 5);
  server.pass(7200);
  EXPECT_EQ(deputy.ask(accept).refusal(), Code::RelocationOver);
}

// Invitations wait for an absent player, those of different corps side by side and in the order in
// which they were sent. The restart is what makes the outsider absent.
TEST_F(Crew, InvitesAPlayerWhoIsAwayAtHisNextLogin) {
  const auto id = outsider.id;
  server.restart();
  Phone rival(server, "rival");
  server.change(rival.id, [](Player& p) { foundCorps(p, "Rivals"); });
  rival.ask(InviteMemberReq{id, "Or to us"}).get<InviteMemberRsp>();
  Phone(server, "chief").ask(InviteMemberReq{id, "Come"}).get<InviteMemberRsp>();
  Phone guest(server, "outsider");
  // The invitations aren't expected with the login itself but within the 20 seconds after it.
  server.pass(20);
  const auto invitations = guest.heard().all<CorpsInviteNotify>();
  ASSERT_EQ(invitations.size(), 2);
  EXPECT_EQ(invitations[1].comment, "Come");
  // An invitation that was delivered late is as good as any other.
  guest.ask(ApplyInviteReq{1}).get<ApplyInviteRsp>();
}

// The invitation of the rivals is still waiting when corps 1 accepts the old application. At his
// next login it must not be shown any more, as he has a corps by then.
TEST_F(Crew, InvitesNobodyAwayFromTheCorpsThatTookHimInMeanwhile) {
  const auto id = outsider.id;
  server.restart();
  Phone rival(server, "rival");
  server.change(rival.id, [](Player& p) { foundCorps(p, "Rivals"); });
  rival.ask(InviteMemberReq{id, "To us"}).get<InviteMemberRsp>();
  Phone(server, "chief").ask(CorpsProcessApplyReq{id, AcceptApplicant}).get<CorpsProcessApplyRsp>();
  Phone guest(server, "outsider");
  server.pass(20);
  EXPECT_TRUE(guest.heard().all<CorpsInviteNotify>().empty());
}

// One fight is stored once but read from two sides: the outsider won it against the member, so his
// corps reads a victory and the chief's a defeat.
TEST_F(Crew, TellsTheVictoriesOfItsMembersFromTheirDefeats) {
  server.change(outsider.id, [](Player& p) { foundCorps(p, "Rivals"); });
  server->change([&](World& world) { addMilitaryNews(world, outsider.id, member.id, true); });
  const auto wonFor = [](Phone& reader) {
    return reader.ask(CorpsInformationReq{}).get<CorpsInformationRsp>().infoList.at(0).won;
  };
  EXPECT_EQ(wonFor(chief), MilitaryNews::againstReader);
  EXPECT_EQ(wonFor(outsider), 1);
}

// The chief has the member list open, and each coming and going has to send it again; isAway needs
// a fresh list every time it is called.
TEST_F(Crew, SeesWhoComesAndGoes) {
  chief.ask(CorpsMemberListReq{});
  const auto isAway = [&] {
    server.step();
    const auto members = chief.heard().last<CorpsMemberListRsp>().memberList;
    return std::ranges::find(members, member.id, &CorpsMember::roleId)->awaySeconds > 0;
  };
  // Held in an optional so that the test can hang up at a moment of its choice. The fixture's own
  // phone of the member still exists, yet he counts as away afterwards: the newer login has taken
  // its place.
  std::optional<Phone> again(std::in_place, server, "member");
  EXPECT_FALSE(isAway());
  again.reset();
  server.pass(60);
  EXPECT_TRUE(isAway());
}

// The corps owns two title frames, but only the one chosen by the chief can be worn, and only by
// members. The deputy's pendant depends on his post in the same way. Both are taken off when their
// wearer is removed.
TEST_F(Crew, LendsItsTitleAndThePendantsOfItsPostsOnlyToThoseWhoHoldThem) {
  constexpr std::int32_t azure = 71300001, royal = 71300002, deputyStar = 2105;
  // An empty list in the reply is taken as success.
  const auto wears = [](Phone& phone, std::int32_t id) {
    return phone.ask(PlayerdressupReq{{{id, PendantPicture}}})
        .get<PlayerdressupRsp>()
        .dressupList.empty();
  };
  // Puts the pendant's number and its text into one string, so both are checked together. Without
  // a pendant that is 0 and an empty text, hence 0.
  const auto worn = [&](const Phone& phone) {
    const auto& role = roleAt(server.world(), phone.id);
    return std::to_string(role.guaJian) + role.gjName;
  };
  changeCorps([=](Corps& corps) { corps.titleFrames = {azure, royal}; });
  EXPECT_FALSE(wears(member, azure));
  chief.ask(CorpsSetTitleReq{"Kings", azure});
  EXPECT_FALSE(wears(outsider, azure));
  EXPECT_FALSE(wears(member, royal));
  EXPECT_TRUE(wears(member, azure));
  // The member doesn't dress again: whoever wears the corps title is given the new frame and the
  // new text as soon as the chief changes them.
  chief.ask(CorpsSetTitleReq{"Queens", royal});
  EXPECT_EQ(worn(member), "71300002Queens");

  EXPECT_TRUE(wears(deputy, deputyStar));
  for (const Phone* phone : {&member, &deputy}) {
    chief.ask(CorpsKickoutReq{phone->id});
    EXPECT_EQ(worn(*phone), "0");
  }
}

TEST(StandInCorps, AcceptALonePlayerAndKeepHimCompany) {
  LocalServer server;
  server->change(populate);
  Phone anna(server, "anna");
  const auto list = anna.ask(CorpsListReq{}).get<CorpsListRsp>().corpsList;
  ASSERT_EQ(list.size(), corpsPageSize);
  // The search result is used without a check, so the page has to contain at least one corps that
  // joins by approval.
  anna.ask(
      CorpsApplyJoinReq{std::ranges::find(list, JoinByApproval, &CorpsSummary::actState)->corpsId});
  server.pass(10);
  anna.heard().get<CorpsApplyPassedNotify>();
  const auto built = anna.ask(CorpsWelfareInfoReq{}).get<CorpsWelfareInfoRsp>().liveness;
  // The habits are run without taking the pushes in between, so that one heard afterwards holds
  // the messages of all four.
  for (const std::string habit : {"corpsAskHelp", "corpsDonate", "corpsChest", "corpsFight"})
    server.change(anna.id, [&](Player& p) { runCommand(p, "habit " + habit); });
  const auto heard = anna.heard();
  heard.get<CorpsAddHelpNotify>();
  heard.get<CorpsCopyNotify>();
  EXPECT_EQ(heard.get<CorpsTreasureListRsp>().treasureList.size(), 1);
  EXPECT_GT(anna.ask(CorpsWelfareInfoReq{}).get<CorpsWelfareInfoRsp>().liveness, built);
}

// The invitation is held back while the guide is at a lesson, and this doesn't use up the day:
// right after the lesson it comes, and only the next try on the same day stays without one.
TEST(StandInCorps, InviteALonePlayerOnceADayAndDuringNoLesson) {
  LocalServer server;
  server->change(populate);
  Phone anna(server, "anna");
  anna.ask(NamingReq{"Anna"});
  for (const std::string line : {"setLevel 8", "setBuildLevel 109 1"}) anna.cheat(line);
  constexpr std::int32_t lesson = 101001, none = -1;
  // The first pair is spelled out to give the list its type; the others are converted to it. Each
  // holds the guide step and the number of invitations expected.
  for (const auto [guide, invitations] : {std::pair(lesson, 0), {none, 1}, {none, 0}}) {
    anna.ask(SaveGuideStepReq{guide, 1});
    EXPECT_EQ(anna.cheat("habit corpsInvite").all<CorpsInviteNotify>().size(), invitations);
  }
}

// Declines one applicant after another until nobody applies any more. Then a day passes, and the
// first one has to be the first again.
TEST(StandIns, ApplyOnceADayToACorpsThatDeclinesThem) {
  LocalServer server;
  server->change(populate);
  Phone anna(server, "anna");
  server.change(anna.id, [](Player& p) { foundCorps(p, "Newcomers").joinType = JoinByApproval; });
  const auto apply = [&] {
    const auto heard = anna.cheat("habit corpsApply").all<CorpsApplyNotify>();
    return heard.empty() ? 0 : heard[0].info.roleId;
  };
  const auto first = apply();
  ASSERT_NE(first, 0);
  std::set<RoleId> declined;
  for (auto id = first; id != 0; id = apply()) {
    ASSERT_TRUE(declined.insert(id).second) << "declined already";
    anna.ask(CorpsProcessApplyReq{id, RefuseApplicant}).get<CorpsProcessApplyRsp>();
  }
  server.pass(86400);
  EXPECT_EQ(apply(), first);
}

// Even next to a player of level 90, a corps at level 1 gets only to level 2 in one step, however
// far it lags behind.
TEST(StandInCorps, RiseByOneLevelANight) {
  LocalServer server;
  server->change(populate);
  Phone anna(server, "anna");
  server.change(anna.id, [](Player& p) {
    constexpr std::int64_t first = 1;
    // Replaces the whole set of halls, so the corps starts from a known level whatever it was
    // populated with.
    p.world.all<Corps>().change(first).halls = {{CorpsHall, 1}};
    p.role.dengJi = 90;
    followPlayers(p.world, 1);
    Player chief(p.world, chiefOf(p.world, p.world.all<Corps>().at(first)));
    growUp(chief);
    EXPECT_EQ(p.world.all<Corps>().at(first).level(), 2);
  });
}

}  // namespace
}  // namespace server
