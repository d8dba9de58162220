/*
 * Lets the player browse titles by group, with a preview of the chosen title above the groups and
 * its description and conditions below. Two numbers drive the page, _openStyle and _selected: taps
 * change them, and doRefresh rebuilds the changing parts from them and from TitleManager. Opening
 * a group selects its first title, and selecting a title requests its detail, so the page is drawn
 * once at once and again when the detail arrives. The boxes live as long as the page, and only
 * their contents are replaced.
 */
#include "engine/list.h"
#include "kite/event/role/settings.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/honors.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_prosperity.h"
#include "kite/manager/commander/title_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/commander_module/honors/pages.h"
#include "kite/module/commander_module/profile.h"
#include "kite/module/phone_height.h"
#include "kite/module/showcase.h"
#include "kite/rule/role/looks.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

constexpr float rowHeight = 60, longestList = 300;
constexpr int pendantTab = 2;

// Never more than 400, whatever grownHeight returns. preview() and the _preview box both take
// their height from here, so they have to keep using the same function.
float previewHeight() { return std::min(grownHeight(220), 400.f); }

TitleManager& titles() { return the<TitleManager>(); }

NodeRef preview(const ChengHaoCfg& title) {
  Looks looks = looksOf(role());
  // The worn title is taken off these looks because below() puts the icon of the chosen title over
  // the figure; otherwise two titles could appear on one head.
  looks.title = 0;
  const auto below = [&](NodeRef thing) {
    return column({.gap = 6}, {titleIcon(title.id, TitleSize::Full, 34), std::move(thing)});
  };
  // Only a title with world_show 1 is shown over the base as well. For the others the row gets a
  // null part beside the head.
  auto base = title.world_show == 1
                  ? below(baseFigure(CommanderProsperity::getProsperityLevel(), 130))
                  : nullptr;
  return showcase(title.pinzhi, {640, previewHeight()}, stack({}),
                  {row({.gap = 70}, {below(playerHead(looks, 130)), base}),
                   column({.padding = {14, 8}, .along = Align::Start, .across = Align::Start},
                          {make<Label>(getLang("title_5"), look::outlinedText(16))})});
}

// Builds one line for each condition in one of two ways. With jindu 1 a line compares a counted
// value with its target, and needs the detail that select() requests; until that is there, no
// lines come out. Otherwise all lines share one state, whether the title is owned.
Nodes conditions(const ChengHaoCfg& title) {
  const auto* detail = titles().getChengHaoDetail(title.id);
  const bool isOwned = titles().isGetIdList(title.id);
  Nodes lines;
  // Runs to the end of the shorter list, since both are read at the same index.
  for (std::size_t at = 0; at < title.condition.size() && at < title.desc.size(); ++at) {
    if (title.jindu != 1) {
      const bool isLast = at + 1 == title.condition.size();
      lines.push_back(
          condition(getLang(title.desc[at]) +
                        (isLast ? " " + getLang(isOwned ? "title_10" : "title_11") : ""),
                    isOwned));
    } else if (detail) {
      // The detail may have fewer entries than the title has conditions; a missing one counts as
      // 0. With a target of 10, a value of 7 gives a cross and 10 gives a tick.
      const auto value = at < detail->size() ? (*detail)[at].value : 0;
      lines.push_back(
          condition(getLang(title.desc[at], value), value >= title.condition[at].target));
    }
  }
  return lines;
}

// All titles in an accordion of their groups, between a preview and the details of the chosen one.
class TitlePanel final : public BasePage {
 public:
  // Zero stands for no open group and no chosen title. Resetting both makes the next
  // ChengHaoInfoRsp open group 1, even if the page was used before.
  void load() override {
    _openStyle = _selected = 0;
    BasePage::load();
    titles().reqChengHaoInfoReq();
  }

 private:
  // The head is refilled on each refresh, the room is shown or hidden, and the list inside the
  // room creates its rows through titleRow.
  struct Group {
    BoxRef head, room;
    Ref<List<std::int32_t>> list;
  };

  void registerAll() override {
    // Only the first answer opens a group. Later ones find _openStyle set and just refresh, so the
    // player's choice stays.
    addEvent<ChengHaoInfoRsp>([this] { _openStyle == 0 ? openStyle(1) : refresh(); });
    refreshOn<ChengHaoDetailRsp, ChengHaoJdSetRsp>();
  }

  NodeRef initUI() override {
    auto accordion = column({.gap = 4, .padding = {14, 8}, .across = Align::Fill}, {});
    for (const auto style : TitleManager::getTitleStyles()) {
      auto& [head, room, list] = _groups[style];
      const auto count = titles().getTitleArrByType(style).size();
      list = make<List<std::int32_t>>(ListStyle{.gap = 4, .padding = {12, 2}},
                                      [this](std::int32_t id) { return titleRow(id); });
      // Each title adds 60 up to a limit of 300: three titles give 180, while five or more give
      // 300 and the list moves within that.
      room =
          column({.across = Align::Fill, .height = std::min(rowHeight * float(count), longestList)},
                 {grow(list)});
      head = column({.across = Align::Fill}, {});
      // The tap belongs to the head box and not to the button in it, because doRefresh throws that
      // button away and makes a new one.
      onTap(*head, [this, style] { openStyle(style); });
      accordion->add(head);
      accordion->add(room);
    }
    return grow(column({.padding = {0, 3, 0, 0}, .across = Align::Fill},
                       {_preview, accordion, grow(make<Scroll>(_details)),
                        look::bottomBar({wideButton(
                                             "title_1", [] { open(InstallPhotoMod{pendantTab}); },
                                             look::ButtonKind::Blue),
                                         _onMap})}));
  }

  void doRefresh() override {
    for (auto& [style, group] : _groups) {
      group.head->removeChildren();
      group.head->add(styleButton(style));
      // One group at most is visible, and only that one has its list filled; the others keep what
      // they last showed until they are opened.
      group.room->setVisible(style == _openStyle);
      if (style == _openStyle) group.list->show(titles().getTitleIdArrByType(style));
    }
    _preview->removeChildren();
    _details->removeChildren();
    const auto* title = config<ChengHaoCfg>().find(_selected);
    _onMap->setText(getLang(title && titles().isWearChengHao(_selected) ? "title_6" : "title_2"));
    // The button has its normal look only for an owned title with world_show 1. Having no title
    // chosen counts as gray too.
    _onMap->setGrayLook(!title || title->world_show != 1 || !titles().isGetIdList(_selected));
    // The preview and the details were emptied above, so without a title they stay blank.
    if (!title) return;
    _preview->add(preview(*title));
    Nodes parts{look::sectionHead(getLang("title_3")), richText(getLang(title->desc_title)),
                look::sectionHead(getLang("title_4")), richText(getLang(title->desc_get))};
    std::ranges::move(conditions(*title), std::back_inserter(parts));
    _details->add(column({.gap = 6, .padding = {14, 4}, .across = Align::Fill}, std::move(parts)));
  }

  NodeRef styleButton(std::int32_t style) const {
    const auto& rows = titles().getTitleArrByType(style);
    auto arrow = brassIcon("play-button", 22);
    arrow->setRotation(style == _openStyle ? 90 : 0);
    auto dot = make<look::Badge>();
    dot->setDot(titles().isHaveNewChengHao(style));
    // The name of a group is taken from its first title, so a group without titles gets an empty
    // name.
    const auto text = getLang("title_group", rows.empty() ? "" : getLang(rows.front()->style_name),
                              titles().getTitleHasCount(style), rows.size());
    return look::pill({richText(text, look::bodyText(20, COLOR_5)), dot, space(), arrow}, 44);
  }

  NodeRef titleRow(std::int32_t id) {
    auto icon = titleIcon(id, TitleSize::Full, 36);
    // The icon can be null, and setGray needs a node to work on.
    if (icon) setGray(*icon, !titles().isGetIdList(id));
    auto mark = make<look::Badge>();
    mark->setText(titles().isNewChengHaoId(id) ? getLang("kit_new") : "");
    // Worn is tested before owned, so a title that is both reads as in use.
    const auto* state = titles().isWearChengHao(id) ? "fashion_inUse"
                        : titles().isGetIdList(id)  ? "title_owned"
                                                    : "fashion_locked";
    // A row is 56 high, and with the list's gap of 4 it takes up 60, the measure by which initUI
    // sizes the room. Change rowHeight, this 4 and the gap together.
    auto line = look::listRow(
        {icon, mark, space(),
         richText(getLang(state),
                  look::bodyText(17, titles().isGetIdList(id) ? COLOR_2 : COLOR_7))},
        id == _selected ? look::picture::RowKind::New : look::picture::RowKind::Normal,
        rowHeight - 4);
    onTap(*line, [this, id] { select(id); });
    return line;
  }

  // Does nothing for an empty group, or for the one that is already open: a second tap neither
  // closes it nor moves the selection. The test for empty comes first, so that _openStyle keeps
  // its value in that case.
  void openStyle(std::int32_t style) {
    const auto ids = titles().getTitleIdArrByType(style);
    if (ids.empty() || std::exchange(_openStyle, style) == style) return;
    if (_groups.contains(style)) _groups[style].list->show(ids, Rows::From::Top);
    select(ids.front());
  }

  // The new mark is removed before the refresh, so that the row and the dot of its group are drawn
  // without it.
  void select(std::int32_t id) {
    _selected = id;
    titles().removeNewIdListById(id);
    titles().reqChengHaoDetailReq(id);
    refresh();
  }

  // Sends 0 to take the title off and its id to put it on: with title 12 chosen, 0 if it is worn
  // and 12 if not.
  void toggleOnMap() const {
    if (_selected != 0)
      titles().reqChengHaoJdSetReq(titles().isWearChengHao(_selected) ? 0 : _selected);
  }

  std::int32_t _openStyle = 0, _selected = 0;
  std::map<std::int32_t, Group> _groups;
  const BoxRef _preview = stack({.height = previewHeight()}, {}),
               _details = column({.across = Align::Fill}, {});
  const Ref<look::Button> _onMap = wideButton("title_2", [this] { toggleOnMap(); });
};

}  // namespace

std::unique_ptr<BasePage> titlePage() { return std::make_unique<TitlePanel>(); }

}  // namespace kite
