// The hand of somebody who draws: it points at places of the drawing and the view's pixels follow.
#pragma once

#include "document/DocumentData.h"
#include "document/Paper.h"
#include "harness/RunningProgram.h"
#include "tools/base/StateMachine.h"

/// A place in millimetres.
inline Point at(double x, double y) {
  return rounded(RealPoint{x, y} * unitsPerMillimetre);
}

class Hand {
 public:
  /// The grid begins where the places of the drawing are counted from: in the middle of the page.
  explicit Hand(RunningProgram& program) : program_(program) {
    setZero(*program.document().GetDocPrefs(), program.document().version(), {});
  }

  PixelPoint pixelOf(Point place) const { return program_.view().zoom().toPixels(place); }

  /// Some pixels to the right of a place and above it, as handles lie.
  Point beside(Point place, double right, double up) const {
    return rounded(RealPoint(place) + RealPoint{right, up} * pixel());
  }
  /// So far the hand can miss a place.
  double pixel() const { return program_.view().zoom().pixelsInDrawing(1); }

  /// From now on the pointer lands on whole millimetres.
  void snapToMillimetres() {
    WPrefsDoc& preferences = *program_.document().GetDocPrefs();
    preferences.SetXGridFreq(1);
    preferences.SetYGridFreq(1);
    preferences.SetSnapToGrid(true);
  }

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
  /// Pressed and on its way, but not let go.
  void hold(Point from, Point to, test_input::Modifiers keys = {}) {
    move(from, keys);
    press(from, keys);
    move(to, keys);
  }
  void key(int key, test_input::Modifiers keys = {}) {
    test_input::key(program_.view(), key, keys);
    program_.settle();
  }

  /// What the tool in use measures at the moment.
  std::string readout() const { return SMGetActiveStateMachine()->GetStateAt(0)->GetReadout(); }
  std::size_t steps() const { return program_.document().GetTransactionMgr()->GetNumUndos(); }

  /// Whether anything but paper is seen at a place, or a pixel beside it.
  bool seesInk(Point at) const {
    program_.settle();
    program_.view().finishPicture();
    const PixelPoint middle = pixelOf(at);
    for (const PixelPoint way : {PixelPoint{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
      const PixelPoint place{middle.x + way.x, middle.y + way.y};
      if (test_input::colourAt(program_.view(), place) != 0xFFFFFFFF) return true;
    }
    return false;
  }

  Rect boxOf(std::size_t object) const {
    return program_.document().version().box(*objects().at(object));
  }
  /// On the page.
  std::vector<Point> nodesOf(std::size_t object) const {
    std::vector<Point> places;
    const document::Node& node = *objects().at(object);
    for (std::size_t i = 0; i < node.path->points.size(); ++i) {
      if (node.path->types[i].isNode())
        places.push_back(node.transformation.map(node.path->points[i]));
    }
    return places;
  }

  /// The objects of the page, the hindmost first.
  std::vector<const document::Node*> objects() const {
    const document::Version& version = program_.document().version();
    const document::Node* page = version.find(version.data().activePage);
    return version.drawn(*page, version.paintedBox(*page));
  }

 protected:
  RunningProgram& program_;
};
