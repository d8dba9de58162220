/*
 * Lays out the main screen once and then writes the current state into it. initUI, with chatLine
 * and bottomBar, builds the tree and keeps plain pointers to the parts that change. The events in
 * registerAll lead to doRefresh, which reads the managers and updates those parts in place, so it
 * needs initUI to have run. Hints come by an event of their own and go by a timer or a tap.
 * Loading this module also opens the icons, the map's display and the guide.
 */
#include "engine/sprite.h"
#include "kite/event/chat/chat.h"
#include "kite/event/main/guide.h"
#include "kite/event/main/main.h"
#include "kite/event/role/role.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/role/naming.h"
#include "kite/module/main_module/fade.h"
#include "kite/module/main_module/player_bar.h"
#include "kite/module/main_module/queue_row.h"
#include "kite/module/main_module/task_bar.h"
#include "kite/module/main_module/way_in.h"
#include "kite/rule/chat/chat.h"
#include "look/hud.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

constexpr double hintTime = 8;

// The main screen: the player's record, queues, the next task, and the way to the maps and back.
// Everything else of the screen is the scene below it and the icons above it.
class MainModule final : public UIModule {
  void registerAll() override {
    using namespace EventName;
    refreshOn<MAIN_SCREEN_CHANGE, SCENE_MOVE_COMPLETE, PlayerAttrNotify, NamingRsp,
              TO_FLY_RESOURCE>();
    on<MAIN_SHOW_OR_HIDE_ALL>([this](auto& all) { fade(getRoot(), all.isShow); });
    on<SHOW_TASK_TIP_ALERT>([this](auto& hint) { showHint(hint.text); });
  }
  void doLoad() override;
  NodeRef initUI() override;
  void doRefresh() override;

  NodeRef chatLine();
  NodeRef bottomBar();
  void showQueues();
  void showHint(const std::string& text);

  // The tree from initUI holds these parts; the pointers only reach into it and have no value
  // before it is built.
  PlayerBar* _player;
  Box* _queueList;
  // One entry for each row in _queueList, in the same order. showQueues adds and removes at the
  // end of both.
  std::vector<Ref<QueueRow>> _queues;
  TaskBar* _task;
  Node *_hint, *_onMap;
  look::Badge* _chatUnread;
  Label *_hintText, *_chatText, *_switchText;
  look::Plate* _switch;
};

void MainModule::doLoad() {
  UIModule::doLoad();
  open(MainIconsMod{});
  open(MapHudMod{});
  // Opened after the icons, because a guide may hide the main screen and the icons as it starts,
  // and passes over a module that it doesn't find.
  open(GuideMod{});
}

NodeRef MainModule::initUI() {
  auto player = make<PlayerBar>();
  auto queues = column({.gap = 4, .padding = {0, 8, 0, 0}, .across = Align::Start}, {});
  auto task = make<TaskBar>();
  _player = player.get();
  _queueList = queues.get();
  _task = task.get();
  wayInto(*task, "TaskMod");

  auto text = look::bodyText(18);
  text.width = 520;
  auto hintText = make<Label>("", text);
  auto hint = look::panel({.padding = {22, 14}}, {hintText}, look::picture::PanelKind::Brackets);
  _hintText = hintText.get();
  _hint = hint.get();
  hint->setVisible(false);
  onTap(*hint, [this] { _hint->setVisible(false); });

  using look::hud::ScreenEdge;
  const auto shade = [](ScreenEdge edge) { return make<Sprite>(look::hud::shade(edge)); };
  // The shades form a layer of their own under the parts, so they take no room from them. The
  // padding keeps the lower one above the bottom bar.
  auto shades = column({.padding = {0, 0, 0, look::hud::bottomBarHeight}},
                       {shade(ScreenEdge::Upper), space(), shade(ScreenEdge::Lower)});
  // The space in the middle takes up all spare height, which holds the player and the queues at
  // the top and the rest at the bottom.
  auto parts =
      column({.across = Align::Start},
             {player, queues, space(), row({.padding = {0, 0, 0, 10}, .width = 640}, {hint}),
              row({.padding = {0, 0, 0, 4}, .width = 640}, {task}), chatLine(), bottomBar()});
  return grow(stack({}, {grow(shades), grow(parts)}));
}

NodeRef MainModule::chatLine() {
  constexpr float middle = look::hud::chatLineHeight / 2;
  auto ground = make<Sprite>(look::hud::chatLine());
  auto icon = make<Sprite>(
      look::icon("chat-bubble", 24, {{look::palette::ice, look::palette::steel3}, 0, 2}));
  icon->setPosition(151, middle);
  ground->add(icon);
  auto text = look::quietText(16, look::palette::ice);
  text.width = 390;
  text.lines = 1;
  auto line = make<Label>("", text);
  line->setAnchor(0, 0.5f)->setPosition(168, middle);
  ground->add(line);
  auto arrow = make<Sprite>(look::icon("plain-arrow", 20, {look::brassShades, 0, 2}));
  arrow->setRotation(180);      // it points down
  constexpr float toEdge = 36;  // it reaches the edge of the screen, below the number
  // The tap area is wider than the arrow: 48 + 36 = 84, centred on 580 + 18 = 598, so it runs from
  // 556 to 640. The padding on the right keeps the arrow in the first 48, centred on 580, and
  // leaves the rest to the unread number at 618.
  auto quick = stack(
      {.padding = {0, 0, toEdge, 0}, .width = 48 + toEdge, .height = look::hud::chatLineHeight},
      {arrow});
  quick->setPosition(580 + toEdge / 2, middle)->setName("quickChat");
  onTap(*quick,
        [] { isOpen<QuickChatMod>() ? closeModule<QuickChatMod>() : open(QuickChatMod{}); });
  ground->add(quick);
  auto unread = make<look::Badge>();
  unread->setPosition(618, middle);
  ground->add(unread);
  ground->setName("chatLine");
  _chatUnread = unread.get();
  _chatText = line.get();
  wayInto(*ground, "ChatMod");
  return ground;
}

NodeRef MainModule::bottomBar() {
  auto bar = make<Sprite>(look::hud::bottomBar());
  bar->listen({});
  auto round = make<look::Plate>(look::hud::medallion("earth-asia-oceania"));
  auto name = make<Label>("", look::brassText(20));
  name->setPosition(round->size().width / 2, 15);
  round->add(name);
  round->setPosition(70, 78)->setName("toMap");
  bar->add(round);
  // A node around the dot lets doRefresh hide it away from the base without touching the dot
  // itself.
  auto onMap = make<Node>();  // what waits there, seen from the base
  onMap->setPosition(round->size().width - 16, round->size().height - 16);
  onMap->add(dotOf("MapOperationsMod"));
  round->add(onMap);
  _onMap = onMap.get();
  _switch = round.get();
  _switchText = name.get();
  const auto travel = [] {
    // Asked at the time of the tap, since the same button serves both directions for as long as
    // the module lives.
    const bool home = the<SceneManager>().getSceneId() == BASE_SCENE;
    the<WorldManager>().changeScene(home ? WORLD_SCENE : BASE_SCENE);
  };
  onTap(*round, travel, {.limit = thumbRoll});
  return bar;
}

void MainModule::doRefresh() {
  _player->show(role(), the<RoleManager>().getLevel());
  showQueues();
  auto& main = the<MainManager>();
  _task->show(main.getTask());
  const auto& said = main.getChatLine();
  const auto chatFrom = chatLevel(WorldTab, languageCode(), the<VipManager>().getOpenDays());
  // This only chooses the words for an empty chat line: below the level needed to write, the
  // player is invited to read.
  const bool mayChat = the<RoleManager>().getLevel() >= chatFrom;
  _chatText->setPieces(said.empty()
                           ? std::vector{RichPiece{
                                 .text = getLang(mayChat ? "chat_tap_to_open" : "chat_tap_to_read"),
                                 .color = COLOR_7}}
                           : said);
  _chatUnread->setNumber(main.getChatUnread());
  const bool home = the<SceneManager>().getSceneId() == BASE_SCENE;
  // Picture and name tell where the button leads, not where the player is. Any scene but the base
  // counts as away, and leads home.
  _switch->wear(look::hud::medallion(home ? "earth-asia-oceania" : "capitol"));
  _switchText->setText(getLang(home ? "main_world" : "main_base"));
  _onMap->setVisible(home);
}

// Rows are used again from one refresh to the next: count is the next row to fill, new rows are
// made only when they run out, and those left over are dropped.
void MainModule::showQueues() {
  std::size_t count = 0;
  for (const auto& [place, queues] : the<MainManager>().getQueues()) {
    bool freeShown = false;  // one stands for all that are free
    for (const auto& queue : queues) {
      // A running queue fails the first test and so leaves freeShown alone. Total times of 0, 600
      // and 0 in one place give two rows: the first free queue and the running one. The next place
      // starts afresh.
      if (queue.totalTime == 0 && std::exchange(freeShown, true)) continue;
      if (count == _queues.size()) _queueList->add(_queues.emplace_back(make<QueueRow>()));
      _queues[count++]->show(queue);
    }
  }
  // Each surplus row leaves the list on screen before its reference is dropped. With five rows and
  // a count of three, the last two go.
  for (; _queues.size() > count; _queues.pop_back()) _queues.back()->remove();
}

void MainModule::showHint(const std::string& text) {
  _hintText->setRich(text);
  // Needed each time, since the timer or a tap has hidden the panel after the hint before.
  _hint->setVisible(true);
  _hint->run(sequence({wait(hintTime), hide()}), "hint");
}

const ModuleRow<MainModule, MainMod> table{{.onLayer = MAIN_LAYER, .exitClose = false}};

}  // namespace
}  // namespace kite
