#pragma once
#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/resources.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/message/login/login.h"

namespace kite {

constexpr std::int32_t expedition = 1002, fog = 1051;

// A chapter with the stars of its first battles.
inline ChapterInfo won(std::int32_t chapterId, std::vector<std::int32_t> stars, int isPass = 0) {
  ChapterInfo chapter{chapterId, isPass};
  const auto& battles = config<ZhangJieCfg>().find(chapterId)->zhanyi;
  for (std::size_t i = 0; i < stars.size(); ++i) recordWin(chapter, battles[i], stars[i]);
  return chapter;
}

// A player before the sample chapters. Tables that a test replaces come back with the next one.
struct Campaigner : testing::Test, Client {
  Campaigner() { begin({}); }
  ~Campaigner() override { useResources("res"); }

  void begin(std::vector<ChapterInfo> list, std::int64_t level = 5, std::int64_t power = 1000000) {
    PlayerLoginRes record;
    record.playerData.numbers = {{"dengJi", level}, {"zhanDouLi", power}, {"nengLiang", 50}};
    receive(record);
    receive(ChapterListRsp{std::move(list)});
  }
  static void attack(const FightTarget& target) {
    the<FightManager>().reqFight(target, {.unitList = {{1, 11010001, 10}}});
  }
  void win(const FightTarget& target, std::int32_t star, std::int32_t foggyStar = 0) {
    attack(target);
    receive(FightResV2{1, {star}, foggyStar});
  }

  ChapterManager& chapters = the<ChapterManager>();
};

}  // namespace kite
