// What comes onto a layer from files and from the clipboard.
#include <algorithm>

#include "application/FileTypes.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "module/automation/ImportOptions.h"
#include "module/automation/ProgramParts.h"
#include "module/automation/coVGLayer.h"
#include "module/docservices/Pasting.h"
#include "module/docview/WVGDoc.h"
#include "module/links/EmbeddedObjects.h"
#include "names/commands.h"
#include "names/texts/macros.h"

namespace {

/// A picture's file may be followed by the number of one of its pictures. Here each has but one.
std::string iconFile(const VARIANT& icon) {
  // Anything but a string, such as the default 0 in the method rows, means no icon file.
  if (icon.type() != VT_BSTR) return {};
  const std::string text = icon.toText();
  const std::size_t comma = text.rfind(',');
  // Only digits up to the end count as a number: "a.ico,3" gives "a.ico", while "a,b.ico" and
  // "a.ico," stay as they are. Searching from the right leaves earlier commas in the path alone.
  const bool isNumbered = comma != text.npos && comma + 1 < text.size() &&
                          text.find_first_not_of("0123456789", comma + 1) == text.npos;
  return isNumbered ? text.substr(0, comma) : text;
}

links::EmbedOptions optionsOf(bool isIcon, const std::string& caption, const VARIANT& icon) {
  return {.look = {.isIcon = isIcon}, .caption = caption, .icon = iconFile(icon)};
}

}  // namespace

// ---- Files

ComPtr<coVGImportFilter> coVGLayer::beginImport(const std::string& file, kvtFilter filter,
                                                ComPtr<StructImportOptions> options) {
  // Scripts may leave the options out, which arrives as null; a default record takes their place
  // so that it can be dereferenced below.
  if (!options) options = makeCom<StructImportOptions>();
  // The wishes are checked while the arguments are worked out, so a bad one throws here and no
  // import object comes into being.
  return makeCom<coVGImportFilter>(ComPtr<coVGLayer>(this), file,
                                   importOptionsOf(file, filter, *options));
}
// The same as beginning an import and finishing it at once, so both ways share their checks.
void coVGLayer::importFile(const std::string& file, kvtFilter filter,
                           ComPtr<StructImportOptions> options) {
  beginImport(file, filter, std::move(options))->finish();
}

// Null if nothing came in. If several objects came, only the first is given back, though all of
// them are on the layer.
ComPtr<coVGShape> coVGLayer::first(const document::Nodes& objects) const {
  return objects.empty() ? nullptr : boundTo<coVGShape>(drawing(), objects.front());
}
ComPtr<coVGShape> coVGLayer::embed(const links::FileStep& step) {
  // need() stands inside the function given to bringHere, so a failed step throws before there is
  // a list of new objects to look at.
  return first(bringHere([&] { need(doAndWait(step)); }));
}
ComPtr<coVGShape> coVGLayer::newObject(const std::string& type, bool isIcon,
                                       const std::string& caption, const VARIANT& icon) {
  using enum links::NewFile;
  // Only these two kinds can be made new. The class asked for is compared with the id of the file
  // type that belongs to the name of each kind.
  for (const links::NewFile kind : {note, table}) {
    if (fileTypeOf(nameOf(kind)).id != type) continue;
    const auto step = embeddingNew(document(), kind, optionsOf(isIcon, caption, icon));
    // The step is dereferenced in the next line, so its result has to be tested first.
    need(step.result());
    return embed(*step);
  }
  // Reached when the class asked for matches neither kind.
  com::fail(E_INVALIDARG, texts::basicError429);
}
ComPtr<coVGShape> coVGLayer::objectFromFile(const std::string& file, bool isLinked, bool isIcon,
                                            const std::string& caption, const VARIANT& icon) {
  if (file.empty()) com::fail(E_INVALIDARG, texts::automationNotOpened, {file});
  links::EmbedOptions options = optionsOf(isIcon, caption, icon);
  // optionsOf leaves isLinked at its default, as new objects have no file to follow; only here can
  // it be set.
  options.isLinked = isLinked;
  return embed(links::embedding(document(), {file}, options));
}

// ---- The clipboard

bool coVGLayer::pasteSpecial(const std::string& name, bool isLink, bool isIcon,
                             const std::string& caption, const VARIANT& icon) {
  const COleDataObject data = COleDataObject::clipboard();
  // Pasting as a link is refused with False and not with an error, so a macro can try another way.
  if (isLink) return false;
  if (isIcon) {
    // Files alone can be shown so.
    const std::vector<std::string> files = data.files();
    if (files.empty()) return false;
    // All files on the clipboard are embedded in one step, each path coming from the list. The
    // shape that embed() returns isn't needed, but its errors still reach the macro.
    embed(
        links::embedding(document(), {files.begin(), files.end()}, optionsOf(true, caption, icon)));
    return true;
  }
  // The name is first turned into a clipboard format and then looked up among the formats that can
  // be pasted; no match gives False.
  const PasteFormat* const format = findPasteFormat(clipboardFormat(data, name));
  if (!format) return false;
  bool isPasted = false;
  // The outcome is carried out through a captured variable, because bringHere returns the new
  // objects. A failed paste is thus told as False, where embed() would throw.
  bringHere([&] { isPasted = PasteDataObjectFormat(document(), *format, data).ok(); });
  return isPasted;
}
ComPtr<coVGShape> coVGLayer::paste() {
  // Runs the program's own paste command, so macros and the menu paste alike. The result is null
  // if the command brought nothing.
  return first(bringHere([&] { document().OnCmdMsg(cmd::paste, CN_COMMAND); }));
}

std::vector<com::Row> coVGLayer::fileRows() {
  using L = coVGLayer;
  using com::method;
  // The text after each method names its parameters in the order of the C++ ones and gives their
  // defaults, so both must change together. "Filter=0" leaves the format to be sensed.
  return {
      method("Import", &L::importFile, "FileName, Filter=0, Options=Nothing"),
      method("ImportEx", &L::beginImport, "FileName, Filter=0, Options=Nothing"),
      method("Paste", &L::paste),
      method("PasteSpecial", &L::pasteSpecial,
             "FormatName, PasteLink=False, DisplayAsIcon=False, Caption=\"\", Icon=0"),
      method("CreateOLEObject", &L::newObject, "Class, DisplayAsIcon=False, Caption=\"\", Icon=0"),
      method("CreateOLEObjectFromFile", &L::objectFromFile,
             "FileName, Link=False, DisplayAsIcon=False, Caption=\"\", Icon=0"),
  };
}
