/*
 * Gives objects a default description by type and a table of further objects they own, looked up
 * by the address of a key, and offers a way to end the process with a message and its place in the
 * source.
 */
#include "Platform/Foundation/Object.h"

#include <cstdio>
#include <cstdlib>

#include "Platform/Foundation/Describe.h"

namespace CorvinaKit {

Object::Object() = default;
Object::~Object() = default;

std::string Object::description() const { return qualifiedTypeName(*this); }

Ref<Object> Object::associatedObject(const void* key) const {
  auto found = associatedObjects_.find(key);
  return found == associatedObjects_.end() ? nullptr : found->second;
}

void Object::setAssociatedObject(const void* key, Ref<Object> object) {
  // The former object goes last, since its destructor may come back here.
  auto former = associatedObjects_.extract(key);
  // A null object leaves the key without an entry.
  if (object) associatedObjects_.emplace(key, std::move(object));
}

void fatalError(std::string_view message, std::source_location where) {
  // Flushed by hand, since abort need not write out what is still buffered.
  std::fflush(stdout);
  std::fprintf(stderr, "%s:%u: Fatal error: %.*s\n", where.file_name(), unsigned(where.line()), int(message.size()),
               message.data());
  std::abort();
}

}
