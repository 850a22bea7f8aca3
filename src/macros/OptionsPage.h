// The page of the options on which the user says which macros may run.
#pragma once

constexpr int macroOptionsPage = 8;

void registerMacroOptions();
