// "&amp;" and its like, as texts from the web have them: many lack their ";", or come from old editors.
#pragma once

#include <string>
#include <string_view>

namespace CorvinaKit::MercatorKit {

std::string withoutCharacterReferences(std::string_view source);  // with the characters that they stand for
// Drops the marks that turn letters around: "moc.bank" behind one reads as another address than it is.
std::string withoutOverrides(std::string text);

}
