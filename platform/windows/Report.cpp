/*
 * Separates a failure from a cancellation: both give false, but only the failure opens a message
 * box, which returns before the caller goes on.
 */
#include "windows/Report.h"

#include "windows/CWinApp.h"

bool succeeds(const Result& result) {
  if (!result && !result.isCancelled()) AfxMessageBox(result.reason(), MB_OK | MB_ICONEXCLAMATION);
  return result.ok();
}
