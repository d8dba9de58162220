#include "kite/module/officer_module/officer_share.h"

#include "engine/storage.h"
#include "kite/event/chat/share.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/officer_module/officer_card.h"
#include "look/scenery/officer.h"

namespace kite {
namespace {

using std::to_string;
using Texts = std::vector<std::string>;

constexpr auto SHARE_TYPE_9 = "9";  // begins the message in overseas editions
enum MessageType : std::int32_t { PlainText = 0, Payload = 2 };

// No field may hold the separator, or all behind it would shift.
std::string joined(Texts fields, char separator) {
  std::string all;
  for (auto& field : fields) {
    std::ranges::replace(field, separator, ' ');
    all += field + separator;
  }
  if (!all.empty()) all.pop_back();
  return all;
}

EventName::SHARE messageOf(const OfficerView& officer) {
  const auto& info = officer.info;
  constexpr std::size_t sharedSkills = 3;
  auto learned = info.skill;
  learned.resize(sharedSkills);
  Texts skills, tactics, adjutants;
  for (const auto& [pos, lv] : learned)
    skills.insert(skills.end(), {to_string(pos), to_string(lv)});
  for (const auto& tactic : info.tacticList)
    tactics.push_back(
        joined({to_string(tactic.id), to_string(tactic.lv), to_string(tactic.index)}, '_'));
  for (const auto pos : info.adjutantList) adjutants.push_back(to_string(pos));

  const auto id = to_string(info.id), lv = to_string(info.lv), qual = to_string(info.qual);
  const auto& sender = role().jueSeMing;
  if (isAbroad()) {
    return {.message = joined({SHARE_TYPE_9, sender, id, lv, qual, joined(skills, '#'),
                               joined(tactics, '&'), joined(adjutants, '&')},
                              '|'),
            .type = Payload};
  }
  Texts span{id, starredName(officer), lv, qual};
  span.insert(span.end(), skills.begin(), skills.end());
  span.insert(span.end(), {joined(tactics, '&'), joined(adjutants, '&')});
  return {.message = getLang("common_10069", sender, "<c>" + joined(span, '#') + "</c>"),
          .type = PlainText};
}

EventName::SHARE pictureOf(const OfficerView& officer) {
  return {.message = getLang("shareThird_1001", getLang(officer.cfg->name)),
          .picture = look::officerBust(officer.cfg->touxiang, 440)};
}

}  // namespace

Share officerShare(const OfficerView& officer) {
  const auto wasShown = "shareThirdCommander" + to_string(officer.info.id);  // from this device
  const auto send = [wasShown, info = officer.info](ShareTo channel) {
    const auto shown = officerView(info);
    if (!shown) return false;
    const bool isPicture = channel == ShareTo::Picture;
    auto share = isPicture ? pictureOf(*shown) : messageOf(*shown);
    share.channel = int(channel);
    dispatchEvent(share);
    if (share.sent && isPicture) the<engine::Storage>().setNumber(wasShown, 1);
    return share.sent;
  };
  return {.send = send,
          .hasPicture = true,
          .isPictureNew = the<engine::Storage>().number(wasShown) == 0};
}

void shareOfficer(const engine::Owner& owner, const OfficerView& officer) {
  if (const auto [isOpen, level] = the<RoleManager>().checkChatOrMail(); !isOpen)
    return the<TipsWordManager>().showKey("common_lv_share", level);
  showShareChooser(owner, officerShare(officer));
}

}  // namespace kite
