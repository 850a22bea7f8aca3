#pragma once

#include "module/docview/WVGView.h"

class WPelitrexView : public WVGView {};
