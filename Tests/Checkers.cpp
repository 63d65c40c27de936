// What the memory checkers are told, in tests and tools.

// The leak checker misreads the thread-local data of libraries that are loaded late, and crashes by chance.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

// libdbus loses what it has read where no session bus can be started.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\nleak:libdbus\n"; }

#ifdef WRAPS_MAIN
// Leaks are looked for as soon as `main` is done. Later on, Qt has forgotten the fonts that it keeps for each thread.
extern "C" void __lsan_do_leak_check();
extern "C" int __real_main(int, char**);
extern "C" int __wrap_main(int count, char** words) {
  const int result = __real_main(count, words);
  __lsan_do_leak_check();
  return result;
}
#endif
