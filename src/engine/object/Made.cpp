/*
 * Enters each MadeDeclaration in one list as it is constructed; Of searches that list by the
 * type's address, and the first match wins.
 */
#include "engine/object/Made.h"

#include <vector>

namespace engine {
namespace {

std::vector<const MadeDeclaration*>& Declarations() {
    // Local to the function, so it exists whichever static declaration registers first.
    static std::vector<const MadeDeclaration*> all;
    return all;
}

}  // namespace

MadeDeclaration::MadeDeclaration(const ComponentType& t, const char* j) : type(&t), json(j) { Declarations().push_back(this); }

const char* MadeDeclaration::Of(const ComponentType& type) {
    for (const MadeDeclaration* declaration : Declarations())
        if (declaration->type == &type) return declaration->json;
    return nullptr;
}

}  // namespace engine
