/*
 * Keeps the special views of activities by id: ViewRow objects fill the map, and viewOf reads it,
 * giving an empty view for an id without one.
 */
#include "kite/module/activity_module/view.h"

#include "kite/core/clashes.h"

namespace kite::activity {
namespace {

// Made at the first call, so ViewRow objects in other files can register before main in whatever
// order they are built.
std::map<std::int32_t, OwnView>& views() {
  static std::map<std::int32_t, OwnView> all;
  return all;
}

}  // namespace

ViewRow::ViewRow(std::int32_t id, OwnView view, std::source_location where) {
  claimName("view of activity " + std::to_string(id), placeText(where));
  views().emplace(id, std::move(view));
}

const OwnView& viewOf(std::int32_t id) {
  static const OwnView none;
  const auto found = views().find(id);
  return found == views().end() ? none : found->second;
}

void DrawStage::setContent(NodeRef content) {
  removeChildren();
  const auto wanted = content->wantedSize(_context.width);
  content->giveSize(wanted);
  content->setAnchor(0, 0)->setPosition(0, 0);
  setSize(wanted);
  add(std::move(content));
}

}  // namespace kite::activity
