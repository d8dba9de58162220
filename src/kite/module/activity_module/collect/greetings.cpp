/*
 * Runs the greeting cards: a grid of received letters, a window to read one, a page to write one,
 * and the renewal of tasks for gold. Opening a new letter also claims it, and its reply button
 * leads to the writing page by two events, one for the tab and one for the receiver. The writing
 * page leaves receiver and message to a GiftForm and offers numbered texts that replace the
 * message. Sending and renewing both ask the player first and send their request only on a yes.
 */
#include "kite/rule/activity/collect/greetings.h"

#include "kite/game/answers.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lexicon.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/activity/services.h"
#include "kite/module/activity_module/collect/gift_form.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/activity/collect/gifts.h"
#include "look/widgets/tabs.h"

// Greeting cards: the letters, the page on which they are written, and the tasks.
namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_ACT_12121_ID;
namespace festive = look::festive;

// Used both to register the writing page and to switch to it from a letter, so the two have to
// stay the same.
constexpr auto writingTab = "activity_1495";

// The letters.

void read(const ActDetailRow& letter) {
  // Claiming is what marks a letter as read. Once the activity is over, an unread letter still
  // opens but is no longer claimed. The window does not wait for the answer to the claim.
  if (letter.status != ActClaimed && the<ActivityManager>().isRunning(YYHD_ACT_12121_ID))
    claim(YYHD_ACT_12121_ID, {.claimIndex = letter.index});
  open(ActReadCardsMod{letter});
}

NodeRef letterCard(const ActDetailRow& letter, Size size) {
  // This one flag sets the picture, tag, color and card ground.
  const bool isRead = letter.status == ActClaimed;
  auto envelope = make<Sprite>(
      look::icon(isRead ? "love-letter" : "envelope", 72,
                 {look::shades(isRead ? look::palette::steel4 : look::palette::brass3), 1, 2}));
  const auto sender = getLang("activity_1512", letter.value1);
  auto mark = festive::tag(getLang(isRead ? "activity_1508" : "activity_1509"),
                           isRead ? look::ButtonKind::Gray : look::ButtonKind::Green, 15);
  auto face = column(
      {.gap = 8, .along = Align::Start},
      {row({.height = 32},
           {make<Label>(sender,
                        look::fitted(sender, isRead ? look::bodyText(17) : look::brassText(17),
                                     size.width - 20))}),
       envelope, mark});
  auto card = stack({make<Sprite>(festive::dayCard(size, !isRead)), grow(face)});
  card->setName("letter" + std::to_string(letter.index));
  // The handler keeps its own copy of the letter, so a tap does not depend on the list from which
  // the card was built.
  onTap(*card, [letter] { read(letter); }, {.limit = 20});
  return card;
}

NodeRef letters(const Context& context) {
  constexpr std::size_t columns = 3;
  // Two gaps of 8 lie between three cards. At a width of 640 that leaves 640 - 28 - 16 = 596, a
  // third of which is rounded down to 198, so that the row cannot grow too wide.
  const float width = std::floor((context.width - 28 - 8 * (columns - 1)) / columns);
  Nodes cards;
  for (const auto& letter : lettersOf(context.state))
    cards.push_back(letterCard(letter, {width, 170}));
  // Tested before the filling below, which adds nothing to an empty list. With 4 letters it adds
  // two flat empty nodes to make 6, so that the last row has as many columns as the others.
  if (cards.empty()) return note(getLang("activity_1529"));
  while (cards.size() % columns != 0) cards.push_back(make<Node>(Size{width, 1}));
  return column({.gap = 10, .across = Align::Fill}, {look::sectionHead(getLang("activity_1507")),
                                                     inColumns(std::move(cards), columns)});
}

class ActReadCardsModule final : public DialogModule {
  NodeRef initUI() override {
    const ActDetailRow letter = loadData<ActReadCardsMod>().info;
    setTitle(getLang("activity_1512", letter.value1));
    TextStyle style = look::bodyText(22);
    style.width = 500;
    style.lineGap = 8;
    auto paper = look::panel(
        {.gap = 18, .padding = 26, .across = Align::Fill},
        {row({.along = Align::Start},
             {make<Label>(getLang("activity_1515", the<RoleManager>().getRoleName()),
                          look::titleText(24))}),
         column({.along = Align::Start, .across = Align::Start, .height = 220},
                {make<Label>(letter.value2, style)}),
         row({.along = Align::End},
             {make<Label>(getLang("activity_1501", letter.value1), look::titleText(24))})},
        look::picture::PanelKind::Brackets);
    // The tab is switched first because the page behind it is the one that takes the receiver.
    // letter.value goes out as the role id and value1 as the name. The looks are left empty, which
    // makes GiftForm::choose search by name for the portrait.
    auto reply = wideButton("activity_1500", [this, letter] {
      dispatchEvent(EventName::ACTIVITY_CHOOSE_TAB{writingTab});
      dispatchEvent(EventName::REPLY_TO_ACT_CARDS{letter.value, letter.value1, {}});
      close();
    });
    reply->setName("replyLetter");
    return sheet({paper, row({reply})});
  }
};

const ModuleRow<ActReadCardsModule, ActReadCardsMod> letterWindow{{.onLayer = ALERT_LAYER}};

// The page on which a card is written.

class Act12121SendCardsPanel final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  // Leaves nothing of the last card behind for the next visit. _word is reset before showWords so
  // that no number stays marked, and the tabs are tested because they are null until initUI has
  // run.
  void unload() override {
    _form->clear();
    _word = 0;
    if (_styleTabs) showWords();
    ActivityPage::unload();
  }

 private:
  void registerAll() override {
    on<FriendsSearchRsp>(ifAskedHere([this](auto& answer) { _form->found(answer.info); }));
    on<EventName::REPLY_TO_ACT_CARDS>([this](auto& choice) { _form->choose(choice); });
  }

  NodeRef initUI() override {
    std::vector<std::string> names;
    for (const auto& style : _styles) names.push_back(getLang(style.name));
    // A number only has a meaning within its style, so the mark goes when the style changes. The
    // message already written stays.
    _styleTabs = look::tabs(std::move(names), [this](int) {
      _word = 0;
      showWords();
    });
    _send = wideButton("activity_1499", [this] { send(); });
    _send->setName("sendLetter");
    auto signature = make<Label>(getLang("activity_1501", the<RoleManager>().getRoleName()),
                                 look::titleText(22));
    auto paper = look::panel({.gap = 12, .padding = 16, .across = Align::Fill},
                             {_form, row({.along = Align::End}, {signature})},
                             look::picture::PanelKind::Brackets);
    // showWords reads _styleTabs, so the first style is selected only after that member has been
    // set. Tabs count from 1.
    _styleTabs->setSelectedIndex(1);
    auto page =
        column({.gap = 12, .padding = 14, .along = Align::Start, .across = Align::Fill},
               {look::sectionHead(getLang("activity_1503")), labelled("activity_1504", _styleTabs),
                labelled("activity_1505", _words), paper});
    return grow(column({.across = Align::Fill},
                       {grow(make<Scroll>(page)), look::bottomBar({_held, _send})}));
  }

  void doRefresh() override {
    _held->removeChildren();
    const auto card = state().cell("heka").id();
    _held->add(itemIcon({card}, 56));
    // Sets the number of cards held, param(2), against the one that a letter costs.
    _held->add(richText(costText(state().param(2), 1), look::bodyText(20)));
    // Before the detail has come, the count is not known and the button is not grayed; send does
    // nothing in that case.
    _send->setGray(state().hasDetail && state().param(2) < 1);
    blockAfterPlay(*_send, id());
  }

  static NodeRef labelled(const char* label, NodeRef choice) {
    return row({.gap = 10},
               {stack({.width = 96}, {make<Label>(getLang(label), look::bodyText(19))}),
                grow(std::move(choice))});
  }

  void showWords() {
    _words->removeChildren();
    // A negative index turns into a huge number here, so the test below catches it along with 0
    // and anything past the last style. The row then stays empty.
    const auto style = std::size_t(_styleTabs->getSelectedIndex());
    if (style < 1 || style > _styles.size()) return;
    for (int number = 0; const auto& text : _styles[style - 1].texts) {
      // Counting starts at 1 because 0 in _word stands for no chosen text.
      ++number;
      // Each button keeps its own number and text, as both change with the next turn of the loop.
      const auto choose = [this, number, text] {
        _word = number;
        _form->write(getLang(text));
        // showWords removes the very button whose handler is running, so the new row is drawn by
        // an action instead of a direct call.
        _words->run(call([this] { showWords(); }));
      };
      auto button =
          look::button(std::to_string(number), choose,
                       {.kind = number == _word ? look::ButtonKind::Yellow : look::ButtonKind::Blue,
                        .width = 64});
      button->setName("greeting" + std::to_string(number));
      _words->add(button);
    }
  }

  void send() {
    if (!state().hasDetail || !_form->checkReceiver()) return;
    // The message comes trimmed, so one made of blanks only is refused as empty.
    const auto text = _form->message();
    if (text.empty()) return showTip("mail_toWrite_content_tips");
    // Any star refuses the text, also one that the player typed on purpose.
    if (text.find('*') != text.npos) return showTip("mail_checkSensitive_2");
    const auto card = state().cell("heka").id();
    // The request is put together when the question is asked, so what is sent is the receiver and
    // text of that moment, even if the form changes before the yes.
    ask({.name = "Act12121SendCardsPanel:doSend",
         .text = getLang("activity_1520", 1, itemThing(card).name),
         .yes = [gift = ActSendCardsReq{_form->receiver().roleId,
                                        text}] { requestOnce<ActSendCardsRsp>(gift); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  }

  const std::vector<GreetingStyle> _styles = greetingStyles();
  int _word = 0;
  Ref<look::Tabs> _styleTabs;
  const BoxRef _words = row({.gap = 10}, {}), _held = row({.gap = 8}, {});
  // Without the search field the receiver can only come from the lists or from a letter's reply
  // button, and a label shows the name.
  const Ref<GiftForm> _form = make<GiftForm>(GiftFormStyle{.findsByName = false,
                                                           .longest = longestGreeting,
                                                           .hint = "act12121_hint",
                                                           .textHeight = 300});
  Ref<look::Button> _send;
};

// The tasks.

NodeRef renewal(const Context& context) {
  const auto& state = context.state;
  const auto price = state.cell("refresh").number(), most = state.cell("times").number();
  // The price is copied because the handler runs long after this function has returned. The
  // renewal itself goes out as a claim with the index NewGreetingTasks.
  const auto renew = [price] {
    ask({.name = "Act12121TaskPanel:doRefresh",
         .text = getLang("activity_1227", price),
         .yes = [] { claim(YYHD_ACT_12121_ID, {.claimIndex = NewGreetingTasks}); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .price = {GameDef::ITEM_GOLD, price}});
  };
  auto button = look::button(getLang("activity_1219"), renew,
                             {.kind = look::ButtonKind::Blue, .height = 54, .width = 150});
  setPrice(*button, {GameDef::ITEM_GOLD, price});
  // param(4) counts the renewals used: with most at 3, the button goes gray at 3. It is gray
  // without a detail too, and only a usable button gets blockAfterPlay.
  const bool isOff = !state.hasDetail || state.param(4) >= most;
  isOff ? button->setGray(true) : blockAfterPlay(*button, state.id());
  button->setName("newTasks");
  auto texts =
      column({.gap = 4, .across = Align::Start},
             {richText(getLang("activity_1563", colored(amountText(state.param(2)), COLOR_5)),
                       look::bodyText(19)),
              richText(getLang("activity_1564", state.param(4), most))});
  return row({.gap = 10, .padding = {8, 0}}, {grow(texts), button});
}

int unreadBadge(const ActivityState& state, const std::string& tab) {
  // Only the tab "activity_1494" has a badge, and without a detail it shows 0.
  return tab == "activity_1494" && state.hasDetail ? unreadLetters(state) : 0;
}

const ViewRow greetingCards(YYHD_ACT_12121_ID,
                            {.pages = {{writingTab, pageOf<Act12121SendCardsPanel>}},
                             .parts = {{"letters", letters}, {"renew", renewal}},
                             .badge = unreadBadge,
                             .spends = {GameDef::ITEM_GOLD}});

}  // namespace
}  // namespace kite::activity
