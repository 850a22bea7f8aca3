// A live effect, and the list of those that a shape has or takes part in.
#pragma once

#include "module/automation/EffectChoices.h"
#include "module/automation/coVGShapeRange.h"

class IDrawComponentAutomation;
class coVGEffects;

/// What an effect is known by.
struct EffectPlace {
  kvtEffectType type{};
  /// The group that shows it, or the object that it bends, covers or carries.
  WNodeHandle node;
  /// What it is made from, the start first.
  document::Nodes controls;
};

class coVGEffect : public DocumentBound {
 public:
  coVGEffect(std::shared_ptr<BoundDrawing> drawing, EffectPlace place)
      : DocumentBound(type(), std::move(drawing)), place_(std::move(place)) {}
  static const com::Class& type();
  void checkAlive() const override;

  /// With the shapes that rule it now.
  const EffectPlace& place() const;
  /// Of a group whose objects are bent or covered each by itself: their own. Else none.
  std::vector<ComPtr<coVGEffect>> members() const;

  ComPtr<coVGPeer> application() const;
  /// The effects of what it is made from.
  ComPtr<coVGEffects> parent() const;
  kvtEffectType effectType() const { return place_.type; }
  ComPtr<coVGEffects> clones() const;
  ComPtr<coVGEffect> cloneParent() const;
  /// What can be set for one of that kind; fails for others.
  template <class Details, kvtEffectType kind>
  ComPtr<Details> details();
  void clear();
  /// All that it was made of and from.
  ComPtr<coVGShapeRange> separate();
  /// Of one that a component has made: CustomObjects.cpp.
  void setCustomProperties(const VARIANT& parameters);

 private:
  document::NodeId measuredWith() const override { return place_.node.GetStaticID(); }
  bool isGroup() const;
  bool isOfComponent() const;
  IDrawComponentAutomation& maker() const;
  ComPtr<coVGShape> customShown() const;
  ComPtr<coVGShapeRange> separateCustom();
  /// By which it can be removed.
  WNodeHandle ruledBy() const;
  /// Its body and its bevel can take each other's place.
  void followExtrusion() const;

  mutable EffectPlace place_;
};

class coVGEffects : public DocumentBound {
 public:
  enum class Which {
    own,           ///< that a shape has or takes part in
    ofClones,      ///< of the clones of a group
    alongIt,       ///< blends and texts that run along a shape
    withItsPoint,  ///< extrusions that share their vanishing point with that of a shape
  };
  /// Of one kind alone, if it is told.
  coVGEffects(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node,
              std::optional<kvtEffectType> only = {}, Which which = Which::own)
      : DocumentBound(type(), std::move(drawing)), node_(node), only_(only), which_(which) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGShape> parent() const;
  /// Counted from 1; 0 and numbers below it count from the end.
  ComPtr<coVGEffect> item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const { return int(list().size()); }
  template <kvtEffectType type>
  ComPtr<coVGEffects> allOf() const {
    return makeCom<coVGEffects>(drawing(), node_, type);
  }
  /// Null when there is none.
  template <kvtEffectType type>
  ComPtr<coVGEffect> oneOf() const {
    const auto all = allOf<type>();
    return all->count() > 0 ? all->item(1) : nullptr;
  }
  /// Also of a shape along which nothing runs yet.
  ComPtr<coVGEffect> controlPath() const;

 private:
  std::vector<EffectPlace> list() const;

  WNodeHandle node_;
  std::optional<kvtEffectType> only_;
  Which which_;
};

/// A shape as the path of others.
class coVGEffectControlPath : public com::Object {
 public:
  explicit coVGEffectControlPath(ComPtr<coVGEffect> effect)
      : Object(type()), effect_(std::move(effect)) {}
  static const com::Class& type();
  void checkAlive() const override { effect_->checkAlive(); }

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGEffect> parent() const { return effect_; }
  /// Those that run along it.
  ComPtr<coVGEffects> effects() const;

 private:
  ComPtr<coVGEffect> effect_;
};

/// Those that an object has, is made by or takes part in; in the order of the list.
std::vector<EffectPlace> effectsOf(const WVGDoc& document, const document::Node& object);
/// Of the group that shows an effect; none for other nodes.
std::optional<EffectPlace> effectShownBy(const WVGDoc& document, const document::Node& group);
/// The first of a kind that an object has or shows; what is done to a group that shows one changes
/// that.
std::optional<EffectPlace> findEffect(const WVGDoc& document, WNodeHandle object,
                                      kvtEffectType type);
