// What macros write into files, and take from them.
#include <fstream>

#include "base/Files.h"
#include "src/automation/MacroAnswer.h"

namespace {

struct FilesTest : MacroTest {
  std::string path(const char* name) const { return (program.home() / name).string(); }
  /// Runs the lines, in which %NAME% stands for a file in the user's folder.
  std::string answerIn(std::string lines, std::vector<macros::StoredModule> others = {}) {
    // The signs must come in pairs, so these macros cannot use % for anything else. The quotes are
    // put in here: %a.plx% becomes a complete string literal, and the lines must not add their
    // own.
    for (std::size_t at = lines.find('%'); at != std::string::npos; at = lines.find('%', at)) {
      const std::size_t end = lines.find('%', at + 1);
      const std::string file = "\"" + path(lines.substr(at + 1, end - at - 1).c_str()) + "\"";
      lines.replace(at, end + 1 - at, file);
      // Goes on behind the inserted path, so that a % within the path is not taken for the start
      // of another name.
      at += file.size();
    }
    return answerOf(lines, std::move(others));
  }
  // A file that is missing or cannot be read gives an empty string; some tests use this to see
  // that nothing was written.
  std::string content(const char* name) const {
    const auto read = readFile(program.home() / name, 1 << 22);
    return read ? *read : std::string();
  }

  // What the tests need from the head of a PNG file: size in pixels, colour type, and number of
  // palette entries, 0 if there is no palette.
  struct Png {
    int width, height, kind, colours;
  };
  Png png(const char* name) const {
    const std::string data = content(name);
    // Too short for a head: all members are 0, so the comparisons fail instead of reading past the
    // end.
    if (data.size() < 30) return {};
    const auto number = [&](std::size_t at) {
      // PNG numbers have their highest byte first. Without the casts, bytes from 128 on could
      // become negative where char is signed and spoil the bits above them.
      return std::uint8_t(data[at]) << 24 | std::uint8_t(data[at + 1]) << 16 |
             std::uint8_t(data[at + 2]) << 8 | std::uint8_t(data[at + 3]);
    };
    // The head has fixed places: width at 16, height at 20, colour type at 25. The palette has
    // none and is sought by its name; its length stands in the four bytes before that, at three
    // bytes a colour, so a length of 12 means 4 colours.
    const std::size_t palette = data.find("PLTE");
    return {number(16), number(20), data[25],
            palette == std::string::npos ? 0 : number(palette - 4) / 3};
  }
};

// Colour types as the PNG format numbers them, to be compared with Png::kind.
constexpr int trueColour = 2, ofPalette = 3;

}  // namespace

TEST_F(FilesTest, AnImportedDrawingIsSavedInTheProgramsOwnFormatFromThenOn) {
  std::ofstream(path("one.svg"))
      << "<svg xmlns='http://www.w3.org/2000/svg' width='90' height='90'>"
         "<rect x='9' y='9' width='50' height='50'/></svg>";
  // The layer is created after SaveAs, so it is found again only if the plain Save went to two.plx
  // and not back to the SVG file.
  EXPECT_EQ(answerIn("With OpenDocument(%one.svg%)\n.SaveAs %two.plx%\n"
                     ".ActivePage.CreateLayer \"Notes\"\n.Save\n.Close\nEnd With\n"
                     "With OpenDocument(%two.plx%)\n"
                     "Answer = .ActivePage.Layers(\"Notes\").Name\nEnd With"),
            "Notes");
  // An SVG file would begin with this sign.
  EXPECT_NE(content("two.plx").front(), '<');
  // Nobody is asked about a drawing that was only needed for a while.
  EXPECT_EQ(answerIn("With OpenDocument(%two.plx%)\nKill %two.plx%\n.Close\nEnd With\n"
                     "Answer = Documents.Count"),
            "1");
}

TEST_F(FilesTest, WhatOtherFormatsNumberAnewIsNoLongerHeld) {
  std::ofstream(path("one.svg"))
      << "<svg xmlns='http://www.w3.org/2000/svg' width='90' height='90'>"
         "<rect x='9' y='9' width='50' height='50'/></svg>";
  // Revert reads the SVG file again, so the duplicate is gone and one shape is left. The variable
  // s does not pass to the new shape in the same place; using it is an error with a text of its
  // own.
  EXPECT_EQ(answerIn(R"(Dim d As Document, s As Shape
Set d = OpenDocument(%one.svg%): Set s = d.ActiveLayer.Shapes(1): s.Duplicate: d.Revert
Answer = d.ActiveLayer.Shapes.Count & " "
On Error Resume Next: s.Delete: Answer = Answer & Err.Description)"),
            "1 What this object stands for is gone.");
  // The same with the program's own format: after Revert the variable still stands for the very
  // same shape, although the shape had been moved in between.
  EXPECT_EQ(answerIn(R"(Dim d As Document, s As Shape
Set d = OpenDocument(%one.svg%): d.SaveAs %two.plx%: Set s = d.ActiveLayer.Shapes(1)
s.Move 50, 0: d.Revert: Answer = s Is d.ActiveLayer.Shapes(1))"),
            "True");
}

TEST_F(FilesTest, SymbolsLeaveAsBlocksThatAreDrawnOnce) {
  // The ellipse becomes a symbol and is then duplicated, which makes two shapes on the page from
  // one definition.
  EXPECT_EQ(
      answerIn("ActiveLayer.CreateEllipse(0, 20, 20, 0).ConvertToSymbol(\"Bolt\").Duplicate 50, 0\n"
               "ActiveDocument.Export %bolts.dxf%, 1296: Answer = ActivePage.Shapes.Count"),
      "2");
  const std::string file = content("bolts.dxf");
  const auto count = [&file](std::string_view words) {
    int found = 0;
    // The search goes on one character after each find, and stops when find answers npos.
    for (std::size_t at = 0; (at = file.find(words, at)) != file.npos; ++at) ++found;
    return found;
  };
  // In DXF a group code stands on a line before its value; 2 introduces the name. One block is
  // defined and two references name it.
  EXPECT_EQ(count("AcDbBlockBegin\n2\nBolt"), 1);
  EXPECT_EQ(count("AcDbBlockReference\n2\nBolt\n"), 2);
}

/// Other programs measure anew what is written as a measure.
TEST_F(FilesTest, AnEnlargedDetailTellsTheSizeOfItsOriginalInDxfFilesToo) {
  // The rectangle is 40 wide and its enlarged copy 80. The dimension in the copy must still say
  // 40.
  EXPECT_EQ(answerIn(R"(Dim a As Shape, r As New ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 20, 40, 0): r.Add a
r.Add ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), 20, 30, _
  ShowUnits:=False)
r.Group.Clone(60, 0).Stretch 2, 2: ActiveDocument.Export %detail.dxf%, 1296)"),
            "");
  const std::string file = content("detail.dxf");
  // Group code 1 holds the text of a dimension. Left empty, the reader puts in what it measures,
  // which is right for the original; the detail needs its 40 written out, or it would show 80.
  EXPECT_NE(file.find("\n1\n\n3\nStandard"), file.npos) << "the original";
  EXPECT_NE(file.find("\n1\n40\n3\nStandard"), file.npos) << "the detail";
}

TEST_F(FilesTest, AlignedLinesComeBackFromDxfWhereTheyWere) {
  // Only the distance between text and rectangle is compared, so a shift of the whole drawing
  // would not matter. Shapes count from the newest, which makes the rectangle 1 and the text 2.
  // The unit is set because the opened drawing need not have the one in which x was measured.
  EXPECT_EQ(answerIn(R"(Dim s As Shape, x
Set s = ActiveLayer.CreateArtisticText(140, 85, "Turn" & vbCr & "and lock", Size:=40, Alignment:=2)
x = s.PositionX - ActiveLayer.CreateRectangle(10, 20, 20, 10).PositionX
ActiveDocument.Export %a.dxf%, 1296
With OpenDocument(%a.dxf%)
.Unit = kvtMillimeter: Check .ActiveLayer.Shapes(2).PositionX - .ActiveLayer.Shapes(1).PositionX, x
End With)"),
            "");
}

TEST_F(FilesTest, RoundLinesComeBackWithoutCorners) {
  // One digit for each node: the ellipse comes back as four nodes, all of the same type. A corner
  // among them would show as another digit.
  EXPECT_EQ(answerIn(R"(Dim n
ActiveLayer.CreateEllipse 0, 40, 40, 0
ActiveDocument.Export %round.svg%, kvtSVG
For Each n In OpenDocument(%round.svg%).ActivePage.Shapes(1).Curve.Nodes
Answer = Answer & n.Type
Next)"),
            "1111");
}

TEST_F(FilesTest, PatternsKnowTheirFiles) {
  std::ofstream(path("tile.svg")) << "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'>"
                                     "<rect width='5' height='5'/></svg>";
  // FileName must be a path that Load can take again, not merely a name for display.
  EXPECT_EQ(answerIn(R"(Dim p As PatternFill
Set p = ActiveLayer.CreateRectangle(0, 20, 20, 0).Fill.ApplyPatternFill(kvtFullColorPattern, %tile.svg%)
Answer = p.Load(p.FileName))"),
            "True");
}

TEST_F(FilesTest, PicturesComeBackAsLargeAsTheyWere) {
  // Halving the size after the conversion gives the picture a resolution other than the 24 it was
  // made with. The PNG file has to carry it, or the imported picture would come out in another
  // size.
  EXPECT_EQ(answerIn(R"(Dim s As Shape, w As Double
ActiveLayer.CreateRectangle(0, 20, 20, 0).Fill.UniformColor = CreateRGBColor(9, 9, 9)
Set s = ActiveShape.ConvertToBitmap(24): s.Stretch 0.5: w = s.SizeWidth
s.Bitmap.SaveAs(%a.png%, kvtPNG).Finish
ActiveLayer.Import %a.png%: Answer = Round(ActiveShape.SizeWidth - w, 1))"),
            "0");
}

TEST_F(FilesTest, WhatCannotBeSavedIsAnErrorAndAsksNobody) {
  // First a folder that does not exist, then one that does, and last the same folder after it was
  // removed under the open drawing. The 1 says that the message begins with the words sought. A
  // failed Save must leave Modified true, or the changes would pass for saved.
  EXPECT_EQ(answerIn(R"(On Error Resume Next
ActiveDocument.SaveAs %none/a.plx%: Answer = InStr(Err.Description, "Nothing can be written") & " "
Err.Clear: MkDir %folder%: ActiveDocument.SaveAs %folder/a.plx%: Answer = Answer & Err.Number & " "
ActiveLayer.CreateRectangle 0, 10, 10, 0: Kill %folder/a.plx%: RmDir %folder%
ActiveDocument.Save: Answer = Answer & (Err.Number <> 0) & ActiveDocument.Modified)"),
            "1 0 TrueTrue");
}

TEST_F(FilesTest, ADrawingThatIsOpenKeepsWhatHasNotBeenSaved) {
  // The file on the disk has no shape. The answer 1 shows that OpenDocument hands out the drawing
  // already open, with its rectangle, instead of reading the file anew.
  EXPECT_EQ(answerIn(R"(ActiveDocument.SaveAs %a.plx%
ActiveLayer.CreateRectangle 0, 10, 10, 0
Answer = OpenDocument(%a.plx%).ActiveLayer.Shapes.Count)"),
            "1");
}

TEST_F(FilesTest, NothingSelectedIsNoReasonToWriteEverything) {
  // Err.Clear between the two attempts makes sure that the second True comes from Export and not
  // from the earlier error.
  EXPECT_EQ(answerIn(R"(Dim o As New StructSaveAsOptions
ActiveLayer.CreateRectangle 0, 10, 10, 0
ActiveDocument.ClearSelection: o.Range = kvtSelection
On Error Resume Next
ActiveDocument.SaveAs %a.plx%, o: Answer = (Err.Number <> 0): Err.Clear
ActiveDocument.Export %a.svg%, kvtSVG, kvtSelection: Answer = Answer & (Err.Number <> 0))"),
            "TrueTrue");
  // An error alone is not enough: no contents may have been written either.
  EXPECT_TRUE(content("a.plx").empty() && content("a.svg").empty());
}

TEST_F(FilesTest, PicturesAreExportedAsTheirOptionsSay) {
  // The options are changed step by step and each export inherits what was set before. Untouched,
  // they ask for image type 3, which gives a palette. ExportBitmap only prepares: Dir finds no
  // late.png until Finish is called.
  EXPECT_EQ(answerIn(R"(Dim o As New StructExportOptions, p As New StructPaletteOptions, s As Shape
Set s = ActiveLayer.CreateRectangle(0, 20, 40, 0): s.Fill.ApplyUniformFill CreateRGBColor(250, 0, 0)
ActiveDocument.CreateSelection s
Check o.ImageType & o.MaintainLayers, "3False"
o.Width = 100: o.Height = 100
ActiveDocument.Export %usual.png%, kvtPNG, kvtSelection, o
o.ImageType = kvtRGBColorImage
ActiveDocument.Export %stretched.png%, kvtPNG, kvtSelection, o
o.MaintainAspect = True
ActiveDocument.Export %fitting.png%, kvtPNG, kvtSelection, o
o.ImageType = kvtPalettedImage: p.NumColors = 4
ActiveDocument.Export %few.png%, kvtPNG, kvtSelection, o, p
With ActiveDocument.ExportBitmap(%late.png%, kvtPNG, kvtSelection, kvtRGBColorImage, 30, 15)
Answer = Dir(%late.png%) = "": .Finish
End With)"),
            "True");
  const Png stretched = png("stretched.png"), fitting = png("fitting.png"), few = png("few.png");
  EXPECT_EQ(stretched.width, 100);
  EXPECT_EQ(stretched.height, 100);
  EXPECT_EQ(png("usual.png").kind, ofPalette);
  EXPECT_EQ(stretched.kind, trueColour);
  EXPECT_EQ(fitting.width, 100);
  // The rectangle is 40 by 20, so keeping its proportions within 100 by 100 gives 100 by 50. One
  // pixel is allowed for rounding.
  EXPECT_NEAR(fitting.height, 50, 1);
  EXPECT_EQ(few.kind, ofPalette);
  // NumColors is an upper limit; a picture of few colours may need fewer.
  EXPECT_LE(few.colours, 4);
  EXPECT_EQ(png("late.png").width, 30);
}

TEST_F(FilesTest, PicturesAreCroppedAndResampledOnTheWayIn) {
  // The page is 200 pixels wide. A crop to 100 is half as wide in the drawing, 0.5, while
  // resampling to 50 keeps the size and changes only the pixels, 1. The handler in Cutter
  // overrides the crop: a quarter of 200 is 50. With HandlerData at 1 it cancels, which the macro
  // sees as an error, as it does a missing file.
  EXPECT_EQ(answerIn(R"(Dim o As New StructImportOptions, s As Shape, whole As Double
With ActiveDocument.ExportBitmap(%page.png%, kvtPNG, kvtCurrentPage, kvtGrayscaleImage, 200, 100)
.Finish
End With
ActiveLayer.Import %page.png%, 774 ' It is no JPEG file, but comes in all the same.
Set s = ActiveSelection.Shapes(1): whole = s.SizeWidth
o.Mode = kvtImportCrop: o.CropLeft = 50: o.CropTop = 20: o.CropWidth = 100: o.CropHeight = 50
ActiveLayer.Import %page.png%, 0, o: Set s = ActiveSelection.Shapes(1)
Answer = Round(s.SizeWidth / whole, 2) & " "
o.Mode = kvtImportResample: o.ResampleWidth = 50: o.ResampleHeight = 25
ActiveLayer.ImportEx(%page.png%, kvtPNG, o).Finish: Set s = ActiveSelection.Shapes(1)
Answer = Answer & Round(s.SizeWidth / whole, 2) & " "
Set o.CropHandler = New Cutter: o.Mode = kvtImportCrop: ActiveLayer.Import %page.png%, 0, o
Answer = Answer & ActiveSelection.Shapes(1).Bitmap.SizeWidth & " ": o.HandlerData = 1
On Error Resume Next: ActiveLayer.Import %page.png%, 0, o: Answer = Answer & (Err.Number <> 0)
Err.Clear: ActiveLayer.Import %none.png%, 0, o: Answer = Answer & (Err.Number <> 0))",
                     {{.name = "Cutter",
                       .kind = macros::StoredModule::Kind::classModule,
                       .text = "Public Sub Cut(part, isCancelled)\n"
                               "part.CropWidth = part.ImageWidth / 4: part.CropLeft = 10\n"
                               "isCancelled = part.HandlerData = 1\nEnd Sub\n"}}),
            "0.5 1 50 TrueTrue");
}

TEST_F(FilesTest, ADrawingThatPassesForTextIsReadAsTheMacroSays) {
  // Long remark first, so that the svg element stands more than 5000 characters into a file that
  // is named as text. The filter given by the macro has to decide, and the result must not be a
  // text shape.
  EXPECT_EQ(answerIn(R"(Open %remarks.txt% For Output As #1
Print #1, "<!--" & String(5000, ".") & "--><svg><rect width='9' height='9'/></svg>": Close #1
ActiveLayer.Import %remarks.txt%, kvtSVG
Answer = ActiveSelection.Shapes(1).Type = kvtTextShape)"),
            "False");
}

TEST_F(FilesTest, ImportedTextKeepsAsMuchOfItsLookAsIsWanted) {
  // RTF gives sizes in half points, so fs60 is 30. Formatting 0 keeps font, size and bold; 1 keeps
  // none of them and falls back to 12; 2 keeps bold but neither font nor size.
  EXPECT_EQ(answerIn(R"(Dim o As New StructImportOptions, i As Integer
Open %words.rtf% For Output As #1
Print #1, "{\rtf1{\fonttbl{\f0 Noto Serif;}}\f0\fs60\b Turn}": Close #1
For i = 0 To 2
o.TextFormatting = i: ActiveLayer.Import %words.rtf%, kvtRTF, o
With ActiveSelection.Shapes(1).Text.Story
Answer = Answer & (.Font = "Noto Serif") & .Size & .Bold & " "
End With: Next)"),
            "True30True False12False False12True ");
}

TEST_F(FilesTest, AnImportedTableGetsTheLinesThatAreWanted) {
  // Only the outlines 0 and 3 are tried. The curves are counted before each import because the
  // first table stays on the page; the differences are none for 0 and one for 3.
  EXPECT_EQ(answerIn(R"(Dim o As New StructImportOptions, i As Integer, before As Long
Open %parts.rtf% For Output As #1
Print #1, "{\rtf1\trowd\cellx2000\cellx4000\pard\intbl Bolt\cell 100\cell\row}": Close #1
For i = 0 To 3 Step 3
o.TableOutline = i: before = ActivePage.Shapes.FindShapes(, kvtCurveShape).Count
ActiveLayer.Import %parts.rtf%, kvtRTF, o
Answer = Answer & ActivePage.Shapes.FindShapes(, kvtCurveShape).Count - before & " "
Next)"),
            "0 1 ");
}

TEST_F(FilesTest, ADrawingIsPrintedAsItsSettingsSay) {
  // The first Print stands before any On Error, so printing the empty drawing must not raise one.
  // The settings are fetched anew after printing and still hold "1, 3", 2 and True. Then come
  // three errors: an unknown printer, page 7 of three, and printing to a file without a name,
  // whose message must mention FileName.
  EXPECT_EQ(answerIn(R"(ActiveDocument.Print
ActiveLayer.CreateRectangle 0, 10, 10, 0: ActiveDocument.AddPages 2
With ActiveDocument.PrintSettings
.PrintToFile = True: .FileName = %plate.pdf%: .PrintRange = prnPageRange: .PageRange = "1, 3"
.Prepress.CropMarks = True: .Options.ColorMode = prnModeGrayscale: .Copies = 2
End With
ActiveDocument.Print
With ActiveDocument.PrintSettings
Answer = .PageRange & .Copies & .Prepress.CropMarks: .PageRange = "7"
On Error Resume Next: .SelectPrinter "none": Answer = Answer & (Err.Number <> 0)
End With
Err.Clear: ActiveDocument.Print: Answer = Answer & (Err.Number <> 0)
Err.Clear: ActiveDocument.PrintSettings.PageRange = "1": ActiveDocument.PrintSettings.FileName = ""
ActiveDocument.Print: Answer = Answer & (InStr(Err.Description, "FileName") > 0))"),
            "1, 32TrueTrueTrueTrue");
  // PDF files begin with this mark. The text does not pass through answerIn, so its % stays as it
  // is.
  EXPECT_EQ(content("plate.pdf").substr(0, 4), "%PDF");
}

TEST_F(FilesTest, WhatAMacroHasSelectedOnAnotherPageIsPrinted) {
  // The first round prints a selection on page 1 while the added page is active, the second after
  // page 1 was activated. The order of the two names matters, as Activate stands at the end of the
  // loop.
  EXPECT_EQ(answerIn(R"(Dim file
ActiveLayer.CreateArtisticText 20, 100, "Pump": ActiveDocument.AddPages 1
For Each file In Array(%there.pdf%, %here.pdf%)
ActiveDocument.Pages(1).Shapes(1).CreateSelection
With ActiveDocument.PrintSettings
.PrintToFile = True: .FileName = file: .PrintRange = prnSelection
End With
ActiveDocument.PrintOut: ActiveDocument.Pages(1).Activate
Next)"),
            "");
  // Compared by size, as both files should show the same text; a file in which it was missing
  // would be expected to differ by more.
  EXPECT_NEAR(double(content("there.pdf").size()), double(content("here.pdf").size()), 100);
}
