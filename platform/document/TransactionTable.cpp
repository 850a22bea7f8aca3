#include "document/TransactionTable.h"

#include <algorithm>

#include "base/Strings.h"
#include "document/Stacking.h"
#include "document/TransactionRow.h"
#include "document/ZAdadTransDoc.h"
#include "document/operations/Arranging.h"
#include "document/operations/Behaviours.h"
#include "document/operations/BitmapEffects.h"
#include "document/operations/BitmapMaking.h"
#include "document/operations/BitmapMask.h"
#include "document/operations/BitmapPixels.h"
#include "document/operations/Bitmaps.h"
#include "document/operations/ColourStyles.h"
#include "document/operations/Containers.h"
#include "document/operations/DocumentPreferences.h"
#include "document/operations/Effects.h"
#include "document/operations/Guidelines.h"
#include "document/operations/Layers.h"
#include "document/operations/Meshes.h"
#include "document/operations/ObjectData.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/PictureLinks.h"
#include "document/operations/Projection.h"
#include "document/operations/Properties.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Separating.h"
#include "document/operations/Sounds.h"
#include "document/operations/Styles.h"
#include "document/operations/Symbols.h"
#include "document/operations/Tiling.h"
#include "document/operations/TimeLines.h"
#include "document/operations/Transforms.h"
#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Boundary.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Division.h"
#include "document/operations/shapes/Shaping.h"
#include "document/operations/text/TextOperations.h"

namespace document {

namespace {

using namespace operations;

/// Its function comes from a higher room: see provide().
TransactionType provided(Operation operation, const char* name) {
  return {.operation = operation, .name = name};
}

/// Sorted by number.
std::vector<TransactionType>& table() {
  static std::vector<TransactionType> table = {
      row<nothingMore>(Operation::change, "Change", anywhere, once),
      row<nothingMore>(Operation::marker, "Marker", anywhere, once),
      row<outline>(Operation::outlineColour, "Outline", onObjects, repeatable),
      row<fill>(Operation::fill, "Fill", onObjects, repeatable),
      row<pen>(Operation::outlineWidth, "Pen", onObjects, repeatable),
      row<penOutline>(Operation::outline, "PenOutline", onObjects, repeatable),
      row<appearNow>(Operation::createObject, "ObjectCreate", noted, once, Partners::none),
      row<nothingMore>(Operation::changeObject, "ObjectReplace", noted, once, Partners::none),
      row<editCurve>(Operation::editCurve, "CurveEdit", onObjects, once, Partners::none),
      row<cropBitmaps>(Operation::cropBitmaps, "BitmapCrop", onObjects, repeatable),
      row<nothingMore>(Operation::editPolygon, "PolygonEdit", noted, once, Partners::none),
      row<closeCurves>(Operation::closeCurves, "CurveClose", onObjects, repeatable),
      row<openCurves>(Operation::openCurves, "CurveOpenClose", onObjects, repeatable),
      row<appearNow>(Operation::paste, "Paste", noted, once, Partners::none),
      row<deleteObjects>(Operation::deleteObjects, "ObjectDelete", onObjects, repeatable,
                         Partners::whole),
      row<duplicate>(Operation::duplicate, "ObjectDuplicate", onPlaces, repeatable,
                     Partners::copies),
      row<clone>(Operation::clone, "Clone", onPlaces, repeatable, Partners::none),
      row<copyStyle>(Operation::copyProperties, "CopyStyle", onObjects, repeatable),
      row<extract>(Operation::takeOutContents, "InsetraExtract", anywhere, once),
      row<placeInside>(Operation::placeInside, "InsetraPlaceInside", onObjects, once,
                       Partners::effects),
      row<move>(Operation::move, "DistortMove", onPlaces, repeatable),
      row<stretch>(Operation::stretch, "DistortStretch", onPlaces, repeatable),
      row<rotate>(Operation::rotate, "DistortRotate", onPlaces, repeatable),
      row<skew>(Operation::skew, "DistortSkew", onPlaces, repeatable),
      row<clearTransformations>(Operation::clearTransformations, "DistortResetTransfo", onPlaces,
                                repeatable),
      row<startEditing>(Operation::editContents, "InsetraStartEdit", anywhere, once, leadsAway),
      row<stopEditing>(Operation::finishContents, "InsetraStopEdit", anywhere, once, leadsAway),
      row<textEdit>(Operation::editText, "TextEdit", anywhere, once),
      row<fitTextToShape>(Operation::fitTextToPath, "TextFitToPath", anywhere, once),
      row<linkTextFrames>(Operation::linkFrames, "TextLinkFrames", anywhere, once),
      row<separateTextFrames>(Operation::separateFrames, "TextSeparateFrames", onObjects,
                              repeatable),
      row<editColumns>(Operation::columns, "TextEditColumns", onObjects, repeatable),
      provided(Operation::envelope, "EnvelopeAdd"),
      provided(Operation::clearEnvelope, "EnvelopeClear"),
      provided(Operation::perspective, "PerspectiveAdd"),
      provided(Operation::clearPerspective, "PerspectiveClear"),
      provided(Operation::extrude, "Extrude"),
      provided(Operation::blend, "Blend"),
      provided(Operation::splitBlend, "BlendSplit"),
      provided(Operation::fuseBlend, "BlendFuse"),
      provided(Operation::contour, "Contour"),
      provided(Operation::vanishingPoint, "ExtrudeVPLinks"),
      provided(Operation::lens, "Lens"),
      row<alignOrDistribute>(Operation::align, "AlignDistribute", onObjects, repeatable),
      row<toFront>(Operation::toFront, "ArrangeToFront", onObjects, repeatable, Partners::together),
      row<toBack>(Operation::toBack, "ArrangeToBack", onObjects, repeatable, Partners::together),
      row<forwardOne>(Operation::forwardOne, "ArrangeForwardOne", onObjects, repeatable,
                      Partners::together),
      row<backOne>(Operation::backOne, "ArrangeBackOne", onObjects, repeatable, Partners::together),
      row<reverse>(Operation::reverseOrder, "ArrangeReverse", onObjects, repeatable,
                   Partners::together),
      row<group>(Operation::group, "Group", onObjects, repeatable, Partners::together),
      row<ungroup>(Operation::ungroup, "Ungroup", onObjects, repeatable, Partners::none),
      row<breakApart>(Operation::breakApart, "BreakApart", onObjects, repeatable, Partners::none),
      row<shape>(Operation::shape, "Weld", onObjects, repeatable),
      row<separate>(Operation::separate, "SeparateLink", onObjects, repeatable, Partners::none),
      row<convertToCurves>(Operation::convertToCurves, "ConvertToCurves", onObjects, repeatable,
                           Partners::none),
      row<moveToLayer, IDrawLayerMoveToData>(Operation::moveToLayer, "LayerMoveTo", onObjects, once,
                                             Partners::copies),
      row<copyToLayer, IDrawLayerCopyToData>(Operation::copyToLayer, "LayerCopyTo", onObjects, once,
                                             Partners::copies),
      row<deleteLayers>(Operation::deleteLayers, "LayerDelete", aroundContainers, once),
      row<createLayer>(Operation::createLayer, "LayerCreate", anywhere, once),
      row<editLayers>(Operation::editLayer, "LayerEdit", anywhere, once),
      row<editAllLayers>(Operation::editAllLayers, "LayerMulti", anywhere, once),
      row<moveLayer>(Operation::moveLayer, "LayerMove", aroundContainers, once),
      row<setLayerState>(Operation::showLayer, "LayerState", aroundContainers, once),
      row<beforeObject>(Operation::putInFront, "ArrangeBeforeObject", onObjects, once,
                        Partners::effects),
      row<afterObject>(Operation::putBehind, "ArrangeAfterObject", onObjects, once,
                       Partners::effects),
      row<ungroupAll>(Operation::ungroupAll, "UngroupAll", onObjects, repeatable, Partners::none),
      row<makeStyle>(Operation::createStyle, "StyleNew", anywhere, once),
      row<applyStyle>(Operation::applyStyle, "StyleApply", onObjects, repeatable),
      row<makeStyle>(Operation::saveStyle, "StyleSaveAs", anywhere, once),
      row<deleteStyle>(Operation::deleteStyle, "StyleDelete", anywhere, once),
      row<revertToStyle>(Operation::revertToStyle, "StyleRevertTo", onObjects, repeatable),
      row<updateStyle>(Operation::changeStyle, "StyleUpdate", anywhere, once),
      row<loadStyles>(Operation::loadStyles, "StyleLoadTemplate", anywhere, once),
      row<renameStyle>(Operation::renameStyle, "StyleRename", anywhere, once),
      row<colourLayer>(Operation::colourLayer, "LayerColor", anywhere, once),
      row<rename>(Operation::rename, "LayerRename", anywhere, once),
      row<createPages>(Operation::createPages, "PageCreate", aroundContainers, once, leadsAway,
                       About::pages),
      row<deletePages>(Operation::deletePages, "PageDelete", aroundContainers, once, leadsAway,
                       About::pages),
      row<setUpPages>(Operation::setUpPages, "PageSetup", aroundContainers, once, About::pages),
      row<cleanUpDesktop>(Operation::goToPage, "PageCleanupDesktop", aroundContainers, once,
                          leadsAway, About::pages),
      provided(Operation::dropShadow, "DropShadow"),
      provided(Operation::distortion, "Distortion"),
      provided(Operation::clearDistortion, "DistortionClear"),
      row<addDataFields>(Operation::addDataFields, "ObjectDataFieldAdd", onObjects, repeatable,
                         Partners::none, About::data),
      row<clearData>(Operation::clearData, "ObjectDataClearData", onObjects, repeatable,
                     Partners::none, About::data),
      row<modifyData>(Operation::changeData, "ObjectDataModifyData", onObjects, repeatable,
                      Partners::none, About::data),
      row<defineDataField>(Operation::changeDataField, "ObjectDataFieldDef", anywhere, once,
                           About::data),
      row<orderDataFields>(Operation::orderDataFields, "ObjectDataFieldOrder", anywhere, once,
                           About::data),
      row<copyData>(Operation::copyData, "ObjectDataFieldCopy", onObjects, repeatable,
                    Partners::none, About::data),
      row<changeDataCells, IDrawObjectDataClearSelData>(
          Operation::clearDataCells, "ObjectDataClearSel", anywhere, once, About::data),
      row<clearAllData>(Operation::clearAllData, "ObjectDataClearAllData", onObjects, repeatable,
                        Partners::none, About::data),
      row<changeDataCells, IDrawObjectDataPasteData>(Operation::pasteData, "ObjectDataPaste",
                                                     anywhere, once, About::data),
      row<createDataField>(Operation::createDataField, "ObjectDataFieldCreate", anywhere, once,
                           About::data),
      row<deleteDataField>(Operation::deleteDataField, "ObjectDataFieldDelete", anywhere, once,
                           About::data),
      row<renameDataField>(Operation::renameDataField, "ObjectDataFieldRename", anywhere, once,
                           About::data),
      row<changeCase>(Operation::changeCase, "TextChangeCase", onObjects, repeatable),
      row<breakTextApart>(Operation::breakTextApart, "TextBreakApart", onObjects, repeatable),
      row<combineTexts>(Operation::combineTexts, "TextCombine", onObjects, once),
      row<convertTexts>(Operation::convertToParagraph, "TextConvertArtisticParagraph", onObjects,
                        repeatable),
      row<repelText>(Operation::wrapText, "TextRepel", onObjects, repeatable),
      row<fitTextToFrame>(Operation::fitTextToFrame, "TextFitToFrame", onObjects, repeatable),
      row<inflateBitmaps>(Operation::resizeCanvas, "BitmapInflate", onObjects, once),
      row<makeWebText>(Operation::makeWebText, "TextMakeHtml", onObjects, repeatable),
      row<fitTextToShape>(Operation::placeTextInside, "TextPlaceInsidePath", anywhere, once),
      row<setColourStyles, IDrawColorStylesAutoCreateData>(
          Operation::createColourStyles, "ColorStylesAutoCreate", onObjects, once),
      row<setColourStyles, IDrawColorStylesMoveData>(Operation::moveColourStyles, "ColorStylesMove",
                                                     anywhere, once),
      row<setColourStyles, IDrawColorStylesDeleteData>(Operation::deleteColourStyles,
                                                       "ColorStylesDelete", anywhere, once),
      row<setColourStyles, IDrawColorStylesUpdateData>(Operation::changeColourStyles,
                                                       "ColorStylesUpdate", anywhere, once),
      row<maskColours>(Operation::maskColours, "BitmapMask", onObjects, repeatable),
      provided(Operation::moveBlendEnds, "MoveBOPCtl"),
      row<moveCentre>(Operation::moveCentre, "ObjectMoveCentre", onObjects, once, Partners::none),
      row<revertToMaster>(Operation::revertClone, "CloneRevertToMaster", onObjects, repeatable),
      row<noteDimension>(Operation::noteDimension, "DimensionCreate", noted, once, Partners::none),
      row<overprint>(Operation::overprintFill, "Overprint", onObjects, repeatable),
      row<tile>(Operation::tile, "SymbolClone", onObjects, once),
      row<nothingMore>(Operation::editDimension, "DimensionEdit", noted, once, Partners::none),
      row<nothingMore>(Operation::editDimensionText, "DimensionLabel", noted, once, Partners::none),
      row<changeGuideline>(Operation::changeGuide, "GuidelineModify", anywhere, once),
      row<applyBitmapEffect>(Operation::bitmapEffect, "BmpFx", onObjects, repeatable),
      row<updateAddresses>(Operation::linkAddress, "UrlUpdate", onObjects, repeatable,
                           Partners::none),
      row<convertToBitmap>(Operation::convertToBitmap, "ConvertToBitmap", onObjects, repeatable,
                           Partners::together),
      row<replace>(Operation::replaceObjects, "ObjectReplaceEx", onObjects, once),
      row<updateAnchorName>(Operation::bookmark, "AnchorNameUpdate", onObjects, once,
                            Partners::none),
      row<lock>(Operation::lock, "ObjectLock", anywhere, once),
      row<replaceAttributes>(Operation::replaceText, "TextReplace", onObjects, once),
      row<createWebLayer>(Operation::createWebLayer, "LayerCreateHtml", anywhere, once),
      row<nothingMore>(Operation::editFormObject, "FormObjectEdit", noted, once),
      row<moveToWebLayer>(Operation::moveToWebLayer, "MoveOnHtml", onObjects, once),
      row<nothingMore>(Operation::changeDefaults, "StyleKeepList", anywhere, once),
      row<move>(Operation::moveTo, "DistortMoveAbsolute", onPlaces, repeatable),
      row<stretch>(Operation::stretchTo, "DistortStretchAbsolute", onPlaces, repeatable),
      row<outlineToObject>(Operation::outlineToObject, "OutlineToObject", onObjects, repeatable),
      row<turnPage>(Operation::turnPage, "PageOrientation", aroundContainers, once, About::pages),
      row<resizePage>(Operation::resizePage, "PageSize", aroundContainers, once, About::pages),
      provided(Operation::brush, "ArtisticMediaPreset"),
      row<nothingMore>(Operation::retieConnector, "SnapConnectRebind", noted, once, Partners::none),
      row<nothingMore>(Operation::tieConnector, "SnapConnectSet", noted, once, Partners::none),
      row<setMesh>(Operation::meshFill, "MeshFill", onObjects, repeatable),
      row<convertByProfile>(Operation::convertColours, "ConvertByICCProfile", onObjects,
                            repeatable),
      row<resolvePictureLink>(Operation::changePicture, "BitmapResolveLink", onObjects, once),
      row<setNudge>(Operation::nudgeDistance, "NudgeSettings", anywhere, once),
      row<applyMatrix>(Operation::transform, "DistortMatrix", onPlaces, repeatable),
      row<changeTimeLine>(Operation::timeLine, "ObjectTimeLine", onObjects, repeatable),
      row<moveToLayer, IDrawPageMoveToData>(Operation::moveToPage, "PageMoveTo", onObjects, once,
                                            Partners::copies),
      row<linkTextFrames>(Operation::linkFramesOfGroup, "TextGroupLinkFrames", anywhere, once),
      row<movePage>(Operation::movePage, "PageMove", aroundContainers, once, About::pages),
      row<textUndoRedo>(Operation::type, "TextUndoRedo", anywhere, once),
      row<setAudio>(Operation::sound, "AudioSettings", anywhere, once),
      row<moveToAudioLayer>(Operation::moveToSoundLayer, "MoveOnAudio", onObjects, once),
      row<changeRollover>(Operation::rollover, "ROState", onObjects, once, Partners::together),
      provided(Operation::sequenceFromBlend, "AnimationSequenceFromBlend"),
      provided(Operation::sequenceFromContour, "AnimationSequenceFromContour"),
      provided(Operation::sequenceFromGroup, "AnimationSequenceFromGroup"),
      row<updateTargetFrame>(Operation::targetFrame, "TargetFrameUpdate", onObjects, repeatable,
                             Partners::none),
      row<appearNow>(Operation::createLiveShape, "LiveShape", noted, once),
      row<copyToLayer, IDrawPageCopyToData>(Operation::copyToPage, "PageCopyTo", onObjects, once,
                                            Partners::copies),
      row<convertBitmaps>(Operation::colourMode, "BmpConvFx", onObjects, repeatable,
                          Partners::together),
      row<resampleBitmaps>(Operation::resampleBitmaps, "BitmapResample", onObjects, once),
      provided(Operation::bitmapFilter, "BmpPlugins"),
      row<setFacingPages>(Operation::facingPages, "PageFacing", aroundContainers, once,
                          About::pages),
      row<loopTimeLine>(Operation::loop, "ObjectTimeLineLoop", onObjects, repeatable),
      row<noteDimension>(Operation::dimension, "DimensionCreate", noted, once, Partners::none),
      row<cutCorners>(Operation::cutCorners, "FilletScallopChamfer", onObjects, repeatable),
      row<setDrawingProfile>(Operation::drawingProfile, "DrawingProfile", anywhere, once),
      row<clearEffects>(Operation::clearEffects, "EffectClear", onObjects, repeatable,
                        Partners::none),
      row<copyEffect>(Operation::copyEffect, "EffectCopy", onObjects, once, Partners::none),
      row<makeSymbol>(Operation::createSymbol, "SymbolCreate", onObjects, once, Partners::together),
      row<placeSymbol>(Operation::placeSymbol, "SymbolPlace", anywhere, once),
      row<revertSymbols>(Operation::revertSymbols, "SymbolRevert", onObjects, repeatable,
                         Partners::none),
      row<deleteSymbols>(Operation::deleteSymbols, "SymbolDelete", onObjects, once, Partners::none),
      row<changeSymbol>(Operation::changeSymbol, "SymbolChange", anywhere, once),
      row<openSymbol>(Operation::editSymbol, "SymbolStartEdit", anywhere, once, leadsAway),
      row<project>(Operation::project, "DistortProject", onPlaces, repeatable),
      row<makeBoundary>(Operation::drawBoundary, "Boundary", onObjects, once),
      row<divide>(Operation::divide, "DivideIntoSegments", onObjects, repeatable),
      row<setPreferences>(Operation::changeSettings, "Preferences", anywhere, once),
      row<noteChanged>(Operation::changeLook, "LookReplace", anywhere, once),
      provided(Operation::insertKeyFrame, "KeyFrameInsert"),
      provided(Operation::deleteKeyFrame, "KeyFrameDelete"),
      row<insertFrames>(Operation::insertFrames, "FramesInsert", anywhere, once),
      provided(Operation::deleteFrames, "FramesDelete"),
      row<changeNote>(Operation::labelFrame, "FrameNote", anywhere, once),
      row<setBehaviours>(Operation::behaviours, "Behaviors", anywhere, once),
  };
  return table;
}

/// Those that do what another one does, under a name of their own.
constexpr std::pair<Operation, Operation> others[] = {
    {Operation::placeInContainer, Operation::placeInside},
    {Operation::typeText, Operation::editText},
    {Operation::combine, Operation::shape},
    {Operation::weld, Operation::shape},
    {Operation::intersect, Operation::shape},
    {Operation::trim, Operation::shape},
    {Operation::trimHidden, Operation::shape},
    {Operation::trimFront, Operation::shape},
    {Operation::trimBack, Operation::shape},
    {Operation::printLayer, Operation::showLayer},
    {Operation::lockLayer, Operation::showLayer},
    {Operation::showLayerOnAllPages, Operation::showLayer},
    {Operation::distribute, Operation::align},
    {Operation::convertToArtistic, Operation::convertToParagraph},
    {Operation::replaceObject, Operation::changeObject},
    {Operation::replaceFound, Operation::changeLook},
    {Operation::replaceAllFound, Operation::changeLook},
    {Operation::overprintOutline, Operation::overprintFill},
    {Operation::createDimension, Operation::dimension},
    {Operation::import, Operation::marker},
    {Operation::presetGuides, Operation::marker},
    {Operation::unlock, Operation::lock},
    {Operation::clearProjection, Operation::project},
    {Operation::createFramesBetween, Operation::insertKeyFrame},
    {Operation::removeFramesBetween, Operation::deleteKeyFrame},
};

}  // namespace

const Node* Work::find(const WNodeHandle& handle) const {
  return handle.GetDocument() == &document ? draft.find(handle.GetStaticID()) : nullptr;
}

bool Work::isMoving(const Node& node) const {
  return std::ranges::any_of(nodes, [&](NodeId id) { return version().isWithin(node, id); });
}

std::vector<NodeId> Work::stacked() const {
  return inStackingOrder(version(), nodes);
}

std::vector<NodeId> Work::objects() {
  std::vector<NodeId> objects = objectsMeant(version(), nodes, bars);
  lacksObjects = objects.empty();
  return objects;
}

TransactionType& rowToFill(Operation operation) {
  const auto* const other =
      std::ranges::find(others, operation, &std::pair<Operation, Operation>::first);
  if (other != std::end(others)) operation = other->second;
  return *std::ranges::lower_bound(table(), operation, {}, &TransactionType::operation);
}

const TransactionType& transactionType(Operation operation) {
  return rowToFill(operation);
}

const std::vector<TransactionType>& transactionTypes() {
  return table();
}

std::string operationName(Operation operation) {
  return loadString("undo." + std::to_string(int(operation)));
}

}  // namespace document
