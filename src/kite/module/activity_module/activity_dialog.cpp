/*
 * Keeps one activity's dialog in step with that activity: an answer or a notice that names its id
 * leads to a refresh, and others are passed over. Loading and refreshing both bring the kept state
 * up to date first, because the title and the content are read from it.
 */
#include "kite/module/activity_module/activity_dialog.h"

#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/host.h"

namespace kite::activity {

void ActivityDialog::registerAll() {
  const auto ifOwn = [this](std::int32_t id) {
    if (id == _actId) refresh();
  };
  on<ActInfoRsp>([=](auto& detail) { ifOwn(detail.id); });
  on<ActRewardDrawRsp>([=](auto& claim) { ifOwn(claim.id); });
  on<ActStateNotify>([=](auto& push) { ifOwn(push.info.id); });
}

void ActivityDialog::doLoad() {
  keepUp(_context.state);
  // The detail is asked for only while the activity runs. An ActInfoRsp for this id then refreshes
  // the window through registerAll().
  if (the<ActivityManager>().isRunning(_actId)) the<ActivityManager>().reqActInfoReq(_actId);
  setTitle(getLang(state().nameKey()));
  DialogModule::doLoad();
}

void ActivityDialog::doRefresh() {
  keepUp(_context.state);
  // _room stays and only its children go, because initUI() has handed it out as the window's root.
  _room->removeChildren();
  _room->add(
      engine::column({.gap = 12, .padding = {20, 14}, .across = engine::Align::Fill}, content()));
}

ActivityDialogIcon::ActivityDialogIcon(std::int32_t actId, std::string_view moduleName,
                                       std::string icon, std::string name, int order) {
  activityWindows().push_back({.only = actId,
                               .icon = std::move(icon),
                               .iconName = std::move(name),
                               .order = order,
                               .moduleName = std::string(moduleName)});
}

}  // namespace kite::activity
