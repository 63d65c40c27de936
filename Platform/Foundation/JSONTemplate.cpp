/*
 * Instantiates the library's JSON class with its default arguments in this translation unit.
 */
#include "Platform/Foundation/JSON.h"

template class nlohmann::basic_json<>;
