/*
 * Builds the corps's emblem window: a tab of icons, a tab of borders and a tab for the corps title
 * with its frames. The emblem tabs share emblemCards, which pairs each picture with the action its
 * state allows, while the title page edits the text and lists the frames. Nothing is requested on
 * opening a tab; pages show what the corps managers hold and are refreshed by the listed replies
 * and events. Title and frame travel in one request, so changing either sends the other along
 * unchanged.
 */
#include "kite/event/role/settings.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/pictures.h"

namespace kite {
namespace {

using namespace engine;

// As high as a large button, so cards line up whether they end in a text or in a button.
NodeRef status(const std::string& text, Color color = COLOR_7) {
  return stack({.height = look::measure::largeButton},
               {make<Label>(text, look::bodyText(17, color))});
}

NodeRef emblemAction(const EmblemEntry& entry, const TeamLogoCfg& row) {
  const auto id = row.id, kind = row.leixing;
  switch (entry.state) {
    case EmblemEntry::InUse:
      return status(getLang("team_in_use"), COLOR_2);
    case EmblemEntry::Expired:
      return status(getLang("team_1159"), COLOR_6);
    // A row with a positive youxiaoqi has to be won; for the others the text names the corps level
    // in juntuan that unlocks them.
    case EmblemEntry::Locked:
      return status(row.youxiaoqi > 0 ? getLang("team_emblem_won")
                                      : getLang("team_corps_level", row.juntuan));
    // The two states that allow an action share the check for officials below; the others have
    // returned a text that every member sees.
    case EmblemEntry::Owned:
    case EmblemEntry::ForSale:
      break;
  }
  if (!TeamManager::isTeamOfficial()) return status(getLang("team_officials_only"));
  if (entry.state == EmblemEntry::Owned)
    return pricedButton("team_use", {}, [=] { team().emblems.reqCorpsActiveEmblemReq(kind, id); });
  return pricedButton("team_buy", {GameDef::ITEM_GOLD, row.price}, [id, gold = row.price] {
    spendGold("team_emblem_ask", gold, [id] { team().emblems.reqCorpsBuyEmblemReq(id); });
  });
}

NodeRef emblemCards(const std::vector<EmblemEntry>& entries) {
  Nodes cards;
  for (const auto& entry : entries) {
    const auto& row = *CorpsEmblems::getLogoCfg(entry.xuhao);
    const bool isIcon = row.leixing == TeamLogoCfg::Icon;
    // A picture needs both an icon and a border. An icon is shown in the default border, and a
    // border around the icon the corps wears now.
    auto picture = emblemPicture(isIcon ? row.id : CorpsEmblems::getLogoIconId(),
                                 isIcon ? GameDef::DEF_TEAM_BORDERICON_ID : row.id, 136);
    // Depends on the order of the enumerators: Expired and whatever is declared after it turn
    // gray, so a new state must be placed with this in mind.
    setGray(*picture, entry.state >= EmblemEntry::Expired);
    NodeRef name = make<Label>(getLang(row.name), look::bodyText(19));
    // An emblem that runs out shows its remaining time in place of its name.
    if (entry.expires > 0) name = countdownTo(entry.expires);
    using look::picture::PanelKind;
    cards.push_back(
        look::panel({.gap = 6, .padding = 12}, {picture, name, emblemAction(entry, row)},
                    entry.state == EmblemEntry::InUse ? PanelKind::Brackets : PanelKind::Plain));
  }
  return section({row({balance({GameDef::ITEM_GOLD})}), inColumns(std::move(cards), 3)});
}

NodeRef frameRow(std::int32_t itemId) {
  auto line = itemRow({itemId});
  const auto& store = team().store;
  // The worn frame is tested first, then whether the frame was bought. A bought frame that is not
  // worn gets a button for the chief alone; other members see just the item.
  if (itemId == store.getTitleBorderID()) {
    line.right = stack({.width = 132}, {status(getLang("team_in_use"), COLOR_2)});
  } else if (!store.getIsHasBuyTeamCh(itemId)) {
    line.right = rowButton("kit_go", [] { open(TeamStoreMod{3}); }, look::ButtonKind::Blue);
  } else if (TeamManager::isChief()) {
    // The title is read at the press, so the current one is sent back with the new frame.
    line.right = rowButton("team_use", [itemId] {
      team().store.reqCorpsSetTitleReq(team().store.getCorpsTitle(), itemId);
    });
  }
  return infoRow(std::move(line));
}

NodeRef titlePage() {
  const auto& title = team().store.getCorpsTitle();
  const auto frame = team().store.getTitleBorderID();
  // Copies both values, because the text is saved long after this page was built. The frame goes
  // back unchanged with the new title.
  const auto change = [title, frame] {
    askForText({"team_corps_title", "team_title_hint", "member_save", longestCorpsName,
                [frame](auto& text) { team().store.reqCorpsSetTitleReq(text, frame); },
                answeredBy<CorpsSetTitleRsp>(), title});
  };
  NodeRef wear;
  // Wearing needs both a text and a frame; otherwise wear stays null and its place in the row is
  // empty.
  if (frame != 0 && !title.empty())
    wear = wideButton(
        "team_wear_title", [] { open(InstallPhotoMod{PendantPicture}); }, look::ButtonKind::Blue);
  Nodes parts{
      look::panel(
          {.gap = 14, .padding = 24},
          {look::honour(title.empty() ? getLang("team_no_title") : title,
                        frame == 0 ? 0 : itemThing(frame).quality),
           note(getLang("team_title_text")),
           row({.gap = 12},
               {TeamManager::isChief() ? wideButton("team_edit", change) : nullptr, wear})}),
      look::sectionHead(getLang("team_frames"))};
  // Lists the store's frames whether bought or not; frameRow decides what can be done with each.
  for (const auto key : CorpsStore::getTeamStoreCHCfg())
    parts.push_back(frameRow(CorpsStore::getTeamStoreCfg(key)->item_id));
  return section(std::move(parts));
}

const auto window = dataWindow<TeamEmblemMod>(
    {.title = "team_emblem",
     .tabs = {{"team_icons",
               scrollPage([] { return emblemCards(team().emblems.getLogoIconInfo()); })},
              {"team_borders",
               scrollPage([] { return emblemCards(team().emblems.getLogoBorderInfo()); })},
              {"team_corps_title", scrollPage(titlePage)}},
     .refreshOn = messages<PlayerAttrNotify, CorpsInfoRsp, CorpsBuyEmblemRsp, CorpsActiveEmblemRsp,
                           CorpsWageShopBuyRsp, EventName::TEAM_CHENGHAO_SET>()});
const MembersOnly<TeamEmblemMod> membersOnly;

}  // namespace
}  // namespace kite
