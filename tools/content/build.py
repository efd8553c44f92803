#!/usr/bin/env python3
"""Writes the item, cat, reward and board tables from the sources in this folder."""
import csv
import io
import pathlib

import general
from boards import read_boards, write_boards
from cats import HELPERS, PEST_LOOKS, PESTS, read_families, write_cats, write_helpers, write_pests
from items import read_items, write_items
from rewards import write_rewards
from tables import ROOT, save
from texts import write_text_keys

HERE = pathlib.Path(__file__).parent


def growth_of(name, names):
    """How large a thing is in its cell: those of a series grow with their level."""
    series, _, level = name.rpartition('_')
    count = sum(other.rpartition('_')[0] == series and other[-1].isdigit() for other in names)
    if not level.isdigit() or count < 2:
        return 1
    first, last = 0.74 if count > 4 else 0.85, 1.04
    return first + (last - first) * (int(level) - 1) / (count - 1)


def write_pictures(items, chains, families):
    """The list from which the atlas is packed."""
    out = io.StringIO()
    writer = csv.writer(out, lineterminator='\n')
    writer.writerow(('name', 'source', 'size', 'ppu', 'edge'))
    large = {item['name'] for item in items if item.get('size') == '2x2'}
    small = [item['name'] for item in items if item['name'] not in large]
    pictures = [(item['name'], f'item/{item["name"]}') for item in items if 'picture' not in item]
    pictures += [(f'type_{name}', f'item/{name}_3') for name in dict.fromkeys(item['type'] for item in items)
                 if name in chains]
    pictures += [(family[''], f'cat/portrait.svg#{family["coat"]}') for family in families]
    pictures += [(f'type_{name}', drawing) for name, drawing, *_ in general.MISC_TYPES + general.HELPER_TYPES]
    pictures += [(name, drawing) for name, drawing, _ in general.SHOP_TYPES]
    for name, drawing in pictures:
        source = 'svg:' + (drawing if '.svg' in drawing else f'{drawing}.svg')
        growth = growth_of(name, small) if name in small else 1
        writer.writerow((name, source, 256 if name in large else 128, round(130 / growth), 'cell'))
    save(ROOT / 'content/art/items.csv', out.getvalue())


def write_components(items):
    """What an item is besides a thing to merge: a store, a house."""
    out = io.StringIO()
    writer = csv.writer(out, lineterminator='\n')
    writer.writerow(('item', 'part', 'settings'))
    for item in items:
        if item.get('component'):
            component, _, settings = item['component'].partition(' ')
            if component != 'QuadHeal':  # its own template carries that
                writer.writerow((item['name'], component, settings.replace(' ', '\n')))
    save(ROOT / 'content/Data/item_parts.csv', out.getvalue())


def write_looks(families):
    """Which drawing in content/art each cat, pest and helper wears."""
    out = io.StringIO()
    writer = csv.writer(out, lineterminator='\n')
    writer.writerow(('record', 'figure', 'scale', 'tint'))
    for family in families:
        for level in range(1, 6):
            writer.writerow((f'{family[""]}_{level}', f'cat_{family["coat"]}', round(0.75 + 0.08 * level, 2), ''))
    for record, figure, scale, tint in PEST_LOOKS:
        writer.writerow((record, figure, scale, tint))
    for helper in HELPERS:
        for look in (1, 2, 3):
            writer.writerow((f'{helper[0]}_{look}', f'automerger_{helper[0]}', round(0.85 + 0.1 * look, 2), ''))
    save(HERE / 'looks.csv', out.getvalue())


def main():
    items, chains, kinds = read_items()
    families, boards = read_families(), read_boards()
    write_items(items)
    write_cats(families)
    write_pests()
    write_helpers()
    write_rewards(items, families, boards)
    write_boards(boards)
    general.write_types(chains, families)
    general.write_land(boards)
    general.write_constants(boards)
    general.write_conditions()
    general.write_aviaries()
    general.write_level_items(items)
    general.write_level_rewards()
    write_pictures(items, chains, families)
    write_components(items)
    write_looks(families)
    write_text_keys(items, chains, kinds, families, boards, PESTS, HELPERS)
    print(f'{len(items)} items, {len(boards)} boards')


if __name__ == '__main__':
    main()
