// The pages of the options that belong to no single feature.
#pragma once

#include <memory>

#include "windows/dialogs/CPropertySheet.h"

namespace options {

using Page = std::unique_ptr<CPropertyPage>;

/// To which others lead.
constexpr int paperPage = 25, labelsPage = 27;

// Of the program

Page makeGeneralPage();
Page makeDisplayPage();
Page makeEditingPage();
Page makeWarningsPage();
Page makeMemoryPage();
Page makePickToolPage();
Page makeFormatsPage();
Page makeAssociationsPage();

// Of the active drawing

Page makeDefaultsPage();
Page makeDrawingPage();
Page makePageMarksPage();
Page makePaperPage();
Page makePageLayoutPage();
Page makeLabelsPage();
Page makeBackgroundPage();
Page makeSavingPage();

/// Whether the program can make web pages of drawings.
bool canPublish();
Page makeWebLayoutPage();
Page makeWebImagesPage();
Page makeWebTextPage();
Page makeWebColoursPage();

}  // namespace options
