/*
 * Keeps the honors of other players by id and puts them on show as soon as they are known. A node
 * that needs them calls find() through whenHonored() and repeats this until there is an answer.
 * The first call queues the id, ask() sends the queue in batches, and the handler of
 * PlayerHonorsRsp fills the entries that the waiting nodes read.
 */
#include "kite/kit/parts/player_honors.h"

#include <map>

#include "kite/game/answers.h"
#include "kite/game/base_manager.h"
#include "kite/kit/parts/honors.h"
#include "kite/message/commander/fashion.h"
#include "kite/message/commander/title.h"
#include "kite/rule/role/ids.h"
#include "look/texts.h"

namespace kite {
namespace {

using namespace engine;

// Asks for all the names that came into view in one request, and again after a minute.
class KnownHonors final : public BaseManager {
 public:
  const PlayerHonors* find(std::int64_t playerId) {
    auto& entry = (*_known)[playerId];
    if (getTimerS() - entry.askedAt > 60) {
      // Set at once, so that repeated calls from waiting nodes queue an id only once a minute. Old
      // honors are still returned while newer ones are on their way.
      entry.askedAt = getTimerS();
      _next->push_back(playerId);
      addCaller("ask", [this] { ask(); }, 1, 0);
    }
    return entry.isKnown ? &entry.honors : nullptr;
  }

 private:
  struct Entry {
    PlayerHonors honors = {};
    // So far back that the first find() asks right away.
    double askedAt = -1e9;
    bool isKnown = false;
  };

  void registerAll() override {
    on<PlayerHonorsRsp>([this](auto& told) {
      for (const auto& player : told.playerList) {
        auto& entry = (*_known)[player.id];
        entry.honors = player;
        entry.isKnown = true;
      }
    });
    const auto forget = [this] { _known->clear(); };  // the player's own have changed
    on<ChengHaoJdSetRsp>(forget);
    on<PlayerNameBoxSetRsp>(forget);
  }
  // A name can be read before its honors come, so no window waits for the answer.
  static void askFor(const PlayerHonorsReq& some) {
    constexpr std::uint32_t nothing = 0;
    the<Answers>().expect({nothing});
    request(some);
  }
  void ask() {
    PlayerHonorsReq some;
    for (const auto id : std::exchange(*_next, {})) {
      some.idList.push_back(id);
      if (some.idList.size() == mostHonorsAtOnce) askFor(std::exchange(some, {}));
    }
    // Sends the rest that did not fill a batch; after an exact multiple nothing is left, and no
    // empty request goes out.
    if (!some.idList.empty()) askFor(some);
  }

  PerLogin<std::map<std::int64_t, Entry>> _known{this};
  PerLogin<std::vector<std::int64_t>> _next{this};
};
const ManagerRow<KnownHonors> knownHonorsRow;

}  // namespace

void whenHonored(Node& node, std::int64_t playerId, std::function<void(const PlayerHonors&)> show) {
  if (!isPlayerId(playerId)) return;
  const auto tryToShow = [playerId, show = std::move(show)] {
    const auto* honors = the<KnownHonors>().find(playerId);
    if (honors && (honors->title != 0 || nameFrameColor(honors->nameFrame) != COLOR_1))
      show(*honors);
    // True once the honors are known, even if there was nothing to show, since waiting longer
    // would be of no use.
    return honors != nullptr;
  };
  if (tryToShow()) return;
  static const std::string waiting = "honors";
  const auto look = [&node, tryToShow] {
    if (tryToShow()) node.stop(waiting);
  };
  node.run(forever(call(look)), waiting);
}

NodeRef honoredName(std::int64_t playerId, const std::string& name, TextStyle style, float widest) {
  constexpr float gap = 6;
  auto place = row({.gap = gap}, {make<Label>(name, look::fitted(name, style, widest))});
  whenHonored(*place, playerId, [=, &place = *place](const PlayerHonors& honors) {
    place.removeChildren();
    float room = widest;
    if (auto title = titleIcon(honors.title, TitleSize::Compact, 26)) {
      // A title 54 wide leaves 220 - 54 - 6 = 160 for the name. It must be measured before it is
      // moved into the row.
      room -= title->wantedSize(Node::unlimited).width + gap;
      place.add(std::move(title));
    }
    place.add(framedName(name, honors.nameFrame, style, room));
  });
  return place;
}

}  // namespace kite
