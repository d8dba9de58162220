/*
 * Shows a page with one field for a gift code and sends the code to the server. The enter key and
 * the button both lead to redeem(), which reads the text that the field keeps in _code.
 */
#include "kite/game/open_requests.h"
#include "kite/kit/parts/inputs.h"
#include "kite/message/activity/shop.h"
#include "kite/module/activity_module/recharge/parts.h"

namespace kite::activity {
namespace {

using namespace engine;

class GiftCodePage final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

 private:
  NodeRef initUI() override {
    constexpr std::size_t longestCode = 35;
    // One constant feeds both the rule atMost and the field's own limit, so the two cannot
    // disagree.
    auto field =
        editField(_code, {atMost(longestCode)},
                  {.hint = getLang("activity_code_hint"), .longest = longestCode, .enter = [this] {
                     redeem();
                   }});
    field->setName("giftCode");
    auto button = wideButton("install_inputNum", [this] { redeem(); });
    button->setName("redeem");
    return grow(column({.padding = 14, .along = Align::Start, .across = Align::Fill},
                       {framed({heroOn("royal", "gift", {context().width - 64, heroHeight(420)}),
                                frameText(context(), getLang("activity_code_text")), field,
                                row({.padding = {0, 8}}, {button})})}));
  }

  void redeem() {
    // An empty code ends here with a tip, and no request is sent.
    if (_code.empty()) return showTip("activity_code_missing");
    requestOnce<PackageCodeRsp>(PackageCodeReq{_code});
  }

  std::string _code;
};

const ViewRow view(12029, {.pages = {{"activity_exchange", pageOf<GiftCodePage>}}});

}  // namespace
}  // namespace kite::activity
