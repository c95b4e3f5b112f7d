#pragma once

#include "screens/parts/flow/RequestSequence.h"

// Befriending heroes at the inn.

namespace game {

class CreateInnRelationSequence : public RequestSequence {
public:
    static void Run(int32_t race, ResultCallback callback);
    explicit CreateInnRelationSequence(int32_t race) : _race(race) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override { Question(report, "code.createinnrelationsequence.5"); }
    void Execute(ResultCallback report) override;

private:
    int32_t _race;
};

class DestroyInnRelationSequence : public RequestSequence {
public:
    static void Run(int32_t race, ResultCallback callback);
    explicit DestroyInnRelationSequence(int32_t race) : _race(race) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override { Question(report, "code.destroyinnrelationsequence.2"); }
    void Execute(ResultCallback report) override;

private:
    int32_t _race;
};

/// A talk, a present, or another of the ways to be nice. One of them is to watch an advert together.
class InteractionWithInnActorSequence : public RequestSequence {
public:
    static void Run(int32_t race, int32_t interType, ResultCallback callback);
    InteractionWithInnActorSequence(int32_t race, int32_t interType) : _race(race), _interType(interType) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _race, _interType;
};

/// The hero comes along now. The closer the friendship, the less it takes.
class ScoutInnActorSequence : public RequestSequence {
public:
    static void Run(int32_t race, ResultCallback callback);
    explicit ScoutInnActorSequence(int32_t race) : _race(race) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _race;
};

}  // namespace game
