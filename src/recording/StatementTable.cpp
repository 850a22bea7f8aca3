/*
 * Turns the operations of one step into macro statements. RecordStep walks through the step, joins
 * typing that belongs together and hands each operation to RecordOperation, which finds its writer
 * in a sorted table and lets it write between two views of the drawing, before and after. Where
 * the program moves objects by itself to the desktop or to a facing page, the writer is shown a
 * drawing without that move, and statements for the move are added afterwards. What can't be
 * written becomes a remark, together with a note of what the macro has lost.
 */
#include <algorithm>
#include <ranges>

#include "document/DesktopObjects.h"
#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/HelpLayers.h"
#include "document/LongSteps.h"
#include "document/NumberedProperties.h"
#include "document/PageTree.h"
#include "document/Paper.h"
#include "document/Stacking.h"
#include "document/TransactionTable.h"
#include "document/operations/Arranging.h"
#include "document/preferences/WPrefsDoc.h"
#include "module/recording/Statements.h"

using document::Operation;

namespace {

/// Sorted by their numbers.
constexpr Statement statements[] = {
    {Operation::marker, &writeNothing},
    {Operation::outlineColour, &writeOutlineColour},
    {Operation::fill, &writeFill},
    {Operation::outlineWidth, &writePen},
    {Operation::outline, &writeOutline},
    {Operation::createObject, &writeCreation},
    {Operation::changeObject, &writeMeasures},
    {Operation::editCurve, &writeCurve},
    {Operation::cropBitmaps, &callOnBitmaps, "Crop"},
    {Operation::editPolygon, &writePolygon},
    {Operation::closeCurves, &callOnCurves, "Curve.Closed = True"},
    {Operation::openCurves, &callOnCurves, "Curve.Closed = False"},
    {Operation::deleteObjects, &writeDelete},
    {Operation::duplicate, &writeDuplicate},
    {Operation::clone, &writeClone},
    {Operation::takeOutContents, &writeContainer, "ExtractShapes"},
    {Operation::placeInside, &writePlaceInside},
    {Operation::move, &writeMove},
    {Operation::stretch, &writeStretch},
    {Operation::rotate, &writeRotation},
    {Operation::skew, &writeSkew},
    {Operation::clearTransformations, &callMember, "ClearTransformations"},
    {Operation::editContents, &writeContainer, "EnterEditMode"},
    {Operation::finishContents, &writeContainer, "LeaveEditMode"},
    {Operation::editText, &writeText},
    {Operation::fitTextToPath, &writeTextShape},
    {Operation::linkFrames, &writeFrameLink},
    {Operation::separateFrames, &writeFrameSeparation},
    {Operation::columns, &writeColumns},
    {Operation::envelope, &writeEnvelope},
    {Operation::clearEnvelope, &callOnSelection, "ClearEffect kvtEnvelope"},
    {Operation::perspective, &writePerspective},
    {Operation::clearPerspective, &callOnSelection, "ClearEffect kvtPerspective"},
    {Operation::extrude, &writeExtrusion},
    {Operation::blend, &writeBlend},
    {Operation::splitBlend, &writeBlendSplit},
    {Operation::contour, &writeContour},
    {Operation::lens, &writeLens},
    {Operation::align, &writeAlignment},
    {Operation::toFront, &callMember, "OrderToFront"},
    {Operation::toBack, &callMember, "OrderToBack"},
    {Operation::forwardOne, &callMember, "OrderForwardOne"},
    {Operation::backOne, &callMember, "OrderBackOne"},
    {Operation::reverseOrder, &callMember, "OrderReverse"},
    {Operation::group, &writeGroup},
    {Operation::ungroup, &writeUngroup, "UngroupEx"},
    {Operation::breakApart, &writeBreakApart},
    {Operation::shape, &writeShaping},
    {Operation::separate, &writeSeparation},
    {Operation::convertToCurves, &callMember, "ConvertToCurves"},
    {Operation::moveToLayer, &writeToLayer},
    {Operation::copyToLayer, &writeCopyToLayer},
    {Operation::deleteLayers, &writeLayerDeletion},
    {Operation::createLayer, &writeLayerCreation},
    {Operation::editLayer, &writeLayerEdit},
    {Operation::editAllLayers, &writeAllLayers},
    {Operation::moveLayer, &writeLayerMove},
    {Operation::showLayer, &writeLayerState},
    {Operation::putInFront, &writeOrder, "OrderFrontOf"},
    {Operation::putBehind, &writeOrder, "OrderBackOf"},
    {Operation::ungroupAll, &writeUngroup, "UngroupAllEx"},
    {Operation::colourLayer, &writeLayerColour},
    {Operation::rename, &writeName},
    {Operation::createPages, &writePageCreation},
    {Operation::deletePages, &writePageDeletion},
    {Operation::setUpPages, &writePageSetup},
    {Operation::goToPage, &writePageChange},
    {Operation::dropShadow, &writeShadow},
    {Operation::distortion, &writeDistortion},
    {Operation::clearDistortion, &writeDistortionClearing},
    {Operation::clearData, &writeDataClearing},
    {Operation::changeData, &writeData},
    {Operation::clearAllData, &callOnSelection, "ObjectData.Clear"},
    {Operation::createDataField, &writeFieldCreation},
    {Operation::deleteDataField, &writeFieldDeletion},
    {Operation::renameDataField, &writeFieldName},
    {Operation::changeCase, &writeCase},
    {Operation::breakTextApart, &writeBreakApart},
    {Operation::combineTexts, &writeCombinedTexts},
    {Operation::convertToParagraph, &writeTextKind},
    {Operation::wrapText, &writeWrap},
    {Operation::fitTextToFrame, &writeFitToFrame},
    {Operation::resizeCanvas, &writeBitmapSize},
    {Operation::makeWebText, &writeUnsupported, "TextMakeHTLMCompatible"},
    {Operation::placeTextInside, &writeTextShape},
    {Operation::maskColours, &writeUnsupported, "BitmapColorMask"},
    {Operation::moveBlendEnds, &writeBlendEnds},
    {Operation::moveCentre, &writeRotationCentre},
    {Operation::revertClone, &writeCloneLinks},
    {Operation::overprintFill, &writeOverprint},
    {Operation::bitmapEffect, &writeBitmapEffect},
    {Operation::linkAddress, &writeAddress},
    {Operation::convertToBitmap, &writeToBitmap},
    {Operation::replaceObjects, &writeReplacement},
    {Operation::bookmark, &writeBookmark},
    {Operation::lock, &writeLock},
    {Operation::createWebLayer, &writeUnsupported, "LayerCreateHTML"},
    {Operation::moveToWebLayer, &writeUnsupported, "MoveToHTMLLayer"},
    {Operation::moveTo, &writePlace},
    {Operation::stretchTo, &writeSize},
    {Operation::outlineToObject, &writeOutlineToObject},
    {Operation::turnPage, &writePageOrientation},
    {Operation::resizePage, &writePageSize},
    {Operation::retieConnector, &writeTies},
    {Operation::tieConnector, &writeTies},
    {Operation::changePicture, &writePictureLink},
    {Operation::transform, &writeMatrix},
    {Operation::moveToPage, &writeToLayer},
    {Operation::linkFramesOfGroup, &writeFrameLink},
    {Operation::movePage, &writePageMove},
    {Operation::type, &writeText},
    {Operation::moveToSoundLayer, &writeUnsupported, "MoveToAudioLayer"},
    {Operation::rollover, &writeRollover},
    {Operation::targetFrame, &writeTargetFrame},
    {Operation::copyToPage, &writeCopyToLayer},
    {Operation::colourMode, &writeBitmapMode},
    {Operation::resampleBitmaps, &writeBitmapSize},
    {Operation::facingPages, &writeNothing},
    {Operation::cutCorners, &writeCorners},
    {Operation::clearEffects, &writeEffectClearing},
    {Operation::createSymbol, &writeSymbolCreation},
    {Operation::placeSymbol, &writeSymbolPlacing},
    {Operation::editSymbol, &writeSymbolOpening},
    {Operation::project, &writeProjection},
    {Operation::drawBoundary, &writeBoundary},
    {Operation::divide, &writeDivision},
    {Operation::changeLook, &writeReplacedLook},
};

/// Whether something has come from the desktop onto the paper that doesn't say on which layer it
/// was before: it goes to the one in use.
bool comesToLayerInUse(const document::Version& before, const document::Version& after) {
  // The desktop is looked up in the former drawing, since the question is what has left it.
  // Without one nothing can have come from there.
  const document::Node* const desktop =
      helpLayer(before, before.masterPage(), document::PathType::desktopLayer);
  if (!desktop) return false;
  bool comes = false;
  before.forEachChild(*desktop, [&](const document::Node& object) {
    const document::Node* const now = after.find(object.id);
    const document::Node* const holder = now ? after.parent(*now) : nullptr;
    // Counts an object that now lies on another layer and, while on the desktop, had no property
    // naming its former layer. Objects deleted meanwhile have no holder and don't count.
    comes |= holder && holder->id != desktop->id &&
             holder->treeNodeType == document::TreeNodeType::layer &&
             !document::findProperty<std::string>(object, document::formerLayerProperty);
  });
  return comes;
}

/// The layer to which an operation moves objects. Beside its paper they go on to the desktop.
document::NodeId layerMovedTo(const IDrawTransaction& operation) {
  // Both kinds of data hold a target layer; the second is asked for if the operation has none of
  // the first. Operations with neither give noNode, which RecordOperation reads as "the macro
  // names no layer".
  const document::TargetLayer* target = operation.data<IDrawLayerMoveToData>();
  if (!target) target = operation.data<IDrawPageMoveToData>();
  return target ? target->layer.GetStaticID() : document::noNode;
}

Objects sentToDesktop(const IDrawTransaction& operation, document::NodeId named,
                      const document::Version& end) {
  // Collects objects that ended up on a desktop layer although another layer was named. If the
  // desktop itself was named, its objects match `named` and are left out.
  Objects sent;
  for (const document::NodeId id : idsOf(operation.nodes())) {
    const document::Node* const object = end.find(id);
    const document::Node* const layer = object ? end.parent(*object) : nullptr;
    if (layer && layer->id != named && layer->pathType == document::PathType::desktopLayer)
      sent.push_back(id);
  }
  return sent;
}

/// As macros leave the drawing: what they move beside the paper stays on its layer, or on the one
/// that they name.
document::Version withoutDesktop(const document::Version& before, const document::Version& after,
                                 const Objects& taken, document::NodeId named) {
  // Works on a draft of the new drawing, so `after` itself stays as it is for the caller.
  document::Draft draft(after);
  const document::Node& page = *after.find(after.data().activePage);
  for (const document::NodeId id : taken) {
    const document::Node* const former = before.find(id);
    // A named layer wins. Without one an object goes back to the layer it had before, and a new
    // object, which had none, to the layer whose name its property holds.
    const document::NodeId layer = named == document::noNode && former ? former->parent : named;
    const document::Node* const home =
        layer != document::noNode ? after.find(layer)
                                  : layerNamed(after, page,
                                               *document::findProperty<std::string>(
                                                   *after.find(id), document::formerLayerProperty));
    // Without such a layer the object stays on the desktop in this drawing, too.
    if (!home) continue;
    document::Spot spot = document::Spot::frontOf(home->id);
    // Aims for the old place in the stack: directly behind the neighbour that lay in front of it,
    // if that is still on the same layer. The neighbour is looked up in the draft, so objects
    // already moved back by this loop count as well. Otherwise the object goes to the front.
    document::NodeId next = document::noNode;
    if (former) next = before.parent(*former)->children.inFrontOf(former->place);
    const document::Node* const neighbour = draft.find(next);
    if (neighbour && neighbour->parent == home->id)
      spot = document::Spot::directlyBehind(*neighbour);
    draft.move(id, spot);
  }
  (void)draft.settle();
  return draft.version();
}

/// Objects that have come to lie on the paper of the page which faces theirs, and belong to that
/// now. Macros leave them on their own page.
struct TurnedOver {
  // The layer of the facing page on which the objects lie now. turnedOver makes one entry for each
  // such layer.
  document::NodeId layer;
  // Added to the horizontal position by beforeTurning, and taken off again in `way`.
  std::int32_t distance;
  /// On the way to another page they keep their place from its corner. So far they go before.
  Point way;
  // From back to front; writeOrderOfTurned depends on this order.
  Objects objects = {};
};
std::vector<TurnedOver> turnedOver(const IDrawTransaction& operation,
                                   const document::Version& end) {
  const document::Version& before = operation.before();
  std::vector<TurnedOver> all;
  // Without facing pages there is nothing to turn over, and operations on pages themselves are
  // left out.
  if (!before.preferences().GetFacingPages() || operation.type().about == document::About::pages)
    return all;
  // Copies come to lie beside their originals, unless the macro says where.
  const bool saysLayer = operation.operation() == Operation::copyToLayer ||
                         operation.operation() == Operation::copyToPage;
  // Stands in for the former place of objects that are new. It stays null if the operation says
  // the layer or has no nodes, and new objects are then ignored.
  const document::Node* const original = saysLayer || operation.nodes().empty()
                                             ? nullptr
                                             : before.find(idsOf(operation.nodes()).front());
  Objects moved;
  // Takes changed objects, and new ones where there is an original. This also ensures that the
  // page can be looked up below: an object without a former state always has an original to ask.
  for (const document::Change& change : diff(before, end))
    if (change.after && !isStructural(change.after->treeNodeType) && (change.before || original))
      moved.push_back(change.after->id);
  // Going through them in stacking order fills each entry from back to front.
  for (const document::NodeId id : inStackingOrder(end, moved)) {
    const document::Node& layer = *end.parent(*end.find(id));
    const document::Node* const former = before.find(id);
    const document::Node* const page = before.pageOf(former ? *former : *original);
    // Skips what lies inside a group or another container, has no page to compare with, or is
    // still on its own page.
    if (layer.treeNodeType != document::TreeNodeType::layer || !page || layer.parent == page->id)
      continue;
    const document::FacingPage other = facing(before, *page);
    // A move to some page other than the facing one isn't a turning over.
    if (!other.page || other.page->id != layer.parent) continue;
    const auto known = std::ranges::find(all, layer.id, &TurnedOver::layer);
    if (known != all.end()) {
      known->objects.push_back(id);
      continue;
    }
    const Rect from = paperOf(before, *page), to = paperOf(before, *other.page);
    // Changing page keeps the distance to the corner, so the difference of the corners has to be
    // made up for beforehand. With left edges at 0 and -50 and a distance of 200 this is -150: the
    // 200 from beforeTurning, these -150 and the -50 of the page change add up to 0.
    const Point way{from.left - to.left - other.distance, from.bottom - to.bottom};
    all.push_back({layer.id, other.distance, way, {id}});
  }
  return all;
}

/// As macros leave the drawing before they are told to turn them over, too.
document::Version beforeTurning(const document::Version& before, const document::Version& after,
                                const std::vector<TurnedOver>& all) {
  document::Draft draft(after);
  for (const TurnedOver& turned : all) {
    for (const document::NodeId id : turned.objects) {
      // Objects that existed go back to their former layer. Copies have no former one and are just
      // shifted.
      if (const document::Node* const former = before.find(id))
        draft.move(id, document::Spot::frontOf(former->parent));
      // The distance between the two pages is put back, so that the writer sees the place which
      // the object has when counted from its own page.
      draft.shift(id, turned.distance, 0);
    }
  }
  (void)draft.settle();
  return draft.version();
}

/// Macros put them in front of all, and the user's hand back to where they lay before.
void writeOrderOfTurned(VBARecord& macro, const Objects& objects) {
  const document::Version& version = macro.version();
  // The list must not be empty. One object is enough to find the siblings, as all objects of an
  // entry share a layer.
  const document::Children& siblings = version.parent(macro.node(objects.back()))->children;
  document::NodeId frontmost = siblings.front();
  // Goes from front to back, so that the neighbour in front is already in its place when an object
  // is put behind it. Take A, B, C from back to front with A and C turned over: C is frontmost and
  // needs nothing, B becomes the one to compare with, and A is ordered behind B.
  for (const document::NodeId id : objects | std::views::reverse) {
    const std::uint64_t place = macro.node(id).place;
    const document::NodeId next = siblings.inFrontOf(place);
    if (id == frontmost)
      frontmost = siblings.behind(place);
    else if (macro.CanName(id) && macro.CanName(next))
      macro.WriteLine(macro.GetShapePath(id), ".OrderBackOf ", macro.GetShapePath(next));
  }
}

void RecordOperation(VBARecord& macro, const IDrawTransaction& operation,
                     const document::Version& end) {
  const Operation known = operation.type().operation;
  const document::NodeId named = layerMovedTo(operation);
  const bool saysLayer = named != document::noNode;
  // If the macro names a layer, the objects that went to the desktop instead are looked for;
  // otherwise those that were taken there from elsewhere.
  const Objects taken = saysLayer ? sentToDesktop(operation, named, end)
                                  : document::takenToDesktop(operation.before(), end);
  const auto turned = saysLayer ? std::vector<TurnedOver>() : turnedOver(operation, end);
  // The drawing as it is when the writer's statement has run but the additional moves haven't.
  // Without such moves it is simply the end. Objects on the desktop take precedence over those
  // turned over.
  const document::Version after = !taken.empty()
                                      ? withoutDesktop(operation.before(), end, taken, named)
                                  : !turned.empty() ? beforeTurning(operation.before(), end, turned)
                                                    : end;
  const Done done{operation, operation.before(), after, idsOf(operation.nodes())};
  // A binary search, which is why the table has to stay sorted by operation; an entry in the wrong
  // place might not be found. For an absent operation it stops at the next larger one or at the
  // end, so both are checked.
  const auto statement = std::ranges::lower_bound(statements, known, {}, &Statement::operation);
  const bool isThere = statement != std::end(statements) && statement->operation == known;
  // The writer begins with the former drawing in view, since the objects it names are those from
  // before the operation. Writers that need the new one switch by themselves, as writeCreation
  // does.
  macro.See(done.before);
  macro.NameFormerEffects(done.after);
  const VBARecord::Beginning begun = macro.BeginStatement();
  // Objects without a remembered layer arrive on the active one, so the macro has to activate the
  // same layer beforehand.
  if (!saysLayer && comesToLayerInUse(done.before, end))
    macro.RecordActivateLayer(done.before.data().activeLayer);
  // A writer throws when it knows the operation but not this form of it. The remark and the loss
  // are then recorded as for an operation that has no writer.
  try {
    if (isThere)
      statement->write(macro, done, statement->text);
    else
      writeUnsupported(macro, done, operation.type().name);
  } catch (const Unrecordable&) {
    // Macros know it, but not in this case: the user reads its name in menus.
    const std::string name = document::operationName(operation.operation());
    writeUnsupported(macro, done, name.c_str());
  }
  // From here on names refer to the drawing that the statement has left. New shapes are named now,
  // before the moves below need to refer to them.
  macro.See(done.after);
  macro.NameNewShapes(done.before, begun);
  // The second half of what withoutDesktop undid. After this statement the macro's drawing matches
  // the real end.
  if (!taken.empty()) {
    const document::NodeId desktop = end.find(taken.front())->parent;
    macro.RecordSelectionCall(taken, "MoveToLayer " + macro.GetLayerPath(desktop));
    macro.See(end);
  }
  for (const auto& [layer, distance, way, objects] : turned) {
    // If one object of an entry has no name, the move can't be written as a whole. The difference
    // is noted as lost, and the entries after it aren't tried.
    if (!std::ranges::all_of(objects, [&](document::NodeId id) { return macro.CanName(id); })) {
      macro.WriteUnsupported("MoveToPage");
      macro.Lose(after, end);
      break;
    }
    // Moving comes before the change of layer, because `way` is reckoned for an object that is
    // still on its old page.
    macro.RecordSelectionCall(objects,
                              joined("Move ", macro.Width(way.x), ", ", macro.Height(way.y)));
    macro.RecordSelectionCall(objects, "MoveToLayer " + macro.GetLayerPath(layer));
    macro.SetCurrentSelection({});
  }
  if (!turned.empty()) macro.See(end);
  // Waits until every entry has been moved and the macro sees the end, as the order is read from
  // the final layers.
  for (const TurnedOver& each : turned) writeOrderOfTurned(macro, each.objects);
  // Places are counted from the corner of the page.
  if (operation.type().about == document::About::pages) macro.MoveOrigin({});
  macro.Tidy();
}

/// What was typed letter by letter, also into a text that was begun for it, is one statement.
bool goesOn(const IDrawTransaction& operation, const IDrawTransaction& next) {
  const Operation known = operation.operation();
  // Typing can continue typing or the creation of a text. `next` must be typing on the same nodes,
  // or on none, and be an answer exactly if the first one is.
  const bool isBegun = known == Operation::type || known == Operation::createObject;
  // Without letters it goes, and is named by nothing.
  return isBegun && next.operation() == Operation::type &&
         next.isAnswer() == operation.isAnswer() &&
         (next.nodes().empty() || next.nodes() == operation.nodes());
}

}  // namespace

void RecordStep(VBARecord& macro, const CTransactionMgr::Operations& step,
                const document::Version* end) {
  // Counted over the whole step first, because commands for the order may depend on a shaping
  // found elsewhere in it.
  const auto shapings = std::ranges::count_if(
      step, [](const auto& each) { return each->type().operation == Operation::shape; });
  for (std::size_t i = 0; i < step.size(); ++i) {
    const auto& operation = step[i];
    // A step with very many operations isn't written to its end. One remark stands for the rest,
    // and the loss covers everything from here to the last operation.
    if (i >= document::mostKeptApart) {
      macro.WriteUnsupported();
      macro.Lose(operation->before(), step.back()->after());
      break;
    }
    // Answers get no statement of their own; just the difference they made is noted.
    if (operation->isAnswer()) {
      macro.Lose(operation->before(), operation->after());
      continue;
    }
    const Operation known = operation->operation();
    // Macros put what they have shaped in its place themselves, as the command does.
    const bool isPlaced =
        shapings > 0 && (known == Operation::toFront || known == Operation::putBehind);
    // `operation` stays the first of the run while i moves to its last. Creating a text and two
    // typings thus become one statement, with the state before the first and after the third, and
    // the loop continues behind them.
    if (!isPlaced) {
      while (i + 1 < step.size() && goesOn(*operation, *step[i + 1])) ++i;
      // The caller may pass a later state for typing that ends the step. It is used in place of
      // the state after the last operation, and for nothing else.
      const bool goesToEnd = end && i + 1 == step.size() && step[i]->operation() == Operation::type;
      RecordOperation(macro, *operation, goesToEnd ? *end : step[i]->after());
    } else if (shapings > 1) {
      // With a single shaping the command for the order is passed over silently. With several it
      // is reported and its effect noted as lost.
      macro.WriteUnsupported(operation->type().name);
      macro.Lose(operation->before(), operation->after());
    }
  }
}

void writeUnsupported(VBARecord& macro, const Done& done, const char* command) {
  // The remark alone would leave the macro believing that its objects are as they were, so the
  // difference between the two drawings is noted with it.
  macro.WriteUnsupported(command);
  macro.Lose(done.before, done.after);
}

// For operations that are known but need no statement. Having an entry in the table keeps them
// from being reported as unsupported.
void writeNothing(VBARecord&, const Done&, const char*) {}

const document::Node* firstPart(const document::Version& version, document::NodeId node) {
  const document::Node* const whole = version.find(node);
  // An object is its own first part, and an unknown node gives null.
  if (!whole || whole->treeNodeType == document::TreeNodeType::object) return whole;
  const document::Node* first = nullptr;
  version.forEachChild(*whole, [&](const document::Node& part) {
    // Searches depth first, in the order of the children. A group without any object gives null,
    // and the search then goes on with the next child, so callers get null only if the whole tree
    // holds no object.
    if (!first) first = firstPart(version, part.id);
  });
  return first;
}

Objects inOrderOf(const Objects& order, const Objects& from, const Objects& made) {
  std::unordered_map<document::NodeId, document::NodeId> madeOf;
  // Pairs the lists by position and ignores what one has beyond the other. If an id occurs twice
  // in `from`, emplace keeps its first partner.
  for (std::size_t i = 0; i < from.size() && i < made.size(); ++i) madeOf.emplace(from[i], made[i]);
  Objects all;
  // With `from` 1, 3 and `made` 11, 13, the order 3, 1 gives 13, 11. Ids in `order` that have no
  // partner are left out.
  for (const document::NodeId id : order)
    if (const auto found = madeOf.find(id); found != madeOf.end()) all.push_back(found->second);
  return all;
}
