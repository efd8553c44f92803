"""Joins the texts of this folder into the game's translation tables, and refuses what would show wrongly.

Translators edit the .csv files here, and a new one is read like the others; `tips.csv` holds the tips of the loading
screen. `repeated.csv` and `named_aims.csv` are written by the other builders: texts made of others.
"""
import csv
import io
import pathlib
import re
import sys

HERE = pathlib.Path(__file__).parent
TRANSLATES = HERE.parents[1] / 'content' / 'Data' / 'Translates'
MADE = ('repeated', 'named_aims')
LANGUAGES = ['ru', 'en', 'de', 'fr', 'es', 'it', 'ko', 'pt']


def read(name):
    with (HERE / f'{name}.csv').open(newline='') as file:
        reader = csv.reader(file)
        header = next(reader)
        for row in reader:
            yield f'{name}.csv:{reader.line_num}', dict(zip(header, row))


def faults(texts):
    for language in LANGUAGES:
        text = texts.get(language, '')
        if not text.strip():
            yield f'no text in "{language}"'
        elif sorted(re.findall(r'\{\w*\}', text)) != sorted(re.findall(r'\{\w*\}', texts['en'])):
            yield f'other placeholders in "{language}" than in "en"'
        if texts['key'].startswith('plural_') and text.count(',') != 2:
            yield f'"{language}" needs three forms parted by commas'


def collect(names, complaints):
    texts = {}
    for name in names:
        for place, row in read(name):
            complaints += [f'{place}: {row["key"]}: {fault}' for fault in faults(row)]
            if row['key'] in texts:
                complaints.append(f'{place}: {row["key"]} is there twice')
            texts[row['key']] = [row.get(language, '') for language in LANGUAGES]
    return texts


def join(parts):
    """In each language "this: that"."""
    return [(' : ' if language == 'fr' else ': ').join(words) for language, words in zip(LANGUAGES, zip(*parts))]


def with_fixed_spaces(text):
    """French parts these marks from their word, and both stay on one line."""
    return re.sub(' ([!?:;])', '\u00a0\\1', text)


def write(name, texts):
    out = io.StringIO()
    writer = csv.writer(out, lineterminator='\n')
    writer.writerow(['key', *LANGUAGES])
    for key, row in texts.items():
        writer.writerow([key, *(with_fixed_spaces(text) if language == 'fr' else text
                                for language, text in zip(LANGUAGES, row))])
    TRANSLATES.mkdir(parents=True, exist_ok=True)
    (TRANSLATES / f'{name}.csv').write_text(out.getvalue())


def main():
    complaints = []
    names = sorted(path.stem for path in HERE.glob('*.csv') if path.stem not in ('tips', *MADE))
    general = collect(names, complaints)
    for name in MADE:
        for place, row in read(name):
            parts = row['same_as'].split()
            complaints += [f'{place}: there is no text "{part}"' for part in parts if part not in general]
            general[row['key']] = join([general.get(part, []) for part in parts])
    tips = collect(('tips',), complaints)
    if complaints:
        sys.exit('\n'.join(complaints))
    write('general', general)
    write('loading_tips', tips)
    print(f'{len(general)} texts, {len(tips)} tips')


main()
