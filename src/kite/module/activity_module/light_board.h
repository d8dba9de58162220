#pragma once
#include "engine/sprite.h"
#include "kite/module/activity_module/view.h"

namespace kite::activity {

// A light that runs over cells, slows down and comes to rest on one. It runs while its node is on
// the screen, so add it to the stage.
class RunningLight final : public engine::Node {
 public:
  // `light` is told each cell that goes on or off; cells count from 1.
  using Switch = std::function<void(int cell, bool isOn)>;
  explicit RunningLight(Switch light) : _switch(std::move(light)) {}

  // Calls `done` when the light rests, and blinks there. A stop off the board ends at once. It
  // begins behind the cell `from`.
  void start(const Light& light, int cells, int stop, std::function<void()> done, int from = 0);
  void skip();    // to the end of the run
  void hold();    // in place of the blink: the cell on which it rests stays lit
  void blink();   // on that cell, and goes dark
  void cancel();  // all goes dark, and `done` is never called
  bool isRunning() const { return bool(_done); }

 protected:
  void cleaned() override { _switch = nullptr, _done = nullptr; }

 private:
  void show(int cell);

  Switch _switch;
  std::function<void()> _done;
  int _lit = 0, _stop = 0;
};

// The prizes of a draw in a ring, clockwise from the top left corner. Of an odd number the last
// stands in the middle, above its name. With `gridColumns` they stand in lines of so many. A cell
// with a pool of its own lists it when tapped.
class LightBoard : public DrawStage {
 public:
  explicit LightBoard(const Context& context);
  void play(const ActLotteryRsp& answer, std::function<void()> done) override;
  void stopPlaying() override;
  DrawsMeanwhile drawsMeanwhile() const override;
  void skip() final;  // also a tap on the board while it plays

 protected:
  // For boards with cells of their own, which call build() in their constructor.
  struct Unbuilt {};
  LightBoard(const Context& context, Unbuilt) : DrawStage(context) {}
  // The middle is at least so high.
  void build(int gridColumns = 0, float middleHeight = 0);
  virtual NodeRef prizeNode(int cell, const Prize& prize, float side);
  virtual std::string lineInPool(const Prize&) const { return {}; }  // below its name there
  virtual NodeRef middle(engine::Size size);
  virtual void skipLight() { _light->skip(); }
  virtual void lightUp(int cell, bool isOn) { lightOf(cell)->setVisible(isOn); }
  int cellCount() const { return int(_lights.size()); }
  RunningLight& light() { return *_light; }
  NodeRef lightOf(int cell) const { return _lights[std::size_t(cell) - 1]; }
  void takeSkips(bool takes) { _skip->setVisible(takes); }
  void finish(std::function<void()> done);  // after the blink

 private:
  void addCell(const Prize& prize, engine::Rect area, bool isNamed);

  std::vector<NodeRef> _lights;
  engine::Ref<RunningLight> _light;
  NodeRef _skip;
};

}  // namespace kite::activity
