// The page of the options for spelling.
#pragma once

constexpr int spellingPage = 15;
