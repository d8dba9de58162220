/*
 * Lets the player type or record a message for the current target, and keeps an unsent draft for
 * each addressee. setTarget puts the old text and mention away before it brings out those of the
 * new target, and it needs the compose box that initUI makes. State changes end in refresh, and
 * doRefresh derives what is visible from the mode flags, the target and the mention. Typed text
 * leaves through onSendMsg, whereas speech is handed to the record module, which the talk button
 * opens and informs of the release.
 */
#include "kite/module/chat_module/input_bar.h"

#include "engine/settings.h"
#include "engine/storage.h"
#include "kite/event/role/role.h"
#include "kite/kit/drafts.h"
#include "kite/kit/edition.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/console/console_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/chat_module/chat_entries.h"
#include "kite/module/chat_module/compose_box.h"
#include "kite/rule/chat/markup.h"
#include "look/chat.h"
#include "sdk/sdk_manager.h"

namespace kite {

using namespace engine;

namespace {

constexpr std::string_view versionPassPhrase = "lemurik314";
constexpr float roundSide = 54;

// Answers a typed phrase with the version instead of a message. True tells onSendMsg that the text
// has been dealt with and only needs clearing.
bool takeVersionPassPhrase(std::string_view text) {
  if (text != versionPassPhrase) return false;
  const auto& storage = the<Storage>();
  auto version = the<Settings>().INSTALL_VERSION + "@" + storage.text("version", "100");
  // Parts that are not stored are left out, and the number tells which one is meant: install
  // version 2.0, stored version 120 and only "version2" set to 7 give "2.0@120_2_7".
  for (const std::string number : {"1", "2"})
    if (const auto stored = storage.text("version" + number); !stored.empty())
      version += "_" + number + "_" + stored;
  the<TipsWordManager>().showWord(version);
  return true;
}

// What a player hears whose level is still too low to write there.
std::optional<std::string> levelRefusal(std::int32_t tab) {
  // The level needed depends on the channel, the language and the days the server has been open,
  // so it is worked out anew at each call. An empty result means that the player may write.
  const auto level = chatLevel(tab, languageCode(), the<VipManager>().getOpenDays());
  if (the<RoleManager>().getLevel() >= level) return {};
  return getLang("common_lv_chat", level);
}

bool checkChatLevel(std::int32_t tab) {
  const auto refusal = levelRefusal(tab);
  if (refusal) the<TipsWordManager>().showWord(*refusal);
  return !refusal;
}

// Overseas phones may have to ask the player for the microphone first.
bool checkRecordPermission() {
  // When the question has to be asked, the press that led to it is refused and records nothing;
  // the player has to press again after answering.
  auto& phone = the<sdk::SDKManager>();
  if (!isAbroad() || !phone.isHasApi("recordPermission")) return true;
  if (the<Storage>().number("RecordAudioPermission") != 0) return true;
  phone.invokeSDKOnGLThread("checkRecordAudio");
  return false;
}

Ref<look::Button> barButton(const char* icon, const char* name, std::function<void()> pressed) {
  auto button = look::roundButton(icon, std::move(pressed), look::ButtonKind::Blue, roundSide);
  button->setName(name);
  return button;
}

const ChatButtonEntry mentionButton{
    {.name = "chat_0001",
     .icon = "shouting",
     .order = 20,
     .pressed = [](auto& shown) { open(ChatAtListMod{shown.channel}); },
     .isOffered = [](auto& shown) { return shown.channel != PrivateTab; }}};

}  // namespace

// Entries register themselves while static objects are being built, in no fixed order between
// source files. A static inside the function exists from the first call on, which a plain global
// would not guarantee.
std::vector<ChatButton>& chatButtons() {
  static std::vector<ChatButton> all;
  return all;
}

ChatButtonEntry::ChatButtonEntry(ChatButton button) {
  chatButtons().push_back(std::move(button));
  // Sorting after each addition makes the order independent of who registers first; entries with
  // equal order stay as they were added.
  std::ranges::stable_sort(chatButtons(), {}, &ChatButton::order);
}

ChatInputBar::ChatInputBar(std::function<void()> sent) : _sent(std::move(sent)) {}
// Defined here because the header only declares ComposeBox, and destroying the Ref may need the
// whole type.
ChatInputBar::~ChatInputBar() = default;

void ChatInputBar::registerAll() {
  refreshOn<EventName::MAIN_ROLELEVEL_CHANGE>();
  // The corps is part of the addressee, so setting the same target again puts the draft for the
  // former corps away and brings out that for the new one.
  on<EventName::TEAM_CHANGE>([this] { setTarget(_target); });
  on<EventName::Chat_SelectEmoji>([this](auto& pick) { _compose->addEmoji(pick.emojiId); });
  on<EventName::Chat_SelectItem>([this](auto& pick) { _compose->addItem(pick.id); });
  on<EventName::Chat_SelectPlayer>([this](auto& pick) { _compose->addPlayer(pick.id, pick.name); });
  on<EventName::AT_SOMEBODY>([this](auto& pick) {
    _currAtRoleInfo = pick;
    // A mention goes out with typed text, so the bar returns to the keyboard.
    _isShowExBtn = _isVoiceMode = false;
    refresh();
  });
}

// The draft is stored outside the bar and outlasts it, but mentions are dropped here. The text has
// to be read before the base class unloads.
void ChatInputBar::unload() {
  _currAtRoleInfo.reset();
  _mentions.clear();
  draftOf("ChatMod", _addressee) = _compose->typed();
  closeModule<EmojiMod>();
  closeModule<RecordMod>();
  BasePage::unload();
}

void ChatInputBar::setTarget(ChatTarget target) {
  // Both are filed under the old addressee, so this has to come before _addressee changes;
  // otherwise the text would turn up before other readers.
  draftOf("ChatMod", _addressee) = _compose->typed();
  _mentions[_addressee] = _currAtRoleInfo;
  _target = std::move(target);
  // Corps chat is keyed by the corps, other channels by the role id of the target. Channel 5 with
  // peer 42 gives "5/42".
  const auto reader = _target.channel == CorpsTab ? role().junTuanId : _target.roleId;
  _addressee = std::to_string(_target.channel) + "/" + std::to_string(reader);
  _compose->setTyped(draftOf("ChatMod", _addressee));
  _currAtRoleInfo = _mentions[_addressee];
  _isShowExBtn = false;
  // Voice mode lasts only while moving between channels that take voice.
  _isVoiceMode = _isVoiceMode && takesVoice();
  refresh();
}

bool ChatInputBar::takesVoice() const {
  return _target.channel == PrivateTab || _target.channel == CorpsTab;
}

NodeRef ChatInputBar::initUI() {
  const auto send = [this] { onSendMsg(); };
  _compose = make<ComposeBox>(look::FieldStyle{.height = 48, .longest = longestChatMessage}, send);
  // Both buttons call the same toggle; doRefresh shows the one that leads to the other mode.
  _toVoice = barButton("microphone", "voiceMode", [this] { toggleVoice(); });
  _toKeyboard = barButton("keyboard", "keyboardMode", [this] { toggleVoice(); });
  auto emoji = barButton("plain-circle", "emoji", [] { open(EmojiMod{}); });
  auto face = make<Sprite>(look::chat::emoji("smile", 0, 34));
  face->setPosition(roundSide / 2, roundSide / 2);
  emoji->add(face, 1);
  auto more = barButton("health-normal", "chatMore", [this] {
    _isShowExBtn = !_isShowExBtn;
    refresh();
  });
  _send = look::button(getLang("chat_send"), send, {.height = 52, .width = 108});
  _writing = grow(row({.gap = 10}, {grow(_compose), emoji, more, _send}));
  _talking = grow(talkButton());
  auto line = row({.gap = 10, .height = 54}, {_toVoice, _toKeyboard, _writing, _talking});
  return stack({.width = 640},
               {grow(make<look::Plate>(look::picture::band())),
                column({.gap = 8, .padding = {14, 12, 14, 10}, .across = Align::Fill, .width = 640},
                       {_above, line})});
}

void ChatInputBar::doRefresh() {
  _toVoice->setVisible(!_isVoiceMode && !isFantiGloal() && !isJapan());
  // Grey is a hint here and on the send button: toggleVoice and onSendMsg check for themselves and
  // tell the player the reason.
  _toVoice->setGrayLook(!takesVoice());
  _toKeyboard->setVisible(_isVoiceMode);
  _writing->setVisible(!_isVoiceMode);
  const auto refusal = levelRefusal(_target.channel);
  _compose->setHint(refusal.value_or(getLang("chat_hint")));
  _send->setGrayLook(refusal.has_value());
  _talking->setVisible(_isVoiceMode);
  // The extra buttons and the tag are built anew at each refresh, so they follow the current
  // target and mention.
  _above->removeChildren();
  if (_isShowExBtn) _above->add(extraButtons());
  if (_currAtRoleInfo) _above->add(mentionTag());
  _above->setVisible(!_above->children().empty());
}

void ChatInputBar::toggleVoice() {
  if (isFanti()) return showTip("common_not_open");
  if (!takesVoice()) return showTip("chat_no_voice_here");
  _isVoiceMode = !_isVoiceMode;
  _isShowExBtn = false;
  refresh();
}

// A press opens the record module with the target and the starting point. A release is only
// announced, and that module decides whether to send the clip; a cancelled touch closes it, which
// drops the clip.
NodeRef ChatInputBar::talkButton() {
  auto button = look::button(getLang("chat_0025"), {},
                             {.kind = look::ButtonKind::Green, .height = 52, .width = 556});
  // The button's own listener stores this, so it refers to the button plainly; a Ref would make
  // the button hold itself.
  const auto show = [&button = *button](bool isHeld) {
    button.setScale(isHeld ? 0.95f : 1);
    button.setText(getLang(isHeld ? "chat_0031" : "chat_0025"));
  };
  button->listen({.began =
                      [this, show](const Touch& touch) {
                        // The level comes first, so nobody is asked for the microphone who may not
                        // speak here anyway. False turns the touch down before anything opens.
                        if (!checkChatLevel(_target.channel) || !checkRecordPermission())
                          return false;
                        show(true);
                        open(RecordMod{_target, touch.at});
                        return true;
                      },
                  .ended =
                      [show](const Touch& touch) {
                        show(false);
                        dispatchEvent(EventName::RECORD_RELEASED{touch.at});
                      },
                  .cancelled =
                      [show](const Touch&) {
                        show(false);
                        closeModule<RecordMod>();
                      }});
  return button;
}

NodeRef ChatInputBar::extraButtons() {
  Nodes buttons;
  for (const auto& entry : chatButtons()) {
    if (entry.isOffered && !entry.isOffered(_target)) continue;
    const auto name = getLang(entry.name);
    auto button =
        column({.gap = 4}, {make<Sprite>(look::chat::sign(entry.icon, 3, 60)),
                            make<Label>(name, look::fitted(name, look::bodyText(17), 110))});
    // The entry is held by reference, so the list of chat buttons must not change while these are
    // on screen. The target is copied, so a handler that leads to setTarget keeps what it was
    // given.
    onTap(*button, [this, &entry] { entry.pressed(ChatTarget(_target)); });
    buttons.push_back(grow(button));
  }
  return row({.padding = {0, 4}}, std::move(buttons));
}

// May be called only while a mention is set, as doRefresh makes sure.
NodeRef ChatInputBar::mentionTag() {
  const auto remove = [this] {
    _currAtRoleInfo.reset();
    refresh();
  };
  auto name = make<Label>("@" + _currAtRoleInfo->name, look::bodyText(19, look::palette::cyan));
  return row({.gap = 6, .along = Align::Start},
             {look::pill({name}, 36), look::closeButton(remove, 36)});
}

// The phrases are tried first, so they work at any level and in any channel and are not sent to
// anyone. Each later check returns with the text and the mention untouched, and these are cleared
// only once sendWordMsg has accepted the message.
void ChatInputBar::onSendMsg() {
  if (takeConsolePassPhrase(_compose->typed()) || takeVersionPassPhrase(_compose->typed()))
    return _compose->clear();
  auto& chat = the<ChatManager>();
  if (!checkChatLevel(_target.channel)) return;
  const auto message = _compose->message();
  if (message.empty()) return showTip("chat_0028");
  const bool isPublic = _target.channel == WorldTab || isKuaFuTab(_target.channel);
  if (isPublic && !chat.checkWorldMsg(message)) return;
  // The mention travels apart from the text, so a mention without any text still counts as an
  // empty message above.
  const auto atName =
      _currAtRoleInfo ? mentionPrefix(_currAtRoleInfo->id, _currAtRoleInfo->name) : "";
  if (!chat.sendWordMsg({_target, message, TypedContent, atName})) return;
  _currAtRoleInfo.reset();
  _compose->clear();
  refresh();
  _sent();
}

}  // namespace kite
