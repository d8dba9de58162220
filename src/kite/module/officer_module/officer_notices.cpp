/*
 * Turns three messages about an officer into celebrations. Their handlers pass his id and two text
 * keys to honoured, which looks him up and fills in picture, name and text. The last quality also
 * gets sounds, its own button text and a guide that starts on confirming.
 */
#include "engine/sprite.h"
#include "kite/event/main/guide.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/celebration.h"
#include "kite/module/officer_module/officer_card.h"
#include "look/scenery/officer.h"

// The great moments of an officer: he comes, he breaks through.
namespace kite {
namespace {

std::optional<Celebration> honoured(std::int32_t id, const char* title, const char* text) {
  const auto officer = the<CommanderListManager>().getCommanderDetailInfo(id);
  if (!officer) return {};
  // The text is given the level cap for his present breakthroughs, so the manager must already
  // hold the new count when the message arrives.
  return Celebration{
      .quality = officer->info.qual,
      .picture = engine::make<engine::Sprite>(look::officerBust(officer->cfg->touxiang, 440)),
      .title = getLang(title),
      .name = starredName(*officer),
      .text = getLang(text, levelCap(officer->info.tuPoNum))};
}

const auto welcome = celebration<NewCommanderMod>(
    [](auto& mod) { return honoured(mod.index, "officer_new", "officer_joins"); });
const auto higherCap = celebration<JGTuPoSuccessMod>(
    [](auto& mod) { return honoured(mod.id, "officer_breakthrough", "officer_new_cap"); });
const auto lastQuality = celebration<CommanderTuPoEffectMod>([](auto& mod) {
  constexpr int tacticsGuide = 26011;
  auto shown = honoured(mod.id, "commanderList_1097", "officer_new_star");
  // An officer who is not found leaves here, before the fields of an empty optional are written.
  if (!shown) return shown;
  shown->button = "common_sure";
  shown->confirmed = [] {
    dispatchEvent(EventName::ADD_GUIDE{.id = tacticsGuide, .checkComplete = true});
  };
  shown->sounds = {3021, 3022};
  return shown;
});

}  // namespace
}  // namespace kite
