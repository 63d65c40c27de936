// Keeps secrets out of the log.
#pragma once

#include <string>

namespace CorvinaKit {

class URL;

std::string withoutSecrets(const URL& address);  // without what is asked for, and who logs in with which password

}
