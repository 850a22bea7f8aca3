/*
 * Makes documents together with their frames and views, and lists those that are open. open
 * creates a document, has it filled, and then builds the frame, whose creation makes the view and
 * ties it to the document. Once that has succeeded, the document belongs to itself and is deleted
 * when it closes.
 */
#include "windows/CDocTemplate.h"

#include "windows/CDocument.h"
#include "windows/CView.h"
#include "windows/CWinApp.h"

CDocTemplate::CDocTemplate(int resourceId, Classes classes)
    : resourceId_(resourceId), classes_(std::move(classes)) {}

CDocTemplate::~CDocTemplate() {
  CloseAllDocuments(true);
}

CDocument* CDocTemplate::CreateNewDocument() {
  CDocument* document = classes_.document();
  document->template_ = this;
  documents_.push_back(document);
  return document;
}

void CDocTemplate::removeDocument(CDocument& document) {
  std::erase(documents_, &document);
}

CFrameWnd* CDocTemplate::CreateNewFrame(CDocument& document, CFrameWnd*) {
  CFrameWnd* frame = classes_.frame();
  CCreateContext context{&document, this, classes_.view};
  return frame->LoadFrame(resourceId_, WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, AfxGetMainWnd(),
                          &context)
             ? frame
             : nullptr;
}

void CDocTemplate::InitialUpdateFrame(CFrameWnd& frame, CDocument& document, bool makeVisible) {
  document.UpdateFrameCounts();
  // A copy, since a view's first update may change the document's list.
  for (CView* view : std::vector(document.views())) {
    if (view->GetParentFrame() == &frame) view->OnInitialUpdate();
  }
  if (makeVisible) frame.ActivateFrame(-1);
}

CDocument* CDocTemplate::OpenDocumentFile(const std::string& path, bool makeVisible) {
  const auto fill = [&path](CDocument& document) {
    if (path.empty()) return document.OnNewDocument();
    if (!document.OnOpenDocument(path)) return false;
    if (!document.HasPathName()) document.SetPathName(path);
    return true;
  };
  return open(fill, makeVisible);
}

CDocument* CDocTemplate::open(const std::function<bool(CDocument&)>& fill, bool makeVisible) {
  // Until the release at the end, each early return deletes the document, and its destructor takes
  // it off the list.
  std::unique_ptr<CDocument> document(CreateNewDocument());
  removeDocument(*document);
  if (!fill(*document)) return nullptr;
  if (document->GetTitle().empty()) {
    // The number rises only for documents that are still without a title after filling.
    document->SetTitle(m_newTitle + " " + std::to_string(++untitled_));
  }
  documents_.push_back(document.get());
  // If the frame fails after its view was added, losing that view would make the document delete
  // itself, and the unique_ptr would delete it again.
  document->m_bAutoDelete = false;
  CFrameWnd* frame = CreateNewFrame(*document);
  document->m_bAutoDelete = true;
  if (!frame) return nullptr;
  InitialUpdateFrame(*frame, *document, makeVisible);
  return document.release();
}

void CDocTemplate::CloseAllDocuments(bool) {
  // A copy, because closing documents removes them from documents_.
  for (CDocument* document : std::vector(documents_)) document->OnCloseDocument();
}
