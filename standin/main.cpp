/*
 * Starts the servers inside this process and runs the client commands beside them as child
 * processes, all at the same time. Run splits the arguments into commands, Begin forks each with
 * the gateway's address added, and Await collects the exit codes. The servers are a local of Run,
 * so they last until every child has been waited for. The largest exit code becomes that of the
 * program.
 */
#include "standin/StandIn.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string_view>
#include <vector>

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

static constexpr const char* Usage = R"(standin [--start FILE] CONTENT COMMAND... [+ COMMAND...]
    The servers, for as long as a command runs. The gateway's address is the last argument of each.
    --start FILE    how new roles begin; see standin/starts
)";

// What clients keep of the files of a server goes by its address.
static constexpr uint16_t UsualPort = 27410;

// It ends with the servers, however they end, and has none of their connections.
static void BecomeClient(pid_t parent)
{
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    // If the parent died before prctl took effect, no signal would come; a changed parent pid
    // shows that case.
    if (getppid() != parent) _exit(1);
    close_range(STDERR_FILENO + 1, ~0U, 0);
}

static pid_t Begin(std::vector<char*> command)
{
    command.push_back(nullptr);
    // The parent's pid is read before the fork, so that the child has something to compare
    // getppid() with.
    const pid_t parent = getpid(), child = fork();
    if (child == 0) {
        BecomeClient(parent);
        execvp(command[0], command.data());
        // Reached only when execvp fails; _exit then skips the exit handlers that the child has
        // copied from the parent.
        std::perror(command[0]);
        _exit(127);
    }
    if (child < 0) throw std::runtime_error("can't start the client");
    return child;
}

static int Await(pid_t child)
{
    int status = 0;
    if (waitpid(child, &status, 0) < 0) throw std::runtime_error("can't wait for the client");
    // A client that was ended by a signal counts as 1.
    return WIFEXITED(status) ? WEXITSTATUS(status) : 1;
}

static int Run(std::vector<char*> arguments)
{
    standin::Start start;
    if (arguments.size() > 1 && arguments[0] == std::string_view("--start")) {
        start = standin::Start(arguments[1]);
        arguments.erase(arguments.begin(), arguments.begin() + 2);
    }
    if (arguments.size() < 2) {
        std::fputs(Usage, stderr);
        return 2;
    }
    const standin::StandIn servers(arguments[0], start, UsualPort);
    std::string gateway = servers.Gateway();
    std::printf("Gateway: %s\n", gateway.c_str());
    std::fflush(stdout);
    std::vector<std::vector<char*>> commands(1);
    // After the content, "a 1 + b" becomes {a, 1} and {b}. A doubled or trailing "+" leaves an
    // empty command, which is skipped below.
    for (size_t i = 1; i < arguments.size(); ++i)
        if (arguments[i] == std::string_view("+"))
            commands.emplace_back();
        else
            commands.back().push_back(arguments[i]);
    std::vector<pid_t> children;
    for (std::vector<char*>& command : commands) {
        if (command.empty()) continue;
        command.push_back(gateway.data());
        children.push_back(Begin(command));
    }
    int worst = 0;
    for (const pid_t child : children)
        worst = std::max(worst, Await(child));
    return worst;
}

int main(int count, char** arguments)
{
    try {
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
