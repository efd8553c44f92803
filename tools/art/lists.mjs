// Reads the art lists: which sprite is made from which picture.
import fs from 'node:fs';
import path from 'node:path';

const known = ['name', 'source', 'size', 'pivot', 'border', 'ppu', 'edge'];

const numbers = (cell, count) => {
  const values = cell.trim().split(/\s+/).map(Number);
  return values.length === count && values.every(Number.isFinite) ? values : null;
};

function parseRow(row, place, complain) {
  const [tile, inCell] = [row.edge === 'tile', row.edge === 'cell'];
  const entry = { name: row.name, source: row.source ?? '', place, tile, inCell, outlined: inCell || row.edge === 'outline' };
  if (row.edge && !['tile', 'outline', 'cell'].includes(row.edge)) complain(`${place}: edge is "tile", "outline", "cell" or empty, not "${row.edge}"`);
  const optional = (column, count, valid, wish) => {
    if (!row[column]) return undefined;
    const values = numbers(row[column], count);
    if (values && values.every(valid)) return values;
    complain(`${place}: ${column} of "${row.name}" must be ${wish}, not "${row[column]}"`);
    return undefined;
  };
  entry.size = optional('size', 1, (v) => v >= 1 && v <= 2044, 'the width in pixels, 1 to 2044')?.[0];
  entry.ppu = optional('ppu', 1, (v) => v > 0, 'pixels per unit, above 0')?.[0];
  entry.pivot = optional('pivot', 2, () => true, 'two numbers, "x y"') ?? [0.5, 0.5];
  entry.border = optional('border', 4, (v) => v >= 0, 'four pixel counts, "left bottom right top"') ?? [0, 0, 0, 0];
  return entry;
}

export function readList(file, shownAs, complain) {
  const entries = [];
  let header = null;
  fs.readFileSync(file, 'utf8').replace(/^\uFEFF/, '').split(/\r?\n/).forEach((line, index) => {
    if (!line.trim() || line.startsWith('#')) return;
    const place = `${shownAs}:${index + 1}`;
    const cells = line.split(',').map((cell) => cell.trim().replace(/^"(.*)"$/, '$1'));
    if (!header) {
      header = cells;
      for (const column of header) {
        if (!known.includes(column)) complain(`${place}: unknown column "${column}"; known are ${known.join(', ')}`);
      }
      return;
    }
    const row = Object.fromEntries(header.map((column, i) => [column, cells[i]]));
    if (row.name) entries.push(parseRow(row, place, complain));
    else complain(`${place}: the sprite has no name`);
  });
  return entries;
}

// Lists whose name starts with "ui" fill the interface's pages, all others the board's.
export function readLists(folder, complain) {
  const groups = { board: [], interface: [] };
  const seen = new Map();
  for (const file of fs.readdirSync(folder).filter((f) => f.endsWith('.csv')).sort()) {
    const group = file.startsWith('ui') ? groups.interface : groups.board;
    for (const entry of readList(path.join(folder, file), `content/art/${file}`, complain)) {
      if (seen.has(entry.name)) {
        complain(`${entry.place}: "${entry.name}" stands already at ${seen.get(entry.name)}`);
        continue;
      }
      seen.set(entry.name, entry.place);
      group.push(entry);
    }
  }
  return groups;
}
