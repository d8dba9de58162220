#pragma once
#include <span>

#include "engine/font.h"
#include "engine/text.h"

namespace engine {

// Where the pieces of a text stand. Points from the top left corner, y growing downward.
struct TextLayout {
  // What one piece has on one line: text, or the node that was built for it.
  struct Run {
    std::size_t piece = 0;
    std::string text = {};
    float x = 0, width = 0, size = 0;
    Weight weight = Weight::Bold;
  };
  struct Line {
    std::vector<Run> runs;
    float top = 0, width = 0, height = 0, baseline = 0;
  };
  std::vector<Line> lines;
  Size size;
  float textWidth = 0;  // of the longest line
  float left = 0;       // where the leftmost line begins
};

// `nodes` holds, for every piece that is none of text, the node that takes its place.
TextLayout layOut(std::span<const RichPiece> pieces, std::span<const NodeRef> nodes,
                  const TextStyle& style);

// Everything that is text becomes one picture, larger than the layout by `textMargin` all round.
float textMargin(const TextStyle& style);
PictureRef textPicture(std::shared_ptr<const TextLayout> layout, std::span<const RichPiece> pieces,
                       const TextStyle& style);

}  // namespace engine
