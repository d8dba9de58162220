#pragma once
#include <span>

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

  // Reads a tree and tells which parts of the target no longer show it. The target's size in pixels
  // is that of the root times the density. Far cheaper than drawing, and it prepares what is about
  // to scroll into view.
  std::span<const PixelBox> changes(const Node& root, double density);
  // Paints these parts on the current target.
  void draw();
  void reset() { _whole = {}; }  // the target has lost what was drawn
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
  // One call of the pen, with all that is in force for it.
  struct Stroke {
    PictureRef picture;  // none: a plain area
    Rect area;
    Color color;
    Blend blend = Blend::Normal;
    double from = 0, to = 0;  // a sector of the picture if they differ
    Scope scope;
    PixelBox reach;  // all that it may touch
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

  void show(const Node& node, const Scope& above);
  bool add(Stroke stroke);
  static bool same(const Stroke& one, const Stroke& other);
  void compare();
  void addOutdated(PixelBox box);
  void clipTo(const PixelBox& clip);
  void paint(const Stroke& stroke);
  void paintPicture(const Stroke& stroke);
  void paintSector(const Stroke& stroke);
  void paintArea(const Stroke& stroke);
  void expect(const PictureRef& picture, Rect area);
  void prepareSoon();
  bool upright() const;
  float stretch(const Picture& picture, Rect area) const;
  Textures::Tone tone() const;
  template <class Draw>
  void passes(Color tint, Blend blend, Draw draw);
  Edges edges(float pixels, float points, float from, float to, float low, float high) const;
  void toPixels(Edges& edges, float scale, float offset) const;
  void slant(const Picture& picture, float larger, const Edges& columns, const Edges& rows,
             Color color, Blend blend);
  void fan(const Textures::Texture* texture, const Affine& place,
           const std::vector<Corner>& corners, Color color, Blend blend);

  SDL_Renderer* _target;
  SDL_Surface* _memory;
  Textures _textures;
  const Scope* _scope = nullptr;
  std::optional<Soon> _soon;
  std::vector<Stroke> _strokes, _drawn;  // of the tree as it is, and as it was
  std::vector<PixelBox> _outdated;
  PixelBox _whole;  // of the target; empty when nothing of it counts any more
  PixelBox _clip;   // as the target has it
  float _density = 1;
};

}  // namespace engine
