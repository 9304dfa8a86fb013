// Keeps the system's libraries loaded until the end. They never free some of their memory; the leak sanitizer accepts
// that only while it can see their pointers to it, which unloading would remove.

extern "C" int dlclose(void*) { return 0; }

// fontconfig loses some of its lists when it has searched for a font.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }
