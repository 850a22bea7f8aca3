#include "application/CZozivorDoc.h"

CZozivorDoc::CZozivorDoc() = default;
