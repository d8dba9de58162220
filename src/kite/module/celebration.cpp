/*
 * Shows a won prize over a backdrop, with its picture, title, sounds and optional details, buttons
 * and sharing. initUI makes an empty room, doRefresh fills it from the current celebration, and
 * doLoad plays the entrance and starts the wait. Until the wait is over, taps on the room or
 * backdrop don't close it. A celebration with its own button is closed by its buttons alone, and
 * these don't wait.
 */
#include "kite/module/celebration.h"

#include "engine/sprite.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/module/showcase.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

namespace kite {

using namespace engine;

namespace {

constexpr Size light{640, 560};

// Each button closes the celebration before it does its work.
NodeRef buttonsOf(CelebrationModule& module, const Celebration& won) {
  const auto closing = [&module](const std::string& key, std::function<void()> then,
                                 look::ButtonKind kind) -> NodeRef {
    // Without a text there is no button, and the row is handed a null in its place.
    if (key.empty()) return nullptr;
    return wideButton(
        key,
        [&module, then] {
          module.close();
          if (then) then();
        },
        kind);
  };
  return row({.gap = 12, .height = 110},
             {closing(won.otherButton, won.declined, look::ButtonKind::Blue),
              closing(won.button, won.confirmed, look::ButtonKind::Yellow)});
}

}  // namespace

NodeRef CelebrationModule::initUI() {
  _room = stack({});
  // Serves both the room and the backdrop, so a tap on either closes. Both flags are read at the
  // tap, as doRefresh may change them later.
  const auto tapped = [this] {
    if (_canClose && !_hasButton) close();
  };
  onTap(*_room, tapped, {.look = TapStyle::Look::None});
  return grow(stack({grow(make<look::Backdrop>(tapped)), _room}));
}

void CelebrationModule::doLoad() {
  // Has to be reset before the base loads: doRefresh reads it to decide whether the hint is
  // visible.
  _canClose = false;
  UIModule::doLoad();
  // With no celebration to show, doRefresh closes the module, and there is nothing to play or
  // animate.
  if (!isLoaded()) return;
  const auto won = celebration().value_or(Celebration{});
  for (const auto sound : won.sounds) the<AudioManager>().playAudio(sound);
  look::popIn(*_room);
  // Reads the hint only when the wait ends, so it fades in the current one even if a refresh has
  // replaced it.
  const auto letGo = [this] {
    _canClose = true;
    _hint->run(fadeIn(0.3));
  };
  getRoot().run(sequence({wait(won.seconds), call(letGo)}), "shown");
}

void CelebrationModule::doRefresh() {
  const auto won = celebration();
  if (!won) return close();
  _room->removeChildren();
  auto style = look::bodyText(20);
  style.width = light.width - 60;
  style.align = TextAlign::Centre;
  auto texts = column({.gap = 12, .padding = {0, 0, 0, 20}, .along = Align::End},
                      {look::honour(won->name), make<Label>(won->text, style)});
  auto picture = column({.padding = {0, 0, 0, 96}, .along = Align::End}, {won->picture});
  Nodes layers{texts};
  if (won->share && canShare(*won->share)) {
    auto button = sideButton("share", "common_10024", [this, share = *won->share] {
      // The share button is visible from the start but answers only after the wait.
      if (_canClose) showShareChooser(*this, share);
    });
    layers.push_back(
        column({.padding = 18, .along = Align::Start, .across = Align::End}, {button}));
  }
  // With details below, the whole stays as tall, and its title clear of messages.
  const Size lit{light.width, won->details ? light.height - 90 : light.height};
  auto shown = showcase(won->quality, lit, picture, std::move(layers));
  auto details = won->details
                     ? look::inset({.padding = 14, .across = Align::Fill, .width = light.width},
                                   {won->details})
                     : nullptr;
  // A function, because the line appears twice and each place needs a node of its own.
  const auto rim = [] {
    auto line = make<Sprite>(look::picture::brassLine());
    line->setSize({light.width, line->size().height});
    return line;
  };
  auto title = make<Label>(won->title, look::headlineText(44));
  title->setName("title");
  auto head = stack({.width = light.width, .height = 76},
                    {grow(make<Sprite>(look::picture::band())), title});
  _hint = row({.height = 56},
              {look::pill({make<Label>(getLang("lv_up_continue"), look::quietText())})});
  // A rebuild after the wait shows the hint at once, since the fade has already run.
  _hint->setOpacity(_canClose ? 255 : 0);
  _hasButton = !won->button.empty();
  if (_hasButton) _hint = buttonsOf(*this, *won);
  _room->add(column({head, rim(), shown, rim(), details, _hint}));
}

}  // namespace kite
