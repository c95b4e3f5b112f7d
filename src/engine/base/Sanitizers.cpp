#if defined(__has_feature)
#if __has_feature(address_sanitizer)

// What the font finder and graphics drivers keep until the process ends is no leak of ours, nor what the network's thread, which never
// ends, keeps for its next handler.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:_dri.so\nleak:libgallium\nleak:libLLVM\nleak:libSDL2\nleak:libEGL\nleak:libGLX\nleak:libglapi\n"
           "leak:thread_info_base::allocate\n";
}
extern "C" const char* __lsan_default_options();
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }

#endif
#endif
