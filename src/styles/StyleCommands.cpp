// What menus and keys do with styles.

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/controls/ListDialog.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/PerDrawing.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "module/selection/StyleUse.h"
#include "module/states/TargetPicking.h"
#include "module/styles/StyleListing.h"
#include "module/styles/StyleSaveDialog.h"
#include "module/styles/Styles.h"
#include "names/commands.h"
#include "names/dialogs/ChooseStyle.h"
#include "names/texts/styles.h"

namespace {

/// So many a context menu lists itself.
constexpr std::size_t mostInMenu = 6;

// The names stand in the order of the styles, so the chosen row is also the place of the style. A
// negative row means that nothing was chosen.
void ChooseAndApplyStyle(WVGDoc& document) {
  const std::vector<WStylePtr> styles = stylesForSelection(document);
  std::vector<std::string> names;
  for (const WStylePtr& style : styles) names.push_back(nameForUser(*style));
  const int chosen = chooseFromList(dialogs::chooseStyle, names);
  if (chosen >= 0)
    tools::report(ApplyStyleToSelection(document, styles[std::size_t(chosen)]->GetName()));
}

WStylePtr styleInMenu(const WVGDoc& document, UINT command) {
  // Unsigned, so a command below the first one gives a huge place and fails the next test. The
  // command two after the first gives place 2, the third style, or null if there are only two.
  const std::size_t place = command - cmd::firstContextStyle;
  if (place >= mostInMenu || !document.GetSelectionInfo().HasSelection()) return nullptr;
  const std::vector<WStylePtr> styles = stylesForSelection(document);
  return place < styles.size() ? styles[place] : nullptr;
}

WStylePtr styleOfKey(const WVGDoc& document, UINT command) {
  // The command three after the first looks for the hot key '3'. This holds for ten commands at
  // most, from '0' to '9'.
  return document.version().data().styles->ofHotKey(char('0' + command - cmd::firstStyleByKey));
}

// The way to find the style is a template argument, so each instance has the plain signature of a
// command handler. The style is looked up anew when the command runs, and nothing happens if there
// is none.
template <WStylePtr find(const WVGDoc&, UINT)>
void apply(WVGDoc& document, UINT command) {
  if (const WStylePtr style = find(document, command))
    tools::report(ApplyStyleToSelection(document, style->GetName()));
}

// The name of the style that waits for a clicked object, kept apart for each drawing.
PerDrawing<std::string>& pickedFor() {
  static PerDrawing<std::string> all;
  return all;
}

Result updatePicked(WVGDoc& document, const WNodeHandle& object) {
  // A name is kept and not the style itself, so a style that was deleted or renamed before the
  // click is not found, and the click changes nothing.
  const WStylePtr style = document.version().data().styles->GetStyle(pickedFor().of(document));
  return style ? UpdateStyleFromObject(document, *style, object) : Result();
}

}  // namespace

// Offers the keys from the first number to the last, both included: number 3 gets "Ctrl+Alt+3" and
// the command from which styleOfKey gets back to '3'.
void offerStyleKeys() {
  for (UINT command = cmd::firstStyleByKey; command <= cmd::lastStyleByKey; ++command) {
    const std::string number = std::to_string(command - cmd::firstStyleByKey);
    framework::Commands::offer({.id = command,
                                .caption = filled(loadString(texts::styleByKey), {number}),
                                .keys = "Ctrl+Alt+" + number,
                                .tip = loadString(texts::styleByKeyTip)});
  }
}

// The reverse of styleOfKey: '3' leads to the third command after the first. The keys are read
// from the command as it is now; if it has none its caption stands in, and without such a command
// the result is empty.
std::string shortcutOf(char hotKey) {
  const framework::Command* const command =
      framework::Commands::all().find(cmd::firstStyleByKey + UINT(hotKey - '0'));
  if (!command) return {};
  return command->keys.empty() ? command->caption : command->keys;
}

void updateStyleFromNextObject(WVGDoc& document, const std::string& style) {
  // The name must be in place before the command starts the picking, because updatePicked reads it
  // when an object is clicked.
  pickedFor().of(document) = style;
  document.OnCmdMsg(cmd::changeStyleByClickedObject, CN_COMMAND);
}

// Commands and their updates mostly ask the same finders, so an entry is enabled when its command
// would find something to work on. Editing relies on this: it uses the source's style without
// testing it.
void addStyleCommands(DocumentCommands& map) {
  map.command(cmd::saveStyle, &SaveStyleFromSelection)
      .update(cmd::saveStyle,
              [](WVGDoc& document, CCmdUI& ui) {
                ui.Enable(!document.GetSelectionInfo().HasUnknownObject() &&
                          bool(GetStyleSourceObject(document)));
              })
      .command(cmd::editStyle,
               [](WVGDoc& document) { editStyle(GetStyleSourceObject(document).style->GetName()); })
      .update(cmd::editStyle,
              [](WVGDoc& document, CCmdUI& ui) { ui.Enable(bool(GetStyleSourceObject(document))); })
      .command(cmd::revertToStyle, &operate<&revertToStyle>)
      .update(cmd::revertToStyle,
              [](WVGDoc& document, CCmdUI& ui) {
                ui.Enable(document.GetSelectionInfo().HasSelection());
              })
      .command(cmd::chooseStyle, &ChooseAndApplyStyle)
      .update(cmd::chooseStyle,
              [](WVGDoc& document, CCmdUI& ui) {
                // Up to six styles fit in the menu itself; the dialog is offered from the seventh
                // on.
                ui.Enable(stylesForSelection(document).size() > mostInMenu);
              })
      .commands(cmd::firstContextStyle, cmd::lastContextStyle, &apply<&styleInMenu>)
      .updates(cmd::firstContextStyle, cmd::lastContextStyle,
               [](WVGDoc& document, CCmdUI& ui) {
                 const WStylePtr style = styleInMenu(document, ui.m_nID);
                 // With four styles the entries at places 4 and 5 lose their text and are
                 // disabled.
                 ui.SetText(style ? nameForUser(*style) : "");
                 ui.Enable(style != nullptr);
               })
      .commands(cmd::listGraphicStyles, cmd::listSelectedStyleKindOnly,
                [](WVGDoc&, UINT command) { chooseListedKind(command); })
      .updates(cmd::listGraphicStyles, cmd::listSelectedStyleKindOnly,
               [](WVGDoc&, CCmdUI& ui) { updateListedKind(ui); })
      .command(cmd::openStylesPanel,
               [](WVGDoc&) { g_pVGApp->mainFrame()->showDocker(dockerIds::objectStyles, true); })
      .commands(cmd::firstStyleByKey, cmd::lastStyleByKey, &apply<&styleOfKey>)
      .updates(cmd::firstStyleByKey, cmd::lastStyleByKey, [](WVGDoc& document, CCmdUI& ui) {
        ui.Enable(document.GetSelectionInfo().HasSelection() &&
                  styleOfKey(document, ui.m_nID) != nullptr);
      });
}

// Ties the picking command to updatePicked; updateStyleFromNextObject depends on it.
void installStylePicking() {
  addTargetCommandOfPanel(cmd::changeStyleByClickedObject, &updatePicked);
}
