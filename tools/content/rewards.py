"""Rewards: the hand-made ones of rewards.ini, those of rewards_more.csv, and the regular ones."""
import pathlib

from tables import raw_table, read_rows, read_sections, table

HERE = pathlib.Path(__file__).parent
MERGE_HEAL = (3, 9, 27, 80, 240, 700, 2100, 6300, 19000)
# At home a coin rolls out now and then: which, and the chance in percent.
MERGE_COINS = (('coin_1', 6), ('coin_1', 15), ('coin_1', 35), ('coin_2', 35), ('coin_3', 35), ('coin_3', 100), ('coin_4', 100),
               ('coin_4', 100), ('coin_5', 100))
STARS = (1, 2, 3, 5, 10, 25, 50)  # counted beside the wallet
TAP_STARS = (1, 4, 15)
SUN_HEAL = (3, 10, 33, 110, 360)
MERGE_POINTS = (5, 15, 45, 130, 400, 1200, 3600, 11000, 33000)
MONEY = {
    'coins': (10, 25, 50, 100, 200, 300, 500, 1000, 2500, 5000),
    'gems': (1, 2, 3, 5, 10, 15, 20, 30, 50, 100, 200),
    'stones': (1, 2, 3, 5, 10, 25, 50),
    'carrots': (1, 3, 5, 10, 20, 50),
}
TAP_MONEY = {'coins': (5, 20, 75, 280, 1000), 'gems': (1, 4, 14, 50, 180), 'stones': (1, 4, 15),
             'carrots': (1, 4, 15)}


def regular(items, families):
    """(name, method, lines of stuff)"""
    for item in items:
        name = item['name']
        yield f'give_{name}', 'bubble', f'item:{name}'
        yield f'give3_{name}', 'bubble', f'item:{name}:3'
        yield f'camp_{name}', 'camp', f'item:{name}'
    for chest in ('chest_2', 'chest_3', 'chest_4'):  # a level names its timed chest and that chest's reward in one cell
        yield chest, 'camp', f'item:{chest}'
    for family in families:
        for level in range(1, 6):
            cat = f'{family[""]}_{level}'
            yield f'cat_{cat}', 'instant', f'cat:{cat}'
            yield f'campcat_{cat}', 'camp', f'cat:{cat}'
    for money, amounts in MONEY.items():
        for amount in amounts:
            yield f'{money}_{amount}', 'bubble', f'money:{money}:{amount}'
        yield f'bag_{money}', 'instant', f'money:{money}:1'
    for amount in STARS:
        yield f'stars_{amount}', 'bubble', f'star:{amount}'
    for money, amounts in TAP_MONEY.items():
        for amount in amounts:
            yield f'tap_{money}_{amount}', 'instant', f'money:{money}:{amount}'
    for amount in TAP_STARS:
        yield f'tap_stars_{amount}', 'instant', f'star:{amount}'
    for amount in SUN_HEAL:
        yield f'heal_{amount}', 'instant', f'heal:{amount}'
    for level, (heal, points, (coin, chance)) in enumerate(zip(MERGE_HEAL, MERGE_POINTS, MERGE_COINS), 1):
        yield f'merge_{level}', 'instant', f'heal:{heal}\npoint:{points}\nitem:{coin}:1:0:{chance}:0:prep.is_camp'
    for level in range(1, 6):
        yield f'merge_cat_{level}', 'instant', f'heal:{5 * 3 ** level}\npoint:{20 * 3 ** level}'
    for level in range(1, 8):
        suffix = '' if level == 1 else f'_{level}'
        yield f'lure_kitten{suffix}', 'instant', f'cat:tabby_1:1:{4 + 6 * level}'
        yield f'tea_carrot{suffix}', 'instant', f'item:carrot_1:1:0:{10 + 12 * level}'
        yield f'festival_points{suffix}', 'instant', f'event_point:here:{(1, 4, 13, 42, 130, 400, 1200)[level - 1]}'
    for level in range(2, 10):
        yield f'helper_level_{level}', 'bubble', f'money:gems:{level}\nitem:carrot_{1 + level // 4}:{1 + level % 4}'


REWARD_COLUMNS = ('name', 'method', 'stuff', 'pools', 'cost', 'preset', 'move_camera', 'video', 'log')
POOL_COLUMNS = ('name', 'stuff', 'pools', 'min', 'max', 'kinds', 'default_pools', 'default_stuff')


def write_rewards(items, families, boards):
    rewards, pools = {}, {}

    def add(kind, row, place):
        if row[0] in kind:
            raise SystemExit(f'{place}: "{row[0]}" is there twice')
        kind[row[0]] = row

    for name, method, stuff in regular(items, families):
        add(rewards, (name, method, stuff) + ('',) * 6, 'rewards.py')
    for board in boards:
        for name, method, stuff in board.rewards():
            add(rewards, (name, method, stuff) + ('',) * 6, board.place)
    for s in read_sections(HERE / 'rewards.ini'):
        if s[''].startswith('pool '):
            low, _, high = s['times'].partition('-')
            add(pools, (s[''][5:], s.get('stuff'), s.get('pools'), low, high or low, s['kinds'], '', ''), s['line'])
        else:
            add(rewards, (s[''], s.get('how', 'bubble'), s.get('stuff'), s.get('pools'), s.get('cost'), s.get('preset'),
                          s.get('camera') == 'yes', s.get('video'), s.get('log') == 'yes'), s['line'])
    for row in read_rows(HERE / 'rewards_more.csv'):
        add(rewards, tuple(row[c] for c in REWARD_COLUMNS), 'rewards_more.csv')
    for row in read_rows(HERE / 'multi_stuff_more.csv'):
        add(pools, tuple(row[c] for c in POOL_COLUMNS), 'multi_stuff_more.csv')
    raw_table('rewards', REWARD_COLUMNS, rewards.values())
    raw_table('multi_stuff', POOL_COLUMNS, pools.values())
    table('reward_choosers', ('name', 'type', 'parameter'), (
        ('merge_count', 'range', '5-7:merge_five\n8-60:merge_eight\ndef:-'),
        ('auto_spark_chooser', 'list', 'auto_spark'),
        ('lucky_find', 'random', 'give_coin_3\ngive_sun_2\ngive_moonstone_1\ngive_carrot_1\ngive_coin_2'),
    ))
    table('choices', ('name', 'pools', 'choose', 'new_draw_cost'), (('choice_basic', 'choice_basic', 2, 'gems:5'),))
    table('boosters', ('id', 'booster', 'source', 'percent', 'seconds', 'expires'), (
        ('boost_cat_speed', 'CAT_SPEED', 'SEASON', 50, 0, ''),
        ('boost_power', 'PLAYER_POWER', 'SEASON', 50, 0, ''),
        ('boost_max_money', 'PLAYER_MAX_MONEY', 'SEASON', 50, 0, ''),
        ('boost_cat_speed_1h', 'CAT_SPEED', 'NONE', 100, 3600, ''),
        ('boost_power_1h', 'PLAYER_POWER', 'NONE', 100, 3600, ''),
        ('boost_max_money_1h', 'PLAYER_MAX_MONEY', 'NONE', 100, 3600, ''),
    ))
