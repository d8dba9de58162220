/*
 * Stages a draw with three gift boxes in front of a tree. play() leaves the answer unread: a box
 * picked at random shakes and passes on the callback, so which one moves says nothing about the
 * prize.
 */
#include "kite/core/random.h"
#include "kite/module/activity_module/gift_box.h"
#include "kite/module/activity_module/pieces.h"

namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

// Three gifts under a tree whose lights twinkle. One of them shakes before a result shows.
class GiftScene final : public DrawStage {
 public:
  explicit GiftScene(const Context& context) : DrawStage(context) {
    const Size size{context.width - 24, 470};
    auto scene = make<Node>(size);
    const auto put = [&](NodeRef node, float x, float y) {
      node->setAnchor(0.5f, 0)->setPosition(x * size.width, y);
      scene->add(node);
    };
    put(make<Sprite>(festive::snowDrift({size.width, 130})), 0.5f, 10);
    put(tree(), 0.5f, 84);
    constexpr const char* palettes[] = {"crimson", "gold", "royal"};
    for (int i = 0; i < 3; ++i) {
      auto box = make<GiftBox>(festive::BoxKind::Gift, i == 1 ? 150.f : 136.f, palettes[i]);
      put(box, 0.2f + 0.3f * float(i), i == 1 ? 12 : 34);
      // put() holds the box at its foot. Raising the position by half the height while the anchor
      // moves to the middle leaves the box where it was: one 100 high at y = 34 is now held at y =
      // 84.
      box->setAnchor(0.5f, 0.5f)->setPosition(box->position() + Point{0, box->size().height / 2});
      _boxes.push_back(box);
    }
    auto prizes = itemLine(state().cell("show").items(), size.width - 40, 78);
    setContent(column({.gap = 10}, {prizes, scene}));
  }

  void play(const ActLotteryRsp&, std::function<void()> done) override {
    _boxes[std::size_t(random(0, std::ssize(_boxes) - 1))]->shake(std::move(done));
  }

  // Which box was picked isn't kept, so all of them are closed.
  void stopPlaying() override {
    for (const auto& box : _boxes) box->close();
  }
  DrawsMeanwhile drawsMeanwhile() const override { return DrawsMeanwhile::Yes; }

 private:
  static NodeRef tree() {
    constexpr float height = 350;
    auto tree = make<Sprite>(festive::festiveTree(height, false));
    // The reference is a plain one because the sprite itself runs this action; a counted one would
    // make the two keep each other alive. Each picture is made once, with the sequence, and not
    // again at every change.
    const auto show = [&sprite = *tree](bool odd) {
      return sequence({wait(0.5), call([&sprite, picture = festive::festiveTree(height, odd)] {
                         sprite.setPicture(picture);
                       })});
    };
    tree->run(forever(sequence({show(true), show(false)})));
    return tree;
  }

  std::vector<Ref<GiftBox>> _boxes;
};

const ViewRow giftBoxes(12118, {.stage = stageOf<GiftScene>});

}  // namespace
}  // namespace kite::activity
