#include "kite/config/build.h"
#include "kite/kit/rows.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/manager/commander_list_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/showcase.h"
#include "look/widgets/item.h"

namespace kite {

using namespace engine;

// The posts in the base, for a logistics officer who has none.
class CommanderAppointModule final : public DialogModule {
  std::int32_t id() const { return loadData<CommanderAppointMod>().id; }

  NodeRef initUI() override {
    setTitle(getLang("commanderList_1043"));
    return _body;
  }
  void doRefresh() override {
    const auto officer = the<CommanderListManager>().serving(id());
    if (!officer) return close();
    _body->removeChildren();
    _body->add(note(getLang("commanderList_10441", starredName(*officer))));
    for (const auto& post : config<RenMingCfg>()) _body->add(postRow(post));
  }

  NodeRef postRow(const RenMingCfg& post) {
    const auto building = the<BuildManager>().getTaskBuildObjByType(post.id);
    std::string state = getLang(building == 0 ? "post_unbuilt" : "post_free");
    for (const auto& other : the<CommanderListManager>().getLoginListInfo()) {
      const auto holder = officerView(other);
      if (holder && building != 0 && other.status == building) state = starredName(*holder);
    }
    const auto* type = config<JianZhuLeiXingCfg>().find(post.id);
    auto button = look::button(getLang("commanderList_1042"),
                               [this, type = post.id] { choose(type); }, {.width = 130});
    button->setGrayLook(building == 0);
    return infoRow({.left = look::item(building == 0 ? 1 : 3, type ? type->icon : ""),
                    .title = getLang(post.name),
                    .text = state,
                    .right = button});
  }

  void choose(std::int32_t type) {
    const auto& base = the<BuildManager>();
    if (const auto building = base.getTaskBuildObjByType(type)) {
      the<CommanderListManager>().reqAppoint(id(), building, Appoint::ToPost);
    } else if (const auto place = BuildManager::getBuildIdByType(type)) {
      base.showNotOpenTip(place);
    } else {
      the<TipsWordManager>().showKey("commanderList_1044");
    }
    close();
  }

  const BoxRef _body = column({.gap = 8, .padding = 18, .across = Lie::Fill}, {});
};
const ModuleRow<CommanderAppointModule, CommanderAppointMod> row;

}  // namespace kite
