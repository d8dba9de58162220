// The windows of the corps wars, and the ways to them.
#include "kite/core/clock.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/corps/war/kf_team_battle_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/jt_chapter_tabs.h"
#include "kite/module/corps_module/war/war_pages.h"
#include "kite/module/tab_ui_module.h"
#include "kite/module/war_module/war_center.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

using News = EventName::CORPS_WAR_NEWS;

// A tabbed window about the war that its load data names.
template <class Mod>
class WarWindow : public TabUIModule {
 protected:
  CorpsWarModel& war() const { return corpsWar(loadData<Mod>().war); }
  virtual void heard(News::What) {}

  // News of the other wars is dropped here. heard() runs before refresh(), so if it chooses
  // another tab, that change comes before the refresh.
  void registerAll() override {
    on<News>([this](auto& news) {
      if (news.war != war().kind) return;
      if (news.what == News::TechLearned) showTip("team_1124");
      heard(news.what);
      refresh();
    });
  }
};

// Leads from signing up to placing a troop: Entered moves on to the troop page, and Withdrawn goes
// back to the first page.
class TeamSignUpModule final : public WarWindow<TeamSignUpMod> {
  // Counted from 1 in the order of getTabs(); the two must change together.
  enum Page { SignUpPage = 1, MembersPage, TroopPage };

  std::vector<Tab> getTabs() override {
    setTitle(getLang(war().kind == LocalWar ? "teamBattle_1106" : lookOfWar(war().kind).title));
    return {warSignUpTab(war().kind), warMembersTab(war().kind), warTroopEditorTab(war().kind)};
  }

  void registerAll() override {
    WarWindow::registerAll();
    on<EventName::GOTO_SETUP_ARM>([this] { tabs().setSelectedIndex(TroopPage); });
  }

  void heard(News::What what) override {
    if (what == News::TroopSaved)
      showTip(war().getMyArmTable().unitList.empty() ? "contest_troop_emptied" : "team_setArm");
    if (what == News::Withdrawn) showTip("teamBattle_1064");
    if (what == News::Entered) {
      showTip("team_signUp");
      tabs().setSelectedIndex(TroopPage);
    } else if (what == News::Stage || what == News::Withdrawn) {
      // A new day leaves players where they are reading or changing their troop.
      const bool isLate = tabs().getSelectedIndex() == TroopPage && war().isSignUpOver();
      // isLate was read before the tab changes. If sign-up closes while page 3 is open, the tip
      // shows and page 1 is chosen, so the two checks below, which read the new index, ask for
      // nothing. On page 2 a new stage keeps the page and asks for the members too.
      if (isLate) showTip("teamBattle_1097");
      war().reqSignUpInfo();
      if (isLate || what == News::Withdrawn) tabs().setSelectedIndex(SignUpPage);
      if (tabs().getSelectedIndex() == MembersPage) war().reqMemberSignUpInfo();
      if (tabs().getSelectedIndex() == TroopPage) war().reqTroops();
    }
  }
};

// While such a window is open, the server pushes the war's results.
template <class Mod>
class LiveWarWindow : public WarWindow<Mod> {
  // The war is remembered so that doUnLoad() leaves the one that was entered.
  void doLoad() override {
    _entered = this->war().kind;
    this->war().reqEnter();
    TabUIModule::doLoad();
  }
  void doUnLoad(Reopen reopen) override {
    // Swapping in 0 sends one leave per enter: a second unload, or one without a load, sends none.
    // War kinds count from 1, so 0 is free to mean that no war was entered.
    if (const auto kind = std::exchange(_entered, 0)) corpsWar(kind).reqLeave();
    TabUIModule::doUnLoad(reopen);
  }
  std::int32_t _entered = 0;
};

class TeamBattleModule final : public LiveWarWindow<TeamBattleMod> {
  std::vector<Tab> getTabs() override {
    const auto kind = war().kind;
    setTitle(getLang(kind == LocalWar ? "teamBattle_1105" : lookOfWar(kind).title));
    std::vector<Tab> all{warReportsTab(kind), warTroopViewTab(kind), warTechTab(kind)};
    // The ranks come last, so leaving them out doesn't shift the other tabs, whose indexes
    // firstTab() takes from the load data.
    if (!the<sdk::SDKManager>().isIosReviewServer()) all.push_back(warRanksTab(kind));
    return all;
  }
  int firstTab() const override { return loadData<TeamBattleMod>().index; }

  // Choosing the tab again asks for what the new stage has changed.
  void heard(News::What what) override {
    if (what == News::Stage) tabs().setSelectedIndex(tabs().getSelectedIndex());
  }
};

class TeamCombateModule final : public LiveWarWindow<TeamCombateMod> {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("team_1354"));
    return warBattlefieldTabs(war().kind);
  }
};

// Shows one tab by itself. Its maker is a template argument, so each pairing of load data and tab
// is a window type of its own.
template <class Mod, Tab (*tab)(CorpsWarKind)>
class SinglePageWindow final : public WarWindow<Mod> {
 public:
  explicit SinglePageWindow(const char* title) { this->setTitle(getLang(title)); }

 private:
  std::vector<Tab> getTabs() override { return {tab(this->war().kind)}; }
};

// The row needs its own create function because the window takes a title. Only the pointer is
// captured, so the title has to last as long as the row, as a literal does.
template <class Mod, Tab (*tab)(CorpsWarKind)>
auto singlePageWindow(const char* title) {
  using Window = SinglePageWindow<Mod, tab>;
  return ModuleRow<Window, Mod>({.create = [title] { return std::make_unique<Window>(title); }});
}

const ModuleRow<TeamSignUpModule, TeamSignUpMod> signUpWindow;
const ModuleRow<TeamBattleModule, TeamBattleMod> battleWindow;
const ModuleRow<TeamCombateModule, TeamCombateMod> battlefieldWindow;
const auto troopWindow = singlePageWindow<TeamArmLookMod, warTroopViewTab>("teamBattle_1019");
const auto techWindow = singlePageWindow<TeamWarTcgMod, warTechTab>("teamBattle_1027");
const auto rankWindow = singlePageWindow<TeamBattleRankMod, warRanksTab>("rank_100");
// Names the load data of all six windows above; a further war window has to be added here to be
// covered as well.
const MembersOnly<TeamSignUpMod, TeamBattleMod, TeamCombateMod, TeamArmLookMod, TeamWarTcgMod,
                  TeamBattleRankMod>
    membersOnly;

// The banner on the corps's home that leads into its own war.
const CorpsEntry<TeamSignUpMod> entry{{.name = "teamBattle_1001",
                                       .picture = "crimson rays crossed-swords",
                                       .order = 105,
                                       .badge = [] { return corpsWar(LocalWar).countWaiting(); }}};

// Opens nothing if a player with a corps picks CrossServerWar while the open-day check fails. With
// a junTuanId of 0 the day isn't checked, and the call goes straight on to open().
void goToWar(CorpsWarKind war) {
  if (war == CrossServerWar && role().junTuanId != 0 &&
      !the<KfTeamBattleManager>().checkKfTeamBattleOpenDay())
    return;
  open(TeamSignUpMod{war});
}

std::string stageName(std::int32_t stage) {
  return stage == WarSignUp     ? "teamBattle_stage_sign_up"
         : stage == WarMuster   ? "teamBattle_stage_muster"
         : stage == WarFighting ? "teamBattle_stage_fighting"
                                : "teamBattle_stage_results";
}

// Kinds 1, 2 and 3 get the orders 20, 30 and 40, so the order values follow the kinds.
WarCenterEntry centerEntry(CorpsWarKind war) {
  const auto& look = lookOfWar(war);
  return {.name = look.name,
          .title = look.title,
          .text = look.text,
          .picture = look.picture,
          .order = 10 + 10 * war,
          .event = warEventOf(war),
          .go = [war] { goToWar(war); },
          .stageName = stageName,
          .status =
              [war] {
                return corpsWar(war).isTroopMissing() ? getLang("teamBattle_troop_missing") : "";
              },
          .badge = [war] { return corpsWar(war).countWaiting(); }};
}

const WarCenterRow<> centerRows[] = {centerEntry(LocalWar), centerEntry(CrossServerWar),
                                     centerEntry(ContestWar)};
// The flag only gives the assignment a place to run at start-up: the comma operator first stores
// the page and the badge, then yields true.
[[maybe_unused]] const bool isHosted =
    (jtChapterTabs().war = {.page = [] { return warCenterPage({"team"}); },
                            .badge = [] { return corpsWar(LocalWar).countWaiting(); }},
     true);

const KuaFuChatRow chatRow{
    1, [] {
      // The hour limits only the contest: at 20:59 getHour() gives 20 and the condition holds,
      // while from 21:00 it holds only if CrossServerWar is running.
      constexpr int closingHour = 21;
      return corpsWar(CrossServerWar).isRunning() ||
             (corpsWar(ContestWar).isRunning() && getHour(getServerTime()) < closingHour);
    }};

}  // namespace

// The table follows the war kinds, which count from 1: kind 2 reads looks[1], the kfTeam row. It
// is static, so the returned reference stays valid.
const CorpsWarLook& lookOfWar(CorpsWarKind war) {
  static constexpr CorpsWarLook looks[] = {
      {"team", "teamBattle_1001", "teamBattle_1079", "zzdtjtz", "crimson rays crossed-swords"},
      {"kfTeam", "kf_battle_title", "kf_battle_text", "kf_battle_rules", "royal sea ship"},
      {"contest", "contest_title", "contest_text", "contest_rules", "gold peaks trophy-cup"}};
  return looks[war - 1];
}

}  // namespace kite
