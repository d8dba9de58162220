/*
 * Runs a server inside the test and plays through it as a phone would, covering carriers, their
 * equipment and rerolls, and the warships they carry. Each test builds its own LocalServer, so
 * nothing passes from one to the next, while inside a test the requests build on each other. An
 * answer is read either as a message with get() or as a refusal code, where 0 means accepted.
 * Opening another Phone under the same name shows what the server has kept, apart from what it
 * told the first phone.
 */
#include "kite/config/ship/battle_ship.h"
#include "kite/message/bag/bag.h"
#include "kite/message/service/cheat.h"
#include "kite/message/ship/battle_ship.h"
#include "kite/message/ship/ship.h"
#include "server/login_record.h"

namespace server {
namespace {

// The enum is unscoped with a fixed type, so its values fit into the braces of the requests
// without a cast.
enum : std::int32_t {
  Green = 51000009,
  Blue = 51000006,
  Purple = 51000019,
  Gun = 24423001,
  Battery = 24423002,
  Railgun = 24423003,
  Plating = 24423004
};

TEST(Ships, AreBoughtRaisedEquippedAndRefitted) {
  LocalServer server;
  Phone anna(server, "anna");
  // A new player already holds one carrier, which is why the first one bought gets index 2.
  EXPECT_EQ(anna.ask(ShipInfoReq{}).get<ShipInfoRsp>().infoList.size(), 1);
  const auto bought = anna.ask(ShipBuyReq{.id = Blue}).get<ShipBuyRsp>().info;
  EXPECT_EQ(bought.index, 2);
  EXPECT_EQ(anna.ask(ShipUpgradeReq{2}).get<ShipUpgradeRsp>().level, 2);

  for (auto item : {"24423001 1", "24423004 1", "24423020 1"})
    anna.ask(CheatReq{std::string("addItem ") + item});
  EXPECT_EQ(anna.ask(ShipAddWeaponReq{2, Gun}).get<ShipAddWeaponRsp>().weaponIndex, 1);
  // In its place; the gun comes back and may be fitted again, beside it.
  EXPECT_EQ(anna.ask(ShipAddWeaponReq{2, Plating, {2, 3}}).get<ShipAddWeaponRsp>().weaponIndex, 1);
  // The last field lists slots to be passed over: {2, 3} left slot 1 for the plating, and {1} now
  // sends the gun to slot 2.
  EXPECT_EQ(anna.ask(ShipAddWeaponReq{2, Gun, {1}}).get<ShipAddWeaponRsp>().weaponIndex, 2);
  EXPECT_EQ(anna.ask(ShipGaiZaoReq{2, 136, 1}).get<ShipGaiZaoRsp>().curValue, 10);

  // A second login reads the carrier back from the server. The entry is copied, so it outlives the
  // temporary phone.
  const auto kept = Phone(server, "anna").ask(ShipInfoReq{}).get<ShipInfoRsp>().infoList.at(1);
  EXPECT_EQ(kept.level, 2);
  EXPECT_EQ(kept.weaponList, (std::vector<std::int32_t>{Plating, Gun}));
  EXPECT_EQ(kept.qualityList[0].gaizaoValue, 10);
}

TEST(Ships, CostWhatTheirTablesSay) {
  LocalServer server;
  Phone anna(server, "anna");
  // The refusals differ by cause: a player level too low for the kind, an id that no table has, a
  // piece that is not in the bag, and an index that is not held.
  EXPECT_EQ(anna.ask(ShipBuyReq{.id = Purple}).refusal(), Code::LevelTooLow);
  EXPECT_EQ(anna.ask(ShipBuyReq{.id = 7}).refusal(), Code::Impossible);
  EXPECT_EQ(anna.ask(ShipAddWeaponReq{1, Railgun}).refusal(), Code::TooFew);
  EXPECT_EQ(anna.ask(ShipGaiZaoReq{1, 136, 9}).refusal(), Code::Impossible);
  EXPECT_EQ(anna.ask(ShipUpgradeReq{3}).refusal(), Code::Impossible);
  // The same kind may be bought twice. With the first carrier these two fill the three berths, so
  // the next purchase has no room.
  anna.ask(ShipBuyReq{.id = Blue});
  anna.ask(ShipBuyReq{.id = Blue});
  EXPECT_EQ(anna.ask(ShipBuyReq{.id = Blue}).refusal(), Code::NoRoomForShip);
  // Counting the answers makes sure that the opening is reported once and not twice. The new berth
  // then takes carrier 4.
  EXPECT_EQ(anna.ask(ShipOpenSlotReq{1}).all<ShipOpenSlotRsp>().size(), 1);
  EXPECT_EQ(anna.ask(ShipOpenSlotReq{1}).refusal(), Code::Impossible) << "the same berth again";
  EXPECT_EQ(anna.ask(ShipBuyReq{.id = Green}).get<ShipBuyRsp>().info.index, 4);
}

TEST(Ships, TakeOnlyNamesThatChatCanCarry) {
  LocalServer server;
  Phone anna(server, "anna");
  // Twelve characters fit and thirteen do not. The umlauts take 24 bytes in UTF-8, so the limit
  // must count characters and not bytes. The signs refused here are those that structure a chat
  // link, along with line breaks and names that are blank.
  for (const auto& [name, fits] : std::map<std::string, bool>{{"Sea Wolf", true},
                                                              {"ÄÖÜäöüÄÖÜäöü", true},
                                                              {"Thirteen lett", false},
                                                              {"", false},
                                                              {"  ", false},
                                                              {"a#b", false},
                                                              {"<c>", false},
                                                              {"a\nb", false}})
    EXPECT_EQ(anna.ask(ShipRenameReq{1, name}).refusal() == 0, fits) << name;
}

TEST(Ships, ExchangeWhatTheyHaveAndLeaveNothingBehind) {
  LocalServer server;
  Phone anna(server, "anna");
  EXPECT_EQ(anna.ask(ShipDismantleReq{1}).refusal(), Code::LastShip);
  anna.ask(ShipBuyReq{.id = Blue});
  anna.ask(ShipUpgradeReq{2});
  anna.ask(CheatReq{"addItem 24423001 4"});
  // A mixed set is impossible as such. Three guns are a valid set, and asking for it again fails
  // for lack of guns.
  EXPECT_EQ(anna.ask(ShipEquipComposeReq{{Gun, Gun, Plating}}).refusal(), Code::Impossible);
  anna.ask(ShipEquipComposeReq{{Gun, Gun, Gun}});
  EXPECT_EQ(anna.ask(ShipEquipComposeReq{{Gun, Gun, Gun}}).refusal(), Code::TooFew);
  anna.ask(ShipAddWeaponReq{2, Battery});
  anna.ask(ShipAddWeaponReq{2, Plating, {1}});
  // With slots 1 and 2 passed over, the gun lands in slot 3, which the other carrier will turn out
  // not to have.
  anna.ask(ShipAddWeaponReq{2, Gun, {1, 2}});

  EXPECT_EQ(anna.ask(ShipTransferReq{2, 2}).refusal(), Code::Impossible);
  const auto moved = anna.ask(ShipTransferReq{2, 1});
  // The notice lists the giver first: carrier 2 is back at level 1, and carrier 1 has taken over
  // level 2 along with the battery and the plating.
  const auto both = moved.get<ShipDataNotify>().infoList;
  EXPECT_EQ(std::pair(both.at(0).level, both.at(1).level), std::pair(1, 2));
  EXPECT_EQ(both[1].weaponList, (std::vector<std::int32_t>{Battery, Plating}));
  EXPECT_EQ(moved.get<BagChangeNotify>().baseBagList.at(0).count, 2) << "the gun found no slot";

  // The resource is read at a fresh login before and after, so the difference is what the server
  // really holds.
  const auto before = toldAtLogin(Phone(server, "anna"), "tie");
  Phone again(server, "anna");
  EXPECT_EQ(again.ask(ShipDismantleReq{1}).get<BagChangeNotify>().baseBagList.size(), 2);
  // Half of what was spent comes back: 35200 / 2 = 17600. The two bag entries above are the
  // battery and the plating, which are not lost with their carrier.
  EXPECT_EQ(toldAtLogin(Phone(server, "anna"), "tie") - before, (30000 + 5200) / 2);
  // Index 1 is free again but is not handed out; the next carrier gets 3.
  EXPECT_EQ(Phone(server, "anna").ask(ShipBuyReq{.id = Blue}).get<ShipBuyRsp>().info.index, 3)
      << "saved troops may still name the first carrier";
}

TEST(Ships, ReachTheNextMarkByRerolls) {
  LocalServer server;
  Phone anna(server, "anna");
  EXPECT_EQ(anna.ask(ShipQualityChangeReq{1}).refusal(), Code::LevelTooLow);
  anna.ask(CheatReq{"setLevel 65"});
  anna.ask(CheatReq{"addItem 24000147 10"});
  EXPECT_EQ(anna.ask(ShipChangeGenerationReq{1}).refusal(), Code::Impossible);
  // Declared outside the loop because the last of the ten offers is compared with what follows.
  ShipQualityChangeRsp offer;
  for (int i = 0; i < 10; ++i)
    offer = anna.ask(ShipQualityChangeReq{1}).get<ShipQualityChangeRsp>();
  // Ten rerolls bring the mark to 100, and the change of generation that was refused before them
  // is granted at the end.
  EXPECT_EQ(offer.resetExp, 100);
  // An offer stays with the server until it is taken or dropped, so a plain request for the
  // carriers has to bring it back.
  const auto waiting = anna.ask(ShipInfoReq{}).get<ShipInfoRsp>().changeList.at(0);
  EXPECT_EQ(waiting.qualityList[0].qualityValue, offer.qualityList[0].qualityValue);
  // The refit must come between the reroll and its acceptance: the accepted offer brings its own
  // quality value but must keep the refit made meanwhile, or the player would lose it.
  const auto refit = anna.ask(ShipGaiZaoReq{1, offer.qualityList[0].proId, 1}).get<ShipGaiZaoRsp>();
  const auto taken = anna.ask(ShipQualityRecoverReq{1, 1}).get<ShipQualityRecoverRsp>();
  EXPECT_EQ(taken.qualityList[0].qualityValue, offer.qualityList[0].qualityValue);
  EXPECT_EQ(taken.qualityList[0].gaizaoValue, refit.curValue) << "refitted since the reroll";
  EXPECT_EQ(anna.ask(ShipChangeGenerationReq{1}).get<ShipChangeGenerationRsp>().grade, 1);
}

TEST(WarShips, AreBuiltMergedAndMounted) {
  LocalServer server;
  Phone anna(server, "anna");
  const ShipFleetWarShipProduceReq corvette{2000, 20000, 60000, 30000, 1};
  constexpr std::int32_t finished = 2;
  // Two ships of one kind are needed for the merge below, and each must be collected before the
  // dock takes another order.
  for (std::int32_t place : {1, 2}) {
    const auto begun = anna.ask(corvette).get<ShipFleetWarShipQueueRsp>().warShipPrdList.at(0);
    EXPECT_EQ(anna.ask(corvette).refusal(), Code::Impossible) << "the dock is busy";
    EXPECT_EQ(anna.ask(ShipFleetWarShipFinishReq{1}).refusal(), Code::Impossible);
    // Moves the server's time forward; the end of the building is then announced without a
    // request.
    server.pass(600);
    const auto ended = anna.heard().get<ShipFleetWarShipQueueRsp>().warShipPrdList.at(0);
    EXPECT_EQ(ended.state, finished);
    const auto taken = anna.ask(ShipFleetWarShipFinishReq{1});
    EXPECT_EQ(taken.get<ShipFleetWarShipFinishRsp>().warShipCfgId, begun.warShipCfgId);
    EXPECT_EQ(taken.get<ShipFleetWarShipNotify>().warShipList.at(0).index, place);
  }
  // The first ship rises from level 0 to 1 and the second is used up, so the notice reports it as
  // deleted.
  const auto merged = anna.ask(ShipFleetWarShipUpgradeReq{1});
  EXPECT_EQ(merged.get<ShipFleetWarShipUpgradeRsp>().level, 1);
  EXPECT_EQ(merged.get<ShipFleetWarShipNotify>().delWarShipList.at(0).index, 2);

  EXPECT_EQ(anna.ask(ShipFleetUsedWarShipReq{2, 1, 1, 0, 1}).refusal(), Code::Impossible)
      << "a slot for other kinds";
  anna.ask(ShipFleetUsedWarShipReq{1, 1, 1, 0, 1});
  EXPECT_EQ(anna.ask(ShipFleetInfoReq{}).get<ShipFleetInfoRsp>().warShipList.at(0).lv, 1);
  // Naming a slot without a warship empties it.
  anna.ask(ShipFleetUsedWarShipReq{.idx = 1, .shipIdx = 1});
  EXPECT_TRUE(anna.ask(ShipFleetInfoReq{}).get<ShipFleetInfoRsp>().warShipList.empty());
}

TEST(WarShips, MoveTogetherAndOutliveTheirCarrier) {
  LocalServer server;
  Phone anna(server, "anna");
  for (auto resource : {"2", "3", "4", "5"})
    anna.ask(CheatReq{std::string("addItem 2000000") + resource + " 9000000"});
  anna.ask(ShipBuyReq{.id = Blue});
  constexpr std::int32_t corvette = 52000001, frigate = 52000002, destroyer = 52000003;
  for (const auto id : {corvette, frigate, destroyer}) {
    // Ordering with exactly the cost from a kind's table row yields that kind, which the list of
    // owned ids confirms below.
    const auto [baoShi, tong, tie, you] = config<ZhanjianCfg>().find(id)->zaojia;
    anna.ask(ShipFleetWarShipProduceReq{baoShi, tong, tie, you, 1});
    // Long enough for the slowest of the three; the ship must be finished before the dock is free
    // for the next.
    server.pass(1800);
    anna.ask(ShipFleetWarShipFinishReq{1});
  }
  EXPECT_EQ(anna.ask(ShipFleetOwnIdReq{}).get<ShipFleetOwnIdRsp>().idList,
            (std::vector{corvette, frigate, destroyer}));
  EXPECT_EQ(anna.ask(ShipFleetPrdLogReq{}).get<ShipFleetPrdLogRsp>().logList.size(), 3);

  // The carriers of the three after a request; 0 is the depot.
  const auto after = [&](const auto& request) {
    EXPECT_EQ(anna.ask(request).refusal(), 0);
    // One digit for each kind in the order of their consecutive ids, starting at '0' and raised by
    // the index of the carrier. "011" means the corvette is in the depot and the others are on
    // carrier 1.
    std::string carriers = "000";
    for (const auto& ship : anna.ask(ShipFleetInfoReq{}).get<ShipFleetInfoRsp>().warShipList)
      carriers.at(std::size_t(ship.id - corvette)) += char(ship.shipIdx);
    return carriers;
  };
  // The corvette and the frigate compete for one slot, so the corvette stays behind.
  EXPECT_EQ(after(ShipFleetQuickTakeOffReq{1, 1}), "011");
  // Filling carrier 2 takes from the depot and leaves carrier 1 as it is.
  EXPECT_EQ(after(ShipFleetQuickTakeOffReq{2, 1}), "211");
  // A formula, unlike the quick way, does take ships from another carrier, and the corvette it
  // displaces goes to the depot.
  EXPECT_EQ(after(ShipFleetUseFormulaReq{0, 2, {{1, 1}, {1, 2}}}), "022");
  EXPECT_EQ(after(ShipFleetQuickTakeOffReq{1, 1}), "122");
  // The warships of the dismantled carrier return to the depot, while the corvette on carrier 1
  // stays.
  EXPECT_EQ(after(ShipDismantleReq{2}), "100");
  EXPECT_EQ(after(ShipFleetQuickTakeOffReq{1, 0}), "000");
  anna.ask(ShipFleetWarShipDecomposeReq{0, {3}, {1, 2}});
  EXPECT_EQ(anna.ask(ShipFleetDepotInfoReq{}).get<ShipFleetDepotInfoRsp>().warShipList.size(), 2);
  // Mounts the two ships that are left, so that the next request names nothing that lies in the
  // depot.
  anna.ask(ShipFleetQuickTakeOffReq{1, 1});
  anna.ask(ShipFleetWarShipDecomposeReq{0, {1, 2, 3}, {1, 2}});
  EXPECT_EQ(anna.ask(ShipFleetInfoReq{}).get<ShipFleetInfoRsp>().warShipList.size(), 2)
      << "only what lies in the depot is dismantled";
}

}  // namespace
}  // namespace server
