// Small files of the user's own, and what drawings, scanners and tables say in texts.
#include <algorithm>
#include <fstream>

#include "base/Files.h"
#include "base/TableText.h"
#include "base/Text.h"
#include "colour/Conversion.h"
#include "colour/Palette.h"
#include "document/DataFormat.h"
#include "document/DrawingProfilePreset.h"
#include "document/LabelTemplates.h"
#include "document/SavedViews.h"
#include "document/WHTMLAttrList.h"
#include "document/WPaperTypeMgr.h"
#include "document/preferences/OwnPreferences.h"
#include "document/preferences/WPrefsDoc.h"
#include "fills/Library.h"
#include "framework/Workspace.h"
#include "fuzz/Fuzz.h"
#include "medialibrary/FolderTitles.h"
#include "medialibrary/Volumes.h"
#include "module/albums/StoredFont.h"
#include "module/automation/CanvasText.h"
#include "module/links/TableCells.h"
#include "module/scanning/Scanner.h"

namespace {

// The readers share one temporary folder, made at the first call, so a file stays until something
// writes the same name again. An empty name gives the folder itself, for classes that take a
// folder.
std::filesystem::path fileCalled(const char* name) {
  static const TemporaryFile folder = *TemporaryFile::createFolder();
  return folder.path() / name;
}

// An older file is emptied first, and the stream closes at the end of the statement, so the path
// returned leads to the whole content.
std::filesystem::path fileOf(std::string_view content, const char* name) {
  std::ofstream(fileCalled(name), std::ios::binary) << content;
  return fileCalled(name);
}

// Call it only once the file has been written, for the result is used without asking whether
// reading worked.
std::string contentOf(const char* name) {
  return *readFile(fileCalled(name), 1 << 20);
}

// Unlike assert, this also stops the program in builds with NDEBUG.
void require(bool holds) {
  if (!holds) __builtin_trap();
}

// Both pointers are filled from lambdas, which therefore can't capture anything. example gives an
// input without its first letter, and read gets it without that letter too.
struct Reader {
  std::string (*example)();
  void (*read)(std::string_view);
};

// The place in this table is the letter that chooses a reader: labels are 'A', paper is 'B', fonts
// at the end are 'Q'. Add new ones at the end, for one put in between shifts the letters behind
// it, and kept inputs would reach another reader.
const Reader readers[] = {
    // Sheets of labels. One of the lengths is none that the old form can tell.
    {[] {
       LabelTemplate label{600'001, 250'000, {3, 10, 30'000, 0, 2'159'000, 2'794'000}};
       label.sheet.name = "Jars";
       (void)WLabelTemplates(fileCalled("")).save(label);
       return contentOf("user.tpl");
     },
     [](std::string_view input) {
       fileOf(input, "user.tpl");
       const WLabelTemplates all(fileCalled(""));
       // Each label that was loaded must be found again by findLike, whatever the file held.
       for (const auto& maker : all.makers())
         for (const LabelTemplate& label : maker.labels) require(all.findLike(label));
     }},
    // Sizes of paper
    {[] {
       (void)WPaperTypeMgr(fileCalled("")).AddUserType({0, "Plan", 9'000'000, 3'000'000});
       return contentOf("Plan.ptp");
     },
     [](std::string_view input) {
       fileOf(input, "Plan.ptp");
       for (const auto& type : WPaperTypeMgr(fileCalled("")).types()) require(type.width > 0);
     }},
    // Pens and hatches
    {[] {
       fills::Library pens;
       while (pens.removeArrowhead(2)) continue;
       pens.hatchLibraries().resize(1);
       pens.hatchLibraries()[0].hatches.resize(2);
       (void)pens.save(fileCalled("pens"));
       return contentOf("pens");
     },
     [](std::string_view input) {
       fills::Library pens;
       if (!pens.load(fileOf(input, "pens"))) return;
       for (const auto* styles : {&pens.standardStyles(), &pens.enhancedStyles()}) {
         for (const fills::LineStyle& style : *styles) {
           // A fresh outline for each style, so that styleOf sees nothing left over from the one
           // before.
           fills::Outline outline;
           style.applyTo(outline);
           (void)pens.styleOf(outline);
         }
       }
     }},
    // Drawing profiles
    {[] {
       (void)SaveDrawingProfilePreset(fileCalled("a.pst"), CDrawingProfile());
       return contentOf("a.pst");
     },
     [](std::string_view input) { (void)LoadDrawingProfilePreset(fileOf(input, "a.pst")); }},
    // Palettes
    {[] {
       using colour::Colour;
       const Colour steel = Colour::ofInk("Steel \"2\"", Colour::rgb(90, 95, 110), 50);
       return toBytes(colour::Palette{"Machines", {{steel, "Steel"}, {Colour::black(), "Black"}}});
     },
     [](std::string_view input) {
       auto palette = colour::paletteFrom(input);
       if (!palette) return;
       // Sorting comes before writing, so the order that goes round is the sorted one and not that
       // of the file. Only reading has to work; the entries aren't compared.
       colour::sort(palette->entries);
       require(colour::paletteFrom(toBytes(*palette)).ok());
     }},
    // Colour profiles
    {[] {
       const auto& bytes = colour::Profile::sRgb()->bytes();
       return std::string(bytes.begin(), bytes.end());
     },
     [](std::string_view input) {
       const auto profile = colour::Profile::read({input.begin(), input.end()});
       if (!profile) return;
       // The profile goes into the place for its own model, and the other stays empty. A model
       // other than CMYK is tried as RGB, and it is no failure if make turns it down.
       const bool isCmyk = (*profile)->model() == colour::Model::cmyk;
       const auto made =
           colour::Conversion::make(isCmyk ? colour::WorkingSpace{.rgb = {}, .cmyk = *profile}
                                           : colour::WorkingSpace{.rgb = *profile, .cmyk = {}});
       if (made) (void)(*made)->rgb(colour::Colour::rgb(1, 2, 3));
     }},
    // The workspace
    {[] {
       return std::string(
           "MENUS\nFile\n  57600  New\n  ---\n  57616-57631  Recent files\n"
           "  More\n    = 83d62464-9728-49c9-ac8a-68e60cc757c7\nKEYS\nCtrl+Shift+K  57600\n");
     },
     [](std::string_view input) {
       const auto workspace = framework::Workspace::read(input);
       if (workspace) require(framework::Workspace::read(workspace->write()).ok());
     }},
    // Views and labels that a drawing keeps in its preferences
    {[] { return std::string("3\t0\t90\t80\t0\t150.5\t1\t0\tWheel\n"); },
     [](std::string_view input) {
       WPrefsDoc preferences;
       setOwnPreference(preferences, document::savedViewsPreference, std::string(input));
       const auto views = savedViewsOf(preferences);
       setSavedViews(preferences, views);
       require(savedViewsOf(preferences).size() == views.size());
     }},
    {[] { return std::string("3 10 30000 0 2159000 2794000 1 2 3 4 1\nA4\nJars\n"); },
     [](std::string_view input) {
       WPrefsDoc preferences;
       // The same four numbers as those that open the example, 3 10 30000 0, so the two agree when
       // that example runs.
       preferences.SetLabelInfo({3, 10, 30'000, 0});
       setOwnPreference(preferences, document::labelSheetPreference, std::string(input));
       (void)labelSheetOf(preferences);
     }},
    // Attributes of web pages
    {[] {
       document::WHTMLAttrList list;
       list.Add("name", "Jörg");
       list.pairs.emplace_back();
       const auto blob = list.ToBlob();
       return std::string(reinterpret_cast<const char*>(blob.data()), blob.size());
     },
     [](std::string_view input) {
       const auto* const bytes = reinterpret_cast<const std::byte*>(input.data());
       // FromBlob gives a list for any bytes, so what it made of them is the measure: written and
       // read once more, it must be equal.
       const auto list = document::WHTMLAttrList::FromBlob({bytes, bytes + input.size()});
       require(document::WHTMLAttrList::FromBlob(list.ToBlob()) == list);
     }},
    // Formats of data fields, each with a value behind it
    {[] {
       return std::string(
           "\"about \"#,##0.00 mm\nabout 1,234.5 mm\nyyyy-MM-dd HH:mm\n2026-12-27 17:30");
     },
     [](std::string_view input) {
       const std::vector<std::string> lines = split(input, '\n');
       // Lines go in pairs: with four, i is 0 and 2. A last line without a partner is passed over.
       // Adding 1 on the left also suits an empty list, where size() - 1 would wrap round.
       for (std::size_t i = 0; i + 1 < lines.size(); i += 2) {
         const auto format = document::DataFormat::read(lines[i]);
         if (!format) continue;
         if (const auto value = format->valueOf(lines[i + 1])) (void)format->write(*value);
       }
     }},
    // What lies beside media
    {[] { return std::string("SEARCH ID: ARTLIB_2\r\n[Files]\r\nBOLT=Long bolt\r\n"); },
     [](std::string_view input) {
       // The same bytes stand under both names, so each reader meets them. The bolt.svg asked for
       // below is never written here; its name fits the key BOLT of the example.
       fileOf(input, "Volinfo.txt");
       fileOf(input, "FOLDER.CFG");
       (void)medialibrary::ReadVolumeInfo(fileCalled(""));
       (void)medialibrary::LookupFileTitle(fileCalled("bolt.svg"));
     }},
    // Tables of other programs
    {[] { return std::string("Part;\"Length; \"\"m\"\"\"\r\nBolt;1,5\r\n"); },
     [](std::string_view input) {
       for (const links::Cells& row : links::cellsIn(std::string(input)))
         for (const std::string& cell : row) (void)links::numberIn(cell);
     }},
    {[] {
       return toDif({{"Part", "Length"}, {"Bolt", "12"}}, "Parts");
     },
     [](std::string_view input) {
       // An empty table is left out; for others the number of rows must stay, even though the
       // title is dropped.
       if (const TextTable table = fromDif(input); !table.empty())
         require(fromDif(toDif(table, "")).size() == table.size());
     }},
    // Patterns of dots in macros
    {[] {
       fills::DotPattern::Dots dots(20, 9);
       dots.set(3, 4, true);
       return textOfCanvas(dots);
     },
     [](std::string_view input) {
       const auto dots = canvasOfText(input);
       // Two optionals are compared, so a text that can't be read again fails just like one with
       // other dots.
       if (dots) require(canvasOfText(textOfCanvas(*dots)) == dots);
     }},
    // Scanners
    {[] {
       return std::string(
           "    --mode Lineart|Gray|Color [Gray]\n    --resolution 50..1200dpi (in steps of 1) "
           "[50]\n");
     },
     [](std::string_view input) { (void)scanning::readOffers(input); }},
    // Fonts in settings
    {[] { return std::string("-12,400,0,0,34,0,0,0,0,3,2,1,Noto Sans"); },
     [](std::string_view input) {
       const auto font = albums::fontFrom(input);
       if (font) require(albums::fontFrom(toText(*font)) == font);
     }},
};

// The first byte tells which of them follows.
constexpr char first = 'A';

}  // namespace

std::vector<std::string> fuzz::examples() {
  std::vector<std::string> all;
  // all.size() is still the count of examples before this one, so the first gets 'A' and the
  // second 'B', the letters by which read finds them.
  for (const Reader& reader : readers) all.push_back(char(first + all.size()) + reader.example());
  return all;
}

void fuzz::read(std::string_view input) {
  // A byte below 'A' wraps round: '@' gives -1 and so the largest std::size_t. An empty input
  // gives 17, the size of the table. Both fail the one comparison below, so substr(1) runs only
  // when there is a first byte.
  const std::size_t place = input.empty() ? std::size(readers) : std::size_t(input[0] - first);
  if (place < std::size(readers)) readers[place].read(input.substr(1));
}
