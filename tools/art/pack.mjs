// Packs the game's pictures and fonts: node tools/art/pack.mjs --out DIR [--strict] [--force]
// Start here; lists.mjs reads what is wanted, pictures.mjs draws it, pages.mjs arranges it.
import crypto from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import sharp from 'sharp';
import { readLists } from './lists.mjs';
import { PictureBox, placeholder } from './pictures.mjs';
import { layOut, paint } from './pages.mjs';

const root = path.resolve(path.dirname(fileURLToPath(import.meta.url)), '../..');
const art = path.join(root, 'content/art');

const fonts = {
  'regular.ttf': 'nunito/700Bold/Nunito_700Bold.ttf',
  'bold.ttf': 'nunito/900Black/Nunito_900Black.ttf',
  'korean.ttf': 'gothic-a1/600SemiBold/GothicA1_600SemiBold.ttf',
  'korean-bold.ttf': 'gothic-a1/800ExtraBold/GothicA1_800ExtraBold.ttf',
};

// Changes whenever an input is edited, added or removed.
function stampOf(inputs) {
  const hash = crypto.createHash('sha256');
  const add = (file) => {
    const about = fs.statSync(file, { throwIfNoEntry: false });
    if (about?.isDirectory()) fs.readdirSync(file).sort().forEach((name) => add(path.join(file, name)));
    else hash.update(`${file} ${about?.size} ${about?.mtimeMs}\n`);
  };
  inputs.forEach(add);
  return hash.digest('hex');
}

async function makeSprite(box, entry, complain) {
  let picture;
  try {
    picture = await box.make(entry);
  } catch (error) {
    complain(`${entry.place}: "${entry.name}": ${error.message}`);
    picture = placeholder(entry.size);
  }
  return { ...picture, name: entry.name, tile: entry.tile, entry };
}

// A thing that would reach over its cells is shown a little smaller.
function pixelsPerUnitOf({ w, h, entry }) {
  const wanted = entry.ppu ?? 100;
  if (!entry.inCell) return wanted;
  const cells = entry.size / 128;
  return Math.max(wanted, w / (0.98 * cells), h / (0.95 * cells));
}

const describe = ({ x, y, sprite }, page) => ({
  page,
  x,
  y,
  w: sprite.w,
  h: sprite.h,
  sourceW: sprite.sourceW,
  sourceH: sprite.sourceH,
  offsetX: sprite.x,
  offsetY: sprite.sourceH - sprite.y - sprite.h,
  pivotX: sprite.entry.pivot[0],
  pivotY: sprite.entry.pivot[1],
  border: sprite.entry.border,
  pixelsPerUnit: pixelsPerUnitOf(sprite),
});

async function packPictures(out, complain) {
  const box = new PictureBox(art);
  const atlas = { pages: [], sprites: {} };
  const writes = [];
  for (const entries of Object.values(readLists(art, complain))) {
    const sprites = await Promise.all(entries.map((entry) => makeSprite(box, entry, complain)));
    for (const page of layOut(sprites)) {
      const number = atlas.pages.push(`atlas-${atlas.pages.length}.png`) - 1;
      for (const rect of page.rects) atlas.sprites[rect.sprite.name] = describe(rect, number);
      const raw = { width: page.w, height: page.h, channels: 4 };
      writes.push(sharp(paint(page), { raw }).png({ compressionLevel: 6 }).toFile(path.join(out, atlas.pages[number])));
    }
  }
  // The desktop shows this one, in its menu and beside notifications.
  const icon = await box.rasterise({ source: 'svg:ui/app_icon.svg#ginger', size: 256 }, 0);
  writes.push(icon.png().toFile(path.join(out, 'icon.png')));
  await Promise.all(writes);
  fs.writeFileSync(path.join(out, 'atlas.json'), JSON.stringify(atlas));
  return atlas;
}

function copyFonts(out, complain) {
  fs.mkdirSync(path.join(out, 'fonts'), { recursive: true });
  for (const [name, source] of Object.entries(fonts)) {
    const from = path.join(root, 'node_modules/@expo-google-fonts', source);
    if (fs.existsSync(from)) fs.copyFileSync(from, path.join(out, 'fonts', name));
    else complain(`fonts/${name}: ${source} is not installed: run "npm ci" first`);
  }
}

const { values: options } = parseArgs({
  options: { out: { type: 'string' }, strict: { type: 'boolean' }, force: { type: 'boolean' } },
});
if (!options.out) {
  console.error('usage: node tools/art/pack.mjs --out DIR [--strict] [--force]');
  process.exit(2);
}

const out = path.resolve(options.out);
const stampFile = path.join(out, 'atlas.stamp');
const installed = path.join(root, 'node_modules/.package-lock.json');
const stamp = stampOf([art, path.join(root, 'tools/art'), installed]);
const isCurrent = fs.existsSync(stampFile) && fs.readFileSync(stampFile, 'utf8') === stamp;
if (!isCurrent || options.force) {
  const complaints = [];
  const complain = (text) => complaints.push(text);
  fs.mkdirSync(out, { recursive: true });
  fs.rmSync(stampFile, { force: true });
  const atlas = await packPictures(out, complain);
  copyFonts(out, complain);
  complaints.forEach((text) => console.error(text));
  console.log(`${Object.keys(atlas.sprites).length} sprites on ${atlas.pages.length} pages in ${out}`);
  // With complaints the next run packs, and complains, again.
  if (complaints.length === 0) fs.writeFileSync(stampFile, stamp);
  else if (options.strict) process.exitCode = 1;
}
