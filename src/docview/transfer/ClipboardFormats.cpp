#include "module/docview/transfer/ClipboardFormats.h"

#include <algorithm>

#include "base/Text.h"
#include "filters/Filter.h"
#include "names/texts/editing.h"

namespace {

using enum PasteFormat::Kind;

/// File managers offer the names of files as text too, so that files come early.
constexpr PasteFormat table[] = {
    {formats::drawing, native, texts::pasteDrawing},
    {formats::embedSource, native, texts::pasteDrawing},
    {formats::files, files, texts::pasteFiles},
    {formats::clipArtFiles, files, texts::pasteFiles},
    {formats::fileName, files, texts::pasteFiles},
    // From Inkscape, whose usual SVG lacks symbols and the originals of clones.
    {"image/x-inkscape-svg", objects, texts::pasteSvg, filters::svgId},
    {formats::svg, objects, texts::pasteSvg, filters::svgId},
    {formats::pdf, objects, texts::pastePdf, filters::pdfId},
    {formats::metafile, objects, texts::enhancedMetafile, filters::emfId},
    {"image/emf", objects, texts::enhancedMetafile, filters::emfId},
    {"image/x-wmf", objects, texts::pasteWindowsMetafile, filters::wmfId},
    {"image/wmf", objects, texts::pasteWindowsMetafile, filters::wmfId},
    {formats::richText, text, texts::pasteRichText, filters::richTextId},
    {"text/richtext", text, texts::pasteRichText, filters::richTextId},
    {formats::text, text, texts::plainText, filters::plainTextId},
    {formats::officeMetafile, objects, texts::enhancedMetafile, filters::emfId},
    {formats::png, picture, texts::pastePng},
    {"image/tiff", picture, texts::pasteTiff},
    {formats::bmp, picture, texts::pasteBmp},
    {"image/jpeg", picture, texts::pasteJpeg},
    {"image/gif", picture, texts::pasteGif},
    {formats::downloadedFiles, files, texts::pasteFiles},
    {formats::files, embeddedFiles, texts::pasteEmbeddedFiles},
    {formats::files, fileIcons, texts::pasteFileIcons},
    {formats::files, linkedFiles, texts::pasteLinkedFiles},
};

std::u16string wordsOf(std::string_view bytes) {
  std::u16string words;
  for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) {
    words += char16_t(std::uint8_t(bytes[i]) | std::uint8_t(bytes[i + 1]) << 8);
  }
  return words;
}

/// A name that is cut off is none.
std::vector<std::string> namesIn(std::u16string_view words, std::size_t most) {
  std::vector<std::string> names;
  while (names.size() < most) {
    const std::size_t end = words.find(u'\0');
    if (end == 0 || end == words.npos) break;
    names.push_back(toUtf8(words.substr(0, end)));
    words.remove_prefix(end + 1);
  }
  return names;
}

}  // namespace

const PasteFormat* findPasteFormat(std::string_view format) {
  const auto* found = std::ranges::find(table, format, &PasteFormat::format);
  return found == std::end(table) ? nullptr : found;
}

std::vector<const PasteFormat*> pasteFormatsOf(const COleDataObject& data) {
  const std::vector<std::string> offered = data.formats();
  // Of files that lie elsewhere only copies come here, which are gone with the program.
  const bool canBeLinked = data.filesElsewhere().empty();
  // Office programs offer photographs as pictures first, and charts and drawings as metafiles.
  const bool isPhotograph = std::ranges::find(offered, formats::png) <
                            std::ranges::find(offered, formats::officeMetafile);
  std::vector<const PasteFormat*> usable;
  for (const PasteFormat& each : table) {
    if (std::ranges::count(offered, each.format) > 0 && (canBeLinked || each.kind != linkedFiles) &&
        !(isPhotograph && each.format == formats::officeMetafile))
      usable.push_back(&each);
  }
  return usable;
}

std::vector<std::string> GetDroppedFileList(const COleDataObject& data, std::string_view format) {
  if (format == formats::files) return data.files();
  const std::u16string words = wordsOf(data.GetData(format).value_or(""));
  if (words.empty()) return {};
  if (format == formats::clipArtFiles) return namesIn(words.substr(1), words.front());
  return namesIn(words, format == formats::fileName ? 1 : words.size());
}
