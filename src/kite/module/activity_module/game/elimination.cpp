/*
 * Runs a board of icons where the player selects a group, pays gold to remove it and watches the
 * rest fall, while two chests and an emblem fill up. Touches select a group, askToMove asks, and
 * sendMove sends it and sets _isSent. The lottery answer is then kept in _result, the new activity
 * detail sets _hasNewBoard, and the next refresh starts the fall; when the icons have landed, the
 * result is presented. The flags _isSent and _isFalling block further moves in between, and a
 * refusal or unload brings them back to rest.
 */
#include "kite/rule/activity/game/elimination.h"

#include "kite/event/event_name.h"
#include "kite/game/open_requests.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/game/ids.h"
#include "look/festive/boxes.h"
#include "look/widgets/bar.h"

namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

// An icon is smaller than its cell, which leaves a gap of 14 between neighbours.
constexpr float iconSide = 162, cellSide = 176, rim = 14;
constexpr float wellSide = gridSide * cellSide + 2 * rim;

// Places count from 1, line by line from the top left, while y grows upwards. Place 1 lies at x =
// 14 + 88 = 102 and 102 below the top edge; the first place of the second line has the same x and
// lies 278 below it.
Point homeOf(int place) {
  const int line = (place - 1) / gridSide, column = (place - 1) % gridSide;
  return {rim + (float(column) + 0.5f) * cellSide,
          wellSide - rim - (float(line) + 0.5f) * cellSide};
}

// An icon of the board. Only its kind changes.
class BoardIcon final : public Node {
 public:
  BoardIcon() : Node({iconSide, iconSide}), _lit(festive::lit({iconSide, iconSide}, 16)) {
    _frame->setPosition(iconSide / 2, iconSide / 2);
    _lit->setPosition(iconSide / 2, iconSide / 2)->setVisible(false);
    add(_frame);
    add(_lit, 1);
    setKind(RedIcon);
  }
  void setKind(std::int64_t kind) {
    // A 0 changes nothing, and the test comes first so that it does not overwrite the remembered
    // kind. The exchange stores a new kind and skips the work when it is the same as before.
    if (kind == 0 || kind == std::exchange(_kind, kind)) return;
    constexpr int qualities[] = {6, 3, 5};
    constexpr const char* icons[] = {"battle-tank", "battleship", "jet-fighter"};
    // Kinds outside the known range take the nearest known picture instead of reading past the
    // tables, which relies on RedIcon being 1.
    const auto at = std::size_t(std::clamp<std::int64_t>(kind, RedIcon, GoldIcon)) - 1;
    _frame->setQuality(qualities[at]);
    _frame->setIcon(icons[at]);
  }
  void setLit(bool isLit) { _lit->setVisible(isLit); }

 private:
  const Ref<look::ItemFrame> _frame = make<look::ItemFrame>(iconSide);
  const NodeRef _lit;
  std::int64_t _kind = 0;
};

class BoardWell final : public Node {
 public:
  BoardWell(const std::string& palette, const std::function<void(int place)>& tapped)
      : Node({wellSide, wellSide}) {
    add(make<Sprite>(festive::cardTable(size(), palette))->setPosition(wellSide / 2, wellSide / 2));
    // The clipped window cuts off icons that start their fall above the board, so that they do not
    // pass over the prizes.
    auto window = make<Node>(Size{wellSide - rim, wellSide - rim});
    window->setPosition(wellSide / 2, wellSide / 2)->setClipped(true);
    for (int place = 1; place <= boardPlaces; ++place) {
      auto icon = make<BoardIcon>();
      icon->setName("icon" + std::to_string(place))->setPosition(seat(place));
      // The handler is copied into the listener, since the constructor gets it by reference and
      // the icons live on after that call.
      icon->listen({.began = [tapped, place](auto&) { return tapped(place), true; }});
      window->add(icon);
      _icons.push_back(icon);
    }
    add(window);
  }

  // Entry 0 of the board belongs to place 1. The board must not have more entries than there are
  // icons.
  void show(const IconBoard& board) {
    for (std::size_t i = 0; i < board.size(); ++i) _icons[i]->setKind(board[i]);
  }
  void light(const std::vector<int>& group) {
    for (int place = 1; place <= boardPlaces; ++place)
      _icons[std::size_t(place) - 1]->setLit(std::ranges::count(group, place) > 0);
  }
  // The icons fall from where they lay before, and the new ones from above.
  void fall(const std::vector<int>& group, std::function<void()> landed) {
    constexpr double seconds = 0.7;
    constexpr float above = 440;
    // Gives for each place the place its icon comes from, or 0 for a new one. An icon node keeps
    // its place for good: it jumps to where the fall begins and moves back to its own seat. If
    // place 7 is fed from place 4, icon 7 starts at seat 4, and show() gives it the kind that
    // belongs there now.
    const auto sources = sourcesAfter(group);
    for (int place = 1; place <= boardPlaces; ++place) {
      const int source = sources[std::size_t(place) - 1];
      auto& icon = *_icons[std::size_t(place) - 1];
      // New icons start 440 above their seat, which is two and a half cells.
      icon.setPosition(source == 0 ? seat(place) + Point{0, above} : seat(source));
      icon.run(eased(moveTo(seconds, seat(place)), Ease::In), "fall");
    }
    // Runs on the well itself and waits as long as the icons move, so that landed is called once
    // and not for each icon.
    run(sequence({wait(seconds), call(std::move(landed))}), "land");
  }
  // Ends a fall at once with the icons in their seats. The landed callback is dropped with "land",
  // so the caller has to clear its own falling flag.
  void rest() {
    stop("land");
    for (int place = 1; place <= boardPlaces; ++place) {
      _icons[std::size_t(place) - 1]->stop("fall");
      _icons[std::size_t(place) - 1]->setPosition(seat(place));
    }
  }

 private:
  // The window is smaller than the well by rim and centred in it, so its corner lies rim / 2 = 7
  // further in. Place 1 moves from x = 102 to 95.
  static Point seat(int place) { return homeOf(place) - Point{rim / 2, rim / 2}; }

  std::vector<Ref<BoardIcon>> _icons;
};

// A prize that fills up: dim at first, and lit where it is full.
class Filling final : public Node {
 public:
  explicit Filling(const festive::Recipe& recipe) : Node({side, side}) {
    const auto picture = festive::heroPicture(recipe, side);
    const auto put = [this](NodeRef node, int order) {
      node->setPosition(side / 2, side / 2);
      add(std::move(node), order);
    };
    auto dim = make<Sprite>(picture);
    dim->setFilter({0.38f, 0.38f, 0.46f, true});
    _light = make<Sprite>(look::picture::glow());
    _light->setTint(look::palette::amber);
    _light->setBlend(Blend::Additive);
    _light->setScale(side / 50);
    put(_light, 0);
    put(dim, 1);
    _right = make<look::RadialBar>(picture);
    // Sweeps the opposite way from the right one, so that the halves of the emblem can fill from
    // both sides.
    _left = make<look::RadialBar>(picture, look::RadialBar::Turn::Back);
    for (const auto& sweep : {_right, _left}) {
      sweep->setSize({side, side});
      put(sweep, 2);
    }
    // Needs the glow and both bars, so it has to stay behind their creation.
    show(0, 0, false);
  }

  void show(double right, double left, bool isFull) {
    _right->setProgress(right);
    _left->setProgress(left);
    _light->setVisible(isFull);
    // Refreshes call this again and again; a shake that is under way is left alone, or it would
    // jump back to its start.
    if (isFull && !running("shake")) run(forever(shake()), "shake");
    if (isFull) return;
    stop("shake");
    // The shake can be stopped at an odd angle or stretch, so the upright, unscaled pose is put
    // back by hand.
    setRotation(0)->setScale(1);
  }

  static constexpr float side = 104;

 private:
  // Five turns of 0.2, five stretches of 0.1 and a rest of 1 make a round of 2.5 seconds. It ends
  // at angle 0 and scale 1, so the next round begins without a jump.
  static Action shake() {
    std::vector<Action> steps;
    for (float angle : {-6.f, 6.f, -3.f, 3.f, 0.f}) steps.push_back(rotateTo(0.2, angle));
    constexpr Point stretches[] = {{1.1f, 0.85f}, {1, 1.05f}, {1.05f, 0.9f}, {1, 1.02f}, {1, 1}};
    for (Point to : stretches) steps.push_back(scaleTo(0.1, to.x, to.y));
    steps.push_back(wait(1));
    return sequence(std::move(steps));
  }

  Ref<Sprite> _light;
  Ref<look::RadialBar> _right, _left;
};

class Elimination final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  // The result waits until the icons have landed, unless nobody waits for it anymore.
  bool onDraw(const ActLotteryRsp& answer) override {
    if (!_isSent) return false;
    _result = answer;
    return true;
  }

  void unload() override {
    // Resting first also cancels the landed callback, which would otherwise present the result on
    // a page that has gone.
    if (_well) _well->rest();
    _isFalling = _isSent = _hasNewBoard = false;
    select({});
    // A result still held back is shown as a plain gain, so that the player learns of it although
    // the fall was cut short. The exchange empties _result, so it is not shown twice.
    if (const auto unseen = std::exchange(_result, {})) {
      showGain(itemsOf(unseen->itemList));
      ActivityManager::toFlyResourceEffect();
    }
    ActivityPage::unload();
  }

 private:
  void registerAll() override {
    on<ActInfoRsp>([this](auto& detail) {
      // Only a detail that comes during a move means a fall; others are drawn by the normal
      // refresh.
      if (detail.id == id() && _isSent) _hasNewBoard = true;
    });
    on<EventName::REQUEST_REFUSED>([this] {
      if (_isSent) endWait();
    });
  }

  NodeRef initUI() override {
    _well = make<BoardWell>(recipeOf(state()).palette, [this](int place) { touch(place); });
    _well->setName("iconBoard");
    _move = look::button("", [this] { pressMove(); },
                         {.height = look::measure::hugeButton, .width = 300});
    _move->setName("move");
    setPrice(*_move, {GameDef::ITEM_GOLD, price()});
    // Sets the text of the button as well, so it has to come after both the well and the button
    // are made.
    select({});
    const auto column3 = [](NodeRef prize, const Ref<Label>& below) {
      return column({.gap = 2, .width = 190}, {std::move(prize), below});
    };
    onTap(*_red, [this] { tapChest(redChest, 2, 1); });
    onTap(*_emblem, [this] { preview(3); });
    onTap(*_blue, [this] { tapChest(blueChest, 3, 2); });
    _red->setName("redChest");
    _emblem->setName("emblem");
    _blue->setName("blueChest");
    auto prizes = row({.padding = {0, 6}}, {column3(_red, _redScore), column3(_emblem, _caption),
                                            column3(_blue, _blueScore)});
    auto ground = make<Sprite>(festive::stageGround(recipeOf(state()), {context().width, 640}));
    auto hint = row({make<Label>(getLang("activity_1620"), look::outlinedText(16))});
    auto stage = column({.across = Align::Fill}, {prizes, hint, grow(fittedIn(_well))});
    return grow(column({.across = Align::Fill},
                       {grow(stack({grow(ground), grow(stage)})), look::bottomBar({_move})}));
  }

  void doRefresh() override {
    if (!state().hasDetail) return;
    _move->setGrayLook(!the<ActivityManager>().whyClosed(id()).empty());
    // While a move is out, the old board stays as it is until the new detail has come.
    if (_isSent && !_hasNewBoard) return;
    // The fall is set up before show() gives the icons their new kinds; both happen in one
    // refresh, so the new kinds appear already at their starting points.
    if (std::exchange(_hasNewBoard, false)) startFall();
    _well->show(boardOf(state()));
    showPrizes();
  }

  void showPrizes() {
    const auto full = chestAt(state());
    const auto fill = [&](Filling& chest, Label& label, std::int64_t score) {
      // The bar stops at 1 while the text may run on: 30 of 40 gives 0.75, and 50 of 40 gives a
      // full bar with "50/40".
      chest.show(std::min(double(score) / double(full), 1.0), 0, score >= full);
      label.setText(std::to_string(score) + "/" + std::to_string(full));
    };
    fill(*_red, *_redScore, state().param(2));
    fill(*_blue, *_blueScore, state().param(3));
    const auto halves = state().param(4);
    // The halves are bits in one number, so either can be there without the other. Each fills half
    // a circle, blue to the right and red to the left.
    const auto half = [&](Emblem which) { return (halves & which) != 0 ? 0.5 : 0.0; };
    _emblem->show(half(BlueHalf), half(RedHalf), halves == BothHalves);
  }

  std::int64_t price() const { return state().cell("price").number(); }

  void select(std::vector<int> group) {
    _group = std::move(group);
    // The well is null until initUI has run, but the group is stored even then.
    if (!_well) return;
    _well->light(_group);
    _move->setText(getLang(_group.empty() ? "activity_1621" : "activity_1638"));
  }

  // Tells the player if the game is closed.
  bool checkOpen() const {
    const auto why = the<ActivityManager>().whyClosed(id());
    if (!why.empty()) showTip(why);
    return why.empty();
  }

  void touch(int place) {
    constexpr double apart = 0.1;
    const double now = getTimerS();
    // checkOpen stands last because it shows a tip, which a touch that is ignored anyway must not
    // cause. Touches within 0.1 seconds of the last accepted one are dropped.
    if (_isFalling || _isSent || !state().hasDetail || now - _touchedAt < apart || !checkOpen())
      return;
    _touchedAt = now;
    _touched = place;
    // A second touch within the selected group asks for the move; a touch elsewhere selects the
    // group there instead.
    if (std::ranges::count(_group, place) > 0) return askToMove("Draw12137Panel:doCellDraw");
    select(groupOf(boardOf(state()), place));
  }

  void pressMove() {
    if (_isFalling || _isSent || !checkOpen()) return;
    // With too little gold the press goes on to askToMove even without a group, which then tells
    // of the missing gold.
    if (the<RoleManager>().getJinBi() >= price() && _group.empty()) return showTip("activity_1797");
    askToMove("Draw12137Panel:onClickBtn");
  }

  void askToMove(const char* alert) {
    if (the<RoleManager>().getJinBi() < price())
      return doNotEnoughItem(ItemCount{GameDef::ITEM_GOLD, price()});
    ask({.name = alert,
         .text = getLang("activity_1045", price(), getLang("activity_1638")),
         .yes = guard([this, group = _group] {
           // The answer counts only for the group that was asked about. If the selection has
           // changed, or a move is out or falling, the yes does nothing.
           if (!_isSent && !_isFalling && group == _group && !group.empty()) sendMove();
         }),
         .no = guard([this] { select({}); }),
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .price = {GameDef::ITEM_GOLD, price()}});
  }

  // Sends the size of the group and the place touched last. _group is kept, as startFall needs it
  // to work out where the icons come from.
  void sendMove() {
    _isSent = requestOnce<ActLotteryRsp>(ActLotteryReq{id(), std::int32_t(_group.size()), _touched},
                                         id());
  }

  // Without an answer nothing falls.
  void endWait() {
    // Cleared before refresh(), since doRefresh would otherwise still wait for a new board and
    // draw nothing.
    _isSent = _hasNewBoard = false;
    select({});
    refresh();
    showResult();
  }

  // From here _isFalling blocks the moves in place of _isSent. A lottery answer has to be heard
  // before this, because onDraw declines it once _isSent is false. The group is copied first, as
  // select({}) empties it.
  void startFall() {
    _isSent = false;
    _isFalling = true;
    const auto group = _group;
    select({});
    _well->fall(group, [this] {
      _isFalling = false;
      showResult();
    });
  }

  void showResult() {
    if (const auto result = std::exchange(_result, {})) presentDraw(context().owner, *result);
  }

  // A chest that is not full shows what it may bring; a full one is claimed. The score is read
  // from param(scoreIn), while number picks its row of rewards.
  void tapChest(std::int32_t chest, int scoreIn, int number) {
    if (!state().hasDetail || _isSent) return;
    if (state().param(scoreIn) < chestAt(state())) return preview(number);
    the<ActivityManager>().reqActRewardDrawReq(id(), chest);
  }

  // Numbers run from 1 to 3 for the red chest, the blue chest and the emblem, and choose both the
  // title and the columns "show_" and "chshow_". The second section is left out when it has no
  // items.
  void preview(int number) const {
    constexpr const char* titles[] = {"activity_1622", "activity_1623", "activity_1624"};
    const Cell table = state().row();
    const auto chance = " · " + getLang("activity_1634");
    std::vector<RewardSection> sections{
        {getLang("activity_1625") + chance, table.at("show_", number).items()}};
    if (const auto chest = table.at("chshow_", number).items(); !chest.empty())
      sections.push_back({getLang("activity_1626") + chance, chest});
    rewardSheet(getLang(titles[number - 1]), std::move(sections));
  }

  Ref<BoardWell> _well;
  Ref<look::Button> _move;
  const Ref<Filling> _red = make<Filling>(festive::Recipe{"ocean", "rays", "chest"}),
                     _emblem = make<Filling>(festive::Recipe{"gold", "rays", "star-medal"}),
                     _blue = make<Filling>(festive::Recipe{"crimson", "rays", "chest"});
  const Ref<Label> _redScore = make<Label>("", look::outlinedText(19)),
                   _blueScore = make<Label>("", look::outlinedText(19)),
                   _caption = make<Label>(getLang("activity_1619"), look::outlinedText(17));
  std::vector<int> _group;  // the places that are selected, or were sent
  int _touched = 0;
  double _touchedAt = 0;
  bool _isSent = false, _hasNewBoard = false, _isFalling = false;
  std::optional<ActLotteryRsp> _result;
};

// Adds one for each full chest, so the badge is 0, 1 or 2: with 40 needed, scores of 40 and 12
// give 1. The emblem is not counted.
int fullChests(const ActivityState& state, const std::string& tab) {
  const auto full = chestAt(state);
  return tab == "activity_1618" ? (state.param(2) >= full) + (state.param(3) >= full) : 0;
}

const ViewRow elimination(GameDef::YYHD_ACT_12137_ID,
                          {.pages = {{"activity_1618", pageOf<Elimination>}},
                           .badge = fullChests,
                           .spends = {GameDef::ITEM_GOLD}});

}  // namespace
}  // namespace kite::activity
