"""A festival that joins later leaves every turn before its first day as it is: players hold those by name."""
import csv
import pathlib
import shutil
import subprocess
import sys
import tempfile

ROOT = pathlib.Path(__file__).resolve().parents[2]
FIRST_DAY = '1.6.2030'


def turns(root):
    subprocess.run([sys.executable, '-B', root / 'tools/calendar/build.py'], check=True)
    with (root / 'content/Data/events.csv').open(newline='') as file:
        return [(row['name'], row['announce']) for row in csv.DictReader(file)]


def is_before(date):
    return tuple(map(int, reversed(date.split('.')))) < tuple(map(int, reversed(FIRST_DAY.split('.'))))


with tempfile.TemporaryDirectory() as folder:
    copy = pathlib.Path(folder)
    for part in ('tools/calendar', 'tools/content', 'tools/texts', 'content/Data'):
        shutil.copytree(ROOT / part, copy / part)
    before = turns(copy)
    themes = copy / 'tools/calendar/festivals.ini'
    party = themes.read_text().split('[party]')[1].split('[')[0]
    themes.write_text(themes.read_text() + '\n[harvest]' + party.replace('since = 1.1.2026', f'since = {FIRST_DAY}'))
    after = turns(copy)

assert [turn for turn in after if is_before(turn[1])] == [turn for turn in before if is_before(turn[1])]
names = [name.split('_')[0] for name, date in after if not is_before(date)]
assert names[:5] == ['harvest', *names[1:4], 'harvest'] and len(set(names[:4])) == 4, names[:5]
