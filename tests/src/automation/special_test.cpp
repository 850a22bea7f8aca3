// Guidelines, clones, containers, connectors and symbols in macros, and what is asked of the
// selection.
#include <gtest/gtest.h>

#include "base/Files.h"
#include "document/operations/Symbols.h"
#include "module/links/EmbeddedObjects.h"
#include "module/symbols/ISymbolManager.h"
#include "src/automation/MacroAnswer.h"

namespace {

// Runs short macros and compares what each leaves in `Answer`, mostly values joined without
// separators, with the expected text. When a line fails, the answer is the number of that line,
// counted from the first line of the whole macro, and the message. The drawing stays from one
// macro to the next within a test, so some tests prepare it in one macro, act on it in C++ and ask
// again in another. Cases that are whole macros go through expect; tests whose cases share a
// beginning have a loop of their own.
struct SpecialShapes : MacroTest {
  struct Case {
    std::string lines;
    std::string answer;
  };
  void expect(std::initializer_list<Case> cases) {
    // A case that differs doesn't stop those after it. The macro is printed with it, as cases have
    // no names.
    for (const Case& each : cases) EXPECT_EQ(answerOf(each.lines), each.answer) << each.lines;
  }
};

}  // namespace

// The first answer reads as type 0, angle 0, both heights 20 and no preset. In the second, one
// Undo takes back point and angle together. In the third, two points above each other give type 1,
// x = 5 and 90 degrees, hence "1590".
TEST_F(SpecialShapes, Guidelines) {
  expect({
      {"Dim g As Guide\nSet g = ActiveLayer.CreateGuide(0, 20, 10, 20).Guide\nAnswer = g.Type & "
       "g.Angle & \" \" & Round(g.Point1Y, 3) & \" \" & Round(g.InterceptY, 3) & g.Preset",
       "00 20 20False"},
      // Exact, in whatever unit.
      {"Dim g As Guide\nSet g = ActiveLayer.CreateGuide(0, 0, 10, 0).Guide\nActiveDocument.Unit = "
       "0\ng.SetPointAndAngle 3, 4, 30\nAnswer = g.Angle\nActiveDocument.Undo\nAnswer = Answer & "
       "\" \" & g.Angle",
       "30 0"},
      {"Dim g As Guide, x, y, a\nSet g = ActiveLayer.CreateGuide(0, 0, 10, 0).Guide\ng.SetPoints "
       "5, 1, 5, 9\ng.GetPointAndAngle x, y, a\nAnswer = g.Type & Round(x, 3) & a",
       "1590"},
  });
}

// A fill of its own ends the link of the clone's fill, while the outline stays linked: this is the
// "FalseTrue" in the middle of the answer. The link can then be switched off and on again by hand.
// The original has no CloneLink itself.
TEST_F(SpecialShapes, Clones) {
  expect({
      {"Dim s As Shape, c As Shape, l As CloneLink\nSet s = ActiveLayer.CreateRectangle(0, 9, 9, "
       "0)\nSet c = s.Clone(20, 0)\nSet l = c.CloneLink\nc.Fill.ApplyUniformFill "
       "CreateRGBColor(1, 2, 3)\nAnswer = (s.CloneLink Is Nothing) & (l.CloneParent Is s) & "
       "l.FillLinked & l.OutlineLinked\nl.FillLinked = False\nAnswer = Answer & l.FillLinked\n"
       "l.FillLinked = True\nAnswer = Answer & l.FillLinked",
       "TrueTrueFalseTrueFalseTrue"},
  });
}

// What is drawn between EnterEditMode and LeaveEditMode goes into the container, so the count
// rises from 1 to 2. Extracting the shapes gives back the same ellipse and leaves neither shape
// with an Insetra.
TEST_F(SpecialShapes, Containers) {
  const std::string filled =
      "Dim c As Shape, s As Shape, i As Insetra\nSet c = ActiveLayer.CreateRectangle(0, 50, 50, "
      "0)\nSet s = ActiveLayer.CreateEllipse(10, 40, 20, 30)\ns.AddToInsetra c\nSet i = "
      "c.Insetra\n";
  const Case cases[] = {
      {"Answer = i.Shapes.Count & i.AutoTransform\ni.AutoTransform = False\nAnswer = Answer & "
       "i.AutoTransform",
       "1TrueFalse"},
      {"i.EnterEditMode\nAnswer = (ActiveDocument.ActiveInsetra.Parent Is c)\n"
       "ActiveLayer.CreateRectangle 5, 5, 9, 1\ni.LeaveEditMode\n"
       "Answer = Answer & (ActiveDocument.ActiveInsetra Is Nothing) & i.Shapes.Count",
       "TrueTrue2"},
      {"Answer = (s.Insetra Is Nothing) & (i.ExtractShapes.Item(1) Is s) & (c.Insetra Is Nothing)",
       "TrueTrueTrue"},
      {"i.LeaveEditMode", "6: This object is not open for editing."},
  };
  for (const Case& each : cases)
    EXPECT_EQ(answerOf(filled + each.lines), each.answer) << each.lines;
}

// These steps build on each other and can't change places: the ellipse selected by the first macro
// becomes "Bolt", which a later one renames to "Nut", which is then saved in a library and renamed
// to "Locknut" there.
TEST_F(SpecialShapes, Symbols) {
  ASSERT_EQ(answerOf("ActiveLayer.CreateEllipse(0, 9, 9, 0).CreateSelection"), "");
  ASSERT_TRUE(LogSymbolCreate(*GetActiveVGDoc(), "Bolt"));
  // Places the symbol `name` and leaves the rest of the macro the instance `s`, its definition `d`
  // and `n`, the number of shapes after placing. With `n` a case can show that pasting a
  // definition puts no shape on the layer.
  const auto lines = [](const std::string& name) {
    return "Dim s As Shape, d As SymbolDefinition, n\nSet s = ActiveLayer.CreateSymbol(30, 30, \"" +
           name + "\")\nSet d = s.Symbol.Definition\nn = ActiveLayer.Shapes.Count\n";
  };
  const std::string placed = lines("Bolt");
  // There are two instances: the ellipse that was made into the symbol, and the one just placed.
  // Looking for "bolt" shows that capitals don't matter in names.
  EXPECT_EQ(answerOf(placed + "Answer = d.Name & d.InstanceCount & d.Instances.Count & d.IsLocal & "
                              "ActiveDocument.SymbolLibrary.SymbolDefinitions(\"bolt\").Name"),
            "Bolt22TrueBolt");
  // "Pin" is a copy of the definition without an instance. RunLibraryCommand therefore takes it
  // away, and the count falls from 2 to 1.
  EXPECT_EQ(answerOf(placed + "d.Name = \"Nut\"\nAnswer = d.Name & d.Duplicate(\"Pin\").Name & "
                              "ActiveDocument.SymbolLibrary.SymbolDefinitions.Count\n"
                              "ActiveDocument.SymbolLibrary.RunLibraryCommand\nAnswer = Answer & "
                              "ActiveDocument.SymbolLibrary.SymbolDefinitions.Count"),
            "NutPin21");
  // Reads as one shape of type 2, the ellipse again, and no open library yet.
  EXPECT_EQ(answerOf("Dim r As ShapeRange\nSet r = ActiveLayer.CreateSymbol(30, 30, "
                     "\"Nut\").Symbol.RevertToShapes\nAnswer = r.Count & r(1).Type & "
                     "SymbolLibraries.Count"),
            "120");
  // Without a trace in the drawing that it comes from, and into any.
  EXPECT_EQ(
      answerOf(
          lines("Nut") +
          "d.Copy\nAnswer = ActiveDocument.SymbolLibrary.SymbolDefinitions.Count\n"
          "Answer = Answer & ActiveDocument.SymbolLibrary.PasteSymbol(\"Ring\").Name & "
          "ActiveDocument.SymbolLibrary.SymbolDefinitions.Count & (ActiveLayer.Shapes.Count = n)\n"
          "CreateDocument\nAnswer = Answer & ActiveDocument.SymbolLibrary.PasteSymbol.Name & "
          "ActiveLayer.Shapes.Count"),
      "1Ring2TrueNut0");
  const std::string library = program.home() / "parts.plx";
  ASSERT_TRUE(ISymbolManager::instance().SaveLibrary(*GetActiveVGDoc(), library));
  // A definition in a library is changed through the same members as one in a drawing. The last
  // part of the answer looks it up again by its new name, so the change is in the library and not
  // just in `d`.
  EXPECT_EQ(answerOf("Dim d As SymbolDefinition\nSet d = SymbolLibraries.Add(\"" + library +
                     "\").SymbolDefinitions(\"Nut\")\nd.Name = \"Locknut\"\nd.Description = "
                     "\"Steel\"\nAnswer = d.Name & d.Description & "
                     "SymbolLibraries(1).SymbolDefinitions(\"locknut\").Description"),
            "LocknutSteelSteel");
  // The library added by the macro before is still open. Placing a symbol from it brings its
  // definition into the new drawing, which has one afterwards.
  EXPECT_EQ(answerOf("CreateDocument\nAnswer = ActiveLayer.CreateSymbol(5, 5, \"Locknut\", "
                     "SymbolLibraries(1)).Symbol.Definition.Name & "
                     "ActiveDocument.SymbolLibrary.SymbolDefinitions.Count"),
            "Locknut1");
  EXPECT_EQ(answerOf("ActiveDocument.SymbolLibrary.Remove"),
            "1: The symbols of a drawing are no library.");
}

/// What is refused has not happened, and leaves nothing to the next step.
TEST_F(SpecialShapes, PartsOfPlacedSymbolsStayAsTheyAre) {
  // Each pair is a call that makes a shape and a change to a member of it. Together they go
  // through the kinds of shape whose own settings could be reached inside a symbol.
  const std::pair<const char*, const char*> cases[] = {
      {"CreateRectangle(0, 20, 20, 0)", "Rectangle.CornerRadius1 = 2"},
      {"CreateEllipse(0, 20, 20, 0)", "Ellipse.Type = 2"},
      {"CreateEllipse(0, 20, 20, 0)", "Ellipse.Clockwise = True"},
      {"CreatePolygon(0, 20, 20, 0, 5)", "Polygon.Sides = 7"},
      {"CreateFreeConnector(0, 20, 20, 0)", "Connector.StartPoint = CreateSnapPoint(5, 5)"},
      {"CreateLinearDimension(0, CreateSnapPoint(0, 0), CreateSnapPoint(20, "
       "0))",
       "Dimension.Prefix = \"about \""},
  };
  for (const auto& [shape, change] : cases) {
    EXPECT_EQ(answerOf("Dim s As Shape\nSet s = ActiveLayer." + std::string(shape) +
                       ".ConvertToSymbol(\"Part\").Shapes(1)"),
              "")
        << shape;
    // The version is kept before the attempt, because an error number alone wouldn't show whether
    // something was changed before the refusal.
    const document::Version before = GetActiveVGDoc()->latest();
    // Shapes(1) of the layer is the symbol made last, though those of earlier rounds stay in the
    // drawing, and its Shapes(1) is the part. On Error Resume Next lets the macro reach the line
    // that tells of the error.
    EXPECT_EQ(answerOf("Dim s As Shape\nSet s = ActiveLayer.Shapes(1).Shapes(1)\n"
                       "On Error Resume Next\ns." +
                       std::string(change) + "\nAnswer = Err.Number <> 0"),
              "True")
        << change;
    EXPECT_TRUE(GetActiveVGDoc()->latest().isSameAs(before)) << change;
  }
}

// The two Undos take back the two moves, from 10 to 5 and to 0, and pass over the mark set between
// them. Setting the mark to 0 afterwards leaves Redo possible, and Redo doesn't bring the 1 back.
// An empty answer means that each line ran and each Check held.
TEST_F(SpecialShapes, AMarkIsNoStepAndNoUndoTakesItAway) {
  EXPECT_EQ(answerOf("Dim s As Shape\nSet s = ActiveLayer.CreateRectangle(0, 20, 20, 0)\n"
                     "s.Move 5, 0\ns.ObjectFlag14001 = 1\ns.Move 5, 0\nActiveDocument.Undo\n"
                     "Check s.ObjectFlag14001, 1\nActiveDocument.Undo\n"
                     "Check s.ObjectFlag14001, 1\nCheck s.PositionX, 0\n"
                     "s.ObjectFlag14001 = 0\nActiveDocument.Redo\nCheck s.ObjectFlag14001, 0"),
            "");
}

// Starts each case from a picture of 200 by 100 pixels. Inflate changes the number of pixels and
// keeps 100 dots per inch. Resample keeps the size on the page: 100 pixels across 2 inches make 50
// dots per inch, and the height given as 0 follows as 50 pixels.
TEST_F(SpecialShapes, Bitmaps) {
  const std::string picture = program.home() / "plate.png";
  // 2 by 1 inches at 100 dots per inch.
  const std::string made =
      "Dim s As Shape, b As Bitmap\nSet s = ActiveLayer.CreateRectangle(0, 25.4, 50.8, 0)\n"
      "s.Fill.ApplyUniformFill CreateRGBColor(200, 40, 90)\nSet b = s.ConvertToBitmap(24, False, "
      "False, False, 100).Bitmap\n";
  // Modes are told one after the other, so "252" is mode 2, then 5, then 2 again after one Undo.
  // Settings of an effect are checked for name, kind and range, and each refusal says what would
  // be accepted. Blanks around the equals sign do no harm.
  const Case cases[] = {
      {"Answer = b.Mode & \" \" & b.ResolutionX & b.Cropped & b.CropEnvelope.Nodes.Count",
       "4 100False4"},
      {"b.ConvertToPaletted2\nAnswer = b.Mode", "3"},
      {"b.ConvertTo 2\nAnswer = b.Mode\nb.ConvertTo 5\nAnswer = Answer & b.Mode\n"
       "ActiveDocument.Undo\nAnswer = Answer & b.Mode",
       "252"},
      {"Dim p As StructPaletteOptions\nSet p = CreateStructPaletteOptions\np.NumColors = 16\n"
       "b.ConvertToPaletted2 p\nAnswer = b.Mode\nb.ConvertToBW 5, 0, 0, 1\nAnswer = Answer & "
       "b.Mode",
       "30"},
      // Colours of one's own, and no others.
      {"b.ConvertToPaletted 9, 0, 100, 0, 2, False, 0, 0, 0, 0, 0, Array(RGB(200, 40, 90), "
       "RGB(0, 0, 0))\nAnswer = b.Mode",
       "3"},
      {"b.ConvertToPaletted 9", "5: This is no palette of colours."},
      {"b.Inflate 20, 10\nAnswer = b.SizeWidth & \" \" & b.SizeHeight & \" \" & b.ResolutionX",
       "20 10 100"},
      {"b.SaveAs(\"" + picture + "\", 802).Finish\nAnswer = (FileLen(\"" + picture + "\") > 0)",
       "True"},
      {"b.Resample 100, 0\nAnswer = b.SizeWidth & \" \" & b.SizeHeight & \" \" & b.ResolutionX",
       "100 50 50"},
      {"b.Resample 0", "5: Invalid procedure call or argument"},
      {"b.ApplyBitmapEffect \"BlurEffect\", \"BlurRadius=-5\"",
       "5: BlurRadius must be from 0 to 100000."},
      {"b.ApplyBitmapEffect \"BlurEffect\", \"BlurRadius=wide\"",
       "5: BlurRadius needs a whole number."},
      {"b.ApplyBitmapEffect \"BlurEffect\", \"Radius=5\"",
       "5: BlurEffect has no setting \"Radius\". It has: BlurRadius."},
      {"b.ApplyBitmapEffect \"Blur\", \"BlurRadius = 300\"\nAnswer = b.Mode", "4"},
      {"b.ConvertTo 1", "5: Pictures cannot have the colour mode 1."},
      {"Dim n As Node\nFor Each n In b.CropEnvelope.Nodes\nIf n.PositionX < 5 Then n.Move 10, "
       "0\nNext\n"
       "Answer = b.Cropped & b.CanCrop\nb.ResetCropEnvelope\nAnswer = Answer & b.Cropped",
       "TrueTrueFalse"},
  };
  for (const Case& each : cases) EXPECT_EQ(answerOf(made + each.lines), each.answer) << each.lines;
}

TEST_F(SpecialShapes, PicturesAndFilesThatFollowOthers) {
  const std::string photo = program.home() / "photo.bmp", notes = program.home() / "notes.txt";
  // One black pixel.
  std::string bitmap("BM\x3a\0\0\0\0\0\0\0\x36\0\0\0\x28\0\0\0\1\0\0\0\1\0\0\0\1\0\x18\0", 30);
  // The header above is given with its length of 30, as a plain text would end at its first zero.
  // resize adds 28 zeros, among them the pixel, which makes it black.
  bitmap.resize(58);
  ASSERT_TRUE(replaceFile(photo, bitmap) && replaceFile(notes, "Check the seal"));
  const std::string linked =
      "Dim o As StructImportOptions, b As Bitmap\nSet o = CreateStructImportOptions\n"
      "o.LinkBitmapExternally = True\nActiveLayer.Import \"" +
      photo + "\", 0, o\nSet b = ActiveShape.Bitmap\n";
  const Case cases[] = {
      {"Answer = b.ExternallyLinked & b.Embedded & (b.LinkFileName = \"" + photo +
           "\") & (Now - b.LinkFileDate < 1)",
       "TrueFalseTrueTrue"},
      {"On Error Resume Next\nb.Crop\nAnswer = (Err.Number <> 0)\nErr.Clear\n"
       "b.ApplyBitmapEffect \"BCIEffect\", \"\"\nAnswer = Answer & (Err.Number <> 0)",
       "TrueTrue"},
      {"b.UpdateLink\nActiveDocument.UpdateBitmapLinks\nb.LinkFileName = \"/none.bmp\"",
       "8: The file \"none.bmp\" is missing. It was in \"/\"."},
  };
  for (const Case& each : cases)
    EXPECT_EQ(answerOf(linked + each.lines), each.answer) << each.lines;

  // A linked file answers with Type 1, an embedded one with 2, as the next test shows.
  const links::EmbedOptions options{.isLinked = true};
  ASSERT_TRUE(doAndWait(links::embedding(*GetActiveVGDoc(), {notes}, options)));
  EXPECT_EQ(answerOf("Dim o As OLE\nSet o = ActiveShape.OLE\nAnswer = o.Type & o.ProgID & o.IsOpen "
                     "& o.IsUpToDate & (o.LinkSource = \"" +
                     notes + "\")\no.UpdateLink"),
            "1text/plainFalseTrueTrue");
  // With the file gone the same UpdateLink fails that passed in the macro before. The message
  // names the file and its folder separately.
  std::filesystem::remove(notes);
  EXPECT_EQ(answerOf("ActiveShape.OLE.UpdateLink"),
            "1: The file \"notes.txt\" is missing. It was in \"" + program.home().string() + "\".");
}

TEST_F(SpecialShapes, FilesOfOtherProgramsComeFromMacros) {
  const std::string parts = program.home() / "parts.csv", seal = program.home() / "seal.svg";
  ASSERT_TRUE(replaceFile(parts, "Part,Pieces\nScrew,4\n"));
  ASSERT_TRUE(replaceFile(seal,
                          "<svg xmlns='http://www.w3.org/2000/svg' width='40' height='40'>"
                          "<circle cx='20' cy='20' r='20'/></svg>"));
  // The bracket stays open, so that each case can add arguments of its own before closing it.
  const std::string file = "CreateOLEObjectFromFile(\"" + parts + "\"";
  // In "text/csv21False" the first object has Type 2 and the second, made with True as its next
  // argument, Type 1. The second is the active shape by then, hence False.
  expect({
      {"Dim s As Shape\nSet s = ActiveLayer." + file +
           ")\nAnswer = s.OLE.ProgID & s.OLE.Type & "
           "ActiveLayer." +
           file + ", True).OLE.Type & (ActiveShape Is s)",
       "text/csv21False"},
      // An icon is as high as another, with whatever picture.
      {"Dim a As Shape, b As Shape\nSet a = ActiveLayer." + file +
           ", DisplayAsIcon:=True)\n"
           "Set b = ActiveLayer." +
           file + ", DisplayAsIcon:=True, Caption:=\"" + "The parts\", Icon:=\"" + seal +
           ",0\")\nAnswer = (Abs(a.SizeHeight - b.SizeHeight) < 2) & (a.SizeWidth <> b.SizeWidth)",
       "TrueTrue"},
      {"Answer = ActiveLayer.CreateOLEObject(\"text/plain\").OLE.ProgID", "text/plain"},
      {"ActiveLayer.CreateOLEObject \"Sheet.8\"", "1: ActiveX component can't create object"},
      {"ActiveLayer.CreateOLEObjectFromFile \"/none.csv\"",
       "1: \"/none.csv\" cannot be opened: No such file or directory."},
  });
}

// The address given to the selection reaches both ellipses and leaves the region of each as it
// was, 1 and 0.
TEST_F(SpecialShapes, AllThatIsSelectedLeadsToAnAddress) {
  expect({
      {"Dim a As Shape, b As Shape\nSet a = ActiveLayer.CreateEllipse(0, 9, 9, 0)\n"
       "Set b = ActiveLayer.CreateEllipse(20, 9, 29, 0)\na.URLRegion = 1\nb.AddToSelection\n"
       "a.AddToSelection\nActiveSelection.URLAddress = \"example.org\"\n"
       "Answer = a.URLAddress & b.URLAddress & a.URLRegion & b.URLRegion",
       "example.orgexample.org10"},
  });
}

// With keeps one SelectionInfo from before the ellipse was made. It still answers for the
// selection of the moment: first no shapes, where AllPassObjectTest is True, then one.
TEST_F(SpecialShapes, QuestionsAboutTheSelection) {
  expect({
      {"With ActiveDocument.SelectionInfo\nAnswer = .Count & (.FirstShape Is Nothing) & "
       ".AllPassObjectTest\nActiveLayer.CreateEllipse(0, 9, 9, 0).CreateSelection\nAnswer = Answer "
       "& .Count & (.FirstShape Is ActiveShape) & .HasText & .HasFillInfo & .CanApplyEnvelope\nEnd "
       "With",
       "0TrueTrue1TrueFalseTrueTrue"},
  });
}

// `i` is taken before anything is selected and asked after each change. BlendEntryShape is Nothing
// while the blend runs straight, and the ellipse once that is its path.
TEST_F(SpecialShapes, AnswersAboutBlendsTellTheirPath) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, p As Shape, i As SelectionInformation
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(50, 10, 60, 0)
Set p = ActiveLayer.CreateEllipse(0, 90, 90, 0): Set i = ActiveDocument.SelectionInfo
a.CreateBlend(b, 3).Blend.BlendGroup.CreateSelection
Check i.BlendEntryShape Is Nothing, True
a.Effects(1).Blend.Path = p: Check i.BlendEntryShape Is p, True
a.ConvertToBitmap(24).CreateSelection: Check i.CanUseSymbolCommand, False)"),
            "");
}

// Of four definitions two stay. "Inner" has its place inside "Outer" and counts as used. "Unused"
// goes because its instance was deleted, and then nothing uses "Used by unused" either. Copying a
// definition works on a layer that can't be edited, as it changes nothing there.
TEST_F(SpecialShapes, SymbolsWithinOthersAreUsed) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape, r As ShapeRange
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0).ConvertToSymbol("Inner")
Set r = CreateShapeRange: r.Add s: r.Add ActiveLayer.CreateRectangle(0, 30, 30, 0)
r.ConvertToSymbol "Outer"
Set s = ActiveLayer.CreateEllipse(0, 9, 9, 0).ConvertToSymbol("Used by unused")
s.ConvertToSymbol("Unused").Delete
ActiveDocument.SymbolLibrary.RunLibraryCommand
Check ActiveDocument.SymbolLibrary.SymbolDefinitions.Count, 2
ActiveLayer.Editable = False: ActiveDocument.SymbolLibrary.SymbolDefinitions("Inner").Copy)"),
            "");
}
