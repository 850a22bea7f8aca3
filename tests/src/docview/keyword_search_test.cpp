// Finding drawings by their keywords.
#include <gmock/gmock.h>

#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/docview/files/FilePreview.h"
#include "module/docview/files/KeywordSearch.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "names/dialogs/FilePreview.h"
#include "names/dialogs/KeywordSearch.h"
#include "windows/dialogs/CFileDialog.h"

namespace fs = std::filesystem;

TEST(KeywordQuery, TakesWholeWordsAndPlusBeforeComma) {
  const struct {
    const char *query, *keywords;
    bool isFound;
  } cases[] = {
      {"steel + bearing, sketch", "Bearing , STEEL", true},
      {"steel+bearing,sketch", "sketch", true},
      {"steel+bearing,sketch", "steel", false},
      {"sketch, steel+bearing", "steel, bearing", true},
      {"bear", "bearing", false},
      {"ball bearing", "ball bearing, steel", true},
      {"", "anything", true},
      {" , ", "", true},
      {"steel", "", false},
  };
  for (const auto& each : cases)
    EXPECT_EQ(KeywordQuery(each.query).matches(each.keywords), each.isFound)
        << each.query << " in " << each.keywords;
}

TEST(KeywordSearch, OpensWhatItFindsBelowTheFolder) {
  RunningProgram program;
  const fs::path folder = program.home() / "parts", deeper = folder / "small";
  fs::create_directories(deeper);
  const auto save = [&](const fs::path& path, const char* keywords) {
    program.document().summary().keywords = keywords;
    ASSERT_TRUE(program.document().DoSave(path));
  };
  save(folder / "plate.plx", "steel, plate");
  save(deeper / "nut.plx", "steel, nut");
  save(deeper / ".hidden.plx", "steel");
  Progress progress;
  const auto count = [&](const char* query, bool isDeep) {
    return searchDrawings(folder, KeywordQuery(query), isDeep, progress).size();
  };
  EXPECT_EQ(count("steel", true), 2u);
  EXPECT_EQ(count("steel", false), 1u);
  EXPECT_TRUE(searchDrawings(folder / "none", KeywordQuery(""), true, progress).empty());

  program.app().GetAppPrefs().SetDrawDocsDir(folder.string());
  program.document().OnCloseDocument();
  User user(program.frame());
  user.does([] {
        auto& dialog = dynamic_cast<CFileDialog&>(*test_input::openDialog());
        dialog.options->PostMessage(WM_COMMAND, dialogs::FilePreview::findByKeywords);
      })
      .inDialog([](CDialog& dialog) {
        using enum dialogs::KeywordSearch::Control;
        dialog.SetDlgItemText(keywords, "nut");
        dialog.SendMessage(WM_COMMAND, searchButton);
        dialog.SendMessage(WM_COMMAND, IDOK);
      });
  ASSERT_TRUE(program.command(cmd::openDrawings));
  program.settle();
  ASSERT_TRUE(GetActiveVGDoc());
  EXPECT_EQ(fs::path(program.document().GetPathName()).filename(), "nut.plx");
}

TEST(Keywords, AreChangedInFilesThatAreNotOpen) {
  RunningProgram program;
  const fs::path folder = program.home(), plate = folder / "plate.plx", open = folder / "open.plx";
  program.document().summary().notes = "first batch";
  ASSERT_TRUE(program.document().DoSave(plate));
  ASSERT_TRUE(program.document().DoSave(open));
  User user(program.frame());
  const auto words = [](const fs::path& path) {
    const FilePreview preview = FilePreview::of(path);
    return preview.keywords + "; " + preview.notes;
  };
  const auto type = [](const fs::path& path, const char* keywords) {
    return [=] {
      test_input::showFile(path);
      CDialog& page = *dynamic_cast<CFileDialog&>(*test_input::openDialog()).options;
      EXPECT_EQ(page.GetDlgItem(dialogs::FilePreview::keywordsField)->IsWindowEnabled(),
                path.filename() == "plate.plx");
      page.SetDlgItemText(dialogs::FilePreview::keywordsField, keywords);
    };
  };
  user.does([&] {
        type(plate, "steel")();
        test_input::showFile({});
      })
      .answers("plate.plx", IDYES)
      .cancels();
  program.command(cmd::openDrawings);
  EXPECT_EQ(words(plate), "steel; first batch");

  user.does([&] {
        type(plate, "brass")();
        test_input::keyInDialog(VK_ESCAPE);
      })
      .answers("plate.plx", IDNO);
  program.command(cmd::openDrawings);
  EXPECT_EQ(words(plate), "steel; first batch");

  user.does([&] {
    type(open, "")();
    test_input::chooseFile(plate);
  });
  program.command(cmd::openDrawings);
  program.settle();
  EXPECT_EQ(program.document().GetPathName(), plate);
  EXPECT_EQ(program.document().summary().keywords, "steel");
}
