/*
 * Moves a drawing's macros between a storage in its file and the project that runs them. load()
 * reads them, asks about a newer format and locks the project when the stored macros must stay
 * untouched. keep() puts changed macros back among the drawing's storages, from where they reach
 * the disk only when the drawing is saved.
 */
#include "module/macros/DocumentProject.h"

#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/Automation.h"
#include "module/macros/OpenNewerDialog.h"
#include "module/macros/WVBAApp.h"
#include "names/texts/macros.h"

namespace macros {
namespace {

constexpr auto storageName = "apc";
constexpr auto formatName = "Format";
constexpr std::uint32_t newestFormat = 2561;

// A Format that is missing or not four bytes long counts as the newest known one, so only a number
// above 2561 raises the question.
std::uint32_t formatOf(const com::Storage& storage) {
  const com::Stream* const stream = storage.stream(formatName);
  const auto bytes = stream ? stream->read(0, 4) : Outcome<std::string>(std::string());
  return bytes && bytes->size() == 4 ? numberAt<std::uint32_t>(*bytes, 0) : newestFormat;
}

}  // namespace

bool DocumentProject::hasMacros(WVGDoc& document) {
  return document.others().storage(storageName) != nullptr;
}

DocumentProject::DocumentProject(WVBAApp& host, WVGDoc& document)
    : HostedProject(host, {}), document_(document) {
  load();
}

void DocumentProject::load() {
  // Stands in whenever nothing is loaded: after a choice to keep or discard, or a failed reading,
  // the project holds no stored macros but still gets its ThisDocument module.
  StoredProject project{.name = "VBAProject"};
  const com::Storage* const storage = document_.others().storage(storageName);
  NewerMacros wanted = NewerMacros::load;
  if (storage && formatOf(*storage) > newestFormat) wanted = askAboutNewerMacros(document_);
  isKeptAsItCame_ = wanted == NewerMacros::keep;
  if (wanted == NewerMacros::discard) {
    document_.others().storages.erase(storageName);
  } else if (storage && wanted == NewerMacros::load) {
    if (auto read = fromStorage(*storage)) {
      project = *std::move(read);
    } else {
      // Damaged ones stay in the file: another program may still understand them.
      isKeptAsItCame_ = true;
      ShowWarningText(
          filled(loadString(texts::macrosUnreadable), {document_.GetTitle(), read.reason()}));
    }
  }
  replaceContent(withDocumentModule(std::move(project), "ThisDocument"));
}

std::string DocumentProject::title() const {
  return document_.GetTitle();
}

bool DocumentProject::save() {
  return document_.DoSave(document_.GetPathName());
}

bool DocumentProject::keep() {
  com::Storage storage = toStorage(content());
  std::string format;
  appendNumber(format, newestFormat);
  storage.streams.emplace(formatName, com::Stream(std::move(format)));
  // Replaces the whole storage instead of mixing old streams with new ones.
  document_.others().storages.insert_or_assign(storageName, std::move(storage));
  document_.SetModifiedFlag();
  return true;
}

bool DocumentProject::isOpenedByMacro() const {
  return host().isOpeningForMacro();
}

ComPtr<IDispatch> DocumentProject::self() {
  return automation().documentOf ? automation().documentOf(document_) : nullptr;
}

}  // namespace macros
