/*
 * Measures texts and builds labels from them, then compares line counts, widths, pieces and taps.
 * Expected widths are mostly measured with textWidth from sample words, so the cases hold for
 * whatever the font's letters measure. A label's textWidth() stands for its longest line, which is
 * how the tests see where lines were broken without looking at the lines themselves.
 */
#include "engine/text.h"

#include <gtest/gtest.h>

#include "engine/sprite.h"
#include "engine/text_layout.h"
#include "engine/utf8.h"
#include "screen.h"

using namespace engine;

namespace {

// The lines of a label as a person reads them: a node for each is of no interest, their text is.
int linesOf(const std::string& text, float width, int most = 0) {
  return make<Label>(text, TextStyle{.size = 20, .width = width, .lines = most})->lineCount();
}

}  // namespace

TEST(Text, MeasuresGrowWithTheSizeAndAddUp) {
  EXPECT_FLOAT_EQ(textWidth("Tank 12", 40), 2 * textWidth("Tank 12", 20));
  // The width of a pair is the sum of its letters: no kerning draws A and V together.
  EXPECT_NEAR(textWidth("AV", 20), textWidth("A", 20) + textWidth("V", 20), 1e-4);
  // Each Chinese character is as wide as the size, so two of them at 20 make 40.
  EXPECT_FLOAT_EQ(textWidth("中文", 20), 40);
  EXPECT_LT(textWidth("…", 20), 20);  // beside Latin letters, not a Chinese square
  EXPECT_NE(textWidth("Tank", 20, false), textWidth("Tank", 20, true));
}

TEST(Text, CapitalsAreDrawnInEveryAlphabetAndTheTextStaysAsWritten) {
  for (const auto& [written, drawn] : std::initializer_list<std::pair<std::string, std::string>>{
           {"Use ×10", "USE ×10"}, {"Légion", "LÉGION"}, {"Флот", "ФЛОТ"}, {"舰队 a", "舰队 A"}}) {
    EXPECT_EQ(capitals(written), drawn);
    auto label = make<Label>(written, TextStyle{.capitals = true});
    // Equal widths show that the capitals are what is measured, though text() still returns what
    // was written.
    EXPECT_EQ(label->textWidth(), make<Label>(drawn)->textWidth());
    EXPECT_EQ(label->text(), written);
  }
}

TEST(Text, LinesBreakBetweenWordsAndBetweenChineseCharacters) {
  // A width of 0 breaks only at newlines. At 41 two Chinese characters fit, being 40 wide, and a
  // third would need 60. In the case with the full stop the sign may not begin a line, so the
  // second character moves down with it, which makes three lines.
  struct Case {
    const char* text;
    float width;
    int most, lines;
  };
  float word = textWidth("word", 20);
  for (const Case& each : std::initializer_list<Case>{
           {"", 0, 0, 0},
           {"one line", 0, 0, 1},
           {"two\nlines", 0, 0, 2},
           {"word word", word, 0, 2},  // the blank hangs over
           {"word word", word + 10, 0, 2},
           {"wordwordword", word + 1, 0, 3},  // too long for any line
           {"中文中文", 41, 0, 2},
           {"中文。中文", 41, 0, 3},  // no line begins with a full stop
           {"word word word word", word, 2, 2},
           {"word word +5", textWidth("word word", 20), 0, 2},  // a gain stays with its name
           {"word +5 +5", textWidth("word +5", 20), 0, 2},
       })
    EXPECT_EQ(linesOf(each.text, each.width, each.most), each.lines) << each.text;
}

// Filling each line in turn would give three words and then one. Evened out it is two and two, so
// the longest line is "word word". The number of lines stays what the width demands.
TEST(Text, CentredLinesAreAboutEquallyLong) {
  struct Case {
    const char *text, *within, *longest;
  };
  for (const Case& each : std::initializer_list<Case>{
           {"word word word word", "word word word", "word word"},
           {"wordword a b", "wordword a", "wordword"},  // no word is broken for it
           {"one line", "word word word", "one line"},
       }) {
    const TextStyle style{
        .size = 20, .width = textWidth(each.within, 20), .align = TextAlign::Centre};
    EXPECT_NEAR(make<Label>(each.text, style)->textWidth(), textWidth(each.longest, 20), 0.1)
        << each.text;
  }
}

// In the first case "a" would stand alone, so a word moves down to join it: "word word" and "word
// a". This holds for the paragraph before a newline too, but not for typed text, nor where the
// moved word would not fit beside the last one or would itself leave a word alone.
TEST(Text, NoWordEndsAParagraphAlone) {
  struct Case {
    const char *text, *within, *longest;
    int most = 0;
    bool typed = false;
  };
  for (const Case& each : std::initializer_list<Case>{
           {"word word word a", "word word word", "word word"},
           {"word word word a", "word word word", "word word word", 0, true},
           {"word word word a\nword", "word word word", "word word"},
           {"word word word a a", "word word word", "word word word"},
           {"word word word a", "word word word", "word word", 2},
           {"word word a", "word word", "word word"},  // or "word" would be alone
           {"word word word wordwordword", "word word word", "word word word"},  // no room
           {"中文中文中", "中文中文", "中文中"},
       }) {
    const TextStyle style{
        .size = 20, .width = textWidth(each.within, 20), .lines = each.most, .typed = each.typed};
    auto label = make<Label>(each.text, style);
    EXPECT_NEAR(label->textWidth(), textWidth(each.longest, 20), 0.1) << each.text;
  }
}

TEST(Text, BytesThatSpellNoCharacterAreShownAsBroken) {
  for (const std::string& bytes :
       {std::string(1, '\0'), std::string("\xFF"), std::string("\xC0\x80"),
        std::string("\xE0\x80\x80"), std::string("\xF0\x80\x80\x8A"),
        std::string("\xF8\x90\x80\x80")}) {
    std::string_view rest = bytes;
    EXPECT_EQ(nextCharacter(rest), U'\uFFFD');
    // Only one byte is consumed, however long the sequence claims to be, so the bytes after it are
    // looked at in their own right.
    EXPECT_EQ(rest.size(), bytes.size() - 1);
    EXPECT_EQ(linesOf(bytes, 0), 1);
  }
}

TEST(Text, ShortenedLinesStayWithinTheirWidth) {
  for (float width : {30.f, 60.f, 100.f, 200.f}) {
    auto label = make<Label>("A commander with a long name", TextStyle{.width = width, .lines = 1});
    EXPECT_LE(label->textWidth(), width + 0.1f);
    // The label keeps the width it was given, even where the shortened text is narrower.
    EXPECT_EQ(label->size().width, width);
  }
}

// A code is the sign and exactly six hex digits in either case, so the "c" after "00ff0A" is text
// again. Of two codes in a row the last one counts and no empty piece is left between them. Pieces
// before the first code have no colour of their own.
TEST(Text, ColourCodesSwitchAndOtherSignsStay) {
  struct Case {
    const char* text;
    std::vector<std::pair<std::string, std::optional<Color>>> pieces;
  };
  Color red = Color::hex(0xFF0000), green = Color::hex(0x00ff0A);
  for (const Case& each : std::initializer_list<Case>{
           {"plain", {{"plain", {}}}},
           {"a#FF0000b#00ff0Ac", {{"a", {}}, {"b", red}, {"c", green}}},
           {"#FF0000#00ff0Ac", {{"c", green}}},
           {"No. #12 and #FF00", {{"No. #12 and #FF00", {}}}},
       }) {
    std::vector<std::pair<std::string, std::optional<Color>>> pieces;
    for (const RichPiece& piece : colorPieces(each.text))
      pieces.emplace_back(piece.text, piece.color);
    EXPECT_EQ(pieces, each.pieces) << each.text;
  }
}

TEST(Text, TapsOnAPieceTellItsNameAndPlace) {
  Screen screen;
  auto label = make<Label>("");
  label->setAnchor(0, 0)->setPosition(100, 200);
  label->setPieces({{.text = "General "},
                    {.text = "Li", .name = "player 7", .touchable = true},
                    {.kind = RichPiece::Kind::Node, .name = "badge", .touchable = true, .make = [] {
                       return make<Node>(Size{60, 80});
                     }}});
  screen.stage.root().add(label);
  // The badge is the tallest piece and sets the height, so the middle of the line lies at 200 + 40
  // = 240, the height used for the taps below.
  EXPECT_EQ(label->size().height, 80);

  std::vector<std::string> tapped;
  label->onPiece([&](const std::string& name, Point at) {
    tapped.push_back(name);
    EXPECT_NEAR(at.y, 240, 0.01);
    // The handler must survive the loss of the piece that called it.
    label->setText("gone");  // the piece that is being tapped ends here
  });
  // This hits "General ", which is not touchable. The next tap lands where the "L" ends, inside
  // "Li".
  screen.tap({105, 240});
  EXPECT_TRUE(tapped.empty());
  screen.tap({100 + textWidth("General L", 18), 240});
  EXPECT_EQ(tapped, std::vector<std::string>{"player 7"});
}
