// Inks of duotones, bitmaps of few colours, and the program's own colour settings.
#include "base/Files.h"
#include "colour/WAppColorInfo.h"
#include "document/DocumentData.h"
#include "document/operations/ColourStyles.h"
#include "document/operations/Properties.h"
#include "module/app/WVGApp.h"
#include "src/automation/MacroAnswer.h"

using AutomationColours = MacroTest;

// A duotone of type 2 has three inks and four overprints, one of type 0 a single ink. The ink held
// in i is the second, so it is gone once the type goes back to 0, and using it is an error.
TEST_F(AutomationColours, DuotonesHaveInksCurvesAndOverprints) {
  const auto file = TemporaryFile::create(".duotone");
  ASSERT_TRUE(file);
  // Handles are kept in order of X. Of the four given to PutHandles, &H400032 comes third but is
  // read back as handle 2, with X 64 from its upper half and Y 50 from its lower. An overprint
  // keeps a cyan of 300, while its colour shows 100. CurveValue counts from 1, so 101 gives 100 on
  // the straight curve.
  EXPECT_EQ(answerOf("Const File = \"" + file->path().string() + "\"\n" +
                     R"(Dim d As Duotone, e As Duotone, i As DuotoneInk
Set d = CreateDuotone: Answer = d.InkCount & d.Type & d.OverprintCount & d.UseOverprints
d.Type = 2: Answer = Answer & "/" & d.OverprintCount: Set i = d.Inks(2): i.Color = CreateRGBColor(255, 0, 0)
Answer = Answer & i.AddHandle(128, 200) & i.HandleCount & i.FindHandle(128, 200) & i.FindHandle(128, 1)
i.HandleX(2) = 240: Answer = Answer & " " & i.HandleX(2) & i.RemoveHandle(2) & i.CurveValue(101)
i.PutHandles Array(&H1E0000, &H800080, &H400032, &HFF00FF)
Answer = Answer & "/" & i.HandleCount & i.HandleX(2) & i.HandleY(2)
d.Overprints(4).SetValues 300, 1, 2, 3
Answer = Answer & " " & d.Overprints(4).Cyan & d.Overprints(4).Color.CMYKCyan
d.Overprints(4).Reset: Answer = Answer & (d.Overprints(4).Cyan = 300)
Answer = Answer & "/" & d.Save(File): Set e = CreateDuotone
Answer = Answer & e.Load(File) & e.InkCount & e.Inks(2).HandleCount & e.Load("none"): d.Type = 0
On Error Resume Next: i.ResetCurve: Answer = Answer & "/" & (Err.Number <> 0): Err.Clear
d.Type = 4: Answer = Answer & (Err.Number <> 0) & d.InkCount)"),
            "100False/42320 240True100/46450 300100False/TrueTrue34False/TrueTrue1");
}

TEST_F(AutomationColours, ThoseThatStayInAFillGoOnFollowingTheirStyles) {
  ASSERT_EQ(answerOf("ActiveLayer.CreateRectangle 0, 20, 20, 0"), "");
  WVGDoc& drawing = program.document();
  const colour::Colour red = colour::Colour::rgb(255, 0, 0);
  // The styles of a version are shared, so a copy is changed and handed in as a step of its own.
  auto styles = std::make_shared<styles::ColourStyles>(*drawing.version().data().colourStyles);
  const auto steel = styles->add({.name = "Steel", .colour = red, .shades = {}});
  ASSERT_TRUE(LogColorStylesUpdate(drawing, {styles}));
  fills::Fill fill = fills::defaultFill(fills::FillKind::fountain);
  *fill.colour(1) = red;
  // The colour and its style are set separately; the style is what has to move along later.
  fill.setStyleOf(1, steel);
  ASSERT_TRUE(LogLook(drawing, fills::alike(fill)));
  // The new colour at 50 goes between the two ends, so the one that follows the style moves from
  // place 1 to place 2.
  ASSERT_EQ(answerOf("ActiveShape.Fill.Fountain.Colors.Add CreateRGBColor(0, 255, 0), 50"), "");
  const document::Version& version = drawing.version();
  EXPECT_EQ(version.find(drawing.selection().first())->fill->styleOf(2), steel);
}

// Inks can be changed through the bitmap itself, and a palette may be an array of colours, a
// palette object or the name of one.
TEST_F(AutomationColours, BitmapsTakeInksAndPalettesOfAnyForm) {
  // In "62255False", 6 is the mode, 2 the number of inks and 255 the blue just set; after Undo the
  // ink no longer has a colour of type 5, though the bitmap is still a duotone. Both 3s are the
  // mode with few colours. At the end InkCount fails, so nothing is added to the answer but the
  // True for the error.
  EXPECT_EQ(answerOf(R"(Dim s As Shape, b As Bitmap, d As Duotone, p As Palette
Set s = ActiveLayer.CreateRectangle(0, 25.4, 50.8, 0): s.Fill.ApplyUniformFill CreateRGBColor(200, 40, 90)
Set b = s.ConvertToBitmap(24, False, False, False, 100).Bitmap: Set d = CreateDuotone: d.Type = 1
b.ConvertToDuotone d: Answer = b.Mode & b.Duotone.InkCount: b.Duotone.Inks(2).Color = CreateRGBColor(0, 0, 255)
Answer = Answer & b.Duotone.Inks(2).Color.RGBBlue: ActiveDocument.Undo
Answer = Answer & (b.Duotone.Inks(2).Color.Type = 5): b.ConvertTo kvtRGBColorImage
b.ConvertToPaletted kvtPaletteCustom, Palette:=Array(255, CreateRGBColor(0, 0, 255)): Answer = Answer & "/" & b.Mode
Set p = Palettes.Create("My:Few"): p.AddColor CreateRGBColor(9, 9, 9)
b.ConvertTo kvtRGBColorImage: b.ConvertToPaletted kvtPaletteCustom, Palette:=p
b.ConvertTo kvtRGBColorImage: b.ConvertToPaletted kvtPaletteCustom, Palette:="My:Few": Answer = Answer & b.Mode
On Error Resume Next: b.ConvertToPaletted kvtPaletteCustom, Palette:="None such": Answer = Answer & (Err.Number <> 0): Err.Clear
Answer = Answer & b.Duotone.InkCount: Answer = Answer & (Err.Number <> 0))"),
            "62255False/33TrueTrue");
}

// Settings depend on each other: turning TargetVariant on links Switch1, and turning Switch2 off
// takes TargetMode and Switch1Mode back to 0.
TEST_F(AutomationColours, TheColourManagerKeepsItsSettingsTogether) {
  // "0020099" reads as 0, 0, 200 and 99. The level is saved as 99 in "Shop", set to 1 and brought
  // back to 99 by applying the style, while an unknown style gives False and changes nothing. A
  // level of 256 is an error.
  EXPECT_EQ(answerOf(R"(Dim m As ColorManager
Set m = ColorManager: m.TargetMode = 3: Answer = m.TargetMode & m.TargetVariant & m.Switch2
m.TargetVariant = True: m.Switch1Mode = 2: Answer = Answer & m.TargetVariant & m.Switch1Linked
m.Switch2 = False: Answer = Answer & "/" & m.TargetMode & m.Switch1Mode
m.ColorSetting.RGBRed = 200: m.LevelSetting = 99: Answer = Answer & m.ColorSetting.RGBRed & m.LevelSetting
Answer = Answer & "/" & m.SaveStyle("Shop") & m.StyleExists("Shop") & m.GetStyleName(m.StyleCount)
m.LevelSetting = 1: Answer = Answer & m.ApplyStyle("Shop") & m.LevelSetting & m.ApplyStyle("None")
For Each c In Array(0, 4): m.ChoiceSetting = c: Answer = Answer & m.ChoiceSetting: Next
Answer = Answer & "/" & m.GetCurrentProfile(4).IsGeneric & (m.GetProfiles(0).Count >= 0) & m.ImportLink
m.ImportLink = 1: Answer = Answer & m.ImportLink: Set m.ExportProfile = m.GetProfiles(4).GenericProfile
Answer = Answer & m.ExportProfile.IsGeneric & (m.ImportProfile0 Is Nothing)
On Error Resume Next: m.LevelSetting = 256: Answer = Answer & "/" & (Err.Number <> 0): Err.Clear
Set m.ImportProfile0 = m.GetCurrentProfile(1): Answer = Answer & (Err.Number <> 0))"),
            "3FalseTrueTrueTrue/0020099/TrueTrueShopTrue99False04/TrueTrue21TrueTrue/TrueTrue");
  EXPECT_EQ(g_pVGApp->GetAppColorInfo().currentStyle(), "");
}
