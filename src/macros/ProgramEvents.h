// What macros hear from the program and its drawings. In the project of a drawing the module
// ThisDocument has handlers such as "Sub Document_SaveBegin(...)"; in one for all drawings
// ThisMacroProject has "Sub Application_DocumentOpen(Document, FileName)".
#pragma once

#include <span>

#include "com/Dispatch.h"

namespace macros {

/// The place of an event is its number.
std::span<const com::EventRow> applicationEvents();
std::span<const com::EventRow> documentEvents();

enum ApplicationEvent {
  beforeQuit = 5,
  applicationDocumentOpen = 6,
  applicationDocumentNew = 7,
  applicationDocumentClose = 8,
  selectionChange = 17,
  applicationStart = 18,
  applicationEnd = 19,
  pluginCommand = 20,
  updatePluginCommand = 21
};
enum DocumentEvent {
  documentOpen = 5,
  documentClose = 6,
  layerCreate = 13,
  layerDelete,
  layerActivate,
  layerChange,
  pageCreate,
  pageDelete,
  pageActivate,
  pageChange,
  shapeCreate,
  shapeDelete,
  shapeReorder,
  shapeTransform,
  shapeConvert,
  shapeChange,
  documentChange
};

}  // namespace macros
