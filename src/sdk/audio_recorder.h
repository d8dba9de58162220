#pragma once
#include <random>
#include <string>

namespace sdk {

// The phone's voice recorder. Clip N becomes "record/self_N.mp4" below the writable folder. Where
// there is no recorder, as here, it agrees to everything and has no clip to give.
class AudioRecorder {
 public:
  virtual ~AudioRecorder() = default;
  virtual bool checkCanRecord() { return true; }
  virtual bool startRecord(int /*recordId*/) { return true; }
  virtual std::string stopRecord() { return {}; }  // the clip's full path
  virtual int getRecordDB() { return std::uniform_int_distribution(0, 100)(_random); }
  virtual bool playRecord(const std::string& /*path*/) { return false; }

 private:
  std::minstd_rand _random;
};

}  // namespace sdk
