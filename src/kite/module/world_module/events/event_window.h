#pragma once
#include "kite/event/world/map_events.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/message/world/map_event.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/world/map_events.h"
#include "kite/rule/world/tile_map.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

// What the windows of the world map's events are made of.
namespace kite {

// A window with a header above its tabs, for those that keep answers of their own.
class EventWindow : public DataModule {
 protected:
  EventWindow(std::string title, std::vector<Tab> pages);
  virtual engine::NodeRef header() = 0;  // made anew at each refresh
  // At each opening, at midnight, and when the activity begins or ends. The open tab asks again
  // too.
  virtual void askServer() {}
  void doLoad() override;

  template <class Answer>
  void keepAnswer(Answer& kept) {
    kept = {};
    on<Answer>(keep(kept), [this] { refresh(); });
  }
  void followActivity(std::int32_t actId);
  double opensAt() const { return _opensAt; }  // when the activity begins next; 0: not known

 private:
  void askWhen() const;
  void askAgain();

  std::int32_t _actId = 0;
  double _opensAt = 0;
};

// `recipe` has the three words of a banner; the texts are keys, or ready texts.
engine::NodeRef featureBanner(const std::string& recipe, const std::string& title,
                              const std::string& text, const std::string& rules,
                              engine::NodeRef status = {});
// The same with the time that is left, or, between two runs, the time until the next one. Rules
// with figures come as a ready text.
engine::NodeRef activityHeader(std::int32_t actId, double opensAt, const std::string& rules = {});
bool isEventRunning(std::int32_t actId);
// A banner with figures below it.
engine::NodeRef withFigures(engine::NodeRef banner, const std::vector<CaptionedFigure>& figures,
                            engine::NodeRef right = {});

// Leads to the place in the base where a building of this type is missing, or tells what unlocks
// it.
engine::NodeRef buildButton(std::int32_t type);

engine::NodeRef pageOfRows(Nodes parts);
engine::NodeRef smallRewards(const std::vector<ItemCount>& items);
engine::NodeRef emblemIcon(const std::string& icon);  // at the left end of a row
engine::NodeRef barOfButtons(Nodes buttons);

// A small window for a choice. Its button calls `chosen` and closes it.
void choiceSheet(const engine::Owner& owner, const char* title, Nodes parts, const char* button,
                 std::function<void()> chosen);
// The tile of the wanted table object that is nearest to the player's base.
std::optional<std::int32_t> nearestOnWorldMap(
    const std::function<bool(const MapObjectRow&)>& isWanted);

enum class RankedAs : bool { Players, Corps };
RankView eventRankView(const EventRanking& ranking, RankedAs who, const char* scoreKey);
Tab rankingTab(RankedAs who, const char* scoreKey, std::function<EventRanking()> ranking,
               std::function<void()> ask);
engine::NodeRef prizeRows(const EventPrizes& prizes, std::int32_t ownRank = 0,
                          std::int32_t corpsRank = 0);

}  // namespace kite
