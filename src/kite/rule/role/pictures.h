#pragma once
#include <vector>

#include "kite/config/role/portrait.h"
#include "kite/message/role/role.h"

namespace kite {

enum PictureKind : std::int32_t {
  HeadPicture = 1,
  PendantPicture,
  CapPicture,
  GlassesPicture,
  FramePicture
};
// A price of 1 marks a picture that only an item gives.
inline constexpr std::int64_t pictureFromItem = 1;

// The attribute that holds the picture of a kind; none for a kind that does not exist.
std::int64_t Role::* pictureAttribute(std::int32_t kind);
// Whether VIP level, corps post and purchases allow a picture. Titles and ranks are checked apart.
bool mayWearPicture(const TouXiangCfg& picture, const Role& role,
                    const std::vector<std::int32_t>& bought);

}  // namespace kite
