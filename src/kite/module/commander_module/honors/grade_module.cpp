/*
 * Shows military ranks with their conditions, gains and rewards in two windows. GradeModule lists
 * the ranks beside the details of a selected one, and ExploitModule turns through them page by
 * page. Both draw on the same helpers, which compare a rank with the player's current rank, merit
 * and level when they are called, so a change of the player's attributes has to rebuild the parts.
 * GradeModule keeps a rank id, while ExploitModule keeps an index that is one lower.
 */
#include "engine/list.h"
#include "kite/event/commander/honors.h"
#include "kite/event/service/rank.h"
#include "kite/event/service/task.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/text/typed_text.h"
#include "kite/kit/things.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/base_window.h"
#include "kite/module/dialog_module.h"
#include "kite/module/pager.h"
#include "kite/module/showcase.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"
#include "sdk/sdk_manager.h"

// Military ranks: what each requires and what it gives.
namespace kite {
namespace {

using namespace engine;

// Whole-number division puts three ranks in a quality, except at the start: ids 1 and 2 give 1,
// ids 3 to 5 give 2, and id 6 gives 3.
int qualityOf(const JunXianCfg& rank) { return 1 + rank.id / 3; }

NodeRef rankIcon(const JunXianCfg& rank, float side) {
  auto icon = look::item(qualityOf(rank), rank.tubiao, {}, side);
  // Ranks above the player's own are grey; the current one and those below it keep their colours.
  setGray(*icon, rank.id > role().junXian);
  return icon;
}

NodeRef rankStage(const JunXianCfg& rank, Size size) {
  // A rank not yet held is staged with quality 1 whatever its own, and its real quality shows once
  // it is reached.
  const bool isHeld = rank.id <= role().junXian;
  return showcase(isHeld ? qualityOf(rank) : 1, size, stack({}),
                  {column({.padding = {0, 0, 0, 60}}, {rankIcon(rank, 124)}),
                   column({.padding = {0, 0, 0, 8}, .along = Align::End},
                          {look::honour(getLang(rank.name), isHeld ? 0 : 1)}),
                   column({.padding = 10, .along = Align::Start, .across = Align::End},
                          {make<Label>(getLang(isHeld ? "research_9" : "commander_10078"),
                                       look::outlinedText(17, isHeld ? COLOR_2 : COLOR_6))})});
}

Nodes meritLines() {
  return {attributeLine(getLang("commander_10012"), formatNumber(double(role().junGongNow)), {}, {},
                        "medal"),
          attributeLine(getLang("commander_10091"), formatNumber(double(role().junGong)), {}, {},
                        "medal")};
}

Nodes conditions(const JunXianCfg& rank) {
  // A renshu of 0 means that the rank has no limit on places.
  const auto places =
      rank.renshu == 0 ? getLang("common_none") : getLang("grade_topPlayers", rank.renshu);
  // Merit is judged by junGong and not by junGongNow, the other figure in meritLines(). The line
  // about places is plain text without a check, because nothing here compares the player's
  // standing with it.
  return {condition(getLang("commander_10018", formatNumber(double(rank.jungong))),
                    role().junGong >= rank.jungong),
          condition(getLang("commander_10195", rank.xuqiulvl),
                    the<RoleManager>().getLevel() >= rank.xuqiulvl),
          look::pill({brassIcon("podium", 20),
                      grow(richText(getLang("commander_10196", places), look::bodyText(17)))},
                     36)};
}

Nodes gains(const JunXianCfg& rank) {
  const std::pair<std::string, const char*> values[] = {
      {grouped(rank.daibing), "minions"},
      {propertyValueText(2, rank.gongji), "crossed-swords"},
      {propertyValueText(2, rank.hp), "shield"},
      {grouped(rank.shengwang), "laurels"},
      {grouped(rank.haidaocishu), "pirate-skull"}};
  // Captions and values are matched by position, so the order of the text and of the array must
  // change together. The shorter of the two sets the number of lines: with four captions the fifth
  // value is left out.
  const auto captions = getStringSplit(getLang("commander_10011"), "|");
  Nodes lines;
  for (std::size_t at = 0; at < std::size(values) && at < captions.size(); ++at)
    lines.push_back(attributeLine(captions[at], "+" + values[at].first, {}, {}, values[at].second));
  return lines;
}

NodeRef lines(Nodes all) { return column({.gap = 4, .across = Align::Fill}, std::move(all)); }

NodeRef rankingButton(float width = 220) {
  if (the<sdk::SDKManager>().isIosReviewServer()) return nullptr;
  return wideButton(
      "rank_title", [] { open(RankMod{GameDef::RANK_JUNGONG}); }, look::ButtonKind::Blue, width);
}

// All ranks in a list, beside the details of the chosen one.
class GradeModule final : public BaseWindow {
  void registerAll() override { refreshOn<PlayerAttrNotify>(); }

  NodeRef initUI() override {
    setTitle(getLang("commander_10008"));
    auto both =
        row({.across = Align::Fill}, {column({.across = Align::Fill, .width = 236}, {grow(_list)}),
                                      grow(make<Scroll>(_details))});
    return grow(
        column({.across = Align::Fill},
               {grow(both),
                look::bottomBar({helpButton("GradeModule:onClickTips", "militaryranktips"),
                                 grow(richText(getLang("commander_10013"), look::quietText(16))),
                                 rankingButton()})}));
  }

  void doLoad() override {
    // A player without a rank starts at rank 1. This is set before the base class loads, so that
    // the first drawing already has the right selection.
    _selected = std::int32_t(std::max<std::int64_t>(1, role().junXian));
    BaseWindow::doLoad();
    // The list has its size only after the first layout.
    _list->run(sequence({wait(0.01), call([this] {
                           // List positions count from 0 and rank ids from 1. For rank 10 the list
                           // scrolls to position 6, which is rank 7, leaving three ranks in view
                           // above the selected one. The first four ranks stay at the top.
                           _list->scrollTo({0, _list->top(std::max(0, _selected - 4))});
                         })}));
  }

  void doRefresh() override {
    std::vector<JunXianCfg> ranks;
    for (const auto& rank : config<JunXianCfg>()) ranks.push_back(rank);
    _list->show(std::move(ranks));
    // The details are cleared before the lookup, so a selection without a row leaves them empty
    // and does not keep those of the previous rank.
    _details->removeChildren();
    if (const auto* rank = config<JunXianCfg>().find(_selected))
      _details->add(column(
          {.gap = 12, .padding = {0, 14, 14, 14}, .across = Align::Fill},
          {rankStage(*rank, {390, 290}), lines(meritLines()),
           look::sectionHead(getLang("commander_10104")), lines(conditions(*rank)),
           look::sectionHead(getLang("commander_10105")), lines(gains(*rank)),
           look::sectionHead(getLang("commander_10015")), rewards(rank->jiangli, {.side = 72})}));
  }

  NodeRef rankRow(const JunXianCfg& rank) {
    auto name = richText(getLang(rank.name),
                         look::bodyText(17, rank.id > role().junXian ? COLOR_7 : COLOR_5));
    auto line = look::listRow(
        {rankIcon(rank, 56), grow(name)},
        rank.id == _selected ? look::picture::RowKind::New : look::picture::RowKind::Normal, 76);
    // Tapping the selected rank again does nothing. Another one needs a full refresh, because the
    // highlight moves in the list as well as the details changing.
    onTap(*line, [this, id = rank.id] {
      if (std::exchange(_selected, id) != id) refresh();
    });
    return line;
  }

  std::int32_t _selected = 1;
  const Ref<List<JunXianCfg>> _list =
      make<List<JunXianCfg>>(ListStyle{.gap = 6, .padding = {14, 14, 10, 14}},
                             [this](const JunXianCfg& rank) { return rankRow(rank); });
  const BoxRef _details = column({.across = Align::Fill}, {});
};

// The player's merit, and one rank at a time.
class ExploitModule final : public DialogModule {
 public:
  ExploitModule() { setTitle(getLang("commander_10014")); }

 private:
  static constexpr Size stage{576, 240};

  void registerAll() override {
    // Rebuilds the details for the page in view, so a change of merit or level does not turn the
    // pager back to another rank.
    on<PlayerAttrNotify>([this] { showRank(_shown); });
  }

  void outsideClick() override { close(); }

  NodeRef initUI() override {
    // This window closes before the full list opens, so the two do not lie on top of each other.
    // The way to the chests leaves it open.
    const auto toAllRanks = [this] {
      close();
      open(GradeMod{});
    };
    const auto toChests = [] { open(MilitaryExploitMod{}); };
    return sheet(
        {row({_pager}), _details, note(getLang("commander_10013")),
         row({.gap = 12},
             {rankingButton(180), wideButton("grade_chests", toChests, look::ButtonKind::Blue, 180),
              wideButton("grade_allRanks", toAllRanks, look::ButtonKind::Yellow, 180)})});
  }

  void doLoad() override {
    // Pages count from 0, so a player of rank 5 starts at page 4.
    _shown = int(role().junXian) - 1;
    DialogModule::doLoad();
  }
  // The details are not filled here. That happens when the pager reports its page through the
  // callback to showRank().
  void doRefresh() override { _pager->show(RoleManager::getMaxGradeLv(), _shown); }

  static NodeRef page(int index) {
    const auto* rank = config<JunXianCfg>().find(index + 1);
    // An index without a rank gives an empty page of the pager.
    return stack({rank ? rankStage(*rank, stage) : nullptr});
  }

  void showRank(int index) {
    // Remembered first, so that later attribute changes and refreshes return to the page the
    // player has turned to.
    _shown = index;
    _details->removeChildren();
    if (const auto* rank = config<JunXianCfg>().find(index + 1))
      for (auto& part :
           Nodes{inColumns(meritLines(), 2), look::sectionHead(getLang("commander_10104")),
                 lines(conditions(*rank)), look::sectionHead(getLang("commander_10105")),
                 inColumns(gains(*rank), 2)})
        _details->add(part);
  }

  int _shown = 0;
  const BoxRef _details = column({.gap = 10, .across = Align::Fill}, {});
  // Declared last, because its callback writes to _shown and _details, which must exist by then.
  const Ref<Pager> _pager = make<Pager>(stage, page, [this](int index) { showRank(index); });
};

const ModuleRow<GradeModule, GradeMod> allRanks{{.number = 714}};
const ModuleRow<ExploitModule, ExploitMod> oneRank;

}  // namespace
}  // namespace kite
