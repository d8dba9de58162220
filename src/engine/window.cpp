#include "engine/window.h"

#include <SDL.h>

#include "engine/keyboard.h"
#include "engine/pixels.h"
#include "engine/renderer.h"

namespace engine {
namespace {

// Screens are laid out for the fewest points; a broader window gets bars at its sides.
constexpr float pointsAcross = 640, fewestPointsDown = 1136, mostPointsDown = 1400;
constexpr float wheelStep = 60;
constexpr int leastWidth = 320, leastHeight = 568, titleBarHeight = 40;  // pixels

// The part of the window that the game fills, in pixels.
struct Shape {
  Size points;
  double density = 1;
  SDL_Rect area{};
};

Shape shapeOf(int width, int height, float leastHeight = 0) {
  Shape shape;
  shape.points = {
      pointsAcross,
      std::clamp(std::max(std::round(pointsAcross * float(height) / float(width)), leastHeight),
                 fewestPointsDown, mostPointsDown)};
  shape.density =
      std::min(double(width) / shape.points.width, double(height) / shape.points.height);
  shape.area.w = int(std::lround(shape.points.width * shape.density));
  shape.area.h = int(std::lround(shape.points.height * shape.density));
  shape.area.x = (width - shape.area.w) / 2;
  shape.area.y = (height - shape.area.h) / 2;
  return shape;
}

void setIcon(SDL_Window* window, const Picture& icon) {
  Pixels pixels = paintPixels(icon, 1);
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(pixels.data.data(), pixels.width, pixels.height, 32,
                                         pixels.width * 4, SDL_PIXELFORMAT_ARGB8888);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

// Everything is drawn on a sheet: with a display a texture that is then copied to the window,
// without one a surface in memory.
class SheetWindow : public Window {
 public:
  explicit SheetWindow(const Options& options) : _shape(shapeOf(options.width, options.height)) {
    _surface = SDL_CreateRGBSurfaceWithFormat(0, _shape.area.w, _shape.area.h, 32,
                                              SDL_PIXELFORMAT_ARGB8888);
    _target = SDL_CreateSoftwareRenderer(_surface);
    _renderer = std::make_unique<Renderer>(_target, _surface);
  }
  ~SheetWindow() override {
    _renderer = nullptr;
    SDL_DestroyRenderer(_target);
    SDL_FreeSurface(_surface);
  }

  Size points() const override { return _shape.points; }
  bool input(Stage&) override { return true; }
  bool draw(Stage& stage) override {
    if (!isOutdated(stage)) return false;
    paint(stage);
    return true;
  }
  void forgetPictures() override { _renderer->textures().forget(); }
  std::pair<std::size_t, std::size_t> pictureBytesAndCount() override {
    return {_renderer->textures().bytes(), _renderer->textures().count()};
  }

  bool save(const std::string& pngPath) override {
    Pixels pixels{_shape.area.w, _shape.area.h, {}};
    pixels.data.resize(std::size_t(pixels.width) * std::size_t(pixels.height));
    if (SDL_RenderReadPixels(_target, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.data.data(),
                             pixels.width * 4))
      return false;
    for (std::uint32_t& pixel : pixels.data) pixel |= 0xFF000000;
    return savePixels(pixels, pngPath);
  }

 protected:
  explicit SheetWindow(SDL_Renderer* target)
      : _target(target), _renderer(std::make_unique<Renderer>(target)) {}

  bool isOutdated(Stage& stage) {
    const bool changed = _renderer->changed(stage.root(), _shape.density);
    return std::exchange(_lost, false) || changed;
  }

  void paint(Stage& stage) {
    SDL_SetRenderDrawColor(_target, 0, 0, 0, 255);
    SDL_RenderClear(_target);
    _renderer->draw(stage.root(), _shape.density);
    SDL_RenderFlush(_target);
  }

  Shape _shape;
  SDL_Renderer* _target = nullptr;
  std::unique_ptr<Renderer> _renderer;
  bool _lost = true;  // what was painted last is not on the screen

 private:
  SDL_Surface* _surface = nullptr;
};

class DisplayWindow : public SheetWindow {
 public:
  DisplayWindow(SDL_Window* window, SDL_Renderer* target) : SheetWindow(target), _window(window) {
    SDL_StopTextInput();
    fit();
  }
  ~DisplayWindow() override {
    SDL_DestroyTexture(_sheet);
    _renderer = nullptr;
    SDL_DestroyRenderer(std::exchange(_target, nullptr));
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }

  bool input(Stage& stage) override {
    if (_typing != (stage.focused() != nullptr)) {
      _typing = !_typing;
      if (_typing)
        SDL_StartTextInput();
      else
        SDL_StopTextInput();
    }
    serveTyping(stage);
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
      if (event.type == SDL_QUIT) return false;
      take(event, stage);
    }
    fit();
    stage.resize(_shape.points);
    return true;
  }

  bool draw(Stage& stage) override {
    if (SDL_GetWindowFlags(_window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return false;
    if (!isOutdated(stage)) return false;
    SDL_SetRenderTarget(_target, _sheet);
    paint(stage);
    SDL_SetRenderTarget(_target, nullptr);
    SDL_SetRenderDrawColor(_target, 0, 0, 0, 255);  // of the bars beside the game
    SDL_RenderClear(_target);
    SDL_RenderCopy(_target, _sheet, nullptr, &_shape.area);
    SDL_RenderPresent(_target);
    return true;
  }

  bool save(const std::string& pngPath) override {
    SDL_SetRenderTarget(_target, _sheet);
    bool saved = SheetWindow::save(pngPath);
    SDL_SetRenderTarget(_target, nullptr);
    return saved;
  }

 private:
  void fit() {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(_target, &width, &height);
    if (width <= 0 || height <= 0) return;
    Shape shape = shapeOf(width, height, _leastHeight);
    bool same = _sheet && shape.area.w == _shape.area.w && shape.area.h == _shape.area.h;
    _shape = shape;
    if (same) return;
    _lost = true;
    SDL_DestroyTexture(_sheet);
    _sheet = SDL_CreateTexture(_target, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET,
                               shape.area.w, shape.area.h);
    SDL_SetTextureBlendMode(_sheet, SDL_BLENDMODE_NONE);
  }

  // From 0..1 of the window to the stage.
  Point place(float x, float y) const {
    int width = 1, height = 1;
    SDL_GetRendererOutputSize(_target, &width, &height);
    double right = x * float(width) - float(_shape.area.x);
    double down = y * float(height) - float(_shape.area.y);
    return {float(right / _shape.density), float(_shape.points.height - down / _shape.density)};
  }
  Point mouse(int x, int y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(_window, &width, &height);
    return place(float(x) / float(width), float(y) / float(height));
  }

  // Small numbers, the first finger down is 0.
  int finger(SDL_FingerID id) {
    for (std::size_t i = 0; i < _fingers.size(); ++i)
      if (_fingers[i] == id) return int(i);
    auto free = std::find(_fingers.begin(), _fingers.end(), std::nullopt);
    if (free == _fingers.end())
      free = _fingers.insert(free, id);
    else
      *free = id;
    return int(free - _fingers.begin());
  }

  void take(const SDL_Event& event, Stage& stage) {
    switch (event.type) {
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT)
          stage.press(0, mouse(event.button.x, event.button.y));
        break;
      case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK)
          stage.move(0, mouse(event.motion.x, event.motion.y));
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
          stage.release(0, mouse(event.button.x, event.button.y));
        break;
      case SDL_MOUSEWHEEL:
        stage.wheel(mouse(event.wheel.mouseX, event.wheel.mouseY),
                    event.wheel.preciseY * wheelStep);
        break;
      case SDL_FINGERDOWN:
        stage.press(finger(event.tfinger.fingerId), place(event.tfinger.x, event.tfinger.y));
        break;
      case SDL_FINGERMOTION:
        stage.move(finger(event.tfinger.fingerId), place(event.tfinger.x, event.tfinger.y));
        break;
      case SDL_FINGERUP: {
        int number = finger(event.tfinger.fingerId);
        stage.release(number, place(event.tfinger.x, event.tfinger.y));
        _fingers[std::size_t(number)].reset();
        break;
      }
      case SDL_KEYDOWN:
        return pressKey(event.key, stage);
      case SDL_TEXTEDITING:
        return stage.compose(event.edit.text);
      case SDL_TEXTEDITING_EXT:
        stage.compose(event.editExt.text);
        return SDL_free(event.editExt.text);
      case SDL_TEXTINPUT:
        stage.type(event.text.text);
        break;
      case SDL_RENDER_TARGETS_RESET:
        _lost = true;
        break;
      case SDL_WINDOWEVENT:
        _lost = true;
        return change(event.window.event, stage);
      case SDL_APP_LOWMEMORY:
        forgetPictures();
        return tell(Notice::LowMemory);
    }
  }

  // Phones report the way to the background and back as a minimized window, too.
  void change(std::uint8_t event, Stage& stage) {
    switch (event) {
      case SDL_WINDOWEVENT_FOCUS_LOST:
        _fingers.clear();
        return stage.cancelTouches();
      case SDL_WINDOWEVENT_MINIMIZED:
        _away = true;
        return tell(Notice::Background);
      case SDL_WINDOWEVENT_RESTORED:
        if (std::exchange(_away, false)) tell(Notice::Foreground);
    }
  }

  // The clipboard, and the place of the input method's candidates.
  void serveTyping(Stage& stage) {
    if (const std::string copied = stage.takeCopied(); !copied.empty())
      SDL_SetClipboardText(copied.c_str());
    const auto caret = stage.caret();
    if (!caret || std::exchange(_caret, *caret) == *caret) return;
    int pixels = 1, width = 1;
    SDL_GetRendererOutputSize(_target, &pixels, nullptr);
    SDL_GetWindowSize(_window, &width, nullptr);
    const double unit = double(width) / pixels, line = 24 * _shape.density;
    const double x = _shape.area.x + caret->x * _shape.density;
    const double foot = _shape.area.y + (_shape.points.height - caret->y) * _shape.density;
    SDL_Rect area{int(x * unit), int((foot - line) * unit), 1, int(line * unit)};
    SDL_SetTextInputRect(&area);
  }

  SDL_Window* _window;
  SDL_Texture* _sheet = nullptr;
  std::vector<std::optional<SDL_FingerID>> _fingers;
  Point _caret;
  bool _typing = false;
  bool _away = false;  // minimized; a restored window may have been a maximized one
};

}  // namespace

std::unique_ptr<Window> Window::open(const Options& options, std::string& error) {
  if (options.headless) return std::make_unique<SheetWindow>(options);

  // Fingers report for themselves, not as a mouse as well.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // whole sentences, not 32 bytes
  if (SDL_InitSubSystem(SDL_INIT_VIDEO)) {
    error = std::string("The game needs a display: ") + SDL_GetError() + ".";
    return nullptr;
  }
  // SDL's last resort is a window that nobody sees.
  if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
    error = "The game needs a display, and there is none here.";
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return nullptr;
  }
  // A phone's shape is higher than many desktops.
  int width = options.width, height = options.height;
  SDL_Rect usable{};
  if (SDL_GetDisplayUsableBounds(0, &usable) == 0 && height > usable.h - titleBarHeight) {
    const int room = std::max(usable.h - titleBarHeight, leastHeight);
    width = width * room / height;
    height = room;
  }
  SDL_Window* window =
      SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                       height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  SDL_Renderer* target =
      window
          ? SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC | SDL_RENDERER_TARGETTEXTURE)
          : nullptr;
  if (!target) {
    error = std::string("The game cannot draw on this display: ") + SDL_GetError() + ".";
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return nullptr;
  }
  SDL_SetWindowMinimumSize(window, std::min(width, leastWidth), std::min(height, leastHeight));
  if (options.icon) setIcon(window, *options.icon);
  return std::make_unique<DisplayWindow>(window, target);
}

}  // namespace engine
