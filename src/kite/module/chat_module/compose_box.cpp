/*
 * Lets a player write a message in which bracketed words stand for emoji, items and players.
 * _typed holds the text as typed, _words maps each word to its span, and message() combines them
 * into markup within the limit. The field shows _typed during editing and the preview shows the
 * finished message otherwise, so changes made from outside go through updateInputBox() or, during
 * editing, into the field.
 */
#include "kite/module/chat_module/compose_box.h"

#include "kite/config/chat/chat.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/text/lexicon.h"
#include "kite/kit/text/typed_text.h"
#include "kite/module/chat_module/chat_parts.h"

namespace kite {

using namespace engine;

namespace {

std::string wordFor(const std::string& name) { return "[" + name + "]"; }

look::FieldStyle withoutHint(look::FieldStyle style) {
  // The preview draws the hint, and the field below it would draw it a second time.
  style.hint.clear();
  return style;
}

// The longest of the words that begins the text.
const SpanWords::value_type* wordAt(std::string_view text, const SpanWords& words) {
  const SpanWords::value_type* longest = nullptr;
  for (const auto& word : words)
    if (text.starts_with(word.first) && (!longest || word.first.size() > longest->first.size()))
      longest = &word;
  return longest;
}

}  // namespace

std::string composeMarkup(std::string_view typed, const SpanWords& words, std::size_t longest) {
  std::string markup, plain;
  // Every addition is held to this room, which keeps the unsigned subtraction from going below
  // zero.
  const auto room = [&] { return longest - getStringNum(markup); };
  // Plain text is gathered up to the next word, so the filter sees a whole run and not single
  // characters. The cut comes last, on the filtered text.
  const auto addPlain = [&] {
    markup += getStringByNum(withoutMarkup(checkSensitiveWord(std::exchange(plain, {}))), room());
  };
  while (!typed.empty()) {
    const auto* word = wordAt(typed, words);
    if (!word) {
      plain += typed.front();
      typed.remove_prefix(1);
      continue;
    }
    addPlain();
    // A span that does not fit ends the message, and whatever was typed after it is left out as
    // well.
    if (getStringNum(word->second) > room()) return markup;
    markup += word->second;
    typed.remove_prefix(word->first.size());
  }
  addPlain();
  return markup;
}

std::string eraseWholeWords(std::string_view before, std::string_view now, const SpanWords& words) {
  // The removed part runs from the first difference for as many characters as the text has lost.
  // When "hi [smile]!" becomes "hi [smile!", it is 9 to 10, the word covers 3 to 10, and the
  // result is "hi !".
  const auto from = std::size_t(std::ranges::mismatch(before, now).in1 - before.begin());
  const auto to = from + before.size() - std::min(before.size(), now.size());
  // An insertion or a replacement is not a plain removal, so the new text stands as it is.
  if (from == to || before.substr(to) != now.substr(from)) return std::string(now);
  auto first = from, last = to;
  // Walks from the start, as composeMarkup() does, so both agree on where words begin.
  for (std::size_t at = 0; at < to;) {
    const auto* word = wordAt(before.substr(at), words);
    const auto end = at + (word ? word->first.size() : 1);
    if (word && end > from) first = std::min(first, at), last = std::max(last, end);
    at = end;
  }
  return std::string(before.substr(0, first)) + std::string(before.substr(last));
}

ComposeBox::ComposeBox(look::FieldStyle style, std::function<void()> entered,
                       std::size_t longestMarkup)
    : Box(Flow::Stack, {.width = style.width, .height = style.height}, {}),
      _longest(std::max<std::size_t>(style.longest, longestMarkup)),
      _hint(style.hint),
      _field(look::editField(withoutHint(style))),
      _preview(make<Label>("", [&] {
        auto text = chatTextStyle(19);
        text.lines = style.wraps ? 0 : 1;
        return text;
      }())) {
  // All emoji are known from the start, so one typed by hand as "[smile]" works like one that was
  // picked.
  for (const auto& emoji : config<EmojiCfg>())
    _words[wordFor(emoji.word)] = markupSpan('e', {emoji.id});
  _field->setName("composeBox");
  _field->onEnter(std::move(entered));
  _field->onEvent([this](Edit::Event event) { onEditBoxEvent(event); });
  add(grow(_field));
  add(grow(row({.padding = {12, 8}, .across = style.wraps ? Align::Start : Align::Middle},
               {grow(_preview)})));
  updateInputBox();
}

void ComposeBox::onEditBoxEvent(Edit::Event event) {
  if (event == Edit::Event::Began) {
    // updateInputBox() has emptied the field while nobody was typing, so the text is put back
    // here.
    _field->insert(_typed);
    _preview->setVisible(false);
  } else if (event == Edit::Event::Changed) {
    _typed = eraseWholeWords(_typed, keepDrawn(*_field), _words);
    // The field is written only if the text kept differs from what it holds, for example after a
    // whole word was removed.
    if (_typed != _field->value()) _field->setValue(_typed);
  } else if (event == Edit::Event::Ended) {
    updateInputBox();
  }
}

void ComposeBox::updateInputBox() {
  _field->setValue(_field->editing() ? _typed : "");
  auto pieces = generateWordMsgToTable(message()).pieces;
  // The preview lies over the field, and its links are not meant to react while a message is being
  // written.
  for (auto& piece : pieces) piece.touchable = false;
  if (pieces.empty()) pieces = {{.text = _hint, .color = look::palette::steel4}};
  _preview->setPieces(std::move(pieces));
  _preview->setVisible(!_field->editing());
}

void ComposeBox::setHint(std::string hint) {
  if (hint == _hint) return;
  _hint = std::move(hint);
  updateInputBox();
}

void ComposeBox::setTyped(std::string text) {
  _typed = std::move(text);
  updateInputBox();
}

void ComposeBox::addSpan(const std::string& name, const std::string& span) {
  // Measured on the finished markup and not on the typed word, since a short name can stand for a
  // long span.
  if (getStringNum(message() + span) > _longest) return;
  // The word must be known before it enters the text, or it would be read as plain characters.
  _words[wordFor(name)] = span;
  if (_field->editing()) return _field->insert(wordFor(name));
  _typed += wordFor(name);
  updateInputBox();
}

void ComposeBox::addEmoji(std::int32_t emojiId) {
  if (const auto* emoji = config<EmojiCfg>().find(emojiId))
    addSpan(emoji->word, markupSpan('e', {emojiId}));
}

void ComposeBox::addItem(std::int32_t itemId) {
  addSpan(itemThing(itemId).name, markupSpan('i', {itemId}));
}

void ComposeBox::addPlayer(std::int64_t id, const std::string& name) {
  addSpan(name, markupSpan('p', {id, name}));
}

}  // namespace kite
