// Ties together a kind of document, the frame around it and the view that shows it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "windows/CFrameWnd.h"

class CDocTemplate : public CCmdTarget {
 public:
  struct Classes {
    std::function<CDocument*()> document;
    std::function<CFrameWnd*()> frame;
    std::function<CView*()> view;
  };

  /// The classes of a kind of document: CMultiDocTemplate(2, classes<WDoc, WFrame, WView>()).
  template <class Document, class Frame, class View>
  static Classes classes() {
    return {[] { return new Document; }, [] { return new Frame; }, [] { return new View; }};
  }

  CDocTemplate(int resourceId, Classes classes);
  ~CDocTemplate() override;

  /// Opens a file in a new window; an empty path makes a new document.
  virtual CDocument* OpenDocumentFile(const std::string& path, bool makeVisible = true);
  /// A document that `fill` prepares. Nobody else sees it before that has answered true.
  CDocument* open(const std::function<bool(CDocument&)>& fill, bool makeVisible = true);
  virtual void CloseAllDocuments(bool endSession);
  virtual CDocument* CreateNewDocument();
  virtual CFrameWnd* CreateNewFrame(CDocument& document, CFrameWnd* like = nullptr);
  virtual void InitialUpdateFrame(CFrameWnd& frame, CDocument& document, bool makeVisible = true);

  const std::vector<CDocument*>& documents() const { return documents_; }

  /// The words of a new document's title, followed by a number.
  std::string m_newTitle;

 private:
  friend class CDocument;
  void removeDocument(CDocument& document);

  int resourceId_;
  Classes classes_;
  std::vector<CDocument*> documents_;
  int untitled_ = 0;
};

using CMultiDocTemplate = CDocTemplate;
