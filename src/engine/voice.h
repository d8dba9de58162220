#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Speech: recording it, and packing it small enough to send.
namespace engine {

constexpr int voiceRate = 16000;  // samples a second, on one channel
using VoiceSamples = std::vector<std::int16_t>;

// The system's microphone, which records for as long as this lives.
class Microphone {
 public:
  // Nothing when there is none, or the system refuses it. It keeps the first so many seconds.
  static std::unique_ptr<Microphone> open(int longestSeconds);
  ~Microphone();
  Microphone(const Microphone&) = delete;

  const VoiceSamples& recorded();
  // How loud the last moment was, from 0 (silence) to 100, in steps of equal decibels.
  int level();

 private:
  Microphone(std::uint32_t device, std::size_t longest) : _device(device), _longest(longest) {}

  const std::uint32_t _device;
  const std::size_t _longest;
  VoiceSamples _samples;
};

// For tests and tours: writes a tone into this file, which microphones hear from now on in place
// of the system's. Without a file there is no microphone.
void useTestMicrophone(const std::string& toneFile);

// Empty when there is nothing to pack.
std::string packVoice(std::span<const std::int16_t> samples);
// Nothing unless the bytes are a whole clip of at most so many seconds.
std::optional<VoiceSamples> unpackVoice(std::string_view clip, int longestSeconds);
// The bytes of a sound file that Audio can play.
std::string waveFile(const VoiceSamples& samples);

}  // namespace engine
