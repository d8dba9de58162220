/*
 * Queues news and shows it one plate at a time. showBulletin adds to the queue, and next() drops
 * what has become needless, shows the front one if no plate is left, and calls itself again later
 * until the queue is empty. Danger goes to the front and is shown even in battle, where other news
 * waits.
 */
#include "kite/kit/screen/bulletin.h"

#include <algorithm>
#include <deque>
#include <memory>

#include "engine/sprite.h"
#include "kite/event/campaign/fight.h"
#include "kite/game/base_manager.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "look/pictures.h"
#include "look/widgets/button.h"

namespace kite {
namespace {

using namespace engine;

struct News {
  std::string text;
  Bulletin kind = Bulletin::News;
  std::string leadsTo;

  // The player already sees what it says.
  bool isNeedless() const {
    if (kind == Bulletin::Danger && the<LayerManager>().getLayer(FRAME_LAYER)->children().empty())
      return true;
    return !leadsTo.empty() && the<ModuleManager>().isOpen(leadsTo);
  }
};

NodeRef newsPlate(const News& news) {
  constexpr float width = 612, iconSide = 34;
  constexpr double seconds = 5;
  const bool isDanger = news.kind == Bulletin::Danger;
  auto icon = make<Sprite>(
      look::icon(isDanger ? "hazard-sign" : "megaphone", iconSide,
                 {look::shades(isDanger ? look::palette::red : look::palette::brass4), 1.5f, 2}));
  auto style = look::bodyText();
  // The 76 are the padding of 32 on both sides and the gap of 12 beside the icon, which leaves 502
  // for the words.
  style.width = width - iconSide - 76;
  auto words = make<Label>("", style);
  words->setRich(news.text);
  auto plate = stack({.width = width, .height = std::max(words->size().height, iconSide) + 26},
                     {grow(make<look::Plate>(look::picture::toast(), Size{})),
                      row({.gap = 12, .padding = {32, 0}}, {icon, grow(words)})});
  plate->run(sequence({wait(seconds), fadeOut(0.3), removeSelf()}));
  return plate;
}

// Shows one piece of news at a time, since several would hide half a window.
class Bulletins final : public BaseManager {
 public:
  void add(News news) {
    constexpr std::size_t mostWaiting = 4;
    auto& waiting = _session->waiting;
    std::erase_if(waiting, [&](const News& former) { return former.text == news.text; });
    if (waiting.size() == mostWaiting) {  // the oldest goes, but no warning before other news
      // Danger is inserted at the front and other news at the back, so the first News found is the
      // oldest. If only Danger waits, the search ends at end(), and the one before it is the
      // oldest warning.
      const auto oldest = std::ranges::find(waiting, Bulletin::News, &News::kind);
      waiting.erase(oldest == waiting.end() ? oldest - 1 : oldest);
    }
    const bool isDanger = news.kind == Bulletin::Danger;
    waiting.insert(isDanger ? waiting.begin() : waiting.end(), std::move(news));
    next();
  }

 private:
  void next() {
    auto& [waiting, shown] = *_session;
    std::erase_if(waiting, [](const News& news) { return news.isNeedless(); });
    // Here the repeated calls stop; the next add() starts them again.
    if (waiting.empty()) return;
    // Looking at the front is enough: if it is News, no Danger is waiting.
    const bool isInBattle = isOpen<FightMod>() && waiting.front().kind == Bulletin::News;
    if (shown.expired() && !isInBattle) {
      show(waiting.front());
      waiting.pop_front();
    }
    addCaller("next", [this] { next(); }, 1, 0.3);
  }

  void show(const News& news) {
    auto plate = newsPlate(news);
    // The action on the plate holds the only lasting reference to the token, so `shown` expires
    // with it and next() may show the following news. The plate is captured by plain reference,
    // since a NodeRef would make it hold itself.
    const auto token = std::make_shared<int>();  // lives as long as the plate, whoever removes it
    _session->shown = token;
    plate->run(forever(call([news, token, &plate = *plate] {
      if (news.isNeedless()) plate.remove();
    })));
    the<TipsWordManager>().show(news.text, plate);
  }

  struct Session {
    std::deque<News> waiting;
    std::weak_ptr<int> shown;
  };
  PerLogin<Session> _session{this};
};
const ManagerRow<Bulletins> bulletinsRow;

}  // namespace

void showBulletin(const std::string& text, Bulletin kind, std::string_view leadsTo) {
  the<Bulletins>().add({text, kind, std::string(leadsTo)});
}

}  // namespace kite
