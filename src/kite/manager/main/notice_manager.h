#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/main/notices.h"

namespace kite {

// The server's notices, and which version of each the role has read on this device.
class NoticeManager final : public BaseManager {
 public:
  const std::vector<NoticeInfo>& getNoticeInfo() const { return *_notices; }
  int getTotalNew() const;
  bool isNoticeRead(const std::string& name) const;
  void setNoticeRead(const std::string& name, std::int32_t id);
  // Opens the notices, unless a forced guide, the offline report or a download is in the way. They
  // greet the player only once; after that, a red dot tells of those that are still unread.
  void openNoticeModule() const;
  void reqNoticeInfo() { request(NoticeInfoReq{}); }

 private:
  void registerAll() override;

  PerLogin<std::vector<NoticeInfo>> _notices{this};
};

}  // namespace kite
