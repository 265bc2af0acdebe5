#include "standin/text/AnswerFolder.h"

#include <cstdio>

// check_answers FOLDER: names all that is wrong in the written answers.
int main(int count, char** arguments)
{
    if (count != 2) return 2;
    const auto faults = standin::AnswerFolder(arguments[1]).Check();
    for (const std::string& fault : faults)
        std::fprintf(stderr, "%s/%s\n", arguments[1], fault.c_str());
    return faults.empty() ? 0 : 1;
}
