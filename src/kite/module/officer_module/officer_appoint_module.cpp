#include "kite/config/build/build.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/sheet_window.h"
#include "look/widgets/item.h"

// The posts in the base, for a logistics officer who has none.
namespace kite {
namespace {

using namespace engine;

void choose(std::int32_t officer, std::int32_t type) {
  const auto& base = the<BuildManager>();
  if (const auto building = base.getTaskBuildObjByType(type)) {
    the<CommanderListManager>().reqAppoint(officer, building, Appoint::ToPost);
  } else if (const auto place = BuildManager::getBuildIdByType(type)) {
    base.showNotOpenTip(place);
  } else {
    the<TipsWordManager>().showKey("commanderList_1044");
  }
  closeModule<CommanderAppointMod>();
}

NodeRef postRow(std::int32_t officer, const RenMingCfg& post) {
  const auto building = the<BuildManager>().getTaskBuildObjByType(post.id);
  std::string state = getLang(building == 0 ? "post_unbuilt" : "post_free");
  for (const auto& other : the<CommanderListManager>().getLoginListInfo()) {
    const auto holder = officerView(other);
    if (holder && holder->isLogistics() && building != 0 && other.status == building)
      state = starredName(*holder);
  }
  const auto* type = config<JianZhuLeiXingCfg>().find(post.id);
  auto button = look::button(getLang("commanderList_1042"),
                             [officer, type = post.id] { choose(officer, type); }, {.width = 130});
  button->setGrayLook(building == 0);
  return infoRow({.left = look::item(building == 0 ? 1 : 3, type ? type->icon : ""),
                  .title = getLang(post.name),
                  .text = state,
                  .right = button});
}

NodeRef posts(const CommanderAppointMod& mod) {
  const auto officer = the<CommanderListManager>().serving(mod.id);
  if (!officer) return nullptr;
  Nodes rows{note(getLang("commanderList_10441", starredName(*officer)))};
  for (const auto& post : config<RenMingCfg>()) rows.push_back(postRow(mod.id, post));
  return sheet(std::move(rows));
}

const auto window =
    sheetWindow<CommanderAppointMod>({.title = "commanderList_1043", .content = posts});

}  // namespace
}  // namespace kite
