/*
 * Shows the drill bosses as a carousel, with the state of the drill and its buttons below, and
 * adds this page to the corps chapter window and a row to the war center. Both read the record
 * kept by drill(); a CorpsBossInfoRsp redraws the page. The selected position, counted from 1,
 * links the parts: turning changes it, arrange places the cards by it, and the button that sets a
 * drill uses it. A timer redraws the page when a planned drill begins.
 */
#include "kite/core/clock.h"
#include "kite/event/campaign/chapter.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/drill/drill_parts.h"
#include "kite/module/corps_module/jt_chapter_tabs.h"
#include "kite/module/data_window.h"
#include "kite/module/page_banner.h"
#include "kite/module/pager.h"
#include "kite/module/phone_height.h"
#include "kite/module/war_module/war_center.h"
#include "kite/rule/common.h"
#include "look/festive/banner.h"

namespace kite {
namespace {

using namespace engine;

// The distance between card centres. On the 640 wide stage the neighbours' centres lie at -80 and
// 720, outside it, so only their inner parts can show.
constexpr float cardPitch = 400;

// Taller phones show more of the boss.
float artHeight() { return std::min(grownHeight(320), 440.f); }
// The 220 beyond the art leave room for the title, the rewards and the button of a card.
Size stageSize() { return {640, artHeight() + 220}; }

// A boss's position is its index here plus 1. The cards, whyNoDrill and the button that sets a
// drill all rely on this same order.
std::vector<JunTuanYanXiCfg> bosses() {
  std::vector<JunTuanYanXiCfg> all;
  for (const auto& boss : config<JunTuanYanXiCfg>()) all.push_back(boss);
  return all;
}

NodeRef bossCard(const JunTuanYanXiCfg& boss, int position) {
  const auto level = drill().getOneBossLvById(boss.id);
  // Type and level are copied, since the closure outlives the boss reference. The button and a tap
  // on the picture share it.
  const auto preview = [type = boss.type, level] { open(TeamYanxiRewardMod{type, level}); };
  auto art = make<Sprite>(
      look::festive::heroPlate(look::festive::recipeOf(boss.picture, boss.id), {356, artHeight()}));
  auto picture = stack({art});
  // A closed boss keeps its card, darkened and with a padlock. Its own opening condition is shown
  // only if getLastBossIsActivity holds; otherwise a general text is.
  if (!drill().isBossActivity(boss)) {
    art->setFilter({0.35f, 0.37f, 0.42f});
    const auto why =
        getLang(drill().getLastBossIsActivity(boss) ? boss.open_condition : "team_1168");
    picture->add(column({.gap = 8}, {brassIcon("padlock", 72),
                                     look::pill({make<Label>(why, look::bodyText(17))}, 36)}));
  }
  // There may be no rewards for this type and level; the card then gets an empty strip.
  const auto* pays = drillRewards(boss.type, level);
  const auto title = "(" + numToChineseNum(position) + ") " + getLang(boss.name) + " " +
                     colored(getLang("codeWord_132", level), COLOR_5);
  auto card =
      look::panel({.gap = 12, .padding = 12},
                  {richText(title, look::bodyText(24)), picture,
                   rewards(pays ? pays->reward_show : std::vector<ItemCount>(), {.side = 68}),
                   look::button(getLang("common_10003"), preview,
                                {.kind = look::ButtonKind::Blue, .height = 48, .width = 180})});
  onTap(*picture, preview);
  return card;
}

// Days are counted from wday 2, which gives 0, to wday 1, which gives 6. At wday 4, 06:30, two
// days and 23400 seconds have passed, so 604800 - 196200 = 408600 are left. Seconds within the
// minute are not counted.
double secondsToEndOfWeek() {
  const auto now = calendar(getServerTime());
  return 604800 - ((now.wday + 5) % 7 * 86400 + now.hour * 3600 + now.min * 60);
}

// Why no drill against the boss at this position can be scheduled now; nothing if one can.
std::string whyNoDrill(int position) {
  // Without a record the defaults of an empty one are tested. The position must be at least 1, as
  // only its upper end is checked before indexing. Some results are text keys, while those with a
  // time are finished texts.
  const auto info = drill().getTeamBossInfo().value_or(CorpsBossInfoRsp{});
  const auto rest = double(info.challengeTime) - getServerTime();
  const auto all = bosses();
  if (!TeamManager::isChief()) return "team_yanxi_8";
  if (position > std::ssize(all) || !drill().isBossActivity(all[std::size_t(position - 1)]))
    return "team_yanxi_35";
  if (info.corpsBossTimes <= 0) return getLang("team_yanxi_2", formatTime(secondsToEndOfWeek()));
  if (info.actBossId != 0) return "team_yanxi_10";
  return rest > 0 ? getLang("team_yanxi_42", formatTime(rest)) : "";
}

std::string plannedDrill(const CorpsBossInfoRsp& info) {
  return getLang("team_yanxi_4", nameOf(info.actBossId), drill().getOneBossLvById(info.actBossId),
                 sharedTime(getLang("team_yanxi_41"), double(info.startTime)));
}

// The drill tab: the bosses on a carousel, above the drill that is set or the button that sets one.
class YanxiPanel final : public BasePage {
 public:
  // Zero makes the next opening start at getMaxBossPos() again.
  void unload() override {
    _selected = 0;
    BasePage::unload();
  }

 private:
  void registerAll() override {
    _movesUntil = 0;
    addCaller(
        "start",
        [this] {
          // The flag holds what the last refresh drew. When the start time passes, the two differ
          // once; doRefresh then updates the flag, so the page isn't redrawn at every tick.
          if (_isAwaitingStart && !isAwaitingStart()) refresh();
        },
        0, 1);
  }

  NodeRef initUI() override {
    auto stage = make<Node>();
    stage->setSize(stageSize());
    stage->setClipped(true);
    stage->add(_cards);
    // More than 10 sideways counts as a swipe; less leaves the touch to the card, whose picture
    // opens the rewards on a tap.
    const auto isSwipe = [](const Touch& touch) { return std::abs(touch.moved().x) > 10; };
    stage->listen({.began = {},
                   .moved =
                       [=, &stage = *stage](const Touch& touch) {
                         // Claiming the finger gives the stage the rest of the gesture. The stage
                         // is captured by reference, since it holds this closure itself.
                         if (isSwipe(touch)) stage.stage()->claim(touch.finger, stage);
                       },
                   .ended =
                       [=, this](const Touch& touch) {
                         // Moving the finger left brings in the next card, from the right.
                         if (isSwipe(touch)) turn(touch.moved().x < 0 ? 1 : -1);
                       },
                   .drags = true});
    for (const int step : {-1, 1}) {
      // Step -1 gives index 0 and step 1 gives index 1, the order arrange expects.
      auto& arrow = _arrows[step > 0] = turnArrow(step, [=, this] {
        the<AudioManager>().playAudio(1005);
        turn(step);
      });
      arrow->setName(step < 0 ? "previousBoss" : "nextBoss");
    }
    auto carousel =
        stack({stage, grow(row({.padding = {14, 0}}, {_arrows[0], space(), _arrows[1]}))});
    auto head = row({.gap = 12, .padding = {20, 6, 14, 0}, .height = 60},
                    {_attempts, space(),
                     helpButton("YanxiPanel:onClickTips",
                                getLang("juntuanyanxitips", commonCfg("drillAttempts"),
                                        commonCfg("drillSeconds") / 60))});
    auto banner = pageBanner("jade radar radar-dish",
                             {getLang("team_yanxi_title"), getLang("team_yanxi_text")});
    return grow(column({.across = Align::Fill}, {banner, head, grow(stack({carousel})), _foot}));
  }

  void doRefresh() override {
    const auto& info = drill().getTeamBossInfo();
    _cards->removeChildren();
    // arrange works on _shown, so it must be emptied together with the children of _cards.
    _shown.clear();
    _foot->removeChildren();
    if (info) {
      // Only an unset position is filled in, so a refresh leaves the player at the boss being
      // looked at.
      if (_selected == 0) _selected = drill().getMaxBossPos();
      // The card is built before it is appended, so the size plus 1 is its own position: 1 for the
      // first.
      for (const auto& boss : bosses())
        _cards->add(_shown.emplace_back(bossCard(boss, int(_shown.size()) + 1)));
      _attempts->setRich(colored(getLang("team_yanxi_1", info->corpsBossTimes),
                                 info->corpsBossTimes > 0 ? COLOR_1 : COLOR_6));
      _isAwaitingStart = isAwaitingStart();
      _foot->add(row({.height = 44}, {stateLine(*info)}));
      _foot->add(look::bottomBar(buttons(*info)));
    }
    // New cards have no earlier place to slide from, so they are set down at once. Before the
    // first record there are no cards, and this hides both arrows.
    arrange(0);
  }

  // At the exact start time the drill counts as begun, as in drillStatus.
  static bool isAwaitingStart() {
    const auto& info = drill().getTeamBossInfo();
    return info && info->actBossId != 0 && double(info->startTime) > getServerTime();
  }

  static NodeRef stateLine(const CorpsBossInfoRsp& info) {
    if (isAwaitingStart()) return make<Label>(plannedDrill(info), look::bodyText(20, COLOR_5));
    // This is the same challengeTime that whyNoDrill tests, so the line is empty once the waiting
    // time no longer blocks a drill.
    return countdownTo(double(info.challengeTime), [](double left) {
      return left > 0 ? getLang("team_yanxi_45", formatTime(left)) : std::string();
    });
  }

  Nodes buttons(const CorpsBossInfoRsp& info) {
    using enum look::ButtonKind;
    Nodes all;
    const auto add = [&](const char* key, look::ButtonKind kind, std::function<void()> pressed) {
      auto button = wideButton(key, std::move(pressed), kind, 196);
      all.push_back(button);
      return button;
    };
    if (info.hasReward) add("team_yanxi_29", Green, [] { drill().reqCorpsBossRewardInfoReq(); });
    if (info.actBossId == 0 || info.startTime == 0) {
      // The button gets no action of its own because pressUnless supplies it. Both closures read
      // _selected when they run, which matters because turning the carousel doesn't rebuild the
      // buttons.
      pressUnless([this] { return whyNoDrill(_selected); }, add("team_yanxi_3", Yellow, {}),
                  [this] { open(TeamYanxiTimeMod{bosses()[std::size_t(_selected - 1)].id}); });
      return all;
    }
    // The briefing gives way while a reward is waiting, so the two buttons don't appear together.
    if (!info.hasReward) add("team_yanxi_briefing", Blue, [] { drill().reqCorpsBossActInfoReq(); });
    if (TeamManager::isTeamOfficial())
      add("team_yanxi_rally", Blue, [] { drill().reqCorpsBossAssemblyReq(); });
    if (!isAwaitingStart())
      add("warCenter_1011", Yellow, [pos = info.actBossXY] { goToDrill(pos); });
    return all;
  }

  void turn(int step) {
    constexpr double seconds = 0.3;
    const int wanted = _selected + step;
    // Turns are ignored while the 0.3 seconds of the last one run, and beyond the ends: with five
    // cards, a step forward from 5 wants 6 and does nothing.
    if (getServerTime() < _movesUntil || wanted < 1 || wanted > std::ssize(_shown)) return;
    _selected = wanted;
    _movesUntil = getServerTime() + seconds;
    arrange(seconds);
  }

  void arrange(double seconds) {
    for (int position = 1; position <= std::ssize(_shown); ++position) {
      Node& card = *_shown[std::size_t(position - 1)];
      // With position 2 selected, cards 1, 2 and 3 stand at x = -80, 320 and 720.
      const Point place{stageSize().width / 2 + float(position - _selected) * cardPitch,
                        stageSize().height / 2};
      const float scale = position == _selected ? 1 : 0.9f;
      setGray(card, position != _selected);
      if (seconds > 0) {
        card.run(moveTo(seconds, place), "move");
        card.run(scaleTo(seconds, scale), "scale");
      } else {
        card.setPosition(place.x, place.y);
        card.setScale(scale);
      }
    }
    _arrows[0]->setVisible(_selected > 1);
    _arrows[1]->setVisible(_selected < std::ssize(_shown));
  }

  const NodeRef _cards = make<Node>();
  const BoxRef _foot = column({.across = Align::Fill}, {});
  const Ref<Label> _attempts = make<Label>("", look::bodyText(21));
  std::array<NodeRef, 2> _arrows;
  Nodes _shown;
  int _selected = 0;  // from 1
  double _movesUntil = 0;
  bool _isAwaitingStart = false;
};

// Returns a value only so that it can run as the initializer of a static object, before any window
// is opened.
bool hostDrillTab() {
  jtChapterTabs().drill = {.page = [] { return std::make_unique<YanxiPanel>(); },
                           .chosen = [] { drill().reqCorpsBossInfoReq(); },
                           .badge = [] { return drill().getWaiting(); }};
  jtChapterTabs().refreshOn.push_back(messages<CorpsBossInfoRsp>());
  return true;
}
[[maybe_unused]] const bool isHosted = hostDrillTab();

// The order matters: a missing record or a low corps level comes first, then no drill set, then a
// running one. What remains is a drill that is still to start.
std::string drillStatus() {
  const auto& info = drill().getTeamBossInfo();
  if (!info || team().getTeamLevel() < drillCorpsLevel)
    return getLang("team_yanxi_47", drillCorpsLevel);
  if (info->actBossId == 0) return getLang("team_yanxi_1", info->corpsBossTimes);
  if (double(info->startTime) <= getServerTime()) return getLang("warCenter_running");
  return getLang("team_yanxi_starts",
                 sharedTime(getLang("team_yanxi_41"), double(info->startTime)));
}

const WarCenterRow<> centerRow{{.name = "drill",
                                .title = "team_yanxi_title",
                                .text = "team_yanxi_text",
                                .picture = "ember radar battle-tank",
                                .order = 50,
                                .go = [] { open(JTChapterMod{2}); },
                                .status = drillStatus,
                                .badge = [] { return drill().getWaiting(); }}};

}  // namespace
}  // namespace kite
