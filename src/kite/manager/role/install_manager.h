#pragma once
#include "kite/config/role/settings.h"
#include "kite/game/base_manager.h"
#include "kite/message/role/option.h"
#include "kite/rule/role/pictures.h"

namespace kite {

// The player's settings, which the server keeps: options, signature and portrait.
class InstallManager final : public BaseManager {
 public:
  using Pictures = std::vector<const TouXiangCfg*>;

  bool isOn(PlayerOption option) const;
  bool getBgMusicState() const { return isOn(PlayerOption::Music); }
  bool getBtnMusicState() const { return isOn(PlayerOption::Sounds); }
  bool isDanmuOpen() const { return isOn(PlayerOption::Barrage); }

  const std::vector<std::int32_t>& getHaveIdList() const { return _session->bought; }
  bool isIdOwn(std::int32_t id) const { return std::ranges::count(getHaveIdList(), id) > 0; }
  bool getCanByInfoById(std::int32_t id) const;
  // The pictures of a kind in their order, and the groups into which the portrait window sorts
  // them.
  static Pictures getCfgByIdx(std::int32_t kind, std::int32_t set = 0);
  static Pictures getComCfgByIdx(std::int32_t kind);
  static Pictures getInstrCfgByIdx(std::int32_t kind);  // granted by a post, a rank or a title
  static Pictures getVip5CfgByIdx(std::int32_t kind);
  static Pictures getVip8CfgByIdx(std::int32_t kind);
  static Pictures getItemCfgByIdx(std::int32_t kind);
  static Pictures soldPictures(std::int32_t kind);
  enum PendantGroup : std::int32_t { CommonPendants = 1, VipPendants, PostPendants };
  static Pictures pendantPictures(PendantGroup group);

  // The levels of a building's help. Those beyond the highest level show after its breakthrough.
  static std::vector<const bz_liebiaoCfg*> getHelpCfgByIndex(std::int32_t type,
                                                             std::int32_t isTuPo);

  void systemOption(PlayerOption option, std::uint16_t value) {
    request(SystemOptionReq{std::uint16_t(option), value});
  }
  void systemOptionSign(std::string sign) {
    requestOnce<SystemOptionSignRsp>(SystemOptionSignReq{std::move(sign)});
  }
  void systemOptionHeadReq(std::int32_t id, std::int32_t kind) {
    requestOnce<SystemOptionHeadRsp>(SystemOptionHeadReq{id, kind});
  }
  void reqSaveDressup(std::vector<KeyInt32> list) {
    requestOnce<PlayerdressupRsp>(PlayerdressupReq{std::move(list)});
  }
  void systemBuyHeadInfoReq() { request(SystemBuyHeadInfoReq{}); }
  void systemHeadBuyReq(std::int32_t id, std::int32_t kind) {
    requestOnce<SystemHeadBuyRsp>(SystemHeadBuyReq{id, kind}, id);
  }

 private:
  struct Session {
    std::map<PlayerOption, std::uint16_t> options;
    std::vector<std::int32_t> bought;
  };
  void registerAll() override;
  void store(KeyUInt16 option);
  void onOption(SystemOptionRsp& changed);

  PerLogin<Session> _session{this};
};

}  // namespace kite
