#include "filters/foreign/PdfReader.h"

#include <qpdf/QPDF.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>

#include "base/Strings.h"
#include "filters/foreign/pdf/Interpreter.h"
#include "names/texts/drawing.h"

namespace foreign {

Result readPdf(std::string_view bytes, Port& port) {
  try {
    QPDF file;
    file.setSuppressWarnings(true);
    file.processMemoryFile("drawing", bytes.data(), bytes.size());
    const std::vector<QPDFPageObjectHelper> pages = QPDFPageDocumentHelper(file).getAllPages();
    if (pages.empty()) return Result::failure(texts::importEmpty);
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
