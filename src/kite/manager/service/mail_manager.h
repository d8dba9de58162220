/*
 * Gives windows access to mail and reports, and sends the mail requests. The request methods
 * change no session data themselves; the lists change when the answers are handled, so a getter
 * called right after a request still gives the old state.
 */
#pragma once
#include "kite/manager/service/reports.h"
#include "kite/message/service/mail.h"

namespace kite {

// The player's reports and mail, with the texts of system mails filled in.
class MailManager final : public BaseManager {
 public:
  Reports reports;

  // The newest first.
  std::vector<MailRecord> getReciveEMailInfo() const { return mailsOf(MailReceived); }
  std::vector<MailRecord> getSendEMailInfo() const { return mailsOf(MailSent); }
  // Null until the letter's full text has arrived through a read answer; being in the mail list is
  // not enough.
  const MailRecord* getEMailDetailObj(std::int64_t id) const { return _session->read.find(id); }
  int getUnreadMails() const;
  int getEMailWDtotal() const { return getUnreadMails() + reports.getReportWDnum(); }
  const std::vector<MailContact>& getContactsList() const { return _session->contacts; }

  void reqGetMailInfo() { request(MailInfoReq{}); }
  bool reqToSendEMail(std::vector<std::string> receivers, std::string title, std::string content) {
    return requestOnce<SendMailRsp>(
        SendMailReq{std::move(receivers), std::move(title), std::move(content)});
  }
  // The id may be left out when the scope covers more than one letter.
  void reqReadEMail(MailScope scope, std::int64_t id = 0) { request(ReadMailReq{scope, id}); }
  void reqDeleteMail(std::int64_t id, MailScope scope) {
    requestOnce<DelMailRsp>(DelMailReq{id, scope}, id);
  }
  void reqGetEMailRewards(std::int64_t id) {
    requestOnce<GetMailRewardRsp>(GetMailRewardReq{id}, id);
  }
  void reqGetAllAttachmentReq() { requestOnce<GetAllAttachmentRsp>(GetAllAttachmentReq{}); }
  void reqMailRecentContactsReq() { request(MailRecentContactsReq{}); }

 private:
  struct Session {
    // The first list holds the letters with their brief texts, the second those that were opened,
    // with their content. Both are keyed by the letter's id.
    KeyedList<MailRecord> mails{{.key = &MailRecord::id}}, read{{.key = &MailRecord::id}};
    std::vector<MailContact> contacts;
  };
  void registerAll() override;
  std::vector<MailRecord> mailsOf(MailType type) const;
  void addMails(std::vector<MailRecord> mails);
  void showAsBulletin(std::int64_t id) const;
  void onRead(ReadMailRsp& answer);
  void onDeleted(DelMailRsp& answer);
  void changeAll(const std::function<void(MailRecord&)>& change);

  PerLogin<Session> _session{this};
};

}  // namespace kite
