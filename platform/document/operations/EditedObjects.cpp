#include "document/operations/EditedObjects.h"

#include "document/Log.h"
#include "document/TransactionTable.h"

using document::Subject;

Result LogPolygonEdit(const Subject& polygons) {
  return document::log(polygons, document::Operation::editPolygon);
}

Result LogSnapConnectSet(const Subject& connectors) {
  return document::log(connectors, document::Operation::tieConnector);
}

Result LogSnapConnectRebind(const Subject& connectors) {
  return document::log(connectors, document::Operation::retieConnector);
}

Result document::operations::noteChanged(Work& work) {
  work.nodes = work.given;
  return {};
}
