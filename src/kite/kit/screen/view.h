#pragma once
#include "engine/box.h"
#include "kite/game/processable.h"

namespace kite {

// Something on the screen that is built once and from then on only refreshed: a screen, or a page
// inside one. Most write initUI(), doRefresh() and a refreshOn<...>() line.
class View : public Processable {
 public:
  View();
  ~View() override;
  void dispose() override;

  engine::Box& getRoot() const { return *_root; }
  void setRootVisible(bool visible) { _root->setVisible(visible); }
  // Brings everything up to date. Harmless at any time: does nothing before the view is built and
  // while it is not loaded.
  void refresh();
  // For registerAll(): these change what the view shows.
  template <class... Events>
  void refreshOn() {
    (refreshAt(heard<Events>()), ...);
  }

 protected:
  // Makes the content, once. What changes later is kept in fields.
  virtual engine::NodeRef initUI() { return nullptr; }
  // Writes the present state into the content. May come at any time, and again.
  virtual void doRefresh() {}
  // Wraps the content in the view's frame, such as a title bar.
  virtual engine::NodeRef frame(engine::NodeRef content) { return content; }

  void build();
  bool isCreated() const { return _isCreated; }
  // For a view that opens: its content appears once the server has answered what was asked for it.
  void awaitAnswers();

 private:
  void refreshAt(EventManager::Key event);
  void showContent();

  const engine::BoxRef _root;
  engine::NodeRef _content, _pause;  // the second is there while the first is not shown
  bool _isCreated = false;
};

}  // namespace kite
