#pragma once

namespace kite {

struct NoticeMod {};
struct OffLineMod {};

}  // namespace kite
