#pragma once
#include <map>

#include "engine/geometry.h"
#include "kite/manager/corps/corps_area.h"
#include "kite/message/world/world.h"

namespace kite {

// What members of a corps do together on the map: invitations to attack or gather, and the mines
// that the corps holds.
class JointAttacks final : public CorpsArea {
 public:
  const std::vector<TeamInviteInfo>& getInviteList() const { return _session->invites; }
  // Without ids the whole corps is invited.
  bool reqTeamInvite(std::vector<std::int64_t> idList, std::int32_t inviteType, std::int32_t pos) {
    return request(TeamInviteReq{std::move(idList), inviteType, pos});
  }
  void reqTeamInviteMember(std::int32_t inviteType, std::int32_t pos) {
    request(TeamInviteMemReq{inviteType, pos});
  }
  void reqTeamInviteInfo() { request(TeamInviteInfoReq{}); }
  void reqTeamInviteLook(std::int32_t pos, std::int32_t inviteType) {
    request(TeamInviteLookReq{pos, inviteType});
  }
  void reqTeamInviteClear() { request(TeamInviteClearReq{}); }

  const CorpsMineInfo* getOccupiedInfo(std::int32_t pos) const { return _session->mines.find(pos); }
  bool hasOccupyInfo() const { return _session->mines.size() > 0; }
  // The name that the corps gave the mine at a tile, else the given one, and its color.
  std::pair<std::string, engine::Color> getTeamMineName(std::string name, std::int32_t pos) const;
  void reqCorpsMineList() { request(CorpsMineListReq{}); }
  void reqRenameCorpsMine(std::int32_t pos, std::string name) {
    request(CorpsMineNameReq{pos, std::move(name)});
  }

 private:
  struct Session {
    std::vector<TeamInviteInfo> invites;
    KeyedList<CorpsMineInfo> mines{
        {.key = &CorpsMineInfo::pos, .gone = [](auto& mine) { return mine.status == 0; }}};
  };
  void registerArea() override;
  void left() override;
  void addInvite(TeamInviteInfo invite);
  void dropInvite(std::int32_t pos);
  void sortInviteList();

  PerLogin<Session> _session{this};
};

}  // namespace kite
