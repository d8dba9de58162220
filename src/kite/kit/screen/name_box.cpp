/*
 * Asks the player for a name in a window, checks it and hands it on. doLoad takes the question
 * from the subclass, binds an edit field to _name, and lets the Enter key and the yes button share
 * one confirm step. A faulty name brings a tip and leaves the window open; a good one goes to the
 * question's send, and answered closes the window once the reply is there.
 */
#include "kite/kit/screen/name_box.h"

#include "kite/kit/edition.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lexicon.h"
#include "kite/kit/text/typed_text.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

std::string withoutSigns(std::string_view text) { return Lexicon::delErrorChar(std::string(text)); }

// With one space between two words, and one at the end while the next word is still to come.
std::string wordsWithoutSigns(std::string_view text) {
  std::string words;
  for (const auto& word : getStringSplit(text, " ")) {
    // An empty piece adds just the separator, and a second one adds nothing, since the text
    // already ends with a space.
    if (!words.empty() && !words.ends_with(' ')) words += ' ';
    words += withoutSigns(word);
  }
  return words;
}

}  // namespace

const char* faultOfName(std::string_view name) {
  if (trimmed(name).empty()) return "guide_10";
  if (!inFont(name)) return "guide_5";
  return Lexicon::isLegal(name).ok ? nullptr : "guide_9";
}

void NameBox::doLoad() {
  constexpr float width = 540, buttonWidth = 236;
  NameQuestion asked = question();
  _name = asked.name;
  const auto confirm = [this, send = std::move(asked.send)] {
    if (const char* fault = faultOfName(_name)) return showTip(fault);
    // Trimmed here, because the field may keep a space at the end while the player types.
    send(std::string(trimmed(_name)));
  };
  auto field = editField(
      _name, {nl2Str, asked.words ? wordsWithoutSigns : withoutSigns, atMost(asked.longest)},
      {.hint = getLang("kit_nameHint"),
       .width = 492,
       .height = 56,
       .focused = true,
       .enter = confirm});
  field->setName("name");
  auto rule = isAbroad() || asked.words ? nullptr
                                        : make<Label>(getLang("kit_nameJoined"), look::quietText());
  const auto cancel = [this] { close(); };
  auto window = look::alertBox(
      {.title = std::move(asked.title), .width = width, .closed = cancel},
      {make<Label>(std::move(asked.prompt), look::bodyText(20)), column({.gap = 8}, {field, rule}),
       asked.price},
      {look::button(getLang("common_cancel"), cancel,
                    {.kind = look::ButtonKind::Blue, .height = 66, .width = buttonWidth}),
       look::button(getLang("alert_yes"), confirm, {.height = 66, .width = buttonWidth})});
  // The root outlives a closing, so the window of the last opening has to go before the new one is
  // added.
  getRoot().removeChildren();
  getRoot().add(grow(look::dimmed(window)));
  UIModule::doLoad();
  look::popIn(*window);
}

void NameBox::answered(const std::string& tipKey) {
  if (!tipKey.empty()) showTip(tipKey);
  close();
}

}  // namespace kite
