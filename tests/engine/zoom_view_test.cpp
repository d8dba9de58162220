/*
 * Moves fingers and the wheel over a ZoomView and checks where it looks and how far it zooms.
 * Input goes through the stage, and passes or played time let the view follow. expectLook() also
 * makes sure that the focus really appears in the middle of the view.
 */
#include "engine/zoom_view.h"

#include <gtest/gtest.h>

#include "screen.h"

using namespace engine;

namespace {

// A view of 200 x 100 on a scene of 1000 x 1000, looking at its middle.
struct ZoomViewTest : testing::Test, Screen {
  NodeRef scene = make<Node>();
  Ref<ZoomView> view = make<ZoomView>(scene, Rect{0, 0, 1000, 1000}, ZoomView::Zooms{0.5f, 2});
  ZoomViewTest() {
    view->setAnchor(0, 0)->setSize({200, 100});
    stage.root().add(view);
    pass();
  }
  void expectLook(Point focus, float zoom) {
    EXPECT_NEAR(view->focus().x, focus.x, 0.01);
    EXPECT_NEAR(view->focus().y, focus.y, 0.01);
    EXPECT_NEAR(view->zoom(), zoom, 0.001);
    Point middle = scene->toScreen(view->focus());
    EXPECT_NEAR(middle.x, 100, 0.01);
    EXPECT_NEAR(middle.y, 50, 0.01);
  }
};

TEST_F(ZoomViewTest, FollowsOneFingerAsFarAsTheSceneGoes) {
  drag({{100, 50}, {108, 50}});
  expectLook({500, 500}, 1);
  // The scene goes with the finger and the focus the other way: 50 right and 30 down turns {500,
  // 500} into {450, 530}.
  drag({{100, 50}, {150, 20}});
  expectLook({450, 530}, 1);
  for (int i = 0; i < 10; ++i) drag({{20, 10}, {180, 90}});
  expectLook({100, 50}, 1);
}

TEST_F(ZoomViewTest, RollsOnAndComesToRest) {
  stage.press(0, {150, 50});
  pass(0.02);
  for (float x : {140, 120, 100}) {
    stage.move(0, {x, 50});
    pass(0.02);
  }
  stage.release(0, {100, 50});
  pass(0.02);
  float let = view->focus().x;
  play(3);
  EXPECT_GT(view->focus().x, let + 50);
  EXPECT_FALSE(view->running());
}

TEST_F(ZoomViewTest, TwoFingersZoomAroundThemselves) {
  Point held = scene->fromScreen({60, 40});
  stage.press(0, {50, 40});
  stage.press(1, {70, 40});
  stage.move(0, {40, 40});
  stage.move(1, {80, 40});
  pass();
  // The fingers went from 20 to 40 points apart, which doubles the zoom, while the scene point
  // between them stays at x = 60.
  EXPECT_NEAR(view->zoom(), 2, 0.001);
  EXPECT_NEAR(scene->toScreen(held).x, 60, 0.01);
  stage.move(1, {500, 40});
  pass();
  EXPECT_NEAR(view->zoom(), 2, 0.001);
  EXPECT_TRUE(view->pinched());
  stage.release(0, {40, 40});
  stage.release(1, {500, 40});
  drag({{100, 50}});
  EXPECT_FALSE(view->pinched());
}

TEST_F(ZoomViewTest, TheWheelZoomsWhereItTurns) {
  Point held = scene->fromScreen({30, 80});
  stage.wheel({30, 80}, {0, 120});
  play(0.3);
  EXPECT_NEAR(view->zoom(), std::sqrt(2), 0.001);
  EXPECT_NEAR(scene->toScreen(held).x, 30, 0.01);
  EXPECT_NEAR(scene->toScreen(held).y, 80, 0.01);
}

TEST_F(ZoomViewTest, LooksWhereItIsTold) {
  view->lookAt({300, 400}, 0.5f, 0.3);
  play(0.4);
  expectLook({300, 400}, 0.5f);
  // The zoom is cut to 2, where the view shows 100 x 50 of the scene. The focus therefore stays 50
  // and 25 away from the edges.
  view->lookAt({0, 2000}, 9, 0);
  expectLook({50, 975}, 2);
  view->setSize({1600, 100});
  pass();
  EXPECT_NEAR(view->zoom(), 2, 0.001);
  view->lookAt({500, 500}, 0.5f, 0);
  // 1600 points of view over 1000 of scene need at least 1.6, which outweighs the lower limit of
  // 0.5.
  EXPECT_NEAR(view->zoom(), 1.6, 0.001) << "the scene covers the view";
}

}  // namespace
