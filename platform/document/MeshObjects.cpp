#include "document/MeshObjects.h"

#include "document/Recipe.h"
#include "geometry/Subpaths.h"

namespace document {

namespace {

/// That of the measures that it was drawn with, if it still has them.
PathType kindOfShape(const Node& object) {
  const Recipe* const recipe = object.details ? object.details->recipe.get() : nullptr;
  if (!recipe) return PathType::curve;
  return recipe->as<RectangleRecipe>()   ? PathType::rectangle
         : recipe->as<EllipseRecipe>()   ? PathType::ellipse
         : recipe->as<PolygonRecipe>()   ? PathType::polygon
         : recipe->as<LiveShapeRecipe>() ? PathType::liveShape
                                         : PathType::curve;
}

bool isShape(const Node& object) {
  switch (object.pathType) {
    case PathType::rectangle:
    case PathType::ellipse:
    case PathType::curve:
    case PathType::polygon:
    case PathType::liveShape:
    case PathType::mesh:
      return object.path != nullptr;
    default:
      return false;
  }
}

}  // namespace

const fills::Mesh* meshOf(const Node& object) {
  return object.fill ? object.fill->as<fills::Mesh>() : nullptr;
}

bool canHaveMesh(const Node& object) {
  return isShape(object) && !geometry::subpathsThatAre(true, *object.path).isEmpty();
}

fills::Mesh newMeshFor(const Node& object, int columns, int rows) {
  const auto* const plain = object.fill ? object.fill->as<fills::Uniform>() : nullptr;
  return fills::Mesh(columns, rows, plain ? plain->colour : colour::Colour::white());
}

fills::FillPtr withoutMesh(const fills::FillPtr& fill) {
  const auto* const mesh = fill ? fill->as<fills::Mesh>() : nullptr;
  return mesh ? std::make_shared<const fills::Fill>(mesh->nodes.front().colour) : fill;
}

void nameByMesh(Node& object) {
  const bool hasMesh = meshOf(object) != nullptr;
  if (hasMesh == (object.pathType == PathType::mesh) || !isShape(object)) return;
  object.pathType = hasMesh ? PathType::mesh : kindOfShape(object);
}

}  // namespace document
