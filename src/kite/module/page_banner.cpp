/*
 * Lays a painted banner and a corner node at its upper right over each other, at a height that
 * suits the phone.
 */
#include "kite/module/page_banner.h"

#include "kite/module/phone_height.h"

namespace kite {

using namespace engine;

NodeRef pageBanner(const std::string& recipe, look::festive::BannerTexts texts, NodeRef corner,
                   float onUsualPhone) {
  constexpr float highest = 250;
  // The usual 164 reaches the limit of 250 on a screen 100 points taller than usual.
  const Size size{640, std::min(grownHeight(onUsualPhone), highest)};
  return stack(
      {.along = Align::Fill, .across = Align::Fill},
      {look::festive::banner(look::festive::recipeOf(recipe, 2), size, std::move(texts)),
       row({.padding = 10, .along = Align::End, .across = Align::Start}, {std::move(corner)})});
}

}  // namespace kite
