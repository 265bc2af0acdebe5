#include "standin/StandIn.h"

#include <cstdio>
#include <exception>
#include <stdexcept>
#include <vector>

#include <sys/wait.h>
#include <unistd.h>

static int Run(std::vector<char*> command)
{
    command.push_back(nullptr);
    const pid_t child = fork();
    if (child == 0) {
        execvp(command[0], command.data());
        std::perror(command[0]);
        _exit(127);
    }
    int status = 0;
    if (child < 0 || waitpid(child, &status, 0) < 0) throw std::runtime_error("can't start the client");
    return WIFEXITED(status) ? WEXITSTATUS(status) : 1;
}

// standin CONTENT COMMAND...: the servers, for as long as COMMAND runs. The gateway's address is its last argument.
int main(int count, char** arguments)
{
    if (count < 3) {
        std::puts("standin CONTENT COMMAND...");
        return 2;
    }
    try {
        const standin::StandIn servers(arguments[1]);
        std::string gateway = servers.Gateway();
        std::vector<char*> command(arguments + 2, arguments + count);
        command.push_back(gateway.data());
        return Run(command);
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
