#include "module/automation/coVGShape.h"

#include "document/Node.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "module/automation/ObjectData.h"
#include "module/automation/coVGProperties.h"
#include "module/docview/WVGDoc.h"

ComPtr<coVGProperties> coVGShape::properties() const {
  return makeCom<coVGProperties>(drawing(), node());
}
std::string coVGShape::name() const {
  return node().GetName();
}
void coVGShape::setName(const std::string& name) {
  need(LogLayerRename(document(), node(), name));
}
com::Width coVGShape::width() const {
  return std::int32_t(node().GetObjectBBox().width());
}
com::Height coVGShape::height() const {
  return std::int32_t(node().GetObjectBBox().height());
}
ComPtr<coVGFill> coVGShape::fill() {
  return makeCom<coVGFill>(ComPtr<coVGShape>(this));
}
ComPtr<coVGDataItems> coVGShape::objectData() {
  return makeCom<coVGDataItems>(ComPtr<coVGShape>(this));
}
void coVGShape::remove() {
  need(LogObjectDelete({document(), subject()}));
}

const com::Class& coVGShape::type() {
  using S = coVGShape;
  static const com::Class type("Shape", {
                                            com::property("Name", &S::name, &S::setName),
                                            com::property("Properties", &S::properties),
                                            com::property("ObjectData", &S::objectData),
                                            com::property("SizeWidth", &S::width),
                                            com::property("SizeHeight", &S::height),
                                            com::property("Fill", &S::fill),
                                            com::method("Delete", &S::remove),
                                        });
  return type;
}
