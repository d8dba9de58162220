#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node.h"
#include "engine/picture.h"

namespace engine {

enum class TextAlign { Left, Centre, Right };

// How a text looks. Measures depend on size and weight alone and are the same with and without a
// window, at every density.
struct TextStyle {
  enum class Edge { None, Shadow, Outline };
  float size = 18;
  Color color = Color::hex(0xE4F0FA);
  bool bold = true;
  Edge edge = Edge::Shadow;
  Color edgeColor = Color::hex(0x030810, 0.7);
  float edgeWidth = 1.5;           // of the outline, or how far down the shadow lies
  std::vector<Color> shades = {};  // run down the letters instead of the plain color
  float width = 0;                 // lines break here; 0: only at line breaks
  int lines = 0;                   // at most this many, the last ends in "…"; 0: all
  bool typed = false;              // no word moves to another line while others are typed
  float lineGap = 4;
  TextAlign align = TextAlign::Left;
  bool underline = false, strike = false;
  bool capitals = false;  // drawn in large letters; `text()` stays as it was written
};

std::string capitals(std::string_view text);
float textWidth(std::string_view text, float size, bool bold = true);
float lineHeight(float size);
bool inFont(std::string_view text);  // every character can be drawn

// A piece of a rich text. A piece that can be tapped reports its name.
struct RichPiece {
  enum class Kind { Text, Picture, Node };
  Kind kind = Kind::Text;
  std::string text = {};
  std::optional<Color> color = {};
  float size = 0;  // 0: the label's
  std::optional<bool> bold = {};
  bool asWritten = false;  // also in a label of capitals
  bool underline = false;
  std::string name = {};
  bool touchable = false;
  PictureRef picture = nullptr;
  std::function<NodeRef()> make = {};  // builds a node while the line is laid out
};

// "#" and six hexadecimal digits color what follows; any other "#" is a plain character.
std::vector<RichPiece> colorPieces(std::string_view text);

struct TextLayout;

// A text on the screen. Its size is right as soon as the text is set. A box that has less room
// for it breaks its lines; one that gives it more aligns it within.
class Label : public Node {
 public:
  Label(std::string text, TextStyle style = {});
  ~Label() override;
  void setText(std::string text);       // as it stands
  void setRich(std::string_view text);  // with color codes
  void setPieces(std::vector<RichPiece> pieces);
  void setColor(Color color);
  void setStyle(TextStyle style);
  const TextStyle& style() const { return _style; }
  int lineCount() const;
  float textWidth() const;  // of the longest line
  // Where a caret stands before a byte of a plain text: a line without width.
  Rect caretAt(std::size_t byte) const;
  // A tap on a touchable piece, with its name and the point on the screen.
  void onPiece(std::function<void(const std::string& name, Point at)> tapped);

  std::string text() const override;
  void draw(Pen& pen) const override;
  Size wantedSize(float widest) override;
  void giveSize(Size size) override;

 private:
  void arrange();
  std::shared_ptr<const TextLayout> flow(float width) const;
  void place();

  TextStyle _style;
  std::vector<RichPiece> _pieces;
  std::vector<NodeRef> _nodes;  // for the pieces that are none of text
  std::shared_ptr<const TextLayout> _layout;
  std::vector<NodeRef> _areas;  // of texts that can be tapped
  mutable PictureRef _picture;  // made when it is first drawn
  std::function<void(const std::string&, Point)> _pieceTapped;
};

}  // namespace engine
