#include "module/recording/CommandLines.h"

#include <tuple>

#include "com/Dispatch.h"
#include "document/DocumentData.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/WFltSaveDlg.h"
#include "module/macros/Automation.h"
#include "module/printing/Printing.h"
#include "names/commands.h"

namespace {

/// The macro goes on in this drawing, and finds it as the user does.
void enterDrawing(VBARecord& macro, const document::DocumentKey& drawing,
                  const document::Version& version, Objects selection) {
  macro.SetActiveDrawing(&drawing);
  macro.ExpectWindowBeside({});
  macro.SetCurrentPlace(version.data().activePage, version.data().activeLayer);
  macro.SetCurrentSelection(std::move(selection));
}

/// "Set doc1 = OpenDocument("Part.plx")"
WriteLines openingLines(WVGDoc& document, std::string call) {
  return [&key = document.key(), version = document.latest(),
          call = std::move(call)](VBARecord& macro) {
    macro.WriteLine("Set ", macro.DeclareDocumentVariable(), " = ", call);
    enterDrawing(macro, key, version, {});
  };
}

WriteLines revertingLines(const WVGDoc& document) {
  return [&key = document.key(), version = document.latest()](VBARecord& macro) {
    macro.WriteLine(macro.GetDocumentPath(), ".Revert");
    macro.ForgetObjects();
    enterDrawing(macro, key, version, {});
  };
}

WriteLines closingLines(const WVGDoc& document) {
  return [&key = document.key()](VBARecord& macro) {
    macro.WriteLine(macro.GetDocumentPath(), ".Close");
    if (macro.isActive(key)) macro.SetActiveDrawing(nullptr);
  };
}

WriteLines activationLines(WVGDoc& document, const WVGView* view) {
  const auto& objectOf = macros::automation().documentOf;
  if (!objectOf) return {};
  const auto place = com::get(*objectOf(document), "Index").toInteger();
  return
      [&key = document.key(), version = document.latest(), selection = document.selection().ids(),
       place, window = view ? view->GetSafeHwnd() : HWND()](VBARecord& macro) {
        if (macro.isActive(key)) return macro.RecordActivateWindow(window);
        // Behind a drawing that was closed the next one comes to the front by itself.
        if (macro.hasActiveDrawing()) {
          const std::string path = macro.HasVariable(document::pagesRoot)
                                       ? macro.VariableOf(document::pagesRoot)
                                       : joined("Documents(", std::to_string(place), ")");
          macro.WriteLine(path, ".Activate");
        }
        enterDrawing(macro, key, version, selection);
      };
}

WriteLines savingLines(const Announcement& saved) {
  const auto details = [](const SaveChoice& choice) {
    return std::tie(choice.path, choice.filter, choice.thumbnailSize, choice.onlySelection,
                    choice.keepsMacros, choice.keepsProfile);
  };
  const SaveChoice usual = saved.document->file().usualChoice();
  if (details(*saved.choice) == details(usual))
    return [](VBARecord& macro) { macro.WriteLine(macro.GetDocumentPath(), ".Save"); };
  return [choice = *saved.choice, selection = saved.document->selection().ids()](VBARecord& macro) {
    if (choice.onlySelection) macro.RecordSelection(selection);
    std::vector<std::string> options{
        "EmbedVBAProject = " + boolText(choice.keepsMacros),
        "Filter = " + macro.Constant("kvtFilter", choice.filter),
        "IncludeNMXData = " + boolText(false),
        "Range = " + macro.Constant("kvtExportRange", choice.onlySelection ? 2 : 0),
        "EmbedICCProfile = " + boolText(choice.keepsProfile)};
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

std::string valueText(const VARIANT& value) {
  if (value.type() == VT_BOOL) return boolText(value.toBool());
  return value.type() == VT_BSTR ? textLiteral(value.toText()) : value.toText();
}

WriteLines exportLines(const Announcement& exported) {
  std::vector<std::pair<std::string, std::string>> chosen;
  if (exported.options) {
    for (const com::Member& member : exported.options->GetTypeInfo().members())
      if (member.get && member.put && member.parameters.empty())
        chosen.emplace_back(member.name, valueText(com::get(*exported.options, member.name)));
  }
  const int range = exported.flag ? 2 : exported.isOnePage ? 1 : 0;
  return [file = exported.file, number = exported.filter, range, chosen,
          selection = exported.document->selection().ids()](VBARecord& macro) {
    if (range == 2) macro.RecordSelection(selection);
    macro.DeclareVariable("expflt", "ExportFilter");
    macro.WriteLine("Set expflt = ", macro.GetDocumentPath(), ".ExportEx(", textLiteral(file), ", ",
                    macro.Constant("kvtFilter", number), ", ",
                    macro.Constant("kvtExportRange", range), ")");
    if (!chosen.empty()) {
      macro.BeginWith("expflt.Options");
      for (const auto& [name, value] : chosen) macro.WriteLine(".", name, " = ", value);
      macro.EndWith();
    }
    macro.WriteLine("expflt.Finish");
  };
}

// ---- Printing

/// What is changed from here on is told with the next print.
WriteLines settingsNoticed(WVGDoc& document) {
  return [now = GetPrnDocument(document).GetSettings()](VBARecord& macro) {
    macro.KnownPrintSettings(now);
  };
}

/// The settings that macros don't know.
auto paperOf(const PrintSettings& settings) {
  const print::SheetLayout& layout = settings.layout;
  return std::tie(settings.sides, layout.arrangement, layout.paperWidth, layout.paperHeight,
                  layout.fit, layout.overlap, layout.bleed, layout.labels);
}

std::vector<std::string> changedSettings(const VBARecord& macro, const PrintSettings& before,
                                         const PrintSettings& now, const std::string& file) {
  using Range = PrintSettings::Range;
  std::vector<std::string> lines;
  const bool isFile = now.printer && now.printer->empty();
  if (now.printer != before.printer && now.printer && !isFile)
    lines.push_back("SelectPrinter " + textLiteral(*now.printer));
  if (now.isCollated != before.isCollated) lines.push_back("Collate = " + boolText(now.isCollated));
  if (now.copies != before.copies) lines.push_back("Copies = " + std::to_string(now.copies));
  if (isFile || (before.printer && before.printer->empty()))
    lines.push_back("PrintToFile = " + boolText(isFile));
  if (isFile && !file.empty()) lines.push_back("FileName = " + textLiteral(file));
  const bool hasOtherPages = now.range == Range::pages && now.pages != before.pages;
  if (now.range != before.range || now.range == Range::selection || hasOtherPages) {
    constexpr int ranges[] = {0, 1, 2, 0, 3};
    lines.push_back("PrintRange = " + macro.Constant("PrnPrintRange", ranges[int(now.range)]));
    if (now.range == Range::pages) lines.push_back("PageRange = " + textLiteral(now.pages));
  }
  if (now.isGrey != before.isGrey)
    lines.push_back("Options.ColorMode = " + macro.Constant("PrnColorMode", now.isGrey));
  if (now.layout.hasCropMarks != before.layout.hasCropMarks)
    lines.push_back("Prepress.CropMarks = " + boolText(now.layout.hasCropMarks));
  return lines;
}

WriteLines printLines(WVGDoc& document, const std::string& file) {
  return
      [file, now = GetPrnDocument(document).GetSettings(), selection = document.selection().ids(),
       isActive = &document == GetActiveVGDoc()](VBARecord& macro) {
        // Macros print one drawing, as it is set up itself.
        if (now.range == PrintSettings::Range::drawings || !isActive) throw Unrecordable();
        if (now.range == PrintSettings::Range::selection) macro.RecordSelection(selection);
        const PrintSettings before = std::exchange(macro.KnownPrintSettings(now), now);
        if (paperOf(now) != paperOf(before)) macro.WriteUnsupported("PrintLayout");
        const std::string path = macro.GetDocumentPath();
        macro.WriteMembers(path + ".PrintSettings", changedSettings(macro, before, now, file));
        macro.WriteLine(path, ".PrintOut");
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
    // Files are written while the user goes on: what he does now is not in them.
    case Occasion::saving:
      return savingLines(announcement);
    case Occasion::exporting:
      return exportLines(announcement);
    case Occasion::mayPrint:
      return settingsNoticed(*document);
    case Occasion::printing:
      return printLines(*document, announcement.file);
    default:
      return {};
  }
}

WriteLines linesFor(UINT command) {
  WVGDoc* const document = GetActiveVGDoc();
  if (document && (command == cmd::printerSetup || command == cmd::printSetup))
    return settingsNoticed(*document);
  if (document && command == cmd::newWindow) {
    return [window = GetActiveVGView()->GetSafeHwnd()](VBARecord& macro) {
      macro.ExpectWindowBeside(window);
    };
  }
  constexpr std::pair<UINT, const char*> lines[] = {
      {cmd::cascade, "Windows.Arrange kvtCascade"},
      {cmd::tileAbove, "Windows.Arrange kvtTileHorizontally"},
      {cmd::tileBeside, "Windows.Arrange kvtTileVertically"},
  };
  const auto found = std::ranges::find(lines, command, &std::pair<UINT, const char*>::first);
  if (found == std::end(lines)) return {};
  return [line = found->second](VBARecord& macro) { macro.WriteLine(line); };
}

WriteLines copyLines(const WVGDoc& document) {
  return [selection = document.selection().ids()](VBARecord& macro) {
    if (!selection.empty()) macro.RecordSelectionCall(selection, "Copy");
  };
}
