// The dialogs for fills, outlines and colours.

#include "Shapes.h"
#include "colour/WAppColorInfo.h"
#include "document/operations/Properties.h"
#include "document/operations/Symbols.h"
#include "fills/Library.h"
#include "harness/User.h"
#include "names/commands.h"
#include "names/dialogs/ColourManagement.h"
#include "names/dialogs/ColourPage.h"
#include "names/dialogs/GradientFill.h"
#include "names/dialogs/HatchingFill.h"
#include "names/dialogs/Outline.h"
#include "names/dialogs/PictureFill.h"
#include "names/dialogs/PrintScreen.h"
#include "panels/Dashes.h"
#include "panels/Palettes.h"
#include "platform/colour/InkProfile.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"

namespace {

using colour::Colour;
using fills::FillKind;

using FillsAndOutlines = WithShapes;

CDialog& pageOf(CDialog& sheet) {
  return *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
}

}  // namespace

TEST_F(FillsAndOutlines, EachKindOfFillIsOneStepAndComesBackUntouched) {
  const auto shape = draw();
  for (const auto& [command, kind] : {std::pair{cmd::uniformFill, FillKind::uniform},
                                      {cmd::gradientFill, FillKind::fountain},
                                      {cmd::hatching, FillKind::hatch},
                                      {cmd::postScriptTexture, FillKind::printerTexture},
                                      {cmd::patternFill, FillKind::dotPattern},
                                      {cmd::textureFill, FillKind::texture}}) {
    inDialog(command, [](CDialog&) {});
    const fills::Fill made = fillOf(shape);
    EXPECT_EQ(made.kind(), kind);
    ASSERT_TRUE(program->command(undo));
    EXPECT_TRUE(fillOf(shape).isNone());

    ASSERT_TRUE(LogLook(drawing(), fills::alike(made)));
    inDialog(cmd::fillDialog, [](CDialog&) {});
    EXPECT_EQ(fillOf(shape), made) << command;
    program->command(cmd::noFill);
  }
}

TEST_F(FillsAndOutlines, AColourIsTypedAndKeepsItsModelUntilOneIsChosen) {
  const auto shape = draw();
  const Colour ink = Colour::ofInk("Varnish", Colour::cmyk(0, 0, 9, 0));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(ink))));
  inDialog(cmd::uniformFill, [](CDialog& sheet) { enter(pageOf(sheet), 109, "40"); });
  EXPECT_EQ(fillOf(shape), fills::Fill(ink.withTint(40)));

  inDialog(cmd::uniformFill, [](CDialog& sheet) {
    pageOf(sheet)
        .GetDlgItem<CButton>(dialogs::ColourPage::ownInk)
        ->Click();  // no longer a spot colour
    pageOf(sheet).SetDlgItemText(dialogs::ColourPage::hexField, "#0b7285");
    pageOf(sheet).SetDlgItemText(dialogs::ColourPage::hexField, "nonsense");
    enter(pageOf(sheet), 120, "200");
  });
  EXPECT_EQ(fillOf(shape), fills::Fill(Colour::rgb(200, 0x72, 0x85)));
}

// It would look red everywhere, and come blue from the press.
TEST_F(FillsAndOutlines, WhatGetsAnotherColourIsNoLongerPrintedInItsInk) {
  const auto shape = draw();
  const Colour ink = Colour::ofInk("House blue", Colour::cmyk(100, 60, 0, 20));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(ink))));
  inDialog(cmd::uniformFill, [](CDialog& sheet) {
    pageOf(sheet).SetDlgItemText(dialogs::ColourPage::hexField, "#e2001a");
  });
  EXPECT_EQ(fillOf(shape), fills::Fill(Colour::rgb(0xe2, 0, 0x1a)));
}

TEST_F(FillsAndOutlines, WhatADialogTriesOutIsSeenAndLeavesNoTrace) {
  const auto shape = draw();
  ASSERT_TRUE(program->command(cmd::pen070));
  ASSERT_TRUE(program->command(undo));
  drawing().SetModifiedFlag(false);
  const document::Version before = drawing().version();
  inDialog(
      cmd::hatching,
      [&](CDialog& sheet) {
        enter(pageOf(sheet), 108, "7 mm");
        EXPECT_EQ(fillOf(shape).as<fills::Hatch>()->lines[0].spacing, 7 * mm);
      },
      IDCANCEL);
  inDialog(
      cmd::outlineDialog,
      [&](CDialog& dialog) {
        enter(dialog, dialogs::Outline::widthBox, "2 mm");
        EXPECT_EQ(node(shape).outline->width, 2 * mm);
      },
      IDCANCEL);
  EXPECT_TRUE(drawing().version().isSameAs(before));
  EXPECT_FALSE(drawing().IsModified());
  EXPECT_TRUE(drawing().GetTransactionMgr()->Redo());
}

TEST_F(FillsAndOutlines, LinesKeepTheirWidthsThoughTheFirstOfTheObjectsHasNone) {
  const auto first = draw();
  ASSERT_TRUE(program->command(cmd::noOutline));
  const auto line = draw();
  ASSERT_TRUE(program->command(cmd::pen070));
  const auto last = draw();
  ASSERT_TRUE(program->command(cmd::noOutline));
  const fills::Outline before = *node(line).outline;
  ASSERT_TRUE(program->command(cmd::selectAllObjects));
  inDialog(cmd::outlineDialog, [&](CDialog&) { EXPECT_EQ(*node(line).outline, before); });
  EXPECT_EQ(*node(line).outline, before);
  for (const auto area : {first, last}) {
    EXPECT_TRUE(!node(area).outline || node(area).outline->isNone());
  }
}

TEST_F(FillsAndOutlines, TheBarShowsWhatLinesOfDifferentWidthsHaveInCommon) {
  const auto shown = [this](UINT field) {
    return std::get<framework::ChoiceField>(program->frame().fieldsOf(field)[0]).shown().text;
  };
  draw();
  ASSERT_TRUE(program->command(cmd::pen070));
  const std::string black = shown(cmd::outlineColour);
  draw();
  ASSERT_TRUE(program->command(cmd::pen035));
  ASSERT_TRUE(program->command(cmd::selectAllObjects));
  EXPECT_EQ(shown(cmd::outlineWidth), "Various");
  EXPECT_EQ(shown(cmd::outlineColour), black);
  draw();
  ASSERT_TRUE(LogOutline(drawing(), Colour::rgb(200, 0, 0)));
  ASSERT_TRUE(program->command(cmd::selectAllObjects));
  EXPECT_EQ(shown(cmd::outlineColour), "Various");

  // Nobody can change the lines of a symbol there, but all see them.
  draw();
  ASSERT_TRUE(program->command(cmd::pen070));
  const std::string width = shown(cmd::outlineWidth);
  ASSERT_TRUE(LogSymbolCreate(drawing(), "Bolt"));
  EXPECT_EQ(shown(cmd::outlineWidth), width);
}

TEST_F(FillsAndOutlines, AnyColourBecomesAnInkWithAScreenOfItsOwn) {
  const auto shape = draw();
  inDialog(cmd::uniformFill, [](CDialog& sheet) {
    CDialog& page = pageOf(sheet);
    page.GetDlgItem<CButton>(dialogs::ColourPage::ownInk)->Click();
    page.SetDlgItemText(dialogs::ColourPage::inkName, "House blue");
    enter(page, dialogs::ColourPage::firstBox, "80");
    enter(page, dialogs::ColourPage::tintBox, "30");
    UserAbove user(sheet);
    user.inDialog([](CDialog& screen) {
      choose<CComboBox>(screen, dialogs::PrintScreen::shapeList, 4, CBN_SELENDOK);
      enter(screen, dialogs::PrintScreen::frequencyBox, "20");
      screen.SendMessage(WM_COMMAND, IDOK);
    });
    page.SendMessage(WM_COMMAND, dialogs::ColourPage::screenButton);
  });
  const fills::Uniform made = *fillOf(shape).as<fills::Uniform>();
  EXPECT_EQ(made.colour, Colour::ofInk("House blue", Colour::cmyk(80, 0, 0, 100), 30));
  EXPECT_EQ(made.screen, (fills::Screen{fills::Screen::Kind::function, 2, 20}));
}

TEST_F(FillsAndOutlines, TilesAreMadeOfCopiedObjectsAndOfFiles) {
  using enum dialogs::PictureFill::Control;
  draw();
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(Colour::rgb(9, 9, 9)))));
  ASSERT_TRUE(program->command(cmd::noOutline));
  ASSERT_TRUE(program->command(cmd::copy));
  const auto shape = draw({50 * mm, 0});
  inDialog(cmd::pictureFill, [](CDialog& sheet) {
    pageOf(sheet).SendMessage(WM_COMMAND, fromClipboard);
    enter(pageOf(sheet), tileWidth, "10 mm");
  });
  const auto tiles = *fillOf(shape).as<fills::DrawingPattern>();
  EXPECT_EQ(*tiles.drawing->shapes.at(0).fill, fills::Fill(Colour::rgb(9, 9, 9)));
  EXPECT_EQ(tiles.tiling, (fills::Tiling{10 * mm, 5 * mm}));

  const auto fromSvg = [&](UINT command, const std::string& content) {
    const auto file = home->path() / "tile.svg";
    EXPECT_TRUE(replaceFile(file,
                            "<svg xmlns='http://www.w3.org/2000/svg' width='8mm' "
                            "height='4mm' viewBox='0 0 8 4'>" +
                                content + "</svg>"));
    inDialog(command, [&](CDialog& sheet) {
      UserAbove user(sheet);
      user.choosesFile(file);
      if (content.empty()) user.answers("nothing", IDOK);
      pageOf(sheet).SendMessage(WM_COMMAND, fromFile);
    });
    return fillOf(shape);
  };
  const std::string dot = "<rect width='2' height='2'/>";
  const fills::Fill lines = fromSvg(cmd::pictureFill, dot);
  ASSERT_EQ(lines.kind(), FillKind::drawingPattern);
  EXPECT_NEAR(lines.tiling()->width, 8 * mm, 2);
  EXPECT_EQ(fromSvg(cmd::pictureFill, ""), lines);
  EXPECT_EQ(fromSvg(cmd::pictureFill, "<g opacity='0.5'>" + dot + dot + "</g>").kind(),
            FillKind::imagePattern);
  const auto dots = fromSvg(cmd::patternFill, dot).as<fills::DotPattern>()->dots;
  EXPECT_TRUE(dots.at(dots.width / 8, dots.height / 4));
  EXPECT_FALSE(dots.at(dots.width / 8, dots.height * 3 / 4));
}

TEST_F(FillsAndOutlines, DashesAreTypedAndKeptAndNonsenseIsRefused) {
  for (const auto& [text, read] : {std::pair{"", ""}, {"5", "5 5"}, {" 12, 3;1", "12 3 1 3"}}) {
    EXPECT_EQ(panels::textOf(panels::dashesFrom(text).value()), read);
  }
  for (const char* text :
       {"a", "1.5 2", "0 1", "-1", "40 21", "99999999999", "1 1 1 1 1 1 1 1 1 1 1"}) {
    EXPECT_FALSE(panels::dashesFrom(text)) << text;
  }

  const auto shape = draw();
  inDialog(cmd::outlineDialog, [](CDialog& dialog) {
    dialog.SetDlgItemText(dialogs::Outline::dashField, "7 2");
    dialog.SendMessage(WM_COMMAND, dialogs::Outline::keepStyle);
    dialog.SetDlgItemText(dialogs::Outline::dashField, "7 2 x");
    UserAbove user(dialog);
    user.answers("whole numbers", IDOK);
    dialog.SendMessage(WM_COMMAND, IDOK);
    EXPECT_EQ(dialog.GetDlgItemText(dialogs::Outline::dashField), "7 2");
  });
  EXPECT_EQ(node(shape).outline->dashes, (fills::DashPattern{7, 2}));
  EXPECT_GT(fills::Library::ofProgram().styleOf(*node(shape).outline), 0);
}

TEST_F(FillsAndOutlines, AColouredPartKeepsItsColourWhenItIsHatchedAndPlainAgain) {
  const auto shape = draw();
  const fills::Fill brass(Colour::rgb(220, 190, 90));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(brass)));
  inDialog(cmd::hatching, [](CDialog&) {});
  EXPECT_EQ(fillOf(shape).as<fills::Hatch>()->background, brass.as<fills::Uniform>()->colour);
  inDialog(cmd::uniformFill, [](CDialog&) {});
  EXPECT_EQ(fillOf(shape), brass);
}

TEST_F(FillsAndOutlines, AColourBoxOpensAPaletteAtItsColour) {
  const auto shape = draw();
  struct Chooser : CWnd {
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
      if (message != WM_USER) return CWnd::WindowProc(message, wParam, lParam);
      CWnd& palette = *GetFocus();
      test_input::key(palette, VK_RIGHT);
      test_input::key(palette, int(wParam.number()));
      return 0;
    }
  } user;
  user.Create(&frame(), {0, 0, 1, 1});
  inDialog(cmd::outlineDialog, [&](CDialog& dialog) {
    for (const int key : {VK_ESCAPE, VK_RETURN}) {
      user.PostMessage(WM_USER, key);
      dialog.SendMessage(WM_COMMAND, {dialogs::Outline::colourList, CBN_DROPDOWN});
    }
  });
  EXPECT_EQ(node(shape).outline->colour,
            panels::OpenPalette::standard().content().entries[1].colour);
}

TEST_F(FillsAndOutlines, StopsOfAGradientNeverPassEachOther) {
  const auto shape = draw();
  inDialog(cmd::gradientFill, [](CDialog& sheet) {
    CDialog& page = pageOf(sheet);
    page.SendMessage(WM_COMMAND, dialogs::GradientFill::addStop);  // at 50
    page.SendMessage(WM_COMMAND, dialogs::GradientFill::addStop);  // at 75
    enter(page, dialogs::GradientFill::stopPosition, "10");
    page.SendMessage(WM_COMMAND, dialogs::GradientFill::reverseStops);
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
  inDialog(cmd::hatching, [](CDialog& sheet) {
    CDialog& page = pageOf(sheet);
    page.SendMessage(WM_COMMAND, dialogs::HatchingFill::addFamily);
    enter(page, dialogs::HatchingFill::spacingBox, "1.5 mm");
    page.SetDlgItemText(dialogs::HatchingFill::nameField, "Knurl");
    page.SendMessage(WM_COMMAND, dialogs::HatchingFill::keepButton);
  });
  {
    User user(program->frame());
    user.answers("list of arrowheads", IDOK);
    ASSERT_TRUE(program->command(cmd::createArrowhead));
  }

  restart();
  EXPECT_EQ(fills::Library::ofProgram().arrowheadCount(), arrowheads + 1);
  const fills::Fill* kept = fills::Library::ofProgram().hatchLibraries().back().find("Knurl");
  ASSERT_TRUE(kept);
  EXPECT_EQ(kept->as<fills::Hatch>()->lines.at(1).spacing, 15 * mm / 10);
}

TEST_F(FillsAndOutlines, OfOutlinesThatDifferOnlyWhatIsSetChanges) {
  const auto thin = draw(), thick = draw();
  program->command(cmd::pen070);
  select({thin, thick});
  inDialog(cmd::outlineDialog,
           [](CDialog& dialog) { choose<CComboBox>(dialog, 104, 1, CBN_SELENDOK); });
  EXPECT_TRUE(node(thin).outline->endArrow && node(thick).outline->endArrow);
  EXPECT_EQ(node(thin).outline->width, mm / 2);
  EXPECT_EQ(node(thick).outline->width, 7 * mm / 10);

  // A width brings back an outline that was taken away.
  program->command(cmd::noOutline);
  inDialog(cmd::outlineDialog,
           [](CDialog& dialog) { enter(dialog, dialogs::Outline::widthBox, "1 mm"); });
  EXPECT_FALSE(node(thin).outline->isNone());
  EXPECT_EQ(node(thin).outline->width, mm);
}

TEST_F(FillsAndOutlines, ColourManagementIsKeptWithOkAlone) {
  const auto intent = [this] { return program->app().GetAppColorInfo().settings().intent; };
  const auto change = [](CDialog& dialog) { choose<CComboBox>(dialog, 114, 0, CBN_SELENDOK); };
  inDialog(cmd::colourManagement, change, IDCANCEL);
  EXPECT_EQ(intent(), colour::Intent::relative);
  inDialog(cmd::colourManagement, change);
  restart();
  EXPECT_EQ(intent(), colour::Intent::perceptual);
}

TEST_F(FillsAndOutlines, TheViewShowsColoursAsThePressPrintsThem) {
  frame().MoveWindow({0, 0, 1000, 800});
  const auto shape = draw();
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(Colour::rgb(0, 0, 2)))));
  select({});
  const auto seen = [&] {
    WVGView& view = program->view();
    program->settle();
    view.finishPicture();
    const Point inside = rounded(drawing().version().box(node(shape)).centre());
    return test_input::colourAt(view, view.zoom().toPixels(inside)) & 0xFF;
  };
  EXPECT_FALSE(state(cmd::showColoursAsPrinted).isEnabled());
  EXPECT_EQ(seen(), 2u);

  const auto file = home->path() / "press.icc";
  const auto profile = colour::test::InkProfile::make();
  ASSERT_TRUE(replaceFile(file, std::string(profile->bytes().begin(), profile->bytes().end())));
  inDialog(cmd::colourManagement, [&](CDialog& dialog) {
    UserAbove user(dialog);
    user.choosesFile(file);
    dialog.SendMessage(WM_COMMAND, dialogs::ColourManagement::installButton);
    choose<CComboBox>(dialog, dialogs::ColourManagement::press, 1, CBN_SELENDOK);
  });
  ASSERT_TRUE(program->command(cmd::showColoursAsPrinted));
  EXPECT_NEAR(seen(), 255 * colour::test::darkest, 8);
  ASSERT_TRUE(program->command(cmd::showColoursAsPrinted));
  EXPECT_EQ(seen(), 2u);
}
