// The tools that the program has.
#pragma once

/// Once, before any view is made.
void initializeTools();

/// Whether the command chooses a tool, and one that can work on what is selected.
bool canUseTool(unsigned command);

/// The tool is what its group's button stands for from now on.
void rememberTool(unsigned command);
