/*
 * Builds the page on which a corps raises its war techs for gold, one row per branch. techPage()
 * has techRow() look up the level learned in each branch, and the row's button requests the level
 * after it. Choosing the tab asks the server for the techs and the sign-up state, because the rows
 * read both from the war's model.
 */
#include "kite/kit/colors.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/war/war_pages.h"
#include "kite/module/node_page.h"
#include "kite/module/page_banner.h"
#include "kite/rule/bag/item.h"

namespace kite {
namespace {

using namespace engine;

// At the top level a row keeps the figures of that level.
NodeRef techRow(CorpsWarKind war, std::int32_t branch) {
  const auto key = learnedWarTech(corpsWar(war).getTeamTechInfo(), branch);
  // Levels of a branch have consecutive keys, so key + 1 is the next one; if it has no entry, the
  // row counts as complete.
  const auto now = warTech(war, key), next = warTech(war, key + 1);
  if (!now) return nullptr;
  const auto& shown = next ? *next : *now;
  const auto whyNot = [war] {
    const auto& now = corpsWar(war);
    if (!now.isRunning() || now.hasBattleBegun()) return "error_22466";
    return now.isKnownNotSignedUp() ? "teamBattle_1087" : "";
  };
  auto button =
      pricedButton("common_upgrade_text", {GameDef::ITEM_GOLD, shown.cost}, [=, gold = shown.cost] {
        // Asked again at the press, because the battle may have begun since the row was built. A
        // grey button still answers, with the reason.
        if (const std::string why = whyNot(); !why.empty()) return showTip(why);
        spendGold("war_tech_ask", gold, [=] { corpsWar(war).reqTechLearning(key + 1); });
      });
  button->setGrayLook(*whyNot() != 0);
  auto effect = getLang(now->miaoshu, now->bonus / 100.0);
  if (next) {
    effect += "  " + colored(getLang("teamBattle_next_level", next->bonus / 100.0), COLOR_2);
  } else {
    // Replaces the buying action, so no gold can be spent at the top level.
    button->onPress(tip("commanderList_1029"));
    button->setGrayLook(true);
  }
  // The level is key % warTechStep, and the first argument of look::item grows by one per three
  // levels: level 7 gives 2 + 7 / 3 = 4.
  return infoRow({.left = look::item(2 + key % warTechStep / 3, now->icon, ""),
                  .title = getLang(now->name) + "  " +
                           colored(getLang("codeWord_132", key % warTechStep), COLOR_5),
                  .text = effect,
                  .under = make<Label>(getLang("teamBattle_1082", shown.chenggong / 100.0),
                                       look::bodyText(17)),
                  .right = button});
}

NodeRef techPage(CorpsWarKind war) {
  Nodes parts{note(getLang("teamBattle_1029"))};
  for (std::int32_t branch = 1; branch <= warTechBranches; ++branch)
    parts.push_back(techRow(war, branch));
  parts.push_back(row({balance({GameDef::ITEM_GOLD})}));
  return column(
      {.across = Align::Fill},
      {pageBanner("jade comb erlenmeyer", {getLang("teamBattle_1027"), getLang("teamBattle_1028")}),
       section(std::move(parts))});
}

}  // namespace

Tab warTechTab(CorpsWarKind war) {
  return {.label = "team_1045",
          .page = scrollPage([war] { return techPage(war); }),
          .chosen =
              [war] {
                corpsWar(war).reqTechInfo();
                corpsWar(war).reqSignUpInfo();  // a colleague may have signed up in the meantime
              },
          .again = Again::Run};
}

}  // namespace kite
