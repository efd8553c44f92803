// Now and then SDL keeps a few bytes of its own past the end. Only such leaks are forgiven.
extern "C" const char* __lsan_default_suppressions(); // called by the leak check
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libSDL2-2.0.so";
}
