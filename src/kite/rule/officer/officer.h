#pragma once
#include <optional>

#include "kite/config/commander/skill.h"
#include "kite/config/officer/officer.h"
#include "kite/message/officer/officer.h"
#include "kite/rule/need.h"

// What officers are worth and what they take, from their tables. Client and server count with the
// same functions.
namespace kite {

// An officer as he is shown and counted: his row, and what has become of him. It is a value; ask
// for a new one after each message.
struct OfficerView {
  const JunguanCfg* cfg = nullptr;
  GeneralInfo info;
  bool recruit = false;  // he serves the player

  bool isLogistics() const { return cfg->leixing == 1; }
};

// None for an unknown id. Other players can forge links and shares, so the record is cut to what
// the tables allow.
std::optional<OfficerView> officerView(GeneralInfo info);
// As he is before anybody recruits him.
std::optional<OfficerView> newOfficer(std::int32_t id);
// The officer whom an item recruits when it is won; none for any other item.
const JunguanCfg* officerOfCard(std::int32_t itemId);

// The six properties, in the order in which they are shown.
struct OfficerProperty {
  std::int32_t propId;  // in ShuXingBiaoCfg
  std::int64_t base;    // his talent for it, with his tactics
  std::int64_t bonus;   // what it adds to his troops, in hundredths of a percent
  bool isOwn;           // he has some of it without tactics; only these count for his rating
};
std::vector<OfficerProperty> propertiesOf(const OfficerView& officer);
// {property, value in hundredths} that his talents for nuclear force add to his troops. They grow
// like attack and hit points, but are neither listed among his properties nor rated.
std::vector<ItemCount> nuclearForce(const OfficerView& officer);

std::int64_t capacityOf(const OfficerView& officer);  // units more in each place of a formation
std::int64_t tacticCapacityOf(const OfficerView& officer);  // what tactics add to that talent
std::int64_t prosperityOf(const OfficerView& officer);      // that he adds to the base
std::int64_t prosperityOfPost(const OfficerView& officer);  // and more while he has a post there
std::int64_t ratingOf(const OfficerView& officer);          // to compare officers; counts as power
std::int64_t exactRatingOf(const OfficerView& officer);     // in hundredths, for orders

bool isLearningTactic(const OfficerView& officer);  // in training, or waiting to be completed
bool hasTrainedTactic(const OfficerView& officer);  // it waits to be completed

// His skills with their positions. Those that he has not learned have level 0.
struct OfficerSkill {
  const SkillCfg* cfg;
  std::int32_t pos;  // 4: the strategic one
  std::int32_t lv;
  std::int32_t top;
};
std::vector<OfficerSkill> skillsOf(const OfficerView& officer);
std::int32_t getMaxSkillLevel(std::int32_t skillId);
void learn(GeneralInfo& officer, std::int32_t pos, std::int32_t lv);
// What the strategic skill gives of an effect: as learned, or at its highest level.
enum class Learned : std::uint8_t { Now, Top };
std::int64_t strategicEffect(const OfficerView& officer, std::int32_t effect,
                             Learned level = Learned::Now);

std::int64_t skillEffect(const OfficerView& officer, std::int32_t effect);  // of all his skills
// {property, value} that a logistics officer adds to all units, also without a post.
std::vector<ItemCount> logisticsBonuses(const OfficerView& officer);

// The talents that are compared before recruiting: each value, of at most 300.
constexpr std::int64_t highestTalent = 300;
// Their sum, which `talentsOf` of the recruiting window lists one by one.
std::int64_t aptitudeOf(const OfficerView& officer);

// Qualities up to this one are bought step by step; the last takes a breakthrough.
constexpr std::int32_t GENERAL_MAX_QUALITY = 6;

// Levels end where their table does; each breakthrough opens more, up to the highest of all.
std::int32_t levelCap(std::int32_t tuPoNum = 0);
std::int32_t highestOfficerLevel();
const JunguanTupoCfg* levelBreakthrough(std::int32_t number);  // from 1; none after the last
std::int32_t highestQuality(const OfficerView& officer);  // only combat officers reach the last
// The officer at another level, and in another quality.
OfficerView atLevel(OfficerView officer, std::int32_t lv);
OfficerView atQuality(OfficerView officer, std::int32_t qual);
std::int32_t skillLimit(std::int32_t qual);  // the highest level that any skill has in it

// The conditions for recruiting him, in the order in which they are shown, and then the price.
Needs recruitConditions(const JunguanCfg& officer);
// The price of reaching that level or quality.
Needs levelPrice(std::int32_t lv);
Needs qualityPrice(const JunguanCfg& officer, std::int32_t qual);
// The row of a skill's next level, or of its highest. Missing where the table has none.
const JinengShengjiCfg* nextSkillLevel(const OfficerSkill& skill);
Needs skillPrice(const OfficerSkill& skill);
// Only the two skill books are bought along with a level.
bool areSkillBooks(const Needs& needs);

// What the breakthrough to the last quality takes. `grade` is that of the promotion event, or 0.
struct BreakthroughTerms {
  std::int64_t medals, merit;
};
BreakthroughTerms breakthroughTerms(const OfficerView& officer, std::int32_t grade);

}  // namespace kite
