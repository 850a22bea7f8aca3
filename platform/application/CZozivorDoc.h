// A drawing in the program: the class library's document joined with the drawing and its history.
#pragma once

#include "com/Storage.h"
#include "document/ZAdadTransDoc.h"
#include "filters/Drawing.h"
#include "windows/CDocument.h"

class CZozivorDoc : public CDocument, public ZAdadTransDoc {
 public:
  CZozivorDoc();

  bool IsModified() const override { return CDocument::IsModified() || isModified(); }
  void SetModifiedFlag(bool modified = true) override;

  /// Takes the place of all that the document holds. It counts as saved.
  void take(filters::Drawing drawing);
  /// What was changed since this version was taken is still to be saved.
  void savedAs(const document::Version& version);

  filters::Summary& summary() { return rest_.summary; }
  /// The drawing as it is now, with all that belongs into its file.
  filters::Drawing drawing() const;

 private:
  /// What the file holds beside the drawing: it goes back there as it came.
  filters::Drawing rest_;
};
