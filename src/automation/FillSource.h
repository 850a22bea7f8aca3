// The fill that a macro works with: that of objects, or one that only the macro has. The objects
// for it and for its parts read it anew at each call, and hand their changes back.
#pragma once

#include <functional>

#include "fills/Placement.h"
#include "fills/StyledColours.h"
#include "module/automation/LookOfLetters.h"
#include "module/automation/coVGColor.h"

class ShapeMembers;

/// What a fill of the object lies in.
fills::Frame frameOfFill(const document::Node& object);
/// How an object is turned and mirrored. The same fountain runs in the same direction on all that
/// answer the same.
std::pair<Angle, Angle> turnOf(const Matrix& toPage);

class FillSource {
 public:
  virtual ~FillSource() = default;
  /// With it the fill goes; it tells what lengths are measured in.
  virtual const DocumentBound& owner() const = 0;
  /// The angle of a fountain is told in `frame()`.
  virtual fills::FillPtr fill() const = 0;
  virtual void set(fills::Fill fill) const = 0;
  /// What is filled.
  virtual fills::Frame frame() const = 0;
  /// Whether the fill can be of that kind.
  virtual bool canBe(fills::FillKind) const { return true; }
  /// Of several objects each has its own here: see IDispatch.
  virtual void forEachPart(const std::function<void()>& call) const { call(); }

  /// As others get it: a fountain with its angle on the page.
  fills::Fill handedOut() const;
  void take(const fills::Fill& handedOut) const;
};
using FillSourcePtr = std::shared_ptr<const FillSource>;

/// Of several objects it is the fill of the first one. What is set is the same for all, unless it
/// is set for each.
FillSourcePtr fillOf(ComPtr<ShapeMembers> shapes);
FillSourcePtr fillOf(LookOfLetters<fills::Fill> letters);
FillSourcePtr freeFill(WVGDoc& document, fills::Fill fill = {});

class FillPart : public com::Object {
 public:
  void checkAlive() const override { source_->owner().checkAlive(); }
  com::Units units() const override { return source_->owner().units(); }
  std::shared_ptr<com::Steps> steps() const override { return source_->owner().steps(); }
  void forEachPart(const std::function<void()>& call) override { source_->forEachPart(call); }
  const FillSourcePtr& source() const { return source_; }

 protected:
  FillPart(const com::Class& type, FillSourcePtr source)
      : Object(type), source_(std::move(source)) {}

  fills::Fill fill() const { return *source_->fill(); }
  /// Fails when the fill has become one of another kind.
  template <class Content>
  Content as() const {
    const fills::FillPtr now = source_->fill();
    const Content* const content = now->as<Content>();
    if (!content) failAsOther();
    return *content;
  }
  template <class Content>
  void set(Content content) const {
    fills::Fill changed = fill();
    if (!changed.as<Content>()) failAsOther();
    changed.content = std::move(content);
    keepStyles(changed, fill());
    source_->set(std::move(changed));
  }

  using ReadColour = std::function<colour::Colour(const fills::Fill&)>;
  using WriteColour = std::function<void(fills::Fill&, const colour::Colour&)>;
  ComPtr<coVGColor> colour(ReadColour read, WriteColour write) const;

  [[noreturn]] static void failAsOther();

 private:
  FillSourcePtr source_;
};

/// Refuses none, and one that is no colour.
colour::Colour needColour(const ComPtr<coVGColor>& colour);
