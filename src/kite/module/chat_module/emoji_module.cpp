/*
 * Lays the configured emoji out in pages of three rows of ten, with a dot below for each page, and
 * announces a tapped one as an event. The number of pages comes from the size of the emoji table,
 * while pageOf builds a page when Pages asks for it by index. A tap on a cell goes to pick, which
 * chooses the event by how the module was opened.
 */
#include "engine/pages.h"
#include "kite/config/chat/chat.h"
#include "kite/event/chat/chat.h"
#include "look/chat.h"

namespace kite {
namespace {

using namespace engine;

constexpr int columns = 10, perPage = 30;
constexpr float cellSide = 61, faceSide = 45;

// Pages of emoji. It stays open after a pick, and closes at a tap beside it.
class EmojiModule final : public UIModule {
  NodeRef initUI() override {
    // Rounds up, so that a partly filled last page counts: 61 emoji give (61 + 29) / 30 = 3 pages.
    const int count = (int(config<EmojiCfg>().size()) + perPage - 1) / perPage;
    auto pages = make<Pages>([this](int page) { return pageOf(page); });
    pages->setSize({columns * cellSide, 3 * cellSide});
    auto dots = row({.gap = 6}, {});
    for (int page = 0; page < count; ++page) {
      auto dot = stack({.width = 44, .height = 30}, {brassIcon("plain-circle", 14)});
      // Pages and dots act on each other, so their handlers hold plain references; both nodes hang
      // in the same panel.
      onTap(*dot, [&pages = *pages, page] { pages.turnTo(page); });
      dots->add(dot);
    }
    pages->onPage([&dots = *dots](int shown) {
      int page = 0;
      for (const auto& dot : dots.children()) dot->setOpacity(page++ == shown ? 255 : 80);
    });
    pages->setCount(count);
    pages->turnTo(0, Pages::Turn::Jump);

    auto panel = look::panel({.padding = {8, 12, 8, 4}}, {pages, dots});
    // The empty listener keeps a tap between two emoji from reaching `beside`, which would close
    // the module.
    panel->listen({});
    auto beside = make<Node>();
    // Not swallowed, so the tap that closes the module also reaches what lies beneath it.
    beside->listen({.ended = [this](const Touch&) { close(); }, .swallow = false});
    auto below = make<Node>(Size{1, loadData<EmojiMod>().bottom});
    return grow(stack({}, {grow(beside), grow(column({.along = Align::End}, {panel, below}))}));
  }

  NodeRef pageOf(int page) {
    auto lines =
        column({.along = Align::Start, .across = Align::Start, .width = columns * cellSide}, {});
    for (int at = 0; at < perPage; ++at) {
      // Ids have to run from 1 without a gap, because the first missing one ends the page. Page 1
      // begins with 1 * 30 + 0 + 1 = 31.
      const auto* emoji = config<EmojiCfg>().find(page * perPage + at + 1);
      if (!emoji) break;
      // Cells 0, 10 and 20 open a new row; each cell then joins the last row.
      if (at % columns == 0) lines->add(row({}));
      auto cell = stack({.width = cellSide, .height = cellSide},
                        {make<Sprite>(look::chat::emoji(emoji->file, emoji->color, faceSide))});
      cell->setName("emoji" + std::to_string(emoji->id));
      onTap(*cell, [this, id = emoji->id] { pick(id); });
      lines->children().back()->add(cell);
    }
    return lines;
  }

  void pick(std::int32_t emojiId) {
    if (loadData<EmojiMod>().openType == EmojiMod::forReports)
      return dispatchEvent(EventName::REPORT_SEND_EMOJI{emojiId});
    dispatchEvent(EventName::Chat_SelectEmoji{emojiId});
  }
};
const ModuleRow<EmojiModule, EmojiMod> emojiRow{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite
