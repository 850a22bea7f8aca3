// How a macro has a drawing printed: the choices of the dialog Print, with groups as macros know
// them.
#pragma once

#include "module/automation/coVGDocument.h"
#include "module/automation/coVGPeer.h"
#include "module/printing/Printing.h"

enum class PrnPrintRange : std::int32_t { wholeDocument, currentPage, selection, pages };
constexpr com::Enumeration::Constant printRangeNames[] = {
    {"prnWholeDocument", 0}, {"prnCurrentPage", 1}, {"prnSelection", 2}, {"prnPageRange", 3}};
constexpr com::Enumeration printRangeEnumeration{"PrnPrintRange", printRangeNames};
constexpr const com::Enumeration* enumerationOf(PrnPrintRange) {
  return &printRangeEnumeration;
}

enum class PrnColorMode : std::int32_t { colours, grey };
constexpr com::Enumeration::Constant colourModeNames[] = {{"prnModeFullColor", 0},
                                                          {"prnModeGrayscale", 1}};
constexpr com::Enumeration colourModeEnumeration{"PrnColorMode", colourModeNames};
constexpr const com::Enumeration* enumerationOf(PrnColorMode) {
  return &colourModeEnumeration;
}

/// They are those that the dialog begins with.
class PrintChoices : public DocumentBound {
 public:
  ComPtr<coVGPeer> application() const { return coVGPeer::instance(); }
  ComPtr<coVGDocument> parent() const { return documentObject(document()); }

 protected:
  using DocumentBound::DocumentBound;

  PrintSettings now() const { return GetPrnDocument(document()).GetSettings(); }
  template <auto part>
  auto get() const {
    return now().*part;
  }
  template <auto part>
  void put(std::remove_cvref_t<decltype(std::declval<PrintSettings>().*part)> value) {
    change([&](PrintSettings& settings) { settings.*part = std::move(value); });
  }
  template <class Edit>
  void change(const Edit& edit) {
    PrintSettings settings = now();
    edit(settings);
    GetPrnDocument(document()).SetSettings(settings);
  }
};

class coVGPrintPrepress : public PrintChoices {
 public:
  explicit coVGPrintPrepress(std::shared_ptr<BoundDrawing> drawing)
      : PrintChoices(type(), std::move(drawing)) {}
  static const com::Class& type();

  bool hasCropMarks() const { return now().layout.hasCropMarks; }
  void setCropMarks(bool on);
};

class coVGPrintOptions : public PrintChoices {
 public:
  explicit coVGPrintOptions(std::shared_ptr<BoundDrawing> drawing)
      : PrintChoices(type(), std::move(drawing)) {}
  static const com::Class& type();

  PrnColorMode colourMode() const { return PrnColorMode(now().isGrey); }
  void setColourMode(PrnColorMode mode);
};

class coVGPrintSettings : public PrintChoices {
 public:
  explicit coVGPrintSettings(std::shared_ptr<BoundDrawing> drawing)
      : PrintChoices(type(), std::move(drawing)) {}
  static const com::Class& type();

  void selectPrinter(const std::string& name);
  void setCopies(int copies);
  /// Into `FileName`, as a PDF document.
  bool printsToFile() const { return now().printer == ""; }
  void printToFile(bool on);
  PrnPrintRange range() const;
  void setRange(PrnPrintRange range);
  ComPtr<coVGPrintPrepress> prepress() const;
  ComPtr<coVGPrintOptions> options() const;
};
