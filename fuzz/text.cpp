/*
 * Feeds each input to labels in two styles, which lay it out, draw it and look up carets, and then
 * to the functions that format, filter and split texts. Nothing is compared: a run fails only by a
 * crash or a sanitizer's report.
 */
#include "engine/text.h"
#include "engine/pen.h"
#include "engine/pixels.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/lexicon.h"
#include "kite/kit/text/time_text.h"
#include "kite/kit/text/typed_text.h"

// Texts that players and servers write, up to their pixels.
namespace {

// Stands in for a screen: pictures are painted into pixels and the result is dropped, while
// sectors and fills are ignored.
struct Paint : engine::Pen {
  void picture(const engine::PictureRef& picture, engine::Rect, engine::Color,
               engine::Blend) override {
    engine::paintPixels(*picture, 0.25);
  }
  void sector(const engine::PictureRef&, engine::Rect, double, double) override {}
  void fill(engine::Rect, engine::Color) override {}
};

// Draws the text as rich text, then sets it as plain text and asks for a caret at every seventh
// byte, which may lie in the middle of a character.
void show(std::string_view text, engine::TextStyle style) {
  auto label = engine::make<engine::Label>("", std::move(style));
  label->setRich(text);
  Paint pen;
  label->draw(pen);
  label->setText(std::string(text));
  for (std::size_t byte = 0; byte <= text.size(); byte += 7) label->caretAt(byte);
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string_view text(reinterpret_cast<const char*>(data), size);
  show(text, {});
  // Narrow and limited to three lines, so longer texts have to be wrapped and cut.
  show(text, {.size = 20, .edge = engine::TextStyle::Edge::Outline, .width = 90, .lines = 3});

  // Cuts by bytes, so a character may be torn in two and both halves may be broken UTF-8.
  const std::string_view first = text.substr(0, size / 2), second = text.substr(size / 2);
  kite::formatText(first, second, -1.5, std::int64_t(size));
  kite::formatTime2(100000, text);
  kite::timeFormat(text, 1e9);
  // Built once for all runs. The words overlap, as ab begins abc, and the last is one character of
  // three bytes.
  static const kite::WordSet words({"ab", "abc", "b*", "\xE4\xB8\xAD"});
  words.filter(std::string(text));
  kite::getStringByWidth(text, 50, 20);
  kite::getStringSplit(first, second.substr(0, 2));
  kite::nl2Str(text);
  return 0;
}
