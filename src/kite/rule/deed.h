#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// What players do, as far as tasks, achievements, activities and races count it. A deed is known by
// its name, in code, in tables and in the saved game. A feature adds its own to this namespace in a
// header of its own, as it does with refusal codes.
namespace kite {

using DeedName = std::string_view;

// The comment beside a deed says what its subject is, if it has one.
namespace Deed {

constexpr DeedName Login = "Login";
constexpr DeedName LoginDay = "LoginDay";      // once on each day on which the player is there
constexpr DeedName Verified = "Verified";      // has bound the account or given a real name
constexpr DeedName Gained = "Gained";          // item, resource or unit
constexpr DeedName Spent = "Spent";            // item, resource or unit; also gold and energy
constexpr DeedName ItemUsed = "ItemUsed";      // item
constexpr DeedName Recharged = "Recharged";    // counts the gold that was bought
constexpr DeedName Paid = "Paid";              // counts cents; the price of the purchase
constexpr DeedName Purchased = "Purchased";    // counts purchases; their price
constexpr DeedName MallBought = "MallBought";  // item
constexpr DeedName EnergyBought = "EnergyBought";
constexpr DeedName TaskDone = "TaskDone";  // kind of task
constexpr DeedName Drew = "Drew";          // activity
constexpr DeedName QuizAnswered = "QuizAnswered";

constexpr DeedName OrderBegun = "OrderBegun";              // TimerKind
constexpr DeedName OrderDone = "OrderDone";                // TimerKind
constexpr DeedName SpedUp = "SpedUp";                      // counts seconds; TimerKind
constexpr DeedName BuildingUpgraded = "BuildingUpgraded";  // type of building
constexpr DeedName Researched = "Researched";              // technology
constexpr DeedName UnitsProduced = "UnitsProduced";        // unit
constexpr DeedName UnitsRefitted = "UnitsRefitted";        // unit; also remodeled and reformed ones
constexpr DeedName GoodsMade = "GoodsMade";                // item
constexpr DeedName PartStrengthened = "PartStrengthened";  // tries, also those that fail
constexpr DeedName PartModified = "PartModified";
constexpr DeedName PartRecast = "PartRecast";
constexpr DeedName CardMounted = "CardMounted";
constexpr DeedName CardUpgraded = "CardUpgraded";
constexpr DeedName ArmyTechRaised = "ArmyTechRaised";  // skill
constexpr DeedName UnitsRepaired = "UnitsRepaired";    // unit
constexpr DeedName AmmoProduced = "AmmoProduced";      // ammunition

constexpr DeedName OfficerRecruited = "OfficerRecruited";  // officer, here and below
constexpr DeedName OfficerUpgraded = "OfficerUpgraded";
constexpr DeedName OfficerPromoted = "OfficerPromoted";
constexpr DeedName OfficerSkillRaised = "OfficerSkillRaised";
constexpr DeedName OfficerAppointed = "OfficerAppointed";
constexpr DeedName OfficerDrawn = "OfficerDrawn";
constexpr DeedName TacticRaised = "TacticRaised";
constexpr DeedName AdjutantDrawn = "AdjutantDrawn";        // no subject
constexpr DeedName AdjutantComposed = "AdjutantComposed";  // quality of those used up
constexpr DeedName AdjutantUpgraded = "AdjutantUpgraded";  // adjutant
constexpr DeedName SkillRaised = "SkillRaised";            // the commander's skill
constexpr DeedName ChipSet = "ChipSet";                    // skill
constexpr DeedName CommandRaised = "CommandRaised";
constexpr DeedName TalentRaised = "TalentRaised";  // talent
constexpr DeedName EquipmentWorn = "EquipmentWorn";
constexpr DeedName EquipmentStrengthened = "EquipmentStrengthened";
constexpr DeedName EquipmentUpgraded = "EquipmentUpgraded";  // tries, also those that fail
constexpr DeedName ShipBought = "ShipBought";                // carrier
constexpr DeedName ShipRefitted = "ShipRefitted";
constexpr DeedName WarshipBuilt = "WarshipBuilt";  // warship
constexpr DeedName FormationSaved = "FormationSaved";
constexpr DeedName DefenceSet = "DefenceSet";

// A battle is counted once as Fought or DuelFought, and once more under the name of its mode. So
// all victories together are Won and DuelWon.
constexpr DeedName Fought = "Fought";              // FightType; against the game's own troops
constexpr DeedName Won = "Won";                    // FightType
constexpr DeedName BattleFought = "BattleFought";  // chapter of the campaign
constexpr DeedName BattleWon = "BattleWon";        // battle of the campaign
constexpr DeedName DuelFought = "DuelFought";  // what the duel was for; against troops of others
constexpr DeedName DuelWon = "DuelWon";
constexpr DeedName UnitsDestroyed = "UnitsDestroyed";  // of enemies
constexpr DeedName MeritEarned = "MeritEarned";
constexpr DeedName ArenaFought = "ArenaFought";
constexpr DeedName ArenaWon = "ArenaWon";

constexpr DeedName Marched = "Marched";  // kind of march
constexpr DeedName Scouted = "Scouted";
constexpr DeedName Gathered = "Gathered";            // resource
constexpr DeedName Looted = "Looted";                // resource
constexpr DeedName MonsterBeaten = "MonsterBeaten";  // its level
constexpr DeedName BaseAttacked = "BaseAttacked";
constexpr DeedName BaseBeaten = "BaseBeaten";

constexpr DeedName CorpsJoined = "CorpsJoined";
constexpr DeedName CorpsDonated = "CorpsDonated";
constexpr DeedName CorpsHelped = "CorpsHelped";
constexpr DeedName CorpsShopBought = "CorpsShopBought";
constexpr DeedName Chatted = "Chatted";  // channel
constexpr DeedName FriendAdded = "FriendAdded";
constexpr DeedName GiftSent = "GiftSent";

// These are read from the player's state, and are the same for any span of days.
constexpr DeedName Level = "Level";
constexpr DeedName Power = "Power";
constexpr DeedName VipLevel = "VipLevel";
constexpr DeedName MilitaryRank = "MilitaryRank";
constexpr DeedName PrestigeLevel = "PrestigeLevel";
constexpr DeedName Prosperity = "Prosperity";
constexpr DeedName ProsperityLevel = "ProsperityLevel";
constexpr DeedName CommandLevel = "CommandLevel";
constexpr DeedName InCorps = "InCorps";
constexpr DeedName BuildingLevel = "BuildingLevel";    // the highest of a type of building
constexpr DeedName BuildingsOwned = "BuildingsOwned";  // type of building
constexpr DeedName MinesOwned = "MinesOwned";
constexpr DeedName UnitsOwned = "UnitsOwned";          // unit
constexpr DeedName OfficersOwned = "OfficersOwned";    // least quality
constexpr DeedName OfficerLevel = "OfficerLevel";      // of an officer, or the highest
constexpr DeedName SkillLevel = "SkillLevel";          // of a skill, or of all together
constexpr DeedName ShipLevel = "ShipLevel";            // the highest
constexpr DeedName Stars = "Stars";                    // chapter
constexpr DeedName ChaptersPassed = "ChaptersPassed";  // chapter

}  // namespace Deed

// What a goal counts. In a table: {"BuildingUpgraded", 3}; in code: measure(Deed::Spent, itemId).
struct Measure {
  std::string what;
  std::int32_t subject = 0;  // 0: any
};
inline Measure measure(DeedName what, std::int32_t subject = 0) {
  return {std::string(what), subject};
}

}  // namespace kite
