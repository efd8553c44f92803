"""Cats, pests and the helpers that merge on their own."""
import pathlib

from tables import read_sections, table

RARITY = ('Common', 'Uncommon', 'Rare', 'Epic', 'Legendary')
POWER = (3, 11, 36, 115, 360)
SELL = (10, 40, 130, 420, 1400)
UNLOCK = ('coins:20', 'gems:2', 'gems:4', 'gems:8', 'gems:15')

CAT_COLUMNS = ('name label description picture cat_type tags collection_type level rarity merge merge_bonus power '
               'move_speed carry_speed harvest_multiplier max_stamina merge_stamina_boost sleep_multiplier sellable '
               'sell_cost interaction_range rest_duration attack_initiation_range attack_distance damage sell_confirm '
               'unlock_reward merge_effect_colour').split()

POWER_STEPS = (0, 10, 25, 45, 80, 130, 200, 300, 450, 700, 1000, 1500, 2300, 3500, 5500, 8500, 13000, 20000, 32000, 50000)

# name, English, description, level, rarity, defeat reward, health, seconds per hit, seconds to spoil a cell,
# chance to go for things, damage, cells it looks around, speeds, tag
PESTS = (
    ('slime_green', 'Green slime', 'Hops about and leaves grey puddles.', 1, 'Common', 'beat_slime_green', 45, 3, '9-14', 35, 1, 3, 6, 10, 'slime'),
    ('slime_blue', 'Blue slime', 'Fast, wet, and fond of barrels.', 2, 'Uncommon', 'beat_slime_blue', 45, 3, '8-12', 50, 2, 4, 8, 13, 'slime'),
    ('slime_queen', 'Slime queen', 'Large, slow and in a bad mood.', 3, 'Epic', 'beat_slime_queen', 160, 2, '6-9', 60, 4, 5, 5, 8, 'slime'),
    ('mouse', 'Cheeky mouse', 'Nibbles at everything small.', 1, 'Common', 'beat_mouse', 12, 2, '12-18', 80, 1, 4, 12, 18, 'mouse'),
    ('raven', 'Grumpy raven', 'Thinks that the harbour belongs to him.', 2, 'Rare', 'beat_raven', 36, 3, '7-11', 45, 2, 6, 11, 16, 'raven'),
)

PEST_LOOKS = (('slime_green', 'enemy_slime_green', 0.8, ''), ('slime_blue', 'enemy_slime_blue', 0.95, ''),
              ('slime_queen', 'enemy_slime_queen', 1.6, ''), ('mouse', 'enemy_mouse', 0.8, ''), ('raven', 'enemy_raven', 1, ''))

# type, English names of its three looks, cat power that unlocks it, price before that, effect colours,
# what it learns to merge at levels 1, 3, 5 and 7
HELPERS = (
    ('bunny', ('Hopper', 'Garden Hopper', 'Royal Hopper'), 60, 'gems:60', '#FFC0CB', '#FFF0A0', '#FF9EC4',
     ('flower', 'fruit', 'bread', 'tea')),
    ('hedgehog', ('Tinker', 'Handy Tinker', 'Master Tinker'), 200, 'gems:120', '#D8A46B', '#FFE2B0', '#C98A4B',
     ('wood', 'stone', 'yarn', 'toy')),
    ('squirrel', ('Whirr', 'Swift Whirr', 'Golden Whirr'), 600, 'gems:200', '#FF9A4D', '#FFD27A', '#FF7A2E',
     ('fish', 'sweet', 'music', 'bird')),
)
HELPER_EXPERIENCE = (15, 45, 110, 250, 550, 1200, 2500, 5000, 10000)
HELPER_RARITY = ('Common', 'Common', 'Uncommon', 'Uncommon', 'Rare', 'Rare', 'Epic', 'Epic', 'Legendary')


def read_families():
    return read_sections(pathlib.Path(__file__).with_name('cats.ini'))


def write_cats(families):
    table('cat_types', ('name', 'tactics', 'collect_first', 'collect_without_priority'),
          [(f['type'], f['tactics'], f['first'], True) for f in families])
    rows = []
    for f in families:
        for index in range(5):
            level = index + 1
            speed = float(f['speed']) * (1 + 0.12 * index)
            name = f'{f[""]}_{level}'
            merges = '\nmergeable' if level < 5 else ''
            rows.append((
                name, f'cat_{name}', f'type_{f[""]}_desc', f['coat'], f['type'], f'cat\n{f[""]}\ncat_level_{level}{merges}', f[''], level,
                RARITY[index], f'cat_{f[""]}_{level + 1}' if level < 5 else '', f'merge_cat_{level}', POWER[index],
                round(speed, 2), round(speed * 0.8, 2), round(float(f['harvest']) * (1 + 0.2 * index), 2),
                int(f['stamina']) + 3 * index, 2, round(1 - 0.08 * index, 2), True, f'coins:{SELL[index]}', 14, 2,
                6, '0.5-1.5', int(f['damage']) * (index + 1), True, UNLOCK[index], f['colour']))
    table('cats', CAT_COLUMNS, rows)
    table('cat_power', ('cat_power', 'level'), [(power, level) for level, power in enumerate(POWER_STEPS, 1)])


def write_pests():
    table('enemies', ('name', 'description', 'level', 'rarity', 'tags', 'defeat_reward', 'health', 'attack_speed',
                      'idle_time', 'attack_object_range', 'break_object_chance', 'break_object_level', 'damage',
                      'kill_tile_time', 'interaction_range', 'move_speed', 'move_speed_fast'),
          [(name, f'enemy_{name}_desc', level, rarity, f'pest\n{tag}', reward, health, hit, spoil, f'1-{look}', things, level,
            damage, spoil, look, slow, fast)
           for name, _, _, level, rarity, reward, health, hit, spoil, things, damage, look, slow, fast, tag in PESTS])


def write_helpers():
    table('automerger_types', ('type', 'template', 'unlock_cat_power', 'unlock_cost', 'levelling_model',
                               'effect_colour_1', 'effect_colour_2', 'highlight_colour'),
          [(name, name, power, cost, name, first, second, light)
           for name, _, power, cost, first, second, light, _ in HELPERS])
    levels, views = [], []
    for name, looks, _, _, _, _, _, merges in HELPERS:
        for index in range(9):
            level, look = index + 1, index // 3 + 1
            learns = merges[index // 2] if index in (0, 2, 4, 6) else ''
            levels.append((name, level, HELPER_RARITY[index], learns, HELPER_EXPERIENCE[index], f'{name}_{look}',
                           '' if index == 0 else f'helper_level_{min(level, 9)}', round(1.6 + 0.15 * index, 2),
                           round(1 + 0.15 * index, 2)))
        for look in (1, 2, 3):
            views.append((f'{name}_{look}', f'automerger_{name}_{look}', f'type_{name}_desc', name, name, name, 50, 50,
                          3 * look - 2, ('Common', 'Rare', 'Epic')[look - 1], ('gems:2', 'gems:5', 'gems:10')[look - 1]))
    table('automerger_levels', ('levelling_model', 'level', 'rarity', 'learns_to_merge', 'next_level_experience',
                                'look', 'level_up_rewards', 'move_speed', 'merge_speed'), levels)
    table('automerger_views', ('look', 'label', 'description', 'tags', 'type', 'collection_type', 'tap_radius',
                               'tap_height', 'level', 'rarity', 'unlock_reward'), views)
