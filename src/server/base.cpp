/*
 * At login, lists the player's buildings in the login record, ordered by id.
 */
#include "server/base.h"

#include "server/answer.h"

namespace server {

const Feature base([] {
  atLogin([](Player& p, PlayerLoginRes& record) {
    for (const auto& [id, building] : p.get<Base>().buildings) record.buildData.push_back(building);
  });
});

}  // namespace server
