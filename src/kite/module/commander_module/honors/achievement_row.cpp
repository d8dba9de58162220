/*
 * Draws achievements as rows, icons, goals and progress bars, and carries them through chat as
 * shared links. achievementRow() puts the parts together from the configured family and tier and
 * the player's own progress. achievementShare() packs a tier and its progress into fields;
 * shareType turns those into a chat link, and link turns a tapped link back into a card. The order
 * of the fields must agree across these three steps. Tier ids hold their family in the thousands:
 * tier 3004 belongs to family 3.
 */
#include "kite/module/commander_module/honors/achievement_row.h"

#include "kite/event/commander/honors.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/role/role_manager.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

constexpr std::int32_t ACHIEVE_3 = 3;  // the family whose counts are too long to be written out
constexpr std::int32_t linkKind = 110;

std::string countText(std::int32_t familyId, std::int64_t count) {
  return familyId == ACHIEVE_3 ? formatNumber(double(count)) : grouped(count);
}

void showDetails(std::int32_t familyId, std::int32_t tierId) {
  // An unknown family opens no window and sends no guide event.
  const auto* family = config<AchieveTypeCfg>().find(familyId);
  if (!family) return;
  // The family supplies the count, rank and holder, and the tier the time it was reached. An
  // uncounted family shows fixed text for its count and rank, a rank of 0 counts as none, and a
  // time of 0 gets its own text.
  const auto info = the<AchievementManager>().getFamilyInfo(familyId);
  const auto time = the<AchievementManager>().getAchieveDangciInfo(tierId).time;
  the<AlertManager>().showPureTextTipsAlert(
      {"AchievementCell:onOpenAchievementTip",
       getLang(
           "achievement_11", AchievementManager::getTierName(tierId),
           family->isCounted() ? countText(familyId, info.jinDu) : getLang("achievement_15"),
           family->isCounted() && info.rank > 0 ? grouped(info.rank) : getLang("achievement_14"),
           info.name.empty() ? getLang("common_none") : info.name,
           time == 0 ? getLang("sentGold_1011")
                     : timeFormat(getLang("achievement_13"), double(time))),
       400});
  dispatchEvent(EventName::GUIDE_ACHIEVEMENT_1{});
}

// For a family that only the first player earns.
NodeRef holderBar(const std::string& holder, bool isEarned) {
  // Three cases: nobody holds it yet, the player holds it, or somebody else does. The bar has a
  // maximum of 1, so isEarned makes it either full or empty.
  const auto text = holder.empty()
                        ? "--/--"
                        : getLang(holder == role().jueSeMing ? "common_10095" : "achievement_17");
  return look::bar({}, isEarned, 1, text);
}

// The fields are name, family, tier, and pairs of tier and progress, each behind a "#".
const ShareTypeRow shareType{
    GameDef::SHARE_TYPE_13, [](const SpanFields& fields) -> std::string {
      const auto name = AchievementManager::getTierName(fields.value(3));
      // A tier without a name gives an empty text instead of a link.
      if (name.empty()) return {};
      // Tier and progress are read at 2 and 3, matching the pair that achievementShare() writes
      // behind its leading "#".
      const auto progress = fields.list(4, '#');
      return getLang("achievement_10",
                     markupSpan('E', {linkKind, fields.text(1), fields.value(2), name,
                                      fields.value(3), progress.value(2), progress.id(3)}));
    }};

// Reads what shareType wrote: 2 is the player's name, 3 the family, 5 the tier, and from 6 on come
// pairs of tier and progress. Field 4, the tier's name, is skipped because the card looks it up by
// id.
const ChatLinkRow link{'E', linkKind, [](const ChatLink& fields) {
                         AchievementShareMod card{fields.text(2), fields.value(3), fields.value(5)};
                         for (std::size_t at = 6; at < fields.size(); at += 2)
                           card.dangCiList.push_back({fields.id(at), fields.id(at + 1)});
                         open(std::move(card));
                       }};

}  // namespace

NodeRef achievementIcon(const AchieveTypeCfg& family, std::int32_t tierId, float side) {
  // For a counted family the quality rises with the tier: 3004 gives 1 + 4 = 5. Other families
  // have a fixed quality of 6.
  return look::item(family.isCounted() ? 1 + tierId % 1000 : 6, family.iconid, {}, side);
}

NodeRef achievementPoints(std::int64_t points, float textSize) {
  return row({.gap = 3}, {brassIcon("laurels", textSize + 4),
                          make<Label>(grouped(points), look::titleText(textSize))});
}

std::string achievementGoal(const AchieveShowCfg& tier) {
  return getLang(tier.desc, grouped(tier.jindu));
}

NodeRef achievementBar(const AchieveShowCfg& tier, std::int64_t progress) {
  // The family comes from the tier's id, so that both numbers on the bar are written in that
  // family's style.
  const auto family = tier.id / 1000;
  return look::bar({}, double(progress), double(tier.jindu),
                   countText(family, progress) + " / " + countText(family, tier.jindu));
}

Share achievementShare(std::int32_t familyId, std::int32_t tierId) {
  const auto progress = the<AchievementManager>().getAchieveDangciInfo(tierId).progress;
  return shareOf(
      {GameDef::SHARE_TYPE_13,
       {role().jueSeMing, familyId, tierId, SpanValue::raw("#" + joinFields({tierId, progress}))}});
}

// The page is captured by reference in the share button and has to outlive the row. The entry is
// copied into the tap handlers, since they run long after this call.
NodeRef achievementRow(const engine::Owner& page, const AchievementManager::Entry& entry) {
  const auto* family = config<AchieveTypeCfg>().find(entry.id);
  const auto* tier = config<AchieveShowCfg>().find(entry.dangCiId);
  // An entry missing from either table becomes an empty space, so the list keeps its number of
  // rows.
  if (!family || !tier) return space();
  const auto info = the<AchievementManager>().getAchieveDangciInfo(tier->id);
  const auto holder = the<AchievementManager>().getFamilyInfo(family->id).name;
  const bool isFinished = entry.status != AchievementManager::Unmet;

  auto icon = achievementIcon(*family, tier->id, 88);
  onTap(*icon, [entry] { showDetails(entry.id, entry.dangCiId); });
  NodeRef share;
  // The button needs both a finished tier and a share that canShare() accepts; otherwise share
  // stays null.
  if (const Share shared = achievementShare(family->id, tier->id); isFinished && canShare(shared)) {
    share = look::roundButton(
        "share", [&page, shared] { showShareChooserIfChatting(page, shared); },
        look::ButtonKind::Blue, 36);
    share->setName("share");
  }
  const bool namesHolder = !family->isCounted() && !holder.empty();
  auto words = column(
      {.gap = 4, .across = Align::Fill},
      {row({.gap = 8, .height = 36},
           {richText(AchievementManager::getTierName(tier->id),
                     look::bodyText(look::type::rowTitle, COLOR_5)),
            isFinished ? brassIcon("check-mark", 20) : nullptr, space(), share}),
       richText(achievementGoal(*tier), look::quietText(16)),
       namesHolder ? make<Label>(getLang("achievement_16", holder), look::bodyText(16, COLOR_5))
                   : nullptr,
       family->isCounted() ? achievementBar(*tier, info.progress)
                           : holderBar(holder, info.status != 0)});
  auto claim = claimButton(
      Claim(std::clamp(info.status, 0, 2)),
      [entry] { the<AchievementManager>().reqAchieveDrawReq(entry.id, entry.dangCiId); },
      {.claim = getLang("team_getBtn")});
  return look::listRow({column({.gap = 4}, {icon, achievementPoints(tier->score)}), grow(words),
                        column({.gap = 6}, {rewards(tier->award, {.side = 60, .gap = 4}), claim})},
                       entry.status == AchievementManager::Claimable
                           ? look::picture::RowKind::New
                           : look::picture::RowKind::Normal,
                       138);
}

}  // namespace kite
