/*
 * Shows macros a file embedded in or linked to a drawing. What the file is comes from its node in
 * the document, while whether it is open or has unseen changes comes from the shared
 * OutsideEditing instance, asked anew at each call. Opening goes through that same instance, and
 * only linked files have a source to name or a link state to compare.
 */
#include "module/automation/special/coVGOLE.h"

#include "application/FileTypes.h"
#include "document/EmbeddedFiles.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/coVGShape.h"
#include "module/docview/WVGDoc.h"
#include "module/links/LinkCheck.h"
#include "module/links/LinkedObjects.h"
#include "module/links/OutsideEditing.h"
#include "names/texts/macro-text.h"
#include "names/texts/macros.h"

namespace {

// These are constants of compile time because type() uses them as template arguments of doVerb,
// which hands them on to doVerbOfNumber.
constexpr int show = -1, open = -2, primary = 0;

}  // namespace

coVGOLE::coVGOLE(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
    : ShapePart(type(), std::move(drawing), node, &document::isEmbeddedFile) {}

// The type is found from the embedded name and not from the content; programName builds on this
// id, so the two agree.
std::string coVGOLE::programId() const {
  return fileTypeOf(document::embeddedName(data())).id;
}
std::string coVGOLE::typeName() const {
  return fileTypeOf(document::embeddedName(data())).name;
}
std::string coVGOLE::programName() const {
  return programForType(programId());
}
// A file link decides it: with one the answer is 1, without one 2.
int coVGOLE::kind() const {
  return document::fileLinkOf(data()) ? 1 : 2;
}

bool coVGOLE::isOpen() const {
  return links::OutsideEditing::instance().isOpen(node());
}
// There are two separate sources of news: what outside editing has noticed for this node and, for
// a linked file only, a link state other than valid. A held file has no link, so the first alone
// decides. IsUpToDate is the exact opposite.
bool coVGOLE::isModified() const {
  const auto link = document::fileLinkOf(data());
  return links::OutsideEditing::instance().hasNews(node()) ||
         (link && links::stateOfFollower(*link) != links::LinkState::valid);
}

// The three known verbs all do the same, as there is only one way to open the file; any other
// number, such as 1, fails with E_NOTIMPL before anything starts.
void coVGOLE::doVerbOfNumber(int verb) const {
  if (verb != show && verb != open && verb != primary)
    com::fail(E_NOTIMPL, texts::automationNoVerb, {std::to_string(verb)});
  links::OutsideEditing::instance().begin(node());
  // The user may have declined, so the open state is checked after begin and a macro gets E_ABORT
  // rather than a false success.
  if (!isOpen()) throw com::Error(E_ABORT);
}
void coVGOLE::deactivate() const {
  // It is open in the window of another program, which the user closes himself.
}

// A file that the drawing holds has no link, so asking for its source is an error and not an empty
// answer.
std::string coVGOLE::source() const {
  const auto link = document::fileLinkOf(data());
  if (!link) com::fail(E_NOINTERFACE, texts::automationWrongKind);
  return link->file;
}
void coVGOLE::updateLink() const {
  // Waits for the update, so that its result can be passed on to the macro.
  need(doAndWait(links::updateLinks(document(), {node()})));
}

const com::Class& coVGOLE::type() {
  using O = coVGOLE;
  using com::method;
  using com::property;
  // Some names share one answer: FullName and ShortName both give typeName, and IsOpen and
  // IsRunning both give isOpen.
  static const com::Class type("OLE", {property("Application", &O::application, "", com::unchecked),
                                       property("Parent", &O::shape),
                                       property("ClassID", &O::classId),
                                       property("ProgID", &O::programId),
                                       property("Type", &O::kind),
                                       property("FullName", &O::typeName),
                                       property("ShortName", &O::typeName),
                                       property("ServerName", &O::programName),
                                       property("IsModified", &O::isModified),
                                       property("IsInPlaceActive", &O::isOpenInside),
                                       property("IsOpen", &O::isOpen),
                                       property("IsRunning", &O::isOpen),
                                       property("WindowHandle", &O::window),
                                       method("Show", &O::doVerb<show>),
                                       method("Open", &O::doVerb<open>),
                                       method("Edit", &O::doVerb<primary>),
                                       method("Deactivate", &O::deactivate),
                                       method("DoVerb", &O::doVerbOfNumber, "Verb"),
                                       property("IsUpToDate", &O::isUpToDate),
                                       property("LinkSource", &O::source),
                                       method("UpdateLink", &O::updateLink)});
  return type;
}
