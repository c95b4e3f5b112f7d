/*
 * Answers lookups on special quest balance data by key instead of by walking its lists. Each
 * finder goes through Index(), whose builder walks packs, matrices and stories once and fills five
 * tables. Four tables hold plain pointers into those records, so an entry is good only while its
 * record lives; racesByPack holds the race numbers themselves.
 */
#include "data/AdventureRecords.h"

namespace game {

struct SpecialQuestIndex {
    Dict<int32_t, const SpecialQuestPackData*> packs;
    Dict<int32_t, const SpecialQuestMatrixData*> matrices, matricesByPack;
    Dict<int32_t, const SpecialQuestStoryData*> stories;
    Dict<int32_t, int32_t> racesByPack;
};

// The tables are filled by assignment, so for a repeated key the last record in list order wins. A
// pack type named in the rows of two matrices leads to the later matrix.
const SpecialQuestIndex& SpecialQuestBalanceData::Index() const {
    return index.Get([this] {
        SpecialQuestIndex made;
        for (const Ptr<SpecialQuestPackData>& pack : questPacks) made.packs[pack->questPackType] = pack.get();
        for (const Ptr<SpecialQuestMatrixData>& matrix : questMatrices) {
            made.matrices[matrix->matrixId] = matrix.get();
            for (const Ptr<SpecialQuestMatrixRowData>& row : matrix->matrixRows)
                for (const int32_t type : row->questPackTypes) made.matricesByPack[type] = matrix.get();
        }
        for (const Ptr<SpecialQuestStoryData>& story : stories) {
            made.stories[story->race] = story.get();
            // Entries of story->packs may be null and are skipped.
            for (const Ptr<SpecialQuestStoryPackData>& pack : story->packs)
                if (pack) made.racesByPack[pack->packType] = story->race;
        }
        return made;
    });
}

const SpecialQuestPackData* SpecialQuestBalanceData::FindSpecialQuestPackData(int32_t type) const { return Index().packs.ValueOf(type); }
const SpecialQuestMatrixData* SpecialQuestBalanceData::FindSpecialQuestMatrixData(int32_t id) const { return Index().matrices.ValueOf(id); }
const SpecialQuestMatrixData* SpecialQuestBalanceData::FindSpecialQuestMatrixDataByType(int32_t questPackType) const {
    return Index().matricesByPack.ValueOf(questPackType);
}
const SpecialQuestStoryData* SpecialQuestBalanceData::GetStoryData(int32_t race) const { return Index().stories.ValueOf(race); }
int32_t SpecialQuestBalanceData::GetStoryRaceType(int32_t packType) const { return Index().racesByPack.ValueOf(packType); }

}  // namespace game
