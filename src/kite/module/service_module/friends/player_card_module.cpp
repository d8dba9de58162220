/*
 * Shows a player's card and the two dialogs that belong to it, one for editing the own card and
 * one for reporting somebody. The card's buttons come from a shared table of actions; the entries
 * here add following, blocking and reporting to it, and conditions decide which of them fit the
 * player shown. A press closes the card before the action runs. The dialogs fill a request while
 * the player types and hand it over as a whole when the button is pressed.
 */
#include "kite/kit/drafts.h"
#include "kite/kit/parts/honors.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/player_card.h"
#include "kite/kit/text/lexicon.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/role/looks.h"
#include "look/widgets/check_box.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

FriendsManager& friends() { return the<FriendsManager>(); }

// Parts that are not given are left out: sex 2 and age 30 give both texts, sex 0 and age 30 the
// age alone, and sex 0 with age 0 an empty string.
std::string aboutText(const PlayerProfile& who) {
  std::string text =
      who.sex == 1 || who.sex == 2 ? getLang("friend_sex" + std::to_string(who.sex)) : "";
  if (who.old > 0) addToList(text, getLang("friend_age", who.old));
  return text;
}

NodeRef cardButtons(const FriendsInfoMod& card) {
  // One's own card offers editing and nothing else, so the actions below need not allow for the
  // player acting on themselves.
  if (card.info.id == the<RoleManager>().getRoleId())
    return dialogButton("friend_editCard", [info = card.info] { open(FriendsSettingMod{info}); });
  Nodes buttons;
  for (const auto& action : playerCardActions()) {
    // An action without a condition is shown on any card but the player's own.
    if (action.shown && !action.shown(card)) continue;
    // The card is copied into the handler, since closing the window may end the life of the one
    // passed in, and the action still needs it afterwards.
    const auto pressed = [card, act = action.pressed] {
      closeModule<FriendsInfoMod>();
      act(card);
    };
    buttons.push_back(
        look::button(getLang(action.name), pressed, {.kind = action.kind, .height = 52}));
  }
  // At most three to a line, and no line with one alone.
  Nodes lines;
  // Rounds the number of lines up and then shares out what is left, rounding up again. Seven
  // buttons make 3 lines of 3, 2 and 2; four make 2 and 2 rather than 3 and 1. One button in total
  // does stand alone, and none gives no lines.
  for (std::size_t left = (buttons.size() + 2) / 3, at = 0; left > 0; --left) {
    const auto count = (buttons.size() - at + left - 1) / left;
    const auto first = buttons.begin() + std::ptrdiff_t(at);
    lines.push_back(inColumns(Nodes(first, first + std::ptrdiff_t(count)), count));
    at += count;
  }
  return column({.gap = look::measure::gap, .across = Align::Fill}, std::move(lines));
}

// The title on show, and the one that is worn as a pendant if that is another.
NodeRef titlesOf(const PlayerProfile& who) {
  const auto* pendant = config<TouXiangCfg>().find(who.looks.pendant);
  // A pendant bound to title 5 is left out when 5 is also the title on show, and drawn when the
  // title is 4. One that has a row but no title is left out. An id without a row still goes to
  // getGuaJianSprite, together with the corps title.
  const bool isOther =
      !pendant || (pendant->chenghaoID > 0 && pendant->chenghaoID != who.looks.title);
  auto shown = titleIcon(who.looks.title);
  auto worn = isOther ? getGuaJianSprite(who.looks.pendant, 30, who.corpsTitle) : nullptr;
  // Null when there is nothing to draw, so the card does not get an empty row.
  return shown || worn ? row({.gap = 6}, {shown, worn}) : nullptr;
}

NodeRef cardSheet(const FriendsInfoMod& card) {
  const PlayerProfile& who = card.info;
  // May be null for a rank that has no row; the card then says none.
  const auto* rank = RoleManager::getJunXianCfg(who.junXian);
  auto words = column(
      {.gap = 8, .across = Align::Start},
      {titlesOf(who),
       personName({.name = who.name, .looks = who.looks, .level = who.level, .vip = who.vipLevel},
                  26),
       row({.gap = 6}, {brassIcon("power-lightning"),
                        make<Label>(getLang("friend_power", who.power), look::titleText(22))}),
       make<Label>(aboutText(who), look::quietText())});
  // An empty signature is replaced by a standing text in another color, so that it is not taken
  // for the player's own words.
  const bool isSigned = !who.content.empty();
  auto signature = make<Label>(isSigned ? who.content : getLang("friend_noSignature"),
                               look::quietText(18, isSigned ? COLOR_1 : COLOR_7));
  const auto none = getLang("common_none");
  return sheet({row({.gap = 18}, {playerHead(who.looks, 132), grow(words)}),
                attributeLine(getLang("friend_rank"), rank ? getLang(rank->name) : none),
                attributeLine(getLang("friend_corps"), who.corpsId != 0 ? who.corpsName : none),
                attributeLine(getLang("friend_fans"), formatNumber(who.fansNum)),
                look::inset({.padding = 16, .across = Align::Fill}, {signature}),
                cardButtons(card)});
}

// The card is also opened from pop-ups, so it lies on their layer.
const auto cardWindow = sheetWindow<FriendsInfoMod>(
    {.title = "friend_cardTitle", .content = cardSheet}, {.onLayer = ALERT_LAYER});

bool isFollowed(const FriendsInfoMod& card) { return friends().isMyFriends(card.info.id); }
bool isBlocked(const FriendsInfoMod& card) { return friends().isBlack(card.info.id); }

// Follow and unfollow share one place in the order and have opposite conditions, so exactly one of
// them appears. Block and unblock are paired in the same way.
const PlayerCardEntry follow{
    {.name = "friend_follow",
     .order = 10,
     .pressed = [](auto& card) { friends().reqFriendsAddReq(card.info.id); },
     .shown = std::not_fn(isFollowed),
     .kind = ButtonKind::Green}};
const PlayerCardEntry unfollow{
    {.name = "friend_unfollow",
     .order = 10,
     .pressed = [](auto& card) { friends().reqFriendsDeleteReq(card.info.id); },
     .shown = isFollowed}};
const PlayerCardEntry block{
    {.name = "friend_block",
     .order = 80,
     .pressed =
         [](auto& card) {
           // The answer to the question comes after this function has returned, so the id is
           // copied and not reached through the card.
           ask({.name = "FriendsInfoModule:block",
                .text = getLang("friend_blockAsk"),
                .yes = [id = card.info.id] { friends().reqAddBlackInfo({id}); }});
         },
     .shown = std::not_fn(isBlocked),
     .kind = ButtonKind::Red}};
const PlayerCardEntry unblock{{.name = "friend_unblock",
                               .order = 80,
                               .pressed =
                                   [](auto& card) {
                                     friends().reqDelBlackInfo(FriendsDelBlackListReq::listed,
                                                               {card.info.id});
                                   },
                               .shown = isBlocked}};
const PlayerCardEntry report{
    {.name = "friend_report",
     .order = 90,
     .pressed = [](auto& card) { open(InformMod{card.info.id, card.info.name, card.chatInfo}); },
     .kind = ButtonKind::Red}};

// Tabs as a choice of one: the texts are `prefix` with each number from `first` to `last`.
NodeRef choice(const std::string& prefix, int first, int last, std::int32_t& chosen) {
  std::vector<std::string> texts;
  for (int number = first; number <= last; ++number)
    texts.push_back(getLang(prefix + std::to_string(number)));
  auto tabs =
      look::tabs(std::move(texts), [&chosen, first](int index) { chosen = first + index - 1; },
                 {.height = 46});
  // A value outside the range picks the nearest tab, as an index beyond the tabs would fit none of
  // them.
  tabs->setSelectedIndex(std::clamp(chosen, first, last) - first + 1);
  return tabs;
}

// Edits the player's own card.
class FriendsSettingModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("friend_editCard"));
    const auto& own = loadData<FriendsSettingMod>().info;
    // Works on a copy, so closing without saving changes nothing. The values are given by position
    // and must follow the order of the request's fields.
    _card = {own.old, own.sex, own.content, own.showSign};
    // Closes at once without waiting for the server's answer.
    const auto save = [this] {
      friends().reqFriendsSettingInfoReq(_card);
      close();
    };
    return sheet(
        {look::sectionHead(getLang("friend_signature")),
         editField(_card.content, {nl2Str, onlyDrawn, atMost(longestSignature), checkSensitiveWord},
                   {.hint = getLang("friend_signatureHint"), .height = 84, .wraps = true}),
         look::checkBox(getLang("friend_showSignature"), _card.showSign != 0,
                        [this](bool isOn) { _card.showSign = isOn; }),
         look::sectionHead(getLang("friend_gender")), choice("friend_sex", 0, 2, _card.sex),
         look::sectionHead(getLang("friend_ageTitle")),
         amountPicker(0, oldestAge, std::clamp(_card.old, 0, oldestAge),
                      [this](int age) { _card.old = age; }),
         dialogButton("friend_save", save)});
  }

  FriendsSettingInfoReq _card;
};
const ModuleRow<FriendsSettingModule, FriendsSettingMod> settingRow{{.onLayer = ALERT_LAYER}};

// Reports a player. The server's answer closes it.
class InformModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("friend_reportTitle"));
    const auto& mod = loadData<InformMod>();
    // The reason starts at 1, in keeping with the first tab that is shown as chosen. The chat text
    // comes along as evidence and may be empty, in which case the quote below is left out.
    _report = {.playerId = mod.playerId, .reportType = 1, .evidence = mod.chatInfo.text};
    NodeRef quote;
    if (!_report.evidence.empty())
      quote = look::inset({.padding = 14, .across = Align::Fill},
                          {make<Label>(_report.evidence, look::quietText())});
    // One draft for each reported player, so words begun about one do not turn up in a report on
    // another, and are there again if the dialog is reopened.
    auto& draft = draftOf("InformMod", std::to_string(mod.playerId));
    const auto words =
        editField(draft, {nl2Str, atMost(longestExplanation)},
                  {.hint = getLang("friend_reportHint"), .height = 120, .wraps = true});
    // Takes the words from the field at the moment of sending. The draft is emptied last, after
    // they have been copied into the report. It is held by reference, so it has to outlive this
    // dialog.
    const auto send = [this, words, &draft] {
      _report.explain = words->value();
      friends().reqPlayerReport(_report);
      emptySent(draft);
    };
    return sheet({make<Label>(getLang("friend_reportWhy", mod.name), look::bodyText(20)),
                  choice("friend_reason", 1, reportReasons, _report.reportType), quote, words,
                  dialogButton("friend_sendReport", send)});
  }

  PlayerReportReq _report;
};
const ModuleRow<InformModule, InformMod> informRow{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite
