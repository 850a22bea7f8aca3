#include "filters/foreign/PdfReader.h"

#include <qpdf/QPDF.hh>
#include <qpdf/QPDFAcroFormDocumentHelper.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>

#include "base/Strings.h"
#include "filters/foreign/pdf/Inflate.h"
#include "filters/foreign/pdf/Interpreter.h"
#include "names/texts/drawing.h"

namespace foreign {

static bool showsWords(const QPDFObjectHandle& look) {
  const std::string content = pdf::contentOf(look);
  return content.find("Tj") != content.npos || content.find("TJ") != content.npos;
}

/// What a program has filled into a form may be left for others to draw.
static void drawFields(QPDF& file, const std::vector<QPDFPageObjectHelper>& pages) {
  if (!file.getRoot().getKey("/AcroForm").isDictionary()) return;
  try {
    QPDFAcroFormDocumentHelper form(file);
    const bool mayBeOld = form.getNeedAppearances();
    for (const QPDFPageObjectHelper& page : pages) {
      for (QPDFAnnotationObjectHelper& room : form.getWidgetAnnotationsForPage(page)) {
        QPDFObjectHandle look = room.getAppearanceStream("/N");
        const bool isDrawn = look.isStream() && (!mayBeOld || showsWords(look));
        QPDFFormFieldObjectHelper field = form.getFieldForAnnotation(room);
        if (!isDrawn && !field.getValueAsString().empty()) field.generateAppearance(room);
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
