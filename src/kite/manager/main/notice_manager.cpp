/*
 * Decides which notices are new to the role by comparing the server's list with two maps in the
 * device's storage, both from notice name to id. One holds what the player has read, the other
 * what has already greeted them. A notice whose id changes counts as new again in both.
 */
#include "kite/manager/main/notice_manager.h"

#include "engine/storage.h"
#include "kite/event/main/notices.h"
#include "kite/game/role_key.h"
#include "kite/manager/login/split_manager.h"
#include "kite/manager/main/guide_manager.h"

namespace kite {
namespace {

using Versions = std::map<std::string, std::int32_t>;  // of notices, by name

std::string storageKey() { return keyOfRole("NOTICE_READ_STATE"); }

// The storage is the only copy, so no list can arrive before the versions are known.
Versions storedVersions(const std::string& key) {
  Versions versions;
  readStored(the<engine::Storage>().text(key), versions);
  return versions;
}
Versions readVersions() { return storedVersions(storageKey()); }

}  // namespace

void NoticeManager::registerAll() {
  on<NoticeInfoRsp>(set(*_notices, &NoticeInfoRsp::infoList));
  on<NoticeInfoNotify>(set(*_notices, &NoticeInfoNotify::infoList));
  askAt(When::Entry, NoticeInfoReq{});
  askAt(When::Midnight, NoticeInfoReq{});
}

int NoticeManager::getTotalNew() const {
  auto read = readVersions();
  return int(std::ranges::count_if(*_notices, [&](auto& notice) {
    // With A read at 3, a list of A at 4 and B at 1 gives 2. Testing contains first keeps the
    // lookup from inserting names.
    return !read.contains(notice.name) || read[notice.name] != notice.id;
  }));
}

bool NoticeManager::isNoticeRead(const std::string& name) const {
  const auto read = readVersions();
  const auto notice = std::ranges::find(*_notices, name, &NoticeInfo::name);
  // A notice that has left the list counts as unread, even if its name is stored.
  return notice != _notices->end() && read.contains(name) && read.at(name) == notice->id;
}

void NoticeManager::setNoticeRead(const std::string& name, std::int32_t id) {
  // The whole map is read and written back, so that the other names survive.
  auto read = readVersions();
  read[name] = id;
  the<engine::Storage>().setText(storageKey(), storedText(read));
}

void NoticeManager::openNoticeModule() const {
  // These checks come before anything is stored; otherwise a blocked greeting would count as
  // given.
  if (the<GuideManager>().isInStrengthGuide() || isOpen<OffLineMod>()) return;
  if (!the<SplitManager>().isSplitPkgLoaded()) return;
  const auto key = keyOfRole("NOTICE_GREETED");
  const auto greeted = storedVersions(key);
  Versions now;
  for (const auto& notice : *_notices) now[notice.name] = notice.id;
  // Both maps are sorted, as includes requires. Pairs are compared whole, so A at 4 isn't covered
  // by A at 3, and an empty list opens nothing.
  if (std::ranges::includes(greeted, now)) return;
  the<engine::Storage>().setText(key, storedText(now));
  open(NoticeMod{});
}

const ManagerRow<NoticeManager> noticeManagerRow;

}  // namespace kite
