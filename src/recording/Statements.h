// What macros say of each kind of operation: one table for all. Whatever has no statement there, or
// none in this case, leaves a comment that says so.
#pragma once

#include "document/CTransactionMgr.h"
#include "document/MeasuringGround.h"
#include "document/NodeIds.h"
#include "module/recording/VBARecord.h"
#include "module/selection/text/OtherWords.h"

using document::idsOf;

/// An operation that was done, for the statements that do it again.
struct Done {
  const IDrawTransaction& operation;
  const document::Version& before;
  const document::Version& after;
  /// What it worked on.
  Objects objects;

  template <class Data>
  const Data& as() const {
    return *operation.data<Data>();
  }
};

using WriteStatement = void (*)(VBARecord& macro, const Done& done, const char* text);

struct Statement {
  document::Operation operation;
  WriteStatement write;
  const char* text = "";
};

/// Writes what does all operations of a step again, or comments. What types goes on to `end`.
void RecordStep(VBARecord& macro, const CTransactionMgr::Operations& step,
                const document::Version* end = nullptr);
/// In all texts that the user could change, wherever the words stand there.
void RecordReplacing(VBARecord& macro, const ReplacedWords& replaced);
/// These were all that was locked, and are selected now.
void RecordUnlockingAll(VBARecord& macro, const Objects& objects);

// The functions of the table. They find the macro looking at the drawing before the operation, and
// throw Unrecordable before they write anything.

/// One member of all objects, or of each that is of the right kind.
void callMember(VBARecord& macro, const Done& done, const char* member);
void callOnSelection(VBARecord& macro, const Done& done, const char* member);
void callOnCurves(VBARecord& macro, const Done& done, const char* member);
void callOnBitmaps(VBARecord& macro, const Done& done, const char* member);
void writeUnsupported(VBARecord& macro, const Done& done, const char* command);
void writeNothing(VBARecord& macro, const Done& done, const char*);

void writeMove(VBARecord& macro, const Done& done, const char*);
void writePlace(VBARecord& macro, const Done& done, const char*);
void writeRotation(VBARecord& macro, const Done& done, const char*);
void writeSkew(VBARecord& macro, const Done& done, const char*);
void writeStretch(VBARecord& macro, const Done& done, const char*);
void writeSize(VBARecord& macro, const Done& done, const char*);
void writeMatrix(VBARecord& macro, const Done& done, const char*);
void writeRotationCentre(VBARecord& macro, const Done& done, const char*);
void writeAlignment(VBARecord& macro, const Done& done, const char*);
void writeCorners(VBARecord& macro, const Done& done, const char*);

void writeDelete(VBARecord& macro, const Done& done, const char*);
void writeDuplicate(VBARecord& macro, const Done& done, const char*);
void writeClone(VBARecord& macro, const Done& done, const char*);
void writeOrder(VBARecord& macro, const Done& done, const char* member);
void writeGroup(VBARecord& macro, const Done& done, const char*);
void writeUngroup(VBARecord& macro, const Done& done, const char* member);
void writeBreakApart(VBARecord& macro, const Done& done, const char*);
void writeReplacement(VBARecord& macro, const Done& done, const char*);
void writeShaping(VBARecord& macro, const Done& done, const char*);
void writeSeparation(VBARecord& macro, const Done& done, const char*);
void writeOutlineToObject(VBARecord& macro, const Done& done, const char*);
void writeLock(VBARecord& macro, const Done& done, const char*);
void writeCloneLinks(VBARecord& macro, const Done& done, const char*);
void writePlaceInside(VBARecord& macro, const Done& done, const char*);
void writeContainer(VBARecord& macro, const Done& done, const char* member);
void writeSymbolOpening(VBARecord& macro, const Done& done, const char*);
void writeRollover(VBARecord& macro, const Done& done, const char*);

void writeCreation(VBARecord& macro, const Done& done, const char*);
void writePolygon(VBARecord& macro, const Done& done, const char*);
void writeMeasures(VBARecord& macro, const Done& done, const char*);
void writeTies(VBARecord& macro, const Done& done, const char*);
void writeCurve(VBARecord& macro, const Done& done, const char*);

void writeText(VBARecord& macro, const Done& done, const char*);
void writeTextShape(VBARecord& macro, const Done& done, const char*);
void writeTextKind(VBARecord& macro, const Done& done, const char*);
void writeFrameLink(VBARecord& macro, const Done& done, const char*);
void writeFrameSeparation(VBARecord& macro, const Done& done, const char*);
void writeColumns(VBARecord& macro, const Done& done, const char*);
void writeCase(VBARecord& macro, const Done& done, const char*);
void writeCombinedTexts(VBARecord& macro, const Done& done, const char*);
void writeFitToFrame(VBARecord& macro, const Done& done, const char*);
void writeWrap(VBARecord& macro, const Done& done, const char*);
/// One member of each text, whatever number of frames it has.
void callOnTexts(VBARecord& macro, const Done& done, const char* member);

void writeFill(VBARecord& macro, const Done& done, const char*);
void writeOutlineColour(VBARecord& macro, const Done& done, const char*);
void writePen(VBARecord& macro, const Done& done, const char*);
void writeOutline(VBARecord& macro, const Done& done, const char*);
void writeOverprint(VBARecord& macro, const Done& done, const char*);
void writeReplacedLook(VBARecord& macro, const Done& done, const char*);

void writeLayerCreation(VBARecord& macro, const Done& done, const char*);
void writeLayerDeletion(VBARecord& macro, const Done& done, const char*);
void writeLayerEdit(VBARecord& macro, const Done& done, const char*);
void writeLayerMove(VBARecord& macro, const Done& done, const char*);
void writeLayerState(VBARecord& macro, const Done& done, const char*);
void writeLayerColour(VBARecord& macro, const Done& done, const char*);
void writeAllLayers(VBARecord& macro, const Done& done, const char*);
void writeName(VBARecord& macro, const Done& done, const char*);
void writeToLayer(VBARecord& macro, const Done& done, const char*);
void writeCopyToLayer(VBARecord& macro, const Done& done, const char*);

void writePageCreation(VBARecord& macro, const Done& done, const char*);
void writePageDeletion(VBARecord& macro, const Done& done, const char*);
void writePageMove(VBARecord& macro, const Done& done, const char*);
void writePageSetup(VBARecord& macro, const Done& done, const char*);
void writePageSize(VBARecord& macro, const Done& done, const char*);
void writePageOrientation(VBARecord& macro, const Done& done, const char*);
void writePageChange(VBARecord& macro, const Done& done, const char*);

void writeBlend(VBARecord& macro, const Done& done, const char*);
void writeBlendEnds(VBARecord& macro, const Done& done, const char*);
void writeBlendSplit(VBARecord& macro, const Done& done, const char*);
void writeContour(VBARecord& macro, const Done& done, const char*);
void writeShadow(VBARecord& macro, const Done& done, const char*);
void writeExtrusion(VBARecord& macro, const Done& done, const char*);
/// Of the objects those that have other colours now.
void writeRecolouredEffects(VBARecord& macro, const Done& done);
void writeDistortion(VBARecord& macro, const Done& done, const char*);
void writeDistortionClearing(VBARecord& macro, const Done& done, const char*);
void writePerspective(VBARecord& macro, const Done& done, const char*);
void writeEnvelope(VBARecord& macro, const Done& done, const char*);
void writeLens(VBARecord& macro, const Done& done, const char*);
void writeEffectClearing(VBARecord& macro, const Done& done, const char*);

void writePictureLink(VBARecord& macro, const Done& done, const char*);
void writeToBitmap(VBARecord& macro, const Done& done, const char*);
void writeBitmapSize(VBARecord& macro, const Done& done, const char*);
void writeBitmapEffect(VBARecord& macro, const Done& done, const char*);
void writeBitmapMode(VBARecord& macro, const Done& done, const char*);

void writeProjection(VBARecord& macro, const Done& done, const char*);
void writeDivision(VBARecord& macro, const Done& done, const char*);
void writeBoundary(VBARecord& macro, const Done& done, const char*);
void writeSymbolCreation(VBARecord& macro, const Done& done, const char*);
void writeSymbolPlacing(VBARecord& macro, const Done& done, const char*);

void writeAddress(VBARecord& macro, const Done& done, const char*);
void writeBookmark(VBARecord& macro, const Done& done, const char*);
void writeTargetFrame(VBARecord& macro, const Done& done, const char*);

void writeFieldCreation(VBARecord& macro, const Done& done, const char*);
void writeFieldDeletion(VBARecord& macro, const Done& done, const char*);
void writeFieldName(VBARecord& macro, const Done& done, const char*);
void writeData(VBARecord& macro, const Done& done, const char*);
void writeDataClearing(VBARecord& macro, const Done& done, const char*);

// What several of them need.

/// The call that makes a text, and what has come of it then. Nothing for texts in several frames,
/// and for upright ones where others are not.
struct NewText {
  std::string call;
  std::shared_ptr<const text::Story> story;
  text::Frame frame;
};
std::optional<NewText> callForText(const VBARecord& macro, const document::Node& text);
/// Where letters or paragraphs look otherwise than `made`.
void writeLookOfText(VBARecord& macro, const document::Node& text, const text::Story& made);
/// False for a text in a shape that macros give none, since it holds another one.
bool canFill(const document::Version& version, const document::Node& text);
/// What a new text runs along or fills, and how its frame differs from that which was made.
void writeNewFrame(VBARecord& macro, const document::Node& text, const text::Frame& made);
/// Columns, and where the lines stand in it.
void writeFrame(VBARecord& macro, const document::Node& text, const text::Frame& before);
/// What a step on the text has done to its frame.
void writeFrameChange(VBARecord& macro, const Done& done, const document::Node& before,
                      const document::Node& now);

/// With those that went along with the words that they hold: macros that name words alone leave it
/// where it is.
Objects withShapes(const Done& done, Objects objects);
/// Those of these copies, in their order. The user copies words and the shapes that they fill
/// together, whichever he has selected, while macros copy what they name. `isStacked`: with their
/// effects, the hindmost first.
Objects originalsOf(const Done& done, const Objects& copies, bool isStacked = false);
/// Gives the copies that an operation has left of the objects a name: it is carried out on them.
/// Nothing for an operation on the objects themselves.
Objects copied(VBARecord& macro, const Done& done, const document::Nodes& copies);
/// Of a group or a symbol the hindmost object in it, which lies and looks like the others; null
/// when there is none.
const document::Node* firstPart(const document::Version& version, document::NodeId node);
/// No matrix tells what becomes of labels that come along on a drawing plane.
void needNoLabels(const Done& done, const document::MeasuringGround& ground);
/// About a place that is told from the zero point, wherever other paper has that.
void transformBy(VBARecord& macro, const Objects& objects, const Matrix& m);
/// The same about a place of the objects, which goes along with them.
void transformInPlace(VBARecord& macro, const Done& done, const Objects& objects, const Matrix& m);
/// Objects that come of others, in the order in which the macro gets them: `made[i]` of
/// `from[i]`.
Objects inOrderOf(const Objects& order, const Objects& from, const Objects& made);
