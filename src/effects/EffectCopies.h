// Effects that objects take over from one that the user clicks.
#pragma once

void addEffectCopies();
