/*
 * Sends the whole notice table to the client, and tells it whether a given id has a row in the
 * shop table. Both answers come from the configuration alone.
 */
#include "kite/config/main/notices.h"
#include "kite/config/service/shop.h"
#include "kite/message/main/notices.h"
#include "server/answer.h"

namespace server {
namespace {

const Feature notices([] {
  answer<NoticeInfoReq>([](Player&, auto&) {
    NoticeInfoRsp all;
    for (const auto& row : config<NoticeCfg>())
      all.infoList.push_back({row.name, row.id, row.title, row.content, row.link});
    return all;
  });
  answer<CGCheckADGoodsReq>([](Player&, auto& m) {
    return CGCheckADGoodsRsp{m.sId, config<ShopCfg>().find(m.sId) != nullptr};
  });
});

}  // namespace
}  // namespace server
