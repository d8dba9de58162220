// What other players send into the chat: markup, share payloads, links and voice clips.
#include "chat/chat_client.h"
#include "engine/voice.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/module/chat_module/chat_cell.h"
#include "kite/module/chat_module/compose_box.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace kite;
  static auto* const client = new ChatClient();
  const std::string text(reinterpret_cast<const char*>(data), size);

  for (const auto& markup : {text, expandShare(text), expandShareComment(text)}) {
    chatCell(std::make_shared<ChatMessage>(ChatMessage{ChatClient::line(markup)}))->remove();
    for (const auto& piece : splitMarkup(markup))
      if (piece.tag != 'u') chatInfoLinkto(std::string(piece.text));  // that would open a browser
  }
  client->pass(0.1);
  the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
  client->server.sent.clear();

  // Nothing typed becomes a span, and the server lets no notice of the system through.
  for (const auto& piece : splitMarkup(composeMarkup(text, {}, 100)))
    if (piece.tag != 0) __builtin_trap();
  for (const auto& piece : splitMarkup(playerMarkup(text, Written::Shared)))
    if (piece.tag != 0 && std::string_view("uHjaT").find(piece.tag) != std::string_view::npos)
      __builtin_trap();

  engine::unpackVoice("KVC1" + text, 1);
  return 0;
}
