#include "module/macros/ProgramEvents.h"

namespace macros {

std::span<const com::EventRow> applicationEvents() {
  static constexpr com::EventRow events[] = {
      {"DocumentBeforeClose", "Document, Cancel"},
      {"DocumentBeforeSave", "Document, Cancel"},
      {"DocumentBeforePrint", "Document, Cancel"},
      {"DocumentBeforeExport", "Document, Cancel"},
      {"BeforeQuit", "Cancel"},
      {"DocumentOpen", "Document, FileName"},
      {"DocumentNew", "Document, FromTemplate, Template, IncludeGraphics"},
      {"DocumentClose", "Document"},
      {"DocumentSaveBegin", "Document, SaveAs, FileName"},
      {"DocumentSaveEnd", "Document, SaveAs, FileName"},
      {"DocumentPrintBegin", "Document"},
      {"DocumentPrintEnd", "Document"},
      {"DocumentExportBegin", "Document, FileName, Filter, OnlySelection"},
      {"DocumentExportEnd", "Document, FileName, Filter, OnlySelection"},
      {"WindowActivate", "Document, Window"},
      {"WindowDeactivate", "Document, Window"},
      {"SelectionChange", ""},
      {"Start", ""},
      {"Quit", ""},
      {"PluginCommand", "CommandID"},
      {"UpdatePluginCommand", "CommandID, Enabled, Checked"}};
  return events;
}

std::span<const com::EventRow> documentEvents() {
  static constexpr com::EventRow events[] = {{"BeforeClose", "Cancel"},
                                             {"BeforeSave", "Cancel"},
                                             {"BeforePrint", "Cancel"},
                                             {"BeforeExport", "Cancel"},
                                             {"Open", ""},
                                             {"Close", ""},
                                             {"SaveBegin", "SaveAs, FileName"},
                                             {"SaveEnd", "SaveAs, FileName"},
                                             {"PrintBegin", ""},
                                             {"PrintEnd", ""},
                                             {"ExportBegin", "FileName, Filter, OnlySelection"},
                                             {"ExportEnd", "FileName, Filter, OnlySelection"},
                                             {"LayerCreate", "Layer"},
                                             {"LayerDelete", "Count"},
                                             {"LayerActivate", "Layer"},
                                             {"LayerChange", "Layer"},
                                             {"PageCreate", "Page"},
                                             {"PageDelete", "Count"},
                                             {"PageActivate", "Page"},
                                             {"PageChange", "Page"},
                                             {"ShapeCreate", "Shape"},
                                             {"ShapeDelete", "Count"},
                                             {"ShapeReorder", "Shape"},
                                             {"ShapeTransform", "Shape"},
                                             {"ShapeConvert", "Shape"},
                                             {"ShapeChange", "Shape, Kind"},
                                             {"Change", ""}};
  return events;
}

}  // namespace macros
