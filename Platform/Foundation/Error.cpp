/*
 * Finds the text for an error: its errorDescription if there is one, else its message, else the
 * name of its type.
 */
#include "Platform/Foundation/Error.h"

#include "Platform/Foundation/Describe.h"

namespace CorvinaKit {

void Error::init(std::string message) { message_ = std::move(message); }

std::optional<std::string> Error::errorDescription() const { return std::nullopt; }

std::string Error::localizedDescription() const { return errorDescription().value_or(description()); }

std::string Error::description() const { return message_.empty() ? typeName(*this) : message_; }

}
