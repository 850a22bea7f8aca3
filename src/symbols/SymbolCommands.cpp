// What the menus do with symbols.

#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/Symbols.h"
#include "document/operations/Containers.h"
#include "document/operations/Symbols.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/SelectionTests.h"
#include "module/symbols/Symbols.h"
#include "names/commands.h"
#include "names/dialogs/NewSymbol.h"
#include "tools/base/Pointing.h"

namespace {

// The single field is exchanged with `name`: it carries the proposal into the dialog, and after
// IDOK it holds what the user typed.
class NewSymbolDialog : public CDialog {
 public:
  explicit NewSymbolDialog(std::string name) : CDialog(dialogs::newSymbol), name(std::move(name)) {}
  std::string name;

 protected:
  void DoDataExchange(CDataExchange& dx) override { DDX_Text(dx, dialogs::NewSymbol::name, name); }
};

// Asks for a name and turns the selection into a symbol. Leaving the dialog by anything but OK
// changes nothing.
void makeSymbol(WVGDoc& document) {
  // A screw that is called so becomes the symbol of that name.
  const document::Node* object = document.GetSelectionInfo().single();
  // Only a single selected object lends its name. With several objects freeSymbolName starts from
  // an empty string.
  NewSymbolDialog dialog(
      document::freeSymbolName(document.version(), object ? object->name() : std::string()));
  if (dialog.DoModal() != IDOK) return;
  // Blanks around the name are cut off here, so a name of nothing but blanks reaches
  // LogSymbolCreate as an empty one.
  tools::report(LogSymbolCreate(document, std::string(trimmed(dialog.name))).result());
}

// A null handle unless exactly one object is selected and a definition is found for it. The menu
// entry for editing is enabled by this.
WNodeHandle selectedSymbol(const WVGDoc& document) {
  const document::Node* const node = tools::onlySelected(document);
  return node ? SymbolHelper::GetSymbolDefinitionFromSymbolInstance(document.handle(*node))
              : WNodeHandle();
}

// Passes the placed instance on, whereas the symbols panel starts from a definition and calls
// LogSymbolStartEdit.
void editSymbol(WVGDoc& document) {
  // The one that the user looks at, and not any other of the same symbol.
  if (const document::Node* const instance = tools::onlySelected(document))
    tools::report(LogInsetraStartEdit(document, document.handle(*instance)));
}

/// Without contents nobody would find it again.
bool canFinishSymbol(const WVGDoc& document) {
  // This test has to come first: back() below needs at least one open container.
  if (!document.GetSelectionInfo().IsEditingSymbol()) return false;
  const document::Version& version = document.version();
  // The container opened last is the one being edited. Its objects lie in a group inside it, and
  // that group can be missing, hence the null test below.
  const document::Node* const contents =
      document::groupInside(version, *version.find(version.data().openContainers.back()));
  return contents && !contents->children.isEmpty();
}

}  // namespace

void addSymbolCommands(DocumentCommands& map) {
  map.command(cmd::newSymbol, &makeSymbol)
      .update(
          cmd::newSymbol,
          [](WVGDoc& document, CCmdUI& ui) {
            // Guidelines rule the command out even when they are selected together with other
            // objects.
            const WSelectionInfo& info = document.GetSelectionInfo();
            ui.Enable(info.GetNumSelected() > 0 && !info.AreAllLocked() && !info.HasGuideline());
          })
      .command(cmd::editSymbol, &editSymbol)
      .update(cmd::editSymbol,
              [](WVGDoc& document, CCmdUI& ui) { ui.Enable(bool(selectedSymbol(document))); })
      .command(cmd::finishSymbol,
               [](WVGDoc& document) { tools::report(LogInsetraStopEdit(document)); })
      .update(cmd::finishSymbol,
              [](WVGDoc& document, CCmdUI& ui) { ui.Enable(canFinishSymbol(document)); })
      .command(cmd::revertSymbol, &produce<&LogSymbolRevert>)
      .update(cmd::revertSymbol, [](WVGDoc& document, CCmdUI& ui) {
        ui.Enable(document.GetSelectionInfo().IsSymbolSelection());
      });
}
