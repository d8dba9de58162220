#pragma once
#include "kite/manager/corps/corps_area.h"
#include "kite/message/corps/news.h"

namespace kite {

// The members' requests for help with their timers. The manager that owns a timer takes its new
// time from CorpsHelpNotify; the tip that names the helper is shown here.
class CorpsHelp final : public CorpsArea {
 public:
  const std::vector<CorpsHelpInfo>& getHelpList() const { return _requests->list; }
  int getOpenRequests() const;  // of other members
  static std::string subjectOf(const CorpsHelpInfo& request);

  void reqCorpsHelpInfo() { request(CorpsHelpInfoReq{}); }
  void reqCorpsHelpOther(const CorpsHelpInfo& request);
  void reqCorpsHelpAll();

 private:
  struct Requests {
    std::vector<CorpsHelpInfo> list;
  };
  void registerArea() override;
  void send(const CorpsHelpOtherReq& help);

  PerLogin<Requests> _requests{this};
};

}  // namespace kite
