// What the memory checkers are told, in tests and tools.

// The leak checker misreads the thread-local data of libraries that are loaded late, and crashes by chance.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

extern "C" const char* __lsan_default_suppressions() {
#ifdef QT_HIDES_FONTS  // else what the events of a window lose would be hidden, too
  return "leak:libfontconfig\nleak:libQt6Gui\n";
#else
  return "leak:libfontconfig\n";
#endif
}
