/*
 * A dialog that lists the configured posts and sends one officer to the post that is tapped. Each
 * refresh looks the officer up by the id the window was opened with and builds the list anew; a
 * tap leads to choose(), which sends the request or tells why it can't, and then closes the
 * window.
 */
#include "kite/config/build/build.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/module/officer_module/officer_card.h"

namespace kite {
namespace {

using namespace engine;

// Who holds the post, or why nobody can.
std::string postState(std::int32_t building) {
  // 0 stands for a post whose building doesn't exist.
  if (building == 0) return getLang("post_unbuilt");
  for (const auto& other : the<CommanderListManager>().getLoginListInfo()) {
    const auto holder = officerView(other);
    // For a logistics officer the status is the id of the building where he serves. In others the
    // same field has another meaning, so they are passed over.
    if (holder && holder->isLogistics() && other.status == building) return starredName(*holder);
  }
  return getLang("post_free");
}

// The posts in the base, for a logistics officer who has none.
class CommanderAppointModule final : public DialogModule {
  // A post that gets built while the window is open changes its row at once.
  void registerAll() override { refreshOn<BuildUpgrateNotify>(); }
  NodeRef initUI() override {
    setTitle(getLang("commanderList_1043"));
    return _body;
  }

  void doRefresh() override {
    const auto officer = the<CommanderListManager>().serving(loadData<CommanderAppointMod>().id);
    // He may have stopped serving since the window was opened.
    if (!officer) return close();
    Nodes posts;
    for (const auto& post : config<RenMingCfg>()) posts.push_back(postButton(post));
    // The old rows go first, or each refresh would add another list below them.
    _body->removeChildren();
    _body->add(note(getLang("commanderList_10441", starredName(*officer))));
    _body->add(scrollBeyond(640, inColumns(std::move(posts), 2)));
    _body->add(note(getLang("post_gives", prosperityOfPost(*officer))));
  }

  NodeRef postButton(const RenMingCfg& post) {
    const auto building = the<BuildManager>().getTaskBuildObjByType(post.id);
    const auto* type = config<JianZhuLeiXingCfg>().find(post.id);
    auto texts = column({.gap = 4, .across = Align::Start},
                        {make<Label>(getLang(post.name), look::bodyText(18)),
                         make<Label>(postState(building), look::quietText(15))});
    auto button = look::listRow(
        {look::item(building == 0 ? 1 : 3, type ? type->icon : "", {}, 68), grow(texts)});
    // Only the type is kept; choose() looks for the building again, which may have changed since.
    onTap(*button, [this, type = post.id] { choose(type); });
    return button;
  }

  void choose(std::int32_t type) {
    const auto& base = the<BuildManager>();
    // A building that exists gets the request. Otherwise the tip names the place that isn't open,
    // or a general one appears if the type has no place.
    if (const auto building = base.getTaskBuildObjByType(type)) {
      the<CommanderListManager>().reqAppoint(loadData<CommanderAppointMod>().id, building,
                                             Appoint::ToPost);
    } else if (const auto place = BuildManager::getBuildIdByType(type)) {
      base.showNotOpenTip(place);
    } else {
      showTip("commanderList_1044");
    }
    addCaller("close", [this] { close(); }, 1, 0);
  }

  // Made once and kept, so that a refresh exchanges only its children.
  const NodeRef _body = sheet({});
};
const ModuleRow<CommanderAppointModule, CommanderAppointMod> appointRow;

}  // namespace
}  // namespace kite
