// Enlarges what is clicked or framed, and moves the drawing in its view.
#pragma once

/// Makes both tools known. Once, before any view is made.
void InitializeZoomTools();
