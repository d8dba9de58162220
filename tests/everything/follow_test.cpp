/*
 * Compares what an open window shows after a change with what it ought to show. The first test
 * changes a player's means on the server under an open window, then opens the window afresh and
 * expects the same sight. The second listens to outgoing requests and expects a ranking to be
 * asked for again when its event moves on. The third alters the input widgets and expects their
 * values to outlast a TimeTriggerNotify. Follower supplies the walk over windows and tabs, and
 * Sight turns a window into a multiset of texts that can be compared.
 */
#include <gtest/gtest.h>

#include <regex>

#include "engine/pen.h"
#include "given.h"
#include "kite/config/armory/armory.h"
#include "kite/event/activity/rank.h"
#include "kite/message/role/role.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/check_box.h"
#include "look/widgets/edit_field.h"
#include "look/widgets/slider.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "visitor.h"

// What stays on the screen while the world changes. ONLY=Trade limits both tests to the windows
// with that in their names.
namespace kite {
namespace {

using engine::Node;

// The texts on the screen, with their colors.
class Sight final : public engine::Pen {
 public:
  explicit Sight(const Node& root) { look(root); }
  void picture(const engine::PictureRef& picture, engine::Rect, engine::Color,
               engine::Blend) override {
    // Runs inside node.draw, called from look, which has just put the node's text into _text. Each
    // entry is thus the text, a line break and the picture's name, and a text shown twice counts
    // twice.
    drawn.insert(_text + "\n" + picture->name);
  }
  void sector(const engine::PictureRef&, engine::Rect, double, double) override {}
  void fill(engine::Rect, engine::Color) override {}

  std::multiset<std::string> drawn;

 private:
  void look(const Node& node) {
    // A hidden node hides all below it, so the whole branch is left out.
    if (!node.visible() || node.opacity() == 0 || node.scale() == engine::Point{}) return;
    static const std::regex time("[0-9]:[0-9][0-9]");
    _text = node.text();
    const bool counts = !_text.empty() && _text != getLang("kit_new");
    // Texts with a running time, such as "1:05", would differ between two looks for no other
    // reason than the time passed. Their children are still visited.
    if (counts && !std::regex_search(_text, time)) node.draw(*this);
    for (const auto& child : node.children()) look(*child);
  }
  std::string _text;
};

struct Follower : Visitor {
  // The part of a player that the first test swaps as a whole; money[i] belongs to the role field
  // at the same place in Follower::money.
  struct Means {
    std::array<std::int64_t, 7> money;
    server::Bag bag;
    server::Armory armory;
    server::Contribution contribution;
  };
  static constexpr std::array money{&Role::jinBi, &Role::baoShi, &Role::tie,      &Role::you,
                                    &Role::tong,  &Role::gui,    &Role::nengLiang};

  // The windows to open, without those that are no window of the game itself.
  template <class Visit>
  void onEachWindow(const Visit& visit) {
    for (const auto& [name, row] : moduleTable()) {
      if (row.onLayer != FRAME_LAYER && row.onLayer != ALERT_LAYER) continue;
      if (name.find(given("ONLY")) == name.npos) continue;
      SCOPED_TRACE(name);
      clear();
      // A failure here returns from onEachWindow itself and so ends the walk, while a return
      // inside visit only skips to the next window.
      ASSERT_TRUE(inGame());
      visit(name);
    }
  }
  void playOn(double seconds) { Visitor::playOn(seconds, true, 0.1); }

  void openAt(std::string_view name, std::size_t tab, const std::any& data = {}) {
    the<ModuleManager>().open(name, data);
    // The tabs have to be on the stage before one can be pressed. Tab 0 is taken to be open
    // already, and a tab beyond the last is ignored.
    playOn(0.7);
    if (tab > 0 && tab < tabs().size()) press(*tabs()[tab]);
    playOn(2);
  }
  // Gives an empty set when the window is not open, which the caller takes as nothing to compare.
  std::multiset<std::string> seen(std::string_view name) {
    the<TipsWordManager>().clear();
    stage.root().layoutNow();
    auto* window = the<ModuleManager>().getModule(name);
    return window && the<ModuleManager>().isOpen(name) ? Sight(window->getRoot()).drawn
                                                       : std::multiset<std::string>();
  }
};

// Lists what is in some but not in others. An entry is cut at its first line break, which drops
// the picture's name and, in a longer text, the further lines.
std::string firstLines(const std::multiset<std::string>& some,
                       const std::multiset<std::string>& others) {
  std::string lines;
  std::vector<std::string> alone;
  std::ranges::set_difference(some, others, std::back_inserter(alone));
  for (const auto& one : alone) lines += "  " + one.substr(0, one.find('\n')) + "\n";
  return lines;
}

TEST_F(Follower, ReadsInEveryWindowWhatIsOwnedNow) {
  Means poor;
  const auto setMeans = [&](const Means& means) {
    server.change(id, [&](server::Player& p) {
      for (std::size_t i = 0; i < money.size(); ++i) p.role.*money[i] = means.money[i];
      p.get<server::Bag>() = means.bag;
      p.get<server::Armory>() = means.armory;
      p.get<server::Contribution>() = means.contribution;
    });
  };
  server.change(id, [&](server::Player& p) {
    // Only places already in the bag are raised for rich below, so what is given here decides
    // which items can differ.
    for (const auto& item : config<DaoJbiaoCfg>())
      if (item.bag_type == 1 && !resourceItem(item.id)) server::give(p, item.id, 3);
    poor = {{7, 7, 7, 7, 7, 7, 7},
            p.get<server::Bag>(),
            p.get<server::Armory>(),
            p.get<server::Contribution>()};
  });
  // Units on a march count for power, which is no matter here.
  Means rich = poor;
  for (auto& [place, item] : rich.bag.base) item.count += 543;
  for (const auto& unit : config<WuQiCfg>())
    if (unit.index != 0 && unit.shifoutupo != 1) {
      // Rich was copied before this loop, so he has 321 more in stock while poor has 321 more
      // away, and the sum of both is equal for the two.
      rich.armory.stock[unit.id] += 321;
      poor.armory.away[unit.id] += 321;
    }
  rich.contribution.points += 765432;
  rich.money = {54321, 543210000, 543210000, 543210000, 543210000, 543210000, 77};

  onEachWindow([&](std::string_view name) {
    if (name == "NoticeMod" || name == "RecommendPlayMod") return;  // another tip; seconds in words
    for (std::size_t tab = 0, count = 1; tab < count; ++tab) {
      openAt(name, tab);  // what is new has been seen
      clear();
      setMeans(poor);
      playOn(0.5);
      openAt(name, tab);
      // The number of tabs is known only once the window is open, so the loop starts with a count
      // of 1. A window with three tabs is then visited for 0, 1 and 2, one without tabs just once.
      if (tab == 0) count = std::max<std::size_t>(tabs().size(), 1);
      // The window stays open during this change. It has a second to follow before it is compared
      // with a fresh opening under the same means.
      setMeans(rich);
      playOn(1);
      const auto late = seen(name);
      clear();
      openAt(name, tab);
      const auto fresh = seen(name);
      clear();
      if (late.empty() || fresh.empty()) continue;
      EXPECT_TRUE(late == fresh) << "in tab " << tab + 1 << " it still shows\n"
                                 << firstLines(late, fresh) << "in place of\n"
                                 << firstLines(fresh, late);
    }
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
  // Gathers the names of all requests sent, each followed by a space, for the searches below.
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
    // Otherwise the request from the opening would also satisfy the second search.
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
    // The nodes are collected before one is touched, since a press or an insert may change the
    // tree during the walk.
    walk(stage.root(), [&](const Node& node) { found.emplace_back(const_cast<Node*>(&node)); });
    for (const auto& node : found) {
      if (auto* field = dynamic_cast<look::EditField*>(node.get())) {
        if (changes) field->insert("7");
        values.push_back(field->value());
      } else if (auto* slider = dynamic_cast<look::Slider*>(node.get())) {
        // Picks a value other than the present one: 5 becomes 4, while 1 and 0 become 2.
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
      // Read again after a second, so that the comparison starts from what the window has made of
      // the input. The values stand in the order of the walk, so a widget that comes or goes shows
      // up too.
      const auto before = inputs(false);
      the<EventManager>().dispatchEvent(TimeTriggerNotify{});
      playOn(2.5);
      // A window that the event has closed has no inputs left to compare.
      if (the<ModuleManager>().isOpen(name))
        EXPECT_EQ(inputs(false), before) << "in tab " << tab + 1;
      clear();
    }
  });
}

}  // namespace
}  // namespace kite
