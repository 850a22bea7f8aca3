// A picture of black and white dots that macros draw, for patterns; and those that the program
// offers.
#pragma once

#include <functional>

#include "com/Automation.h"
#include "fills/Pattern.h"
#include "module/automation/ShapeChoices.h"

class coVGPeer;

class coVGPatternCanvas : public com::Object {
 public:
  using Dots = fills::DotPattern::Dots;

  explicit coVGPatternCanvas(Dots dots = Dots(32, 32), bool isFixed = false)
      : Object(type()), dots_(std::move(dots)), isFixed_(isFixed) {}
  /// That of a pattern: it shows what is there, and what is drawn in it changes that.
  struct Pattern {
    std::function<Dots()> read;
    std::function<void(const Dots&)> write;
    std::function<void(const std::function<void()>& call)> forEachPart;
  };
  explicit coVGPatternCanvas(Pattern pattern) : coVGPatternCanvas() {
    pattern_ = std::move(pattern);
  }
  static const com::Class& type();
  /// Before each call of a macro.
  void checkAlive() const override {
    if (pattern_.read) dots_ = pattern_.read();
  }
  void forEachPart(const std::function<void()>& call) override;

  const Dots& dots() const { return dots_; }

  /// 0 for 16 dots on each side, 1 for 32, 2 for 64, 3 for all others.
  int size() const;
  void setSize(int size);
  int width() const { return dots_.width; }
  int height() const { return dots_.height; }
  void setWidth(int width);
  void setHeight(int height);
  bool pixel(int x, int y) const;
  void setPixel(int x, int y, bool isBlack);
  /// Among those that the program offers, from 1; 0 for none of them.
  int index() const;
  std::string data() const;
  void setData(const std::string& text);

  void clear();
  void copyFrom(ComPtr<coVGPatternCanvas> other);
  void loadPattern(int index);
  // Both corners belong to an area.
  void fillArea(int x1, int y1, int x2, int y2, bool isBlack);
  /// Turned over where the second corner lies before the first.
  void copyArea(int x1, int y1, int x2, int y2, int x, int y);
  void flipArea(int x1, int y1, int x2, int y2, kvtFlipAxes axes);
  /// By quarter turns, to the left.
  void rotateArea(int x1, int y1, int x2, int y2, double angle);
  /// The bits of `flags` say what the numbers mean: see Drawing in the .cpp file.
  void plotPoint(int flags, int x, int y, bool isBlack);
  void drawLine(int flags, int x1, int y1, int x2, int y2, bool isBlack);

 private:
  /// The member, for macros.
  template <auto draw, class... Arguments>
  void drawn(Arguments... arguments);

  bool isInside(int x, int y) const { return x >= 0 && y >= 0 && x < width() && y < height(); }
  bool isBlack(int x, int y) const { return isInside(x, y) && dots_.at(x, y); }
  void plot(int x, int y, bool isBlack);

  mutable Dots dots_;
  Pattern pattern_;
  bool isFixed_;
  int x_ = 0;
  int y_ = 0;
};

class coVGPatternCanvases : public com::Object {
 public:
  coVGPatternCanvases() : Object(type()) {}
  static const com::Class& type();

  /// A picture that cannot be changed.
  ComPtr<coVGPatternCanvas> item(int index) const;
  /// One more for an index behind the last.
  void setItem(int index, ComPtr<coVGPatternCanvas> canvas);
  ComPtr<com::Items> each() const;
  int count() const;
  int add(ComPtr<coVGPatternCanvas> canvas);
  void remove(int index);
};
