#include <algorithm>

#include "kite/message/main/guide.h"
#include "server/answer.h"

namespace server {

struct Guide {
  std::int32_t id = -1;
  std::int32_t step = 0;
  std::map<std::int32_t, std::int32_t> steps;  // the highest of each guide
  std::int32_t isOut = 0;
  std::int32_t firstAnswer = 0;
};

const Feature guide([] {
  answer<SaveGuideStepReq>([](Player& p, auto& m) {
    auto& guide = p.get<Guide>();
    guide.id = m.guideId;
    guide.step = m.guideIndex;
    auto& highest = guide.steps[m.guideId];
    highest = std::max(highest, m.guideIndex);
  });
  answer<GuideOutVillageReq>([](Player& p, auto& m) {
    auto& guide = p.get<Guide>();
    (m.type == 1 ? guide.isOut : guide.firstAnswer) = m.value;
  });
  // setGuideInfo GUIDE STEP
  command("setGuideInfo", [](Player& p, const Words& words) {
    p.get<Guide>().id = words.number(0, -1);
    p.get<Guide>().step = words.number(1);
  });
  atLogin([](Player& p, PlayerLoginRes& record) {
    const auto& guide = p.get<Guide>();
    record.guideId = guide.id;
    record.guideIndex = guide.step;
    for (const auto& [id, step] : guide.steps) record.guidList.push_back({id, step});
    record.isOut = guide.isOut;
    record.isOutSea = guide.firstAnswer;
  });
});

}  // namespace server
