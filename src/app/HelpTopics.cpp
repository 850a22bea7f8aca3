/*
 * Finds the place in the manual for a topic number, or for what the user is doing at the moment.
 * Both ways look up text keys in a table that is read once from help.tsv; a command without a row
 * is searched for in the manual's text instead. For current work the search goes from the
 * particular to the general: a passing state, then the work inside the tool, then the tool's own
 * command.
 */
#include "module/app/HelpTopics.h"

#include <map>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Text.h"
#include "framework/ClickedPanel.h"
#include "framework/Commands.h"
#include "framework/Manual.h"
#include "geometry/Nodes.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/selection/Hints.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"
#include "names/dialogs.h"
#include "tools/node/EditedCurve.h"
#include "tools/node/NodeTool.h"
#include "windows/HelpHitTest.h"
#include "windows/dialogs/CDialog.h"

namespace {

constexpr std::size_t largestTable = 1 << 20;

std::filesystem::path pathOf(const std::string& page) {
  return folders::program() / "manual" / page;
}

/// Numbers are followed by words for those who read the table.
std::string keyOf(const std::string& topic) {
  // Cuts a topic down to what placeOf is asked for: "state 38 some words" becomes "state 38",
  // "35270 some words" becomes "35270", and a name such as "Outline" becomes "Outline.ui". Keys
  // built elsewhere in this file must have the same form.
  const std::vector<std::string> words = split(topic, ' ');
  if (words.size() > 1 && (words[0] == "state" || words[0] == "kind"))
    return words[0] + ' ' + words[1];
  const bool isNumber = words[0].find_first_not_of("0123456789") == std::string::npos;
  return isNumber ? words[0] : topic + ".ui";
}

std::map<std::string, PlaceInManual> readPlaces() {
  std::map<std::string, PlaceInManual> places;
  // If the table can't be read, the reason is logged and the map stays empty. Commands can then
  // still be found by their mention in the text.
  const auto table = readFile(folders::program() / "help.tsv", largestTable);
  if (!table) {
    logError(table.reason());
    return places;
  }
  for (const std::string& line : split(*table, '\n')) {
    const std::vector<std::string> fields = split(line, '\t');
    // Rows with fewer than three fields are passed over, and a later row replaces an earlier one
    // with the same key. The table names pages without ".md".
    if (fields.size() >= 3) places[keyOf(fields[0])] = {pathOf(fields[1] + ".md"), fields[2]};
  }
  return places;
}

std::optional<PlaceInManual> placeOf(const std::string& key) {
  // Read at the first lookup and kept until the program ends, so later changes to the table are
  // not seen.
  static const auto places = readPlaces();
  const auto found = places.find(key);
  return found == places.end() ? std::nullopt : std::optional(found->second);
}

/// The section that has a command's name in bold, or at least in italics.
std::optional<PlaceInManual> mentionOf(std::string caption) {
  // The ellipsis takes several bytes, so its whole length is cut off. The search below tries the
  // caption both with and without it.
  if (caption.ends_with("…")) caption.resize(caption.size() - std::string_view("…").size());
  // All sections are searched for bold before any is searched for italics, so a bold mention on a
  // late page wins over an italic one on an early page. One closing asterisk is enough to match
  // either.
  for (const std::string mark : {"**", "*"}) {
    for (const manual::Section& each : manual::sections()) {
      for (const char* end : {"*", "…*"}) {
        if (each.text.find(mark + caption + end) != std::string::npos)
          return PlaceInManual{pathOf(each.page), each.heading};
      }
    }
  }
  return std::nullopt;
}

/// A word for what is going on inside the tool in use; empty for nothing of its own.
std::string workInTool(const WVGDoc& document, const IDrawState& tool) {
  // Asked before the tool is looked at: enabled nodes on an edited curve decide, whichever tool is
  // in use.
  const tools::EditedCurve* const curve = editedCurve();
  if (curve && geometry::enabledCount(curve->path()) > 0) return "state nodes";
  if (tool.GetStateID() != pickState) return {};
  return !document.selection().isEmpty() && document.GetDistortMode() == EDistortMode::turn
             ? "state turning"
             : "kind " + std::to_string(GetSelectionHintKind(&document));
}

}  // namespace

std::optional<PlaceInManual> manualOn(int topic) {
  if (topic == 0) return PlaceInManual{pathOf("index.md"), {}};
  const std::string dialog = dialogs::fileOf(topic);
  if (const auto place = placeOf(dialog.empty() ? std::to_string(topic) : dialog)) return place;
  // Only topics that are not dialogs get this far with a command; a dialog without a row has no
  // place.
  const framework::Command* const command =
      dialog.empty() ? framework::Commands::all().find(UINT(topic)) : nullptr;
  return command ? mentionOf(command->caption) : std::nullopt;
}

PlaceInManual manualOnWork() {
  WVGView* const view = GetActiveVGView();
  ZAdadStateMachine* const machine = view ? view->GetStateMachine() : nullptr;
  const IDrawState* const state = machine ? machine->GetStateAt(0) : nullptr;
  if (!state) return *manualOn(cmd::newDrawing);
  // A state that is not a base state is asked about first. If the table has no row for it, the
  // base tool below it answers.
  if (!state->IsBaseState()) {
    if (const auto place = placeOf("state " + std::to_string(state->GetStateNumber())))
      return *place;
  }
  const IDrawState& tool = *machine->GetBaseState();
  if (const auto place = placeOf(workInTool(*view->GetDocument(), tool))) return *place;
  return manualOn(int(tool.GetCommandID())).value_or(*manualOn(cmd::pickTool));
}

int helpTopicAtFocus() {
  // A panel that was just clicked goes before the keyboard focus. From there the walk goes up
  // through the parents, and a dialog that answers 0, or a topic without a place in the manual,
  // leaves the question to those around it.
  CWnd* const panel = framework::clickedPanel();
  for (CWnd* each = panel ? panel : CWnd::GetFocus(); each; each = each->GetParent()) {
    if (!dynamic_cast<const CDialog*>(each)) continue;
    const int topic = int(each->SendMessage(WM_HELPHITTEST).number());
    if (topic != 0 && manualOn(topic)) return topic;
  }
  return 0;
}
