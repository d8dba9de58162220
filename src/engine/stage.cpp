/*
 * Drives the node tree frame by frame: queued input first, then the registered calls phase by
 * phase, with running actions stepped before the calls of their phase and layout last. Registered
 * calls hold their owner weakly and are dropped once it is gone. Network and Timers pause while a
 * tap is awaited.
 */
#include "engine/stage.h"

#include "engine/double_click.h"

namespace engine {

Stage::Stage(Clock& clock, Size size)
    : _clock(clock), _root(make<Node>(size)), _doubleClick(std::make_unique<DoubleClick>()) {
  _root->setAnchor(0, 0);
  _root->_stage = this;
}

// Ends what callbacks hold of the tree; nobody hears of it anymore.
Stage::~Stage() {
  _fingers.clear();
  _focused = nullptr;
  _root->remove();
  _root->enter(nullptr);
}

void Stage::resize(Size size) {
  if (size == _root->size()) return;
  _root->setSize(size);
  run(_resized, 0);
}

void Stage::onResize(const Owner& owner, std::function<void()> call) {
  _resized.push_back({owner.life(), [call = std::move(call)](double) { call(); }});
}

void Stage::frame(double dt) {
  // The queue is emptied first, so input added meanwhile waits for the next frame.
  for (auto& input : std::exchange(_input, {})) take(input);
  run(_calls[std::size_t(Phase::Input)], dt);
  _waited += dt;
  if (!awaitsTap()) {
    // Held back time is handed over at once: after two waiting frames of 0.02 seconds, the third
    // passes 0.06.
    const double passed = std::exchange(_waited, 0);
    run(_calls[std::size_t(Phase::Network)], passed);
    run(_calls[std::size_t(Phase::Timers)], passed);
  }
  runActions(dt);
  run(_calls[std::size_t(Phase::Actions)], dt);
  run(_calls[std::size_t(Phase::Layout)], dt);
  layout();
}

void Stage::every(Phase phase, const Owner& owner, std::function<void(double)> call) {
  _calls[std::size_t(phase)].push_back({owner.life(), std::move(call)});
}

void Stage::run(Calls& calls, double dt) {
  // The count is fixed beforehand, so a call added meanwhile first runs next time.
  for (std::size_t i = 0, count = calls.size(); i < count; ++i)
    if (!calls[i].owner.expired()) calls[i].call(dt);
  std::erase_if(calls, [](auto& each) { return each.owner.expired(); });
}

void Stage::runActions(double dt) {
  auto gather = [this](auto& self, const NodeRef& node) -> void {
    for (auto& action : node->_actions) _due.push_back({node, action});
    for (auto& child : node->_children) self(self, child);
  };
  // Gathered before any step runs, as a step may change the tree.
  gather(gather, _root);
  for (auto& [node, action] : _due) {
    Action::Now now{*node, action->stopped};
    // A negative result means the action goes on.
    if (now.over() || action->run->step(now, dt) < 0) continue;
    action->stopped = true;
    std::erase(node->_actions, action);
  }
  _due.clear();
}

}  // namespace engine
