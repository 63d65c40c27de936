// The toolkit's own words, such as "Done". In string tables each stands under itself as the key.
#pragma once

#include <string>

namespace CorvinaKit {

std::string systemText(const std::string& english);

}
