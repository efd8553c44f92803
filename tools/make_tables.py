#!/usr/bin/env python3
"""Writes every generated table of the game, each from its sources and in the order that they need.

With --check it works on a copy, changes nothing, and names the tables that are not as their sources say.
"""
import filecmp
import pathlib
import shutil
import subprocess
import sys
import tempfile

ROOT = pathlib.Path(__file__).resolve().parents[1]
# The festivals come before the rewards that name them, the texts after everything that asks for them.
BUILDERS = ('calendar', 'content', 'texts')


def build(root):
    for builder in BUILDERS:
        if subprocess.run([sys.executable, '-B', root / 'tools' / builder / 'build.py']).returncode:
            sys.exit(f'tools/{builder}/build.py has failed')
    note_lengths(root / 'content/Data')


def note_lengths(data):
    """So many lines each table has at least. Powers of two change seldom, and still tell half a table from a whole."""
    lengths = data / 'fewest_lines.csv'
    with lengths.open('w') as out:
        out.write('table,lines\n')
        for table in sorted(data.rglob('*.csv')):
            lines = table.read_bytes().count(b'\n')
            if table != lengths and lines:
                out.write(f'{table.relative_to(data)},{1 << lines.bit_length() - 1}\n')


def tables(root):
    return {path.relative_to(root) for folder in ('content/Data', 'content/art', 'tools')
            for path in (root / folder).rglob('*') if path.is_file() and '__pycache__' not in path.parts}


def check():
    with tempfile.TemporaryDirectory() as folder:
        copy = pathlib.Path(folder)
        for part in ('tools', 'content/Data', 'content/art'):
            shutil.copytree(ROOT / part, copy / part)
        build(copy)
        stale = sorted(str(path) for path in tables(ROOT) | tables(copy)
                       if not (ROOT / path).exists() or not filecmp.cmp(ROOT / path, copy / path, shallow=False))
    if stale:
        sys.exit('Run tools/make_tables.py; these are not as their sources say:\n' + '\n'.join(stale))


if sys.argv[1:] == ['--check']:
    check()
elif not sys.argv[1:]:
    build(ROOT)
else:
    sys.exit(__doc__)
