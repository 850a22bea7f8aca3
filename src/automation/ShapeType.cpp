#include "module/automation/ShapeType.h"

#include "module/automation/CustomObjects.h"

kvtShapeType shapeTypeOf(const document::Node& node) {
  using document::PathType;
  using document::TreeNodeType;
  using enum kvtShapeType;
  if (node.id == document::selector) return selection;
  if (ofComponents::is(ofComponents::Kind::shape, node)) return kvtShapeType::custom;
  if (ofComponents::is(ofComponents::Kind::effect, node)) return customEffect;
  switch (node.treeNodeType) {
    case TreeNodeType::group:
      return group;
    case TreeNodeType::symbolInstance:
      return symbol;
    case TreeNodeType::object:
    case TreeNodeType::linkGroup:
      break;
    default:
      return none;
  }
  switch (node.pathType) {
    case PathType::rectangle:
      return rectangle;
    case PathType::ellipse:
      return ellipse;
    case PathType::curve:
      return curve;
    case PathType::polygon:
      return polygon;
    case PathType::bitmap:
      return bitmap;
    case PathType::artisticText:
    case PathType::paragraphText:
      return text;
    case PathType::guideline:
      return guideline;
    case PathType::blend:
      return blend;
    case PathType::extrude:
      return extrude;
    case PathType::embedded:
      return embedded;
    case PathType::contour:
      return contour;
    case PathType::dimension:
      return dimension;
    case PathType::bevel:
      return bevel;
    case PathType::dropShadow:
      return dropShadow;
    case PathType::object3D:
      return object3D;
    case PathType::artisticMedia:
      return artisticMedia;
    case PathType::connector:
      return connector;
    case PathType::mesh:
      return mesh;
    case PathType::componentObject:
      return custom;
    case PathType::componentEffect:
      return customEffect;
    case PathType::formObject:
      return formObject;
    case PathType::activeObject:
      return activeObject;
    case PathType::liveShape:
      return liveShape;
    default:
      return none;
  }
}
