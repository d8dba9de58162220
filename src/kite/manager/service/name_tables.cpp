/*
 * Builds one name table each for battles, monsters, city offices and carriers. As constants at
 * namespace scope they are made without a call from here.
 */
#include "kite/config/campaign/chapter.h"
#include "kite/config/city/city.h"
#include "kite/config/ship/ship.h"
#include "kite/kit/names.h"

namespace kite {
namespace {

const NameTable battleNames = nameTable<ZhanYiCfg>(NameOrder::Battles);
const NameTable monsterNames = nameTable<GuaiWuCfg>(NameOrder::Monsters);
const NameTable officeNames = nameTable<ChengShiGuanZhiCfg>(NameOrder::CityOffices);
const NameTable carrierNames = nameTable<HangMuCfg>(NameOrder::Carriers);

}  // namespace
}  // namespace kite
