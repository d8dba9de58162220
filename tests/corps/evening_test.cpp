/*
 * Plays random evenings of three people against a local server and checks that rewards are neither
 * lost nor paid twice. The fixture gives two corps something to claim; the test then draws a
 * person and an action up to a hundred times from one seeded generator. Claims, new names and most
 * changes of corps run inside a check that adds what somebody has received to what still waits,
 * before and after. Midnight has a check of its own, since rewards expire then and arrive by mail.
 */
#include <gtest/gtest.h>

#include <random>

#include "given.h"
#include "kite/config/service/task.h"
#include "kite/message/activity/activity.h"
#include "kite/message/arena/board.h"
#include "kite/message/city/city_war.h"
#include "kite/message/corps/corps.h"
#include "kite/message/corps/treasure.h"
#include "kite/message/main/main.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/assistant.h"
#include "kite/message/service/mail.h"
#include "kite/message/world/manor.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/city/city.h"
#include "kite/rule/corps/corps.h"
#include "kite/rule/service/task.h"
#include "kite/rule/world/map_events.h"
#include "server/bag/bag.h"
#include "server/bag/parcel.h"
#include "server/build/base.h"
#include "server/city/cities.h"
#include "server/command.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/phone.h"
#include "server/service/unclaimed.h"
#include "server/world/map.h"
#include "server/world/site.h"

namespace server {
namespace {

using namespace GameDef;
using Items = std::map<std::int32_t, std::int64_t>;

constexpr std::int32_t pay = 0;  // what a corps pays its members is no item
constexpr std::int32_t dayMail = 2101, eventMail = 2102, corpsMail = 2103;

// Keeps zero counts out of the map, so that maps with the same content compare as equal: adding 5
// and then -5 leaves no entry instead of an entry of 0. Erasing an absent ticket does nothing.
void add(Items& items, std::int32_t id, std::int64_t count) {
  constexpr std::int32_t ticket = 24000009;  // deeds of an event bring these at random
  if (id == ticket || (items[id] += count) == 0) items.erase(id);
}
Items operator+(Items one, const Items& other) {
  for (const auto& [id, count] : other) add(one, id, count);
  return one;
}

// Three people come and go in two corps, and claim what they like. Whatever they could claim
// before an action, they have either received after it, or can still claim; and nothing comes
// twice. SEED=7 plays another evening than the usual ones.
struct Evening : testing::TestWithParam<int> {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};  // a Monday
  static constexpr const char* accounts[] = {"anna", "boris", "clara"};
  // Optional, so that reopen() can end the phones and make new ones in the same place. The
  // references below and the pointers from people() then name the new phones. Declared after the
  // server, they are destroyed before it.
  std::optional<Phone> phones[3];
  Phone &anna = phones[0].emplace(server, accounts[0]),
        &boris = phones[1].emplace(server, accounts[1]),
        &clara = phones[2].emplace(server, accounts[2]);
  // Every draw of an evening comes from here, so a seed plays the same evening again. One more
  // call of below() shifts whatever is drawn after it.
  std::mt19937 random{unsigned(GetParam())};
  std::set<std::int64_t> rich;            // the two corps that have something to claim
  std::map<RoleId, bool> wasInRichToday;  // so that another one brings nothing new
  int number = 0;                         // of the action
  int names = 0;

  // Anna has to come first in people(): her turn sets alpha, which is 0 until then and which Boris
  // needs to enter her corps.
  Evening() {
    std::int64_t alpha = 0;
    for (Phone* phone : people())
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = nextName();
        runCommand(p, "setLevel 30");
        std::erase_if(p.get<Base>().buildings, [](auto& each) { return isMine(each.second.type); });
        if (phone == &boris) return enterCorps(p, alpha);
        Corps& corps = foundCorps(p, nextName());
        rich.insert(corps.id);
        if (phone == &anna) alpha = corps.id;
        corps.halls[CorpsHall] = 9;
        corps.spoils[ITEM_GEM] = 1000;
        auto territory = config<JunTuanLingDiCfg>().begin();
        if (phone == &clara) ++territory;
        changeSite(p.world, WorldMap, towerOf(*territory)).holder = corps.id;
        // Takes the first city of the world map that yields something and has no holder. The
        // return ends the whole lambda, so further setup of the corps belongs above this loop.
        for (const auto& city : config<ChengShiCfg>())
          if (city.kuafu == WorldMap && !cityOutput(city).empty() &&
              cityRecord(p.world, city.id).holder == 0)
            return passCity(p.world, city, corps.id);
      });
    server.pass(1);  // whoever joins from now on has no share in the tax of this hour
    // Nobody else's rank in honor changes when members come and go.
    server.change(boris.id, [](Player& p) { changeCorps(p).seatOf(p.id).honor = 50; });
    anna.cheat("stage 12008");  // a race with goals for the members of a corps
    anna.cheat("stage 12073");  // one that has been decided by their scores
    for (Phone* phone : {&anna, &clara}) phone->cheat("deed Gathered 5000000 20000003");
    anna.cheat("stage 12073 2");
    for (Phone* phone : people()) wasInRichToday[phone->id] = true;
  }

  std::array<Phone*, 3> people() { return {&anna, &boris, &clara}; }
  int below(int limit) { return int(random() % unsigned(limit)); }
  // Counts through two letters: 0 gives NameAa, 25 NameAz and 26 NameBa. People and corps share
  // the counter, so their names differ; it lasts for 676 names, and an evening uses 105 at most.
  std::string nextName() {
    const int next = names++;
    return std::string("Name") + char('A' + next / 26) + char('a' + next % 26);
  }
  const Role& roleOf(const Phone& who) const { return roleAt(server.world(), who.id); }
  bool isMember(const Phone& who) const { return roleOf(who).junTuanId != 0; }
  bool isInRich(const Phone& who) const { return rich.contains(roleOf(who).junTuanId); }
  bool isChief(const Phone& who) const { return roleOf(who).junTuanPos == CORPS_POS_1; }

  Items received(Phone& who) {
    const State& state = look(server.world(), who.id);
    Items items;
    add(items, pay, state.get<CorpsLife>().wage);
    // Subject 0 is skipped because that key stands for the pay in these maps.
    for (const auto& [deed, bySubject] : state.get<Deeds>().totals)
      for (const auto& [id, count] : bySubject)
        if (deed == Deed::Gained && id != 0) add(items, id, count);
    for (const std::int32_t mail : {dayMail, corpsMail}) items = items + mailed(who, mail);
    return items;
  }
  static Items mailed(Phone& who, std::int32_t cfgId) {
    Items items;
    for (const auto& mail : who.ask(MailInfoReq{}).get<MailInfoRsp>().mailList)
      if (mail.cfgId == cfgId)
        for (const auto& [id, count] : mail.itemList) add(items, id, count);
    return items;
  }

  // What the player could claim now of all that ends then. Nothing of it is kept.
  Items waiting(const Phone& who, std::initializer_list<Lasting> ends) {
    Items items;
    // The refusal at the end drops what the trial claim did to the world, while items lies outside
    // and keeps the result. It must therefore stay the last step, after the parcel and the wage
    // have been read.
    server->change([&](World& world) {
      Player p(world, who.id);
      const auto before = p.read<CorpsLife>().wage;
      {
        Parcel parcel(p);
        claimWhatLasts(p, ends, timeOn(dayOf(world) + 1));
        for (const auto& [id, count] : parcel.items) add(items, id, count);
      }
      // Pay goes to the wage and not into the parcel, hence the difference.
      add(items, pay, p.read<CorpsLife>().wage - before);
      refuse(Code::Impossible);
    });
    return items;
  }

  // A claim moves rewards from waiting to received and leaves the sum alone: 1000 received and 300
  // waiting become 1300 and 0. A lower sum means a loss, a higher one a double payment. Somebody
  // else may do the act, as when a chief removes this person.
  void expectNothingLostOrTwice(Phone& who, const std::string& action,
                                const std::function<void()>& act) {
    const auto total = [&] {
      return received(who) + waiting(who, {Lasting::Day, Lasting::Week, Lasting::Corps});
    };
    const Items before = total();
    act();
    EXPECT_EQ(total(), before) << "SEED=" << GetParam() << ", action " << number << ": "
                               << roleOf(who).jueSeMing << " " << action;
  }

  // Brings new things to claim, so it has to run outside the check of totals.
  void earn(Phone& who) {
    server.change(who.id, [&](Player& p) {
      auto task = config<RenWuCfg>().begin();
      for (int passed = below(int(config<RenWuCfg>().size())); passed > 0; --passed) ++task;
      const auto& [deed, target] = std::tie((*task).deed, (*task).target_value);
      if (!isReadFromState(deed)) did(p, deed, target, (*task).subject);
      if (p.role.junTuanId != 0) earnContribution(p, 100 + below(1500));
    });
    if (!isMember(who) || below(3) > 0) return;
    who.cheat("boardScene 61 0");
    who.ask(BfDiceReq{});  // to the finish
  }

  // What the player can claim of one of the lists of chests.
  std::string chestOf(Phone& who, std::int32_t list) {
    if (isMember(who))
      for (const auto& chest :
           who.ask(CorpsTreasureListReq{list}).last<CorpsTreasureListRsp>().treasureList)
        if (chest.status == TreasureChest::Ready)
          return frame(CorpsTreasureOperaReq{ClaimChest, chest.uid, 0, chest.ownerId});
    // With no chest ready, or no corps, the claim names no chest. It may still be picked and sent,
    // and the totals must not change then either.
    return frame(CorpsTreasureOperaReq{ClaimChest});
  }

  // Opens a chest, perhaps with the help of the others.
  void dig(Phone& who) {
    if (!isMember(who)) return;
    const auto uid = who.ask(CorpsTreasureListReq{CorpsChests})
                         .last<CorpsTreasureListRsp>()
                         .treasureList.front()
                         .uid;
    for (const auto step : {ExploreChest, AskHelpWithChest})
      who.ask(CorpsTreasureOperaReq{step, uid});
    for (Phone* other : people())
      if (below(2) == 0) other->ask(CorpsTreasureOperaReq{HelpWithChest, uid, 0, who.id});
  }

  void claim(Phone& who) {
    // The whole list is built before one request is picked, so the number for 12008 is drawn
    // whichever it is. Braces evaluate from left to right, which keeps the order of draws fixed.
    const std::string claims[] = {frame(CorpsWelfareReceiveReq{ActivityWage}),
                                  chestOf(who, MyChests),
                                  chestOf(who, HelpChests),
                                  frame(CityTaxReq{}),
                                  frame(CorpsWelfareReceiveReq{HonorReward}),
                                  frame(ManorRewardReq{}),
                                  frame(BfRewardReq{}),
                                  frame(OneKeyAutoDoReq{{2, 3}}),
                                  frame(ActRewardDrawReq{12008, 1 + below(5)}),
                                  frame(ActRewardDrawReq{12073, 1}),
                                  frame(RewardReminderDrawReq{GameDef::MOD_REWARDS_GRADE_ID})};
    expectNothingLostOrTwice(who, "has claimed", [&] {
      who.send(claims[std::size_t(below(int(std::size(claims))))]);
      who.heard();
    });
  }

  void comeOrGo(Phone& who) {
    if (!isMember(who)) return join(who);
    const auto corpsId = roleOf(who).junTuanId;
    const auto& members = server.world().all<Corps>().at(corpsId).members;
    // Is set by the time it is used: nobody but these three plays, so a corps with more than one
    // member holds another of them.
    Phone* other = nullptr;
    for (Phone* each : people())
      if (each != &who && roleOf(*each).junTuanId == corpsId) other = each;
    if (isChief(who) && members.size() > 1)
      return expectNothingLostOrTwice(*other, "was removed",
                                      [&] { who.ask(CorpsKickoutReq{other->id}); });
    expectNothingLostOrTwice(who, "has left", [&] { who.ask(CorpsQuitReq{corpsId}); });
    EXPECT_FALSE(isMember(who));
  }

  void join(Phone& who) {
    const auto enter = [&] {
      server.change(who.id, [&](Player& p) {
        std::vector<std::int64_t> ids;
        for (const Corps& corps : p.world.all<Corps>()) ids.push_back(corps.id);
        // Draws one number more than there are corps: with two of them, 0 and 1 enter one and 2
        // founds a third. With none left the draw is 0, which founds one.
        const auto chosen = std::size_t(below(int(ids.size()) + 1));
        chosen < ids.size() ? enterCorps(p, ids[chosen]) : void(foundCorps(p, nextName()));
      });
    };
    // Entering a rich corps for the first time in a day opens new claims, which the check would
    // take for a double payment.
    wasInRichToday[who.id] ? expectNothingLostOrTwice(who, "has joined", enter) : enter();
    wasInRichToday[who.id] |= isInRich(who);
  }

  void rename(Phone& who) {
    server.change(who.id, [](Player& p) { give(p, 24000099, 1); });  // a new name
    expectNothingLostOrTwice(who, "has a new name", [&] { who.ask(RenameReq{nextName()}); });
  }

  // As if the game had been closed for so long.
  void reopen(double seconds) {
    // The phones go first, and the server steps until nobody is online, so that it restarts
    // without players.
    for (auto& phone : phones) phone.reset();
    while (!server.world().online.empty()) server.step();
    server.restart(seconds);
    for (std::size_t i = 0; i < 3; ++i) phones[i].emplace(server, accounts[i]);
  }

  // The game goes on or is closed.
  void sleep(int nights = 1) {
    // Goes on to 23:59, measures, crosses to 00:01, compares and ends at 10:01. From 10:00 the
    // first step takes 50340 seconds. Nine nights add eight days to the two minutes, 691320
    // seconds together.
    constexpr double minute = 60;
    server.pass(timeOn(dayOf(server.world()) + 1) - minute - server.clock.seconds());
    const bool isWeekOver = nights > 1 || weekdayOf(dayOf(server.world())) == 7;
    std::map<Phone*, Items> expected, ofEvents;
    for (Phone* who : people()) {
      who->ask(FetchServerTimeReq{});  // as clients do all the time
      expected[who] = received(*who) + (isWeekOver ? waiting(*who, {Lasting::Day, Lasting::Week})
                                                   : waiting(*who, {Lasting::Day}));
      ofEvents[who] = mailed(*who, eventMail);
    }
    const double away = (nights - 1) * secondsOfDay + 2 * minute;
    nights > 1 || below(2) == 0 ? reopen(away) : server.pass(away);
    for (Phone* who : people()) {
      // An event that ends at midnight has a mail of its own, also for what waited since earlier.
      const Items now = received(*who), fromEvents = mailed(*who, eventMail);
      // Runs over the sum of both maps, so that an item found in just one of them is compared too.
      // The sum is a temporary, so the loop is not disturbed when expected[who][id] inserts a 0.
      for (const auto& [id, count] : expected[who] + now) {
        // If 10 were expected and 7 are there, 3 are missing, and new event mails must have
        // brought at least 3. Having more than expected fails after one night, but not after
        // several.
        const auto missing = expected[who][id] - (now.contains(id) ? now.at(id) : 0);
        const auto brought = (fromEvents.contains(id) ? fromEvents.at(id) : 0) - ofEvents[who][id];
        // Later on other rewards expire as well.
        EXPECT_TRUE((missing >= 0 || nights > 1) && missing <= brought)
            << "SEED=" << GetParam() << ", action " << number << ": at midnight "
            << roleOf(*who).jueSeMing << " misses " << missing << " of " << id;
      }
      wasInRichToday[who->id] = isInRich(*who);
    }
    server.pass(10 * secondsOfHour);
  }
};

TEST_P(Evening, LosesNothingAndPaysNothingTwice) {
  for (number = 1; number <= 100 && !HasFailure(); ++number) {
    Phone& who = *people()[std::size_t(below(3))];
    // Of the 22 numbers, 7 earn, 5 claim, 6 come or go, 1 renames, 1 sleeps and 2 dig.
    const int action = below(22);
    if (action < 7) earn(who);
    if (action >= 7 && action < 12) claim(who);
    if (action >= 12 && action < 18) comeOrGo(who);
    if (action == 18) rename(who);
    if (action == 19) sleep();
    if (action > 19) dig(who);
  }
  // Also runs after a failure. At the end of a full evening its messages name action 101.
  sleep(9);
}

INSTANTIATE_TEST_SUITE_P(Seeds, Evening,
                         testing::ValuesIn(given("SEED").empty() ? std::vector{1, 2, 3}
                                                                 : std::vector{given("SEED", 1)}));

}  // namespace
}  // namespace server
