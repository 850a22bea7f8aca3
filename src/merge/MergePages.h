// The pages of the print merge wizard, by their templates.
#pragma once

#include "module/merge/CMergeData.h"
#include "windows/dialogs/CFileDialog.h"
#include "windows/dialogs/WPropertySheet.h"

namespace merge {

std::unique_ptr<CPropertyPage> makeStartPage(CMergeData& data);
std::unique_ptr<CPropertyPage> makeSourcePage(CMergeData& data);
std::unique_ptr<CPropertyPage> makeFieldPage(CMergeData& data);
std::unique_ptr<CPropertyPage> makeRecordPage(CMergeData& data);
std::unique_ptr<CPropertyPage> makeSavePage(CMergeData& data);

/// Those of data files, in the order of the forms in which data is saved.
std::vector<CFileDialog::Type> dataFileTypes();

}  // namespace merge
