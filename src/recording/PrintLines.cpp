/*
 * Turns the print settings of a drawing into macro lines, telling what differs from what the macro
 * has told or found before. The three functions at the end copy the state of the document into a
 * Printing at once and return a callback that works from this copy later. The callbacks share the
 * KnownPrinting that the VBARecord hands out: write compares with it, decides by the table of
 * dependents what has to be told, and then enters what was told. printSettingsNoticed merely hands
 * over the state, so it has to run before the changes that are to be told.
 */
#include "module/recording/PrintLines.h"

#include <algorithm>

#include "com/Dispatch.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/Automation.h"
#include "module/recording/CommandLines.h"

namespace {

/// Values that mean nothing without another one. They are told whenever that one is, and with the
/// mark `ifChanged` only when they are others than before.
struct Dependent {
  std::string_view name;
  /// One of these has to be True.
  std::vector<std::string_view> needs;
  bool ifChanged = false;
};
const std::vector<Dependent>& dependents() {
  static const std::vector<Dependent> all = {
      {"Options.AppInfo", {"Options.JobInformation"}},
      {"Options.DriverInfo", {"Options.JobInformation"}},
      {"Options.FontInfo", {"Options.JobInformation"}},
      {"Options.LinkInfo", {"Options.JobInformation"}},
      {"Options.PrintJobInfo", {"Options.JobInformation"}},
      {"Options.SepsInfo", {"Options.JobInformation"}},
      {"Options.ColorResolution", {"Options.DownsampleColor"}},
      {"Options.GrayResolution", {"Options.DownsampleGray"}},
      {"Options.MonoResolution", {"Options.DownsampleMono"}},
      {"Options.RasterizeResolution", {"Options.RasterizePage"}},
      {"Options.TextInBlack", {"Options.PrintText"}, true},
      {"PostScript.JPEGQuality", {"PostScript.JPEGCompression"}},
      {"Prepress.JobName", {"Prepress.FileInfo"}},
      {"Prepress.InfoWithinPage", {"Prepress.FileInfo", "Prepress.PageNumbers"}, true},
      {"Prepress.ExteriorCropMarks", {"Prepress.CropMarks"}},
      {"Prepress.RegistrationStyle", {"Prepress.RegistrationMarks"}},
      {"Prepress.Densities", {"Prepress.DensitometerScale"}},
      {"Prepress.MarksToObjects",
       {"Prepress.ColorCalibrationBar", "Prepress.DensitometerScale", "Prepress.FileInfo",
        "Prepress.PageNumbers", "Prepress.RegistrationMarks", "Prepress.CropMarks"},
       true},
      {"Separations.AutoSpreadFixed", {"Separations.AutoSpreading"}, true},
      {"Separations.AutoSpreadAmount", {"Separations.AutoSpreading"}, true},
      {"Separations.AutoSpreadTextAbove", {"Separations.AutoSpreading"}, true}};
  return all;
}

// An index is cut off first, so "Prepress.Densities(3)" finds the rule of "Prepress.Densities".
// The pointer stays good, as the table is static; null means that the value stands for itself.
const Dependent* ruleOf(std::string_view key) {
  const auto rule = std::ranges::find(dependents(), key.substr(0, key.find('(')), &Dependent::name);
  return rule == dependents().end() ? nullptr : &*rule;
}

std::string keyOf(const PrintChoice& choice) {
  return choice.group.empty() ? choice.name : joined(choice.group, ".", choice.name);
}

// Walks the readable properties by their type information and goes into those that are objects,
// whose name becomes the group. Parent and Application are left out, since they would lead the
// recursion back up. Properties with a parameter give one choice for each tint.
void addChoices(IDispatch& object, const std::string& group, std::size_t tints,
                std::vector<PrintChoice>& all) {
  for (const com::Member& member : object.GetTypeInfo().members()) {
    if (!member.get || member.isMethod || member.name == "Application" || member.name == "Parent")
      continue;
    const std::string name(member.name);
    if (member.type().type == VT_DISPATCH) {
      addChoices(*com::get(object, name).toObject(), name, tints, all);
    } else if (member.parameters.empty()) {
      all.push_back({group, name, com::get(object, name), member.type().constants});
    } else {
      // Indices begin with 1: three tints give "(1)", "(2)" and "(3)", and no tints give no
      // choice.
      for (int i = 1; i <= int(tints); ++i)
        all.push_back(
            {group, joined(name, "(", std::to_string(i), ")"), com::get(object, name, {i})});
    }
  }
}

/// In the order in which they are written.
std::vector<PrintChoice> choicesOf(WVGDoc& document) {
  // Stays empty where there is no automation object for documents; then write finds no choices to
  // tell.
  std::vector<PrintChoice> all;
  if (const auto& objectOf = macros::automation().documentOf)
    addChoices(*com::get(*objectOf(document), "PrintSettings").toObject(), {},
               GetPrnDocument(document).GetSettings().layout.marks.tints.size(), all);
  return all;
}

// Marks, mirroring and negative are reset, so that a change in them alone does not count as
// another layout, which write reports as unsupported.
PrintSettings layoutOf(const PrintSettings& settings) {
  PrintSettings layout;
  layout.sides = settings.sides;
  layout.layout = settings.layout;
  layout.layout.marks = {};
  layout.layout.isMirrored = layout.layout.isNegative = false;
  return layout;
}

// The enumeration comes first, because its values would otherwise be told as bare numbers. Texts
// get quotes, and the rest is written as it converts to text.
std::string textOf(const VBARecord& macro, const PrintChoice& choice) {
  const VARIANT& value = choice.value;
  if (choice.names) return macro.Constant(choice.names->name, int(value.toInteger()));
  if (value.type() == VT_BOOL) return boolText(value.toBool());
  return value.type() == VT_BSTR ? textLiteral(value.toText()) : value.toText();
}

/// What is printed, and where, at a moment.
struct Printing {
  explicit Printing(WVGDoc& document)
      : settings(GetPrnDocument(document).GetSettings()),
        choices(choicesOf(document)),
        selection(document.selection().ids()) {}

  KnownPrinting asKnown(const VBARecord& macro) const {
    KnownPrinting known{{}, layoutOf(settings), settings.printer};
    for (const PrintChoice& each : choices) known.choices[keyOf(each)] = textOf(macro, each);
    // The user's own; macros begin without a file.
    known.choices["PrintToFile"] = boolText(settings.printer == "");
    return known;
  }
  /// Into a file, where it has one.
  void write(VBARecord& macro, const std::optional<ExportedName>& file = {}) const;

  PrintSettings settings;
  std::vector<PrintChoice> choices;
  std::vector<document::NodeId> selection;
};

void Printing::write(VBARecord& macro, const std::optional<ExportedName>& file) const {
  using Range = PrintSettings::Range;
  if (file) file->writeNeeds(macro);
  if (settings.range == Range::selection) macro.RecordSelection(selection);
  // A reference, so what is entered below is still known at the next call.
  KnownPrinting& known = macro.KnownPrintSettings(asKnown(macro));
  // Reported once for each change: the new layout is known right after, and the next call with the
  // same one is silent.
  if (layoutOf(settings) != known.layout) macro.WriteUnsupported("PrintLayout");
  known.layout = layoutOf(settings);

  ToldPrintChoices now = asKnown(macro).choices;
  const bool isFile = settings.printer == "";
  if (isFile && file) now["FileName"] = file->text(macro);
  const auto isOn = [&](std::string_view key) {
    // Throws for a key that is not among the choices, so the names in the table of dependents have
    // to match those of the automation object.
    return now.at(std::string(key)) == boolText(true);
  };
  // A key that was not known yet is entered with an empty text here, and so counts as changed
  // unless its own text is empty too.
  const auto isChanged = [&](const std::string& key) { return now.at(key) != known.choices[key]; };
  // With what means nothing without it.
  const auto isGroupChanged = [&](std::string_view key) {
    // A dependent counts if this key is its one and only need. A change of InfoWithinPage, which
    // has two, thus does not bring FileInfo along.
    return std::ranges::any_of(choices, [&](const PrintChoice& choice) {
      const std::string each = keyOf(choice);
      const Dependent* const rule = ruleOf(each);
      return isChanged(each) && (each == key || (rule && rule->needs == std::vector{key}));
    });
  };
  const auto isTold = [&](const std::string& key) {
    if (key == "PrintToFile") return isFile || isChanged(key);
    if (key == "FileMode") return isFile;
    if (key == "FileName") return isFile && file;
    // While pages are printed, a change in PrintRange or PageRange tells both of them, as neither
    // is complete alone.
    if (key == "PrintRange")
      return isChanged(key) || settings.range == Range::selection ||
             (settings.range == Range::pages && isChanged("PageRange"));
    if (key == "PageRange")
      return settings.range == Range::pages && (isChanged("PrintRange") || isChanged(key));
    // While separations are off, their other values are not told and not entered as known either.
    // Once they are on, whatever still differs is told.
    if (key.starts_with("Separations.") && !isOn("Separations.Enabled"))
      return key == "Separations.Enabled" && isChanged(key);
    const Dependent* const rule = ruleOf(key);
    // Where the macro runs, it may be off.
    if (!rule) return isChanged(key) || (isOn(key) && isGroupChanged(key));
    // With JobInformation on, a change of FontInfo tells AppInfo too, since both hang on the same
    // key. Rules with several needs are all marked ifChanged, so front() is the single need
    // wherever it is used.
    if (std::ranges::none_of(rule->needs, isOn)) return false;
    return isChanged(key) || (!rule->ifChanged && isGroupChanged(rule->needs.front()));
  };

  std::vector<std::string> lines;
  std::vector<std::pair<std::string, std::vector<std::string>>> groups;
  std::vector<std::string> told;
  // Has to compare before the known printer is replaced below.
  if (settings.printer && !isFile && known.printer != settings.printer)
    lines.push_back("SelectPrinter " + textLiteral(*settings.printer));
  if (settings.printer) known.printer = settings.printer;
  for (const PrintChoice& each : choices) {
    const std::string key = keyOf(each);
    if (!isTold(key)) continue;
    told.push_back(key);
    const std::string line = joined(each.name, " = ", now.at(key));
    if (each.group.empty()) {
      lines.push_back(line);
      continue;
    }
    // addChoices lists the values of an object in one run, so comparing with the last group is
    // enough to gather them.
    if (groups.empty() || groups.back().first != each.group) groups.push_back({each.group, {}});
    groups.back().second.push_back(line);
  }
  // A press needs to be told that it is one, before the rest.
  for (auto& [name, group] : groups) {
    const std::string enabled = joined("Enabled = ", boolText(true));
    if (name == "Separations" && isOn("Separations.Enabled") && group.front() != enabled)
      group.insert(group.begin(), enabled);
  }
  // Entered only after the loop. Done inside it, a changed JobInformation would already look
  // unchanged when its dependents ask whether their group has changed.
  for (const std::string& key : told) known.choices[key] = now.at(key);

  const std::size_t items = lines.size() + groups.size();
  if (items == 0) return;
  std::string path = macro.GetDocumentPath() + ".PrintSettings";
  // A group counts as one item. A single item is written with its full path; two or more go into a
  // With block, where the empty path leaves lines that begin with a dot.
  if (items > 1) {
    macro.BeginWith(path);
    path.clear();
  }
  for (const std::string& line : lines) macro.WriteLine(path, ".", line);
  for (const auto& [name, group] : groups) macro.WriteMembers(joined(path, ".", name), group);
  if (items > 1) macro.EndWith();
}

}  // namespace

WriteLines printSettingsNoticed(WVGDoc& document) {
  return [now = Printing(document)](VBARecord& macro) {
    macro.KnownPrintSettings(now.asKnown(macro));
  };
}

WriteLines printSettingLines(WVGDoc& document) {
  return [now = Printing(document)](VBARecord& macro) { now.write(macro); };
}

WriteLines printLines(WVGDoc& document, const std::string& file) {
  // Stays without a value when no file is given, and then write tells no FileName.
  std::optional<ExportedName> name;
  if (!file.empty()) name.emplace(document, file);
  return
      [name, now = Printing(document), isActive = &document == GetActiveVGDoc()](VBARecord& macro) {
        // Macros print one drawing, as it is set up itself.
        using Range = PrintSettings::Range;
        // Thrown before write, so that neither lines nor known settings are left half done.
        // Whether the drawing was active is decided when printLines is called, not when the
        // callback runs.
        if (now.settings.range == Range::drawings || !isActive) throw Unrecordable();
        now.write(macro, name);
        macro.WriteLine(macro.GetDocumentPath(), ".PrintOut");
      };
}
