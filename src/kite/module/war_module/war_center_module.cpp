/*
 * Gathers the wars that register themselves from other files and shows each as a banner with its
 * stage, status and badge. The entries are in a list shared by the whole program, and each page
 * takes a filtered, sorted copy whenever it draws. The page asks the server for the times of the
 * wars with an event, keeps the answers by event, and asks again when a stage has ended. Badges
 * and status lines have no such answer, so they are polled and compared with what was last seen.
 */
#include "kite/core/clock.h"
#include "kite/event/war/war_center.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/war_module/war_center.h"
#include "look/festive/banner.h"
#include "look/widgets/badge.h"

namespace kite {
namespace {

using namespace engine;

// The list is created at the first call. WarCenterRow objects in other files may register before
// this file's own globals are built, so a plain global could be used too early.
std::vector<WarCenterEntry>& allWars() {
  static std::vector<WarCenterEntry> all;
  return all;
}

std::vector<WarCenterEntry> shownWars(const std::vector<std::string>& names = {}) {
  auto wars = allWars();
  // An absent "shown" means that the war is visible, and an empty list of names means that no war
  // is filtered out by name.
  std::erase_if(wars, [&](auto& war) {
    return (war.shown && !war.shown()) || (!names.empty() && !std::ranges::count(names, war.name));
  });
  // The name settles equal orders. Otherwise they would depend on the order in which the files
  // registered, which is not fixed.
  std::ranges::sort(wars, {}, [](auto& war) { return std::tie(war.order, war.name); });
  return wars;
}

int waitingIn(const WarCenterEntry& war) {
  // A war's own badge comes first. Without one, the count is looked up by the window's module
  // name.
  return war.badge ? shownCount(war.badge()) : the<Badges>().waitingIn(war.moduleName);
}

// State 0 means that no stage is running, and until 0 that no end is known. Both at 0 give
// "warCenter_none". State 0 with a time counts down to the next war, a state without a time shows
// only its name, and both together show the name with the time left.
NodeRef stageLine(const WarCenterEntry& war, const WarTime& time) {
  const auto stage = time.state == 0 ? std::string()
                     : war.stageName ? getLang(war.stageName(time.state))
                                     : getLang("warCenter_running");
  if (time.until == 0)
    return make<Label>(time.state == 0 ? getLang("warCenter_none") : stage, look::bodyText(17));
  // The stage is captured by value, because the countdown makes its text again long after this
  // function has returned.
  return countdownTo(double(time.until), [stage](double left) {
    return stage.empty() ? getLang("warCenter_next", formatTime(left))
                         : getLang("warCenter_stage", stage, formatTime(left));
  });
}

NodeRef warCell(const WarCenterEntry& war, const WarTime* time) {
  Nodes tags;
  // A missing time leaves the tag out, which differs from a time with state 0, whose tag says that
  // nothing is on.
  if (time) tags.push_back(look::festive::timeTag(stageLine(war, *time)));
  if (const auto status = war.status ? war.status() : ""; !status.empty())
    tags.push_back(look::festive::timeTag(make<Label>(status, look::bodyText(17, COLOR_5))));
  look::festive::BannerTexts texts{getLang(war.title), getLang(war.text)};
  if (!tags.empty()) texts.below.push_back(row({.gap = 8}, std::move(tags)));
  auto badge = make<look::Badge>();
  badge->setNumber(waitingIn(war));
  auto cell = stack(
      {look::festive::banner(look::festive::recipeOf(war.picture, war.order), {612, 190}, texts),
       grow(column({.padding = 8, .along = Align::Start, .across = Align::End}, {badge}))});
  cell->setName("war_" + war.name);
  const auto open = [name = war.moduleName] { the<ModuleManager>().open(name); };
  // An entry's own "go" replaces opening the module. A war that is only a part of a window needs
  // it, as its module name is empty.
  onTap(*cell, war.go ? war.go : open, {.look = TapStyle::Look::Bright});
  return cell;
}

// Asks the server where the wars stand, and again whenever one of their stages ends.
class WarCenterPage final : public ScrollPage {
 public:
  explicit WarCenterPage(std::vector<std::string> names)
      : ScrollPage([this] { return cells(); }), _names(std::move(names)) {}

  void load() override {
    ScrollPage::load();
    askTimes();
  }

 private:
  void registerAll() override {
    on<WarTimesRsp>([this](auto& answer) {
      // A newer answer replaces the time of its event, and events that the answer leaves out keep
      // their last one.
      for (const auto& time : answer.list) _times[time.event] = time;
      refresh();
    });
    addCaller("stages", [this] { keepUp(); }, 0, 1);
  }

  void askTimes() const {
    WarTimesReq wanted;
    for (const auto& war : shownWars(_names))
      if (war.event != 0) wanted.events.push_back(war.event);
    request(wanted);
  }

  void keepUp() {
    const auto hasEnded = [](auto& each) {
      // An end of 0 is no end and must not count as passed. Otherwise such a war would cause a
      // request at every run.
      return each.second.until != 0 && double(each.second.until) <= getServerTime();
    };
    // The condition stays true until an answer brings a later end, so the request is repeated
    // until then.
    if (std::ranges::any_of(_times, hasEnded)) askTimes();
    // The page is rebuilt only when the text differs, not at every run. The first run differs from
    // the empty _changing as soon as a war is shown.
    if (auto now = changing(); now != _changing) {
      _changing = std::move(now);
      refresh();
    }
  }

  // What the cells show besides the stages: the badges and the wars' own status lines.
  std::string changing() const {
    // The text is made only for comparing: two wars with 2 and 0 waiting give "2 0 ". The spaces
    // keep neighbors apart, so that 1 and 12 do not look like 11 and 2.
    std::string all;
    for (const auto& war : shownWars(_names)) {
      all += std::to_string(waitingIn(war)) + ' ';
      if (war.status) all += war.status() + ' ';
    }
    return all;
  }

  NodeRef cells() const {
    Nodes parts;
    for (const auto& war : shownWars(_names)) {
      // A war without an answer so far, or without an event, is drawn without its stage.
      const auto time = _times.find(war.event);
      parts.push_back(warCell(war, time == _times.end() ? nullptr : &time->second));
    }
    return section(std::move(parts), 12);
  }

  const std::vector<std::string> _names;
  std::map<std::int32_t, WarTime> _times;
  std::string _changing;
};

// Counts the visible wars only, so a hidden war adds nothing to the main icon.
int waitingInAll() {
  int sum = 0;
  for (const auto& war : shownWars()) sum += waitingIn(war);
  return sum;
}

const auto window = dataWindow<WarCenterMod>(
    {.title = "warCenter_title", .tabs = {{"warCenter_title", [] { return warCenterPage(); }}}});
const MainEntry<WarCenterMod> entry{
    {.name = "warCenter_entry", .icon = "crossed-swords", .order = 9, .badge = waitingInAll}};

}  // namespace

void addToWarCenter(WarCenterEntry war) { allWars().push_back(std::move(war)); }

NodeRef warStageLine(const WarTime& time) {
  const auto war = std::ranges::find(allWars(), time.event, &WarCenterEntry::event);
  // The first war registered for the event is used, even if it is hidden. With none, the result is
  // null, which the caller must expect.
  return war == allWars().end() ? nullptr : stageLine(*war, time);
}

std::unique_ptr<BasePage> warCenterPage(std::vector<std::string> names) {
  return std::make_unique<WarCenterPage>(std::move(names));
}

}  // namespace kite
