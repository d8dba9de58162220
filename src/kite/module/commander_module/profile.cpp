/*
 * Supplies the parts of the commander's page that concern the player: two dialogs, the figures of
 * commander and base, the account button and the needs of the next command level. Each call reads
 * the player's current record or the managers and keeps nothing, so a caller has to ask again
 * after a change. The dialogs go through showDialog, which opens them under a name and closes them
 * by it.
 */
#include "kite/module/commander_module/profile.h"

#include "kite/core/number.h"
#include "kite/event/role/naming.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/commander/fashion_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/role/sdk_account.h"
#include "kite/message/service/friends.h"
#include "kite/module/showcase.h"
#include "kite/rule/activity/bonuses.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/world/raid.h"
#include "look/scenery/officer.h"
#include "look/scenery/world.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/window.h"
#include "sdk/sdk_manager.h"

namespace kite {

using namespace engine;

namespace {

// The closing handler keeps only the pointer to the name, so the text must outlive the dialog.
// String literals, as both callers pass, do.
void showDialog(const engine::Owner& owner, const char* name, const char* title, Nodes content) {
  popup(owner, name,
        look::dialog({.title = getLang(title), .closed = [name] { closePopup(name); }},
                     sheet(std::move(content))));
}

// Owning either of the two items is enough, and both lead to the same window. The tip appears only
// when neither is owned.
void toRename() {
  for (const std::int32_t card : {24000098, 24000099})
    if (ownedAmount(NeedKind::Item, card) > 0) return open(InstallNameMod{});
  showTip("install_1006");
}

}  // namespace

void showRoleChangeInfo(const engine::Owner& owner) {
  constexpr auto name = "RoleChangeInfoAlert";
  // Wraps an action so that the popup closes first and does not remain over what the action opens.
  // It takes a plain function pointer, so the actions passed in cannot capture anything.
  const auto closing = [](void (*act)()) {
    return [act] {
      closePopup(name);
      act();
    };
  };
  const auto toProfile = [] { request(FriendsLookReq{the<RoleManager>().getRoleId()}); };
  showDialog(
      owner, name, "commander_title_text",
      {presented(5, portrait(std::int32_t(role().touXiang), 4, 140), role().jueSeMing),
       row({.gap = 12}, {wideButton("commander_10090", closing(toProfile), look::ButtonKind::Blue),
                         wideButton("install_1001", closing(toRename))})});
}

NodeRef commanderFigure(float width) {
  return commanderFigure(width, the<FashionManager>().getCurFashionId());
}

NodeRef commanderFigure(float width, std::int32_t fashionId) {
  const auto face = int(role().touXiang);
  const auto* fashion = config<FashionPropCfg>().find(fashionId);
  // Without a row for this id the figure is drawn in its standard uniform. With a row, a colour
  // that cannot be parsed falls back to COLOR_7, separately for uniform and cap.
  if (!fashion) return make<Sprite>(look::officerBust(face, width));
  return make<Sprite>(look::officerBust(face, width,
                                        parseColor3b(fashion->uniform).value_or(COLOR_7),
                                        parseColor3b(fashion->cap).value_or(COLOR_7)));
}

NodeRef baseFigure(std::int32_t prosperityLevel, float height) {
  auto base =
      make<Sprite>(look::worldBase(look::palette::cyan, baseSizeOf(prosperityLevel)).picture);
  const Size size = base->size();
  // The width is scaled by the same factor as the height, so the picture keeps its shape: 200 by
  // 100 at height 50 becomes 100 by 50.
  base->setSize({size.width * height / size.height, height});
  return base;
}

void showMorale(const engine::Owner& owner) {
  const auto* morale = moraleRow(role().shiQi);
  if (!morale) return;
  const auto value = double(role().shiQi);
  // When both effects are zero there is nothing to list, and a fixed text takes their place.
  // Otherwise they are stored in hundredths, so 1500 is shown as 15.
  const bool isBest = morale->shuxing == 0 && morale->sunbinglv == 0;
  showDialog(owner, "MoralePanel", "commander_10047",
             {presented(2, look::item(2, morale->icon, {}, 120),
                        getLang("commander_10049", getLang(morale->name))),
              look::bar({.height = 26}, value, 10000, propertyValueText(2, value)),
              centred(isBest ? getLang("morale_best")
                             : getLang("commander_10050", morale->shuxing / 100.0,
                                       morale->sunbinglv / 100.0),
                      look::bodyText()),
              note(getLang("commander_10048"))});
}

// Picks the name of the SDK operation by edition, with the publisher's edition tested first. The
// button exists only abroad, and only if the SDK has that operation; callers must expect null.
NodeRef accountButton() {
  const auto* operation = isPublisherEdition() ? "pimoAccountSetting"
                          : isFanti()          ? "fantiShowSetting"
                                               : nullptr;
  if (!isAbroad() || !operation || !the<sdk::SDKManager>().isHasApi(operation)) return nullptr;
  auto button = look::roundButton("id-card", [operation] {
    auto& sdk = the<sdk::SDKManager>();
    sdk.invokeSDKOnGLThread(operation, sdkAccount());
  });
  button->setName("account");
  // The dot stays for any answer other than "1", including an empty one.
  return withDot(button, the<sdk::SDKManager>().invokeSDK("pimoIsBind") != "1");
}

// The discount comes from the activities running at the time of the call, so the result should not
// be kept beyond that.
Needs commandNeeds() {
  return nextCommandLevel(role().tongShuai,
                          activity::commandDiscount(the<ActivityManager>().running()));
}

}  // namespace kite
