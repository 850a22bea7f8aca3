// Objects that came from a file, or from the clipboard.
#pragma once

#include "document/CTransactionMgr.h"
#include "module/filters/Importing.h"
#include "module/recording/VBARecord.h"

/// A comment where no statement brings the same.
void RecordImport(VBARecord& macro, const CTransactionMgr::Operations& step,
                  const std::optional<PlacedFile>& file);
/// `call` is the member of a layer that pastes it.
void RecordPaste(VBARecord& macro, const CTransactionMgr::Operations& step,
                 const std::string& call);
