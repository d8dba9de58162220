/*
 * Draws small scenes into windows and compares pixels, and feeds SDL events into a window to see
 * what reaches the stage. Pictures are checked through Shown, which draws one node in a headless
 * window, or through Drawn, which reads back what a window shows. The tests that need SDL events
 * open a real window on SDL's dummy driver. Others use the result of draw(), which tells whether
 * anything was painted. The last test compares a window that is updated step by step with one that
 * starts afresh.
 */
#include "engine/window.h"

#include <SDL.h>
#include <cairo/cairo.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/canvas.h"
#include "engine/log.h"
#include "engine/sprite.h"
#include "screen.h"

using namespace engine;

namespace {

constexpr Color red = Color::hex(0xFF0000), blue = Color::hex(0x0000FF), black = Color::hex(0);

// Left half red, right half blue, with borders of 10.
PictureRef halves() {
  return painted("halves", {100, 100},
                 [](Canvas& canvas) {
                   canvas.rect({0, 0, 50, 100}, red);
                   canvas.rect({50, 0, 50, 100}, blue);
                 },
                 {10, 10, 10, 10});
}

// What a window has drawn last.
class Drawn {
 public:
  // Goes through a PNG file, which cairo reads into memory as a whole. The next Drawn may
  // therefore overwrite the file while this one is still in use.
  explicit Drawn(Window& window) {
    const std::string file = testing::TempDir() + "window-test.png";
    EXPECT_TRUE(window.save(file));
    _image = cairo_image_surface_create_from_png(file.c_str());
  }
  ~Drawn() { cairo_surface_destroy(_image); }

  int width() const { return cairo_image_surface_get_width(_image); }
  int height() const { return cairo_image_surface_get_height(_image); }
  Color pixel(int column, int row) const {
    auto* line =
        cairo_image_surface_get_data(_image) + row * cairo_image_surface_get_stride(_image);
    // cairo keeps a pixel as one 32-bit number in the byte order of the machine, so it is copied
    // out as a number. The mask drops the top byte, which holds no color. Rows are found by the
    // stride because they may be padded.
    std::uint32_t pixel;
    std::memcpy(&pixel, line + column * 4, 4);
    return Color::hex(pixel & 0xFFFFFF);
  }

 private:
  cairo_surface_t* _image;
};

// What a window without a display shows of one node, at half a pixel a point.
class Shown {
 public:
  // The window and the screen live only in here; what stays is the picture. It can be taken only
  // after drawing, so _drawn starts empty and is built in place.
  explicit Shown(const NodeRef& node) {
    std::string error;
    auto window = Window::open({.headless = true, .width = 320, .height = 568}, error);
    Screen screen;
    screen.stage.root().add(node);
    screen.pass();
    window->draw(screen.stage);
    _drawn.emplace(*window);
  }
  // Points count upwards from the bottom, rows downwards from the top. With 1136 points on 568
  // rows, {199, 200} is column 99 and row (1136 - 200) / 2 = 468.
  Color at(float x, float y) const { return _drawn->pixel(int(x / 2), int((1136 - y) / 2)); }

 private:
  std::optional<Drawn> _drawn;
};

NodeRef sprite() {
  // The position is that of the middle: the sprite covers 150 to 250 both ways, and its two colors
  // meet at x = 200.
  auto node = make<Sprite>(halves());
  node->setPosition(200, 200);
  return node;
}

}  // namespace

// With a skew of 45 degrees a point 40 above the middle moves 40 to the right, so {230, 240} shows
// what was 10 left of the middle, which is red. Pure red turns into the grey 0x4C, which is 76 or
// about 30 percent of 255. Channels may be off by 1 because half of 255 is no whole number.
TEST(Window, DrawsWhatIsInForceAtANode) {
  struct Case {
    const char* name;
    std::function<void(Node&)> change;
    Point at;
    Color expected;
  };
  auto nothing = [](Node&) {};
  for (const Case& each : std::initializer_list<Case>{
           {"left", nothing, {199, 200}, red},
           {"right", nothing, {201, 200}, blue},
           {"outside", nothing, {149, 200}, black},
           {"turned clockwise, left is up", [](Node& n) { n.setRotation(90); }, {200, 240}, red},
           {"mirrored", [](Node& n) { n.setScale(-1, 1); }, {201, 200}, red},
           {"skewed", [](Node& n) { n.setSkew(45, 0); }, {230, 240}, red},
           {"stretched borders stay", [](Node& n) { n.setSize({400, 100}); }, {10, 200}, red},
           {"half seen", [](Node& n) { n.setOpacity(128); }, {199, 200}, Color::hex(0x800000)},
           {"darker", [](Node& n) { n.setFilter({.r = 0.5}); }, {199, 200}, Color::hex(0x800000)},
           {"grey", [](Node& n) { n.setFilter({.gray = true}); }, {199, 200}, Color::hex(0x4C4C4C)},
           {"hidden", [](Node& n) { n.setVisible(false); }, {199, 200}, black},
       }) {
    NodeRef node = sprite();
    each.change(*node);
    Color seen = Shown(node).at(each.at.x, each.at.y);
    EXPECT_NEAR(seen.r, each.expected.r, 1) << each.name;
    EXPECT_NEAR(seen.g, each.expected.g, 1) << each.name;
    EXPECT_NEAR(seen.b, each.expected.b, 1) << each.name;
  }
}

// The bar reaches 50 points from its middle along the diagonal and 6 to either side. {170, 230} is
// about 42 away and still on it, {160, 240} about 57 away and past the end. {210, 210} lies 14 to
// the side.
TEST(Window, FillsATurnedBar) {
  auto bar = make<Fill>(Size{100, 12}, red);
  bar->setPosition(200, 200)->setRotation(45);  // from the upper left to the lower right
  const Shown shown(bar);
  EXPECT_EQ(shown.at(200, 200), red);
  EXPECT_EQ(shown.at(170, 230), red);
  EXPECT_EQ(shown.at(230, 170), red);
  EXPECT_EQ(shown.at(160, 240), black) << "beyond its end";
  EXPECT_EQ(shown.at(210, 210), black) << "beside it";
}

// The filter multiplies each channel: 0x40 and 0x60 become 0x60 and 0x90, and 0x80 times 3 stops
// at 0xFF instead of wrapping round.
TEST(Window, BrightensBeyondThePicture) {
  auto fill = make<Fill>(Size{100, 100}, Color::hex(0x406080));
  fill->setPosition(200, 200)->setFilter({1.5f, 1.5f, 3});
  EXPECT_EQ(Shown(fill).at(200, 200), Color::hex(0x6090FF));
}

// outer covers x from 150 to 250 and inner from 200 to 300, so only 200 to 250 may show. The fill
// is large enough to cover all three points that are looked at, so the black ones are due to
// clipping alone.
TEST(Window, CutsClippedBranchesToEachOther) {
  auto outer = make<Node>(Size{100, 100}), inner = make<Node>(Size{100, 100});
  outer->setPosition(200, 200)->setClipped(true);
  inner->setPosition(100, 50)->setClipped(true);  // its right half lies outside
  auto fill = make<Fill>(Size{500, 500}, red);
  inner->add(fill);
  outer->add(inner);
  Shown shown(outer);
  EXPECT_EQ(shown.at(201, 200), red);
  EXPECT_EQ(shown.at(199, 200), black);
  EXPECT_EQ(shown.at(251, 200), black);
}

// The functions given to painted() run when a window needs the picture, and story records when
// that is. The first draw paints what is visible and one picture close to the edge; a later one
// paints the next. Among the close ones the order of adding counts, not the distance. The one at
// -900 stays unpainted through all four frames.
TEST(Window, PaintsWhatScrollsIntoViewSoonOneAFrame) {
  std::string error, story;
  auto window = Window::open({.headless = true}, error);
  Screen screen;
  for (auto [name, y] :
       {std::pair{"shown ", 100}, {"near ", -80}, {"nearer ", -60}, {"far ", -900}}) {
    auto sprite =
        make<Sprite>(painted(name, {10, 10}, [&story, name = name](Canvas&) { story += name; }));
    sprite->setPosition(100, float(y));
    screen.stage.root().add(sprite);
  }
  window->draw(screen.stage);
  EXPECT_EQ(story, "shown near ");
  for (int frame = 0; frame < 3; ++frame) window->draw(screen.stage);
  EXPECT_EQ(story, "shown near nearer ");
}

// The width is 640 points in every case and the height follows from the shape: 1080 x 2400 would
// give 640 * 2400 / 1080 = 1422 and is cut to 1400. 640 x 960 would give 960 and is raised to
// 1136.
TEST(Window, HeightFollowsTheShapeWithinLimits) {
  struct Case {
    int width, height;
    float points;
  };
  for (const Case& each : std::initializer_list<Case>{{640, 1136, 1136},
                                                      {1280, 2272, 1136},
                                                      {1080, 2400, 1400},
                                                      {640, 960, 1136},
                                                      {1920, 1080, 1136}}) {
    std::string error;
    auto window =
        Window::open({.headless = true, .width = each.width, .height = each.height}, error);
    EXPECT_EQ(window->points(), (Size{640, each.points}));
  }
}

TEST(Window, HandsMouseFingersKeysAndTextToTheStage) {
  // The dummy driver lets SDL open a window and take events on a machine without a display. It has
  // to be chosen before the window is opened.
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  std::string error;
  auto window = Window::open({.width = 400, .height = 300}, error);  // the game fills the middle
  ASSERT_TRUE(window) << error;
  Screen screen;
  auto pass = [&](std::initializer_list<SDL_Event> events) {
    for (SDL_Event event : events) SDL_PushEvent(&event);
    EXPECT_TRUE(window->input(screen.stage));
    screen.pass();
  };
  // The stage learns its size from input(), so this comes before any node or touch depends on it.
  pass({});
  EXPECT_EQ(screen.stage.size(), (Size{640, 1136}));

  std::vector<Point> pressed;
  screen.add({0, 0, 640, 1136})->listen({.began = [&](const Touch& touch) {
    pressed.push_back(touch.at);
    return true;
  }});
  SDL_Event mouse{.type = SDL_MOUSEBUTTONDOWN}, finger{.type = SDL_FINGERDOWN};
  mouse.button.button = SDL_BUTTON_LEFT;
  // SDL counts from the top: 75 of 300 pixels down leaves three quarters of 1136, which is 852.
  // Finger positions are fractions of the window, so 0.75 down leaves a quarter, 284. Both are in
  // the middle across, which is 320 of 640.
  mouse.button.x = 200, mouse.button.y = 75;
  finger.tfinger.x = 0.5, finger.tfinger.y = 0.75;
  pass({mouse});
  pass({finger});
  ASSERT_EQ(pressed.size(), 2);
  EXPECT_NEAR(pressed[0].x, 320, 2);  // a pixel is almost four points here
  EXPECT_NEAR(pressed[0].y, 852, 1);
  EXPECT_NEAR(pressed[1].y, 284, 1);

  std::string heard;
  screen.stage.onKey([&](Key key) { heard += key == Key::Back ? "back " : "other "; });
  SDL_Event escape{.type = SDL_KEYDOWN}, text{.type = SDL_TEXTINPUT};
  escape.key.keysym.sym = SDLK_ESCAPE;
  text.text.text[0] = 'a';
  pass({escape});
  // Text input must be off as long as nothing has the focus, and on after the pass that follows
  // focus().
  EXPECT_FALSE(SDL_IsTextInputActive());
  screen.stage.focus(&screen.stage.root(),
                     {.text = [&](std::string_view typed) { heard += typed; }});
  pass({text});
  EXPECT_TRUE(SDL_IsTextInputActive());
  EXPECT_EQ(heard, "back a");

  // Control and the key of A on a Russian keyboard, which sends its own letter along.
  SDL_Event all{.type = SDL_KEYDOWN}, letter{.type = SDL_TEXTINPUT};
  // The key code is that of the Russian letter, so select all can only be recognized by the
  // scancode, the place of the key. The letter that comes with it must not be typed over the
  // selection, hence "all" and nothing after it.
  all.key.keysym = {SDL_SCANCODE_A, 0x444, KMOD_LCTRL, 0};
  std::strcpy(letter.text.text, "ф");
  heard.clear();
  screen.stage.focus(
      &screen.stage.root(),
      {.text = [&](std::string_view typed) { heard += typed; },
       .key = [&](Key key) { return heard += key == Key::SelectAll ? "all" : "other", true; }});
  pass({all, letter});
  EXPECT_EQ(heard, "all");

  SDL_Event four{.type = SDL_KEYDOWN};  // of the keypad, which types only with NumLock
  four.key.keysym = {SDL_SCANCODE_KP_4, SDLK_KP_4, KMOD_NUM, 0};
  heard.clear();
  pass({four});
  EXPECT_EQ(heard, "");
  // Without NumLock the same key is no digit and reaches the key handler of the focus set above,
  // which calls it "other".
  four.key.keysym.mod = KMOD_NONE;
  pass({four});
  EXPECT_EQ(heard, "other");

  // Pushed by hand, since pass() expects input() to return true.
  SDL_Event quit{.type = SDL_QUIT};
  SDL_PushEvent(&quit);
  EXPECT_FALSE(window->input(screen.stage));
}

TEST(Window, PaintsAnewWhatTheGraphicsCardHasLost) {
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  std::string error;
  auto window = Window::open({.width = 320, .height = 568}, error);
  ASSERT_TRUE(window) << error;
  Screen screen;
  screen.stage.root().add(sprite());
  EXPECT_TRUE(window->input(screen.stage));
  window->draw(screen.stage);
  for (const SDL_EventType lost : {SDL_RENDER_TARGETS_RESET, SDL_RENDER_DEVICE_RESET}) {
    // Nothing has changed since the last draw, so nothing is painted. After the event the scene is
    // still the same, but draw() has to paint it again. In the second round this line also shows
    // that one repaint was enough.
    EXPECT_FALSE(window->draw(screen.stage));
    SDL_Event event{.type = lost};
    SDL_PushEvent(&event);
    EXPECT_TRUE(window->input(screen.stage));
    EXPECT_TRUE(window->draw(screen.stage));
    EXPECT_EQ(Drawn(*window).pixel(99, 468), red);
  }
}

TEST(Window, PaintsAgainOnlyWhenSomethingLooksDifferent) {
  // The bool is what draw() should return after the change. Swapping the sprite for an equal one
  // in the same place, or adding one that lies off the screen, changes no pixel and must not
  // paint. One step of opacity already counts as a difference.
  const std::pair<std::function<void(Node&)>, bool> cases[] = {
      {[](Node&) {}, false},
      {[](Node& n) { n.parent()->add(sprite()), n.remove(); }, false},
      {[](Node& n) { n.parent()->add(sprite()->setPosition(-500, 0)); }, false},
      {[](Node& n) { n.setPosition(201, 200); }, true},
      {[](Node& n) { n.setOpacity(254); }, true},
      {[](Node& n) { n.setFilter({.gray = true}); }, true},
      {[](Node& n) { n.setVisible(false); }, true},
      {[](Node& n) { static_cast<Sprite&>(n).setTint(red); }, true},
      {[](Node& n) {
         static_cast<Sprite&>(n).setPicture(painted("other", {100, 100}, [](Canvas&) {}));
       },
       true},
  };
  for (const auto& [change, paints] : cases) {
    std::string error;
    auto window = Window::open({.headless = true, .width = 160, .height = 284}, error);
    Screen screen;
    const NodeRef node = sprite();
    screen.stage.root().add(node);
    screen.pass();
    EXPECT_TRUE(window->draw(screen.stage));
    // The casts to Sprite in the table rely on the node coming from sprite(). The reference held
    // here keeps it alive when a change removes it from its parent.
    change(*node);
    screen.pass();
    EXPECT_EQ(window->draw(screen.stage), paints);
  }
}

// Only the parts that changed are painted; together they must look like a picture that is new.
TEST(Window, PaintsPartsThatFitWhatIsThere) {
  // The seed is fixed and the standard defines what mt19937 yields, so a failing step can be
  // repeated. The remainder is used in place of a standard distribution, whose results differ
  // between libraries. end must be above 0.
  std::mt19937 random(7);
  const auto below = [&random](int end) { return int(random() % unsigned(end)); };
  const Window::Options options{.headless = true, .width = 320, .height = 568};
  std::string error;
  auto window = Window::open(options, error);
  Screen screen;
  Node& root = screen.stage.root();
  const auto change = [&](Node& node) {
    switch (below(8)) {
      case 0:
        node.setRotation(float(below(360)));
        break;
      case 1:
        // The horizontal scale runs from -3 to 2.9 and can be exactly 0, so nodes also get
        // mirrored or vanish. The vertical one starts at 0.1.
        node.setScale(float(below(60)) / 10 - 3, float(1 + below(30)) / 10);
        break;
      case 2:
        node.setOpacity(below(256));
        break;
      case 3:
        node.setFilter({.r = 1.5f, .gray = below(2) == 0});
        break;
      case 4:
        node.setSize({float(20 + below(200)), float(20 + below(200))});
        break;
      case 5:
        node.setOrder(below(5));
        break;
      default:
        node.setPosition(float(below(640)), float(below(1136)));
    }
  };
  for (int step = 0; step < 40; ++step) {
    NodeRef added = below(3) ? sprite() : NodeRef(make<Fill>(Size{150, 40}, Color::hex(0x208040)));
    change(*added);
    if (below(4) == 0) added->setClipped(true)->add(sprite());
    root.add(added);
    // A node was added just before, so there is a child to pick. After the removal there may be
    // none, and below(0) would divide by zero, hence the check that follows.
    if (below(3) == 0) root.children()[std::size_t(below(int(root.children().size())))]->remove();
    if (!root.children().empty())
      change(*root.children()[std::size_t(below(int(root.children().size())))]);
    screen.pass();
    window->draw(screen.stage);

    // A new window has no earlier picture to build on, so it paints the whole scene and serves as
    // the model.
    auto anew = Window::open(options, error);
    anew->draw(screen.stage);
    const Drawn parts(*window), whole(*anew);
    int different = 0;
    for (int row = 0; row < whole.height(); ++row)
      for (int column = 0; column < whole.width(); ++column) {
        const Color a = parts.pixel(column, row), b = whole.pixel(column, row);
        // Adds up the differences of the three channels and counts the pixel if they exceed 6,
        // which leaves room for rounding, such as 2 per channel.
        different += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 6;
      }
    // Stops at the first bad step, because a wrong part could stay in the window and make later
    // steps fail too.
    ASSERT_EQ(different, 0) << "after step " << step;
  }
}
