/*
 * Copies the portrait ids out of a role's record and turns single ids into pictures by their
 * TouXiangCfg row. For heads and frames, 0 and an id without a row differ: 0 means nothing was
 * chosen, the other gets a fixed picture.
 */
#include "kite/rule/role/looks.h"

namespace kite {

constexpr std::int32_t unknownHeadPicture = 3, unknownFramePicture = 4;

Looks looksOf(const Role& role) {
  return {.head = std::int32_t(role.touXiang),
          .pendant = std::int32_t(role.guaJian),
          .cap = std::int32_t(role.maoZi),
          .glasses = std::int32_t(role.yanJing),
          .frame = std::int32_t(role.touBianKuang),
          .title = std::int32_t(role.chengHao),
          .nameFrame = std::int32_t(role.mingZiKuang),
          .bubble = std::int32_t(role.qiPao)};
}

std::int32_t headPicture(std::int32_t head) {
  if (head == 0) return 0;
  const auto* row = config<TouXiangCfg>().find(head);
  return row ? row->picture_id : unknownHeadPicture;
}

std::optional<std::int32_t> framePicture(std::int32_t frame) {
  if (frame == 0) return {};
  const auto* row = config<TouXiangCfg>().find(frame);
  return row ? row->picture_id : unknownFramePicture;
}

const TouXiangCfg* wornPiece(std::int32_t id) {
  const auto* row = config<TouXiangCfg>().find(id);
  // A row with a title id is left to isChengHaoOfGuaJian, and one without an icon has nothing to
  // draw.
  return row && row->chenghaoID <= 0 && !row->icon.empty() ? row : nullptr;
}

bool isChengHaoOfGuaJian(std::int32_t pendant) {
  const auto* row = config<TouXiangCfg>().find(pendant);
  return row && row->chenghaoID > 0;
}

}  // namespace kite
