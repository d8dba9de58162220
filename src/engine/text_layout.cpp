/*
 * Breaks the pieces of a text into lines and gives each run its place. The pieces are first read
 * into one row of atoms, characters and nodes alike, and from then on lines are ranges of indexes
 * into it, the end left out. run() fills line after line: it finds where the line ends, may hand
 * its last word on, adds it, and moves to where the next begins, until nothing is left or the line
 * limit asks for "…". Only then does align() know the longest line and shift the runs.
 */
#include "engine/text_layout.h"

namespace engine {
namespace {

// One character, or one node, with its place in the text of its piece.
struct Atom {
  char32_t character;  // 0: a node
  std::size_t piece, begin, end;
  float width;
};

bool in(std::u32string_view set, char32_t character) {
  return set.find(character) != std::u32string_view::npos;
}

// Written without blanks, so lines may break at every character.
bool ideograph(char32_t c) {
  return (c >= 0x2E80 && c <= 0xD7FF) || (c >= 0xF900 && c <= 0xFAFF) ||
         (c >= 0xFF00 && c <= 0xFFEF) || c >= 0x20000;
}

// "Attack +5%" keeps together: a gain says nothing without its name.
bool isGain(const Atom& before, const Atom& after) {
  return before.character == U' ' && after.character == U'+';
}

// Whether a line may end between two neighbors. A blank stays with the letter before it, so the
// break comes after the blank. Other characters part only beside an ideograph, and there neither
// after an opening bracket nor before closing punctuation.
bool mayBreak(const Atom& before, const Atom& after) {
  if (isGain(before, after)) return false;
  if (!before.character || !after.character || before.character == U' ') return true;
  if (!ideograph(before.character) && !ideograph(after.character)) return false;
  return !in(U"（「『【《〈“‘([{", before.character) &&
         !in(U" ，。！？、；：）」』】》〉”’…ー々,.!?;:)]}%", after.character);
}

class Setter {
 public:
  Setter(std::span<const RichPiece> pieces, std::span<const NodeRef> nodes, const TextStyle& style)
      : _pieces(pieces), _nodes(nodes), _style(style) {}

  TextLayout run() {
    readAtoms();
    const float width = _style.align == TextAlign::Centre ? evenWidth() : _style.width;
    std::optional<std::size_t> begin;
    if (!_atoms.empty()) begin = 0;
    while (begin) {
      bool last = _style.lines > 0 && int(_layout.lines.size()) + 1 == _style.lines;
      std::size_t end = lineEnd(*begin, last ? Break::Anywhere : Break::Words, width);
      // Text left over on the last line allowed means "…", also when a line break ended that line:
      // "a" and "b" on two lines become "a…" in one.
      if (last && end < _atoms.size()) {
        addShortened(*begin, end);
        break;
      }
      // This looks ahead to the next line, whose words change while a text is typed, so typed
      // texts go without it.
      if (!_style.typed) end = sharedEnd(*begin, end, width);
      addLine(*begin, end);
      begin = nextLine(end);
    }
    align();
    return std::move(_layout);
  }

 private:
  enum class Break { Words, Anywhere };

  float sizeOf(std::size_t piece) const {
    return _pieces[piece].size > 0 ? _pieces[piece].size : _style.size;
  }
  Weight weightOf(std::size_t piece) const {
    return _pieces[piece].bold.value_or(_style.bold) ? Weight::Bold : Weight::Regular;
  }

  void readAtoms() {
    for (std::size_t piece = 0; piece < _pieces.size(); ++piece) {
      if (_nodes[piece]) {
        _atoms.push_back({0, piece, 0, 0, _nodes[piece]->size().width});
        continue;
      }
      std::string_view rest = _pieces[piece].text;
      while (!rest.empty()) {
        std::size_t begin = _pieces[piece].text.size() - rest.size();
        char32_t character = nextCharacter(rest);
        _atoms.push_back({character, piece, begin, _pieces[piece].text.size() - rest.size(),
                          glyph(character, weightOf(piece)).advance * sizeOf(piece)});
      }
    }
  }

  // Up to a line break, the last place to break within the width, or all that is left.
  std::size_t lineEnd(std::size_t begin, Break where, float widest) const {
    float width = 0;
    // While breakAt equals begin, no place to break was seen, and a word too long is cut where it
    // stops fitting. The first atom is taken even if it is too wide, or lines would not advance.
    // At ten points a character, "ab cd" in 40 breaks at index 3, once 'd' makes it 50; with
    // Anywhere it breaks at 4.
    std::size_t breakAt = begin;
    for (std::size_t i = begin; i < _atoms.size(); ++i) {
      const Atom& atom = _atoms[i];
      if (atom.character == U'\n') return i;
      if (i > begin && (where == Break::Anywhere || mayBreak(_atoms[i - 1], atom))) breakAt = i;
      width += atom.width;
      // Blanks may hang over the edge. The bit more forgives sums of rounded widths.
      if (widest > 0 && width > widest + 0.01f && atom.character != U' ' && i > begin)
        return breakAt > begin ? breakAt : i;
    }
    return _atoms.size();
  }

  // Where the line after one that ends here begins, if there is one.
  std::optional<std::size_t> nextLine(std::size_t end) const {
    // May point just past the last atom, so a text that ends in a line break gets an empty last
    // line.
    if (end < _atoms.size() && _atoms[end].character == U'\n') return end + 1;
    while (end < _atoms.size() && _atoms[end].character == U' ') ++end;
    if (end == _atoms.size()) return {};
    return end;
  }

  // Where the last word of these begins.
  std::size_t lastWord(std::size_t begin, std::size_t end) const {
    while (end > begin && _atoms[end - 1].character == U' ') --end;
    while (end > begin + 1 && !mayBreak(_atoms[end - 2], _atoms[end - 1])) --end;
    return end > begin ? end - 1 : begin;
  }

  // A line gives its last word to the next one if a paragraph would end there with a single word.
  std::size_t sharedEnd(std::size_t begin, std::size_t end, float width) const {
    // If "one two three" is followed by "four" alone, "three" moves down to join it. The line must
    // keep at least two words, and the word given must fit beside the other on the next line;
    // otherwise the end stays.
    const auto next = nextLine(end);
    if (!next || _atoms[end].character == U'\n') return end;
    const std::size_t last = lineEnd(*next, Break::Words, width), given = lastWord(begin, end);
    const bool isAlone = lastWord(*next, last) == *next &&
                         (last == _atoms.size() || _atoms[last].character == U'\n');
    const bool hasEnough = lastWord(begin, given) > begin;
    return isAlone && hasEnough && lineEnd(given, Break::Words, width) == last ? given : end;
  }

  int linesWithin(float width) const {
    int lines = 1;
    for (auto next = nextLine(lineEnd(0, Break::Words, width)); next; ++lines)
      next = nextLine(lineEnd(*next, Break::Words, width));
    return lines;
  }

  float widestWord() const {
    float widest = 0, word = 0;
    for (std::size_t i = 0; i < _atoms.size(); ++i) {
      if (i > 0 && (_atoms[i].character == U'\n' || mayBreak(_atoms[i - 1], _atoms[i]))) word = 0;
      word += _atoms[i].width;
      widest = std::max(widest, word);
    }
    return widest;
  }

  // The least width that needs no further line. It makes centred lines about equally long, so that
  // no word stands alone on the last one.
  float evenWidth() const {
    float width = _style.width;
    if (width <= 0) return width;
    const int lines = linesWithin(width);
    if (lines == 1 || (_style.lines > 0 && lines > _style.lines)) return width;
    // Halves the gap until it is at most a point. `width` holds a width that still gives the same
    // number of lines, `tooNarrow` one to stay above; it starts at the widest word, below which
    // words would be cut. From 300 and 100, 200 is tried first.
    for (float tooNarrow = widestWord(); width - tooNarrow > 1;) {
      const float middle = (tooNarrow + width) / 2;
      (linesWithin(middle) == lines ? width : tooNarrow) = middle;
    }
    return width;
  }

  // Blanks at a break are cut off, but those at the end of the whole text stay and count in its
  // width. Runs take their x from the line's start until align() shifts them.
  TextLayout::Line& addLine(std::size_t begin, std::size_t end) {
    while (end > begin && _atoms[end - 1].character == U' ' && end < _atoms.size()) --end;
    TextLayout::Line line;
    float textSize = 0;
    for (std::size_t i = begin; i < end; ++i) {
      const Atom& atom = _atoms[i];
      if (line.runs.empty() || line.runs.back().piece != atom.piece)
        line.runs.push_back(
            {atom.piece, {}, line.width, 0, sizeOf(atom.piece), weightOf(atom.piece)});
      TextLayout::Run& run = line.runs.back();
      run.text.append(_pieces[atom.piece].text, atom.begin, atom.end - atom.begin);
      run.width += atom.width;
      line.width += atom.width;
      if (atom.character)
        textSize = std::max(textSize, run.size);
      else
        line.height = std::max(line.height, _nodes[atom.piece]->size().height);
    }
    if (textSize == 0) textSize = _style.size;
    line.height = std::max(line.height, lineHeight(textSize));
    if (!_layout.lines.empty())
      line.top = _layout.lines.back().top + _layout.lines.back().height + _style.lineGap;
    // At size 18 a line of text is 23 high, and its baseline lies 11.5 + 6.6, about 18.1, below
    // its top.
    line.baseline = line.top + line.height / 2 + 0.366f * textSize;
    return _layout.lines.emplace_back(std::move(line));
  }

  // Takes atoms off the end until the dots fit, and blanks before the dots too. With ten points
  // for each letter and for the dots, and a width of 50, five letters and the dots make 60, so one
  // letter goes.
  void addShortened(std::size_t begin, std::size_t end) {
    std::size_t piece = end > begin ? _atoms[end - 1].piece : _atoms[begin].piece;
    float dots = glyph(U'…', weightOf(piece)).advance * sizeOf(piece), width = dots;
    for (std::size_t i = begin; i < end; ++i) width += _atoms[i].width;
    while (end > begin && ((_style.width > 0 && width > _style.width + 0.01f) ||
                           _atoms[end - 1].character == U' '))
      width -= _atoms[--end].width;
    TextLayout::Line& line = addLine(begin, end);
    // Label centres a node in its run, so dots added to that run would move the node; they get a
    // run of their own.
    if (line.runs.empty() || _nodes[line.runs.back().piece])
      line.runs.push_back({piece, {}, line.width, 0, sizeOf(piece), weightOf(piece)});
    line.runs.back().text += "…";
    line.runs.back().width += dots;
    line.width += dots;
  }

  void align() {
    for (const auto& line : _layout.lines)
      _layout.textWidth = std::max(_layout.textWidth, line.width);
    _layout.size.width = _style.width > 0 ? _style.width : _layout.textWidth;
    _layout.size.height = _layout.lines.empty()
                              ? lineHeight(_style.size)
                              : _layout.lines.back().top + _layout.lines.back().height;
    float share = _style.align == TextAlign::Left     ? 0
                  : _style.align == TextAlign::Centre ? 0.5f
                                                      : 1;
    // Centred in 200 with a longest line of 120, left is 40, while a line of 100 moves by 50.
    _layout.left = (_layout.size.width - _layout.textWidth) * share;
    for (auto& line : _layout.lines)
      for (auto& run : line.runs) run.x += (_layout.size.width - line.width) * share;
  }

  std::span<const RichPiece> _pieces;
  std::span<const NodeRef> _nodes;
  const TextStyle& _style;
  std::vector<Atom> _atoms;
  TextLayout _layout;
};

}  // namespace

TextLayout layOut(std::span<const RichPiece> pieces, std::span<const NodeRef> nodes,
                  const TextStyle& style) {
  return Setter(pieces, nodes, style).run();
}

}  // namespace engine
