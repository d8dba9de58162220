/*
 * Builds a form that holds one receiver and one message for the window or page that embeds it. A
 * receiver comes from a list or a link through choose, or from the answer to a name search through
 * found; both hand over to take, which sets receiver, name and field together and lets show redraw
 * the portrait. Typing another name drops the receiver at once. The form sends the search itself
 * but hears no answers, so its owner has to pass them on.
 */
#include "kite/module/activity_module/collect/gift_form.h"

#include "kite/game/open_requests.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lexicon.h"
#include "kite/kit/text/typed_text.h"
#include "kite/rule/role/name.h"

namespace kite::activity {

using namespace engine;

namespace {

NodeRef listButton(const char* label, const char* name, int list) {
  // The tap only opens the list. The choice comes back later as a REPLY_TO_ACT_CARDS event, which
  // the owner hands to choose.
  auto button = look::button(getLang(label), [list] { open(ActCardsManListMod{list}); },
                             {.kind = look::ButtonKind::Blue, .height = 44});
  button->setName(name);
  return grow(button);
}

}  // namespace

GiftForm::GiftForm(GiftFormStyle style)
    : Box(Flow::Column, {.gap = 10, .across = Align::Fill}, {}), _style(std::move(style)) {
  add(look::sectionHead(getLang("feiR_1010")));
  add(row(
      {.gap = 14},
      {_head,
       grow(column({.gap = 8, .across = Align::Fill},
                   {nameLine(),
                    row({.gap = 8},
                        {listButton("friend_1002", "pickFriend", ActCardsManListMod::friends),
                         listButton("team_1250", "pickMember", ActCardsManListMod::corps)})}))}));
  _textField = editField(
      _message, {onlyDrawn, atMost(_style.longest), nl2Str, checkSensitiveWord},
      {.hint = getLang(_style.hint, _style.longest), .height = _style.textHeight, .wraps = true});
  _textField->setName("giftText");
  add(look::sectionHead(getLang("feiR_1011")));
  add(_textField);
  // The portrait box is empty until this first call fills it.
  show();
}

NodeRef GiftForm::nameLine() {
  // Just one of _chosen and _nameField is made, the other stays null. That is why take and show
  // test them before use.
  if (!_style.findsByName) {
    _chosen = make<Label>("", look::titleText(24));
    return row({.along = Align::Start, .height = 44}, {_chosen});
  }
  _nameField = look::editField({.hint = getLang("gift_name_hint")});
  _nameField->setName("giftName");
  _nameField->onEvent([this](Edit::Event event) {
    if (event == Edit::Event::Changed) {
      // What is searched is the trimmed text cut to longestName, which can be shorter than what
      // stands in the field.
      _name = getStringByNum(trimmed(_nameField->value()), longestName);
      // Without this the gift would still go to the person chosen before. With "Ann" chosen,
      // typing "Anna" empties the receiver and brings the plain icon back; going back to "Ann"
      // then takes a new search, since the role id is 0 by then.
      if (_name != _receiver.roleName && _receiver.roleId != 0) _receiver = {}, show();
    }
    if (event == Edit::Event::Ended && !_name.empty() && _receiver.roleId == 0) search();
  });
  auto find = look::button(getLang("gift_find"), [this] { search(); },
                           {.kind = look::ButtonKind::Blue, .height = 44, .width = 96});
  find->setName("findName");
  return row({.gap = 8}, {grow(_nameField), find});
}

void GiftForm::search() {
  if (_name.empty()) return showTip("friend_1015");
  // The end of the typing and the button may both ask.
  requestOnce<FriendsSearchRsp>(FriendsSearchReq{_name},
                                std::int64_t(std::hash<std::string>()(_name)));
}

// An answer for a name that is no longer in the field is dropped: after a search for "Ann" and a
// change to "Bob", Ann's profile does not match _name. An id of 0 means that nobody was found, and
// skips this test.
void GiftForm::found(const PlayerProfile& profile) {
  // Somebody else may have been chosen since the search began.
  if (profile.id != 0 && !sameWord(profile.name, _name)) return;
  if (profile.id != 0) return take({profile.id, profile.name, profile.looks});
  // Somebody who is already chosen was only asked for to see the portrait.
  if (_receiver.roleId == 0) showTip("gift_nobody");
}

// The receiver counts at once, so a gift can be sent before the portrait is known. Only if frame
// and cap are both 0 does a search by name follow, whose answer runs through found and take again
// and fills in the looks.
void GiftForm::choose(const Receiver& receiver) {
  take(receiver);
  if (receiver.roleId != 0 && receiver.looks.frame == 0 && receiver.looks.cap == 0) search();
}

void GiftForm::take(const Receiver& receiver) {
  _receiver = receiver;
  _name = receiver.roleName;
  if (_nameField) _nameField->setValue(_name);
  show();
}

void GiftForm::write(std::string message) {
  _message = std::move(message);
  _textField->setValue(_message);
}

void GiftForm::clear() {
  // An empty receiver has role id 0 and no name, so this empties the name field as well.
  take({});
  write("");
}

bool GiftForm::checkReceiver() const {
  if (_receiver.roleId == 0) showTip("common_10098");
  return _receiver.roleId != 0;
}

void GiftForm::show() {
  constexpr float side = 96;
  _head->removeChildren();
  _head->add(_receiver.roleId == 0
                 ? look::inset({.width = side, .height = side}, {brassIcon("character", 52)})
                 : playerHead(_receiver.looks, side));
  if (_chosen)
    _chosen->setText(_receiver.roleId == 0 ? getLang("activity_1502") : _receiver.roleName);
}

}  // namespace kite::activity
