"""Lists every text that these tables ask for, with an English draft for the translators."""
import csv
import io
import pathlib

import general
from tables import save

AIMS = {'merge': 'Merge', 'merge5': 'Merge five at once', 'merge_tag': 'Merge', 'merge5_tag': 'Merge five at once',
        'have': 'Have', 'have_tag': 'Have', 'have_type': 'Have', 'heal': 'Wake grey land', 'heal_all': 'Wake all grey land',
        'heal_field': 'Wake grey cells', 'heal_field_by_merge': 'Wake cells by merging on them', 'collect': 'Let a cat collect',
        'collect_tag': 'Let cats collect', 'tap': 'Tap', 'tap_tag': 'Tap', 'reveal': 'Open a cloud',
        'unlock_key_clouds': 'Open the locked cloud', 'kill_enemies': 'Chase away', 'kill_enemies_tag': 'Chase away slimes',
        'cat_power': 'Reach this cat power', 'item': 'Get', 'item_tag': 'Get', 'points': 'Score points', 'level': 'Win a level',
        'cat_sleep': 'Let cats sleep', 'buy': 'Buy', 'buy_tag': 'Buy', 'event_points': 'Win festival points',
        'resource_count': 'Own', 'dq_complete': 'Finish daily quests', 'quests_complete': 'Finish quests',
        'die_timeout': 'Wait for it', 'die_timeout_tag': 'Wait for it', 'cat_drag_on': 'Carry a cat there',
        'cat_drag_on_tag': 'Carry a cat there', 'die_collect': 'Use up', 'die_collect_tag': 'Use up',
        'die_dead_merge': 'Merge on grey land', 'die_dead_merge_tag': 'Merge on grey land', 'money_cap': 'Fill your purse',
        'quest_info': 'Read about a quest', 'no_room': 'Fill the whole board', 'days_without_payments': 'Play on',
        'double_tap': 'Tap twice'}
TYPES = {'healing': ('Light', 'It wakes sleeping land.'), 'money': ('Valuables', 'Coins, gems and other treasures.'),
         'chests': ('Chests', 'Good things inside.'), 'houses': ('Houses', 'For tired paws.'),
         'sources': ('Sources', 'Where things come from.'), 'wonders': ('Wonders', 'The great sights of the islands.'),
         'aviaries': ('Landmarks', 'Old places that want to shine again.'), 'decor': ('Odds and ends', 'Pretty, at least.'),
         'bunny': ('Hopper', 'A little helper that runs on carrots. It merges garden things all day.'),
         'hedgehog': ('Tinker', 'A little helper that runs on carrots. It merges wood, stone, yarn and toys.'),
         'squirrel': ('Whirr', 'A little helper that runs on carrots. It merges sweets, fish, music and birds.')}
SHOPS = {'timed_shop': ('Today', 'Fresh goods every few hours.'), 'gift_shop': ('Presents', 'For yourself or for a cat.'),
         'regular_shop': ('Market', 'Always in stock.'), 'buildings_shop': ('Buildings', 'Houses and workshops.'),
         'automerger_shop': ('Carrots', 'For your helpers.')}
AVIARIES = {'lighthouse': ('Lighthouse', 'It once showed every cat the way home.'),
            'market': ('Market square', 'It was the liveliest place on the island.')}


def write_text_keys(items, chains, kinds, families, boards, pests, helpers):
    texts = {}
    for item in items:
        texts[f'item_{item["name"]}'] = item['english']
        if item['description'].startswith('item_'):
            texts[item['description']] = item['english_text']
    for name, kind in kinds.items():
        texts[f'kind_{name}_desc'] = kind['text']
    for name, chain in chains.items():
        texts[f'type_{name}'] = name.capitalize()
        texts[f'type_{name}_desc'] = chain['text']
    for family in families:
        texts[f'type_{family[""]}'] = family['names'].split(', ')[1]
        texts[f'type_{family[""]}_desc'] = family['text']
        for level, name in enumerate(family['names'].split(', '), 1):
            texts[f'cat_{family[""]}_{level}'] = name
    for name, (label, text) in {**TYPES, }.items():
        texts[f'type_{name}'], texts[f'type_{name}_desc'] = label, text
    for name, (label, text) in SHOPS.items():
        texts[name], texts[f'{name}_desc'] = label, text
    for name, (label, text) in AVIARIES.items():
        texts[f'aviary_{name}'], texts[f'aviary_{name}_desc'] = label, text
    for pest in pests:
        texts[f'enemy_{pest[0]}'], texts[f'enemy_{pest[0]}_desc'] = pest[1], pest[2]
    for helper in helpers:
        for look, label in enumerate(helper[1], 1):
            texts[f'automerger_{helper[0]}_{look}'] = label
    for code, text in AIMS.items():
        texts[f'aim_{code}'] = text
    for board in boards:
        texts[board.name.lower()] = board.level['title']
        for key in ('start_hint', 'finish_hint'):
            for page in filter(None, board.level.get(f'{key}_text', '').split('\n')):
                name, _, text = page.partition(' ')
                title, _, body = text.partition(': ')
                texts[f'{name}_title'], texts[name] = title, body
        for quest in board.quests:
            name = board.quest_name(quest)
            texts[f'quest_{name}'], texts[f'quest_{name}_desc'] = quest['title'], quest['text']
    out = io.StringIO()
    writer = csv.writer(out, lineterminator='\n')
    writer.writerow(('key', 'english'))
    writer.writerows(texts.items())
    save(pathlib.Path(__file__).with_name('text_keys.csv'), out.getvalue())
