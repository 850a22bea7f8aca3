// The tools that the program has.
#pragma once

/// Once, before any view is made.
void initializeTools();

/// The tool is what its group's button stands for from now on.
void rememberTool(unsigned command);
