#include "kite/event/naming.h"
#include "kite/event/red_packet.h"
#include "kite/module/stand_in.h"

// Where items lead to windows that do not exist yet.
namespace kite {

const ModuleRow<StandIn<RedPackTypeMod>, RedPackTypeMod> redPacket;
const ModuleRow<StandIn<RedSendMod>, RedSendMod> redPacketToSend;
const ModuleRow<StandIn<InstallNameMod>, InstallNameMod> newName;

}  // namespace kite
