/*
 * Lists the player's board-game records in a window with one tab. Choosing the tab requests the
 * records, and the arrival of BfRecordRsp refreshes the page, which reads them again from
 * ChessManager. Each row sets the time in a narrow left column beside one sentence, picked by the
 * record's strmType: duels have a fixed text, other types take theirs from the DaFuWengItemCfg
 * table.
 */
#include "kite/config/arena/board.h"
#include "kite/config/bag/item.h"
#include "kite/event/arena/board.h"
#include "kite/manager/arena/chess_manager.h"
#include "kite/module/data_window.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

constexpr float timeWidth = 80;

// Joins name and postfix through chess_0027. An item that is not in the table, or has no postfix,
// gets the plain name from itemThing.
std::string rewardName(std::int64_t id) {
  const auto itemId = fitted<std::int32_t>(double(id));
  const auto* item = config<DaoJbiaoCfg>().find(itemId);
  if (!item || item->postfix.empty()) return itemThing(itemId).name;
  return getLang("chess_0027", getLang(item->name), getLang(item->postfix));
}

std::string recordLine(const BfRecordInfo& record) {
  const auto actor = colored(subColorStr(record.actName), COLOR_5);
  // Duels come first because their text names a second player, whom the table texts below have no
  // argument for.
  if (record.strmType == duelRecordType) {
    const auto other = colored(subColorStr(record.bActName), look::palette::cyan);
    return getLang("chess_0018", actor, other, other, record.eventfNum);
  }
  // The first table row of the matching type decides the text. A type without a row falls through
  // to the empty string, so its record shows just the time.
  for (const auto& item : config<DaFuWengItemCfg>()) {
    if (item.type != record.strmType) continue;
    // For a RewardItem eventfNum is an item id and has to become a name; for the other types it
    // goes into the text as it is.
    if (item.type == RewardItem)
      return getLang(item.liushui, actor, rewardName(record.eventfNum), record.eventsNum);
    return getLang(item.liushui, actor, record.eventfNum, record.eventsNum);
  }
  return {};
}

NodeRef recordRow(const BfRecordInfo& record) {
  auto time = centred(timeFormat("%m-%d \n%H:%M", double(record.recordTime)), look::quietText(16));
  return look::listRow({stack({.width = timeWidth}, {time}),
                        grow(richText(recordLine(record), look::quietText(20, COLOR_1)))},
                       look::picture::RowKind::Normal, 76);
}

NodeRef headings() {
  const auto heading = [](const char* key) {
    return make<Label>(getLang(key), look::bodyText(17, COLOR_7));
  };
  // The time heading takes the same timeWidth as the rows, so that the two columns line up with
  // the records below.
  return row({.gap = 12, .padding = {26, 14, 26, 0}, .along = Align::Start, .width = 640},
             {stack({.width = timeWidth}, {heading("team_1146")}), heading("chess_event")});
}

const auto window = dataWindow<ChessRecordMod>(
    {.title = "chess_0003",
     .tabs = {{.label = "chess_0003",
               .page = listPage([] { return the<ChessManager>().getRecoredDataList(); }, recordRow,
                                "chess_no_records", {.gap = 8, .padding = 14}, headings),
               .chosen = [] { the<ChessManager>().reqBfRecordReq(); }}},
     .refreshOn = messages<BfRecordRsp>()});

}  // namespace
}  // namespace kite
