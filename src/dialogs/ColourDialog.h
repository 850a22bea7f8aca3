#pragma once

#include "panels/ColourDialog.h"
