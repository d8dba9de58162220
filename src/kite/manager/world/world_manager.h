#pragma once
#include "kite/event/world/map.h"
#include "kite/event/world/scene.h"
#include "kite/manager/world/boss_lines.h"
#include "kite/manager/world/garrisons.h"
#include "kite/manager/world/joint_attacks.h"
#include "kite/manager/world/map_view.h"
#include "kite/manager/world/marches.h"
#include "kite/rule/world/tile_map.h"

namespace kite {

// Raises a question event, and returns it with the answers that its listeners have filled in.
template <class Question>
Question answerTo(Question question = {}) {
  dispatchEvent(question);
  return question;
}

// The scene of a map that the server names, and the other way round.
int toClientSceneId(std::int32_t mapId);
std::int32_t toServerSceneId(int sceneId);
const TileMap& tilesOf(int sceneId);  // those of the world for the base
// "S12 Falcon" for a player or a corps of another server.
std::string getCrsName(const std::string& srvName, const std::string& name);

// The client's model of the three tile maps. This class leads from scene to scene and knows where
// the player's bases stand; its members keep what the server tells of the maps.
class WorldManager final : public BaseManager {
 public:
  MapView view;
  Marches marches;
  Garrisons garrisons;
  JointAttacks joint;
  BossLines bossLines;

  enum class Move : std::uint8_t { Jump, Glide };
  // Shows a scene, at a place of it if one is given.
  void changeScene(int id, std::optional<engine::Point> place = {}, Move move = Move::Jump,
                   double moveTime = 0.3);
  void showTile(int sceneId, std::int32_t pos, Move move = Move::Jump);
  void gotoSelfPos(int sceneId = WORLD_SCENE);
  void goToNoMansLand();
  void goToSafeMine();

  // The tile of the player's base. Without one it is `noTile` on 1003, and 0 on 1004.
  std::int32_t getSelfPos(int sceneId = WORLD_SCENE) const;
  bool hasBaseOn(int sceneId) const;
  // The tile of the player's base, or on a map without it the one that was viewed last.
  std::int32_t getHomePos(int sceneId) const;
  std::int32_t getLastPos(int sceneId = WORLD_SCENE) const;
  void setLastPos(std::int32_t pos, int sceneId = WORLD_SCENE);
  void setCrsPos(std::int32_t pos, std::int32_t viewPos);
  void setTopWarPos(std::int32_t pos, std::int32_t viewPos);

  void setCurWorldId(int sceneId) { _session->curWorldId = sceneId; }
  void setSearchBaseLevel(std::int32_t lv) { _kept->searchBaseLevel = lv; }
  std::int32_t getSearchBaseLevel() const { return _kept->searchBaseLevel; }

  // Returns true while a shield protects the player's own base on that map, or on the one that is
  // shown. The player is then asked whether to give it up, and `attack` is called after a yes.
  bool checkProtect(std::function<void()> attack, std::optional<std::int32_t> mapId = {}) const;
  void reqBaseRelocate(std::int32_t pos, std::int32_t useType, int sceneId);

  // Refugees, by their ids in NanMinCfg.
  const std::set<std::int32_t>& getNanMingList() const { return _session->refugees; }
  void reqRefugeeReward(std::int32_t id) {
    requestOnce<RefugeeRewardRsp>(RefugeeRewardReq{id}, id);
  }
  // From 1 to 10. All animations of the no-man's land show this frame, so they stay in step.
  static int getNoManLandFrame() { return 1 + int(std::int64_t(getTimerS() * 5) % 10); }
  static std::string getCommanderContent();  // something for the commander to say

 private:
  struct Session {
    int curWorldId = WORLD_SCENE;
    std::set<std::int32_t> refugees;
  };
  struct Kept {
    std::int32_t crsPos = WorldUtil::noTile, topWarPos = 0;
    std::map<int, std::int32_t> lastPos;  // by scene
    std::int32_t searchBaseLevel = 1;
  };
  void registerAll() override;
  void registerRefugees();
  void onRelocated(BaseRelocateRsp& moved);
  void onJoinedCrossServerMap(std::int32_t pos);

  PerLogin<Session> _session{this};
  PerRole<Kept> _kept{this};
};

}  // namespace kite
