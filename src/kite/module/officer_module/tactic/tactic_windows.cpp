/*
 * Two windows and a celebration for an officer's tactics. The list window groups the configured
 * tactics by type, and a tap on a cell opens the detail window with the officer, the tactic and
 * the slot. The detail window sends its requests through the shared OfficerTactics and closes when
 * the answer comes. Both read the officer anew at every refresh and close when he is no longer
 * found. Questions are tied to the state in which they were asked, because training goes on
 * meanwhile.
 */
#include "kite/config/commander/breakthrough.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/base_window.h"
#include "kite/module/celebration.h"
#include "kite/module/dialog_module.h"
#include "kite/module/officer_module/tactic/tactic_parts.h"
#include "kite/module/showcase.h"

// The list of all tactics, the details of one, and the celebration of a new level.
namespace kite {
namespace {

using namespace engine;

OfficerTactics& tactics() { return the<CommanderListManager>().tactics; }

// An empty text means that the officer may take the tactic. tacticCell relies on that for its
// colors, its lower text and the tap.
std::string limitText(const OfficerView& officer, const JGzhanshuCfg& tactic) {
  switch (tacticLimit(officer, tactic)) {
    case TacticLimit::SameType:
      return getLang("commanderList_1153");
    case TacticLimit::LacksProperty:
      // lackedProperty must find a property whenever tacticLimit answers LacksProperty, since its
      // result is used without a check.
      return getLang("commanderList_1144",
                     uncapitalized(getLang(
                         "property_" + std::string(lackedProperty(*officer.cfg, tactic)->name))));
    case TacticLimit::OtherBranch:
      return getLang("commanderList_1145");
    case TacticLimit::NotOpen:
      return getLang("common_not_open2");
    case TacticLimit::None:
      break;
  }
  return {};
}

NodeRef tacticCell(const OfficerView& officer, const JGzhanshuCfg& tactic, std::int32_t slot) {
  constexpr float width = 190;
  const auto* held = findTactic(officer.info, tactic.id);
  const auto limit = limitText(officer, tactic);
  auto icon = tacticIcon(tactic, held ? held->lv : 0, 90);
  const auto line = [](const std::string& text, TextStyle style) {
    return make<Label>(text, look::fitted(text, style, width - 14));
  };
  auto name = line(tacticName(tactic, held), look::bodyText(19, limit.empty() ? COLOR_1 : COLOR_7));
  TextStyle small = look::quietText(14, limit.empty() ? COLOR_2 : COLOR_6);
  small.width = width - 10;
  small.align = TextAlign::Centre;
  small.lineGap = 0;
  // A tactic that the officer lacks has level 0 here, yet shows the bonuses of level 1, so that
  // the player sees what it would give. One held at level 3 shows those of level 3.
  const auto bonus = getTacticPropertyDes(tactic, std::max(1, held ? held->lv : 0), "\n");
  auto below = make<Label>(limit.empty() ? bonus : limit, small);
  auto cell = look::inset(
      {.gap = 6, .padding = {0, 12}, .along = Align::Start, .width = width, .height = 196},
      {icon, name, below});
  if (limit.empty()) {
    // The handler keeps copies of the ids, because `officer` refers to a local of doRefresh that
    // is gone by the time of the tap.
    onTap(*cell, [mod = TacticDetailMod{officer.info.id, tactic.id, slot}] { open(mod); },
          {.limit = 15});
  } else {
    // A barred tactic gets no tap handler. The texts already have their duller colors, so only the
    // icon is left to gray.
    setGray(*icon, true);
  }
  return cell;
}

// Every tactic by type, for an empty slot.
class TacticModule final : public BaseWindow {
  NodeRef initUI() override {
    setTitle(getLang("commanderList_1142"));
    return make<Scroll>(_types);
  }
  void registerAll() override {
    // GeneralTacticLearnRsp is not among these, since the detail window closes this list when it
    // comes.
    refreshOn<GeneralInfoRsp, GeneralTacticCompleteRsp, GeneralTacticCancelRsp,
              GeneralTacticForgetRsp>();
  }
  void doRefresh() override {
    const auto& mod = loadData<TacticMod>();
    const auto officer = the<CommanderListManager>().serving(mod.commanderId);
    if (!officer) return close();
    // The map puts the sections in the order of their type numbers, whatever the order in the
    // config. Within a type the tactics keep the config's order.
    std::map<std::int32_t, std::vector<const JGzhanshuCfg*>> byType;
    for (const auto& tactic : config<JGzhanshuCfg>()) byType[tactic.leixing].push_back(&tactic);
    _types->removeChildren();
    for (const auto& [type, ofType] : byType) {
      Nodes cells;
      for (const auto* tactic : ofType) cells.push_back(tacticCell(*officer, *tactic, mod.index));
      // An entry comes into the map only together with its first tactic, so there is a front to
      // take the heading from.
      _types->add(look::sectionHead(getLang(ofType.front()->leixingming)));
      _types->add(inColumns(std::move(cells), 3));
    }
  }

  const NodeRef _types = section({}, 14);
};
const ModuleRow<TacticModule, TacticMod> listRow;

// The tactic as the officer has it now; a new record if he does not have it.
TacticInfo heldTactic(const TacticDetailMod& mod) {
  const auto* officer = the<CommanderListManager>().getJunGuanInfo(mod.commanderId);
  const auto* held = officer ? findTactic(*officer, mod.id) : nullptr;
  // The new record carries the slot that was tapped, and mainButton later sends that index with
  // the request to learn.
  return held ? *held : TacticInfo{.id = mod.id, .index = mod.targetIndex};
}

// Training may end while the question is open, and then the answer must not throw the level away.
void askAbout(const TacticDetailMod& mod, const char* name, std::string text,
              std::function<void()> yes, std::int64_t lostLevels = 0) {
  // `asked` is a snapshot from when the question opens, and `still` compares it with the present.
  // If the player was asked about a tactic in training at level 2 and its state has since turned
  // to Trained, `still` answers false.
  ask({.name = name,
       .text = std::move(text),
       .still =
           [mod, asked = heldTactic(mod)] {
             const auto now = heldTactic(mod);
             return now.lv == asked.lv && now.state == asked.state;
           },
       .yes = std::move(yes),
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {.count = lostLevels}});
}

// The order of the tests matters: the top level comes first, then the state. There is one task for
// each step, so with 5 tasks level 4 can still be trained and level 5 gets the gray button. The
// handlers copy what they need, as `held` is a local of doRefresh.
NodeRef mainButton(const TacticDetailMod& mod, const JGzhanshuCfg& tactic, const TacticInfo& held) {
  if (held.lv >= std::ssize(tactic.renwuid)) {
    auto top = wideButton("common_10075", {});
    top->setGray(true);
    return top;
  }
  if (held.state == int(TacticState::Trained)) {
    return wideButton("commanderList_1137",
                      [=] { tactics().reqGeneralTacticComplete(mod.id, mod.commanderId); });
  }
  if (held.state == int(TacticState::Training)) {
    const auto cancel = [=] {
      askAbout(mod, "TacticDetailModule:onStudyHandler_1", getLang("commanderList_1141"),
               [=] { tactics().reqGeneralTacticCancel(mod.id, mod.commanderId); });
    };
    return wideButton("commanderList_1132", cancel, look::ButtonKind::Red);
  }
  const auto question =
      getLang(held.lv == 0 ? "commanderList_1139" : "commanderList_1140", getLang(tactic.name));
  return wideButton(held.lv == 0 ? "commanderList_1130" : "commanderList_1136", [=] {
    askAbout(mod, "TacticDetailModule:onStudyHandler_0", question,
             [=] { tactics().reqGeneralTacticLearn(mod.id, mod.commanderId, held.index); });
  });
}

NodeRef forgetButton(const TacticDetailMod& mod) {
  const auto forget = [=] {
    // The level is read at the tap, not when the button is built. It goes in as the price, so
    // forgetting a tactic of level 3 passes 3, while the other questions leave it at 0.
    askAbout(
        mod, "TacticDetailModule:onForgetHandler", getLang("commanderList_1143"),
        [=] { tactics().reqGeneralTacticForget(mod.id, mod.commanderId); }, heldTactic(mod).lv);
  };
  return look::roundButton("trash-can", forget, look::ButtonKind::Red, 52)->setName("forget");
}

class TacticDetailModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("commanderList_1129"));
    return _body;
  }
  void registerAll() override {
    refreshOn<GeneralInfoRsp, GeneralTacticNotify, BagChangeNotify>();
    // Learning fills the slot for which the list was opened, so the list closes too. The three
    // answers below close this window alone.
    on<GeneralTacticLearnRsp>(ifAskedHere([this] {
      closeModule<TacticMod>();
      close();
    }));
    on<GeneralTacticCancelRsp>(ifAskedHere([this] { close(); }));
    on<GeneralTacticForgetRsp>(ifAskedHere([this] { close(); }));
    on<GeneralTacticCompleteRsp>(ifAskedHere([this] { close(); }));
  }

  void doRefresh() override {
    const auto& mod = loadData<TacticDetailMod>();
    const auto officer = the<CommanderListManager>().serving(mod.commanderId);
    const auto* tactic = config<JGzhanshuCfg>().find(mod.id);
    if (!officer || !tactic) return close();
    auto held = heldTactic(mod);
    // `held` is a copy, so the clamp doesn't touch the officer's record. With 5 tasks a level of 7
    // counts as 5, and the task lookup, the texts and the main button then agree on it.
    held.lv = std::max(0, std::min(held.lv, std::int32_t(tactic->renwuid.size())));
    const auto* task = tacticTask(*tactic, held.lv);
    const auto effect = [&](std::int32_t lv) { return getTacticPropertyDes(*tactic, lv); };

    _body->removeChildren();
    // The name is given the officer's real record, not `held`, which exists even for a tactic that
    // he doesn't have.
    _body->add(presented(held.lv + 1, tacticIcon(*tactic, held.lv, 130),
                         tacticName(*tactic, findTactic(officer->info, mod.id))));
    addLine(getLang("commanderList_1134",
                    held.lv > 0 ? effect(held.lv) : getLang("commanderList_1131")));
    addLine(getLang("commanderList_1135",
                    colored(task ? effect(held.lv + 1) : getLang("common_10075"), COLOR_2)));
    // Without a task there is no next step: the line above has shown the fixed text instead of a
    // bonus, and the task, the price and the progress are left out.
    if (task) {
      addLine(getLang("commanderList_1149") + " " +
              colored(getLang(task->renwudesc, task->canshu), COLOR_5));
      const bool isIdle = held.state == int(TacticState::Idle);
      _body->add(look::sectionHead(getLang(isIdle ? "commanderList_1133" : "commanderList_1138")));
      // The price matters only before training starts; after that the bar takes its place.
      // trainingBar can return nothing, hence the check before adding.
      auto below = isIdle ? costStrip(tacticPrice(*officer->cfg, *tactic, held.lv))
                          : trainingBar(*tactic, held);
      if (below) _body->add(below);
    }
    // At level 0 there is nothing to forget. The button lies in a layer of its own at the right
    // end, so the main button stays in the middle with or without it.
    auto forget = held.lv > 0 ? forgetButton(mod) : nullptr;
    _body->add(
        stack({row({mainButton(mod, *tactic, held)}), grow(row({.along = Align::End}, {forget}))}));
  }

  void addLine(const std::string& text) { _body->add(centred(text, look::bodyText(19))); }

  // Made once and handed out by initUI; a refresh changes only its children.
  const NodeRef _body = sheet({});
};
const ModuleRow<TacticDetailModule, TacticDetailMod> detailRow;

const auto mastered = celebration<NewTacticCompleteMod>(
    [](auto& mod) -> std::optional<Celebration> {
      const auto* tactic = config<JGzhanshuCfg>().find(mod.id);
      // An id that the config doesn't know gives no celebration.
      if (!tactic) return {};
      return Celebration{.quality = 5,
                         .picture = column({.height = 400}, {tacticIcon(*tactic, 1, 220)}),
                         .title = getLang("commanderList_1152"),
                         .name = getLang(tactic->name),
                         .button = "common_sure"};
    },
    {.audioId = 3021});

}  // namespace
}  // namespace kite
