#include <algorithm>

#include "document/TransactionTable.h"
#include "module/recording/Statements.h"

namespace {

/// Sorted by type.
constexpr Statement statements[] = {
    {8, &writeNothing},
    {16, &writeOutlineColour},
    {17, &writeFill},
    {18, &writePen},
    {19, &writeOutline},
    {20, &writeCreation},
    {22, &writeCurve},
    {25, &callOnBitmaps, "Crop"},
    {28, &writePolygon},
    {29, &callOnCurves, "Curve.Closed = True"},
    {30, &callOnCurves, "Curve.Closed = False"},
    {34, &writeDelete},
    {35, &writeDuplicate},
    {36, &writeClone},
    {38, &writeContainer, "ExtractShapes"},
    {39, &writePlaceInside},
    {48, &writeMove},
    {49, &writeStretch},
    {50, &writeRotation},
    {51, &writeSkew},
    {52, &callMember, "ClearTransformations"},
    {53, &writeContainer, "EnterEditMode"},
    {54, &writeContainer, "LeaveEditMode"},
    {64, &writeEnvelope},
    {67, &callOnSelection, "ClearEffect kvtEnvelope"},
    {68, &writePerspective},
    {71, &callOnSelection, "ClearEffect kvtPerspective"},
    {72, &writeExtrusion},
    {76, &writeBlend},
    {80, &writeBlendSplit},
    {82, &writeContour},
    {92, &writeLens},
    {96, &writeAlignment},
    {97, &callMember, "OrderToFront"},
    {98, &callMember, "OrderToBack"},
    {99, &callMember, "OrderForwardOne"},
    {100, &callMember, "OrderBackOne"},
    {101, &callMember, "OrderReverse"},
    {102, &writeGroup},
    {103, &writeUngroup, "UngroupEx"},
    {105, &writeBreakApart},
    {106, &writeShaping},
    {109, &writeSeparation},
    {110, &callMember, "ConvertToCurves"},
    {112, &writeToLayer},
    {113, &writeCopyToLayer},
    {114, &writeLayerDeletion},
    {115, &writeLayerCreation},
    {116, &writeLayerEdit},
    {117, &writeAllLayers},
    {118, &writeLayerMove},
    {119, &writeLayerState},
    {123, &writeOrder, "OrderFrontOf"},
    {124, &writeOrder, "OrderBackOf"},
    {125, &writeUngroup, "UngroupAllEx"},
    {151, &writeLayerColour},
    {152, &writeName},
    {160, &writePageCreation},
    {161, &writePageDeletion},
    {162, &writePageSetup},
    {163, &writePageChange},
    {164, &writeShadow},
    {169, &writeDistortion},
    {171, &writeDistortionClearing},
    {177, &writeDataClearing},
    {178, &writeData},
    {183, &callOnSelection, "ObjectData.Clear"},
    {185, &writeFieldCreation},
    {186, &writeFieldDeletion},
    {187, &writeFieldName},
    {200, &writeBitmapSize},
    {201, &writeUnsupported, "TextMakeHTLMCompatible"},
    {239, &writeUnsupported, "BitmapColorMask"},
    {240, &writeBlendEnds},
    {241, &writeRotationCentre},
    {242, &writeCloneLinks},
    {244, &writeOverprint},
    {258, &writeBitmapEffect},
    {259, &writeAddress},
    {261, &writeToBitmap},
    {266, &writeBookmark},
    {267, &writeLock},
    {270, &writeUnsupported, "LayerCreateHTML"},
    {272, &writeUnsupported, "MoveToHTMLLayer"},
    {275, &writePlace},
    {276, &writeSize},
    {277, &writeOutlineToObject},
    {288, &writePageOrientation},
    {289, &writePageSize},
    {299, &writeTies},
    {300, &writeTies},
    {313, &writePictureLink},
    {322, &writeMatrix},
    {324, &writeToLayer},
    {327, &writePageMove},
    {333, &writeUnsupported, "MoveToAudioLayer"},
    {335, &writeRollover},
    {340, &writeTargetFrame},
    {343, &writeCopyToLayer},
    {344, &writeBitmapMode},
    {345, &writeBitmapSize},
    {347, &writeNothing},
    {356, &writeCorners},
    {401, &writeEffectClearing},
    {403, &writeSymbolCreation},
    {404, &writeSymbolPlacing},
    {408, &writeSymbolOpening},
    {411, &writeProjection},
    {413, &writeBoundary},
    {414, &writeDivision},
    {416, &writeReplacedLook},
};

void RecordOperation(VBARecord& macro, const IDrawTransaction& operation) {
  const int type = operation.type().type;
  const Done done{operation, operation.before(), operation.after(), idsOf(operation.nodes())};
  const auto statement = std::ranges::lower_bound(statements, type, {}, &Statement::type);
  const bool isThere = statement != std::end(statements) && statement->type == type;
  macro.See(done.before);
  try {
    if (isThere)
      statement->write(macro, done, statement->text);
    else
      writeUnsupported(macro, done, operation.type().name);
  } catch (const Unrecordable&) {
    // Macros know it, but not in this case: the user reads its name in menus.
    const std::string name = document::operationName(operation.GetTransactionID());
    writeUnsupported(macro, done, name.c_str());
  }
  macro.See(done.after);
  // It stays in the corner of the page.
  constexpr int onPages[] = {160, 161, 162, 163, 288, 289, 327};
  if (std::ranges::count(onPages, type) > 0) {
    const Point from = done.before.preferences().GetDrawingOrigin();
    const Point to = done.after.preferences().GetDrawingOrigin();
    macro.MoveOrigin({to.x - from.x, to.y - from.y});
  }
  macro.Tidy();
}

}  // namespace

void RecordStep(VBARecord& macro, const CTransactionMgr::Operations& step) {
  constexpr int shaping = 106, toFront = 97, behindObject = 124;
  const auto isOf = [](int type) {
    return [type](const auto& each) { return each->type().type == type; };
  };
  const auto shapings = std::ranges::count_if(step, isOf(shaping));
  for (const auto& operation : step) {
    if (operation->isAnswer()) {
      macro.Lose(operation->before(), operation->after());
      continue;
    }
    const int type = operation->type().type;
    // Macros put what they have shaped in its place themselves, as the command does.
    const bool isPlaced = shapings > 0 && (type == toFront || type == behindObject);
    if (!isPlaced) {
      RecordOperation(macro, *operation);
    } else if (shapings > 1) {
      macro.WriteUnsupported(operation->type().name);
      macro.Lose(operation->before(), operation->after());
    }
  }
}

void writeUnsupported(VBARecord& macro, const Done& done, const char* command) {
  macro.WriteUnsupported(command);
  macro.Lose(done.before, done.after);
}

void writeNothing(VBARecord&, const Done&, const char*) {}

Objects idsOf(const document::Nodes& nodes) {
  Objects ids;
  ids.reserve(nodes.size());
  for (const WNodeHandle& node : nodes) ids.push_back(node.GetStaticID());
  return ids;
}

Objects inOrderOf(const Objects& order, const Objects& from, const Objects& made) {
  std::unordered_map<document::NodeId, document::NodeId> madeOf;
  for (std::size_t i = 0; i < from.size() && i < made.size(); ++i) madeOf.emplace(from[i], made[i]);
  Objects all;
  for (const document::NodeId id : order)
    if (const auto found = madeOf.find(id); found != madeOf.end()) all.push_back(found->second);
  return all;
}
