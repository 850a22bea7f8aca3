// How quickly the active drawing plays, on a page of the options.
#pragma once

void registerAnimationPage();
