#include <cstdio>

int main() {
    std::fputs("client: nothing is built in yet\n", stderr);
    return 1;
}
