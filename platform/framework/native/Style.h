// What neither colours nor the style sheet can say about the look.
#pragma once

class QStyle;

namespace framework {

/// For the application, which then owns it.
QStyle* makeStyle();

}  // namespace framework
