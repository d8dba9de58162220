#pragma once
#include <string>
#include <vector>

#include "kite/message/corps/news.h"
#include "kite/message/service/friends.h"

// The battle-report circle: posts, their likes and their comments.
namespace kite {

namespace Code {
constexpr std::int32_t PostGone = 23001;
constexpr std::int32_t NoPostsLeft = 23002;
constexpr std::int32_t NotYourPost = 23003;
constexpr std::int32_t NoHeadline = 23004;
}  // namespace Code

struct CircleReportData {
  static constexpr std::int32_t byPlayer = 1;
  std::int64_t id = 0;
  std::int64_t roleId = 0;
  std::string name = {};
  Looks headerId = {};
  std::int64_t corpsId = 0;
  std::string corpsName = {};
  std::int32_t postType = byPlayer;
  std::string title = {};    // the poster's words, in chat markup
  std::string comment = {};  // the attachment: markup, or the payload of a share
  std::int64_t postTime = 0;
  std::int32_t likeCount = 0, commCount = 0, isLike = 0;
  std::int32_t step = 0;  // a PageMarker on the entries that the client adds
};

enum CircleType : std::int32_t { OwnPosts = 1, OtherPosts, AllPosts, ClassicPosts, FollowedPosts };
enum CirclePostsTab : std::int32_t { EveryPostTab = 1, BestPostsTab };
enum CircleLikeType : std::int32_t { LikePost = 1, UnlikePost };

// A player's posts: role id, page, tab. The feeds: corps id, page. Classics: month, year, week.
struct CircleGetReportReq {
  std::int32_t circleType = AllPosts;
  std::int64_t arg1 = 0;
  std::int32_t arg2 = 1, arg3 = 0;
};
struct CircleGetReportRsp {
  std::int32_t circleType = AllPosts;
  std::int64_t arg1 = 0;
  std::int32_t arg2 = 1, arg3 = 0;
  std::vector<CircleReportData> reportList = {};
};

struct CircleReportSingleReportReq {
  std::int64_t id = 0;
};
struct CircleReportSingleReportRsp {
  CircleReportData circleReportData;
};

struct CirclePostReportReq {
  std::string title, comment = {};
  std::int64_t reportId = 0;
};
struct CirclePostReportRsp {};
struct CircleReportPostNotify {};

struct CircleReportPostCountLeftReq {};
struct CircleReportPostCountLeftRsp {
  std::int32_t postCountLeft = 0;
};

struct CircleReportDeleteReq {
  std::int64_t id = 0;
};
struct CircleReportDeleteRsp {
  std::int64_t id = 0;
};

struct CircleLikeReq {
  std::int64_t reportId = 0;
  std::int32_t opType = LikePost;
};
struct CircleLikeRsp {
  std::int64_t reportId = 0;
  std::int32_t opType = LikePost;
};

struct CircleReportCommentReq {
  std::int64_t id = 0;
  std::int32_t page = 1;
};
struct CircleReportCommentRsp {
  std::int64_t id = 0;
  std::int32_t page = 1;
  std::vector<BoardMessage> commentList = {};
};

// The local server takes name, head and corps from the role, not from these fields.
struct CircleReportMessagePublishReq {
  std::int64_t id = 0;
  std::string message;
  std::string roleName = {};
  std::int32_t headId = 0;
  std::string corpsName = {};
};
struct CircleReportMessagePublishRsp {
  std::int64_t id = 0;
};

// Somebody has commented on one of the player's posts, or liked it.
struct CircleReportNewCommentNotify {
  static constexpr std::int32_t commented = 1, liked = 2;
  std::int64_t reportId = 0;
  std::int32_t opType = commented;
};

// What others have made of a post since. For those who are looking at the circle.
struct CirclePostStateNotify {
  std::int64_t id = 0;
  std::int32_t likeCount = 0, commCount = 0;
  std::int32_t isGone = 0;
};

struct CircleWeek {
  std::int32_t year = 0, month = 0, week = 0;
  friend auto operator<=>(const CircleWeek&, const CircleWeek&) = default;
};
struct CircleReportBestBriefReq {};
struct CircleReportBestBriefRsp {
  std::int32_t amountTtl = 0;
  std::vector<CircleWeek> bestReportDateList = {};
};

struct CircleReportCountReq {
  std::int64_t roleId = 0;
};
struct CircleReportCountRsp {
  std::int64_t roleId = 0;
  std::int32_t playerCount = 0, bestCount = 0;
};

struct CircleReportPlayerInfoReq {
  std::int64_t roleId = 0;
};
struct CircleReportPlayerInfoRsp {
  PlayerProfile info;
  std::int32_t corpsPost = 0;
  std::int32_t beFollowedCount = 0;
  std::int32_t isLeader = 0;  // of the corps
};

// Both are answered with ReportShareFightInfoRsp, which opens the report.
struct CircleGetFightReportDetailReq {
  std::int64_t reportId = 0;
  std::int64_t roleId = 0;
};
struct CircleReportTopBtlReportReq {};
namespace GameDef {
constexpr std::int64_t DFDJ_ROLE_ID = 1;  // names the top battle in place of a report's owner
}

// The front page of the military news.
struct CircleReportHeadlineReq {};
struct CircleReportHeadlineRsp {
  // A span with name, role id and head of the first side in fields 2 to 4, and of the second side
  // in fields 6 to 8.
  std::string topBtlReprot;
  std::int32_t winType = 0;                     // 1: the first side won
  std::string actTopOne = {}, frontBrief = {};  // chat markup
  std::int32_t issue = 0;
};
struct CircleReportMilitaryNewsReq {};
struct CircleReportMilitaryNewsRsp {
  std::vector<CircleReportData> newsList;
};

}  // namespace kite
