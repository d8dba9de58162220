/*
 * Takes a phone through the requests for ships: buying, raising, fitting weapons, refitting and
 * rerolling. Each test has its own server and a new role, whose single ship has index 1. Levels
 * and items come from console commands, so one role can first meet a refusal and later succeed.
 */
#include "kite/message/ship.h"
#include "kite/message/bag.h"
#include "kite/message/cheat.h"
#include "server/phone.h"

namespace server {
namespace {

enum : std::int32_t { Blue = 51000006, Purple = 51000019, Gun = 24423001, Railgun = 24423003, Plating = 24423004 };

TEST(Ships, AreBoughtRaisedEquippedAndRefitted) {
  LocalServer server;
  Phone anna(server, "anna");
  EXPECT_EQ(anna.ask(ShipInfoReq{}).get<ShipInfoRsp>().infoList.size(), 1);
  const auto bought = anna.ask(ShipBuyReq{.id = Blue}).get<ShipBuyRsp>().info;
  EXPECT_EQ(bought.index, 2);
  EXPECT_EQ(anna.ask(ShipUpgradeReq{2}).get<ShipUpgradeRsp>().level, 2);

  for (auto item : {"24423001 1", "24423004 1", "24423020 1"})
    anna.ask(CheatReq{std::string("addItem ") + item});
  EXPECT_EQ(anna.ask(ShipAddWeaponReq{2, Gun}).get<ShipAddWeaponRsp>().weaponIndex, 1);
  // In its place; the gun comes back and may be fitted again, beside it.
  EXPECT_EQ(anna.ask(ShipAddWeaponReq{2, Plating, {2, 3}}).get<ShipAddWeaponRsp>().weaponIndex, 1);
  EXPECT_EQ(anna.ask(ShipAddWeaponReq{2, Gun, {1}}).get<ShipAddWeaponRsp>().weaponIndex, 2);
  EXPECT_EQ(anna.ask(ShipGaiZaoReq{2, 136, 1}).get<ShipGaiZaoRsp>().curValue, 10);

  // A second login must find the same ship. The list counts from zero, so at(1) is the ship with
  // index 2.
  const auto kept = Phone(server, "anna").ask(ShipInfoReq{}).get<ShipInfoRsp>().infoList.at(1);
  EXPECT_EQ(kept.level, 2);
  EXPECT_EQ(kept.weaponList, (std::vector<std::int32_t>{Plating, Gun}));
  EXPECT_EQ(kept.qualityList[0].gaizaoValue, 10);
}

TEST(Ships, CostWhatTheirTablesSay) {
  LocalServer server;
  Phone anna(server, "anna");
  EXPECT_EQ(anna.ask(ShipBuyReq{.id = Purple}).refusal(), Code::LevelTooLow);
  EXPECT_EQ(anna.ask(ShipBuyReq{.id = 7}).refusal(), Code::Impossible);
  EXPECT_EQ(anna.ask(ShipAddWeaponReq{1, Railgun}).refusal(), Code::TooFew);
  EXPECT_EQ(anna.ask(ShipGaiZaoReq{1, 136, 9}).refusal(), Code::Impossible);
  // Asked before the purchases below, which could give the role a ship 3.
  EXPECT_EQ(anna.ask(ShipUpgradeReq{3}).refusal(), Code::Impossible);
  // Beside the first ship there is room for two more at most, so the purchase after these is
  // refused.
  anna.ask(ShipBuyReq{.id = Blue});
  anna.ask(ShipBuyReq{.id = Blue});
  EXPECT_EQ(anna.ask(ShipBuyReq{.id = Blue}).refusal(), Code::NoRoomForShip);
}

TEST(Ships, ReachTheNextMarkByRerolls) {
  LocalServer server;
  Phone anna(server, "anna");
  EXPECT_EQ(anna.ask(ShipQualityChangeReq{1}).refusal(), Code::LevelTooLow);
  anna.ask(CheatReq{"setLevel 65"});
  anna.ask(CheatReq{"addItem 24000147 10"});
  // Refused here and granted at the end; the ten rerolls in between bring resetExp to 100.
  EXPECT_EQ(anna.ask(ShipChangeGenerationReq{1}).refusal(), Code::Impossible);
  ShipQualityChangeRsp offer;
  // The variable keeps the last of the ten offers, which is the one that must be waiting in the
  // ship's info and that is taken below.
  for (int i = 0; i < 10; ++i)
    offer = anna.ask(ShipQualityChangeReq{1}).get<ShipQualityChangeRsp>();
  EXPECT_EQ(offer.resetExp, 100);
  const auto waiting = anna.ask(ShipInfoReq{}).get<ShipInfoRsp>().changeList.at(0);
  EXPECT_EQ(waiting.qualityList[0].qualityValue, offer.qualityList[0].qualityValue);
  const auto taken = anna.ask(ShipQualityRecoverReq{1, 1}).get<ShipQualityRecoverRsp>();
  EXPECT_EQ(taken.qualityList[0].qualityValue, offer.qualityList[0].qualityValue);
  EXPECT_EQ(anna.ask(ShipChangeGenerationReq{1}).get<ShipChangeGenerationRsp>().grade, 1);
}

}  // namespace
}  // namespace server
