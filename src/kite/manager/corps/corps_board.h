#pragma once
#include "kite/manager/corps/corps_area.h"
#include "kite/message/corps/news.h"

namespace kite {

// The message board of the player's corps, that of one other corps, and the replies to the player.
class CorpsBoard final : public CorpsArea {
 public:
  using Messages = std::vector<BoardMessage>;

  // The newest message first, each followed by its replies, between the rows for other pages.
  Messages getMessageList(std::int64_t corpsId) const;
  Messages getReplyList() const;
  std::size_t getMessageReplyListLen(std::int64_t messageId, std::int64_t corpsId) const;
  void cleanMessageListInfo(std::int64_t corpsId);
  void cleanReplyListInfo();

  // Whether the board of the player's corps has something new, and whether somebody has replied to
  // the player.
  bool getLiuYanRedIconStatus() const { return _session->newMessage; }
  void setLiuYanRedIconStatus(bool isNew) { _session->newMessage = isNew; }
  bool getReplyRedIconStatus() const { return _session->newReply; }
  void setReplyRedIconStatus(bool isNew) { _session->newReply = isNew; }

  enum class Turn : std::int8_t { Back = -1, Stay, Forward };
  void reqCorpsMessageBoardReq(std::int64_t corpsId, Turn turn = Turn::Forward);
  void reqCorpsPlayerReplyReq() { request(CorpsPlayerReplyReq{_session->replies.page + 1}); }
  void renewReplies() { request(CorpsPlayerReplyReq{1}); }
  void reqCorpsMessagePublishReq(const CorpsMessagePublishReq& message);
  void reqCorpsMessageDeleteReq(std::int64_t messageId);

 private:
  struct Thread {
    std::optional<BoardMessage> head;  // none: it stands on another page
    Messages replies;
  };
  struct Board {
    std::map<std::int64_t, Thread> threads;
    std::int32_t page = 0;
    bool isFull = false;

    void take(std::int32_t number, const Messages& messages);
    void add(BoardMessage message);
  };
  struct Session {
    Board own, other, replies;
    bool newMessage = false, newReply = false;
  };
  void registerArea() override;
  Board& boardOf(std::int64_t corpsId);
  const Board& boardOf(std::int64_t corpsId) const;
  void rspPublish(CorpsMessagePublishRsp& answer);
  void rspDelete(CorpsMessageDeleteRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
