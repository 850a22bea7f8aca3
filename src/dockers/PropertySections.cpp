/*
 * Registers the sections of the property panel, each with a number, a caption, a test of the
 * selection, and either rows or a function that makes a whole page. registerPropertySections() is
 * the way in and calls the two helpers for style and shape. The tests read a WSelectionInfo and
 * change nothing. They do not exclude each other: a single unlocked rectangle suits outline, fill,
 * geometry and its own section at once.
 */
#include "module/dockers/PropertySections.h"

#include "document/Node.h"
#include "module/dockers/CurveEnds.h"
#include "module/dockers/OutlineForms.h"
#include "module/dockers/WDetailsPropPage.h"
#include "module/dockers/WMetaPropPage.h"
#include "module/frame/PropertyPages.h"
#include "module/selection/StatusBar.h"
#include "module/selection/WSelectionInfo.h"
#include "names/commands.h"
#include "names/texts/dockers.h"
#include "names/texts/panels.h"
#include "names/texts/status.h"
#include "raster/Image.h"

using document::PathType;
using selection::Trait;

namespace {

/// With nothing selected they are for what is drawn next.
bool hasOutline(const WSelectionInfo& info) {
  // Comes before the look at a single object, so locked objects and symbols are turned down
  // however many are selected.
  if (info.AreAllLocked() || info.IsSymbolSelection()) return false;
  const document::Node* const only = info.single();
  // There is no single object when nothing or more than one is selected. The section then shows,
  // and the types of the objects are not looked at.
  if (!only) return true;
  // A bitmap counts as a picture unless it is black and white, so only that kind keeps the
  // outline. The type is tested first because the image is read from the details of a bitmap.
  const bool isPicture = only->pathType == PathType::bitmap &&
                         only->details->image->kind() != raster::Kind::blackWhite;
  return !isPicture && only->pathType != PathType::embedded &&
         only->pathType != PathType::formObject && only->pathType != PathType::activeObject;
}

bool hasFill(const WSelectionInfo& info) {
  // These may have an outline but get no fill section. It holds for a single object only: one
  // connector hides the fill, while several selected together do not.
  constexpr PathType lines[] = {PathType::guideline, PathType::mesh, PathType::connector};
  const document::Node* const only = info.single();
  return hasOutline(info) && !(only && std::ranges::count(lines, only->pathType) > 0);
}

template <PathType type>
bool areAll(const WSelectionInfo& info) {
  // Nothing selected must not pass as all of one type, so that is asked first.
  return info.HasSelection() && info.facts().areAll(type);
}

template <WSelectionInfo::Kind kind>
bool areAllOfKind(const WSelectionInfo& info) {
  const WSelectionInfo::Facts& facts = info.facts();
  // Either of the two facts is enough to show the section.
  return info.HasSelection() && (facts.kind == kind || facts.kindOfAll == kind);
}

void registerStyleSections() {
  // A row names a command, with a label of its own if need be, or brings a function that makes its
  // fields, as corners and ends do.
  registerPropertyPage({.number = propertiesOf::outline,
                        .caption = texts::outlineTitle,
                        .suits = &hasOutline,
                        .rows = {{cmd::outlineWidth, texts::propertiesWidth},
                                 {cmd::outlineColour, texts::colourTitle},
                                 {cmd::lineStyle},
                                 {.label = texts::propertiesCorners, .fields = &cornersOfOutline},
                                 {.label = texts::propertiesEnds, .fields = &endsOfOutline},
                                 {cmd::startOfLine, texts::beginOfLine},
                                 {cmd::endOfLine, texts::finishOfLine}}});
  registerPropertyPage({.number = propertiesOf::fill,
                        .caption = texts::fillTitle,
                        .suits = &hasFill,
                        .rows = {{cmd::fillColour, texts::colourTitle}, {cmd::kindOfFill}}});
}

void registerShapeSections() {
  using enum WSelectionInfo::Kind;
  // Counts up with each section below, so the order of the calls decides the numbers: the
  // rectangle gets propertiesOf::shape itself, the ellipse 1 more, and the container, the last, 10
  // more. A section put in between shifts all that follow, and the numbers up to 10 more must not
  // be used by other sections.
  int shape = propertiesOf::shape;
  registerPropertyPage({.number = shape++,
                        .caption = texts::barRectangle,
                        .suits = &areAll<PathType::rectangle>,
                        .rows = {{cmd::cornerRadius}}});
  registerPropertyPage(
      {.number = shape++,
       .caption = texts::barEllipse,
       .suits = &areAll<PathType::ellipse>,
       .rows = {{cmd::diameter}, {cmd::ellipsePieOrArc}, {cmd::startAndEndAngle}}});
  registerPropertyPage({.number = shape++,
                        .caption = texts::barPolygon,
                        .suits = &areAll<PathType::polygon>,
                        .rows = {{cmd::polygonOrStar}, {cmd::numberOfPoints}, {cmd::sharpness}}});
  registerPropertyPage({.number = shape++,
                        .caption = texts::barCurve,
                        .suits =
                            [](const WSelectionInfo& info) {
                              // The test for the type is not enough here: curves that are part of
                              // a rollover selection do not show this section.
                              return areAll<PathType::curve>(info) && !info.IsRolloverSelected();
                            },
                        .rows = {{.label = texts::beginOfCurve, .fields = &firstNodeOfCurves},
                                 {.label = texts::endOfCurve, .fields = &lastNodeOfCurves},
                                 {.label = texts::nodesOfCurve, .fields = &nodesOfCurves}}});
  // A dimension is told by the kind in the selection facts, not by a path type, hence
  // areAllOfKind() here and for the callout.
  registerPropertyPage({.number = shape++,
                        .caption = texts::barDimension,
                        .suits = &areAllOfKind<dimension>,
                        .rows = {{cmd::dimensionUnits},
                                 {cmd::dimensionPrecision},
                                 {cmd::dimensionAffixes},
                                 {cmd::font},
                                 {cmd::fontSize},
                                 {cmd::dimensionSettings, texts::moreSettings}}});
  registerPropertyPage(
      {.number = shape++,
       .caption = texts::barCallout,
       .suits = &areAllOfKind<callout>,
       .rows = {{cmd::font}, {cmd::fontSize}, {cmd::dimensionSettings, texts::moreSettings}}});
  registerPropertyPage({.number = shape++,
                        .caption = texts::barConnector,
                        .suits = &areAll<PathType::connector>,
                        .rows = {{cmd::connectorForm, texts::formOfConnector}}});
  registerPropertyPage({.number = shape++,
                        .caption = texts::liveShape,
                        .suits = &areAll<PathType::liveShape>,
                        .rows = {{cmd::liveShapeForm}}});
  registerPropertyPage({.number = shape++,
                        .caption = texts::meshFill,
                        .suits = &areAll<PathType::mesh>,
                        .rows = {{cmd::meshSize, texts::gridOfMesh}}});
  registerPropertyPage({.number = shape++,
                        .caption = texts::barGuideline,
                        .suits = &areAll<PathType::guideline>,
                        .rows = {{cmd::lockGuide, texts::keepPlace}}});
  registerPropertyPage({.number = shape++,
                        .caption = texts::containerTitle,
                        .suits =
                            [](const WSelectionInfo& info) {
                              // Asks for a trait and not for a path type, so this section can
                              // stand beside that of the shape, such as a rectangle that is also a
                              // container.
                              return info.facts().has(Trait::container) &&
                                     !info.IsRolloverSelected();
                            },
                        .rows = {{cmd::editContents, texts::containerContents}}});
}

// The display is given the function status::selected itself, not its result. Two sections use
// these fields: the one for the object and the one for locked objects.
std::vector<framework::Field> selectedObjects() {
  return {framework::Display{.shown = &status::selected}};
}

}  // namespace

void dockers::registerPropertySections() {
  registerStyleSections();
  registerPropertyPage({.number = propertiesOf::geometry,
                        .caption = texts::propertiesGeometry,
                        .suits = [](const WSelectionInfo& info) { return info.HasSelection(); },
                        .rows = {{cmd::referencePoint, texts::referenceOfPlace},
                                 {cmd::objectPosition},
                                 {cmd::objectSize},
                                 {cmd::rotationAngle}}});
  // Has .make in place of .rows: the page is a class of its own, and a new one is made at each
  // call.
  registerPropertyPage({.number = propertiesOf::measures,
                        .caption = texts::selectionDetails,
                        .suits = [](const WSelectionInfo& info) { return info.HasSelection(); },
                        .make = [] { return std::make_unique<WDetailsPropPage>(); }});
  registerShapeSections();
  registerPropertyPage(
      {.number = propertiesOf::object,
       .caption = texts::propertiesObject,
       .suits = [](const WSelectionInfo& info) { return info.HasSelection(); },
       .rows = {{.label = texts::propertiesSelected, .fields = &selectedObjects}}});
  // Locked objects show nothing but why.
  registerPropertyPage({.number = propertiesOf::locked,
                        .caption = texts::propertiesObject,
                        .suits = [](const WSelectionInfo& info) { return info.AreAllLocked(); },
                        .rows = {{.label = texts::propertiesSelected, .fields = &selectedObjects},
                                 {cmd::unlock, texts::locked}}});
  // Meant for an empty selection, where hasOutline() and hasFill() can hold as well, so this
  // section may appear together with those for the next object drawn.
  registerPropertyPage({.number = propertiesOf::webPage,
                        .caption = texts::webPageTitle,
                        .suits = [](const WSelectionInfo& info) { return info.facts().count == 0; },
                        .make = [] { return std::make_unique<WMetaPropPage>(); }});
}
