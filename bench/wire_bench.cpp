/*
 * Sends the same 2,000 records through encode and decode and through MessagePack, each round
 * writing all of them to bytes and reading them back. One pair of structs serves both formats, so
 * they carry equal data. The macro on this line must come before the msgpack header, which
 * otherwise wants Boost.
 */
#define MSGPACK_NO_BOOST

#include <msgpack.hpp>

#include "bars.h"
#include "kite/data/layout.h"

// An answer of 2,000 records with 8 fields, written and read. At least twice as fast as
// MessagePack.
namespace {

struct Unit {
  std::int64_t id = 0;
  std::int32_t weaponId = 0;
  std::int32_t count = 0;
  std::int32_t hurt = 0;
  std::int16_t level = 0;
  std::uint8_t quality = 0;
  std::string name;
  std::int64_t power = 0;
  // Packs the fields by position, without their names, so a new field has to be added here too or
  // MessagePack would carry less than its rival.
  MSGPACK_DEFINE_ARRAY(id, weaponId, count, hurt, level, quality, name, power);
};
struct UnitListRsp {
  std::vector<Unit> list;
  MSGPACK_DEFINE_ARRAY(list);
};

UnitListRsp answer() {
  UnitListRsp rsp;
  for (std::int32_t i = 0; i < 2000; ++i) {
    // Record 100, for example, has id 10000097701, weaponId 3010, count 3700, hurt 1, level 20 and
    // quality 4. The ids need more than 32 bits.
    rsp.list.push_back({10000000001 + i * 977, 3000 + i % 90, i * 37, i % 11, std::int16_t(i % 80),
                        std::uint8_t(i % 6), "Unit " + std::to_string(i), i * 123457ll});
  }
  return rsp;
}

void wireRoundTrip(benchmark::State& state) {
  UnitListRsp rsp = answer(), read;
  for (auto _ : state) {
    std::string bytes = kite::encode(rsp);
    if (!kite::decode(bytes, read)) state.SkipWithError("not read");
  }
}
BENCHMARK(wireRoundTrip);

void messagePackRoundTrip(benchmark::State& state) {
  UnitListRsp rsp = answer(), read;
  for (auto _ : state) {
    msgpack::sbuffer bytes;
    msgpack::pack(bytes, rsp);
    // The handle that unpack returns owns the parsed objects and lives to the end of this
    // statement, so convert has to happen within it.
    msgpack::unpack(bytes.data(), bytes.size()).get().convert(read);
  }
}
BENCHMARK(messagePackRoundTrip);
const Faster wire("A login answer, written and read", "wireRoundTrip", "MessagePack",
                  "messagePackRoundTrip", 2);

}  // namespace
