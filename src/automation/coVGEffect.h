// A live effect, and the list of those that a shape has or takes part in.
#pragma once

#include "module/automation/EffectChoices.h"
#include "module/automation/coVGShapeRange.h"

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

  const EffectPlace& place() const { return place_; }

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

 private:
  bool isGroup() const;

  EffectPlace place_;
};

class coVGEffects : public DocumentBound {
 public:
  /// Of one kind alone, if it is told; of the clones of a group in place of its own.
  coVGEffects(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node,
              std::optional<kvtEffectType> only = {}, bool ofClones = false)
      : DocumentBound(type(), std::move(drawing)),
        node_(node),
        only_(only),
        areOfClones_(ofClones) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGShape> parent() const;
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

 private:
  std::vector<EffectPlace> list() const;

  WNodeHandle node_;
  std::optional<kvtEffectType> only_;
  bool areOfClones_;
};

/// Those that an object has, is made by or takes part in; in the order of the list.
std::vector<EffectPlace> effectsOf(const WVGDoc& document, const document::Node& object);
/// Of the group that shows an effect; none for other nodes.
std::optional<EffectPlace> effectShownBy(const WVGDoc& document, const document::Node& group);
