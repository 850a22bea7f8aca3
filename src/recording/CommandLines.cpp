#include "module/recording/CommandLines.h"

#include "com/Dispatch.h"
#include "document/DocumentData.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/Automation.h"
#include "module/printing/Printing.h"
#include "names/commands.h"

namespace {

/// The macro goes on in this drawing, and finds it as the user does.
void enterDrawing(VBARecord& macro, const document::DocumentKey& drawing,
                  const document::Version& version, Objects selection) {
  macro.SetActiveDrawing(&drawing);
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

WriteLines activationLines(WVGDoc& document) {
  const auto& objectOf = macros::automation().documentOf;
  if (!objectOf) return {};
  const auto place = com::get(*objectOf(document), "Index").toInteger();
  return [&key = document.key(), version = document.latest(),
          selection = document.selection().ids(), place](VBARecord& macro) {
    if (macro.isActive(key)) return;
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
  const bool isElsewhere = saved.flag || saved.file != saved.document->GetPathName();
  return [isElsewhere, file = saved.file, onlySelection = saved.flag,
          selection = saved.document->selection().ids()](VBARecord& macro) {
    if (!isElsewhere) return macro.WriteLine(macro.GetDocumentPath(), ".Save");
    std::string options;
    if (onlySelection) {
      macro.RecordSelection(selection);
      macro.DeclareVariable("SaveOptions", "StructSaveAsOptions");
      macro.WriteLine("Set SaveOptions = New StructSaveAsOptions");
      macro.WriteLine("SaveOptions.Range = ", macro.Constant("kvtExportRange", 2));
      options = ", SaveOptions";
    }
    macro.WriteLine(macro.GetDocumentPath(), ".SaveAs ", textLiteral(file), options);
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

/// As they were when the user began to print.
PrintSettings& settingsBefore() {
  static PrintSettings settings;
  return settings;
}

WriteLines printLines(const PrintSettings& before, const PrintSettings& now,
                      const std::string& file, const Objects& selection) {
  return [=](VBARecord& macro) {
    using Range = PrintSettings::Range;
    if (now.range == Range::selection) macro.RecordSelection(selection);
    std::vector<std::string> lines;
    const bool isFile = now.printer && now.printer->empty();
    if (now.printer != before.printer && now.printer && !isFile)
      lines.push_back("SelectPrinter " + textLiteral(*now.printer));
    if (now.isCollated != before.isCollated)
      lines.push_back("Collate = " + boolText(now.isCollated));
    if (now.copies != before.copies) lines.push_back("Copies = " + std::to_string(now.copies));
    if (isFile || (before.printer && before.printer->empty()))
      lines.push_back("PrintToFile = " + boolText(isFile));
    if (isFile && !file.empty()) lines.push_back("FileName = " + textLiteral(file));
    if (now.range != before.range || now.range == Range::selection) {
      constexpr int ranges[] = {0, 1, 2, 0, 3};
      lines.push_back("PrintRange = " + macro.Constant("PrnPrintRange", ranges[int(now.range)]));
      if (now.range == Range::pages) lines.push_back("PageRange = " + textLiteral(now.pages));
    }
    if (now.isGrey != before.isGrey)
      lines.push_back("Options.ColorMode = " + macro.Constant("PrnColorMode", now.isGrey));
    if (now.layout.hasCropMarks != before.layout.hasCropMarks)
      lines.push_back("Prepress.CropMarks = " + boolText(now.layout.hasCropMarks));

    const std::string path = macro.GetDocumentPath() + ".PrintSettings";
    if (lines.size() == 1) macro.WriteLine(path, ".", lines.front());
    if (lines.size() > 1) {
      macro.BeginWith(path);
      for (const std::string& line : lines) macro.WriteLine(".", line);
      macro.EndWith();
    }
    macro.WriteLine(macro.GetDocumentPath(), ".PrintOut");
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
      return activationLines(*document);
    // Files are written while the user goes on: what he does now is not in them.
    case Occasion::saving:
      return savingLines(announcement);
    case Occasion::exporting:
      return exportLines(announcement);
    case Occasion::mayPrint:
      settingsBefore() = GetPrnDocument(*document).GetSettings();
      return {};
    case Occasion::printing:
      return printLines(settingsBefore(), GetPrnDocument(*document).GetSettings(),
                        announcement.file, document->selection().ids());
    default:
      return {};
  }
}

WriteLines linesFor(UINT command) {
  constexpr std::pair<UINT, const char*> lines[] = {
      {cmd::cascade, "Windows.Arrange kvtCascade"},
      {cmd::tileAbove, "Windows.Arrange kvtTileHorizontally"},
      {cmd::tileBeside, "Windows.Arrange kvtTileVertically"},
      {cmd::newWindow, "ActiveWindow.NewWindow"},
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
