// Reads PDF files: what their pages draw becomes objects again.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

Result readPdf(std::string_view file, Port& port);

}  // namespace foreign
