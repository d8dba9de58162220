/*
 * Draws two pages from what TowerManager holds: the list of floors with its banner and sweep
 * button, and the shop that takes the tower's tokens. Each page requests fresh data when it loads
 * and builds its rows from the manager's current state at a refresh. Taps lead to the formation
 * editor or send a sweep or purchase request. The shop page refreshes itself on the answers,
 * whereas the floor list registers for none and relies on its host.
 */
#include "kite/event/commander/commander.h"
#include "kite/event/troop/army.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/campaign/tower_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/campaign_module/tower_pages.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"
#include "kite/rule/campaign/fight.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;

constexpr std::int32_t tokens = GameDef::ITEM_ID_30000001;

TowerManager& tower() { return the<TowerManager>(); }
// Before the tower's info has arrived this gives a default record, so callers can read it without
// a test. Where the difference matters, getTowerInfo is tested directly.
ExpeditionInfoRsp floors() { return tower().getTowerInfo().value_or(ExpeditionInfoRsp{}); }

void challenge(std::int32_t floor) {
  open(ArmyMod{.enemyType = Tower, .battleId = floor}, Reopen::Yes);
}

// A floor is in one of three states: the next one has the button to fight, those below it a check
// mark, those above it a padlock. A floor without configuration gives an empty node.
NodeRef floorRow(std::int32_t floor) {
  const auto* cfg = TowerManager::getTowerCfg(floor);
  if (!cfg) return make<Node>();
  const auto [next, highest] = floors();
  auto prizes = cfg->reward;
  // First-time prizes are added only above the best floor ever reached. With a best of 9, floor 9
  // shows its usual reward and floor 10 shows both.
  if (floor > highest) prizes.insert(prizes.end(), cfg->first.begin(), cfg->first.end());

  NodeRef state;
  if (floor == next) {
    state = look::button(getLang("chapter_1070"), [floor] { challenge(floor); },
                         {.kind = look::ButtonKind::Red, .width = 136});
  } else {
    // Progress and best floor are separate. With floor 4 next and a best of 9, floor 3 is checked
    // and floor 5 has a padlock, though it lies below the best.
    const bool isCleared = floor < next;
    const auto color = isCleared ? COLOR_2 : look::palette::steel4;
    state = stack({.width = 136}, {make<Sprite>(look::icon(isCleared ? "check-mark" : "padlock", 36,
                                                           {look::shades(color), 1, 2}))});
  }
  const auto power = powerOf(armyOf(TowerManager::getTowerMonster(floor)));
  auto name =
      column({.gap = 4, .padding = {8, 0}, .across = Align::Start, .width = 140},
             {make<Label>(getLang("tower_floor", floor), look::titleText(24)),
              row({.gap = 4}, {brassIcon("power-lightning", 18),
                               make<Label>(formatNumber(double(power)), look::quietText())})});
  return look::listRow(
      {name,
       grow(row({.along = Align::Start},
                {rewards(prizes, {.side = 66, .gap = 6, .got = floor < next})})),
       state},
      floor == next ? look::picture::RowKind::New : look::picture::RowKind::Normal);
}

// The floors, the highest on top. The list follows the player upward.
class MissionTowerPanel final : public BasePage {
  void load() override {
    // Forgets the last position, so that opening the page again scrolls to the player's floor even
    // if it hasn't changed.
    _followed = 0;
    tower().reqExpeditionInfoReq();
    BasePage::load();
  }

  NodeRef initUI() override {
    auto shop = look::button(getLang("tower_shop"),
                             [] { open(CommanderEquipShopMod{expeditionShopTab}, Reopen::Yes); },
                             {.kind = look::ButtonKind::Blue,
                              .height = 62,
                              .width = 200,
                              .icon = "shopping-cart",
                              .textSize = 20});
    return grow(
        column({.across = Align::Fill},
               {_head, grow(_list), look::bottomBar({grow(balance({tokens})), shop, _sweep})}));
  }

  void doRefresh() override {
    const auto [next, highest] = floors();
    const auto top = TowerManager::getTowerMaxPass();
    _head->removeChildren();
    // The floor before the next one is the last that was cleared, so it stands for today's
    // progress.
    _head->add(banner(next - 1, highest, top));
    _sweep->setGrayLook(tower().checkTowerSweepTims() == 0);
    _sweep->setBadge(tower().checkTowerSweepTims());

    std::vector<std::int32_t> shown;
    // Runs from the top floor down to 1, and stays empty until the tower's info is there.
    for (auto floor = top; floor > 0 && tower().getTowerInfo(); --floor) shown.push_back(floor);
    _list->show(std::move(shown));
    // An empty list returns before the exchange, so the floor isn't marked as followed and the
    // first filled list still scrolls. After that only a change of floor scrolls, which leaves the
    // player's own scrolling alone at other refreshes.
    if (_list->count() == 0 || std::exchange(_followed, next) == next) return;
    constexpr int rowsAbove = 3;
    // The list is upside down, so a floor's index is the top floor minus its number. With 100
    // floors and floor 20 next, that is 80, and the list starts at 77 to leave three rows above.
    // Near the top, floor 99 would give -2 and is held at 0.
    const int first = std::clamp(top - next - rowsAbove, 0, _list->count() - 1);
    addCaller("scroll", [this, first] { _list->scrollTo({0, _list->top(first)}); }, 1, 0);
  }

  // The bar is filled to today's floor and marked ahead to the best one, both measured against the
  // top floor.
  static NodeRef banner(std::int32_t today, std::int32_t highest, std::int32_t top) {
    auto progress =
        look::bar({look::BarKind::Yellow, 300}, today, top, getLang("tower_today", today, top));
    progress->setAhead(highest, top);
    auto texts =
        column({.gap = 10, .across = Align::Start},
               {make<Label>(getLang("tower_title"), look::headlineText(30)),
                make<Label>(getLang("tower_best", highest), look::outlinedText(19)), progress});
    return showcase(3, {640, 190}, stack({}),
                    {row({.gap = 24}, {brassIcon("white-tower", 150), texts}),
                     column({.padding = 12, .along = Align::Start, .across = Align::End},
                            {helpButton("MissionTowerPanel:onClickTips", "tower_help")})});
  }

  // The button only looks gray when no sweep is left, so the count is tested here again and the
  // tap answered with a tip.
  static void sweep() {
    if (tower().checkTowerSweepTims() == 0) return showTip("error_22130");
    tower().reqExpeditionSweepReq();
  }

  std::int32_t _followed = 0;  // the floor that the list was last scrolled to
  const BoxRef _head = stack({});
  const Ref<look::Button> _sweep =
      look::button(getLang("chapter_1007"), sweep, {.height = 62, .width = 150});
  const Ref<List<std::int32_t>> _list =
      make<List<std::int32_t>>(ListStyle{.gap = 8, .padding = 14}, floorRow);
};

NodeRef goodsRow(const YZShopCfg& goods) {
  // A limit of 5 with 2 bought leaves 3. More purchases than the limit give 0, not a negative
  // number.
  const auto left = std::max(0, goods.limit - tower().getShopBuyTimes(goods.id));
  const bool isUnlocked = floors().maxIndex >= goods.tongguan_limit;
  const ItemCount price{tokens, goods.price};
  // Price and id are copied because the tap comes after this function has returned, when the
  // reference to the goods may no longer hold.
  const auto buy = [price, key = goods.id] {
    payFor(needsOf({price}), [=] { tower().reqExpeditionStoreBuyReq(key); });
  };
  auto button = look::button(getLang("install_exchange"), buy,
                             {.height = look::measure::largeButton, .width = 140, .textSize = 19});
  setPrice(*button, price);
  button->setGray(!isUnlocked || left == 0);
  auto row = itemRow(goods.item);
  // Locked goods name the floor they need instead of the number left.
  row.text = isUnlocked ? getLang("tower_goods_left", left, goods.limit)
                        : colored(getLang("tower_goods_locked", goods.tongguan_limit), COLOR_6);
  row.right = button;
  return infoRow(std::move(row));
}

// What expedition tokens buy; the goods that are unlocked come first.
class YuanZhengPanel final : public BasePage {
  void load() override {
    tower().reqExpeditionInfoReq();
    tower().reqExpeditionStoreInfoReq();
    BasePage::load();
  }

  void registerAll() override {
    refreshOn<ExpeditionInfoRsp, ExpeditionStoreInfoRsp, ExpeditionStoreBuyRsp>();
  }

  NodeRef initUI() override {
    auto head = row({.gap = 8, .padding = {14, 12, 14, 0}, .along = Align::Fill},
                    {make<Label>(itemThing(tokens).name, look::bodyText(20)), balance({tokens}),
                     helpButton("YuanZhengPanel:onClickTips", "yuanzhengshoptips")});
    return grow(column({.across = Align::Fill}, {head, grow(_list)}));
  }

  void doRefresh() override {
    std::vector<YZShopCfg> shown;
    // Two passes over the same table, each in the table's order: the first takes the goods already
    // unlocked, the second the rest. Goods whose item fails the level gate are in neither pass,
    // while those locked by floor are listed with a gray button.
    for (const bool unlocked : {true, false}) {
      for (const auto& goods : config<YZShopCfg>()) {
        if ((goods.tongguan_limit <= floors().maxIndex) == unlocked &&
            the<RoleManager>().checkLevelXianzhi(LevelGate::Item, goods.item.id).open)
          shown.push_back(goods);
      }
    }
    _list->show(std::move(shown));
  }

  const Ref<List<YZShopCfg>> _list =
      make<List<YZShopCfg>>(ListStyle{.gap = 8, .padding = 14}, goodsRow);
};

}  // namespace

std::unique_ptr<BasePage> missionTowerPanel() { return std::make_unique<MissionTowerPanel>(); }
std::unique_ptr<BasePage> expeditionShopPage() { return std::make_unique<YuanZhengPanel>(); }

}  // namespace kite
