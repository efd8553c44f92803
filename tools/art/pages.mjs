// Lays pictures out on atlas pages and paints the pages.
// By file: the package's own entry point can't be imported.
import { MaxRectsPacker } from 'maxrects-packer/dist/maxrects-packer.mjs';

const pageSize = 4096; // all that stands on a board has to share one page, or each thing is a draw call of its own
const gap = 8;

export function layOut(sprites) {
  const packer = new MaxRectsPacker(pageSize, pageSize, gap, { smart: true, pot: false, square: false, border: gap, allowRotation: false });
  packer.addArray(sprites.map((sprite) => ({ width: sprite.w, height: sprite.h, data: sprite })));
  return packer.bins.map((bin) => ({
    w: bin.width,
    h: bin.height,
    rects: bin.rects.map((rect) => ({ x: rect.x, y: rect.y, sprite: rect.data })),
  }));
}

export function paint(page) {
  const pixels = Buffer.alloc(page.w * page.h * 4);
  for (const { x, y, sprite } of page.rects) {
    const row = sprite.w * 4;
    for (let line = 0; line < sprite.h; line++) {
      sprite.data.copy(pixels, ((y + line) * page.w + x) * 4, line * row, (line + 1) * row);
    }
  }
  for (const rect of page.rects) if (rect.sprite.tile) extrude(pixels, page, rect);
  for (let step = 0; step < gap; step++) bleed(pixels, page);
  return pixels;
}

// Repeats a tile's outer pixels into the gap, so that neighbouring tiles meet without a seam.
function extrude(pixels, page, { x, y, sprite }) {
  const clamp = (value, low, high) => Math.min(Math.max(value, low), high);
  for (let py = y - gap / 2; py < y + sprite.h + gap / 2; py++) {
    for (let px = x - gap / 2; px < x + sprite.w + gap / 2; px++) {
      const inside = px >= x && px < x + sprite.w && py >= y && py < y + sprite.h;
      if (inside) continue;
      const from = (clamp(py, y, y + sprite.h - 1) * page.w + clamp(px, x, x + sprite.w - 1)) * 4;
      pixels.copy(pixels, (py * page.w + px) * 4, from, from + 4);
    }
  }
}

// Gives unseen pixels the colour of their seen neighbours: smooth scaling mixes them in at the rim.
function bleed(pixels, { w, h }) {
  const before = new Uint32Array(pixels.buffer.slice(pixels.byteOffset, pixels.byteOffset + pixels.length));
  const after = new Uint32Array(pixels.buffer, pixels.byteOffset, w * h);
  for (let y = 1; y < h - 1; y++) {
    for (let x = 1; x < w - 1; x++) {
      const at = y * w + x;
      if (before[at] !== 0) continue;
      const near = before[at - 1] || before[at + 1] || before[at - w] || before[at + w];
      if (near) after[at] = near & 0x00ffffff;
    }
  }
}
