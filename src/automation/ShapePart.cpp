#include "module/automation/ShapePart.h"

#include "module/automation/coVGPeer.h"
#include "module/automation/coVGShape.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

void ShapePart::checkAlive() const {
  DocumentBound::checkAlive();
  if (!node_) failAsGone();
  if (!isThere()) com::fail(E_NOINTERFACE, texts::automationWrongKind);
}
ComPtr<coVGPeer> ShapePart::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGShape> ShapePart::shape() const {
  return shapeOf(node_);
}
const document::Node& ShapePart::data() const {
  return *document().version().find(node_.GetStaticID());
}
document::Subject ShapePart::subject() const {
  return {document(), {node_}};
}

ComPtr<coVGShape> ShapePart::shapeOf(WNodeHandle node) const {
  return boundTo<coVGShape>(drawing(), node);
}
ComPtr<coVGShape> ShapePart::shapeOf(document::NodeId id) const {
  return shapeOf(document().handle(id));
}
