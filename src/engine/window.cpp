#include "engine/window.h"

#include <SDL.h>
#include <SDL_opengl.h>

#include <csignal>

#include "engine/keyboard.h"
#include "engine/pixels.h"
#include "engine/renderer.h"

namespace engine {
namespace {

// Screens are laid out for the fewest points; a broader window gets bars at its sides.
constexpr float pointsAcross = 640, fewestPointsDown = 1136, mostPointsDown = 1400;
constexpr float wheelStep = 60;
constexpr int leastWidth = 320, leastHeight = 568, titleBarHeight = 40;  // pixels

int heightOf(const Window::Options& options) {
  constexpr int usual = 1136;
  return options.height > 0 ? options.height : usual;
}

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

SDL_Point pixelsOf(SDL_Window* window) {
  SDL_Point size{};
  SDL_GetWindowSizeInPixels(window, &size.x, &size.y);
  return size;
}

void setIcon(SDL_Window* window, const Picture& icon) {
  Pixels pixels = paintPixels(icon, 1);
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(pixels.data.data(), pixels.width, pixels.height, 32,
                                         pixels.width * 4, SDL_PIXELFORMAT_ARGB8888);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

// The pixels that a stage is drawn on, and their way to the display.
class Sheet {
 public:
  virtual ~Sheet() = default;
  virtual void resize(int width, int height) = 0;
  // Draws what has changed and shows it, with the sheet's upper left corner there in the window.
  virtual void draw(std::span<const PixelBox> changes, SDL_Point corner) = 0;

  virtual bool save(const std::string& pngPath) {
    Pixels pixels{_width, _height, {}};
    pixels.data.resize(std::size_t(pixels.width) * std::size_t(pixels.height));
    if (SDL_RenderReadPixels(_target, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.data.data(),
                             pixels.width * 4))
      return false;
    for (std::uint32_t& pixel : pixels.data) pixel |= 0xFF000000;
    return savePixels(pixels, pngPath);
  }
  Renderer& renderer() { return *_renderer; }

 protected:
  void drawOn(SDL_Renderer* target, SDL_Surface* memory = nullptr) {
    _renderer = nullptr;  // its textures belong to the target
    SDL_DestroyRenderer(std::exchange(_target, target));
    if (target) _renderer = std::make_unique<Renderer>(target, memory);
  }
  int _width = 0, _height = 0;
  SDL_Renderer* _target = nullptr;

 private:
  std::unique_ptr<Renderer> _renderer;
};

// Drawn by the processor. Only what has changed is copied to the window, if there is one.
class MemorySheet : public Sheet {
 public:
  explicit MemorySheet(SDL_Window* window = nullptr) : _window(window) {}
  ~MemorySheet() override { free(); }

  void resize(int width, int height) override {
    free();
    _width = width, _height = height;
    _surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_SetSurfaceBlendMode(_surface, SDL_BLENDMODE_NONE);
    drawOn(SDL_CreateSoftwareRenderer(_surface), _surface);
  }
  void draw(std::span<const PixelBox> changes, SDL_Point corner) override {
    renderer().draw();
    SDL_RenderFlush(_target);
    SDL_Surface* shown = _window ? SDL_GetWindowSurface(_window) : nullptr;
    if (!shown) return;
    if (changes.front() == PixelBox{0, 0, _width, _height}) {
      SDL_Rect all{corner.x, corner.y, _width, _height};
      SDL_FillRect(shown, nullptr, 0);  // the bars beside the game
      SDL_BlitSurface(_surface, nullptr, shown, &all);
      SDL_UpdateWindowSurface(_window);
      return;
    }
    std::vector<SDL_Rect> areas;
    for (const auto& [left, top, right, bottom] : changes) {
      SDL_Rect from{left, top, right - left, bottom - top};
      SDL_Rect to{corner.x + left, corner.y + top, from.w, from.h};
      SDL_BlitSurface(_surface, &from, shown, &to);
      areas.push_back(to);
    }
    SDL_UpdateWindowSurfaceRects(_window, areas.data(), int(areas.size()));
  }

 private:
  void free() {
    drawOn(nullptr);
    SDL_FreeSurface(std::exchange(_surface, nullptr));
  }
  SDL_Window* _window;
  SDL_Surface* _surface = nullptr;
};

// Drawn by the graphics card.
class CardSheet : public Sheet {
 public:
  explicit CardSheet(SDL_Renderer* target) { drawOn(target); }
  ~CardSheet() override {
    SDL_DestroyTexture(_texture);
    drawOn(nullptr);
  }

  void resize(int width, int height) override {
    SDL_DestroyTexture(_texture);
    _width = width, _height = height;
    _texture = SDL_CreateTexture(_target, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, width,
                                 height);
    SDL_SetTextureBlendMode(_texture, SDL_BLENDMODE_NONE);
  }
  void draw(std::span<const PixelBox>, SDL_Point corner) override {
    SDL_SetRenderTarget(_target, _texture);
    renderer().draw();
    SDL_SetRenderTarget(_target, nullptr);
    SDL_SetRenderDrawColor(_target, 0, 0, 0, 255);  // of the bars beside the game
    SDL_RenderClear(_target);
    const SDL_Rect area{corner.x, corner.y, _width, _height};
    SDL_RenderCopy(_target, _texture, nullptr, &area);
    SDL_RenderPresent(_target);
  }
  bool save(const std::string& pngPath) override {
    SDL_SetRenderTarget(_target, _texture);
    const bool isSaved = Sheet::save(pngPath);
    SDL_SetRenderTarget(_target, nullptr);
    return isSaved;
  }

 private:
  SDL_Texture* _texture = nullptr;
};

// Whether the processor computes what a graphics card should, as in many virtual machines and over
// a remote desktop.
bool isComputed(SDL_Renderer* target) {
  SDL_RendererInfo info;
  if (SDL_GetRendererInfo(target, &info) || info.flags & SDL_RENDERER_SOFTWARE) return true;
  if (!std::string_view(info.name).starts_with("opengl")) return false;
  using GetString = const GLubyte*(APIENTRY*)(GLenum);
  const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
  const auto* name = getString ? reinterpret_cast<const char*>(getString(GL_RENDERER)) : nullptr;
  return name && std::ranges::any_of(std::array{"llvmpipe", "softpipe", "SwiftShader"},
                                     [name](const char* each) { return std::strstr(name, each); });
}

// Computing OpenGL takes the processor many times as long as drawing itself.
std::unique_ptr<Sheet> sheetFor(SDL_Window* window) {
  constexpr auto flags = SDL_RENDERER_PRESENTVSYNC | SDL_RENDERER_TARGETTEXTURE;
  SDL_Renderer* target = SDL_CreateRenderer(window, -1, flags);
  if (target && isComputed(target)) {
    SDL_DestroyRenderer(target);
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    if (SDL_GetWindowSurface(window)) return std::make_unique<MemorySheet>(window);
    target = SDL_CreateRenderer(window, -1, flags);  // this display takes no plain pixels
  }
  if (!target) return nullptr;
  return std::make_unique<CardSheet>(target);
}

// Draws a stage on a sheet. By itself it is the window of a machine without a display.
class SheetWindow : public Window {
 public:
  explicit SheetWindow(const Options& options)
      : SheetWindow(std::make_unique<MemorySheet>(), shapeOf(options.width, heightOf(options))) {}

  Size points() const override { return _shape.points; }
  bool input(Stage&) override { return true; }
  bool draw(Stage& stage) override {
    if (std::exchange(_isLost, false)) _sheet->renderer().reset();
    const auto changes = _sheet->renderer().changes(stage.root(), _shape.density);
    if (changes.empty()) return false;
    _sheet->draw(changes, {_shape.area.x, _shape.area.y});
    return true;
  }
  bool save(const std::string& pngPath) override { return _sheet->save(pngPath); }
  void forgetPictures() override { _sheet->renderer().textures().forget(); }
  std::pair<std::size_t, std::size_t> pictureBytesAndCount() override {
    const Textures& textures = _sheet->renderer().textures();
    return {textures.bytes(), textures.count()};
  }

 protected:
  SheetWindow(std::unique_ptr<Sheet> sheet, const Shape& shape) : _sheet(std::move(sheet)) {
    fitTo(shape);
  }
  void fitTo(const Shape& shape) {
    const SDL_Rect before = std::exchange(_shape, shape).area;
    if (before.w == shape.area.w && before.h == shape.area.h) return;
    _isLost = true;
    _sheet->resize(shape.area.w, shape.area.h);
  }

  Shape _shape;
  std::unique_ptr<Sheet> _sheet;
  bool _isLost = true;  // what was drawn last is not on the screen
};

class DisplayWindow : public SheetWindow {
 public:
  DisplayWindow(SDL_Window* window, std::unique_ptr<Sheet> sheet)
      : SheetWindow(std::move(sheet), shapeOf(pixelsOf(window).x, pixelsOf(window).y)),
        _window(window) {
    SDL_StopTextInput();
  }
  ~DisplayWindow() override {
    _sheet = nullptr;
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
    return SheetWindow::draw(stage);
  }

 private:
  void fit() {
    const SDL_Point pixels = pixelsOf(_window);
    if (pixels.x > 0 && pixels.y > 0) fitTo(shapeOf(pixels.x, pixels.y, _leastHeight));
  }

  // All that the graphics card held is gone, on some phones whenever the game was in the
  // background.
  void renewSheet() {
    _sheet = nullptr;  // a window has one at a time
    _sheet = sheetFor(_window);
    if (!_sheet) _sheet = std::make_unique<MemorySheet>(_window);
    _sheet->resize(_shape.area.w, _shape.area.h);
    _isLost = true;
  }

  // From 0..1 of the window to the stage.
  Point place(float x, float y) const {
    const SDL_Point pixels = pixelsOf(_window);
    double right = x * float(pixels.x) - float(_shape.area.x);
    double down = y * float(pixels.y) - float(_shape.area.y);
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
                    Point{-event.wheel.preciseX, event.wheel.preciseY} * wheelStep);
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
      case SDL_KEYUP:
        _isShortcut = false;
        break;
      case SDL_KEYDOWN:
        _isShortcut = isShortcut(event.key);
        return pressKey(event.key, stage);
      case SDL_TEXTEDITING:
        return stage.compose(event.edit.text);
      case SDL_TEXTEDITING_EXT:
        stage.compose(event.editExt.text);
        return SDL_free(event.editExt.text);
      case SDL_TEXTINPUT:
        if (!_isShortcut) stage.type(event.text.text);
        break;
      case SDL_RENDER_TARGETS_RESET:
        _isLost = true;
        break;
      case SDL_RENDER_DEVICE_RESET:
        return renewSheet();
      case SDL_WINDOWEVENT:
        _isLost = true;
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
    int width = 1;
    SDL_GetWindowSize(_window, &width, nullptr);
    const double unit = double(width) / pixelsOf(_window).x, line = 24 * _shape.density;
    const double x = _shape.area.x + caret->x * _shape.density;
    const double foot = _shape.area.y + (_shape.points.height - caret->y) * _shape.density;
    SDL_Rect area{int(x * unit), int((foot - line) * unit), 1, int(line * unit)};
    SDL_SetTextInputRect(&area);
  }

  SDL_Window* _window;
  std::vector<std::optional<SDL_FingerID>> _fingers;
  Point _caret;
  bool _typing = false;
  bool _isShortcut = false;  // the key that is down
  bool _away = false;        // minimized; a restored window may have been a maximized one
};

}  // namespace

std::unique_ptr<Window> Window::open(const Options& options, std::string& error) {
  if (options.headless) return std::make_unique<SheetWindow>(options);

  // Fingers report for themselves, not as a mouse as well.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // whole sentences, not 32 bytes
  // SDL's own choices suit a game that fills the screen: the click that brings the window forward
  // is dropped, the screen never locks, and the desktop shows no effects.
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  // Else the task bar and the volume control say "game".
  SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str());
  for (const char* name : {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"})
    SDL_setenv(name, options.title.c_str(), 0);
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
  // Closing the terminal that started the game ends it as closing the window does, except after
  // "nohup".
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN)
    std::signal(SIGHUP, SIG_IGN);
  // A phone's shape is higher than many desktops.
  int width = options.width, height = heightOf(options);
  SDL_Rect usable{};
  const bool isKnown = SDL_GetDisplayUsableBounds(0, &usable) == 0;
  // On a dense display the usual size would be smaller than a phone.
  if (const int much = usable.h * 7 / 10; options.height == 0 && height < much) {
    width = width * much / height;
    height = much;
  }
  if (isKnown && height > usable.h - titleBarHeight) {
    const int room = std::max(usable.h - titleBarHeight, leastHeight);
    width = width * room / height;
    height = room;
  }
  SDL_Window* window =
      SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                       height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  auto sheet = window ? sheetFor(window) : nullptr;
  if (!sheet) {
    error = std::string("The game cannot draw on this display: ") + SDL_GetError() + ".";
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return nullptr;
  }
  SDL_SetWindowMinimumSize(window, std::min(width, leastWidth), std::min(height, leastHeight));
  if (options.icon) setIcon(window, *options.icon);
  return std::make_unique<DisplayWindow>(window, std::move(sheet));
}

void Window::showNotice(const std::string& title, const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
}

}  // namespace engine
