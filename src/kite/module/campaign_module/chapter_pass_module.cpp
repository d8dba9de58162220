/*
 * Shows a cleared chapter with its picture, star boxes and buttons. doLoad() closes the window
 * when the id has no config row, and doRefresh() relies on that when it reads the row untested. A
 * refresh empties and refills the picture and the lower part, while the star boxes are shown once
 * at load and unloaded before the dialog itself.
 */
#include "kite/event/campaign/chapter.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/module/campaign_module/chapter_cell.h"
#include "kite/module/campaign_module/star_boxes.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/button.h"

namespace kite {
namespace {

using namespace engine;

// A chapter is cleared: its stars and boxes, and the way to the next one.
class ChapterPassModule final : public DialogModule {
  NodeRef initUI() override {
    return column({.gap = 16, .padding = {20, 18, 20, 24}}, {_picture, _boxRoom, _below});
  }
  void doLoad() override {
    if (!ChapterManager::getZhangJieCfg(chapterId())) return close();
    DialogModule::doLoad();
    _boxes.show(chapterId());
  }
  void doUnLoad(Reopen reopen) override {
    _boxes.unload();
    DialogModule::doUnLoad(reopen);
  }
  void doRefresh() override {
    setTitle(getLang(ChapterManager::getZhangJieCfg(chapterId())->name));
    _picture->removeChildren();
    _picture->add(
        column({.gap = 14}, {make<Label>(getLang("chapter_pass_tip"), look::titleText(38)),
                             chapterPicture(chapterId(), {560, 222})}));

    const auto button = [](const char* key, look::ButtonKind kind, std::function<void()> press) {
      return look::button(getLang(key), std::move(press), {kind, 62, 256});
    };
    auto buttons = row({.gap = 20}, {});
    _below->removeChildren();
    const auto gained = the<ChapterManager>().getGainTotalStar(chapterId());
    // With 7 of 9 stars the count and a button that just closes this window appear; with 9 of 9
    // only the yellow button is left.
    if (const auto full = fullStars(chapterId()); gained < full) {
      _below->add(make<Label>(getLang("chapter_1044", gained, full), look::bodyText(20)));
      buttons->add(button("chapter_1043", look::ButtonKind::Blue, [this] { close(); }));
    }
    // A houzhi_id of 0 means that no chapter follows. That changes the label only, since both
    // labels do the same on a press.
    const bool isLast = ChapterManager::getZhangJieCfg(chapterId())->houzhi_id == 0;
    // The press captures nothing of this window, because its first step closes it. ChapterMod is
    // closed before it is opened, so the campaign starts from fresh opening data.
    buttons->add(button(isLast ? "chapter_1055" : "chapter_1042", look::ButtonKind::Yellow, [] {
      closeModule<ChapterPassMod>();
      closeModule<BattleMod>();
      closeModule<ChapterMod>();
      open(ChapterMod{});
    }));
    _below->add(buttons);
  }
  std::int32_t chapterId() const { return loadData<ChapterPassMod>().index; }

  const BoxRef _picture = stack({}), _boxRoom = stack({.width = 480, .height = 88}, {});
  const BoxRef _below = column({.gap = 16}, {});
  // Must stay below _boxRoom, which it takes when it is constructed; its 480 is the width of that
  // room.
  StarBoxes _boxes{_boxRoom, 480};
};

const ModuleRow<ChapterPassModule, ChapterPassMod> table;

}  // namespace
}  // namespace kite
