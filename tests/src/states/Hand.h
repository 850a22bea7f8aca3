// The hand of somebody who draws: it points at places of the drawing and the view's pixels follow.
#pragma once

#include "document/DocumentData.h"
#include "harness/RunningProgram.h"

class Hand {
 public:
  /// The grid begins where the places of the drawing are counted from: in the middle of the page.
  explicit Hand(RunningProgram& program) : program_(program) {
    program.document().GetDocPrefs()->SetDrawingOrigin({});
  }

  PixelPoint pixelOf(Point place) const { return program_.view().zoom().ZMCgiLPtoDP(place); }

  void press(Point at, test_input::Modifiers keys = {}) {
    test_input::press(program_.view(), pixelOf(at), test_input::Button::left, keys);
  }
  void move(Point to, test_input::Modifiers keys = {}) {
    test_input::move(program_.view(), pixelOf(to), keys);
  }
  void release(Point at, test_input::Modifiers keys = {}) {
    test_input::release(program_.view(), pixelOf(at), test_input::Button::left, keys);
    program_.settle();
  }
  void click(Point at, test_input::Modifiers keys = {}) {
    move(at, keys);
    press(at, keys);
    release(at, keys);
  }
  void doubleClick(Point at) {
    test_input::doubleClick(program_.view(), pixelOf(at));
    program_.settle();
  }
  void drag(Point from, Point to, test_input::Modifiers keys = {}) {
    move(from, keys);
    press(from, keys);
    move({from.x / 2 + to.x / 2, from.y / 2 + to.y / 2}, keys);
    move(to, keys);
    release(to, keys);
  }
  void key(int key, test_input::Modifiers keys = {}) {
    test_input::key(program_.view(), key, keys);
    program_.settle();
  }

  /// The objects of the page, the hindmost first.
  std::vector<const document::Node*> objects() const {
    const document::Version& version = program_.document().version();
    const document::Node* page = version.find(version.data().activePage);
    return version.drawn(*page, version.paintedBox(*page));
  }

 private:
  RunningProgram& program_;
};
