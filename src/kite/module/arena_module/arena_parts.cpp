/*
 * Supplies the building blocks that the contest windows share: banner, pills, shop rows, the step
 * from a battle result to the battle window, and a page around the troop editor. The widget
 * functions keep no state and build new nodes from their arguments. StoredTroopPage does keep
 * state: it holds an editor and passes load, refresh and unload on to it.
 */
#include "kite/module/arena_module/arena_parts.h"

#include "kite/event/arena/fair_play.h"
#include "kite/event/campaign/fight.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/module/page_banner.h"
#include "kite/module/showcase.h"
#include "kite/module/troop_module/army_setting_page.h"

namespace kite {

using namespace engine;

namespace {

class StoredTroopPage final : public BasePage {
 public:
  explicit StoredTroopPage(StoredTroopTab tab) : _tab(std::move(tab)) {}

  // The editor is a page of its own inside the room, so it has to be unloaded here, before the
  // page that holds it.
  void unload() override {
    if (_editor) _editor->unload();
    BasePage::unload();
  }

 private:
  NodeRef initUI() override { return grow(_room); }
  // Does nothing until the troop has arrived; then the editor is built once, loaded, and refreshed
  // from then on. After an unload the same editor is loaded again. With sharesEditor it reloads
  // first, since another tab may have changed what it edits.
  void doRefresh() override {
    if (!_editor && _tab.hasArrived()) {
      _editor = std::make_unique<ArmySettingPage>(_tab.mode, ArmyMod{_tab.mode.enemyType});
      _editor->setContainer(_room);
    }
    if (!_editor) return;
    if (_editor->isLoaded()) return _editor->refresh();
    if (_tab.sharesEditor) _editor->reload();
    _editor->load();
  }

  const StoredTroopTab _tab;
  const BoxRef _room = stack({});
  std::unique_ptr<ArmySettingPage> _editor;
};

}  // namespace

NodeRef footButton(const std::string& icon, const std::string& textKey,
                   std::function<void()> pressed, int badge) {
  auto button = look::roundButton(icon, std::move(pressed), look::ButtonKind::Blue, 56);
  button->setBadge(badge);
  return stack({.width = 92}, {captionedButton(button, getLang(textKey))});
}

NodeRef contestBanner(const char* recipe, const std::string& title, Nodes below, NodeRef help) {
  return pageBanner(recipe, {title, "", std::move(below)}, std::move(help));
}

NodeRef figurePill(const std::string& icon, const std::string& text) {
  return look::pill({brassIcon(icon, 24), richText(text, look::bodyText(17))}, 40);
}

NodeRef triesLine(const char* textKey, std::int32_t left, std::int32_t granted,
                  std::function<void()> buy) {
  const auto count = colored(std::to_string(left), left > 0 ? COLOR_2 : COLOR_6);
  auto plus = look::button("+", std::move(buy),
                           {.kind = look::ButtonKind::Green, .height = 44, .width = 48});
  plus->setName("buyTries");
  return row(
      {.gap = 8},
      {look::pill({richText(getLang(textKey, count, granted), look::bodyText(20))}, 40), plus});
}

NodeRef shopHeader(ShopPoints points, const char* nameKey, const char* noteKey) {
  auto amount =
      look::pill({make<Label>(getLang(nameKey), look::quietText()), brassIcon(points.icon, 28),
                  make<Label>(grouped(points.owned), look::titleText(24))},
                 44);
  return row({.gap = 12, .padding = {14, 12, 14, 0}, .width = 640},
             {amount, space(), make<Label>(getLang(noteKey), look::quietText(16))});
}

// An unknown count shows no "(2/5)" and does not gray the button, because an empty optional
// compares as less than the limit. With 250 points owned and a price of 300 the button is gray; at
// 5 of 5 bought it is gray whatever the points.
NodeRef shopOfferRow(const ShopOffer& offer, ShopPoints points) {
  const bool isAffordable = points.owned >= offer.price;
  InfoRow line = itemRow(offer.item);
  if (offer.bought)
    line.title += colored(formatText(" (%d/%d)", *offer.bought, offer.limit), COLOR_1);
  auto button = look::button(getLang("team_1140"), offer.buy, {.height = 62, .width = 136});
  button->setPrice(formatNumber(double(offer.price)), points.icon, look::palette::brass3,
                   !isAffordable);
  button->setGray(!isAffordable || offer.bought >= offer.limit);
  line.right = button;
  return infoRow(std::move(line));
}

// The battle is taken for fair play if that window is open; the result itself is not asked.
void showContestBattle(const FightResV2& result) {
  if (!the<FightManager>().getAnswered())
    open(FightMod{.data = result, .fromType = 1, .isFairPlay = isOpen<FairPlayMod>()});
}

// Each call makes a new page with its own copy of the tab, so one function can serve repeatedly.
std::function<std::unique_ptr<BasePage>()> storedTroopPage(StoredTroopTab tab) {
  return [tab] { return std::make_unique<StoredTroopPage>(tab); };
}

}  // namespace kite
