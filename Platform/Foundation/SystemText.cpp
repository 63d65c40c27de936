#include "Platform/Foundation/SystemText.h"

#include "Platform/Foundation/Bundle.h"

namespace CorvinaKit {

std::string systemText(const std::string& english) { return Bundle::main()->localizedString(english); }

}
