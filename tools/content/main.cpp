#include <cstdio>

int main() {
    std::fputs("content: nothing is built in yet\n", stderr);
    return 1;
}
