#pragma once
#include <map>

#include "engine/box.h"
#include "look/widgets/edit_field.h"

namespace kite {

// Words in an edit box that stand for spans: "[smile]" for "<e>1</e>".
using SpanWords = std::map<std::string, std::string>;
// The markup of a typed text. Everything but these words is filtered and can't become a span. The
// result has at most `longest` characters, and no span is cut.
std::string composeMarkup(std::string_view typed, const SpanWords& words, std::size_t longest);
// The text after an edit. A word that has lost a character is gone as a whole.
std::string eraseWholeWords(std::string_view before, std::string_view now, const SpanWords& words);

// An edit box for a message with emoji and names. While nobody types it shows the message as it
// will look.
class ComposeBox final : public engine::Box {
 public:
  // `style.longest` limits the typing, and the markup too unless `longestMarkup` is greater. Enter
  // calls `entered` and the typing goes on.
  ComposeBox(look::FieldStyle style, std::function<void()> entered, std::size_t longestMarkup = 0);

  const std::string& typed() const { return _typed; }
  std::string message() const { return composeMarkup(_typed, _words, _longest); }
  void setHint(std::string hint);
  void setTyped(std::string text);
  void clear() { setTyped({}); }
  // Each does nothing if the message would become too long.
  void addEmoji(std::int32_t emojiId);
  void addItem(std::int32_t itemId);
  void addPlayer(std::int64_t id, const std::string& name);

 private:
  void addSpan(const std::string& name, const std::string& span);
  void onEditBoxEvent(engine::Edit::Event event);
  void updateInputBox();

  const std::size_t _longest;
  std::string _hint;
  const engine::Ref<look::EditField> _field;
  const engine::Ref<engine::Label> _preview;
  std::string _typed;
  SpanWords _words;
};

}  // namespace kite
