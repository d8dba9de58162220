#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/circle/circle.h"
#include "kite/message/circle/posts.h"

namespace kite {

// The `step` of the entries that stand for the page before and after the one that is shown.
enum PageMarker : std::int32_t { NextPageMarker = -1, PreviousPageMarker = -2 };

// Counts a like or its withdrawal, unless the post shows it already. True if the post changed.
bool applyLike(CircleReportData& post, const CircleLikeRsp& like);

// The way to the battle-report circle: its connection, the last page received, and whether there is
// something new to see.
class ChatReportManager final : public BaseManager {
 public:
  // Sends on the circle's own connection. While that is down the request is dropped, the address is
  // asked for again, and the result is false.
  template <Record Request>
  static bool sendToChatReport(const Request& request) {
    return checkConnection() && the<ChatReportNet>().send(request);
  }
  // The same for what the player has tapped: a tip tells when the circle is out of reach.
  template <Record Request>
  static bool sendOrTell(const Request& request) {
    return sendToChatReport(request) || tellOffline();
  }
  static bool publishComment(std::int64_t postId, std::string message);

  // The last page received, with its markers. Every answer replaces it, whichever list asked.
  const std::vector<CircleReportData>& getCurrListData() const { return _session->page; }

  int getNewCount() const { return _session->newCount; }
  void setNewCount(int count);
  // The last comment on one of the player's posts, or else the last like; id 0 if there is none.
  CircleReportNewCommentNotify getPLReportId() const;
  void setPLReportId(std::int64_t id);
  const std::string& getCommenter() const { return _session->commenter; }  // empty: not known yet

 private:
  struct Session {
    std::vector<CircleReportData> page;
    std::string commenter;  // who wrote the comment on `commented`
    int newCount = 0;
    std::int64_t commented = 0, liked = 0, ticket = 0;
    std::int32_t port = 0;  // of the connection that is up or on its way
  };
  void registerAll() override;
  static bool checkConnection();
  static bool tellOffline();  // always returns false
  void connect(const CircleServerInfoRsp& address);
  void onPage(CircleGetReportRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
