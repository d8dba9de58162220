/*
 * Checks which sounds the audio manager starts and stops, and in what order, against a small
 * config table of its own. Ears takes the place of the audio output and writes each call into one
 * string. The tests play rows, let time pass through heard and compare the string, which is
 * emptied on each reading.
 */
#include <gtest/gtest.h>

#include "app/app_manager.h"
#include "client.h"
#include "kite/kit/audio_manager.h"

namespace kite {
namespace {

// Writes down what sounds: "file" starts, "-1" ends the first effect, "~" the music, "x" all.
struct Ears : engine::Audio {
  std::string heard;
  // Effects are numbered from 1 in the order they start, and music takes no number, so "-2" ends
  // the second effect of a test.
  Handle last = 0;
  void playMusic(const std::string& file, bool) override {
    // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole name is kept.
    heard += file.substr(file.rfind('/') + 1) + " ";
  }
  void stopMusic(Release) override { heard += "~ "; }
  Handle playEffect(const std::string& file, bool) override {
    heard += file.substr(file.rfind('/') + 1) + " ";
    return ++last;
  }
  void stopEffect(Handle handle) override { heard += "-" + std::to_string(handle) + " "; }
  void stopEffects() override { heard += "x "; }
  void pauseEffects() override {}
  void resumeEffects() override {}
  void unload(const std::string&) override {}
  bool playing(Handle) const override { return false; }
};

struct AudioTest : testing::Test, Client {
  Ears ears;
  AudioManager& audio = the<AudioManager>();

  AudioTest() {
    game.lend<engine::Audio>(ears);
    replaceConfig("gameAudioCfg", R"({
      [1] = {audioType = 1, fileName = {"sea"}},
      [2] = {fileName = {"click"}, playTime = {0}},
      [3] = {fileName = {"horn"}, playTime = {0, 2}, stopgroup = 5},
      [4] = {fileName = {"bell"}, playTime = {0.2, 0.6, 5}, stopgroup = 5, loop = 1},
      [5] = {group = {2, 5, 1}},
      [6] = {fileName = {"alarm"}, playTime = {0}, stopOther = 1},
    })");
  }
  std::string heard(double seconds = 0) {
    // Time goes in steps of 0.15, rounded to the nearest: 1 second makes 7 passes, and 0 seconds
    // makes none, which shows only what sounded at once.
    for (int passes = int(seconds / 0.15 + 0.5); passes > 0; --passes) pass(0.15);
    return std::exchange(ears.heard, {});
  }
};

TEST_F(AudioTest, RowsSayWhatSounds) {
  audio.playAudio(2);
  EXPECT_EQ(heard(1), "click ");
  audio.playAudio(3);
  EXPECT_EQ(heard(1.5), "horn ");
  EXPECT_EQ(heard(1), "-2 ");
  audio.playAudio(3);
  audio.playAudio(4);  // of the same group
  // The click was effect 1 and the first horn 2, so this horn is 3. The bell ends it at once,
  // starts as 4 after 0.2 seconds and ends at 0.6, all within the 7 passes.
  EXPECT_EQ(heard(1), "horn -3 bell -4 ");
  audio.playAudio(6);
  EXPECT_EQ(heard(6), "x alarm ");
  audio.playAudio(5);  // names itself as well
  EXPECT_EQ(heard(), "click sea ");
  EXPECT_EQ(audio.getCurMusicId(), 1);
  audio.playAudio(99);
  EXPECT_EQ(heard(), "");
}

TEST_F(AudioTest, WhatComesAtOnceSoundsOnce) {
  for (int letters = 0; letters < 10; ++letters) {
    audio.playAudio(2);
    pass(0.02);  // as when a computer wakes, with days of letters
  }
  EXPECT_EQ(heard(0.15), "click ");
  audio.playAudio(2);
  EXPECT_EQ(heard(), "click ");
  for (const int sound : {3, 4, 3, 6, 3}) audio.playAudio(sound);  // each silences the one before
  // No time passes between the calls, so the bell, due after 0.2 seconds, is silenced before it is
  // heard. The horn may repeat at once here because it was stopped in between.
  EXPECT_EQ(heard(), "horn -3 horn x alarm horn ");
}

TEST_F(AudioTest, AnEffectCanBeStoppedAfterItsLastStep) {
  audio.playAudio(2);
  EXPECT_EQ(heard(1), "click ");
  // The row's only step is long done, yet the effect can still be stopped; the second call adds
  // nothing.
  audio.stopAudio(2);
  audio.stopAudio(2);
  EXPECT_EQ(heard(), "-1 ");
}

TEST_F(AudioTest, ThePlainChannelIgnoresStopGroupsAndSteps) {
  audio.playAudio2(3);
  audio.playAudio2(4);
  EXPECT_EQ(heard(6), "horn bell ");
  audio.playAudio2(4);
  audio.stopAudio2(3);
  // Playing row 4 again ends its former bell, effect 2, first. The horn is still effect 1 and can
  // be stopped after all that time.
  EXPECT_EQ(heard(), "-2 bell -1 ");
}

TEST_F(AudioTest, SwitchesAreReadFromTheDevice) {
  for (auto [stored, plays] : {std::pair{"", true},
                               {"true", true},
                               {"false", true},
                               {"1000", true},
                               {"50", false},
                               {"100", false}}) {
    storage->setText(AudioManager::AUDIO_EFFECTMUSIC_ID, stored);
    audio.checkAudioIsOpen();
    // Throws away what the switch itself made sound and lets a second pass, so that the click is
    // not dropped as a repeat of the last one.
    heard(1);
    audio.playAudio(2);
    EXPECT_EQ(heard(), plays ? "click " : "") << stored;
  }
}

TEST_F(AudioTest, TheBackgroundIsSilent) {
  app::AppManager application;
  audio.playAudio(1);
  application.onNotice(engine::Window::Notice::Background);
  application.onNotice(engine::Window::Notice::Foreground);
  // The music comes back without another playAudio, so the manager has to remember it while in the
  // background.
  EXPECT_EQ(heard(), "sea ~ sea ");
}

}  // namespace
}  // namespace kite
