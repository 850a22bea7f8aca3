// Which styles of a drawing are listed: by the panel, and in the list of the field for styles.
#pragma once

#include "module/docview/WVGDoc.h"
#include "styles/WStyle.h"

/// Those whose kind the user wants to see, in the drawing's own order.
std::vector<WStylePtr> listedStyles(const WVGDoc& document);
/// So that a new style is seen.
void listAlso(const WVGDoc& document, styles::Kind kind);

/// The commands that choose the kinds.
void chooseListedKind(UINT command);
void updateListedKind(CCmdUI& ui);
