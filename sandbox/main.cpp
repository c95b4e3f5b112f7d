#include <cstdio>

int main() {
    std::fputs("sandbox: nothing is built in yet\n", stderr);
    return 1;
}
