#include "kite/module/page_banner.h"

#include "kite/module/phone_height.h"

namespace kite {

using namespace engine;

NodeRef pageBanner(const std::string& recipe, look::festive::BannerTexts texts, NodeRef corner,
                   float onUsualPhone) {
  constexpr float highest = 250;
  const Size size{640, std::min(grownHeight(onUsualPhone), highest)};
  return stack(
      {.along = Lie::Fill, .across = Lie::Fill},
      {look::festive::banner(look::festive::recipeOf(recipe, 2), size, std::move(texts)),
       row({.padding = 10, .along = Lie::End, .across = Lie::Start}, {std::move(corner)})});
}

}  // namespace kite
