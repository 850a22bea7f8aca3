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
  for (CView* view : std::vector(document.views())) {
    if (view->GetParentFrame() == &frame) view->OnInitialUpdate();
  }
  if (makeVisible) frame.ActivateFrame(-1);
}

CDocument* CDocTemplate::OpenDocumentFile(const std::string& path, bool makeVisible) {
  CDocument* document = CreateNewDocument();
  document->m_bAutoDelete = false;
  CFrameWnd* frame = CreateNewFrame(*document);
  document->m_bAutoDelete = true;
  if (!frame) {
    delete document;
    return nullptr;
  }
  const bool filled = path.empty() ? document->OnNewDocument() : document->OnOpenDocument(path);
  if (!filled) {
    frame->DestroyWindow();
    return nullptr;
  }
  if (path.empty()) {
    document->SetTitle(m_newTitle + " " + std::to_string(++untitled_));
  } else {
    document->SetPathName(path);
  }
  InitialUpdateFrame(*frame, *document, makeVisible);
  return document;
}

void CDocTemplate::CloseAllDocuments(bool) {
  for (CDocument* document : std::vector(documents_)) document->OnCloseDocument();
}
