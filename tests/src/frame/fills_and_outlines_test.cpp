// The dialogs for fills, outlines and colours.

#include "Shapes.h"
#include "colour/WAppColorInfo.h"
#include "document/operations/Properties.h"
#include "fills/Library.h"
#include "windows/controls/CComboBox.h"

namespace {

using colour::Colour;
using fills::FillKind;

constexpr UINT fillDialog = 37100, colourDialog = 37101, gradientDialog = 37102;
constexpr UINT hatchDialog = 37103, outlineDialog = 32926;

using FillsAndOutlines = WithShapes;

CDialog& pageOf(CDialog& sheet) {
  return *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
}

}  // namespace

TEST_F(FillsAndOutlines, EachKindOfFillIsOneStepAndComesBackUntouched) {
  const auto shape = draw();
  for (const auto& [command, kind] : {std::pair{colourDialog, FillKind::uniform},
                                      {gradientDialog, FillKind::fountain},
                                      {hatchDialog, FillKind::hatch},
                                      {37104u, FillKind::dotPattern},
                                      {37106u, FillKind::texture}}) {
    inDialog(command, [](CDialog&) {});
    const fills::Fill made = fillOf(shape);
    EXPECT_EQ(made.kind(), kind);
    ASSERT_TRUE(program->command(undo));
    EXPECT_TRUE(fillOf(shape).isNone());

    ASSERT_TRUE(LogFill(drawing(), made));
    inDialog(fillDialog, [](CDialog&) {});
    EXPECT_EQ(fillOf(shape), made) << command;
    program->command(37107);  // no fill
  }
}

TEST_F(FillsAndOutlines, AColourIsTypedAndKeepsItsModelUntilOneIsChosen) {
  const auto shape = draw();
  const Colour ink = Colour::ofInk("Varnish", Colour::cmyk(0, 0, 9, 0));
  ASSERT_TRUE(LogFill(drawing(), fills::Fill(ink)));
  inDialog(colourDialog, [](CDialog& sheet) { enter(pageOf(sheet), 109, "40"); });
  EXPECT_EQ(fillOf(shape), fills::Fill(ink.withTint(40)));

  inDialog(colourDialog, [](CDialog& sheet) {
    pageOf(sheet).SetDlgItemText(107, "#0b7285");
    pageOf(sheet).SetDlgItemText(107, "nonsense");
    enter(pageOf(sheet), 120, "200");
  });
  EXPECT_EQ(fillOf(shape), fills::Fill(Colour::rgb(200, 0x72, 0x85)));
}

TEST_F(FillsAndOutlines, StopsOfAGradientNeverPassEachOther) {
  const auto shape = draw();
  inDialog(gradientDialog, [](CDialog& sheet) {
    CDialog& page = pageOf(sheet);
    page.SendMessage(WM_COMMAND, 104);  // add, at 50
    page.SendMessage(WM_COMMAND, 104);  // at 75
    enter(page, 103, "10");
    page.SendMessage(WM_COMMAND, 106);  // reverse
  });
  const fills::Fountain fountain = *fillOf(shape).as<fills::Fountain>();
  ASSERT_TRUE(fountain.isValid());
  ASSERT_EQ(fountain.stops.size(), 4u);
  EXPECT_EQ(fountain.stops[1].position, 49);
  EXPECT_EQ(fountain.stops.back().colour, Colour::black());
}

TEST_F(FillsAndOutlines, OwnHatchesAndArrowheadsAreKeptForTheNextStart) {
  draw();
  const int arrowheads = fills::Library::ofProgram().arrowheadCount();
  inDialog(hatchDialog, [](CDialog& sheet) {
    CDialog& page = pageOf(sheet);
    page.SendMessage(WM_COMMAND, 105);  // crossing lines
    enter(page, 108, "1.5 mm");
    page.SetDlgItemText(101, "Knurl");
    page.SendMessage(WM_COMMAND, 102);  // keep
  });
  ASSERT_TRUE(program->command(33667));

  restart();
  EXPECT_EQ(fills::Library::ofProgram().arrowheadCount(), arrowheads + 1);
  const fills::Fill* kept = fills::Library::ofProgram().hatchLibraries().back().find("Knurl");
  ASSERT_TRUE(kept);
  EXPECT_EQ(kept->as<fills::Hatch>()->lines.at(1).spacing, 15 * mm / 10);
}

TEST_F(FillsAndOutlines, OfOutlinesThatDifferOnlyWhatIsSetChanges) {
  const auto thin = draw(), thick = draw();
  program->command(39707);  // 0.70 mm
  select({thin, thick});
  inDialog(outlineDialog, [](CDialog& dialog) { choose<CComboBox>(dialog, 104, 1, CBN_SELENDOK); });
  EXPECT_TRUE(node(thin).outline->endArrow && node(thick).outline->endArrow);
  EXPECT_EQ(node(thin).outline->width, fills::Outline::hairline);
  EXPECT_EQ(node(thick).outline->width, 7 * mm / 10);

  // A width brings back an outline that was taken away.
  program->command(39701);
  inDialog(outlineDialog, [](CDialog& dialog) { enter(dialog, 100, "1 mm"); });
  EXPECT_FALSE(node(thin).outline->isNone());
  EXPECT_EQ(node(thin).outline->width, mm);
}

TEST_F(FillsAndOutlines, ColourManagementIsKeptWithOkAlone) {
  const auto intent = [this] { return program->app().GetAppColorInfo().settings().intent; };
  const auto change = [](CDialog& dialog) { choose<CComboBox>(dialog, 114, 0, CBN_SELENDOK); };
  inDialog(32805, change, IDCANCEL);
  EXPECT_EQ(intent(), colour::Intent::relative);
  inDialog(32805, change);
  restart();
  EXPECT_EQ(intent(), colour::Intent::perceptual);
}
