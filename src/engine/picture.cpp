#include "engine/picture.h"

#include <SDL_image.h>

#include <charconv>

#include "engine/canvas.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/pixels.h"
#include "engine/text_layout.h"

namespace engine {
namespace {

struct Library {
  struct Line {
    std::string beginning;
    Size size;
  };
  std::string folder = "res";
  std::vector<Line> sizes;
  bool sizesRead = false;
  std::unordered_map<std::string, PictureRef> pictures;
};

Library& library() {
  static Library all;
  return all;
}

void readSizes(std::string_view text, std::vector<Library::Line>& sizes) {
  while (!text.empty()) {
    std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    std::size_t first = line.find(' '), second = line.find(' ', first + 1);
    if (first == line.npos || second == line.npos) continue;
    int width = 0, height = 0;
    std::from_chars(line.data() + first + 1, line.data() + line.size(), width);
    std::from_chars(line.data() + second + 1, line.data() + line.size(), height);
    if (width > 0 && height > 0)
      sizes.push_back({std::string(line.substr(0, first)), {float(width), float(height)}});
  }
}

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// Outlines (svg) are drawn at the width wanted, everything else at its own. Nothing when broken.
Surface readImage(const std::string& file, int width) {
  SDL_RWops* source = SDL_RWFromFile(file.c_str(), "rb");
  SDL_Surface* read = nullptr;
  if (source && width > 0 && file.ends_with(".svg")) {
    read = IMG_LoadSizedSVG_RW(source, width, 0);
    SDL_RWclose(source);
  } else if (source) {
    read = IMG_LoadTyped_RW(source, 1, file.substr(file.rfind('.') + 1).c_str());
  }
  Surface own(read, SDL_FreeSurface);
  if (!read) return own;
  return Surface(SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_ARGB8888, 0), SDL_FreeSurface);
}

void paintFile(Canvas& canvas, const std::string& file) {
  Surface image = readImage(file, int(std::ceil(canvas.size().width * canvas.density())));
  if (!image) return;
  Pixels pixels{image->w, image->h, std::vector<std::uint32_t>(std::size_t(image->w * image->h))};
  SDL_PremultiplyAlpha(image->w, image->h, image->format->format, image->pixels, image->pitch,
                       SDL_PIXELFORMAT_ARGB8888, pixels.data.data(), image->w * 4);
  canvas.image(pixels, {0, 0, canvas.size().width, canvas.size().height});
}

void paintMissing(Canvas& canvas, const std::string& path) {
  Size size = canvas.size();
  canvas.rect({1, 1, size.width - 2, size.height - 2},
              vertical(0, size.height, {Color::hex(0x1A3553), Color::hex(0x0E1C2F)}),
              {.paint = Color::hex(0x3A6491), .width = 2});
  std::vector<RichPiece> caption = {{.text = fileName(path)}};
  caption[0].text.resize(std::min(caption[0].text.size(), caption[0].text.rfind('.')));
  TextStyle style{.size = 14,
                  .color = Color::hex(0x93B7D6),
                  .width = size.width - 8,
                  .lines = std::max(1, int(size.height / 20)),
                  .lineGap = 0,
                  .align = TextAlign::Centre};
  std::vector<NodeRef> none(1);
  auto layout = std::make_shared<TextLayout>(layOut(caption, none, style));
  float margin = textMargin(style);
  canvas.clip({0, 0, size.width, size.height});
  canvas.translate(4 + layout->left - margin, (size.height - layout->size.height) / 2 - margin);
  textPicture(layout, caption, style)->paint(canvas);
}

}  // namespace

void setPictureFolder(std::string resources) {
  library() = {};
  library().folder = std::move(resources);
}

Size pictureSize(std::string_view path) {
  if (!std::exchange(library().sizesRead, true))
    readSizes(readFile(library().folder + "/picture-sizes.txt").value_or(""), library().sizes);
  Size size{100, 100};
  std::size_t longest = 0;
  for (const Library::Line& line : library().sizes)
    if (line.beginning.size() > longest && path.starts_with(line.beginning))
      longest = line.beginning.size(), size = line.size;
  return size;
}

PictureRef pictureFile(const std::string& path) {
  PictureRef& known = library().pictures[path];
  if (known) return known;
  std::string file = Files(library().folder, "").resource(path);
  if (Surface image = readImage(file, 0)) {
    known = painted(path, {float(image->w), float(image->h)},
                    [file](Canvas& canvas) { paintFile(canvas, file); });
  } else {
    logLine("No picture " + path);
    known =
        painted(path, pictureSize(path), [path](Canvas& canvas) { paintMissing(canvas, path); });
  }
  return known;
}

}  // namespace engine
