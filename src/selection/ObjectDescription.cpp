#include "module/selection/ObjectDescription.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/ColourText.h"
#include "colour/WClrPaletteMgr.h"
#include "geometry/Path.h"
#include "module/docview/WVGDoc.h"

using document::Node;
using document::Version;
using Kind = WSelectionInfo::Kind;

namespace {

std::size_t objectsIn(const Version& version, const Node& group) {
  std::size_t objects = 0;
  version.forEachChild(group, [&](const Node& member) {
    objects +=
        member.treeNodeType == document::TreeNodeType::group ? objectsIn(version, member) : 1;
  });
  return objects;
}

int textOf(Kind kind) {
  switch (kind) {
    case Kind::group:
      return 28906;
    case Kind::curve:
      return 28909;
    case Kind::rectangle:
      return 28907;
    case Kind::ellipse:
      return 28908;
    case Kind::polygon:
      return 29000;
    case Kind::text:
      return 29055;
    case Kind::bitmap:
      return 28911;
    case Kind::guideline:
      return 29091;
    case Kind::dimension:
      return 29053;
    case Kind::callout:
      return 29046;
    case Kind::connector:
      return 29072;
    case Kind::blend:
      return 28994;
    case Kind::contour:
      return 29035;
    case Kind::extrusion:
      return 28995;
    default:
      return 31487;
  }
}

std::string withCapital(std::string text) {
  if (!text.empty() && text.front() >= 'a' && text.front() <= 'z') text.front() -= 'a' - 'A';
  return text;
}

std::string subjectOf(const WVGDoc& document) {
  const WSelectionInfo::Facts& facts = document.GetSelectionInfo().facts();
  const Node* single = document.GetSelectionInfo().single();
  if (!single) return filled(loadString(28917), {std::to_string(facts.count)});
  const std::string kind = kindText(document.version(), *single);
  if (single->name().empty()) return withCapital(kind);
  return filled(loadString("status.named"), {single->name(), kind});
}

std::string withPlace(const WVGDoc& document, const std::string& subject) {
  const WSelectionInfo::Facts& facts = document.GetSelectionInfo().facts();
  const document::NodeId* layer = facts.layer.common();
  if (!layer) return filled(loadString(28977), {subject});
  const Version& version = document.version();
  const Node* node = version.find(*layer);
  if (!node) return subject;
  const Node* single = document.GetSelectionInfo().single();
  const bool isMember = single && single->parent != *layer;
  return filled(loadString(isMember ? 29029 : 28895), {subject, node->name()});
}

std::string boundsText(const WVGDoc& document, const Rect& box) {
  const WPrefsDoc& preferences = document.version().preferences();
  const double scale = preferences.GetWorldScale();
  const units::Format plain{.withName = false};
  const auto across = [&](double length) {
    return units::format(length * scale, preferences.GetXRulerUnits(), plain);
  };
  const auto up = [&](double length) {
    return units::format(length * scale, preferences.GetYRulerUnits(), plain);
  };
  const RealPoint centre = box.centre();
  const std::string unit = units::name(preferences.GetXRulerUnits());
  return filled(loadString(28950), {across(double(box.width())), up(double(box.height())),
                                    across(centre.x - preferences.GetDrawingOriginX()), ",",
                                    up(centre.y - preferences.GetDrawingOriginY()), unit});
}

}  // namespace

std::string kindText(const Version& version, const Node& node) {
  const Kind kind = WSelectionInfo::kindOf(node);
  const std::string text = loadString(textOf(kind));
  return kind == Kind::group ? filled(text, {std::to_string(objectsIn(version, node))}) : text;
}

ObjectDescription describeSelection(const WVGDoc& document) {
  const WSelectionInfo::Facts& facts = document.GetSelectionInfo().facts();
  if (facts.count == 0) return {};
  ObjectDescription description{withPlace(document, subjectOf(document)),
                                boundsText(document, facts.box)};
  if (facts.isLocked) description.line = loadString(29107) + ' ' + description.line;
  const Node* single = document.GetSelectionInfo().single();
  if (facts.kind == Kind::curve && single && single->path) {
    description.details = filled(
        loadString(28947),
        {std::to_string(std::ranges::count_if(single->path->types, &geometry::NodeType::isNode))});
  }
  return description;
}

std::string GetColorStatusText(const colour::Colour& colour) {
  std::string name = WClrPaletteMgr::Instance().GetColorName(colour);
  if (name.empty()) name = colour::toText(colour);
  if (colour.tint() == 100) return name;
  return filled(loadString(29038), {name, std::to_string(colour.tint())});
}

std::string describeFill(const fills::Fill& fill) {
  switch (fill.kind()) {
    case fills::FillKind::none:
      return loadString("status.no-fill");
    case fills::FillKind::uniform:
      return GetColorStatusText(fill.as<fills::Uniform>()->colour);
    case fills::FillKind::fountain:
      return loadString(28915);
    case fills::FillKind::dotPattern:
      return loadString(29088);
    case fills::FillKind::imagePattern:
      return loadString(29085);
    case fills::FillKind::drawingPattern:
      return loadString(29086);
    case fills::FillKind::texture:
    case fills::FillKind::printerTexture:
      return loadString(29087);
    case fills::FillKind::hatch:
      return loadString(32080);
  }
  return {};
}

std::string describeOutline(const fills::Outline& outline, const WPrefsDoc& preferences) {
  if (outline.isNone()) return loadString("status.no-outline");
  const std::string colour = GetColorStatusText(outline.colour);
  if (outline.width == fills::Outline::hairline) return filled(loadString(30436), {colour});
  return filled(loadString(30435),
                {colour, units::format(outline.width, preferences.GetOutlineThicknessUnits())});
}
