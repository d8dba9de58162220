/*
 * Shows a moving line of winners inside another window, which hands over the node that is to hold
 * it. The answer to a request repeated every minute replaces the list, and each label that
 * showNext() sends across the strip schedules the next call itself, so that a single chain of
 * calls runs until the list is empty. The module closes together with the module named in its load
 * data.
 */
#include "kite/event/activity/activity.h"
#include "kite/event/event_name.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/install_manager.h"

namespace kite {
namespace {

using namespace engine;

// Runs the names of recent winners through a row of a window, from the last of the list to the
// first.
class ActivityNoticeModule final : public UIModule {
  static constexpr Size strip{640, 32};

  void registerAll() override {
    on<ActRewardPlayerInfoRsp>([this](auto& answer) {
      _winners = answer.infoList;
      // One past the last index, so that showNext() begins at the end of the new list.
      _shownLast = _winners.size();
      // A label on the strip already carries the call for its successor; starting again here would
      // run two chains of labels over each other.
      if (_strip->children().empty()) showNext();
    });
    on<EventName::Modulable_Unloaded>([this](auto& closed) {
      if (closed.moduleName == loadData<ActivityNoticeMod>().modName) close();
    });
  }

  void doLoad() override {
    constexpr double askEvery = 60;
    const auto& asked = loadData<ActivityNoticeMod>();
    UIModule::doLoad();
    _strip->removeChildren();
    _strip->setClipped(true)->setVisible(false)->setName("winners");
    if (!asked.place) return;
    asked.place->add(_strip);
    if (!the<InstallManager>().isOn(PlayerOption::ActivityNotices)) return;
    _strip->setVisible(true);  // before the answer, so that the page below doesn't move then
    const auto ask = [id = asked.id] { the<ActivityManager>().reqActRewardPlayerInfo(id); };
    ask();
    removeCaller("ask");
    addCaller("ask", ask, 0, askEvery, askEvery);
  }

  void doUnLoad(Reopen reopen) override {
    _strip->detach();
    UIModule::doUnLoad(reopen);
  }

  void showNext() {
    constexpr float speed = 100, gap = 40;
    _strip->setVisible(!_winners.empty());
    if (_winners.empty()) return;
    // Counts down and wraps: with three winners the indexes go 2, 1, 0, 2. The check above keeps
    // the subtraction from going below zero.
    _shownLast = (_shownLast == 0 ? _winners.size() : _shownLast) - 1;
    auto label = make<Label>("", look::bodyText(16));
    label->setPieces(piecesOf(_winners[_shownLast]));
    const float width = label->size().width;
    label->setAnchor(0, 0.5f)->setPosition(strip.width, strip.height / 2);
    label->run(
        sequence({moveBy((strip.width + width) / speed, {-strip.width - width, 0}), removeSelf()}));
    // A label 200 wide needs 8.4 seconds to leave, but its successor starts after 2.4, when the
    // right end of this one is 40 inside the strip.
    label->run(sequence({wait((width + gap) / speed), call([this] { showNext(); })}));
    _strip->add(label);
  }

  // The player's name is never read as markup.
  static std::vector<RichPiece> piecesOf(const ActWinner& winner) {
    std::string items;
    for (const auto& [itemId, count] : winner.itemList) {
      const Thing thing = itemThing(itemId);
      items += (items.empty() ? "" : getLang("common_10034") + " ") +
               colored(thing.name + " ×" + formatNumber(double(count)),
                       getQualityColor3b(thing.quality));
    }
    constexpr std::string_view place = "\x01";
    const auto line = getLang("activity_1676", place, items);
    // If a translation lacks the placeholder, the name goes to the end of the line, and both
    // limits keep substr() within the text.
    const auto at = std::min(line.find(place), line.size());
    auto pieces = colorPieces(line.substr(0, at));
    pieces.push_back({.text = winner.playerName, .color = COLOR_5});
    for (auto& piece : colorPieces(line.substr(std::min(at + 1, line.size()))))
      pieces.push_back(piece);
    return pieces;
  }

  const NodeRef _strip = make<Fill>(strip, look::palette::abyss.fade(0.6));
  std::vector<ActWinner> _winners;
  std::size_t _shownLast = 0;
};

const ModuleRow<ActivityNoticeModule, ActivityNoticeMod> noticeRow{{.exitClose = false}};

}  // namespace
}  // namespace kite
