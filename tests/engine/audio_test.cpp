/*
 * Checks the handles that Audio gives out for effects, and its recovery when the sound device goes
 * away. SDL's driver is chosen through an environment variable before the device is opened:
 * "dummy" opens without hardware and "missing" does not exist. The mixer plays in real time, so
 * the tests sleep and poll, and they ask playing() what became of each handle.
 */
#include "engine/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/temporary_folder.h"

namespace {

using engine::Audio;

// Waits for the mixer's own thread, which runs in real time.
bool ends(const Audio& audio, Audio::Handle handle) {
  // Gives up after about five seconds, 5000 waits of a millisecond, so that a sound that never
  // ends fails the test instead of hanging it.
  for (int i = 0; i < 5000 && audio.playing(handle); ++i) usleep(1000);
  return !audio.playing(handle);
}

TEST(Audio, GivesEveryEffectAHandleOfItsOwnWithOrWithoutADevice) {
  TemporaryFolder folder;
  engine::writeFile(folder / "broken.ogg", "no sound");
  struct Case {
    const char* driver;
    bool silent;
  };
  for (auto [driver, silent] :
       {Case{"dummy", false}, Case{"missing", false}, Case{"dummy", true}}) {
    setenv("SDL_AUDIODRIVER", driver, 1);
    auto audio = Audio::open(silent);
    audio->playMusic(folder / "broken.ogg", true);
    std::set<Audio::Handle> handles;
    // None of the three files can be played: one holds plain text and two are not in the folder.
    // Each call must still return a new handle that counts as playing until it is stopped.
    for (int i = 0; i < 100; ++i)
      for (auto name : {"click.m4a", "broken.ogg", "missing.m4a"}) {
        auto handle = audio->playEffect(folder / name, i % 2 == 0);
        EXPECT_TRUE(handles.insert(handle).second);
        EXPECT_TRUE(audio->playing(handle));
        if (i % 3 == 0) audio->stopEffect(handle);
        EXPECT_EQ(audio->playing(handle), i % 3 != 0);
      }
    auto playing = [&](auto handle) { return audio->playing(handle); };
    // Of the 300 handles 102 were stopped by hand. Of the other 198 at most 32 may still play, so
    // earlier ones have to give way to later ones.
    EXPECT_LE(std::ranges::count_if(handles, playing), 32);
    audio->stopEffects();
    EXPECT_EQ(std::ranges::count_if(handles, playing), 0);
    audio->stopMusic(Audio::Release::Unload);
  }
}

TEST(Audio, KeepsAnEndedHandleApartFromTheNextSoundOnItsChannel) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  auto audio = Audio::open(false);
  auto first = audio->playEffect("click", false);
  audio->pauseEffects();
  for (int shots = 0; shots < 40; ++shots)
    EXPECT_FALSE(audio->playing(audio->playEffect("click", false))) << "the background is silent";
  usleep(200'000);
  EXPECT_TRUE(audio->playing(first)) << "a paused effect waits";
  audio->resumeEffects();
  EXPECT_TRUE(ends(*audio, first));
  auto second = audio->playEffect("reward", true);
  EXPECT_FALSE(audio->playing(first));
  // Stopping a handle that has already ended must not reach the sound that came after it, even if
  // that one plays on the same channel.
  audio->stopEffect(first);
  EXPECT_TRUE(audio->playing(second));
  audio->unload("reward");
  EXPECT_FALSE(audio->playing(second));
}

// A second of silence.
std::string waveFile() {
  constexpr std::uint32_t samples = 8000;
  // Writes the lowest byte first, as WAVE files need: 8000 is 0x1F40 and becomes 40 1F 00 00.
  const auto number = [](std::uint32_t value, int bytes) {
    std::string text;
    for (; bytes > 0; --bytes, value >>= 8) text += char(value & 0xFF);
    return text;
  };
  // The RIFF size is 36 bytes of header plus the samples, 8036 in all. With one channel of 8 bits
  // a sample is one byte, so the byte rate equals the sample rate, and 0x80 is the middle of the
  // unsigned range, which is silence.
  return "RIFF" + number(36 + samples, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) +
         number(1, 2) + number(samples, 4) + number(samples, 4) + number(1, 2) + number(8, 2) +
         "data" + number(samples, 4) + std::string(samples, '\x80');
}

TEST(Audio, SoundsAgainAfterItsDeviceWasLost) {
  SDL_InitSubSystem(SDL_INIT_EVENTS);  // as the game's window does
  TemporaryFolder folder;
  engine::writeFile(folder / "music.wav", waveFile());
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  auto audio = Audio::open(false);
  audio->playMusic(folder / "music.wav", true);
  const auto before = audio->playEffect("reward", true);
  SDL_Event lost{.adevice = {.type = SDL_AUDIODEVICEREMOVED}};
  SDL_PushEvent(&lost);
  const auto after = audio->playEffect("click", false);
  EXPECT_FALSE(audio->playing(before));
  EXPECT_TRUE(ends(*audio, after)) << "without a device it would last";
  EXPECT_TRUE(Mix_PlayingMusic());

  // While no other device is there, it is missed once, and looked for again later.
  setenv("SDL_AUDIODRIVER", "missing", 1);
  SDL_PushEvent(&lost);
  const auto lines = engine::logCount("No sound");
  for (int i = 0; i < 3; ++i) audio->playEffect("click", false);
  EXPECT_EQ(engine::logCount("No sound"), lines + 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  // Each effect is another occasion to look for a device, and the music has to come back by itself
  // within about five seconds.
  for (int i = 0; i < 50 && !Mix_PlayingMusic(); ++i) {
    usleep(100'000);
    audio->playEffect("click", false);
  }
  EXPECT_TRUE(Mix_PlayingMusic());
}

}  // namespace
