/*
 * Builds the parts that activity pages have in common: banner, period tags, rules, notes, lines of
 * items, texts for amounts, and buttons that lead to other screens. They are derived from the
 * activity's state, and the page body puts them over a picture of the best prize when the content
 * leaves enough room. Some nodes keep a reference to the context or its state and read it later,
 * when they are laid out, pressed or run, so the context must outlive them. Buttons are built
 * first and then passed through the block functions, which gray them and explain why.
 */
#include "kite/module/activity_module/pieces.h"

#include "kite/config/officer/officer.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/campaign/chapter_manager.h"

namespace kite::activity {
namespace {

using namespace engine;

// The most precious thing that can be won or bought here, rather an officer or a unit than an item;
// none in an activity that gives nothing but gold. Speed-ups, which nearly every activity gives,
// come after anything else of their quality.
Thing bestPrize(const ActivityState& state) {
  Thing best{.quality = 0};
  // Doubling leaves room for half steps: a speed-up of quality 5 is worth 9, below other items of
  // quality 5 with 10 but above those of quality 4 with 8. A figure adds two qualities, so an
  // officer of quality 4 is worth 12 and beats an item of quality 5.
  const auto worth = [](const Thing& thing) {
    return 2 * (thing.quality + (thing.figure ? 2 : 0)) - (thing.icon == "stopwatch" ? 1 : 0);
  };
  const auto look = [&](std::int32_t itemId) {
    if (itemId == GameDef::ITEM_GOLD) return;
    // Of two equal things the first one found stays, so the order of the parts decides.
    if (Thing thing = itemThing(itemId); worth(thing) > worth(best)) best = std::move(thing);
  };
  for (const Part& part : state.activity().parts) {
    if (part.goals)
      for (const Goal& goal : goalsOf(state, *part.goals))
        for (const auto& item : goal.reward) look(item.id);
    if (part.offers)
      for (const Pack& pack : packsOf(state, *part.offers))
        for (const auto& item : pack.goods) look(item.id);
    // Of a draw with several pools only the first is searched.
    if (part.draw)
      for (const Prize& prize : prizesOf(state, *part.draw, std::min(part.draw->pools, 1)))
        look(prize.item.id);
    if (part.ranks)
      for (const Band& band : bandsOf(state, *part.ranks))
        for (const auto& item : band.reward) look(item.id);
  }
  return best;
}

// Lets the scrolling content fill the page and paints the prize into the gap that short content
// leaves under it. The picture is made anew only when its height, the prize or the banner's hero
// changes, because layout() can run often.
class PageBody final : public Node {
 public:
  // A caller with a scroll of its own passes it in; the content is still needed, as its height
  // decides how large the gap is.
  PageBody(const Context& context, const NodeRef& content, Ref<Scroll> scroll)
      : _context(context),
        _content(content),
        _scroll(scroll ? std::move(scroll) : make<Scroll>(content)) {
    _rest->setName(look::pageFill);
    add(_rest);
    // Above the picture, which was added without an order, so that the content covers it wherever
    // they meet.
    add(_scroll, 1);
  }

  void layout() override {
    constexpr float margin = 14, least = 180, roomForName = 260;
    constexpr float step = 20;  // few different sizes are painted
    const auto [width, height] = size();
    put(*this, *_scroll, {0, 0, width, height});
    // Rounded down to steps of 20: a height of 900 with 633 of content leaves 253 after the
    // margin, which becomes 240. That is enough for the picture but not for the name, which needs
    // 260. The result is negative when the content is higher than the page.
    const float left =
        std::floor((height - _content->wantedSize(width).height - margin) / step) * step;
    auto recipe = recipeOf(_context.state);
    // Too small a gap skips the search through all parts; the empty prize then hides the picture
    // below.
    const Thing prize = left < least ? Thing() : bestPrize(_context.state);
    const std::tuple shown{left, prize.name, recipe.hero};
    if (std::exchange(_shown, shown) == shown) return;
    // What the banner or the poster shows already isn't shown again.
    _rest->setVisible(!prize.icon.empty() && prize.icon != recipe.hero &&
                      prize.icon != _context.state.cell("poster").text());
    if (!_rest->visible()) return;
    // Set only after the comparison, which needs the hero that the banner shows.
    recipe.hero = prize.icon;
    const Size room{width - 2 * margin, left};
    _rest->setPicture(prize.figure
                          ? look::festive::stagePlate(recipe, prize.figure(left * 0.6f), room)
                          : look::festive::heroPlate(recipe, room));
    _rest->setPosition(width / 2, margin + left / 2);
    // Removed before the check of the height, or the name of an earlier prize would stay in a gap
    // that has become too low for it.
    _rest->removeChildren();
    if (left < roomForName) return;
    auto name = look::honour(prize.name, prize.quality);
    _rest->add(name);
    name->setPosition(room.width / 2, 34);
  }

 private:
  const Context& _context;
  const NodeRef _content;
  const Ref<Scroll> _scroll;
  const Ref<Sprite> _rest = make<Sprite>();
  std::tuple<float, std::string, std::string> _shown;  // the height, the prize and the hero
};

std::string playText(const ActivityState& state, const char* key = "activity_1205") {
  return periodText(state, state.icon.time1, state.icon.time2, key);
}

Nodes periodTags(const ActivityState& state) {
  const auto& icon = state.icon;
  const TextStyle style = look::bodyText(15);
  // The page of an event that ends stays until the player leaves it.
  const auto follow = [&](std::function<std::string(double left)> text) {
    auto label = countdownTo(double(icon.time3), [text = std::move(text)](double left) {
      return left > 0 ? text(left) : getLang("common_10054");
    });
    label->setStyle(style);
    return look::festive::timeTag(label);
  };
  const auto tag = [&](const std::string& text) { return follow([text](double) { return text; }); };
  if (!state.hasEnd()) return {};
  const auto& own = state.activity().periodTexts;
  // The activity's own texts replace the usual ones by position. The pointer leads into the
  // activity's strings, so it may be used only while those exist.
  const auto key = [&own](std::size_t at, const char* usual) {
    return at < own.size() ? own[at].c_str() : usual;
  };
  switch (state.activity().period) {
    case Period::Play:
      return {tag(playText(state, key(0, "activity_1125")))};
    case Period::Whole:
      return {tag(periodText(state, icon.time1, icon.time3, key(0, "activity_1125")))};
    case Period::Phases:
      // Two texts of its own give two lines in one tag, one for each phase; any other number falls
      // back to the common sentence.
      if (own.size() == 2)
        return {tag(playText(state, own[0].c_str()) + "\n" +
                    periodText(state, icon.time2, icon.time3, own[1].c_str()))};
      return {tag(getLang("activity_1068", playText(state, "activity_1578"),
                          periodText(state, icon.time2, icon.time3, "activity_1578")))};
    case Period::Countdown:
      // The key is copied into a string, because the callback keeps running long after this
      // function has returned.
      return {follow([text = std::string(key(0, "activity_1476"))](double left) {
        return getLang(text, formatTime(left));
      })};
    case Period::None:
      break;
  }
  return {};
}

NodeRef detailsButton(const std::string& details) {
  const auto explain = [details] {
    the<AlertManager>().showPureTextTipsAlert({"ActivityNote:onTips", getLang(details)});
  };
  return look::button(getLang("activity_1382"), explain,
                      {.kind = look::ButtonKind::Blue, .width = 116});
}

NodeRef noteRow(const Context& context, const Note& note) {
  InfoRow row{.title = colored(getLang(note.title, note.value), COLOR_5),
              .text = note.text.empty() ? "" : getLang(note.text, note.value)};
  if (!note.icon.empty()) row.left = look::item(5, note.icon);
  if (!note.items.empty()) row.under = itemLine(note.items, context.width - 260, 64);
  // With neither a button nor details beside it, the figure has the room to be larger.
  const bool isAlone = !note.go && note.details.empty();
  const auto way = note.go ? wayButton(note.go, 150) : nullptr;
  // The button stays in its place when the activity closes, and tells the reason instead of
  // leading on.
  if (way) blockAfterPlay(*way, context.state.id());
  const auto figure = look::titleText(isAlone ? 32 : 26);
  row.right =
      column({.gap = 2}, {note.figure.empty() ? nullptr : make<Label>(note.figure, figure),
                          note.details.empty() ? nullptr : detailsButton(note.details), way});
  // Rows with something under their text grow with it.
  if (!row.under) row.under = make<Node>(Size{1, 1});
  return infoRow(std::move(row));
}

}  // namespace

look::festive::Recipe recipeOf(std::string_view words, std::int32_t seed) {
  auto recipe = look::festive::recipeOf(words, seed);
  // An officer's name is turned into the key of his portrait. A name that the table doesn't hold
  // is left as it is.
  if (look::festive::isOfficer(recipe.hero))
    for (const auto& officer : config<JunguanCfg>())
      if (officer.name == recipe.hero) recipe.hero = "officer" + std::to_string(officer.touxiang);
  return recipe;
}

look::festive::Recipe recipeOf(const ActivityState& state) {
  std::string words = state.common().icon;
  const auto& ownHero = viewOf(state.id()).hero;
  // The view's hero replaces the last word: "gold rays gift" with "chest" becomes "gold rays
  // chest". For a single word rfind() returns npos, npos + 1 is 0, and the whole text is replaced.
  if (const auto hero = ownHero ? ownHero(state) : ""; !hero.empty())
    words.replace(words.rfind(' ') + 1, words.npos, hero);
  return recipeOf(words, state.id());
}

std::vector<std::int32_t> currenciesOf(const ActivityState& state) {
  // The currencies that the view names come first; the others follow in the order in which they
  // are found, none of them twice.
  std::vector<std::int32_t> ids = viewOf(state.id()).spends;
  const auto add = [&ids](std::int32_t id) {
    if (std::ranges::count(ids, id) == 0) ids.push_back(id);
  };
  // Points that the event keeps itself aren't in the bag; its page tells them.
  const auto& points = state.activity().pointsItem;
  // Draws that cost nothing add no currency.
  for (const auto& offer : drawOffersOf(state.id(), 1))
    if (offer.price > 0 && (points.empty() || offer.currency != state.cell(points).id()))
      add(offer.currency);
  for (const Part& part : state.activity().parts) {
    if (!part.offers) continue;
    // An exchange tells with each price how much the player has.
    for (const Pack& pack : packsOf(state, *part.offers))
      if (pack.price.size() == 1 && pack.price[0].id == GameDef::ITEM_GOLD) add(pack.price[0].id);
  }
  return ids;
}

std::string periodText(const ActivityState& state, std::int64_t from, std::int64_t until,
                       const char* key) {
  constexpr auto format = "%m-%d %H:%M";
  // The end is exclusive, so the last minute that still counts is shown: an end at midnight is
  // written as 23:59 of the day before.
  const auto first = double(from), last = double(until - 60);
  return state.activity().isUtcAbroad
             ? getLang(key, sharedTime(format, first, ""), sharedTime(format, last))
             : getLang(key, timeFormat(format, first), timeFormat(format, last));
}

NodeRef activityBanner(const Context& context, Help help) {
  const auto& state = context.state;
  // From 640 on the banner reaches the edges; on a narrower page it is 16 smaller and stands 8
  // below the top.
  const bool isFlush = context.width >= 640;
  const float height = state.activity().period == Period::Phases ? 204 : 184;
  auto banner = look::festive::banner(
      recipeOf(state), {isFlush ? context.width : context.width - 16, height},
      {getLang(state.nameKey()), getLang(state.descriptionKey()), periodTags(state)});
  NodeRef corner;
  if (help == Help::Yes) {
    // Holds a reference to the state, so that the rules are those of the moment of the press.
    auto button = look::helpButton([&state] { showRules(state); });
    button->setName("rules");
    corner = grow(column({.padding = 10, .along = Align::Start, .across = Align::End}, {button}));
  }
  const auto& over = viewOf(state.id()).overBanner;
  // The order is that of the layers: the help button comes last and isn't covered by what the view
  // lays over the banner.
  return column({.padding = {0, isFlush ? 0.f : 8.f, 0, 0}},
                {stack({banner, over ? over(context) : nullptr, corner})});
}

// Lets 36 flakes fall over a banner without end. Place, size, turn, speed and delay are worked out
// from the index and not drawn at random, so the scene is the same each time.
NodeRef falling(const Context& context, PictureRef flake, float scale) {
  constexpr int flakes = 36;
  constexpr float height = 184;
  auto sky = make<Node>(Size{context.width, height});
  for (int i = 0; i < flakes; ++i) {
    auto one = make<Sprite>(flake);
    // The flakes are spread evenly over the width, and each drifts between 12 to the left and 12
    // to the right on its way down.
    const float x = context.width * (float(i) + 0.5f) / flakes, drift = float(i % 5 - 2) * 6;
    one->setScale(scale * (1 + 0.4f * float(i % 3)))
        ->setRotation(float(i * 67 % 360))
        ->setOpacity(0);
    const double seconds = 2.6 + 0.3 * (i * 7 % 5);
    // Each round begins with a jump back to the top, which can't be seen because the flake has
    // faded out before it.
    const auto fall = sequence(
        {place({x, height - 6}), fadeIn(0.1), moveBy(seconds, {drift, 12 - height}), fadeOut(0.1)});
    // 13 and 36 have no common divisor, so each delay from 0 to 3.15 seconds occurs once, and
    // neighbours don't start one after the other like a wave.
    one->run(sequence({wait(0.09 * (i * 13 % flakes)), forever(fall)}));
    sky->add(one);
  }
  return sky;
}

// Text key of what this edition keeps for the player; empty: nothing.
static std::string leftoversOf(const ActivityState& state) {
  const Leftovers& leftovers = state.activity().leftovers;
  // Without a language of its own the value is compared with itself, so the leftovers then apply
  // to every language.
  return leftovers.language.value_or(languageCode()) == languageCode() ? leftovers.name : "";
}

static std::string rulesOf(const ActivityState& state) {
  const auto rules = getLang(state.rulesKey());
  const auto leftovers = leftoversOf(state);
  return leftovers.empty() ? rules
                           : rules + "\n" + getLang("activity_leftovers", getLang(leftovers));
}

void showRules(const ActivityState& state) {
  the<AlertManager>().showPureTextTipsAlert(
      {"Act" + std::to_string(state.id()) + "Panel:onClickTips", rulesOf(state)});
}

// Ranks that are paid by mail leave nothing to claim, unless there are goals too.
static bool hasClaimTime(const ActivityState& state) {
  bool hasGoals = false, isMailed = false;
  for (const Part& part : state.activity().parts) {
    hasGoals |= bool(part.goals);
    isMailed |= part.ranks && part.ranks->claimKey == 0;
  }
  // There must be time between the end of play and the end of the event. Ranks with claimKey 0 are
  // the mailed ones; goals next to them bring the claim time back.
  return state.icon.time3 > state.icon.time2 && (hasGoals || !isMailed);
}

NodeRef rulesText(const Context& context) {
  const auto& state = context.state;
  TextStyle style = look::quietText(20, COLOR_1);
  style.width = context.width - 72;  // as wide as the panel, or it would be laid out twice
  style.lineGap = 8;
  Nodes parts{look::sectionHead(getLang("activity_1144")), richText(rulesOf(state), style)};
  if (state.activity().period != Period::None && state.hasEnd()) {
    parts.push_back(look::sectionHead(getLang("activity_1204")));
    parts.push_back(richText(playText(state), style));
  }
  if (hasClaimTime(state)) {
    parts.push_back(look::sectionHead(getLang("activity_1215")));
    parts.push_back(richText(periodText(state, state.icon.time2, state.icon.time3), style));
  }
  return look::panel({.gap = 12, .padding = 22, .across = Align::Fill}, std::move(parts),
                     look::picture::PanelKind::Brackets);
}

NodeRef leftoversReminder(const Context& context) {
  const auto name = leftoversOf(context.state);
  if (name.empty()) return nullptr;
  auto text = make<Label>("", look::bodyText(18, COLOR_5));
  auto line = stack({grow(make<Fill>(Size{}, look::palette::abyss.fade(0.7))),
                     row({.gap = 8, .padding = {10, 5}}, {brassIcon("stopwatch", 22), text})});
  line->setName("leftovers");
  line->setVisible(false);
  // Each frame, so that nothing moves below the player's finger once the window can be seen.
  const auto follow = [&context, name, &line = *line, &text = *text, shown = 0.0]() mutable {
    constexpr double lastDay = 86400;
    // Rounded up to whole seconds, so that the check below lets the text change once a second
    // although this runs each frame.
    double left = std::max(0.0, std::ceil(double(context.state.icon.time2) - getServerTime()));
    // Zero stands for hidden. With 90000 seconds left the line is still hidden, and from 86400 on
    // it shows, provided that the player has leftovers.
    if (left > lastDay || !hasLeftovers(context.state)) left = 0;
    if (std::exchange(shown, left) == left) return;
    line.setVisible(left > 0);
    text.setText(getLang("activity_leftovers_soon", getLang(name), formatTime(left)));
  };
  auto all = column({.across = Align::Fill}, {line});
  // The column runs the callback and also holds the line and the text, so the references captured
  // above last as long as the calls do. The column itself is never hidden.
  all->run(forever(call(follow)));
  return all;
}

static constexpr std::int64_t shortFrom = 100000;

std::string amountText(std::int64_t amount) {
  return amount < shortFrom ? grouped(amount) : formatNumber(double(amount));
}

std::pair<std::string, std::string> amountTexts(std::int64_t value, std::int64_t need) {
  // One large number is enough to shorten both, so that they can be compared at a glance: 5 of
  // 200000 has both sides written by formatNumber().
  if (std::max(value, need) < shortFrom) return {grouped(value), grouped(need)};
  return {formatNumber(double(value)), formatNumber(double(need))};
}

std::string progressText(std::int64_t value, std::int64_t need) {
  const auto [reached, wanted] = amountTexts(value, need);
  return getLang("common_10091", reached, wanted);
}

NodeRef itemLine(const std::vector<ItemCount>& items, float room, float side) {
  constexpr float gap = 8, smallest = 56;
  // Shrinks the icons until all fit into one line, but not below 56. In a room of 420, six items
  // asked for at 76 become 63 wide; ten would need 34, stay at 56 and go into two lines of six and
  // four.
  const float each = std::floor((room + gap) / float(std::max<std::size_t>(items.size(), 1)) - gap);
  // The lower bound can't exceed the upper one, which std::clamp requires: a wanted side of 54 is
  // below the smallest of 56.
  side = std::clamp(each, std::min(smallest, side), side);
  // At least one column, even when the room is narrower than an icon; the loop below divides by
  // it.
  const auto columns = std::size_t(std::max(1.f, (room + gap) / (side + gap)));
  Nodes lines;
  for (std::size_t i = 0; i < items.size(); ++i) {
    if (i % columns == 0) lines.push_back(row({.gap = gap}, {}));
    lines.back()->add(itemIcon(items[i], side));
  }
  return column({.gap = gap, .across = Align::Start}, std::move(lines));
}

std::vector<ItemCount> itemsOf(const std::vector<ActItem>& items) {
  std::vector<ItemCount> counts;
  for (const auto& [itemId, count] : items) counts.push_back({itemId, count});
  return counts;
}

// A way names either a screen, which is opened by name, or a scene and module to go to. The
// beginner's detour calls this once more with another screen, so it can't repeat.
void follow(const Way& way) {
  // A beginner has a single chapter, and goes straight to its map.
  if (way.screen == "ChapterMod" && !the<ChapterManager>().isFirstChapterPass()) {
    Way toFirstChapter = way;
    toFirstChapter.screen = "BattleMod";
    toFirstChapter.index = 0;
    toFirstChapter.values = {{"isFromGuild", 1}};
    return follow(toFirstChapter);
  }
  LoadValues values = way.values;
  // An index of 0 isn't passed on at all, so the screen receives no such value.
  if (way.index != 0) values.emplace_back("index", way.index);
  if (way.screen.empty()) {
    go({.scene = way.scene, .module = way.module, .loadData = values});
  } else {
    const std::string closes = way.closes;        // the way may belong to a button of that window
    openByName(way.screen, values, Reopen::Yes);  // the same window may show another activity
    if (!closes.empty()) the<ModuleManager>().close(closes);
  }
}

Ref<look::Button> wayButton(const Way& way, float width) {
  // The button keeps its own copy of the way, which may come from a list that doesn't outlive the
  // building of the page.
  return look::button(getLang(way.label), [way] { follow(way); },
                      {.kind = look::ButtonKind::Blue, .width = width});
}

void block(look::Button& button, const std::string& inTheWay) {
  // An empty reason leaves the button untouched, so callers can pass on what they get without a
  // check.
  if (inTheWay.empty()) return;
  button.setGrayLook(true);
  button.onPress([inTheWay] { the<TipsWordManager>().showWord(inTheWay); });
}

void blockAfterPlay(look::Button& button, std::int32_t actId) {
  block(button, getLang(the<ActivityManager>().whyClosed(actId)));
}

void blockAfterEnd(look::Button& button, std::int32_t actId) {
  // While the activity still runs, the button stays usable even if whyClosed() already has a
  // reason; that is the difference from blockAfterPlay().
  if (!the<ActivityManager>().isRunning(actId)) blockAfterPlay(button, actId);
}

void blockUnlessReady(look::Button& button, std::int32_t status, std::int32_t actId,
                      const std::string& unmet) {
  // Any other status leaves nothing to do, so the button turns gray without a reason and the
  // remaining checks are skipped.
  if (status != ActUnmet && status != ActClaimable) return button.setGray(true);
  if (status == ActUnmet) block(button, getLang(unmet));
  // Comes after the check for an unmet goal, so that both an unmet and a claimable reward are
  // blocked once the activity is over.
  blockAfterEnd(button, actId);
}

NodeRef pageBody(const Context& context, NodeRef content, Ref<Scroll> scroll) {
  return make<PageBody>(context, content, std::move(scroll));
}

NodeRef notesNode(const Context& context, const Notes& notes) {
  Nodes rows;
  for (const Note& note : notesOf(context.state, notes)) rows.push_back(noteRow(context, note));
  return column({.gap = roomy(8, 14), .across = Align::Fill}, std::move(rows));
}

}  // namespace kite::activity
