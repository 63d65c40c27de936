#include "Platform/Foundation/NSRange.h"

#include "Platform/Foundation/Describe.h"

std::size_t std::hash<NSRange>::operator()(const NSRange& range) const { return hashOf(range.location, range.length); }
