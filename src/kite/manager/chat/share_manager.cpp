/*
 * Turns shares into chat text and hands them to the chat or to another app. Rows register a
 * builder under a share number; a payload such as "7|Ann|300" is split at '|', its first field
 * picks the builder, and the remaining fields become markup. Where isAbroad() holds, the payload
 * itself is sent and expandShare() is left to the reading side; elsewhere the text is finished
 * before it is sent. A payload can be expanded only once the row for its number exists.
 */
#include "kite/manager/chat/share_manager.h"

#include "engine/files.h"
#include "kite/core/clashes.h"
#include "kite/core/find.h"
#include "kite/kit/edition.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/role/role_manager.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

struct ShareKind {
  ShareBuilder build;
  bool isThing;
};

// Static inside the function, so the map exists as soon as the first row in any file adds to it,
// whatever order the files' globals are set up in.
std::map<std::int32_t, ShareKind>& shareKinds() {
  static std::map<std::int32_t, ShareKind> all;
  return all;
}

const ShareKind* kindOf(std::int32_t type) { return findIn(shareKinds(), type); }

// No field of a payload may bring tags of its own into the text.
SpanFields fieldsOf(std::string_view payload) { return {withoutMarkup(payload), '|'}; }

// The beginning of the names of the edition's share operations; empty if it has none.
std::string shareApi() {
  // The first test that holds decides, so an edition that passes both isFantiGloal and isFanti
  // gets fantiShare.
  return isFantiGloal() ? "fantiShare"
         : isFanti()    ? "fantiShareFb"
         : isJapan()    ? "japanShareTw"
                        : "";
}

}  // namespace

ShareTypeRow::ShareTypeRow(std::int32_t type, ShareBuilder build, std::source_location where) {
  claimName("share type " + std::to_string(type), placeText(where));
  shareKinds()[type] = {std::move(build), false};
}

SharedThingRow::SharedThingRow(std::int32_t type, ShareBuilder build, std::source_location where) {
  claimName("share type " + std::to_string(type), placeText(where));
  shareKinds()[type] = {std::move(build), true};
}

std::string SharePayload::comment() const {
  return std::to_string(type) + "|" + joinFields(fields, '|');
}

std::string SharePayload::text() const {
  // Works on a copy, since only the text that travels gets the name: type 7 with fields 300 and 12
  // gives "7|Ann|300|12" here and "7|300|12" from comment().
  auto signedPayload = *this;
  if (const auto* kind = kindOf(type); kind && kind->isThing)
    signedPayload.fields.insert(signedPayload.fields.begin(), the<RoleManager>().getRoleName());
  return signedPayload.comment();
}

std::string expandShare(std::string_view payload, const std::string& sender) {
  const auto fields = fieldsOf(payload);
  // A plain kind's own fields start at field 2, a thing's at field 3, behind the name. from()
  // renumbers them, so the builder for "7|Ann|300|12" sees 300 as its field 1.
  const auto* kind = fields.size() >= 2 ? kindOf(fields.value(1)) : nullptr;
  if (!kind) return {};
  if (!kind->isThing) return kind->build(fields.from(2));
  const auto span = kind->build(fields.from(3));
  if (span.empty()) return {};
  // The name in the payload has been through fieldsOf already; a sender has not, so it goes
  // through spanField.
  return getLang("common_10069", sender.empty() ? fields.text(2) : spanField(sender), span);
}

std::string expandShareComment(std::string_view comment) {
  const auto fields = fieldsOf(comment);
  const auto* kind = fields.size() >= 2 ? kindOf(fields.value(1)) : nullptr;
  // A comment carries no name, so a thing's fields start at 2 here. Other kinds give nothing.
  return kind && kind->isThing ? kind->build(fields.from(2)) : "";
}

EventName::SHARE shareEvent(const SharePayload& payload, std::int32_t channel) {
  if (isAbroad()) return {.channel = channel, .message = payload.text(), .type = PayloadContent};
  return {.channel = channel, .message = expandShare(payload.text())};
}

bool ShareManager::send(const SharePayload& payload, const ChatTarget& to) {
  const auto share = shareEvent(payload, to.channel);
  return the<ChatManager>().sendWordMsg({to, share.message, share.type});
}

void ShareManager::registerAll() {
  on<EventName::SHARE_CHANNELS>([](auto& channels) {
    channels.served.insert({int(ShareTo::WorldChat), int(ShareTo::CorpsChat)});
    if (ChatManager::isKuaFu1Open()) channels.served.insert(KuaFu1Tab);
    if (hasShareApi()) channels.served.insert(int(ShareTo::Picture));
  });
  on<EventName::SHARE>([](auto& share) {
    // Channels from ShareTo::Text up go to other apps, those below it to the chat. `sent` carries
    // the outcome back to whoever raised the event.
    if (share.channel >= int(ShareTo::Text)) {
      share.sent =
          shareThird({share.channel, share.message, share.picture ? share.picture->name : ""});
    } else {
      share.sent = the<ChatManager>().sendWordMsg({{share.channel}, share.message, share.type});
    }
  });
}

bool ShareManager::hasShareApi() {
  // isvorqa16() alone is enough here, even with an empty operation name, which is why shareThird
  // tests the name itself.
  return isvorqa16() || (!shareApi().empty() && the<sdk::SDKManager>().isHasApi(shareApi()));
}

bool ShareManager::shareThird(const ThirdShare& share) {
  if (shareApi().empty() || !hasShareApi()) return false;
  const bool isPicture = share.channel == ThirdShare::picture;
  sdk::Table arguments{{"title", share.title}};
  if (isPicture) {
    const auto* files = Game::current().find<engine::Files>();
    arguments["imagePath"] = files && !share.path.empty() ? files->resource(share.path) : "";
  } else {
    arguments["url"] = share.url;
  }
  if (isFantiGloal()) arguments["type"] = std::to_string(share.type);
  // The two parts join into one operation name, such as fantiShareFbByImage. The true that follows
  // means only that the call was handed over.
  the<sdk::SDKManager>().invokeSDKOnGLThread(shareApi() + (isPicture ? "ByImage" : "ByUrl"),
                                             arguments);
  return true;
}

const ManagerRow<ShareManager> shareManagerRow;

}  // namespace kite
