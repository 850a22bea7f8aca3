// Uses the fonts of the package fonts-noto-core.
#include "fonts/Face.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "fonts/CFM.h"
#include "fonts/Library.h"
#include "fonts/WebFont.h"

using namespace fonts;
using testing::IsSupersetOf;

namespace {

// Asks the installed library anew at each call. The default style gives the regular face, as the
// first test checks by its PostScript name.
std::shared_ptr<const Face> noto(Style style = {}) {
  return Library::installed().find("Noto Sans", style).face;
}

// Writes the bytes to a file in the test folder and returns its path. The stream is a temporary
// object, so it is flushed and closed at the end of its statement, before a caller opens the file.
// A second call with the same name overwrites the first file. The name may contain a folder, which
// has to exist already.
std::string temporary(const std::string& name, std::span<const char> bytes) {
  const auto path = std::filesystem::path(testing::TempDir()) / name;
  std::ofstream(path, std::ios::binary).write(bytes.data(), std::streamsize(bytes.size()));
  return path.string();
}

}  // namespace

TEST(Face, MeasuresEverythingInPartsOfTheEm) {
  const auto face = noto();
  EXPECT_EQ(face->family(), "Noto Sans");
  EXPECT_EQ(face->postScriptName(), "NotoSans-Regular");
  // The font's grid is 1000 to the em: ascender 1069, descender -293, capitals 714, "H" 741 wide.
  const auto grid = [](double units) { return units * em / 1000; };
  // The expected values are computed in floating point, for example 1069 * em / 1000, so a
  // difference of one part of the em is allowed for rounding.
  EXPECT_NEAR(face->metrics().ascent, grid(1069), 1);
  EXPECT_NEAR(face->metrics().descent, grid(-293), 1);
  EXPECT_NEAR(face->metrics().capitalHeight, grid(714), 1);
  const GlyphId h = face->glyph(U'H');
  EXPECT_NEAR(face->advance(h), grid(741), 1);
  EXPECT_NEAR(face->outline(h).box.top, grid(714), 1);
  EXPECT_NEAR(face->outline(h).box.bottom, 0, 1);
  EXPECT_TRUE(face->outline(face->glyph(U' ')).path.isEmpty());
  // Glyphs count from 0, so glyphCount() is the first number past the end. It has to give an empty
  // outline, just as the space does.
  EXPECT_TRUE(face->outline(face->glyphCount()).path.isEmpty());
  EXPECT_FALSE(face->has(U'字'));
}

TEST(Face, GivesThreadsTheSameOutlines) {
  const auto face = Face::open(noto()->file());
  std::vector<std::vector<const Outline*>> seen(4);
  std::vector<std::thread> threads;
  // Each thread fills a vector of its own, and seen keeps its size while they run, so the vectors
  // need no lock. The only thing the threads share is the face.
  for (auto& outlines : seen) {
    threads.emplace_back([&] {
      // Addresses are collected, not copies, so the comparison below fails if two threads got
      // separate Outline objects for the same glyph, even with equal shapes.
      for (GlyphId glyph = 0; glyph < 500; ++glyph) outlines.push_back(&(*face)->outline(glyph));
    });
  }
  for (auto& thread : threads) thread.join();
  for (const auto& outlines : seen) EXPECT_EQ(outlines, seen[0]);
}

TEST(Face, ReadsWhetherAFontMayBeEmbedded) {
  const auto original = noto()->data();
  // The directory of a font file has a 12-byte header and 16 bytes per table, so 400 bytes cover
  // 24 tables (12 + 24 * 16 = 396). Limiting the search keeps it from finding the same letters by
  // chance in the data of a table.
  const auto table = std::string_view(original.data(), 400).find("OS/2");
  ASSERT_NE(table, std::string_view::npos);
  const auto byte = [&](std::size_t i) { return std::size_t(std::uint8_t(original[i])); };
  // A directory entry holds tag, checksum, offset and length, four bytes each, so the offset
  // starts 8 bytes after the tag, highest byte first: 00 00 01 A0 is 416. Going through uint8_t in
  // byte() keeps values above 127 from turning negative.
  const std::size_t offset =
      byte(table + 8) << 24 | byte(table + 9) << 16 | byte(table + 10) << 8 | byte(table + 11);

  // Bit 2 forbids embedding, 4 allows viewing and 8 allows editing. In the last case 6 = 2 | 4
  // sets two of them at once, and the more generous one has to win.
  const std::pair<char, Embedding> cases[] = {{0, Embedding::free},
                                              {2, Embedding::forbidden},
                                              {4, Embedding::viewing},
                                              {8, Embedding::editing},
                                              {6, Embedding::viewing}};
  for (const auto& [permissions, expected] : cases) {
    std::vector<char> bytes(original.begin(), original.end());
    // The permissions are a 16-bit number at byte 8 of the table, highest byte first, so byte 9
    // holds the low bits. The table's checksum is not adjusted, so the font has to open although
    // it no longer matches.
    bytes[offset + 9] = permissions;
    const auto face = Face::open(temporary("embedding.ttf", bytes));
    ASSERT_TRUE(face.ok());
    EXPECT_EQ((*face)->embedding(), expected) << int(permissions);
    const auto packed = webFont(**face, U"Handgloves");
    EXPECT_EQ(packed.ok(), expected != Embedding::forbidden);
    if (!packed) continue;
    EXPECT_TRUE(packed->starts_with("wOF2"));
    // Ten letters have to come out at less than a twentieth of the whole file, which shows that
    // the other glyphs were left out.
    EXPECT_LT(packed->size(), original.size() / 20);
  }
}

TEST(Face, RefusesWhatIsNoFont) {
  const auto font = noto()->data();
  EXPECT_FALSE(Face::open("/nowhere.ttf").ok());
  EXPECT_FALSE(Face::open(temporary("empty.ttf", {})).ok());
  EXPECT_FALSE(Face::open(temporary("text.ttf", std::string("no font at all"))).ok());
  // 60 bytes are the header and three directory entries (12 + 3 * 16), so the file begins like a
  // font but ends before any table.
  EXPECT_FALSE(Face::open(temporary("half.ttf", font.first(60))).ok());
  EXPECT_FALSE(Face::open(noto()->file(), 7).ok()) << "a file with one face";
}

TEST(StyleSet, FindsTheNearestStyle) {
  StyleSet styles;
  for (const Style style : {Style{300}, Style{400}, Style{700}, Style{700, true}})
    styles.add(style);
  EXPECT_EQ(styles.bits(), 0x1000 | 0x2000 | 0x40 | 0x10);
  // Slant counts before weight: italic 400 gets italic 700 although an upright 400 is there. Among
  // weights the smaller distance wins, so 500 goes to 400 (100 away) and not to 700 (200 away).
  const std::pair<Style, Style> cases[] = {
      {{400}, {400}}, {{900}, {700}}, {{100}, {300}}, {{400, true}, {700, true}}, {{500}, {400}}};
  for (const auto& [wanted, found] : cases) {
    EXPECT_EQ(styles.nearest(wanted), found) << wanted.weight << wanted.italic;
  }
}

TEST(Library, FindsFamiliesAndTellsWhenOneIsMissing) {
  Library& library = Library::installed();
  const auto bold = library.find("noto sans", {.weight = 700});
  EXPECT_EQ(bold.face->postScriptName(), "NotoSans-Bold");
  EXPECT_FALSE(bold.isSubstitute);
  const auto missing = library.find("Never Cast Grotesk", {});
  ASSERT_TRUE(missing.face);
  EXPECT_TRUE(missing.isSubstitute);
  // A font of signs with a similar name would write Greek.
  EXPECT_EQ(library.find("Standard", {}).face, library.find("Never Cast Standard", {}).face);

  const auto families = library.families();
  std::vector<std::string> names;
  for (const Family& family : families) names.push_back(family.name);
  // The machine may have other fonts too, so only these names are required.
  EXPECT_THAT(names, IsSupersetOf({"Noto Sans", "Noto Serif", "Noto Sans Hebrew"}));
  EXPECT_TRUE(library.family("Noto Sans")->styles.has({700, true}));
  EXPECT_TRUE(library.family("Noto Sans Hebrew")->isRightToLeft);
  // Unlike find(), family() offers no substitute for a name that is missing.
  EXPECT_FALSE(library.family("Never Cast Grotesk"));
}

TEST(Library, FindsAFaceForCharactersThatAFontLacks) {
  Library& library = Library::installed();
  for (const char32_t character : {U'a', U'ш', U'ع', U'क', U'א'}) {
    const auto face = library.findFor(character, "Noto Sans", {});
    EXPECT_TRUE(face->has(character)) << std::uint32_t(character);
  }
  // The face that steps in keeps to the design of the family asked for: a serif family gets serif
  // Hebrew.
  EXPECT_EQ(library.findFor(U'א', "Noto Serif", {.weight = 700})->family(), "Noto Serif Hebrew");
  // The character lies in a private use area, where no font is expected to have it. The answer is
  // then the face of the family itself, not null.
  const auto nobodyHasIt = library.findFor(U'\U000F1234', "Noto Sans", {});
  EXPECT_EQ(nobodyHasIt, library.find("Noto Sans", {}).face);
}

TEST(Library, NoticesNewFonts) {
  namespace fs = std::filesystem;
  const fs::path folder = fs::path(testing::TempDir()) / "new-fonts";
  // A folder left by an earlier run would already contain new.ttf. The library would then not
  // start empty, and copy_file would throw because the file exists.
  fs::remove_all(folder);
  fs::create_directories(folder / "fonts");
  std::ofstream(folder / "fonts.conf")
      << "<fontconfig><dir>" << (folder / "fonts").string() << "</dir><cachedir>"
      << (folder / "cache").string() << "</cachedir></fontconfig>";
  // The path is fetched before the variable changes, so that the installed library is asked under
  // the machine's own configuration.
  const std::string file = noto()->file();
  setenv("FONTCONFIG_FILE", (folder / "fonts.conf").c_str(), 1);
  Library library;
  EXPECT_TRUE(library.families().empty());
  EXPECT_EQ(library.find("Noto Sans", {}).face, nullptr);
  EXPECT_FALSE(library.refresh());

  fs::copy_file(file, folder / "fonts" / "new.ttf");
  EXPECT_TRUE(library.refresh());
  unsetenv("FONTCONFIG_FILE");
  EXPECT_FALSE(library.find("Noto Sans", {}).isSubstitute);
}

TEST(Library, ShowsTextOfAFontWithoutOutlinesInAnother) {
  namespace fs = std::filesystem;
  const fs::path folder = fs::path(testing::TempDir()) / "hollow-fonts";
  fs::remove_all(folder);
  fs::create_directories(folder);
  // With nothing but zeros in the table that says where they begin, all glyphs are empty.
  std::string bytes(noto()->data().begin(), noto()->data().end());
  const auto numberAt = [&](std::size_t place) {
    std::size_t number = 0;
    for (int i = 0; i < 4; ++i) number = number << 8 | std::uint8_t(bytes[place + i]);
    return number;
  };
  const std::size_t entry = bytes.find("loca");
  // Places 8 and 12 of the directory entry give the offset and length of the table. With zeros
  // throughout, each glyph ends where it begins.
  std::fill_n(bytes.begin() + numberAt(entry + 8), numberAt(entry + 12), '\0');
  temporary("hollow-fonts/hollow.ttf", bytes);
  fs::copy_file(Library::installed().find("Noto Serif", {}).face->file(), folder / "serif.ttf");
  std::ofstream(folder / "fonts.conf")
      << "<fontconfig><dir>" << folder.string() << "</dir></fontconfig>";

  setenv("FONTCONFIG_FILE", (folder / "fonts.conf").c_str(), 1);
  const Library library;
  // Reset before the first ASSERT, which may leave the test early and would otherwise pass the
  // setting on to later tests.
  unsetenv("FONTCONFIG_FILE");
  // The family is still listed by name; only find() replaces it with one that can be drawn.
  ASSERT_TRUE(library.family("Noto Sans"));
  const Found found = library.find("Noto Sans", {});
  EXPECT_TRUE(found.isSubstitute);
  EXPECT_EQ(found.face->family(), "Noto Serif");
}

TEST(FontNumbers, StandForNamesOfMissingFontsToo) {
  const int noto = installedFontNumber("noto sans");
  ASSERT_GE(noto, 0);
  EXPECT_EQ(noto, fontNumber("Noto Sans"));
  EXPECT_TRUE(faceNumbered(noto)->isInstalled());
  EXPECT_EQ(installedFontNumber("Gone Grotesk"), -1);
  // fontNumber() gives a number even to a name that is not installed, and that number keeps the
  // name. installedFontNumber() answers -1 instead.
  const int gone = fontNumber("Gone Grotesk");
  EXPECT_EQ(faceNumbered(gone)->name, "Gone Grotesk");
  EXPECT_FALSE(faceNumbered(gone)->isInstalled());
  EXPECT_FALSE(faceNumbered(-1) || faceNumbered(1 << 30));

  const auto access = CFMBeginFontAccess(gone, {}, 1000);
  ASSERT_TRUE(access);
  EXPECT_GT(access->CFMGetCharWidths(U'W'), access->CFMGetCharWidths(U'i'));
  EXPECT_FALSE(access->CFMGetCharOutline(U'W').isEmpty());
  // Capitals are 714 high at a size of 1000 in Noto Sans. The missing font is drawn with a
  // substitute, hence the wider margin of 20.
  EXPECT_NEAR(double(access->CFMGetCharExtents(U'W').height()), 714, 20);
  EXPECT_TRUE(faceNumbered(CFMFindFontForLanguageID("he"))->isRightToLeft);
}
