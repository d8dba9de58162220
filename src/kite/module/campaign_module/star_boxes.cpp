/*
 * Shows the chests that a chapter's stars unlock, and a popup with the contents of one. show
 * stores the chapter and loads, and every refresh rebuilds the track from ChapterManager. Claiming
 * only sends a request; the response refreshes the track and closes the popup.
 */
#include "kite/module/campaign_module/star_boxes.h"

#include "kite/event/campaign/chapter.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "look/widgets/window.h"

namespace kite {

using namespace engine;

static constexpr auto panelName = "BattleRewardPanel";

void StarBoxes::show(std::int32_t chapterId) {
  // Set before loading, as doRefresh reads it.
  _chapterId = chapterId;
  load();
}

void StarBoxes::unload() {
  // The popups belong to this page, so they are closed before it unloads.
  the<Popups>().closeAll(*this);
  BasePage::unload();
}

void StarBoxes::registerAll() {
  refreshOn<EventName::CHAPTER_UPDATE_BATTLE, EventName::EXPLORE_CHAPTER_UPDATE_BATTLE>();
  on<ChapterStarRewardRsp>([this] { refresh(); }, closesPopup(panelName), tip("chapter_1051"));
}

void StarBoxes::doRefresh() {
  getRoot().removeChildren();
  getRoot().add(chestTrack(the<ChapterManager>().xingRewardEnable(_chapterId),
                           [this](int box) { showReward(box); },
                           {_width, look::picture::star(22, true)}));
}

void StarBoxes::showReward(int box) {
  const auto* chapter = ChapterManager::getZhangJieCfg(_chapterId);
  const auto track = the<ChapterManager>().xingRewardEnable(_chapterId);
  // Boxes count from 1, so box 3 reads marks[2]. The track is fetched afresh and may be shorter
  // than the one tapped.
  if (!chapter || box > std::ssize(track.marks)) return;
  // The order must match the values of track.state, which serve as the index.
  constexpr Claim claims[] = {Claim::Unmet, Claim::Ready, Claim::Done};
  const Claim claim = claims[std::size_t(track.state(box))];
  const auto text = [](std::string words) { return make<Label>(words, look::bodyText(21)); };
  // The claim button copies the chapter's id, so its request stays with the chapter shown here
  // even if the page moves on.
  auto content = column(
      {.gap = 18, .padding = 24},
      {row({.gap = 6},
           {text(getLang("chapter_1049", track.marks[std::size_t(box) - 1].at)),
            make<Sprite>(look::picture::star(28, true)), text(getLang("chapter_1050"))}),
       rewards(boxRewards(*chapter, box, Edition(isvorqa16())),
               {.side = 104, .gap = 28, .names = !isFanti(2), .got = claim == Claim::Done}),
       claimButton(claim, [id = _chapterId, box] { the<ChapterManager>().reqStarReward(id, box); },
                   {.claim = getLang("common_10014")}),
       make<Label>(getLang("chapter_1048"), look::quietText())});
  popup(*this, panelName,
        look::dialog({getLang("chapter_1047"), 582, [] { closePopup(panelName); }}, content));
}

}  // namespace kite
