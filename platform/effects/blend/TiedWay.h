// Dimensions, callouts and connectors between two of their key frames: their ends stay on the parts
// to which they are tied, however each of these flies.
#pragma once

#include "document/Effect.h"
#include "effects/blend/Blend.h"
#include "effects/blend/Motion.h"

namespace effects {

class TiedWay {
 public:
  /// `from` and `to` are the same line in two key frames.
  TiedWay(const document::Version& version, const document::Node& from, const document::Node& to);

  /// Whether any of its parts sets out or arrives at another time than the line.
  bool hasOtherTimes(document::FrameSpan frames) const;
  /// Where a place on the line has come in a frame; `part` of the way lies behind what goes along
  /// with none of the parts.
  RealPoint placeIn(double frame, double part, document::LinkRole role, RealPoint was,
                    RealPoint will) const;

 private:
  /// From one key frame of a part to its next.
  struct Leg {
    document::FrameSpan frames;
    Blend record;
    Motion motion;
  };
  struct Part {
    document::LinkRole role;
    std::vector<Leg> legs = {};
    RealPoint placeIn(double frame, RealPoint place) const;
  };
  std::vector<Part> parts_;
};

}  // namespace effects
