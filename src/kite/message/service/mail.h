#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/core/item_count.h"

namespace kite {

namespace Code {
constexpr std::int32_t NoSuchReceiver = 22386;
constexpr std::int32_t OneReceiverUnknown = 22387;  // with the name
constexpr std::int32_t OneReceiverBlocked = 22388;  // with the name
constexpr std::int32_t MailHasAttachment = 22381;
constexpr std::int32_t NothingAttached = 22382;
constexpr std::int32_t MailGone = 22383;
}  // namespace Code

enum MailType : std::int32_t { MailSent = 1, MailReceived };
enum MailScope : std::int32_t { OneMail = 1, AllMail, AllSentMail };

// In characters.
inline constexpr std::size_t longestMailTitle = 30, longestMailText = 400;

// In a system mail the title and the texts are the arguments of its template, joined by "#".
struct MailRecord {
  std::int64_t id = 0;
  std::int32_t type = 0;         // MailType
  std::int32_t state = 0;        // 1: read
  std::int32_t rewardState = 0;  // 1: its attachments are collected
  std::int64_t sendTime = 0;
  std::int32_t cfgId = 0;       // of YouJianCfg; 0: a player wrote it
  std::int32_t sort = 0;        // 2: from the system, even without a template
  std::int32_t sourceType = 0;  // 1: the sender's name stands instead of the template's
  std::string title;
  std::string contentBrief;  // in lists
  std::string content;       // when it is read
  std::string oppsiteName;   // in lists
  std::string sender;        // when it is read
  std::int64_t oppsiteId = 0;
  std::int32_t oppsiteHead = 0;
  std::vector<ItemCount> itemList;

  bool hasReward() const { return !itemList.empty() && rewardState == 0; }
};

struct MailInfoReq {};
struct MailInfoRsp {
  std::vector<MailRecord> mailList;
};
struct MailInfoNotify {
  std::vector<MailRecord> mailList;
};
struct MailDelNotify {
  std::vector<std::int64_t> IdList;
};

struct SendMailReq {
  std::vector<std::string> receiver;  // names
  std::string title;
  std::string content;
};
struct SendMailRsp {};

struct ReadMailReq {
  std::int32_t type = OneMail;
  std::int64_t mailId = 0;
};
struct ReadMailRsp {
  std::int32_t type = OneMail;
  std::vector<MailRecord> mailList;
};

// AllMail deletes the received mails that are read and have nothing left to collect.
struct DelMailReq {
  std::int64_t mailId = 0;
  std::int32_t type = OneMail;
};
struct DelMailRsp {
  std::int32_t type = OneMail;
  std::int64_t mailId = 0;
  std::vector<std::int64_t> delIdList;
};

struct GetMailRewardReq {
  std::int64_t mailId = 0;
};
struct GetMailRewardRsp {
  std::int64_t mailId = 0;
};

struct GetAllAttachmentReq {};
struct GetAllAttachmentRsp {
  std::vector<ItemCount> itemList;
};

struct MailContact {
  std::int64_t id = 0;
  std::string name;
};
struct MailRecentContactsReq {};
struct MailRecentContactsRsp {
  std::vector<MailContact> infoList;
};

}  // namespace kite
