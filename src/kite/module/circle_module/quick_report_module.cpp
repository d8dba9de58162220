/*
 * Builds the news window from the QuickReportMod it was opened with and fills its list of posts
 * later, when the server answers. The headline is laid out once in initUI, while _news is an empty
 * list until the first CircleReportMilitaryNewsRsp. That request goes out when the handlers are
 * registered, and again at each new connection of the chat report channel. Closing the window may
 * lead straight on to the recharge window.
 */
#include "kite/event/bag/recharge.h"
#include "kite/event/circle/circle.h"
#include "kite/event/event_name.h"
#include "kite/manager/activity/limit_time_gift_manager.h"
#include "kite/module/chat_module/chat_parts.h"
#include "kite/module/circle_module/post_cell.h"
#include "kite/module/dialog_module.h"
#include "kite/module/mail_module/report_body.h"

namespace kite {
namespace {

using namespace engine;

// The military news: the battle of the day, two headlines, and the posts that were liked most.
class QuickReportModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("circle_news"));
    const auto& page = loadData<QuickReportMod>().headline;
    // An empty markup gives null in place of a label, as battle() does when it has too little to
    // show.
    const auto headline = [](const std::string& markup, float size) {
      return markup.empty() ? nullptr : chatLabel(markup, chatTextStyle(size));
    };
    return column(
        {.gap = 8, .padding = 16, .across = Align::Fill, .height = 900},
        {row({make<Label>(getLang("codeWord_7", numToChineseNum(page.issue)), look::quietText()),
              space(), make<Label>(timeFormat("%Y-%m-%d", getServerTime()), look::quietText())}),
         battle(SpanFields::ofSpan(page.topBtlReprot), page.winType == 1),
         look::sectionHead(getLang("codeWord_5")), headline(page.actTopOne, 21),
         headline(page.frontBrief, 19), look::sectionHead(getLang("codeWord_6")), grow(_news)});
  }
  // The section head is built in here too, so with fewer than eight fields it is left out along
  // with the fight. Only a winType of 1 makes the first side the winner; with each other value the
  // second side is shown as having won.
  static NodeRef battle(const SpanFields& fields, bool firstWon) {
    if (fields.size() < 8) return nullptr;
    // A side is read from neighbouring fields: side(2) takes the name from field 2, the id from 3
    // and the value for the head from 4.
    const auto side = [&](std::size_t first, bool hasWon) {
      const auto id = fields.id(first + 1);
      return grow(column({.gap = 4},
                         {make<Label>(fighterName(id, fields.text(first)), look::bodyText(21)),
                          fighterHead(id, {fields.value(first + 2)}, 104), outcomeLabel(hasWon)}));
    };
    auto read = look::button(getLang("circle_readReport"),
                             [] { request(CircleReportTopBtlReportReq{}); }, {.height = 44});
    return column({.gap = 8, .across = Align::Fill},
                  {look::sectionHead(getLang("codeWord_4")),
                   look::inset({.padding = 12, .across = Align::Fill},
                               {row({side(2, firstWon),
                                     column({.gap = 14}, {brassIcon("crossed-swords", 64), read}),
                                     side(6, !firstWon)})})});
  }
  void registerAll() override {
    on<CircleReportMilitaryNewsRsp>(
        [this](auto& answer) { _news->show(answer.newsList, Rows::From::Top); });
    const auto askForNews = [] {
      ChatReportManager::sendToChatReport(CircleReportMilitaryNewsReq{});
    };
    // An answer can be lost with its connection, so a new one on this channel asks again.
    addEvent<EventName::NET_CONNECT_OK>(askForNews, {.channel = ChatReportNet::channel});
    askForNews();
  }
  // The paper spins onto the screen.
  NodeRef frame(NodeRef content) override {
    // The 1.0 matters: 1 / 3 would be an integer division and give 0.
    constexpr double seconds = 1.0 / 3;
    auto paper = DialogModule::frame(std::move(content));
    paper->run(rotateBy(seconds, 360));
    return paper;
  }
  // A gift that was announced meanwhile has waited for this.
  void closeClick() override {
    // After close() only the gift manager is used and no member of this window, so these lines
    // don't depend on what closing does to it.
    close();
    const auto& gifts = the<LimitTimeGiftManager>();
    if (gifts.isShowLimitTimeGiftIcon() && !gifts.getIsAlert()) kite::open(RechargeMod{});
  }

  // Made together with the window, so both the layout and the answer's handler find a list.
  const Ref<List<CircleReportData>> _news =
      make<List<CircleReportData>>(ListStyle{.heights = ListStyle::Heights::Own, .gap = 8},
                                   [](const CircleReportData& post) { return postCell(post, {}); });
};
const ModuleRow<QuickReportModule, QuickReportMod> news;

}  // namespace
}  // namespace kite
