#include "deals.h"
#include "kite/kit/screen/layer_manager.h"
#include "road.h"

// Whatever the player does, the game shows what it would show after a new login.
namespace kite {
namespace {

using Texts = std::multiset<std::string>;

// Collects the texts on view, except those that count down.
void collect(const engine::Node& node, Texts& texts) {
  if (!node.visible()) return;
  const std::string text = node.text();
  if (!text.empty() && text.find(':') == text.npos) texts.insert(text);
  for (const auto& child : node.children()) collect(*child, texts);
}

struct SameScreens : testing::Test, Road {
  static constexpr server::RoleId anna = server::firstHumanId;

  void enter() {
    the<LoginManager>().login("anna");
    ASSERT_TRUE(until([&] { return inGame(); }));
  }
  std::map<std::string, Texts> visitAll(double seconds) {
    std::map<std::string, Texts> shown;
    for (const auto& [name, row] : moduleTable()) {
      if (row.onLayer != FRAME_LAYER || name == "NoticeMod") continue;  // its tip is a random one
      the<ModuleManager>().open(name);
      play(seconds);
      collect(*the<LayerManager>().getLayer(FRAME_LAYER), shown[std::string(name)]);
      the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    }
    return shown;
  }
};

TEST_F(SameScreens, FollowEveryDealAsTheyWouldAfterANewLogin) {
  server::makeVeteran(server, anna);
  // The online gifts would come due between the two looks.
  server.change(anna, [](server::Player& p) { server::runCommand(p, "stage 12053 0"); });
  enter();
  visitAll(0.1);  // so that each manager has something that can grow stale
  for (const auto& deal : server::deals()) {
    if (!deal.make.send) continue;
    if (deal.prepare)
      server->change([&](server::World& world) {
        server::Player p(world, anna);
        deal.prepare(p);
      });
    deal.make.send();
    play(0.2);
  }
  play(10);
  const auto seen = visitAll(0.3);
  the<LoginManager>().backToLogin(true);
  enter();
  play(10);
  for (const auto& [name, texts] : visitAll(0.3)) {
    Texts stale;
    std::ranges::set_difference(seen.at(name), texts, std::inserter(stale, stale.end()));
    EXPECT_EQ(stale, Texts()) << name;
  }
}

}  // namespace
}  // namespace kite
