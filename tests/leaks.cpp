// What draws without a graphics card loses a little of its own once in a while.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:swrast_dri";
}
extern "C" const char* __lsan_default_options()
{
    return "print_suppressions=0";
}
