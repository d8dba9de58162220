/*
 * Finds the sign above a building by following each button of its ring from its table row to a
 * module number, the name of that window and the count of what waits there.
 */
#include "kite/manager/build/building_news.h"

#include <cstdlib>

#include "kite/kit/screen/badges.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/build/build_manager.h"

namespace kite {
namespace {

bool hasMainIcon(std::string_view window) {
  return std::ranges::count(mainEntries(), window, &MainIcon::moduleName) > 0;
}

}  // namespace

std::string_view windowBehind(std::int32_t operate) {
  const auto* row = BuildManager::getBuildingOperateCfg(operate);
  // A missing row and an openId that doesn't begin with a number both give 0, which stands for no
  // window.
  const int module = row ? std::atoi(row->openId.c_str()) : 0;
  return module == 0 ? "" : the<ModuleManager>().nameOf(module);
}

bool waitsBehind(std::int32_t operate) {
  const auto window = windowBehind(operate);
  return !window.empty() && the<Badges>().waitingIn(window) > 0;
}

std::string newsSign(const JianZhuCfg& place) {
  // The first button that fits decides. Its row exists, as windowBehind would else be empty.
  for (const auto& button : place.operate)
    if (waitsBehind(button.id) && !hasMainIcon(windowBehind(button.id)))
      return BuildManager::getBuildingOperateCfg(button.id)->pic;
  return {};
}

}  // namespace kite
