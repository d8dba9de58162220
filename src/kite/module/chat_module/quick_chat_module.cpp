/*
 * Shows one chat page at a time, world or corps, in a small panel above the bottom bar. The tabs
 * drive everything: selecting one calls showPageOf, which takes the old page down and loads a new
 * one into _room. _list remembers the choice for the button that opens the whole chat window. The
 * module runs its pages itself, so it also has to unload the last one when it closes.
 */
#include "kite/event/main/main.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/module/chat_module/chat_page.h"
#include "kite/module/main_module/fade.h"
#include "kite/rule/chat/chat.h"
#include "look/hud.h"
#include "look/widgets/panel.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

using namespace engine;

constexpr float linesHeight = 219, buttonSide = 48;

// The latest lines of the world and the corps chat, which the player can follow beside the scene.
class QuickChatModule final : public UIModule {
  void registerAll() override {
    on<EventName::MAIN_SHOW_OR_HIDE_ALL>([this](auto& all) { fade(getRoot(), all.isShow); });
  }

  NodeRef initUI() override {
    getRoot().setOrder(5);  // above the main screen, which may open later
    _tabs = look::tabs({getLang("chat_tab_world"), getLang("chat_tab_corps")},
                       [this](int tab) { showPageOf(tab == 1 ? WorldList : CorpsList); },
                       {.width = 300, .height = 44});
    // Reads _list at the tap, not when the button is made, so the chat window opens on the tab
    // then shown.
    auto whole = look::roundButton(
        "expand", [this] { open(ChatMod{_list}); }, look::ButtonKind::Blue, buttonSide);
    whole->setName("wholeChat");
    auto panel = look::panel(
        {.gap = 4, .padding = {0, 6}, .across = Align::Fill, .width = 640},
        {row({.gap = 18, .padding = {12, 0}},
             {_tabs, space(), whole, look::closeButton([this] { close(); }, buttonSide)}),
         _room});
    // Keeps taps on the panel from reaching the scene behind it. The space around it has no
    // listener, so the scene can still be used.
    panel->listen({});
    return grow(
        column({.padding = {0, 0, 0, look::hud::bottomBarHeight + look::hud::chatLineHeight},
                .along = Align::End},
               {panel}));
  }

  void doLoad() override {
    UIModule::doLoad();
    // Selecting the tab loads the first page through the tab handler. It has to follow the base
    // class's load, because the tabs exist only after initUI.
    _tabs->setSelectedIndex(1);
  }

  void doUnLoad(Reopen reopen) override {
    // The page goes first, while the node that holds it is still there.
    leavePage();
    UIModule::doUnLoad(reopen);
  }

  void leavePage() {
    // On the first selection there is no page to leave yet.
    if (!_page) return;
    _page->hidePage();
    _page->unload();
    retire(std::move(_page));
  }

  // The page needs its container before it loads, and is shown only once loaded.
  void showPageOf(ChatList list) {
    leavePage();
    _list = list;
    _page = quickChatPage(list);
    _page->setContainer(_room);
    _page->load();
    _page->showPage();
  }

  // The fixed height keeps the panel from changing size while one page replaces another.
  const BoxRef _room = stack({.height = linesHeight}, {});
  Ref<look::Tabs> _tabs;
  std::unique_ptr<ChatPage> _page;
  std::int32_t _list = WorldList;
};
const ModuleRow<QuickChatModule, QuickChatMod> quickRow{{.onLayer = MAIN_LAYER}};

}  // namespace
}  // namespace kite
