#include "kite/rule/activity/tables.h"
#include "server/answer.h"
#include "server/command.h"
#include "server/topics.h"

namespace server {
namespace {

// The tables that the server has put in place of the shipped ones, by name.
struct ReplacedTables {
  std::map<std::string, std::string> texts;
};

const Feature hotUpdate([] {
  atStart([](World& world) {
    for (const auto& [name, text] : world.read<ReplacedTables>().texts)
      activity::replaceTable(name, text);
  });
  answer<ActHotUpdateInfoReq>([](Player& p, auto&) {
    ActHotUpdateInfoRsp update;
    for (const auto& [name, text] : p.world.read<ReplacedTables>().texts)
      update.infoList.push_back({name, text});
    return update;
  });
  // hotUpdate NAME {{price = 10, ...}}
  command("hotUpdate", [](Player& p, const Words& words) {
    std::string text;
    for (std::size_t i = 1; i < words.size(); ++i) text += words.text(i) + " ";
    if (!activity::replaceTable(words.text(0), text)) refuse(Code::Impossible);
    p.world.shared.get<ReplacedTables>().texts[words.text(0)] = text;
    tell(p.world, Topic{TopicKind::Everyone}, ActHotUpdateNotify{});
  });
});

}  // namespace
}  // namespace server
