/*
 * Sets up two windows, one for an officer's next level and one for a higher level cap. Each
 * stepWindow is given a function that makes a Step from the module's data, one that sends the
 * request, and the messages that refresh it. Both steps are built by officerStep, which sets the
 * officer beside a raised copy of himself; an empty result means that there is no step. The level
 * window also listens for the answer, to celebrate it and to close at the cap.
 */
#include "kite/core/number.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/officer_module/officer_pages.h"
#include "kite/module/step_window.h"
#include "look/widgets/panel.h"

// The windows in which an officer's level and his level cap rise.
namespace kite {
namespace {

std::optional<OfficerView> serving(std::int32_t id) {
  return the<CommanderListManager>().serving(id);
}

std::optional<Step> nextLevel(const NewCommanderUpgradeMod& mod) {
  const auto officer = serving(mod.id);
  if (!officer) return {};
  // The target never passes the cap. With a cap of 40, level 39 leads to 40, and level 40 is
  // compared with itself and has no price.
  const auto cap = levelCap(officer->info.tuPoNum), lv = std::min(officer->info.lv + 1, cap);
  const bool isAtCap = officer->info.lv >= cap;
  auto step = officerStep(*officer, atLevel(*officer, lv), isAtCap ? Needs() : levelPrice(lv));
  if (!isAtCap) return step;
  // Tells a cap that a breakthrough can still lift from the last one.
  step.blocked = getLang(cap < highestOfficerLevel() ? "officer_at_cap" : "officer_top");
  step.serverRefuses = true;
  return step;
}

void celebrateLevels(const engine::Owner& window, const NewCommanderUpgradeMod& mod) {
  the<EventManager>().addEventListener<GeneralUpgradeRsp>(window, [id = mod.id](auto& answer) {
    constexpr std::int32_t raisedSound = 3036;
    showTip("officer_level_reached", answer.lv);
    the<AudioManager>().playAudio(raisedSound);
    const auto own = serving(id);
    // Uses the level from the answer. Below the cap the window stays open for the next step.
    if (own && answer.lv >= levelCap(own->info.tuPoNum)) closeModule<NewCommanderUpgradeMod>();
  });
}

std::optional<Step> higherCap(const JuGuanTuPoMod& mod) {
  const auto officer = serving(mod.id);
  if (!officer || !CommanderListManager::canBreakLevelCap(*officer)) return {};
  // The row of the next breakthrough; after the last one there is none, and so no step.
  const auto* next = levelBreakthrough(officer->info.tuPoNum + 1);
  if (!next) return {};
  // The copy stands at the new cap, so the lines show what he can grow to, not what the
  // breakthrough itself adds.
  auto step = officerStep(*officer, atLevel(*officer, next->tupomax), needsOf(next->tupocost));
  const auto cap = levelCap(officer->info.tuPoNum);
  // Goes before the property lines. A cap that rises from 40 to 50 reads 40, 50 and +10.
  step.lines.insert(
      step.lines.begin(),
      {attributeLine(getLang("officer_level_cap"), grouped(cap), grouped(next->tupomax),
                     "+" + grouped(next->tupomax - cap), "upgrade"),
       note(getLang("officer_cap_text", next->tupomax))});
  return step;
}

const auto level = stepWindow<NewCommanderUpgradeMod>(
    {.title = "commanderList_1009",
     .button = "commanderList_1028",
     .step = nextLevel,
     .send = [](auto& mod) { the<CommanderListManager>().reqUpgrade(mod.id); },
     .refreshOn = messages<GeneralInfoRsp, GeneralUpgradeRsp, BagChangeNotify>(),
     .tapped = [] { dispatchEvent(EventName::JUNGUAN_GUIDE_1{}); },
     .isOneOfMany = true,
     .listen = celebrateLevels});

const auto cap = stepWindow<JuGuanTuPoMod>(
    {.title = "officer_breakthrough",
     .button = "commanderList_1156",
     .step = higherCap,
     .send = [](auto& mod) { the<CommanderListManager>().reqJuGuanTuPoReq(mod.id); },
     .refreshOn = messages<GeneralInfoRsp, JuGuanTuPoRsp, BagChangeNotify>()});

}  // namespace

Step officerStep(const OfficerView& officer, const OfficerView& raised, Needs needs) {
  Step step{.now = officerCard(officer), .next = officerCard(raised), .needs = std::move(needs)};
  const auto now = propertiesOf(officer), next = propertiesOf(raised);
  // One index serves both lists, so propertiesOf must give the same properties in the same order
  // at either level.
  for (std::size_t i = 0; i < now.size(); ++i) {
    if (now[i].isOwn)
      step.lines.push_back(
          propertyLine(now[i].propId, double(now[i].bonus), double(next[i].bonus)));
  }
  if (officer.isLogistics()) step.lines.push_back(note(getLang("officer_logistics_text")));
  return step;
}

}  // namespace kite
