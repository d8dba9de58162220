/*
 * Lets the player look through portraits and their ornaments, and wear or buy them. Each kind of
 * picture has a tab, whose page gets its choices from sectionsOf and draws them with pictureCard.
 * A tap goes to choose, which either asks about a purchase or sends the request to wear the
 * picture. What the player owns and wears stays with the managers, and the pages are refreshed
 * when their answers arrive.
 */
#include "kite/event/role/settings.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/commander/title_manager.h"
#include "kite/manager/role/install_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/card_page.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/looks.h"

namespace kite {
namespace {

using namespace engine;

InstallManager& install() { return the<InstallManager>(); }

// A picture of some kind; id 0 stands for wearing none.
struct Choice {
  std::int32_t id = 0, kind = 0;
};

std::vector<CardSection<Choice>> sectionsOf(std::int32_t kind) {
  std::vector<CardSection<Choice>> sections;
  const auto add = [&](const char* title, std::initializer_list<InstallManager::Pictures> lists) {
    CardSection<Choice> section{title};
    // The card for wearing none opens the first section, which is therefore kept even if its lists
    // are empty. A head gets no such card.
    if (sections.empty() && kind != HeadPicture) section.cards.push_back({0, kind});
    for (const auto& list : lists)
      for (const auto* picture : list) section.cards.push_back({picture->id, kind});
    if (!section.cards.empty()) sections.push_back(std::move(section));
  };
  using Manager = InstallManager;
  if (kind == PendantPicture) {
    add("install_common", {Manager::pendantPictures(Manager::CommonPendants)});
    add("install_vip", {Manager::pendantPictures(Manager::VipPendants)});
    add("install_honors",
        {Manager::pendantPictures(Manager::PostPendants), Manager::getInstrCfgByIdx(kind)});
    auto& honors = sections.back().cards;  // a post's pendant stands in both lists
    // std::ranges::unique drops equal neighbours only, so the ids are sorted first: 7, 9, 7
    // becomes 7, 7, 9 and then 7, 9.
    std::ranges::sort(honors, {}, &Choice::id);
    honors.erase(std::ranges::unique(honors, {}, &Choice::id).begin(), honors.end());
    // The corps title is added after the sorting and so stands last. A titleId of 0 adds nothing.
    if (const auto corpsTitle = the<TitleManager>().getTeamCHInfo().titleId)
      honors.push_back({corpsTitle, kind});
    return sections;
  }
  add("install_common", {Manager::getComCfgByIdx(kind)});
  add("install_special", {Manager::soldPictures(kind), Manager::getItemCfgByIdx(kind)});
  add("install_vip", {Manager::getVip5CfgByIdx(kind), Manager::getVip8CfgByIdx(kind)});
  add("install_honors", {Manager::getInstrCfgByIdx(kind)});
  return sections;
}

// What a picture still takes; empty if the player may wear it.
std::string requirementOf(const TouXiangCfg& picture) {
  // The rank comes before the test for wearing, so a ranked picture names its rank whatever that
  // test would say. Below, the first unmet need wins: a picture for VIP 5 that also has a price
  // shows the VIP level to a player at VIP 3.
  if (picture.ranking > 0) return getLang("install_needs_rank", picture.ranking);
  if (mayWearPicture(picture, role(), install().getHaveIdList())) return {};
  if (picture.lv_vip > role().vip) return getLang("install_needs_vip", picture.lv_vip);
  if (picture.jt_position > 0)
    return getLang(picture.jt_position == 1 ? "install_needs_chief" : "install_needs_deputy");
  return picture.cost_jinbi == pictureFromItem ? getLang("install_needs_item")
                                               : getLang("install_price", picture.cost_jinbi);
}

// Only the server knows who holds a rank.
bool isLocked(const TouXiangCfg& picture) {
  // A cost above pictureFromItem is a real price. Such a picture is not locked, since a tap on it
  // can lead to a purchase.
  return picture.ranking == 0 && picture.cost_jinbi <= pictureFromItem &&
         !mayWearPicture(picture, role(), install().getHaveIdList());
}

// Runs twice for a bought picture: the first tap asks and buys, and the server's answer calls it
// again to put the picture on. A choice without a configuration entry skips the purchase.
void choose(Choice choice) {
  const auto* picture = config<TouXiangCfg>().find(choice.id);
  if (picture && install().getCanByInfoById(choice.id) && picture->cost_jinbi > pictureFromItem) {
    return ask({.name = "InstallPhotoModule:onBuyClick",
                .text = getLang("install_buy_ask", picture->cost_jinbi),
                .still = [=] { return install().getCanByInfoById(choice.id); },
                .yes = [=] { install().systemHeadBuyReq(choice.id, choice.kind); }});
  }
  // Heads have a request of their own; the other kinds go as pairs of id and kind.
  if (choice.kind == HeadPicture) return install().systemOptionHeadReq(choice.id, choice.kind);
  install().reqSaveDressup({{choice.id, choice.kind}});
}

NodeRef pictureCard(const Choice& choice) {
  // A copy of the role, so that trying on the picture changes nothing but this preview.
  Role dressed = role();
  // std::exchange returns the id worn until now. If the player wears 12, the card of 15 compares
  // 12 with 15 and is not marked, while its preview shows 15.
  const bool isWorn = std::exchange(dressed.*pictureAttribute(choice.kind), choice.id) == choice.id;
  const auto* picture = config<TouXiangCfg>().find(choice.id);
  const auto requirement = picture ? requirementOf(*picture) : "";
  // The first match gives the caption, so a worn picture says so even if it still has a
  // requirement.
  const auto caption = isWorn                                    ? getLang("install_worn")
                       : the<TitleManager>().isTeamCH(choice.id) ? role().gjName
                       : choice.id == 0                          ? getLang("install_none")
                                                                 : requirement;
  auto head = playerHead(looksOf(dressed), 120);
  setGray(*head, picture && isLocked(*picture));
  auto card = column({.gap = 4, .along = Align::Start, .height = 154},
                     {head, make<Label>(caption, look::bodyText(17, isWorn ? COLOR_2 : COLOR_7))});
  card->setName("picture" + std::to_string(choice.id));
  onTap(*card, [choice] { choose(choice); });
  return card;
}

// The player's portrait with each head, pendant, cap, pair of glasses and frame. A tap puts it on.
class InstallPhotoModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    const auto gold = [] { return look::bottomBar({balance({GameDef::ITEM_GOLD})}); };
    std::vector<Tab> tabs;
    // The kinds must follow one another without a gap from HeadPicture to FramePicture, and each
    // needs a tab text that ends in its number.
    for (std::int32_t kind = HeadPicture; kind <= FramePicture; ++kind)
      tabs.push_back({"install_Photo_tab" + std::to_string(kind), [=] {
                        return std::make_unique<CardPage<Choice>>(
                            4, [kind] { return sectionsOf(kind); }, pictureCard, gold);
                      }});
    return tabs;
  }
  int firstTab() const override { return loadData<InstallPhotoMod>().index; }
  void registerAll() override {
    setTitle(getLang("settings_portrait"));
    refreshOn<PlayerAttrNotify, SystemBuyHeadInfoRsp, ChengHaoInfoRsp>();
    on<SystemOptionHeadRsp>(tip("install_person_setSuc"));
    // The answer is used for its id alone; the kind comes from the configuration. An id that is
    // not found there puts nothing on.
    on<SystemHeadBuyRsp>(ifAskedHere([](auto& bought) {
      if (const auto* picture = config<TouXiangCfg>().find(bought.id))
        choose({picture->id, picture->kind});
    }));
    // The handlers above are in place before these requests go out, so their answers refresh the
    // tabs.
    install().systemBuyHeadInfoReq();
    the<TitleManager>().reqChengHaoInfoReq();
  }
};
const ModuleRow<InstallPhotoModule, InstallPhotoMod> photo;

}  // namespace
}  // namespace kite
