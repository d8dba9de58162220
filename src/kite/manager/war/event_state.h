#pragma once
#include <initializer_list>
#include <map>

#include "kite/game/base_manager.h"
#include "kite/message/war/event_state.h"
#include "kite/message/war/open_day.h"

namespace kite {

// The last known state of every cross-server event (KfzEvent). It hears a notice before the
// managers of the events do.
class EventState final : public BaseManager {
 public:
  const KfzStateNotify* find(std::int32_t id) const;  // null before the first notice
  const KfzStateNotify& of(std::int32_t id) const;    // all zeros before the first notice
  bool isRunning(std::int32_t id) const { return of(id).state != 0; }
  bool isIn(std::int32_t id, std::initializer_list<std::int32_t> states) const;

  // The age of the event's servers in days. Only the last answer counts; 1 for any other event.
  void reqKfActOpenDayReq(std::int32_t id) { request(KfActOpenDayReq{id}); }
  std::int32_t getKfActOpenDay(std::int32_t id) const;

 private:
  void registerAll() override;

  PerLogin<std::map<std::int32_t, KfzStateNotify>> _states{this};
  PerLogin<KfActOpenDayRsp> _openDay{this};
};

// The age that the server must have reached for an event to open: two keys of CommonCfg, and the
// tip for a younger server, which names that age or the days until then.
struct OpenDays {
  enum class Tip : std::uint8_t { DaysLeft, Day };
  const char *iosKey, *otherKey;
  const char* tooYoung = "cityBattle_1130";
  Tip tells = Tip::DaysLeft;

  bool check() const;  // a younger server gets the tip
  // For the window of a war that begins on Thursday evenings. An old enough server may look into it
  // at any time, and is told when the war is not on, by `soon` on the afternoon before.
  bool checkVisit(bool isOn, const char* soon) const;
};
inline constexpr OpenDays crossServerWars{"kuafushijian_ios", "kuafushijian_android"};

}  // namespace kite
