/*
 * Tests how a drawing trades content with the outside: files brought in, a picture written out,
 * and copies handed to a mail program. The fixture runs a program with a home folder; input files
 * are written there, read, and placed in its drawing. Each test then looks at the drawing, at the
 * file written, or at what a script in place of the mail program received. Nothing needs the real
 * mail program, because that script is found first through the search path.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Text.h"
#include "document/PageTree.h"
#include "filters/WFilterManager.h"
#include "harness/RunningProgram.h"
#include "module/docservices/Exporting.h"
#include "module/docservices/Importing.h"

namespace {

namespace fs = std::filesystem;

class ExchangeCommands : public testing::Test {
 protected:
  // Writes an input file into the home folder and returns its full path, ready for bring().
  std::string file(const std::string& name, const std::string& content) {
    const fs::path path = program.home() / name;
    EXPECT_TRUE(replaceFile(path, content));
    return path;
  }
  /// Two squares, which are 2 by 1 inches together.
  std::string plate() {
    return file(
        "plate.svg",
        "<svg xmlns='http://www.w3.org/2000/svg' width='2in' height='1in' viewBox='0 0 2 1'>"
        "<path d='M0 0h1v1h-1z'/><path d='M1 0h1v1h-1z' fill='red'/></svg>");
  }
  // Reading and placing are two steps that can both fail; the caller gets the result of whichever
  // failed first.
  Result bring(const std::string& path) {
    const auto read = readForImport(path);
    return read ? placeImport(drawing, read->content, {}) : read.result();
  }

  RunningProgram program;
  // Refers to the document of the program above, so it has to be declared after it.
  WVGDoc& drawing = program.document();
};

}  // namespace

TEST_F(ExchangeCommands, AFileComesAsOneGroupOrOnItsLayersInOneStep) {
  ASSERT_TRUE(bring(plate()));
  ASSERT_EQ(drawing.TreeMgr()->NumSelected(), 1u);
  EXPECT_EQ(drawing.version().find(drawing.selection().ids().front())->name(), "plate.svg");

  // One line object in DXF, as pairs of group code and value; code 8 carries the layer name.
  const auto line = [](const std::string& layer) {
    return "0\nLINE\n8\n" + layer + "\n10\n0\n20\n0\n11\n10\n21\n10\n";
  };
  const std::string entities = "0\nSECTION\n2\nENTITIES\n" + line("Axes") + line("Edges");
  ASSERT_TRUE(bring(file("part.dxf", entities + "0\nENDSEC\n0\nEOF\n")));
  const auto edges = [this] {
    return document::layerNamed(drawing.version(), *drawing.version().pages().front(), "Edges");
  };
  ASSERT_TRUE(edges());
  EXPECT_FALSE(edges()->children.isEmpty());
  // A single command has to take away the layer together with its line.
  ASSERT_TRUE(program.command(33548));
  EXPECT_FALSE(edges());
}

TEST_F(ExchangeCommands, APictureOfTheSelectionHasItsSizeAndResolution) {
  ASSERT_TRUE(bring(plate()));
  const filters::Filter& png = *WFilterManager::instance().find(filters::pngId);
  filters::WriteRequest request = exportRequestOf(drawing, ExportRange::selection);
  request.options = png.options();
  com::put(*request.options, "Resolution", std::int32_t(150));
  const fs::path path = program.home() / "plate.png";
  ASSERT_TRUE(exportFile(png, path, request));
  const auto header = png.readHeader(*InputFile::open(path));
  ASSERT_TRUE(header) << header.reason();
  // 2 inches at 150 pixels each give 300, and 1 inch gives 150.
  EXPECT_EQ(header->size, (PixelSize{300, 150}));
  // PNG keeps whole pixels per metre, so 150 per inch cannot come back exactly.
  EXPECT_NEAR(header->horizontal.perInch(), 150, 0.1);
}

TEST_F(ExchangeCommands, MailingAttachesCopiesAndLeavesTheDrawingAsItWas) {
  // The script writes each of its arguments on a line of its own, which the loop below reads back.
  const fs::path mailer =
      file("xdg-email", "#!/bin/sh\nprintf '%s\\n' \"$@\" > \"$HOME/message\"\n");
  fs::permissions(mailer, fs::perms::owner_all);
  // Copied into a string, since setenv may invalidate what getenv returned.
  const std::string usualPath = std::getenv("PATH");
  setenv("PATH", program.home().c_str(), 1);
  // An empty drawing gives nothing to send, so the command is refused.
  EXPECT_FALSE(program.command(33672));
  ASSERT_TRUE(bring(plate()));
  const std::string own = program.home() / "shaft.plx";
  ASSERT_TRUE(drawing.DoSave(own));
  EXPECT_TRUE(program.command(33672));
  setenv("PATH", usualPath.c_str(), 1);

  const auto message = readFile(program.home() / "message", 10'000);
  ASSERT_TRUE(message);
  std::vector<std::string> attached;
  for (const fs::path argument : split(*message, '\n')) {
    // Leaves out options and the drawing's own file, so an attached original would be missing from
    // the list.
    if (argument != own && fs::is_regular_file(argument)) attached.push_back(argument.filename());
  }
  EXPECT_THAT(attached, testing::ElementsAre("shaft.plx", "shaft.jpg"));
  EXPECT_FALSE(drawing.IsModified());
  EXPECT_EQ(drawing.GetPathName(), own);
  EXPECT_TRUE(fs::exists(own));
}
