/*
 * Two dialogs, one that reads a mail and one that writes it, and an entry on the player card that
 * opens the second. The reader takes its mail from the manager and rebuilds its contents at each
 * refresh; its reply closes it and opens the writer with the sender's name. The writer works on
 * drafts kept outside the window, by field and by the name it was opened with, and empties them
 * once the manager has taken the mail.
 */
#include "kite/event/service/mail.h"
#include "kite/game/answers.h"
#include "kite/kit/drafts.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/player_card.h"
#include "kite/kit/text/lexicon.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/panel.h"

// The windows in which a mail is read and written.
namespace kite {
namespace {

using namespace engine;

MailManager& mail() { return the<MailManager>(); }

class ReadEMailModule final : public DialogModule {
 public:
  ReadEMailModule() { setTitle(getLang("mail_title")); }

 private:
  // The manager's record comes first, because the one given at opening does not change when
  // attachments are collected. The result refers to data held elsewhere, so it should be used at
  // once and not stored.
  const MailRecord& record() const {
    const auto& given = loadData<ReadEMailMod>().mail;
    const auto* kept = mail().getEMailDetailObj(given.id);
    return kept ? *kept : given;
  }
  void registerAll() override {
    refreshOn<GetMailRewardRsp, GetAllAttachmentRsp>();
    on<DelMailRsp>(ifAskedHere([this] { close(); }));
  }
  // The box stays the same for the life of the window; doRefresh replaces what is in it.
  NodeRef initUI() override { return _room; }
  void doRefresh() override {
    const auto& shown = record();
    // The name is left empty in this text, because it follows as a widget of its own.
    const auto way = getLang(shown.type == MailSent ? "mail_to" : "mail_from", "");
    auto words =
        column({.gap = 6, .across = Align::Start},
               {make<Label>(shown.title.empty() ? getLang("mail_no_title") : shown.title,
                            look::bodyText(22, COLOR_5)),
                row({.gap = 6}, {make<Label>(way, look::quietText()),
                                 honoredName(shown.oppsiteId, shown.sender, look::bodyText(19))}),
                make<Label>(formatDateTime(double(shown.sendTime)), look::quietText(16))});
    // An oppsiteId of 0 means that no player stands behind the mail. It then gets an envelope for
    // a portrait, and no reply button below.
    auto head = shown.oppsiteId != 0 ? playerHead({shown.oppsiteHead}, 72, shown.oppsiteId)
                                     : brassIcon("envelope", 72);
    auto text = look::inset({.padding = {16, 22}, .across = Align::Fill},
                            {make<Label>(shown.content, look::quietText(19, COLOR_1))});
    Nodes parts{row({.gap = 14}, {head, grow(words)}), scrollBeyond(460, text)};
    // Collected attachments remain in view, marked as received, since the list stays filled while
    // hasReward turns false.
    if (!shown.itemList.empty()) {
      parts.insert(parts.end(), {look::sectionHead(getLang("mail_attachments")),
                                 rewards(shown.itemList, {.got = !shown.hasReward()})});
    }
    parts.push_back(row({.gap = 16}, buttonsOf(shown)));
    _room->removeChildren();
    _room->add(sheet(std::move(parts)));
  }
  static Nodes buttonsOf(const MailRecord& shown) {
    const auto id = shown.id;
    // While attachments wait, collecting is the only choice. Delete and reply appear with the
    // refresh after they have been collected.
    if (shown.hasReward())
      return {wideButton(
          "mail_collect", [id] { mail().reqGetEMailRewards(id); }, look::ButtonKind::Green)};
    // The name is copied, because the button is pressed long after the reference to the record has
    // gone out of use.
    const auto reply = [name = shown.sender] {
      closeModule<ReadEMailMod>();
      open(WriteEMailMod{name});
    };
    return {wideButton(
                "mail_delete", [id] { mail().reqDeleteMail(id, OneMail); }, look::ButtonKind::Red),
            shown.oppsiteId != 0 && shown.type == MailReceived ? wideButton("mail_reply", reply)
                                                               : nullptr};
  }

  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<ReadEMailModule, ReadEMailMod> reading;

class WriteEMailModule final : public DialogModule {
 public:
  WriteEMailModule() { setTitle(getLang("mail_write")); }

 private:
  void registerAll() override {
    refreshOn<MailRecentContactsRsp>();
    on<SendMailRsp>(ifAskedHere([this] { close(); }));
  }
  void doLoad() override {
    DialogModule::doLoad();
    mail().reqMailRecentContactsReq();
  }
  // Gives a reference, so an assignment changes the stored draft itself. As the name is part of
  // the key, a letter begun to one player does not turn up in a letter to another.
  std::string& draft(const char* field) const {
    return draftOf(field, loadData<WriteEMailMod>().name);
  }
  NodeRef initUI() override {
    constexpr std::size_t longestReceivers = 120;
    auto& to = draft("mail_to");
    // Only an empty draft is filled with the name, so receivers that were added earlier are kept.
    if (to.empty()) to = loadData<WriteEMailMod>().name;
    _toField = editField(to, {nl2Str, atMost(longestReceivers)}, {.hint = getLang("mail_to_hint")});
    _titleField = editField(draft("mail_title"),
                            {nl2Str, onlyDrawn, checkSensitiveWord, atMost(longestMailTitle)},
                            {.hint = getLang("mail_title_hint")});
    _textField =
        editField(draft("mail_text"), {onlyDrawn, checkSensitiveWord, atMost(longestMailText)},
                  {.hint = getLang("mail_text_hint"), .height = 280, .wraps = true});
    return sheet({_toField, _contacts, _titleField, _textField,
                  dialogButton("mail_send", [this] { send(); })});
  }
  void doRefresh() override {
    constexpr std::size_t shown = 3;
    _contacts->removeChildren();
    for (const auto& contact : mail().getContactsList()) {
      if (_contacts->children().size() == shown) break;
      // A tap replaces all receivers typed so far. The draft is assigned first and its new value
      // handed to the field, so the two agree.
      _contacts->add(
          look::button(contact.name,
                       [this, name = contact.name] { _toField->setValue(draft("mail_to") = name); },
                       {.kind = look::ButtonKind::Blue, .height = 40, .width = 184}));
    }
    _contacts->setVisible(!_contacts->children().empty());
  }
  // Checks the level, then the receivers, then the text, and tells only the first thing that is
  // wanting. A title may be missing; the reader shows a substitute for it.
  void send() {
    if (const auto [allowed, level] = the<RoleManager>().checkChatOrMail(LevelLimit::PersonalMail);
        !allowed)
      return showTip("common_needLevel", level);
    std::vector<std::string> receivers;
    // Blanks around names and empty parts are dropped: "A, ,B " gives "A" and "B".
    for (const auto& name : getStringSplit(_toField->value(), ","))
      if (!trimmed(name).empty()) receivers.emplace_back(trimmed(name));
    if (receivers.empty()) return showTip("mail_needs_receiver");
    if (_textField->value().empty()) return showTip("mail_needs_text");
    // The drafts are emptied only if the manager took the request, so a refused letter can be sent
    // again. The window itself closes later, with SendMailRsp.
    if (mail().reqToSendEMail(std::move(receivers), _titleField->value(), _textField->value()))
      for (const char* field : {"mail_to", "mail_title", "mail_text"}) emptySent(draft(field));
  }

  // Null until initUI has run; send and the contact buttons rely on them.
  Ref<look::EditField> _toField, _titleField, _textField;
  const BoxRef _contacts = row({.gap = 8, .along = Align::Start}, {});
};
const ModuleRow<WriteEMailModule, WriteEMailMod> writing;
const PlayerCardEntry writeToPlayer{{.name = "mail_title", .order = 20, .pressed = [](auto& card) {
                                       open(WriteEMailMod{card.info.name});
                                     }}};

}  // namespace
}  // namespace kite
