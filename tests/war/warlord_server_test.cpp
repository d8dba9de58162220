#include "kite/message/chat/chat.h"
#include "kite/message/commander/commander.h"
#include "kite/message/corps/news.h"
#include "kite/message/main/notices.h"
#include "kite/message/service/mail.h"
#include "kite/message/world/world.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/world/raid.h"
#include "server/armory/armory.h"
#include "server/attempts.h"
#include "server/bag/bag.h"
#include "server/corps/corps.h"
#include "server/phone.h"
#include "server/service/reports.h"
#include "server/troop/formations.h"
#include "server/war/warlord.h"
#include "server/world/map.h"
#include "server/world/map_war.h"
#include "server/world/marches.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t heavyTank = 11010004;

// Anna and Clara share a corps; Boris is their rival. His base has no troops.
struct Warlords : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"}, clara{server, "clara"};
  // Expected values are derived from these settings, so the tests follow a change of the balance.
  JunFaFenZhengCfg settings = settingsOf<JunFaFenZhengCfg>();

  Warlords() {
    // Anna has to come before Clara, who enters the corps that Anna founds in an earlier pass.
    for (auto [phone, name] : {std::pair{&anna, "Anna"}, {&boris, "Boris"}, {&clara, "Clara"}}) {
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = name;
        runCommand(p, "setLevel 30");
        if (phone != &boris) p.get<Armory>().stock = {{heavyTank, 2000}};
        giveAll(p, {{ITEM_GOLD, 5000}, {ITEM_GEM, 900000}});
        // Boris stays without a corps. The cast to void gives both branches of the conditional
        // operator the same type.
        if (phone != &boris)
          phone == &anna ? void(foundCorps(p, name))
                         : enterCorps(p, roleAt(p.world, anna.id).junTuanId);
      });
    }
  }
  void stage(const std::string& state) {
    server.change(anna.id, [&](Player& p) { runCommand(p, "stage warlord " + state); });
  }
  // Bases can join in stage 2 but no march is allowed until stage 4, hence the two steps. All
  // three ask for the same tile and must still be accepted. The messages of the preparation are
  // dropped at the end.
  void beginBattle() {
    stage("2");
    for (auto* phone : {&anna, &boris, &clara})
      EXPECT_EQ(phone->ask(WarlordJoinMapReq{20020}).refusal(), 0);
    stage("4");
    for (auto* phone : {&anna, &boris, &clara}) phone->heard();
  }
  // Looks the base up at each call. A test that compares before and after has to keep the number
  // and not the base.
  const WarlordBase& base(const Phone& phone) { return warlordBase(server.world(), phone.id); }
  // The base must stand on the map of the war, because the position is used without asking whether
  // there is one.
  std::int32_t posOf(const Phone& phone) {
    return *basePos(look(server.world(), phone.id), CrossServerMap);
  }
  // Returns the refusal code, with 0 for a march that has set out. The target is the tile where
  // the base stands now, so a march sent after a relocation goes to the new place.
  std::int32_t send(Phone& from, const Phone& to, std::int32_t kind = TROOP_PLAYER) {
    auto march = marchRequest(kind, posOf(to), strongestLineUp(look(server.world(), from.id)));
    march.mapId = CrossServerMap;
    return from.ask(march).refusal();
  }
  // Passes time in steps of 30 seconds until nobody's troop is on the road, and gives up after 40
  // steps or 1200 seconds, so that a troop that stays out cannot hang the test.
  void waitForMarches() {
    for (int i = 0; i < 40 && server.world().all<MarchingTroop>().begin() !=
                                  server.world().all<MarchingTroop>().end();
         ++i)
      server.pass(30);
  }
  // Counts the tanks at home that are fit; those on the march or injured are not in the stock.
  std::int64_t tanksOf(const Phone& phone) {
    const auto& armory = look(server.world(), phone.id).get<Armory>();
    return armory.stock.at(heavyTank);
  }
};

TEST_F(Warlords, AVictoryMovesResourcesScoreAndProsperity) {
  beginBattle();
  const auto wealth = base(boris).wealth();
  ASSERT_EQ(send(anna, boris), 0);
  waitForMarches();
  EXPECT_GT(base(anna).robbed, 0);
  // Both bases start with the same wealth, so an unchanged sum shows that the robbed amount has
  // moved and that nothing was lost or created.
  EXPECT_EQ(base(anna).wealth() + base(boris).wealth(), 2 * wealth);
  EXPECT_EQ(base(anna).score, settings.jifen);
  EXPECT_EQ(base(boris).fanRong, settings.fanrong - settings.sunhuai);
  const auto news = boris.heard();
  EXPECT_EQ(news.all<KfzShowTipNotify>().at(0).type, KfzShowTipNotify::BaseRobbed);
  EXPECT_EQ(news.last<WarlordSelfInfoNotify>().lostRc, base(boris).lost);
  for (const auto type : {WarlordRank::Players, WarlordRank::Corps}) {
    const auto ranks = anna.ask(WarlordRankReq{std::int32_t(type), 1}).get<WarlordRankRsp>();
    // Anna leads both rankings, so her own entry and the first row must agree in every field.
    EXPECT_TRUE(sameFields(ranks.selfRank, ranks.rankList.at(0))) << "the first one reads this";
  }
}

TEST_F(Warlords, WhoeverComesBackReadsWhyTheWarBaseWasRobbed) {
  beginBattle();
  server.change(boris.id, [](Player& p) { p.get<Armory>().stock.clear(); });
  ASSERT_EQ(send(anna, boris), 0);
  // The attack arrives during these 600 seconds, while Boris is not connected. He learns of it
  // from the summary and the report alone.
  server.restart(600);
  Phone back(server, "boris");
  EXPECT_GT(base(boris).lost, 0);
  const auto away = back.ask(OfflineStatDataReq{}).get<OfflineStatDataRsp>();
  EXPECT_EQ(away.enemys.size(), 1U);
  EXPECT_TRUE(away.resLostList.empty()) << "what the war has lent a base is not the player's own";
  const auto id = back.ask(ReportBriefReq{}).get<ReportBriefRsp>().reportList.at(0).id;
  const auto report = back.ask(ReportInfoReq{id}).get<ReportFightInfoRsp>().report;
  EXPECT_EQ(report.fight.loseReason, NobodyAtHome);
}

TEST_F(Warlords, WhoeverBeatsOffAnAttackScoresAlsoInTheBaseOfAComrade) {
  beginBattle();
  const auto isAttacked = [&](const Phone& phone) {
    // Boris gets 20 new tanks before each attack, since the last ones may be lost. Against 2000 he
    // is sure to be beaten off.
    server.change(boris.id, [](Player& p) { p.get<Armory>().stock = {{heavyTank, 20}}; });
    ASSERT_EQ(send(boris, phone), 0);
    server.pass(600);
  };
  isAttacked(clara);
  EXPECT_EQ(base(clara).score, settings.jifen / 2);
  ASSERT_EQ(send(anna, clara, TROOP_GUARD), 0);
  server.pass(600);
  isAttacked(clara);
  // The second defense is credited to Anna, who stands guard. Clara keeps the half score of the
  // first one and gets nothing more.
  EXPECT_EQ(base(anna).score, settings.jifen / 2);
  EXPECT_EQ(base(clara).score, settings.jifen / 2);
  const auto news = clara.ask(CorpsInformationReq{}).get<CorpsInformationRsp>().infoList;
  EXPECT_EQ(news.size(), 2) << "one for each attack";
}

TEST_F(Warlords, AnAlarmCallsTheCorpsToTheWarBaseUntilThatIsProtectedOrKnockedOut) {
  beginBattle();
  Phone onlooker(server, "onlooker");
  // The onlooker is in the corps but has no base in the war, which separates the two kinds of call
  // below.
  server.change(onlooker.id, [&](Player& p) { enterCorps(p, roleAt(p.world, anna.id).junTuanId); });
  ASSERT_EQ(send(boris, clara), 0);
  clara.ask(CorpsAlarmReq{});
  EXPECT_TRUE(onlooker.heard().all<CorpsCallNotify>().empty()) << "she can send no troop there";
  const auto call = anna.heard().get<CorpsCallNotify>();
  EXPECT_EQ(std::pair(call.mapId, call.pos), std::pair(std::int32_t(CrossServerMap), posOf(clara)));
  clara.ask(CorpsBuyCallupReq{"To arms"});
  EXPECT_EQ(anna.heard().get<CorpsCallNotify>().mapId, CrossServerMap);
  EXPECT_EQ(onlooker.heard().get<CorpsCallNotify>().mapId, WorldMap) << "it is for all to read";
  // Counts the attacks that Clara is warned of. Boris's march stays on its way throughout, so the
  // changes from 1 to 0 and back come from the state of her base.
  const auto alarms = [&] {
    return clara.ask(AtkAlarmReq{CrossServerMap}).get<AtkAlarmRsp>().alarmList.size();
  };
  EXPECT_EQ(alarms(), 1);
  clara.ask(WarlordSkillUseReq{WarlordProtection});
  EXPECT_EQ(alarms(), 0);
  server.change(clara.id, [](Player& p) { dropShield(p, CrossServerMap); });
  EXPECT_EQ(alarms(), 1);
  server.change(clara.id, [&](Player& p) {
    damageProsperity(p, settings.fanrong);
    // Makes the ruin due at once instead of after the usual delay.
    p.later(0, "warlordRuin");
  });
  // Passing no time still runs what is due. The attacker has not arrived, so it is the ruin that
  // ends the alarm.
  server.pass(0);
  EXPECT_EQ(alarms(), 0);
}

TEST_F(Warlords, AnAlarmGoesOutOnlyIfSomebodyCanCome) {
  beginBattle();
  // Kept for the return, because the position cannot be read once the base has left the map.
  const auto camp = posOf(anna);
  server.change(anna.id, [](Player& p) { leaveMap(p, CrossServerMap); });
  ASSERT_EQ(send(boris, clara), 0);
  EXPECT_EQ(clara.ask(CorpsAlarmReq{}).refusal(), Code::NobodyCanCome);
  server.change(anna.id, [=](Player& p) { placeBase(p, CrossServerMap, camp); });
  clara.ask(CorpsAlarmReq{}).get<CorpsCallNotify>();  // there is no pause after a refusal
}

TEST_F(Warlords, AMarchIsRefusedForWhatTheWarForbids) {
  stage("2");
  for (auto* phone : {&anna, &boris, &clara}) phone->ask(WarlordJoinMapReq{20020});
  // From here on each step removes the obstacle of the last one, so that every refusal has a
  // single cause.
  EXPECT_EQ(send(anna, boris), Code::WarlordNotFighting);
  stage("4");
  EXPECT_EQ(send(anna, clara), Code::TargetIsAlly);
  EXPECT_EQ(boris.ask(WarlordSkillUseReq{WarlordProtection}).refusal(), 0);
  EXPECT_EQ(send(anna, boris), Code::TargetShielded);
  // One second longer than the protection lasts, so that the shield no longer hides the next
  // reason.
  server.pass(double(settings.baohu) + 1);
  // Units that are set aside for the defense stay at home.
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock[heavyTank] = 60; });
  // Two slots of 20 are set aside from 60 tanks. The 20 that remain are fewer than the strongest
  // line-up needs.
  EXPECT_EQ(anna.ask(SetDefWeaponReq{1, {{1, heavyTank, 20}, {2, heavyTank, 20}}}).refusal(), 0);
  EXPECT_EQ(send(anna, boris), Code::WarlordUnitsDefend);
  anna.ask(SetDefWeaponReq{1, {}});
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock[heavyTank] = 1'000'000; });
  // A million tanks are in stock and none are set aside, so nothing but the capacity can stop this
  // march.
  auto tooLarge = marchRequest(TROOP_PLAYER, posOf(boris),
                               {.unitList = {{1, heavyTank, 1'000'000}}, .shipIndex = 1});
  tooLarge.mapId = CrossServerMap;
  EXPECT_EQ(anna.ask(tooLarge).refusal(), Code::OverCapacity);
  EXPECT_EQ(send(anna, boris), 0);
}

TEST_F(Warlords, NobodyIsFoundScoutedOrRescuedAgainstTheRules) {
  stage("2");
  for (auto* phone : {&anna, &boris, &clara}) phone->ask(WarlordJoinMapReq{20020});
  const auto find = frame(WarlordIsTopTenReq{boris.id});
  // Built at the moment of use, because the key depends on the time that is sent with it.
  const auto scout = [&] {
    const auto now = std::int64_t(server.world().now);
    return frame(
        ScoutReq{.pos = posOf(boris), .time = now, .mapId = CrossServerMap, .key = scoutKey(now)});
  };
  const auto rescue = [&](const Phone& phone) {
    auto march =
        marchRequest(TROOP_RESCUE, posOf(phone), strongestLineUp(look(server.world(), anna.id)));
    march.mapId = CrossServerMap;
    return frame(march);
  };
  expectRefusals({{anna, find, Code::WarlordNotTopTen}, {anna, scout(), Code::WarlordNotFighting}});
  stage("4");
  // The order matters: Boris's protection stands between the two scouting requests, so the first
  // succeeds and the second meets the shield. Clara needs no rescue because her prosperity is
  // still full.
  expectRefusals(
      {{anna, find, 0},
       {anna, scout(), 0},
       {anna, rescue(boris), Code::TargetNoAlly},
       {anna, rescue(clara), Code::WarlordNoRescue},
       {boris, frame(WarlordSkillUseReq{WarlordProtection}), 0},
       {anna, scout(), Code::TargetShielded},
       {anna, frame(WarlordSkillUseReq{WarlordRelocation, posOf(boris)}), Code::TileTaken}});
  stage("5");
  expectRefusals({{anna, frame(WarlordSkillUseReq{WarlordProtection}), Code::WarlordNotFighting}});
}

TEST_F(Warlords, ARescueTellsWhatItHasRestoredAndNotWhatItCould) {
  beginBattle();
  server.change(clara.id, [&](Player& p) { damageProsperity(p, 1); });  // 0.01%
  clara.heard();
  ASSERT_EQ(send(anna, clara, TROOP_RESCUE), 0);
  waitForMarches();
  // One point was missing, so the mail has to name 1 and not the larger amount that a rescue may
  // restore.
  EXPECT_EQ(clara.heard().get<MailInfoNotify>().mailList.at(0).contentBrief, "Anna#1");
}

TEST_F(Warlords, ABaseWithoutProsperityFallsUnlessItIsSavedInTime) {
  beginBattle();
  // Takes away the full prosperity, which starts the countdown to the knock-out and tells the
  // player so.
  const auto ruin = [&](Phone& phone) {
    server.change(phone.id, [&](Player& p) { damageProsperity(p, settings.fanrong); });
    EXPECT_GT(phone.heard().last<WarlordSelfInfoNotify>().outTime.sent, 0);
  };
  ruin(anna);
  ASSERT_EQ(send(clara, anna, TROOP_RESCUE), 0);
  // One second before the fall the rescue has arrived and ended the countdown. The next 60 seconds
  // pass the old deadline, which must no longer have an effect.
  server.pass(double(settings.huimie) - 1);
  EXPECT_EQ(base(anna).ruinedUntil, 0);
  EXPECT_EQ(base(anna).rescues, 1);
  server.pass(60);
  EXPECT_FALSE(base(anna).isOut);

  // Uses up the repairs that are allowed. The one after the loop is refused, so that countdown
  // runs to its end.
  for (int repairs = 0; repairs < settings.self_recovery; ++repairs) {
    ruin(boris);
    EXPECT_EQ(boris.ask(ProsperRecoverReq{1, CrossServerMap}).refusal(), 0);
    EXPECT_EQ(base(boris).fanRong, settings.fanrong);
  }
  ruin(boris);
  EXPECT_EQ(boris.ask(ProsperRecoverReq{1, CrossServerMap}).refusal(), Code::WarlordNoUses);
  server.change(boris.id, [](Player& p) { changeWarlordBase(p).resources.at(0) += 2; });
  const auto wealth = base(boris).wealth();
  // Clears older notices, so that the tip read below comes from the fall of Boris's base.
  anna.heard();
  server.pass(double(settings.huimie) + 1);
  EXPECT_TRUE(base(boris).isOut);
  EXPECT_EQ(anna.heard().get<KfzShowTipNotify>().type, KfzShowTipNotify::NewLeader);
  EXPECT_EQ(base(boris).wealth(), wealth / 2);
  EXPECT_EQ(boris.ask(ProsperRecoverReq{1, CrossServerMap}).refusal(), Code::WarlordOut);
  EXPECT_EQ(send(anna, boris), Code::WarlordTargetOut);
}

TEST_F(Warlords, AGarrisonComesHomeFromABaseThatIsKnockedOut) {
  constexpr std::int32_t knockedOutMail = 17;
  beginBattle();
  // Counted before the guard leaves. The garrison has not fought, so the same number must come
  // home.
  const auto tanks = tanksOf(anna);
  ASSERT_EQ(send(anna, clara, TROOP_GUARD), 0);
  server.pass(600);
  server.change(clara.id, [&](Player& p) { damageProsperity(p, settings.fanrong); });
  anna.heard();
  server.pass(double(settings.huimie) + 1);
  EXPECT_EQ(anna.heard().get<MailInfoNotify>().mailList.at(0).cfgId, knockedOutMail);
  waitForMarches();
  EXPECT_EQ(tanksOf(anna), tanks);
  EXPECT_EQ(send(anna, clara, TROOP_GUARD), Code::WarlordTargetOut);
}

TEST_F(Warlords, SkillsCostMoreEachTimeUntilNoneAreLeft) {
  beginBattle();
  // The list has one price for each use, so the loop covers all uses and the next attempt must
  // fail.
  for (const auto price : settings.mianzhan) {
    const auto gold = roleAt(server.world(), anna.id).jinBi;
    EXPECT_EQ(anna.ask(WarlordSkillUseReq{WarlordProtection}).refusal(), 0);
    EXPECT_EQ(gold - roleAt(server.world(), anna.id).jinBi, price);
  }
  EXPECT_EQ(anna.ask(WarlordSkillUseReq{WarlordProtection}).refusal(), Code::WarlordNoUses);
  // An item still helps, on top of the time that is left.
  const auto until = base(anna).shieldedUntil;
  server.change(anna.id, [](Player& p) { give(p, ITEM_WARLORD_PROTECT, 1); });
  // An item is used by its place in the bag and not by its id, so the place is looked up first.
  std::int32_t place = 0;
  for (const auto& [pos, item] : look(server.world(), anna.id).get<Bag>().base)
    if (item.itemId == ITEM_WARLORD_PROTECT) place = pos;
  EXPECT_EQ(anna.ask(BagUseItemReq{.pos = place, .count = 1}).refusal(), 0);
  EXPECT_EQ(base(anna).shieldedUntil, until + double(settings.baohu));
  // The usual ways to move a base are closed while it is a skill.
  const auto free = freeTileNear(server.world(), CrossServerMap, 30030);
  EXPECT_EQ(anna.ask(BaseRelocateReq{free, 0, CrossServerMap}).refusal(), Code::Impossible);
  // The same tile that was just refused for the usual relocation, so the tile cannot have been the
  // reason.
  EXPECT_EQ(anna.ask(WarlordSkillUseReq{WarlordRelocation, free}).refusal(), 0);
  EXPECT_EQ(posOf(anna), free);
}

TEST_F(Warlords, ProtectionWaitsForTheBattleAndEndsWithAnAttack) {
  const auto isProtected = [&] { return isShieldedWarlord(server.world(), base(anna)); };
  stage("2");
  for (auto* phone : {&anna, &boris}) phone->ask(WarlordJoinMapReq{20020});
  anna.ask(WarlordSkillUseReq{WarlordProtection});
  // Ends one minute into the fighting, however long the stage before it lasts.
  server.pass(stageBegins(server.world(), warlordEvent, WarlordFighting) + 60 -
              server.clock.seconds());
  EXPECT_TRUE(isProtected());
  ASSERT_EQ(send(anna, boris), 0);
  EXPECT_FALSE(isProtected());
  const auto protect = frame(WarlordSkillUseReq{WarlordProtection});
  expectRefusals({{anna, protect, Code::AttackOnItsWay}});
  // Sets a shield that the rules would refuse now, to show that the fight itself ends protection
  // and not just the departure.
  server.change(anna.id,
                [](Player& p) { changeWarlordBase(p).shieldedUntil = p.world.now + 3600; });
  EXPECT_TRUE(isProtected());
  waitForMarches();
  EXPECT_FALSE(isProtected()) << "the troop has fought";
  expectRefusals({{anna, protect, 0}});
  EXPECT_TRUE(isProtected());
}

TEST_F(Warlords, WhoeverLeavesTheMapHasAllTroopsBack) {
  beginBattle();
  const auto tanks = tanksOf(anna);
  ASSERT_EQ(send(anna, boris), 0);
  // Makes sure that units are really away, or their return would prove nothing.
  ASSERT_LT(tanksOf(anna), tanks);
  stage("5");
  // No time has passed since the stage changed, so the troops are back at once and without a
  // fight.
  EXPECT_EQ(tanksOf(anna), tanks);
  EXPECT_EQ(server.world().all<MarchingTroop>().begin(), server.world().all<MarchingTroop>().end());
  EXPECT_EQ(send(anna, boris), Code::WarlordNotFighting);
  stage("0");
  // The base is still on the map in stage 5 and leaves it with stage 0.
  EXPECT_FALSE(basePos(look(server.world(), anna.id), CrossServerMap));
}

TEST_F(Warlords, TargetsArePaidOnceEvenIfNobodyClaimsThem) {
  beginBattle();
  // A score of 60 reaches targets 1 and 3 but not 5. Target 3 is left unclaimed on purpose, to be
  // paid when the war closes.
  server.change(anna.id, [&](Player& p) { changeWarlordBase(p).score = 60; });
  EXPECT_EQ(anna.ask(WarlordScoreRewardReq{1}).refusal(), 0);
  EXPECT_NE(anna.ask(WarlordScoreRewardReq{1}).refusal(), 0);
  EXPECT_NE(anna.ask(WarlordScoreRewardReq{5}).refusal(), 0);
  stage("0");
  const auto claimed = base(anna).claimed;
  EXPECT_EQ(claimed, (std::vector<std::int32_t>{1, 3}));  // the other one came by mail
  EXPECT_NE(anna.ask(WarlordScoreRewardReq{3}).refusal(), 0);
}

TEST_F(Warlords, TheCorpsPrizeIsForThoseWhoScoredForIt) {
  constexpr std::int32_t corpsMail = 1723;
  beginBattle();
  for (auto* phone : {&boris, &clara})
    server.change(phone->id, [](Player& p) { addWarlordScore(p, 60); });
  // Boris scored before he entered the corps, so his points belong to him and not to it.
  server.change(boris.id, [&](Player& p) { enterCorps(p, roleAt(p.world, anna.id).junTuanId); });
  stage("5");
  const auto hasPrize = [](Phone& phone) {
    return std::ranges::any_of(phone.heard().all<MailInfoNotify>(),
                               [](auto& news) { return news.mailList.at(0).cfgId == corpsMail; });
  };
  EXPECT_TRUE(hasPrize(clara));
  EXPECT_FALSE(hasPrize(boris));
}

TEST_F(Warlords, ALoginTellsTheTruthOfItsStage) {
  beginBattle();
  server.restart();
  Phone again(server, "anna");
  // The position comes with the login itself, before anything is asked.
  EXPECT_EQ(again.record.crsPos, posOf(again));
  EXPECT_EQ(again.ask(WarlordRankReq{2, 1}).get<WarlordRankRsp>().rankList.size(), 3U);
  stage("0");
  // Stage 1 after stage 0 begins a new war, so neither the entry nor the ranking of the last one
  // may show.
  stage("1");
  EXPECT_FALSE(base(again).hasJoined);
  EXPECT_TRUE(again.ask(WarlordRankReq{2, 1}).get<WarlordRankRsp>().rankList.empty());
  EXPECT_EQ(again.ask(WarlordJoinMapReq{20020}).refusal(), Code::WarlordClosed);
}

TEST_F(Warlords, StandInsMoveInFightAndRescue) {
  server.change(anna.id, [](Player& p) { runCommand(p, "populate"); });
  stage("4");
  server.pass(1);
  const auto all = warlords(server.world());
  EXPECT_GT(all.size(), 50U);
  server.pass(3600);
  server.pass(3600);
  // Summed over all bases, because it is not fixed who will rob whom.
  std::int64_t robbed = 0;
  for (const auto id : all) robbed += warlordBase(server.world(), id).robbed;
  EXPECT_GT(robbed, 0);
}

TEST_F(Warlords, TheStrongestMembersAnswerACallForRescue) {
  server.change(anna.id, [](Player& p) { runCommand(p, "populate"); });
  beginBattle();
  server.pass(1);
  auto ids = warlords(server.world());
  std::erase_if(ids, [](RoleId id) { return !isStandIn(id); });
  // Sorted by rising zhanDouLi, so the last two are the strongest.
  std::ranges::sort(ids, {}, [&](RoleId id) { return roleAt(server.world(), id).zhanDouLi; });
  const std::set<RoleId> strongest(ids.end() - 2, ids.end());
  ids.erase(ids.begin() + 8, ids.end() - 2);
  const auto corpsId = roleAt(server.world(), anna.id).junTuanId;
  for (const auto id : ids)
    server.change(id, [=](Player& p) {
      bringHome(p, CrossServerMap);
      p.role.junTuanId = corpsId;
    });
  server.change(anna.id, [&](Player& p) { damageProsperity(p, settings.fanrong); });
  // The call is an ordinary line in the corps channel that contains the position of the base.
  anna.ask(ChatReq{{.channel = CorpsChannel,
                    .contentInfo = {TypedContent, "Help at " + std::to_string(posOf(anna))}}});
  server.pass(11);
  std::set<RoleId> rescuers;
  for (const auto& march : server.world().all<MarchingTroop>())
    if (march.kind == TROOP_RESCUE) rescuers.insert(march.roleId);
  // The sets must be equal: both of the strongest are on their way and none of the eight others
  // is.
  EXPECT_EQ(rescuers, strongest);
}

TEST_F(Warlords, StandInsRuinABaseThatNobodyRepairsButNotItsArmy) {
  server.change(anna.id, [](Player& p) { runCommand(p, "populate"); });
  beginBattle();
  // Passes 20 minutes for each count.
  const auto raids = [&](int count) {
    for (; count > 0; --count) server.pass(1200);
  };
  raids(5);
  EXPECT_GT(base(anna).score, 0) << "nobody was beaten off";
  EXPECT_GT(base(anna).lost, 0) << "nobody has won";
  // In 100 minutes Anna loses at most two fights' worth of prosperity, so the raids stay bearable.
  EXPECT_GE(base(anna).fanRong, settings.fanrong - 2 * settings.sunhuai);
  // Exactly what one defeat costs, so the next lost fight brings the base to zero.
  server.change(anna.id, [&](Player& p) { changeWarlordBase(p).fanRong = settings.sunhuai; });
  raids(3);
  // Either the countdown still runs or it has already ended, depending on when the defeat came.
  EXPECT_TRUE(base(anna).ruinedUntil > 0 || base(anna).isOut);
  const auto& armory = look(server.world(), anna.id).get<Armory>();
  // Injured tanks are counted too, as they are not lost. More than 1500 of the 2000 must be left.
  EXPECT_GT(armory.stock.at(heavyTank) + armory.injured.at(heavyTank), 1500);
}

}  // namespace
}  // namespace server
