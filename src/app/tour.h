#pragma once
#include <functional>
#include <string>
#include <vector>

#include "app/tap_witness.h"
#include "engine/stage.h"

namespace app {

// Plays the game by a script: one step a line, "#" begins a comment.
//
//   tap TEXT               a text on the screen, or #name for the name of a node
//   tap #<c>               a link in the chat, by the beginning of its span
//   tap TEXT near OTHER    the one of several that is closest to another text
//   again                  the second click of a double click, where the last tap was
//   hold TEXT              a long press
//   type TEXT              into the edit box that has the focus
//   drag TEXT by X Y       also: drag X Y by X Y
//   wheel TEXT POINTS
//   key back               also: enter, tab, erase, delete, home, end, all (selects everything)
//   wait TEXT              until it is on the screen, at most 20 s of game time
//   wait 1.5               seconds of game time
//   gone TEXT              until it is no longer there
//   expect TEXT            it is on the screen now
//   no TEXT                it is not on the screen now
//   picture NAME           saves NAME.png; no word on the screen may be broken in two, and no text
//                          may hold "%s" or "%d"
//   cheat addItem ID COUNT a line of the developer console
//   server stop            also: server start, client restart
//   server guides          new players get the first guide, as they do outside tours
//   greetings              sign-in and welcome windows open by themselves, as they do outside tours
//   sleep 3600             seconds that pass at once
//   as boris               starts or selects another client; "as first" is the one at the start,
//                          unless the tour's first step gave it a name
//   sdk NAME ANSWER        what the phone's services answer to that operation
//   microphone tone        also: microphone none; what voice messages record from now on
//   chat cut               the chat's connection breaks; "chat connected" waits until it stands
//   open BagMod            a window by its module name
//   widgets                every widget on one sheet
//
// A tour fails when a tap takes another price than the one that stood there, when a bright button
// is refused and the tour doesn't look for the text of the refusal (TapWitness), and when a refresh
// changes what a window shows, since the window has then missed an event (refreshOn).
//
// A picture after a tap proves nothing by itself: before the next step, a tour expects, awaits or
// misses something on the screen.
//
// Icons in the drawer of the main screen count as being there, and "tap" opens it for them. Those
// that its lower edge has no room for are behind "More".
//
// A tour begins on a Monday at 10:00, and has no stand-in players until "cheat populate".
//
// A text matches a label that contains it; in quotes, one that is exactly it. Where none does,
// titles and buttons, which are drawn in capitals, match in any case. The last steps are added by
// the application.
class Tour {
 public:
  struct World {
    engine::Stage& stage;
    std::function<void()> frame;  // one frame of game time, all of it
    std::function<bool(const std::string& name)> picture;
  };
  using Step = std::function<bool(const std::string& argument)>;

  explicit Tour(World world);
  void addStep(const std::string& name, Step step) { _steps[name] = std::move(step); }
  void watchTaps() { _witness.emplace(); }
  void playOn(engine::Stage& stage) { _stage = &stage; }  // of another client
  // True when every step worked. Otherwise `error` names the line and what was on the screen.
  bool play(const std::string& script, std::string& error);

  // Every text that can be read on the screen now, top to bottom.
  std::vector<std::string> texts();

 private:
  struct Place {
    engine::NodeRef node;
    engine::Point centre;
  };
  std::string seen();
  std::vector<Place> find(const std::string& what);
  bool within(double seconds, const std::function<bool()>& condition);
  void lookForMissedEvent();
  bool touch(const std::string& what, double seconds);
  bool drag(const std::string& argument);
  bool press(engine::Point from, engine::Point to, double seconds);

  World _world;
  engine::Stage* _stage;
  std::map<std::string, Step> _steps;
  std::string _problem;
  engine::Point _tapped;
  std::optional<TapWitness> _witness;
  std::string _lastTap;
  double _actedAt = 0;
};

// The first line of a tour with a picture after a tap that looks for nothing on the screen, and
// what is wrong with it. Empty: there is none.
std::string pictureWithoutLook(const std::string& script);

}  // namespace app
