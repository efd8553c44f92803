// Turns a list entry into pixels: rasterised at its size and trimmed to what can be seen.
import fs from 'node:fs';
import path from 'node:path';
import sharp from 'sharp';

export class PictureBox {
  constructor(artFolder) {
    this.svgFolder = path.join(artFolder, 'svg');
    this.palettes = JSON.parse(fs.readFileSync(path.join(artFolder, 'palettes.json'), 'utf8'));
    this.shading = fs.readFileSync(path.join(this.svgFolder, 'shading.xml'), 'utf8');
    this.sparkles = fs.readFileSync(path.join(this.svgFolder, 'sparkles.xml'), 'utf8');
    this.templates = new Map();
  }

  // "svg:cat/head.svg#ginger" fills the drawing's {names} with the colours of palette "ginger";
  // "#grass+dead" lets the second palette override the first.
  drawing(source) {
    const [file, palette] = source.split('#');
    const full = path.resolve(this.svgFolder, file);
    if (!this.templates.has(full)) {
      if (!fs.existsSync(full)) throw new Error(`there is no drawing content/art/svg/${file}`);
      this.templates.set(full, fs.readFileSync(full, 'utf8'));
    }
    const colours = { shading: this.shading, sparkles: this.sparkles };
    for (const name of palette?.split('+') ?? []) {
      if (!this.palettes[name]) throw new Error(`palettes.json has no "${name}"`);
      Object.assign(colours, this.palettes[name]);
    }
    const whole = this.templates.get(full).replace(/\{(\w+\/\w+)\}/g, (_, other) => this.inside(other));
    return whole.replace(/\{(\w+)\}/g, (_, name) => {
      if (colours[name] === undefined) throw new Error(`palette "${palette ?? ''}" lacks "${name}" for ${file}`);
      return colours[name];
    });
  }

  // What another drawing shows, to be part of this one. Its gradients get names that nobody else here has.
  inside(name) {
    const other = fs.readFileSync(path.join(this.svgFolder, `${name}.svg`), 'utf8').replace(/<\/?svg[^>]*>/g, '');
    const own = new Set([...other.matchAll(/\bid="([^"]+)"/g)].map(([, id]) => id));
    return other.replace(/(\bid="|#)([\w-]+)/g, (all, before, id) =>
      own.has(id) ? `${before}${name.replace('/', '-')}-${id}` : all);
  }

  // `margin` pixels more are drawn on each side.
  async rasterise({ source, size }, margin) {
    const [kind, ...rest] = source.split(':');
    const what = rest.join(':');
    if (kind !== 'svg') throw new Error(`a source is "svg:FILE", not "${source}"`);
    const drawing = Buffer.from(margin ? widen(this.drawing(what), margin / size) : this.drawing(what));
    const { width } = await sharp(drawing).metadata();
    const wanted = size ? size + 2 * margin : width;
    return sharp(drawing, { density: (72 * wanted) / width }).resize(wanted);
  }

  // { data, w, h } cut to the visible part, and where that lay in the whole picture.
  async make(entry) {
    // The rim, and what reaches over the drawing's edge, must not be cut off.
    const margin = entry.outlined && entry.size ? Math.round(entry.size / 10) : 0;
    const image = await this.rasterise(entry, margin);
    const { data, info } = await image.ensureAlpha().raw().toBuffer({ resolveWithObject: true });
    const [sourceW, sourceH] = [info.width - 2 * margin, info.height - 2 * margin];
    if (entry.outlined) outline(data, info.width, info.height, sourceW / 60);
    const whole = { data, x: -margin, y: -margin, w: info.width, h: info.height, sourceW, sourceH };
    // Cutting a nine-slice or a tile would move its borders.
    return entry.tile || entry.border.some((b) => b > 0) ? whole : trim(whole);
  }
}

// Shows a part more of the plane around a drawing, on each side.
function widen(drawing, part) {
  return drawing.replace(/<svg[^>]*>/, (head) => {
    const [x, y, w, h] = head.match(/viewBox="([^"]*)"/)[1].split(/\s+/).map(Number);
    const more = w * part;
    const larger = (length, of) => (length * (of + 2 * more)) / of;
    return head
      .replace(/viewBox="[^"]*"/, `viewBox="${x - more} ${y - more} ${w + 2 * more} ${h + 2 * more}"`)
      .replace(/\bwidth="([\d.]+)"/, (_, length) => `width="${larger(length, w)}"`)
      .replace(/\bheight="([\d.]+)"/, (_, length) => `height="${larger(length, h)}"`);
  });
}

// A soft dark rim, which sets things apart from grass, paving and sand alike.
function outline(data, w, h, reach) {
  const [r, g, b, strength] = [66, 36, 74, 0.62];
  // A glow has no rim.
  const alpha = Uint8Array.from({ length: w * h }, (_, i) => Math.max(0, 2 * data[i * 4 + 3] - 255));
  const near = [];
  for (let y = -Math.ceil(reach); y <= reach + 1; y++)
    for (let x = -Math.ceil(reach); x <= reach + 1; x++) {
      const weight = Math.min(1, reach + 1 - Math.hypot(x, y));
      if (weight > 0) near.push([x, y, weight]);
    }
  for (let i = 0; i < alpha.length; i++) {
    if (data[i * 4 + 3] === 255) continue;
    const [x, y] = [i % w, Math.floor(i / w)];
    let rim = 0;
    for (const [dx, dy, weight] of near)
      if (x + dx >= 0 && x + dx < w && y + dy >= 0 && y + dy < h)
        rim = Math.max(rim, alpha[i + dy * w + dx] * weight);
    if (rim === 0) continue;
    const own = data[i * 4 + 3] / 255;
    const below = (rim / 255) * strength * (1 - own);
    const whole = own + below;
    [r, g, b].forEach((part, c) => (data[i * 4 + c] = (data[i * 4 + c] * own + part * below) / whole));
    data[i * 4 + 3] = whole * 255;
  }
}

function trim(whole) {
  const { data, w, h } = whole;
  let [left, right, top, bottom] = [w, -1, h, -1];
  for (let y = 0; y < h; y++) {
    for (let x = 0; x < w; x++) {
      if (data[(y * w + x) * 4 + 3] === 0) continue;
      left = Math.min(left, x);
      right = Math.max(right, x);
      top = Math.min(top, y);
      bottom = y;
    }
  }
  if (right < 0) return { ...whole, data: Buffer.alloc(4), w: 1, h: 1 };
  const [cutW, cutH] = [right - left + 1, bottom - top + 1];
  const cut = Buffer.alloc(cutW * cutH * 4);
  for (let y = 0; y < cutH; y++) {
    const from = ((top + y) * w + left) * 4;
    data.copy(cut, y * cutW * 4, from, from + cutW * 4);
  }
  return { ...whole, data: cut, x: whole.x + left, y: whole.y + top, w: cutW, h: cutH };
}

// What stands in for a picture that can't be made: impossible to overlook.
export function placeholder(size = 128) {
  const data = Buffer.alloc(size * size * 4);
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      const pink = (Math.floor((x * 8) / size) + Math.floor((y * 8) / size)) % 2 === 0;
      data.set(pink ? [255, 64, 200, 255] : [60, 20, 60, 255], (y * size + x) * 4);
    }
  }
  return { data, x: 0, y: 0, w: size, h: size, sourceW: size, sourceH: size };
}
