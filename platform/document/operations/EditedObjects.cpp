#include "document/operations/EditedObjects.h"

#include "document/Log.h"
#include "document/TransactionTable.h"

using document::Subject;

Result LogPolygonEdit(const Subject& polygons) {
  return document::log(polygons, 28);
}

Result LogSnapConnectSet(const Subject& connectors) {
  return document::log(connectors, 300);
}

Result LogSnapConnectRebind(const Subject& connectors) {
  return document::log(connectors, 299);
}

Result LogReplaceCommand(const Subject& objects) {
  return document::log(objects, 416, 212);
}

Result LogReplaceAllCommand(const Subject& objects) {
  return document::log(objects, 416, 213);
}

Result document::operations::noteChanged(Work& work) {
  work.nodes = work.given;
  return {};
}
