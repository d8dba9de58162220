/*
 * Runs the window of all officers, with a card list and two draw tabs, and its entry on the main
 * screen. The list page reads kind and order, asks the manager for the officers and gives them to
 * the grid in two groups; a tap on a card leads on to the detail or the recruit window. The module
 * around it refreshes on server messages, shows prizes after a draw, and keeps the line of recent
 * winners in step with the chosen tab. The sort order lives in the manager, so it outlasts the
 * page.
 */
#include "kite/event/activity/activity.h"
#include "kite/event/main/guide.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/parts/card_grid.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/build.h"
#include "kite/message/role/role.h"
#include "kite/module/node_page.h"
#include "kite/module/officer_module/draw/staff_draw.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/officer/adjutant.h"
#include "kite/rule/officer/draw.h"
#include "look/widgets/check_box.h"

namespace kite {
namespace {

using namespace engine;

// Used both to start the guide and to ask how far it has come, so the two always speak of the same
// one.
constexpr std::int32_t adjutantGuide = 22001;
// Passed to showWinners, where 0 means closing the line; a draw can therefore not use 0.
constexpr int officerWinners = 3, adjutantWinners = 2;

// The tap handler copies the id and the serving flag, since the view may be gone when the card is
// tapped. The adjutant storage is closed before either window opens.
NodeRef listedCard(const OfficerView& officer) {
  auto card = officerCard(officer);
  const auto id = officer.info.id;
  const bool serves = officer.recruit;
  onTap(*card, [=] {
    closeModule<AdjutantStorageMod>();
    serves ? open(NewCommanderDetailMod{id}, Reopen::Yes) : open(NewCommanderRecruitMod{id});
  });
  return hasTrainedTactic(officer) ? withDot(card, true) : card;
}

bool leadsWithAdjutants(const OfficerView& officer) {
  return !officer.isLogistics() && officer.info.qual >= adjutantSlotQuality(1);
}

// Does nothing until the adjutant draw is open. With plain logistics it also needs an officer who
// can lead adjutants, because the guide points at his card. The sort order passed here has no
// effect on the result.
void startAdjutantGuide() {
  const auto& manager = the<CommanderListManager>();
  if (!manager.adjutants.isDrawOpen()) return;
  const auto officers = manager.getRecruited(OfficerKind::All, OfficerOrder::Level);
  if (hasPlainLogistics() && std::ranges::none_of(officers, leadsWithAdjutants)) return;
  dispatchEvent(EventName::ADD_GUIDE{.id = adjutantGuide, .checkComplete = true});
}

// Gate of the officer draw tab: true lets the player in, false comes with a tip that says why not.
bool checkDrawLevel() {
  if (ownedAmount(NeedKind::Level, Academy) >= officerDrawAcademyLevel) return true;
  showTip("commanderList_1065");
  return false;
}

// The guide to adjutants points at the first card, which has to be of one who can have them.
std::vector<OfficerView> forGuide(std::vector<OfficerView> officers) {
  const auto& guides = the<GuideManager>();
  // Running means begun but not finished: a step above 0 and no completion yet.
  const bool isGuided =
      guides.getGuideCompleteIndex(adjutantGuide) > 0 && !guides.isGuideComplete(adjutantGuide);
  if (!hasPlainLogistics() || !isGuided) return officers;
  const auto fit = std::ranges::find_if(officers, leadsWithAdjutants);
  // Only the two cards change places, the rest keep theirs: logistics A, B and fitting C become C,
  // B, A. The list is a copy, so the manager's order is untouched. Testing fit first also keeps
  // front() from being called on an empty list.
  if (fit != officers.end() && officers.front().isLogistics()) std::swap(officers.front(), *fit);
  return officers;
}

// Everybody, by kind: those who serve, and below them those who could.
class OfficerListPage final : public BasePage {
  NodeRef initUI() override {
    return grow(
        column({.across = Align::Fill},
               {tabBar(_kinds), grow(_grid),
                look::bottomBar(
                    {look::button(getLang("camp_title"), [] { open(TrainingCampMod{}); },
                                  {.kind = look::ButtonKind::Blue, .height = 44, .width = 200}),
                     space(), make<Label>(getLang("chat_report_1012"), look::quietText(18)),
                     _byLevel, _byQuality})}));
  }
  void load() override {
    auto& manager = the<CommanderListManager>();
    manager.setListOrder(manager.getListOrder());  // a role that never chose has one from now on
    BasePage::load();
    // Puts the bar back to all kinds. The tab callback does nothing when the kind was already All,
    // so the grid is filled explicitly afterwards.
    _kinds->setSelectedIndex(int(OfficerKind::All));
    show(Rows::From::Top);
  }
  void doRefresh() override { show(Rows::From::Here); }

  // Both boxes are set from the manager's order, which makes them act as a pair with one tick at
  // most. Only those who serve follow that order and the guide's swap; the others come as the
  // manager lists them.
  void show(Rows::From from) {
    auto& manager = the<CommanderListManager>();
    const auto order = manager.getListOrder();
    _byLevel->setOn(order == OfficerOrder::Level);
    _byQuality->setOn(order == OfficerOrder::Quality);
    _grid->showCards(
        {{"commanderList_1075", "commanderList_1077", forGuide(manager.getRecruited(_kind, order))},
         {"commanderList_1076", "commanderList_1078", manager.getNotRecruited(_kind)}},
        from);
  }
  // The new state of the box is ignored. Tapping the box that is already ticked would clear it,
  // but the same order is set again and the refresh brings the tick back.
  Ref<look::CheckBox> orderBox(const char* key, OfficerOrder order) {
    return look::checkBox(getLang(key), false, [this, order](bool) {
      the<CommanderListManager>().setListOrder(order);
      refresh();
    });
  }

  OfficerKind _kind = OfficerKind::All;
  const Ref<CardGrid<OfficerView>> _grid = make<CardGrid<OfficerView>>(4, listedCard);
  const Ref<look::CheckBox> _byLevel = orderBox("common_lv", OfficerOrder::Level);
  const Ref<look::CheckBox> _byQuality = orderBox("commanderList_1074", OfficerOrder::Quality);
  // The tab index is cast straight to OfficerKind, so the labels must stay in the order of that
  // enum.
  const Ref<look::Tabs> _kinds = look::tabs(
      {getLang("chat_report_1001"), getLang("commanderList_1071"), getLang("commanderList_1072")},
      [this](int index) {
        // Stores the new kind and compares it with the old in one step. Only a real change goes
        // back to the top; choosing the same tab again keeps the place in the list.
        if (std::exchange(_kind, OfficerKind(index)) != OfficerKind(index)) show(Rows::From::Top);
      });
};

}  // namespace

class CommanderListModule final : public TabUIModule {
  // The line with the recent winners of a draw; 0 closes it.
  void showWinners(int draw) const {
    // Closed even when another draw follows, so going from one draw tab to the other does not
    // leave the first one's winners standing.
    closeModule<ActivityNoticeMod>();
    if (draw != 0) open(ActivityNoticeMod{draw, "CommanderListMod", _winners});
  }
  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {grow(TabUIModule::initUI()), _winners}));
  }
  std::vector<Tab> getTabs() override {
    const auto listChosen = [this] {
      showWinners(0);
      startAdjutantGuide();
    };
    // The label stays empty until the adjutant draw is open. It is asked for anew, so the tab can
    // gain its name while the window is in use.
    const auto adjutantLabel = [] {
      return the<CommanderListManager>().adjutants.isDrawOpen() ? "commanderList_1101" : "";
    };
    return {{.label = "commanderList_1002",
             .page = [] { return std::make_unique<OfficerListPage>(); },
             .chosen = listChosen},
            {.label = "commanderList_1055",
             .page = nodePage(officerDrawPage),
             .gate = checkDrawLevel,
             .chosen = [this] { showWinners(officerWinners); },
             .dotOnly = true},
            {.label = {},
             .page = nodePage(adjutantDrawPage),
             .chosen = [this] { showWinners(adjutantWinners); },
             .labelNow = adjutantLabel,
             .dotOnly = true}};
  }
  int firstTab() const override { return loadData<CommanderListMod>().index; }
  void registerAll() override {
    refreshOn<GeneralInfoRsp, GeneralRecruitRsp, GeneralUpgradeRsp, GeneralUpQualRsp,
              GeneralStatusNotify, GeneralAppointRsp, GeneralTuPoRsp, GeneralTuPoInfoNotify,
              BagChangeNotify, BuildUpgrateNotify>();
    refreshOn<GeneralDrawPrizesRsp, GeneralDrawResetRsp, GeneralAdjutantBagRsp, TimeTriggerNotify,
              GeneralTacticLearnRsp, GeneralTacticCancelRsp, GeneralTacticForgetRsp,
              GeneralTacticCompleteRsp, GeneralTacticNotify>();
    // The refresh comes first, so the page behind the prizes already shows the state after the
    // draw. The adjutant draw below keeps the same order.
    on<GeneralDrawRsp>([this](auto& answer) {
      refresh();
      showOfficerPrizes(*this, answer);
    });
    on<GeneralAdjutantDrawRsp>([this](auto& answer) {
      refresh();
      showAdjutantCards(*this, answer);
    });
  }
  // The popups and the winners' line are opened as things of their own, so they are closed here
  // before the base class takes the window apart.
  void doUnLoad(Reopen reopen) override {
    the<Popups>().closeAll(*this);
    showWinners(0);
    TabUIModule::doUnLoad(reopen);
  }
  void doRefresh() override {
    const auto academy = ownedAmount(NeedKind::Level, Academy);
    // Below academy level 1 there is no level to show, and a plain title takes the place of the
    // building's name and level.
    setTitle(academy > 0 ? the<BuildManager>().getBuildName(Academy) + " " +
                               getLang("codeWord_132", academy)
                         : getLang("commanderList_1001"));
    the<CommanderListManager>().draws.tellBadge();
    the<CommanderListManager>().adjutants.tellBadge();
    TabUIModule::doRefresh();
  }

  const engine::BoxRef _winners = engine::stack({});
};
const ModuleRow<CommanderListModule, CommanderListMod> row{{.number = 600}};
const MainEntry<CommanderListMod> entry{
    {.name = "commanderList_1002", .icon = "police-officer-head", .order = 2, .badge = [] {
       // Adds up what waits for the player. With 2 officers to recruit, 1 with a trained tactic
       // and nothing else, the badge shows 3. An officer can count twice, for a breakthrough and
       // for a tactic.
       const auto& manager = the<CommanderListManager>();
       const auto officers = manager.getRecruited(OfficerKind::All, OfficerOrder::Level);
       return manager.countRecruitable() + manager.hasGeneralCanTupo() +
              int(std::ranges::count_if(officers, hasTrainedTactic)) +
              manager.draws.getJunguanDrawHasFree() + manager.adjutants.getAdjutantFreeCount();
     }}};

}  // namespace kite
