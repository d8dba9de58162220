/*
 * Records speech through SDL, packs it with Opus and unpacks it again. The microphone has no
 * callback: SDL queues what it hears, and the samples move into memory only when recorded() or
 * level() is called. Packing cuts them into frames of equal length, and unpacking accepts a clip
 * only if each packet yields exactly one such frame. The result can then be wrapped as a WAV file.
 */
#include "engine/voice.h"

#include <SDL.h>
#include <opus.h>

#include <numbers>

#include "engine/files.h"
#include "engine/log.h"

namespace engine {
namespace {

// A clip is this mark, followed by packets that each begin with their length in one byte.
constexpr std::string_view clipMark = "KVC1";
// A frame is 16000 / 50 = 320 samples, or 20 ms. At this bit rate it averages 60 bytes, and 255 is
// the most that a length byte can tell.
constexpr int frameSamples = voiceRate / 50, bitsPerSecond = 24000, longestPacket = 255;
constexpr double quietestDecibels = -50;

bool isTestMicrophone = false;

// Lowest byte first, whatever the machine's own order, as WAV files want it.
void appendNumber(std::string& bytes, std::size_t value, int width) {
  for (int byte = 0; byte < width; ++byte) bytes += char(value >> (8 * byte));
}

}  // namespace

std::unique_ptr<Microphone> Microphone::open(int longestSeconds) {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
    logLine(std::string("No microphone: ") + SDL_GetError());
    return nullptr;
  }
  SDL_AudioSpec wanted{};
  wanted.freq = voiceRate;
  wanted.format = AUDIO_S16SYS;
  wanted.channels = 1;
  wanted.samples = 1024;
  // With no callback SDL queues the sound, and with no changes allowed it converts whatever the
  // device delivers to the wanted format.
  const auto device = SDL_OpenAudioDevice(nullptr, SDL_TRUE, &wanted, nullptr, 0);
  if (device == 0) {
    logLine(std::string("No microphone: ") + SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return nullptr;
  }
  // SDL opens devices paused; recording starts here.
  SDL_PauseAudioDevice(device, 0);
  std::unique_ptr<Microphone> opened(
      new Microphone(device, std::size_t(longestSeconds) * voiceRate));
  // A test's clock runs faster than any sound, so its tone is heard whole before the test goes on.
  while (isTestMicrophone && opened->recorded().size() < opened->_longest &&
         SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_PLAYING)
    SDL_Delay(1);
  return opened;
}

// Gives back the device before the subsystem, which open() started once for each microphone.
Microphone::~Microphone() {
  SDL_CloseAudioDevice(_device);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

const VoiceSamples& Microphone::recorded() {
  constexpr auto width = sizeof(std::int16_t);
  const auto known = _samples.size();
  // Makes room for all that is queued, up to the limit; the second resize cuts off what was not
  // delivered. Once full, the device is paused and further calls add nothing.
  _samples.resize(std::min(_longest, known + SDL_GetQueuedAudioSize(_device) / width));
  const auto bytes =
      SDL_DequeueAudio(_device, _samples.data() + known, Uint32((_samples.size() - known) * width));
  _samples.resize(known + bytes / width);
  if (_samples.size() == _longest) SDL_PauseAudioDevice(_device, 1);
  return _samples;
}

int Microphone::level() {
  const std::span<const std::int16_t> all = recorded();
  // The last tenth of a second, 1600 samples, or fewer just after the start.
  const auto moment = all.last(std::min<std::size_t>(all.size(), voiceRate / 10));
  double energy = 0;
  for (const double sample : moment) energy += sample * sample;
  // Covers an empty recording as well as pure silence, neither of which has a logarithm to take.
  if (energy == 0) return 0;
  const double decibels = 20 * std::log10(std::sqrt(energy / double(moment.size())) / INT16_MAX);
  // A root mean square of 3277 is about -20 decibels, which gives 100 * (1 - 20 / 50) = 60. At -50
  // decibels and below it is 0.
  return std::clamp(int(100 * (1 - decibels / quietestDecibels)), 0, 100);
}

// SDL reads these variables when its audio starts, so call this before the first microphone is
// opened.
void useTestMicrophone(const std::string& toneFile) {
  SDL_setenv("SDL_AUDIODRIVER", toneFile.empty() ? "none" : "disk", 1);
  if (toneFile.empty()) return;
  constexpr int seconds = 20, hertz = 400;
  std::string second, tone;
  for (int at = 0; at < voiceRate; ++at) {
    // 400 waves fit a second exactly, so the repeated seconds join without a click.
    const double wave = std::sin(2 * std::numbers::pi * hertz * at / voiceRate);
    appendNumber(second, std::uint16_t(std::int16_t(8000 * wave)), 2);
  }
  for (int count = 0; count < seconds; ++count) tone += second;
  writeFile(toneFile, tone);
  SDL_setenv("SDL_DISKAUDIOFILEIN", toneFile.c_str(), 1);
  SDL_setenv("SDL_DISKAUDIODELAY", "1", 1);
  isTestMicrophone = true;
}

std::string packVoice(std::span<const std::int16_t> samples) {
  const std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)> encoder(
      opus_encoder_create(voiceRate, 1, OPUS_APPLICATION_VOIP, nullptr), opus_encoder_destroy);
  if (!encoder || samples.size() < frameSamples) return {};
  opus_encoder_ctl(encoder.get(), OPUS_SET_BITRATE(bitsPerSecond));
  opus_encoder_ctl(encoder.get(), OPUS_SET_COMPLEXITY(3));  // the player waits for it
  std::string clip(clipMark);
  // A rest shorter than a frame is dropped: 1000 samples make 3 packets, and the last 40 are lost.
  for (; samples.size() >= frameSamples; samples = samples.subspan(frameSamples)) {
    unsigned char packet[longestPacket];
    const int length =
        opus_encode(encoder.get(), samples.data(), frameSamples, packet, longestPacket);
    // One failed frame voids the clip, since a gap would shift all that follows.
    if (length <= 0) return {};
    clip += char(length);
    clip.append(packet, packet + length);
  }
  return clip;
}

std::optional<VoiceSamples> unpackVoice(std::string_view clip, int longestSeconds) {
  if (!clip.starts_with(clipMark) || clip.size() == clipMark.size()) return {};
  clip.remove_prefix(clipMark.size());
  const std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> decoder(
      opus_decoder_create(voiceRate, 1, nullptr), opus_decoder_destroy);
  if (!decoder) return {};
  VoiceSamples samples;
  while (!clip.empty()) {
    const std::size_t length = static_cast<unsigned char>(clip[0]), known = samples.size();
    // The clip still holds the length byte here, so a length equal to its size already means a cut
    // packet. The limit is checked before decoding: for 1 second, 50 packets pass and the 51st is
    // refused.
    if (length == 0 || length >= clip.size() || known >= std::size_t(longestSeconds) * voiceRate)
      return {};
    samples.resize(known + frameSamples);
    const auto* packet = reinterpret_cast<const unsigned char*>(clip.data() + 1);
    if (opus_decode(decoder.get(), packet, int(length), &samples[known], frameSamples, 0) !=
        frameSamples)
      return {};
    clip.remove_prefix(1 + length);
  }
  return samples;
}

std::string waveFile(const VoiceSamples& samples) {
  const std::size_t dataBytes = samples.size() * 2;
  std::string file = "RIFF";
  // The size leaves out the first 8 bytes: 36 for the rest of the headers, plus the data. One
  // frame of 640 bytes gives 676.
  appendNumber(file, 36 + dataBytes, 4);
  file += "WAVEfmt ";
  // Header length, plain samples, channels, rate, bytes a second, bytes and bits a sample.
  for (const auto& [value, width] :
       {std::pair{16, 4}, {1, 2}, {1, 2}, {voiceRate, 4}, {voiceRate * 2, 4}, {2, 2}, {16, 2}})
    appendNumber(file, std::size_t(value), width);
  file += "data";
  appendNumber(file, dataBytes, 4);
  for (const auto sample : samples) appendNumber(file, std::uint16_t(sample), 2);
  return file;
}

}  // namespace engine
