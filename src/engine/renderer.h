#pragma once
#include "engine/node.h"
#include "engine/pen.h"
#include "engine/slant.h"
#include "engine/texture.h"

struct SDL_Renderer;
struct SDL_Surface;

namespace engine {

// Draws a tree of nodes: carries places, opacity, filters and clipping down the branches and puts
// textures together.
class Renderer : public Pen {
 public:
  // `memory`: the surface on which the target draws, if it is no display.
  explicit Renderer(SDL_Renderer* target, SDL_Surface* memory = nullptr);

  // Fills the current target, whose size in pixels is that of the root times the density.
  void draw(const Node& root, double density);
  // Whether draw() would paint anything else than it did for the tree that was last asked about.
  // Far cheaper than drawing, and it prepares what is about to scroll into view.
  bool changed(const Node& root, double density);
  Textures& textures() { return _textures; }

  void picture(const PictureRef& picture, Rect area, Color tint, Blend blend) override;
  void sector(const PictureRef& picture, Rect area, double from, double to) override;
  void fill(Rect area, Color color) override;

 private:
  // What is in force at a node: its own and that of all above it.
  struct Scope {
    Affine place;  // from the node's points to pixels, y growing downward
    PixelBox clip;
    float opacity = 1;
    Node::Filter filter;
  };
  struct Corner {
    Point at;       // in node points
    Point texture;  // 0..1
  };

  // What lies just outside the screen and was never shown: the next to scroll into view.
  struct Soon {
    PictureRef picture;
    float stretch;
    Textures::Tone tone;
  };

  void walk(const Node& root, double density);
  void show(const Node& node, const Scope& above);
  template <class... Facts>
  void note(const Facts&... facts);
  bool clipped(Rect area);
  void expect(const PictureRef& picture, Rect area);
  void prepareSoon();
  bool upright() const;
  float stretch(const Picture& picture, Rect area) const;
  Textures::Tone tone() const;
  template <class Draw>
  void passes(Color tint, Blend blend, Draw draw);
  Edges edges(float pixels, float points, float from, float to, float low, float high) const;
  void toPixels(Edges& edges, float scale, float offset) const;
  void copy(SDL_Texture* texture, const Edges& columns, const Edges& rows);
  void slant(const Picture& picture, float larger, const Edges& columns, const Edges& rows,
             Color color, Blend blend);
  void fan(const Textures::Texture* texture, const Affine& place,
           const std::vector<Corner>& corners, Color color, Blend blend);

  SDL_Renderer* _target;
  SDL_Surface* _memory;
  Textures _textures;
  const Scope* _scope = nullptr;
  std::optional<Soon> _soon;
  PixelBox _clip;                      // as the target has it
  std::optional<std::size_t> _digest;  // of all that would be painted, while changed() runs
  std::size_t _lastDigest = 0;
  float _density = 1;
  bool _wholePixels = false;  // the target copies to whole pixels only
};

}  // namespace engine
