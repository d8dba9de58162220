/*
 * Checks the values of commander equipment, the cleaning of pieces that come from elsewhere, and
 * the windows and requests of the equipment manager. The plain tests call the rules directly on
 * pieces made by piece(), with the tables of res/config or small ones put in their place. The
 * Wardrobe tests play the server: they receive messages, sometimes tap a button, and then look at
 * what the manager answers, what is on the screen or which requests were sent. Bag messages have
 * to come first, since the manager judges by what it holds.
 */
#include "kite/manager/equip/commander_equip_manager.h"

#include "commander/commander_client.h"
#include "kite/data/resources.h"
#include "kite/event/chat/share.h"
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/message/bag/bag.h"
#include "kite/module/equip_module/piece_share.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/equip_module/suit_view.h"
#include "kite/rule/equip/equipment.h"

namespace kite {
namespace {

// Pieces of res/config: loose ones from level 30 on, the suits from 30 and 45 on.
constexpr std::int32_t looseCap = 25000001, marshalCap = 25000101, admiralCap = 25000201;
constexpr std::int32_t ruby = 24000150, fineRuby = 24000152, saphir = 24000151;

// Stars are kept in level and upgrades in diy; the tests put the refinement into the first entry
// of extList1. Of the four holes two are open and empty, two still closed.
ItemData piece(std::int32_t pos, std::int32_t item, std::int32_t stars = 0, std::int32_t diy = 0) {
  return {.pos = pos,
          .itemId = item,
          .count = 1,
          .level = stars,
          .diy = diy,
          .extList2 = {Empty, Empty, Closed, Closed}};
}

// Adds up every entry of the property, so one that is missing counts as 0.
std::int64_t valueOf(const std::vector<ItemCount>& bonuses, std::int32_t property) {
  std::int64_t sum = 0;
  for (const auto& [id, value] : bonuses) sum += id == property ? value : 0;
  return sum;
}

// Each star adds 0.8 of the base value and each upgrade 0.018, and the result is cut to a whole
// number. The last case starts from the raised 180: 180 * (1 + 4.8 + 0.9) = 1206.
TEST(Equipment, GrowsByStarsAndUpgradesInWholeNumbers) {
  constexpr std::int32_t attack = 136;  // the marshal's cap gives 120, once raised 180
  struct {
    std::int32_t stars, upgrades, raised;
    std::int64_t value;
  } cases[] = {{0, 0, 0, 120},
               {1, 0, 0, 216},
               {2, 1, 0, 314},  // 120 * (1 + 1.6 + 0.018) = 314.16
               {6, 50, 5, 1206}};
  for (const auto& [stars, upgrades, raised, value] : cases) {
    auto cap = piece(1, marshalCap, stars, upgrades);
    cap.extList1 = {raised};
    EXPECT_EQ(valueOf(pieceBonuses(cap), attack), value) << stars << " stars, +" << upgrades;
  }
}

// The upgrade values are parts of 10000, and the first column applies although the first piece is
// refined: 1000 * (1 + 1.6 + 0.05) = 2650. The second piece gives 50 * 1.15 = 57.5, which becomes
// 58.
TEST(Equipment, RoundsHalvesUpAtTheRateOfItsFirstQuality) {
  replaceConfig("EquipTableCfg", "{[1] = {pinzhi = 1, shuxing0 = {{136, 1000}, {135, 50}}}}");
  replaceConfig("EquipQianghuaCfg", "{[1] = {value = {500, 9}}, [2] = {value = {1500, 9}}}");
  EXPECT_EQ(valueOf(pieceBonuses({.itemId = 1, .level = 2, .diy = 1, .extList1 = {2}}), 136), 2650);
  EXPECT_EQ(valueOf(pieceBonuses({.itemId = 1, .diy = 2}), 135), 58);
  // Brings the real tables back, which the other tests rely on.
  useResources("res");
}

// The sixth piece has three stars and the others six. The star bonus of the suit goes by what all
// pieces reach, so the one for three stars counts and the one for six does not. What the sixth
// piece gives by itself is taken off for hit, to leave only the bonus.
TEST(Equipment, SuitsGiveMoreTheMoreOfThemIsWorn) {
  constexpr std::int32_t critical = 65, hit = 61, dodge = 63;
  Worn worn;
  for (std::int32_t part = 1; part <= 5; ++part) worn[part] = piece(part, marshalCap + part - 1, 6);
  const auto five = equipmentBonuses(worn, {});
  worn[6] = piece(6, marshalCap + 5, 3);
  const auto six = equipmentBonuses(worn, {});
  EXPECT_EQ(valueOf(six, critical) - valueOf(five, critical), 100) << "the bonus for all six";
  EXPECT_EQ(valueOf(six, hit) - valueOf(pieceBonuses(worn[6]), hit), 100) << "three stars on each";
  EXPECT_EQ(valueOf(six, dodge), valueOf(five, dodge)) << "but not six";
}

TEST(Equipment, GivesBackAShareOfWhatWasPaid) {
  constexpr std::int32_t gold = 20000001, alloy = 24000203;
  using Items = std::vector<std::pair<std::int32_t, std::int64_t>>;
  // The third hole is closed on a new piece, so one that is open has been paid for. Its 100 gold
  // come back in full: with the 150 for the untouched piece that makes 250. Two upgrades return
  // 0.8 and 1.6 alloy, rounded to 1 and 2. The lists are compared in order, and a stone is no
  // piece and returns nothing.
  auto withStones = piece(10, marshalCap, 1);
  withStones.extList2 = {ruby, Empty, ruby, Closed};
  auto withSocket = piece(10, marshalCap);
  withSocket.extList2 = {Empty, Empty, Empty, Closed};
  const std::pair<ItemData, Items> cases[] = {
      {piece(10, marshalCap), {{gold, 150}, {alloy, 6}}},  // half its price, and its yield
      {piece(10, marshalCap, 0, 2), {{alloy, 3}}},         // 0.8 and 1.6, each rounded
      {withStones, {{gold, 100}, {ruby, 2}, {alloy, 6}}},  // the third hole in full
      {withSocket, {{gold, 250}, {alloy, 6}}},
      {piece(10, ruby), {}}};
  for (const auto& [from, expected] : cases) {
    Items items;
    for (const auto& [id, count] : returnsOf(from)) items.emplace_back(id, count);
    EXPECT_EQ(items, expected) << describe(from);
  }
}

TEST(Equipment, OfOthersIsCutToWhatTheTablesAllow) {
  // Uses one number for stars, upgrades and refinement, so that a single call drives all three to
  // a limit.
  const auto told = [](std::int32_t item, std::int32_t number, std::vector<std::int32_t> holes) {
    return ItemData{1, item, 1, 0, number, number, {number}, std::move(holes)};
  };
  // The largest number is cut to 6 stars, 50 upgrades and refinement 5. Of five holes four remain:
  // the ruby in the second does not fit there, and 7 and -1 are no stones, so these become empty.
  // Numbers below zero become 0, and missing holes are filled up. The loose cap stops at 3 stars
  // but may keep its 6 upgrades.
  const std::pair<ItemData, ItemData> cases[] = {
      {told(marshalCap, INT32_MAX, {ruby, ruby, 7, -1, ruby}),
       {1, marshalCap, 1, 0, 6, 50, {5}, {ruby, Empty, Empty, Empty}}},
      {told(marshalCap, -3, {}), {1, marshalCap, 1, 0, 0, 0, {}, {0, 0, 0, 0}}},
      {told(looseCap, 6, {}), {1, looseCap, 1, 0, 3, 6, {}, {0, 0, 0, 0}}}};
  for (const auto& [from, expected] : cases)
    EXPECT_EQ(describe(checkedPiece(from).value()), describe(expected));
  EXPECT_FALSE(checkedPiece(told(ruby, 1, {})));
  // Only the first stays: the second is a cap in another place, and the third has an item number
  // that is no piece.
  EXPECT_EQ(checkedWorn({piece(1, marshalCap), piece(2, marshalCap), piece(3, 9)}).size(), 1)
      << "a cap is worn on the head only";
}

// At level 40 the marshal's cap can be worn, but the admiral's, from 45 on, cannot.
struct Wardrobe : CommanderClient {
  CommanderEquipManager& manager = the<CommanderEquipManager>();
  Wardrobe() { setLevel(40); }
  void hold(std::vector<ItemData> pieces) { receive(CmderEquipBagNotify{std::move(pieces)}); }
};

TEST_F(Wardrobe, KeepsEachPlaceOnceWhenPiecesChange) {
  hold({piece(1, marshalCap), piece(10, looseCap)});
  // The same two places with their pieces swapped: the new entries must replace the old ones, not
  // join them. Place 1 is worn and place 10 is in the bag, so the bag now holds the better cap.
  hold({piece(1, looseCap), piece(10, marshalCap)});
  const auto bag = manager.getBagEquipInfo(CommanderEquipManager::Kind::All, 1);
  ASSERT_EQ(bag.size(), 1);
  EXPECT_EQ(bag[0].itemId, marshalCap);
  EXPECT_TRUE(manager.isBetterEquipOfAllPart());
  // Names only place 10; the loose cap worn at place 1 has to stay known for the comparison.
  hold({piece(10, looseCap)});
  EXPECT_FALSE(manager.isBetterEquipOfAllPart()) << "an equal piece is none";
}

TEST_F(Wardrobe, ListsTheBestFirstAndWhatCannotBeWornLast) {
  // The marshal's cap comes first, then the loose cap with two stars before the one without. The
  // admiral's cap is last, whatever its value, because level 40 is too low for it.
  hold({piece(10, looseCap), piece(11, admiralCap), piece(12, looseCap, 2), piece(13, marshalCap)});
  std::vector<std::int32_t> places;
  for (const auto& entry : manager.getBagEquipInfo(CommanderEquipManager::Kind::All, 1))
    places.push_back(entry.pos);
  EXPECT_EQ(places, (std::vector<std::int32_t>{13, 12, 10, 11}));
}

TEST_F(Wardrobe, ShowsTheLoadoutInUseByItsNameOrNumber) {
  receive(CmderEquipFormationUseRsp{2});
  EXPECT_EQ(manager.getCurFananName(), "Loadout 2");
  receive(CmderEquipFormationListRsp{{{2, ""}}, ""});
  EXPECT_EQ(manager.getCurFananName(), "Loadout 2");
  // Each rename makes the manager ask for the list again, hence two requests.
  for (const int id : {1, 2}) receive(CmderEquipFormationRenameRsp{id, "Parade"});
  EXPECT_EQ(sent<CmderEquipFormationListReq>().size(), 2);
  // Both loadouts now have the same name, so renaming the first shows that the one in use is told
  // by its number, which is still 2.
  receive(CmderEquipFormationListRsp{{{1, "Parade"}, {2, "Parade"}}, "Parade"});
  receive(CmderEquipFormationRenameRsp{1, "Siege"});
  EXPECT_EQ(manager.getCurFananName(), "Parade");
}

TEST_F(Wardrobe, DecomposesOnlyThePieceThatWasShown) {
  const auto shown = piece(10, marshalCap, 2);
  // The same place first holds another item and then the same item without its stars. Either must
  // stop the request, or the player would lose a piece that was not the one shown.
  for (const auto& meanwhile : {piece(10, looseCap, 2), piece(10, marshalCap)}) {
    hold({meanwhile});
    manager.reqCmderEquipDecomposeReq(shown);
  }
  EXPECT_TRUE(sent<CmderEquipDecomposeReq>().empty());
  hold({shown});
  manager.reqCmderEquipDecomposeReq(shown);
  EXPECT_EQ(sent<CmderEquipDecomposeReq>().size(), 1);
}

TEST_F(Wardrobe, ShowsASharedPieceCheckedAndWithoutButtons) {
  // An item number that is no piece must not open the window at all. The piece after it has
  // impossible numbers and is shown with the highest upgrade, 50.
  open(CommanderSuitEquipShareMod{piece(10, 4711), 1});
  EXPECT_FALSE(isOpen<CommanderSuitEquipShareMod>());
  open(CommanderSuitEquipShareMod{piece(10, marshalCap, INT32_MAX, INT32_MAX), 1});
  EXPECT_TRUE(showing("+50"));
  EXPECT_FALSE(showing("Equip"));
}

TEST_F(Wardrobe, ColorsSuitBonusesByWhatIsWornAndRaised) {
  const struct {
    int worn, raised;
    SuitValues values;
    std::vector<Color> colors;  // for 2, 4 and 6 pieces
    // COLOR_7 marks a bonus that is not reached, COLOR_2 one that is worn and COLOR_5 one that
    // enough refined pieces raise. Raised counts refined pieces only, so four worn with two
    // refined leave the second line unreached. AsWorn shows the raised value just where it
    // applies: with one refined piece the first line stays at 2%.
    std::string first;
  } cases[] = {{0, 0, SuitValues::Plain, {COLOR_7, COLOR_7, COLOR_7}, "2 pieces: Attack +2%"},
               {3, 0, SuitValues::Plain, {COLOR_2, COLOR_7, COLOR_7}, "2 pieces: Attack +2%"},
               {4, 2, SuitValues::Plain, {COLOR_5, COLOR_2, COLOR_7}, "2 pieces: Attack +2%"},
               {4, 2, SuitValues::Raised, {COLOR_5, COLOR_7, COLOR_7}, "2 pieces: Attack +3%"},
               {4, 2, SuitValues::AsWorn, {COLOR_5, COLOR_2, COLOR_7}, "2 pieces: Attack +3%"},
               {4, 1, SuitValues::AsWorn, {COLOR_2, COLOR_2, COLOR_7}, "2 pieces: Attack +2%"}};
  for (const auto& [count, raised, values, colors, first] : cases) {
    Worn worn;
    for (std::int32_t part = 1; part <= count; ++part)
      (worn[part] = piece(part, marshalCap + part - 1)).extList1 = {part <= raised ? 5 : 0};
    const auto lines = suitBonusLines(*config<TaozhuangCfg>().find(1), worn, values);
    EXPECT_TRUE(std::ranges::equal(lines, colors, {}, &SuitLine::color))
        << count << " worn, " << raised << " raised";
    EXPECT_EQ(lines.at(0).text, first);
  }
}

TEST_F(Wardrobe, SharesAPieceInTheFormOfItsEdition) {
  std::string message;
  Disposable chat;
  the<EventManager>().addEventListener<EventName::SHARE>(
      chat, [&](auto& share) { message = share.message; }, MAX_LEVEL);
  // Only the ending is compared. A loose piece is described by itself, while one of a suit also
  // brings the worn pieces along, here the loose cap with number 25000001.
  const struct {
    const char* edition;
    std::int32_t item;
    std::string ending;
  } cases[] = {{"domestic", looseCap, "<E>100#25000001#Officer's Cap#2#3#7</E>"},
               {"english", looseCap, "|25000001|2|7"},
               {"domestic", marshalCap, "Marshal's Cap#2#4#7#25000001#1#1#0#10000#12#1#1#0#0</E>"},
               {"english", marshalCap, "|25000101|2|7|#25000001#1#1#0|4|#10000#12#1#1#0#0"}};
  for (const auto& [edition, item, ending] : cases) {
    useEdition(edition);
    pieceShare(piece(12, item, 2, 7), {{1, piece(1, looseCap, 1)}}).send(ShareTo::WorldChat);
    EXPECT_TRUE(message.ends_with(ending)) << message;
  }
}

TEST_F(Wardrobe, RefinesOnlyAPieceThatIsReadyAndPaidFor) {
  // One condition fails at a time: an upgrade too few, a core too few, and a piece already refined
  // to 5. Only the last case has everything and sends a request.
  const struct {
    std::int32_t upgrades, raised, cores;
    std::size_t requests;
  } cases[] = {{49, 0, 5, 0}, {50, 0, 4, 0}, {50, 5, 5, 0}, {50, 0, 5, 1}};
  for (const auto& [upgrades, raised, cores, requests] : cases) {
    auto cap = piece(10, marshalCap, 6, upgrades);
    cap.extList1 = {raised};
    hold({cap});
    receive(BagChangeNotify{.baseBagList = {{.pos = 1, .itemId = 24000204, .count = cores}}});
    // The loop does not close this window itself, so each round asks to open it again with its own
    // piece.
    open(CommanderEquipUpQualityMod{cap}, Reopen::Yes);
    play(0.5);
    EXPECT_EQ(showing("Requires 6 stars and upgrade level 50") != nullptr, upgrades < 50);
    // With 49 upgrades the requirement is shown instead, and nothing is tapped.
    if (upgrades == 50) tap(raised ? "Refined" : "Refine");
    EXPECT_EQ(sent<CmderEquipUpQualityReq>().size(), requests) << describe(cap) << cores;
    the<ModuleManager>().close("HelperMod");
  }
}

TEST_F(Wardrobe, AnnouncesTheMultiplierOfTheNextLotteryPrize) {
  // Multipliers add up until a real prize uses them: 2 and then 5 more make 7. The ruby takes that
  // away, so the next one starts again at 5.
  const std::pair<std::int32_t, const char*> draws[] = {
      {doublePrize, "Your next prize is multiplied by 2!"},
      {fivefoldPrize, "Your next prize is multiplied by 7!"},
      {ruby, "You received"},
      {fivefoldPrize, "Your next prize is multiplied by 5!"}};
  for (const auto& [item, text] : draws) {
    receive(CmderEquipLotteryDrawRsp{{.itemId = item, .count = 1}});
    play(0.5);
    EXPECT_TRUE(showing(text)) << text;
    play(4);
  }
}

TEST_F(Wardrobe, MovesStonesOnlyWhenThePlayerSaysSo) {
  auto worn = piece(1, marshalCap);
  worn.extList2[0] = ruby;
  receive(CmderEquipBagNotify{{worn, piece(10, marshalCap)}});
  // The bag is not changed between the rounds, so the worn cap still has its ruby and the question
  // has to come up again. The answer decides the last number of the request.
  for (const auto& [answer, autoTrans] :
       {std::pair{"equip_move_stones", 1}, {"equip_leave_stones", 0}}) {
    putOnOrOff(piece(10, marshalCap));
    play(0.5);
    tap(getLang(answer));
    EXPECT_EQ(describe(sent<CmderEquipOnOffReq>()),
              describe(std::vector{CmderEquipOnOffReq{10, 1, autoTrans}}));
    receive(CmderEquipOnOffRsp{});
  }
}

TEST_F(Wardrobe, TellsWhereAStoneCouldBeSet) {
  auto cap = piece(1, marshalCap);
  cap.extList2 = {Empty, Empty, Closed, saphir};
  // set is what the hole contains before. An empty hole takes a stone of the right kind, and a
  // ruby does not fit the second. A filled one takes only a finer stone, not an equal or a lesser
  // one.
  const struct {
    std::int32_t stone, hole, set;
    bool can;
  } cases[] = {{ruby, 1, Empty, true}, {ruby, 2, Empty, false},   {ruby, 1, Closed, false},
               {ruby, 1, ruby, false}, {fineRuby, 1, ruby, true}, {ruby, 1, fineRuby, false}};
  for (const auto& [stone, hole, set, can] : cases) {
    receive(BagChangeNotify{.baseBagList = {{.pos = 1, .itemId = stone, .count = 1}}});
    // Holes count from 1. The change stays for the next round, so hole 1 is still empty when hole
    // 2 is asked about, and the answer must not come from there.
    cap.extList2[std::size_t(hole) - 1] = set;
    EXPECT_EQ(manager.isCanMosaic(cap, hole), can) << stone << " over " << set << " in " << hole;
  }
}

}  // namespace
}  // namespace kite
