/*
 * Runs the command that the first argument names and returns its result. An exception becomes a
 * message and exit code 1; a missing or unknown name prints the list of commands and gives 2.
 */
#include <cstdio>
#include <cstdlib>
#include <exception>

#include "tools/content/Command.h"

int main(int argc, char** argv) {
    // The last 0 lets a value already in the environment win.
    setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0);  // photographers have a window, and nobody asks it whether it was closed: ^C would do nothing
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    try {
        for (const content::Command* command : content::Command::All())
            if (!arguments.empty() && arguments[0] == command->name) return command->run(content::Arguments(arguments).subspan(1));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "content %s: %s\n", argv[1], error.what());
        return 1;
    }
    std::fputs("content COMMAND ...\n", stderr);
    for (const content::Command* command : content::Command::All())
        std::fprintf(stderr, "  %-10s %-28s %s\n", command->name, command->arguments, command->help);
    return 2;
}
