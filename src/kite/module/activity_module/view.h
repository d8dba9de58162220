#pragma once
#include <map>
#include <source_location>

#include "kite/event/activity/activity.h"
#include "kite/kit/parts/draw_bar.h"
#include "kite/kit/screen/base_page.h"
#include "kite/rule/activity/descriptor.h"
#include "look/festive/banner.h"

// What an activity shows beyond its descriptor. Most have nothing here; the others register it:
//
//   const ViewRow view(12069, {.parts = {{"featured", featuredItem}}});
namespace kite::activity {

using engine::NodeRef;

// What the host gives to the pages of one activity. It outlives them, but not always the rows of
// goals and packs, which also stand in other windows.
struct Context {
  // Brought up to date before each refresh. When the activity ends it stays as it last was.
  ActivityState state;
  float width = 640;       // less beside a menu
  engine::Owner owner;     // for pop-ups, which close when the activity is left
  ActRequester requester;  // from a link in the chat
};

// The whole panel of an activity, or one of its tabs. It is loaded while it is shown, so it listens
// and counts time as any page does. The host refreshes it after every activity message, refusal and
// change of the bag or the gold.
class ActivityPage : public BasePage {
 public:
  explicit ActivityPage(const Context& context) : _context(context) {}
  // A draw of this activity was answered while the page is shown. True: the page presents the
  // result itself (presentDraw); false: the host opens the result alert.
  virtual bool onDraw(const ActLotteryRsp&) { return false; }
  virtual std::string tab() const { return {}; }  // the text key of the chosen one, if it has tabs

 protected:
  const Context& context() const { return _context; }
  const ActivityState& state() const { return _context.state; }
  std::int32_t id() const { return _context.state.id(); }

 private:
  const Context& _context;
};

// What stands above the draw buttons, and plays a result. It is centered, and scaled down where it
// is too large.
class DrawStage : public engine::Node {
 public:
  explicit DrawStage(const Context& context) : _context(context) {}
  // Shows the present state. It is not called while the stage plays.
  virtual void refresh() {}
  // Plays the result and then calls `done`.
  virtual void play(const ActLotteryRsp&, std::function<void()> done) { done(); }
  // What the draw buttons do meanwhile: nothing, draw again, or skip() to the end.
  enum class DrawsMeanwhile : std::uint8_t { No, Yes, Skip };
  virtual DrawsMeanwhile drawsMeanwhile() const { return DrawsMeanwhile::No; }
  virtual void skip() {}
  // The page is left while the stage plays: it comes to rest at once and never calls `done`.
  virtual void stopPlaying() {}
  // The page is left. What the player has won but not seen yet is told now.
  virtual void left() {}
  // False: the result stays open while the player draws again from it.
  virtual bool playsAgain() const { return true; }
  virtual int pool() const { return 0; }  // the `type` of the next draw
  std::function<void()> poolChanged;      // the stage calls it, so that prices follow

 protected:
  const Context& context() const { return _context; }
  const ActivityState& state() const { return _context.state; }
  const Draw& drawPart() const { return *state().activity().draw(); }
  void setContent(NodeRef content);  // in place of the former; the stage takes its size

 private:
  const Context& _context;
};

struct DrawResult;
using PageMaker = std::function<std::unique_ptr<ActivityPage>(const Context&)>;
using PartMaker = std::function<NodeRef(const Context&)>;

struct OwnView {
  PageMaker panel = {};                         // in place of the banner and all tabs
  std::map<std::string, PageMaker> pages = {};  // for OwnPart{tab}, by that tab
  std::map<std::string, PartMaker> parts = {};  // for OwnPart{tab, name}; made at each refresh
  std::function<engine::Ref<DrawStage>(const Context&)> stage = {};
  // In place of the usual row, day or card.
  std::function<NodeRef(const Context&, const Goal&)> goalRow = {};
  std::function<NodeRef(const Context&, const Pack&)> packRow = {};
  // These change the draw buttons (also "draw again"), and the alert that shows a result.
  std::function<void(const ActivityState&, int pool, DrawOffers&)> drawOffers = {};
  std::function<void(const ActivityState&, const ActLotteryRsp&, DrawResult&)> result = {};
  bool hidesDraws = false;  // its draw answers never open the result alert by themselves
  std::function<int(const ActivityState&, const std::string& tab)> badge = {};  // added to a tab's
  std::function<void(const Context&)> selected = {};  // each time, after the detail is asked for
  // In place of a whole list of goals; where it makes nothing, the usual list stands.
  std::function<NodeRef(const Context&, const Goals&)> goalList = {};
  PartMaker overBanner = {};  // made once, such as falling snow
  // The hero of the banner, where it changes; empty: the one in ActivityCommonCfg.
  std::function<std::string(const ActivityState&)> hero = {};
  // What its own views take besides the prices of its draws and offers.
  std::vector<std::int32_t> spends = {};
};

struct ViewRow {
  ViewRow(std::int32_t id, OwnView view,
          std::source_location where = std::source_location::current());
};
const OwnView& viewOf(std::int32_t id);

template <class Page>
std::unique_ptr<ActivityPage> pageOf(const Context& context) {
  return std::make_unique<Page>(context);
}
template <class Stage>
engine::Ref<DrawStage> stageOf(const Context& context) {
  return engine::make<Stage>(context);
}

// The banner above the tabs that the descriptor's parts make.
std::unique_ptr<ActivityPage> standardPanel(const Context& context);

}  // namespace kite::activity
