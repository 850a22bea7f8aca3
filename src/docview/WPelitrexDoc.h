#pragma once

#include "module/docview/WVGDoc.h"

class WPelitrexDoc : public WVGDoc {};
