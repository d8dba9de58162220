/*
 * Two windows let the player look through the prosperity levels and activate the next one. The
 * first shows the current state on top and a pager below it, whose callback fills the section and
 * the foot for the chosen level; the second shows one level in full and confirms the activation in
 * a popup. Both take buildings from requirementsOf and gains from benefits, and both send the
 * request through activate. They change nothing themselves: the answer and the player's
 * notifications move them on.
 */
#include "kite/config/build/build.h"
#include "kite/event/commander/commander.h"
#include "kite/event/service/helper.h"
#include "kite/game/answers.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/text/list_text.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/base_window.h"
#include "kite/module/commander_module/profile.h"
#include "kite/module/commander_module/prosperity_parts.h"
#include "kite/module/pager.h"
#include "kite/module/showcase.h"
#include "look/scenery/buildings.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

// The prosperity of the base: what each level requires and what it adds.
namespace kite {
namespace {

using namespace engine;
using Level = FanRongDuLvLCfg;

// Null for a level without a row, such as the one after the last. The callers test for that and
// rely on it to find the end.
const Level* levelRow(std::int64_t level) { return config<Level>().find(level); }
std::string levelTitle(std::int32_t level) {
  // Five levels share a title, and the sixth title is the last: levels 1 to 5 give 1, 6 to 10 give
  // 2, and 26 and above give 6.
  return getLang("prosperity_rank_" + std::to_string(std::min(6, (level + 4) / 5)));
}
void activate(std::int32_t level) {
  the<CommanderManager>().prosperity.reqProsperActivateReq(level);
}

// The caption has a fixed width of 136, so that bars one below the other start at the same place.
// What stands beside the bar may be null.
NodeRef gauge(const char* caption, look::BarKind kind, std::int64_t value, std::int64_t most,
              NodeRef beside) {
  return row({.gap = 8, .height = 44},
             {row({.along = Align::Start, .width = 136},
                  {richText(getLang(caption), look::bodyText(17, COLOR_7))}),
              grow(look::bar({.kind = kind, .height = 24}, double(value), double(most),
                             getLang("prosperity_value", value, most))),
              std::move(beside)});
}

// One line of the list with its state. The same entries are drawn as ticks and crosses and decide
// whether a level can be activated.
struct Requirement {
  std::string text;
  bool isMet;
};

// The buildings that a level asks for.
std::vector<Requirement> requirementsOf(const Level& level) {
  // The player's highest building of a type counts: if 5 is needed, a 7 meets it. A type without a
  // row in the table adds no line.
  std::vector<Requirement> all;
  for (const auto& [type, needed] : level.jianzhu)
    if (const auto* building = config<JianZhuLeiXingCfg>().find(type))
      all.push_back({getLang("prosperity_needsBuilding", getLang(building->name), needed),
                     CommanderProsperity::getHighestBuilding(type) >= needed});
  return all;
}

void showHelp() {
  const auto level = CommanderProsperity::getProsperityLevel();
  // No row for the next level means that the highest is reached, and then another text is used
  // that names no next level.
  const auto *now = levelRow(level), *next = levelRow(level + 1);
  const auto troops = now ? now->daibing : 0;
  the<AlertManager>().showPureTextTipsAlert(
      {.name = "ProsperityModule:onClickBtnTips",
       .text = next ? getLang("commander_curFanRongDu_tips", level, troops, next->id, next->daibing,
                              getLang("frd"))
                    : getLang("commander_hasMaxFanRongDu_tips", level, troops, getLang("frd")),
       .textSize = 20});
}

NodeRef benefits(const Level& level) {
  if (level.id == 0) return note(getLang("activity_1900"));
  // The bonuses are gathered into one text. Values are stored in hundredths, so 250 is shown as
  // 2.5, and properties without a row are passed over. If nothing is left, the line is dropped as
  // a null part.
  std::string bonuses;
  for (const auto& [id, value] : level.shuxing)
    if (const auto* property = config<ShuXingBiaoCfg>().find(id))
      addToList(bonuses,
                getLang("commander_10260", getLang(property->attrDes), double(value) / 100));
  Nodes parts{richText(getLang("commander_10257", level.daibing), look::bodyText(18, COLOR_2)),
              bonuses.empty()
                  ? nullptr
                  : richText(getLang("commander_10259", bonuses), look::bodyText(18, COLOR_2)),
              look::sectionHead(getLang("commander_10258"))};
  std::ranges::move(decorationsOf(level.id), std::back_inserter(parts));
  return column({.gap = 8, .across = Align::Fill}, std::move(parts));
}

// How the base stands now, and below it one page for each level.
class ProsperityModule final : public BaseWindow {
  void registerAll() override {
    refreshOn<PlayerAttrNotify, PlayerDecorateNotify>();
    // After an activation the pager moves on to the level that can be activated next, and the tip
    // names the one just reached.
    addEvent<ProsperActivateRsp>([this](auto& activated) {
      turnToNextLevel();
      showTip("commander_frdChange_tips", activated.lv);
    });
  }

  NodeRef initUI() override {
    setTitle(getLang("commander_10052"));
    auto all = column({.across = Align::Fill}, {_top, row({_pager}), _section});
    return grow(column({.across = Align::Fill}, {grow(make<Scroll>(all)), _foot}));
  }

  void doLoad() override {
    BaseWindow::doLoad();
    turnToNextLevel();
  }

  // Used on opening and after each activation. A base at level 7 starts on page 8, since that is
  // the next step for the player.
  void turnToNextLevel() {
    _pager->show(int(config<Level>().size()), CommanderProsperity::getProsperityLevel() + 1);
  }

  // Redraws the top and the level that is being looked at without turning the pager, so a
  // notification does not take the player off page 12.
  void doRefresh() override {
    _top->removeChildren();
    _top->add(top());
    showLevel(_shown);
  }

  NodeRef top() {
    const auto& own = role();
    const auto *now = levelRow(CommanderProsperity::getProsperityLevel()),
               *last = config<Level>().last();
    if (!now) return space();
    NodeRef warning;
    // Warns at a tenth of the maximum or less: with 1000, 100 still warns and 101 does not.
    // Multiplying instead of dividing loses nothing to rounding, and the first test keeps an empty
    // record with 0 of 0 from warning.
    if (own.fanRongMax > 0 && own.fanRong * 10 <= own.fanRongMax)
      warning = look::roundButton(
          "hazard-sign",
          [] {
            the<AlertManager>().showPureTextTipsAlert({.name = "ProsperityModule:onJinggaoBtnTips",
                                                       .text = getLang("commander_10097"),
                                                       .textSize = 20});
          },
          look::ButtonKind::Red);
    auto repair = look::button(
        getLang("commander_10053"),
        [this] {
          // The cost is handed over as a function and not as a number, so it can be asked for
          // again while the recovery is open.
          showProsperityRecovery(
              *this, [] { return the<CommanderManager>().prosperity.getFanRongDuHuiFuCost(); });
        },
        {.kind = look::ButtonKind::Blue, .width = 130});
    repair->setGrayLook(own.fanRong >= own.fanRongMax);
    // The yellow bar compares prosperity with its own maximum. The blue one compares the troops of
    // this level with those of the last level in the table, so it is full only at the end.
    return section({look::panel(
        {.padding = {14, 10}, .across = Align::Fill},
        {row({.gap = 10, .height = 54},
             {richText(getLang("commander_10060", now->id), look::titleText(24)),
              look::helpButton(showHelp), warning, space(), repair}),
         gauge("commander_10201", look::BarKind::Yellow, own.fanRong, own.fanRongMax, nullptr),
         gauge("commander_10202", look::BarKind::Blue, now->daibing, last->daibing, nullptr)})});
  }

  // Static, because the pager calls it with nothing but a level; it must not depend on the state
  // of the window.
  static NodeRef page(int level) {
    const auto size = heroSize(400);
    // The quality behind the base rises every five levels and stops at 6: level 0 gives 1, levels
    // 1 to 5 give 2, and 21 and above give 6. The detail window uses the same steps.
    auto stage = showcase(std::min(6, 1 + (level + 4) / 5), size, stack({}),
                          {column({.padding = {0, 0, 0, 44}},
                                  {baseFigure(level, std::min(size.height - 130, 330.f))}),
                           column({.padding = {0, 0, 0, 8}, .along = Align::End},
                                  {look::honour(getLang("commander_10096", level))})});
    return stack({stage});
  }

  // Fills the section and the foot for one level. It is called by the pager when the page changes
  // and by doRefresh with the stored number.
  void showLevel(int number) {
    constexpr std::size_t mostRequirements = 4;
    constexpr int prosperityAdvice = 2038;
    // Stored before anything can return, because doRefresh repeats this call with it. Both boxes
    // are emptied before the row is looked up, so a number without a row leaves nothing of the
    // previous level behind.
    _shown = number;
    _section->removeChildren();
    _foot->removeChildren();
    const auto* level = levelRow(number);
    if (!level) return;
    auto more =
        look::button("+", [] { open(HelperMod{prosperityAdvice}); },
                     {.kind = look::ButtonKind::Green, .height = 40, .width = 56, .textSize = 26});
    // The level is measured against the player's maximum prosperity, not the current value, so
    // damage to the base does not change this bar.
    Nodes parts{
        look::sectionHead(getLang("commander_10203")),
        gauge("prosperity_max", look::BarKind::Green, role().fanRongMax, level->fanrongdu, more)};
    auto requirements = requirementsOf(*level);
    // At most four buildings are listed here to keep the page short; the detail window lists all
    // of them.
    requirements.resize(std::min(requirements.size(), mostRequirements));
    for (const auto& [text, isMet] : requirements) parts.push_back(condition(text, isMet));
    parts.insert(parts.end(), {look::sectionHead(getLang("commander_10204")), benefits(*level)});
    _section->add(section(std::move(parts)));
    const bool isEnough = role().fanRongMax >= level->fanrongdu &&
                          std::ranges::all_of(requirements, &Requirement::isMet);
    _foot->add(
        look::bottomBar({wideButton(
                             "prosperity_details", [number] { open(ProsperityDetailMod{number}); },
                             look::ButtonKind::Blue),
                         activateButton(number, isEnough)}));
  }

  // With the player at level 7, page 7 is active and its button gray. Page 8 is due once its
  // requirements are met: it gets the dot, and a press sends the request. Any other page above 7
  // answers a press with a tip that names the level before it.
  static NodeRef activateButton(std::int32_t level, bool isEnough) {
    const bool isActive = level <= role().fanRongLv,
               isDue = isEnough && level == role().fanRongLv + 1;
    auto button = wideButton(isActive ? "research_9" : "research_8", [=] {
      if (isDue) return activate(level);
      if (!isActive) showTip("commander_10205", level - 1);
    });
    // The gray look follows the requirements alone, while the dot also demands that it is this
    // level's turn. So page 9 can be coloured and still only give the tip.
    isActive ? button->setGray(true) : button->setGrayLook(!isEnough);
    button->badge().setDot(isDue);
    return button;
  }

  // The number that showLevel drew last; 0 until the pager or the first refresh sets it.
  int _shown = 0;
  const BoxRef _top = column({.across = Align::Fill}, {}),
               _section = column({.across = Align::Fill}, {}),
               _foot = column({.across = Align::Fill}, {});
  // Keep this below the boxes: its callback fills _section and _foot, and members are initialised
  // in the order of their declaration.
  const Ref<Pager> _pager =
      make<Pager>(heroSize(400), page, [this](int level) { showLevel(level); });
};

// One level in full, with the buildings that it asks for.
class ProsperityDetailModule final : public BaseWindow {
  // Shared by the code that opens the popup and the handlers that close it, which find it by this
  // name.
  static constexpr auto popupName = "ProsperityActiveAlert";

  void registerAll() override {
    // An activation finishes this window's task. The popup goes first, as it was opened with this
    // window as its owner.
    on<ProsperActivateRsp>(ifAskedHere([this] {
      closePopup(popupName);
      close();
    }));
    refreshOn<PlayerDecorateNotify>();
  }

  NodeRef initUI() override {
    setTitle(getLang("commander_10052"));
    return grow(column({.across = Align::Fill}, {grow(make<Scroll>(_room)), _foot}));
  }

  void doRefresh() override {
    const auto* level = levelRow(loadData<ProsperityDetailMod>().index);
    // The index comes from whoever opened the window; without a row for it there is nothing to
    // show, so the window closes.
    if (!level) return close();
    auto requirements = requirementsOf(*level);
    // The required prosperity goes in front of the buildings as one more requirement, so the check
    // below covers it together with them.
    requirements.insert(requirements.begin(),
                        {getLang("prosperity_needsValue", grouped(level->fanrongdu)),
                         role().fanRongMax >= level->fanrongdu});
    // Levels cannot be skipped. With the player at 7, level 9 gets an extra line that asks for
    // level 8 and is never met, which also keeps canActivate false; level 8 gets no such line.
    if (const auto next = role().fanRongLv + 1; level->id > next)
      requirements.push_back({getLang("prosperity_needsLevel", level->id - 1), false});
    Nodes parts{look::sectionHead(getLang("commander_10104"))};
    for (const auto& [text, isMet] : requirements) parts.push_back(condition(text, isMet));
    parts.insert(parts.end(), {look::sectionHead(getLang("commander_10204")), benefits(*level)});
    // A level already reached can meet every requirement, so it has to be excluded by its number.
    const bool canActivate =
        level->id > role().fanRongLv && std::ranges::all_of(requirements, &Requirement::isMet);
    // The button works in every state, since the popup also shows the decorations of a level that
    // cannot be activated yet. Level and result are copied, so the popup goes by the state at the
    // last refresh.
    auto button =
        wideButton("research_8", [=, this, id = level->id] { offerActivation(id, canActivate); });
    button->badge().setDot(canActivate);
    _room->removeChildren();
    _room->add(picture(*level));
    _room->add(section(std::move(parts)));
    _foot->removeChildren();
    _foot->add(look::bottomBar({button}));
  }

  // The base stands beside the required buildings, which are laid out two to a line. Their look
  // depends on the level needed and not on what the player has built.
  static NodeRef picture(const Level& level) {
    Nodes buildings;
    for (const auto& [type, needed] : level.jianzhu)
      if (const auto* building = config<JianZhuLeiXingCfg>().find(type))
        buildings.push_back(
            captioned(make<Sprite>(look::buildingPicture(building->model,
                                                         look::grandeur(int(needed)), {200, 170})),
                      getLang(building->name)));
    return showcase(
        std::min(6, 1 + (level.id + 4) / 5), heroSize(560), stack({}),
        {column(
             {.padding = {0, 0, 0, 50}},
             {row({.gap = 24}, {baseFigure(level.id, 200), inColumns(std::move(buildings), 2)})}),
         column(
             {.padding = {0, 0, 0, 12}, .along = Align::End},
             {look::honour(getLang("commander_10096", level.id) + ": " + levelTitle(level.id))})});
  }

  void offerActivation(std::int32_t level, bool canActivate) {
    // The caption tells apart two reasons for a gray button: at level 7, a popup for level 5 says
    // it is active, and one for level 9 keeps the usual caption.
    const bool isActive = !canActivate && level <= CommanderProsperity::getProsperityLevel();
    auto button = wideButton(isActive ? "research_9" : "research_8", [level] { activate(level); });
    // This is what holds back the request, because the handler itself sends it without another
    // check.
    button->setGray(!canActivate);
    Nodes parts = decorationsOf(level);
    parts.insert(parts.begin(), look::sectionHead(getLang("commander_10258")));
    parts.push_back(row({button}));
    popup(
        *this, popupName,
        look::dialog({.title = getLang("commander_10061"), .closed = [] { closePopup(popupName); }},
                     sheet(std::move(parts))),
        Close::ByButton);
  }

  const BoxRef _room = column({.across = Align::Fill}, {}),
               _foot = column({.across = Align::Fill}, {});
};

// These tie each window to the message that opens it. The second is opened from the foot of the
// first, with the level as its index.
const ModuleRow<ProsperityModule, ProsperityMod> window{{.number = 715}};
const ModuleRow<ProsperityDetailModule, ProsperityDetailMod> detailWindow;

}  // namespace
}  // namespace kite
