// A page of a drawing, or the master page.
#pragma once

#include "document/operations/Pages.h"
#include "module/automation/coVGLayer.h"

class coVGLayers;
class coVGPages;
class coVGPeer;

/// How a page lies, and what is behind its drawing.
enum class kvtPageOrientation : std::int32_t { portrait, landscape };
constexpr com::Enumeration::Constant orientationNames[] = {{"kvtPortrait", 0}, {"kvtLandscape", 1}};
constexpr com::Enumeration orientationEnumeration{"kvtPageOrientation", orientationNames};
constexpr const com::Enumeration* enumerationOf(kvtPageOrientation) {
  return &orientationEnumeration;
}
enum class kvtPageBackground : std::int32_t { none, solid, bitmap };
constexpr com::Enumeration::Constant backgroundNames[] = {
    {"kvtPageBackgroundNone", 0}, {"kvtPageBackgroundSolid", 1}, {"kvtPageBackgroundBitmap", 2}};
constexpr com::Enumeration backgroundEnumeration{"kvtPageBackground", backgroundNames};
constexpr const com::Enumeration* enumerationOf(kvtPageBackground) {
  return &backgroundEnumeration;
}

enum class kvtGuidelineType : std::int32_t { all = -1, horizontal, vertical, slanted };
constexpr com::Enumeration::Constant guidelineNames[] = {{"kvtAllGuidelines", -1},
                                                         {"kvtHorizontalGuideline", 0},
                                                         {"kvtVerticalGuideline", 1},
                                                         {"kvtSlantedGuideline", 2}};
constexpr com::Enumeration guidelineEnumeration{"kvtGuidelineType", guidelineNames};
constexpr const com::Enumeration* enumerationOf(kvtGuidelineType) {
  return &guidelineEnumeration;
}

class coVGPage : public ShapeHolder {
 public:
  coVGPage(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : ShapeHolder(type(), std::move(drawing), node) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGPages> parent() const;
  ComPtr<coVGProperties> properties() const;
  std::string name() const;
  void setName(const std::string& name);
  /// Counted from 1; the master page is 0.
  int index() const;
  ComPtr<coVGLayers> layers();
  /// Of another page, its layer in the same place.
  ComPtr<coVGLayer> activeLayer() const;
  template <document::PathType kind>
  ComPtr<coVGLayer> layerOf() const {
    return helpLayer(kind);
  }
  ComPtr<coVGLayer> createLayer(const std::string& name);

  com::Width width() const;
  com::Height height() const;
  void setWidth(com::Width width);
  void setHeight(com::Height height);
  void getSize(com::Width& width, com::Height& height) const;
  void setSize(com::Width width, com::Height height);
  std::string paper() const;
  void setPaper(const std::string& name, bool isLandscape);
  kvtPageOrientation orientation() const;
  void setOrientation(kvtPageOrientation orientation);
  int resolution() const;
  void setResolution(int dots);
  com::Width bleed() const;
  void setBleed(com::Width bleed);
  /// Where the middle of the paper lies for macros.
  com::X originX() const { return 0; }
  com::Y originY() const { return 0; }
  void getOrigin(com::X& x, com::Y& y) const { x = 0, y = 0; }

  kvtPageBackground background() const;
  void setBackground(kvtPageBackground background);
  ComPtr<coVGColor> color();
  void setColor(ComPtr<coVGColor> color);
  bool printsBackground() const;
  void printBackground(bool on);

  void activate();
  void remove();
  void moveTo(int index);
  ComPtr<coVGPage> previous() const;
  ComPtr<coVGPage> next() const;

  // What it finds, and selects: PageSearch.cpp. The first one is answered; null when there is none.

  ComPtr<coVGShape> findText(const std::string& words, bool matchesCase);
  void replaceText(const std::string& words, const std::string& replacement, bool matchesCase,
                   bool onlySelected);
  /// Below 0 it is as near as a click.
  ComPtr<coVGShape> selectAtPoint(com::X x, com::Y y, bool selectsUnfilled, com::Width reach);
  ComPtr<coVGShape> selectInRectangle(com::X x1, com::Y y1, com::X x2, com::Y y2, bool touching);
  ComPtr<coVGShapeRange> guides(kvtGuidelineType type) const;
  void unlockAll();

 private:
  static std::vector<com::Row> searchRows();
  std::vector<WNodeHandle> textsWith(const std::string& words, bool matchesCase) const;
  ComPtr<coVGShape> selectIn(const Rect& area, bool touching);
  bool isMaster() const;
  const document::PageData& page() const;
  /// Of the master page: what is set up for all pages.
  IDrawPageSetupData setup() const;
  void apply(const IDrawPageSetupData& setup);
  /// 0 for a size of its own, -1 for whatever paper has it.
  void resize(std::int32_t width, std::int32_t height, std::int32_t paper = -1);
  void setBackground(document::PageBackground background);
  ComPtr<coVGLayer> helpLayer(document::PathType kind) const;
};
