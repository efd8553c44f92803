/*
 * Sorts objects once into squares that share one integer key, then answers who stands near a
 * place. The quick searches go through Collect, which reads the middle square and its eight
 * neighbours; the slow one reads every square and so has no limit on the radius. Nothing changes
 * after the constructor, and a copy of the system shares the same map. The async versions rest on
 * this: they carry such a copy to the background worker, run the ordinary search there, and give
 * the answer back through the scheduler.
 */
#include "agents/SearchingSystem.h"

#include "engine/time/BackgroundWorker.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace Purrfold {

// Floor, not a plain cast, keeps the places just left of or above zero out of square 0: x = -50
// gives column -1. A place of (250, 130) gives 2 + 1 * 1000 = 1002. Columns must stay below
// COLUMN_COUNT, or a square shares its key with one in the next row.
int SearchingSystem::GetQuadrantIndex(Vec2 position) {
    return int(std::floor(position.x / QUADRANT_CELL_SIZE)) +
           int(std::floor(position.y / QUADRANT_CELL_SIZE)) * COLUMN_COUNT;
}

std::array<int, 8> SearchingSystem::GetNeighboringQuadrantIndices(int index) {
    std::array<int, 8> indices{};
    std::size_t count = 0;
    // Column by column, without the middle: 1002 gives 1, 1001, 2001, 2, 2002, 3, 1003, 2003.
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y)
            if (x != 0 || y != 0) indices[count++] = index + x + COLUMN_COUNT * y;
    return indices;
}

SearchingSystem::SearchingSystem(const std::vector<ObjectData>& objects) {
    Quadrants quadrants;
    for (const ObjectData& object : objects)
        quadrants[GetQuadrantIndex(object.position)].push_back(object);
    _quadrants = std::make_shared<const Quadrants>(std::move(quadrants));
}

bool SearchingSystem::IsNear(const ObjectData& object, const ObjectData& from, float radius) {
    // Exactly at the radius is already too far. The searcher is told by its ID, so another one on
    // the very same spot is found.
    return object.ID != from.ID && (object.position - from.position).LengthSquared() < radius * radius;
}

std::vector<SearchingSystem::ObjectData> SearchingSystem::Collect(const ObjectData& from,
                                                                  float radius) const {
    std::vector<ObjectData> found;
    // With a radius of up to one square's side nobody is missed: from x = 101 the three columns
    // cover 0 to 300. With a larger one, those two squares away are left out.
    const int middle = GetQuadrantIndex(from.position);
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y)
            if (const auto quadrant = _quadrants->find(middle + x + COLUMN_COUNT * y);
                quadrant != _quadrants->end())
                std::copy_if(quadrant->second.rbegin(), quadrant->second.rend(), std::back_inserter(found),
                             [&](const ObjectData& object) { return IsNear(object, from, radius); });
    return found;
}

std::vector<SearchingSystem::Id> SearchingSystem::FindClosestObjects(const ObjectData& from, float radius,
                                                                     const std::set<Id>& ignored) const {
    std::vector<Id> ids;
    // The ids keep the order of Collect, by square and the last added first, not by distance.
    for (const ObjectData& object : Collect(from, radius))
        if (!ignored.contains(object.ID)) ids.push_back(object.ID);
    return ids;
}

SearchingSystem::Id SearchingSystem::FindClosestObject(const ObjectData& from, float radius) const {
    return Nearest(Collect(from, radius), from.position);
}
SearchingSystem::Id SearchingSystem::FindClosestObjectSlow(const ObjectData& from, float radius) const {
    std::vector<ObjectData> found;
    // The map has no fixed order, so among equally near ones in different squares the choice may
    // differ from the quick search.
    for (const auto& [index, objects] : *_quadrants)
        std::copy_if(objects.begin(), objects.end(), std::back_inserter(found),
                     [&](const ObjectData& object) { return IsNear(object, from, radius); });
    return Nearest(found, from.position);
}

// Of several equally near ones the last.
SearchingSystem::Id SearchingSystem::Nearest(const std::vector<ObjectData>& candidates, Vec2 from) {
    // min_element gives the first of equals, so running backwards gives the last. With no
    // candidates it returns rend, which becomes 0; no real object should therefore bear the ID 0.
    const auto nearest =
        std::min_element(candidates.rbegin(), candidates.rend(), [&](const auto& a, const auto& b) {
            return (a.position - from).LengthSquared() < (b.position - from).LengthSquared();
        });
    return nearest == candidates.rend() ? 0 : nearest->ID;
}

// ---- Beside the game

namespace {
template <class Search> auto SearchAside(Search search) -> Task<decltype(search())> {
    const TaskSource<decltype(search())> answer;
    // The scheduler is looked up here, before the job is handed over, and not on the worker.
    Service<BackgroundWorker>().Do([answer, search, &scheduler = Service<Scheduler>()] {
        // The search runs on the worker, while the posted function is being built; only the
        // completing waits for the scheduler.
        scheduler.Post([answer, found = search()] { answer.Complete(found); });
    });
    co_return co_await answer;
}
} // namespace

Task<std::vector<SearchingSystem::Id>> SearchingSystem::FindClosestObjectsAsync(ObjectData from, float radius,
                                                                                std::set<Id> ignored) const {
    // The copy in `index` shares the squares, so the search can finish even when this system is
    // gone by then.
    return SearchAside([=, index = *this] { return index.FindClosestObjects(from, radius, ignored); });
}
Task<SearchingSystem::Id> SearchingSystem::FindClosestObjectAsync(ObjectData from, float radius) const {
    return SearchAside([=, index = *this] { return index.FindClosestObject(from, radius); });
}
Task<SearchingSystem::Id> SearchingSystem::FindClosestObjectSlowAsync(ObjectData from, float radius) const {
    return SearchAside([=, index = *this] { return index.FindClosestObjectSlow(from, radius); });
}

} // namespace Purrfold
