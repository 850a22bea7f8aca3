// Drags the selected objects along the timeline, or one end of their time. The drawing shows at
// once what comes of it; all of it is one step when the user lets go.
#pragma once

#include "document/Trial.h"
#include "document/UnderWay.h"
#include "module/docview/WVGDoc.h"

namespace animation {

class TimelineDrag {
 public:
  /// `stretches`: what lies in groups fills the new time as it did the old one.
  TimelineDrag(WVGDoc& document, int frame, bool stretches);
  /// Taken back unless it was finished. Whoever changes the drawing meanwhile ends it.
  ~TimelineDrag();
  TimelineDrag(const TimelineDrag&) = delete;
  TimelineDrag& operator=(const TimelineDrag&) = delete;

  /// Nothing that is selected can be dragged from there.
  bool isEmpty() const { return grip_ == Grip::none; }
  void moveTo(int frame);
  void finish();

 private:
  /// What the user holds: all of the time, one end, whichever end he pulls at, one key frame, or
  /// the end of the time that the last one stays.
  enum class Grip { none, whole, start, end, eitherEnd, keyFrame, stay };

  WVGDoc* document() const { return dynamic_cast<WVGDoc*>(root_.GetDocument()); }
  Result apply(WVGDoc& document, int frame) const;
  Result moveEnds(WVGDoc& document, int start, int end) const;
  void takeBack(bool isOver);
  void show(WVGDoc& drawing, int frame);

  WNodeHandle root_;
  document::Nodes objects_;
  Grip grip_ = Grip::none;
  bool stretches_ = false;
  bool staysToEnd_ = false;
  int from_ = 1;
  int now_ = 1;
  document::FrameSpan frames_;
  /// How far a key frame can go, how far all can be shifted, or where the contents of groups begin
  /// and end.
  document::FrameSpan room_{1, document::mostFrames - 1};
  std::optional<document::Trial> shown_;
  std::optional<document::UnderWay> underWay_;
};

}  // namespace animation
