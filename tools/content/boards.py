"""Boards: each file in boards/ holds a level's maps, settings and quests.

Three maps lie on top of each other, row by row:
  [land]    . grass   ' meadow   , sand   : stone   * snow   ; dusk   " plum   (blank: water)
  [state]   . awake    1-9 asleep, needs digit x `strength` of healing    letters: see [legend]
  [things]  . nothing  letters: see [legend]
A legend line of [state] is the game's own flags: d12 asleep, c25 cloud, g101 gold cloud, l1 locked cloud.
A legend line of [things] names an item; "key_2 opens 1" makes the cell a lock that key_2 opens.
"""
import csv
import io
import pathlib
import re

from tables import DATA, read_rows, read_sections, save, table

HERE = pathlib.Path(__file__).parent
TERRAIN = {'.': 'grass', "'": 'meadow', ',': 'sand', ':': 'stone', '*': 'snow', ';': 'dusk', '"': 'plum'}
DAY = 86400
CELL = 100  # side of a cell in world units; a board's middle is the origin

# Columns of an aim after the common ones: what the words after its code mean.
NAMED = set('buy cat_drag_on collect die_collect die_dead_merge die_timeout item kill_enemies merge merge5 tap'.split())
TAGGED = set('buy_tag cat_drag_on_tag collect_tag die_collect_tag die_dead_merge_tag die_timeout_tag item_tag '
             'kill_enemies_tag merge5_tag merge_tag tap_tag have have_tag have_type level event_points money_cap '
             'unlock_key_clouds reveal'.split())
COUNTED = set('cat_power cat_sleep heal heal_field heal_field_by_merge points dq_complete'.split())
ALONE = {'heal_all', 'no_room'}
# What is to be done, where an aim names no thing.
ACTS = {'heal_all': 'act_wake_land', 'heal_field': 'act_wake_land', 'heal_field_by_merge': 'act_wake_land',
        'reveal': 'act_part_cloud'}


# Texts such as "Tap: Oven", by key, and what each is made of.
NAMED_AIMS = {}
CAT_FAMILIES = ('tabby', 'calico', 'siamese', 'bengal', 'persian')


def label_of(name, code=''):
    if name.startswith(('cat_', 'enemy_')):
        return name
    kind = 'enemy' if code == 'kill_enemies' else 'cat' if name.startswith(CAT_FAMILIES) else 'item'
    return f'{kind}_{name}'


def as_table_flag(text):
    return 'true' if text == 'yes' else ''


class Board:
    def __init__(self, path):
        self.name, self.place = path.stem, f'boards/{path.name}'
        sections = read_sections(path)
        self.parts = {s['']: s for s in sections}
        self.level = self.parts['level']
        self.quests = [s for s in sections if s[''].startswith('quest ')]
        land, state, things = (self.parts[part]['map'] for part in ('land', 'state', 'things'))
        self.width, self.height = max(map(len, land)), len(land)
        if not len(land) == len(state) == len(things):
            self.fail(f'the maps have {len(land)}, {len(state)} and {len(things)} rows')
        legend = self.parts.get('legend', {})
        for mark in '.0123456789':
            if f'state {mark}' in legend:
                self.fail(f'"{mark}" has its own meaning in [state]: the legend needs another letter')
        strength = int(self.level.get('strength', 1))
        self.cells = {}
        for y in range(self.height):
            for x, letter in enumerate(land[y]):
                if letter == ' ':
                    continue
                if letter not in TERRAIN:
                    self.fail(f'land ({x}, {y}) is "{letter}"')
                mark = state[y][x:x + 1].strip() or '.'
                if mark == '.':
                    flags = 'a'
                elif mark.isdigit():
                    flags = f'd{int(mark) * strength}'
                else:
                    flags = legend.get(f'state {mark}') or self.fail(f'state ({x}, {y}) "{mark}" is not in the legend')
                thing = things[y][x:x + 1].strip() or '.'
                item = '' if thing == '.' else legend.get(thing) or self.fail(
                    f'thing ({x}, {y}) "{thing}" is not in the legend')
                if ' opens ' in item:
                    item, _, group = item.partition(' opens ')
                    flags += f'k{group}'
                if flags.startswith('s') and not item:
                    self.fail(f'nothing can wake the thorny land at ({x}, {y}): it holds no thing to merge')
                self.cells[x, y] = (TERRAIN[letter], flags, item)
            for x, letter in enumerate(things[y]):
                if letter not in ' .' and (x, y) not in self.cells:
                    self.fail(f'thing ({x}, {y}) "{letter}" lies in the water')

    def fail(self, message):
        raise SystemExit(f'{self.place}: {message}')

    def world(self, x, y):
        return (float(x) + 0.5 - self.width / 2) * CELL, (self.height / 2 - float(y) - 0.5) * CELL, 0

    def spawns(self, kind):
        rows = []
        for line in filter(None, self.level.get(kind, '').split('\n')):
            name, x, y = line.split()
            if (int(x), int(y)) not in self.cells:
                self.fail(f'{name} at {x} {y} would fall into the water')
            rows.append((name, *self.world(x, y)))
        return rows

    def dead_counts(self):
        return {int(match[1]) for _, flags, _ in self.cells.values() if (match := re.search(r'd(\d+)', flags))}

    def quest_name(self, quest):
        return f'{self.name.lower()}_{quest[""].split()[1]}'

    def rewards(self):
        """Each quest that lists `gives` has a reward of its own."""
        for quest in self.quests:
            if 'gives' in quest:
                name = self.quest_name(quest)
                is_main = quest.get('main') == 'yes'
                gives = self.first_win(name, quest['gives']) if is_main and self.name.startswith('level_') else quest['gives']
                yield f'{name}_reward', quest.get('how', 'camp' if is_main else 'bubble'), gives

    def first_win(self, quest, gives):
        """The great reward comes once; whoever plays the island again gets a few coins.

        The quest pays, and counts itself, before the win is counted: he may start over in between."""
        fields = {'item': 3, 'money': 2, 'cat': 2}  # before chance, weight and condition
        lines = []
        for line in gives.split('\n'):
            kind, *rest = line.split(':')
            rest += ['1', '0'][len(rest) - 1:fields[kind] - 1]
            lines.append(':'.join([kind, *rest, '100', '0', f'level.count<1&&{quest}<1']))
        again = 10 + 2 * int(self.name.partition('_')[2])
        return '\n'.join([*lines, f'money:coins:{again}:100:0:level.count>0||{quest}>0'])

    def write(self):
        folder = f'Levels/{self.name}'
        grid = []
        for y in range(self.height):
            row = [y + 1]
            for x in range(self.width):
                cell = self.cells.get((x, y))
                row.append('-'.join(part for part in cell if part) if cell else '-')
            grid.append(row)
        table(f'{folder}/grid', ['', *range(1, self.width + 1)], grid)
        table(f'{folder}/cats', ('name', 'x', 'y', 'z'), self.spawns('cats'))
        table(f'{folder}/enemies', ('name', 'x', 'y', 'z'), self.spawns('enemies'))
        if 'arrivals' in self.level:
            table(f'{folder}/autoadds', None, [line.split() for line in self.level['arrivals'].split('\n')])
        self.write_settings(folder)
        self.write_shop(folder)
        self.write_quests(folder)

    def write_settings(self, folder):
        level = self.level
        rows = [('center', *self.center())]
        for key in ('power star_count camp_countdown nursery_countdown auto_fly draggable finish_seed max_quests merge_points '
                    'merge_points_buy_count merge_points_buy_cost merge_auto_reward_count merge_auto_reward_chooser finish_reward_chooser '
                    'cat_bonus_stamina low_performance_search shop_condition event_shop_condition show_main_quest '
                    'start_hint finish_hint').split():
            if key in level:
                rows.append((key, {'yes': 'true', 'no': 'false'}.get(level[key], level[key]), '-'))
        table(f'{folder}/level', ('key', 'value', 'value_2'), rows)

    def center(self):
        """The camera starts over the land that is awake."""
        awake = [place for place, (_, flags, _) in self.cells.items() if flags == 'a']
        if 'center' in self.level:
            x, y = map(int, self.level['center'].split())
        else:
            x, y = (sum(place[axis] for place in awake) / len(awake) for axis in (0, 1))
        return min(awake, key=lambda place: (place[0] - x) ** 2 + (place[1] - y) ** 2)

    def write_shop(self, folder):
        """What has a stock comes again, after a day if the line names no other time; presents come once."""
        limited = {row['name'] for row in read_rows(DATA / 'shop_items.csv') if row['left'] != '-'}
        slots = []
        for line in filter(None, self.level.get('shop', '').split('\n')):
            tab, name, goods, *rest = line.split()
            needs = next((r[5:] for r in rest if r.startswith('after')), '')
            seconds = next((r[:-1] for r in rest if r.endswith('s') and r[:-1].isdigit()), '')
            if not seconds and not needs and limited & set(goods.split('|')):
                seconds = 7 * DAY if 'week' in rest else DAY
            slots.append((f'{self.name.lower()}_{name}', '\n'.join(f'{g}:100:1' for g in goods.split('|')), seconds,
                          f'{self.name.lower()}_{needs[1:]}' if needs else '', f'{tab}_shop'))
        table(f'{folder}/shop', ('slot', 'goods', 'life_time', 'required_slots', 'type'), slots)
        sales = read_rows(HERE / 'event_shop.csv') if self.name.startswith('event_') else []
        table(f'{folder}/event_shop', ('item', 'background', 'currency_value', 'shown', 'cost', 'free_interval', 'tape',
                                       'sticker', 'points'),
              [[cell.replace('CHAIN', self.level['chain']) for cell in row.values()] for row in sales])

    def write_quests(self, folder):
        if not self.quests:
            return
        quests, aims, marks = [], [], []
        for quest in self.quests:
            name = self.quest_name(quest)
            own = []
            for number, line in enumerate(quest['aims'].split('\n'), 1):
                aim = f'{name}_aim_{number}'
                own.append(aim)
                aims.append(self.aim(aim, line, marks))
            picture = aims[-len(own)][3]
            rewards = [f'{name}_reward'] if 'gives' in quest else []
            rewards += filter(None, quest.get('rewards', '').split('\n'))
            quests.append((name, quest.get('group'), f'quest_{name}', f'quest_{name}_desc', picture, 'auto',
                           '\n'.join(own), '\n'.join(rewards), '', 'true', as_table_flag(quest.get('auto', 'no')),
                           as_table_flag(quest.get('main', 'no')), as_table_flag(quest.get('hidden', 'no')),
                           quest.get('when'), quest.get('stars'), quest.get('skip', self.skip_price(quest))))
        table(f'{folder}/quests', None, quests)
        table(f'{folder}/quest_aims', None, aims)
        table(f'{folder}/quest_marks', None, marks)

    def way_of_key(self, group):
        x, y, key = next((x, y, item) for (x, y), (_, flags, item) in self.cells.items() if flags.endswith(f'k{group}'))
        return f'{key}@{x},{y}'

    def skip_price(self, quest):
        """Nothing on the first islands, where people learn, nor against the clock."""
        kind, _, number = self.name.rpartition('_')
        if kind == 'speed' or (kind == 'level' and int(number) < 4):
            return ''
        if kind != 'level':
            return 'gems:15'
        return f'gems:{10 + 5 * int(number) if quest.get("main") == "yes" else 8 + int(number)}'

    def aim(self, name, line, marks):
        """`CODE [NAME] [COUNT] [picture=SPRITE] [of=TEXT] [tap=TARGET | double_tap=TARGET | swipe=TARGET[@X,Y]]`

        TEXT is the key of the words for what a tag stands for. TARGET is what the moving hand shows: an item,
        "clouds" or "land". A swipe without a cell leads to the next merge on the way to more of the target."""
        code, *words = line.split()
        options = dict(word.split('=', 1) for word in words if '=' in word)
        words = [word for word in words if '=' not in word]
        if code == 'unlock_key_clouds' and not {'tap', 'swipe'} & options.keys():
            options['swipe'] = self.way_of_key(words[0])
        mark = ''
        for how in ('tap', 'swipe', 'double_tap'):
            if how in options:
                mark = f'{name}_mark'
                target, _, cell = options[how].partition('@')
                x, y = cell.split(',') if cell else (0, 0)
                marks.append((mark, target, how, len(marks) + 1, x, y))
        if code in NAMED:
            rest = [words[0], 'true' if '+' in words else 'false', words[1] if len(words) > 1 else 1]
        elif code in TAGGED:
            rest = [words[0], words[1] if len(words) > 1 else 1]
        elif code in COUNTED:
            rest = [words[0] if words else 1]
        elif code in ALONE:
            rest = []
        else:
            self.fail(f'"{code}" is no aim')
        named = words[0] if code in NAMED or code == 'have' else ''
        picture = options.get('picture') or named.removeprefix('cat_').removeprefix('enemy_')
        if picture.rsplit('_', 1)[0] in CAT_FAMILIES:
            picture = picture.rsplit('_', 1)[0]
        text = f'aim_{code}'
        if named or 'of' in options:
            text = f'aim_{code}_{words[0]}'
            NAMED_AIMS[text] = f'aim_{code} {options.get("of") or label_of(named, code)}'
        return [name, code, text, picture or ACTS.get(code, 'sun_3'), mark, '', ''] + rest


ORDER = [f'level_{n}' for n in range(1, 10)] + ['speed_1'] + [f'level_{n}' for n in range(10, 14)] + ['speed_2',
                                                                                                  'level_14', 'level_15']


def read_boards():
    return [Board(path) for path in sorted((HERE / 'boards').glob('*.txt'))]


def write_boards(boards):
    for board in boards:
        board.write()
    out = io.StringIO()
    csv.writer(out, lineterminator='\n').writerows([('key', 'same_as'), *NAMED_AIMS.items()])
    save(HERE.parent / 'texts' / 'named_aims.csv', out.getvalue())
    table('levels', ('name',), [(name,) for name in ORDER])
