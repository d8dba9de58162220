/*
 * Lets the player fill one place of a troop, picking a unit kind from a grid and an amount by
 * slider or keypad. Choices go straight into the troop the editor holds, through its edit call,
 * and doRefresh writes the widgets back from that troop. A copy of the troop, made when the page
 * is constructed, is what canceling or changing the tab returns to. The keypad knows nothing of
 * troops: it gets a limit and hands the entered number to a callback.
 */
#include "kite/kit/audio_manager.h"
#include "kite/kit/parts/card_grid.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/unit_kinds.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/module/troop_module/army_cells.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/side_page.h"
#include "look/widgets/slider.h"
#include "look/widgets/tabs.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// Keys for a number of at most `most`. "Enter" without a digit tells nothing.
void openKeypad(const engine::Owner& owner, std::int64_t most,
                std::function<void(std::int64_t)> entered) {
  static constexpr auto name = "ArmyChoiceNumPanel";
  // Shared by the handlers below, which run after this function has returned. Empty means nothing
  // is typed, which is not the same as a typed 0.
  const auto typed = std::make_shared<std::optional<std::int64_t>>();
  const auto display = make<Label>("", look::titleText());
  const auto write = [=](std::optional<std::int64_t> number) {
    *typed = number;
    display->setText(number ? grouped(*number) : "");
  };
  const auto key = [](std::string text, std::function<void()> pressed, ButtonKind kind) {
    return look::button(std::move(text), std::move(pressed),
                        {.kind = kind, .height = look::measure::largeButton, .width = 124});
  };
  // Shifts the number one decimal place and adds the digit. With `most` at 50, 7 followed by 8
  // makes 78, so the tip shows and 50 is written. The page below keeps `most` within int, so the
  // product can't overflow 64 bits.
  const auto append = [=](int value) {
    const auto number = typed->value_or(0) * 10 + value;
    if (number > most) showTip("protTrade_1041");
    write(std::min(number, most));
  };
  const auto digit = [&](int value) {
    return key(std::to_string(value), [=] { append(value); }, ButtonKind::Blue);
  };
  const auto enter = [=] {
    if (*typed) entered(**typed);
    closePopup(name);
  };

  auto keys = column({.gap = 10, .padding = 20, .across = Align::Fill},
                     {look::inset({.height = 56}, {display})});
  for (int first : {1, 4, 7})
    keys->add(row({.gap = 10}, {digit(first), digit(first + 1), digit(first + 2)}));
  keys->add(row({.gap = 10}, {digit(0),
                              key(
                                  getLang("army_key_del"), [=] { write({}); }, ButtonKind::Blue),
                              key(getLang("army_key_enter"), enter, ButtonKind::Yellow)}));
  const look::DialogStyle style{getLang("protTrade_1023"), 432, [] { closePopup(name); }};
  popup(owner, name, look::dialog(style, keys), Close::ByButton);

  // A real keyboard works as well.
  const auto type = [=](std::string_view text) {
    for (const char sign : text)
      if (sign >= '0' && sign <= '9') append(sign - '0');
  };
  const auto press = [=](Key pressed) {
    // An empty optional compares less than 10, so erasing with nothing typed leaves it empty. 57
    // becomes 5, and a single digit becomes empty, not 0.
    if (pressed == Key::Erase) write(*typed >= 10 ? std::optional(**typed / 10) : std::nullopt);
    if (pressed == Key::Delete) write({});
    if (pressed == Key::Enter) enter();
    return pressed != Key::Back;
  };
  the<Stage>().focus(keys.get(), {.text = type, .key = press, .lost = {}});
}

// Fills one empty place. Each choice is in the troop at once; canceling takes it back.
class ArmyChoiceModule final : public SidePage {
 public:
  ArmyChoiceModule(ArmySettingPage& editor, int loc)
      : SidePage(editor, "ArmyChoiceModule", getLang("troop_1006")), _loc(loc) {}

 private:
  const TroopSlot& slot() const { return _editor.troop().getWeaponInfoByLoc(_loc); }
  // Units already in this place can stay in it, so they are added to those on standby. With 300 on
  // standby, 200 here and a getDaiBing() of 450, the limit is 450. The int bound keeps the casts
  // for the slider in range.
  std::int64_t most() const {
    const auto& troop = _editor.troop();
    return std::min({troop.getStandbyNum(slot().weaponId) + slot().num, troop.getDaiBing(),
                     std::int64_t(std::numeric_limits<int>::max())});
  }

  NodeRef initUI() override {
    std::vector<std::string> kinds{getLang("ship_buy_tab0")};
    for (int kind = TankKind; kind <= MissileKind; ++kind) kinds.push_back(kindName(kind));
    // Tab 1 is the one for all and gives kind 0; tab 2 gives 1, so TankKind has to be 1 for titles
    // and kinds to agree.
    auto tabs = look::tabs(kinds, [this](int tab) { showKind(tab - 1); });
    tabs->setSelectedIndex(1);

    _amount->setName("amount");
    auto amount = row({.gap = 12},
                      {make<Label>(getLang("army_19"), look::bodyText()), grow(_slider), _amount});
    const auto button = [](const char* textKey, ButtonKind kind, std::function<void()> pressed) {
      return look::button(getLang(textKey), std::move(pressed),
                          {.kind = kind, .height = look::measure::largeButton, .width = 220});
    };
    auto buttons =
        row({.gap = 20}, {button("common_cancel", ButtonKind::Blue, [this] { closeClick(); }),
                          button("common_sure", ButtonKind::Yellow, [this] { confirm(); })});
    return column(
        {.padding = {0, 4, 0, 0}, .across = Align::Fill},
        {column({.padding = {16, 0}, .across = Align::Fill}, {tabs}), listRoom(_cards, 380),
         column({.gap = 16, .padding = 20, .across = Align::Fill}, {amount, buttons})});
  }

  void doRefresh() override {
    const auto& troop = _editor.troop();
    std::vector<std::int32_t> offered;
    // The kind in this place stays in the list even when none of it is left on standby, so its
    // card can show as chosen. Ids without a configuration row are left out.
    for (const auto& [id, amount] : troop.getWeaponList()) {
      const auto* row = ArmoryManager::getWeaponCfgById(id);
      if (row && (_kind == 0 || row->leixing == _kind) &&
          (id == slot().weaponId || troop.getStandbyNum(id) > 0))
        offered.push_back(id);
    }
    const char* none = _kind != 0          ? "army_no_units"
                       : troop.canAttack() ? "army_all_placed"
                                           : _editor.whyEmpty();
    _cards->showCards({{.none = none, .cards = std::move(offered)}});

    // While the flag is set, setAmount returns at once, so a refresh doesn't edit the very troop
    // it is showing.
    _isWriting = true;
    _slider->setRange(1, int(most()));
    _slider->setValue(int(slot().num));
    _isWriting = false;
    _amount->setText(grouped(slot().num));
    _amount->setGray(slot().num == 0);
  }

  NodeRef card(std::int32_t id) {
    const auto free = formatNumber(double(_editor.troop().getStandbyNum(id)));
    auto made = pickerCard(id, getLang("army_free", free), id == slot().weaponId);
    onTap(*made, [this, id] {
      // Choosing the same kind again would call setTroopToLoc without an amount and could lose the
      // one the player has set.
      if (id == slot().weaponId) return;
      the<AudioManager>().playAudio(placingSound);
      _editor.edit([=, this](auto& model) { model.setTroopToLoc(id, _loc); });
      _editor.mode().onStep(EditorStep::UnitChosen);
    });
    return made;
  }

  // A real change of kind undoes the choice made so far; selecting the current tab again keeps it.
  void showKind(int kind) {
    if (std::exchange(_kind, kind) == kind) return;
    _cards->scrollTo({});
    takeBack();
  }
  // The place can't be emptied from here: a 0 entered on the keypad becomes 1.
  void setAmount(std::int64_t amount) {
    if (_isWriting || amount == slot().num) return;
    _editor.edit([=, this](auto& model) {
      model.setTroopToLoc(slot().weaponId, _loc, std::max<std::int64_t>(amount, 1));
    });
  }
  void confirm() {
    _editor.mode().onStep(EditorStep::ChoiceConfirmed);
    unload();
  }
  // Puts back the whole troop, not just this place. `_before` is const, so this can run after each
  // change of tab.
  void takeBack() {
    _editor.edit([this](auto& model) {
      model = _before;
      model.keepUp();
    });
  }
  void closeClick() override {
    unload();
    takeBack();
  }

  const int _loc;
  // The base class is constructed before the members, so _editor can already be read here.
  const TroopManager _before = _editor.troop();
  int _kind = 0;            // all
  bool _isWriting = false;  // the slider also tells of what it is set to
  const Ref<CardGrid<std::int32_t>> _cards = make<CardGrid<std::int32_t>>(
      4, [this](std::int32_t id) { return card(id); }, ListStyle::Heights::Equal);
  const Ref<look::Slider> _slider = look::slider(1, 0, [this](int value) { setAmount(value); });
  // most() is asked at the tap, so the keypad gets the limit for the unit chosen at that moment.
  const Ref<look::Button> _amount = look::button(
      "", [this] { openKeypad(*this, most(), [this](std::int64_t typed) { setAmount(typed); }); },
      {.kind = ButtonKind::Blue, .height = look::measure::touch, .width = 96});
};

}  // namespace

std::unique_ptr<SidePage> unitPicker(ArmySettingPage& editor, int loc) {
  return std::make_unique<ArmyChoiceModule>(editor, loc);
}

}  // namespace kite
