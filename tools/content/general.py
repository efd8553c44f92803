"""The small tables: types, constants, level rewards, what a new player owns."""
import json

from boards import TERRAIN
from items import POWER
from tables import DATA, save, raw_table, table


MISC_TYPES = (('healing', 'item/sun_3', True), ('money', 'item/coin_4', False), ('chests', 'item/chest_4', True), ('houses', 'item/house_3', True),
              ('sources', 'item/tree', False), ('wonders', 'item/wonder_castle', True), ('aviaries', 'item/lighthouse_3', False), ('decor', 'item/petal_2', False))
HELPER_TYPES = tuple((name, f'enemy/automerger_portrait_{name}.svg#{name}') for name in ('bunny', 'hedgehog', 'squirrel'))
SHOP_TYPES = (('timed_shop', 'icon/timer', ''), ('gift_shop', 'item/party_3', ''), ('regular_shop', 'item/market_2', ''),
              ('buildings_shop', 'item/site_house', 'user.cat_power>9'), ('automerger_shop', 'item/carrot_1', 'user.cat_power>9'))


def write_types(chains, families):
    rows = []
    combos = 'combo_1\ncombo_2\ncombo_3'
    for name in chains:
        rows.append((name, f'type_{name}', f'type_{name}_desc', f'type_{name}', True, combos))
    for family in families:
        rows.append((family[''], f'type_{family[""]}', f'type_{family[""]}_desc', family[''], True, ''))
    for name, _ in HELPER_TYPES:
        rows.append((name, f'type_{name}', f'type_{name}_desc', f'type_{name}', True, ''))
    for name, _, shown in MISC_TYPES:
        rows.append((name, f'type_{name}', f'type_{name}_desc', f'type_{name}', shown, combos if name == 'healing' else ''))
    # The reports know gems by this name; to the player they are valuables like others.
    rows.append(('Cat_Gems', 'type_money', 'type_money_desc', 'type_money', False, ''))
    table('collection_types', ('name', 'label', 'description', 'picture', 'in_collection', 'combo_rewards'), rows)
    table('shop_item_types', ('name', 'label', 'description', 'picture', 'condition'),
          [(name, name, f'{name}_desc', name, condition) for name, _, condition in SHOP_TYPES])


def write_land(boards):
    # The lower ones are all there: a board saved before its table was tuned keeps its look and points.
    counts = sorted(set(range(1, 101)) | {count for board in boards for count in board.dead_counts()})
    table('died_lands', ('grade', 'dead_level', 'saturation', 'terrain_brightness', 'item_brightness', 'colour', 'health',
                         'points'),
          [('s', 0, 0, 0.45, 0.5, '#B49AE6', 0, 100)] +
          [(f'd{n}', min(9, 1 + n // 10), 0.15, round(max(0.5, 0.82 - 0.03 * grade(n)), 2),
            round(max(0.55, 0.85 - 0.03 * grade(n)), 2), colour(grade(n)), n, 2 + n // 2) for n in counts])
    save(DATA / 'terrains.json',
         json.dumps({'data': [{'textID': name, 'prefab': name} for name in TERRAIN.values()]}, indent=2) + '\n')


def grade(count):
    """0 for land that one merge wakes, up to 10 for the hardest."""
    return min(10, len(bin(count)) - 3)


def colour(hardness):
    """The harder land is, the more it turns to dusk."""
    return f'#{250 - 2 * hardness:02X}{247 - 3 * hardness:02X}FF'


def write_constants(boards):
    camp = next(board for board in boards if board.name == 'Camp')
    awake = sum(1 for _, flags, _ in camp.cells.values() if flags.startswith('a') and 'c' not in flags)
    table('constants', ('key', 'value'), (
        ('power_speed', 96), ('power_max', 20), ('max_quests', 3), ('max_active_cats', 12),
        ('play_enable_quest', 'level_1_main'), ('finish_level_seed', 'petal_1\npetal_1\npetal_2'),
        ('merge_points_buy_count', 15), ('merge_points_buy_cost', 'gems:10'),
        ('merge_auto_reward_count', 0), ('merge_auto_reward_chooser', 'auto_spark_chooser'),
        ('default_language', 'en'), ('collect_priority_min', 30), ('collect_priority_double_speed', 10),
        ('price_power_per_unit', 'gems:2'), ('cat_power_visible_percent', 40),
        ('camp_start_cells_count', awake), ('camp_total_cells_count', len(camp.cells)),
        ('default_cat_type_from_portals', 'gatherer'), ('hours_before_end_event', 24),
        ('premium_shop_bonuses_refresh_time_in_seconds', 14400), ('bank_video_placement_name', 'video_chest'),
        ('max_external_spawn_time_intervals', 5), ('max_subscription_duration_days', 90),
        ('stack_amount_description_key', 'stack_amount_description'),
        ('daily_quests_main_type_count', 4), ('daily_quests_bonus_type_count', 1),
        ('daily_quests_calendar_rewards_unlock_cat_power', 40),
    ))
    table('player', ('money', 'max_money', 'cat_power', 'power', 'star_count', 'play_enabled', 'camp_enabled',
                     'nursery_enabled', 'sound_enabled'),
          (('coins:50\ngems:20\ncarrots:10', 'coins:3000\ngems:1000000\nstars:1000000\nstones:1000000\ncarrots:60', 5, 20, 0, True, False,
            False, True),))
    table('camp_old_to_new', None,
          [[f'{y + 1}x{x + 1}' for x in range(camp.width)] for y in range(camp.height)])


def write_conditions():
    """Also the player groups that offers are made for; the first that holds wins."""
    table('conditions', ('name', 'condition'), (
        ('in_camp', 'prep.is_camp'), ('in_level', 'prep.is_level'), ('in_event', 'prep.is_event'),
        ('season_pass', 'prep.is_season_subscribed'),
        ('landowner', 'user.island_bought=isle_orchard||user.island_bought=isle_lagoon'), ('camp_open', 'user.camp_enabled=true'),
        ('newcomer', 'user.cat_power<45'), ('settled', 'user.cat_power>44&&user.cat_power<450'),
        ('veteran', 'user.cat_power>449'), ('never_paid', 'user.total_usd_spent<1'),
        ('small_payer', 'user.total_usd_spent>0&&user.total_usd_spent<20'), ('big_payer', 'user.total_usd_spent>19'),
        ('has_power_45', 'user.cat_power>44'), ('has_power_200', 'user.cat_power>199'),
    ))


def write_aviaries():
    table('aviaries', ('name', 'label', 'description'),
          [(name, f'aviary_{name}', f'aviary_{name}_desc') for name in ('lighthouse', 'market')])
    table('aviary_states', ('name', 'aviary', 'item', 'picture', 'stars', 'cost'), (
        ('lighthouse_1', 'lighthouse', 'lighthouse_1', 'lighthouse_1', 0, ''),
        ('lighthouse_2', 'lighthouse', 'lighthouse_2', 'lighthouse_2', 12, 'coins:500'),
        ('lighthouse_3', 'lighthouse', 'lighthouse_3', 'lighthouse_3', 30, 'coins:2500\nstones:20'),
        ('lighthouse_4', 'lighthouse', 'lighthouse_4', 'lighthouse_4', 34, 'coins:2000\ngems:50'),
        ('lighthouse_5', 'lighthouse', 'lighthouse_5', 'lighthouse_5', 38, 'coins:2800\ngems:120'),
        ('market_1', 'market', 'market_1', 'market_1', 0, ''),
        ('market_2', 'market', 'market_2', 'market_2', 18, 'coins:800'),
        ('market_3', 'market', 'market_3', 'market_3', 36, 'coins:2800\nstones:30'),
        ('market_4', 'market', 'market_4', 'market_4', 38, 'coins:2000\ngems:80'),
        ('market_5', 'market', 'market_5', 'market_5', 40, 'coins:2800\ngems:160'),
    ))


def write_level_items(items):
    """What a level's result can offer for gems; items of level 3 and up."""
    price = (0, 0, 2, 5, 12, 28, 65, 140, 300)
    rows = []
    for item in items:
        level = int(item.get('level') or 0)
        if 'chain' in str(item.get('tags', '')).split('\n') and level >= 3 and 'festival_points' not in item['merge_bonus']:
            rows.append((item['name'], f'gems:{price[level - 1]}', POWER[level - 1] * 2,
                         'chest_2' if level < 5 else 'chest_3', 'chest_3' if level < 5 else 'chest_4'))
    for name, cost, power in (('sun_3', 3, 10), ('sun_4', 9, 80), ('chest_2', 3, 5), ('chest_3', 9, 40),
                              ('chest_4', 25, 300), ('house_2', 10, 60),
                              ('wonder_moon', 150, 500), ('wonder_ice', 150, 500), ('wonder_carousel', 150, 500)):
        rows.append((name, f'gems:{cost}', power, 'chest_3', 'chest_4'))
    raw_table('level_items', ('name', 'cost', 'cat_power', 'chest', 'vault'), rows)


# chains that a level's result is drawn from, its chest and the item it may offer.
# Chests wait in three slots that are opened at home, where level 7 leads: before it there are none.
LEVEL_LOOT = {
    'level_1': ('yarn flower', '', 'yarn_3'), 'level_2': ('flower yarn', '', 'flower_3'),
    'level_3': ('flower fruit', '', 'flower_4'), 'level_4': ('fruit yarn', '', 'fruit_3'),
    'level_5': ('wood flower', '', 'wood_3'), 'level_6': ('bread fruit', '', 'bread_4'),
    'level_7': ('wood stone', 'chest_3', 'stone_3'), 'level_8': ('fish fruit', 'chest_2', 'fish_4'),
    'level_9': ('stone wood', 'chest_3', 'stone_4'), 'level_10': ('fruit flower', 'chest_3', 'fruit_5'),
    'level_11': ('music yarn', 'chest_3', 'music_4'), 'level_12': ('fish stone', 'chest_3', 'fish_5'),
    'level_13': ('sweet bread', 'chest_3', 'sweet_5'), 'level_14': ('bird tea', 'chest_4', 'bird_5'),
    'level_15': ('toy sweet', 'chest_4', 'toy_5'),
}


def write_level_rewards():
    rows = []
    for number, (level, (chains, chest, item)) in enumerate(LEVEL_LOOT.items(), 1):
        first, second = chains.split()
        step = 1 + number // 4
        rows.append((
            level, f'money:coins:{20 + 15 * number}', chest, chest,
            item, 25, 60, 20, 10, f'item:sun_{min(4, 1 + step)}', f'item:{first}_{step}:2\nitem:{second}_{step}:2',
            f'item:{first}_{min(step + 2, 7)}', f'item:{second}_{min(step + 3, 7)}' if number > 4 else '',
            f'item:chest_{min(4, 1 + step)}' if number > 7 else '', 'cycle_1\ncycle_2\ncycle_3' if number > 3 else '',
            '40\n70\n90', 35, '1-3' if number > 2 else '1'))
    raw_table('level_rewards', ('level', 'free', 'timed_chest', 'timed_chest_preview', 'item', 'chance_free', 'chance_offered',
                                'chance_chest', 'chance_vault', 'gift', 'each_time', 'premium', 'elite', 'super_elite',
                                'cycle_rewards', 'cat_misses', 'found_item_chance', 'found_items'), rows)
    raw_table('level_cycle_rewards', ('name', 'wins', 'more_wins_each_cycle', 'stuff'), (
        ('cycle_1', 2, 0, 'item:chest_2\nmoney:gems:1'), ('cycle_2', 3, 0, 'item:chest_2\nmoney:gems:2'),
        ('cycle_3', 3, 1, 'item:chest_3\nmoney:gems:3')))
    speed = []
    for level, cats in (('speed_1', ('siamese_1', 'siamese_2', 'siamese_3')),
                        ('speed_2', ('bengal_2', 'bengal_3', 'bengal_4'))):
        for step, cat in enumerate(cats):
            speed.append((f'{level}:{step + 1}', 240 - 30 * step, f'cat:{cat}\nmoney:gems:{2 + 2 * step}',
                          f'gems:{15 * 2 ** step}', 60, f'gems:{5 + 5 * step}', step == 0))
    raw_table('speed_levels', ('level', 'seconds', 'stuff', 'double_cost', 'overtime_seconds', 'overtime_cost',
                               'free_overtime'), speed)
