/*
 * Turns the statistics, and some facts read from the document and its file, into the lines of a
 * report. describe looks up the row of a section, lets a Writer put down the heading, runs the
 * row's method and hands over the lines. The private helpers leave out counts of 0 and empty
 * values; methods that end up with nothing but the heading can then say so through orElse, which
 * therefore has to come after the lines it judges. textOf makes plain text of the result.
 */
#include "module/documentinfo/Report.h"

#include <fcntl.h>
#include <sys/stat.h>

#include "application/Measures.h"
#include "base/Country.h"
#include "base/Resolution.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/Units.h"
#include "colour/WClrPaletteMgr.h"
#include "document/DocumentData.h"
#include "document/PaperTypes.h"
#include "fonts/Library.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/documentinfo.h"
#include "names/texts/effects.h"
#include "names/texts/panels.h"
#include "names/texts/status.h"
#include "styles/ColourStyles.h"

namespace documentinfo {

namespace {

namespace fs = std::filesystem;
using colour::Model;
using raster::Kind;

// Pairs a counter with its label. The tables below also fix the order in which the lines appear.
struct CountLine {
  Count count;
  TextId name;
};

constexpr CountLine objectCounts[] = {
    {Count::objects, texts::informationAllObjects},
    {Count::nodes, texts::informationNodes},
    {Count::mostNodes, texts::informationMostNodes},
    {Count::mostSubpaths, texts::informationMostSubpaths},
    {Count::groups, texts::informationGroups},
    {Count::curves, texts::informationCurves},
    {Count::rectangles, texts::informationRectangles},
    {Count::ellipses, texts::informationEllipses},
    {Count::polygons, texts::informationPolygons},
    {Count::dimensions, texts::informationDimensions},
    {Count::callouts, texts::informationCallouts},
    {Count::angles, texts::informationAngles},
    {Count::embedded, texts::informationEmbedded},
    {Count::linkedFiles, texts::informationLinkedFiles},
    {Count::guidelines, texts::informationGuidelines},
    {Count::connectors, texts::informationConnectors},
    {Count::meshes, texts::informationMeshes},
    {Count::symbols, texts::informationSymbols},
    {Count::symbolInstances, texts::informationSymbolInstances},
};
// Lenses must stay last: Writer::effects puts the kinds of lenses right after this table,
// indented, so they read as parts of that line.
constexpr CountLine effectCounts[] = {
    {Count::envelopes, texts::informationEnvelopes},
    {Count::perspectives, texts::informationPerspectives},
    {Count::blends, texts::informationBlends},
    {Count::extrusions, texts::informationExtrusions},
    {Count::bevels, texts::informationBevels},
    {Count::contours, texts::informationContours},
    {Count::containers, texts::informationContainers},
    {Count::clones, texts::informationClones},
    {Count::lenses, texts::informationLenses},
};
// Apart from effectCounts because the kinds of lenses go in between.
constexpr CountLine furtherEffects[] = {
    {Count::transparencies, texts::informationTransparencies},
    {Count::distortions, texts::informationDistortions},
    {Count::shadows, texts::informationShadows},
};
constexpr CountLine fillCounts[] = {
    {Count::unfilled, texts::informationUnfilled},
    {Count::uniformFills, texts::informationUniform},
    {Count::gradients, texts::informationGradients},
    {Count::patterns, texts::informationPatterns},
    {Count::textures, texts::informationTextures},
    {Count::printerTextures, texts::informationPrinterTextures},
    {Count::hatchings, texts::informationHatchings},
};
constexpr CountLine outlineCounts[] = {
    {Count::unoutlined, texts::informationUnoutlined},
    {Count::outlined, texts::informationOutlined},
    {Count::behindFill, texts::informationBehindFill},
    {Count::scaledWithObject, texts::informationScaled},
};

// Decides the order of the kinds, whatever the order in the statistics.
constexpr std::pair<fills::LensKind, TextId> lenses[] = {
    {fills::LensKind::brighten, texts::lensBrighten},
    {fills::LensKind::addColour, texts::lensAddColour},
    {fills::LensKind::limitColour, texts::lensLimitColour},
    {fills::LensKind::mapColours, texts::lensMapColours},
    {fills::LensKind::fishEye, texts::lensFishEye},
    {fills::LensKind::heatMap, texts::lensHeatMap},
    {fills::LensKind::invert, texts::lensInvert},
    {fills::LensKind::magnify, texts::lensMagnify},
    {fills::LensKind::tintedGrey, texts::lensTintedGrey},
    {fills::LensKind::transparency, texts::lensTransparency},
    {fills::LensKind::wireframe, texts::lensWireframe},
};

// A model that is neither here nor folded into one of these by `variants` doesn't appear in the
// report.
constexpr std::pair<Model, TextId> models[] = {
    {Model::cmyk, texts::colourModelCmyk}, {Model::cmy, texts::informationCmy},
    {Model::rgb, texts::colourModelRgb},   {Model::hsb, texts::informationHsb},
    {Model::hls, texts::informationHls},   {Model::blackWhite, texts::informationBlackWhite},
    {Model::grey, texts::colourModelGrey}, {Model::yiq, texts::informationYiq},
    {Model::lab, texts::colourModelLab},   {Model::registration, texts::informationRegistration},
    {Model::ink, texts::informationInks},
};
/// Other ways to write down the same.
constexpr std::pair<Model, Model> variants[] = {
    {Model::cmyk255, Model::cmyk},    {Model::finePrint, Model::cmyk},
    {Model::lab255, Model::lab},      {Model::rgb16, Model::rgb},
    {Model::spot, Model::ink},        {Model::tintedSpot, Model::ink},
    {Model::fixedPalette, Model::ink}};

TextId nameOf(const Bitmap& bitmap) {
  // Goes first, since a duotone is named as such whatever its kind.
  if (bitmap.isDuotone) return texts::informationDuotone;
  switch (bitmap.kind) {
    case Kind::rgb:
    // Both depths share a name; the line in the report tells them apart by the bits per pixel.
    case Kind::rgb16:
      return texts::informationRgb;
    case Kind::cmyk:
      return texts::informationCmyk;
    case Kind::grey:
    case Kind::grey16:
      return texts::informationGrey;
    case Kind::blackWhite:
      return texts::informationBlackWhite;
    case Kind::palette:
      return texts::informationPalette;
    case Kind::lab:
      return texts::informationLab;
    case Kind::deviceN:
      return texts::informationDeviceN;
    case Kind::mask:
      // Leaves the switch for the return below. Without a default, a compiler can warn about a
      // kind that was added and not handled.
      break;
  }
  return texts::informationMask;
}

/// Writes the lines of one section.
class Writer {
 public:
  // Keeps references to both, so it must not outlive them. The heading is the first line from the
  // start, which orElse counts on.
  Writer(TextId heading, WVGDoc& document, const Statistics& found)
      : document_(document), found_(found) {
    lines.push_back({.name = loadString(heading), .isHeading = true});
  }

  Lines lines;

  // Reads the file on disk, so size and dates are those of the last saved state, not of unsaved
  // changes.
  void file() {
    const std::string& path = document_.GetPathName();
    // A drawing without a path goes by its title.
    add(texts::informationName, path.empty() ? document_.GetTitle() : path);
    struct stat about {};
    // Without a file to ask, the section ends after the name.
    if (path.empty() || stat(path.c_str(), &about) != 0) return;
    // Counts 1048576 bytes as a megabyte, so a file of 1572864 bytes has 1.5. The exact number of
    // bytes goes into the same line.
    constexpr double megabyte = 1 << 20;
    const auto megabytes = units::format(double(about.st_size) / megabyte, Unit::plain);
    add(texts::informationSize, filled(loadString(texts::informationSizeValue),
                                       {megabytes, withSeparators(about.st_size)}));
    using Clock = std::chrono::system_clock;
    // An unknown date becomes an empty value, for which add writes no line.
    add(texts::informationCreated, created(path).value_or(""));
    add(texts::informationChanged, dateAndTime(Clock::from_time_t(about.st_mtime)));
    std::string attributes;
    const auto note = [&](bool has, TextId name) {
      if (has) attributes += (attributes.empty() ? "" : ", ") + loadString(name);
    };
    // Read-only means that nobody may write, going by the mode alone: 0444 is, 0644 isn't. Whether
    // the present user may write isn't asked.
    note((about.st_mode & (S_IWUSR | S_IWGRP | S_IWOTH)) == 0, texts::informationReadOnly);
    // By the custom of Unix, a name that starts with a dot is hidden.
    note(fs::path(path).filename().string().starts_with('.'), texts::informationHidden);
    add(texts::informationAttributes, attributes);
  }

  void document() {
    const document::Version& version = document_.version();
    // Size and orientation come from newPage; the single pages of the drawing aren't looked at.
    const document::PageData& page = version.data().newPage;
    add(texts::informationPages, int(version.pages().size()));
    add(texts::informationLayers, found_[Count::layers]);
    // Null if the size is none of the known papers; then the measures stand alone, without a name
    // before them.
    const document::PaperType* const paper = document::paperOfSize(page.width, page.height);
    const std::string size = Measures(version, Measures::Of::paper).size(page.width, page.height);
    add(texts::informationPageSize, paper ? std::string(paper->name) + ", " + size : size);
    // A square page counts as portrait, since only a greater width makes it landscape.
    add(texts::informationOrientation,
        loadString(page.width > page.height ? texts::informationLandscape
                                            : texts::informationPortrait));
    // The preference holds dots per kilometre. A kilometre has about 39370 inches, so 11811024
    // becomes 300 dots per inch after rounding.
    const double dots =
        Resolution::perKilometre(version.preferences().GetHPixelResolution()).perInch();
    add(texts::informationResolution,
        filled(loadString(texts::informationDpi), {std::to_string(std::lround(dots))}));
    const filters::Summary& summary = document_.summary();
    add(texts::informationKeywords, summary.keywords);
    add(texts::informationNotes, summary.notes);
  }

  void objects() {
    addAll(objectCounts);
    orElse(texts::informationNoObjects);
  }

  void text() {
    const TXT_Statistics& texts = found_.texts;
    // Without any text nothing is added, and orElse below says so.
    if (texts.artisticTexts + texts.paragraphTexts > 0) {
      add(texts::informationFrames, texts.frames);
      add(texts::informationParagraphs, texts.paragraphs);
      add(texts::informationLines, texts.lines);
      add(texts::informationFreeTexts, texts.artisticTexts);
      add(texts::informationSentences, texts.sentences);
      add(texts::informationWords, texts.words);
      add(texts::informationCharacters, texts.characters);
      addKindsOfFonts();
      // Only the first font carries the label; the others follow with an empty name, so they stand
      // under it.
      bool isFirst = true;
      for (const std::string& font : found_.fonts) {
        lines.push_back({isFirst ? loadString(texts::informationFonts) : "", font});
        isFirst = false;
      }
    }
    orElse(texts::informationNoText);
  }

  void bitmaps() {
    // With no bitmaps this adds no line, which leaves the heading alone for orElse.
    add(texts::informationAllBitmaps, int(found_.bitmaps.size()));
    for (const Bitmap& each : found_.bitmaps) {
      lines.push_back({filled(loadString(texts::informationBitmap),
                              {loadString(nameOf(each)), std::to_string(each.bitsPerPixel)}),
                       filled(loadString(texts::informationBytes),
                              {withSeparators(std::int64_t(each.bytes))})});
      // The file of a linked bitmap gets its own line, indented under the bitmap it belongs to.
      if (!each.file.empty())
        lines.push_back({"  " + loadString(texts::informationLinkedTo), each.file});
    }
    orElse(texts::informationNoBitmaps);
  }

  void styles() {
    addStyles(texts::informationGraphicStyles, found_.graphicStyles);
    addStyles(texts::informationFreeTextStyles, found_.artisticTextStyles);
    addStyles(texts::informationFramedTextStyles, found_.paragraphTextStyles);
    // A colour style with a parent counts as a shade, one without as a style of its own.
    int own = 0, shades = 0;
    for (const std::uint64_t id : found_.colourStyles) {
      const auto& all = *document_.version().data().colourStyles;
      // Numbers that the document's colour styles don't know are skipped, so the two counts can
      // add up to fewer than were found.
      if (all.find(id)) ++(all.parentOf(id) ? shades : own);
    }
    add(texts::informationColourStyles, own);
    add(texts::informationShades, shades);
    orElse(texts::informationNoStyles);
  }

  void effects() {
    addAll(effectCounts);
    for (const auto& [kind, name] : lenses) {
      const auto count = found_.lensKinds.find(kind);
      // Kinds that don't occur are missing in the map. The indent puts the others under the count
      // of all lenses.
      if (count != found_.lensKinds.end()) add(name, count->second, "  ");
    }
    addAll(furtherEffects);
    orElse(texts::informationNoEffects);
  }

  void fills() {
    addAll(fillCounts);
    orElse(texts::informationNoFills);
    // After orElse, since lines about colours would otherwise hide that there are no fills.
    // outlines keeps the same order.
    addColours(found_.ofFills);
  }

  void outlines() {
    addAll(outlineCounts);
    orElse(texts::informationNoOutlines);
    addColours(found_.ofOutlines);
  }

 private:
  // An empty value means there is nothing to tell, so callers needn't test for it.
  void add(TextId name, const std::string& value) {
    if (!value.empty()) lines.push_back({loadString(name), value});
  }
  // A count of 0 is left out for the same reason, and orElse depends on that.
  void add(TextId name, int count, const char* indent = "") {
    if (count != 0) lines.push_back({indent + loadString(name), withSeparators(count)});
  }
  void addAll(std::span<const CountLine> counts) {
    for (const auto& [count, name] : counts) add(name, found_[count]);
  }
  // A single line is the heading, so nothing was found. Call it only after everything that should
  // count as content.
  void orElse(TextId nothing) {
    if (lines.size() == 1) lines.push_back({loadString(nothing)});
  }

  /// Fonts that are missing on this machine are of no kind.
  void addKindsOfFonts() {
    // The two counts can be less than the number of fonts listed, as missing fonts are in neither.
    int trueType = 0, postScript = 0;
    for (const std::string& font : found_.fonts) {
      const fonts::Found found = fonts::Library::installed().find(font, {});
      // A substitute would tell the kind of another font than the one in the drawing.
      if (!found.face || found.isSubstitute) continue;
      const std::span<const char> data = found.face->data();
      // OpenType files with PostScript outlines begin with the tag OTTO. Everything else counts as
      // TrueType.
      ++(std::string_view(data.data(), data.size()).starts_with("OTTO") ? postScript : trueType);
    }
    add(texts::informationTrueTypeFonts, trueType);
    add(texts::informationPostScriptFonts, postScript);
  }

  void addStyles(TextId name, const std::map<std::string, int>& styles) {
    // Gives the number of different styles; the lines below tell how often each is used.
    add(name, int(styles.size()));
    for (const auto& [style, count] : styles) {
      // An empty name stands for the default style and gets a readable label.
      lines.push_back({"  " + (style.empty() ? loadString(texts::informationDefaultStyle) : style),
                       withSeparators(count)});
    }
  }

  // Takes a copy, because merging the variants changes the counts and the statistics are needed
  // again when the report is rebuilt.
  void addColours(Colours colours) {
    for (const auto& [variant, model] : variants) {
      // Moves the count and leaves 0 behind, so nothing counts twice: 3 under cmyk and 2 under
      // cmyk255 become 5 and 0.
      colours.models[std::size_t(model)] += std::exchange(colours.models[std::size_t(variant)], 0);
    }
    bool isFirst = true;
    const auto note = [&](TextId heading, const std::string& name, int count) {
      if (count == 0 || name.empty()) return;
      // The heading is written just before the first entry that is shown, so a list without
      // entries has no heading.
      if (std::exchange(isFirst, false)) lines.push_back({loadString(heading)});
      lines.push_back({"  " + name, withSeparators(count)});
    };
    for (const auto& [model, name] : models) {
      note(texts::informationModels, loadString(name), colours.models[std::size_t(model)]);
    }
    // Starts the second list, which needs a heading of its own.
    isFirst = true;
    // Entry 0 is passed over.
    for (std::size_t i = 1; i < colours.palettes.size(); ++i) {
      const bool isNone = i == colour::noPalette || i == colour::userPalette;
      // Leaves before the name is looked up, which the test in `note` would be too late for, as
      // arguments are worked out before the call.
      if (isNone || colours.palettes[i] == 0) continue;
      note(texts::informationPalettes, WClrPaletteMgr::Instance().GetFixedPaletteName(int(i)),
           colours.palettes[i]);
    }
  }

  /// Not every file system knows it.
  static std::optional<std::string> created(const std::string& path) {
    struct statx about {};
    const int answer = statx(AT_FDCWD, path.c_str(), 0, STATX_BTIME, &about);
    // The call can succeed without a birth time; only the returned mask tells whether the field
    // was filled.
    if (answer != 0 || !(about.stx_mask & STATX_BTIME)) return std::nullopt;
    return dateAndTime(std::chrono::system_clock::from_time_t(about.stx_btime.tv_sec));
  }

  WVGDoc& document_;
  const Statistics& found_;
};

// Ties a heading to the method that writes the section. The table is indexed by Section, so a new
// section needs its row at the same place; a row left out would hold a null method.
struct SectionRow {
  TextId heading;
  void (Writer::*write)();
};
/// In the order of the sections.
constexpr SectionRow rows[sections] = {
    {texts::informationHeadingFile, &Writer::file},
    {texts::informationHeadingDocument, &Writer::document},
    {texts::informationHeadingObjects, &Writer::objects},
    {texts::informationHeadingText, &Writer::text},
    {texts::informationHeadingBitmaps, &Writer::bitmaps},
    {texts::informationHeadingStyles, &Writer::styles},
    {texts::informationHeadingEffects, &Writer::effects},
    {texts::informationHeadingFills, &Writer::fills},
    {texts::informationHeadingOutlines, &Writer::outlines},
};

}  // namespace

// The section must be within the table, as it is used as an index unchecked. The heading always
// comes first in the result.
Lines describe(Section section, WVGDoc& document, const Statistics& statistics) {
  const SectionRow& row = rows[std::size_t(section)];
  Writer writer(row.heading, document, statistics);
  (writer.*row.write)();
  // A member of a local object isn't moved by itself on return, so without std::move all lines
  // would be copied.
  return std::move(writer.lines);
}

// Headings look like other lines here, since isHeading isn't used. A line Pages with the value 3
// becomes Pages, a tab and 3.
std::string textOf(const Lines& lines) {
  std::string text;
  for (const Line& line : lines) {
    text += line.name;
    if (!line.value.empty()) text += '\t' + line.value;
    // Ends lines the way Windows programs do, the last one included.
    text += "\r\n";
  }
  return text;
}

}  // namespace documentinfo
