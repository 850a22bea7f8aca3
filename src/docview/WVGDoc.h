// A drawing with everything that the program's commands do to it.
#pragma once

#include "application/CZozivorDoc.h"
#include "com/Unknown.h"
#include "filters/DocumentBackup.h"
#include "module/selection/WSelectionInfo.h"

class DocThreadHost;
class DocumentFile;
class ProgressStack;
class WDrawingInfo;
class WSmartDupMan;
class WTransactionManagerUser;

class WVGDoc : public CZozivorDoc {
 public:
  WVGDoc();
  ~WVGDoc() override;

  bool OnNewDocument() override;
  /// Files of other programs become new drawings.
  bool OnOpenDocument(const std::string& path) override;
  /// Saves and waits for the end. Without a path the user chooses one.
  bool DoSave(const std::string& path) override;
  bool SaveModified() override;
  /// The contents of a container, a symbol or a rollover. `tells` the user that he has to end that
  /// first.
  bool IsEditingContainer(bool tells = false) const;
  void OnCloseDocument() override;
  void SetPathName(const std::string& path, bool addToRecentFiles = true) override;
  void SetModifiedFlag(bool modified = true) override;
  DocumentFile& file() { return *file_; }
  filters::DocumentBackup& backup() { return backup_; }

  const WSelectionInfo& GetSelectionInfo() const { return *selectionInfo_; }
  ComPtr<IDrawSelectionInfo> GetSelectionInfoItf() const { return selectionInfo_; }

  /// Counted anew as far as the drawing has changed.
  WDrawingInfo& GetDrawingStatistics() const;
  WSmartDupMan& GetSmartDupMan() { return *smartDupMan_; }
  /// How far long work in the user's thread has come; it shows in the status bar.
  ProgressStack& progress() { return *progress_; }

  /// What the situation suggests: the nodes of a curve, all guidelines, or all objects.
  virtual void SelectAll();
  virtual void SelectAllObjects();

  /// Pages are counted from 0.
  void GoToPage(int page);
  /// The same. Without being logged it leaves what lies beside the paper where it is. Tools may
  /// keep what they have begun. Fails while a container is open: then the page stays.
  Result SetCurrentPage(WNodeHandle page, bool isLogged = true, bool keepsTools = false);
  /// Its own name, or "Page 3".
  std::string pageName(int page) const;

  /// Told by whoever plays the drawing.
  bool IsAnimationPlaying() const { return isAnimationPlaying_; }
  void setAnimationPlaying(bool isPlaying) { isAnimationPlaying_ = isPlaying; }

  /// Long work that goes on beside the user.
  DocThreadHost& operations() { return *operations_; }
  /// While a task needs the drawing for itself, tools and commands wait.
  bool IsExclusiveOperationRunning() const;

  class ExclusiveOperation {
   public:
    explicit ExclusiveOperation(WVGDoc& document) : document_(document) {
      ++document_.exclusiveOperations_;
    }
    ~ExclusiveOperation() { --document_.exclusiveOperations_; }
    ExclusiveOperation(const ExclusiveOperation&) = delete;
    ExclusiveOperation& operator=(const ExclusiveOperation&) = delete;

   private:
    WVGDoc& document_;
  };

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  int exclusiveOperations_ = 0;
  bool isAnimationPlaying_ = false;
  std::unique_ptr<DocThreadHost> operations_;
  std::unique_ptr<DocumentFile> file_;
  filters::DocumentBackup backup_;
  Subscription changes_;
  ComPtr<WSelectionInfo> selectionInfo_ = makeCom<WSelectionInfo>(*this);
  ComPtr<WDrawingInfo> statistics_;
  std::unique_ptr<ProgressStack> progress_;
  std::unique_ptr<WSmartDupMan> smartDupMan_;
  std::unique_ptr<WTransactionManagerUser> user_;
  Subscription news_;
};

/// The drawing that the user works in; null when none is open.
WVGDoc* GetActiveVGDoc();
/// The same, but null while a task needs it for itself.
WVGDoc* GetActiveVGDocIfIdle();
