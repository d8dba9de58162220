/*
 * Keeps the player's mail in step with the server and publishes the unread count. Records from an
 * answer or a push go through addMails, which fills in their texts before they are stored in the
 * session's list. Letters that were opened are kept with their full text in a second list, so a
 * change of state may have to reach both. The handlers that alter the mail end with a recount,
 * which sends the new number to the mail tab.
 */
#include "kite/manager/service/mail_manager.h"

#include "kite/config/service/mail.h"
#include "kite/event/event_name.h"
#include "kite/event/service/mail.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/bulletin.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/service/mail_texts.h"

namespace kite {

void MailManager::registerAll() {
  // Stands after the step that changes the lists, since it counts what they hold at that moment.
  const auto recount = [this] {
    dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{"MailMod", 2, getUnreadMails()});
  };
  const auto collected = [](MailRecord& mail, auto&) { mail.rewardState = 1; };
  on<MailInfoRsp>(
      [this](auto& answer) {
        // addMails only merges, so without emptying the list first, letters missing from the full
        // answer would stay.
        _session->mails.replace({});
        addMails(answer.mailList);
      },
      recount);
  on<MailInfoNotify>(
      [this](auto& push) {
        constexpr int newMailSound = 20010;
        addMails(push.mailList);
        // Runs after addMails, because showAsBulletin looks the letter up in the list and shows
        // the brief text filled in there.
        for (const auto& mail : push.mailList) showAsBulletin(mail.id);
        if (!push.mailList.empty()) the<AudioManager>().playAudio(newMailSound);
      },
      recount);
  on<SendMailRsp>(tip("mail_1038"));
  on<ReadMailRsp>(&MailManager::onRead, recount);
  on<DelMailRsp>(&MailManager::onDeleted, recount);
  on<MailDelNotify>(
      [this](auto& push) {
        for (const auto id : push.IdList) _session->mails.erase(id);
      },
      recount);
  // An opened letter has a record in each list, and both must show the reward as taken.
  on<GetMailRewardRsp>(patch(_session->mails, &GetMailRewardRsp::mailId, collected),
                       patch(_session->read, &GetMailRewardRsp::mailId, collected), received(),
                       recount);
  on<GetAllAttachmentRsp>(
      [this] { changeAll([](MailRecord& mail) { mail.state = mail.rewardState = 1; }); },
      [](auto& answer) { showGain(answer.itemList); }, recount,
      [this] { reqGetMailInfo(); });  // tells which letters nobody has opened yet
  on<MailRecentContactsRsp>(set(_session->contacts, &MailRecentContactsRsp::infoList));
  askAt(When::Entry, MailInfoReq{});  // for the badge on the main screen
}

void MailManager::addMails(std::vector<MailRecord> mails) {
  for (auto& mail : mails) {
    parseMailInfo(mail);
    // The player's own letters count as read.
    if (mail.type == MailSent) mail.state = 1;
  }
  _session->mails.merge(std::move(mails));
}

void MailManager::showAsBulletin(std::int64_t id) const {
  const auto* mail = _session->mails.find(id);
  const auto* row = mail ? config<YouJianCfg>().find(mail->cfgId) : nullptr;
  if (row && row->bulletin == 1) showBulletin(mail->contentBrief);
}

void MailManager::changeAll(const std::function<void(MailRecord&)>& change) {
  for (auto* list : {&_session->mails, &_session->read}) list->changeAll(change);
}

void MailManager::onRead(ReadMailRsp& answer) {
  // An answer for all mail is finished here: it changes the states and opens no window.
  if (answer.type == AllMail) {
    changeAll([](MailRecord& mail) { mail.state = 1; });
    return showTip("mail_all_read");
  }
  if (answer.mailList.empty()) return;
  auto& mail = answer.mailList.front();
  // The list's record is separate from the one in the answer, and it is the one the unread count
  // looks at.
  if (auto* listed = _session->mails.find(mail.id)) listed->state = 1;
  parseMailDetailInfo(mail);
  // Stored only after its texts are filled in, as getEMailDetailObj hands out this record. The
  // list takes a copy, so mail can still be passed to the window.
  _session->read.merge({mail});
  ifStillWanted([&] { open(ReadEMailMod{mail}, Reopen::Yes); })(answer);
}

void MailManager::onDeleted(DelMailRsp& answer) {
  for (const auto id : answer.type == OneMail ? std::vector{answer.mailId} : answer.delIdList)
    _session->mails.erase(id);
  showTip(answer.mailId == 0 ? "mail_1082" : "mail_remove_surcess_tips");
}

std::vector<MailRecord> MailManager::mailsOf(MailType type) const {
  auto mails = _session->mails.view([type](auto& mail) { return mail.type == type; });
  // The id settles equal times: (100, 7) comes before (100, 5), and both before (90, 9).
  std::ranges::sort(mails, std::greater(),
                    [](auto& mail) { return std::pair(mail.sendTime, mail.id); });
  return mails;
}

int MailManager::getUnreadMails() const {
  return int(std::ranges::count_if(_session->mails.rows(), [](auto& mail) {
    return mail.type == MailReceived && mail.state == 0;
  }));
}

const ManagerRow<MailManager> mailManagerRow;

}  // namespace kite
