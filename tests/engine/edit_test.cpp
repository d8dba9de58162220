/*
 * Types, presses keys, taps and drags on an Edit box of 100 by 40 at the stage's origin, then
 * checks its value, its label, its caret and what was copied. The Editor fixture sends input
 * through the stage, as the focus decides who receives it, and runs a frame after each step before
 * it reads the result. Its log collects the box's events as letters.
 */
#include "engine/edit.h"

#include <gtest/gtest.h>

#include "screen.h"

using namespace engine;

namespace {

struct Editor : Screen {
  std::string log;
  Ref<Label> label = make<Label>("", TextStyle{.size = 20});
  NodeRef caret = make<Node>(Size{2, 20});
  Ref<Edit> box;

  explicit Editor(EditStyle style = {}) {
    box = make<Edit>(label, caret, style);
    box->setAnchor(0, 0)->setSize({100, 40});
    stage.root().add(box);
    // The event's number picks the letter, so "bcer" means that four different events came once
    // each, in the order of their numbers.
    box->onEvent([this](Edit::Event event) { log += "bcer"[int(event)]; });
    pass();
  }
  std::string type(std::string_view text) {
    stage.type(text);
    pass();
    return box->value();
  }
  std::string press(std::initializer_list<Key> keys) {
    for (Key key : keys) stage.key(key);
    pass();
    return box->value();
  }
};

}  // namespace

TEST(Edit, TellsWhatHappensHoweverItEnds) {
  // Six ways to lose the focus: by key, by a tap elsewhere, by the box's own call, by leaving the
  // stage and by another node taking over.
  const std::function<void(Editor&)> ends[] = {
      [](Editor& e) { e.press({Key::Enter}); },
      [](Editor& e) { e.press({Key::Back}); },
      [](Editor& e) { e.tap({300, 300}); },
      [](Editor& e) { e.box->end(); },
      [](Editor& e) { e.box->detach(); },
      [](Editor& e) { e.stage.focus(&e.stage.root(), {}); },
  };
  for (auto& end : ends) {
    Editor editor;
    // Nothing is being edited yet, so the text goes nowhere and leaves no event.
    EXPECT_EQ(editor.type("x"), "");
    editor.tap({50, 20});
    // A second tap inside the box must not begin anew, or the log would hold another b.
    editor.tap({60, 20});
    EXPECT_EQ(editor.type("ab"), "ab");
    end(editor);
    EXPECT_EQ(editor.type("c"), "ab");
    EXPECT_EQ(editor.log, "bcer");
  }
}

TEST(Edit, GoesOnDuringATapOnAButtonThatItSpares) {
  Editor editor;
  auto button = editor.add({200, 200, 50, 50});
  onTap(*button, [] {});
  editor.box->spare(button);
  // The box is not being edited at this point, and a tap on the spared button must not start it.
  editor.tap({220, 220});
  EXPECT_FALSE(editor.box->editing()) << "the player has put the keyboard away";
  editor.tap({50, 20});
  editor.tap({220, 220});
  EXPECT_TRUE(editor.box->editing());
}

TEST(Edit, ChangesWholeCharactersAtTheCaret) {
  Editor editor;
  editor.tap({50, 20});
  editor.type("a舰é");
  // Left puts the caret between 舰 and é; Erase then takes all three UTF-8 bytes of 舰 at once.
  EXPECT_EQ(editor.press({Key::Left, Key::Erase}), "aé");
  EXPECT_EQ(editor.type("船"), "a船é");
  EXPECT_EQ(editor.press({Key::Right, Key::Right, Key::Erase}), "a船");
  // Three steps left in a text of two characters stop at the start, where Erase finds nothing
  // before the caret.
  EXPECT_EQ(editor.press({Key::Left, Key::Left, Key::Left, Key::Erase}), "a船");
}

TEST(Edit, LetsItsListenerSetTheValueInEachEvent) {
  Editor editor;
  editor.box->onEvent([&](Edit::Event event) {
    if (event == Edit::Event::Began) editor.box->setValue("12");
    // Cuts while typing goes on: "12" and "345" become "1234". With the caret before the 4, a 6
    // makes "12364", which is cut to "1236".
    if (event == Edit::Event::Changed) editor.box->setValue(editor.box->value().substr(0, 4));
    // Saves the value before clearing it; the box must keep the empty value set while it is
    // ending.
    if (event == Edit::Event::Ended) editor.log = editor.box->value(), editor.box->setValue("");
  });
  editor.tap({50, 20});
  editor.type("345");
  editor.press({Key::Left});
  EXPECT_EQ(editor.type("6"), "1236");
  editor.press({Key::Enter});
  EXPECT_EQ(editor.log, "1236");
  EXPECT_EQ(editor.box->value(), "");
}

TEST(Edit, TabLeadsToTheNextBoxAndBack) {
  Editor editor;
  auto below = make<Edit>(make<Label>("", TextStyle{}), make<Node>(Size{2, 20}), EditStyle{});
  below->setAnchor(0, 0)->setSize({100, 40})->setPosition(0, 60);
  editor.stage.root().add(below);
  editor.pass();
  editor.box->begin();
  // With two boxes each key must change sides, so the second Tab wraps from the last box to the
  // first and the first TabBack wraps the other way.
  for (const Key key : {Key::Tab, Key::Tab, Key::TabBack, Key::TabBack}) {
    const bool wasBelow = below->editing();
    editor.press({key});
    EXPECT_NE(below->editing(), wasBelow);
    EXPECT_NE(below->editing(), editor.box->editing());
  }
}

TEST(Edit, KeepsTheCaretBeforeWhatFollowsIt) {
  Editor editor;
  editor.box->begin();
  editor.type("a[b]c");
  editor.press({Key::Left});
  // The caret stood after four characters and before "c". Counted from the start it would now land
  // at the end and give "acx"; counted from what follows, it gives "axc".
  editor.box->setValue("ac");
  EXPECT_EQ(editor.type("x"), "axc");
}

TEST(Edit, ShowsHintDotsAndText) {
  Editor editor({.secret = true, .hint = "name"});
  EXPECT_EQ(editor.label->text(), "name");
  editor.tap({50, 20});
  // The hint stays during editing for as long as there is no text.
  EXPECT_EQ(editor.label->text(), "name");
  editor.type("a舰");
  // One dot for each character, not for each of the four bytes; the hint above is shown in clear
  // even for a secret.
  EXPECT_EQ(editor.label->text(), "••");
  EXPECT_TRUE(inFont("•"));
}

TEST(Edit, KeepsTheCaretInView) {
  for (bool wraps : {false, true}) {
    Editor editor({.padding = 5, .wraps = wraps});
    editor.tap({50, 20});
    // The box of 100 by 40 less its padding of 5 on every side.
    Rect inside{5, 5, 90, 30};
    auto seen = [&] { return inside.contains(editor.caret->toScreen({0, 10})); };
    editor.type("one");
    Point early = editor.caret->toScreen({0, 0});
    EXPECT_TRUE(seen());
    editor.type(" two three four five six seven");
    EXPECT_TRUE(seen());
    EXPECT_EQ(editor.label->lineCount() > 1, wraps);
    // "one" and the 30 characters after it make 33, so this many steps bring the caret back to the
    // very start, left of where it stood after "one".
    for (int i = 0; i < 33; ++i) editor.press({Key::Left});
    EXPECT_TRUE(seen());
    EXPECT_LT(editor.caret->toScreen({0, 0}).x, early.x);
    // Emptying the box must also undo any shift that the long text had caused.
    editor.box->setValue("");
    editor.pass();
    EXPECT_TRUE(seen());
  }
}

TEST(Edit, SelectsAndReplacesAsOnAnyDesktop) {
  using enum Key;
  struct Case {
    std::vector<Key> keys;
    std::string typed, value, copied = {};
  };
  // Each case starts from "a舰cd" with the caret at the end. Right after SelectHome drops the
  // selection at its right end without a further step, hence "a舰cXd". Pasted text is cleaned: the
  // line break becomes one space, the control character goes, an invalid byte becomes U+FFFD, and
  // the result is cut to 10 characters, "one two an".
  const Case cases[] = {
      {{Home, Delete}, "X", "X舰cd"},
      {{Home, End}, "X", "a舰cdX"},
      {{SelectLeft, SelectLeft, Copy}, "X", "a舰X", "cd"},
      {{Home, Right, SelectEnd, Cut}, "", "a", "舰cd"},
      {{Left, SelectHome, Right}, "X", "a舰cXd"},
      {{SelectAll, Erase, Copy}, "", ""},
      {{SelectAll}, "one\r\ntwo\x01 and far too much", "one two an"},
      {{}, "\xFF", "a舰cd\uFFFD"},
  };
  for (const auto& [keys, typed, value, copied] : cases) {
    Editor editor({.longest = 10});
    editor.box->begin();
    editor.type("a舰cd");
    for (Key key : keys) editor.press({key});
    EXPECT_EQ(editor.type(typed), value);
    EXPECT_EQ(editor.stage.takeCopied(), copied) << value;
  }
}

TEST(Edit, SelectsByDraggingButNeverGivesASecretAway) {
  for (bool secret : {false, true}) {
    Editor editor({.secret = secret});
    editor.box->setValue("1234");
    editor.pass();
    editor.drag({{1, 20}, {99, 20}});
    editor.press({Key::Copy});
    EXPECT_EQ(editor.stage.takeCopied(), secret ? "" : "1234");
    // Even the secret text was selected, since the 5 replaces all of it; it is just not handed out
    // by Copy.
    EXPECT_EQ(editor.type("5"), "5");
  }
}

TEST(Edit, LeavesEnterToTheInputMethodUntilItsTextIsChosen) {
  Editor editor;
  std::vector<std::string> sent;
  editor.box->onEnter([&] { sent.push_back(editor.box->value()); });
  editor.box->begin();
  editor.type("ab");
  editor.press({Key::Left});
  editor.stage.compose("にほん");
  // While text is being composed both keys belong to the input method: nothing is sent and nothing
  // erased. The composed text shows in the label but is not yet part of the value.
  EXPECT_EQ(editor.press({Key::Enter, Key::Erase}), "ab");
  EXPECT_EQ(editor.label->text(), "aにほんb");
  // The chosen text takes the place of the composed one at the caret, between a and b.
  editor.type("日本");
  editor.press({Key::Enter});
  EXPECT_EQ(sent, std::vector<std::string>{"a日本b"});
  // With an onEnter handler Enter sends and editing goes on; without one it ends the editing.
  EXPECT_TRUE(editor.box->editing());
}
