#include <gtest/gtest.h>

#include <qpdf/QPDF.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>

#include "filters/foreign/PdfWriter.h"
#include "platform/filters/foreign/Samples.h"

namespace foreign {

TEST(Pdf, FilesAreWholeAndCarryTheirFontsAndLayers) {
  const auto writer = makePdfWriter({.title = "Flansch"});
  drawSample(*writer);
  drawSample(*writer);
  const std::string bytes = fileOf(*writer);

  QPDF file;
  file.setSuppressWarnings(true);
  file.processMemoryFile("sample", bytes.data(), bytes.size());
  EXPECT_EQ(QPDFPageDocumentHelper(file).getAllPages().size(), 2u);
  int fonts = 0;
  for (QPDFObjectHandle object : file.getAllObjects()) {
    // Reads every stream to its end.
    if (object.isStream()) object.getStreamData(qpdf_dl_all);
    if (object.isDictionary() && object.hasKey("/FontFile2")) ++fonts;
  }
  EXPECT_EQ(fonts, 2);
  EXPECT_EQ(file.getRoot().getKey("/OCProperties").getKey("/OCGs").getArrayNItems(), 3);
  EXPECT_EQ(file.getTrailer().getKey("/Info").getKey("/Title").getUTF8Value(), "Flansch");
  EXPECT_TRUE(file.getWarnings().empty());
}

TEST(Pdf, AFullDiskIsAFailure) {
  const auto writer = makePdfWriter();
  drawSample(*writer);
  const Result written =
      writer->finish([](std::string_view) { return Result::failure("The disk is full."); });
  EXPECT_EQ(written.reason(), "The disk is full.");
}

}  // namespace foreign
