#include "document/operations/text/TextLog.h"

#include "base/Strings.h"
#include "names/texts/operations.h"

using document::log;
using document::Subject;

namespace {

template <class Data>
Result logFor(WNodeHandle node, int type, Data data, int id = 0) {
  ZAdadTransDoc* const document = node.GetDocument();
  return document ? log(*document, type, data, id)
                  : Result::failure(loadString(texts::operationNoText));
}

}  // namespace

Result LogTextEdit(const TEXT_GLOBALUNDORECORD& record) {
  return logFor(record.frame, 56, IDrawTextEditData{record}, 59);
}

Result LogArtisticTextEdit(const TEXT_GLOBALUNDORECORD& record) {
  return logFor(record.frame, 56, IDrawTextEditData{record});
}

Result LogTextUndoRedo(WNodeHandle frame, const TEXT_GLOBALUNDORECORD& record) {
  return logFor(frame, 328, IDrawTextUndoData{frame, record});
}

Result LogTextLinkFrames(WNodeHandle first, WNodeHandle second, WNodeHandle created,
                         WNodeHandle recorded) {
  return logFor(first, 58, IDrawTextLinkFramesData{first, second, created, recorded});
}

Result LogTextGroupLinkFrames(WNodeHandle first, WNodeHandle second, WNodeHandle created,
                              WNodeHandle recorded) {
  return logFor(first, 326, IDrawTextLinkFramesData{first, second, created, recorded});
}

Result LogTextSeparateFrames(const Subject& subject) {
  return log(subject, 60);
}

Result LogTextEditColumns(const Subject& subject, const TXT_Columns& columns) {
  IDrawTextColumnsData data{columns};
  return log(subject, 61, data);
}

Result LogTextBreakApart(const Subject& subject) {
  return log(subject, 193);
}

Result LogTextCombine(const Subject& subject) {
  return log(subject, 194);
}

Result LogTextConvertToParagraph(const Subject& subject) {
  return log(subject, 195);
}

Result LogTextConvertToArtistic(const Subject& subject) {
  return log(subject, 195, 196);
}

Result LogTextChangeCase(const Subject& subject, text::Case wanted) {
  IDrawTextChangeCaseData data{wanted};
  return log(subject, 192, data);
}

Result LogTextMakeHtml(const Subject& subject) {
  return log(subject, 201);
}

Result LogTextReplace(const Subject& subject, const TXT_Attributes& wanted,
                      const TXT_SetAttributes& change) {
  IDrawTextReplaceData data{wanted, change};
  return log(subject, 269, data);
}

Result LogTextFitToFrame(const Subject& subject) {
  return log(subject, 199);
}

Result LogTextRepel(const Subject& subject, const std::optional<CTxtRepelInfo>& wrap) {
  IDrawTextRepelData data{wrap};
  return log(subject, 197, data);
}

Result LogTextFitToPath(WNodeHandle text, WNodeHandle path, const FITTEXTDATA& fit) {
  return logFor(text, 57, IDrawTextShapeData{text, path, fit});
}

Result LogTextPlaceInsidePath(WNodeHandle text, WNodeHandle shape) {
  return logFor(text, 209, IDrawTextShapeData{text, shape, {}});
}
