#include "document/operations/text/TextLog.h"

#include "base/Strings.h"
#include "document/Making.h"
#include "document/TextFrames.h"
#include "document/TransactionTable.h"
#include "document/WrittenFigures.h"
#include "names/texts/operations.h"

using document::log;
using document::Operation;
using document::OperationWith;
using document::Subject;

namespace {

template <class Data>
Result logFor(WNodeHandle node, std::type_identity_t<OperationWith<Data>> operation, Data data) {
  ZAdadTransDoc* const document = node.GetDocument();
  return document ? log(*document, operation, data) : Result::failure(texts::operationNoText);
}

Result logChange(WNodeHandle text, Operation operation, const TextChange& change) {
  ZAdadTransDoc* const document = text.GetDocument();
  TEXT* const stream = document ? document->text(text.GetStaticID()) : nullptr;
  if (!stream || !stream->IsThere()) return Result::failure(texts::operationNoText);
  const auto work = [&](document::Work& work) {
    const auto apply = [&](TEXT& in) { return change(in, work.draft); };
    if (!stream->ChangeIn(work.draft, apply)) return document::refused(texts::operationNoText);
    work.nodes = {text.GetStaticID()};
    const TEXT_GLOBALUNDORECORD* const record = stream->GetUndoRecord();
    work.continuesLastStep = record && record->continuesTyping;
    return Result();
  };
  const Result logged = document->GetTransactionMgr()->Log(newTransaction(*document, operation),
                                                           {*document, {text}}, work);
  stream->ClearUndoRecords();
  return logged;
}

}  // namespace

Result LogTextEdit(WNodeHandle text, const TextChange& change) {
  const bool isFree = text && text.GetPathType() == document::PathType::artisticText;
  return logChange(text, isFree ? Operation::editText : Operation::typeText, change);
}

Result LogTyping(WNodeHandle text, const TextChange& change) {
  return logChange(text, Operation::type, change);
}

Result LogTextEdit(WNodeHandle text, std::shared_ptr<const text::Story> story) {
  return LogTextEdit(text, [&](TEXT&, document::Draft& draft) {
    rewrite(draft, text.GetStaticID(), story);
    return true;
  });
}

Result LogTextEdit(const TEXT_GLOBALUNDORECORD& record) {
  return logFor(record.frame, Operation::typeText, IDrawTextEditData{record});
}

Result LogArtisticTextEdit(const TEXT_GLOBALUNDORECORD& record) {
  return logFor(record.frame, Operation::editText, IDrawTextEditData{record});
}

Result LogTextUndoRedo(WNodeHandle frame, const TEXT_GLOBALUNDORECORD& record) {
  return logFor(frame, Operation::type, IDrawTextUndoData{frame, record});
}

Result LogTextLinkFrames(WNodeHandle first, WNodeHandle second, WNodeHandle created,
                         WNodeHandle recorded) {
  return logFor(first, Operation::linkFrames,
                IDrawTextLinkFramesData{first, second, created, recorded});
}

Result LogTextSeparateFrames(const Subject& subject) {
  return log(subject, Operation::separateFrames);
}

Result LogTextEditColumns(const Subject& subject, const Each<TXT_Columns>& each) {
  IDrawTextColumnsData data{each};
  return log(subject, Operation::columns, data);
}

Outcome<document::Nodes> LogTextBreakApart(const Subject& subject) {
  return document::make(subject, Operation::breakTextApart);
}

Outcome<document::Nodes> LogTextCombine(const Subject& subject) {
  return document::make(subject, Operation::combineTexts);
}

Result LogTextConvertToParagraph(const Subject& subject) {
  return log(subject, Operation::convertToParagraph);
}

Result LogTextConvertToArtistic(const Subject& subject) {
  return log(subject, Operation::convertToArtistic);
}

Result LogTextChangeCase(const Subject& subject, text::Case wanted) {
  IDrawTextChangeCaseData data{wanted};
  return log(subject, Operation::changeCase, data);
}

Result LogTextMakeHtml(const Subject& subject) {
  return log(subject, Operation::makeWebText);
}

Result LogTextReplace(const Subject& subject, const TXT_Attributes& wanted,
                      const TXT_SetAttributes& change) {
  IDrawTextReplaceData data{wanted, change};
  return log(subject, Operation::replaceText, data);
}

Result LogTextFitToFrame(const Subject& subject) {
  return log(subject, Operation::fitTextToFrame);
}

Result LogTextRepel(const Subject& subject, const Each<CTxtRepelInfo>& each) {
  IDrawTextRepelData data{each};
  return log(subject, Operation::wrapText, data);
}

Result LogTextFitToPath(WNodeHandle text, WNodeHandle path, const FITTEXTDATA& fit) {
  return logFor(text, Operation::fitTextToPath, IDrawTextShapeData{text, path, fit});
}

Result LogTextPlaceInsidePath(WNodeHandle text, WNodeHandle shape) {
  return logFor(text, Operation::placeTextInside, IDrawTextShapeData{text, shape, {}});
}
