#pragma once
#include "kite/config/corps/corps.h"
#include "kite/manager/corps/corps_area.h"
#include "kite/message/corps/benefits.h"

namespace kite {

struct EmblemEntry {
  enum State : std::uint8_t { InUse = 1, Owned, ForSale, Expired, Locked };
  std::int32_t xuhao = 0;  // its row in TeamLogoCfg
  State state = Locked;
  double expires = 0;  // server time; 0: never
};

// The icons and borders that the corps's emblem can be made of, and which of them it has.
class CorpsEmblems final : public CorpsArea {
 public:
  static const TeamLogoCfg* getLogoCfg(std::int64_t id);
  // What the player wears; the default ones in place of any that the table does not know.
  static std::int32_t getLogoIconId();
  static std::int32_t getLogoBorderId();

  std::vector<EmblemEntry> getLogoIconInfo() const { return entries(TeamLogoCfg::Icon); }
  std::vector<EmblemEntry> getLogoBorderInfo() const { return entries(TeamLogoCfg::Border); }

  void reqCorpsBuyEmblemReq(std::int32_t emblemId);
  void reqCorpsActiveEmblemReq(std::int32_t kind, std::int32_t emblemId);

 private:
  struct Session {
    std::map<std::int64_t, std::int64_t> owned;  // seconds left at `receivedAt`; 0: for good
    double receivedAt = 0;
    std::map<std::int32_t, std::int32_t> chosen;  // by kind, until the next record
  };
  void registerArea() override;
  std::vector<EmblemEntry> entries(TeamLogoCfg::Kind kind) const;

  PerLogin<Session> _session{this};
};

}  // namespace kite
