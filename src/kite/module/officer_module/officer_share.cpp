/*
 * Turns an officer into a payload for a chat channel or into a picture with a text. officerShare
 * bundles the sending function with what the chooser has to know about the picture, and
 * shareOfficer passes it on. One stored number for each officer id remembers that his picture has
 * been sent.
 */
#include "kite/module/officer_module/officer_share.h"

#include "engine/storage.h"
#include "kite/manager/role/role_manager.h"
#include "look/scenery/officer.h"

namespace kite {
namespace {

using std::to_string;

EventName::SHARE pictureOf(const OfficerView& officer) {
  return {.message = getLang("shareThird_1001", getLang(officer.cfg->name)),
          .picture = look::officerBust(officer.cfg->touxiang, 440)};
}

}  // namespace

SharePayload officerPayload(const GeneralInfo& info) {
  constexpr std::size_t sharedSkills = 3;
  constexpr auto raw = SpanValue::raw;
  auto learned = info.skill;
  // Cuts or pads the list to exactly three entries, so the joined field has the same length for
  // each officer; one skill is followed by two default entries.
  learned.resize(sharedSkills);
  std::vector<SpanValue> skills, tactics;
  for (const auto& [pos, lv] : learned) skills.insert(skills.end(), {pos, lv});
  for (const auto& tactic : info.tacticList)
    tactics.push_back(joinFields({tactic.id, tactic.lv, tactic.index}, '_'));
  const std::vector<SpanValue> adjutants(info.adjutantList.begin(), info.adjutantList.end());
  return {GameDef::SHARE_TYPE_9,
          {info.id, info.lv, info.qual, raw(joinFields(skills)), joinFields(tactics, '&'),
           joinFields(adjutants, '&')}};
}

Share officerShare(const OfficerView& officer) {
  const auto wasShown = "shareThirdCommander" + to_string(officer.info.id);  // from this device
  // Copies the record, since the channel is chosen after this function has returned.
  const auto send = [wasShown, info = officer.info](ShareTo channel) {
    const auto shown = officerView(info);
    if (!shown) return false;
    const bool isPicture = channel == ShareTo::Picture;
    auto share = isPicture ? pictureOf(*shown) : shareEvent(officerPayload(info), 0);
    share.channel = int(channel);
    dispatchEvent(share);
    // Written after the dispatch, and only for a picture that came back as sent; a failed attempt
    // leaves it new.
    if (share.sent && isPicture) the<engine::Storage>().setNumber(wasShown, 1);
    return share.sent;
  };
  return {.send = send,
          .hasPicture = true,
          .isPictureNew = the<engine::Storage>().number(wasShown) == 0};
}

void shareOfficer(const engine::Owner& owner, const OfficerView& officer) {
  showShareChooserIfChatting(owner, officerShare(officer));
}

}  // namespace kite
