/*
 * Turns what happens to drawings and windows, and some commands, into functions that write macro
 * lines for it. Both forms of linesFor choose the function, and an empty one means that there is
 * nothing to record. What could change or vanish later, such as versions, selections and window
 * handles, is read when the function is made and kept in it. The function itself works only on the
 * VBARecord it is given. Where another drawing or another state of it comes to the front,
 * enterDrawing ends the work, so that later statements start from the right page, layer and
 * selection.
 */
#include "module/recording/CommandLines.h"

#include <tuple>

#include "base/Strings.h"
#include "com/Dispatch.h"
#include "document/DocumentData.h"
#include "filters/WFilterManager.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/files/WFltSaveDlg.h"
#include "module/macros/Automation.h"
#include "module/recording/PrintLines.h"
#include "names/commands.h"
#include "names/texts/recording.h"
#include "raster/Image.h"

// Tells the record which drawing is in front and where the user stands in it. Page and layer come
// from the version passed in and not from the open document, which may have changed since. A
// window that was expected after the command for a new one is no longer waited for.
void enterDrawing(VBARecord& macro, const document::DocumentKey& drawing,
                  const document::Version& version, Objects selection) {
  macro.SetActiveDrawing(&drawing);
  macro.ExpectWindowBeside({});
  macro.SetCurrentPlace(version.data().activePage, version.data().activeLayer);
  macro.SetCurrentSelection(std::move(selection));
}

// Compares the chosen path with the drawing at once, because the drawing may have another name
// when the lines are written. The members below read path_, so it must be declared before them in
// the class; the parameter has been moved away by then. A drawing that was never saved has no
// folder, so nothing counts as beside it.
ExportedName::ExportedName(const WVGDoc& document, std::filesystem::path chosen)
    : path_(std::move(chosen)),
      isOffered_(path_.stem() == stemOf(document)),
      isBesideDrawing_(document.HasPathName() &&
                       path_.parent_path() ==
                           std::filesystem::path(document.GetPathName()).parent_path()),
      endingOfDrawing_(std::filesystem::path(document.GetPathName()).extension()) {}

void ExportedName::writeNeeds(VBARecord& macro) const {
  constexpr int noPath = 76;
  // Only the form of text that uses .FilePath depends on a saved drawing. Without this check the
  // folder would be empty there, and the macro would export to a bare file name. 76 is the number
  // VBA has for a path that is not found.
  if (!isOffered_ || !isBesideDrawing_) return;
  macro.WriteLine("If ", macro.GetDocumentPath(), ".FilePath = \"\" Then Err.Raise ",
                  std::to_string(noPath), ", , ",
                  textLiteral(loadString(texts::recordingNotSaved)));
}

// A name that the user made up is written as it is. One that follows the drawing is put together
// when the macro runs, so it fits other drawings as well: Part.plx exported to another folder as
// Part.png gives that folder, the title without ".plx", and ".png".
std::string ExportedName::text(const VBARecord& macro) const {
  if (!isOffered_) return textLiteral(path_.string());
  const std::string drawing = macro.GetDocumentPath();
  // Joining the empty name puts a separator at the end of the folder, which the title needs in
  // front of it.
  const std::string folder =
      isBesideDrawing_ ? drawing + ".FilePath" : textLiteral((path_.parent_path() / "").string());
  const std::string ending = endingOfDrawing_.empty() ? ".plx" : endingOfDrawing_.string();
  return joined(folder, " & Replace(", drawing, ".Title, ", textLiteral(ending), ", \"\") & ",
                textLiteral(path_.extension().string()));
}

namespace {

/// "Set doc1 = OpenDocument("Part.plx")"
WriteLines openingLines(WVGDoc& document, std::string call) {
  return [&key = document.key(), version = document.latest(),
          call = std::move(call)](VBARecord& macro) {
    // The drawing in front is named first, while it is still the active one; afterwards the new
    // one takes its place.
    macro.NameActiveDrawing();
    macro.WriteLine("Set ", macro.DeclareDocumentVariable(), " = ", call);
    macro.TakeAsOwn();
    enterDrawing(macro, key, version, {});
  };
}

WriteLines revertingLines(const WVGDoc& document) {
  return [&key = document.key(), version = document.latest()](VBARecord& macro) {
    macro.WriteLine(macro.GetDocumentPath(), ".Revert");
    // What was named so far belongs to the contents that the revert replaces, so it is dropped
    // before the reverted version is entered.
    macro.ForgetObjects();
    enterDrawing(macro, key, version, {});
  };
}

WriteLines closingLines(const WVGDoc& document) {
  // Whether changes get lost is read now, as the document may be gone when the lines are written.
  return [&key = document.key(), isLost = document.IsModified()](VBARecord& macro) {
    // The user has said that nothing of it is to be kept. Of other drawings he is asked again.
    if (isLost && macro.isOwn()) macro.WriteLine(macro.GetDocumentPath(), ".Modified = False");
    macro.WriteLine(macro.GetDocumentPath(), ".Close");
    // Closing a drawing behind the active one leaves the active one in place.
    if (macro.isActive(key)) macro.SetActiveDrawing(nullptr);
  };
}

WriteLines activationLines(WVGDoc& document, const WVGView* view) {
  const auto& objectOf = macros::automation().documentOf;
  if (!objectOf) return {};
  // The place is asked for now, since it holds only for the drawings that are open at this moment.
  const auto place = com::get(*objectOf(document), "Index").toInteger();
  return
      [&key = document.key(), version = document.latest(), selection = document.selection().ids(),
       place, window = view ? view->GetSafeHwnd() : HWND()](VBARecord& macro) {
        // Another window of the same drawing changes neither the page nor the selection in the
        // record, so enterDrawing is left out.
        if (macro.isActive(key)) return macro.RecordActivateWindow(window);
        // Behind a drawing that was closed the next one comes to the front by itself.
        if (macro.hasActiveDrawing()) {
          macro.NameActiveDrawing();
          // A variable is preferred to the number, which would mean another drawing if others were
          // open when the macro runs.
          const std::string path = macro.HasVariable(document::pagesRoot)
                                       ? macro.VariableOf(document::pagesRoot)
                                       : joined("Documents(", std::to_string(place), ")");
          macro.WriteLine(path, ".Activate");
        }
        enterDrawing(macro, key, version, selection);
      };
}

WriteLines savingLines(const Announcement& saved) {
  // std::tie holds references, so both choices have to live until they are compared; that is why
  // the usual one has a name of its own.
  const auto details = [](const SaveChoice& choice) {
    return std::tie(choice.path, choice.filter, choice.thumbnailSize, choice.onlySelection,
                    choice.keepsMacros, choice.keepsProfile);
  };
  const SaveChoice usual = saved.document->file().usualChoice();
  // Nothing differs from what a plain save would do, so no options need to be written.
  if (details(*saved.choice) == details(usual))
    return [](VBARecord& macro) { macro.WriteLine(macro.GetDocumentPath(), ".Save"); };
  return [choice = *saved.choice, selection = saved.document->selection().ids()](VBARecord& macro) {
    // The range below means the selection, so the same objects must be selected before the options
    // are used.
    if (choice.onlySelection) macro.RecordSelection(selection);
    std::vector<std::string> options{
        "EmbedVBAProject = " + boolText(choice.keepsMacros),
        "Filter = " + macro.Constant("kvtFilter", choice.filter),
        "IncludeNMXData = " + boolText(false),
        // Run in another drawing, it replaces none without a question.
        joined("Overwrite = (", macro.GetDocumentPath(),
               ".FullFileName = ", textLiteral(choice.path), ")"),
        "Range = " + macro.Constant("kvtExportRange", choice.onlySelection ? 2 : 0),
        "EmbedICCProfile = " + boolText(choice.keepsProfile)};
    // The place in this list is the number of the constant: a size of 5 gives 2. For a size that
    // is not listed the search ends at 4, the length of the list, and the line is left out.
    constexpr int sizes[] = {0, 1, 5, 10};
    const auto size = std::ranges::find(sizes, choice.thumbnailSize) - std::begin(sizes);
    if (size < std::ssize(sizes))
      options.push_back("ThumbnailSize = " + macro.Constant("kvtThumbnailSize", int(size)));
    options.push_back("Version = " + macro.Constant("kvtFileVersion", 0));
    macro.DeclareVariable("SaveOptions", "StructSaveAsOptions");
    macro.WriteLine("Set SaveOptions = New StructSaveAsOptions");
    macro.WriteMembers("SaveOptions", options);
    macro.WriteLine(macro.GetDocumentPath(), ".SaveAs ", textLiteral(choice.path), ", SaveOptions");
  };
}

// Text gets quotes and truth values are written as macros spell them. Everything else is taken
// over as its plain text.
std::string valueText(const VARIANT& value) {
  if (value.type() == VT_BOOL) return boolText(value.toBool());
  return value.type() == VT_BSTR ? textLiteral(value.toText()) : value.toText();
}

/// What was chosen for an export, as names and values.
class ChosenOptions {
 public:
  explicit ChosenOptions(const ComPtr<IDispatch>& options) {
    if (!options) return;
    // The values are copied now, so later changes to the options do not reach the macro. Members
    // that cannot be both read and set, or that need parameters, could not be written as a simple
    // assignment. Without options the list stays empty.
    for (const com::Member& member : options->GetTypeInfo().members())
      if (member.get && member.put && member.parameters.empty())
        all_.emplace_back(member.name, com::get(*options, member.name));
  }

  /// The value, which is told by the call then; empty where there is none of this name.
  VARIANT take(std::string_view name) {
    const auto found = std::ranges::find(all_, name, &std::pair<std::string, VARIANT>::first);
    if (found == all_.end()) return {};
    // The value has to be moved out first, because erasing makes the iterator invalid.
    VARIANT value = std::move(found->second);
    all_.erase(found);
    return value;
  }
  /// What the macro finds set like this anyway needs no line.
  void leaveOut(const ComPtr<IDispatch>& usual) {
    if (!usual) return;
    // The texts are compared, so values of different types that read the same count as equal.
    std::erase_if(all_, [&](const auto& option) {
      return com::get(*usual, option.first).toText() == option.second.toText();
    });
  }
  void write(VBARecord& macro) const {
    // An empty list must not leave a With block without members.
    if (all_.empty()) return;
    macro.BeginWith("expflt.Options");
    for (const auto& [name, value] : all_) macro.WriteLine(".", name, " = ", valueText(value));
    macro.EndWith();
  }

 private:
  std::vector<std::pair<std::string, VARIANT>> all_;
};

/// Of a picture: what ExportBitmap takes behind the range.
std::string pictureText(const VBARecord& macro, ChosenOptions& options) {
  constexpr std::pair<raster::Kind, int> types[] = {{raster::Kind::blackWhite, 0},
                                                    {raster::Kind::grey, 2},
                                                    {raster::Kind::palette, 3},
                                                    {raster::Kind::rgb, 4},
                                                    {raster::Kind::cmyk, 5}};
  // A missing ImageType reads as an empty value here. A kind without a row in the table, such as
  // Lab, makes the export unrecordable.
  const auto kind = raster::Kind(options.take("ImageType").toInteger());
  const auto type = std::ranges::find(types, kind, &std::pair<raster::Kind, int>::first);
  if (type == std::end(types)) throw Unrecordable();
  const auto number = [&](const char* name) {
    return std::to_string(options.take(name).toInteger());
  };
  // Taking a value removes it from the list, so each is taken once and kept. The resolution then
  // stands twice in the call, for both directions.
  const std::string width = number("Width"), height = number("Height"),
                    resolution = number("Resolution");
  const bool isAntialiased = options.take("AntiAliased").toBool();
  // It is the last argument and is added only for a true Boolean. False, a missing value or one of
  // another type leaves it out.
  const VARIANT transparent = options.take("Transparent");
  std::string text = joined(", ", macro.Constant("kvtImageType", type->second), ", ", width, ", ",
                            height, ", ", resolution, ", ", resolution, ", ",
                            macro.Constant("kvtAntiAliasingType", isAntialiased));
  if (transparent.type() == VT_BOOL && transparent.toBool()) text += ", True";
  return text;
}

WriteLines exportLines(const Announcement& exported) {
  // The flag goes before the single page: 2 is the selection, as in savingLines, 1 the page, and 0
  // everything.
  const int range = exported.flag ? 2 : exported.isOnePage ? 1 : 0;
  // Exports of pictures are recognised by their options: only with a member AntiAliased do they go
  // to ExportBitmap.
  const bool isPicture = exported.options && exported.options->GetTypeInfo().find("AntiAliased");
  return [name = ExportedName(*exported.document, exported.file), number = exported.filter, range,
          isPicture, isOfBitmap = exported.isOfBitmap, chosen = ChosenOptions(exported.options),
          selection = exported.document->selection().ids()](VBARecord& macro) {
    // The work is done on a copy, as take and leaveOut remove entries and the function must be
    // able to run again.
    ChosenOptions options = chosen;
    // The bracket stays open here, and each branch closes it after its own arguments.
    const std::string target =
        joined("(", name.text(macro), ", ", macro.Constant("kvtFilter", number));
    std::string call;
    if (isOfBitmap) {
      macro.Need(selection);
      // A bitmap that is saved directly is written as it is. The values for painting are taken and
      // thrown away so that they do not turn up among the options. This branch needs at least one
      // selected object.
      for (const char* const ofPainting :
           {"Width", "Height", "Resolution", "ImageType", "AntiAliased", "Transparent"})
        options.take(ofPainting);
      call = joined(macro.GetShapePath(selection.at(0)), ".Bitmap.SaveAs", target, ")");
    } else {
      // This can give up with Unrecordable, so it comes before the selection is recorded.
      const std::string ofPicture = isPicture ? pictureText(macro, options) : "";
      const filters::Filter* const filter = WFilterManager::instance().find(number);
      if (filter && !isPicture) options.leaveOut(filter->options());
      if (range == 2) macro.RecordSelection(selection);
      call = joined(macro.GetDocumentPath(), isPicture ? ".ExportBitmap" : ".ExportEx", target,
                    ", ", macro.Constant("kvtExportRange", range), ofPicture, ")");
    }
    // The check stands before the export in the macro, so an unsaved drawing stops it before a
    // file is begun.
    name.writeNeeds(macro);
    macro.DeclareVariable("expflt", "ExportFilter");
    macro.WriteLine("Set expflt = ", call);
    options.write(macro);
    // The options are members of expflt, so their lines have to stand after the Set and before
    // this one.
    macro.WriteLine("expflt.Finish");
  };
}

}  // namespace

WriteLines linesFor(const Announcement& announcement) {
  WVGDoc* const document = announcement.document;
  if (!document) return {};
  switch (announcement.occasion) {
    case Occasion::opened:
      return openingLines(*document, joined("OpenDocument(", textLiteral(announcement.file), ")"));
    case Occasion::created:
      return openingLines(
          *document, announcement.file.empty()
                         ? "CreateDocument()"
                         : joined("CreateDocumentFromTemplate(", textLiteral(announcement.file),
                                  ", ", boolText(announcement.flag), ")"));
    case Occasion::reverted:
      return revertingLines(*document);
    case Occasion::closing:
      return closingLines(*document);
    case Occasion::windowActivated:
      return activationLines(*document, announcement.view);
    case Occasion::windowCloses:
      // The handle is read while the window still exists; the view must be given for this
      // occasion.
      return [window = announcement.view->GetSafeHwnd()](VBARecord& macro) {
        macro.RecordCloseWindow(window);
      };
    // Files are written while the user goes on: what he does now is not in them.
    case Occasion::saving:
      return savingLines(announcement);
    case Occasion::exporting:
      if (announcement.isPublished)
        return [](VBARecord& macro) { macro.WriteUnsupported("Publish"); };
      return exportLines(announcement);
    case Occasion::mayPrint:
      return printSettingsNoticed(*document);
    case Occasion::printSetUp:
      return printSettingLines(*document);
    case Occasion::printing:
      if (announcement.flag) return [](VBARecord& macro) { macro.WriteUnsupported("PrintOther"); };
      return printLines(*document, announcement.file);
    default:
      return {};
  }
}

// Only the commands named here leave lines. The printer commands and a new window need a document,
// while those that arrange or resize windows are recorded without one.
WriteLines linesFor(UINT command) {
  WVGDoc* const document = GetActiveVGDoc();
  if (document && (command == cmd::printerSetup || command == cmd::printSetup))
    return printSettingsNoticed(*document);
  if (document && command == cmd::newWindow) {
    // This is the window in front before the new one opens, which the record needs to tell where
    // the new one belongs.
    return [window = GetActiveVGView()->GetSafeHwnd()](VBARecord& macro) {
      macro.ExpectWindowBeside(window);
    };
  }
  // These lines depend on nothing in the drawing, so fixed text is enough.
  constexpr std::pair<UINT, const char*> lines[] = {
      {cmd::cascade, "Windows.Arrange kvtCascade"},
      {cmd::tileAbove, "Windows.Arrange kvtTileHorizontally"},
      {cmd::tileBeside, "Windows.Arrange kvtTileVertically"},
      {SC_MINIMIZE, "ActiveWindow.WindowState = kvtWindowMinimized"},
      {SC_MAXIMIZE, "ActiveWindow.WindowState = kvtWindowMaximized"},
      {SC_RESTORE, "ActiveWindow.WindowState = kvtWindowNormal"},
  };
  const auto found = std::ranges::find(lines, command, &std::pair<UINT, const char*>::first);
  if (found == std::end(lines)) return {};
  return [line = found->second](VBARecord& macro) { macro.WriteLine(line); };
}

WriteLines copyLines(const WVGDoc& document) {
  // What is selected at the moment of copying is kept, and copying nothing leaves no line.
  return [selection = document.selection().ids()](VBARecord& macro) {
    if (selection.empty()) return;
    // The clipboard counts as filled by the macro only after the Copy line has been written. If
    // that line cannot be recorded, the mark stays off.
    macro.SetOwnClipboard(false);
    macro.RecordSelectionCall(selection, "Copy");
    macro.SetOwnClipboard(true);
  };
}
