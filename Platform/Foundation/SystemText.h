// The toolkit's own words, such as "Done". The host translates them in its string table, each under itself as the key.
#pragma once

#include <string>

namespace CorvinaKit {

std::string systemText(const std::string& english);

}
