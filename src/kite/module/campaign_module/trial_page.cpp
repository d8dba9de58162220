/*
 * Shows the current stage of the trial field, with its bosses, the details of the chosen one and
 * the stage's chest. Loading requests the stage, and the answer moves the choice to the boss now
 * due and rebuilds the page. Tapping a boss changes only the choice, held here; health, attempts
 * and chest status are read from TowerManager each time. A fight goes through the formation
 * editor, a claim through the reward popup.
 */
#include <algorithm>

#include "kite/event/troop/army.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/campaign/tower_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/campaign_module/tower_pages.h"
#include "kite/module/showcase.h"
#include "kite/rule/common.h"
#include "look/scenery/officer.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;

constexpr int hostileQuality = 6;
// Opening and closing the popup both go by this name, so they must use the same one.
constexpr auto rewardAlert = "TestFieldRewardAlert";

TowerManager& trial() { return the<TowerManager>(); }

// A beaten boss gets a text in place of a bar. Otherwise 67 and up is green, 34 to 66 yellow and 1
// to 33 red.
NodeRef healthOf(std::int32_t percent) {
  if (percent == 0) return make<Label>(getLang("chapter_1064"), look::outlinedText(19, COLOR_2));
  using enum look::BarKind;
  const auto kind = percent > 66 ? Green : percent > 33 ? Yellow : Red;
  return look::bar({kind, 150}, percent, 100,
                   getLang("chapter_1073") + formatText(" %d%%", percent));
}

NodeRef factLine(const std::string& name, const std::string& value, Color color) {
  return look::pill(
      {grow(make<Label>(name, look::quietText())), make<Label>(value, look::bodyText(18, color))},
      38);
}

// One stage of the trial field: its three bosses, and the chosen one in detail.
class TestFieldPanel final : public BasePage {
  void load() override {
    _selectedIndex = trial().getCurFightIndex();
    trial().reqTrialFieldInfoReq();
    BasePage::load();
  }

  void registerAll() override {
    // Each answer puts the choice back on the boss now due, even if the player has picked another
    // meanwhile.
    on<TrialFieldInfoRsp>([this] {
      _selectedIndex = trial().getCurFightIndex();
      refresh();
    });
    // Goes through onRewardClick again so that the sheet is built from the chest's status after
    // the draw.
    on<TriRewardDrawRsp>([this] {
      onRewardClick();
      trial().reqTrialFieldInfoReq();  // the page goes on to the next stage with its chest
    });
  }

  NodeRef initUI() override { return grow(_room); }

  void doRefresh() override {
    _room->removeChildren();
    const auto* stage = TowerManager::getSLCGuanQiaCfg(trial().getTestFielCurrIndex());
    const auto* boss = trial().getBoss(_selectedIndex);
    if (!stage || !boss) return _room->add(note(getLang("chapter_1066")));
    _room->add(row({showcase(hostileQuality, {640, 430}, stack({}), {arena(*stage)})}));
    _room->add(details(*stage, *boss));
  }

  NodeRef arena(const SLCGuanqiaCfg& stage) {
    Nodes heads;
    // Bosses count from 1, and the loop ends at the first index without one. It relies on getBoss
    // giving null past the last boss.
    for (std::int32_t index = 1; const auto* boss = trial().getBoss(index); ++index)
      heads.push_back(grow(head(index, *boss)));
    const auto status = trial().getTestFielStatusNum();
    // Any status besides claimable and claimed shows a locked chest, yet a tap opens the reward
    // sheet in every status.
    auto box = chestPicture(status == TrialBoxClaimable ? Chest::Waiting
                            : status == TrialBoxClaimed ? Chest::Claimed
                                                        : Chest::Locked,
                            72);
    box->setName("trialBox");
    onTap(*box, [this] { onRewardClick(); });
    auto title = make<Label>(getLang(stage.name), look::headlineText(28));
    return column({.gap = 8, .padding = 14, .along = Align::Start, .across = Align::Fill},
                  {row({stack({.width = 72}, {helpButton("TestFieldPanel:onInfoClick", "SLCtips")}),
                        grow(row({title})), box}),
                   row({.across = Align::Start}, std::move(heads))});
  }

  NodeRef head(std::int32_t index, const SLCBossCfg& boss) {
    constexpr int chosenQuality = 5;
    const auto percent = trial().getTestFielBossList(boss.id);
    const bool isChosen = index == _selectedIndex;
    auto face = make<Sprite>(look::officerPortrait(
        boss.touxiang, isChosen ? chosenQuality : hostileQuality, {156, 168}));
    // A health of 0 means beaten: the portrait turns gray and the cross is stamped over it.
    setGray(*face, percent == 0);
    auto stamp = make<Sprite>(look::icon("cross-mark", 110, {look::shades(COLOR_6), 2, 3}));
    stamp->setVisible(percent == 0);
    auto cell = column(
        {.gap = 8, .padding = {0, index == 2 ? 60.f : 0, 0, 0}},
        {stack({face, stamp}),
         make<Label>(getLang(boss.name), look::outlinedText(19, isChosen ? COLOR_5 : COLOR_1)),
         healthOf(percent)});
    cell->setName("boss" + std::to_string(index));
    const auto choose = [this, index] {
      // Tapping the boss already chosen rebuilds nothing.
      if (std::exchange(_selectedIndex, index) != index) refresh();
    };
    onTap(*cell, choose, {.limit = 20});
    return cell;
  }

  NodeRef details(const SLCGuanqiaCfg& stage, const SLCBossCfg& boss) {
    constexpr std::size_t mostRewards = 3;
    Nodes lines{look::sectionHead(getLang(boss.name)), richText(getLang(boss.wenan)),
                factLine(getLang("chapter_1067"), getLang(boss.bosstezheng), COLOR_5)};
    if (!stage.shuxingyaoqiu.empty()) {
      // Only the first required attribute is shown. Reaching the needed value exactly is enough
      // for the colour of a met requirement.
      const auto [id, needed] = stage.shuxingyaoqiu.front();
      const auto* property = RoleManager::getPropertyCfgById(id);
      lines.push_back(factLine(getLang("chapter_1068", property ? getLang(property->attrDes) : ""),
                               grouped(needed),
                               trial().trialAttribute(id) >= needed ? COLOR_2 : COLOR_6));
    }
    const auto attempts = trial().getTestFielTimesNum();
    const auto stands = [](std::int32_t id) { return trial().getTestFielBossList(id) != 0; };
    // The attempts are listed only while at least one boss of the stage still stands.
    if (std::ranges::any_of(stage.bosslist, stands))
      lines.push_back(factLine(getLang("chapter_1072"),
                               grouped(attempts) + "/" + grouped(commonCfg("SLCattacktime")),
                               attempts > 0 ? COLOR_2 : COLOR_6));
    auto prizes = boss.jiangli;
    // The minimum lets this only shorten the list: 5 prizes become 3, while 2 stay 2 and aren't
    // padded with empty ones.
    prizes.resize(std::min(prizes.size(), mostRewards));
    lines.push_back(look::sectionHead(getLang("chapter_1069")));
    lines.push_back(row({rewards(prizes)}));

    // Gives the key of the reason that bars the fight, or an empty text when nothing does. Index
    // and id are fixed at the refresh, but the trial's state is read at each call. The order
    // decides which reason shows: with boss 2 due and no attempts left, a beaten boss 1 still says
    // beaten, and boss 3 says its turn hasn't come.
    const auto whyNot = [index = _selectedIndex, id = boss.id] {
      return trial().getTestFielBossList(id) == 0 ? "chapter_1064"
             : index > trial().getCurFightIndex() ? "chapter_1065"
             : trial().getTestFielTimesNum() <= 0 ? "chapter_1076"
                                                  : "";
    };
    const bool isBeaten = trial().getTestFielBossList(boss.id) == 0;
    auto start = pressUnless(
        whyNot, wideButton(isBeaten ? "chapter_1064" : "chapter_1070", {}, look::ButtonKind::Red),
        [] {
          // Passes the stage and not the chosen boss; the formation view finds the boss by the
          // current fight index.
          open(ArmyMod{.enemyType = Trial, .battleId = trial().getTestFielCurrIndex(), .rp = 0},
               Reopen::Yes);
        });
    start->setName("challenge");
    return showcasePage(std::move(lines), start);
  }

  // Lists the rewards stage by stage, whatever the chest's status. The claim button is gray unless
  // the chest is claimable, and a note is added while its condition is unmet.
  void onRewardClick() {
    Nodes groups;
    for (const auto& [stage, items] : trial().getTestFielRewardList()) {
      groups.push_back(look::sectionHead(getLang("chapter_1005", stage)));
      groups.push_back(row({rewards(items)}));
    }
    const auto status = trial().getTestFielStatusNum();
    auto claim = wideButton(
        status == TrialBoxClaimed ? "trial_claimed" : "team_getBtn",
        [] { trial().reqTriRewardDrawReq(); }, look::ButtonKind::Green);
    claim->setGray(status != TrialBoxClaimable);
    auto content =
        sheet({scrollBeyond(560, column({.gap = 12, .across = Align::Fill}, std::move(groups))),
               status == TrialBoxUnmet ? note(getLang("error_22133")) : nullptr, row({claim})});
    popup(*this, rewardAlert,
          look::dialog({getLang("chapter_1075"), 542, [] { closePopup(rewardAlert); }}, content),
          Close::ByButton);
  }

  // Starts at 1 because bosses have no index 0.
  std::int32_t _selectedIndex = 1;
  const BoxRef _room = column({.across = Align::Fill}, {});
};

}  // namespace

std::unique_ptr<BasePage> testFieldPanel() { return std::make_unique<TestFieldPanel>(); }

}  // namespace kite
