/*
 * Maps a kind of picture to the role's field for it, and tests a picture's conditions, where 0 as
 * post or price asks nothing.
 */
#include "kite/rule/role/pictures.h"

namespace kite {

std::int64_t Role::* pictureAttribute(std::int32_t kind) {
  constexpr std::int64_t Role::* attributes[] = {&Role::touXiang, &Role::guaJian, &Role::maoZi,
                                                 &Role::yanJing, &Role::touBianKuang};
  // Kinds start at 1 and the array at 0, so its order must follow PictureKind.
  return kind >= HeadPicture && kind <= FramePicture ? attributes[kind - 1] : nullptr;
}

bool mayWearPicture(const TouXiangCfg& picture, const Role& role,
                    const std::vector<std::int32_t>& bought) {
  const bool holdsPost =
      picture.jt_position == 0 || (role.junTuanId != 0 && role.junTuanPos == picture.jt_position);
  return holdsPost && role.vip >= picture.lv_vip &&
         (picture.cost_jinbi == 0 || std::ranges::count(bought, picture.id) > 0);
}

}  // namespace kite
