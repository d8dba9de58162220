/*
 * Two dialogs and their registration. NoticeModule keeps no copy of the notices: a refresh
 * rebuilds its list from NoticeManager, and what it remembers is the name of the unfolded notice,
 * so a tap changes that name and refreshes. OffLineModule builds its content in initUI from what
 * MainManager holds about the absence, and has the report cleared there when it unloads. The two
 * meet in closeClick, which can open the notices once the report is gone.
 */
#include "kite/event/build/build.h"
#include "kite/event/main/main.h"
#include "kite/event/main/notices.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/main/link_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/main/notice_manager.h"
#include "kite/module/build_module/build_details.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/bag/item.h"

// The server's notices, and the report of what happened while the player was away.
namespace kite {
namespace {

using namespace engine;

NoticeManager& notices() { return the<NoticeManager>(); }

// A list of titles, one of which is unfolded.
class NoticeModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("notice_title"));
    return scrollBeyond(720, _list);
  }
  void registerAll() override { refreshOn<NoticeInfoRsp, NoticeInfoNotify>(); }
  // The first unread notice starts unfolded, or none if all are read. It is picked from the
  // notices already held, before the new ones are asked for. A refresh keeps the choice, because
  // doRefresh compares names and not positions.
  void doLoad() override {
    const auto& all = notices().getNoticeInfo();
    const auto unread = std::ranges::find_if(
        all, [](auto& notice) { return !notices().isNoticeRead(notice.name); });
    _unfolded = unread == all.end() ? "" : unread->name;
    DialogModule::doLoad();
    notices().reqNoticeInfo();
  }
  void doRefresh() override {
    _list->removeChildren();
    for (const auto& notice : notices().getNoticeInfo()) {
      // Marking comes before heading(), which asks isNoticeRead for its dot. The other way round,
      // the notice just unfolded would keep its dot until the next refresh.
      if (notice.name == _unfolded) notices().setNoticeRead(notice.name, notice.id);
      _list->add(heading(notice));
      if (notice.name == _unfolded) _list->add(body(notice));
    }
    if (notices().getNoticeInfo().empty()) _list->add(note(getLang("notice_none")));
    // The badge of the main entry counts new notices, and this refresh may just have marked one as
    // read, so the main screen is told to look again.
    dispatchEvent(EventName::MAIN_SCREEN_CHANGE{});
  }

  NodeRef heading(const NoticeInfo& notice) {
    auto arrow = brassIcon("play-button", 24);
    arrow->setRotation(notice.name == _unfolded ? 90 : 0);
    auto line =
        look::listRow({withDot(brassIcon("newspaper", 40), !notices().isNoticeRead(notice.name)),
                       grow(make<Label>(getLang(notice.title), look::bodyText(22))), arrow},
                      look::picture::RowKind::Normal, 72);
    // The name is copied because the tap comes long after the loop that built the row, when the
    // notices may have been replaced. With "a" unfolded, a tap on "b" folds "a" and opens "b"; a
    // second tap on "b" folds it again. The name has to change before refresh(), since doRefresh
    // reads it.
    onTap(*line, [this, name = notice.name] {
      _unfolded = _unfolded == name ? "" : name;
      refresh();
    });
    return line;
  }
  // A link of 0 means that the notice leads nowhere, and then there is no button. Otherwise this
  // window closes first, so that it doesn't stand in front of the place the link leads to.
  NodeRef body(const NoticeInfo& notice) {
    const auto follow = [this, link = notice.link] {
      close();
      dispatchEvent(EventName::guide_goto_link_event{link});
    };
    return look::inset(
        {.gap = 12, .padding = 16, .across = Align::Fill},
        {richText(getLang(notice.content), look::quietText(look::type::body, look::palette::ice)),
         notice.link != 0 ? row({look::button(getLang("kit_go"), follow,
                                              {.kind = look::ButtonKind::Blue, .width = 160})})
                          : nullptr});
  }

  const BoxRef _list =
      column({.gap = 8, .padding = 16, .along = Align::Start, .across = Align::Fill}, {});
  std::string _unfolded;
};

// Makes the pairs of a report fit for rewards(). The id is narrowed to 32 bits, so the keys of the
// list have to be item ids that fit.
std::vector<ItemCount> itemsOf(const std::vector<KeyInt64>& list) {
  std::vector<ItemCount> items;
  for (const auto& [id, count] : list) items.push_back({std::int32_t(id), count});
  return items;
}

class OffLineModule final : public DialogModule {
  static constexpr float tallestBar = 200;

  NodeRef initUI() override {
    setTitle(getLang("offline_title"));
    const auto& main = the<MainManager>();
    Nodes bars;
    // bar() reads the front of the resource list, so with an empty list no bar is made at all.
    // Bars count from 1: 1 to 5 are the resources that start at ITEM_GEM, 6 is the mines.
    for (int index = 1; index <= 6 && !main.getOLineResList().empty(); ++index)
      bars.push_back(grow(bar(index)));
    Nodes parts{look::sectionHead(getLang("offline_gained")),
                look::inset({.padding = 12, .across = Align::Fill},
                            {row({.across = Align::End}, std::move(bars))})};
    if (isAnyFull()) parts.push_back(fullHint());
    // This part appears only if there is a report. Lost resources and lost units go into one list,
    // so the note about no losses stands there only when both are empty.
    if (const auto report = main.getOLReportInfo()) {
      std::string names;
      for (const auto& name : report->enemys) addToList(names, name);
      auto lost = itemsOf(report->resLostList);
      for (const auto& units : itemsOf(report->wpLostList)) lost.push_back(units);
      parts.insert(parts.end(), {look::sectionHead(getLang("offline_attacked")),
                                 make<Label>(names, look::bodyText()),
                                 lost.empty() ? note(getLang("offline_no_losses"))
                                              : scrollBeyond(170, rewards(lost, {.side = 76}))});
    }
    parts.push_back(dialogButton("common_sure", [this] { closeClick(); }));
    return sheet(std::move(parts));
  }
  // Zero gain alone doesn't make a resource full: hasIdleMines must hold for it as well. The test
  // of the index comes first, because bar 6 has no resource behind it. The caller has to make sure
  // that the resource list isn't empty, since front() needs an element.
  static bool isFull(int index) {
    const auto& gains = the<MainManager>().getOLineResList();
    return index <= 5 && gains.front()[std::size_t(index - 1)] == 0 &&
           hasIdleMines(GameDef::ITEM_GEM + index - 1);
  }
  // Checks for an empty list before isFull gets to call front() on it.
  static bool isAnyFull() {
    const auto indices = {1, 2, 3, 4, 5};
    return !the<MainManager>().getOLineResList().empty() && std::ranges::any_of(indices, isFull);
  }
  NodeRef fullHint() {
    const auto storage = storageToUpgrade();
    // Goes through close() and not closeClick(), which could put the notices in front of the
    // building window. The storage is looked up once, so the text and the button speak of the same
    // building.
    const auto leave = [this, storage] {
      close();
      open(BuildMod{storage});
    };
    return row(
        {.gap = 12},
        {grow(make<Label>(getLang("offline_full_hint", the<BuildManager>().getBuildName(storage)),
                          look::quietText())),
         look::button(getLang("kit_go"), leave, {.kind = look::ButtonKind::Blue, .width = 110})});
  }
  static NodeRef bar(int index) {
    const auto& main = the<MainManager>();
    const bool isResource = index <= 5;
    // The five resource ids have to be consecutive: index 1 gives ITEM_GEM, index 3 gives ITEM_GEM
    // + 2. For index 6 the sum is no resource, which is why item is used only where isResource
    // holds.
    const auto item = GameDef::ITEM_GEM + index - 1;
    const auto gained = main.getOLineResList().front()[std::size_t(index - 1)];
    // Even a gain of nothing leaves a visible stump: a height of 0 becomes 3, 120 stays, and 350
    // is cut to 200.
    const float height = std::clamp(float(main.getOffLineHeight(index)), 3.f, tallestBar);
    const auto color = isResource ? resourceColor(item).value_or(COLOR_5) : COLOR_5;
    return column(
        {.gap = 6},
        {make<Label>(isFull(index) ? getLang("offline_full") : formatNumber(double(gained)),
                     look::bodyText(18)),
         make<Fill>(Size{40, height}, color),
         isResource ? NodeRef(itemIcon({item, 0}, 60)) : look::item(1, "mine-truck", {}, 60),
         make<Label>(isResource ? itemThing(item).name : getLang("offline_mines"),
                     look::quietText(16))});
  }
  void onBackKey() override { closeClick(); }
  // The confirm button and the back key both end here. Unread notices open after the report, but
  // not while a sign-in is due.
  void closeClick() override {
    close();
    if (notices().getTotalNew() > 0 && !the<Greetings>().isSignInDue())
      notices().openNoticeModule();
  }
  // Clearing belongs here and not in closeClick, because the button of the hint about full storage
  // leaves without passing through closeClick.
  void doUnLoad(Reopen reopen) override {
    // A lost connection closes it as well, and then it comes again.
    if (the<Net>().isConnected()) the<MainManager>().clearOlReportInfo();
    DialogModule::doUnLoad(reopen);
  }
};

const ModuleRow<NoticeModule, NoticeMod> notice;
const MainEntry<NoticeMod> entry{
    {.name = "notice_title", .icon = "newspaper", .order = 95, .badge = [] {
       return notices().getTotalNew();
     }}};
const ModuleRow<OffLineModule, OffLineMod> offline;

}  // namespace
}  // namespace kite
