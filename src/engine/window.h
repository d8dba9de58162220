#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/picture.h"
#include "engine/stage.h"

namespace engine {

// Shows a stage: a window on the display, or a sheet of pixels in memory (headless). Width is
// always 640 points; the height follows the shape of the window, within limits.
class Window {
 public:
  struct Options {
    std::string title;
    bool headless = false;
    int width = 640, height = 0;  // pixels; height 0: that of a phone, more on a dense display
    PictureRef icon = nullptr;
  };
  // Fails with a sentence for the player when there is no display.
  static std::unique_ptr<Window> open(const Options& options, std::string& error);
  // A box with a sentence for a player who has no window of the game, such as why it can't start.
  // Returns when it is closed; without a display at once.
  static void showNotice(const std::string& title, const std::string& text);
  virtual ~Window() = default;

  // What the system tells the game, between frames.
  enum class Notice { Background, Foreground, LowMemory };
  void onNotice(std::function<void(Notice)> told) { _told = std::move(told); }

  virtual Size points() const = 0;
  // The least height of the stage while pages are open that were laid out for it. A smaller window
  // shows the stage at a smaller scale, with bars at its sides.
  void setLeastHeight(float points) { _leastHeight = points; }
  // Hands waiting input to the stage. False: the player closed the window.
  virtual bool input(Stage& stage) = 0;
  // False: the stage looks as it did, so nothing was painted.
  virtual bool draw(Stage& stage) = 0;
  virtual bool save(const std::string& pngPath) = 0;  // what was drawn last
  virtual void forgetPictures() = 0;                  // textures not drawn lately
  virtual std::pair<std::size_t, std::size_t> pictureBytesAndCount() = 0;

 protected:
  void tell(Notice notice) const {
    if (_told) _told(notice);
  }
  float _leastHeight = 0;

 private:
  std::function<void(Notice)> _told;
};

}  // namespace engine
