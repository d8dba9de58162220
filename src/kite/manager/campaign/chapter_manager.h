#pragma once
#include <functional>
#include <string>

#include "kite/game/base_manager.h"
#include "kite/rule/campaign/chapter.h"

namespace kite {

// The player's way through the campaign: won battles and their stars, star boxes, today's attempts,
// and the lists of chapters (chapter_lists.cpp). What is not known answers none, 0 or false.
class ChapterManager final : public BaseManager {
 public:
  using Ids = std::vector<std::int32_t>;

  static bool isCommonChapter(std::int32_t id) { return kindOf(id) == ChapterKind::Common; }
  static bool isExploreChapter(std::int32_t id) { return kindOf(id) == ChapterKind::Explore; }
  static bool isFoggyChapter(std::int32_t id) { return kindOf(id) == ChapterKind::Foggy; }
  static bool isJunTuanChapter(std::int32_t id) { return kindOf(id) == ChapterKind::Corps; }
  static bool isNewPlayerChapter(std::int32_t id) { return id == 1100; }

  // What the tables say.
  static const ZhangJieCfg* getZhangJieCfg(std::int32_t chapterId);
  static const ZhanYiCfg* getBattleCfg(std::int32_t battleId) { return battleCfg(battleId); }
  static const ZhanYiCfg* getFoggyCfg(std::int32_t battleId);
  static const MiWuConditionCfg* getFoggyConditionCfg(std::int32_t id);
  static const ZhanYiCishuCfg* getZhanYiCishuCfg(std::int32_t typeId);
  static const GuaiWuCfg* getGuaiWuCfg(std::int32_t id);
  static std::string getBattleName(std::int32_t battleId);
  // The portrait of the enemy commander, one that no player can choose.
  static int enemyFace(std::int32_t chapterId) { return 100 + chapterId; }
  static std::int32_t getChapterIdByBattleId(std::int32_t battleId);  // 0 for foggy ones
  static std::int32_t getChapterTypeByBattleId(std::int32_t battleId);
  static std::vector<WeaponUnit> getBattleMonster(std::int32_t battleId);  // six places, or none
  // What a victory may give to this player today.
  std::vector<BattleReward> getBattleRewards(std::int32_t battleId) const;

  // Chapters. A record is good until the next message.
  const ChapterInfo* getChapterInfo(std::int32_t chapterId) const;
  const Ids& getChapterList() const { return _session->common; }  // in the order of the story
  static Ids getExploreList();                                    // the highest id first
  static Ids getFoggyList();
  // Lengthens the common list up to the first chapter that the player's level does not open.
  void createNextChapter();
  const ChapterInfo* getCurChapterInfo() const;  // the last common one that is open

  bool isChapterOpen(std::int32_t chapterId) const;
  bool isChapterPass(std::int32_t chapterId) const { return isPassed(_session->all, chapterId); }
  bool isFirstChapterPass() const { return isChapterPass(firstChapter); }
  static bool isLevelPass(std::int32_t chapterId);
  bool isQianZhiPass(std::int32_t chapterId) const;        // its predecessor is passed
  static bool isQianZhiLevelPass(std::int32_t chapterId);  // its predecessor's level is reached
  enum class Tips : bool { No, Yes };
  bool isFoggyOpen(std::int32_t chapterId, Tips tips = Tips::No) const;
  // What keeps the player out of a chapter of the lists.
  enum class Lock : std::uint8_t { None, Level, Predecessor, Fog };
  Lock getLock(std::int32_t chapterId) const;

  // Battles.
  std::vector<BattleEntry> getBattleList(std::int32_t chapterId) const;  // without branches
  std::optional<BattleEntry> getOneChapterInfo(std::int32_t chapterId, std::int32_t battleId) const;
  std::optional<BattleEntry> getZhixianBattleInfo(std::int32_t battleId) const;
  bool isBattlePass(std::int32_t chapterId, std::int32_t battleId) const;
  bool isBattlePassByZhanYiId(std::int32_t battleId) const;
  // Takes a victory in. The results of this player's fights and sweeps get here by themselves.
  void updateBattle(std::int32_t chapterId, std::int32_t battleId, std::int32_t star,
                    std::int32_t foggyStar);

  // Stars and their boxes.
  std::int32_t getBattleStar(std::int32_t chapterId, std::int32_t battleId) const;
  std::int32_t getGainTotalStar(std::int32_t chapterId) const;
  static std::int32_t getTotalStar(std::int32_t chapterId) { return totalStars(chapterId); }
  ChestTrack xingRewardEnable(std::int32_t chapterId) const;
  int getWaitingBoxes() const;  // in all chapters
  void reqStarReward(std::int32_t chapterId, int box);

  // Attempts, by the type of a chapter.
  const ChapterCountInfo* getChapterCountInfo(std::int32_t typeId) const;
  const ChapterCountInfo* getChapterCountInfoByBattleId(std::int32_t battleId) const;
  std::int32_t getChapterCountByBattleId(std::int32_t battleId) const;  // 1 without a counter
  std::int32_t getChapterLeftCount() const;  // at the explore chapters that the level opens
  // Asks whether to buy more, or tells why there are none. `sent` is called when the purchase goes
  // out; its answer is ChapterCountBuyRsp.
  void checkBuyCount(std::int32_t typeId, std::string alertName, std::function<void()> sent = {});

  std::int32_t getFoggyIndex() const { return _session->foggyIndex == 2 ? 2 : 1; }
  void reqChapterFoggyStateReq(std::int32_t index = 0) { request(ChapterFoggyStateReq{index}); }
  void reqChapterList();
  void reqChapterCountReq() { request(ChapterCountReq{}); }

 private:
  struct Session {
    Chapters all;
    Ids common;
    KeyedList<ChapterCountInfo> counters{{.key = &ChapterCountInfo::typeId}};
    std::int32_t foggyIndex = 1;
  };
  void registerAll() override;
  void rspChapterList(ChapterListRsp& list);
  void onFinish(ChapterFinishNotify& finish);
  void onResult(std::int32_t result, std::int32_t star, std::int32_t foggyStar);
  ChapterInfo* find(std::int32_t chapterId);
  void ensure(std::int32_t chapterId);
  void resortChapterList();
  std::optional<std::int64_t> getCountPrice(std::int32_t typeId) const;

  PerLogin<Session> _session{this};
};

}  // namespace kite
