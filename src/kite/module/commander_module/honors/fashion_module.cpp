/*
 * Builds the window in which the player buys and wears uniforms, name frames and chat bubbles.
 * Choosing a tab requests its data, the manager keeps what comes back, and the listed messages
 * redraw the rows from there. Uniforms go by remaining time, while frames and bubbles share
 * boxRow() and go by the state in their owned entry. The buttons just send requests; a row changes
 * when the server's message has come in. BoxPage also reports new frames and bubbles as seen.
 */
#include "kite/event/commander/honors.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/honors.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/fashion_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/commander_module/profile.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/looks.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// The commander's looks: uniforms, name frames and chat bubbles.
namespace kite {
namespace {

using namespace engine;

// Shared by the buttons and the texts that stand in for them, so that the rows keep the same
// columns whatever their state.
constexpr float buttonWidth = 140;

FashionManager& fashion() { return the<FashionManager>(); }

NodeRef stateText(const char* key, Color color) {
  return stack({.width = buttonWidth}, {richText(getLang(key), look::bodyText(19, color))});
}

NodeRef useButton(bool isInUse, std::function<void()> use) {
  // The look being worn gets a text in place of a button, so it cannot be chosen again.
  if (isInUse) return stateText("fashion_inUse", COLOR_2);
  return wideButton("fashion_use", std::move(use), look::ButtonKind::Yellow, buttonWidth);
}

NodeRef buyButton(const FashionPropCfg& uniform) {
  // The question holds its own copy of the id and the finished text, because it is shown and
  // answered after the row has been built.
  const Alert question{
      .name = "FashionModule:buy",
      .text =
          getLang("fashion_askBuy", getLang(uniform.name),
                  grouped(uniform.cost.count) + " " + nameInText(uniform.cost.id), uniform.time),
      .yes = [id = uniform.id] { fashion().reqFashionExchange(id); }};
  auto buy = wideButton(
      "equip_buy",
      [question, price = needsOf({uniform.cost})] { payFor(price, [&] { ask(question); }); },
      look::ButtonKind::Yellow, buttonWidth);
  setPrice(*buy, uniform.cost);
  return buy;
}

NodeRef uniformRow(const FashionPropCfg& uniform) {
  // The sign of left decides the row. Below 0 the uniform is not owned and shows its days and
  // price; above 0 it is owned and counts down; at 0 it is usable with no time shown. The standard
  // uniform, id 0, is set to 0 without asking the manager.
  const double left = uniform.id == 0 ? 0 : fashion().getFashionRemainTime(uniform.id);
  NodeRef time;
  if (left < 0) time = richText(getLang("fashion_days", uniform.time), look::quietText(16));
  if (left > 0)
    time = countdownTo(getServerTime() + left,
                       [](double seconds) { return getLang("fashion_left", formatTime(seconds)); });
  auto words = column(
      {.gap = 8, .across = Align::Start},
      {richText(getLang(uniform.name), look::bodyText(22, getQualityColor3b(uniform.pinzhi))),
       uniform.id == 0 ? richText(getLang("fashion_standard_text"))
                       : richText(propertyText(uniform.property), look::bodyText(17, COLOR_2)),
       time});
  return look::listRow({showcase(uniform.pinzhi, {180, 190},
                                 column({.along = Align::End}, {commanderFigure(176, uniform.id)})),
                        grow(words),
                        left < 0 ? buyButton(uniform)
                                 : useButton(
                                       fashion().getCurFashionId() == uniform.id,
                                       [id = uniform.id] { fashion().reqFashionUse(id); })},
                       look::picture::RowKind::Normal, 210);
}

NodeRef uniforms() {
  // The standard uniform gets a row made here with nothing but a name. Its id is left at the
  // default, which uniformRow() takes as 0 to choose the standard text and a use button without a
  // price.
  Nodes rows{row({.height = 40}, {balance({GameDef::ITEM_GOLD, GameDef::ITEM_GEM})}),
             uniformRow({.name = "fashion_standard"})};
  for (const auto& uniform : config<FashionPropCfg>()) rows.push_back(uniformRow(uniform));
  return section(std::move(rows));
}

// A name frame or chat bubble on the player's own example, and how it is earned.
NodeRef boxRow(const auto& box, const FashionManager::Boxes& boxes, NodeRef sample,
               std::function<void()> use) {
  // A box without an owned entry is locked. For an owned one, amount holds a state and not a
  // number of pieces: New adds the badge, and InUse replaces the button.
  const auto owned = std::ranges::find(boxes.owned, box.id, &ChatBox::id);
  // The entry may be read only when this is true, so each later use of owned is guarded by it.
  const bool isOwned = owned != boxes.owned.end();
  auto mark = make<look::Badge>();
  mark->setText(isOwned && owned->amount == ChatBox::New ? getLang("kit_new") : "");
  auto words = column(
      {.gap = 10, .across = Align::Start},
      {row({.gap = 8},
           {richText(getLang(box.name), look::bodyText(look::type::rowTitle, COLOR_5)), mark}),
       std::move(sample), richText(getLang(box.desc_get), look::quietText(16))});
  return look::listRow({playerHead(looksOf(role()), 96), grow(words),
                        isOwned ? useButton(owned->amount == ChatBox::InUse, std::move(use))
                                : stateText("fashion_locked", COLOR_7)},
                       look::picture::RowKind::Normal, 164);
}

NodeRef nameFrames() {
  Nodes rows;
  for (const auto& frame : config<MingZiKuangCfg>())
    rows.push_back(boxRow(frame, fashion().getNameFrames(),
                          framedName(role().jueSeMing, frame.id, look::bodyText(24)),
                          [id = frame.id] { fashion().reqPlayerNameBoxSetReq(id); }));
  return section(std::move(rows));
}

NodeRef chatBubbles() {
  Nodes rows;
  for (const auto& bubble : config<liaotianqipaoCfg>())
    rows.push_back(
        boxRow(bubble, fashion().getChatBubbles(),
               chatBubble(bubble.id, make<Label>(getLang("fashion_sample"),
                                                 look::quietText(19, bubbleTextColor(bubble.id)))),
               [id = bubble.id] { fashion().reqPlayerChatBoxSetReq(id); }));
  return section(std::move(rows));
}

// Tells the server that the player has seen the new entries of the list that has just come.
class BoxPage final : public ScrollPage {
 public:
  explicit BoxPage(Make content) : ScrollPage(std::move(content)) {}

 private:
  // Both kinds of list are handled here, which lets one class serve the frames tab and the bubbles
  // tab. Each message is paired with the request that affirms its own kind.
  void registerAll() override {
    addEvent<PlayerNameBoxInfoRsp>(
        [](auto& info) { affirm(info.boxList, &FashionManager::reqPlayerNameBoxAffirmReq); });
    addEvent<PlayerChatBoxInfoRsp>(
        [](auto& info) { affirm(info.boxList, &FashionManager::reqPlayerChatBoxAffirmReq); });
  }

  // The member pointer picks the request. One is sent for each new entry, so a list of three with
  // one marked New sends a single request, and a list without new entries sends none.
  static void affirm(const std::vector<ChatBox>& boxes,
                     void (FashionManager::*send)(std::int32_t)) {
    for (const auto& box : boxes)
      if (box.amount == ChatBox::New) (fashion().*send)(box.id);
  }
};

// The badges of the last two tabs count new entries, so they fall once the affirmed state has come
// back from the server. The uniforms tab has no such count.
const auto window = dataWindow<FashionMod>(
    {.title = "fashion_title",
     .tabs = {{.label = "fashion_tab_uniforms",
               .page = scrollPage(uniforms),
               .chosen = [] { fashion().reqFashionInfo(); }},
              {.label = "fashion_tab_frames",
               .page = [] { return std::make_unique<BoxPage>(nameFrames); },
               .chosen = [] { fashion().reqPlayerNameBoxInfoReq(); },
               .badge = [] { return fashion().getNameFrames().newCount; }},
              {.label = "fashion_tab_bubbles",
               .page = [] { return std::make_unique<BoxPage>(chatBubbles); },
               .chosen = [] { fashion().reqPlayerChatBoxInfoReq(); },
               .badge = [] { return fashion().getChatBubbles().newCount; }}},
     .refreshOn = messages<FashionInfoRsp, FashionExchangeRsp, FashionUseRsp, PlayerNameBoxInfoRsp,
                           PlayerNameBoxNotify, PlayerChatBoxInfoRsp, PlayerChatBoxRedNotify,
                           PlayerAttrNotify>()});

}  // namespace
}  // namespace kite
