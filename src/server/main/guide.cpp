/*
 * Keeps a role's progress through the guides as the client reports it, pays the guide reward and
 * returns the progress at login. The Guide record holds the current guide and step, and beside
 * them the highest step reached in each guide. A new role is sent to the first guide only in a
 * world where guideNewcomers has been called.
 */
#include <algorithm>

#include "engine/log.h"
#include "kite/config/main/guide.h"
#include "kite/message/main/guide.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/main/guide.h"

namespace server {

struct Guide {
  std::int32_t id = -1;
  std::int32_t step = 0;
  std::map<std::int32_t, std::int32_t> steps;  // the highest of each guide
  std::int32_t isOut = 0;
  std::int32_t firstAnswer = 0;
  bool isRewarded = false;
};

struct GuidedWorld {
  bool isOn = false;
};

void guideNewcomers(World& world) { world.shared.get<GuidedWorld>().isOn = true; }

// An id of -1 means that no guide has been saved yet.
bool isGuided(const Player& p) { return p.read<Guide>().id != Guide().id; }

const Feature guide([] {
  answer<SaveGuideStepReq>([](Player& p, auto& m) {
    auto& guide = p.get<Guide>();
    guide.id = m.guideId;
    guide.step = m.guideIndex;
    constexpr std::size_t mostGuides = 1000;  // more than there are: the saved game must stay small
    // An id of 0 or less becomes the current guide but gets no entry of its own. When the map is
    // full, guides already in it can still advance.
    if (m.guideId <= 0 || (guide.steps.size() >= mostGuides && !guide.steps.contains(m.guideId)))
      return;
    auto& highest = guide.steps[m.guideId];
    // The current step may go back when a guide is replayed, but this one can't: 5 after 7 leaves
    // 7.
    highest = std::max(highest, m.guideIndex);
  });
  answer<GuideOutVillageReq>([](Player& p, auto& m) {
    auto& guide = p.get<Guide>();
    (m.type == 1 ? guide.isOut : guide.firstAnswer) = m.value;
  });
  // Paid once, for a guide with a reward whose last step has been reached.
  answer<GuideRewardReq>([](Player& p, auto&) {
    auto& guide = p.get<Guide>();
    const auto* row = config<YinDaozongCfg>().find(guide.id);
    // The flag is set last, when the other tests have passed, so asking too early doesn't use up
    // the reward. A guide of 4 operations needs step 4. The flag belongs to the role and not to
    // one guide.
    if (!row || row->award.empty() || guide.step < std::ssize(row->operate_ids) ||
        std::exchange(guide.isRewarded, true))
      return GuideRewardRsp();
    giveAll(p, row->award);
    return GuideRewardRsp();
  });
  answer<GuideStuckDeathReq>([](Player& p, auto& m) {
    engine::logLine("Role " + std::to_string(p.id) + " got stuck in guide " +
                    std::to_string(m.guideId));
  });
  // setGuideInfo GUIDE STEP
  command("setGuideInfo", [](Player& p, const Words& words) {
    p.get<Guide>().id = words.number(0, -1);
    p.get<Guide>().step = words.number(1);
  });
  atLogin([](Player& p, PlayerLoginRes& record) {
    const auto& guide = p.read<Guide>();
    // The record itself keeps -1. The client is told guide 0 at each login until it saves a guide
    // or a value for isOut.
    const bool isNewcomer = guide.id == -1 && guide.isOut == 0 && p.world.read<GuidedWorld>().isOn;
    record.guideId = isNewcomer ? 0 : guide.id;
    record.guideIndex = guide.step;
    for (const auto& [id, step] : guide.steps) record.guidList.push_back({id, step});
    record.isOut = guide.isOut;
    record.isOutSea = guide.firstAnswer;
    record.isCreateRole = !p.role.jueSeMing.empty();  // 0: it has just been created
  });
});

}  // namespace server
