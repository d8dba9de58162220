// The classic reports of one week, and the picker that chooses the week.
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/popup.h"
#include "kite/module/circle_module/post_pages.h"
#include "kite/rule/common.h"

namespace kite {
namespace {

using namespace engine;

// Shows the classic posts of one week and lets the player pick another. The page first asks for a
// brief of the weeks on offer; the answer fills the count, and the latest week becomes the first
// list request, which the base page then handles. The picker works on its own copy of the weeks
// and hands the chosen one back through a callback that requests the list and closes the popup.
constexpr auto pickerName = "ReportDatePanel";
using WeekField = std::int32_t CircleWeek::*;
// Ordered from coarse to fine. The index is the row number in the picker, and step holds all the
// fields before it fixed, so the order must match the labels set in show.
constexpr WeekField weekFields[] = {&CircleWeek::year, &CircleWeek::month, &CircleWeek::week};

// Three rows: year, month and week. A change in one row lands on the latest week below it.
class ReportDatePanel final : public Box {
 public:
  // The weeks must not be empty, because the maximum of an empty range is undefined. _weeks is
  // declared before _chosen, so it is already filled when _chosen takes the latest week from it.
  ReportDatePanel(std::vector<CircleWeek> weeks, std::function<void(CircleWeek)> confirmed)
      : Box(Flow::Column, {.gap = 14, .padding = 24, .across = Align::Fill}, {}),
        _weeks(std::move(weeks)),
        _chosen(std::ranges::max(_weeks)) {
    for (std::size_t level = 0; level < std::size(weekFields); ++level) {
      const auto arrow = [=, this](const char* icon, int way) -> NodeRef {
        return look::roundButton(icon, [=, this] { step(level, way); })
            ->setName((way < 0 ? "earlier" : "later") + std::to_string(level + 1));
      };
      _labels.push_back(make<Label>("", look::bodyText(24)));
      add(row({}, {arrow("previous-button", -1), space(), _labels.back(), space(),
                   arrow("next-button", 1)}));
    }
    add(dialogButton("common_sure", [this, confirmed] { confirmed(_chosen); }));
    show();
  }

 private:
  // Moves one row to the nearest value that exists in that direction. The rows above stay as they
  // are, while the rows below may change. From 2024, month 1, week 3, going back a year with
  // 2023/11/4 and 2023/12/2 on offer lands on 2023/12/2.
  void step(std::size_t level, int way) {
    const auto field = weekFields[level];
    std::optional<CircleWeek> best;
    for (const auto& week : _weeks) {
      // For the year row the range is empty and all_of is true, so no week is ruled out by the
      // rows above it.
      const bool isBelowChosen = std::all_of(weekFields, weekFields + level, [&](auto above) {
        return week.*above == _chosen.*above;
      });
      if (!isBelowChosen ||
          (way > 0 ? week.*field <= _chosen.*field : week.*field >= _chosen.*field))
        continue;
      // Going back, the greatest candidate is both the nearest and the latest. Going forward these
      // differ: from 2023, with 2024/1/1, 2024/1/3 and 2025/1/1 on offer, the smaller year wins
      // first and then the later week within it, which gives 2024/1/3.
      const bool isNearer = best && way > 0 && week.*field != (*best).*field;
      if (!best || (isNearer ? week < *best : week > *best)) best = week;
    }
    // With nothing further in this direction the choice stays as it was.
    if (!best) return showTip(way < 0 ? "codeWord_18" : "codeWord_19");
    _chosen = *best;
    show();
  }
  void show() {
    _labels[0]->setText(std::to_string(_chosen.year));
    _labels[1]->setText(getLang("month_" + std::to_string(_chosen.month)));
    _labels[2]->setText(getLang("chat_report_1066", numToChineseNum(_chosen.week)));
  }

  const std::vector<CircleWeek> _weeks;
  CircleWeek _chosen;
  std::vector<Ref<Label>> _labels;
};

class ReportJingDianPanel final : public ChatReportBasePage {
  // No list is requested yet, since the week is only known from the brief. After a reconnect with
  // an empty list the base page calls this again.
  void begin() override { ChatReportManager::sendToChatReport(CircleReportBestBriefReq{}); }
  void unload() override {
    // The picker's callback holds a pointer to this page, so the popup must not outlive it.
    closePopup(pickerName);
    ChatReportBasePage::unload();
  }
  void registerAll() override {
    ChatReportBasePage::registerAll();
    on<CircleReportBestBriefRsp>([this](auto& brief) {
      _count->setText(getLang("chat_report_1032", brief.amountTtl));
      _weeks = brief.bestReportDateList;
      if (!_weeks.empty()) return showWeek(std::ranges::max(_weeks));
      const auto thisMonth = [](const char* format) {
        return std::atoi(timeFormat(format, getServerTime()).c_str());
      };
      // With no classics on offer the picker still gets one entry, week 1 of the server's current
      // month, so it can be opened. No list request goes out in this case.
      _weeks = {{thisMonth("%Y"), thisMonth("%m"), 1}};
      showTip("chat_report_1036");
    });
  }
  NodeRef head() override {
    return row({.gap = 12, .padding = {20, 10}},
               {grow(column({.gap = 2, .across = Align::Fill},
                            {richText(getLang("chat_report_1031")), _count})),
                look::roundButton(
                    "calendar", [this] { chooseWeek(); }, look::ButtonKind::Blue, 52)
                    ->setName("chooseWeek")});
  }
  NodeRef foot() override {
    return column(
        {.gap = 6, .padding = {16, 6}, .across = Align::Fill},
        {look::sectionHead(getLang("circle_classicRewards")),
         rewards(commonItems("remen_jiangli"), {.side = 68}), note(getLang("chat_report_1068"))});
  }

  // The request takes the month before the year, unlike the field order of CircleWeek.
  void showWeek(CircleWeek week) { ask({ClassicPosts, week.month, week.year, week.week}); }
  void chooseWeek() {
    // Before the brief has arrived there is nothing to pick, and ReportDatePanel needs at least
    // one week.
    if (_weeks.empty()) return;
    const auto confirmed = [this](CircleWeek week) {
      showWeek(week);
      closePopup(pickerName);
    };
    popup(*this, pickerName,
          look::dialog({.title = getLang("chat_report_1033"),
                        .width = 460,
                        .closed = [] { closePopup(pickerName); }},
                       make<ReportDatePanel>(_weeks, confirmed)));
  }

  std::vector<CircleWeek> _weeks;
  const Ref<Label> _count =
      make<Label>(getLang("chat_report_1032", 0), look::bodyText(18, COLOR_5));
};

}  // namespace

std::unique_ptr<ChatReportBasePage> classicPostsPage() {
  return std::make_unique<ReportJingDianPanel>();
}

}  // namespace kite
