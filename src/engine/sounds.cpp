/*
 * Mixes short sounds from a table of tones, each with its own start, length, pitch and loudness. A
 * name picks the tones, and for every moment the samples of those sounding then are added up, cut
 * to full swing and stored for both channels. Nothing is kept between calls, and the same name
 * gives the same samples.
 */
#include "engine/sounds.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace engine {
namespace {

// Start and length are in seconds, pitch in hertz. Loudness is a share of full swing.
struct Tone {
  double start, seconds, pitch, loudness;
  bool rough = false;  // a noise of about that pitch
};

const std::map<std::string_view, std::vector<Tone>> sounds = {
    {"click", {{0, 0.05, 1500, 0.25}, {0, 0.07, 300, 0.35}}},
    {"tip", {{0, 0.25, 880, 0.25}, {0.08, 0.35, 1318.5, 0.25}}},
    {"reward",
     {{0, 0.5, 523.3, 0.2},
      {0.09, 0.5, 659.3, 0.2},
      {0.18, 0.5, 784, 0.2},
      {0.27, 0.9, 1046.5, 0.25}}},
    {"alarm",
     {{0, 0.3, 622.3, 0.4}, {0.22, 0.3, 440, 0.4}, {0.44, 0.3, 622.3, 0.4}, {0.66, 0.4, 440, 0.4}}},
    {"shot", {{0, 0.12, 2600, 0.14, true}, {0, 0.16, 140, 0.2}}},
    {"launch", {{0, 0.7, 3800, 0.1, true}, {0, 0.5, 700, 0.12, true}}},
    {"engine", {{0, 0.7, 55, 0.3}, {0.05, 0.8, 82, 0.25}, {0, 0.5, 180, 0.12, true}}},
    {"rotor",
     {{0, 0.12, 260, 0.2, true},
      {0.1, 0.12, 260, 0.22, true},
      {0.2, 0.12, 260, 0.24, true},
      {0.3, 0.2, 260, 0.24, true}}},
    {"blast", {{0, 0.6, 420, 0.3, true}, {0, 0.45, 62, 0.3}}},
    {"defeat", {{0, 0.6, 392, 0.22}, {0.25, 0.6, 311.1, 0.22}, {0.5, 1.3, 261.6, 0.25}}},
};

// Glides between values from -1 to 1 that look like chance, one for each whole step.
double noise(double steps) {
  // The remainder keeps the sign of the sine, hence values on both sides of zero.
  const auto at = [](double step) { return std::fmod(std::sin(step * 12.9898) * 43758.5453, 1); };
  const double step = std::floor(steps);
  return std::lerp(at(step), at(step + 1), steps - step);
}

// A struck tone: two overtones that fade sooner than the ground tone.
double sample(const Tone& tone, double time) {
  const double turn = 2 * std::numbers::pi * tone.pitch * time;
  // Reaches 5 at the tone's end, where exp(-5) leaves under 1% of the loudness, so the cut there
  // is hardly heard.
  const double fade = 5 * time / tone.seconds;
  // Rises from zero within 3 ms, since a sudden start would crackle.
  const double attack = std::min(1.0, time / 0.003);
  if (tone.rough) return tone.loudness * attack * noise(2 * tone.pitch * time) * std::exp(-fade);
  return tone.loudness * attack *
         (std::sin(turn) * std::exp(-fade) + 0.4 * std::sin(2 * turn) * std::exp(-2 * fade) +
          0.2 * std::sin(3 * turn) * std::exp(-3 * fade));
}

}  // namespace

std::vector<std::int16_t> computeSound(std::string_view name) {
  std::vector<std::int16_t> samples;
  auto found = sounds.find(name);
  if (found == sounds.end()) return samples;
  double length = 0;
  // The last tone to end sets the length: "tip" lasts max(0.25, 0.08 + 0.35) = 0.43 seconds.
  for (auto& tone : found->second) length = std::max(length, tone.start + tone.seconds);
  for (int i = 0; i < length * soundRate; ++i) {
    double sum = 0;
    for (auto& tone : found->second) {
      double time = double(i) / soundRate - tone.start;
      if (time >= 0 && time < tone.seconds) sum += sample(tone, time);
    }
    // Overlapping tones may add up to more than 1, which would not fit into 16 bits without the
    // clamp.
    samples.insert(samples.end(), 2, std::int16_t(32767 * std::clamp(sum, -1.0, 1.0)));
  }
  return samples;
}

}  // namespace engine
