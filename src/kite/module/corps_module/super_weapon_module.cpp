/*
 * Builds the super weapon window, whose three tabs make weapons, use owned ones and answer
 * relocation invitations, and the sheet that confirms a production. Both read what
 * SuperWeaponManager holds and keep no data of their own. Choosing a tab requests its data, and
 * the listed replies refresh the window. A build button opens the sheet with just a technology id;
 * the sheet sends the request through payFor, and the queue reply then makes the row show a
 * running order instead of the button.
 */
#include "kite/manager/corps/super_weapon_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/super_weapon_row.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/step_window.h"
#include "kite/rule/world/world_util.h"

namespace kite {

// Carries only the id, so produceSheet looks up the technology and its order afresh whenever it
// builds its content.
struct SuperProduceMod {
  std::int32_t techId = 0;
};

namespace {

using namespace engine;
using look::ButtonKind;

SuperWeaponManager& weapons() { return the<SuperWeaponManager>(); }

// The result points into the manager's queue and is null when the technology is not in production.
// Use it at once, or copy the order as runningOrder does.
const SuperWeaponOrder* orderOf(std::int32_t techId) {
  const auto& queue = weapons().getSuperWeaponProducingList();
  const auto found = std::ranges::find(queue, techId, &SuperWeaponOrder::techId);
  return found == queue.end() ? nullptr : &*found;
}

struct Recipe {
  std::int32_t techId = 0;
  bool isLocked = false;  // its family is
};

// Families form the outer loop, so rows are grouped by family and follow the table's order within
// one. A technology whose family is not in the list gets no row, and a family's lock is copied to
// each of its technologies.
std::vector<Recipe> recipes() {
  std::vector<Recipe> list;
  for (const auto& family : SuperWeaponManager::getSuperWeaponList())
    for (const auto& tech : config<SuperWeaponTecCfg>())
      if (superWeaponFamily(tech.weaponId) == family.id) list.push_back({tech.id, family.isLock});
  return list;
}

NodeRef runningOrder(const SuperWeaponOrder& order) {
  // The order is captured by value because the queue can change while the question is open. The
  // still check searches by technology id again, so it fails once the order has left the queue.
  const auto cancel = [order] {
    ask({.name = "SuperWeaponModule:cancel",
         .text = getLang("super_cancel_ask"),
         .still = [order] { return orderOf(order.techId) != nullptr; },
         .yes = [order] { weapons().cancelOrder(order); }});
  };
  return column({.gap = 4}, {countdownTo(double(order.doneSecs)),
                             look::button(getLang("common_cancel"), cancel,
                                          {.kind = ButtonKind::Red, .height = 42, .width = 132})});
}

// In place of a weapon's button: what the player's corps or post lacks; null: nothing.
NodeRef lack(std::int32_t buildingLevel, bool isLocked) {
  // An equal level is enough. The building is named before the post: with level 3 needed and a
  // hall at 2, the text asks for level 3 even if the family is locked as well.
  const bool isLow = buildingLevel > team().getSuperWeaponBuildLv();
  if (!isLow && !isLocked) return nullptr;
  auto style = look::quietText(16);
  style.align = TextAlign::Centre;
  style.width = 132;
  const auto text =
      isLow ? getLang("super_needs_building", buildingLevel) : getLang("super_needs_post");
  return stack({.width = 132}, {richText(text, style)});
}

NodeRef recipeRow(const Recipe& recipe) {
  const auto* tech = config<SuperWeaponTecCfg>().find(recipe.techId);
  if (!tech) return make<Node>();
  auto line = superWeaponRow(tech->weaponId);
  // A running order comes before the check for what is missing, so its countdown and cancel button
  // stay visible to a player who could not start it now.
  if (const auto* order = orderOf(tech->id))
    line.right = runningOrder(*order);
  else if (auto missing = lack(tech->level, recipe.isLocked))
    line.right = missing;
  else
    line.right = rowButton("super_build", [id = tech->id] { open(SuperProduceMod{id}); });
  return infoRow(std::move(line));
}

NodeRef workshopHeader() {
  return figureHeader(
      {{"team_weapon_hall", getLang("common_role_level", team().getSuperWeaponBuildLv())},
       {"super_queue",
        outOf(std::ssize(weapons().getSuperWeaponProducingList()), superWeaponQueuePlaces)}});
}

NodeRef produceSheet(const SuperProduceMod& mod) {
  const auto* tech = config<SuperWeaponTecCfg>().find(mod.techId);
  // An order already in the queue leaves nothing to confirm, so the refresh after a successful
  // request ends in null here.
  if (!tech || orderOf(tech->id)) return nullptr;
  const auto needs = needsOf(tech->cost);
  // Takes copies of the cost and ids, so the request depends on neither mod nor the table row when
  // payFor runs it.
  const auto produce = [needs, weaponId = tech->weaponId, techId = tech->id] {
    payFor(needs, [=] { weapons().reqProduce(weaponId, techId); });
  };
  return sheet({infoRow(superWeaponRow(tech->weaponId)), costStrip(needs),
                note(getLang("super_takes", formatTime(double(tech->time)))),
                dialogButton("super_build", produce)});
}

std::vector<KeyInt32> ownedWeapons() {
  std::vector<KeyInt32> list;
  for (const auto& family : weapons().getSuperWeaponBgList())
    list.insert(list.end(), family.list.begin(), family.list.end());
  return list;
}

// Weapons stay with a player who changes his corps or his post.
NodeRef ownedRow(const KeyInt32& owned) {
  const auto* family = config<SuperWeaponListCfg>().find(superWeaponFamily(owned.key));
  auto line = superWeaponRow(owned.key, owned.value);
  // The workshop's check, fed from the family: its own level instead of a technology's, and the
  // permission negated because lack expects a lock.
  line.right = lack(family->level, !SuperWeaponManager::isAllowed(*family));
  if (!line.right)
    line.right =
        rowButton("team_use", [id = owned.key] { SuperWeaponManager::toUseSuperWeapon(id); });
  return infoRow(std::move(line));
}

NodeRef inviteRow(const RelocationInvite& invite) {
  using Answer = SuperWeaponManager::Answer;
  // The outer lambda borrows the invitation only while the row is built; the inner one copies it,
  // so each button keeps its own after the list changes.
  const auto answer = [&](const char* label, Answer which, ButtonKind kind) {
    return look::button(getLang(label), [=] { weapons().reqMigrate(invite, which); },
                        {.kind = kind, .width = 100});
  };
  const auto [x, y] = WorldUtil::numToTile(invite.pos);
  return infoRow(
      {.title = getLang("super_invite_line", invite.inviterName, x, y),
       .under = countdownTo(double(invite.deadline)),
       .right = row({.gap = 8}, {answer("member_refuse", Answer::Decline, ButtonKind::Red),
                                 answer("member_accept", Answer::Accept, ButtonKind::Green)})});
}

// Serves both the relocations tab and the corps entry, so the two badges agree.
int invitations() { return int(weapons().getJuntuanqianxiList().size()); }

const auto window = dataWindow<SuperWeaponMod>(
    {.title = "super_title",
     .tabs = {{.label = "super_workshop",
               .page = listPage(recipes, recipeRow, "", {.gap = 8, .padding = 14}, workshopHeader),
               .chosen = [] { weapons().reqProduceQueue(); }},
              {.label = "super_arsenal",
               .page = listPage(ownedWeapons, ownedRow, "super_none"),
               .chosen = [] { weapons().reqBag(); }},
              {.label = "super_relocations",
               .page = listPage(&SuperWeaponManager::getJuntuanqianxiList, inviteRow,
                                "super_no_invites"),
               .chosen = [] { weapons().reqMigrateInfo(); },
               .badge = invitations}},
     .refreshOn = messages<SuperWeaponProduceQueueRsp, SuperWeaponProduceRsp, DeproduceTechRsp,
                           SuperWeaponBagRsp, UseSuperWeaponRsp, SuperWeaponMigrateInfoRsp,
                           SuperWeaponMigrateNotify, SupuerWeaponMigrateRsp, CorpsInfoRsp>()},
    {.number = 73});

const auto produce =
    sheetWindow<SuperProduceMod>({.title = "super_build",
                                  .content = produceSheet,
                                  .refreshOn = messages<SuperWeaponProduceQueueRsp>()});

const MembersOnly<SuperWeaponMod, SuperProduceMod> membersOnly;
const CorpsEntry<SuperWeaponMod> entry{
    {"super_title", "crimson speed missile-pod", 90, invitations}};

}  // namespace
}  // namespace kite
