/*
 * Plays whole officer stories against a LocalServer through Phones, which log in under a name,
 * send requests and hear the answers. What a test cannot earn quickly it gets by CheatReq. An
 * answer may carry several messages at once, such as the result, the changed bag and new
 * attributes, so the checks read each kind separately and use refusal for the code. Requests
 * change the player's state, which makes their order matter. What toldAtLogin reports belongs to
 * the login of that phone, so a new Phone is needed to see a later amount.
 */
#include "kite/message/bag/bag.h"
#include "kite/message/campaign/fight.h"
#include "kite/message/role/role.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/mail.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/officer/officer.h"
#include "server/login_record.h"
#include "server/officer/officers.h"

namespace server {
namespace {

constexpr std::int32_t power = 21;  // in ShuXingBiaoCfg
constexpr std::int32_t lindt = 101, hale = 115, ashdown = 119;

// An attribute that the answer does not mention counts as 0, so a comparison fails visibly without
// stopping the test.
std::int64_t amountIn(const Heard& heard, std::int32_t attribute) {
  return heard.attribute(attribute).value_or(0);
}

// An officer's rating is part of the player's power. Taking it off after the recruiting leaves
// what the player has besides, against which the next level is measured.
TEST(Officers, ServeForTheirPriceAndRiseByTheTables) {
  LocalServer server;
  Phone anna(server, "anna");
  auto view = *newOfficer(lindt);
  const auto came = anna.ask(GeneralRecruitReq{lindt});
  EXPECT_EQ(came.get<GeneralRecruitRsp>().qual, 1);
  EXPECT_EQ(came.get<BagChangeNotify>().baseBagList[0].count, 4) << "one recruiting order is gone";
  const auto others = amountIn(came, power) - ratingOf(view);  // what the player has besides

  const auto raised = anna.ask(GeneralUpgradeReq{lindt});
  EXPECT_EQ(raised.get<GeneralUpgradeRsp>().lv, 2);
  EXPECT_GT(amountIn(raised, power), others + ratingOf(atLevel(view, 2)))
      << "the troop that he leads is stronger too";
  EXPECT_GT(ratingOf(atLevel(view, 2)), ratingOf(view));

  // Level 2 has to be read back from what was saved, not from memory, and the officer must be
  // there once.
  server.restart();
  Phone again(server, "anna");
  const auto all = again.ask(GeneralInfoReq{}).get<GeneralInfoRsp>().infoList;
  ASSERT_EQ(all.size(), 1);
  EXPECT_EQ(all[0].lv, 2);
}

// A new officer has quality 1 and no level in his skill, so the first request gives level 1. The
// limit for that quality holds until he is promoted, and then exactly the refused step goes
// through.
TEST(Officers, LearnAsMuchAsTheirQualityAllows) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(GeneralRecruitReq{lindt});
  anna.ask(CheatReq{"addItem 24000202 1000"});
  anna.ask(CheatReq{"addItem 24300010 10"});
  anna.ask(CheatReq{"addItem 24000201 10"});
  const GeneralUpSkillReq salvo{lindt, 1};
  for (int lv = 1; lv <= skillLimit(1); ++lv)
    EXPECT_EQ(anna.ask(salvo).get<GeneralUpSkillRsp>().skillLv, lv);
  EXPECT_EQ(anna.ask(salvo).refusal(), Code::Impossible);
  EXPECT_EQ(anna.ask(GeneralUpSkillReq{lindt, 2}).refusal(), Code::Impossible) << "he has no other";

  EXPECT_EQ(anna.ask(GeneralUpQualReq{lindt}).get<GeneralUpQualRsp>().qual, 2);
  EXPECT_EQ(anna.ask(salvo).get<GeneralUpSkillRsp>().skillLv, skillLimit(1) + 1);
}

// The promotion takes the 4 medals at hand and buys the 6 that are missing at 20 each, so 120
// jinBi go and no medal is left.
TEST(Officers, BuyWhatTheMallSellsAndNothingWhenMoreIsMissing) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(CheatReq{"addItem 24000201 4"});
  const auto before = toldAtLogin(anna, "jinBi");
  anna.ask(GeneralRecruitReq{lindt});
  const auto promoted = anna.ask(GeneralUpQualReq{lindt});
  EXPECT_EQ(promoted.get<GeneralUpQualRsp>().qual, 2);
  EXPECT_EQ(promoted.get<BagChangeNotify>().baseBagList.at(0).count, 0);
  // The new login tells the amount after the purchase, while anna's phone still reports the one
  // from before.
  EXPECT_EQ(toldAtLogin(Phone(server, "anna"), "jinBi"), before - 6 * 20);

  Phone ben(server, "ben");
  ben.ask(GeneralRecruitReq{hale, 1});
  ben.ask(CheatReq{"addItem 20000001 100000"});
  const auto refused = ben.ask(GeneralUpQualReq{hale});
  EXPECT_NE(refused.refusal(), 0) << "stars are not sold";
  // The refusal is the sole message, so no gold went for the part that could have been bought.
  EXPECT_EQ(refused.size(), 1);
}

// Two different breakthroughs are followed here. JuGuanTuPoReq raises the level cap and needs the
// highest level and a finished task chain. GeneralTuPoReq leads to quality 7 and needs merit that
// is gathered in fights between its start and its finish.
TEST(Officers, BreakThroughToHigherLevelsAndTheLastQuality) {
  LocalServer server;
  Phone anna(server, "anna");
  for (auto item :
       {"24000200 100000", "24000201 10000", "24000041 100", "70600101 200", "70600115 200"})
    anna.ask(CheatReq{std::string("addItem ") + item});
  anna.ask(GeneralRecruitReq{lindt});
  anna.ask(GeneralRecruitReq{hale, 1});
  // Sends the request each time it is called. An answer of false therefore means that the step was
  // carried out and paid for.
  const auto refuses = [&](const auto& request) { return anna.ask(request).refusal() != 0; };

  for (int lv = 2; lv <= levelCap(); ++lv) anna.ask(GeneralUpgradeReq{lindt});
  EXPECT_TRUE(refuses(GeneralUpgradeReq{lindt}));
  EXPECT_TRUE(refuses(JuGuanTuPoReq{lindt})) << "the tasks come first";
  anna.ask(CheatReq{"completeChain 3"});
  EXPECT_TRUE(refuses(JuGuanTuPoReq{hale})) << "he is not at his highest level";
  EXPECT_EQ(anna.ask(JuGuanTuPoReq{lindt}).get<JuGuanTuPoRsp>().tuPoNum, 1);
  EXPECT_EQ(anna.ask(GeneralUpgradeReq{lindt}).get<GeneralUpgradeRsp>().lv, levelCap() + 1);

  constexpr std::int32_t start = 1, finish = 2;
  EXPECT_TRUE(refuses(GeneralTuPoReq{hale, start})) << "a quality too early";
  for (auto id : {lindt, hale})
    while (!refuses(GeneralUpQualReq{id})) continue;
  EXPECT_EQ(anna.ask(GeneralTuPoReq{hale, start}).get<GeneralTuPoInfoNotify>().id, hale);
  EXPECT_TRUE(refuses(GeneralTuPoReq{lindt, start})) << "one at a time";
  const auto goal = newOfficer(hale)->cfg->jungong;
  const auto attack = [&](std::int64_t tanks) {
    // Each fight gets its own tanks and energy, so losses in the one before cannot decide the
    // next.
    anna.ask(CheatReq{"addItem 11010001 100"});
    anna.ask(CheatReq{"addItem " + std::to_string(GameDef::ITEM_ENERGY) + " 5"});
    return anna.ask(FightReq{.id = 1301, .fightUnit = {{1, 11010001, tanks}}});
  };
  const auto defeat = attack(1);
  EXPECT_EQ(defeat.get<FightResV2>().result, 0);
  EXPECT_TRUE(defeat.all<GeneralTuPoInfoNotify>().empty());
  for (std::int64_t merit = 0; merit < goal;) {
    ASSERT_TRUE(refuses(GeneralTuPoReq{hale, finish}));
    // The notice tells the total so far, not the gain. The exchange keeps the old total for the
    // check that each victory adds something, without which the loop would not end.
    const auto before = std::exchange(merit, attack(100).get<GeneralTuPoInfoNotify>().value);
    ASSERT_GT(merit, before);
  }
  const auto done = anna.ask(GeneralTuPoReq{hale, finish});
  EXPECT_EQ(done.get<GeneralTuPoRsp>().qual, 7);
  // Id 0 tells the client that no officer is gathering merit any more, so the next one may start.
  EXPECT_EQ(done.get<GeneralTuPoInfoNotify>().id, 0);
  EXPECT_FALSE(refuses(GeneralTuPoReq{lindt, start}));

  anna.cheat("stage 12168");
  // Half the goal is given while the stage is on and is enough to finish after it has ended, so
  // merit keeps the worth it had when it was earned.
  anna.cheat("addMerit " + std::to_string(newOfficer(lindt)->cfg->jungong / 2));
  anna.cheat("stage 12168 0");
  server.pass(60);
  EXPECT_FALSE(refuses(GeneralTuPoReq{lindt, finish})) << "it was enough while the event was on";
}

// Serving gives 40 and 72 prosperity, and a post adds half of the holder's own: 20 for Okafor,
// then 36 for Brandt in his place. Lindt leads troops and gets no post, and there is no post 7.
TEST(Officers, OfLogisticsBringProsperityAndTakeEachOthersPost) {
  constexpr std::int32_t okafor = 102, brandt = 105, recall = 1;
  LocalServer server;
  Phone anna(server, "anna");
  for (auto request : {GeneralRecruitReq{lindt}, {okafor}, {brandt, 1}}) anna.ask(request);
  EXPECT_EQ(anna.ask(GeneralAppointReq{lindt, ControlCentre}).refusal(), Code::Impossible);
  EXPECT_EQ(anna.ask(GeneralAppointReq{okafor, 7}).refusal(), Code::Impossible);
  constexpr std::int32_t mostProsperity = 16;
  const auto before = toldAtLogin(anna, "fanRongMax") + 40 + 72;
  EXPECT_EQ(anna.ask(GeneralAppointReq{okafor, ControlCentre}).attribute(mostProsperity),
            before + 40 / 2);
  const auto taken = anna.ask(GeneralAppointReq{brandt, ControlCentre});
  // One answer tells both sides of the change: the new holder is placed, and the old one is
  // reported free with status 0.
  const auto left = taken.get<GeneralStatusNotify>();
  EXPECT_EQ(std::pair(left.id, left.status), std::pair(okafor, 0));
  EXPECT_EQ(taken.attribute(mostProsperity), before + 72 / 2);
  anna.ask(GeneralAppointReq{brandt, ControlCentre, recall});
  for (const auto& each : anna.ask(GeneralInfoReq{}).get<GeneralInfoRsp>().infoList)
    EXPECT_EQ(each.status, 0);
  // After the recall only the 112 for serving remain, which shows that the halves went with the
  // post.
  EXPECT_EQ(toldAtLogin(Phone(server, "anna"), "fanRongMax") - toldAtLogin(anna, "fanRongMax"),
            40 + 72);
}

TEST(Officers, BringTheirTroopMoreExperienceWithTheirLessons) {
  constexpr std::int32_t novak = 106;
  LocalServer server;
  // Each call uses a player of its own, so both fight with the same tanks and differ only in the
  // lessons.
  const auto experience = [&](Phone phone, std::int64_t lessons) {
    phone.ask(GeneralRecruitReq{novak, 1});
    for (const char* item : {"24000202 100", "24300010 100", "11010001 100"})
      phone.ask(CheatReq{std::string("addItem ") + item});
    for (std::int64_t lv = 0; lv < lessons; ++lv) phone.ask(GeneralUpSkillReq{novak, 4});
    const auto result =
        phone
            .ask(FightReq{
                .id = 1301, .fightUnit = {{1, 11010001, 100}}, .generalUnitList = {{1, novak}}})
            .get<FightResV2>();
    std::int64_t sum = 0;
    // The reward may list experience in more than one entry, so all of them are added.
    for (const auto& [id, count] : result.fightReward.itemList)
      if (id == GameDef::ITEM_EXPERIENCE) sum += count;
    return sum;
  };
  const auto plain = experience(Phone(server, "anna"), 0);
  EXPECT_GT(plain, 0);
  // Three levels at 2% each make 6%, and the integer division drops the fraction as the reward
  // does.
  EXPECT_EQ(experience(Phone(server, "ben"), 3), plain * 106 / 100);
}

TEST(Officers, SendTheirCourierOnceADay) {
  // Static, because the lambda for server.change has no captures and still uses the id.
  static constexpr std::int32_t brandt = 105, courierMail = 601;
  LocalServer server;
  Phone(server, "anna").ask(GeneralRecruitReq{brandt, 1}).get<GeneralRecruitRsp>();
  server.change(Phone(server, "anna").id, [](Player& p) {
    auto& info = p.get<Officers>().serving.at(brandt);
    // Writes level 1 into every skill directly, which spares the test the price and makes sure
    // that the one for the courier is among them.
    for (const auto& skill : skillsOf(*officerView(info))) learn(info, skill.pos, 1);
  });
  // Logs in anew at each call, and it is the login that brings the mail. The second one on the
  // same day must not add another.
  const auto couriers = [&] {
    const auto mails = Phone(server, "anna").ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
    return std::ranges::count(mails, courierMail, &MailRecord::cfgId);
  };
  EXPECT_EQ(couriers(), 1);
  EXPECT_EQ(couriers(), 1);
  server.pass(secondsOfDay);
  EXPECT_EQ(couriers(), 2);
}

TEST(Officers, AreRefusedBeforeAnythingIsPaid) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(GeneralRecruitReq{lindt});
  anna.ask(CheatReq{"addItem 24000006 100"});
  const struct {
    Heard heard;
    std::int32_t code;
  } cases[] = {{anna.ask(GeneralRecruitReq{lindt}), Code::Impossible},  // serves already
               {anna.ask(GeneralRecruitReq{lindt, 1}), Code::Impossible},
               {anna.ask(GeneralRecruitReq{999}), Code::Impossible},
               {anna.ask(GeneralRecruitReq{102, 1}), Code::Impossible},  // not for gold
               {anna.ask(GeneralRecruitReq{hale}), Code::NotReady},
               {anna.ask(GeneralRecruitReq{ashdown, 1}), Code::LevelTooLow},
               {anna.ask(GeneralUpgradeReq{hale}), Code::Impossible}};
  for (const auto& refused : cases) {
    EXPECT_EQ(refused.heard.refusal(), refused.code);
    // No change of the bag was told, so the refusal came before any price was taken.
    EXPECT_TRUE(refused.heard.all<BagChangeNotify>().empty());
  }
  EXPECT_EQ(anna.ask(GeneralRecruitReq{hale, 1}).get<GeneralRecruitRsp>().qual, 5)
      << "gold pays in place of all conditions";
}

}  // namespace
}  // namespace server
