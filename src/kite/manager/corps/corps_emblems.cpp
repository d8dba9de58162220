/*
 * Tracks which emblem parts the corps owns and turns the logo table into the lists for choosing an
 * icon or a border. The corps record sets the baseline, and answers to buying and choosing patch
 * it until the next record. The entries start as locked and are raised by corps level, ownership
 * and use, in that order.
 */
#include "kite/manager/corps/corps_emblems.h"

#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {

void CorpsEmblems::registerArea() {
  on<CorpsInfoRsp>([this](auto& record) {
    *_session = {.receivedAt = getServerTime()};
    // The session was just replaced as a whole, so earlier purchases and choices now count only as
    // far as the new record holds them.
    for (const auto& [id, secondsLeft] : record.emblemList) _session->owned[id] = secondsLeft;
  });
  on<CorpsBuyEmblemRsp>([this](auto& bought) { _session->owned[bought.emblemId] = 0; });
  on<CorpsActiveEmblemRsp>(
      [this](auto& chosen) { _session->chosen[chosen.emblemType] = chosen.emblemId; });
}

const TeamLogoCfg* CorpsEmblems::getLogoCfg(std::int64_t id) {
  return config<TeamLogoCfg>().find(fitted<std::int32_t>(double(id)));
}

std::int32_t CorpsEmblems::getLogoIconId() {
  const auto* row = getLogoCfg(role().huiZhang);
  return row ? row->id : GameDef::DEF_TEAM_TEAMLOGO_ID;
}

std::int32_t CorpsEmblems::getLogoBorderId() {
  const auto* row = getLogoCfg(role().bianKuang);
  return row ? row->id : GameDef::DEF_TEAM_BORDERICON_ID;
}

// A choice made since the last record goes before what the player's role data says.
std::vector<EmblemEntry> CorpsEmblems::entries(TeamLogoCfg::Kind kind) const {
  const bool isIcon = kind == TeamLogoCfg::Icon;
  const auto chosen = _session->chosen.find(kind);
  const auto inUse = chosen != _session->chosen.end() ? chosen->second
                     : isIcon                         ? getLogoIconId()
                                                      : getLogoBorderId();
  std::vector<EmblemEntry> list;
  for (const auto& row : config<TeamLogoCfg>()) {
    if (row.leixing != kind) continue;
    auto& entry = list.emplace_back(EmblemEntry{row.id});
    // At a sufficient corps level, a part without a time limit is for sale if it is an icon, but
    // already owned if it is a border.
    if (row.juntuan <= the<TeamManager>().getTeamLevel() && row.youxiaoqi <= 0)
      entry.state = isIcon ? EmblemEntry::ForSale : EmblemEntry::Owned;
    if (const auto owned = _session->owned.find(row.id); owned != _session->owned.end()) {
      if (owned->second >= 0) entry.state = EmblemEntry::Owned;
      if (owned->second == -1) entry.state = EmblemEntry::Expired;
      // With 60 seconds left in a record received at 1000, the part expires at 1060.
      if (owned->second > 0) entry.expires = _session->receivedAt + double(owned->second);
    }
    // Checked last and only for owned parts, so a part that has run out stays Expired even if it
    // is still the chosen one.
    if (entry.state == EmblemEntry::Owned && row.id == inUse) entry.state = EmblemEntry::InUse;
  }
  return list;
}

void CorpsEmblems::reqCorpsBuyEmblemReq(std::int32_t emblemId) {
  requestOnce<CorpsBuyEmblemRsp>(CorpsBuyEmblemReq{emblemId}, emblemId);
}

void CorpsEmblems::reqCorpsActiveEmblemReq(std::int32_t kind, std::int32_t emblemId) {
  request(CorpsActiveEmblemReq{kind, emblemId});
}

}  // namespace kite
