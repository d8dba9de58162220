/*
 * Recruits officers and raises their levels, and compares the player's rating with what the rule
 * functions newOfficer, atLevel and ratingOf give for the same officer. The second test collects
 * refusals and checks that none of them changed the bag.
 */
#include "kite/rule/officer.h"
#include "kite/message/bag.h"
#include "kite/message/cheat.h"
#include "kite/message/role.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr std::int32_t power = 21;  // in ShuXingBiaoCfg
constexpr std::int32_t lindt = 101, hale = 115, ashdown = 119;

std::int64_t amountIn(const Heard& heard, std::int32_t attribute) {
  return heard.attribute(attribute).value_or(0);
}

TEST(Officers, ServeForTheirPriceAndRiseByTheTables) {
  LocalServer server;
  Phone anna(server, "anna");
  auto view = *newOfficer(lindt);
  const auto came = anna.ask(GeneralRecruitReq{lindt});
  EXPECT_EQ(came.get<GeneralRecruitRsp>().qual, 1);
  EXPECT_EQ(came.get<BagChangeNotify>().baseBagList[0].count, 4) << "one recruiting order is gone";
  // Taking the officer's own rating from the total leaves a remainder that a raise must not
  // change, so the new total can be foretold from atLevel.
  const auto others = amountIn(came, power) - ratingOf(view);  // what the player has besides

  const auto raised = anna.ask(GeneralUpgradeReq{lindt});
  EXPECT_EQ(raised.get<GeneralUpgradeRsp>().lv, 2);
  EXPECT_EQ(amountIn(raised, power), others + ratingOf(atLevel(view, 2)));
  EXPECT_GT(ratingOf(atLevel(view, 2)), ratingOf(view));

  server.restart();
  Phone again(server, "anna");
  const auto all = again.ask(GeneralInfoReq{}).get<GeneralInfoRsp>().infoList;
  ASSERT_EQ(all.size(), 1);
  EXPECT_EQ(all[0].lv, 2);
}

TEST(Officers, AreRefusedBeforeAnythingIsPaid) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(GeneralRecruitReq{lindt});
  anna.ask(CheatReq{"addItem 24000006 100"});
  // The requests are sent while this array is built, from first to last, and all of them have been
  // answered before the loop checks any. The 1 after an id offers gold.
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
    // A price paid in items would show as a change of the bag.
    EXPECT_TRUE(refused.heard.all<BagChangeNotify>().empty());
  }
  // The same officer was refused as NotReady above, when no gold was offered.
  EXPECT_EQ(anna.ask(GeneralRecruitReq{hale, 1}).get<GeneralRecruitRsp>().qual, 5)
      << "gold pays in place of all conditions";

  anna.ask(CheatReq{"addItem 24000200 100000"});
  anna.ask(CheatReq{"addItem 24000201 1000"});
  // The officer starts at level 1, so one request for each level from 2 upward brings him to the
  // highest.
  for (int lv = 2; lv <= highestOfficerLevel(); ++lv) anna.ask(GeneralUpgradeReq{lindt});
  EXPECT_EQ(anna.ask(GeneralUpgradeReq{lindt}).refusal(), Code::Impossible) << "the last level";
}

}  // namespace
}  // namespace server
