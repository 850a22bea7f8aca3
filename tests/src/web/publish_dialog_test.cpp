/*
 * Drives the dialog that publishes a drawing as web pages by posting commands and typing keys,
 * then looks at the files and messages that come of it. A User object gets its steps before the
 * command runs, because the command itself opens the dialogs in which those steps are taken. Files
 * are written by tasks that outlast the dialog, so FinishLastingTasks comes before a look into the
 * folder. The last two tests open no dialog and check how choices are kept with the drawing or
 * carried by presets.
 */
#include "harness/SilentFolder.h"
#include "harness/User.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/frame/CPresetManager.h"
#include "module/web/ExportPresets.h"
#include "module/web/Pictures.h"
#include "module/web/WHTMLExpDlgPropSheet.h"
#include "names/dialogs/WebExport.h"
#include "names/dialogs/WebExportImages.h"
#include "names/dialogs/WebExportProblems.h"
#include "names/dialogs/WebImagesPage.h"
#include "names/dialogs/WebServer.h"
#include "raster/Files.h"
#include "src/docview/Editing.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/controls/CTabCtrl.h"
#include "windows/controls/WCtrlContainerList.h"

namespace {

namespace fs = std::filesystem;
using enum dialogs::WebExport::Control;

// Starts with one square in the drawing, so that there is a picture to publish, and with a folder
// of its own for the output.
class PublishDialog : public Editing {
 protected:
  PublishDialog() : folder_(*TemporaryFile::createFolder()) { draw(square(0, 0)); }

  // Asks for the active page anew on each call, so the same expression means another page after
  // SetActivePage. The cast to a reference throws if the dialog is no property sheet.
  static CPropertyPage& page(CDialog& sheet) {
    return *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
  }

  const TemporaryFile folder_;
};

}  // namespace

TEST_F(PublishDialog, AsksBeforeItMakesFoldersAndReplacesPages) {
  // Neither of the two levels exists yet, so agreeing to the question has to create both.
  const fs::path target = folder_.path() / "new" / "site";
  const fs::path page1 = target / "Drawing 1.htm";
  User user(program.frame());
  user.inDialog([&](CDialog& sheet) {
        page(sheet).SetDlgItemText(folder, target.string());
        // The command is posted and not sent: the callback returns first, and the sheet handles OK
        // from its message queue afterwards.
        sheet.PostMessage(WM_COMMAND, IDOK);
      })
      .answers("does not exist", IDYES);
  ASSERT_TRUE(program.command(cmd::publishAsWebPage));
  FinishLastingTasks();
  ASSERT_TRUE(fs::exists(page1));
  // The folder of the pictures is named like the page without its ending. Page and folder make the
  // two entries counted below; a leftover temporary file would be a third.
  EXPECT_TRUE(fs::exists(target / "Drawing 1" / "hex1.png"));
  // Nothing stays of the way there.
  EXPECT_EQ(std::distance(fs::directory_iterator(target), {}), 2);

  // These four letters are the whole file, so a size of 4 at the end shows that answering No kept
  // it.
  ASSERT_TRUE(replaceFile(page1, "mine"));
  // No folder is typed this time: the sheet has to remember the one from before, or there would be
  // no page to ask about. After the No it is still open and has to be cancelled.
  user.inDialog([](CDialog& sheet) { sheet.PostMessage(WM_COMMAND, IDOK); })
      .answers("Drawing 1.htm", IDNO)
      .cancels();
  ASSERT_TRUE(program.command(cmd::publishAsWebPage));
  FinishLastingTasks();
  EXPECT_EQ(fs::file_size(page1), 4u);
}

TEST_F(PublishDialog, TellsHowItEndedWhileItStaysOpen) {
  // Where the folder of the pictures would be.
  ASSERT_TRUE(replaceFile(folder_.path() / "Drawing 1", "mine"));
  User user(program.frame());
  user.inDialog([&](CDialog& sheet) {
        page(sheet).SetDlgItemText(folder, folder_.path().string());
        // Apply publishes without closing the sheet. That is why the script still has a sheet to
        // cancel after the message about the failure.
        sheet.PostMessage(WM_COMMAND, ID_APPLY_NOW);
      })
      .answers("could not be written", IDOK)
      .cancels();
  ASSERT_TRUE(program.command(cmd::publishAsWebPage));
}

TEST_F(PublishDialog, WaitsForNoFolderThatDoesNotAnswer) {
  const fs::path site = folder_.path() / "site";
  fs::create_directory(site);
  // The destination is stored before the dialog opens, so filling in the field already meets the
  // folder that gives no answer.
  program.app().GetAppPrefs().SetDestPath(site.string());
  const SilentFolder silent(site);
  if (!silent) GTEST_SKIP() << "only the administrator can make such a folder";
  User user(program.frame());
  user.inDialog([&](CDialog& sheet) {
        // The field must not offer the stored folder. Typed by hand it is accepted, and the
        // failure comes as a message after OK.
        EXPECT_NE(page(sheet).GetDlgItemText(folder), site.string());
        page(sheet).SetDlgItemText(folder, site.string());
        sheet.PostMessage(WM_COMMAND, IDOK);
      })
      .answers("timed out", IDOK)
      .cancels();
  ASSERT_TRUE(program.command(cmd::publishAsWebPage));
}

TEST_F(PublishDialog, AsksForTheServerBeforeAnythingIsWritten) {
  User user(program.frame());
  user.inDialog([&](CDialog& sheet) {
        page(sheet).SetDlgItemText(folder, folder_.path().string());
        // Uploading is ticked without a server being named, which makes OK ask for one in a second
        // dialog.
        page(sheet).CheckDlgButton(upload, true);
        sheet.PostMessage(WM_COMMAND, IDOK);
      })
      .inDialog([](CDialog& server) {
        EXPECT_EQ(server.templateId(), dialogs::webServer);
        // Giving up here leads back to the sheet, which the next step cancels. Had the pages been
        // written before the question, the folder would not be empty at the end.
        server.PostMessage(WM_COMMAND, IDCANCEL);
      })
      .cancels();
  ASSERT_TRUE(program.command(cmd::publishAsWebPage));
  FinishLastingTasks();
  EXPECT_TRUE(fs::is_empty(folder_.path()));
}

TEST_F(PublishDialog, OptionsThatAreChangedMeanwhileCountAtOnce) {
  User user(program.frame());
  user.inDialog([&](CDialog& sheet) {
        page(sheet).SetDlgItemText(folder, folder_.path().string());
        // From here on page(sheet) is the page with the images, so the next line presses a button
        // there and not on the first page.
        dynamic_cast<CPropertySheet&>(sheet).SetActivePage(2);
        page(sheet).PostMessage(WM_COMMAND, dialogs::WebExportImages::options);
      })
      .inDialog([](CDialog& sheet) {
        // What suits drawings is chosen until somebody chooses.
        EXPECT_TRUE(page(sheet).IsDlgButtonChecked(dialogs::WebImagesPage::png));
        // Clears the buttons from jpeg to png and checks gif, which relies on their identifiers
        // being consecutive. The OK after it confirms the options, and the last step confirms the
        // sheet beneath.
        page(sheet).CheckRadioButton(dialogs::WebImagesPage::jpeg, dialogs::WebImagesPage::png,
                                     dialogs::WebImagesPage::gif);
        sheet.PostMessage(WM_COMMAND, IDOK);
      })
      .inDialog([](CDialog& sheet) { sheet.PostMessage(WM_COMMAND, IDOK); });
  ASSERT_TRUE(program.command(cmd::publishAsWebPage));
  FinishLastingTasks();
  EXPECT_TRUE(fs::exists(folder_.path() / "Drawing 1" / "hex1.gif"));
}

TEST_F(PublishDialog, ANameGoesOnBeingTypedWhenThePreviewIsReady) {
  // A second square gives the list of images its second row.
  draw(square(60, 0));
  User user(program.frame());
  user.inDialog([&](CDialog& open) {
    auto& sheet = dynamic_cast<web::WHTMLExpDlgPropSheet&>(open);
    sheet.SetActivePage(2);
    // Lets the program go on working until the preview is there; without a preview this would not
    // return.
    const auto awaitPreview = [&] {
      while (!sheet.preview()) program.settle();
    };
    awaitPreview();
    auto& images = *page(sheet).GetDlgItem<WCtrlContainerList>(dialogs::WebExportImages::images);
    ASSERT_EQ(images.GetRowCount(), 2);
    images.SetFocus();
    test_input::type(images, "left");
    test_input::key(images, VK_RETURN);
    program.settle();
    images.SetCurrentSelection(0, 1);
    // Half of the name is typed when the preview is dropped and made anew. If the arriving preview
    // ended the typing, the rest would become a name of its own or be lost.
    test_input::type(images, "ri");
    sheet.forgetPreview();
    awaitPreview();
    test_input::type(images, "ght");
    test_input::key(images, VK_RETURN);
    program.settle();
    awaitPreview();
    // Only the bare name was typed; the folder and the ending are added to it.
    EXPECT_EQ(images.GetCell(0, 0).text, "Drawing 1/left.png");
    EXPECT_EQ(images.GetCell(0, 1).text, "Drawing 1/right.png");
    sheet.PostMessage(WM_COMMAND, IDCANCEL);
  });
  ASSERT_TRUE(program.command(cmd::publishAsWebPage));
}

TEST_F(PublishDialog, ProblemsLeadToTheObjectsThatHaveThem) {
  const Rect paper = version().pages().front()->details->page->area();
  // Ends exactly at three edges of the paper, so it must not be taken for something that reaches
  // beyond.
  draw({paper.left, paper.top, paper.right, paper.top - 10 * mm});
  // Begins 1 mm to the left of the paper and is therefore the one object with the problem.
  const WNodeHandle outside = draw({paper.left - mm, paper.bottom + mm, 0, paper.bottom});
  // Drawn last, so that the selection is not already the object that the double click has to
  // select.
  draw(square(0, 0));
  User user(program.frame());
  user.inDialog([&](CDialog& sheet) {
    // The tab tells of them before anybody looks there.
    const auto& tabs = *sheet.GetDlgItem<CTabCtrl>(sheetTabs);
    while (tabs.GetItemText(5) == "Problems") program.settle();
    dynamic_cast<CPropertySheet&>(sheet).SetActivePage(5);
    auto& problems = *page(sheet).GetDlgItem<CRowsCtrl>(dialogs::WebExportProblems::problems);
    problems.Expand(0);
    const PixelRect row = problems.GetRowRect(0);
    // Half a row below the end of row 0 is the middle of row 1, the first object under the opened
    // problem. With a row from 0 to 20 that is 20 + 10 = 30.
    test_input::doubleClick(problems, {row.right / 2, row.bottom + row.height() / 2});
  });
  ASSERT_TRUE(program.command(cmd::publishAsWebPage));
  program.settle();
  EXPECT_THAT(selected(), testing::ElementsAre(outside)) << "and not what ends at the edge";
}

TEST_F(PublishDialog, AWebImageIsSavedAsItIsShown) {
  const fs::path file = folder_.path() / "part.png";
  User user(program.frame());
  user.inDialog([](CDialog& dialog) { dialog.PostMessage(WM_COMMAND, IDOK); })
      .choosesFile(file.string());
  ASSERT_TRUE(program.command(cmd::previewAsWebImage));
  program.settle();
  const auto bytes = readFile(file, 1 << 20);
  ASSERT_TRUE(bytes) << bytes.reason();
  const auto header = raster::readHeader(*bytes);
  // At 96 dots per inch 39 pixels are 39 / 96 * 25.4 = 10.3 mm; the tolerance of two leaves room
  // for rounding at both edges.
  ASSERT_TRUE(header);
  // The square that is selected, and its outline, at 96 dots per inch.
  EXPECT_NEAR(header->size.width, 39, 2);
}

TEST_F(PublishDialog, WhatWasChosenHoldsTheNextTime) {
  web::WebExport choice = web::exportOf(drawing());
  // A reference into choice, so what is changed through it is part of what remember() stores.
  web::WHTMLExportSettings& chosen = choice.all.settings;
  chosen.pictures =
      std::ranges::find(web::pictureChoices(), web::PictureFormat::jpeg, [](const auto& each) {
        return each.choice.format;
      })->choice;
  // Turning the four flags round, instead of setting them, makes them differ from the defaults
  // whatever those are. A flag that was not stored would show.
  for (bool web::WHTMLExportSettings::*const each :
       {&web::WHTMLExportSettings::keepsBitmaps, &web::WHTMLExportSettings::hasClientMaps,
        &web::WHTMLExportSettings::textAsPicture, &web::WHTMLExportSettings::hasScripts})
    chosen.*each = !(chosen.*each);
  const web::PictureId picture{version().data().activePage, 0, 0, 40, 40, 0};
  choice.all.ownPictures[picture].name = "logo";
  ASSERT_TRUE(web::remember(drawing(), choice));
  // Read from the drawing again, and found under an equal identifier.
  EXPECT_EQ(web::exportOf(drawing()).all.ownPictures[picture].name, "logo");
  const web::WHTMLExportSettings now = web::settingsOf(drawing());
  EXPECT_EQ(now.pictures, chosen.pictures);
  EXPECT_EQ(std::tuple(now.keepsBitmaps, now.hasClientMaps, now.textAsPicture, now.hasScripts),
            std::tuple(chosen.keepsBitmaps, chosen.hasClientMaps, chosen.textAsPicture,
                       chosen.hasScripts));
}

TEST_F(PublishDialog, PresetsBringBackWhatWasChosenButNoPassword) {
  web::WebExport choice = web::exportOf(drawing());
  choice.server = {.name = "ftp.example.org", .password = "secret"};
  choice.all.settings.dotsPerInch = 150;
  // While an export is open, presets are taken from it and applied to it. Only its address is
  // handed over, so choice has to outlive this state, which ends with the null pointer below.
  web::setOpenExport(&choice);
  CPresetManager& manager = CPresetManager::ofProgram();
  const PresetFile preset = manager.find(web::exportPresetType)->present(drawing());
  EXPECT_THAT(preset.content, testing::Not(testing::HasSubstr("secret")));
  ASSERT_TRUE(manager.SavePreset(web::exportPresetType, "Site", preset));
  // Puts back what the drawing holds, so that server and resolution can return only through the
  // preset. The object stays the same, and so does its address.
  choice = web::exportOf(drawing());
  ASSERT_TRUE(manager.ApplyPreset(drawing(), web::exportPresetType, "Site"));
  EXPECT_EQ(choice.server.name, "ftp.example.org");
  EXPECT_EQ(choice.all.settings.dotsPerInch, 150);

  web::addUsualPreset();
  ASSERT_TRUE(manager.ApplyPreset(drawing(), web::exportPresetType, "Default settings"));
  web::setOpenExport(nullptr);
  // The usual preset resets the resolution from 150 to 96 but leaves the server as it was.
  EXPECT_EQ(choice.server.name, "ftp.example.org");
  EXPECT_EQ(choice.all.settings.dotsPerInch, 96);

  // In the panel, before the dialog opens.
  ASSERT_TRUE(manager.ApplyPreset(drawing(), web::exportPresetType, "Site"));
  // With no export open the preset was applied to nothing but the drawing. Opening one hands its
  // values over to choice.
  web::setOpenExport(&choice);
  web::setOpenExport(nullptr);
  EXPECT_EQ(choice.all.settings.dotsPerInch, 150);
}
