/*
 * Gives checked builds a console over the game, with a line for commands, a frame rate display and
 * room for an icon preview. A tap on the square shows the line and starts typing; Enter hands the
 * text to the console manager. Commands can answer through two events, which this module turns
 * into the display or the preview. The nodes are members, so the event handlers can reach them at
 * any time after the module is made.
 */
#ifdef KITE_CHECKED  // not in the builds that players get
#include "engine/touch.h"
#include "kite/event/service/console.h"
#include "kite/manager/service/console/console_manager.h"
#include "look/icons.h"
#include "look/widgets/edit_field.h"

namespace kite {
namespace {

using namespace engine;

constexpr int aboveEverything = 999999;
constexpr float side = 30, widthWhileTyping = 460;

// The developer console: a yellow square in the top right corner, which opens into a line to type
// in. Enter runs the line.
class CheatModule final : public UIModule {
  void registerAll() override {
    on<EventName::CONSOLE_PREVIEW>([this](auto& preview) { showPreview(preview.icon); });
    on<EventName::CONSOLE_STATISTICS>([this](auto& wish) { _figures->setVisible(wish.isShown); });
  }

  NodeRef initUI() override {
    _square->setName("console");
    onTap(*_square, [this] {
      // Shown first, so that typing begins in a field that is on the screen.
      _field->setVisible(true);
      _field->begin();
    });
    _field->setVisible(false);
    _field->onEnter([this] { onEditBoxClick(); });
    _field->onEvent([this](Edit::Event event) {
      // The end of typing hides the line again, whether it came from Enter or from leaving the
      // field.
      if (event == Edit::Event::Ended) _field->setVisible(false);
    });
    _figures->setVisible(false);
    return grow(
        column({.gap = 6, .padding = 10, .along = Align::Start, .across = Align::End},
               {row({.gap = 6, .across = Align::Start}, {_field, _square}), _figures, _preview}));
  }

  void toAdd() override {
    // Adds itself to the layer just once; a root that already has a parent stays where it is.
    if (!getRoot().parent())
      the<LayerManager>().getLayer(PLOT_LAYER)->add(&getRoot(), aboveEverything);
  }

  void doLoad() override {
    UIModule::doLoad();
    addCaller(
        "figures",
        [this] {
          // The caller keeps running while the display is hidden, so the text is not worked out
          // for nobody.
          if (_figures->visible())
            _figures->setText(formatText("%.1f fps", the<SchedulerCaller>().getAvgFrameRate()));
        },
        0, 0.5);
  }

  void doUnLoad(Reopen reopen) override {
    showPreview("");
    UIModule::doUnLoad(reopen);
  }

  void onEditBoxClick() {
    // The text must be copied before the field is emptied. The command runs last, when the line
    // has been cleared and typing ended, so whatever it opens finds the console at rest.
    const std::string line = _field->value();
    _field->setValue("");
    _field->end();
    the<ConsoleManager>().enter(line);
  }

  // Replaces the earlier preview; an empty name just takes it away, which is how unloading uses
  // it.
  void showPreview(const std::string& icon) {
    _preview->removeChildren();
    if (icon.empty()) return;
    auto picture = make<Sprite>(look::icon(icon, 160));
    picture->setFilter({.r = 1, .g = 0, .b = 0});
    _preview->add(picture);
  }

  const NodeRef _square = make<Fill>(Size{side, side}, Color::hex(0xFFD83D));
  const Ref<look::EditField> _field =
      look::editField({.hint = getLang("console_hint"), .width = widthWhileTyping});
  const Ref<Label> _figures = make<Label>("", look::titleText(20));
  const BoxRef _preview = column({}, {});
};

const ModuleRow<CheatModule, CheatMod> cheatRow{
    {.onLayer = PLOT_LAYER, .aliveTime = -1, .exitClose = false}};

}  // namespace
}  // namespace kite
#endif
