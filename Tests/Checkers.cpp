// What the memory checkers are told, in tests and tools.

// The leak checker misreads the thread-local data of libraries that are loaded late, and crashes by chance.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\n"; }
