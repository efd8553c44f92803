"""Board items: reads items.ini, works out what the levels of a chain share."""
import pathlib

from tables import read_sections, table

COLUMNS = ('name label description picture type tags level rarity size collect collect_time collect_cooldown '
           'collect_priority force_collect merge_group merge merge_bonus merge_count_bonus drop drop_cooldown '
           'drop_cooldown_visible drop_cost sell_cost disposable draggable sellable durability durability_restore '
           'bubble_scale aviary aviary_states cat_power fade_time fade_reward fade_timer_visible internal_spawn '
           'external_spawn max_money upgrade_item upgrade_cost upgrade_reward in_collection build_item build_time '
           'create_reward first_drop_reward health enemy_breakable cat_breakable break_count break_reward '
           'sell_confirm tap_confirm unlock_reward off_grid merge_time').split()
assert len(COLUMNS) == 56

# By level, from 1. Three of a level are worth a little less than one of the next.
SELL = (1, 4, 13, 42, 130, 400, 1250, 3900, 12000)
POWER = (0, 0, 1, 4, 14, 45, 140, 430, 1300)
RARITY = ('Common', 'Common', 'Uncommon', 'Uncommon', 'Rare', 'Epic', 'Legendary', 'Legendary', 'Mythical')
UNLOCK = ('coins:5', 'coins:10', 'coins:20', 'gems:1', 'gems:1', 'gems:2', 'gems:3', 'gems:5', 'gems:8')

YES_NO = {'yes': 'true', 'no': 'false'}


def chain_items(chain):
    name = chain[''].split()[1]
    missing = {'text', 'top', 'levels'} - set(chain)
    if missing:
        raise SystemExit(f'{chain["line"]}: [chain {name}] lacks {", ".join(sorted(missing))}')
    levels = chain['levels'].split('\n')
    for index, line in enumerate(levels):
        level = index + 1
        last = level == len(levels)
        bonus = [f'merge_{level}']
        if 'bonus' in chain:
            bonus.append(chain['bonus'] if level == 1 else f'{chain["bonus"]}_{level}')
        tags = ['chain', name]
        if level >= int(chain.get('counts_from', len(levels) + 1)):
            tags.append(f'{name}_{chain["counts_from"]}+')
        yield {
            'name': f'{name}_{level}', 'english': line, 'english_text': chain['text'],
            'description': f'item_{name}_{level}_desc', 'type': name, 'tags': '\n'.join(tags), 'level': level,
            'rarity': RARITY[index], 'merge': chain['top'] if last else f'{name}_{level + 1}',
            'merge_bonus': '\n'.join(bonus), 'merge_count_bonus': 'merge_count', 'draggable': 'true',
            'sellable': 'true', 'sell_cost': f'coins:{SELL[index]}', 'sell_confirm': str(level >= 5).lower(),
            'cat_power': POWER[index], 'in_collection': 'true', 'unlock_reward': UNLOCK[index],
            'health': 2 * level, 'enemy_breakable': str(level <= 2).lower(), 'merge_time': 1 + level / 2,
        }


def single_item(section, kinds):
    kind = kinds.get(section.get('kind'), {})
    kind = {**kinds.get(kind.get('kind'), {}), **kind}
    values = {**{k: v for k, v in kind.items() if k not in ('', 'line')}, **section}
    text, name = values.pop('title'), values.pop('')
    own_text = 'text' in section
    item = {'name': name, 'english': text, 'english_text': values.pop('text', ''),
            'description': f'item_{name}_desc' if own_text else f'kind_{section["kind"]}_desc'}
    values.pop('line'), values.pop('kind', None)
    item['component'] = values.pop('component', '')
    unknown = set(values) - set(COLUMNS)
    if unknown:
        raise SystemExit(f'{section["line"]}: items have no column {", ".join(sorted(unknown))}')
    item.update({k: YES_NO.get(v, v) for k, v in values.items()})
    item.setdefault('rarity', 'Common')
    if item.get('merge'):
        item.setdefault('merge_time', 2)
    if item.get('in_collection') == 'true':
        item.setdefault('unlock_reward', UNLOCK[RARITY.index(item['rarity'])])  # no parcel in the album is empty
    if item.get('sellable') == 'true':
        item.setdefault('sell_cost', 'coins:0')  # worth nothing, so the player discards it
    return item


def read_items():
    sections = read_sections(pathlib.Path(__file__).with_name('items.ini'))
    kinds = {s[''].split()[1]: s for s in sections if s[''].startswith('kind ')}
    chains = {s[''].split()[1]: s for s in sections if s[''].startswith('chain ')}
    items = []
    for section in sections:
        if section[''].startswith('chain '):
            items += chain_items(section)
        elif not section[''].startswith('kind '):
            items.append(single_item(section, kinds))
    for item in items:
        if item.get('merge'):
            item['tags'] = f'{item.get("tags", "")}\nmergeable'
    return items, chains, kinds


def write_items(items):
    defaults = {'size': '1x1', 'bubble_scale': 1}
    rows = []
    for item in items:
        item = {**defaults, 'label': f'item_{item["name"]}', 'picture': item['name'], **item}
        rows.append([item.get(column, '') for column in COLUMNS])
    table('items', COLUMNS, rows)
