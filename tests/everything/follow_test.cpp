#include <gtest/gtest.h>

#include <regex>

#include "app/tap_witness.h"
#include "app/tour.h"
#include "engine/log.h"
#include "engine/pen.h"
#include "in_copy.h"
#include "kite/config/armory/armory.h"
#include "kite/config/calendar.h"
#include "kite/event/activity/rank.h"
#include "kite/message/city/city_expand.h"
#include "kite/message/equip/commander_equip.h"
#include "kite/message/role/role.h"
#include "kite/message/ship/crystal.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/check_box.h"
#include "look/widgets/edit_field.h"
#include "look/widgets/slider.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "touchable.h"
#include "visitor.h"

// What stays on the screen while the world changes. ONLY=Trade limits the walks to the windows with
// that in their names.
namespace kite {
namespace {

using engine::Node;

// The texts on the screen, with their colors.
class Sight final : public engine::Pen {
 public:
  explicit Sight(const Node& root) { look(root); }
  void picture(const engine::PictureRef& picture, engine::Rect, engine::Color,
               engine::Blend) override {
    drawn.insert(_text + "\n" + picture->name);
  }
  void sector(const engine::PictureRef&, engine::Rect, double, double) override {}
  void fill(engine::Rect, engine::Color) override {}

  std::multiset<std::string> drawn;

 private:
  void look(const Node& node) {
    if (!node.visible() || node.opacity() == 0 || node.scale() == engine::Point{}) return;
    if (node.name() == "winners") return;  // news of others, which run on
    static const std::regex time("[0-9]:[0-9][0-9]");
    _text = node.text();
    const bool counts = !_text.empty() && _text != getLang("kit_new");
    if (counts && !std::regex_search(_text, time)) node.draw(*this);
    for (const auto& child : node.children()) look(*child);
  }
  std::string _text;
};

std::string firstLines(const std::multiset<std::string>& some,
                       const std::multiset<std::string>& others) {
  std::string lines;
  std::vector<std::string> alone;
  std::ranges::set_difference(some, others, std::back_inserter(alone));
  for (const auto& one : alone) lines += "  " + one.substr(0, one.find('\n')) + "\n";
  return lines;
}

struct Follower : Visitor {
  // The windows to open, without those that are no window of the game itself.
  template <class Visit>
  void onEachWindow(const Visit& visit) {
    for (const auto& [name, row] : moduleTable()) {
      if (!isWindow(name) || name.find(given("ONLY")) == name.npos) continue;
      SCOPED_TRACE(name);
      clear();
      ASSERT_TRUE(inGame());
      visit(name);
    }
  }
  static bool isWindow(std::string_view name) {
    const int layer = moduleTable().at(name).onLayer;
    return layer == FRAME_LAYER || layer == ALERT_LAYER;
  }
  void playOn(double seconds) { Visitor::playOn(seconds, true, 0.1); }

  void openAt(std::string_view name, std::size_t tab, const std::any& data = {}) {
    the<ModuleManager>().open(name, data);
    playOn(0.7);
    if (tab > 0 && tab < tabs().size()) press(*tabs()[tab]);
    playOn(2);
  }
};

// Looks into every window, first with the load data of one opened by its name, then with that of
// the first button that leads there.
struct Explorer : Follower {
  struct Means {
    std::array<std::int64_t, 7> money;
    server::Bag bag;
    server::Armory armory;
    server::Contribution contribution;
  };
  static constexpr std::array money{&Role::jinBi, &Role::baoShi, &Role::tie,      &Role::you,
                                    &Role::tong,  &Role::gui,    &Role::nengLiang};

  Explorer() {
    server.change(id, [&](server::Player& p) {
      // Wars have come to their results.
      for (const auto& event : config<CalendarCfg>())
        if (!activity::findActivity(event.id) && !event.stages.empty())
          server::runCommand(p, "stage " + std::to_string(event.id) + " " +
                                    std::to_string(event.stages.back().state));
      for (const auto& item : config<DaoJbiaoCfg>())
        if (item.bag_type == 1 && !resourceItem(item.id)) server::give(p, item.id, 3);
      poor = {{7, 7, 7, 7, 7, 7, 7},
              p.get<server::Bag>(),
              p.get<server::Armory>(),
              p.get<server::Contribution>()};
    });
    // Units on a march count for power, which is no matter here.
    rich = poor;
    for (auto& [place, item] : rich.bag.base) item.count += 543;
    for (const auto& unit : config<WuQiCfg>())
      if (unit.index != 0 && unit.shifoutupo != 1) {
        rich.armory.stock[unit.id] += 321;
        poor.armory.away[unit.id] += 321;
      }
    rich.contribution.points += 765432;
    rich.money = {54321, 543210000, 543210000, 543210000, 543210000, 543210000, 77};
    setMeans(rich);
    the<EventManager>().addEventListener<EventName::MODULE_OPEN_CHECK>(owner, [this](auto& check) {
      if (isWindow(check.moduleName) && check.loadData.has_value() &&
          known.emplace(check.moduleName).second)
        found.emplace_back(check.moduleName, check.loadData);
    });
    the<EventManager>().addEventListener<EventName::NET_SENT>(owner, [this](auto& request) {
      if (request.message != "FetchServerTimeReq") sent += ' ' + std::string(request.message);
    });
    the<EventManager>().addEventListener<ErrCodeNotify>(owner, [this] { isRefused = true; });
  }

  void setMeans(const Means& means) {
    server.change(id, [&](server::Player& p) {
      for (std::size_t i = 0; i < money.size(); ++i) p.role.*money[i] = means.money[i];
      p.get<server::Bag>() = means.bag;
      p.get<server::Armory>() = means.armory;
      p.get<server::Contribution>() = means.contribution;
    });
  }
  std::multiset<std::string> seen(std::string_view name) {
    the<TipsWordManager>().clear();
    stage.root().layoutNow();
    auto* window = the<ModuleManager>().getModule(name);
    return window && the<ModuleManager>().isOpen(name) ? Sight(window->getRoot()).drawn
                                                       : std::multiset<std::string>();
  }

  // What a window shows of an earlier time when the player comes to means while it is open.
  std::string staleAmounts(std::string_view name, const std::any& data) {
    // Other tips, times in words, and a battle that goes on.
    if (name == "NoticeMod" || name == "RecommendPlayMod" || name == "FightMod") return {};
    std::string stale;
    for (std::size_t tab = 0, count = 1; tab < count; ++tab) {
      openAt(name, tab, data);  // what is new has been seen
      clear();
      setMeans(poor);
      playOn(0.5);
      openAt(name, tab, data);
      if (tab == 0) count = std::max<std::size_t>(tabs().size(), 1);
      setMeans(rich);
      playOn(1);
      const auto late = seen(name);
      clear();
      openAt(name, tab, data);
      const auto fresh = seen(name);
      clear();
      if (!late.empty() && !fresh.empty() && late != fresh)
        stale += "in tab " + std::to_string(tab + 1) + " it still shows\n" +
                 firstLines(late, fresh) + "in place of\n" + firstLines(fresh, late);
    }
    return stale;
  }

  // Taps once whatever can be tapped there, and in what that opens above it. Tells what the window
  // shows only after a refresh.
  std::string missedByTaps(std::string_view name, const std::any& data) {
    constexpr int most = 60;
    // Gray because there is nothing to see, claim or mark.
    static const std::set<std::string_view> harmless{" ArmyWarFlowerInfoReq", " HunterPanelReq",
                                                     " ReadMailReq"};
    // The answer says all that there is to say.
    constexpr std::array explained{Code::EmptyLoadout, Code::NoCrystalPreset, Code::CityPubClosed};
    std::string missed;
    std::set<std::string> tapped;
    std::size_t tab = 0;
    openAt(name, tab, data);
    missed += missedAfter("its opening");
    for (int taps = 0; taps < most && inGame(); ++taps) {
      const auto next = untapped(tapped);
      if (!next) {  // a pop-up is left, or the window itself
        stage.key(engine::Key::Back);
        playOn(0.4);
        if (!the<ModuleManager>().isOpen(name)) break;
        continue;
      }
      const auto label = wordsOf(*next).empty() ? next->name() : wordsOf(*next);
      const auto all = tabs();
      if (const auto at = std::ranges::find(all, next.get()); at != all.end())
        tab = std::size_t(at - all.begin());
      auto* button = dynamic_cast<look::Button*>(next.get());
      const bool isGray = button && button->isGray();
      const auto ahead = found.size();
      if (isGray) button->setGrayLook(true);  // it takes presses now
      sent.clear();
      isRefused = false;
      witness.taps(*next, wordsOf(stage.root()));
      press(*next);
      playOn(1);
      for (; isGray && found.size() > ahead; found.pop_back())
        known.erase(known.find(found.back().first));
      if (isGray && !sent.empty() && !harmless.contains(sent) && !isRefused)
        missed += '"' + label + "\" is gray, but the server grants" + sent + '\n';
      for (const auto code : explained) witness.reads(getLang("error_" + std::to_string(code)));
      if (const auto wrong = witness.problem(); data.has_value() && !wrong.empty())
        missed += "after \"" + label + "\" " + wrong + '\n';
      missed += missedAfter(label);
      for (const auto& [other, row] : moduleTable())
        if (other != name && isWindow(other) && the<ModuleManager>().isOpen(other))
          the<ModuleManager>().close(other);
      playOn(0.2);
      if (!the<ModuleManager>().isOpen(name)) openAt(name, tab, data);
    }
    clear();
    return missed;
  }
  std::string missedAfter(const std::string& deed) {
    constexpr auto fault = "The local server refuses a request";
    if (engine::logCount(fault) > faults)
      return ++faults, "after \"" + deed + "\" the server makes a mistake\n";
    const auto shown = [this] {
      the<TipsWordManager>().clear();
      return wordsOf(stage.root());
    };
    for (int tries = 0; tries < 10; ++tries) {
      const auto before = shown();
      playOn(0.1);
      if (shown() != before) continue;
      const auto missed = app::missedEvent(stage);
      return missed.empty() ? "" : "after \"" + deed + "\" " + missed + "\n";
    }
    return {};
  }
  // Tabs come last. Rows of a list are alike: one is enough.
  engine::NodeRef untapped(std::set<std::string>& tapped) {
    engine::NodeRef tab;
    std::string nameOfTab;
    for (const auto& node : touchable(stage)) {
      const auto* window = windowOf(*node, stage.root());
      const auto* layer = window->parent();
      const bool isAlert = layer == the<LayerManager>().getLayer(ALERT_LAYER);
      if (!leadsOn(*node) || (!isAlert && layer != the<LayerManager>().getLayer(FRAME_LAYER)))
        continue;
      // Whoever does not want to be asked today is not asked.
      if (isAlert && dynamic_cast<const look::CheckBox*>(node.get())) continue;
      const auto* button = dynamic_cast<const look::Button*>(node.get());
      const bool isTab = dynamic_cast<const look::Tab*>(node.get());
      const bool hasWords = button || isTab;
      std::string sign =
          wordsOf(*window).substr(0, 60) + (hasWords ? wordsOf(*node) : node->name());
      std::erase_if(sign, [](char c) { return c >= '0' && c <= '9'; });
      if (button && button->isGray()) sign += " gray";
      if (!hasWords) sign += std::to_string(std::lround(node->size().width));
      if (tapped.contains(sign) || !reachable(stage, node)) continue;
      if (!isTab) return tapped.insert(sign), node;
      if (!tab) tab = node, nameOfTab = sign;
    }
    if (tab) tapped.insert(nameOfTab);
    return tab;
  }

  std::string explore(std::string_view name) {
    std::string told;
    for (found = {{name, {}}}; !found.empty();) {
      const auto [window, data] = found.front();
      found.pop_front();
      // The taps come first, while nothing that the window asks for is known yet.
      auto problems = missedByTaps(window, data);
      problems += staleAmounts(window, data);
      if (!problems.empty()) told += std::string(window) + ": " + problems;
    }
    clear();
    return told;
  }

  Means poor, rich;
  std::deque<std::pair<std::string_view, std::any>> found;
  std::set<std::string, std::less<>> known;  // that buttons have led to
  std::string sent;
  bool isRefused = false;
  app::TapWitness witness;
  std::size_t faults = 0;
  engine::Owner owner;
};

// Each window is explored in a copy of the game, since its buttons may do anything.
TEST_F(Explorer, FindsEveryWindowUpToDate) {
  onEachWindow([&](std::string_view name) {
    if (known.contains(name)) return;
    const auto told = inCopy(
        std::string(name),
        [&] {
          const auto before = known;
          auto problems = explore(name);
          for (const auto& other : known)
            if (!before.contains(other)) problems += "\n@" + other;
          return problems;
        },
        600);
    std::istringstream lines(told);
    std::string problems;
    for (std::string line; std::getline(lines, line);)
      if (line.starts_with('@'))
        known.insert(line.substr(1));
      else if (!line.empty())
        problems += line + '\n';
    EXPECT_EQ(problems, "");
  });
}

TEST_F(Follower, AsksAgainForOpenRankingsWhenTheirEventIsOver) {
  struct Case {
    const char* window;
    std::size_t tab;
    const char *ends, *asked;
    std::any data = {};
  };
  std::string sent;
  engine::Owner owner;
  the<EventManager>().addEventListener<EventName::NET_SENT>(
      owner, [&](auto& request) { sent += std::string(request.message) + " "; });
  for (const auto& [window, tab, ends, asked, data] : std::initializer_list<Case>{
           {"DailyDrawRankMod", 0, "12020 2", "ActTopRankReq", DailyDrawRankMod{12020, 1}},
           {"PirateSiegeMod", 1, "12147 0", "PirateSiegeRankReq"},
           {"WorldBossRankMod", 0, "1210 0", "WorldBossRankReq"},
           {"CapitalWarMod", 1, "153 1", "CityCapitalRankInfoReq"}}) {
    SCOPED_TRACE(window);
    clear();
    openAt(window, tab, data);
    EXPECT_NE(sent.find(asked), sent.npos) << "only " << sent;
    sent.clear();
    server.change(id, [&](auto& p) { server::runCommand(p, std::string("stage ") + ends); });
    playOn(3);
    EXPECT_NE(sent.find(asked), sent.npos) << "only " << sent;
  }
}

TEST_F(Follower, KeepsAtMidnightWhatWasTypedOrChosen) {
  const auto inputs = [this](bool changes) {
    std::vector<std::string> values;
    std::vector<engine::NodeRef> found;
    walk(stage.root(), [&](const Node& node) { found.emplace_back(const_cast<Node*>(&node)); });
    for (const auto& node : found) {
      if (auto* field = dynamic_cast<look::EditField*>(node.get())) {
        if (changes) field->insert("7");
        values.push_back(field->value());
      } else if (auto* slider = dynamic_cast<look::Slider*>(node.get())) {
        if (changes) slider->setValue(slider->value() > 1 ? slider->value() - 1 : 2);
        values.push_back(std::to_string(slider->value()));
      } else if (auto* box = dynamic_cast<look::CheckBox*>(node.get())) {
        if (changes) press(*box);
        values.push_back(box->on() ? "on" : "off");
      }
    }
    return values;
  };
  onEachWindow([&](std::string_view name) {
    if (name == "DevelopPaceMod") return;  // its box goes once it is ticked
    for (std::size_t tab = 0, count = 1; tab < count; ++tab) {
      openAt(name, tab);
      if (tab == 0) count = std::max<std::size_t>(tabs().size(), 1);
      inputs(true);
      playOn(1);
      const auto before = inputs(false);
      the<EventManager>().dispatchEvent(TimeTriggerNotify{});
      playOn(2.5);
      if (the<ModuleManager>().isOpen(name))
        EXPECT_EQ(inputs(false), before) << "in tab " << tab + 1;
      clear();
    }
  });
}

}  // namespace
}  // namespace kite
