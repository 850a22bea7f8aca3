// What the commands for objects do, for whoever offers the same. They answer what stands for the
// objects now. That is selected afterwards, if they were.
#pragma once

#include "document/CTransactionMgr.h"

/// Texts stay texts where they can.
Outcome<document::Nodes> combineObjects(const document::Subject& objects);
Outcome<document::Nodes> breakObjectsApart(const document::Subject& objects);
/// A story becomes curves as a whole: what is left of it in other frames would flow back.
Outcome<document::Nodes> convertObjectsToCurves(const document::Subject& objects);
