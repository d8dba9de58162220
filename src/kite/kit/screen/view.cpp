/*
 * Carries a node tree through the life of a view: build makes the content once, refresh updates it
 * while the view is loaded, and the destructor takes the root away. awaitAnswers covers the
 * content with a notice while requests are unanswered; its repeated check ends in showContent,
 * which brings the content back. With KITE_CHECKED, views also enter a shared set that
 * refreshEveryView goes through.
 */
#include "kite/kit/screen/view.h"

#include "engine/sprite.h"
#include "kite/game/answers.h"
#include "kite/kit/screen/every_view.h"
#include "kite/kit/text/lang.h"
#include "kite/message/login/login.h"
#include "look/texts.h"

namespace kite {

static constexpr auto waiting = "awaitAnswers";

static std::set<View*>& allViews() {
  static std::set<View*> all;
  return all;
}

void refreshEveryView(const engine::Node& root) {
  // A refresh may create or destroy views, so the loop runs over a copy and skips those that have
  // left the set.
  for (View* view : std::set(allViews()))
    if (allViews().contains(view) && root.holds(view->getRoot())) view->refresh();
}

View::View() : _root(engine::stack({})) {
  engine::grow(_root);
#ifdef KITE_CHECKED
  allViews().insert(this);
#endif
}

// Nodes hold callbacks into this object.
View::~View() {
  allViews().erase(this);
  _root->remove();
}

void View::dispose() {
  _root->remove();
  Processable::dispose();
}

void View::build() {
  if (_isCreated) return;
  _content = initUI();
  if (auto content = frame(_content)) _root->add(std::move(content));
  _isCreated = true;
}

void View::awaitAnswers() {
  using namespace engine;
  constexpr double moment = 0.1;  // whoever opens the view may ask first
  const auto look = [this, since = getTimerS() - moment] {
    if (!_content || !the<Answers>().areAwaited(since)) return showContent();
    if (_pause) return;
    auto text = make<Label>(getLang("common_oneMoment"), look::quietText());
    // The text stays invisible for 0.4 seconds, so a quick answer shows none of it.
    text->setOpacity(0)->run(sequence({wait(0.4), fadeIn(0.2)}));
    _root->add(_pause = grow(stack({.padding = {0, look::measure::titleBar, 0, 0}}, {text})));
    _content->setScale(0);          // it keeps its room, and takes no touches
    request(FetchServerTimeReq{});  // the others may have no answer, this one has
  };
  _root->run(forever(call(look)), waiting);
}

void View::showContent() {
  _root->stop(waiting);
  if (!_pause) return;
  std::exchange(_pause, nullptr)->remove();
  _content->setScale(1);
}

void View::refresh() {
  // Events may arrive before the first build or after unloading; they change nothing then.
  if (_isCreated && isLoaded()) doRefresh();
}

void View::refreshAt(EventManager::Key event) {
  listen(event, {}, [this](void*) { refresh(); });
}

}  // namespace kite
