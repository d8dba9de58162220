#include "kite/event/commander.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/commander_manager.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

NodeRef centred(const std::string& text, TextStyle style) {
  style.width = 520;
  style.align = Align::Centre;
  auto label = make<Label>("", style);
  label->setRich(text);
  return label;
}

}  // namespace

// One skill that is used: what it gives, for how long, and when it can be used again.
class SkillUseModule final : public DialogModule {
 public:
  SkillUseModule() { setTitle(getLang("commander_skillUse")); }

 private:
  using State = CommanderManager::SkillState;

  void registerAll() override {
    refreshOn<PlayerSkillUseRsp, PlayerBuffAddNotify, PlayerBuffRemoveNotify,
              PlayerBuffChangeNotify, ChipSkillInfoRsp>();
  }
  NodeRef initUI() override { return _content; }

  void doRefresh() override {
    const auto& manager = the<CommanderManager>();
    const auto id = loadData<SkillUseMod>().skillId;
    const auto* skill = config<SkillCfg>().find(id);
    if (!skill) return close();
    const auto state = manager.checkZhuDongSkillIsUse(id);
    _content->removeChildren();
    _content->add(column({.gap = 14, .padding = {24, 22}},
                         {skillIcon(id, 120), centred(skillTitle(id), look::bodyText(24)),
                          centred(skillText(id, manager.getChipSkillLv(id)), look::bodyText()),
                          centred(times(*skill), look::quietText()), effect(), action(id, state)}));
  }

  // How long it works, and how often.
  std::string times(const SkillCfg& skill) const {
    const auto* buff = config<BuffCfg>().find(
        buffOf(skill.id, std::max(1, the<CommanderManager>().getChipSkillLv(skill.id))));
    return getLang("commander_10099", formatTime(buff ? double(buff->time) : 0),
                   formatTime(double(skill.time)));
  }

  const PlayerBuff* running() const {
    const auto& manager = the<CommanderManager>();
    return manager.getSkillBuffInfo(manager.getSkillBuffId(loadData<SkillUseMod>().skillId));
  }
  NodeRef effect() const {
    const auto* buff = running();
    if (!buff) return nullptr;
    auto left = countdownTo(double(buff->time));
    left->setColor(look::palette::green);
    return look::pill({make<Label>(getLang("commander_10030"), look::bodyText()), left}, 38);
  }

  NodeRef action(std::int32_t id, State state) {
    if (state == State::NotLearned)
      return column({.gap = 10}, {centred(getLang("commander_10033"), look::quietText()),
                                  look::button(getLang("commander_10028"),
                                               [this] {
                                                 close();
                                                 open(SkillChipMod{});
                                               },
                                               {.kind = look::ButtonKind::Blue, .width = 220})});
    if (state == State::Cooling) {
      auto left = countdownTo(
          the<CommanderManager>().getSkillCdEnd(id),
          [](double seconds) { return getLang("commander_ready", formatTime(seconds)); },
          [this] { refresh(); });
      left->setColor(look::palette::amber);
      return look::pill({left}, 44);
    }
    return look::button(getLang("bag_btn_useItem"),
                        [this, id] {
                          if (running()) return the<TipsWordManager>().showKey("commander_10035");
                          the<CommanderManager>().reqToUseSkill(id);
                        },
                        {.height = look::measure::largeButton, .width = 260});
  }

  const BoxRef _content = stack({});
};
const ModuleRow<SkillUseModule, SkillUseMod> row;

}  // namespace kite
