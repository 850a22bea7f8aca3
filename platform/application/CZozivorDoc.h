// A drawing in the program: the class library's document joined with the drawing and its history.
#pragma once

#include "document/ZAdadTransDoc.h"
#include "windows/CDocument.h"

class CZozivorDoc : public CDocument, public ZAdadTransDoc {
 public:
  CZozivorDoc();
};
