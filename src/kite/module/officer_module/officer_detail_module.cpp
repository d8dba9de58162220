/*
 * Shows one serving officer in a window: a stage with his picture, motto and buttons on top, and
 * tabs for properties, quality or tactics, skills and adjutants below. Loading takes his id from
 * the message that opened the window and collects the ids the arrows lead through. After that the
 * window keeps only ids: a refresh, a label or a tap looks the officer up again, so it shows what
 * the manager holds at that moment. Turning to another officer changes the id and refreshes. Once
 * the officer no longer serves, the next refresh closes the window.
 */
#include "engine/sprite.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/module/node_page.h"
#include "kite/module/officer_module/adjutant/adjutant_parts.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/officer_module/officer_pages.h"
#include "kite/module/officer_module/officer_share.h"
#include "kite/module/officer_module/tactic/tactic_parts.h"
#include "kite/module/pager.h"
#include "kite/module/showcase.h"
#include "kite/module/tab_ui_module.h"

namespace kite {
namespace {

using namespace engine;

// Tab positions counted from 1 in the order of getTabs. Moving the first two tabs there means
// changing these values too, since turn() selects tabs by them.
enum : int { PropertiesTab = 1, QualityTab };

// False only for a logistics officer in an edition with plain logistics. Both the properties and
// the adjutants label depend on it.
bool showsProperties(const OfficerView& officer) {
  return !officer.isLogistics() || !hasPlainLogistics();
}

// Quality alone is not enough: the edition must have the final promotion as well. The page and the
// label of the second tab both ask here, so they change together.
bool showsTactics(const OfficerView& officer) {
  return officer.info.qual >= tacticQuality && hasFinalPromotion(languageCode());
}

NodeRef qualityOrTactics(const OfficerView& officer) {
  return showsTactics(officer) ? tacticsPage(officer) : qualityPage(officer);
}

NodeRef skillColumn(const OfficerView& officer) {
  std::vector<NodeRef> icons;
  for (const auto& skill : skillsOf(officer))
    icons.push_back(captioned(skillIcon(skill, 56), getLang(skill.cfg->name)));
  return column({.gap = 2, .along = Align::Start, .width = 120}, std::move(icons));
}

// A status above 0 is the post he holds, and the button recalls him from it; otherwise it opens
// the choice of a post. The press keeps the id and post from the moment the button was built, so
// the stage has to be rebuilt after an appointment.
NodeRef postButton(const GeneralInfo& officer) {
  const auto press = [id = officer.id, post = officer.status] {
    post > 0 ? the<CommanderListManager>().reqAppoint(id, post, Appoint::Recall)
             : open(CommanderAppointMod{id});
  };
  return look::button(getLang(officer.status > 0 ? "commanderList_1045" : "commanderList_1042"),
                      press, {.kind = look::ButtonKind::Blue, .height = 44, .width = 130});
}

}  // namespace

// An officer who serves the player. The arrows lead through all of them, in the order that the list
// had when the window opened. Opened for a place of a formation, it offers to put him there
// instead.
class OfficerDetailModule final : public TabUIModule {
 public:
  OfficerDetailModule() { setTitle(getLang("commanderList_1079")); }

 private:
  std::vector<Tab> getTabs() override {
    // Turns a page that needs an officer into one without arguments. The lookup happens each time
    // the page is built, so the same tab list serves whoever _id names, and a missing officer
    // gives no page instead of an empty optional being read.
    const auto shown = [this](auto page) {
      return nodePage([this, page]() -> NodeRef {
        const auto officer = this->officer();
        return officer ? page(*officer) : nullptr;
      });
    };
    const auto properties = [this] {
      return officer() && showsProperties(*officer()) ? "common_10049" : "";
    };
    const auto quality = [this] {
      if (officer() && showsTactics(*officer())) return "commanderList_1124";
      return officer() && awaitsBreakthrough(*officer()) ? "commanderList_1164" : "equip_advance";
    };
    const auto adjutants = [this] {
      const auto held = officer();
      const bool hasSlot = held && held->info.qual >= adjutantSlotQuality(1);
      return hasSlot && showsProperties(*held) ? "commanderList_1093" : "";
    };
    // The dot belongs to this officer only: he has a trained tactic, or the breakthrough that can
    // be finished is his. Without the id check, one officer's breakthrough would put a dot on the
    // others too.
    const auto waits = [this] {
      const auto& manager = the<CommanderListManager>();
      if (officer() && hasTrainedTactic(*officer())) return true;
      return manager.getTuPoInfo().id == _id && manager.hasGeneralCanTupo();
    };
    // The set is made once with the tab list and shared with the page. Names opened by a tap
    // therefore stay open through refreshes and turns; a set made inside the page would be lost at
    // each rebuild.
    const auto figures = [bubbles = std::make_shared<NameBubbles>()](const OfficerView& officer) {
      return propertiesPage(officer, bubbles);
    };
    return {{.label = {}, .page = shown(figures), .labelNow = properties},
            {.label = {}, .page = shown(qualityOrTactics), .badge = waits, .labelNow = quality},
            {"common_10078", shown(skillsPage)},
            {.label = {},
             .page = shown(adjutantsPage),
             .chosen = [] { dispatchEvent(EventName::JUNGUAN_ADJUTANT_GUIDE_1{}); },
             .labelNow = adjutants}};
  }
  int firstTab() const override { return loadData<NewCommanderDetailMod>().index; }
  void registerAll() override {
    refreshOn<GeneralInfoRsp, GeneralUpgradeRsp, GeneralUpQualRsp, GeneralUpSkillRsp,
              GeneralStatusNotify, JuGuanTuPoRsp, GeneralTuPoRsp, GeneralTuPoInfoNotify,
              CommandTuPoTaskListRsp, BagChangeNotify>();
    refreshOn<GeneralAdjutantBagRsp, GeneralAdjutantBagNotify, GeneralAdjutantUseRsp,
              GeneralAdjutantUpgradeRsp, GeneralTacticLearnRsp, GeneralTacticCancelRsp,
              GeneralTacticForgetRsp, GeneralTacticCompleteRsp, GeneralTacticNotify>();
    // Appointment and recall share one answer, told apart by apType. It is missing from the lists
    // above because it needs a tip as well, so it has to refresh for itself.
    on<GeneralAppointRsp>([this](auto& answer) {
      const bool appointed = answer.apType == int(Appoint::ToPost);
      showTip(appointed ? "commanderList_1047" : "commanderList_1046");
      refresh();
    });
  }

  NodeRef initUI() override {
    return column({.across = Align::Fill}, {_stage, grow(TabUIModule::initUI())});
  }
  void doLoad() override {
    // Must come first, because officer() looks up by _id. The base class loads the tabs last, when
    // both the id and the list for the arrows are ready.
    _id = loadData<NewCommanderDetailMod>().id;
    if (!officer()) return close();
    const auto& manager = the<CommanderListManager>();
    _ids.clear();
    for (const auto& each : manager.getRecruited(OfficerKind::All, manager.getListOrder()))
      _ids.push_back(each.info.id);
    TabUIModule::doLoad();
  }
  void doRefresh() override {
    const auto shown = officer();
    if (!shown) return close();
    _stage->removeChildren();
    _stage->add(stageOf(*shown));
    TabUIModule::doRefresh();
  }

  std::optional<OfficerView> officer() const { return the<CommanderListManager>().serving(_id); }

  NodeRef stageOf(const OfficerView& shown) {
    auto aptitude = aptitudeBadge(aptitudeOf(shown));
    onTap(*aptitude, [id = _id] { open(NewCommanderRecruitMod{id, 1}); });
    // Looks the officer up again at the tap. The view given to stageOf is a local of doRefresh and
    // no longer exists by then, so it must not be captured.
    const auto toShare = [this] {
      if (officer()) shareOfficer(*this, *officer());
    };
    auto share =
        canShare(officerShare(shown)) ? sideButton("share", "officer_share", toShare) : nullptr;
    auto stage = officerStage(shown, heroSize(430),
                              column({.gap = 8, .across = Align::Start}, {aptitude, share}));
    // The motto is one line between the officer's specialty and his skills.
    constexpr float mottoFrom = 164, mottoWidth = 332;
    const auto motto = '"' + getLang(shown.cfg->mingyan) + '"';
    const auto words = look::fitted(motto, look::outlinedText(16, look::palette::ice), mottoWidth);
    // The side paddings leave exactly the width the text was fitted to: 640 - 164 - 332 gives 144
    // on the right. Changing one constant moves the other edge with it.
    stage->add(grow(
        column({.padding = {mottoFrom, 8, 640 - mottoFrom - mottoWidth, 0}, .along = Align::Start},
               {make<Label>(motto, words)})));
    stage->add(grow(row({.padding = {0, 4, 25, 0}, .along = Align::End, .across = Align::Start},
                        {skillColumn(shown)})));

    const auto place = loadData<NewCommanderDetailMod>().InData;
    // The lower left corner holds one action at most. A place in a formation replaces the post
    // button and also rules out the arrows; for a fighting officer opened from elsewhere it stays
    // empty.
    NodeRef action = shown.isLogistics() ? postButton(shown.info) : nullptr;
    if (place.editor != EditorNumber::None) {
      action = fightButton(shown, place, [this] { close(); }, {.height = 44, .width = 130});
    } else if (std::ranges::any_of(_ids, [this](auto id) { return id != _id; })) {
      stage->add(grow(row({.padding = {0, 90, 0, 0}}, {turnArrow(-1, [this] { turn(-1); }), space(),
                                                       turnArrow(1, [this] { turn(1); })})));
    }
    stage->add(grow(row({.padding = {14, 8}, .across = Align::End},
                        {action, space(), powerFigure(ratingOf(shown))})));
    return stage;
  }

  // Needs the old officer to be still serving. He is read before _id changes, because the choice
  // of tab at the end depends on the one left behind.
  void turn(int way) {
    constexpr std::int32_t turnSound = 1005;
    const auto before = officer();
    // Those who left since the window opened go first, so that the position and the count below
    // refer to the same list.
    std::erase_if(_ids, [](auto id) { return !the<CommanderListManager>().serving(id); });
    if (!before || _ids.empty()) return;
    const auto count = std::ssize(_ids), at = std::ranges::find(_ids, _id) - _ids.begin();
    const auto next = at < count ? at + way : std::min(way, 0);  // he may not be among them
    // Adding count before the remainder wraps both ways. With 4 officers, going on from 3 gives (4
    // + 4) % 4 = 0, and going back from 0 gives (-1 + 4) % 4 = 3. If he is not in the list,
    // forward leads to the first and back to the last.
    _id = _ids[std::size_t((next + count) % count)];
    the<AudioManager>().playAudio(turnSound);
    refresh();
    if (!showsProperties(*before) && tabs().getSelectedIndex() == QualityTab)
      tabs().setSelectedIndex(PropertiesTab);
  }

  // Made once and placed in the layout by initUI. A refresh changes its children, never the box
  // itself.
  const BoxRef _stage = stack({});
  std::int32_t _id = 0;
  std::vector<std::int32_t> _ids;
};
const ModuleRow<OfficerDetailModule, NewCommanderDetailMod> row;

}  // namespace kite
