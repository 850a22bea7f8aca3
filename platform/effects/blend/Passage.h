// What is seen between two key frames: the object with all that lies in it and its effects, as far
// as it has come from one to the other.
#pragma once

#include "effects/base/Likeness.h"
#include "effects/blend/Course.h"
#include "effects/blend/Motion.h"
#include "effects/blend/Pairs.h"
#include "geometry/Blending.h"

namespace effects {

/// A copy in the same place, with its effects, next to it among all that lies on each other.
document::NodeId copyBeside(document::Draft& draft, document::NodeId original);

class Passage {
 public:
  /// `making` outlives it.
  Passage(const document::Making& making, const Blend& record);

  /// False for a blend that is seen as a whole, and where one key frame holds quite other things
  /// than the other: they are blended shape by shape.
  bool exists() const { return way_ && isAlike_; }
  /// Of all steps, the hindmost first. None while a step of another passage is made, where nobody
  /// sees them.
  std::vector<document::Node> parts();
  /// Nothing for a frame that shows no step.
  const Step* stepAt(int frame) const;
  /// Makes what is seen in a step of an object that looks like the first key frame.
  void apply(document::Draft& draft, document::NodeId object, const Step& step) const;

 private:
  /// Something of the first key frame, and the same of the other one.
  struct Member {
    const document::Node* from;
    const document::Node* to;
    /// Behind the last member that lies in it.
    std::size_t end = 0;
    /// Moves it, with all that lies in it or alone.
    std::optional<Motion> whole = {};
    std::optional<Motion> alone = {};
    /// Where its outline becomes another one.
    std::optional<geometry::Blend> outline = {};
    /// Effects on it alone that become larger or smaller, or lead elsewhere.
    std::vector<std::pair<document::EffectPtr, document::EffectPtr>> effects = {};
    bool changesLook = false;
  };

  /// Answers the way that all of it makes; nothing where its parts go different ways.
  std::optional<Matrix> add(const document::Node& from, const document::Node& to);
  /// The same members of a copy. Effects are none: they follow what they are made from.
  std::vector<document::NodeId> membersIn(const document::Version& version,
                                          document::NodeId object) const;
  /// Whether a step looks like the first key frame in another place, with all effects.
  bool carries(const Step& step) const;
  std::vector<document::Node> picture(const Step& step);
  void addAll(const document::Version& version, document::NodeId object,
              std::vector<document::Node>& parts);
  void setLook(document::Draft& draft, document::NodeId id, const Member& member,
               const Step& step) const;
  /// False for what is no dimension.
  bool measuresAnew(document::Draft& draft, document::NodeId id, const Member& member,
                    const Step& step) const;
  double frameOf(const Step& step) const;

  const document::Making& making_;
  const Blend& record_;
  std::vector<Member> members_;
  std::optional<FrameWay> way_;
  std::vector<Step> steps_;
  bool isAlike_ = true;
  bool changesLook_ = false;
  /// That have to be made for each step.
  bool hasEffects_ = false;
  bool canShift_ = true;
  bool canTurn_ = true;
  Likeness likeness_;
  std::vector<document::Node> first_;
};

}  // namespace effects
