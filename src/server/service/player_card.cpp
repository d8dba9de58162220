#include "kite/rule/role/looks.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/service/friends.h"

// What players may know of each other, their complaints, and their bookmarks on the map.
namespace server {
namespace {

constexpr std::size_t mostBookmarks = 100, longestEvidence = 500;

struct CardDetails {
  std::int32_t age = 0, sex = 0;
  bool showsSignature = true;
};
struct Bookmarks {
  std::vector<PositionBookmark> all;
};
// Kept with the player whom they concern: the latest of each sender.
struct Complaints {
  std::map<RoleId, PlayerReportReq> bySender;
};

auto& bookmarkDescribers() {
  static std::vector<std::function<void(const World&, PositionBookmark&)>> all;
  return all;
}

void checkLine(std::string_view text, std::size_t longest) {
  if (!fitsOnLine(text, longest)) refuse(Code::Impossible);
}

FriendsLookRsp editCard(Player& p, const FriendsSettingInfoReq& card) {
  checkLine(card.content, longestSignature);
  if (card.old < 0 || card.old > oldestAge || card.sex < 0 || card.sex > 2)
    refuse(Code::Impossible);
  p.role.qianMing = card.content;
  p.get<CardDetails>() = {card.old, card.sex, card.showSign != 0};
  return {profileOf(p.state(), p.id)};
}

using Residents = std::map<std::int64_t, const State*>;  // by the tile of their base

Residents residentsAround(const Player& p) {
  Residents all;
  for (const auto& [id, state] : p.world.roles)
    if (serverOf(state) == serverOf(p.state())) all[state.get<Role>().zuoBiao] = &state;
  return all;
}

// The player whose base is there today, if there is one.
void nameResident(const Residents& all, PositionBookmark& mark) {
  const auto resident = all.find(mark.pos);
  mark.id = resident == all.end() ? 0 : resident->second->roleId;
  mark.name = resident == all.end() ? "" : resident->second->get<Role>().jueSeMing;
}

FriendsCollectRsp addBookmark(Player& p, const FriendsCollectReq& request) {
  auto& all = p.get<Bookmarks>().all;
  if (const auto held = std::ranges::find(all, request.pos, &PositionBookmark::pos);
      held != all.end()) {
    held->wishStatus = request.status;
    return {*held};
  }
  if (request.pos < 0) refuse(Code::Impossible);
  if (all.size() >= mostBookmarks) refuse(Code::BookmarksFull);
  PositionBookmark mark{.pos = request.pos,
                        .type = request.collectType,
                        .time = std::int64_t(p.world.now),
                        .wishStatus = request.status};
  nameResident(residentsAround(p), mark);
  for (const auto& describe : bookmarkDescribers())
    if (mark.id == 0) describe(p.world, mark);
  return {all.emplace_back(mark)};
}

const Feature playerCard([] {
  answer<FriendsLookReq>([](Player& p, auto& m) {
    return FriendsLookRsp{
        profileOf(m.playerId == p.id ? p.state() : otherPlayer(p, m.playerId), p.id), m.mapId};
  });
  answer<FriendsSearchReq>([](Player& p, auto& m) {
    const RoleId id = roleNamed(p.world, m.name);
    return FriendsSearchRsp{id == 0 ? PlayerProfile() : profileOf(look(p.world, id), p.id)};
  });
  answer<FriendsSettingInfoReq>(editCard);
  answer<PlayerReportReq>([](Player& p, auto& m) {
    otherPlayer(p, m.playerId);
    checkLine(m.explain, longestExplanation);
    if (m.reportType < 1 || m.reportType > reportReasons || m.evidence.size() > 4 * longestEvidence)
      refuse(Code::Impossible);
    Player(p.world, m.playerId).get<Complaints>().bySender[p.id] = m;
    return PlayerReportRsp{};
  });

  answer<FriendsCollectReq>(addBookmark);
  answer<FriendsDeleteCollectReq>([](Player& p, auto& m) {
    std::erase_if(p.get<Bookmarks>().all, [&](const auto& mark) { return mark.pos == m.pos; });
    return FriendsDeleteCollectRsp{m.pos};
  });
  answer<FriendsDeleteAllCollectReq>([](Player& p, auto&) {
    p.get<Bookmarks>().all.clear();
    return FriendsDeleteAllCollectRsp{};
  });
});

}  // namespace

PlayerProfile profileOf(const State& state, RoleId viewer) {
  const auto& role = state.get<Role>();
  const auto& details = state.get<CardDetails>();
  return {.id = state.roleId,
          .name = role.jueSeMing,
          .looks = looksOf(role),
          .level = std::int32_t(levelOf(role)),
          .vipLevel = std::int32_t(role.vip),
          .power = role.zhanDouLi,
          .junXian = std::int32_t(role.junXian),
          .corpsId = role.junTuanId,
          .corpsName = role.junTuan,
          .fansNum = state.get<Contacts>().fans,
          .old = details.age,
          .sex = details.sex,
          .content = details.showsSignature || viewer == state.roleId ? role.qianMing : "",
          .showSign = details.showsSignature,
          .corpsTitle = role.gjName};
}

void describesBookmark(std::function<void(const World&, PositionBookmark&)> describe) {
  bookmarkDescribers().push_back(std::move(describe));
}

std::vector<PositionBookmark> bookmarksOf(const Player& p) {
  auto marks = p.read<Bookmarks>().all;
  if (marks.empty()) return marks;
  const auto residents = residentsAround(p);
  for (auto& mark : marks) {
    if (mark.id < firstHumanId) continue;
    nameResident(residents, mark);
    if (mark.id == 0) mark.type = 0;  // the tile is empty
  }
  return marks;
}

}  // namespace server
