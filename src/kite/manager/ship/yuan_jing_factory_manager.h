#pragma once
#include <set>

#include "kite/game/base_manager.h"
#include "kite/message/ship/crystal.h"
#include "kite/rule/ship/crystal.h"

namespace kite {

// Crystals: the unlocked sockets, the presets, and what fits where. The crystals themselves lie in
// the part bag of BagManager.
class YuanJingFactoryManager final : public BaseManager {
 public:
  using Items = std::vector<ItemData>;

  static const YuanjingCfg* getYuanJingCfgById(std::int32_t itemId) {
    return config<YuanjingCfg>().find(itemId);
  }
  static std::string getShuXingName(std::int32_t attrKey);
  static std::int64_t getHeChengRateByCount(std::int32_t count);  // in 1/10000
  const std::vector<const YincangshuxingCfg*>& getJiHuoShuXingByPos(std::int32_t position) {
    return _hidden[position];
  }

  // Sockets.
  bool isOpenHole(CrystalSocket socket) const;
  std::int32_t getAfterThreeOpenNum(std::int32_t position) const;
  std::int32_t getOpenNum(std::int32_t position) const;  // counts the extra ones from level 60
  static std::optional<ItemData> getZWMosaicDataByPos(CrystalSocket socket);
  static std::int32_t getMosaicNum();  // in all positions

  // Loose crystals, the best first: all, or those of a socket's kind with the conflicting ones
  // last.
  static Items getYuanJingBagData();
  static Items getYuanJingMosaicBagData(CrystalSocket socket);
  static std::optional<ItemData> getLooseCrystal(std::int32_t itemId);
  static std::int64_t getYuanJingItemCount(std::int32_t itemId);

  static bool isYuanJingMosaic(std::int32_t itemId, CrystalSocket socket);  // nothing excludes it
  static CrystalProperties getBZPropertyListByZWPos(std::int32_t position);

  // Red dots: a loose crystal would fill the socket, or improve it.
  bool isShowZWRedIcon(CrystalSocket socket) const;
  bool isShowPositionRedIcon(std::int32_t position) const;
  bool isShowRedIcon() const;

  // Presets.
  const KeyString* getOneFananInfo(std::int32_t id) const { return _session->presets.find(id); }
  std::string loadoutName(std::int32_t id) const;  // also of one that is unnamed or empty
  std::int32_t getCurFananId() const { return _session->curId; }
  const std::string& getCurFananName() const { return _session->curName; }

  void reqCrystalWearReq(std::int32_t pos, std::int32_t targetPos) {
    requestOnce<CrystalWearRsp>(CrystalWearReq{pos, targetPos}, pos);
  }
  void reqCrystalCompoundReq(std::int32_t pos, std::int32_t count) {
    requestOnce<CrystalCompoundRsp>(CrystalCompoundReq{pos, count});
  }
  void reqCrystalOpenHoleReq(std::int32_t pos) {
    requestOnce<CrystalOpenHoleRsp>(CrystalOpenHoleReq{pos}, pos);
  }
  void reqCrystalListReq() { request(CrystalListReq{}); }
  void reqCrystalSettingReq(std::int32_t id) { request(CrystalSettingReq{id}); }
  void reqCrystalRenameReq(std::int32_t id, std::string name) {
    request(CrystalRenameReq{id, std::move(name)});
  }
  void reqCrystalUseReq(std::int32_t id) { request(CrystalUseReq{id}); }

 private:
  struct Session {
    std::set<std::int32_t> openHoles;
    KeyedList<KeyString> presets{{.key = &KeyString::key}};
    std::int32_t curId = 0;
    std::string curName;
  };

  void registerAll() override;
  void registerPresets();

  PerLogin<Session> _session{this};
  TableIndex<YincangshuxingCfg> _hidden{{.group = &YincangshuxingCfg::zhenwei}};
};

}  // namespace kite
