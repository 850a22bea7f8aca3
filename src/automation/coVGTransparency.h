// How much of what lies below a shape shines through it: evenly, or by greys of which white covers
// and black lets all through.
#pragma once

#include "fills/Lens.h"
#include "module/automation/OneByOne.h"
#include "module/automation/coVGFill.h"

class coVGShape;

enum class kvtTransparencyType : std::int32_t { none, uniform, fountain, pattern, texture };
constexpr com::Enumeration::Constant transparencyNames[] = {{"kvtNoTransparency", 0},
                                                            {"kvtUniformTransparency", 1},
                                                            {"kvtFountainTransparency", 2},
                                                            {"kvtPatternTransparency", 3},
                                                            {"kvtTextureTransparency", 4}};
constexpr com::Enumeration transparencyEnumeration{"kvtTransparencyType", transparencyNames};
constexpr const com::Enumeration* enumerationOf(kvtTransparencyType) {
  return &transparencyEnumeration;
}

enum class kvtTransparencyAppliedTo : std::int32_t { fillAndOutline, fill, outline };
constexpr com::Enumeration::Constant appliedToNames[] = {
    {"kvtApplyToFillAndOutline", 0}, {"kvtApplyToFill", 1}, {"kvtApplyToOutline", 2}};
constexpr com::Enumeration appliedToEnumeration{"kvtTransparencyAppliedTo", appliedToNames};
constexpr const com::Enumeration* enumerationOf(kvtTransparencyAppliedTo) {
  return &appliedToEnumeration;
}

class coVGTransparency : public com::Object {
 public:
  explicit coVGTransparency(ComPtr<coVGShape> shape);
  ~coVGTransparency() override;
  static const com::Class& type();
  void checkAlive() const override;
  com::Units units() const override;
  std::shared_ptr<com::Steps> steps() const override;
  void forEachPart(const std::function<void()>& call) override;

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGShape> parent() const { return shape_; }
  kvtTransparencyType kind() const;
  /// In percent.
  int uniform() const;
  void setUniform(int percent);
  /// The greys as a fill; fails when they are of another kind.
  template <class Part, kvtFillType wanted>
  ComPtr<Part> part() const;
  template <class Part, kvtFillType wanted>
  void setPart(ComPtr<Part> other);
  // Of the first and the last grey of a fountain; in patterns and textures of white and black.
  template <bool isStart>
  int end() const;
  template <bool isStart>
  void setEnd(int percent);
  /// Whether it goes on showing what lay below the shape once.
  bool isFrozen() const;
  void freeze();
  void unfreeze();
  kvtMergeMode mergeMode() const;
  void setMergeMode(kvtMergeMode mode);
  kvtTransparencyAppliedTo appliedTo() const;
  void applyTo(kvtTransparencyAppliedTo part);

  void clear();
  void applyUniform(int percent);
  ComPtr<coVGFountainFill> applyFountain(int start, int end, kvtFountainFillType type, double angle,
                                         int steps, int edgePad, int midPoint, double centreX,
                                         double centreY);
  ComPtr<coVGPatternFill> applyPattern(kvtPatternFillType type, const std::string& file, int canvas,
                                       int front, int back, bool followsShape);
  ComPtr<coVGTextureFill> applyTexture(const std::string& texture, const std::string& library,
                                       int front, int back);
  /// False when the user thinks better of it.
  bool userAssign(kvtTransparencyType type, kvtPatternFillType pattern, int window);

 private:
  class Levels;
  struct Ends {
    double start;
    double end;
  };
  struct Change {
    fills::Transparency transparency;
    bool isFrozen = false;

    friend bool operator==(const Change&, const Change&) = default;
  };

  /// Null without one.
  std::shared_ptr<const fills::Transparency> now() const;
  /// Whose it is: of what an effect has made, a control of it.
  const document::Node& wearer() const;
  fills::Transparency needed() const;
  void set(const fills::Transparency& transparency) const;
  void set(const fills::Transparency& transparency, bool isFrozen) const;
  /// The shapes; in place of frozen ones the groups that show what lay below them.
  document::Nodes carriers() const;
  /// The greys as a fill. Whoever changes them sets the ends too, if they are given.
  ComPtr<coVGFill> levels(std::optional<Ends> ends = {}) const;

  ComPtr<coVGShape> shape_;
  mutable OneByOne<Change> each_;
};
