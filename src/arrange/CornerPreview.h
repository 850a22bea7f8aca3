// Shows what becomes of a corner.
#pragma once

#include "document/operations/shapes/Curves.h"
#include "windows/CWnd.h"

class CornerPreview : public CWnd {
 public:
  using Kind = IDrawFilletScallopChamferData::Kind;
  void show(Kind kind);

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  void OnPaint();

  Kind kind_ = Kind::fillet;
};
