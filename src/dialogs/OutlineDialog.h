#pragma once

#include "panels/OutlineDialog.h"
