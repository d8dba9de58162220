/*
 * Weighs the engine's list against the least work that could show the same pictures. listFrame
 * scrolls a Screen and draws it through the window. listCopies walks the tree of such a Screen
 * once, notes each picture with its place, and then only copies the textures with SDL's software
 * renderer. The quotient of the two is what the list and the scene tree cost on top of the
 * copying.
 */
#include <SDL.h>

#include <numeric>

#include "bars.h"
#include "engine/canvas.h"
#include "engine/list.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/text.h"
#include "engine/texture.h"
#include "engine/window.h"

using namespace engine;

// A list of 300 rows, twelve in view, scrolled and drawn in memory; beside it the bare copies of
// the same textures to the same places. A whole frame has to stay within 1.5 times the copies.
namespace {

constexpr float rowHeight = 98;

PictureRef plate(const std::string& name, Size size) {
  return painted(name, size, [size](Canvas& canvas) {
    canvas.roundRect({1, 1, size.width - 2, size.height - 2}, 8, Color::hex(0x23476D),
                     {Color::hex(0x5F8DB8), 2});
  });
}

// Both pictures are static, so all rows share them and only the labels differ. Nodes are placed by
// the middle of their left edge: 49 is half the row height and centres the icon and the button.
NodeRef row(int number) {
  static const PictureRef icon = plate("icon", {80, 80}), button = plate("button", {150, 48});
  auto all = make<Node>(Size{640, rowHeight});
  auto add = [&](NodeRef node, float x, float y) {
    node->setAnchor(0, 0.5f)->setPosition(x, y);
    all->add(node);
  };
  std::string text = std::to_string(number);
  add(make<Sprite>(icon), 14, 49);
  add(make<Label>("Supply crate " + text, TextStyle{.size = 21}), 110, 70);
  add(make<Label>("Opens to " + text + " iron", TextStyle{.size = 17, .bold = false}), 110, 44);
  add(make<Label>("In stock: " + text, TextStyle{.size = 16}), 110, 20);
  add(make<Sprite>(button), 476, 49);
  return all;
}

class Screen {
 public:
  Screen() {
    std::vector<int> numbers(300);
    std::iota(numbers.begin(), numbers.end(), 0);
    _list->setAnchor(0, 0)->setSize(_stage.size());
    _stage.root().add(_list);
    _list->show(numbers);
    _stage.frame(0);
  }
  void frame() {
    // Moves on by 7 and starts again at the top before it would pass the end: with a range of 20
    // it goes 0, 7, 14, 0.
    _at = _at + 7 > _list->range().y ? 0 : _at + 7;
    _list->scrollTo({0, _at});
    _stage.frame(1.0 / 30);
  }
  Stage& stage() { return _stage; }

 private:
  // Declared before the stage, which is constructed with it.
  Clock _clock{Clock::Mode::Manual};
  Stage _stage{_clock, {640, 1136}};
  Ref<List<int>> _list = make<List<int>>(ListStyle{}, row);
  float _at = 0;
};

void listFrame(benchmark::State& state) {
  std::string error;
  auto window = Window::open({.headless = true}, error);
  Screen screen;
  for (auto _ : state) {
    screen.frame();
    window->draw(screen.stage());
  }
}
BENCHMARK(listFrame)->Unit(benchmark::kMicrosecond);

// Notes what a tree draws and where.
struct Notes : Pen {
  struct Item {
    PictureRef picture;
    Rect area;
  };
  std::vector<Item> items;
  const Node* node = nullptr;
  // Turns the upper left corner from coordinates that grow upwards into SDL's, which grow
  // downwards: a corner at height 1000 lands at y = 136. Relies on walk having set the node.
  void picture(const PictureRef& picture, Rect area, Color, Blend) override {
    Point corner = node->toScreen({area.x, area.y + area.height});
    items.push_back({picture, {corner.x, 1136 - corner.y, area.width, area.height}});
  }
  // Sectors and fills are left out, as only pictures are copied.
  void sector(const PictureRef&, Rect, double, double) override {}
  void fill(Rect, Color) override {}
  // A parent is noted before its children, so the copies later cover each other in this order. The
  // node is set before draw, since picture reads it.
  void walk(const Node& from) {
    node = &from;
    from.draw(*this);
    for (const NodeRef& child : from.children()) walk(*child);
  }
};

void listCopies(benchmark::State& state) {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 640, 1136, 32, SDL_PIXELFORMAT_ARGB8888);
  SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
  {
    Textures textures(renderer);
    Screen screen;
    Notes notes;
    notes.walk(screen.stage().root());
    std::vector<std::pair<SDL_Texture*, SDL_Rect>> copies;
    for (const Notes::Item& item : notes.items) {
      Textures::Texture texture = textures.find(*item.picture, 1, Textures::Tone::Full);
      SDL_SetTextureBlendMode(texture.pixels, SDL_BLENDMODE_BLEND);
      copies.push_back({texture.pixels,
                        {int(std::lround(item.area.x)), int(std::lround(item.area.y)),
                         texture.width, texture.height}});
    }
    int scrolled = 0;
    for (auto _ : state) {
      // Stays within one row, so the same copies serve for every pass: 7, 14 and so on to 91, then
      // 0.
      scrolled = (scrolled + 7) % int(rowHeight);
      SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
      SDL_RenderClear(renderer);
      for (auto& [texture, place] : copies) {
        SDL_Rect to = place;
        to.y -= scrolled;
        SDL_RenderCopy(renderer, texture, nullptr, &to);
      }
      // SDL may collect copies and run them later; the flush puts their cost inside this pass.
      SDL_RenderFlush(renderer);
    }
  }
  SDL_DestroyRenderer(renderer);
  SDL_FreeSurface(surface);
}
BENCHMARK(listCopies)->Unit(benchmark::kMicrosecond);
const NoSlower frames("A frame of a scrolling list", "listFrame", "bare copies of its pictures",
                      "listCopies", 1.5);

}  // namespace
