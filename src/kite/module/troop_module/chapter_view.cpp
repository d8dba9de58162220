/*
 * Shows the editor's surroundings before a campaign battle: the enemy above, the cost line and
 * gold repair box, and the buttons for sweep and attack. The view draws, while ChapterAttack,
 * which it loads and unloads along with itself, carries out the taps. showEnemy() builds the
 * enemy's side anew, and doRefresh() writes powers, counts and button states into what exists.
 * Events from the server end in doRefresh(), or close the editor when a shared enemy is gone. The
 * same class serves a player's own battles and those shared with the corps; isShared() separates
 * them.
 */
#include "kite/core/number.h"
#include "kite/event/corps/corps.h"
#include "kite/event/main/guide.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/corps/corps_chapter_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/chapter_attack.h"
#include "kite/module/troop_module/enemy_side.h"
#include "kite/module/troop_module/loss_text.h"
#include "kite/module/troop_module/side_page.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/check_box.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

using namespace engine;

// {battle, the guide that explains something before it}
constexpr KeyInt32 tutorials[] = {{1304, 1060}, {1306, 1070}, {1309, 1080}, {1508, 1110}};

// 1250 gives 12.5.
double percent(std::int32_t hundredths) { return hundredths / 100.0; }

std::string conditionText(const FoggyCondition& condition) {
  const auto* row = ChapterManager::getFoggyConditionCfg(condition.id);
  // Stands before the check for a row because its text doesn't come from one. Its two figures are
  // the condition's extra, taken as it is, and its value as a percentage.
  if (condition.id == FoggyCondition::QuickWithFewLosses)
    return getLang("chapter_1010", condition.extra, percent(condition.value));
  if (!row) return {};
  if (condition.id == FoggyCondition::Victory) return getLang(row->desc);
  // The other conditions are the row's text, a separator and the percentage, so a value of 8000
  // ends in "80%".
  return getLang(row->desc) + getLang("common_10022") +
         formatText(" %s%%", percent(condition.value));
}

// What a foggy battle asks for; nothing of others.
std::string checkPassDesc(const ZhanYiCfg& battle) {
  std::string all;
  for (const auto& condition : battle.condition)
    all += (all.empty() ? "" : "; ") + conditionText(condition);
  // With no conditions the text stays empty, and EnemySide then draws no note.
  return all.empty() ? all : getLang("chapter_1006", all);
}

void showRewards(std::int32_t battleId) {
  constexpr std::int32_t always = 10000;
  RewardSection certain{getLang("chapter_1079"), {}}, possible{getLang("chapter_1080"), {}};
  // Rates count in ten-thousandths: 10000 puts an item under the certain rewards, 2500 under the
  // possible ones.
  for (const auto& [id, count, rate] : the<ChapterManager>().getBattleRewards(battleId))
    (rate == always ? certain : possible).items.push_back({id, count});
  const auto* battle = ChapterManager::getBattleCfg(battleId);
  rewardSheet(battle ? getLang(battle->name_desc) : "", {certain, possible});
}

// The main battles of the story tell their experience on it.
NodeRef rewardButton(std::int32_t battleId) {
  const auto rewards = the<ChapterManager>().getBattleRewards(battleId);
  if (rewards.empty()) return nullptr;
  const bool isStory = ChapterManager::getChapterTypeByBattleId(battleId) == 1 &&
                       ChapterManager::getBattleCfg(battleId)->is_zhixian != 1;
  // Stays 0 for side battles and other chapter types, for which rewardsButton() makes a plain
  // round button without a figure.
  std::int64_t experience = 0;
  for (const auto& [id, count, rate] : rewards)
    if (isStory && id == GameDef::ITEM_EXPERIENCE) experience = count;
  return rewardsButton(experience, [battleId] { showRewards(battleId); });
}

// The editor before a battle of the campaign.
class ChapterView final : public ModeView {
 public:
  explicit ChapterView(ArmySettingPage& editor) : ModeView(editor), _attack(editor) {}

  void load() override {
    ModeView::load();
    _attack.load();
    askEnemyPower();
    // exchange() returns the old value, so the guides start on the first load and not when the
    // view is loaded again.
    if (!std::exchange(_hasBegun, true)) startGuides();
  }
  void unload() override {
    _attack.unload();
    ModeView::unload();
  }

 private:
  const ArmyMod& target() const { return _editor.loadData(); }
  const ZhanYiCfg* battle() const { return ChapterManager::getBattleCfg(target().battleId); }

  bool isShared() const { return target().enemyType == CorpsChapter; }
  std::vector<WeaponUnit> enemyUnits() const {
    if (!isShared()) return ChapterManager::getBattleMonster(target().battleId);
    // The enemy of a shared battle loses units between fights, so the manager's present line-up
    // goes first. The one the editor was opened with serves when the manager has none.
    const auto now = the<CorpsChapterManager>().getJtBattleInfo(target().battleId);
    return now ? now->unitList : target().unitList;
  }
  // Other members attack the same enemy meanwhile.
  void followEnemy(const CorpsCopy& enemy) {
    // While isCanFight() is false, a fight of the player's own is under way, and the editor is
    // neither redrawn nor closed beneath it.
    if (!isShared() || enemy.id != target().battleId || !the<FightManager>().isCanFight()) return;
    if (enemy.state != CorpsCopy::Alive) {
      showTip("error_22140");
      return closeModule<ArmyMod>();
    }
    // This replaces _enemy with one that shows no powers yet, so doRefresh() has to follow. It
    // writes the last known enemy power until the new answer arrives.
    showEnemy();
    askEnemyPower();
    doRefresh();
  }

  void registerAll() override {
    const auto redraw = [this] { doRefresh(); };
    on<TroopPowerRsp>(
        [this](auto& answer) {
          // askEnemyPower() asks under the battle's monster_id. Answers for anyone else, such as
          // the player's own troop, must not overwrite the enemy's figure.
          if (battle() && answer.roleId == battle()->monster_id) _enemyPower = answer.power;
        },
        redraw);
    on<ChapterCountRsp>(redraw);
    on<ChapterCountNotify>(redraw);
    on<EventName::UPDATE_CORPS_COUNTER>(redraw);
    on<CorpsCopyNotify>([this](auto& change) { followEnemy(change.corpscopy); });
    // Another member was quicker by a moment.
    on<ErrCodeNotify>([](auto& refusal) {
      if (refusal.code == Code::EnemyDestroyed) closeModule<ArmyMod>();
    });
    on<EventName::GUIDE_SHOW_WEAPON_LINE>([this](auto& wanted) { addGuideLine(wanted.kind); });
  }

  NodeRef initTop() override {
    _editor.getRoot().add(grow(_lines), 1);
    // Sets _enemy, which doRefresh() and addGuideLine() use without a check.
    showEnemy();
    return _top;
  }
  void showEnemy() {
    EnemyFacts facts{.name = ChapterManager::getBattleName(target().battleId),
                     .face = ChapterManager::enemyFace(target().chapterId),
                     .unitList = enemyUnits()};
    if (const auto* row = battle()) {
      const auto* enemy = ChapterManager::getGuaiWuCfg(row->monster_id);
      // The monster's name becomes a second line only where it differs from the battle's name, so
      // the same words don't stand there twice.
      if (enemy && getLang(enemy->name) != facts.name) facts.where = getLang(enemy->name);
      facts.note = checkPassDesc(*row);
    }
    auto restraint = look::helpButton([this] { _editor.openSide(restraintAlert(_editor)); });
    restraint->setPicture(look::picture::helpButton(signSide), look::picture::bleed);
    restraint->setName("restraint");
    _enemy =
        make<EnemySide>(facts, std::vector<NodeRef>{rewardButton(target().battleId), restraint});
    // Only the content of _top is exchanged. The editor was given _top itself by initTop() and
    // keeps it in place.
    _top->removeChildren();
    _top->add(_enemy);
  }

  NodeRef initNotes() override {
    // The box starts unticked to agree with the initial GoldRepair::No in ChapterAttack; change
    // both together.
    _goldRepairBox = look::checkBox(getLang("army_39"), false, [this](bool on) {
      _attack.setGoldRepair(on ? GoldRepair::Yes : GoldRepair::No);
    });
    const auto losses = lossText(target().rp);
    return row(
        {.along = Align::Fill, .height = 36},
        {_cost, _goldRepairBox, make<Label>(losses, look::fitted(losses, look::quietText(), 195))});
  }

  std::vector<NodeRef> initButtons() override {
    _sweep = barButton("chapter_1007", look::ButtonKind::Blue, "",
                       [this] { _attack.onSaoDangButton(); });
    _go = barButton("property_gongji", look::ButtonKind::Red, "crosshair",
                    [this] { _attack.onAttack(); });
    _go->setName("attack");
    return {grow(_sweep, 0.65f), _go};
  }

  void doRefresh() override {
    _enemy->showPower(_editor.getPower(), _enemyPower);
    const bool sweeps = _attack.checkSandangOpen();
    // run() tests the same condition again when the button is tapped and answers with a tip that
    // gives the reason.
    _sweep->setGrayLook(!sweeps);
    _sweep->setVisible(!isShared());
    _go->setGrayLook(!_editor.troop().canAttack());
    _goldRepairBox->setVisible(sweeps);

    // Only the number that is left changes colour: 3 of 10 has the 3 in COLOR_1, 0 of 10 has the 0
    // in COLOR_6.
    const auto stock = [](const char* textKey, std::int64_t left, std::int64_t most) {
      return getLang(textKey, colored(std::to_string(left), left > 0 ? COLOR_1 : COLOR_6, COLOR_7),
                     most);
    };
    // Attempts on a shared enemy come from the corps counter, not from the chapter's own counts,
    // so this case returns early.
    if (isShared()) {
      const auto& [left, all] = the<CorpsChapterManager>().getCorpsCopCounter();
      return _cost->setRich(stock("army_attempts", left, all));
    }
    // A null record means that the battle has no count of attempts; the line then shows the
    // player's energy instead.
    const auto* attempts = the<ChapterManager>().getChapterCountInfoByBattleId(target().battleId);
    _cost->setRich(attempts ? stock("army_attempts", attempts->curCount, attempts->totalCount)
                            : stock("army_energy", role().nengLiang, role().nengLiangMax));
  }

  void askEnemyPower() const {
    const auto units = enemyUnits();
    const auto* row = battle();
    // Without a living unit nothing is asked, and _enemyPower keeps its last value, which is
    // unknownPower at first.
    if (row && std::ranges::any_of(units, [](auto& unit) { return unit.amount > 0; }))
      the<FightManager>().reqFightPower(row->monster_id, units);
  }

  void startGuides() {
    if (battle() && battle()->zhanli_yindao == 1) _editor.highlightMaxBtn();
    for (const auto& [battleId, guide] : tutorials) {
      const auto* step = GuideManager::getStepCfg(guide, 1);
      // Battle 1304 starts guide 1060 only if the troop holds units of the kind that the guide's
      // first step names. Otherwise there would be no cell to draw its lines from.
      if (battleId == target().battleId && step && firstOf(step->reach) &&
          !the<sdk::SDKManager>().isIosReviewServer())
        dispatchEvent(EventName::ADD_GUIDE{.id = guide, .checkComplete = true});
    }
  }

  // The first place that has such units.
  std::optional<std::int32_t> firstOf(std::int32_t kind) const {
    // Goes by the order of the list and returns the unit's place, not its position in the list.
    // Ids without a weapon row are passed over.
    for (const auto& unit : _editor.troop().getTroopInfo().unitList) {
      const auto* weapon = ArmoryManager::getWeaponCfgById(unit.id);
      if (weapon && weapon->leixing == kind) return unit.index;
    }
    return {};
  }
  // Without such units the guide has nothing to show.
  void addGuideLine(std::int32_t kind) {
    // Lines of an earlier step go first, so that they also vanish when no unit of the new kind is
    // found.
    _lines->removeChildren();
    constexpr std::int32_t firstFile = 1;  // the lesson is the same wherever the units stand
    const auto place = firstOf(kind);
    if (!place) return dispatchEvent(EventName::CLEAR_GUIDE{});
    // The lines start at the cell where the units really stand, but their targets are those of
    // file 1. Units in place 3 are thus drawn from place 3 with the targets of file 1.
    _enemy->showReach(*_lines, _editor.getSlotCell(*place),
                      reachOf(kind, firstFile, {1, 2, 3, 4, 5, 6}));
  }

  // Listens to events by itself, so load() and unload() above must pass each call on to it.
  ChapterAttack _attack;
  std::int64_t _enemyPower = unknownPower;
  bool _hasBegun = false;
  const BoxRef _top = stack({.along = Align::Fill, .across = Align::Fill}, {});
  Ref<EnemySide> _enemy;
  const NodeRef _lines = make<Node>();  // above the whole editor
  Ref<look::Button> _sweep, _go;
  Ref<look::CheckBox> _goldRepairBox;
  const Ref<Label> _cost = make<Label>("", look::bodyText(look::type::body, COLOR_7));
};
// Both rows open the same view; the enemy type in the editor's data decides later how it behaves.
const FormationModeRow corpsChapterMode{{.enemyType = CorpsChapter, .view = makeView<ChapterView>}};
const FormationModeRow chapterMode{{.enemyType = ChapterBattle, .view = makeView<ChapterView>}};

}  // namespace
}  // namespace kite
