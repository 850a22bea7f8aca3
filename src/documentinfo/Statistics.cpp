#include "module/documentinfo/Statistics.h"

#include "document/Bends.h"
#include "document/Clones.h"
#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/PictureLinks.h"
#include "document/Recipe.h"
#include "document/StyledLook.h"
#include "document/TextFrames.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "fills/Outline.h"
#include "fonts/Library.h"
#include "geometry/Path.h"
#include "text/Story.h"

namespace documentinfo {

namespace {

using document::EffectKind;
using document::Node;
using document::PathType;
using document::TreeNodeType;
using document::Version;

class Walk {
 public:
  Walk(const Version& version, Progress& progress) : version_(version), progress_(progress) {
    progress.setTotal(version.nodeCount());
  }

  void see(const Node& node) {
    progress_.advance();
    if (progress_.isCancelled()) return;
    switch (node.treeNodeType) {
      case TreeNodeType::object:
        seeObject(node);
        break;
      case TreeNodeType::group: {
        const Node* const parent = version_.parent(node);
        // What lies in a container is held together by one.
        const bool isContents = parent && parent->treeNodeType == TreeNodeType::object;
        if (!isContents) add(Count::groups);
        break;
      }
      case TreeNodeType::linkGroup:
        seeLinkGroup(node);
        break;
      case TreeNodeType::symbolInstance:
        add(Count::symbolInstances);
        break;
      case TreeNodeType::layer:
        // The master page has each layer once, whatever the number of pages.
        if (node.pathType == PathType::none && node.parent == document::masterPage)
          add(Count::layers);
        break;
      default:
        break;
    }
    version_.forEachChild(node, [this](const Node& child) { see(child); });
  }

  Statistics found;

 private:
  void add(Count count, int number = 1) { found.counts[std::size_t(count)] += number; }
  void raise(Count count, int number) {
    int& most = found.counts[std::size_t(count)];
    most = std::max(most, number);
  }

  void seeObject(const Node& node) {
    add(Count::objects);
    seeKind(node);
    seePath(node);
    seeStyle(node);
    seeFill(node);
    seeOutline(node);
    if (node.children.size() > 0) add(Count::containers);
    if (!node.details) return;
    if (masterOf(node) != document::noNode) add(Count::clones);
    if (node.details->lens) {
      add(Count::lenses);
      ++found.lensKinds[node.details->lens->kind];
    }
    if (node.details->transparency) add(Count::transparencies);
    if (node.details->bends) seeBends(*node.details->bends);
    if (node.details->image) seeImage(node);
    if (node.details->layout) seeText(node);
  }

  void seeKind(const Node& node) {
    switch (node.pathType) {
      case PathType::curve:
        return add(Count::curves);
      case PathType::rectangle:
        return add(Count::rectangles);
      case PathType::ellipse:
        return add(Count::ellipses);
      case PathType::polygon:
        return add(Count::polygons);
      case PathType::embedded:
        return add(document::fileLinkOf(node) ? Count::linkedFiles : Count::embedded);
      case PathType::guideline:
        return add(Count::guidelines);
      case PathType::connector:
        return add(Count::connectors);
      case PathType::mesh:
        return add(Count::meshes);
      default:
        return;
    }
  }

  void seeLinkGroup(const Node& node) {
    add(Count::groups);
    if (masterOf(node) != document::noNode) add(Count::clones);
    switch (node.pathType) {
      case PathType::blend:
        return add(Count::blends);
      case PathType::extrude:
        return add(Count::extrusions);
      case PathType::contour:
        return add(Count::contours);
      case PathType::bevel:
        return add(Count::bevels);
      case PathType::dropShadow:
        return add(Count::shadows);
      case PathType::dimension:
        return seeDimension(node);
      default:
        return;
    }
  }

  void seeDimension(const Node& node) {
    using Kind = document::DimensionRecipe::Kind;
    const auto* const recipe = node.details && node.details->recipe
                                   ? node.details->recipe->as<document::DimensionRecipe>()
                                   : nullptr;
    const Kind kind = recipe ? recipe->kind : Kind::slanted;
    add(kind == Kind::angular  ? Count::angles
        : kind == Kind::leader ? Count::callouts
                               : Count::dimensions);
  }

  /// Texts and pictures have nodes that the user does not see.
  void seePath(const Node& node) {
    if (!node.path || isText(node) || node.pathType == PathType::bitmap ||
        node.pathType == PathType::embedded) {
      return;
    }
    int nodes = 0, subpaths = 0;
    for (const geometry::NodeType type : node.path->types) {
      nodes += type.isNode();
      subpaths += type.isStart();
    }
    add(Count::nodes, nodes);
    raise(Count::mostNodes, nodes);
    raise(Count::mostSubpaths, subpaths);
  }

  void seeStyle(const Node& node) {
    auto& styles = node.pathType == PathType::artisticText    ? found.artisticTextStyles
                   : node.pathType == PathType::paragraphText ? found.paragraphTextStyles
                                                              : found.graphicStyles;
    const WStylePtr style = styleOf(version_, node);
    ++styles[style->IsDefault() ? std::string() : style->GetName()];
  }

  void seeFill(const Node& node) {
    if (node.pathType == PathType::mesh || node.pathType == PathType::guideline) return;
    if (!node.fill || node.fill->isNone()) return add(Count::unfilled);
    for (const colour::Colour* colour : node.fill->colours()) found.ofFills.add(*colour);
    for (const fills::StyledColour& each : node.fill->styledColours) {
      found.colourStyles.insert(each.style);
    }
    switch (node.fill->kind()) {
      case fills::FillKind::fountain:
        return add(Count::gradients);
      case fills::FillKind::printerTexture:
        return add(Count::printerTextures);
      case fills::FillKind::dotPattern:
      case fills::FillKind::imagePattern:
      case fills::FillKind::drawingPattern:
        return add(Count::patterns);
      case fills::FillKind::texture:
        return add(Count::textures);
      case fills::FillKind::hatch:
        return add(Count::hatchings);
      default:
        return add(Count::uniformFills);
    }
  }

  void seeOutline(const Node& node) {
    if (node.pathType == PathType::guideline) return;
    if (!node.outline || node.outline->isNone()) return add(Count::unoutlined);
    add(Count::outlined);
    found.ofOutlines.add(node.outline->colour);
    if (node.outline->colourStyle != 0) found.colourStyles.insert(node.outline->colourStyle);
    if (node.outline->behindFill) add(Count::behindFill);
    if (node.outline->scalesWithObject) add(Count::scaledWithObject);
  }

  void seeBends(const document::Bends& bends) {
    std::set<EffectKind> kinds;
    for (const document::Bend& bend : bends.all) kinds.insert(bend.effect->kind());
    add(Count::envelopes, int(kinds.count(EffectKind::envelope)));
    add(Count::perspectives, int(kinds.count(EffectKind::perspective)));
    add(Count::distortions, int(kinds.count(EffectKind::distortion)));
  }

  void seeImage(const Node& node) {
    const raster::Image& image = *node.details->image;
    const auto link = document::pictureLinkOf(node);
    found.bitmaps.push_back({image.kind(), image.isDuotone(), image.bitsPerPixel(),
                             image.rowBytes() * std::size_t(image.height()),
                             link ? link->file : std::string()});
  }

  /// A text that runs through several frames is counted with the first.
  void seeText(const Node& node) {
    if (node.details->frame != 0) return;
    TXT_Statistics text = text::statisticsOf(*node.details->layout);
    (node.pathType == PathType::artisticText ? text.artisticTexts : text.paragraphTexts) = 1;
    found.texts.add(text);
    if (!node.details->story) return;
    for (const auto& [family, styles] : text::fontsOf(*node.details->story)) {
      found.fonts.insert(family.empty() ? fonts::Library::installed().defaultFamily() : family);
    }
  }

  const Version& version_;
  Progress& progress_;
};

}  // namespace

void Colours::add(const colour::Colour& colour) {
  const auto model = std::size_t(colour.model());
  if (model > 0 && model < models.size()) ++models[model];
  if (colour.palette() > 0 && colour.palette() < palettes.size()) ++palettes[colour.palette()];
}

Statistics collectStatistics(const Version& version, Progress& progress,
                             const std::vector<document::NodeId>& nodes) {
  Walk walk(version, progress);
  for (const document::NodeId root : nodes) {
    if (const Node* const node = version.find(root)) walk.see(*node);
  }
  const Node* const symbols = version.find(document::symbolRoot);
  walk.found.counts[std::size_t(Count::symbols)] = symbols ? int(symbols->children.size()) : 0;
  return std::move(walk.found);
}

}  // namespace documentinfo
