/*
 * Plays a script line by line on a stage: each line is cut into a step's name and its argument,
 * the name is looked up in a table, and the first step that fails ends the play. Steps find their
 * targets by walking the node tree for texts and names, and turn them into presses, moves and
 * releases. Game time passes only in the frames they run, so every wait is a loop over frames with
 * a limit. A failing step leaves its reason in _problem, which play clears before each step and
 * puts into the error. With a witness, play also asks before each acting step whether the last tap
 * went wrong.
 */
#include "app/tour.h"

#include <sstream>

#include "engine/text.h"
#include "kite/kit/screen/every_view.h"
#include "kite/kit/text/typed_text.h"
#include "look/widgets/badge.h"

namespace app {
namespace {

using engine::NodeRef;
using engine::Point;
using kite::trimmed;

constexpr double patience = 20;  // seconds of game time a step may wait

Point centreOf(engine::Node& node) {
  return node.toScreen({node.size().width / 2, node.size().height / 2});
}

bool isOnScreen(const engine::Stage& stage, Point at) {
  return engine::Rect{0, 0, stage.size().width, stage.size().height}.contains(at);
}

// Whether nodes of zero opacity, with all they hold, count as absent. Only the search for missed
// events counts them.
enum class Faded { Skipped, Counted };

// Visits a node before its children, so what is visited later lies further up; find relies on
// this. A node that is hidden or scaled to nothing hides its whole branch.
void walk(engine::Node& node, const std::function<void(engine::Node&)>& visit,
          Faded faded = Faded::Skipped) {
  if (!node.visible() || node.scale() == Point{}) return;
  if (node.opacity() == 0 && faded == Faded::Skipped) return;
  visit(node);
  for (const NodeRef& child : node.children()) walk(*child, visit, faded);
}

bool inCapitals(const engine::Node& node) {
  const auto* label = dynamic_cast<const engine::Label*>(&node);
  return label && label->style().capitals;
}

bool number(const std::string& text, double& value) {
  char* end = nullptr;
  value = std::strtod(text.c_str(), &end);
  // The whole text must be a number: "1.5" is one, "1.5 s" is not. The test for an empty text is
  // needed because strtod stops at once there and leaves end on the closing zero.
  return !text.empty() && *end == 0;
}

// Steps that only look. "picture" isn't among them, since it proves nothing about the screen;
// callers treat it apart.
bool looks(const std::string& step) {
  return step == "wait" || step == "expect" || step == "gone" || step == "no";
}

// A link in a text is named by its whole span, of which a script gives the beginning.
bool isNamed(const engine::Node& node, const std::string& name) {
  return name.starts_with('<') ? node.name().starts_with(name) : node.name() == name;
}

// Whether the closed drawer of the main screen holds an icon with this name or caption.
bool isInDrawer(engine::Stage& stage, const std::string& what) {
  const auto* drawer = stage.root().find("drawer");
  // An open drawer is visible, so find sees its icons in the ordinary way; only a closed one on a
  // shown screen matters here.
  if (!drawer || drawer->visible() || !drawer->parent()->shown()) return false;
  bool found = false;
  // Begins with the children, since walk would turn back at the hidden drawer itself.
  for (const NodeRef& child : drawer->children())
    walk(*child, [&](engine::Node& node) {
      // Unlike in find, a caption must match as a whole, with or without quotes.
      found |= what == '#' + node.name() || what == node.text() || what == '"' + node.text() + '"';
    });
  return found;
}

// A word that is wider than its text and so breaks in two; empty if there is none.
std::string brokenWord(engine::Node& root) {
  std::string broken;
  walk(root, [&](engine::Node& node) {
    const auto* label = dynamic_cast<const engine::Label*>(&node);
    if (!label || label->lineCount() < 2) return;
    const auto& style = label->style();
    // Measured as it is drawn, since capitals take more room than the text as it is stored.
    std::istringstream words(style.capitals ? engine::capitals(label->text()) : label->text());
    for (std::string word; words >> word;)
      if (engine::textWidth(word, style.size, style.bold) > label->size().width + 1) broken = word;
  });
  return broken;
}

// A text whose template still waits for a value; empty if there is none.
std::string unfilledText(engine::Node& root) {
  std::string unfilled;
  walk(root, [&](engine::Node& node) {
    const auto& text = node.text();
    if (text.find("%s") != text.npos || text.find("%d") != text.npos) unfilled = text;
  });
  return unfilled;
}

}  // namespace

// Remembers the last tap until another step follows, and a picture taken right after it until
// something is looked for. With "tap Bag", "picture bag", "tap Close" the third line shows that
// nobody looked, and the picture is reported; an "expect" in between clears it.
std::string pictureWithoutLook(const std::string& script) {
  // The added line counts as an acting step, so that a picture at the very end of the script is
  // reported too.
  std::istringstream lines(script + "\nend");
  std::string line, tap, picture;
  for (int count = 1; std::getline(lines, line); ++count) {
    line = std::string(trimmed(line));
    if (line.empty() || line[0] == '#') continue;
    const std::string step = line.substr(0, line.find(' '));
    double seconds = 0;
    if (step == "picture") {
      if (!tap.empty() && picture.empty())
        picture = "line " + std::to_string(count) + ": " + line +
                  "\n  nothing is expected after \"" + tap + "\"\n";
    } else if (step != "wait" ||
               !number(line.substr(std::min(step.size() + 1, line.size())), seconds)) {
      // A plain wait in seconds never gets here: it neither proves anything nor ends the search
      // for a look.
      if (!looks(step) && !picture.empty()) return picture;
      // A look empties this as well, so a picture that comes after "tap" and "expect" needs no
      // further look.
      tap = step == "tap" ? line : "";
      picture.clear();
    }
  }
  return {};
}

// Each step returns whether it worked, and writes its reason to _problem before it returns false.
// The steps hold a pointer to this tour, so it must stay where it is made; a copy's steps would
// still act on the first one.
Tour::Tour(World world) : _world(std::move(world)), _stage(&_world.stage) {
  _steps["tap"] = [this](const std::string& what) { return touch(what, 0); };
  _steps["hold"] = [this](const std::string& what) { return touch(what, 2.2); };
  // Lets 0.2 s pass with a condition that is never met, then presses where the last touch did,
  // without searching again.
  _steps["again"] = [this](const std::string&) {
    within(0.2, [] { return false; });
    return press(_tapped, _tapped, 0);
  };
  _steps["drag"] = [this](const std::string& what) { return drag(what); };
  _steps["type"] = [this](const std::string& text) {
    if (!_stage->focused()) return _problem = "no edit box has the focus", false;
    _stage->type(text);
    _world.frame();
    return true;
  };
  _steps["key"] = [this](const std::string& name) {
    static const std::map<std::string, engine::Key> keys{
        {"back", engine::Key::Back},     {"enter", engine::Key::Enter},
        {"erase", engine::Key::Erase},   {"tab", engine::Key::Tab},
        {"home", engine::Key::Home},     {"end", engine::Key::End},
        {"delete", engine::Key::Delete}, {"all", engine::Key::SelectAll}};
    auto key = keys.find(name);
    if (key == keys.end()) return _problem = "there is no key " + name, false;
    if (key->second == engine::Key::Back && _witness) {  // the last look at a window
      // The search for a missed event compares nothing until a second after the last act, so the
      // rest of that second passes first. Acted at 10.0 and now at 10.4, it waits 0.6 s; if the
      // second is over, no frame runs.
      within(_actedAt + 1 - _stage->clock().seconds(), [] { return false; });
      lookForMissedEvent();
      // The problem was empty when the step began, so whatever stands here was found just now.
      if (!_problem.empty()) return false;
    }
    _stage->key(key->second);
    _world.frame();
    return true;
  };
  _steps["wheel"] = [this](const std::string& argument) {
    // The last space parts the text from the points, so the text may hold spaces itself.
    auto space = argument.rfind(' ');
    auto places = find(std::string(trimmed(argument.substr(0, space))));
    // Must come before the points are read: without a space there is no place in the argument to
    // read them from.
    if (places.empty() || space == std::string::npos) return _problem = "not on the screen", false;
    _stage->wheel(places.front().centre, {0, std::strtof(argument.c_str() + space, nullptr)});
    _world.frame();
    return true;
  };
  _steps["wait"] = [this](const std::string& what) {
    double seconds = 0;
    // Numbers are tried first, so "wait 5" is five seconds; a text that is just 5 has to stand in
    // quotes.
    if (number(what, seconds)) return within(seconds, [] { return false; }), true;
    return within(patience, [&] { return !find(what).empty() || isInDrawer(*_stage, what); }) ||
           (_problem = "it never came", false);
  };
  _steps["gone"] = [this](const std::string& what) {
    return within(patience, [&] { return find(what).empty() && !isInDrawer(*_stage, what); }) ||
           (_problem = "it stays", false);
  };
  _steps["expect"] = [this](const std::string& what) {
    // Judges the screen as it is, without running a frame.
    return !find(what).empty() || (_problem = "not on the screen", false);
  };
  _steps["no"] = [this](const std::string& what) {
    return find(what).empty() || (_problem = "it is on the screen", false);
  };
  _steps["picture"] = [this](const std::string& name) {
    // Saved before the texts are judged, so the picture is there to look at when one of them fails
    // the step.
    if (!_world.picture(name)) return _problem = "could not save the picture", false;
    if (const auto word = brokenWord(_stage->root()); !word.empty())
      return _problem = "there is no room for \"" + word + "\", which breaks in two", false;
    const auto text = unfilledText(_stage->root());
    return text.empty() || (_problem = "a value is missing in \"" + text + "\"", false);
  };
}

bool Tour::play(const std::string& script, std::string& error) {
  std::istringstream lines(script);
  std::string line;
  // Empty lines and comments are counted too, so the number in the error is that of the line in
  // the script.
  for (int number = 1; std::getline(lines, line); ++number) {
    line = std::string(trimmed(line));
    if (line.empty() || line[0] == '#') continue;
    auto space = line.find(' ');
    const auto name = line.substr(0, space);
    // A step without an argument has no space; the smaller of the two then gives the end of the
    // line, and so an empty argument.
    const auto argument = std::string(trimmed(line.substr(std::min(space, line.size()))));
    auto step = _steps.find(name);
    const bool isLook = looks(name) || name == "picture";
    if (_witness && name == "cheat") _witness->looksAway();
    // Looks and pictures don't ask the witness. A tour can thus tap, then expect the text of a
    // refusal, and only the next acting step judges the tap.
    _problem = _witness && !isLook ? _witness->problem() : "";
    if (!_problem.empty())
      _problem = "after \"" + _lastTap + "\": " + _problem;
    else if (step == _steps.end())
      _problem = "there is no such step";
    else if (step->second(argument)) {
      if (_witness && looks(name)) _witness->reads(argument);
      // Only acting steps move the time from which a screen has to be still.
      if (!isLook) _lastTap = line, _actedAt = _stage->clock().seconds();
      continue;
    }
    error =
        "line " + std::to_string(number) + ": " + line + "\n  " + _problem + "\nOn the screen:\n";
    for (const std::string& text : texts()) error += "  " + text + "\n";
    return false;
  }
  return true;
}

// What a refresh changes on a screen that was still has missed an event. Empty: nothing has.
static std::string missedEvent(engine::Stage& stage) {
  // Sorted, so that only the texts themselves are compared and not their places or order.
  const auto sorted = [&stage] {
    std::vector<std::string> all;
    stage.root().layoutNow();
    const auto note = [&](engine::Node& node) {
      const auto text = node.text();
      // Times run, and so does what is gathered.
      const bool runs = text.find(':') != text.npos || text.find(" / ") != text.npos;
      const bool isBadge = dynamic_cast<const look::Badge*>(node.parent());
      if (!text.empty() && !runs && !isBadge && isOnScreen(stage, centreOf(node)))
        all.push_back(text);
    };
    walk(stage.root(), note, Faded::Counted);  // a new list says only later that it is empty
    std::ranges::sort(all);
    return all;
  };
  const auto before = sorted();
  kite::refreshEveryView(stage.root());
  const auto now = sorted();
  if (now == before) return {};
  std::vector<std::string> old, fresh;
  // Needs both lists sorted, and heeds how often a text occurs: if "5" stood there twice and now
  // once, one "5" is gone.
  std::ranges::set_difference(before, now, std::back_inserter(old));
  std::ranges::set_difference(now, before, std::back_inserter(fresh));
  std::string problem =
      "a window has missed an event: it lacks refreshOn. After a refresh\n  is gone:";
  for (const auto& text : old) problem += " " + text + ";";
  problem += "\n  is new:";
  for (const auto& text : fresh) problem += " " + text + ";";
  return problem;
}

std::string Tour::seen() {
  std::string all;
  for (const auto& text : texts()) all += text + '\n';
  return all;
}

std::vector<std::string> Tour::texts() {
  std::vector<std::pair<Point, std::string>> found;
  // Places are only right after the layout, which may still be pending from the last change.
  _stage->root().layoutNow();
  walk(_stage->root(), [&](engine::Node& node) {
    const Point centre = centreOf(node);
    if (auto text = node.text(); !text.empty() && isOnScreen(*_stage, centre))
      found.emplace_back(centre, text);
  });
  // Greater y is higher on the screen. Texts at the same height keep the order of the walk.
  std::stable_sort(found.begin(), found.end(),
                   [](auto& a, auto& b) { return a.first.y > b.first.y; });
  std::vector<std::string> result;
  for (auto& [at, text] : found) result.push_back(text);
  return result;
}

// Topmost first, which is the order in which a finger would meet them.
std::vector<Tour::Place> Tour::find(const std::string& what) {
  if (auto near = what.find(" near "); near != std::string::npos) {
    // Six is the length of " near ". The split is at the first one, so "A near B near C" means the
    // A closest to that B which is closest to C.
    auto places = find(what.substr(0, near)), marks = find(what.substr(near + 6));
    if (marks.empty()) return {};
    Point mark = marks.front().centre;
    auto distance = [&](const Place& p) {
      return std::hypot(p.centre.x - mark.x, p.centre.y - mark.y);
    };
    // Stable, so that places equally far from the mark stay topmost first.
    std::stable_sort(places.begin(), places.end(),
                     [&](const Place& a, const Place& b) { return distance(a) < distance(b); });
    return places;
  }
  // A single quote mark is its own front and back, hence the test of the size.
  bool exact = what.size() > 1 && what.front() == '"' && what.back() == '"';
  std::string text = exact ? what.substr(1, what.size() - 2) : what;
  bool named = !exact && text.size() > 1 && text[0] == '#';
  const auto reads = [exact](const std::string& seen, const std::string& sought) {
    return exact ? seen == sought : seen.find(sought) != std::string::npos;
  };
  std::vector<Place> places, inAnyCase;
  _stage->root().layoutNow();
  walk(_stage->root(), [&](engine::Node& node) {
    const bool match = named ? isNamed(node, text.substr(1)) : reads(node.text(), text);
    // Second choice for labels drawn in capitals: "CLAIM" finds a label that holds "Claim".
    const bool alike =
        !named && inCapitals(node) && reads(engine::capitals(node.text()), engine::capitals(text));
    if (!match && !alike) return;
    if (Point centre = centreOf(node); isOnScreen(*_stage, centre))
      (match ? places : inAnyCase).push_back({&node, centre});
  });
  // Matches in any case count only where no text matches as it is written.
  if (places.empty()) places = std::move(inAnyCase);
  // The walk meets what lies on top last.
  std::reverse(places.begin(), places.end());
  return places;
}

// Runs frames until the condition holds or the time is up. The condition is asked before the
// clock, so it is tried once even with no time at all, and costs no frame if it holds already.
bool Tour::within(double seconds, const std::function<bool()>& condition) {
  double end = _stage->clock().seconds() + seconds;
  while (!condition()) {
    if (_stage->clock().seconds() >= end) return false;
    _world.frame();
  }
  return true;
}

void Tour::lookForMissedEvent() {
  // Windows that look by themselves how things stand do so once a second.
  const bool isQuiet = _witness && _stage->clock().seconds() >= _actedAt + 1;
  const auto before = isQuiet ? texts() : std::vector<std::string>();
  _world.frame();  // nobody is so quick that they forestall an answer on its way
  // Texts that change within a single frame change by themselves, and a refresh would then prove
  // nothing.
  if (isQuiet && texts() == before) _problem = missedEvent(*_stage);
}

bool Tour::touch(const std::string& what, double seconds) {
  // First waits for the target, then opens the drawer through a touch of its own if the target is
  // only in there, looks for a missed event, and at last tries for 2 s to reach it with a finger.
  if (!within(patience, [&] { return !find(what).empty() || isInDrawer(*_stage, what); }))
    return _problem = "not on the screen", false;
  // A window may be on its way in with the same text, or on its way out from over the drawer.
  if (!within(0.5, [&] { return !find(what).empty(); }) && !touch("#drawerHandle", 0)) return false;
  lookForMissedEvent();
  if (!_problem.empty()) return false;
  // Something may be on its way in or out: the first that a finger really reaches is meant.
  std::string covering;
  // The condition itself does the press, and its true ends the loop; each failed try lets a frame
  // pass.
  bool reached = within(2, [&] {
    const auto places = find(what);
    // Where the middle is covered, such as a building's name by an icon, one end may be free.
    for (const float shift : {0.f, -0.45f, 0.45f}) {
      for (const Place& place : places) {
        // All places are tried at their centre first, then all near one end, then near the other.
        // A node 100 wide with its centre at 300 is tried at 300, 255 and 345.
        const Point at = place.centre + Point{shift * place.node->size().width, 0};
        for (const auto& node : _stage->under(at)) {
          // What takes the touch may be the node found, a button around its text, or a part within
          // it.
          if (node == place.node || node->holds(*place.node) || place.node->holds(*node)) {
            _stage->forgetClick();  // the script has read what it taps
            // Before the press, while the prices and words that the player sees are still there.
            if (_witness) _witness->taps(*node, seen());
            return press(_tapped = at, at, seconds);
          }
          // A node that doesn't swallow lets the touch through to those below. One that does ends
          // the try for this place, and its name goes into the error.
          if (!node->touches()->swallow) continue;
          covering = node->name();
          break;
        }
      }
    }
    return false;
  });
  if (!reached)
    _problem = "nothing there takes a touch" + (covering.empty() ? "" : "; covered by " + covering);
  return reached;
}

bool Tour::drag(const std::string& argument) {
  // The last " by " counts, so the text may hold one too.
  auto by = argument.rfind(" by ");
  float x = 0, y = 0;
  if (by == std::string::npos || std::sscanf(argument.c_str() + by, " by %f %f", &x, &y) != 2)
    return _problem = "say: drag WHAT by X Y", false;
  std::string what = argument.substr(0, by);
  Point from;
  // Two numbers are a point on the screen: "drag 100 200 by 0 -50" ends at 100, 150. Anything else
  // is a text to find.
  if (std::sscanf(what.c_str(), "%f %f", &from.x, &from.y) != 2) {
    auto places = find(what);
    if (places.empty()) return _problem = "not on the screen", false;
    from = places.front().centre;
  }
  return press(from, from + Point{x, y}, 0.3);
}

bool Tour::press(Point from, Point to, double seconds) {
  engine::Stage& stage = *_stage;
  stage.press(0, from);
  _world.frame();
  // With no seconds the loop is skipped, which also keeps the division below from a zero. In a
  // drag of 0.3 s the finger is halfway after 0.15 s.
  for (double start = stage.clock().seconds(), now = start; now < start + seconds;
       now = stage.clock().seconds()) {
    stage.move(0, from + (to - from) * float((now - start) / seconds));
    _world.frame();
  }
  // The loop stops short of the end, so the finger is put exactly there before it lifts.
  stage.move(0, to);
  stage.release(0, to);
  _world.frame();
  return true;
}

}  // namespace app
