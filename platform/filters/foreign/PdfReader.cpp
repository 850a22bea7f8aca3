/*
 * Opens a PDF from memory, completes the looks of its form fields and then lets an interpreter
 * report page after page to the port. The fields come first, because the interpreter works on the
 * same file object and so finds the looks made here. Trouble with the fields is swallowed and
 * reading goes on, while trouble with the file or its pages ends in a failure.
 */
#include "filters/foreign/PdfReader.h"

#include <algorithm>
#include <cctype>
#include <qpdf/QPDF.hh>
#include <qpdf/QPDFAcroFormDocumentHelper.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>
#include <qpdf/QUtil.hh>

#include "base/Strings.h"
#include "filters/foreign/pdf/Inflate.h"
#include "filters/foreign/pdf/Interpreter.h"
#include "filters/foreign/pdf/Lexer.h"
#include "filters/foreign/pdf/Remarks.h"
#include "names/texts/drawing.h"

namespace foreign {

/// Whether it shows something else than what its field holds by now, as far as that can be told.
static bool isOutdated(const QPDFObjectHandle& look, QPDFFormFieldObjectHelper& field) {
  const std::string value = field.getValueAsString();
  const bool isSecret = (field.getFlags() & ff_tx_password) != 0;
  // The look of a password doesn't show its value, so it is never called outdated. Other fields
  // are compared if their value is among their choices; a button has none and counts as current.
  if (field.isText() ? isSecret : std::ranges::count(field.getChoices(), value) == 0) return false;
  std::string held, shown;
  QUtil::utf8_to_win_ansi(value, held, '?');
  const std::string content = pdf::contentOf(look);
  pdf::Lexer lexer(content);
  for (pdf::Token token; lexer.next(token);)
    if (token.kind == pdf::Token::Kind::text) shown += token.text;
  // Numbers of letters in a font of its own.
  const bool isCode = std::ranges::any_of(
      shown, [](unsigned char c) { return std::iscntrl(c) && !std::isspace(c); });
  // Blanks are left out on both sides, since a look may part words by moving the pen: "Main St"
  // and the pieces "Main" and "St" count as equal.
  for (std::string* words : {&held, &shown}) std::erase_if(*words, pdf::Lexer::isBlank);
  return !isCode && shown != held;
}

/// In lines, which the library doesn't make.
static void drawLines(QPDF& file, QPDFFormFieldObjectHelper& field,
                      QPDFAnnotationObjectHelper& room) {
  // The look gets a box that begins at zero: corners 100, 200 and 300, 250 give 0, 0, 200, 50. The
  // absolute values allow for corners told in the opposite order.
  const QPDFObjectHandle::Rectangle place = room.getRect();
  const QPDFObjectHandle box = QPDFObjectHandle::newFromRectangle(
      {0, 0, std::abs(place.urx - place.llx), std::abs(place.ury - place.lly)});
  // This remark exists just to borrow the layout of remarks; it isn't added to the page.
  QPDFObjectHandle words = "<</Subtype/FreeText>>"_qpdf;
  words.replaceKey("/Rect", box);
  words.replaceKey("/Contents", field.getValue());
  words.replaceKey("/DA", QPDFObjectHandle::newString(field.getDefaultAppearance()));
  QPDFObjectHandle look = QPDFObjectHandle::newStream(&file, pdf::lookOfRemark(words));
  look.getDict().replaceKey("/BBox", box);
  look.getDict().replaceKey("/Resources", pdf::resourcesOfRemark(words));
  QPDFObjectHandle looks = QPDFObjectHandle::newDictionary();
  looks.replaceKey("/N", look);
  room.getObjectHandle().replaceKey("/AP", looks);
}

/// What a program has filled into a form may be left for others to draw.
static void drawFields(QPDF& file, const std::vector<QPDFPageObjectHelper>& pages) {
  if (!file.getRoot().getKey("/AcroForm").isDictionary()) return;
  // One exception ends the drawing of all further fields, but looks made before it stay.
  try {
    QPDFAcroFormDocumentHelper form(file);
    const bool mayBeOld = form.getNeedAppearances();
    for (const QPDFPageObjectHelper& page : pages) {
      for (QPDFAnnotationObjectHelper& room : form.getWidgetAnnotationsForPage(page)) {
        QPDFObjectHandle look = room.getAppearanceStream("/N");
        QPDFFormFieldObjectHelper field = form.getFieldForAnnotation(room);
        const bool isDrawn = look.isStream() && !(mayBeOld && isOutdated(look, field));
        if (isDrawn) continue;
        const bool isEmpty = field.getValueAsString().empty();
        // The library puts words in the place of those that are marked as such, else before them.
        const std::string old = look.isStream() ? pdf::contentOf(look) : "";
        const bool hasMark = old.find("BMC") != old.npos;
        // The old look goes if the field is empty by now, or if its words have no mark and would
        // remain beside the new ones.
        if (!old.empty() && (isEmpty || (!hasMark && old.find("Tj") != old.npos)))
          room.getObjectHandle().removeKey("/AP");
        if (isEmpty) continue;
        const bool hasLines = field.isText() && (field.getFlags() & ff_tx_multiline) != 0;
        hasLines ? drawLines(file, field, room) : field.generateAppearance(room);
      }
    }
  } catch (const std::exception&) {
    // The page itself may be sound.
  }
}

Result readPdf(std::string_view bytes, Port& port) {
  try {
    QPDF file;
    file.setSuppressWarnings(true);
    file.processMemoryFile("drawing", bytes.data(), bytes.size());
    const std::vector<QPDFPageObjectHelper> pages = QPDFPageDocumentHelper(file).getAllPages();
    if (pages.empty()) return Result::failure(texts::importEmpty);
    drawFields(file, pages);
    pdf::Interpreter interpreter(file, bytes, port);
    for (const QPDFPageObjectHelper& page : pages) interpreter.readPage(page);
    return interpreter.isComplete() ? Result() : Result::failure(texts::importTooMany);
  } catch (const QPDFExc& failure) {
    if (failure.getErrorCode() == qpdf_e_password) {
      return Result::failure(texts::importLocked);
    }
  } catch (const std::exception&) {
    // Whatever the library finds wrong is damage.
  }
  return Result::failure(texts::importDamaged);
}

}  // namespace foreign
