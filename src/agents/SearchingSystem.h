// Finds who stands near a place on the board. Places are kept by squares, so that a search looks at its
// neighbourhood alone.
//
// Distances are the tables' units, a hundred to a cell.
#pragma once

#include "engine/base/Math.h"
#include "engine/time/Task.h"

#include <array>
#include <cstdint>
#include <memory>
#include <set>
#include <unordered_map>
#include <vector>

namespace Purrfold {

class SearchingSystem {
public:
    static constexpr float QUADRANT_CELL_SIZE = 100; // also the farthest that a search by squares sees surely
    static constexpr int COLUMN_COUNT = 1000;

    using Id = std::int64_t;
    struct ObjectData {
        Id ID = 0;
        Vec2 position;
    };

    static int GetQuadrantIndex(Vec2 position);
    static std::array<int, 8> GetNeighboringQuadrantIndices(int index);

    explicit SearchingSystem(const std::vector<ObjectData>& objects);

    // Nearer than the radius, without the searching one itself, square by square.
    std::vector<Id> FindClosestObjects(const ObjectData& from, float radius,
                                       const std::set<Id>& ignored = {}) const;
    // The nearest of them; 0 for nobody. The slow one sees the whole board.
    Id FindClosestObject(const ObjectData& from, float radius) const;
    Id FindClosestObjectSlow(const ObjectData& from, float radius) const;

    // The same, worked out beside the game: the answer comes some frames later, of the board as it is now.
    Task<std::vector<Id>> FindClosestObjectsAsync(ObjectData from, float radius,
                                                  std::set<Id> ignored = {}) const;
    Task<Id> FindClosestObjectAsync(ObjectData from, float radius) const;
    Task<Id> FindClosestObjectSlowAsync(ObjectData from, float radius) const;

private:
    static bool IsNear(const ObjectData& object, const ObjectData& from, float radius);
    static Id Nearest(const std::vector<ObjectData>& candidates, Vec2 from);
    std::vector<ObjectData> Collect(const ObjectData& from, float radius) const;

    using Quadrants = std::unordered_map<int, std::vector<ObjectData>>;
    std::shared_ptr<const Quadrants> _quadrants; // never changes: other threads may read it
};

} // namespace Purrfold
