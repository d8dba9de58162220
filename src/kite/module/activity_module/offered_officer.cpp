/*
 * Turns the item that recruits an officer into a view of him and builds the nodes that present
 * him. OfficerShow::show() keeps the officer and his story, rebuilds the stage with his picture,
 * and then lets showTab() fill the room below from what was kept, so a change of tab needs nothing
 * from the caller. The bars and badges in the tabs are free functions that other pages can use
 * alone. A separate window, opened with OfficerClassAttributeMod, compares one officer through all
 * his qualities.
 */
#include "kite/module/activity_module/offered_officer.h"

#include "engine/sprite.h"
#include "kite/config/role/role.h"
#include "kite/core/number.h"
#include "kite/event/activity/draw.h"
#include "kite/kit/colors.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/rule/rates.h"
#include "look/scenery/officer.h"
#include "look/widgets/bar.h"

namespace kite::activity {
namespace {

using namespace engine;

NodeRef namedBar(std::int32_t propertyId, std::int64_t value, std::int64_t full,
                 const std::string& text) {
  // A property without a config row still gets its bar, only without a name above it. The full
  // value is raised to at least 1, so that a bar whose values are all zero has a valid range.
  const auto* row = config<ShuXingBiaoCfg>().find(propertyId);
  return column({.gap = 3, .across = Align::Fill},
                {row ? make<Label>(getLang(row->attrDes), look::bodyText(15, COLOR_7)) : nullptr,
                 look::bar({.kind = look::BarKind::Blue, .height = 22}, double(value),
                           double(std::max<std::int64_t>(full, 1)), text)});
}

NodeRef skillColumn(const OfficerView& officer) {
  constexpr std::size_t places = 4;
  constexpr float side = 66;
  Nodes icons;
  for (const auto& skill : skillsOf(officer))
    icons.push_back(captioned(skillIcon(skill, side), getLang(skill.cfg->name)));
  // One padlock stands for all the places still empty: two skills give two icons and one padlock,
  // four or more give none.
  if (icons.size() < places)
    icons.push_back(look::inset({.width = side, .height = side}, {brassIcon("padlock", 28)}));
  return column({.gap = 8, .padding = {0, 14}, .along = Align::Start, .width = 120},
                std::move(icons));
}

// A row for each quality, with what the officer would be worth in it.
NodeRef qualityRow(const OfficerView& officer, const OfficerView& best) {
  // The best officer sets the scale of the bars, so that their lengths can be compared from row to
  // row. A property that he lacks is measured against itself and fills its bar.
  const auto most = propertiesOf(best);
  const auto quality = officer.info.qual;
  Nodes bars;
  for (const auto& property : propertiesOf(officer)) {
    // The bonus is kept in hundredths of a percent: 1240 is shown as 12%.
    const auto percent = divided(property.bonus, 100, Round::Nearest);
    const auto full = std::ranges::find(most, property.propId, [](auto& of) { return of.propId; });
    bars.push_back(namedBar(property.propId, property.bonus,
                            full == most.end() ? property.bonus : full->bonus,
                            std::to_string(percent) + "%"));
  }
  // The capacity is worked out on a copy without tactics, so that the row tells what the quality
  // alone gives; the officer passed in stays as he is.
  auto plain = officer;
  plain.info.tacticList.clear();
  const auto capacity =
      getLang("commanderList_1081") + " " + colored("+" + grouped(capacityOf(plain)), COLOR_2);
  auto name = make<Label>(starredName(officer),
                          look::bodyText(look::type::rowTitle, getQualityColor3b(quality)));
  return look::panel({.gap = 10, .padding = 14, .across = Align::Fill},
                     {column({.gap = 4, .across = Align::Start},
                             {row({.gap = 10}, {name, officerStars(quality, 20)}),
                              richText(capacity, look::bodyText(16))}),
                      inColumns(std::move(bars), 3)});
}

NodeRef qualitySheet(const OfficerClassAttributeMod& mod) {
  const auto officer = the<CommanderListManager>().getCommanderDetailInfo(mod.junguanId);
  if (!officer) return nullptr;
  const auto held = atLevel(*officer, mod.shengjiLv);
  Nodes rows{look::sectionHead(getLang("common_role_level", held.info.lv))};
  // Highest level and highest quality together, as the common measure for every row. The rows
  // themselves stay at the level that the window was asked for.
  const auto best = atQuality(atLevel(held, highestOfficerLevel()), highestQuality(held));
  for (std::int32_t quality = 1; quality <= highestQuality(held); ++quality)
    rows.push_back(qualityRow(atQuality(held, quality), best));
  return scrollBeyond(800, section(std::move(rows), 10));
}

const auto qualityWindow =
    sheetWindow<OfficerClassAttributeMod>({.title = "activity_2115", .content = qualitySheet});

}  // namespace

std::optional<OfficerView> officerOn(std::int32_t cardItem) {
  // Two lookups can fail apart from each other: without an officer for the card the result is
  // empty, while an officer whose item has no row keeps the quality that newOfficer() gave him.
  const auto* row = officerOfCard(cardItem);
  auto officer = row ? newOfficer(row->id) : std::nullopt;
  const auto* item = config<DaoJbiaoCfg>().find(cardItem);
  return officer && item ? atQuality(*officer, item->color) : officer;
}

void lookAt(const OfficerView& officer) {
  open(NewCommanderRecruitMod{.isShareType = 1, .shared = officer.info});
}

NodeRef talentBars(const OfficerView& officer, std::size_t columns, std::size_t most) {
  auto talents = propertiesOf(officer);
  std::erase_if(talents, [](auto& talent) { return !talent.isOwn; });
  std::int64_t strongest = 0;
  // Taken over all his own talents, before the number of bars is limited, so a bar can stay short
  // of full when the strongest talent isn't among the first ones. Against a strongest of 300, a
  // talent of 150 fills half its bar.
  for (const auto& talent : talents) strongest = std::max(strongest, talent.base);
  Nodes bars;
  for (const auto& talent : talents) {
    if (bars.size() < most)
      bars.push_back(namedBar(talent.propId, talent.base, strongest, grouped(talent.base)));
  }
  return inColumns(std::move(bars), columns);
}

NodeRef capacityBadges(const OfficerView& officer, float side) {
  Nodes badges;
  for (std::int32_t quality = 2; quality <= GENERAL_MAX_QUALITY; ++quality) {
    // Each badge works out the capacity anew for a copy of the officer in that quality. The text
    // shrinks with the badge but not below 14: a side of 78 gives about 22, a side of 40 gives 14
    // instead of 11.
    const auto units = "+" + grouped(capacityOf(atQuality(officer, quality)));
    badges.push_back(
        column({.gap = 2}, {look::item(quality, "meeple-army", {}, side),
                            make<Label>(units, look::outlinedText(std::max(14.f, side * 0.28f)))}));
  }
  return row({.gap = side * 0.22f}, std::move(badges));
}

// The stage stays empty until show() is called. The room has a fixed height, so that the window
// doesn't change its size with the chosen tab.
OfficerShow::OfficerShow(float width)
    : Box(Flow::Column, {.gap = 6, .across = Align::Fill, .width = width}, {}),
      _width(width),
      _stage(stack({})),
      _room(stack({.height = 170}, {})),
      _tabs(look::tabs(
          {getLang("commanderList_1069"), getLang("activity_1454"), getLang("activity_1455")},
          [this](int) { showTab(); }, {.height = 44})) {
  auto below = look::panel({.padding = 12, .across = Align::Fill}, {_room},
                           look::picture::PanelKind::Brackets);
  add(row({_stage}));
  add(column({.across = Align::Fill}, {_tabs, below}));
}

void OfficerShow::show(const OfferedOfficer& offered) {
  _officer = officerOn(offered.card);
  _story = offered.story;
  _stage->removeChildren();
  if (!_officer) return;
  constexpr float height = 410, textWidth = 170;
  const auto quality = _officer->info.qual;
  auto bust = make<Sprite>(look::officerBust(_officer->cfg->touxiang, height * 0.86f));
  bust->setName("officerPreview");
  // The tap holds its own copy of the officer, because _officer is replaced by the next show().
  onTap(*bust, [officer = *_officer] { lookAt(officer); },
        {.limit = 20, .look = TapStyle::Look::Bright});
  auto titleStyle = look::outlinedText(22, look::palette::brass3);
  auto styleStyle = look::outlinedText(16);
  titleStyle.width = styleStyle.width = textWidth;
  auto texts = column(
      {.gap = 8, .padding = 14, .along = Align::Start, .across = Align::Start},
      {richText(offered.title, titleStyle), richText(offered.style, styleStyle), offered.link});
  auto name = column({.padding = {0, 0, 0, 10}, .along = Align::End},
                     {look::honour(getLang(_officer->cfg->name), quality)});
  _stage->add(showcase(quality, {_width, height}, column({.along = Align::End}, {bust}),
                       {texts, name, row({.along = Align::End}, {skillColumn(*_officer)})}));
  // Index 0 means that no tab has been chosen yet, as tabs count from 1. Choosing the first one
  // reaches showTab() through the callback of the tabs; otherwise the index stays and the room
  // must be filled here.
  if (_tabs->getSelectedIndex() == 0) return _tabs->setSelectedIndex(1);
  showTab();
}

void OfficerShow::showTab() {
  // The values follow the order of the labels given to the tabs in the constructor; a new tab must
  // be added in both places.
  enum : int { Talents = 1, Units, Story };
  _room->removeChildren();
  if (!_officer) return;
  const float room = _width - 40;
  switch (_tabs->getSelectedIndex()) {
    case Talents:
      return _room->add(column({.across = Align::Fill, .width = room}, {talentBars(*_officer, 3)}));
    case Units:
      return _room->add(capacityBadges(*_officer, 78));
    case Story: {
      auto style = look::quietText(18, COLOR_1);
      style.width = room;
      // The story scrolls beyond 150, which fits into the room's height of 170.
      style.lineGap = 5;
      return _room->add(scrollBeyond(150, richText(_story, style)));
    }
    default:
      break;
  }
}

}  // namespace kite::activity
