"""Writes the game's tables in the two forms that it reads."""
import csv
import io
import pathlib

ROOT = pathlib.Path(__file__).resolve().parents[2]
DATA = ROOT / 'content' / 'Data'


def clean(cell):
    if cell is None or cell == '':
        return '-'
    if cell is True:
        return 'true'
    if cell is False:
        return 'false'
    return str(cell).strip('\n')


def table(path, header, rows):
    """An ordinary table; `header` is None where the game expects none."""
    out = io.StringIO()
    writer = csv.writer(out, lineterminator='\n')
    if header:
        writer.writerow(header)
    writer.writerows([[clean(cell) for cell in row] for row in rows])
    save(DATA / f'{path}.csv', out.getvalue())


def raw_table(path, header, rows):
    """A table whose records are parted by "@,". The last cell keeps its line break, so it is one that nobody reads."""
    def record(cells):
        def quoted(cell):
            return '"' + cell.replace('"', '""') + '"' if any(c in cell for c in ',"\n') else cell
        return '@,' + ','.join(quoted(clean(cell)) for cell in cells) + ',end\n'
    save(DATA / f'{path}.csv', record(header) + ''.join(record(row) for row in rows))


def save(path, text):
    path.parent.mkdir(parents=True, exist_ok=True)
    if not path.exists() or path.read_text() != text:
        path.write_text(text)


def read_sections(path):
    """Sections of `key = value` lines; indented lines carry on the value, lines after "|" are rows of a map."""
    sections, section, key = [], None, None
    for number, line in enumerate(path.read_text().splitlines(), 1):
        if line.startswith('|'):
            section.setdefault('map', []).append(line[1:].removesuffix('|'))
            continue
        if not line.strip() or line.lstrip().startswith('#'):
            continue
        if line.startswith('['):
            section = {'': line.strip()[1:-1], 'line': f'{path.name}:{number}'}
            sections.append(section)
        elif line[0] in ' \t':
            section[key] = (section[key] + '\n' + line.strip()).strip()
        else:
            key, _, value = line.partition('=')
            key = key.strip()
            section[key] = value.strip()
    return sections


def read_rows(path):
    """Rows of a CSV file with a header, as dictionaries; none when there is no such file."""
    if not path.exists():
        return []
    with path.open(newline='') as file:
        return [row for row in csv.DictReader(file) if any(row.values())]
