#pragma once

#include "panels/Swatch.h"
