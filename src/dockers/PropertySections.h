// Which sections the properties have for what is selected, as far as no other feature brings them.
#pragma once

namespace dockers {

void registerPropertySections();

}  // namespace dockers
