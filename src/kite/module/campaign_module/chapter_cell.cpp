/*
 * Builds the cell for a chapter in the list: a small painted landscape with strongholds, and below
 * it the name and the stars. chapterCell() asks for the lock first, and everything else follows
 * from it: an open chapter gets its signs and a tap that enters it, a locked one is darkened and
 * carries a padlock. chapterPicture() paints the land alone and doesn't look at the lock. Without
 * a row in the table both return a node with nothing on it.
 */
#include "kite/module/campaign_module/chapter_cell.h"

#include "kite/event/campaign/chapter.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "look/scenery/motion.h"
#include "look/scenery/theatre.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;
using Lock = ChapterManager::Lock;

namespace {

constexpr Size storySize{596, 222}, exploreSize{596, 354};  // three or two of them fill the list
constexpr int bannerSound = 20002;

// The corner fills the whole picture and pushes its content to one side, so several can lie over
// each other as long as they use different corners.
NodeRef corner(Align along, Align across, NodeRef content) {
  return grow(column({.padding = 12, .along = along, .across = across}, {std::move(content)}));
}

NodeRef lockSign(const ZhangJieCfg& chapter, Lock lock) {
  auto sign = column({.gap = 8}, {make<Sprite>(look::icon("padlock", 72, {look::brassShades, 2}))});
  const auto* before = ChapterManager::getZhangJieCfg(chapter.qianzhi_id);
  // A reason is written when the level is too low or when the chapter before is known. Any other
  // lock shows the padlock alone.
  if (lock == Lock::Level || (lock == Lock::Predecessor && before)) {
    const auto why = lock == Lock::Level ? getLang("chapter_1056", chapter.kaiqi_lvl)
                                         : getLang("chapter_after", getLang(before->name));
    sign->add(look::pill({make<Label>(why, look::bodyText(19))}, 36));
  }
  return sign;
}

// What lies on the picture of an open chapter.
void addSigns(Node& picture, std::int32_t chapterId) {
  const auto& chapters = the<ChapterManager>();
  if (chapters.getGainTotalStar(chapterId) == 0) {
    auto fresh = make<look::Badge>();
    fresh->setText(getLang("kit_new"));
    // The badge sits in a stack of its own, and it is this stack that grows and shrinks.
    auto pulse = stack({fresh});
    pulse->run(forever(sequence({scaleTo(0.4, 1), scaleTo(0.4, 1.25f)})));
    picture.add(corner(Align::Start, Align::Start, stack({.padding = 6}, {pulse})));
  }
  if (chapters.xingRewardEnable(chapterId).waiting() > 0)
    picture.add(corner(Align::End, Align::End, chestPicture(Chest::Waiting, 64)->setName("box")));
  const auto* counter = chapters.getChapterCountInfo(counterTypeOf(chapterId));
  // Counters with a typeId of 1 or less are not shown. The color of the number tells whether
  // attempts are left.
  if (counter && counter->typeId > 1) {
    auto text = make<Label>("", look::bodyText(18));
    text->setRich(getLang("chapter_1062", colorCode(counter->curCount > 0 ? COLOR_2 : COLOR_6),
                          counter->curCount, counter->totalCount));
    picture.add(corner(Align::End, Align::Start, look::pill({text})));
  }
}

NodeRef hand() {
  auto sprite = make<Sprite>(look::icon("click", 72, {look::brassShades, 2}));
  // The name matters: chapterCell() finds the hand by it to take it away.
  sprite->setName("hand")->run(forever(sequence({scaleTo(0.4, 0.8f), scaleTo(0.4, 1)})));
  return sprite;
}

}  // namespace

NodeRef chapterPicture(std::int32_t chapterId, Size size) {
  auto picture = make<Node>(size);
  const auto* chapter = ChapterManager::getZhangJieCfg(chapterId);
  if (!chapter) return picture;
  // The chapter's first battle, one from the middle, and its last.
  const auto line = mainLine({chapterId});
  look::Theatre theatre{look::Landscape(chapter->tupian), size};
  // Parts of the width and height: at 596 by 222 the last place is about (471, 93).
  constexpr Point places[] = {{0.17f, 0.52f}, {0.45f, 0.32f}, {0.79f, 0.42f}};
  // An empty line must not enter the loop, as size() - 1 would wrap around and there is no battle
  // to take.
  for (std::size_t i = 0; i < std::size(places) && !line.empty(); ++i) {
    // Nine battles give the indexes 0, 4 and 8. Two give 0, 0 and 1, and a single one stands at
    // all three places.
    const auto* battle = battleCfg(line[i * (line.size() - 1) / 2].battle.battleId);
    theatre.sites.push_back({{places[i].x * size.width, places[i].y * size.height},
                             look::Stronghold(battle ? battle->moxing_id : 0),
                             int(i) - 1});
  }
  picture->add(make<Sprite>(look::theatreGround(theatre, 0, size.width))->setAnchor(0, 0));
  const Color owner =
      the<ChapterManager>().isChapterPass(chapterId) ? look::heldColor : look::palette::red;
  for (const auto& site : theatre.sites) {
    auto stronghold = look::standing(look::stronghold(site.kind, owner));
    // The last battle is drawn larger. It is known by its address, so the loop must go over the
    // sites by reference.
    const float width = &site == &theatre.sites.back() ? 230 : 130;
    // Art 200 wide is scaled to 0.65 to fit 130, while art 100 wide would need 1.3 and stops at
    // 1.1.
    stronghold->setScale(std::min(1.1f, width / stronghold->size().width))->setPosition(site.at);
    picture->add(stronghold);
  }
  // Strongholds may reach past the edge of the picture and are cut off there.
  picture->setClipped(true);
  return picture;
}

NodeRef chapterCell(std::int32_t chapterId, Hint hint) {
  const auto& chapters = the<ChapterManager>();
  const auto* chapter = ChapterManager::getZhangJieCfg(chapterId);
  if (!chapter) return make<Node>();
  const Lock lock = chapters.getLock(chapterId);
  auto land = chapterPicture(chapterId, counterTypeOf(chapterId) > 1 ? exploreSize : storySize);
  auto picture = stack({land});
  auto title = column({.gap = 2, .across = Align::Start},
                      {make<Label>(getLang(chapter->name), look::titleText(27))});
  if (!chapter->desc.empty()) title->add(make<Label>(getLang(chapter->desc), look::quietText()));
  auto below = row({.gap = 10, .padding = {12, 0}, .height = 76}, {title, space()});

  if (lock == Lock::None) {
    const auto gained = chapters.getGainTotalStar(chapterId), total = totalStars(chapterId);
    below->add(look::stars(chapterStars(gained, total), mostStars, 36));
    below->add(make<Label>(formatText("%d/%d", gained, total), look::bodyText(22, COLOR_5)));
    addSigns(*picture, chapterId);
    if (hint == Hint::Hand) picture->add(hand());
  } else {
    // The filter is set on the land and not on the picture around it, so the padlock keeps its
    // full color.
    land->setFilter({0.5f, 0.53f, 0.6f});
    picture->add(lockSign(*chapter, lock));
  }

  using look::picture::PanelKind;
  auto cell = look::panel({.padding = {8, 8, 8, 4}, .across = Align::Fill}, {picture, below},
                          lock == Lock::None ? PanelKind::Brackets : PanelKind::Plain);
  cell->setName("chapter" + std::to_string(chapterId));
  if (lock == Lock::None) {
    // The plain pointer is good as long as the cell is, since the picture is part of it. The hand
    // may be missing or already gone, so it is looked up at each tap.
    const auto enter = [chapterId, picture = picture.get()] {
      if (auto* shown = picture->child("hand")) shown->remove();
      open(BattleMod{chapterId});
    };
    onTap(*cell, enter, {.look = TapStyle::Look::Bright, .sound = bannerSound});
  } else if (ChapterManager::isFoggyChapter(chapterId)) {
    onTap(*cell,
          [chapterId] { the<ChapterManager>().isFoggyOpen(chapterId, ChapterManager::Tips::Yes); },
          {.look = TapStyle::Look::None});
  }
  return cell;
}

}  // namespace kite
