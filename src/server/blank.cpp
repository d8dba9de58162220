#include "kite/message/war/capital_war.h"
#include "server/answer.h"

namespace server {

// What the client asks for while it loads, answered with nothing. A feature that has something to
// say takes its line away from here.
const Feature blank([] { echo<CityCapitalActOpenReq, CityCapitalActOpenRsp>(); });

}  // namespace server
