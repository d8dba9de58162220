#include "kite/config/build.h"
#include "kite/event/commander.h"
#include "kite/event/role.h"
#include "kite/kit/colors.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/manager/commander_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/bar.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

// How well the base stands: the level that is active, what the next one takes and adds.
class ProsperityModule final : public DialogModule {
 public:
  ProsperityModule() { setTitle(getLang("prosperity_title")); }

 private:
  void registerAll() override {
    refreshOn<PlayerAttrNotify, ProsperActivateRsp, ProsperRecoverRsp>();
  }
  void outsideClick() override { close(); }
  NodeRef initUI() override { return _content; }

  void doRefresh() override {
    const auto& role = kite::role();
    const auto levels = config<FanRongDuLvLCfg>();
    const auto* now = levels.find(std::int32_t(role.fanRongLv));
    const auto* next = levels.find(std::int32_t(role.fanRongLv) + 1);
    if (!now) return close();
    std::vector<NodeRef> lines{
        make<Label>(getLang("common_role_level", role.fanRongLv), look::titleText(28)),
        look::bar({.kind = look::BarKind::Yellow, .height = 26}, double(role.fanRong),
                  double(role.fanRongMax),
                  getLang("prosperity_value", role.fanRong, role.fanRongMax)),
        attributeLine(getLang("talent_8"), std::to_string(now->daibing),
                      next ? std::to_string(next->daibing) : "")};
    for (std::size_t at = 0; at < now->shuxing.size(); ++at) {
      const auto& [property, value] = now->shuxing[at];
      const bool rises = next && at < next->shuxing.size();
      lines.push_back(
          propertyLine(property, double(value),
                       rises ? std::optional(double(next->shuxing[at].count)) : std::nullopt));
    }
    if (next) addNext(lines, *next);
    if (role.fanRong < role.fanRongMax)
      lines.push_back(row({look::button(getLang("prosperity_repair"),
                                        [] { the<CommanderManager>().recoverProsperity(); },
                                        {.kind = look::ButtonKind::Blue, .width = 220})}));
    _content->removeChildren();
    _content->add(column({.gap = 8, .padding = {20, 18}, .across = Lie::Fill}, std::move(lines)));
  }

  // What the next level asks for, and the way there.
  static void addNext(std::vector<NodeRef>& lines, const FanRongDuLvLCfg& next) {
    lines.push_back(look::sectionHead(getLang("prosperity_next")));
    const auto condition = [&](std::string text, bool met) {
      lines.push_back(make<Label>(std::move(text), look::bodyText(18, met ? COLOR_2 : COLOR_6)));
    };
    const auto& manager = the<CommanderManager>();
    condition(getLang("prosperity_needsValue", next.fanrongdu),
              role().fanRongMax >= next.fanrongdu);
    for (const auto& [type, level] : next.jianzhu) {
      const auto* building = config<JianZhuLeiXingCfg>().find(type);
      condition(getLang("prosperity_needsBuilding", building ? getLang(building->name) : "", level),
                manager.getHighestBuilding(type) >= level);
    }
    auto activate =
        look::button(getLang("prosperity_activate"),
                     [level = next.id] { the<CommanderManager>().reqProsperActivateReq(level); },
                     {.height = look::measure::largeButton, .width = 260});
    activate->setGray(!manager.checkNextCanActivate(next.id));
    lines.push_back(row({.padding = {0, 8, 0, 0}}, {activate}));
  }

  const BoxRef _content = column({.across = Lie::Fill}, {});
};
const ModuleRow<ProsperityModule, ProsperityMod> row;

}  // namespace kite
