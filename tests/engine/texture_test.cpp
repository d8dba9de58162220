/*
 * Draws many short-lived pictures through a texture store on a software renderer and checks that
 * memory stays bounded while pictures of equal name share one texture.
 */
#include "engine/texture.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/canvas.h"

using namespace engine;

TEST(Textures, ChangingTextsDoNotPileUpAndEqualOnesShare) {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 8, 8, 32, SDL_PIXELFORMAT_ARGB8888);
  SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
  {
    // Lives in an inner block so that it ends before its renderer does.
    Textures textures(renderer);
    auto picture = [](int number) {
      return painted("number " + std::to_string(number), {10, 10}, [](Canvas&) {});
    };
    auto find = [&](const PictureRef& shown) {
      return textures.find(*shown, 1, Textures::Tone::Full).pixels;
    };
    PictureRef lasting = picture(-1);
    SDL_Texture* first = find(lasting);
    for (int frame = 0; frame < 3000; ++frame) {
      find(picture(frame));
      textures.nextFrame();
    }
    // A picture takes 10 * 10 * 4 = 400 bytes, so keeping all 3000 would need 1,200,000.
    EXPECT_LT(textures.bytes(), 1000 * 400);
    EXPECT_EQ(find(lasting), first);
    EXPECT_EQ(find(picture(-1)), first);

    textures.nextFrame();
    textures.forget();
    EXPECT_EQ(textures.bytes(), 0);
    find(lasting);
    EXPECT_EQ(textures.bytes(), 400);
  }
  SDL_DestroyRenderer(renderer);
  SDL_FreeSurface(surface);
}
