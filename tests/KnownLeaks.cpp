// For the leak sanitizer, which otherwise reports what the system's libraries for pictures and fonts keep until the end:
// it finds their own references to it only while they are loaded, so none is ever unloaded.

extern "C" int dlclose(void*) { return 0; }

// Of fonts that were looked for once, some lists are forgotten.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }
