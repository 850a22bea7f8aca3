// The menu of the programs to which the user's file managers send files: they get the drawing's.

#include "application/OtherPrograms.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/docservices/ServiceCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/DocumentFile.h"
#include "names/texts/docservices.h"
#include "tools/base/Creation.h"

namespace {

// Both ends belong to the range, which gives nine entries; a command less `first` is its place in
// `listed`, so 33256 is place 2.
constexpr UINT first = 33254, last = 33262;

/// As the menu shows them.
std::vector<OtherProgram> listed;

bool isSaved(WVGDoc& document) {
  return !document.IsModified() && document.file().hasFile();
}

void send(WVGApp&, UINT command) {
  const std::size_t place = command - first;
  WVGDoc* const document = GetActiveVGDoc();
  if (!document || place >= listed.size()) return;
  // The other program reads the file from disk, so unsaved changes would not reach it.
  if (!isSaved(*document)) {
    const std::string question =
        filled(loadString(texts::sendSaveFirst), {document->GetTitle(), listed[place].name});
    if (AfxMessageBox(question, MB_YESNO | MB_ICONQUESTION) != IDYES) return;
    document->DoSave(document->GetPathName());
    // Asked again because saving may have been cancelled or have failed; then nothing is sent.
    if (!isSaved(*document)) return;
  }
  // The entries in `listed` were made for "/", so the programs are fetched anew for the real path
  // and matched by name.
  for (const OtherProgram& program : programsToSendTo(document->GetPathName()))
    if (program.name == listed[place].name) return tools::report(start(program));
}

void update(WVGApp&, CCmdUI& ui) {
  const std::size_t place = ui.m_nID - first;
  // Any file will do for their names.
  if (place == 0) listed = programsToSendTo("/");
  if (place < listed.size()) ui.SetText(listed[place].name);
  const WVGDoc* const document = GetActiveVGDoc();
  // A changed drawing without a file stays enabled, as send() offers to save it first.
  ui.Enable(place < listed.size() && document &&
            (document->IsModified() || document->HasPathName()));
}

}  // namespace

void addSendToCommands(AppCommands& map) {
  map.commands(first, last, &send).updates(first, last, &update);
}
