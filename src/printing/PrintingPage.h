// The page of the options for printing.
#pragma once

void registerPrintingPage();
