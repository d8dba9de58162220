/*
 * Shows the boat race on two pages, the race itself and the table of best times. The server leads:
 * each notice sets the phase, feeds the RaceView and refreshes the page, while a call in each
 * frame moves the view on and lets the map follow. Phase and sign-up together choose what stands
 * below the sea: the harbor, the skill buttons or just the places. Phase, sign-up and chosen ship
 * lie in the BoatRace service, whereas round, news and countdown belong to the page.
 */
#include "kite/rule/activity/game/boat_race.h"

#include "kite/config/chat/chat.h"
#include "kite/event/activity/game.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/activity/activity_services.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/activity_module/game/race_map.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/rank_board.h"
#include "kite/rule/activity/game/ids.h"
#include "kite/rule/bands.h"
#include "look/scenery/units.h"
#include "look/widgets/bar.h"

namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_ACT_12156_ID;

// Shared state that load does not reset; the phase and the sign-up found here are the last ones
// that were stored.
ActivityServices::BoatRace& race() { return the<ActivityServices>().boatRace(); }

// A skill of the player's boat. While it cools, its picture fills up again.
class SkillButton final : public Node {
 public:
  SkillButton(const ActivityState& state, std::int32_t skill, std::function<void()> use)
      : Node({side, side + 24}), _cooldown(skillRules(state, skill).cooldown) {
    const auto name = getLang(state.row().at("skillname", skill).text());
    const auto text = getLang(state.row().at("skilldesc", skill).text());
    const Point middle{side / 2, side / 2 + 24};
    const auto frame = look::item(skillQuality(skill), skillIcon(skill), {}, side);
    frame->setPosition(middle);
    add(frame);
    _shade = make<look::RadialBar>(shade(), look::RadialBar::Turn::Back);
    _shade->setSize({side, side});
    _shade->setPosition(middle);
    add(_shade, 1);
    add(make<Label>(name, look::outlinedText(16))->setPosition(side / 2, 10), 2);
    _left->setPosition(middle);
    add(_left, 3);
    setName("skill" + std::to_string(skill));
    // A long press explains the skill; letting go still uses it.
    constexpr double holding = 0.4;
    const auto explain = [name, text] {
      the<AlertManager>().showPureTextTipsAlert(
          {"Act12156SkillCell.onShowSkillDesc", colored(name, COLOR_5) + "\n" + text});
    };
    // Pressing starts a named timer and letting go stops it, so a press shorter than 0.4 seconds
    // never opens the explanation.
    const auto press = [this, explain](bool isDown) {
      isDown ? run(sequence({wait(holding), call(explain)}), "explain") : stop("explain");
    };
    onTap(*this,
          [this, use = std::move(use)] {
            // A tap during the cooldown is dropped without a message.
            if (isReady()) use();
          },
          {.pressed = press});
  }

  // Takes the moment at which the skill is ready again, in server time. A moment that has passed
  // makes the button ready at once; a new one replaces a countdown that still runs.
  void coolUntil(double serverTime) {
    const double left = serverTime - getServerTime();
    stop("cool");
    if (left <= 0) return makeReady();
    _isReady = false;
    // The shade starts at the share that is left and glides to nothing in just that time: with 5
    // of 20 seconds left it starts at 0.25.
    _shade->setProgress(left / _cooldown);
    _shade->glide(left, 0);
    const auto tick = [this, serverTime] {
      // Rounded up, so 4.2 seconds read as "5s" and zero appears only when the time is over. The
      // cap keeps the number from exceeding the full cooldown if the clocks differ a little.
      const auto seconds =
          std::int64_t(std::ceil(std::min(serverTime - getServerTime(), _cooldown)));
      if (seconds <= 0) return makeReady();
      _left->setText(std::to_string(seconds) + "s");
    };
    // The loop waits before its first tick, so the text is set once here.
    tick();
    // Ticks four times a second to keep the number close to the clock. The loop ends itself,
    // because the last tick calls makeReady, which stops it by name.
    run(forever(sequence({wait(0.25), call(tick)})), "cool");
  }
  // Can be called in any state. The page also uses it to end a cooldown early, when the player's
  // boat has finished.
  void makeReady() {
    _isReady = true;
    _left->setText("");
    _shade->setProgress(0);
    stop("cool");
  }
  bool isReady() const { return _isReady; }

 private:
  static constexpr float side = 84;
  static PictureRef shade() {
    return painted("race/skill-shade", {side, side}, [](Canvas& canvas) {
      look::plate(canvas, {2, 2, side - 4, side - 4}, 10, look::palette::ink.fade(0.78));
    });
  }

  // The whole cooldown from the rules, against which the shade measures what is left.
  const double _cooldown;
  Ref<look::RadialBar> _shade;
  const Ref<Label> _left = make<Label>("", look::outlinedText(22));
  bool _isReady = true;
};

// Fills the names, joined by "#", into a piece of news: "A#B" gives two parts. A name that is a
// single space is replaced by a fixed text, and an unknown id gives an empty string.
std::string newsText(std::int32_t id, const std::string& names) {
  const auto* news = config<GongGaoCfg>().find(id);
  if (!news) return {};
  std::vector<TextPart> parts;
  // The comparison includes the end, so an empty string or one that ends in "#" still yields an
  // empty last part, and the text gets a value for that place.
  for (std::size_t from = 0; from <= names.size();) {
    const auto end = std::min(names.find('#', from), names.size());
    const auto name = names.substr(from, end - from);
    parts.emplace_back(colored(name == " " ? getLang("activity_1850") : name, COLOR_5));
    from = end + 1;
  }
  return formatText(getLang(news->content), std::span<const TextPart>(parts));
}

class RacePage final : public ActivityPage {
 public:
  explicit RacePage(const Context& context)
      : ActivityPage(context), _rules(raceRules(state())), _view(_rules, context.width) {}

  // The server tells the present race each time, so nothing of a former one may remain.
  void load() override {
    _view = RaceView(_rules, context().width);
    // No refresh ever chooses None, so the next one is sure to build the foot anew, even if it is
    // the same as before.
    _foot = Foot::None;
    _news.clear();
    ActivityPage::load();
    _map->refresh(0);
    the<Answers>().expect({opcodeOf<ActBeachInfoNotify>()});
    // The counterpart of the request with 0 in unload.
    request(ActBeachSceneReq{1});
    the<Answers>().forgetAskedNow();
    addCaller("race", [this](double dt, int) { return pass(dt), false; }, 0, 0);
  }
  void unload() override {
    // Asked before the base class unloads, and only of a loaded page, so that a page that never
    // sent the 1 does not send the 0.
    if (isLoaded()) request(ActBeachSceneReq{0});
    ActivityPage::unload();
  }

 private:
  // Harbor stands between the races, Skills is for players who take part and Stand for those who
  // watch. None means that nothing has been built yet.
  enum class Foot : std::uint8_t { None, Harbor, Skills, Stand };

  void registerAll() override {
    on<ActBeachInfoNotify>([this](auto& notice) { onNotice(notice); });
    on<ActBeachApplyRsp>([this](auto& answer) {
      // Any other result leaves the sign-up as it was, so the button to join stays.
      if (answer.result != 1) return;
      race().applyStatus = SignedUp;
      refresh();
    });
    on<ActBeachUseSkillRsp>([this](auto& answer) { onSkill(answer); });
    on<EventName::ACT_12156_SHIP_SELECT>([this](auto& choice) {
      race().shipIndex = choice.shipIndex;
      refresh();
    });
  }

  NodeRef initUI() override {
    _map = make<RaceMap>(_view, _rules, Size{context().width, grownHeight(RaceMap::usualHeight)});
    _map->setName("raceMap");
    auto line = stack({.width = context().width, .height = 36},
                      {grow(make<Fill>(Size{}, look::palette::abyss.fade(0.85))), _line});
    TextStyle style = look::outlinedText(15);
    style.align = TextAlign::Centre;
    _olderNews->setStyle(style);
    auto sea =
        stack({_map, grow(column({.padding = {14, 4}, .along = Align::Start}, {_olderNews}))});
    auto ground = make<Sprite>(look::picture::band());
    return grow(
        column({.across = Align::Fill}, {line, sea, grow(stack({grow(ground), grow(_room)}))}));
  }

  void doRefresh() override {
    if (!state().hasDetail) return;
    // The places stay while the winner is announced.
    const bool isRace = race().phase == Racing || race().phase == Announcing;
    const bool isIn = race().applyStatus == SignedUp;
    const Foot foot = !isRace ? Foot::Harbor : isIn ? Foot::Skills : Foot::Stand;
    // The buttons of the skills stay while they cool.
    if (foot == _foot && foot != Foot::Harbor && _ship == state().param(1)) return;
    // From here on the foot is rebuilt. The harbor is rebuilt at each refresh, since its texts and
    // buttons depend on sign-up, ship and phase; the other two only when the foot or the ship has
    // changed.
    _foot = foot;
    _room->removeChildren();
    // Must go along with the children, or answers about skills would reach buttons that are no
    // longer on the page.
    _skills.clear();
    _ship = std::int32_t(state().param(1));
    // The label of the places serves both feet of a race, alone for watchers and beside the
    // buttons in skills().
    _room->add(foot == Foot::Harbor ? harbor() : foot == Foot::Skills ? skills() : _places);
    showLine();
  }

  // Each frame.
  void pass(double dt) {
    _view.step(dt);
    _map->follow();
    // The exchange stores the new second and returns the old one, so the texts are set once a
    // second and not in each frame.
    if (const auto second = std::int64_t(getServerTime()); std::exchange(_second, second) != second)
      showLine();
  }

  // Takes in the state of the race as the server tells it. The shared phase is set first, because
  // the refresh at the end reads it.
  void onNotice(const ActBeachInfoNotify& notice) {
    // Compared before the phase is overwritten, so that repeated notices of one phase do not ask
    // for the activity's details again.
    const bool isNewPhase = race().phase != notice.status;
    race().phase = notice.status;
    _round = notice.round;
    _until = double(notice.tipsParam);
    if (isNewPhase && (notice.status == RoundOver || notice.status == RaceSignUp))
      the<ActivityManager>().reqActInfoReq(id());
    const auto own = the<RoleManager>().getRoleId();
    // Whether the player takes part is read from the boats of this notice, not from the stored
    // sign-up.
    const bool isIn = std::ranges::count(notice.raceList, own, &ActBeachBoat::roleId) > 0;
    _view.notice(notice, getServerTime(), own, isIn);
    _map->refresh(own);
    if (notice.annId != 0) {
      constexpr std::size_t kept = 3;
      _news.insert(_news.begin(), newsText(notice.annId, notice.contentInfo));
      // Adding a fourth piece drops the oldest. The minimum matters while there are fewer, since a
      // plain resize to three would add empty lines.
      _news.resize(std::min(_news.size(), kept));
    }
    // No button has skill 0. What matters is the answer, from which onSkill sets the cooldowns,
    // also for a page opened in the middle of a race.
    if (notice.status == Racing && isIn) request(ActBeachUseSkillReq{0});
    // After the finish skills have no use, so a countdown that still runs is ended.
    if (_view.hasOwnFinished())
      for (auto& [skill, button] : _skills) button->makeReady();
    refresh();
    // The refresh returns early when the foot stays the same, so the line and the places are
    // brought up to date here.
    showLine();
  }

  bool isDayOver() const { return race().phase == RoundOver && _round >= _rules.rounds; }

  // The line above the sea: the countdown, or the news of the race with older ones below it.
  void showLine() {
    // Held at zero, as the next notice may come a little after the time has run out.
    const auto left = formatTime(std::max(_until - getServerTime(), 0.0));
    const auto phase = race().phase;
    const auto closed = the<ActivityManager>().whyClosed(id());
    const bool hasReward = state().icon.num > 0;
    // The first case that fits wins. A closed activity comes before any phase, and the end of the
    // day must come before the pause between rounds, which has the same phase. The empty text that
    // is left lets the news through.
    std::string line = !closed.empty()             ? getLang(hasReward ? "activity_1827" : closed)
                       : _until == 0               ? getLang("activity_1821")
                       : isDayOver()               ? getLang("activity_1789")
                       : phase == RaceSignUp       ? getLang("activity_1785", left)
                       : phase == RaceStartPending ? getLang("activity_1762", left)
                       : phase == RoundOver        ? getLang("activity_1786", left)
                                                   : "";
    std::string older;
    if (line.empty() && !_news.empty()) {
      line = _news.front();
      for (std::size_t i = 1; i < _news.size(); ++i) older += _news[i] + "\n";
    }
    _line->setRich(line);
    _olderNews->setRich(older);
    _places->setRich(placesText());
  }

  // The first three, and the player's boat behind them.
  std::string placesText() const {
    constexpr int shown = 3;
    std::string text = _foot == Foot::Stand ? getLang("act12156_watching") : "";
    for (int place = 0; int lane : _view.order()) {
      const auto& boat = _view.boats().at(lane);
      const bool isOwn = boat.roleId == the<RoleManager>().getRoleId();
      if (++place > shown && !isOwn) continue;
      text += (text.empty() ? "" : "\n") + std::to_string(place) + "  " +
              colored(boat.name, isOwn ? COLOR_5 : COLOR_1);
    }
    return text;
  }

  // Between the races.

  std::int32_t chosenShip() const {
    // Besides reading, this repairs the shared choice: if the chosen ship is missing or its status
    // is not 0, the strongest one at home takes its place. A player may still have none, so
    // callers look the ship up again and check it.
    const auto& ships = the<ShipManager>();
    const auto* chosen = ships.getShipDataByIndex(race().shipIndex);
    if (!chosen || chosen->status != 0)
      race().shipIndex = ships.getMaxPowerShipIndex(ShipManager::Which::AtHome);
    return race().shipIndex;
  }

  NodeRef harbor() {
    const bool isIn = race().applyStatus == SignedUp;
    const auto index = chosenShip();
    const auto* own = the<ShipManager>().getShipDataByIndex(index);
    // doRefresh stores the ship before it builds the harbor, so a value other than 0 here is the
    // one from the latest details.
    const bool isTold = isIn && _ship != 0;  // that comes after the confirmation
    const auto* type = ShipManager::getShipCfgById(isTold ? _ship : own ? own->id : 0);
    // The server gives the speed in hundredths, so 1250 means 12.5. Before that the speed of the
    // player's own ship is shown.
    const double speed =
        isTold ? double(state().param(4)) / 100 : the<ShipManager>().getShipSudu(index);
    auto ship = column({.gap = 6, .width = 300}, {});
    if (type) {
      ship->add(make<Sprite>(look::shipPicture(look::UnitKind::Carrier, type->color, 120)));
      ship->add(richText(
          getLang("activity_1770", colored(getLang(type->name), getQualityColor3b(type->color)),
                  speedText(speed)),
          look::bodyText(17)));
    } else {
      ship->add(richText(getLang("activity_1772")));
    }
    const bool isOpen = race().phase == RaceSignUp;
    // The ship can be changed only while sign-up is open, and no longer once the player is in.
    if (isOpen && !isIn && type) {
      auto change =
          look::button(getLang("ship_32"), [] { open(FairPlayShipChooseMod{race().shipIndex}); },
                       {.kind = look::ButtonKind::Blue, .height = 40});
      change->setName("chooseCarrier");
      ship->add(change);
    } else if (!isOpen && !isIn && !isDayOver() && the<ActivityManager>().whyClosed(id()).empty()) {
      ship->add(richText(getLang("activity_1787")));
    }
    auto schedule = look::button(getLang("act12156_schedule"), [] { open(ActivityScheduleMod{}); },
                                 {.kind = look::ButtonKind::Blue, .height = 40});
    blockAfterEnd(*schedule, id());
    schedule->setName("raceSchedule");
    auto entry = column({.gap = 10, .width = 280}, {});
    // Looked for only when the player could join and has a ship; in other cases null means that
    // nothing is to be told.
    const char* problem = isOpen && !isIn && own ? problemOf(index) : nullptr;
    if (problem)
      entry->add(richText(getLang(problem), look::bodyText(18, COLOR_6)));
    else if (isOpen || race().phase == RaceStartPending)
      entry->add(make<Label>(getLang("activity_1771", state().param(3), _rules.boats),
                             look::bodyText(18)));
    if (isIn) {
      entry->add(look::honour(getLang("teamBattle_state1"), 2));
    } else {
      auto join = wideButton("warCenter_1008", [this] { signUp(); });
      join->setName("joinRace");
      join->setGrayLook(!isOpen || problem);
      entry->add(join);
    }
    entry->add(schedule);
    return row({.gap = 20}, {ship, entry});
  }

  // Gives the key of the text that says why this ship cannot be signed up, or null if it can.
  const char* problemOf(std::int32_t ship) {
    return signUpProblem(_rules, the<RoleManager>().getLevel(), state().param(3),
                         the<ShipManager>().getShipSudu(ship), race().applyStatus);
  }

  // Chooses and checks the ship again, since it may have changed after the harbor was built. The
  // sign-up itself is stored only when the answer comes.
  void signUp() {
    const auto index = chosenShip();
    const auto* ship = the<ShipManager>().getShipDataByIndex(index);
    if (!ship) return showTip("activity_1772");
    if (const char* problem = problemOf(index)) return showTip(problem);
    requestOnce<ActBeachApplyRsp>(ActBeachApplyReq{ship->id, index});
  }

  // During a race.

  NodeRef skills() {
    auto buttons = row({.gap = 50}, {});
    // Null for an unknown ship, which then simply gets no buttons.
    const auto* ship = ShipManager::getShipCfgById(_ship);
    for (auto skill :
         ship ? std::vector{ship->qtdlSkill1, ship->qtdlSkill2} : std::vector<std::int32_t>()) {
      // Numbers outside 1 to raceSkills have no button.
      if (skill < 1 || skill > raceSkills) continue;
      _skills[skill] = make<SkillButton>(state(), skill, [this, skill] { use(skill); });
      buttons->add(_skills[skill]);
    }
    return row({.gap = 40}, {_places, buttons});
  }

  // Silent after the finish, but a tap before the start gets a tip. The cooldown does not begin
  // here: onSkill starts it with the time from the server.
  void use(std::int32_t skill) const {
    if (_view.hasOwnFinished()) return;
    if (!_view.isRunning()) return showTip("conquest_29");
    requestOnce<ActBeachUseSkillRsp>(ActBeachUseSkillReq{skill}, skill);
  }

  void onSkill(const ActBeachUseSkillRsp& answer) {
    // Skills without a button are passed over, and after the finish no cooldown starts again, in
    // keeping with onNotice.
    for (const auto& [skill, nextTime] : answer.skillList)
      if (const auto button = _skills.find(skill);
          button != _skills.end() && !_view.hasOwnFinished())
        button->second->coolUntil(double(nextTime));
    // The tip appears only for a boat that is known and is not the player's own.
    const auto boat = _view.boats().find(answer.raceId);
    if (boat != _view.boats().end() && boat->second.roleId != the<RoleManager>().getRoleId())
      showTip("activity_1790", boat->second.name);
  }

  // Stands before _view, which is built from it; members are set up in the order of their
  // declaration.
  const RaceRules _rules;
  RaceView _view;
  Ref<RaceMap> _map;
  const Ref<Label> _line = make<Label>("", look::bodyText(18)),
                   _places = make<Label>("", look::bodyText(19)), _olderNews = make<Label>("");
  const BoxRef _room = stack({});
  std::map<std::int32_t, Ref<SkillButton>> _skills;
  Foot _foot = Foot::None;
  std::int32_t _ship = 0, _round = 0;
  double _until = 0;
  std::int64_t _second = 0;
  std::vector<std::string> _news;  // the latest first
};

// The best time of each player, with what it is worth.
class RaceTimes final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

 private:
  NodeRef initUI() override {
    return grow(
        column({.across = Align::Fill},
               {row({.padding = {0, 10}}, {note(getLang("activity_1822"))}), grow(_board)}));
  }

  void doRefresh() override {
    const Ranks& ranks = *state().activity().ranks();
    const auto* ranking = the<ActivityManager>().getActRankInfo(id());
    // Until a ranking is there, an empty one takes its place, and the table shows its text for no
    // lines.
    const auto known = ranking ? *ranking : ActTopRankRsp();
    // A rank outside all bands gets an empty row of rewards.
    const auto prizesOf = [this, &ranks](std::int32_t rank) {
      const auto bands = bandsOf(state(), ranks);
      const auto* band = bandOf(bands, rank, &Band::ranks);
      return rewards(band ? band->reward : std::vector<ItemCount>(), {.side = 46, .gap = 4});
    };
    const auto lineOf = [prizesOf](const RankData& row) {
      RankLine line{.rank = row.rank,
                    .name = row.name,
                    .playerId = row.id,
                    .cells = {getLang(row.value2), formatTime(double(row.value))},
                    .isOwn = row.value3 == 1};
      // The prizes are made when the board calls this, which may be after doRefresh has ended. The
      // ranks are held by reference, so they must still exist then.
      line.last = [prizesOf, rank = row.rank] { return prizesOf(rank); };
      return line;
    };
    const auto& self = known.selfRank;
    // A time of 0 means that the player has none yet: dashes fill the cells, a hint stands below
    // them and no prizes are shown beside the claim button.
    const bool hasRaced = self.value > 0;
    const std::vector ownCells{hasRaced ? getLang(self.value2) : "--",
                               hasRaced ? formatTime(double(self.value)) : "--"};
    auto claim = row({.gap = 12}, {rankClaimButton(state(), ranks)});
    if (hasRaced)
      claim =
          row({.gap = 12},
              {column({.gap = 2}, {make<Label>(getLang("activity_1815"), look::outlinedText(15)),
                                   prizesOf(self.rank)}),
               claim});
    // Three columns face two cells in each line; the third is filled by the prizes in `last`.
    _board->show({.nameTitle = "rank_role_name",
                  .columns = {{"activity_1767", 106}, {"activity_1768", 72}, {"common_10015", 150}},
                  .lines = rankLines(known.rankList, lineOf),
                  .own = RankLine{.rank = self.rank,
                                  .name = self.name,
                                  .cells = ownCells,
                                  .below = hasRaced ? "" : getLang("activity_1816")},
                  .action = claim,
                  .rowHeight = 72,
                  .none = "cityBattle_1070"});
  }

  const Ref<RankBoard> _board = make<RankBoard>();
};

// Ties both pages to the activity's id. Nothing here refers to the row by name; it takes effect by
// being constructed.
const ViewRow boatRace(YYHD_ACT_12156_ID, {.pages = {{"activity_1845", pageOf<RacePage>},
                                                     {"activity_1766", pageOf<RaceTimes>}}});

}  // namespace
}  // namespace kite::activity
