#include "kite/kit/drafts.h"

#include "kite/game/answers.h"
#include "kite/game/base_manager.h"

namespace kite {
namespace {

class Drafts final : public BaseManager {
 public:
  // Fields write straight into it. None is left when another role logs in.
  PerRole<std::map<std::pair<std::string, std::string>, std::string>> all{this};
};
const ManagerRow<Drafts> drafts;

}  // namespace

std::string& draftOf(std::string_view field, const std::string& addressee) {
  return (*the<Drafts>().all)[{std::string(field), addressee}];
}

void emptySent(std::string& draft) {
  // Whoever has gone on writing keeps the later text.
  const auto settle = [&draft, sent = draft](bool isAccepted) {
    if (isAccepted && draft == sent) draft.clear();
    if (!isAccepted && draft.empty()) draft = sent;
  };
  if (the<Answers>().follow(settle)) draft.clear();
}

}  // namespace kite
