#include "module/automation/CustomObjects.h"

#include "document/Step.h"
#include "module/automation/Components.h"
#include "module/automation/coVGEffect.h"
#include "module/automation/coVGLayer.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

namespace ofComponents {

IDrawComponentAutomation* findMaker(Kind kind, const document::Node& node) {
  const std::string* const name = nameOfMaker(kind, node);
  const unsigned offer = kind == Kind::shape ? IDrawComponentAutomation::customShapes
                                             : IDrawComponentAutomation::customEffects;
  return name ? componentCalled(*name, offer) : nullptr;
}

IDrawComponentAutomation& makerOf(Kind kind, const document::Node& node) {
  if (!is(kind, node)) com::fail(E_NOINTERFACE, texts::automationWrongKind);
  IDrawComponentAutomation* const found = findMaker(kind, node);
  if (!found) com::fail(E_INVALIDARG, texts::automationNoComponent, {*nameOfMaker(kind, node)});
  return *found;
}

Found find(unsigned offer, Find ask, const std::string& name) {
  for (IDrawComponentAutomation* const each : componentsOffering(offer)) {
    if (const int number = (each->*ask)(name); number >= 0) return {*each, number};
  }
  com::fail(E_INVALIDARG, texts::automationNoComponent, {name});
}

ComPtr<coVGShape> taken(Kind kind, const IDrawComponentAutomation& maker,
                        const ComPtr<IDispatch>& made) {
  ComPtr<coVGShape> shape(dynamic_cast<coVGShape*>(made.get()));
  if (!shape || shape->isSelection()) throw com::Error(E_FAIL);
  shape->checkAlive();
  need(keepMaker(shape->node(), kind, maker.GetName()));
  return shape;
}

}  // namespace ofComponents

using ofComponents::Kind;
using Maker = IDrawComponentAutomation;

ComPtr<coVGShape> coVGLayer::customShape(const std::string& name, const VARIANT& parameters) {
  const auto [maker, number] = ofComponents::find(Maker::customShapes, &Maker::FindShape, name);
  return ofComponents::taken(Kind::shape, maker, maker.CreateShape(number, *this, parameters));
}

void coVGShape::setCustomProperties(const VARIANT& parameters) {
  needSingle();
  ofComponents::makerOf(Kind::shape, data()).SetShapeProperties(*this, parameters);
}

ComPtr<coVGEffect> coVGShape::createCustomEffect(const std::string& name,
                                                 const VARIANT& parameters) {
  needSingle();
  const auto [maker, number] = ofComponents::find(Maker::customEffects, &Maker::FindEffect, name);
  const ComPtr<coVGShape> shown =
      ofComponents::taken(Kind::effect, maker, maker.CreateEffect(number, *this, parameters));
  return makeCom<coVGEffect>(shown->drawing(),
                             EffectPlace{kvtEffectType::custom, shown->node(), {shown->node()}});
}

ComPtr<coVGEffect> coVGShape::createCustomDistortion(const std::string& name,
                                                     const VARIANT& parameters) {
  needSingle();
  const auto [maker, number] =
      ofComponents::find(Maker::customDistortions, &Maker::FindDistortion, name);
  maker.CreateDistortion(number, *this, parameters);
  return effectMade(kvtEffectType::distortion);
}

// ---- An effect

ComPtr<coVGShape> coVGEffect::customShown() const {
  return boundTo<coVGShape>(drawing(), place_.node);
}
bool coVGEffect::isOfComponent() const {
  const document::Node* const node = document().version().find(place_.node.GetStaticID());
  return place_.type == kvtEffectType::custom && node && ofComponents::is(Kind::effect, *node);
}
IDrawComponentAutomation& coVGEffect::maker() const {
  if (place_.type != kvtEffectType::custom) com::fail(E_NOINTERFACE, texts::automationWrongKind);
  return ofComponents::makerOf(Kind::effect, *document().version().find(place_.node.GetStaticID()));
}
void coVGEffect::setCustomProperties(const VARIANT& parameters) {
  maker().SetEffectProperties(*customShown(), parameters);
}
ComPtr<coVGShapeRange> coVGEffect::separateCustom() {
  auto parts = makeCom<coVGShapeRange>(drawing());
  const auto made = maker().SeparateEffect(*customShown());
  for (const ComPtr<IDispatch>& each : made) {
    if (const ComPtr<coVGShape> shape(dynamic_cast<coVGShape*>(each.get())); shape)
      parts->add(shape);
  }
  if (made.empty())
    parts->addRange(makeCom<coVGShapeRange>(drawing(), document().selection().ids()));
  return parts;
}
