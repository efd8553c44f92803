#!/usr/bin/env python3
"""Finds names that two files of one floor, or of one screen, give to things of their own.

`./play` and `./test` compile several files as one, where such names clash. Give one of them a more telling name.
"""
import collections
import pathlib
import re
import sys

SRC = pathlib.Path(__file__).resolve().parents[1] / 'src'
# Compiled one by one: tables share the names of their columns.
ALONE = re.compile(r'data/(catalogue|settings|rewards)/|/main\.cpp$')
TYPE = re.compile(r'(?:struct|class|enum class|enum) (\w+)')
OTHER = re.compile(r'[\w:<>,&*\s]+?[\s&*](\w+)\s*[({=\[;]')


def own_names(path):
    """What stands at the left edge of an anonymous namespace."""
    is_inside = False
    for line in path.read_text().splitlines():
        if line.startswith('namespace {'):
            is_inside = True
        elif line.startswith('} // namespace'):
            is_inside = False
        elif is_inside and re.match(r'(?!template|public|private|using )\w', line):
            found = TYPE.match(line) or OTHER.match(line)
            if found:
                yield found[1]


def main():
    complaints = []
    floors = [path for path in SRC.iterdir() if path.is_dir() and path.name != 'screens']
    for floor in sorted(floors + list((SRC / 'screens').iterdir())):
        files = collections.defaultdict(set)
        for path in sorted(floor.rglob('*.cpp')):
            if not ALONE.search(str(path)):
                for name in own_names(path):
                    files[name].add(path.name)
        complaints += [f'{name}: {" and ".join(sorted(where))} in src/{floor.relative_to(SRC)}'
                       for name, where in files.items() if len(where) > 1]
    if complaints:
        sys.exit(__doc__ + '\n' + '\n'.join(complaints))


main()
