#pragma once
#include "engine/node.h"

namespace kite {

// A view of a chapter's land, with the stronghold at its end.
engine::NodeRef chapterPicture(std::int32_t chapterId, engine::Size size);

// The row of a chapter: its picture with stars and attempts, or why it is locked. A tap opens its
// map. It is named "chapter1" and so on.
enum class Hint : bool { None, Hand };
engine::NodeRef chapterCell(std::int32_t chapterId, Hint hint = Hint::None);

}  // namespace kite
