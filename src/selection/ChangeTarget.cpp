/*
 * Records document, page, selection and marked letters together, so that comparing two targets
 * shows whether the user has moved on; without a document it stays empty.
 */
#include "module/selection/ChangeTarget.h"

#include "application/text/OnscreenText.h"
#include "document/DocumentData.h"
#include "module/docview/WVGDoc.h"

ChangeTarget ChangeTarget::now() {
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) return {};
  ChangeTarget target{document, document->version().data().activePage, document->selection(), {}};
  if (const OnscreenText* const text = OnscreenText::of(*document))
    target.letters = text->stream().GetSelection();
  return target;
}
