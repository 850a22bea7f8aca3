// How a macro has a drawing printed: the choices of the dialog Print, in groups as macros know
// them.
#pragma once

#include <algorithm>

#include "module/automation/coVGDocument.h"
#include "module/automation/coVGPeer.h"
#include "module/printing/Printing.h"

// The numbers are what macros pass and what setRange() uses as places in its table, so a new
// constant belongs at the end.
enum class PrnPrintRange : std::int32_t { wholeDocument, currentPage, selection, pages };
// Written by hand beside the enumeration: each number has to agree with the constant of that place
// above.
constexpr com::Enumeration::Constant printRangeNames[] = {
    {"prnWholeDocument", 0}, {"prnCurrentPage", 1}, {"prnSelection", 2}, {"prnPageRange", 3}};
constexpr com::Enumeration printRangeEnumeration{"PrnPrintRange", printRangeNames};
// Chosen by the type of its argument; the value is not looked at.
constexpr const com::Enumeration* enumerationOf(PrnPrintRange) {
  return &printRangeEnumeration;
}

// The numbers in this and the following tables run from 0 without gaps, because Crossing checks a
// number only against the count of names. It is then cast straight to the type of the field, so
// the order here has to follow that type's own.
constexpr com::Enumeration::Constant fileModeNames[] = {
    {"prnOneFile", 0}, {"prnFilesOfSheets", 1}, {"prnFilesOfInks", 2}};
constexpr com::Enumeration fileModeEnumeration{"PrnFileMode", fileModeNames};
constexpr com::Enumeration::Constant pageSetNames[] = {
    {"prnAllPages", 0}, {"prnOddPages", 1}, {"prnEvenPages", 2}};
constexpr com::Enumeration pageSetEnumeration{"PrnPageSet", pageSetNames};
constexpr com::Enumeration::Constant colourModeNames[] = {
    {"prnModeFullColor", 0}, {"prnModeGrayscale", 1}, {"prnModePressInks", 2}};
constexpr com::Enumeration colourModeEnumeration{"PrnColorMode", colourModeNames};
constexpr com::Enumeration::Constant bitmapColourNames[] = {
    {"prnBitmapAsDrawn", 0}, {"prnBitmapRGB", 1}, {"prnBitmapGrayscale", 2}};
constexpr com::Enumeration bitmapColourEnumeration{"PrnBitmapColorMode", bitmapColourNames};
constexpr com::Enumeration::Constant startupNames[] = {{"prnShowAsUsual", 0},
                                                       {"prnShowBookmarks", 1},
                                                       {"prnShowThumbnails", 2},
                                                       {"prnShowFullScreen", 3}};
constexpr com::Enumeration startupEnumeration{"PrnPDFStartup", startupNames};
constexpr com::Enumeration::Constant registrationNames[] = {{"prnMarkCircle", 0},
                                                            {"prnMarkLongCross", 1},
                                                            {"prnMarkSquare", 2},
                                                            {"prnMarkHalved", 3},
                                                            {"prnMarkCross", 4}};
constexpr com::Enumeration registrationEnumeration{"PrnRegistrationStyle", registrationNames};

/// A choice of the settings as macros see it: its names are told by the enumeration.
template <class Choice, const com::Enumeration& names>
struct Named {
  Choice choice = {};
};
// Carries a Named value between a macro and the settings as a 32-bit integer, with the enumeration
// attached to its type information.
template <class Choice, const com::Enumeration& names>
struct com::Crossing<Named<Choice, names>> {
  using Held = Named<Choice, names>;
  static constexpr com::TypeInfo info{VT_I4, nullptr, &names};
  static Held from(const IDispatch&, const VARIANT& value) {
    const std::int64_t number = value.toInteger();
    // Clamped before narrowing to int: 4294967296 would otherwise become 0 and pass as the first
    // choice. It becomes 99 instead and is refused, as long as a table has fewer than 100 names.
    needWithin(names.name, int(std::clamp<std::int64_t>(number, -1, 99)), 0,
               int(names.constants.size()) - 1);
    return {Choice(number)};
  }
  static VARIANT to(const IDispatch&, Held named) { return std::int32_t(named.choice); }
};

/// What the limits of a number are, for a setting of this name.
template <std::size_t length>
struct Limits {
  // Copies the text, with its closing zero, into the object, since a template argument may not
  // point to a string literal. The length is deduced from the literal.
  constexpr Limits(const char (&text)[length], int least, int most) : least(least), most(most) {
    std::copy_n(text, length, name);
  }
  // The members stay public because C++ asks that of a class used as a template argument.
  char name[length] = {};
  int least, most;
};

/// They are those that the dialog begins with; a macro's own end with it.
class PrintChoices : public DocumentBound {
 public:
  ComPtr<coVGPeer> application() const { return coVGPeer::instance(); }
  ComPtr<coVGDocument> parent() const { return documentObject(document()); }

 protected:
  using DocumentBound::DocumentBound;

  // Returns a copy, so editing the result changes nothing until it is stored through change().
  PrintSettings now() const { return GetPrnDocument(document()).GetSettings(); }
  template <class Edit>
  void change(const Edit& edit) {
    // Reads, edits and stores the whole settings. If the edit throws, nothing has been stored.
    PrintSettings settings = now();
    edit(settings);
    GetPrnDocument(document()).SetSettings(settings);
  }

  /// The member of a member, and so on.
  template <auto first, auto... rest>
  static auto& in(auto& settings) {
    // Follows one pointer and calls itself with the rest: &S::separation, &Separation::frequency
    // ends at settings.separation.frequency. It returns a reference, which lets put() assign to
    // the field.
    if constexpr (sizeof...(rest) == 0) {
      return settings.*first;
    } else {
      return in<rest...>(settings.*first);
    }
  }
  // The type of the field at the end of a path, without reference or const. The call inside
  // decltype is never run.
  template <auto... path>
  using Type = std::remove_cvref_t<decltype(in<path...>(std::declval<PrintSettings&>()))>;

  template <auto... path>
  Type<path...> get() const {
    // Needs a name, as in() takes a reference that a temporary cannot bind to; the field is then
    // returned by value, so it outlives this copy.
    const PrintSettings settings = now();
    return in<path...>(settings);
  }
  template <auto... path>
  void put(Type<path...> value) {
    change([&](PrintSettings& settings) { in<path...>(settings) = std::move(value); });
  }
  template <Limits limits, auto... path>
  void putWithin(int value) {
    // Comes before put(), so a number out of range fails without touching the settings.
    needWithin(limits.name, value, limits.least, limits.most);
    put<path...>(value);
  }
  template <const com::Enumeration& names, auto... path>
  Named<Type<path...>, names> getNamed() const {
    return {get<path...>()};
  }
  template <const com::Enumeration& names, auto... path>
  void putNamed(Named<Type<path...>, names> named) {
    // No check is needed here for a macro's value: Crossing has already compared the number with
    // the names.
    put<path...>(named.choice);
  }
};

class coVGPrintPostScript : public PrintChoices {
 public:
  explicit coVGPrintPostScript(std::shared_ptr<BoundDrawing> drawing)
      : PrintChoices(type(), std::move(drawing)) {}
  static const com::Class& type();
};

class coVGPrintSeparations : public PrintChoices {
 public:
  explicit coVGPrintSeparations(std::shared_ptr<BoundDrawing> drawing)
      : PrintChoices(type(), std::move(drawing)) {}
  static const com::Class& type();

  // Reversed against the stored field, as in mixSpots().
  bool mixesSpots() const { return !now().separation.rules.keepsInks; }
  void mixSpots(bool on);
  /// In thousandths of a millimetre.
  int spread() const;
  void setSpread(int distance);
  std::string dotShape() const;
  void setDotShape(const std::string& name);
};

class coVGPrintPrepress : public PrintChoices {
 public:
  explicit coVGPrintPrepress(std::shared_ptr<BoundDrawing> drawing)
      : PrintChoices(type(), std::move(drawing)) {}
  static const com::Class& type();

  // Percentages, with the index counted from 1.
  int density(int index) const;
  void setDensity(int index, int percent);
};

class coVGPrintOptions : public PrintChoices {
 public:
  explicit coVGPrintOptions(std::shared_ptr<BoundDrawing> drawing)
      : PrintChoices(type(), std::move(drawing)) {}
  static const com::Class& type();
};

class coVGPrintSettings : public PrintChoices {
 public:
  explicit coVGPrintSettings(std::shared_ptr<BoundDrawing> drawing)
      : PrintChoices(type(), std::move(drawing)) {}
  static const com::Class& type();

  void selectPrinter(const std::string& name);
  /// Into `FileName`, as a PDF document.
  bool printsToFile() const { return now().printer == ""; }
  void printToFile(bool on);
  PrnPrintRange range() const;
  void setRange(PrnPrintRange range);
  template <class Group>
  ComPtr<Group> group() const {
    // A new object at each call; it shares the drawing, not the settings.
    return makeCom<Group>(drawing());
  }
};
