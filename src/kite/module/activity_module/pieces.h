#pragma once
#include "kite/module/activity_module/view.h"
#include "kite/module/phone_height.h"
#include "kite/module/showcase.h"

namespace kite {
struct RankLine;
}

// The pieces that the standard panel is made of, for activities with pages of their own.
namespace kite::activity {

look::festive::Recipe recipeOf(const ActivityState& state);
// As in the tables, where the hero may be an officer by name: "gold rays officer_hale".
look::festive::Recipe recipeOf(std::string_view words, std::int32_t seed);
// With the name, the description and the period; perhaps with a button for the rules.
enum class Help : std::uint8_t { No, Yes };
NodeRef activityBanner(const Context& context, Help help = Help::Yes);
// What the player can pay with here: gold, gems or tokens.
std::vector<std::int32_t> currenciesOf(const ActivityState& state);
// The end is shown as its last minute.
std::string periodText(const ActivityState& state, std::int64_t from, std::int64_t until,
                       const char* key = "activity_1205");
// Flakes that fall in front of the banner, for OwnView::overBanner.
NodeRef falling(const Context& context, engine::PictureRef flake, float scale);
void showRules(const ActivityState& state);
NodeRef rulesText(const Context& context);
// On the last day of play, a line about what the player holds and will lose; else it takes no room.
NodeRef leftoversReminder(const Context& context);

// "1,980", and from a hundred thousand on "120K".
std::string amountText(std::int64_t amount);
// Two that are compared: if one is shortened, both are.
std::pair<std::string, std::string> amountTexts(std::int64_t value, std::int64_t need);
std::string progressText(std::int64_t value, std::int64_t need);  // "60 / 1,980"
// As many items side by side as there is room for, smaller where there are many.
NodeRef itemLine(const std::vector<ItemCount>& items, float room, float side = 74);
std::vector<ItemCount> itemsOf(const std::vector<ActItem>& items);
void follow(const Way& way);
engine::Ref<look::Button> wayButton(const Way& way, float width = 116);
// The links at the foot of a tab, made anew at each refresh.
void showLinks(engine::Box& foot, const Context& context, const std::string& tab);
// Scrolls what a page holds. Where that leaves much of the page empty, the best prize of the
// activity fills the rest. Put it into grow().
NodeRef pageBody(const Context& context, NodeRef content, engine::Ref<engine::Scroll> scroll = {});

// Grays a button whose tap then only tells what is in the way. Nothing changes if that is empty.
void block(look::Button& button, const std::string& inTheWay);
// The same for what works only while the activity is played, such as drawing and buying, and for
// what works until it has ended, such as claims.
void blockAfterPlay(look::Button& button, std::int32_t actId);
void blockAfterEnd(look::Button& button, std::int32_t actId);
// The same for a button that claims a reward with this status. It is dead after the claim.
void blockUnlessReady(look::Button& button, std::int32_t status, std::int32_t actId,
                      const std::string& unmet = "kit_claim_unmet");

std::string goalName(const Goal& goal);  // of the node that claims it
void claim(std::int32_t actId, const Goal& goal);
NodeRef goalButton(std::int32_t actId, const Goal& goal);     // or its mark, once it is claimed
NodeRef wideClaim(const Context& context, const Goal& goal);  // at the foot of a window
NodeRef dayCard(const Goal& goal, engine::Size size, bool isLit, std::function<void()> tapped);
NodeRef goalProgress(const Goal& goal);
NodeRef goalRow(const Context& context, const Goal& goal, bool showsProgress = true);
// With something else in place of the progress.
NodeRef goalRow(const Context& context, const Goal& goal, NodeRef standing);
NodeRef goalsNode(const Context& context, const Goals& goals);

// Asks as the offers say, and buys while the pack is still the same.
void buy(std::int32_t actId, const Offers& offers, const Pack& pack);
engine::Ref<look::Button> buyButton(const Context& context, const Offers& offers, const Pack& pack,
                                    float width = 148);
// How much is off the full price, and that price struck through; none without a discount.
NodeRef discountTag(const Pack& pack);
NodeRef fullPriceLine(const Pack& pack);
NodeRef limitLine(const Pack& pack);  // the purchases that are left
// `name` takes the place of the pack's own.
NodeRef packRow(const Context& context, const Offers& offers, const Pack& pack,
                const std::string& name = {});
NodeRef packCard(const Pack& pack, float width, NodeRef button);
NodeRef offersNode(const Context& context, const Offers& offers);

NodeRef notesNode(const Context& context, const Notes& notes);

std::string nameTitle(const Ranks& ranks);  // above the names
// Places that nobody holds yet, up to ten or as many as the ranking has. Without `places`, an empty
// ranking stays empty.
std::vector<RankData> withFreePlaces(std::vector<RankData> rows, int places = 0);
// "120 more to reach rank 4", while the race is on. Rankings without a hint have no such scores.
std::string nextRankText(const ActivityState& state, const Ranks& ranks,
                         const ActTopRankRsp& ranking);
// A line without cells. A tap shows the player or the corps. A row without an id is a free place.
RankLine rankLineOf(const RankData& row, bool isOfCorps, std::int64_t ownId);
// The own rank, a row for each band, and who holds the first three places.
NodeRef bandsNode(const Context& context, const Ranks& ranks);
NodeRef rankClaimButton(const ActivityState& state, const Ranks& ranks);  // none without a claim
std::unique_ptr<ActivityPage> rankingPage(const Context& context, const Ranks& ranks);

// The buttons for one draw and for many, by the manager's present state.
DrawOffers drawOffersOf(std::int32_t actId, int pool = 0);
// The stage, then what `below` makes at each refresh, then the buttons.
std::unique_ptr<ActivityPage> drawPage(const Context& context, PartMaker below = {});

}  // namespace kite::activity
