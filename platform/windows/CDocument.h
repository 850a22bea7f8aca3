// A document of the class library: what is edited, its file, and the views that show it.
#pragma once

#include <string>
#include <vector>

#include "windows/CCmdTarget.h"

class CDocTemplate;
class CFrameWnd;
class CView;

class CDocument : public CCmdTarget {
 public:
  CDocument();
  ~CDocument() override;

  const std::string& GetTitle() const { return title_; }
  virtual void SetTitle(const std::string& title);
  const std::string& GetPathName() const { return path_; }
  /// Also makes the file's name the title.
  virtual void SetPathName(const std::string& path, bool addToRecentFiles = true);
  bool HasPathName() const { return !path_.empty(); }

  virtual bool IsModified() const { return modified_; }
  virtual void SetModifiedFlag(bool modified = true) { modified_ = modified; }

  virtual bool OnNewDocument();
  virtual bool OnOpenDocument(const std::string& path);
  virtual bool OnSaveDocument(const std::string& path);
  /// Closes all windows of the document; the last one takes the document with it.
  virtual void OnCloseDocument();
  virtual void DeleteContents() {}
  /// Before a close: asks whether to save changes. False when the user cancels.
  virtual bool SaveModified();
  /// Saves under a path; an empty one asks the user for it.
  virtual bool DoSave(const std::string& path);
  virtual bool CanCloseFrame(CFrameWnd* frame);

  const std::vector<CView*>& views() const { return views_; }
  void AddView(CView& view);
  void RemoveView(CView& view);
  /// Tells every view but the sender that something changed.
  void UpdateAllViews(CView* sender, LPARAM hint = {});
  void UpdateFrameCounts();

  bool m_bAutoDelete = true;

  bool OnCmdMsg(UINT id, int code, CCmdUI* ui = nullptr,
                CommandHandlerInfo* info = nullptr) override;

 protected:
  /// A view came or went.
  virtual void OnChangedViewList();

 private:
  friend class CDocTemplate;
  std::string title_;
  std::string path_;
  bool modified_ = false;
  std::vector<CView*> views_;
  CDocTemplate* template_ = nullptr;
};
