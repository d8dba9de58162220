#pragma once
#include "kite/event/circle/circle.h"
#include "kite/manager/circle/chat_report_manager.h"

namespace kite {

// A list of posts with a head above it and a foot below it. A post's comments open in its place.
// The page takes only the answer to its own last request, so a late answer changes nothing.
class ChatReportBasePage : public BasePage {
 public:
  void load() override;
  void unload() override;
  void showComments(const CircleReportData& post);

 protected:
  virtual void begin() = 0;  // asks for what the page shows first
  virtual engine::NodeRef head() { return nullptr; }
  virtual engine::NodeRef foot() { return nullptr; }
  virtual void removeOne() { renew(); }  // a post of the list was deleted
  void renew();                          // asks for the same page again, and stays where it is
  void registerAll() override;
  void ask(CircleGetReportReq list);

 private:
  engine::NodeRef initUI() override;
  engine::NodeRef rowOf(const CircleReportData& post);
  void onPage(const CircleGetReportRsp& answer);
  void change(const std::function<bool(CircleReportData&)>& apply);
  void closeComments();

  CircleGetReportReq _asked, _listed;  // they differ while a request is unanswered or lost
  bool _isWaiting = false, _keepsPosition = false;
  std::pair<CircleLikeRsp, double> _lastLike;  // and when it came: its row shows the change
  engine::Ref<engine::List<CircleReportData>> _list;
  engine::NodeRef _content;
  const engine::BoxRef _room = engine::stack({});
  std::unique_ptr<BasePage> _comments;
};

// Opens the window for a post, or tells why the player may not write one yet.
void writePost(ReportSendMod post = {});
std::string whyNoPlayerPosts();  // why the posts of one player can't be opened yet; empty: they can
// A post with its comments. `closed` is called by its close button and the back key.
std::unique_ptr<BasePage> commentPage(CircleReportData post, std::function<void()> closed);
std::unique_ptr<ChatReportBasePage> classicPostsPage();
// A player's profile and posts. Role id 0 stands for the player's own page.
std::unique_ptr<ChatReportBasePage> playerPostsPage(std::int64_t roleId);

}  // namespace kite
