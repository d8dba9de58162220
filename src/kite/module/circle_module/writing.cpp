// The windows in which the player writes a post or a comment.
#include "kite/event/circle/circle.h"
#include "kite/event/event_name.h"
#include "kite/game/answers.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/circle/chat_report_manager.h"
#include "kite/message/error.h"
#include "kite/module/chat_module/chat_parts.h"
#include "kite/module/chat_module/compose_box.h"
#include "kite/module/chat_module/share_offers.h"
#include "kite/module/dialog_module.h"
#include "kite/module/mail_module/report_spans.h"
#include "kite/rule/circle/posts.h"

namespace kite {
namespace {

using namespace engine;

// A dialog with a text box that takes emoji.
class WritingDialog : public DialogModule {
 protected:
  // Emoji may take the text beyond what can be typed, up to `longestMarkup`.
  WritingDialog(const char* hint, std::size_t longestMarkup)
      : _box(make<ComposeBox>(
            look::FieldStyle{
                .hint = getLang(hint), .height = 124, .wraps = true, .longest = longestPost},
            [this] { send(); }, longestMarkup)) {}
  virtual bool publish() = 0;  // false: nothing was sent
  // The answer closes the window. After a refusal the text can be changed.
  void send() {
    // The button and the text box both end up here. Once publish() returns true, further presses
    // do nothing until maySend clears the flag, so a double press sends one post. A false result
    // leaves the flag clear, and the player can try again at once.
    if (!_isSent) _isSent = publish();
  }
  // A window that overrides this must call it as well, or it loses its emoji and stays locked
  // after a refusal.
  void registerAll() override {
    on<EventName::REPORT_SEND_EMOJI>([this](auto& emoji) { _box->addEmoji(emoji.emojiId); });
    const auto maySend = [this] { _isSent = false; };
    on<ErrCodeNotify>(maySend);
    on<ErrCodeArgNotify>(maySend);
    // A request that went down with its connection gets neither an answer nor an error. Without
    // this the window could not send again.
    addEvent<EventName::NET_CONNECT_OK>(maySend, {.channel = ChatReportNet::channel});
  }
  NodeRef textBox() const {
    auto emoji = look::button(getLang("circle_emoji"),
                              [] { kite::open(EmojiMod{EmojiMod::forReports, 20}); },
                              {.kind = look::ButtonKind::Blue, .height = 40});
    return column({.gap = 6, .across = Align::Fill}, {_box, row({.along = Align::End}, {emoji})});
  }
  // On one line and without blanks at its ends.
  std::string text() const { return nl2Str(trimmed(_box->message())); }

 private:
  // Its callback runs send() and with it the virtual publish(), so it must not fire during
  // construction, when the derived part doesn't exist yet.
  const Ref<ComposeBox> _box;
  bool _isSent = false;
};

// Writes a comment on the post whose reportId came with ReportDoCommentMod. The button leads
// through send() to publish(), and the publish answer closes the window.
class ReportDoCommentModule final : public WritingDialog {
 public:
  ReportDoCommentModule() : WritingDialog("chat_report_1062", longestPostComment) {}

 private:
  void registerAll() override {
    WritingDialog::registerAll();
    on<CircleReportMessagePublishRsp>(ifAskedHere([this] { close(); }));
  }
  NodeRef initUI() override {
    setTitle(getLang("chat_report_1061"));
    return sheet({textBox(), dialogButton("chat_report_1060", [this] { send(); })});
  }
  // text() is already trimmed, so a box with nothing but blanks counts as empty and gets the tip.
  bool publish() override {
    if (!text().empty())
      return ChatReportManager::publishComment(loadData<ReportDoCommentMod>().reportId, text());
    showTip("chat_report_1059");
    return false;
  }
};

// Writes a post with at most one attachment: the report it was opened with, or whatever the player
// shared last. Both come in through attach(), which keeps what publish() sends in step with the
// preview.
class ReportSendModule final : public WritingDialog {
 public:
  ReportSendModule() : WritingDialog("chat_report_1021", longestPost) {}

 private:
  void registerAll() override {
    WritingDialog::registerAll();
    on<CirclePostReportRsp>(ifAskedHere([this] { close(); }));
    on<CircleReportPostCountLeftRsp>([this](auto& answer) {
      _postsLeft = answer.postCountLeft;
      _left->setText(getLang("chat_report_1042", answer.postCountLeft));
    });
    // A share carries no report id, so the 0 also drops the id of a report attached before.
    on<EventName::REPORT_SEND_MSG>(
        [this](auto& share) { attach(share.content, share.comment, 0); });
    // Asked last, when the handler for the answer is in place.
    request(CircleReportPostCountLeftReq{});
  }
  NodeRef initUI() override {
    setTitle(getLang("chat_report_1020"));
    const auto& given = loadData<ReportSendMod>();
    // Opened without a report, this attaches nothing, and the preview says so.
    attach(given.info ? reportSpan(*given.info, given.roleId) : "", "",
           given.info ? given.info->id : 0);
    Nodes buttons;
    // The press handler keeps a reference to its chooser, so the choosers must outlive this
    // window.
    for (const auto& chooser : shareChoosers())
      buttons.push_back(look::button(getLang(chooser.shortTitle),
                                     [&chooser] { openChooser(chooser, {.isForPost = true}); },
                                     {.kind = look::ButtonKind::Blue, .height = 48}));
    return sheet({look::sectionHead(getLang("chat_report_1056")), textBox(),
                  look::sectionHead(getLang("chat_report_1057")), _preview,
                  inColumns(std::move(buttons), 3), row({_left}),
                  dialogButton("chat_report_1023", [this] { send(); })});
  }
  // The markup is what the player sees and the payload what is sent. A share with content A and
  // comment B shows A and sends B; with an empty comment, A serves for both.
  void attach(const std::string& markup, const std::string& payload, std::int64_t reportId) {
    _attachment = payload.empty() ? markup : payload;
    _reportId = reportId;
    // The new attachment replaces the old one, so the preview has to be emptied first.
    _preview->removeChildren();
    _preview->add(markup.empty() ? note(getLang("circle_nothingAttached"))
                                 : chatLabel(markup, chatTextStyle(20)));
  }
  bool publish() override {
    // Having no posts left is reported before a missing text. Until the count arrives, _postsLeft
    // is empty and doesn't equal 0, so an unknown count doesn't hold the post back.
    const char* obstacle = _postsLeft == 0  ? "chat_report_1043"
                           : text().empty() ? "chat_report_1058"
                                            : nullptr;
    if (!obstacle) return request(CirclePostReportReq{text(), _attachment, _reportId});
    showTip(obstacle);
    return false;
  }

  // Change this and _reportId through attach() only, or the preview will show something other than
  // what is sent.
  std::string _attachment;
  std::int64_t _reportId = 0;
  std::optional<std::int32_t> _postsLeft;
  // Exists before initUI runs, because attach() fills it there before the sheet is laid out.
  const BoxRef _preview = look::inset({.padding = 12, .across = Align::Fill}, {});
  const Ref<Label> _left = make<Label>("", look::quietText());
};

const ModuleRow<ReportDoCommentModule, ReportDoCommentMod> comment;
const ModuleRow<ReportSendModule, ReportSendMod> post;

}  // namespace
}  // namespace kite
