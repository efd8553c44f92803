#!/usr/bin/env python3
"""Checks what `--check-data` cannot know: that a player can finish each board.

A simple player merges, taps, lets cats collect and opens clouds until nothing is left to do.
"""
import re
import sys
from collections import Counter

from boards import ORDER, read_boards
from items import read_items
from rewards import MERGE_HEAL, SUN_HEAL

SUN = {f'sun_{level}': heal for level, heal in enumerate(SUN_HEAL, 1)}
GIVES = {'tree': 'wood_1', 'boulder': 'stone_1', 'bush': 'fruit_1', 'pond': 'fish_1', 'meadow': 'flower_1',
         'store_oven': 'bread_1', 'store_candy': 'sweet_1', 'store_fishing': 'fish_1', 'store_yarn': 'yarn_1',
         'store_party': 'party_1', 'store_lantern': 'lantern_1', 'store_snow': 'snow_1', 'bud': 'flower_3'}
CAT_POWER = dict(zip(ORDER, (5, 5, 5, 5, 5, 5, 5, 15, 20, 20, 30, 45, 60, 90, 120, 150, 250)))
VISITS = 12  # how often a patient player uses each store and source
THORNY = float('inf')  # only a merge with what lies there wakes it
AROUND = ((0, -1), (0, 1), (-1, 0), (1, 0))


class Player:
    def __init__(self, board, merges, chains):
        self.cells, self.merges, self.chains = board.cells, merges, chains
        self.cat_power = CAT_POWER.get(board.name, 100)
        self.dead, self.cloud, self.lying, self.locks = {}, {}, {}, {}
        self.held, self.seen, self.visits = Counter(), Counter(), Counter()
        self.woken, self.opened = set(), set()
        for place, (_, flags, item) in board.cells.items():
            number = {letter: int(count) for letter, count in re.findall(r'([a-z])(\d+)', flags)}
            if 'd' in number or 's' in flags:
                self.dead[place] = number.get('d', THORNY)
            for letter in set('cgl') & set(number):
                self.cloud[place] = (letter, number[letter])
            if 'k' in number:
                self.locks[place] = (item, number['k'])
            elif item:
                self.lying[place] = item
        self.take_awake()

    def take_awake(self):
        for place in [p for p in self.lying if p not in self.dead and p not in self.cloud]:
            self.get(self.lying.pop(place))

    def get(self, item, count=1):
        self.held[item] += count
        self.seen[item] += count

    def at_the_edge(self, place):
        around = [(place[0] + x, place[1] + y) for x, y in AROUND]
        return any(p in self.cells and p not in self.dead and p not in self.cloud for p in around)

    def wake(self, place):
        if self.dead.pop(place, None) is not None:
            self.woken.add(place)

    def heal(self, points):
        while points > 0:
            edge = [p for p in self.dead if p not in self.cloud and self.dead[p] < THORNY and self.at_the_edge(p)]
            if not edge:
                break
            place = min(edge, key=self.dead.get)
            spent = min(points, self.dead[place])
            self.dead[place] -= spent
            points -= spent
            if not self.dead[place]:
                self.wake(place)
        self.take_awake()

    def merge(self, item, count):
        self.get(self.merges[item], (count + (count % 3 == 2)) // 3)
        name, _, level = item.rpartition('_')
        self.heal(MERGE_HEAL[int(level) - 1] if name in self.chains else 0)

    def like_neighbours(self, start):
        item, found, left = self.lying[start], {start}, [start]
        while left:
            x, y = left.pop()
            for place in ((x + dx, y + dy) for dx, dy in AROUND):
                if place not in found and self.lying.get(place) == item and place not in self.cloud:
                    found.add(place)
                    left.append(place)
        return found

    def merge_on_grey_land(self):
        for place, item in self.lying.items():
            if place in self.cloud or item not in self.merges or not self.held[item]:
                continue
            group = self.like_neighbours(place)
            need = max(1, 3 - len(group))
            if self.held[item] >= need and any(self.at_the_edge(p) for p in group):
                self.held[item] -= need
                for p in group:
                    del self.lying[p]
                    self.wake(p)
                self.merge(item, need + len(group))
                return True
        return False

    def merge_in_the_open(self, spare):
        """Keeps some back for their like on grey land."""
        for item, count in sorted(self.held.items()):
            if item in self.merges and count >= 3 + (spare if item in self.lying.values() else 0):
                self.held[item] -= 3
                self.merge(item, 3)
                return True
        return False

    def open_cloud(self):
        for kind, power in self.cloud.values():
            if kind == 'c' and power <= self.cat_power:
                return self.remove_cloud(kind, power)
        for place, (item, group) in self.locks.items():
            if place not in self.dead and place not in self.cloud and self.held[item]:
                del self.locks[place]
                self.opened.add(group)
                return self.remove_cloud('l', group)
        return False

    def remove_cloud(self, kind, power):
        self.cloud = {p: c for p, c in self.cloud.items() if c != (kind, power)}
        self.take_awake()
        return True

    def tap_sun(self):
        for item in SUN:
            if self.held[item] and any(p not in self.cloud and need < THORNY and self.at_the_edge(p)
                                            for p, need in self.dead.items()):
                self.held[item] -= 1
                self.heal(SUN[item])
                return True
        return False

    def visit_source(self):
        for source, gift in GIVES.items():
            if self.visits[source] < VISITS * self.held[source]:
                self.visits[source] += 1
                self.get(gift)
                return True
        return False

    def play(self):
        while (self.open_cloud() or self.merge_on_grey_land() or self.merge_in_the_open(2) or self.tap_sun()
               or self.visit_source() or self.merge_in_the_open(0)):
            pass

    def complaints(self, board):
        for code, *words in (aim.split() for quest in board.quests for aim in quest['aims'].split('\n')):
            if code in ('have', 'item') and words[0] in self.merges.values() and not self.seen[words[0]]:
                yield f'cannot make {words[0]}'
            if code == 'unlock_key_clouds' and int(words[0]) not in self.opened:
                yield f'cannot open locked cloud {words[0]}'
            if code == 'heal_all' and self.dead:
                yield f'{len(self.dead)} cells stay asleep'
            if code == 'heal_field' and len(self.woken) < int(words[0]):
                yield f'{words[0]} cells are to be woken, {len(self.woken)} can be'


def main():
    items, chains, _ = read_items()
    merges = {item['name']: item['merge'] for item in items if item.get('merge')}
    faults = 0
    for board in read_boards():
        if board.name in ('Camp', 'Nursery'):  # these grow over weeks, with what the levels give
            continue
        player = Player(board, merges, chains)
        player.play()
        print(f'{board.name:15}{len(board.cells):4} cells, {len(player.woken):3} woken, {len(player.dead):3} stay asleep')
        for complaint in player.complaints(board):
            faults += 1
            print(f'    {complaint}')
    sys.exit(faults > 0)


if __name__ == '__main__':
    main()
