/*
 * Builds the stages on which officers, or pools of items, are offered. The simplest shows one
 * officer and adds no play of its own. The others make a card for each pool and put them in a
 * Carousel, whose front card answers pool(); so turning the cards chooses where to draw, and
 * poolChanged() passes the choice on. Cards have to be added in the order of the pools, without
 * gaps, for the two numbers to agree.
 */
#include "engine/sprite.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/module/activity_module/carousel.h"
#include "kite/module/activity_module/offered_officer.h"
#include "kite/module/activity_module/pieces.h"
#include "look/scenery/officer.h"
#include "look/scenery/spotlight.h"

// Draws that offer officers: one alone, or three to choose from.
namespace kite::activity {
namespace {

using namespace engine;

class FeaturedOfficerStage final : public DrawStage {
 public:
  explicit FeaturedOfficerStage(const Context& context) : DrawStage(context) {
    // The cells hold keys of texts, which getLang() turns into words.
    const auto text = [this](const char* column) { return getLang(state().cell(column).text()); };
    auto officer = make<OfficerShow>(context.width - 24);
    officer->show({.card = state().cell("junguan").id(),
                   .title = text("style_1"),
                   .style = text("style_2"),
                   .story = text("jianjie")});
    setContent(officer);
  }
};

// The banner shows an officer whom this grade offers.
std::string nameOn(const ActivityState& state, const char* cardColumn) {
  // A card without an officer gives an empty name. Otherwise the result is a key and not yet a
  // text: officerCardOf() sends the same field through getLang().
  const auto officer = officerOn(state.cell(cardColumn).id());
  return officer ? officer->cfg->name : "";
}
std::string featuredOfficer(const ActivityState& state) { return nameOn(state, "junguan"); }
// The middle one of three is the officer of pool 2, whose column officerCardOf() reaches as
// "junguan_" with the number 2.
std::string middleOfficer(const ActivityState& state) { return nameOn(state, "junguan_2"); }

const ViewRow newTalent(12028, {.stage = stageOf<FeaturedOfficerStage>, .hero = featuredOfficer});
const ViewRow risingStar(12155, {.stage = stageOf<FeaturedOfficerStage>, .hero = featuredOfficer});

constexpr Size cardSize{330, 490};

NodeRef linkText(const std::string& text, std::function<void()> tapped) {
  auto style = look::bodyText(17, look::palette::cyan);
  style.underline = true;
  auto label = make<Label>(text, style);
  onTap(*label, std::move(tapped));
  return label;
}

// Who can be won in a pool, with one of his skills, his talents and the units that he adds.
NodeRef officerCardOf(const ActivityState& state, int pool) {
  constexpr float portraitWidth = 176, portraitHeight = 200, textWidth = 124;
  const auto officer = officerOn(state.row().at("junguan_", pool).id());
  // An empty node of full size takes the place of an unknown officer. Leaving the card out would
  // shift the later ones, and the front card would then name the wrong pool.
  if (!officer) return make<Node>(cardSize);
  const auto quality = officer->info.qual;
  // The info is copied into the function, which both the portrait and the link keep for later
  // taps.
  const auto look = [info = officer->info] {  // with the skill levels of the player's own, if any
    open(NewCommanderRecruitMod{.isShareType = 1, .shared = info, .hasSkillList = false});
  };
  auto bust = make<Sprite>(look::officerBust(officer->cfg->touxiang, portraitWidth));
  // The bust stands on the lower edge and is as wide as the frame, but its height isn't fixed; the
  // clipping set below cuts off what rises over 200.
  auto portrait = stack({.width = portraitWidth, .height = portraitHeight},
                        {make<Sprite>(look::spotlight(quality, {portraitWidth, portraitHeight})),
                         grow(column({.along = Align::End}, {bust}))});
  portrait->setClipped(true)->setName("officerPreview");
  onTap(*portrait, look, {.limit = 20, .look = TapStyle::Look::Bright});

  auto words = look::quietText(15, COLOR_1);
  words.width = textWidth;
  words.align = TextAlign::Centre;
  OfficerSkill skill{};
  // If the pool names no known skill, cfg stays null and no icon is made; the description and the
  // link don't depend on it.
  skill.cfg = config<SkillCfg>().find(state.row().at("skill_", pool).id());
  auto beside = column({.gap = 6, .width = textWidth},
                       {skill.cfg ? skillIcon(skill, 72) : nullptr,
                        richText(getLang(state.row().at("skilldesc_", pool).text()), words),
                        linkText(getLang("activity_1382"), look)});
  auto name = getLang(officer->cfg->name);
  // The name is fitted to 330 - 30 = 300, a little less than the 310 that the padding of 10 on
  // either side leaves.
  auto all = look::panel(
      {.gap = 14, .padding = 10, .across = Align::Fill},
      {row({.gap = 8}, {portrait, beside}),
       row({make<Label>(name, look::fitted(name, look::outlinedText(22, getQualityColor3b(quality)),
                                           cardSize.width - 30))}),
       talentBars(*officer, 2, 4), row({capacityBadges(*officer, 48)})},
      look::picture::PanelKind::Brackets);
  // The fixed size with a growing panel inside makes cards equally large, however much their
  // officers have to show.
  return stack({.width = cardSize.width, .height = cardSize.height}, {grow(all)});
}

// The draw is made in the pool of the officer in front; below him stands what else it holds.
class ThreeOfficersStage final : public DrawStage {
 public:
  explicit ThreeOfficersStage(const Context& context) : DrawStage(context) {
    Nodes cards;
    // Pools count from 1, and each adds one card, even if its officer is unknown.
    for (int pool = 1; pool <= drawPart().pools; ++pool)
      cards.push_back(officerCardOf(state(), pool));
    // After a turn the prizes are changed first, so they already fit the new pool when
    // poolChanged() tells of it.
    _carousel = make<Carousel>(CarouselStyle{.size = {context.width, cardSize.height + 8},
                                             .apart = 150,
                                             .rise = 0,
                                             .sideScale = 0.89f,
                                             .sideLight = 0.45f},
                               std::move(cards), [this] {
                                 showPrizes();
                                 poolChanged();
                               });
    setContent(column({.gap = 12}, {_carousel, _prizes}));
    // The prizes of the first card are filled in here, without waiting for a turn. This needs
    // _carousel, which showPrizes() asks for the front card.
    showPrizes();
  }
  int pool() const override { return _carousel->front(); }

 private:
  void showPrizes() {
    // The row itself stays in the layout and just its content is replaced; without this the prizes
    // of one pool would line up behind those of another.
    _prizes->removeChildren();
    const auto items = state().row().at("sreward_", _carousel->front()).items();
    _prizes->add(itemLine(items, context().width - 80, 76));
  }

  Ref<Carousel> _carousel;
  // The fixed height keeps the stage from changing its size with the prizes.
  const BoxRef _prizes = row({.height = 80}, {});
};

const ViewRow threeOfficers(12031, {.stage = stageOf<ThreeOfficersStage>, .hero = middleOfficer});

// Three pools of items, each with the best that it holds.
NodeRef poolCard(const ActivityState& state, int pool) {
  constexpr Size size{270, 400};
  static const char* const titles[] = {"activity_1366", "activity_1367", "activity_1368"};
  static const char* const palettes[] = {"jade", "royal", "crimson"};
  // Titles and palettes repeat after three pools: pool 4 gives (4 - 1) % 3 = 0 and looks like pool
  // 1.
  const auto place = std::size_t(pool - 1) % std::size(titles);
  const auto items = state.row().at("show_", pool).items();
  // The first item listed counts as the best. An empty list gives a default ItemCount, since
  // front() must not be called on it.
  const ItemCount best = items.empty() ? ItemCount() : items.front();
  const Thing thing = itemThing(best.id);
  auto words = look::quietText(18, COLOR_1);
  words.width = size.width - 40;
  words.align = TextAlign::Centre;
  // The ground is 8 smaller than the card each way, 262 by 392, so it doesn't cover the edge of
  // the panel beneath.
  auto ground = make<Sprite>(
      look::festive::stageGround({palettes[place], "rays"}, {size.width - 8, size.height - 8}));
  auto texts =
      column({.gap = 12, .padding = 16},
             {make<Label>(getLang(titles[place]), look::titleText(28)),
              richText(getLang("activity_1369"), words), itemIcon(best, 140),
              make<Label>(
                  thing.name,
                  look::fitted(thing.name, look::outlinedText(18, getQualityColor3b(thing.quality)),
                               size.width - 24))});
  return stack(
      {.width = size.width, .height = size.height},
      {grow(look::panel({}, {}, look::picture::PanelKind::Brackets)), ground, grow(texts)});
}

class WarCouncilStage final : public DrawStage {
 public:
  explicit WarCouncilStage(const Context& context) : DrawStage(context) {
    Nodes cards;
    for (int pool = 1; pool <= drawPart().pools; ++pool) cards.push_back(poolCard(state(), pool));
    // The height of 560 leaves room for cards of 400 and a rise of 120. The cards show their best
    // item themselves, so a turn has no row of prizes to renew.
    _carousel = make<Carousel>(CarouselStyle{.size = {context.width, 560},
                                             .apart = 214,
                                             .rise = 120,
                                             .sideScale = 0.68f,
                                             .sideLight = 0.6f},
                               std::move(cards), [this] { poolChanged(); });
    setContent(_carousel);
  }
  int pool() const override { return _carousel->front(); }

 private:
  Ref<Carousel> _carousel;
};

const ViewRow warCouncil(12032, {.stage = stageOf<WarCouncilStage>});

}  // namespace
}  // namespace kite::activity
